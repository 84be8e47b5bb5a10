#include "gfx/YDrawerToYBitmap.h"
#include "gui/graphs/YEnvelopeGraph.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"

#include <benchmark/benchmark.h>

namespace {

// A zigzag that fills half of a graph area of 800 x 400.
struct Zigzag {
    explicit Zigzag(int32_t count)
    {
        YEnvelope envelope;
        for (int32_t i = 0; i < count; ++i) {
            envelope.points.Add(std::make_unique<YEnvelopePoint>(i / (count - 1.0), i % 2 ? 0.75 : 0.25));
        }
        graph.CreateOwnEnvelope(envelope);
        graph.colorSetting.own = {200, 200, 80, 255};
        desktop.Show([&](YWindow& window) {
            editor = &window.AddLayout<YLayoutVertical>().Add<YGraphEditor>("graph");
            editor->minClientSize = {857, 422};
            editor->AddGraph(graph);
        });
    }

    YEnvelopeGraph graph;
    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
    YGraphEditor* editor = nullptr;
};

// The layer may cost 8 times the plain fill.
void PaintingAnEnvelope(benchmark::State& state)
{
    Zigzag zigzag(32);
    YBitmap bitmap({900, 460}, YBitmapMemory::Plain);
    YDrawerToYBitmap drawer(&bitmap);
    zigzag.desktop.Run([&] {
        for (auto _ : state) {
            if (state.range(0)) {
                zigzag.graph.Paint(*zigzag.editor, drawer);
            } else {
                drawer.FillRectangle(zigzag.editor->GetGraphArea(), {9, 9, 9, 100}, YColorOp::Alphablend);
            }
        }
    });
}
BENCHMARK(PaintingAnEnvelope)->Unit(benchmark::kMicrosecond)->UseRealTime()->ArgName("layer")->Arg(0)->Arg(1);

// The copy is the longest that a paint or a move of the mouse holds the lock: at most 0.2 ms.
void CopyingAThousandPoints(benchmark::State& state)
{
    const Zigzag zigzag(1000);
    for (auto _ : state) {
        benchmark::DoNotOptimize(zigzag.graph.CopyEnvelope());
    }
}
BENCHMARK(CopyingAThousandPoints)->Unit(benchmark::kMicrosecond);

} // namespace
