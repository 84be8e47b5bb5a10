#pragma once

#include "gfx/YFont.h"
#include "gfx/YRect.h"
#include "gfx/YTextFlags.h"

struct YTextSource {
    YString text;
    YFont& font;
};

// A character as it is drawn.
struct YPlacedGlyph {
    const YGlyph* glyph = nullptr;
    YVector2DT<int> corner; // of its mask
};

// Breaks a text into lines inside a box, measures it and steps through its glyphs once. A line wraps at its
// last blank; a longer word is cut where the box ends.
class YTextLayout {
public:
    YTextLayout(const YRect& box, const YTextSource& source, YTextFlags flags);

    int32_t GetLineCount() const { return lineCount; }
    int32_t GetTotalHeight() const { return totalHeight; }
    int32_t GetWidestLine() const { return widestLine; }

    // False behind the last line that starts inside the box. Nothing else is clipped.
    bool NextGlyph(YPlacedGlyph& placed);

private:
    YTextLine MeasureLineAt(int32_t start) const;
    int32_t GetTopOffset() const;
    void PlaceLine(const YTextLine& line);
    bool NextLine();
    void AdvancePen(char32_t character, const YGlyph& glyph);

    const YRect box;
    const YTextSource source;
    const YTextFlags flags;

    int32_t lineCount = 0;
    int32_t totalHeight = 0;
    int32_t widestLine = 0;

    int32_t lineIndex = 0;
    int32_t nextLineStart = 0; // in the text
    int32_t nextLineTop;

    // Of the current line.
    YVector2DT<int> pen;
    int32_t position = 0; // in the text
    int32_t toDraw = 0;

    // What stretches it: pixels behind each character, and the rest of them, spread over the blanks.
    int32_t step = 0;
    int32_t remainder = 0;
    int32_t blanksLeft = 0;
};

// The width of the widest word, or of a single line.
int32_t ComputeTextMinimalWidth(const YTextSource& source, YTextFlags flags);

// The smallest width at which the wrapped text is not higher than this; if there is none, or with a single
// line, the width without wrapping.
int32_t ComputeTextWidthForHeight(const YTextSource& source, int32_t height, YTextFlags flags);

// The first line of a text. What does not fit into the width is left out, with an ellipsis in its place. A
// text of which nothing would be left stays.
YString ShortenLine(const YTextSource& source, int32_t width);
