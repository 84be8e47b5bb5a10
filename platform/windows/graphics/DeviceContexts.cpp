#include "windows/graphics/GraphicsRecords.h"
#include "windows/kernel/Errors.h"

#include <utility>

namespace {

// As a pixel stands in memory. Opaque, else later drawing could take it for an empty one.
uint32_t PixelOf(COLORREF color)
{
    return kOpaquePixel | (color & 0xFF) << 16 | (color & 0xFF00) | (color >> 16 & 0xFF);
}

template <typename Object, typename... Arguments> Object MakeStock(Arguments... arguments)
{
    Object object(arguments...);
    object.isStock = true;
    return object;
}

// What a new context has selected. The bitmap has no pixels. Windows that are still open when the library is
// unloaded select these again, so they are destroyed after the globals of all other folders.
[[gnu::init_priority(101)]] BitmapObject noBitmap = MakeStock<BitmapObject>();
[[gnu::init_priority(101)]] PenObject blackPen = MakeStock<PenObject>(kOpaquePixel);
[[gnu::init_priority(101)]] BrushObject whiteBrush = MakeStock<BrushObject>(0xFFFFFFFF);
[[gnu::init_priority(101)]] BrushObject hollowBrush = MakeStock<BrushObject>(std::nullopt);

template <typename Object> GraphicsObject* Select(Object*& place, Object* object)
{
    return std::exchange(place, object);
}

} // namespace

DeviceContext::DeviceContext()
    : bitmap(&noBitmap)
    , pen(&blackPen)
    , brush(&whiteBrush)
{
}

GraphicsObject* BitmapObject::SelectInto(DeviceContext& context) { return Select(context.bitmap, this); }
GraphicsObject* PenObject::SelectInto(DeviceContext& context) { return Select(context.pen, this); }
GraphicsObject* BrushObject::SelectInto(DeviceContext& context) { return Select(context.brush, this); }

HDC CreateCompatibleDC(HDC) { return new DeviceContext; }

int DeleteDC(HDC context)
{
    delete context;
    return context ? 1 : Fail(EBADF);
}

HPEN CreatePen(int style, int width, COLORREF color)
{
    return style == PS_SOLID && width == 1 ? new PenObject(PixelOf(color)) : nullptr;
}

HBRUSH CreateSolidBrush(COLORREF color) { return new BrushObject(PixelOf(color)); }

int SetPixel(HDC context, int x, int y, COLORREF color)
{
    if (!context) {
        return 0;
    }
    ForEachSpan(*context, x, y, x + int64_t{1}, y + int64_t{1},
        [&](int row, int column, int) { context->bitmap->GetRow(row)[column] = PixelOf(color); });
    return 1;
}

HGDIOBJ GetStockObject(int index) { return index == NULL_BRUSH ? &hollowBrush : nullptr; }

HGDIOBJ SelectObject(HDC context, HGDIOBJ object)
{
    HGDIOBJ displaced = context && object ? object->SelectInto(*context) : nullptr;
    if (!displaced) {
        Fail(EBADF);
    }
    return displaced;
}

int DeleteObject(HGDIOBJ object)
{
    if (!object) {
        return Fail(EBADF);
    }
    if (!object->isStock) {
        delete object;
    }
    return 1;
}
