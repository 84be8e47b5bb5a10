/*
 * Turns pointer positions on a groove into values. OnPress chooses the kind of drag; for an
 * absolute one it records the groove, and OnDragMove then maps the pointer against that record.
 * The current style decides where groove and text lie.
 */
#include "gui/widgets/YTracker.h"

#include "gui/help/HelpTexts.h"
#include "gui/window/YStyle.h"

#include <cmath>

constexpr int32_t kLeastGrooveLength = 64;

YTracker::YTracker(YControl* parent, const YString& name, YValueHolder value, YValueHolder maxValue)
    : YDraggableValue(parent, name, YControlType::Tracker, std::move(value), std::move(maxValue))
{
    stepsPerPixel = 1;
    stepsPerNotch = 4;
}

YSize YTracker::GetMinimalContentSize()
{
    const YSize size = YDraggableValue::GetMinimalContentSize();
    return GetTextRoom() > 0 ? size + YSize{GetStyle().ScaleX(kLeastGrooveLength), 0} : size;
}

YStdCursor YTracker::NonClientHitTest(YPoint point, YCursor*& ownCursor)
{
    const YStdCursor cursor = YDraggableValue::NonClientHitTest(point, ownCursor);
    // The base class's cursor for vertical dragging would mislead here, as a plain press follows
    // the pointer sideways.
    return cursor == YStdCursor::ArrowUpDown ? YControl::NonClientHitTest(point, ownCursor) : cursor;
}

void YTracker::CollectHelp(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    YControl::CollectHelp(item);
    const YHelpKind kind = GetValue(YValueEnd::Maximum) ? YHelpKind::IntervalTracker : YHelpKind::Tracker;
    WriteBuiltInHelp(item, kind, {.typing = typingEnabled});
}

void YTracker::OnPress(const YSystemEvent& press)
{
    if (press.type == YEventType::MiddleDown || press.IsHeld(YKey::Ctrl)) {
        BeginDrag(DragKind::Relative, press);
    } else if (IsTextClick(press)) {
        return;
    } else if (press.type == YEventType::RightDown && !GetValue(YValueEnd::Maximum)) {
        // With an upper end present, the right button goes on to drag that end instead.
        ResetToDefault();
    } else if (BeginDrag(DragKind::Absolute, press)) {
        // Must precede the first move below, which already reads the groove.
        pressedGroove = FindGroove();
        OnDragMove(press);
    }
}

// Extends the style's fractions at pixels 0 and 1 to a line. With -0.1 and -0.095, a pixel is
// worth 0.005, so the groove starts 20 pixels into the control and is 200 long. A fraction that
// does not rise gives length 0, which OnDragMove takes as value 0.
YTracker::Groove YTracker::FindGroove() const
{
    const double atEdge = GetStyle().GetTrackerFraction(*this, 0);
    const double perPixel = GetStyle().GetTrackerFraction(*this, 1) - atEdge;
    if (perPixel <= 0) {
        return {};
    }
    return {GetScreenPosition().x - static_cast<int32_t>(std::lround(atEdge / perPixel)),
        static_cast<int32_t>(std::lround(1 / perPixel))};
}

void YTracker::OnDragMove(const YSystemEvent& move)
{
    if (drag->kind == DragKind::Relative) {
        return YDraggableValue::OnDragMove(move);
    }
    const double way = root->GetScreenPosition().x + move.x - pressedGroove.start;
    SetNormalized(pressedGroove.length > 0 ? way / pressedGroove.length : 0,
        drag->release == YEventType::RightUp ? YValueEnd::Maximum : YValueEnd::Value);
}

bool YTracker::IsInTextArea(YPoint point) const
{
    return GetStyle().GetTrackerValueButtonRect(*this).Contains(point);
}
