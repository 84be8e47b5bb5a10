/*
 * Paints a borrowed number as a vertical line and lets the mouse drag it: a press near the line
 * starts the drag, each move writes the number and posts OnChange, and Paint shows its text
 * meanwhile.
 */
#include "gui/graphs/YLineGraphVertical.h"

#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/window/YStyle.h"

void YLineGraphVertical::Paint(YGraphEditor& editor, YDrawer& drawer)
{
    if (!value) {
        return;
    }
    const YRect& area = editor.GetGraphArea();
    const int32_t x = RoundPixel(GetPixel());
    drawer.FillRectangle(YRect{x, area.top, x, area.bottom}.ClippedTo(area),
        ScaleAlpha(GetGraphColor(drawer), 120), YColorOp::Alphablend);
    if (isDragging) {
        editor.SetHoverText(editor.FormatX(*value));
    }
}

bool YLineGraphVertical::IsNear(const YGraphEditor& editor, int32_t x) const
{
    constexpr int32_t kReach = 4;
    return value && std::abs(TruncatePixel(GetPixel()) - x) < editor.GetStyle().ScaleX(kReach);
}

bool YLineGraphVertical::HandleEvent(YGraphEditor& editor, const YSystemEvent& event)
{
    const int32_t x = editor.GetPoint(event).x;
    if (!isDragging) {
        return isDragging = event.type == YEventType::LeftDown && IsNear(editor, x);
    }
    // The owner may take the value away during a drag, which ends it before the pointer is used.
    // Only the release itself counts as taken.
    if (!value || IsLeftDragLost(event) || event.type == YEventType::LeftUp) {
        isDragging = false;
        editor.Repaint();
        return event.type == YEventType::LeftUp;
    }
    // The position is clamped before PositionToValue converts it, so a drag beyond the range stops
    // at its end.
    if (event.type != YEventType::MouseMove) {
        return false;
    }
    *value = PositionToValue(ranges.x.Clamp(xMapping.ToValue(x)));
    editor.Repaint();
    OnChange.Post({this});
    return true;
}

std::optional<YStdCursor> YLineGraphVertical::GetCursor(YGraphEditor& editor, YPoint point, YCursor*&)
{
    return isDragging || IsNear(editor, point.x) ? std::optional(YStdCursor::ArrowLeftRight) : std::nullopt;
}
