#include "gfx/YAlphaMask.h"
#include "gui/window/ControlParts.h"
#include "gui/window/YStyle.h"

// ---- Making a window

void YControl::MakeTopLevelWindow(
    YControl* ownerControl, const YString& title, YWindowKind kind, YPoint screenPosition, YSize styleSize)
{
    root = this;
    windowLock = std::make_shared<YERWLock>();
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
    hasNativeWindow = true;
    YWindows::Get().windows.Add(this);
    AddToWindowInputList();
}

void YControl::SetOwner(YControl* ownerControl)
{
    const YWindowLock lock(*this);
    YControl* newOwner = ownerControl && ownerControl->root != this ? ownerControl->root : nullptr;
    if (newOwner == owner) {
        return;
    }
    if (owner) {
        RemoveFrom(owner->ownedWindows, this);
    }
    owner = newOwner;
    if (owner) {
        owner->ownedWindows.Add(this);
        AdoptOwnerStyle(owner);
    }
}

void YControl::AttachToHostWindow(void* host)
{
    WindowSystem().SetHostWindow(*root, host);
    root->embedded = host != nullptr;
}

void YControl::Realize()
{
    const YWindowLock lock(*this);
    root->updatesEnabled = false;
    if (autoSaveState && !stateLoaded) {
        LoadWindowState();
        stateLoaded = true;
        moveToScreenCenter = moveToScreenCenter && !positionRestored;
    }
    MeasureWindow();
    root->updatesEnabled = true;

    if (IsWindow()) {
        YAlphaMask shape;
        GetStyle().GetWindowShape(*this, shape);
        if (shape.GetWidth() > 0) {
            WindowSystem().SetWindowRegion(*this, shape);
        }
    }
    UpdateGeometryAll();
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
    if (autoDetectMinimalSize && !minimalSizeComputed) {
        if (const YSize zoom = std::exchange(sizeZoom, GetZoom(*this)); zoom != YSize{} && !IsMaximized()) {
            SetSize(Smaller(FollowZoom(*this, size, zoom), GetRoomOnMonitor(*this)));
        }
        UpdateDefaultSizes();
        UpdateMinimalSize();
        minimalSizeComputed = true;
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
    modeless = true;
    Open(ownerControl);
}

YModalValue YControl::ShowModal(YControl* ownerControl)
{
    const YControlWatch self(this);
    modeless = false;
    Open(ownerControl);
    if (self) {
        WindowSystem().RunModalLoop(*this);
    }
    if (!self) {
        return YModalValue::Cancel;
    }

    const YModalValue result = modalResult;
    windowOpen = windowShown = false;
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
    windowOpen = true;
    modalResult = YModalValue::None;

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
    Show(owner);
    if (self) {
        UpdateWindow();
    }
}

void YControl::ShowWindow()
{
    const YWindowLock lock(*this);
    const YControlWatch self(this);
    windowShown = visible = true;
    if (const YSuspendedUpdates suspended(*this); geometryUpdated) {
        ReadNativeWindowRect();
    } else {
        WindowSystem().SetSize(*this, GetEffectiveSize()); // a description may have given it one
    }
    Realize();
    if (!focusedControl) {
        if (YControl& first = CanTakeFocus() ? *this : FindNextTabStop(); first.CanTakeFocus()) {
            first.SetFocus();
        }
    }
    if (self) {
        WindowSystem().ShowWindow(*this);
    }
    if (self) {
        ForEachRemaining(ownedWindows, [](YControl& owned) {
            if (owned.windowShown) {
                owned.ShowWindow();
            }
        });
    }
}

void YControl::ShowBeside(YControl& newOpener)
{
    const YControlWatch self(this);
    SetOwner(&newOpener);
    opener = &newOpener;
    ShowWindow();
    if (self) {
        Activate();
    }
}

bool YControl::IsWindowVisible() const { return root->hasNativeWindow && WindowSystem().IsVisible(*root); }

void YControl::Activate()
{
    YControl* blocking = GetBlockingWindow();
    WindowSystem().Activate(blocking ? *blocking : *root);
}

YControl* YControl::GetBlockingWindow() const
{
    const YControl* window = root;
    while (!window->windowOpen && window->owner) {
        window = window->owner;
    }
    return window->FindInnermostOpenWindow();
}

YControl* YControl::FindOpenOwnedWindow() const
{
    for (YControl* owned : ownedWindows) {
        if (YControl* open = owned->windowOpen && owned->IsShown() ? owned : owned->FindOpenOwnedWindow()) {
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
    if (windowOpen && !modeless) {
        WindowSystem().EndModal(*this, result);
        return;
    }
    if (windowOpen) {
        modalResult = result;
    }
    Close();
}

void YControl::EndModalOk() { EndModal(YModalValue::OK); }

void YControl::CancelWindow()
{
    const YControlWatch self(this);
    ForEachRemaining(ownedWindows, [](YControl& owned) { owned.CancelWindow(); });
    if (self) {
        EndModal(YModalValue::Cancel);
    }
}

void YControl::Close()
{
    const YWindowLock lock(*this);
    const YControlWatch self(this);
    ForEachRemaining(ownedWindows, [](YControl& owned) { owned.Close(); });
    if (!self) {
        return;
    }
    windowShown = false;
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
    if (windowOpen && !modeless) {
        EndModal(YModalValue::Cancel); // nobody could end the run of a hidden window
    }
    windowOpen = false;

    // A window that never read its file would write over it with nothing.
    const bool isAccepted = modalResult == YModalValue::None || modalResult == YModalValue::OK;
    if (IsWindow() && autoSaveState && stateLoaded && (isAccepted || !saveStateOnlyWhenAccepted)) {
        SaveWindowState();
    }

    visible = false;
    ForEachRemaining(ownedWindows, [](YControl& owned) {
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
    if (self && owner && owner->visible) {
        owner->Activate();
    }
}

void YControl::NotifyClose() { OnClose.Fire({this}); }

const YEditorLink* YControl::FindPluginEditor() const
{
    return root != this ? root->FindPluginEditor() : owner ? owner->FindPluginEditor() : nullptr;
}
