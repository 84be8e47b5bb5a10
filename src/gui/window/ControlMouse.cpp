/*
 * Keeps track of the control under the pointer and of the one that holds the mouse capture. Both
 * are chains of links from the window down, hotChild and captureChild, and while a capture or drag
 * lasts UpdateHotChild leaves the hot chain alone. Enter and leave events run handlers that may
 * destroy controls, so the code holds watches and tests them before it goes on.
 */
#include "gui/window/ControlParts.h"
#include "gui/window/YStyle.h"
#include "io/Configuration.h"

namespace {

void SendCrossing(YControl& control, YEventType type)
{
    const YPoint pointer = control.GetCursorWindowPosition();
    control.DispatchEvent({type, pointer.x, pointer.y, WindowSystem().GetKeyModifiers()});
}

YStdCursor CursorOf(YEdges edges)
{
    // Edges on both axes mean a corner, such as top and left, and give Size; a single axis gives
    // its own arrows.
    const bool sideways = edges.left || edges.right;
    if (edges.top || edges.bottom) {
        return sideways ? YStdCursor::Size : YStdCursor::ArrowUpDown;
    }
    return sideways ? YStdCursor::ArrowLeftRight : YStdCursor::Arrow;
}

} // namespace

// ---- The capture. The window holds the system's, and a chain of `captureChild` leads down to the control.

void YControl::SetCapture()
{
    const YWindowLock lock(*this);
    const YControlWatch self(this);
    // Making the path hot sends leave events to the controls that were hot before, and a handler
    // may destroy this one. The capture links are therefore set in a second loop, which runs no
    // handlers.
    for (YControl* control = this; self && control->parent; control = self ? control->parent : nullptr) {
        control->parent->SetHotChild(control);
    }
    if (!self) {
        return;
    }
    // The chain has to end here, since HoldsCapture is false for a control that has a
    // captureChild.
    captureChild = nullptr;
    for (YControl* control = this; control->parent; control = control->parent) {
        control->parent->captureChild = control;
    }
    WindowSystem().SetMouseCapture(*root, true);
}

void YControl::ReleaseCapture()
{
    const YWindowLock lock(*this);
    for (YControl* control = this; control; control = control->parent) {
        control->captureChild = nullptr;
    }
    WindowSystem().SetMouseCapture(*root, false);
}

void YControl::ReleaseParentCapture()
{
    // Starting at the parent leaves this control's own captureChild as it is.
    if (parent) {
        parent->ReleaseCapture();
    } else {
        WindowSystem().SetMouseCapture(*this, false);
    }
}

// In a chain of window, panel and button only the button holds the capture. A window never does by
// this test, as it has no parent.
bool YControl::HoldsCapture() const { return parent && parent->captureChild == this && !captureChild; }

// Every control that was under the pointer hears that it has left, so that whatever it was dragging ends.
void YControl::OnCaptureLost()
{
    const YWindowLock lock(*this);
    const YControlWatch self(this);
    AbandonDrag();
    // The link is cut before any handler runs. The recursion comes first, so the innermost control
    // hears of the loss before those around it.
    if (YControl* holder = std::exchange(captureChild, nullptr)) {
        holder->OnCaptureLost();
    }
    if (self && (hot || hotChild || leftPressed || middlePressed || rightPressed)) {
        OnMouseLeave();
    }
    if (!self || !IsWindow()) {
        return;
    }

    // What is under the pointer now lights up without waiting for a move.
    const YPoint pointer = GetCursorWindowPosition();
    YControlWatch control(ContainsPoint(pointer) ? this : nullptr);
    // Each round lights up one level and steps down to the child it found. A disabled or
    // unfocusable control ends the walk.
    while (control && control->focusable && control->IsEnabled()) {
        control->UpdateHotChild(pointer);
        control = control ? control->hotChild : nullptr;
    }
}

// ---- What is under the pointer

void YControl::UpdateHotChild(YPoint windowPoint, YControl* child)
{
    if (captureChild || IsDragging() || HoldsCapture()) {
        return;
    }
    const YControlWatch self(this);
    SetHotChild(child ? child : FindChildAt(windowPoint));
    if (!self) {
        return;
    }
    // A system that reports the leaving will say so itself, so the pointer counts as inside.
    // Otherwise its position decides.
    const bool isInside = WindowSystem().GetCapabilities().reportsMouseLeave || ContainsPoint(windowPoint);
    if (isInside != hot) {
        isInside ? OnMouseEnter() : OnMouseLeave();
    }
}

void YControl::SetHotChild(YControl* child)
{
    if (child == hotChild) {
        return;
    }
    const YWindowLock lock(*this);
    // The new child is watched as well, because the leave handler of the old one may destroy it.
    // The new child gets no enter event here; that comes from its own OnMouseEnter.
    const YControlWatch self(this), next(child);
    if (hotChild) {
        hotChild->OnMouseLeave();
    }
    if (self) {
        hotChild = next.Get();
    }
}

void YControl::OnMouseEnter()
{
    const YWindowLock lock(*this);
    hot = true;
    if (parent) {
        parent->hotChild = this;
    } else {
        WindowSystem().TrackMouseLeave(*this, true);
    }
    SendCrossing(*this, YEventType::MouseEnter);
}

void YControl::OnMouseLeave()
{
    const YWindowLock lock(*this);
    const YControlWatch self(this);
    // Whatever is hot inside leaves first, so the leave events run from the innermost control
    // outwards.
    SetHotChild(nullptr);
    if (!self) {
        return;
    }
    hot = false;
    captureChild = nullptr;
    if (!parent) {
        WindowSystem().TrackMouseLeave(*this, false);
    } else if (parent->hotChild == this) {
        parent->hotChild = nullptr;
    }
    SendCrossing(*this, YEventType::MouseLeave);
}

// ---- The pointer

YPoint YControl::GetCursorWindowPosition() const { return WindowSystem().GetCursorPos(*root); }

YPoint YControl::GetCursorPosition() const { return GetCursorWindowPosition() - windowPosition; }

bool YControl::SetCursorPosition(YPoint point)
{
    if (TabletMode) {
        return false;
    }
    WindowSystem().SetCursorPos(*root, point + windowPosition);
    return true;
}

YStdCursor YControl::NonClientHitTest(YPoint point, YCursor*& ownCursor)
{
    if (IsWindow()) {
        return CursorOf(GetResizeEdges(point));
    }
    if (passive) {
        // The point is converted by way of the window: (5, 5) in a control at (100, 40) is (25,
        // 15) in a parent at (80, 30).
        return parent->NonClientHitTest(point + windowPosition - parent->windowPosition, ownCursor);
    }
    return YStdCursor::Arrow;
}

void YControl::SetCursorForPoint(YPoint point)
{
    YCursor* ownCursor = nullptr;
    YStdCursor cursor = YStdCursor::Arrow;
    if (const std::optional<YStdCursor> forced = YWindows::Get().cursorOverride) {
        cursor = *forced;
    } else if (WindowSystem().IsActive(*root)) {
        cursor = NonClientHitTest(point, ownCursor);
    }
    WindowSystem().SetCursor(ownCursor ? *ownCursor : GetStyle().GetStdCursor(cursor));
}

// During a drag the pointer belongs to the control that is dragged, wherever it is.
void YControl::UpdateCursor()
{
    const YPoint pointer = GetCursorWindowPosition();
    YControl* target = this;
    while (target->captureChild) {
        target = target->captureChild;
    }
    // Without a holder the chain has led nowhere, and the control under the pointer decides.
    // Outside this control the cursor is left as it is.
    if (!target->HoldsCapture()) {
        if (!ContainsPoint(pointer)) {
            return;
        }
        target = &FindControlAt(pointer);
    }
    target->SetCursorForPoint(pointer - target->windowPosition);
}
