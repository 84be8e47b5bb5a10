/*
 * Turns presses, moves, the wheel and keys into steps or positions of a value. A derived class
 * answers a press in OnPress and may call BeginDrag there; while `drag` is set, moves go to
 * OnDragMove, and the release of the same button ends it. A release without a drag may be a click
 * on the text, which opens the edit dialog or posts OnTextClick. Changes go through Step,
 * SetNormalized or Edit of the base class, which show and post them.
 */
#include "gui/widgets/YDraggableValue.h"

#include "gui/window/ControlParts.h"

namespace {

// A left double click ends with a left release too, so it falls under the default.
YEventType ReleaseOf(YEventType press)
{
    switch (press) {
    case YEventType::RightDown: return YEventType::RightUp;
    case YEventType::MiddleDown: return YEventType::MiddleUp;
    default: return YEventType::LeftUp;
    }
}

} // namespace

// The release of a second button must not go the usual way, which gives up the capture and so ends the drag.
bool YDraggableValue::PreviewEvent(YControl* child, const YSystemEvent& event)
{
    if (!drag || !event.IsRelease() || event.type == drag->release) {
        return YControlValue::PreviewEvent(child, event);
    }
    // These releases stop here, so the flags must be cleared here. Otherwise a drag would stay
    // fine after the middle button was let go.
    leftPressed &= event.type != YEventType::LeftUp;
    middlePressed &= event.type != YEventType::MiddleUp;
    rightPressed &= event.type != YEventType::RightUp;
    return true;
}

bool YDraggableValue::HandleEvent(const YSystemEvent& event)
{
    switch (event.type) {
    case YEventType::LeftDown:
    case YEventType::LeftDoubleClick:
    case YEventType::MiddleDown:
    case YEventType::RightDown: OnPress(event); return true;
    case YEventType::LeftUp:
    case YEventType::MiddleUp:
    case YEventType::RightUp: OnRelease(event); return true;
    case YEventType::MouseMove:
        if (drag) {
            OnDragMove(event);
            return true;
        }
        break;
    case YEventType::MouseWheel: Step(GetWheelSteps(event) * stepsPerNotch, GetEndFor(event)); return true;
    case YEventType::MouseLeave:
    // Only the drag ends; what it has changed stays. The base class still gets the event.
    case YEventType::Hidden: drag.reset(); break;
    case YEventType::KeyDown:
    case YEventType::KeyUp:
        if (HandleKey(event)) {
            return true;
        }
        break;
    default: break;
    }
    return YControlValue::HandleEvent(event);
}

YStdCursor YDraggableValue::NonClientHitTest(YPoint point, YCursor*&)
{
    if (drag) {
        return drag->kind == DragKind::Relative ? YStdCursor::Hollow : YStdCursor::Arrow;
    }
    // IsTextClick expects a point in the window and takes the control's position off again. The
    // keys are passed along because Shift can turn the whole control into a place for typing.
    const YPoint pointer = point + windowPosition;
    return IsTextClick({.x = pointer.x, .y = pointer.y, .modifiers = WindowSystem().GetKeyModifiers()})
        ? YStdCursor::Link
        : YStdCursor::ArrowUpDown;
}

void YDraggableValue::OnDragMove(const YSystemEvent& move)
{
    const YPoint pointer = PointOf(move);
    const bool isFine = move.IsHeld(YKey::Ctrl) || middlePressed;
    // Up counts as positive: from an anchor at y 100 to 97 makes 3 * 4 = 12 steps, or 3 when fine.
    Step((drag->anchor.y - pointer.y) * (isFine ? 1 : stepsPerPixel), GetEndFor(move));
    // The pointer goes back, so each move is measured from the same anchor. If that fails, the
    // anchor follows the pointer, or the next move would count this way again.
    if (pointer != drag->anchor && !SetCursorPosition(drag->anchor - windowPosition)) {
        drag->anchor = pointer;
    }
}

bool YDraggableValue::IsTextClick(const YSystemEvent& click) const
{
    const bool isOnText = IsInTextArea(PointOf(click) - windowPosition);
    // Shift helps only where typing is enabled. Elsewhere the click must be on the text and
    // OnTextClick must have a listener.
    return typingEnabled ? isOnText || click.IsHeld(YKey::Shift) : isOnText && OnTextClick.IsHeard({});
}

bool YDraggableValue::BeginDrag(DragKind kind, const YSystemEvent& press)
{
    // A second button must not replace the saved positions or the release that the drag waits for.
    if (drag) {
        return false;
    }
    drag =
        Drag{kind, ReleaseOf(press.type), PointOf(press), GetNormalized(), GetNormalized(YValueEnd::Maximum)};
    return true;
}

void YDraggableValue::OnRelease(const YSystemEvent& release)
{
    // The exchange ends a drag in any case, and the release that ended one is never taken for a
    // click.
    if (std::exchange(drag, std::nullopt) || !IsTextClick(release)) {
        return;
    }
    if (!typingEnabled) {
        OnTextClick.Post({this});
    } else if (release.type == YEventType::LeftUp) {
        ShowEditDialog(YValueEnd::Value);
    } else if (release.type == YEventType::RightUp) {
        // Does nothing without an interval, as ShowEditDialog returns when that end is missing.
        ShowEditDialog(YValueEnd::Maximum);
    }
}

// The releases are taken too, or they would go on to the window.
bool YDraggableValue::HandleKey(const YSystemEvent& event)
{
    const bool isDown = event.type == YEventType::KeyDown;
    switch (event.key) {
    case YKeyCode::Home:
    case YKeyCode::End:
        if (IsEmbedded() && !HasFocusByKey()) {
            return false; // after a drag they are meant for the host, which rewinds
        }
        if (isDown) {
            SetNormalized(event.key == YKeyCode::End ? 1 : 0, GetEndFor(event));
        }
        return true;
    case YKeyCode::Up:
    // A release steps by 0, which changes nothing but still counts as handled.
    case YKeyCode::Right: Step(isDown ? 1 : 0, GetEndFor(event)); return true;
    case YKeyCode::Down:
    case YKeyCode::Left: Step(isDown ? -1 : 0, GetEndFor(event)); return true;
    case YKeyCode::Backspace:
    case YKeyCode::Escape:
        if (drag && isDown) {
            UndoDrag();
        }
        // The drag goes on after the undo, so the key's release is taken as well. Without a drag
        // both are passed on.
        return drag.has_value();
    default: return false;
    }
}

// Both ends at once, since one alone might cross the other.
void YDraggableValue::UndoDrag()
{
    // One Edit lets Actualise see only the finished pair. With 0.1 to 0.3 now and 0.6 to 0.8
    // saved, setting 0.6 alone would be swapped to 0.3 and 0.6, and the maximum would then make it
    // 0.3 to 0.8.
    Edit(YValueEnd::Value, [&](YValue& edited) {
        edited.SetNormalized(drag->savedValue);
        if (YValue* const upper = GetValue(YValueEnd::Maximum)) {
            upper->SetNormalized(drag->savedMaximum);
        }
        return true;
    });
}

YValueEnd YDraggableValue::GetEndFor(const YSystemEvent& event) const
{
    // Without an interval Alt is ignored and the single value moves.
    return event.IsHeld(YKey::Alt) && GetValue(YValueEnd::Maximum) ? YValueEnd::Maximum : YValueEnd::Value;
}
