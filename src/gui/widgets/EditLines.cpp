/*
 * Maps between text positions and pixels, splits the text into lines, and paints it. WrapLines
 * fills lines, widestLine and linesPerPage, on which the scroll bars, the caret's line and the
 * painting of several lines depend, so it has to run again when the width or the wrapping changes.
 * A multi-line edit scrolls by firstVisibleLine and horizontalOffset, which are read back from the
 * bars. A single line has one empty entry in lines and scrolls by firstVisibleCharacter, which is
 * settled during painting.
 */
#include "core/text/Surrogates.h"
#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gfx/YFont.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YScrollBar.h"
#include "gui/window/YStyle.h"

// How an edit measures, wraps, scrolls and paints its text.

namespace {

constexpr int32_t kTextMargin = 3; // left and right, in the style's units

} // namespace

// ---- Measuring

YRect YEdit::GetTextRect() const
{
    const int32_t margin = GetStyle().ScaleX(kTextMargin);
    return {innerRect.left + margin, innerRect.top, innerRect.right - margin, innerRect.bottom};
}

YSize YEdit::GetMinimalContentSize() { return {0, minimumLineCount * GetLineHeight()}; }

YPlasticity YEdit::GetPlasticity() { return {.horizontal = true, .vertical = multiLine}; }

// At least 1, because FindLineAt and WrapLines divide by it.
int32_t YEdit::GetLineHeight() const { return std::max(1, GetFont()->GetLineHeight()); }

YString YEdit::GetDisplayText(Range range) const
{
    if (!IsMasked()) {
        return text.SubString(range.start, range.GetLength());
    }
    // There is one mask for each UTF-16 unit, so indices into the text and into what is shown stay
    // the same.
    const std::u16string masks(range.GetLength(), maskCharacter);
    return YString::CopyFromUnits(masks.data(), range.GetLength());
}

int32_t YEdit::GetAdvance(YFont& textFont, int32_t index) const
{
    const char32_t shown = IsMasked() ? maskCharacter : GetCharacter(text, index);
    return HasGlyph(shown) ? textFont.GetAdvance(shown) : 0;
}

int32_t YEdit::MeasureText(Range range) const
{
    YFont& textFont = *GetFont();
    int32_t width = 0;
    for (int32_t i = range.start; i < range.end; ++i) {
        width += GetAdvance(textFont, i);
    }
    return width;
}

// The character at x pixels from the start of the range, or its end.
int32_t YEdit::FindIndexAt(Range range, int32_t x) const
{
    YFont& textFont = *GetFont();
    int32_t index = range.start;
    // With characters 10 pixels wide, x = 25 leaves 15, then 5, then -5, and the result is the
    // third character. A negative x gives the start of the range, and an x behind the text gives
    // its end.
    while (index < range.end && (x -= GetAdvance(textFont, index)) >= 0) {
        ++index;
    }
    return index;
}

// Where the longest stretch of text begins that ends there and is no wider.
int32_t YEdit::FindStartThatFits(int32_t end, int32_t width) const
{
    YFont& textFont = *GetFont();
    int32_t start = end;
    // With characters 10 pixels wide, a width of 25 takes in two of them, so an end of 5 gives 3.
    // A negative width takes in none and gives the end itself.
    while (start > 0 && (width -= GetAdvance(textFont, start - 1)) >= 0) {
        --start;
    }
    // The stretch must not begin with the second half of a pair whose first half did not fit; it
    // then starts one unit later.
    return start > 0 && start < end && GetCharacter(text, start) == 0 ? start + 1 : start;
}

int32_t YEdit::PositionFromPoint(YPoint point) const
{
    if (centerText) {
        return caret;
    }
    const YRect area = GetTextRect();
    const int32_t x = point.x - area.left;
    if (multiLine) {
        return FindIndexAt(lines[FindLineAt(point.y)], x + horizontalOffset);
    }
    // PaintSingleLine adjusts the first visible character, so before the next painting it may
    // still lie behind the end of a text that has become shorter.
    const int32_t first = std::min(firstVisibleCharacter, text.GetLength());
    // Left of the area the hidden characters are counted backwards. If they are 10 pixels wide and
    // character 5 is the first visible, x from -1 to -10 gives 4 and x = -11 gives 3, so dragging
    // out to the left scrolls.
    return x >= 0 ? FindIndexAt({first, text.GetLength()}, x)
                  : std::max(0, FindStartThatFits(first, -x - 1) - 1);
}

int32_t YEdit::FindLineAt(int32_t y) const
{
    const int32_t line = (firstVisibleLine * GetLineHeight() + y - GetTextRect().top) / GetLineHeight();
    return std::clamp<int32_t>(line, 0, std::ssize(lines) - 1);
}

int32_t YEdit::GetCaretLine() const
{
    // Finds the first line that ends at or behind the caret, or else the last. For lines {0, 5}
    // and {5, 9} a caret at 5 finds the first; as the second starts there too, it wins unless
    // caretEndsLine is set.
    auto line = std::ranges::lower_bound(lines.begin(), lines.end() - 1, caret, {}, &Range::end);
    if (!caretEndsLine && line + 1 < lines.end() && line[1].start == caret) {
        ++line;
    }
    return static_cast<int32_t>(line - lines.begin());
}

// ---- Wrapping and scrolling

void YEdit::UpdateWindowRect()
{
    YControl::UpdateWindowRect();
    WrapLines();
}

void YEdit::WrapLines()
{
    const YRect area = GetTextRect();
    lines.clear();
    if (!multiLine || area.right < area.left) {
        lines.emplace_back();
        firstVisibleLine = 0;
        return;
    }

    YFont& textFont = *GetFont();
    const int32_t length = text.GetLength();
    widestLine = 0;
    for (int32_t start = 0; start < length;) {
        YTextLine line = textFont.MeasureLine(text, start, wrapLines ? area.right - area.left : INT32_MAX);
        // Without this step an edit narrower than one character would loop here forever.
        if (line.length == 0) { // not even one character fits
            line.length = line.drawnLength = 1;
        }
        lines.push_back({start, start + line.drawnLength});
        widestLine = std::max(widestLine, line.width);
        start += line.length;
    }
    // An empty text, or one that ends with a line break, needs an empty last line for the caret to
    // stand on.
    if (length == 0 || text[length - 1] == u'\n') {
        lines.push_back({length, length});
    }
    // The drawn length may leave out units at the end of a line. The last line takes them back, so
    // that the end of the text belongs to a line.
    lines.back().end = length;
    linesPerPage = std::max(1, area.GetHeight() / GetLineHeight());
    UpdateScrollBars();
}

void YEdit::ShowScrollBars()
{
    verticalBar.SetVisible(multiLine);
    horizontalBar.SetVisible(multiLine && !wrapLines);
    if (keyButton) {
        keyButton->layoutRatio.y = multiLine ? 0 : 100; // beside the first line
    }
    // A single line makes WrapLines return early, without the repaint that OnScroll brings, hence
    // the one below.
    WrapLines();
    Repaint();
}

// The bars limit how far the text is scrolled.
void YEdit::UpdateScrollBars()
{
    const YRect area = GetTextRect();
    horizontalBar.SetRange(0, widestLine, horizontalOffset, area.right - area.left);
    verticalBar.SetRange(0, static_cast<int32_t>(lines.size()) - 1, firstVisibleLine, linesPerPage);
    OnScroll();
}

void YEdit::OnScroll()
{
    firstVisibleLine = std::min<int32_t>(verticalBar.GetPosition(), std::ssize(lines) - 1);
    horizontalOffset = wrapLines ? 0 : horizontalBar.GetPosition();
    Repaint();
}

// A single line follows its caret when it is painted.
void YEdit::EnsureCaretVisible()
{
    if (!multiLine) {
        return;
    }
    const YWindowLock lock(*this);
    const int32_t line = GetCaretLine();
    firstVisibleLine = std::clamp(firstVisibleLine, line - linesPerPage + 1, line);
    if (!wrapLines) {
        const int32_t x = MeasureText({lines[line].start, caret});
        // In an area 100 pixels wide a caret at 150 turns offset 0 into 51, which puts it on the
        // last pixel column. A caret at 30 then turns 51 into 30, the first column.
        horizontalOffset = std::max(std::min(horizontalOffset, x), x - GetTextRect().GetWidth() + 1);
    }
    UpdateScrollBars();
}

// ---- Painting

static constexpr uint8_t kSelectionAlpha = 100;

void YEdit::Paint(YDrawer& drawer)
{
    const YRect area = GetTextRect();
    // Text scrolled to the side is drawn from left of the area, so it has to be clipped; the guard
    // must exist before the clip changes.
    const RestoreDrawerClip clip(drawer);
    drawer.SetClipRect(drawer.GetClipRect().ClippedTo(area));

    if (text.IsEmpty() && !IsFocusedControl()) {
        const YTextFlags place = TextSingleLine | (multiLine ? YTextFlags{} : TextVCenter);
        drawer.AlignedTextOut(*drawer.GetStdFont(YStdFont::Italic), area, placeholder,
            centerText ? place | TextHCenter : place, GetColor(YStdColor::Text), YColorOp::Alphablend);
    } else if (multiLine) {
        PaintLines(drawer, area);
    } else {
        PaintSingleLine(drawer, area);
    }
}

// The caret stays in view, and no room stays empty behind a text whose beginning is hidden.
void YEdit::PaintSingleLine(YDrawer& drawer, const YRect& area)
{
    const int32_t length = text.GetLength();
    // One pixel less than the area, whose right edge is included, so that a caret behind the last
    // character still shows.
    const int32_t width = area.right - area.left;
    // With room for 5 equal characters, a caret at the end of 12 makes 7 the first. Moving it to 3
    // makes that 3, and shortening the text to 6 then makes it 1, which fills the area again.
    firstVisibleCharacter = std::max(FindStartThatFits(caret, width),
        std::min({firstVisibleCharacter, caret, FindStartThatFits(length, width)}));
    // One more character is drawn, as the right edge may cut through it.
    const int32_t end = std::min(length, FindIndexAt({firstVisibleCharacter, length}, width) + 1);

    const int32_t top = area.top + (area.GetHeight() - GetLineHeight()) / 2;
    PaintLine(
        drawer, {firstVisibleCharacter, end}, {area.left, top, area.right, top + GetLineHeight() - 1}, true);
}

void YEdit::PaintLines(YDrawer& drawer, const YRect& area)
{
    const int32_t height = GetLineHeight();
    const int32_t caretLine = GetCaretLine();
    int32_t top = area.top;
    for (int32_t i = firstVisibleLine; i < std::ssize(lines) && top <= area.bottom; ++i, top += height) {
        PaintLine(drawer, lines[i], {area.left - horizontalOffset, top, area.right, top + height - 1},
            i == caretLine);
    }
}

void YEdit::PaintLine(YDrawer& drawer, Range line, YRect box, bool holdsCaret)
{
    if (centerText) {
        box.left += std::max(0, (box.GetWidth() - MeasureText(line)) / 2);
    }
    // Clamping leaves only this line's share of a selection: {3, 20} becomes 5 to 12 in line {5,
    // 12}. In a line outside it both edges coincide and nothing is filled.
    const auto edgeOf = [&](int32_t index) {
        return box.left + MeasureText({line.start, std::clamp(index, line.start, line.end)});
    };
    if (const Range selection = GetSelection(); edgeOf(selection.start) < edgeOf(selection.end)) {
        drawer.FillRectangle({edgeOf(selection.start), box.top, edgeOf(selection.end) - 1, box.bottom},
            ScaleAlpha(GetColor(YStdColor::Highlight), kSelectionAlpha), YColorOp::Alphablend);
    }
    const YColor color = GetColor(YStdColor::Text);
    drawer.AlignedTextOut(*GetFont(), box, GetDisplayText(line), TextSingleLine, color, YColorOp::Alphablend);
    if (holdsCaret && caretShown) {
        const int32_t x = edgeOf(caret);
        // The caret inverts what is beneath it, so it comes after the selection and the text.
        drawer.FillRectangle({x, box.top, x, box.bottom}, color, YColorOp::Invert);
    }
}
