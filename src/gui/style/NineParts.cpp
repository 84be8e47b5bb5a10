/*
 * Fills a destination of any size from one picture by cutting both into three columns and three
 * rows with the same corner size. DrawBitmapNinePart pairs the parts: corners are copied unscaled,
 * while edges and centre go to DrawBitmapPart, which turns a fill into the matching drawer call.
 * Rectangles include their right and bottom pixels.
 */
#include "gui/style/NineParts.h"

#include "core/YException.h"
#include "gfx/YBitmap.h"
#include "gfx/YDrawer.h"

namespace {

enum class Band { Start, Middle, End };

YRect GetPart(const YRect& whole, YSize corner, Band column, Band row)
{
    // With a corner of 10, the span 0 to 99 is cut into 0 to 9, 10 to 89 and 90 to 99. A corner of
    // 0 makes the first and last bands empty and gives the middle one everything.
    const auto cut = [](int32_t first, int32_t last, int32_t edge, Band band) {
        return band == Band::Start ? std::pair(first, first + edge - 1)
            : band == Band::End    ? std::pair(last - edge + 1, last)
                                   : std::pair(first + edge, last - edge);
    };
    const auto [left, right] = cut(whole.left, whole.right, corner.x, column);
    const auto [top, bottom] = cut(whole.top, whole.bottom, corner.y, row);
    return {left, top, right, bottom};
}

} // namespace

void DrawBitmapPart(YDrawer& drawer, const YRect& destination, YBitmap& bitmap, const YRect& source,
    YBitmapFill fill, uint8_t opacity, YColorOp op)
{
    if (bitmap.GetBounds().IsEmpty()) {
        return;
    }
    switch (fill) {
    case YBitmapFill::Stretch: return drawer.StretchBlt(destination, bitmap, source, opacity, op);
    // The letters cross over because the fill names the axis that repeats and the call names the
    // one that stretches.
    case YBitmapFill::HPattern: return drawer.StretchBltV(destination, bitmap, source, opacity, op);
    case YBitmapFill::VPattern: return drawer.StretchBltH(destination, bitmap, source, opacity, op);
    case YBitmapFill::Pattern: return drawer.PatBlt(destination, bitmap, source, opacity, op);
    }
    throw YException("Invalid bitmap layout flags specified for processing.");
}

void DrawBitmapNinePart(YDrawer& drawer, const YRect& destination, YBitmap& bitmap, const YRect& source,
    const YNineParts& parts, uint8_t opacity, YColorOp op)
{
    if (bitmap.GetBounds().IsEmpty()) {
        return;
    }
    // Moved to the same origin, the two are equal exactly when their sizes are, and then one plain
    // copy does for all nine parts.
    if (destination.MovedTo({}) == source.MovedTo({})) {
        return drawer.BitBlt(destination, bitmap, {source.left, source.top}, opacity, op);
    }
    for (const Band row : {Band::Start, Band::Middle, Band::End}) {
        for (const Band column : {Band::Start, Band::Middle, Band::End}) {
            const YRect to = GetPart(destination, parts.corner, column, row);
            const YRect from = GetPart(source, parts.corner, column, row);
            // Happens with a corner of 0, or where the corners use up the whole length.
            if (to.IsEmpty() || from.IsEmpty()) {
                continue;
            }
            if (row != Band::Middle && column != Band::Middle) {
                drawer.BitBlt(to, bitmap, {from.left, from.top}, opacity, op);
            } else {
                // Corners are already done, so a part outside the middle row is a top or bottom
                // edge.
                const YBitmapFill fill = row != Band::Middle ? parts.topAndBottomFill
                    : column != Band::Middle                 ? parts.leftAndRightFill
                                                             : parts.centreFill;
                DrawBitmapPart(drawer, to, bitmap, from, fill, opacity, op);
            }
        }
    }
}
