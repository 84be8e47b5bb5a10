/*
 * Fills rectangles and draws or fills rounded rectangles and circles, with the colour operation as
 * a template parameter. Straight parts go through FillArea, which clips them to the drawing area,
 * and smoothed pixels go singly through DrawPixel. Rounded shapes are reckoned from the centres of
 * their corners and mirrored to all four, and an outlined circle is drawn as such a shape.
 * Blending a pixel twice can give another colour than blending it once, so the round shapes are
 * split into parts that do not overlap.
 */
#include "gfx/Raster.h"
#include "gfx/RasterParts.h"
#include "ipp/ipp.h"

#include <cmath>

namespace {

constexpr int32_t kLargestRadius = 46340; // whose square still has 32 bits

// Where a circle crosses the column at some distance from its centre. Its outline shares one pixel's coverage
// between the pixel beyond the crossing and the one before it.
struct Crossing {
    // The column must not exceed the radius, or the root has no real value. For radius 5 and
    // column 1 the crossing is at 4.899: the outer row is 5, the rest 0.101 and the coverage 229,
    // which leaves 26 for row 4. A crossing right on row 4 gives outer row 5 with coverage 0.
    Crossing(int32_t radius, int32_t column)
    {
        const float distance = std::sqrt(static_cast<float>(radius * radius - column * column));
        outerRow = static_cast<int32_t>(distance + 1.0f);
        const float rest = std::abs(static_cast<float>(outerRow) - distance);
        outerCoverage = static_cast<uint8_t>(static_cast<int64_t>(255.0f - rest * 255.0f));
    }

    // DrawRoundRectangle unpacks these two by position, so their order counts.
    int32_t outerRow;
    uint8_t outerCoverage;
};

// How much of a filled circle covers a pixel: all within the radius, nothing from one pixel further on.
uint8_t GetDiscCoverage(int32_t radius, int64_t x, int64_t y)
{
    // With radius 5 the pixel (4, 3) is at distance 5 and gets 255, while (4, 4) at 5.657 gets 87.
    const float distance = std::sqrt(static_cast<float>(x * x + y * y));
    const float inside = static_cast<float>(radius) - distance + 1.0f;
    return static_cast<uint8_t>(255.0f * std::clamp(inside, 0.0f, 1.0f));
}

// Half the width of a disc in the row at this distance from its centre.
int32_t GetDiscExtent(int32_t radius, int32_t row)
{
    // Measures at the edge of the row that is nearer to the centre, so the root is still real in
    // the row at the radius itself. For radius 5 and row 3 that is the root of 25 - 6.25, 4.33,
    // and the extent is 4. Radius 0 has no real root here, so callers must leave it out.
    const double edge = row - 0.5;
    return static_cast<int32_t>(std::sqrt(static_cast<float>(radius * radius - edge * edge)) + 0.5f);
}

// The same for a rounded corner, which is a little wider.
int32_t GetCornerExtent(int32_t radius, int32_t row)
{
    // For radius 5 and row 3, 4.33 + 0.99 gives 5, one more than in a disc. In row 0 it comes to
    // the radius exactly, so the straight sides end at the outer rectangle.
    const float edge = static_cast<float>(row) - 0.5f;
    return static_cast<int32_t>(std::sqrt(static_cast<float>(radius * radius) - edge * edge) + 0.99f);
}

struct RoundedRectangle {
    // Limits the corners first, so that widths cannot overflow, then cuts the radius to half the
    // shorter side. A square from 0 to 9 with a wanted radius of 20 gets radius 4 and centres at 4
    // and 5, so the left centre never passes the right one. Empty rectangles, negative radii and
    // those still above kLargestRadius are not drawable, and their centres must not be used.
    RoundedRectangle(const YRect& rectangle, int32_t wantedRadius)
        : outer(Raster::LimitRect(rectangle))
        , radius(std::min({wantedRadius, (outer.right - outer.left) / 2, (outer.bottom - outer.top) / 2}))
        , isDrawable(!outer.IsEmpty() && radius >= 0 && radius <= kLargestRadius)
    {
        if (isDrawable) {
            centres = {outer.left + radius, outer.top + radius, outer.right - radius, outer.bottom - radius};
        }
    }

    // The order of these members matters: the radius is worked out from outer, and isDrawable from
    // both.
    YRect outer;
    int32_t radius;
    bool isDrawable;
    YRect centres; // of its corners
};

// Tests the square around the circle, in 64 bits because centre and radius may add up to more than
// 32. Once it holds, the centre is within a radius of the drawing area, and callers can add the
// two in 32 bits.
bool IsCircleVisible(const YRect& area, const YVector2DT<int>& centre, int32_t radius)
{
    return radius >= 0 && radius <= kLargestRadius && !area.IsEmpty()
        && int64_t{centre.x} - radius <= area.right && int64_t{centre.x} + radius >= area.left
        && int64_t{centre.y} - radius <= area.bottom && int64_t{centre.y} + radius >= area.top;
}

} // namespace

namespace Raster {

// Right and bottom belong to the area. All other shapes here rely on the clipping and on empty
// areas being skipped.
template <YColorOp Op> void FillArea(YBitmap& target, const YRect& area, YColor color)
{
    const YRect visible = area.ClippedTo(target.GetDrawingArea());
    if (visible.IsEmpty()) {
        return;
    }
    if constexpr (Op == YColorOp::Copy) {
        // The step between rows is in bytes, 4 for each pixel of the whole bitmap's width and not
        // just of the visible part.
        ippiSet_8u_C4R(reinterpret_cast<const uint8_t*>(&color),
            reinterpret_cast<uint8_t*>(target.GetRow(visible.top) + visible.left), 4 * target.GetWidth(),
            {visible.GetWidth(), visible.GetHeight()});
    } else {
        for (int32_t y = visible.top; y <= visible.bottom; ++y) {
            YColor* const row = target.GetRow(y);
            for (int32_t x = visible.left; x <= visible.right; ++x) {
                BlendPixel<Op>(row[x], color, 255);
            }
        }
    }
}

template <YColorOp Op>
void DrawHorizontalSpan(YBitmap& target, int32_t x0, int32_t y, int32_t x1, YColor color)
{
    // The ends may come in either order, and both are drawn.
    FillArea<Op>(target, {std::min(x0, x1), y, std::max(x0, x1), y}, color);
}

template <YColorOp Op> void DrawVerticalSpan(YBitmap& target, int32_t x, int32_t y0, int32_t y1, YColor color)
{
    FillArea<Op>(target, {x, std::min(y0, y1), x, std::max(y0, y1)}, color);
}

// The sides are spans like any other: those of a rectangle one row high reach beyond it.
template <YColorOp Op> void DrawRectangle(YBitmap& target, const YRect& rectangle, YColor color)
{
    const auto [left, top, right, bottom] = LimitRect(rectangle);
    DrawHorizontalSpan<Op>(target, left, top, right, color);
    DrawHorizontalSpan<Op>(target, left, bottom, right, color);
    // Rows 5 to 9 leave 6 to 8 for the sides, as the corners are drawn already. With top and
    // bottom both 5 the ends are 6 and 4, which the span sorts into 4 to 6.
    DrawVerticalSpan<Op>(target, left, top + 1, bottom - 1, color);
    DrawVerticalSpan<Op>(target, right, top + 1, bottom - 1, color);
}

template <YColorOp Op>
void DrawRoundRectangle(YBitmap& target, const YRect& rectangle, int32_t radius, YColor color)
{
    const RoundedRectangle shape(rectangle, radius);
    if (!shape.isDrawable) {
        return;
    }
    const auto [left, top, right, bottom] = shape.outer;
    const YRect& centres = shape.centres;

    // Each pixel once, also in a rectangle one pixel high or wide.
    const int32_t firstRow = std::max(centres.top, top + 1);
    // Rows 0 to 9 with radius 3 leave rows 3 to 6 for the sides. With radius 0 it is 1 to 8, since
    // the top and bottom rows then include the corners.
    const int32_t lastRow = std::min(centres.bottom, bottom - 1);
    FillArea<Op>(target, {centres.left, top, centres.right, top}, color);
    if (bottom > top) {
        FillArea<Op>(target, {centres.left, bottom, centres.right, bottom}, color);
    }
    FillArea<Op>(target, {left, firstRow, left, lastRow}, color);
    if (right > left) {
        FillArea<Op>(target, {right, firstRow, right, lastRow}, color);
    }
    if (shape.radius == 0) {
        return;
    }

    const YRect area = target.GetDrawingArea();
    // Both distances must be at least 1: at 0 the mirrored pixels would fall on the straight
    // parts, or on each other where the centres coincide. So the columns start at 1.
    const auto drawInCorners = [&](int32_t x, int32_t y, int coverage) {
        for (const int32_t column : {centres.left - x, centres.right + x}) {
            for (const int32_t row : {centres.top - y, centres.bottom + y}) {
                DrawPixel<Op>(target, area, {column, row}, color, static_cast<uint8_t>(coverage));
            }
        }
    };
    // From the straight sides to the diagonal, where both arcs of a corner may meet in one pixel.
    for (int32_t column = 1;; ++column) {
        const auto [row, coverage] = Crossing(shape.radius, column);
        // Going on only while the row is at least two beyond the column also keeps the next column
        // within the radius, as Crossing needs.
        const bool isLast = row <= column + 1;
        drawInCorners(column, row, coverage);
        // On the diagonal, swapping column and row gives the same pixel again. Radius 5 ends that
        // way at (4, 4), whose inner neighbours column 3 has drawn.
        if (row > column) {
            drawInCorners(row, column, coverage);
            if (coverage != 255) {
                drawInCorners(column, row - 1, 255 - coverage);
                // With radius 3, column 2 crosses into row 3, so the inner pixel is (2, 2) and its
                // mirror image is itself.
                if (!isLast) {
                    drawInCorners(row - 1, column, 255 - coverage);
                }
            }
        }
        if (isLast) {
            return;
        }
    }
}

template <YColorOp Op>
void FillRoundRectangle(YBitmap& target, const YRect& rectangle, int32_t radius, YColor color)
{
    const RoundedRectangle shape(rectangle, radius);
    if (!shape.isDrawable) {
        return;
    }
    // GetCornerExtent has no real root for radius 0.
    if (shape.radius == 0) {
        return FillArea<Op>(target, rectangle, color);
    }
    const YRect& centres = shape.centres;
    const YRect area = target.GetDrawingArea();
    const YRect visible = shape.outer.ClippedTo(area);
    for (int32_t y = visible.top; y <= visible.bottom; ++y) {
        // The distance to the nearer row of centres, 0 between them, where the sides are straight.
        const int32_t row = std::max({centres.top - y, y - centres.bottom, 0});
        const int32_t extent = GetCornerExtent(shape.radius, row);
        // The first and the last row are smoothed all along their corners, the others at their ends.
        const int32_t smoothed = row == shape.radius ? extent : 1;
        const int32_t full = extent - smoothed;
        FillArea<Op>(target, {centres.left - full, y, centres.right + full, y}, color);
        // For radius 5 and row 3 the extent is 5: four pixels beyond the centres are full and the
        // fifth gets 43. In row 5 nothing beyond the centres is full, and the pixels 1 to 3 get
        // 229, 156 and 43.
        for (int32_t x = full + 1; x <= extent; ++x) {
            const uint8_t coverage = GetDiscCoverage(shape.radius, x, row);
            DrawPixel<Op>(target, area, {centres.left - x, y}, color, coverage);
            DrawPixel<Op>(target, area, {centres.right + x, y}, color, coverage);
        }
    }
}

// A circle is a square with the largest round corners.
template <YColorOp Op>
void DrawCircle(YBitmap& target, const YVector2DT<int>& centre, int32_t radius, YColor color)
{
    // The test has to come first, as the corners of the square could overflow for a circle far
    // away.
    if (IsCircleVisible(target.GetDrawingArea(), centre, radius)) {
        const YRect square{centre.x - radius, centre.y - radius, centre.x + radius, centre.y + radius};
        DrawRoundRectangle<Op>(target, square, radius, color);
    }
}

template <YColorOp Op>
void FillCircle(YBitmap& target, const YVector2DT<int>& centre, int32_t radius, YColor color)
{
    const YRect area = target.GetDrawingArea();
    if (radius == 0 || !IsCircleVisible(area, centre, radius)) {
        return;
    }
    // Rows and columns count from the centre here. With the centre at y = 3, radius 5 and a
    // drawing area from 0, the first row is -3.
    const int32_t firstRow = std::max(area.top - centre.y, -radius);
    const int32_t lastRow = std::min(area.bottom - centre.y, radius);
    for (int32_t row = firstRow; row <= lastRow; ++row) {
        const int32_t extent = GetDiscExtent(radius, std::abs(row));
        const int32_t first = std::max(area.left - centre.x, -extent);
        const int32_t last = std::min(area.right - centre.x, extent);
        const int32_t y = centre.y + row;
        const auto drawSmoothed = [&](int32_t column) {
            const uint8_t coverage = GetDiscCoverage(radius, column, row);
            DrawPixel<Op>(target, area, {centre.x + column, y}, color, coverage);
        };
        // The first and the last visible row are smoothed all along, the others at their ends.
        if ((row == firstRow && row < 0) || row == lastRow) {
            for (int32_t column = first; column <= last; ++column) {
                drawSmoothed(column);
            }
        } else if (first <= last) {
            drawSmoothed(first);
            FillArea<Op>(target, {centre.x + first + 1, y, centre.x + last - 1, y}, color);
            // In a row of one pixel, first and last are the same, and it must not be blended
            // twice.
            if (last > first) {
                drawSmoothed(last);
            }
        }
    }
}

// FillPolygon in another file also links against the FillArea compiled here.
#define INSTANTIATE(Op)                                                                                      \
    template void FillArea<Op>(YBitmap&, const YRect&, YColor);                                              \
    template void DrawHorizontalSpan<Op>(YBitmap&, int32_t, int32_t, int32_t, YColor);                       \
    template void DrawVerticalSpan<Op>(YBitmap&, int32_t, int32_t, int32_t, YColor);                         \
    template void DrawRectangle<Op>(YBitmap&, const YRect&, YColor);                                         \
    template void DrawRoundRectangle<Op>(YBitmap&, const YRect&, int32_t, YColor);                           \
    template void FillRoundRectangle<Op>(YBitmap&, const YRect&, int32_t, YColor);                           \
    template void DrawCircle<Op>(YBitmap&, const YVector2DT<int>&, int32_t, YColor);                         \
    template void FillCircle<Op>(YBitmap&, const YVector2DT<int>&, int32_t, YColor);
FOR_EACH_COLOR_OP(INSTANTIATE)

} // namespace Raster
