/*
 * Builds and takes apart the tree of controls that makes up a window, and finds the control under
 * a point. A control without a parent creates the frame, and its descendants share it for the
 * lock, the focus and the update flag. A control is destroyed from the outside in: it ends as a
 * window, leaves its window and parent, deletes its children and gives up the native window last.
 * Children take themselves off their parent's list, which the deleting loops rely on.
 */
#include "gui/window/YControl.h"

#include "core/text/NumberText.h"
#include "gui/layout/YLayout.h"
#include "gui/window/ControlParts.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YRenderer.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindowFrame.h"

namespace {

YString NextControlNumber()
{
    static int64_t next = 0;
    return IntegerToString(next++);
}

// Callers test geometryValid first; clearing it here keeps the style from releasing a control
// twice.
void ReleaseFromStyle(YControl& control)
{
    control.geometryValid = false;
    YStyle& style = control.GetStyle();
    style.GetRenderer().OnControlDestroyed(control);
    style.ReleaseControl(control);
}

} // namespace

// In the initialisers `name` means the argument, so hasOwnName is false for a control that has
// just been given a number. The order of the fields in the class matters too, as frame reads
// ownFrame.
YControl::YControl(YControl* parent, const YString& name)
    : name(name.IsEmpty() ? NextControlNumber() : name)
    , hasOwnName(!name.IsEmpty())
    , parent(parent)
    , root(parent ? parent->root : this)
    , ownFrame(parent ? nullptr : std::make_unique<YWindowFrame>())
    , frame(parent ? parent->frame : ownFrame.get())
{
    if (parent) {
        parent->children.Add(this);
    }
}

YControl::~YControl()
{
    const YWindowLock lock(*this);
    const auto clearWatches = [this] {
        while (watches) {
            *watches = nullptr;
        }
    };
    clearWatches();

    if (HasNativeWindow()) {
        EndAsWindow();
    }
    StopTimer();
    LeaveWindow();
    // Needs `visible` as it was, to repaint the place that becomes free.
    LeaveParent();

    visible = false; // so the children repaint nothing as they go
    layouts.Clear();
    if (geometryValid) {
        ReleaseFromStyle(*this);
    }
    captionButtons.Clear();
    while (!children.IsEmpty()) {
        delete children[0];
    }

    if (HasNativeWindow()) {
        RemoveFrom(YWindows::Get().windows, this);
        WindowSystem().DestroyNativeWindow(*this);
    }
    clearWatches(); // handlers of the closing may have set new ones
}

// Derived classes are gone by now, and whoever deletes the window may be half gone too: so it reports no
// closing, and hears of none. Nor does it ask its controls for their state: they may show members that are
// gone.
void YControl::EndAsWindow()
{
    while (!frame->ownedWindows.IsEmpty()) {
        YControl* owned = frame->ownedWindows[0];
        // Taken off the list and cut loose before it is cancelled, so that the loop moves on and
        // the closing finds no owner.
        frame->ownedWindows.RemoveAt(0);
        owned->frame->owner = nullptr;
        owned->OnClose.Disconnect(this);
        owned->CancelWindow();
    }
    if (IsWindowVisible()) {
        if (std::exchange(autoSaveState, false) && frame->stateLoaded) {
            SaveWindowPlace(*this);
        }
        HideWindow();
        if (frame->owner && frame->owner->visible) {
            frame->owner->Activate();
        }
    }
    if (frame->owner) {
        RemoveFrom(frame->owner->frame->ownedWindows, this);
    }
}

void YControl::LeaveWindow()
{
    RemoveFromWindowInputList();
    if (HasFocus()) {
        frame->focusedControl = nullptr;
    }
    // Finds the predecessor in the ring. With A, B, C and B leaving, the walk goes from C to A,
    // whose link then skips to C. Of two controls, the one left links to itself.
    for (YControl* other = nextInCollapseGroup; other && other != this; other = other->nextInCollapseGroup) {
        if (other->nextInCollapseGroup == this) {
            other->nextInCollapseGroup = nextInCollapseGroup;
            break;
        }
    }
}

void YControl::LeaveParent()
{
    if (!parent) {
        return;
    }
    if (placingLayout) {
        placingLayout->RemoveControl(*this);
    }
    if (visible && geometryValid) {
        parent->RepaintRect(ComputeRectangle());
    }
    RemoveFrom(parent->children, this);
    for (YControl** link : {&parent->clientControl, &parent->focusedChild, &parent->hotChild}) {
        if (*link == this) {
            *link = nullptr;
        }
    }

    // Last, since the window then looks for what is under the pointer now.
    captureChild = nullptr;
    if (parent->captureChild == this) {
        ReleaseParentCapture();
    }
}

void YControl::SetClientControl(YControl* child)
{
    const YWindowLock lock(*this);
    clientControl = child;
    if (child) {
        child->layoutPlaced = true;
    }
}

bool YControl::DeleteChildren(int32_t start)
{
    const YWindowLock lock(*this);
    const bool hadFocus = frame->focusedControl != nullptr;

    clientControl = nullptr;
    DeleteLayouts();
    if (start == 0 && geometryValid) {
        ReleaseFromStyle(*this);
    }
    // The index moves on only past a kept child. With start 1 and children A, B, C, of which B is
    // kept, i becomes 2 and C is deleted there. With start 0 even B goes.
    for (int32_t i = start; i < children.GetCount();) {
        if (start > 0 && children[i]->keepOnDeleteChildren) {
            ++i;
        } else {
            delete children[i];
        }
    }
    offset = {};
    // LeaveWindow clears the focused control when the focus lies in a deleted child, so a focus
    // elsewhere in the window gives false.
    return hadFocus && !frame->focusedControl;
}

void YControl::DeleteLayouts()
{
    const YWindowLock lock(*this);
    layouts.Clear();
}

void YControl::ReleaseStyleResources()
{
    const YWindowLock lock(*this);
    if (geometryValid) {
        ReleaseFromStyle(*this);
    }
    for (YControl* child : children) {
        child->ReleaseStyleResources();
    }
}

YControl* YControl::FindChildAt(YPoint windowPoint) const
{
    for (YControl* child : children) {
        if (child->visible && child->ContainsPoint(windowPoint)) {
            return child;
        }
    }
    return nullptr;
}

YControl& YControl::FindControlAt(YPoint windowPoint)
{
    YControl* child = FindChildAt(windowPoint);
    return child ? child->FindControlAt(windowPoint) : *this;
}

bool YControl::ContainsPoint(YPoint windowPoint) const
{
    // With windowPosition at (100, 40), the window point (120, 50) becomes (20, 10).
    return GetStyle().IsPointInside(*this, windowPoint - windowPosition);
}

bool YControl::IsInCaption(YPoint point) const { return GetStyle().IsInCaption(*this, point); }

// The guard uses the lock that the shared pointer keeps alive, so it is declared after it and
// released before it.
YWindowLock::YWindowLock(const YControl& control, YAccess access)
    : lock(control.frame->lock)
    , guard(lock.get(), access, -1, YAfterRelease::GoOn)
{
}

// Remembers the earlier value, so these can nest: an inner one restores false, and the outermost
// what was there before.
YSuspendedUpdates::YSuspendedUpdates(YControl& control)
    : window(control.root)
    , wereEnabled(std::exchange(control.frame->updatesEnabled, false))
{
}

YSuspendedUpdates::~YSuspendedUpdates()
{
    if (window) {
        window->frame->updatesEnabled = wereEnabled;
    }
}
