/*
 * Takes a window from its creation to its closing and keeps owners and owned windows linked in
 * both directions. Show and ShowModal go through Open and ShowWindow, which measures, places and
 * shows the window; a modal one then stays in the window system's loop until that ends.
 * frame->isOpen marks a window that blocks its owner, frame->isShown one that returns along with
 * its owner. Handlers may destroy the window on the way, so a YControlWatch is tested before it is
 * used again.
 */
#include "gfx/YAlphaMask.h"
#include "gui/window/ControlParts.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindowFrame.h"

// ---- Making a window

void YControl::MakeTopLevelWindow(
    YControl* ownerControl, const YString& title, YWindowKind kind, YPoint screenPosition, YSize styleSize)
{
    frame->lock = std::make_shared<YERWLock>();
    const YWindowLock lock(*this);
    SetOwner(ownerControl);

    movable = resizableX = resizableY = true;
    tabStop = false;
    if (controlType == YControlType::Empty || controlType == YControlType::NoBackground
        || controlType == YControlType::Control) {
        controlType = YControlType::Window;
    }
    if (captionType == YCaptionType::None) {
        captionType = YCaptionType::Large;
    }
    caption = title;
    position = screenPosition;
    size = Larger({1, 1}, {GetStyle().ScaleX(styleSize.x), GetStyle().ScaleY(styleSize.y)});

    WindowSystem().CreateNativeWindow(*this, title, kind, position, size);
    frame->hasNativeWindow = true;
    YWindows::Get().windows.Add(this);
    AddToWindowInputList();
}

bool YControl::HasNativeWindow() const { return IsWindow() && frame->hasNativeWindow; }

void YControl::SetOwner(YControl* ownerControl)
{
    const YWindowLock lock(*this);
    // Whichever control is given, its window becomes the owner. A control inside this window gives
    // no owner, as a window cannot own itself.
    YControl* newOwner = ownerControl && ownerControl->root != this ? ownerControl->root : nullptr;
    YControl*& owner = frame->owner;
    if (newOwner == owner) {
        return;
    }
    if (owner) {
        RemoveFrom(owner->frame->ownedWindows, this);
    }
    owner = newOwner;
    if (owner) {
        owner->frame->ownedWindows.Add(this);
        AdoptOwnerStyle(owner);
    }
}

YControl* YControl::GetOwner() const { return frame->owner; }

const YArray<YControl*>& YControl::GetOwnedWindows() const { return frame->ownedWindows; }

void YControl::AttachToHostWindow(void* host)
{
    WindowSystem().SetHostWindow(*root, host);
    frame->isEmbedded = host != nullptr;
}

bool YControl::IsEmbedded() const { return frame->isEmbedded; }

void YControl::Realize()
{
    const YWindowLock lock(*this);
    frame->updatesEnabled = false;
    // The state is loaded once, and before measuring, which works on the size that it may bring. A
    // restored position also cancels the wish to be centred.
    if (autoSaveState && !frame->stateLoaded) {
        LoadWindowState();
        frame->stateLoaded = true;
        moveToScreenCenter = moveToScreenCenter && !frame->positionRestored;
    }
    MeasureWindow();
    frame->updatesEnabled = true;

    if (IsWindow()) {
        YAlphaMask shape;
        GetStyle().GetWindowShape(*this, shape);
        if (shape.GetWidth() > 0) {
            WindowSystem().SetWindowRegion(*this, shape);
        }
    }
    UpdateGeometryAll();
    // ShowWindow may have centred the window already to choose its monitor. It is centred again
    // now that its size is final, and the flag is cleared so that later calls leave it in place.
    if (std::exchange(moveToScreenCenter, false)) {
        MoveToScreenCenter();
    }
    WindowSystem().OnWindowRealized(*this);
    Repaint();
    UpdateCursor();
}

void YControl::MeasureWindow()
{
    if (!geometryUpdated && controlType != YControlType::Menu) {
        SetSize(Smaller(size, GetRoomOnMonitor(*this))); // it may have been made for a larger one
    }
    if (!std::exchange(sizeAdapted, true)) {
        AdaptSizes();
    }
    if (autoDetectMinimalSize && !frame->minimalSizeComputed) {
        // Runs again once minimalSizeComputed is reset, as MoveToMonitor does. The exchange
        // records the present zoom and returns the old one: a width of 400 set at 100 becomes 600
        // at 150, cut to the room on the monitor. With no old zoom the size stays.
        if (const YSize zoom = std::exchange(frame->sizeZoom, GetZoom(*this));
            zoom != YSize{} && !IsMaximized()) {
            SetSize(Smaller(FollowZoom(*this, size, zoom), GetRoomOnMonitor(*this)));
        }
        UpdateDefaultSizes();
        UpdateMinimalSize();
        frame->minimalSizeComputed = true;
        const YPlasticity plasticity = GetPlasticity();
        resizableX = plasticity.horizontal;
        resizableY = plasticity.vertical;
    }
    if (collapsed) {
        collapsedSize = GetStyle().GetCaptionSize(*this);
        WindowSystem().SetSize(*this, GetEffectiveSize()); // it may come from the state file so
    }
}

// ---- Showing it

void YControl::Show(YControl* ownerControl)
{
    frame->isModeless = true;
    Open(ownerControl);
}

YModalValue YControl::ShowModal(YControl* ownerControl)
{
    const YControlWatch self(this);
    frame->isModeless = false;
    Open(ownerControl);
    if (self) {
        WindowSystem().RunModalLoop(*this);
    }
    if (!self) {
        return YModalValue::Cancel;
    }

    const YModalValue result = frame->modalResult;
    // isOpen is cleared before hiding, or HideWindow would take the run as still going and answer
    // it with Cancel. The result is already in a local, since the window may be gone after that.
    frame->isOpen = frame->isShown = false;
    if (visible) { // else it was answered while inner runs went on
        HideAndActivateOwner();
    }
    return result;
}

void YControl::Open(YControl* ownerControl)
{
    const YWindowLock lock(*this);
    const YControlWatch self(this);
    SetOwner(ownerControl);
    frame->isOpen = true;
    // RunModalLoop takes any other value for an answer given while the window appeared, so an old
    // result has to go before ShowWindow.
    frame->modalResult = YModalValue::None;

    // The focus moves about while a window appears, which must not close it.
    const bool closes = std::exchange(closeOnFocusLoss, false);
    ShowWindow();
    if (self) {
        Activate();
    }
    if (self && closes) {
        closeOnFocusLoss = true;
    }
}

void YControl::ShowAndActivate()
{
    const YControlWatch self(this);
    Show(frame->owner);
    if (self) {
        UpdateWindow();
    }
}

void YControl::ShowWindow()
{
    const YWindowLock lock(*this);
    const YControlWatch self(this);
    const bool findsPlace = !IsWindowVisible() && (autoSaveState || moveToScreenCenter); // menus have one
    frame->isShown = visible = true;
    if (findsPlace && moveToScreenCenter) {
        MoveToScreenCenter(); // onto the monitor for which it is measured
    }
    if (const YSuspendedUpdates suspended(*this); geometryUpdated) {
        ReadNativeWindowRect();
    } else {
        WindowSystem().SetSize(*this, GetEffectiveSize()); // a description may have given it one
    }
    Realize();
    if (findsPlace) {
        FindPlaceToAppear(*this);
    }
    if (!frame->focusedControl) {
        if (YControl& first = CanTakeFocus() ? *this : FindNextTabStop(); first.CanTakeFocus()) {
            first.SetFocus();
        }
    }
    if (self) {
        WindowSystem().ShowWindow(*this);
    }
    if (self) {
        ForEachRemaining(frame->ownedWindows, [](YControl& owned) {
            // HideWindow leaves isShown set on the owned windows that it hides, so they come back
            // here together with this one.
            if (owned.frame->isShown) {
                owned.ShowWindow();
            }
        });
    }
}

// Unlike Open, this leaves isOpen alone, so it does not make the window block its owner.
void YControl::ShowBeside(YControl& newOpener)
{
    const YControlWatch self(this);
    SetOwner(&newOpener);
    frame->opener = &newOpener;
    ShowWindow();
    if (self) {
        Activate();
    }
}

bool YControl::IsWindowVisible() const { return frame->hasNativeWindow && WindowSystem().IsVisible(*root); }

bool YControl::IsWindowShown() const { return frame->isShown; }

bool YControl::IsWindowFocused() const { return frame->isFocused; }

void YControl::Activate()
{
    YControl* blocking = GetBlockingWindow();
    WindowSystem().Activate(blocking ? *blocking : *root);
}

// Climbs to the nearest window that is open or has no owner, then goes down to the innermost open
// one. Say a main window owns a palette that is not open and an open dialog A, which owns an open
// dialog B: from the palette the result is B, and from B itself it is null. Windows opened by Show
// count too, as Open sets isOpen for both kinds.
YControl* YControl::GetBlockingWindow() const
{
    const YControl* window = root;
    while (!window->frame->isOpen && window->frame->owner) {
        window = window->frame->owner;
    }
    return window->FindInnermostOpenWindow();
}

YControl* YControl::FindOpenOwnedWindow() const
{
    for (YControl* owned : frame->ownedWindows) {
        const bool isOpen = owned->frame->isOpen && owned->IsShown();
        if (YControl* open = isOpen ? owned : owned->FindOpenOwnedWindow()) {
            return open;
        }
    }
    return nullptr;
}

YControl* YControl::FindInnermostOpenWindow() const
{
    YControl* innermost = nullptr;
    for (YControl* open = FindOpenOwnedWindow(); open; open = open->FindOpenOwnedWindow()) {
        innermost = open;
    }
    return innermost;
}

// ---- Ending it

bool YControl::QueryClose() { return true; }

void YControl::OnCloseButton()
{
    const YControlWatch self(this);
    if (QueryClose() && self) {
        CancelWindow();
    }
}

void YControl::EndModal(YModalValue result)
{
    // A modal window is not closed here: the window system gets the result, its loop returns, and
    // ShowModal hides the window. Any other window closes at once and keeps the result only if it
    // was open.
    if (frame->isOpen && !frame->isModeless) {
        WindowSystem().EndModal(*this, result);
        return;
    }
    if (frame->isOpen) {
        frame->modalResult = result;
    }
    Close();
}

void YControl::EndModalOk() { EndModal(YModalValue::OK); }

YModalValue YControl::GetModalResult() const { return frame->modalResult; }

void YControl::CancelWindow()
{
    const YControlWatch self(this);
    ForEachRemaining(frame->ownedWindows, [](YControl& owned) { owned.CancelWindow(); });
    if (self) {
        EndModal(YModalValue::Cancel);
    }
}

void YControl::Close()
{
    const YWindowLock lock(*this);
    const YControlWatch self(this);
    ForEachRemaining(frame->ownedWindows, [](YControl& owned) { owned.Close(); });
    if (!self) {
        return;
    }
    // Cleared even for a window that is hidden already, or ShowWindow on its owner would bring it
    // back.
    frame->isShown = false;
    if (!visible) {
        return;
    }

    HideAndActivateOwner();
    if (self) {
        NotifyClose();
    }
}

void YControl::HideWindow()
{
    const YWindowLock lock(*this);
    const YControlWatch self(this);
    if (frame->isOpen && !frame->isModeless) {
        EndModal(YModalValue::Cancel); // nobody could end the run of a hidden window
    }
    frame->isOpen = false;

    // A window that never read its file would write over it with nothing.
    const bool isAccepted = frame->modalResult == YModalValue::None || frame->modalResult == YModalValue::OK;
    // A window closed without an answer still holds None and is saved like one that ended with OK.
    // After Cancel it is saved only if saveStateOnlyWhenAccepted is off.
    if (IsWindow() && autoSaveState && frame->stateLoaded && (isAccepted || !saveStateOnlyWhenAccepted)) {
        SaveWindowState();
    }

    visible = false;
    ForEachRemaining(frame->ownedWindows, [](YControl& owned) {
        if (owned.IsWindowVisible()) {
            owned.HideWindow();
        }
    });
    if (self) {
        ReleaseParentCapture();
    }
    if (self) {
        WindowSystem().HideWindow(*root);
    }
    if (self) {
        NotifyHidden();
    }
}

void YControl::HideAndActivateOwner()
{
    const YControlWatch self(this);
    HideWindow();
    // Hiding comes first because it clears isOpen and visible: Activate on the owner could
    // otherwise find this window blocking and activate it instead.
    if (self && frame->owner && frame->owner->visible) {
        frame->owner->Activate();
    }
}

void YControl::NotifyClose() { OnClose.Fire({this}); }

// The question goes from a control to its window and on from owner to owner; at a window without
// an owner the answer is null.
const YEditorLink* YControl::FindPluginEditor() const
{
    if (!IsWindow()) {
        return root->FindPluginEditor();
    }
    return frame->owner ? frame->owner->FindPluginEditor() : nullptr;
}
