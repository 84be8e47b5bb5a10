/*
 * Times drawing text into a bitmap in system memory, once as 200 short labels and once as a single
 * justified text that wraps. Both go through one drawer, which is given a pointer to the bitmap;
 * the bitmap is therefore declared before it and outlives it.
 */
#include "gfx/YBitmap.h"
#include "gfx/YDrawerToYBitmap.h"
#include "gfx/YFont.h"
#include "io/module/Module.h"

#include <benchmark/benchmark.h>

// Both fill a window with 3,000 characters.
struct TextWindow {
    TextWindow()
    {
        font.LoadByName("DejaVu Sans Book", {}, YFontMatch::Exact);
        font.SetSize(12);
    }
    void DrawText(const YRect& box, const YString& text, YTextFlags flags)
    {
        drawer.AlignedTextOut(font, box, text, flags, {20, 20, 20, 255}, YColorOp::Alphablend);
    }

    const YModuleHold module;
    YFont font;
    YBitmap bitmap{{1000, 700}, YBitmapMemory::System};
    YDrawerToYBitmap drawer{&bitmap};
};

static void DrawLabels(benchmark::State& run)
{
    TextWindow window;
    for (auto _ : run) {
        for (int32_t row = 0; row < 50; ++row) {
            for (int32_t column = 0; column < 4; ++column) {
                // The last box starts at 750, 686 and ends at 999, 699, so the grid of 4 x 50 just
                // stays inside the bitmap.
                const YRect box = YRect{0, 0, 249, 13}.MovedBy({column * 250, row * 14});
                window.DrawText(box, "Label, 15 chars", TextHCenter | TextVCenter | TextSingleLine);
            }
        }
    }
}
BENCHMARK(DrawLabels)->Unit(benchmark::kMicrosecond);

static void DrawWrappedText(benchmark::State& run)
{
    TextWindow window;
    YString text;
    for (int i = 0; i < 300; ++i) {
        text.Append("ten chars ");
    }
    for (auto _ : run) {
        window.DrawText(window.bitmap.GetBounds(), text, TextJustify);
    }
}
BENCHMARK(DrawWrappedText)->Unit(benchmark::kMicrosecond);
