/*
 * Manages the memory behind an image, which is either plain or a section of the system. The raw
 * pointers lead into memory owned by plainMemory or systemBitmap, never by both at once, and
 * Allocate and Release keep pointers, sizes and clip in step. CreateSystemBitmap moves the content
 * from one owner to the other, and TakePixels swaps owners between two bitmaps. A premultiplied
 * copy for blending may exist beside them. YSourcePixels gives readers 32-bit pixels whichever
 * form the source has.
 */
#include "gfx/YBitmap.h"

#include "core/text/Translation.h"
#include "gfx/ColorOperations.h"
#include "gfx/YAlphaMask.h"
#include "gfx/YGDIObject.h"
#include "ipp/ipp.h"

#include <vector>

namespace {

constexpr char kNoDirectAccess[] = "Could not create system bitmap with direct access.";

// Laid out like BITMAPINFO with room for 256 colours, which the cast in Get relies on. The
// negative height asks for the top row first.
struct BitmapInfo {
    BitmapInfo(int32_t width, int32_t height, uint16_t bits)
        : header{sizeof(BITMAPINFOHEADER), width, -height, 1, bits, BI_RGB, 0, 0, 0, 0, 0}
    {
    }
    BITMAPINFO* Get() { return reinterpret_cast<BITMAPINFO*>(this); }

    BITMAPINFOHEADER header;
    YPalette colors; // of 8-bit bitmaps
};

// Null when the system has no memory for it.
std::unique_ptr<YSysBitmap> CreateSection(const YVector2DT<int>& size, const YPalette* palette, void*& bits)
{
    BitmapInfo info(size.x, size.y, palette ? 8 : 32);
    if (palette) {
        info.header.biClrUsed = static_cast<uint32_t>(palette->size());
        info.colors = *palette;
    }
    // The memory at bits belongs to the bitmap handle and goes away with it.
    const HBITMAP bitmap = CreateDIBSection(nullptr, info.Get(), DIB_RGB_COLORS, &bits, nullptr, 0);
    return bitmap ? std::make_unique<YSysBitmap>(bitmap) : nullptr;
}

// The rows of a bitmap of the system; false when it has none.
bool ReadRows(HBITMAP bitmap, BitmapInfo& info, void* rows)
{
    const HDC screen = GetDC(nullptr);
    // The call wants the number of rows, while the stored height is negative.
    const int count = GetDIBits(screen, bitmap, 0, -info.header.biHeight, rows, info.Get(), DIB_RGB_COLORS);
    ReleaseDC(nullptr, screen);
    return count != 0;
}

// Source and target must be different memory, since target[i] becomes black before source[i] is
// read. Mixing into black by alpha gives the product: 200 at alpha 128 becomes about 100.
void Premultiply(const YColor* source, int64_t count, YColor* target)
{
    for (int64_t i = 0; i < count; ++i) {
        target[i] = {0, 0, 0, source[i].alpha};
        MixColors(target[i], source[i], source[i].alpha);
    }
}

} // namespace

YBitmap::YBitmap() = default;

YBitmap::YBitmap(const YVector2DT<int>& size, YBitmapMemory memory) { SetSize(size, memory); }

YBitmap::YBitmap(const YBitmap& source)
    : YBaseBitmap()
{
    YBitmap::Assign(source);
}

YBitmap& YBitmap::operator=(const YBitmap& source)
{
    Assign(source);
    return *this;
}

YBitmap::~YBitmap() = default;

void YBitmap::SetSize(const YVector2DT<int>& size, YBitmapMemory memory)
{
    if (size != GetSize() || IsPaletted()) {
        Allocate(size, nullptr, memory);
    }
}

void YBitmap::SetSizePaletted(const YVector2DT<int>& size, const YPalette& colors)
{
    // When nothing changes, the old palette stays too and colors is not read.
    if (size != GetSize() || !IsPaletted()) {
        Allocate(size, &colors, YBitmapMemory::System);
    }
}

void YBitmap::Allocate(const YVector2DT<int>& size, const YPalette* colors, YBitmapMemory memory)
{
    auto newPalette = colors ? std::make_unique<YPalette>(*colors) : nullptr; // they may be the old one's
    // Comes before the checks, so that a failure below leaves an empty bitmap.
    Release();
    if (size.x <= 0 || size.y <= 0) {
        return;
    }
    // Needs 64 bits, as 30000 x 20000 pixels already take 2,400,000,000 bytes. Such a size leaves
    // bits null and ends in the same exception as a lack of memory.
    const int64_t bytes = int64_t{size.x} * size.y * (colors ? 1 : sizeof(YColor));
    void* bits = nullptr;
    if (bytes <= INT32_MAX) {
        if (memory == YBitmapMemory::System) {
            systemBitmap = CreateSection(size, newPalette.get(), bits);
        } else {
            bits = std::calloc(bytes, 1);
            plainMemory.reset(bits);
        }
    }
    if (!bits) {
        throw TranslatedError(YErrorKind::General, kNoDirectAccess);
    }
    width = size.x;
    height = size.y;
    clip = GetBounds();
    if (colors) {
        indexes = static_cast<uint8_t*>(bits);
        palette = std::move(newPalette);
    } else {
        pixels = static_cast<YColor*>(bits);
    }
}

void YBitmap::Release()
{
    systemBitmapWithAlpha.reset();
    systemBitmap.reset();
    plainMemory.reset();
    palette.reset();
    pixels = nullptr;
    indexes = nullptr;
    width = 0;
    height = 0;
    clip = GetBounds();
}

void YBitmap::Assign(const YBitmap& source)
{
    // Allocate would free the pixels that are about to be copied.
    if (this == &source) {
        return;
    }
    Allocate(source.GetSize(), source.palette.get(), YBitmapMemory::Plain);
    const size_t count = static_cast<size_t>(width) * height;
    if (pixels) {
        std::copy_n(source.pixels, count, pixels);
    } else if (indexes) {
        std::copy_n(source.indexes, count, indexes);
    }
}

void YBitmap::TakePixels(YBitmap& source)
{
    if (this == &source) {
        return;
    }
    // Everything to be swapped is empty after this, so the source ends up empty and no pixel is
    // copied.
    Release();
    std::swap(width, source.width);
    std::swap(height, source.height);
    std::swap(pixels, source.pixels);
    std::swap(indexes, source.indexes);
    palette.swap(source.palette);
    plainMemory.swap(source.plainMemory);
    systemBitmap.swap(source.systemBitmap);
    systemBitmapWithAlpha.swap(source.systemBitmapWithAlpha);
    SetClipRect(GetBounds());
    source.SetClipRect(source.GetBounds());
}

void YBitmap::SetClipRect(const YRect& rectangle)
{
    clip = rectangle.ClippedTo(GetBounds());
    if (systemBitmap) {
        systemBitmap->clip = rectangle;
    }
}

void YBitmap::CopyRect(YRect& rectangle, const YBitmap& source, YVector2DT<int> sourcePosition)
{
    ClipToSource(rectangle, sourcePosition, GetDrawingArea(), source.GetSize());
    if (rectangle.IsEmpty()) {
        return;
    }
    const YSourcePixels sourcePixels(source);
    // The steps between rows are in bytes, four for each pixel, and alpha is copied with the
    // colours.
    ippiCopy_8u_C4R(
        reinterpret_cast<const uint8_t*>(sourcePixels.GetRow(sourcePosition.y) + sourcePosition.x),
        4 * source.width, reinterpret_cast<uint8_t*>(GetRow(rectangle.top) + rectangle.left), 4 * width,
        {rectangle.GetWidth(), rectangle.GetHeight()});
}

void YBitmap::CopyAlphaToMask(YAlphaMask& mask) const
{
    // Starts with uniform tiles of 0, so fully transparent areas take no blocks.
    mask.SetSize(width, height);
    if (width > 0) {
        const YSourcePixels source(*this);
        for (int32_t y = 0; y < height; ++y) {
            for (int32_t x = 0; x < width; ++x) {
                mask.SetCoverage(x, y, source.GetRow(y)[x].alpha);
            }
        }
    }
}

YSysBitmap* YBitmap::CreateSystemBitmap()
{
    void* bits = nullptr;
    auto created = CreateSection(GetSize(), palette.get(), bits);
    if (!created) {
        throw TranslatedError(YErrorKind::General, kNoDirectAccess);
    }
    const size_t count = static_cast<size_t>(width) * height;
    if (pixels) {
        // copy_n returns the end of the target, so subtracting count gives its start. The old
        // memory must live until this is done and is freed below.
        pixels = std::copy_n(pixels, count, static_cast<YColor*>(bits)) - count;
    } else {
        indexes = std::copy_n(indexes, count, static_cast<uint8_t*>(bits)) - count;
    }
    created->clip = systemBitmap ? systemBitmap->clip : clip;
    plainMemory.reset();
    systemBitmap = std::move(created);
    return systemBitmap.get();
}

YSysBitmap* YBitmap::CreateSystemBitmapWithAlpha()
{
    ReleaseSystemBitmapWithAlpha();
    void* bits = nullptr;
    auto created = CreateSection(GetSize(), nullptr, bits);
    if (!created) {
        throw TranslatedError(YErrorKind::General, "Could not create system bitmap with alpha.");
    }
    // The temporary YSourcePixels lives until the call returns. As rows have no gaps, all pixels
    // pass as one run.
    Premultiply(YSourcePixels(*this).GetRow(0), int64_t{width} * height, static_cast<YColor*>(bits));
    systemBitmapWithAlpha = std::move(created);
    return systemBitmapWithAlpha.get();
}

void YBitmap::ReleaseSystemBitmapWithAlpha() { systemBitmapWithAlpha.reset(); }

bool YBitmap::LoadFromSysBitmap(const YSysBitmap& bitmap)
{
    // The argument must not be this object's own system bitmap, which is destroyed here.
    Release();
    try {
        SetSize({bitmap.GetWidth(), bitmap.GetHeight()}, YBitmapMemory::Plain);
    } catch (const YException& failure) {
        WriteToLog("YBitmap::LoadFromSysBitmap", failure.GetMessage());
        return false;
    }
    BitmapInfo info(width, height, 32);
    if (!pixels || !ReadRows(bitmap.GetHandle(), info, pixels)) {
        Release();
        return false;
    }
    YColor* const end = pixels + int64_t{width} * height;
    // An image that really is transparent everywhere becomes opaque as well.
    if (std::all_of(pixels, end, [](YColor pixel) { return pixel.alpha == 0; })) {
        std::for_each(pixels, end, [](YColor& pixel) { pixel.alpha = 255; }); // it knows no alpha
    }
    return true;
}

bool YBitmap::LoadFromIcon(HICON icon)
{
    Release();
    ICONINFO parts{};
    if (!GetIconInfo(icon, &parts)) {
        return false;
    }
    // GetIconInfo makes both bitmaps for the caller, who has to delete them, so they are wrapped
    // before the next return.
    const YSysBitmap mask(parts.hbmMask);
    const YSysBitmap color(parts.hbmColor);
    if (!LoadFromSysBitmap(color)) {
        return false;
    }
    BitmapInfo info(mask.GetWidth(), mask.GetHeight(), 8);
    // Rows of 8-bit system bitmaps are padded to four bytes: a width of 17 takes 20.
    const int32_t step = (mask.GetWidth() + 3) & ~3;
    std::vector<uint8_t> rows(static_cast<size_t>(step) * mask.GetHeight());
    if (ReadRows(mask.GetHandle(), info, rows.data())) {
        for (int32_t y = 0; y < std::min(height, mask.GetHeight()); ++y) {
            for (int32_t x = 0; x < std::min(width, mask.GetWidth()); ++x) {
                // A set mask pixel lets the screen show through.
                if (rows[static_cast<size_t>(y) * step + x] != 0) {
                    GetRow(y)[x].alpha = 0;
                }
            }
        }
    }
    return true;
}

YSourcePixels::YSourcePixels(const YBitmap& source)
    : pixels(source.GetPixels())
    , width(source.GetWidth())
{
    // A 32-bit source is not copied, so this object must not outlive its pixels. A paletted one is
    // looked up once, and later changes to it do not show.
    if (source.IsPaletted()) {
        const size_t count = static_cast<size_t>(width) * source.GetHeight();
        expanded = std::make_unique_for_overwrite<YColor[]>(count);
        std::transform(source.GetIndexes(), source.GetIndexes() + count, expanded.get(),
            [&](uint8_t index) { return source.GetPalette()[index]; });
        pixels = expanded.get();
    }
}
