/*
 * Cuts image rectangles and lines to the area that may be drawn on, changing the caller's values
 * in place. ClipToSource treats each axis by itself; ClipLine cuts at the left and right sides
 * first, then at top and bottom.
 */
#include "gfx/YRect.h"

namespace {

// One direction of the rectangles, in 64 bits so that no position is too far away.
void ClipRange(
    int32_t& first, int32_t& last, int& position, int32_t clipFirst, int32_t clipLast, int sourceSize)
{
    int64_t start = std::max(first, clipFirst);
    int64_t sourceStart = position + (start - first);
    if (sourceStart < 0) {
        start -= sourceStart;
        sourceStart = 0;
    }
    // For 10 to 29, clip 15 to 100, position 0 and source size 12, start is 15, sourceStart 5 and
    // end 21: the source's last 7 pixels.
    const int64_t end = std::min<int64_t>({last, clipLast, start + sourceSize - sourceStart - 1});

    const auto narrow = [](int64_t value) {
        return static_cast<int32_t>(std::clamp<int64_t>(value, INT32_MIN, INT32_MAX));
    };
    first = narrow(start);
    last = narrow(end);
    position = narrow(sourceStart);
}

// A coordinate moved by its share of a distance. Products of distances between far points need more than
// 64 bits.
int32_t Move(int32_t from, int64_t distance, int64_t part, int64_t whole)
{
    __extension__ using Wide = __int128;
    return static_cast<int32_t>(from + static_cast<int64_t>(Wide{distance} * part / whole));
}

enum Side { Left = 1, Right = 2, Above = 4, Below = 8 };

// The sides of the rectangle beyond which a point lies.
int SidesOf(const YRect& rectangle, const YVector2DT<int>& point)
{
    return (point.x < rectangle.left ? Left : 0) | (point.x > rectangle.right ? Right : 0)
        | (point.y < rectangle.top ? Above : 0) | (point.y > rectangle.bottom ? Below : 0);
}

} // namespace

void ClipToSource(
    YRect& destination, YVector2DT<int>& sourcePosition, const YRect& clip, const YVector2DT<int>& sourceSize)
{
    ClipRange(destination.left, destination.right, sourcePosition.x, clip.left, clip.right, sourceSize.x);
    ClipRange(destination.top, destination.bottom, sourcePosition.y, clip.top, clip.bottom, sourceSize.y);
}

bool ClipLine(const YRect& rectangle, YVector2DT<int>& p, YVector2DT<int>& q)
{
    if (rectangle.IsEmpty()) {
        return false;
    }
    if (p.x > q.x) {
        std::swap(p, q);
    }
    // Read anew at each use, so later cuts work with the line as already shortened.
    const auto width = [&] { return int64_t{q.x} - p.x; };
    const auto height = [&] { return int64_t{q.y} - p.y; };

    if (SidesOf(rectangle, p) & SidesOf(rectangle, q)) {
        return false;
    }
    if (p.x < rectangle.left) {
        p = {rectangle.left, Move(p.y, height(), int64_t{rectangle.left} - p.x, width())};
    }
    if (q.x > rectangle.right) {
        q = {rectangle.right, Move(q.y, -height(), int64_t{q.x} - rectangle.right, width())};
    }
    // Cutting at the sides can put both ends above or below: in a rectangle from 0 to 9, (-10, 5)
    // to (5, -10) now starts at (0, -5). Past this test the ends differ in y wherever a cut below
    // divides by the height.
    if (SidesOf(rectangle, p) & SidesOf(rectangle, q)) {
        return false;
    }
    if (p.y < rectangle.top) {
        p = {Move(p.x, width(), int64_t{rectangle.top} - p.y, height()), rectangle.top};
    } else if (q.y < rectangle.top) {
        q = {Move(q.x, width(), int64_t{rectangle.top} - q.y, height()), rectangle.top};
    }
    if (p.y > rectangle.bottom) {
        // Here height() is negative and cancels the minus: from (0, 20) to (10, 0) with bottom 10,
        // p moves to (5, 10).
        p = {Move(p.x, -width(), int64_t{p.y} - rectangle.bottom, height()), rectangle.bottom};
    } else if (q.y > rectangle.bottom) {
        q = {Move(q.x, -width(), int64_t{q.y} - rectangle.bottom, height()), rectangle.bottom};
    }
    return true;
}
