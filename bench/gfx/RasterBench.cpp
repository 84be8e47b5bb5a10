/*
 * Times two drawing routines on plain bitmaps: a graph of 699 antialiased lines, and the
 * stretching of a small bitmap over a larger one. The color's alpha of 200 makes the drawing blend
 * with what is there.
 */
#include "gfx/Raster.h"
#include "gfx/YBitmap.h"

#include <benchmark/benchmark.h>

#include <cmath>

constexpr YColor kColor{40, 160, 220, 200};

// A curve over 700 pixels with a point in each column: smooth, or as steep as a noisy spectrum.
static void DrawGraph(benchmark::State& run)
{
    YBitmap target({700, 300}, YBitmapMemory::Plain);
    const auto height = static_cast<double>(run.range(0));
    for (auto _ : run) {
        YVector2DT<double> pen{0, 150};
        for (int x = 1; x < 700; ++x) {
            // A wave takes about nine columns. With a height of 20 neighboring points differ by up
            // to 13.7 rows, with 2 by 1.4, and the curve stays inside the 300 rows.
            const YVector2DT<double> point{static_cast<double>(x), 150 + height * std::sin(x * 0.7)};
            Raster::DrawLineAA<YColorOp::Alphablend>(target, pen, point, kColor);
            pen = point;
        }
        benchmark::DoNotOptimize(target.GetPixels());
    }
}
BENCHMARK(DrawGraph)->Arg(2)->Arg(20)->Unit(benchmark::kMicrosecond);

static void StretchToWindow(benchmark::State& run)
{
    YBitmap target({1000, 700}, YBitmapMemory::Plain);
    YBitmap source({300, 200}, YBitmapMemory::Plain);
    Raster::FillArea<YColorOp::Copy>(source, source.GetBounds(), kColor);
    for (auto _ : run) {
        Raster::DrawBitmapStretched<YColorOp::Alphablend>(
            target, target.GetBounds(), source, source.GetBounds(), 255);
        benchmark::DoNotOptimize(target.GetPixels());
    }
    // Counts the pixels of the target, 1000 by 700, not those of the source.
    run.SetItemsProcessed(run.iterations() * 700000);
}
BENCHMARK(StretchToWindow)->Unit(benchmark::kMicrosecond);
