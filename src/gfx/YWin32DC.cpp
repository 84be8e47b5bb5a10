/*
 * Holds a GDI device context, selects objects into it and passes drawing calls on, with failures
 * turned into exceptions. The Init methods hand their new context to Take, which gives up the
 * former one; Release ends a context in the way it was obtained. SelectObject stores the displaced
 * object in the selected one, and RestoreObject puts it back from there, so both calls belong to
 * the same context and the second comes before that context goes. Bitmaps are drawn on through a
 * memory context that CreateForBitmap sets up.
 */
#include "gfx/YWin32DC.h"

#include "core/text/Translation.h"

namespace {

void Check(int result)
{
    // Zero is the failure value of the drawing functions and also of SelectClipRgn, whose other
    // results tell the kind of region.
    if (result == 0) {
        throw TranslatedError(YErrorKind::Graphics, "GDI operation error.");
    }
}

void CheckInitialized(const YGDIObject& object, const char* failure)
{
    if (!object.GetHandle()) {
        throw TranslatedError(YErrorKind::General, failure);
    }
}

constexpr char kNoObject[] = "Not initialized GDI object specified to select.";

} // namespace

void YWin32DC::InitCompatibleWithDesktop()
{
    Take(CreateCompatibleDC(nullptr), "Could not create device context compatible with desktop.");
}

void YWin32DC::InitCompatibleWith(const YWin32DC& other)
{
    Take(CreateCompatibleDC(other.context), "Could not create compatible device context.");
}

void YWin32DC::InitForWindow(HANDLE newWindow)
{
    Take(GetDC(newWindow), "Could not obtain device context for window.");
    // Set after Take, which clears it. The flag and the window decide how Release gives the
    // context back.
    isOfWindow = true;
    window = newWindow;
}

void YWin32DC::Take(HDC newContext, const char* failure)
{
    // The new context was made before this call, so it could still be based on the old one. If
    // making it failed, the object ends up without a context.
    Release();
    if (!newContext) {
        throw TranslatedError(YErrorKind::General, failure);
    }
    context = newContext;
    owner = YHandleOwner::Holder;
    isOfWindow = false;
}

void YWin32DC::Release()
{
    // A context that belongs to someone else is just forgotten.
    if (context && owner == YHandleOwner::Holder) {
        if (isOfWindow) {
            ReleaseDC(window, context);
        } else {
            DeleteDC(context);
        }
    }
    context = nullptr;
}

void YWin32DC::CreateForBitmap(YSysBitmap& bitmap, YWin32DC& context)
{
    context.InitCompatibleWithDesktop();
    context.SelectObject(bitmap);
    // Edges are inclusive: a bitmap of 32 by 16 is whole with {0, 0, 31, 15} and needs no region.
    // Otherwise a temporary region will do, since the system selects a copy of it.
    if (bitmap.clip != YRect{0, 0, bitmap.GetWidth() - 1, bitmap.GetHeight() - 1}) {
        context.SelectClipRegion(YWin32Region(bitmap.clip));
    }
}

void YWin32DC::SelectObject(YGDIObject& object)
{
    CheckInitialized(object, kNoObject);
    // Success is judged by the last error, so one left from an earlier call would make this one
    // throw.
    SetLastError(0);
    const HGDIOBJ displaced = ::SelectObject(context, object.handle);
    Check(GetLastError() == 0);
    // There is one place for the displaced object, so selecting the same object again before
    // restoring it overwrites what has to be put back.
    object.previous = displaced;
}

void YWin32DC::RestoreObject(YGDIObject& object)
{
    CheckInitialized(object, kNoObject);
    if (object.previous) {
        ::SelectObject(context, object.previous);
    }
}

void YWin32DC::SelectClipRegion(const YWin32Region& region)
{
    CheckInitialized(region, "Not initialized clipping region specified to select.");
    Check(SelectClipRgn(context, region.GetHandle()));
}

void YWin32DC::Rectangle(const YRect& rectangle)
{
    const RECT area = ToRECT(rectangle);
    Check(::Rectangle(context, area.left, area.top, area.right, area.bottom));
}

void YWin32DC::DrawFocusRect(const YRect& rectangle)
{
    const RECT area = ToRECT(rectangle);
    // Drawn by inverting, so the same call a second time removes it.
    Check(::DrawFocusRect(context, &area));
}

void YWin32DC::RoundRect(const YRect& rectangle, int ellipseWidth, int ellipseHeight)
{
    const RECT area = ToRECT(rectangle);
    // The ellipse's sizes are whole diameters: 8 by 8 rounds the corners with a radius of 4.
    Check(::RoundRect(context, area.left, area.top, area.right, area.bottom, ellipseWidth, ellipseHeight));
}

void YWin32DC::Ellipse(const YRect& rectangle)
{
    const RECT area = ToRECT(rectangle);
    Check(::Ellipse(context, area.left, area.top, area.right, area.bottom));
}

void YWin32DC::Polygon(const YArray<YVector2DT<int>>& points)
{
    YArray<POINT> copy;
    copy.Reserve(points.GetCount());
    for (const YVector2DT<int>& point : points) {
        copy.Add({point.x, point.y});
    }
    Check(::Polygon(context, copy.GetItems(), copy.GetCount()));
}

void YWin32DC::BitBlt(const YRect& destination, const YWin32DC& source, const YVector2DT<int>& sourcePosition)
{
    Check(::BitBlt(context, destination.left, destination.top, destination.GetWidth(),
        destination.GetHeight(), source.context, sourcePosition.x, sourcePosition.y, SRCCOPY));
}

void YWin32DC::StretchBlt(const YRect& destination, const YWin32DC& source, const YRect& sourceRect)
{
    Check(::StretchBlt(context, destination.left, destination.top, destination.GetWidth(),
        destination.GetHeight(), source.context, sourceRect.left, sourceRect.top, sourceRect.GetWidth(),
        sourceRect.GetHeight(), SRCCOPY));
}

void YWin32DC::AlphaBlend(const YRect& destination, const YWin32DC& source, const YRect& sourceRect,
    uint8_t alpha, YSourceAlpha sourceAlpha)
{
    // Left out here, as a failure of the system call would make Check throw.
    if (!destination.IsEmpty()) {
        Check(::AlphaBlend(context, destination.left, destination.top, destination.GetWidth(),
            destination.GetHeight(), source.context, sourceRect.left, sourceRect.top, sourceRect.GetWidth(),
            sourceRect.GetHeight(), {AC_SRC_OVER, 0, alpha, static_cast<uint8_t>(sourceAlpha)}));
    }
}

void YWin32DC::AlphaBlendTiled(const YRect& destination, const YWin32DC& source, const YRect& tile,
    uint8_t alpha, YSourceAlpha sourceAlpha)
{
    ForEachTile(destination, tile.GetWidth(), tile.GetHeight(), [&](const YRect& place) {
        // The source part has the size of the place, so nothing is scaled: a place 5 pixels wide
        // takes the left 5 columns of a tile of 10.
        AlphaBlend(place, source, place.MovedTo({tile.left, tile.top}), alpha, sourceAlpha);
    });
}
