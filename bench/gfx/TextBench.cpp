#include "gfx/YBitmap.h"
#include "gfx/YDrawerToYBitmap.h"
#include "gfx/YFont.h"
#include "io/Module.h"

#include <benchmark/benchmark.h>

namespace {

// A window full of labels, 3,000 characters in all.
void DrawLabels(benchmark::State& state)
{
    constexpr int kRows = 50;
    constexpr int kColumns = 4;
    const YString label = "Label, 15 chars";

    const YModuleHold module;
    YFont font;
    font.LoadByName("DejaVu Sans Book", {}, YFontMatch::Exact);
    font.SetSize(12);
    YBitmap window({1000, 700}, YBitmapMemory::System);
    YDrawerToYBitmap drawer(&window);
    for (auto _ : state) {
        for (int row = 0; row < kRows; ++row) {
            for (int column = 0; column < kColumns; ++column) {
                const YRect box{column * 250, row * 14, column * 250 + 249, row * 14 + 13};
                drawer.AlignedTextOut(font, box, label, TextHCenter | TextVCenter | TextSingleLine,
                    {20, 20, 20, 255}, YColorOp::Alphablend);
            }
        }
    }
}
BENCHMARK(DrawLabels)->Unit(benchmark::kMicrosecond);

void DrawWrappedText(benchmark::State& state)
{
    YString text;
    for (int i = 0; i < 300; ++i) {
        text.Append("ten chars ");
    }
    const YModuleHold module;
    YFont font;
    font.LoadByName("DejaVu Sans Book", {}, YFontMatch::Exact);
    font.SetSize(12);
    YBitmap window({1000, 700}, YBitmapMemory::System);
    YDrawerToYBitmap drawer(&window);
    for (auto _ : state) {
        drawer.AlignedTextOut(
            font, window.GetBounds(), text, TextJustify, {20, 20, 20, 255}, YColorOp::Alphablend);
    }
}
BENCHMARK(DrawWrappedText)->Unit(benchmark::kMicrosecond);

} // namespace
