/*
 * Wraps the system's pens, brushes, regions and bitmaps so that a handle is deleted with the
 * object that owns it. Creation goes through Checked inside the constructors' initializers, so a
 * failure throws before there is an object to release. Rectangles gain or lose one at their right
 * and bottom edges on the way to and from the system.
 */
#include "gfx/YGDIObject.h"

#include "core/text/Translation.h"
#include "gfx/YAlphaMask.h"

#include <utility>

namespace {

HGDIOBJ Checked(HGDIOBJ handle, const char* failure)
{
    if (!handle) {
        throw TranslatedError(YErrorKind::General, failure);
    }
    return handle;
}

HRGN CreateRegion(const RECT& area)
{
    return Checked(
        CreateRectRgn(area.left, area.top, area.right, area.bottom), "Could not create rectangular region.");
}

COLORREF ToColorRef(YColor color) { return color.red | color.green << 8 | color.blue << 16; }

} // namespace

RECT ToRECT(const YRect& rectangle)
{
    // A right edge of 9 becomes 10. The largest value stays as it is, since adding 1 would
    // overflow.
    const auto after = [](int32_t edge) { return edge == INT32_MAX ? edge : edge + 1; };
    return {rectangle.left, rectangle.top, after(rectangle.right), after(rectangle.bottom)};
}

YRect FromRECT(const RECT& rectangle)
{
    return {rectangle.left, rectangle.top, rectangle.right - 1, rectangle.bottom - 1};
}

YGDIObject::YGDIObject(YGDIObject&& other) noexcept
    : handle(std::exchange(other.handle, nullptr))
    , owner(other.owner)
    , previous(other.previous)
{
}

YGDIObject& YGDIObject::operator=(YGDIObject&& other) noexcept
{
    // The old handle moves to the other object and is released with it, at once if that is a
    // temporary.
    std::swap(handle, other.handle);
    std::swap(owner, other.owner);
    std::swap(previous, other.previous);
    return *this;
}

void YGDIObject::Release()
{
    if (handle && owner == YHandleOwner::Holder) {
        DeleteObject(handle);
    }
    handle = nullptr;
}

YWin32Pen::YWin32Pen(YColor color, int width, int style)
    : YGDIObject(Checked(CreatePen(style, width, ToColorRef(color)), "Could not create system pen."),
        YHandleOwner::Holder)
{
}

YWin32Brush::YWin32Brush(YColor color)
    : YGDIObject(
        Checked(CreateSolidBrush(ToColorRef(color)), "Could not create solid brush."), YHandleOwner::Holder)
{
}

YWin32Brush YWin32Brush::InitHollow()
{
    // Stock objects belong to the system, so Release must not delete them.
    return YWin32Brush(
        Checked(GetStockObject(NULL_BRUSH), "Could not create hollow brush."), YHandleOwner::Other);
}

YWin32Region::YWin32Region(const YRect& rectangle)
    : YGDIObject(CreateRegion(ToRECT(rectangle)), YHandleOwner::Holder)
{
}

void CreateRegionFromAlpha(const YAlphaMask& mask, YWin32Region& region, uint8_t threshold)
{
    region = YWin32Region({0, 0, mask.GetWidth(), mask.GetHeight()});
    for (int32_t y = 0; y < mask.GetHeight(); ++y) {
        for (int32_t x = 0; x < mask.GetWidth(); ++x) {
            if (mask.GetCoverage(x, y) < threshold) {
                const YWin32Region pixel({x, y, x, y});
                // XOR takes the pixel out because it lies in the region and comes up just once.
                CombineRgn(region.GetHandle(), region.GetHandle(), pixel.GetHandle(), RGN_XOR);
            }
        }
    }
}

YSysBitmap::YSysBitmap(HBITMAP bitmap, YHandleOwner owner)
    : YGDIObject(bitmap, owner)
{
    BITMAP description{};
    // With a null handle the description stays zeroed, which gives size 0 and an empty clip.
    GetObjectW(bitmap, sizeof description, &description);
    width = description.bmWidth;
    height = description.bmHeight;
    clip = {0, 0, width - 1, height - 1};
}
