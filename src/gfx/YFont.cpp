/*
 * Turns the characters of one open face into coverage masks through FreeType and measures text
 * with them. Loading opens the face and reads its name and style; SetSize then sets the pixel size
 * and line metrics that glyphs need. GetGlyph renders a character at its first request and caches
 * the result. Measuring goes through it too, so measuring a text also renders it. Changing the
 * face, style or size clears the cache and so ends the references given out.
 */
#include "gfx/YFont.h"

#include "core/YStream.h"
#include "core/text/Surrogates.h"
#include "core/text/Translation.h"
#include "io/module/YModule.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_BITMAP_H

#include <cmath>

namespace {

constexpr FT_Fixed kOne = 0x10000;
constexpr FT_Fixed kBoldWidth = kOne * 5 / 4;
// In 16.16 fixed point this is 0.25: a point 16 pixels above the baseline moves 4 to the right.
constexpr FT_Fixed kItalicSlant = kOne / 4;

constexpr int32_t kUnitsPerPixel = 64;
constexpr double kLargestSize = 32767;

int32_t ToPixels(FT_Pos units) { return static_cast<int32_t>(units / kUnitsPerPixel); }

FT_Error SetFaceSize(FT_Face face, double height, double width)
{
    if (!(std::abs(height) <= kLargestSize && std::abs(width) <= kLargestSize)) { // as also what is no number
        return FT_Err_Invalid_Argument;
    }
    if (height >= 0 && width >= 0) {
        return FT_Set_Char_Size(face, static_cast<FT_F26Dot6>(width * kUnitsPerPixel),
            static_cast<FT_F26Dot6>(height * kUnitsPerPixel), 0, 0);
    }
    // One negative size is enough to come here, and a positive one beside it becomes 0: height -16
    // with width 8 asks for 16 pixels and a width that follows.
    return FT_Set_Pixel_Sizes(
        face, static_cast<FT_UInt>(std::max(-width, 0.0)), static_cast<FT_UInt>(std::max(-height, 0.0)));
}

// Joiners, marks of direction and choices of a variant.
bool IsInvisible(char32_t character)
{
    return (character >= 0x200B && character <= 0x200F) || (character >= 0x202A && character <= 0x202E)
        || (character >= 0x2060 && character <= 0x206F) || (character >= 0xFE00 && character <= 0xFE0F)
        || character == 0xFEFF || (character >= 0xE0000 && character <= 0xE0FFF);
}

// FreeType's images have 1, 2, 4 or 8 bits for each pixel.
class GreyImage {
public:
    explicit GreyImage(const FT_Bitmap& source)
    {
        FT_Bitmap_Init(&bitmap);
        if (FT_Bitmap_Convert(FontLibrary, &source, &bitmap, 1) != 0) {
            bitmap.rows = 0;
        }
    }
    GreyImage(const GreyImage&) = delete;
    GreyImage& operator=(const GreyImage&) = delete;
    ~GreyImage() { FT_Bitmap_Done(FontLibrary, &bitmap); }

    void CopyTo(YAlphaMask& mask) const
    {
        const auto width = static_cast<int32_t>(bitmap.width);
        const auto height = static_cast<int32_t>(bitmap.rows);
        // A blank has no image. Stopping here also keeps GetWhite from reading the maximum of an
        // empty row.
        if (width == 0 || height == 0) {
            return;
        }
        const int32_t white = GetWhite();
        mask.SetSize(width, height);
        for (int32_t y = 0; y < height; ++y) {
            const uint8_t* const row = GetRow(y);
            for (int32_t x = 0; x < width; ++x) {
                mask.SetCoverage(x, y, static_cast<uint8_t>(row[x] * 255 / white));
            }
        }
        mask.BuildRuns();
    }

private:
    const uint8_t* GetRow(int64_t y) const { return bitmap.buffer + y * bitmap.pitch; }

    // A decimal point that covers less than half a pixel would hardly be seen.
    int32_t GetWhite() const
    {
        const int32_t white = bitmap.num_grays - 1;
        int32_t strongest = 0;
        for (int64_t y = 0; y < bitmap.rows; ++y) {
            strongest = std::max<int32_t>(strongest, *std::max_element(GetRow(y), GetRow(y) + bitmap.width));
        }
        // With 256 greys and a strongest value of 100, white drops from 255 to 112, and that
        // pixel's coverage rises from 100 to 227.
        return strongest > 0 && strongest < white / 2 ? strongest * 9 / 8 : white;
    }

    FT_Bitmap bitmap;
};

} // namespace

void YFont::ClearGlyphCache() { glyphs.Clear(); }

void YFont::Unload()
{
    ClearGlyphCache();
    face.reset();
    ascent = descent = lineHeight = 0;
}

void YFont::LoadByName(const YString& name, YFontStyle wanted, YFontMatch match)
{
    LoadFromFile(FindSystemFont(name, wanted, match));
    SetStyle(wanted);
}

// The descriptor may be this font itself, as Unload leaves filePath alone. The path is stored last
// because FinishLoading throws on failure.
void YFont::LoadFromFile(const YFontDescriptor& descriptor)
{
    Unload();
    FinishLoading(OpenFontFile(descriptor.GetFilePath(), face));
    filePath = descriptor.GetFilePath();
}

void YFont::LoadFromMemory(const void* data, int32_t size)
{
    Unload();
    FT_Face opened = nullptr;
    const FT_Error error =
        FT_New_Memory_Face(FontLibrary, static_cast<const FT_Byte*>(data), size, 0, &opened);
    face.reset(opened);
    FinishLoading(error);
}

void YFont::FinishLoading(int32_t error)
{
    if (error != 0) {
        ThrowInvalidContents(
            error == FT_Err_Unknown_File_Format ? "Unknown font file format." : "Invalid font file format.");
    }
    SetFromFace(*face);
}

// Only adds: a style that the face has, or was given before, is neither removed nor applied twice.
// The matrix is read back first so that an earlier slant survives a later widening.
void YFont::SetStyle(YFontStyle wanted)
{
    ClearGlyphCache();
    FT_Matrix matrix = {kOne, 0, 0, kOne};
    FT_Get_Transform(face.get(), &matrix, nullptr);
    if (wanted.bold && !style.bold) {
        style.bold = true;
        matrix.xx = kBoldWidth;
    }
    if (wanted.italic && !style.italic) {
        style.italic = true;
        matrix.xy = kItalicSlant;
    }
    FT_Set_Transform(face.get(), &matrix, nullptr);
}

void YFont::SetSize(double newHeight, double newWidth)
{
    ClearGlyphCache();
    if (SetFaceSize(face.get(), newHeight, newWidth) != 0 || face->size->metrics.height <= 0) {
        throw TranslatedError(YErrorKind::General, "Unable to accept required font size.");
    }
    // Kept for RenderGlyph, which sets each substitute face to the same size.
    height = newHeight;
    width = newWidth;
    const FT_Size_Metrics& metrics = face->size->metrics;
    ascent = ToPixels(metrics.ascender);
    descent = -ToPixels(metrics.descender);
    lineHeight = std::max(ToPixels(metrics.height), ascent + descent);
}

void YFont::RenderGlyph(char32_t character, YGlyph& glyph)
{
    FT_Face source = face.get();
    // FreeType answers 0 for a character that the face lacks. Without a face, loading fails
    // further down and the glyph stays empty.
    if (source && FT_Get_Char_Index(source, character) == 0) {
        if (character == U'\t') {
            character = U' ';
        } else if (IsInvisible(character)) {
            return;
        } else if (source = FindSubstitute(character); !source || SetFaceSize(source, height, width) != 0) {
            return RenderMissingGlyph(glyph);
        }
    }
    const FT_Int32 outlineAlone = source == face.get() ? 0 : FT_LOAD_NO_BITMAP;
    if (FT_Load_Char(source, character, FT_LOAD_RENDER | FT_LOAD_FORCE_AUTOHINT | outlineAlone) != 0) {
        return;
    }
    const FT_GlyphSlot slot = source->glyph;
    glyph.advanceX = ToPixels(slot->advance.x);
    glyph.advanceY = ToPixels(slot->advance.y);
    glyph.left = slot->bitmap_left;
    // Substitutes share this font's baseline: with ascent 19 and an image reaching 14 above the
    // baseline, it starts 5 below the line's top.
    glyph.top = ascent - slot->bitmap_top;
    GreyImage(slot->bitmap).CopyTo(glyph.mask);
}

// A thin box.
void YFont::RenderMissingGlyph(YGlyph& glyph) const
{
    // With ascent 16 the box is 8 wide and 12 high and starts 4 below the top, so it stands on the
    // baseline. The minimum of 3 also keeps the step between the side columns above 0.
    const int32_t boxHeight = std::max(ascent * 3 / 4, 3);
    const int32_t boxWidth = std::max(ascent / 2, 3);
    glyph.advanceX = boxWidth + 2;
    glyph.left = 1;
    glyph.top = ascent - boxHeight;
    glyph.mask.SetSize(boxWidth, boxHeight);
    for (int32_t y = 0; y < boxHeight; ++y) {
        const bool isEdge = y == 0 || y == boxHeight - 1;
        for (int32_t x = 0; x < boxWidth; x += isEdge ? 1 : boxWidth - 1) {
            glyph.mask.SetCoverage(x, y, 255);
        }
    }
    glyph.mask.BuildRuns();
}

YGlyph& YFont::GetGlyph(char32_t character)
{
    const auto key = static_cast<int32_t>(character);
    if (const std::unique_ptr<YGlyph>* const cached = glyphs.Find(key)) {
        return **cached;
    }
    auto glyph = std::make_unique<YGlyph>();
    // A character that fails to render is cached as an empty glyph and not tried again until the
    // cache is cleared.
    RenderGlyph(character, *glyph);
    YGlyph& rendered = *glyph;
    glyphs.Insert(key, std::move(glyph));
    return rendered;
}

int32_t YFont::GetTextWidth(const YString& text)
{
    int32_t textWidth = 0;
    for (int i = 0; i < text.GetLength(); ++i) {
        const char32_t character = GetCharacter(text, i);
        textWidth += HasGlyph(character) ? GetAdvance(character) : 0;
    }
    return textWidth;
}

int32_t YFont::GetCharIndexAt(const YString& text, int32_t x, int32_t* textWidth)
{
    int32_t start = 0;
    int32_t index = 0;
    for (; index < text.GetLength() && text[index] != u'\n'; ++index) {
        if (const char32_t character = GetCharacter(text, index); HasGlyph(character)) {
            const int32_t advance = GetAdvance(character);
            // With advances 8 and 6, x = 7 gives index 0 and x = 8 gives index 1. Beyond the last
            // glyph the index is the line feed's or the text's length.
            if (x < start + advance) {
                break;
            }
            start += advance;
        }
    }
    if (textWidth) {
        *textWidth = start;
    }
    return index;
}

int32_t YFont::GetWrapPosition(const YString& text, int32_t maxWidth, int32_t* textWidth)
{
    const YTextLine line = MeasureLine(text, 0, maxWidth);
    if (textWidth) {
        *textWidth = line.width;
    }
    return line.length;
}

YTextLine YFont::MeasureLine(const YString& text, int32_t start, int32_t maxWidth)
{
    YTextLine line;
    YTextLine lineToBreak; // as it is when it ends at the last character that may end it
    for (int32_t i = start; i < text.GetLength(); ++i) {
        const char32_t character = GetCharacter(text, i);
        if (text[i] <= u' ') {
            // Counts this character in length but not in width: for "ab cd" at 10 pixels each and
            // maxWidth 45, the blank stores length 3, drawnLength 2 and width 20, which is
            // returned when d would reach 50.
            lineToBreak = line;
            ++lineToBreak.length;
        }
        if (character == u'\n') {
            return lineToBreak;
        }
        if (HasGlyph(character)) {
            const int32_t advance = GetAdvance(character);
            if (line.width + advance > maxWidth) {
                // Without a blank the line breaks before this character. Its length is 0 if even
                // the first one is too wide, which a caller stepping on by length must expect.
                YTextLine& fitting = lineToBreak.length > 0 ? lineToBreak : line;
                fitting.wraps = true;
                return fitting;
            }
            line.width += advance;
            line.blanks += character <= u' ';
        }
        ++line.length;
        ++line.drawnLength;
    }
    return line;
}
