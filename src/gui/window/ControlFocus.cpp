/*
 * Moves the keyboard focus within a window and finds the next control that can take it. The frame
 * names the focused control, and `focusedChild` in each of its ancestors points one step down
 * towards it, which is the path that key events follow; SetFocus sets both. The moves by Tab
 * search the ring of controls first and then go through SetFocus. Since its events may delete
 * controls, watches guard what comes after them.
 */
#include "gui/window/ControlParts.h"
#include "gui/window/YWindowFrame.h"

namespace {

// The order of Tab is a ring that begins and ends with the window.
YControl& NextInTabOrder(YControl& control)
{
    if (!control.children.IsEmpty()) {
        return *control.children[0];
    }
    // Without children, the way leads up to the first ancestor that has a next sibling. For a
    // window W with A (holding a1 and a2) and B, the order is W, A, a1, a2, B and W again.
    YControl* ancestor = &control;
    for (; ancestor->parent; ancestor = ancestor->parent) {
        const YArray<YControl*>& siblings = ancestor->parent->children;
        if (const int32_t next = IndexIn(siblings, ancestor) + 1; next < siblings.GetCount()) {
            return *siblings[next];
        }
    }
    return *ancestor;
}

YControl& PreviousInTabOrder(YControl& control)
{
    // The exact reverse of NextInTabOrder: the last and deepest descendant of the previous
    // sibling, or the parent for a first child. The window has no sibling, so the search starts at
    // itself and wraps to the end of the ring.
    YControl* last = &control;
    if (control.parent) {
        const int32_t index = IndexIn(control.parent->children, &control);
        if (index <= 0) {
            return *control.parent;
        }
        last = control.parent->children[index - 1];
    }
    while (!last->children.IsEmpty()) {
        last = last->children[last->children.GetCount() - 1];
    }
    return *last;
}

YControl& FindTabStop(YControl& start, YControl& (*step)(YControl&))
{
    // After a full round this returns `start`, even if that cannot take the focus, so callers must
    // check for it.
    YControl* control = &step(start);
    while (control != &start && !control->CanTakeFocus()) {
        control = &step(*control);
    }
    return *control;
}

// Of what is collapsed, only the caption shows.
bool IsCollapsedAway(const YControl& control)
{
    // An overlay stays visible on its collapsed parent, but a collapsed ancestor further up still
    // hides it.
    const YControl* part = &control;
    while (part->parent && (!part->parent->collapsed || part->overlay)) {
        part = part->parent;
    }
    return part->parent != nullptr;
}

void FocusByKey(YControl& control)
{
    const YControlWatch watch(&control);
    control.SetFocus();
    // Must follow SetFocus, which resets `focusCameByKey`.
    if (watch && control.IsFocusedControl()) {
        control.frame->focusCameByKey = true;
        ScrollIntoView(control);
    }
}

} // namespace

void YControl::SetFocus()
{
    const YWindowLock lock(*this);
    const YControlWatch self(this);
    if (HasNativeWindow()) {
        Activate();
    }
    if (!self) {
        return;
    }
    frame->focusCameByKey = false;
    if (IsFocusedControl() || !CanTakeFocus()) {
        return;
    }

    // The new focus is entered before FocusLost goes out, so a handler sees the new state and may
    // move the focus on. The check below then keeps FocusGained from a control that has lost it
    // again.
    YControl* previous = std::exchange(frame->focusedControl, this);
    focusedChild = nullptr;
    for (YControl* control = this; control->parent; control = control->parent) {
        control->parent->focusedChild = control;
    }
    if (previous) {
        previous->DispatchEvent({.type = YEventType::FocusLost});
    }
    if (self && IsFocusedControl()) {
        DispatchEvent({.type = YEventType::FocusGained});
    }
}

// In a window that is still being built, controls have no size yet.
bool YControl::CanTakeFocus() const
{
    if (!tabStop || !focusable || !IsEnabled() || IsCollapsedAway(*this)) {
        return false;
    }
    return IsShown() || (!frame->updatesEnabled && !IsWindowVisible());
}

bool YControl::IsFocusedControl() const { return frame->focusedControl == this; }

YControl* YControl::GetFocusedControl() const { return frame->focusedControl; }

bool YControl::HasFocusByKey() const { return frame->focusCameByKey; }

bool YControl::HasFocus() const
{
    const YControl* focused = frame->focusedControl;
    while (focused && focused != this) {
        focused = focused->parent;
    }
    return focused != nullptr;
}

void YControl::FocusNext() { FocusByKey(FindNextTabStop()); }

void YControl::FocusPrevious() { FocusByKey(FindPreviousTabStop()); }

YControl& YControl::FindNextTabStop() { return FindTabStop(*this, NextInTabOrder); }

YControl& YControl::FindPreviousTabStop() { return FindTabStop(*this, PreviousInTabOrder); }

void YControl::GiveUpFocus()
{
    // True for a focused descendant too, so a whole panel can give up the focus.
    if (!HasFocus()) {
        return;
    }
    if (YControl& next = FindNextTabStop(); &next != this) {
        next.SetFocus();
    } else {
        // The search came back to this control, so no other can take over. The field is cleared
        // first, and the event goes to the control that had the focus, perhaps a descendant.
        std::exchange(frame->focusedControl, nullptr)->DispatchEvent({.type = YEventType::FocusLost});
    }
}
