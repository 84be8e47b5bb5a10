/*
 * Times repainting a graph editor that shows a waveform, for a short and a long sample. The sample
 * is a sine at 44,100 values for each second asked for; the graph gets a pointer to it, so it is
 * declared first and outlives the graph.
 */
#include "dsp/samples/YSampleBuffer.h"
#include "gui/graphs/YAudioImageGraph.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"

#include <benchmark/benchmark.h>

#include <cmath>

namespace {

// Ten minutes of sound cost the same as one second.
void PaintingAWaveformAgain(benchmark::State& state)
{
    YSampleBuffer sample;
    // 600 seconds make 26,460,000 values, well within an int32_t.
    sample.Resize(1, static_cast<int32_t>(state.range(0)) * 44'100);
    for (int32_t i = 0; i < sample.GetLength(); ++i) {
        sample.GetChannel(0)[i] = 0.5f * std::sin(static_cast<float>(i));
    }
    YAudioImageGraph waveform;
    waveform.SetSample(&sample);

    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    desktop.Show([&](YWindow& window) {
        auto& editor = window.AddLayout<YLayoutVertical>().Add<YGraphEditor>("graph");
        editor.minClientSize = {857, 422};
        editor.AddGraph(waveform);
    });
    YControl& editor = desktop.Find("graph");
    desktop.Run([&] {
        for (auto _ : state) {
            editor.RepaintNow();
        }
    });
}
BENCHMARK(PaintingAWaveformAgain)->Unit(benchmark::kMillisecond)->ArgName("seconds")->Arg(1)->Arg(600);

} // namespace
