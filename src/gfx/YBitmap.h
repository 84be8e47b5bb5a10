#pragma once

#include "core/YColor.h"
#include "gfx/YBaseBitmap.h"

class YAlphaMask;
class YSysBitmap;
struct Icon;

// Where the pixels of a bitmap live. Only a system bitmap can be shown, and drawn with the system's
// functions.
enum class YBitmapMemory { Plain, System };

// The colours of an 8-bit image.
using YPalette = std::array<YColor, 256>;

// The image type of the whole system: 32-bit pixels, top row first, without gaps between the rows. Image
// files may give an 8-bit bitmap with a palette instead, which can be drawn, but not drawn into.
class YBitmap : public YBaseBitmap {
public:
    YBitmap();
    YBitmap(const YVector2DT<int>& size, YBitmapMemory memory);
    YBitmap(const YBitmap& source); // like Assign: attachments stay with their bitmap
    YBitmap& operator=(const YBitmap& source);
    ~YBitmap() override;

    // The same size keeps the pixels and where they live; a new one starts with zeros.
    void SetSize(const YVector2DT<int>& size, YBitmapMemory memory);
    void SetSizePaletted(const YVector2DT<int>& size, const YPalette& colors);
    void Release();
    virtual void Assign(const YBitmap& source); // a copy in plain memory
    void TakePixels(YBitmap& source); // leaves an empty bitmap

    bool IsPaletted() const { return palette != nullptr; }

    // The pixels of the 32-bit form, null for the paletted one. Pixel (x, y) has the index x + y * width.
    YColor* GetPixels() { return pixels; }
    const YColor* GetPixels() const { return pixels; }
    YColor* GetRow(int32_t y) { return pixels + int64_t{y} * width; }
    const YColor* GetRow(int32_t y) const { return pixels + int64_t{y} * width; }

    // The paletted form: one index for each pixel, in rows of `width` bytes. Null for the 32-bit form.
    uint8_t* GetIndexes() { return indexes; }
    const uint8_t* GetIndexes() const { return indexes; }
    YPalette& GetPalette() { return *palette; }
    const YPalette& GetPalette() const { return *palette; }

    // What may be drawn into. It always lies within the bitmap; all drawers on the bitmap share it.
    const YRect& GetClipRect() const { return clip; }
    void SetClipRect(const YRect& rectangle);

    // The clip rectangle as shapes use it: empty for a paletted bitmap.
    YRect GetDrawingArea() const { return pixels ? clip : YRect{}; }

    // Copies pixels as they are. `rectangle` is clipped; `sourcePosition` lands on its top left corner.
    void CopyRect(YRect& rectangle, const YBitmap& source, YVector2DT<int> sourcePosition);
    virtual void CopyAlphaToMask(YAlphaMask& mask) const;

    // The memory that the system can show and draw into; null for a bitmap in plain memory.
    YSysBitmap* GetSystemBitmap() { return systemBitmap.get(); }
    virtual YSysBitmap* CreateSystemBitmap(); // moves the pixels there

    // A copy for the system's blending, each colour multiplied with its alpha. It does not follow the pixels:
    // release it when they have changed.
    YSysBitmap* GetSystemBitmapWithAlpha() { return systemBitmapWithAlpha.get(); }
    virtual YSysBitmap* CreateSystemBitmapWithAlpha();
    virtual void ReleaseSystemBitmapWithAlpha();

    // False, and an empty bitmap, when the source cannot be read.
    bool LoadFromSysBitmap(const YSysBitmap& bitmap);
    bool LoadFromIcon(Icon* icon);

    // Where the next line starts; all drawers on the bitmap share them.
    YVector2DT<int> penPosition;
    YVector2DT<double> floatingPenPosition;

private:
    void Allocate(const YVector2DT<int>& size, const YPalette* colors, YBitmapMemory memory);

    struct FreeMemory {
        void operator()(void* memory) const { std::free(memory); }
    };

    YRect clip;
    YColor* pixels = nullptr;
    uint8_t* indexes = nullptr;
    std::unique_ptr<YPalette> palette;
    std::unique_ptr<void, FreeMemory> plainMemory; // holds the pixels or indexes, if the next does not
    std::unique_ptr<YSysBitmap> systemBitmap;
    std::unique_ptr<YSysBitmap> systemBitmapWithAlpha;
};

// The 32-bit pixels of an image that is only read: its own, or those of a paletted one looked up for as long
// as this object lives.
class YSourcePixels {
public:
    explicit YSourcePixels(const YBitmap& source);

    const YColor* GetRow(int32_t y) const { return pixels + int64_t{y} * width; }

private:
    std::unique_ptr<YColor[]> expanded;
    const YColor* pixels;
    int32_t width;
};
