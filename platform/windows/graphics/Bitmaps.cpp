/*
 * Makes bitmaps and icons in plain memory and reads them back. CreateBitmapObject does the
 * allocation for all of them and answers a unique_ptr, which the public functions release to the
 * caller as a handle. An icon holds copies of its bitmaps and GetIconInfo gives out copies again,
 * so neither side can delete the other's pixels. A bitmap made here has 256 colours with 8 bits
 * and none with 32, which ReadRow and GetDIBits rely on.
 */
#include "windows/graphics/GraphicsRecords.h"

#include <atomic>
#include <cstring>

namespace {

constexpr int kPaletteSize = 256;

// Atomic, so that icons made on different threads still get different numbers. The first gets 1.
std::atomic<uint64_t> lastIconSerial = 0;

std::unique_ptr<BitmapObject> Copy(const BitmapObject& source)
{
    auto copy = CreateBitmapObject(source.width, source.height, source.bitsPerPixel, source.colors.data());
    if (copy) {
        std::memcpy(copy->bits.get(), source.bits.get(), source.height * source.GetRowBytes());
    }
    return copy;
}

void ReadRow(const BitmapObject& bitmap, int y, int bitsPerPixel, uint8_t* target)
{
    const uint8_t* bytes = bitmap.GetBytes(y);
    if (bitmap.bitsPerPixel == bitsPerPixel) {
        std::memcpy(target, bytes, bitmap.GetRowBytes());
        return;
    }
    for (int x = 0; x < bitmap.width; ++x) {
        if (bitsPerPixel == 32) {
            std::memcpy(target + 4 * x, &bitmap.colors[bytes[x]], 4);
        } else {
            // The shift drops the top byte, so opaque black 0xFF000000 gives 0 and 0x00000100
            // gives 255.
            target[x] = bitmap.GetRow(y)[x] << 8 == 0 ? 0 : 255; // a mask: black or not
        }
    }
}

} // namespace

std::unique_ptr<BitmapObject> CreateBitmapObject(
    int width, int height, int bitsPerPixel, const RGBQUAD* colors)
{
    auto bitmap = std::make_unique<BitmapObject>();
    bitmap->width = width;
    bitmap->height = height;
    bitmap->bitsPerPixel = bitsPerPixel;
    if (bitsPerPixel == 8) {
        bitmap->colors.assign(colors, colors + kPaletteSize);
    }
    // Keeps the whole bitmap within INT32_MAX bytes without a product that could overflow. With
    // rows of 131072 bytes, 16383 rows pass, while 16384 give a quotient of 131071 and leave
    // `bits` null.
    if (bitmap->GetRowBytes() <= static_cast<size_t>(INT32_MAX / height)) {
        bitmap->bits.reset(std::calloc(height, bitmap->GetRowBytes()));
    }
    return bitmap->bits ? std::move(bitmap) : nullptr;
}

HBITMAP CreateDIBSection(
    HDC, const BITMAPINFO* info, uint32_t usage, void** bits, HANDLE section, uint32_t offset)
{
    if (!bits) {
        return nullptr;
    }
    *bits = nullptr;
    if (!info || usage != DIB_RGB_COLORS || section || offset != 0) {
        return nullptr;
    }
    const BITMAPINFOHEADER& header = info->bmiHeader;
    // INT32_MIN has no positive counterpart, so the negation below would overflow.
    if (header.biWidth <= 0 || header.biHeight >= 0 || header.biHeight == INT32_MIN
        || header.biCompression != BI_RGB || (header.biBitCount != 32 && header.biBitCount != 8)) {
        return nullptr;
    }
    auto bitmap = CreateBitmapObject(header.biWidth, -header.biHeight, header.biBitCount, info->bmiColors);
    if (bitmap) {
        *bits = bitmap->bits.get();
    }
    return bitmap.release();
}

HBITMAP CreateCompatibleBitmap(HDC context, int width, int height)
{
    return context && width > 0 && height > 0 ? CreateBitmapObject(width, height, 32, nullptr).release()
                                              : nullptr;
}

int GetObjectW(HGDIOBJ object, int size, void* record)
{
    // Null for a null handle and for a pen, brush or region alike, so one test covers them.
    const auto* bitmap = dynamic_cast<const BitmapObject*>(object);
    if (!bitmap || !record || size < static_cast<int>(sizeof(BITMAP))) {
        return 0;
    }
    const BITMAP answer{0, bitmap->width, bitmap->height, static_cast<int32_t>(bitmap->GetRowBytes()), 1,
        static_cast<uint16_t>(bitmap->bitsPerPixel), bitmap->bits.get()};
    std::memcpy(record, &answer, sizeof answer);
    return sizeof answer;
}

int GetDIBits(HDC context, HBITMAP object, uint32_t firstRow, uint32_t rows, void* buffer, BITMAPINFO* info,
    uint32_t usage)
{
    const auto* bitmap = dynamic_cast<const BitmapObject*>(object);
    if (!context || !bitmap || !buffer || !info || usage != DIB_RGB_COLORS) {
        return 0;
    }
    const BITMAPINFOHEADER& header = info->bmiHeader;
    if (header.biWidth != bitmap->width || (header.biBitCount != 32 && header.biBitCount != 8)
        || firstRow >= static_cast<uint32_t>(bitmap->height)) {
        return 0;
    }
    // The subtraction cannot wrap, as firstRow lies below the height. Of 10 rows, a first of 8
    // with 5 asked for reads 2, and they go to the front of the buffer.
    const int count = static_cast<int>(std::min(rows, bitmap->height - firstRow));
    const size_t rowBytes = RowBytes(bitmap->width, header.biBitCount);
    for (int row = 0; row < count; ++row) {
        ReadRow(*bitmap, firstRow + row, header.biBitCount, static_cast<uint8_t*>(buffer) + row * rowBytes);
    }
    if (header.biBitCount == 8) {
        RGBQUAD* colors = info->bmiColors;
        for (int i = 0; i < kPaletteSize; ++i) {
            const auto grey = static_cast<uint8_t>(i);
            // ReadRow turns a 32-bit source into the values 0 and 255, which a grey ramp shows as
            // black and white.
            colors[i] = bitmap->colors.empty() ? RGBQUAD{grey, grey, grey, 0} : bitmap->colors[i];
        }
    }
    return count;
}

HICON CreateIconIndirect(const ICONINFO* info)
{
    const auto* mask = info ? dynamic_cast<const BitmapObject*>(info->hbmMask) : nullptr;
    const auto* color = info ? dynamic_cast<const BitmapObject*>(info->hbmColor) : nullptr;
    if (!mask || !mask->bits || (info->hbmColor && (!color || !color->bits))) {
        return nullptr;
    }
    // The stored info still holds the caller's handles, which may be deleted later. Only the
    // copies beside it belong to the icon.
    std::unique_ptr<Icon> icon(
        new Icon{*info, Copy(*mask), color ? Copy(*color) : nullptr, ++lastIconSerial});
    return icon->mask && (icon->color || !color) ? icon.release() : nullptr;
}

int GetIconInfo(HICON icon, ICONINFO* info)
{
    if (!icon || !info) {
        return 0;
    }
    // Both copies exist before anything is written, so a failure leaves `info` untouched and frees
    // what was made.
    auto mask = Copy(*icon->mask);
    auto color = icon->color ? Copy(*icon->color) : nullptr;
    if (!mask || (icon->color && !color)) {
        return 0;
    }
    *info = icon->info;
    info->hbmMask = mask.release();
    info->hbmColor = color.release();
    return 1;
}

int DestroyIcon(HICON icon)
{
    delete icon;
    return icon ? 1 : 0;
}
