/*
 * Routes input through the tree of controls. An event enters at the window and goes down to the
 * child under the pointer, the child that captured the mouse or the focused child; each level may
 * preview it first. What a control handles itself passes through PreHandleInput, HandleEvent and
 * PostHandleInput, and what stays unhandled is offered to the shortcuts of each level on the way
 * back up, and at the window to its input list. The pressed flags, the capture and the frame's
 * focus carry the state from one event to the next.
 */
#include "gui/window/ControlParts.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindowFrame.h"
#include "gui/window/YWindows.h"

// Any handler may delete the control that an event is passing, or its whole window. Each step therefore looks
// at its watch, and an event whose control is gone counts as handled.

namespace {

// What a mouse button has of its own in a control.
struct ButtonParts {
    // Refers to the control's own flag, so writing it changes the control, and the parts must not
    // outlive it.
    bool& pressed;
    YEvent<YOnClickParams>& click;
    YEvent<YOnClickParams>& doubleClick;
};

ButtonParts PartsOfButton(YControl& control, YEventType type)
{
    switch (type) {
    case YEventType::RightDown:
    case YEventType::RightUp:
    case YEventType::RightDoubleClick:
        return {control.rightPressed, control.OnRightClick, control.OnRightDoubleClick};
    case YEventType::MiddleDown:
    case YEventType::MiddleUp:
    case YEventType::MiddleDoubleClick:
        return {control.middlePressed, control.OnMiddleClick, control.OnMiddleDoubleClick};
    // Types that belong to no button end up here as well, so callers first make sure that the
    // event is a press, a release or a double click.
    default: return {control.leftPressed, control.OnLeftClick, control.OnLeftDoubleClick};
    }
}

void PostClickIfInside(YControl& control, YEvent<YOnClickParams>& click, const YSystemEvent& event)
{
    const YPoint point = PointOf(event) - control.windowPosition;
    // A press that is dragged out of the inner rectangle before the release gives no click.
    // Handlers get the point relative to the control.
    if (control.innerRect.Contains(point)) {
        click.Post({&control, point.x, point.y});
    }
}

void RepaintIfHotTracking(YControl& control)
{
    if (control.hotTracking && !control.passive) {
        control.Repaint();
    }
}

bool HandleNavigationKey(YControl& control, const YSystemEvent& event)
{
    const bool isDown = event.type == YEventType::KeyDown;
    bool goesBack = false;
    switch (event.key) {
    case YKeyCode::Tab: goesBack = event.IsHeld(YKey::Shift); break;
    case YKeyCode::Left:
    case YKeyCode::Up: goesBack = true; break;
    case YKeyCode::Right:
    case YKeyCode::Down: break;
    case YKeyCode::Escape:
        // Without this setting Escape stays unhandled, down and up, and can go on to others.
        if (!control.root->closeOnEscape) {
            return false;
        }
        if (isDown) {
            control.root->OnCloseButton();
        }
        return true;
    default: return false;
    }
    // Only the press moves the focus, but the release counts as handled too, so that no one else
    // gets half a keystroke.
    if (isDown) {
        goesBack ? control.FocusPrevious() : control.FocusNext();
    }
    return true;
}

} // namespace

bool OfferToShortcuts(
    YOnKeyboardShortcut& shortcuts, YControl& sender, const YSystemEvent& event, ShortcutPass pass)
{
    YOnKeyboardShortcutParams press{
        &sender, event.key, event.modifiers, event.x, event.y, pass == ShortcutPass::Preview};
    if (event.type == YEventType::KeyDown) {
        // A mouse button held during the keystroke must not make it a different shortcut.
        press.modifiers &= ~YMouseButton::Any;
        return shortcuts.Post(press);
    }
    // A release triggers nothing. It only asks whether the shortcuts listen for this key, so that
    // the release is handled like its press.
    return event.type == YEventType::KeyUp && shortcuts.IsHeard(press);
}

// ---- Routing

static bool CanChangeAnything(const YSystemEvent& event)
{
    // A plain move changes nothing, but one with a button held may be a drag. The comparison
    // relies on the order of YEventType: a type placed before MouseEnter counts as input.
    return event.type == YEventType::MouseMove ? event.IsHeld(YMouseButton::Any)
                                               : event.type < YEventType::MouseEnter || event.IsKeyboard();
}

bool YControl::DispatchEvent(const YSystemEvent& event)
{
    // Only the window does this, so it happens once although the event is dispatched again at each
    // level below.
    if (IsWindow() && CanChangeAnything(event)) {
        BeforeInput();
    }
    const YControlWatch self(this);
    bool isHandled = false;
    if (event.IsMouse()) {
        // The style previews mouse events too, but inside this call, after the hot child has been
        // brought up to date.
        isHandled = DispatchMouseEvent(event, self);
    } else if (GetStyle().PreviewInput(*this, event)) {
        isHandled = true;
    } else {
        isHandled = event.IsKeyboard() ? DispatchKeyEvent(event, self) : HandleOwnEvent(event, self);
    }
    return isHandled || !self || OfferUnhandledEvent(event, self);
}

// Windows that stay open beside an editor have no owner, and may belong to any.
void YControl::BeforeInput()
{
    // Owned windows pass this up the chain, so it is the outermost owner that goes through the
    // editors.
    if (frame->owner) {
        return frame->owner->BeforeInput();
    }
    for (YControl* window : YWindows::Get().windows) {
        if (window->pluginEditorWindow) {
            window->BeforeInput();
        }
    }
}

bool YControl::DispatchEventTo(YControl& target, YSystemEvent event)
{
    if (event.IsMouse()) {
        // The way leads over the screen: from a window at (100, 100) to one at (300, 150), the
        // point (250, 80) becomes (50, 30). The event is a copy, so the caller's stays as it was.
        const YPoint point = PointOf(event) + root->GetScreenPosition() - target.root->GetScreenPosition();
        event.x = point.x;
        event.y = point.y;
    }
    return target.DispatchEvent(event);
}

bool YControl::DispatchMouseEvent(const YSystemEvent& event, const YControlWatch& self)
{
    // Watched because the calls before its use may run handlers that delete the child.
    const YControlWatch child(FindChildAt(PointOf(event)));
    if (event.type != YEventType::MouseEnter && event.type != YEventType::MouseLeave) {
        UpdateHotChild(PointOf(event), child.Get());
    }
    if (!self || GetStyle().PreviewInput(*this, event)) {
        return true;
    }
    if (PreviewEvent(child.Get(), event) || !self) {
        return false;
    }
    if (captureChild && !captureChild->IsEnabled()) { // since the press
        ReleaseCapture();
        return true;
    }
    // While a child holds the capture it gets the event wherever the pointer is, so a drag can
    // leave its area.
    if (captureChild) {
        return captureChild->DispatchEvent(event);
    }

    // A control that holds the capture itself keeps the event from its children.
    const bool goesToChild =
        child && child->focusable && child->IsEnabled() && child->IsShown() && !HoldsCapture();
    // If the child does not want the event, this control goes on to try it itself.
    if (goesToChild && (child->DispatchEvent(event) || !self)) {
        return true;
    }
    // A release counts only where the same button went down, so pressing on one control and
    // releasing over another clicks neither.
    const bool isForeignRelease = event.IsRelease() && !PartsOfButton(*this, event.type).pressed;
    const bool isHandled = !isForeignRelease && HandleOwnEvent(event, self);
    // If the event went to a child, the cursor is the child's affair and must not be overwritten
    // from here.
    if (self && !goesToChild) {
        SetCursorForPoint(PointOf(event) - windowPosition);
    }
    return isHandled;
}

bool YControl::DispatchKeyEvent(const YSystemEvent& event, const YControlWatch& self)
{
    // Each level previews the key before its focused child sees it, so an outer control can take a
    // shortcut ahead of the inner ones.
    if (PreviewEvent(focusedChild, event) || !self) {
        return true;
    }

    // The focus stays on a control that was hidden while updates were suspended, or whose panel was switched
    // off. Keys must not work it.
    if (frame->focusedControl && focusedChild && focusedChild->visible && focusedChild->IsEnabled()) {
        return focusedChild->DispatchEvent(event);
    }
    return HandleOwnEvent(event, self);
}

bool YControl::HandleOwnEvent(const YSystemEvent& event, const YControlWatch& self)
{
    // Sets focus, capture and the pressed flag before HandleEvent runs, so that overrides find
    // them in place. PostHandleInput clears the flag and posts the click only afterwards.
    PreHandleInput(event);
    if (!self) {
        return true;
    }
    const bool isHandled = HandleEvent(event);
    if (self) {
        PostHandleInput(event);
    }
    return isHandled;
}

bool YControl::OfferUnhandledEvent(const YSystemEvent& event, const YControlWatch& self)
{
    // Runs on the way back up, so here the innermost control's shortcuts come first, unlike in the
    // preview.
    bool isHandled = OfferToShortcuts(OnKeyboardShortcut, *this, event, ShortcutPass::Ordinary);
    if (IsWindow()) {
        // The count is read anew in each round, since a listener may change the list. The first
        // that handles the event ends the loop.
        for (int32_t i = 0; !isHandled && self && i < frame->inputList.GetCount(); ++i) {
            isHandled = frame->inputList[i]->OnWindowEvent(event);
        }
        if (!self) {
            return true;
        }
        const bool isInEdit =
            frame->focusedControl && frame->focusedControl->controlType == YControlType::Edit;
        if (!isHandled && isInEdit && event.type == YEventType::KeyDown && event.key == YKeyCode::Enter) {
            // The text is finished, and the next keys are the host's again.
            std::exchange(frame->focusedControl, nullptr)->DispatchEvent({.type = YEventType::FocusLost});
            return true;
        }
        if (event.type == YEventType::KeyDown && event.key == YKeyCode::F1) {
            // Help follows the pointer and not the focus, even into another window. Without a
            // window under the pointer, the event's own point decides.
            YControl* const other = WindowSystem().GetWindowUnderPointer();
            ShowHelp(YMissingHelp::StaySilent,
                other ? other->FindControlAt(other->GetCursorWindowPosition())
                      : FindControlAt(PointOf(event)));
            return true; // else the host would get the key when the help is closed
        }
    }
    // In a window that moves by its caption, an unused press counts as handled and so does not go
    // on to the parents, unless `ignoresParentEnabled` is set.
    return isHandled || (event.IsPress() && root->movableByCaption && !ignoresParentEnabled);
}

// ---- What every control does with input

bool YControl::PreviewEvent(YControl*, const YSystemEvent& event)
{
    // Comes before the captured child gets the event, so a drag is continued and ended at this
    // level whichever child the pointer is over.
    switch (event.type) {
    case YEventType::LeftUp: return EndDrag(PointOf(event));
    case YEventType::MouseMove: return ContinueDrag(PointOf(event));
    case YEventType::KeyDown:
    case YEventType::KeyUp:
        UpdateCursor(); // it may depend on the held keys
        return OfferToShortcuts(OnKeyboardShortcut, *this, event, ShortcutPass::Preview);
    default: return false;
    }
}

void YControl::PreHandleInput(const YSystemEvent& event)
{
    const YWindowLock lock(*this);
    if (event.IsPress() || event.IsDoubleClick()) {
        const YControlWatch self(this);
        // A double click follows a press that has already moved the focus, so it only captures.
        if (event.IsPress()) {
            SetFocus();
        }
        if (self) {
            SetCapture();
        }
        if (self) {
            // Set for a double click as well, or the release after it would count as foreign and
            // be dropped.
            PartsOfButton(*this, event.type).pressed = true;
            RepaintIfHotTracking(*this);
        }
    } else if (event.type == YEventType::MouseEnter) {
        RepaintIfHotTracking(*this);
    } else if (event.type == YEventType::FocusGained || event.type == YEventType::FocusLost) {
        if (!passive) {
            Repaint();
        }
    } else if (event.type == YEventType::WindowFocus) {
        frame->isFocused = event.gained;
        if (frame->isFocused) {
            UpdateCursor();
        }
    }
}

bool YControl::HandleEvent(const YSystemEvent& event)
{
    if (event.type == YEventType::KeyDown || event.type == YEventType::KeyUp) {
        return HandleNavigationKey(*this, event);
    }
    const YControl* const gainer = event.otherWindow;
    // A menu that this window owns takes the focus without closing the window.
    const bool goesToOwnMenu =
        gainer && gainer->frame->owner == this && gainer->controlType == YControlType::Menu;
    // The window closes by itself only while it is open and has no open window of its own, which
    // would otherwise lose its owner.
    if (event.type == YEventType::WindowFocus && !event.gained && IsWindow() && closeOnFocusLoss
        && frame->isOpen && !FindOpenOwnedWindow() && !goesToOwnMenu) {
        BeforeInput(); // what was entered there may be taken over now
        EndModal(YModalValue::Cancel);
    }
    return false;
}

void YControl::PostHandleInput(const YSystemEvent& event)
{
    const YWindowLock lock(*this);
    if (event.IsRelease()) {
        const ButtonParts button = PartsOfButton(*this, event.type);
        // Cleared before the repaint, so that the control is drawn with its button up.
        button.pressed = false;
        RepaintIfHotTracking(*this);
        PostClickIfInside(*this, button.click, event);
        ReleaseParentCapture();
    } else if (event.IsDoubleClick()) {
        PostClickIfInside(*this, PartsOfButton(*this, event.type).doubleClick, event);
    } else if (event.type == YEventType::MouseLeave) {
        // A release that comes after the pointer has left finds no flag, and so gives no click.
        leftPressed = middlePressed = rightPressed = false;
        RepaintIfHotTracking(*this);
    }
}

// ---- What the window as a whole does with it

bool YControl::OnWindowEvent(const YSystemEvent& event)
{
    if (!IsWindow() || event.type != YEventType::LeftDown) {
        return false;
    }
    const YPoint point = PointOf(event);
    const YEdges edges = GetResizeEdges(point);
    // The edges are tested first, so a press there resizes even a window that cannot be moved.
    // Elsewhere the window must be movable, and the press must hit the caption if it moves only by
    // that.
    if (!edges.Any() && (!IsMovable() || (movableByCaption && !IsInCaption(point)))) {
        return false;
    }

    const YControlWatch self(this);
    // The press has captured the mouse on its way here, and moving or resizing must start without
    // that.
    ReleaseCapture();
    if (self) {
        edges.Any() ? StartResize(point, edges) : StartMove(point);
    }
    return true;
}

void YControl::AddToWindowInputList()
{
    const YWindowLock lock(*this);
    // A second entry would get each event twice and would outlast a single removal.
    if (IndexIn(frame->inputList, this) < 0) {
        frame->inputList.Add(this);
    }
}

void YControl::RemoveFromWindowInputList()
{
    const YWindowLock lock(*this);
    RemoveFrom(frame->inputList, this);
}

bool YControl::ProcessDroppedFiles(const YStringList& files)
{
    // A window that is blocked by another takes no files, just as if nothing had accepted them.
    if (GetBlockingWindow()) {
        return false;
    }
    BeforeInput();
    const YPoint point = GetCursorWindowPosition();
    for (YControl* target = &FindControlAt(point); target; target = target->parent) {
        // The innermost accepting control gets the files, and its answer is final.
        if (target->acceptsDroppedFiles) {
            return target->OnFilesDropped(files, point);
        }
    }
    return false;
}

bool YControl::OnFilesDropped(const YStringList& files, YPoint windowPoint)
{
    // An accepting control that does not override this hands the files to its parents, whether
    // they are marked as accepting or not. At the window the answer is false.
    return parent && parent->OnFilesDropped(files, windowPoint);
}
