/*
 * Times drawing the same words as plain text and as a document with markup. Both draw into the
 * bitmap of a Page, which is itself the drawer and also hands out the font and the colour when it
 * is asked for standard ones.
 */
#include "gfx/YBitmap.h"
#include "gfx/YDrawerToYBitmap.h"
#include "gfx/YFont.h"
#include "gui/richtext/YDORU.h"
#include "io/module/Module.h"

#include <benchmark/benchmark.h>

// The same 3,000 characters, justified. With markup they may take 2.5 times as long as without.

namespace {

constexpr YColor kTextColor{230, 230, 230, 255};

struct Page : YDrawerToYBitmap {
    Page()
        : YDrawerToYBitmap(&bitmap)
    {
        font.LoadByName("DejaVu Sans Book", {}, YFontMatch::Exact);
        font.SetSize(12);
    }
    // Ignores the index, as GetColor does, so that whatever the document asks for, it gets the
    // font of the plain text.
    YFont* GetStdFont(int32_t) override { return &font; }
    YColor GetColor(int32_t) override { return kTextColor; }

    const YModuleHold module;
    YFont font;
    YBitmap bitmap{{1000, 700}, YBitmapMemory::System};
};

YString Repeat(const char* text, int count)
{
    YString repeated;
    while (count-- > 0) {
        repeated.Append(text);
    }
    return repeated;
}

void DrawPlainText(benchmark::State& run)
{
    Page page;
    const YString text = Repeat("ten chars ", 300);
    for (auto _ : run) {
        page.AlignedTextOut(
            page.font, page.bitmap.GetBounds(), text, TextJustify, kTextColor, YColorOp::Alphablend);
    }
}
BENCHMARK(DrawPlainText)->Unit(benchmark::kMicrosecond);

void DrawRichText(benchmark::State& run)
{
    Page page;
    YDrawer view(page, {}, {}); // controls draw through one
    YDORU document;
    // Without its tags the piece has 20 characters, so 150 of them match the 300 pieces of 10
    // above.
    document.SetText(Repeat("<b>ten</b> chars ten <cred>chars</cred> ", 150));
    for (auto _ : run) {
        document.Draw(view, page.bitmap.GetBounds(), false, -1, kTextColor);
    }
}
BENCHMARK(DrawRichText)->Unit(benchmark::kMicrosecond);

} // namespace
