#pragma once

#include "core/containers/BucketTable.h"
#include "gfx/YAlphaMask.h"
#include "gfx/YFontDescriptor.h"

// Line feeds and other control characters stand in a text without being drawn.
constexpr bool HasGlyph(char32_t character) { return character >= u' ' || character == u'\t'; }

// The image of a character and its place, in pixels.
struct YGlyph {
    int32_t advanceX = 0; // to the next character
    int32_t advanceY = 0;
    int32_t left = 0; // of the image, from the pen
    int32_t top = 0; // of the image, from the top of the text line
    YAlphaMask mask; // without size where there is nothing to see
};

// What fits into one line of a text.
struct YTextLine {
    int32_t length = 0; // with the character at which the line breaks
    int32_t drawnLength = 0; // without it
    int32_t width = 0;
    int32_t blanks = 0; // among the drawn characters
    bool wraps = false; // because the next character does not fit
};

// A font file opened in one size and style, with the images of its characters. It must be unloaded before the
// module goes. What its face lacks is drawn by other fonts of this machine. There is no kerning, no joined
// letter and no text from right to left.
class YFont : public YFontDescriptor {
public:
    virtual void ClearGlyphCache();
    virtual void Unload();

    // Loading throws when FreeType cannot read the font. Glyphs and sizes come with SetSize alone.
    virtual void LoadByName(const YString& name, YFontStyle wanted, YFontMatch match);
    virtual void LoadFromFile(const YFontDescriptor& descriptor);
    virtual void LoadFromMemory(const void* data, int32_t size); // keeps using the data

    // Slants and widens the glyphs for what the face itself lacks.
    virtual void SetStyle(YFontStyle wanted);

    // In pixels: positive sizes are nominal, negative ones exact. A width of 0 follows the height.
    virtual void SetSize(double height, double width = 0);

    virtual void RenderGlyph(char32_t character, YGlyph& glyph); // leaves it empty on failure

    // Valid until the font is loaded, styled or sized anew.
    virtual YGlyph& GetGlyph(char32_t character);

    int32_t GetAscent() const { return ascent; } // from the top of a line to its baseline
    int32_t GetDescent() const { return descent; }
    int32_t GetLineHeight() const { return lineHeight; }
    int32_t GetCharacterSpacing() const { return characterSpacing; }
    void SetCharacterSpacing(int32_t pixels) { characterSpacing = pixels; }

    int32_t GetAdvance(char32_t character) { return GetGlyph(character).advanceX + characterSpacing; }
    int32_t GetTextWidth(const YString& text); // of all glyphs, as if they stood in one line

    // The character of the first line at x pixels from its start, and the width of those before it.
    int32_t GetCharIndexAt(const YString& text, int32_t x, int32_t* width = nullptr);

    // How many characters fit into the first line. It ends behind a blank or control character if it can.
    int32_t GetWrapPosition(const YString& text, int32_t maxWidth, int32_t* width = nullptr);

    // The same for the line that starts at any position.
    YTextLine MeasureLine(const YString& text, int32_t start, int32_t maxWidth);

private:
    void FinishLoading(int32_t error);
    void RenderMissingGlyph(YGlyph& glyph) const;

    YFontFace face;
    double height = 0; // as they were last set
    double width = 0;
    BucketTable<int32_t, std::unique_ptr<YGlyph>, 64> glyphs;
    int32_t ascent = 0;
    int32_t descent = 0;
    int32_t lineHeight = 0;
    int32_t characterSpacing = 0;
};
