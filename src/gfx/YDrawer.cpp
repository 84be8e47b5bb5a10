/*
 * Draws into a part of another drawing surface by adding origin to each position and passing the
 * call on to parent. Callers work in coordinates that start at 0; colours, radii and positions
 * within a source pass unchanged. PatBlt, StretchBltH, StretchBltV and AlignedBlt use this class's
 * own BitBlt and StretchBlt, which add origin, so they must not add it themselves. Clip rectangle,
 * pen and visual state are kept by the parent. Nothing here cuts drawing at size, which only
 * serves to report width and height.
 */
#include "gfx/YDrawer.h"

#include "gfx/YBitmap.h"

namespace {

bool IsEmpty(const YBitmap& bitmap) { return bitmap.GetWidth() <= 0 || bitmap.GetHeight() <= 0; }

// The points are copied only when there is something to add, and the caller's array is never
// changed.
template <typename Action>
void WithMoved(const YArray<YVector2DT<int>>& points, const YVector2DT<int>& offset, const Action& action)
{
    if (offset == YVector2DT<int>{}) {
        return action(points);
    }
    YArray<YVector2DT<int>> moved(points);
    for (YVector2DT<int>& point : moved) {
        point = point + offset;
    }
    action(moved);
}

// Start and extent of a bitmap in one direction of the place it is put into. Extents are one less than the
// number of pixels.
struct Placement {
    int32_t start;
    int32_t extent;
};

// The last pixel is start + extent. With start 10, available 99 and extent 19, atStart gives 10 to
// 29, atEnd 90 to 109, and neither of them 50 to 69. Filling wins over both, and atStart over
// atEnd.
Placement Place(int32_t start, int32_t available, int32_t extent, bool fills, bool atStart, bool atEnd)
{
    if (fills) {
        return {start, available};
    }
    if (atStart) {
        return {start, extent};
    }
    return {start + (atEnd ? available - extent : (available - extent) / 2), extent};
}

} // namespace

// A size of 0 stands for the rest of the parent from origin on, and follows the parent: origin 30
// in a width of 100 gives 70.
int32_t YDrawer::GetWidth() { return size.x != 0 ? size.x : parent->GetWidth() - origin.x; }
int32_t YDrawer::GetHeight() { return size.y != 0 ? size.y : parent->GetHeight() - origin.y; }

YBitmap* YDrawer::GetStdIcon(int32_t index) { return parent->GetStdIcon(index); }
YBitmap* YDrawer::GetStdBitmap(int32_t index) { return parent->GetStdBitmap(index); }
YFont* YDrawer::GetStdFont(int32_t index) { return parent->GetStdFont(index); }
YColor YDrawer::GetColor(int32_t index) { return parent->GetColor(index); }
int32_t YDrawer::GetStdMetric(int32_t index) { return parent->GetStdMetric(index); }
int32_t YDrawer::GetContentAlpha() { return parent->GetContentAlpha(); }
int32_t YDrawer::ScaleX(int32_t length) { return parent->ScaleX(length); }
int32_t YDrawer::ScaleY(int32_t length) { return parent->ScaleY(length); }
YVisualState YDrawer::GetState() { return parent->GetState(); }
// Changes the parent itself, and so also what others see who draw through it.
void YDrawer::SetState(YVisualState state) { parent->SetState(state); }

// The reverse of SetClipRect: with origin (10, 20), a parent's rectangle that starts at (10, 20)
// starts here at (0, 0).
YRect YDrawer::GetClipRect() { return parent->GetClipRect().MovedBy({-origin.x, -origin.y}); }
void YDrawer::SetClipRect(const YRect& rectangle) { parent->SetClipRect(rectangle.MovedBy(origin)); }

void YDrawer::PatBlt(YRect destination, YBitmap& source, YRect tile, uint8_t opacity, YColorOp op)
{
    if (!IsEmpty(source)) {
        // The places stay in own coordinates, as BitBlt adds origin to each.
        ForEachTile(destination, tile.GetWidth(), tile.GetHeight(), [&](const YRect& place) {
            BitBlt(place, source, {tile.left, tile.top}, opacity, op);
        });
    }
}

void YDrawer::BitBlt(
    YRect destination, YBitmap& source, YVector2DT<int> sourcePosition, uint8_t opacity, YColorOp op)
{
    parent->BitBlt(destination.MovedBy(origin), source, sourcePosition, opacity, op);
}

void YDrawer::AlphaMask(
    YRect destination, YAlphaMask& mask, YVector2DT<int> maskPosition, YColor color, YColorOp op)
{
    parent->AlphaMask(destination.MovedBy(origin), mask, maskPosition, color, op);
}

void YDrawer::StretchBlt(YRect destination, YBitmap& source, YRect sourceRect, uint8_t opacity, YColorOp op)
{
    parent->StretchBlt(destination.MovedBy(origin), source, sourceRect, opacity, op);
}

// Stretches across and repeats downwards: a band is as wide as the destination and as high as the
// source part.
void YDrawer::StretchBltH(YRect destination, YBitmap& source, YRect sourceRect, uint8_t opacity, YColorOp op)
{
    if (IsEmpty(source)) {
        return;
    }
    ForEachTile(destination, destination.GetWidth(), sourceRect.GetHeight(), [&](const YRect& band) {
        // A lower band takes only as many source rows, so that they are not squeezed: one of 5
        // rows uses the first 5.
        const int32_t bottom = sourceRect.top + (band.bottom - band.top);
        StretchBlt(band, source, {sourceRect.left, sourceRect.top, sourceRect.right, bottom}, opacity, op);
    });
}

// Stretches downwards and repeats across; here a narrower band takes fewer source columns.
void YDrawer::StretchBltV(YRect destination, YBitmap& source, YRect sourceRect, uint8_t opacity, YColorOp op)
{
    if (IsEmpty(source)) {
        return;
    }
    ForEachTile(destination, sourceRect.GetWidth(), destination.GetHeight(), [&](const YRect& band) {
        const int32_t right = sourceRect.left + (band.right - band.left);
        StretchBlt(band, source, {sourceRect.left, sourceRect.top, right, sourceRect.bottom}, opacity, op);
    });
}

// Places an image inside the destination. It is shrunk in proportion when too large, and enlarged
// only where a fill flag sets the extent.
void YDrawer::AlignedBlt(
    YRect destination, YBitmap& source, YRect sourceRect, YBltFlags flags, uint8_t opacity, YColorOp op)
{
    const YVector2DT<int> extent{sourceRect.right - sourceRect.left, sourceRect.bottom - sourceRect.top};
    const YVector2DT<int> room{destination.right - destination.left, destination.bottom - destination.top};
    // Extents are one less than the pixel count, so an image or a place that is one pixel wide or
    // high is not drawn either.
    if (extent.x <= 0 || extent.y <= 0 || room.x <= 0 || room.y <= 0) {
        return;
    }
    YVector2DT<int> fitted = extent;
    if (extent.x > room.x || extent.y > room.y) {
        // Comparing the products finds the tighter direction without fractions. An extent of 200
        // by 100 in a room of 50 by 50 gives 10000 and 5000, so the width is tight and the height
        // becomes 5000 / 200 = 25.
        const int64_t heightTimesWidth = int64_t{room.y} * extent.x;
        const int64_t widthTimesHeight = int64_t{room.x} * extent.y;
        fitted = heightTimesWidth >= widthTimesHeight
            ? YVector2DT<int>{room.x, static_cast<int>(widthTimesHeight / extent.x)}
            : YVector2DT<int>{static_cast<int>(heightTimesWidth / extent.y), room.y};
    }
    const Placement x =
        Place(destination.left, room.x, fitted.x, flags & BltFillX, flags & BltLeft, flags & BltRight);
    const Placement y =
        Place(destination.top, room.y, fitted.y, flags & BltFillY, flags & BltTop, flags & BltBottom);
    const YRect place{x.start, y.start, x.start + x.extent, y.start + y.extent};
    if (x.extent == extent.x && y.extent == extent.y) {
        BitBlt(place, source, {sourceRect.left, sourceRect.top}, opacity, op);
    } else {
        StretchBlt(place, source, sourceRect, opacity, op);
    }
}

void YDrawer::AlignedTextOut(
    YFont& font, YRect rectangle, const YString& text, YTextFlags flags, YColor color, YColorOp op)
{
    parent->AlignedTextOut(font, rectangle.MovedBy(origin), text, flags, color, op);
}

// The pen is the parent's, so others who draw lines through it between MoveTo and LineTo can
// change where the line starts.
void YDrawer::MoveTo(const YVector2DT<int>& point) { parent->MoveTo(point + origin); }

void YDrawer::LineTo(const YVector2DT<int>& point, YColor color, YColorOp op)
{
    parent->LineTo(point + origin, color, op);
}

void YDrawer::MoveToF(const YVector2DT<double>& point)
{
    // Only whole pixels are added, so the fraction of the point is kept.
    parent->MoveToF({point.x + origin.x, point.y + origin.y});
}

void YDrawer::LineToF(const YVector2DT<double>& point, YColor color, YColorOp op)
{
    parent->LineToF({point.x + origin.x, point.y + origin.y}, color, op);
}

void YDrawer::AlternatingLine(YPoint from, YPoint to, YColor evenColor, YColor oddColor)
{
    parent->AlternatingLine(from + origin, to + origin, evenColor, oddColor);
}

void YDrawer::Rectangle(YRect rectangle, YColor color, YColorOp op)
{
    parent->Rectangle(rectangle.MovedBy(origin), color, op);
}

void YDrawer::FillRectangle(YRect rectangle, YColor color, YColorOp op)
{
    parent->FillRectangle(rectangle.MovedBy(origin), color, op);
}

void YDrawer::FillRectangleGradient(
    YRect rectangle, YColor from, YColor to, YGradientDirection direction, YColorOp op)
{
    parent->FillRectangleGradient(rectangle.MovedBy(origin), from, to, direction, op);
}

void YDrawer::RoundRectangle(YRect rectangle, int32_t radius, YColor color, YColorOp op)
{
    parent->RoundRectangle(rectangle.MovedBy(origin), radius, color, op);
}

void YDrawer::FillRoundRectangle(YRect rectangle, int32_t radius, YColor color, YColorOp op)
{
    parent->FillRoundRectangle(rectangle.MovedBy(origin), radius, color, op);
}

void YDrawer::Circle(YVector2DT<int> centre, int32_t radius, YColor color, YColorOp op)
{
    parent->Circle(centre + origin, radius, color, op);
}

void YDrawer::FillCircle(YVector2DT<int> centre, int32_t radius, YColor color, YColorOp op)
{
    parent->FillCircle(centre + origin, radius, color, op);
}

void YDrawer::PolyLine(const YArray<YVector2DT<int>>& points, YColor color, YColorOp op)
{
    // The moved copy lives only until the parent's call returns.
    WithMoved(points, origin, [&](const auto& moved) { parent->PolyLine(moved, color, op); });
}

void YDrawer::FillPolygon(const YArray<YVector2DT<int>>& points, YColor color, YColorOp op)
{
    WithMoved(points, origin, [&](const auto& moved) { parent->FillPolygon(moved, color, op); });
}

// Reads the pixel that SetPixel writes for the same point.
YColor YDrawer::GetPixel(const YVector2DT<int>& point) { return parent->GetPixel(point + origin); }
void YDrawer::SetPixel(const YVector2DT<int>& point, YColor color)
{
    parent->SetPixel(point + origin, color);
}
