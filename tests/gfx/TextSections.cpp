/*
 * Registers three sections by constructing constants: alignment and wrapping, fonts and sizes,
 * shadows and colour operations. The first two draw straight onto the sheet; the third paints a
 * bitmap of its own and copies it over at the end. Each callback loads its fonts when the sheet is
 * painted, not when the constant is built.
 */
#include "core/text/YFormatter.h"
#include "gfx/YBitmap.h"
#include "gfx/YFont.h"
#include "io/module/Module.h"
#include "tests/gfx/ShadowDrawer.h"
#include "tests/gfx/Sheet.h"

// What the sheet shows of texts.

namespace {

constexpr YColor kBlack{0, 0, 0, 255};
constexpr YColor kWhite{255, 255, 255, 255};

struct SheetFont : YFont {
    SheetFont(const char* name, double height, YFontStyle style = {})
    {
        LoadByName(name, style, YFontMatch::AnyStyle);
        SetSize(height);
    }
};

const SheetSection kAlignments("Text: alignment and wrapping", 260, [](YDrawer& drawer) {
    const YModuleHold module;
    SheetFont font("DejaVu Sans Book", 12);
    const auto show = [&](const YRect& box, const YString& text, YTextFlags flags) {
        drawer.FillRectangle(box, kWhite, YColorOp::Copy);
        drawer.AlignedTextOut(font, box, text, flags, kBlack, YColorOp::Alphablend);
    };
    const YTextFlags columns[] = {{}, TextHCenter, TextRight, TextJustify};
    const YTextFlags rows[] = {{}, TextVCenter, TextBottom};
    for (int32_t column = 0; column < 4; ++column) {
        // Boxes are 244 wide with 8 between them, so the fourth ends at 3 * 252 + 243 = 999, the
        // last column of the section.
        const int32_t left = column * 252;
        for (int32_t row = 0; row < 3; ++row) {
            const YRect box{left, row * 42, left + 243, row * 42 + 37};
            show(box, "Two lines\nof a text", columns[column] | rows[row]);
        }
        show({left, 130, left + 243, 225},
            "A longer text wraps at its blanks. Averylongwordthatdoesnotfitintotheboxatall is cut.\n"
            "A line feed starts a new line, and\ttabs are blanks.",
            columns[column]);
        // This box is 40 narrower on both sides than the column, which leaves room to see the text
        // run over its edges.
        show({left + 40, 230, left + 203, 250}, "A single line may leave its box",
            columns[column] | TextVCenter | TextSingleLine);
    }
});

const SheetSection kFonts("Text: fonts, styles and sizes", 190, [](YDrawer& drawer) {
    const YModuleHold module;
    int32_t top = 0;
    const auto show = [&](const char* name, YFontStyle style) {
        SheetFont font(name, 16, style);
        const YString text(u"Größe, naïve façade, Žluťoučký kůň, Ελληνικά, Привет: ");
        drawer.AlignedTextOut(font, {0, top, 999, top + 19}, text + name, {}, kBlack, YColorOp::Alphablend);
        // The next line starts below the height that this font reports, so fonts of different
        // heights do not overlap.
        top += font.GetLineHeight() + 2;
    };
    show("DejaVu Sans Book", {});
    show("DejaVu Sans Book", {.italic = true});
    show("DejaVu Sans Book", {.bold = true});
    show("DejaVu Sans", {.bold = true});
    show("DejaVu Serif Book", {});
    show("DejaVu Sans Mono Book", {.bold = true, .italic = true});
    int32_t left = 0;
    for (const int size : {6, 8, 10, 12, 14, 18, 24, 32, 48}) {
        SheetFont font("DejaVu Sans Book", size);
        const YString text = FormatText("{0} pixels ", size);
        // All sizes share the bottom edge 189, the last row of the section, and stand side by side
        // from `left` on.
        drawer.AlignedTextOut(
            font, {left, top, 999, 189}, text, TextBottom | TextSingleLine, kBlack, YColorOp::Alphablend);
        // The measured text ends with a blank, which makes the gap to the next size.
        left += font.GetTextWidth(text);
    }
});

const SheetSection kShadows("Text: shadows and colour operations", 130, [](YDrawer& drawer) {
    const YModuleHold module;
    SheetFont font("DejaVu Sans Book", 14);
    // ShadowDrawer draws only to a bitmap, so the section needs one; the gradient from black to
    // white puts each text on dark and light ground at once.
    YBitmap picture({SheetSection::kWidth, 130}, YBitmapMemory::Plain);
    YDrawerToYBitmap(&picture).FillRectangleGradient(
        picture.GetBounds(), kBlack, kWhite, YGradientDirection::LeftToRight, YColorOp::Copy);
    int32_t top = 0;
    for (const uint8_t strength : {0, 100, 255}) {
        ShadowDrawer shaded(picture, strength);
        for (const YColor color : {kWhite, kBlack}) {
            shaded.AlignedTextOut(font, {0, top, 999, top + 14},
                "A shadow in the opposite colour keeps a text readable on every background, "
                "whether that is dark or light, as here",
                TextHCenter, color, YColorOp::Alphablend);
            // Three strengths in two colours make six lines of 16 pixels, 96 in all, which end
            // above the row of operations at 100.
            top += 16;
        }
    }
    YDrawerToYBitmap plain(&picture);
    for (int32_t op = 1; op <= 16; ++op) {
        // Each number from 1 to 16 is cast to an operation and draws its own label. The cells are
        // 62 apart, so the last ends at 992, within the width of 1000.
        plain.AlignedTextOut(font, {(op - 1) * 62, 100, op * 62, 129}, FormatText("Op {0}", op), TextVCenter,
            {40, 120, 220, 255}, static_cast<YColorOp>(op));
    }
    drawer.BitBlt(picture.GetBounds(), picture, {0, 0}, 255, YColorOp::Copy);
});

} // namespace
