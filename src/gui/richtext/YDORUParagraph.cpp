/*
 * Breaks runs of formatted text and images into lines, and measures and paints those. A
 * RunIterator walks over the items, FormLine gathers one line of them, and LayoutLines hands line
 * after line to the caller's action, so that measuring and painting break in the same places. No
 * line is stored: Paint forms them again, which agrees with an earlier Layout only for the same
 * width and context. The iterators point into the list of runs, which must not change while one is
 * in use.
 */
#include "gui/richtext/YDORUParagraph.h"

#include "core/text/Surrogates.h"
#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gfx/YFont.h"

namespace {

using Run = YDORUParagraph::Run;

YFont& GetFont(YDrawer& drawer, const Run& run, int32_t otherwise)
{
    return *drawer.GetStdFont(run.format.font ? static_cast<int32_t>(*run.format.font) : otherwise);
}

// Where no text is measured, a run without a font of its own counts with the control's, not the context's.
int32_t GetNominalHeight(YDrawer& drawer, const Run& run) { return GetFont(drawer, run, -1).GetLineHeight(); }

// Steps through the items of a paragraph: its characters and images.
class RunIterator {
public:
    RunIterator(const YDORUContext& context, const std::vector<Run>& runs)
        : context(&context)
        , run(runs.data())
        , end(runs.data() + runs.size())
    {
        LoadRun();
    }

    bool IsAtEnd() const { return run == end; }
    void Advance()
    {
        // LoadRun never stops at an empty run, so position is a valid index until this step leaves
        // the run.
        if (++position == run->text.GetLength()) {
            ++run;
            LoadRun();
        }
    }

    const Run& GetRun() const { return *run; }
    YFont& GetRunFont() const { return *font; }
    char32_t GetCharacter() const { return ::GetCharacter(run->text, position); }

    // Control characters such as tabs and line feeds count as blanks. The blank that stands for an
    // image does not, so an image clings to its neighbours like a letter.
    bool IsBreak() const { return !run->image && run->text[position] <= u' '; } // where a line may end
    bool TakesRoom() const { return HasGlyph(GetCharacter()); }
    YSize GetSize() const
    {
        if (run->image) {
            return run->image->GetSize(*context);
        }
        return {TakesRoom() ? font->GetAdvance(GetCharacter()) : 0, font->GetLineHeight()};
    }

private:
    void LoadRun()
    {
        position = 0;
        while (run != end && run->text.IsEmpty()) {
            ++run;
        }
        if (run != end) {
            font = &GetFont(context->drawer, *run, context->font);
        }
    }

    const YDORUContext* context;
    const Run* run;
    const Run* end;
    int32_t position = 0;
    YFont* font = nullptr;
};

struct LineLayout {
    int32_t count = 0; // of items, with the one at which the line breaks
    int32_t paintedCount = 0; // without it
    int32_t blanks = 0; // among the painted ones
    int32_t width = 0;
    int32_t height = 0;
    int32_t ascent = 0; // from the top to the baseline of all its text
    bool wraps = false; // because the next item does not fit
};

// Forms the line that starts at the iterator, and moves that to the start of the next one. Without a width
// the line ends only at a line feed.
LineLayout FormLine(RunIterator& item, std::optional<int32_t> room)
{
    LineLayout line;
    LineLayout lineToBreak; // as it is when it ends at the last item that may end it
    // Used only after a break has been found, that is, when lineToBreak.count is above 0.
    RunIterator lastBreak = item;
    // Goes back to the last break and starts the next line behind it, so the blank or line feed is
    // taken but not painted. With 10 pixels for each character and a room of 45, "ab cd" overflows
    // at d: the line is "ab", 20 wide, with count 3 and paintedCount 2, and the next one starts at
    // c.
    const auto endAtBreak = [&](bool wraps) {
        item = lastBreak;
        item.Advance();
        lineToBreak.wraps = wraps;
        return lineToBreak;
    };

    for (; !item.IsAtEnd(); item.Advance()) {
        const YSize size = item.GetSize();
        // Text counts for the height even when it takes no room, so a line with nothing but a line
        // feed is as high as its font. An image adds its height only once it fits.
        if (!item.GetRun().image) {
            line.height = std::max(line.height, size.y);
            line.ascent = std::max(line.ascent, item.GetRunFont().GetAscent());
        }
        if (item.IsBreak()) {
            // The copy is made before the break's own width is added, so a blank that no longer
            // fits ends the line instead of starting the next.
            lineToBreak = line;
            ++lineToBreak.count;
            lastBreak = item;
            if (item.GetCharacter() == u'\n') {
                return endAtBreak(false);
            }
        }
        if (item.TakesRoom()) {
            if (room && line.width + size.x > *room) {
                // Without a break to go back to, the word is cut and the iterator stays at the
                // item that does not fit.
                line.wraps = true;
                return lineToBreak.count > 0 ? endAtBreak(true) : line;
            }
            line.width = LimitLength(line.width + size.x);
            line.height = std::max(line.height, size.y);
            line.blanks += item.IsBreak();
        }
        line.paintedCount = ++line.count;
    }
    // Equal counts mean that the last item taken was a break, or that there was no item.
    if (!room && lineToBreak.count == line.count) {
        line.paintedCount = lineToBreak.paintedCount; // a blank at the end has its width, but no ground
    }
    return line;
}

// Calls action(first item, line) as long as that answers true. A line that takes no item ends the paragraph.
template <typename Action>
void LayoutLines(RunIterator item, bool singleLine, int32_t width, const Action& action)
{
    // Each line that goes on has taken at least one item, so the loop ends. FormLine moves the
    // iterator, hence the copy of the line's start.
    for (bool goesOn = true; goesOn;) {
        const RunIterator first = item;
        const LineLayout line = FormLine(item, singleLine ? std::nullopt : std::optional(width));
        goesOn = line.count > 0 && action(first, line) && !singleLine;
    }
}

// What stretches a line: pixels behind each item, and the rest of them, spread over the blanks.
struct Justification {
    int32_t TakeForBlank()
    {
        // Dividing by the blanks still left loses no pixel: a remainder of 3 over 2 blanks gives
        // 1, then 2.
        const int32_t share = blanksLeft > 0 ? remainder / blanksLeft-- : 0;
        remainder -= share;
        return share;
    }

    int32_t step = 0;
    int32_t remainder = 0;
    int32_t blanksLeft = 0;
};

// Paints the lines of one paragraph.
class LinePainter {
public:
    LinePainter(const YDORUContext& context, YColor invertedGround, bool inverted)
        : context(context)
        , invertedGround(invertedGround)
        , inverted(inverted)
    {
    }

    void Paint(RunIterator item, const LineLayout& line, YPoint pen, Justification justification)
    {
        for (int32_t i = 0; i < line.paintedCount; ++i, item.Advance()) {
            if (!item.TakesRoom()) {
                continue;
            }
            const int32_t width = item.GetSize().x + (item.IsBreak() ? justification.TakeForBlank() : 0);
            // Right and bottom edges belong to the rectangle, hence the - 1. The cell is as high
            // as the line, so inverted characters in different fonts have grounds of equal height.
            const YRect cell{pen.x, pen.y, pen.x + width - 1, pen.y + line.height - 1};
            if (item.GetRun().image) {
                item.GetRun().image->Paint(context, cell, inverted);
            } else {
                PaintCharacter(item, cell, line.ascent);
            }
            pen.x = LimitLength(pen.x + width + justification.step);
        }
    }

private:
    void PaintCharacter(const RunIterator& item, const YRect& cell, int32_t ascent)
    {
        const Run& run = item.GetRun();
        // The painter lives through all lines of the paragraph, so a run that wraps has its colour
        // worked out once.
        if (&run != coloredRun) {
            coloredRun = &run;
            color = GetTextColor(run.format);
        }
        if (run.format.colorInverted) {
            context.drawer.FillRectangle(cell, invertedGround, YColorOp::Alphablend);
        }
        YFont& font = item.GetRunFont();
        YGlyph& glyph = font.GetGlyph(item.GetCharacter());
        if (glyph.mask.GetWidth() > 0) {
            // All fonts share the line's baseline: with a line ascent of 20, a font whose ascent
            // is 12 starts 8 pixels below the top.
            const YPoint corner{cell.left + glyph.left, cell.top + ascent - font.GetAscent() + glyph.top};
            context.drawer.AlphaMask(
                glyph.mask.GetBounds().MovedTo(corner), glyph.mask, {}, color, YColorOp::Alphablend);
        }
    }

    YColor GetTextColor(const YDORUParagraph::Format& format) const
    {
        const YColor own =
            ScaleAlpha(format.color ? context.drawer.GetColor(*format.color) : context.color, format.alpha);
        // Two inversions cancel each other out.
        return inverted != format.colorInverted ? InvertValue(own) : own;
    }

    const YDORUContext& context;
    const YColor invertedGround;
    const bool inverted;
    const Run* coloredRun = nullptr; // whose colour is known
    YColor color;
};

int32_t GetIndent(YDORUAlignment alignment, int32_t spare)
{
    // Centring rounds up: 5 spare pixels give an indent of 3. A single line may be wider than the
    // rectangle; spare is then negative, and a right-aligned line starts to the left of it.
    switch (alignment) {
    case YDORUAlignment::Center: return (spare + 1) >> 1;
    case YDORUAlignment::Right: return spare;
    default: return 0;
    }
}

Justification Justify(YDORUAlignment alignment, const LineLayout& line, int32_t spare)
{
    // The last line and those ended by a line feed are not stretched. A count of 1 would divide by
    // zero below.
    if (alignment != YDORUAlignment::Justify || !line.wraps || line.count < 2) {
        return {};
    }
    // With 23 spare pixels and a count of 6, the step is 4 and the blanks share the other 3.
    return {spare / (line.count - 1), spare % (line.count - 1), line.blanks};
}

} // namespace

std::unique_ptr<YDORUItem> YDORUParagraph::Clone() const { return std::make_unique<YDORUParagraph>(*this); }

void YDORUParagraph::SetFormat(const Format& format)
{
    // An empty last run is reused, so format changes with no text between them leave no empty runs
    // behind.
    if (!runs.back().text.IsEmpty()) {
        runs.emplace_back();
    }
    runs.back().format = format;
}

void YDORUParagraph::AppendText(YString text)
{
    // The first run is empty only as long as nothing has been kept, so several texts of blanks
    // alone are all dropped. An image counts as text, and blanks after it stay.
    if (runs.front().text.IsEmpty()) {
        text.TrimLeft();
    }
    runs.back().text.Append(text);
}

void YDORUParagraph::AppendImage(const YDORUImage& image)
{
    // This has to be a copy: SetFormat may enlarge the list, and a reference into it would dangle.
    const Format format = runs.back().format;
    SetFormat(format);
    runs.back().text = " ";
    runs.back().image = image;
    // Opens a fresh run, so that later text does not join the image's.
    SetFormat(format);
}

int32_t YDORUParagraph::Layout(const YDORUContext& context, int32_t width, int32_t)
{
    return height = ComputeMinimalSize(context, width).y;
}

YSize YDORUParagraph::ComputeMinimalSize(const YDORUContext& context, int32_t width)
{
    YSize size;
    LayoutLines({context, runs}, singleLine, width, [&](const RunIterator&, const LineLayout& line) {
        size = {std::max(size.x, line.width), LimitLength(size.y + line.height)};
        return true;
    });
    // A paragraph that forms no line still gets the height of its first run's font.
    if (size.y == 0) {
        size.y = GetNominalHeight(context.drawer, runs.front());
    }
    return size;
}

int32_t YDORUParagraph::GetNarrowestWidth(const YDORUContext& context)
{
    return singleLine ? ComputeMinimalSize(context, kDORULargestLength).x : GetWidestWord(context);
}

int32_t YDORUParagraph::GetHeight(const YDORUContext& context) const
{
    // No line is formed here; the highest font among the runs stands for the height, however the
    // text would wrap.
    int32_t highest = 0;
    for (const Run& run : runs) {
        highest = std::max(highest, GetNominalHeight(context.drawer, run));
    }
    return highest;
}

void YDORUParagraph::Paint(const YDORUContext& context, const YRect& rectangle, bool inverted) const
{
    // The background is painted while the painter's arguments are evaluated, and so before any
    // line. Its answer decides whether the text is inverted.
    const YColor textColor = context.drawer.GetColor(YStdColor::Text);
    LinePainter painter(context, inverted ? GetComplement(textColor) : textColor,
        PaintBackground(context, rectangle, inverted));

    const YRect clip = context.drawer.GetClipRect();
    const int32_t width = rectangle.GetWidth();
    int32_t top = rectangle.top;
    LayoutLines({context, runs}, singleLine, width, [&](const RunIterator& first, const LineLayout& line) {
        // Accents and tails may leave their line, but not by a whole one.
        if (top + 2 * line.height > clip.top && top - line.height <= clip.bottom) {
            const int32_t spare = width - line.width;
            painter.Paint(first, line, {rectangle.left + GetIndent(alignment, spare), top},
                Justify(alignment, line, spare));
        }
        top += line.height;
        return top <= rectangle.bottom;
    });
}

int32_t YDORUParagraph::GetWidestWord(const YDORUContext& context) const
{
    int32_t widest = 0;
    int32_t word = 0;
    for (RunIterator item(context, runs); !item.IsAtEnd(); item.Advance()) {
        // Follows FormLine's breaks, so an image adds to the word it touches. A blank adds
        // nothing, as a line drops it where it wraps.
        word = item.IsBreak() ? 0 : LimitLength(word + item.GetSize().x);
        widest = std::max(widest, word);
    }
    return widest;
}
