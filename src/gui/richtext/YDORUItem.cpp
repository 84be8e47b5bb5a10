/*
 * Turns sizes from the markup into pixels and paints the border and background of an item.
 * PaintBackground also decides whether the content above it is inverted, so callers have to pass
 * its result on.
 */
#include "gui/richtext/YDORUItem.h"

#include "gfx/Shading.h"
#include "gfx/YDrawer.h"

namespace {

// Only the rings that can be seen are drawn: markup may ask for thousands.
void PaintBorder(YDrawer& drawer, const YRect& outer, int32_t thickness, YColor color)
{
    const YRect clip = drawer.GetClipRect();
    // Counts the rings that lie wholly around the clip. With an outer rectangle from 0 to 9999 and
    // a clip from 500 to 600 both ways, drawing starts at depth 500.
    const int32_t aroundClip = std::min(
        {clip.left - outer.left, clip.top - outer.top, outer.right - clip.right, outer.bottom - clip.bottom});
    for (int32_t depth = std::max(aroundClip, 0); depth < thickness; ++depth) {
        const YRect ring = outer.ShrunkBy({depth, depth});
        if (ring.ClippedTo(clip).IsEmpty()) {
            // Deeper rings lie inside this one, so none of them can show either.
            break;
        }
        drawer.Rectangle(ring, color, YColorOp::Alphablend);
    }
}

} // namespace

int32_t YDORUSize::GetFixedWidth(YDrawer& drawer) const
{
    return LimitLength(mode == Mode::Metric ? drawer.GetStdMetric(metric) : drawer.ScaleX(value));
}

int32_t YDORUSize::GetFixedHeight(YDrawer& drawer) const
{
    return LimitLength(mode == Mode::Metric ? drawer.GetStdMetric(metric) : drawer.ScaleY(value));
}

int32_t YDORUSize::StretchWidth(YDrawer& drawer, int32_t natural, int32_t room) const
{
    // With a natural length of 20 in a room of 200, 50 percent gives 100, and a fixed 300 is cut
    // to 200. A natural length above the room stays as it is.
    return std::max(natural, IsPercent() ? TakePercent(value, room) : std::min(GetFixedWidth(drawer), room));
}

int32_t YDORUSize::StretchHeight(YDrawer& drawer, int32_t natural, int32_t room) const
{
    return std::max(natural, IsPercent() ? TakePercent(value, room) : std::min(GetFixedHeight(drawer), room));
}

bool YDORUItem::PaintBackground(
    const YDORUContext& context, YRect rectangle, bool inverted, const YDORUFrame& frame) const
{
    const auto textColor = [&](uint8_t alpha) {
        const YColor color = ScaleAlpha(context.drawer.GetColor(YStdColor::Text), alpha);
        return inverted ? GetComplement(color) : color;
    };
    const auto fill = [&](YColor color) {
        FillShaded(context.drawer, rectangle, color, kDORUShade, YColorOp::Alphablend);
    };

    if (invert) {
        fill(textColor(255));
        // Returns before the border is reached, so an inverted ground has none.
        return !inverted;
    }
    if (frame.border > 0) {
        PaintBorder(context.drawer, rectangle, frame.border, textColor(frame.borderAlpha));
        // Keeps the fill off the border, which blending would tint.
        rectangle = rectangle.ShrunkBy({frame.border, frame.border});
    }
    if (fillAlpha != 0) {
        fill(textColor(fillAlpha));
    } else if (fillColor.alpha != 0) {
        fill(inverted ? InvertValue(fillColor) : fillColor);
        // The fill has taken the inversion on itself, so the content is painted plain.
        return false;
    }
    return inverted;
}
