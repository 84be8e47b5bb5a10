/*
 * Maps the shown part of each range to pixels and back, keeps pixels within what an integer holds,
 * and tells when a left drag has lost its button.
 */
#include "gui/graphs/YGraph.h"

#include "gfx/YDrawer.h"
#include "gui/graphs/YGraphEditor.h"
#include "values/ValueText.h"

#include <cmath>

YAxisMapping::YAxisMapping(const YGraphRange& shown, int32_t firstPixel, int32_t lastPixel)
    : start(shown.from)
    , origin(firstPixel)
{
    // Otherwise both scales stay 0: each value maps to the first pixel and each pixel to the
    // start, with no division by zero.
    if (firstPixel != lastPixel && shown.GetLength() != 0) {
        scale = (lastPixel - firstPixel) / shown.GetLength();
        inverseScale = shown.GetLength() / (lastPixel - firstPixel);
    }
}

int32_t TruncatePixel(double pixel)
{
    constexpr double kFarthest = 1 << 24; // sums of a few still fit
    // Converting NaN or too large a number to an integer is undefined, so both are dealt with
    // before the cast.
    return std::isnan(pixel) ? 0 : static_cast<int32_t>(std::clamp(pixel, -kFarthest, kFarthest));
}

int32_t RoundPixel(double pixel) { return TruncatePixel(RoundHalfUp(pixel)); }

YColor YGraph::GetGraphColor(YDrawer& drawer) const
{
    YColor color = colorSetting.Resolve(drawer);
    color.alpha = static_cast<uint8_t>(std::clamp(color.alpha * opacity, 1.0f, 255.0f));
    return color;
}

void YGraphWithRanges::UpdateMapping(YGraphEditor& editor)
{
    const YRect& area = editor.GetGraphArea();
    ranges = GetRanges();
    xMapping = {ranges.x.GetPart(editor.GetView().x), area.left, area.right};
    // Pixels count downward, so the bottom goes first and larger values lie higher.
    yMapping = {ranges.y.GetPart(editor.GetView().y), area.bottom, area.top};
}

// While the mouse is captured, it leaves only when the capture is taken away.
bool IsLeftDragLost(const YSystemEvent& event)
{
    return event.type == YEventType::MouseLeave || event.type == YEventType::Hidden
        || (event.type == YEventType::MouseMove && !event.IsHeld(YMouseButton::Left));
}
