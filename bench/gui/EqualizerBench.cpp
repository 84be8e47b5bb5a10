/*
 * Times what the response graph of an equalizer costs: painting it, copying the filters for it,
 * and updating them as an edit does. The three benchmarks share FullEqualizer, which fills the
 * bands, sets the sample rate and shows an editor for them. The painting runs on the GUI thread,
 * but into a separate bitmap.
 */
#include "dsp/equalizer/YEqualizerProcessor.h"
#include "gfx/YDrawerToYBitmap.h"
#include "gui/generators/YEqualizerEditor.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"

#include <benchmark/benchmark.h>

namespace {

// Six bands with all their harmonics, which are 102 sections, in a graph area of 800 x 400.
struct FullEqualizer {
    FullEqualizer()
    {
        for (int32_t i = 0; i < YEqualizerBase::kBandCount; ++i) {
            // The x values run from 1.4 to 3.65, while y alternates between -2 and 2.
            equalizer.bands[i] = {
                .x = 1.4 + 0.45 * i, .y = i % 2 ? 2.0 : -2.0, .harmonicsDepth = 1, .harmonicsSemitones = 1};
        }
        equalizer.SetSampleRate(48000);
        desktop.Show([&](YWindow& window) {
            editor = &window.Add<YEqualizerEditor>(equalizer);
            editor->minClientSize = {857, 422};
            editor->responseGraph.colorSetting.own = {200, 200, 200, 255};
            window.SetClientControl(editor);
        });
    }

    // The editor works on this equalizer, so it is declared before the desktop and destroyed after
    // it.
    YEqualizerProcessor equalizer;
    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
    YEqualizerEditor* editor = nullptr;
};

// The layer may cost 4 times the plain fill.
void PaintingTheResponse(benchmark::State& state)
{
    FullEqualizer full;
    YBitmap bitmap({900, 460}, YBitmapMemory::Plain);
    YDrawerToYBitmap drawer(&bitmap);
    full.desktop.Run([&] {
        for (auto _ : state) {
            // Argument 0 only blends a translucent colour over the same area, as the yardstick for
            // the limit above.
            if (state.range(0)) {
                full.editor->responseGraph.Paint(*full.editor, drawer);
            } else {
                drawer.FillRectangle(full.editor->GetGraphArea(), {9, 9, 9, 100}, YColorOp::Alphablend);
            }
        }
    });
    state.counters["sections"] = full.equalizer.GetFilters().bands.count;
}
BENCHMARK(PaintingTheResponse)
    ->Unit(benchmark::kMicrosecond)
    ->UseRealTime()
    ->ArgName("layer")
    ->Arg(0)
    ->Arg(1);

// The longest that a paint holds the lock: at most 0.1 ms.
void CopyingTheFilters(benchmark::State& state)
{
    const FullEqualizer full;
    for (auto _ : state) {
        // Nothing uses the result, so without DoNotOptimize the compiler might drop the work.
        benchmark::DoNotOptimize(full.editor->responseGraph.GetResponse({}));
    }
}
BENCHMARK(CopyingTheFilters)->Unit(benchmark::kMicrosecond);

// The longest that an edit holds it.
void UpdatingTheFilters(benchmark::State& state)
{
    FullEqualizer full;
    for (auto _ : state) {
        full.equalizer.UpdateFilters();
    }
}
BENCHMARK(UpdatingTheFilters)->Unit(benchmark::kMicrosecond);

} // namespace
