/*
 * Draws lines in two ways. Between whole pixels, one walker steps along the longer axis in
 * integers and hands a callback the pixels with their coverage. Between fractional points, another
 * advances by one pixel's length at a time, and its callback spreads the point over four pixels.
 * Both clip the line to the drawing area first, and the pixels go through DrawPixel, which drops
 * neighbours that fall just outside.
 */
#include "gfx/Raster.h"
#include "gfx/RasterParts.h"

#include <cmath>

namespace {

// Visits the pixels of a line with the coverage of each: on every step the one nearest to the ideal line and,
// unless that runs through its middle, the neighbour on the line's side.
template <typename Visit>
void WalkLine(const YRect& area, YVector2DT<int> from, YVector2DT<int> to, const Visit& visit)
{
    if (!ClipLine(area, from, to)) {
        return;
    }
    const YVector2DT<int> distance = to - from;
    const bool isFlat = std::abs(distance.x) > std::abs(distance.y);
    const auto signOf = [](int value) { return value < 0 ? -1 : 1; };
    // Steps follow the longer axis, so a flat line gets a pixel in each column and a steep one in
    // each row. Exact diagonals count as steep.
    const YVector2DT<int> across =
        isFlat ? YVector2DT<int>{0, signOf(distance.y)} : YVector2DT<int>{signOf(distance.x), 0};
    const YVector2DT<int> along =
        isFlat ? YVector2DT<int>{signOf(distance.x), 0} : YVector2DT<int>{0, signOf(distance.y)};
    const int64_t length = std::max(std::abs(distance.x), std::abs(distance.y));
    const int64_t rise = std::min(std::abs(distance.x), std::abs(distance.y));

    YVector2DT<int> point = from;
    int64_t offset = 0; // of the ideal line from the point's middle, in parts of 2 * length
    for (int64_t step = 0; step < length; ++step) {
        // The offset stays between -length and length - 1, so part runs from -128 to 127. From (0,
        // 0) to (4, 1), length is 4 and rise 1: at x = 1 the offset 2 gives part 64, so (1, 0)
        // gets 191 and (1, 1) gets 64. At x = 2 the offset has wrapped to -4, and (2, 1) gets 127,
        // (2, 0) gets 128.
        const auto part = static_cast<int>(256 * offset / (2 * length));
        visit(point, static_cast<uint8_t>(255 - std::abs(part)));
        if (part != 0) {
            visit(part > 0 ? point + across : point - across, static_cast<uint8_t>(std::abs(part)));
        }
        offset += 2 * rise;
        // One correction is enough, as rise is at most length.
        if (offset >= length) {
            offset -= 2 * length;
            point = point + across;
        }
        point = point + along;
    }
    // The loop stops before the last pixel. A line of a single point has length 0, skips the loop
    // with its division and gets just this pixel.
    visit(to, 255);
}

struct Box {
    double left;
    double top;
    double right;
    double bottom;
};

// ClipLine for lines between any points. Here a box without width or height is empty.
bool ClipLineF(const Box& box, YVector2DT<double>& p, YVector2DT<double>& q)
{
    if (box.left >= box.right || box.top >= box.bottom) {
        return false;
    }
    // The caller's ends may come back swapped. WalkLineF relies on the first being the left one.
    if (p.x > q.x) {
        std::swap(p, q);
    }
    const auto isBeside = [&] { // with p to the left of q
        return q.x < box.left || p.x > box.right || std::max(p.y, q.y) < box.top
            || std::min(p.y, q.y) > box.bottom;
    };
    if (isBeside()) {
        return false;
    }
    if (p.x < box.left) {
        p.y = (q.y - p.y) * (box.left - p.x) / (q.x - p.x) + p.y;
        p.x = box.left;
    }
    if (q.x > box.right) {
        q.y = q.y - (q.y - p.y) * (q.x - box.right) / (q.x - p.x);
        q.x = box.right;
    }
    // Only after the cut at the sides does a line that passes a corner turn out to be beside the
    // box. From here on the ends cannot both lie above or both below it, so the divisors that
    // follow are not 0.
    if (isBeside()) {
        return false;
    }
    if (p.y < box.top) {
        p.x = (q.x - p.x) * (box.top - p.y) / (q.y - p.y) + p.x;
        p.y = box.top;
    } else if (q.y < box.top) {
        q.x = (q.x - p.x) * (box.top - q.y) / (q.y - p.y) + q.x;
        q.y = box.top;
    }
    if (p.y > box.bottom) {
        p.x = p.x - (q.x - p.x) * (p.y - box.bottom) / (q.y - p.y);
        p.y = box.bottom;
    } else if (q.y > box.bottom) {
        q.x = q.x - (q.x - p.x) * (q.y - box.bottom) / (q.y - p.y);
        q.y = box.bottom;
    }
    return true;
}

// Calls visit(point) for points along a line, one pixel's length apart.
template <typename Visit>
void WalkLineF(const YRect& area, YVector2DT<double> from, YVector2DT<double> to, const Visit& visit)
{
    constexpr double kVertical = 0.001;
    if (!ClipLineF(
            {double(area.left), double(area.top), double(area.right), double(area.bottom)}, from, to)) {
        return;
    }
    const YVector2DT<double> distance = to - from;
    const double length = std::sqrt(distance.y * distance.y + distance.x * distance.x);
    if (!std::isfinite(length)) {
        return; // an end is not finite, or too far away to reckon with
    }
    // A single point keeps this step, which takes x past the end after one visit.
    YVector2DT<double> step{1, 0};
    if (length != 0) {
        const double scale = 1 / length;
        step = {distance.x * scale, distance.y * scale};
    }
    // Clipping left x growing from one end to the other, so it can end the loop. On a vertical
    // line step.x is 0 and x would never pass the end, hence the second loop over y.
    if (std::abs(step.x) >= kVertical) {
        for (; from.x <= to.x; from = from + step) {
            visit(from);
        }
        return;
    }
    if (from.y > to.y) {
        std::swap(from, to);
        step = {-step.x, -step.y};
    }
    for (; from.y <= to.y; from = from + step) {
        visit(from);
    }
}

} // namespace

namespace Raster {

template <YColorOp Op> void DrawLine(YBitmap& target, YVector2DT<int> from, YVector2DT<int> to, YColor color)
{
    const YRect area = target.GetDrawingArea();
    WalkLine(area, from, to, [&](const YVector2DT<int>& point, uint8_t coverage) {
        DrawPixel<Op>(target, area, point, color, coverage);
    });
}

void DrawLineAlternating(
    YBitmap& target, YVector2DT<int> from, YVector2DT<int> to, YColor evenColor, YColor oddColor)
{
    const YRect area = target.GetDrawingArea();
    // The coverage is ignored: both pixels of a step are drawn in full. The colour depends on the
    // place in the bitmap, not on where the line starts, so (3, 4) is odd on any line.
    WalkLine(area, from, to, [&](const YVector2DT<int>& point, uint8_t) {
        const YColor color = (point.x + point.y) % 2 == 0 ? evenColor : oddColor;
        DrawPixel<YColorOp::Alphablend>(target, area, point, color, 255);
    });
}

template <YColorOp Op>
void DrawLineAA(YBitmap& target, YVector2DT<double> from, YVector2DT<double> to, YColor color)
{
    const YRect area = target.GetDrawingArea();
    WalkLineF(area, from, to, [&](const YVector2DT<double>& point) {
        const int32_t x = static_cast<int32_t>(point.x);
        const int32_t y = static_cast<int32_t>(point.y);
        const int right = static_cast<int>((point.x - x) * 255);
        const int below = static_cast<int>((point.y - y) * 255);
        // The four weights add up to 65535, and their upper byte is the coverage. At (10.5, 20),
        // right is 127 and below 0: column 11 gets 128 * 255 >> 8 = 127 and column 10 gets 128. On
        // a whole position the pixel to the right weighs 255, which is under 256 and left out.
        const auto draw = [&](int32_t column, int32_t row, int weight) {
            if (weight >= 256) {
                DrawPixel<Op>(target, area, {column, row}, color, static_cast<uint8_t>(weight >> 8));
            }
        };
        draw(x + 1, y + 1, (right + 1) * below);
        draw(x + 1, y, (right + 1) * (255 - below));
        draw(x, y + 1, (256 - right) * below);
        draw(x, y, (256 - right) * (255 - below));
    });
}

// A new template over the operation needs its line here, or its users in other files will not
// link.
#define INSTANTIATE(Op)                                                                                      \
    template void DrawLine<Op>(YBitmap&, YVector2DT<int>, YVector2DT<int>, YColor);                          \
    template void DrawLineAA<Op>(YBitmap&, YVector2DT<double>, YVector2DT<double>, YColor);
FOR_EACH_COLOR_OP(INSTANTIATE)

} // namespace Raster
