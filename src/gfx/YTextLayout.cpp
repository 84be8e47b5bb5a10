/*
 * Lays out a text in two passes. The constructor measures line after line for the count, the
 * height and the widest line, then places the first. NextGlyph walks the characters of the current
 * line and has each further line measured again when it gets there, so no list of lines is kept.
 * PlaceLine sets the pen and the stretching, which AdvancePen applies glyph by glyph. The
 * functions at the end find widths with such layouts or cut a line by the font's measures.
 */
#include "gfx/YTextLayout.h"

#include "core/text/Surrogates.h"

namespace {

constexpr YRect kUnlimited{0, 0, INT32_MAX - 2, INT32_MAX - 2};
constexpr YTextFlags kNoFlags{};

} // namespace

YTextLayout::YTextLayout(const YRect& box, const YTextSource& source, YTextFlags flags)
    : box(box)
    , source(source)
    , flags(flags)
{
    const YTextLine firstLine = MeasureLineAt(0);
    int32_t start = 0;
    // A line of length 0 means the end of the text. An empty text so has no lines, and NextGlyph
    // returns false at once.
    for (YTextLine line = firstLine; line.length > 0; line = MeasureLineAt(start)) {
        start += line.length;
        ++lineCount;
        totalHeight += source.font.GetLineHeight();
        widestLine = std::max(widestLine, line.width);
        if (flags & TextSingleLine) {
            break;
        }
    }
    nextLineTop = box.top + GetTopOffset();
    if (lineCount > 0) {
        PlaceLine(firstLine);
    }
}

YTextLine YTextLayout::MeasureLineAt(int32_t start) const
{
    const int32_t maxWidth = flags & TextSingleLine ? INT32_MAX : box.GetWidth();
    return source.font.MeasureLine(source.text, start, maxWidth);
}

int32_t YTextLayout::GetTopOffset() const
{
    // A text higher than its box starts at the top and loses lines at the bottom. With 40 pixels
    // to spare, centring moves it down by 20 and TextBottom by 40.
    const int32_t rest = std::max(box.GetHeight() - totalHeight, 0);
    if (flags & TextVCenter) {
        return rest / 2;
    }
    return flags & TextBottom ? rest : 0;
}

void YTextLayout::PlaceLine(const YTextLine& line)
{
    pen = {box.left, nextLineTop};
    nextLineTop += source.font.GetLineHeight();
    position = nextLineStart;
    nextLineStart += line.length;
    toDraw = line.drawnLength;
    step = remainder = 0;

    const int32_t rest = box.GetWidth() - line.width;
    // TextJustify is made of the bits of TextHCenter and TextRight, so it has to be compared whole
    // and before them.
    if ((flags & TextJustify) == TextJustify) {
        if (line.wraps) {
            const int32_t gaps = line.length - 1;
            // With 25 pixels to spare and a length of 11, each character gets 2 more and 5 remain
            // for the blanks.
            step = gaps > 0 ? rest / gaps : 0;
            remainder = rest - gaps * step;
            blanksLeft = line.blanks;
        }
    } else if (flags & TextHCenter) {
        // The rest is negative for a line wider than the box, which then sticks out on both sides:
        // 5 moves the pen by 3, -5 by -2.
        pen.x += (rest + 1) >> 1;
    } else if (flags & TextRight) {
        pen.x += rest;
    }
}

bool YTextLayout::NextGlyph(YPlacedGlyph& placed)
{
    do {
        while (toDraw > 0) {
            --toDraw;
            const char32_t character = GetCharacter(source.text, position++);
            if (HasGlyph(character)) {
                const YGlyph& glyph = source.font.GetGlyph(character);
                placed = {&glyph, {pen.x + glyph.left, pen.y + glyph.top}};
                AdvancePen(character, glyph);
                return true;
            }
        }
    } while (NextLine());
    return false;
}

bool YTextLayout::NextLine()
{
    // A line that starts on the box's last pixel row is still drawn.
    if (++lineIndex >= lineCount || nextLineTop > box.bottom) {
        return false;
    }
    PlaceLine(MeasureLineAt(nextLineStart));
    return true;
}

void YTextLayout::AdvancePen(char32_t character, const YGlyph& glyph)
{
    pen.x += glyph.advanceX + source.font.GetCharacterSpacing() + step;
    pen.y += glyph.advanceY;
    if (character <= u' ' && blanksLeft > 0) {
        // Dividing what is left by the blanks left loses no pixel: 5 over two blanks gives 2, then
        // 3.
        const int32_t share = remainder / blanksLeft--;
        pen.x += share;
        remainder -= share;
    }
}

int32_t ComputeTextMinimalWidth(const YTextSource& source, YTextFlags flags)
{
    if (flags & TextSingleLine) {
        return YTextLayout(kUnlimited, source, flags).GetWidestLine();
    }
    int32_t widest = 0;
    int32_t word = 0;
    for (int i = 0; i < source.text.GetLength(); ++i) {
        const char32_t character = GetCharacter(source.text, i);
        if (HasGlyph(character) && character > U' ') {
            // A character that is neither drawn nor blank leaves the word as wide as it was.
            word += source.font.GetAdvance(character);
        } else if (source.text[i] <= u' ') {
            word = 0;
        }
        widest = std::max(widest, word);
    }
    return widest;
}

int32_t ComputeTextWidthForHeight(const YTextSource& source, int32_t height, YTextFlags flags)
{
    int32_t fitting = YTextLayout(kUnlimited, source, kNoFlags).GetWidestLine();
    if (flags & TextSingleLine) {
        return fitting;
    }
    int32_t tooNarrow = ComputeTextMinimalWidth(source, kNoFlags);
    while (fitting - tooNarrow > 1) {
        const int32_t width = tooNarrow + (fitting - tooNarrow) / 2;
        const YTextLayout layout({0, 0, width - 1, kUnlimited.bottom}, source, kNoFlags);
        if (layout.GetTotalHeight() <= height) {
            // Taking the widest line instead of the tried width narrows the search faster: between
            // 40 and 200 it tries 120, and if the widest line there has 113, goes on from 113. It
            // also lets the result reach the minimal width itself.
            fitting = layout.GetWidestLine();
        } else {
            tooNarrow = width;
        }
    }
    return fitting;
}

YString ShortenLine(const YTextSource& source, int32_t width)
{
    constexpr char16_t kEllipsis = u'\u2026';
    const auto& [text, font] = source;
    int kept = font.GetCharIndexAt(text, width);
    if (kept == text.GetLength() || text[kept] == u'\n') {
        return text.SubString(0, kept);
    }
    // Room for the ellipsis is taken off only now, or a line that just fits would be cut.
    kept = font.GetCharIndexAt(text, width - font.GetAdvance(kEllipsis));
    // No blank stands before the ellipsis, and no surrogate pair is left with its first half
    // alone.
    while (kept > 0 && (text[kept - 1] <= u' ' || IsHighSurrogate(text[kept - 1]))) {
        --kept;
    }
    return kept > 0 ? text.SubString(0, kept) + YString(kEllipsis) : text;
}
