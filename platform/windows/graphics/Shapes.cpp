/*
 * Draws outlines with the context's pen and fills them with its brush, row by row. Rectangle and
 * Ellipse are RoundRect with the smallest and the largest corners; Polygon fills between crossings
 * and then draws its edges as pen lines. These pass their rows to FillSpan, which leaves clipping
 * to ForEachSpan. DrawFocusRect calls ForEachSpan itself, as it inverts pixels instead of setting
 * them.
 */
#include "windows/graphics/GraphicsRecords.h"

#include <cmath>

namespace {

// The columns of one row, both belonging to it.
struct Span {
    int64_t first;
    int64_t last;
};

void FillSpan(const DeviceContext& context, int64_t y, Span span, uint32_t pixel)
{
    // The inclusive last column becomes an exclusive end, so a span whose last is one below its
    // first draws nothing. 64 bits let the ends lie outside the range of int until they are
    // clipped.
    ForEachSpan(context, span.first, y, span.last + 1, y + 1, [&](int row, int first, int end) {
        uint32_t* pixels = context.bitmap->GetRow(row);
        std::fill(pixels + first, pixels + end, pixel);
    });
}

// The line of the pen goes through both points.
void DrawPenLine(const DeviceContext& context, POINT from, POINT to)
{
    const int64_t width = std::abs(int64_t{to.x} - from.x);
    const int64_t height = std::abs(int64_t{to.y} - from.y);
    if (height == 0) {
        return FillSpan(
            context, from.y, {std::min(from.x, to.x), std::max(from.x, to.x)}, context.pen->pixel);
    }
    if (from.y > to.y) {
        std::swap(from, to);
    }
    const double slope = (1.0 * to.x - from.x) / height;
    const auto columnAt = [&](double y) { return from.x + (y - from.y) * slope; };
    // Rows outside the bitmap are skipped here, so a line with far-off ends costs no more than the
    // visible rows.
    const int64_t end = std::min<int64_t>(to.y, context.bitmap->height - 1);
    for (int64_t y = std::max(from.y, 0); y <= end; ++y) {
        Span span{std::llround(columnAt(y)), std::llround(columnAt(y))};
        if (width > height) { // several pixels in each row: up to where the next row takes over
            // Half a row up and down, but not past the end points. From (0, 0) to (6, 2) the slope
            // is 3, and the rows get columns 0 to 2, 2 to 5 and 5 to 6, which leaves no gap.
            const double sides[2] = {
                columnAt(std::max<double>(y - 0.5, from.y)), columnAt(std::min<double>(y + 0.5, to.y))};
            span = {std::llround(std::min(sides[0], sides[1])), std::llround(std::max(sides[0], sides[1]))};
        }
        FillSpan(context, y, span, context.pen->pixel);
    }
}

} // namespace

int Rectangle(HDC context, int left, int top, int right, int bottom)
{
    return RoundRect(context, left, top, right, bottom, 0, 0);
}

int Ellipse(HDC context, int left, int top, int right, int bottom)
{
    const auto distance = [](int a, int b) {
        // The distance between two ints may not fit one. Cutting it is harmless, since RoundRect
        // halves it and compares with the real size.
        return static_cast<int>(std::min<int64_t>(std::abs(int64_t{b} - a), INT32_MAX));
    };
    return RoundRect(context, left, top, right, bottom, distance(left, right), distance(top, bottom));
}

int RoundRect(HDC context, int left, int top, int right, int bottom, int ellipseWidth, int ellipseHeight)
{
    if (!context) {
        return 0;
    }
    if (left > right) {
        std::swap(left, right);
    }
    if (top > bottom) {
        std::swap(top, bottom);
    }
    const int64_t width = int64_t{right} - left;
    const int64_t height = int64_t{bottom} - top;
    // A corner takes at most half of the shape, so that opposite corners do not overlap.
    const double radiusX = std::min<double>(std::abs(1.0 * ellipseWidth), width) / 2;
    const double radiusY = std::min<double>(std::abs(1.0 * ellipseHeight), height) / 2;

    const auto spanAt = [&](int64_t y) -> Span {
        const double depth = std::min(y - top, bottom - 1 - y) + 0.5; // to the nearer end of the shape
        int64_t inset = 0;
        if (depth < radiusY) {
            const double height = 1 - depth / radiusY;
            // In a circle 10 wide the top row has depth 0.5 and height 0.9, which gives an inset
            // of 2.82, rounded to 3: columns 3 to 6. The upper limit leaves at least one pixel in
            // narrow shapes.
            inset = std::min<int64_t>(
                std::llround(radiusX * (1 - std::sqrt(1 - height * height))), (width - 1) / 2);
        }
        return {left + inset, right - 1 - inset};
    };

    const int64_t end = std::min(bottom, context->bitmap->height);
    for (int64_t y = std::max(top, 0); width > 0 && y < end; ++y) {
        const Span span = spanAt(y);
        // These rows are outline throughout. Leaving early also keeps spanAt from being asked for
        // a row outside the shape, where the root would be of a negative number.
        if (y == top || y == bottom - 1) {
            FillSpan(*context, y, span, context->pen->pixel);
            continue;
        }
        // Inside is what has a pixel of the shape on all four sides.
        const Span above = spanAt(y - 1);
        const Span below = spanAt(y + 1);
        const Span inside{std::max({span.first + 1, above.first, below.first}),
            std::min({span.last - 1, above.last, below.last})};
        FillSpan(*context, y, {span.first, inside.first - 1}, context->pen->pixel);
        // When nothing is inside, the right part starts just after the left one. A shape one pixel
        // wide at column 5 has inside 6 to 4: the left part draws 5 and the right part is empty.
        FillSpan(*context, y, {std::max(inside.first, inside.last + 1), span.last}, context->pen->pixel);
        if (context->brush->pixel) {
            FillSpan(*context, y, inside, *context->brush->pixel);
        }
    }
    return 1;
}

int Polygon(HDC context, const POINT* points, int count)
{
    if (!context || !points || count < 2) {
        return 0;
    }
    const auto forEachEdge = [&](const auto& action) {
        for (int i = 0; i < count; ++i) {
            action(points[i], points[(i + 1) % count]);
        }
    };
    std::vector<double> crossings;
    for (int y = 0; context->brush->pixel && y < context->bitmap->height; ++y) {
        crossings.clear();
        forEachEdge([&](POINT from, POINT to) {
            // Counting one end of the edge but not the other makes an outline that passes through
            // a corner cross once there, and a horizontal edge not at all. The outline is closed,
            // so the crossings come in pairs.
            if ((from.y <= y) != (to.y <= y)) {
                const double part = (1.0 * y - from.y) / (1.0 * to.y - from.y);
                crossings.push_back(from.x + part * (1.0 * to.x - from.x));
            }
        });
        std::sort(crossings.begin(), crossings.end());
        for (size_t i = 0; i + 1 < crossings.size(); i += 2) { // inside after each odd crossing
            // Only whole columns between the crossings count: 1.5 and 6.5 fill 2 to 6, while 2.2
            // and 2.8 fill nothing.
            const Span span{
                std::llround(std::ceil(crossings[i])), std::llround(std::floor(crossings[i + 1]))};
            FillSpan(*context, y, span, *context->brush->pixel);
        }
    }
    // Drawn after the filling, which would otherwise cover the inner pixels of the outline.
    forEachEdge([&](POINT from, POINT to) { DrawPenLine(*context, from, to); });
    return 1;
}

int DrawFocusRect(HDC context, const RECT* rectangle)
{
    if (!context || !rectangle) {
        return 0;
    }
    const auto [left, top, right, bottom] = *rectangle;
    ForEachSpan(*context, left, top, right, bottom, [&](int y, int first, int end) {
        uint32_t* pixels = context->bitmap->GetRow(y);
        const bool isEdge = y == top || y == bottom - 1;
        for (int x = first; x < end; ++x) {
            if ((isEdge || x == left || x == right - 1) && (x + y) % 2 == 0) {
                // Drawing the same rectangle again restores the pixels. The top byte stays as it
                // is, and a corner is visited once, so its two sides do not cancel out.
                pixels[x] ^= 0x00FFFFFF;
            }
        }
    });
    return 1;
}
