/*
 * Carries out the GUI's window operations through the Win32 user functions. Two links tie the
 * sides together: a descriptor attached to the root control holds the HWND, and the HWND's user
 * data points back to the control, so FindDescriptor and FindControl go opposite ways. Initialize
 * must run first, on the GUI thread, because it records that thread and registers the class that
 * CreateNativeWindow names. Many calls hold a MessageLoopCounter, since Windows may enter the
 * window procedure before they return. Size and position are kept in the control as well as in the
 * native window, so the methods that change them update both.
 */
#include "gui/window/YWindowSystemMSWindows.h"

#include "core/text/NumberText.h"
#include "core/text/YCharBuffer.h"
#include "gfx/YWin32DC.h"
#include "gui/window/ControlParts.h"
#include "gui/window/YMSWindowsWindowDescriptor.h"
#include "gui/window/YSystemEvent.h"
#include "gui/window/YWin32Cursor.h"
#include "windows/user/Desktop.h"

#include <span>

namespace {

// The part of the style that does not depend on the host. WS_POPUP or WS_CHILD is added to it at
// creation and again in SetHostWindow, because writing GWL_STYLE replaces the whole style.
constexpr uint32_t kWindowStyle = WS_CLIPSIBLINGS | WS_SYSMENU | WS_MINIMIZEBOX | WS_MAXIMIZEBOX;
// Lets SetWindowPos move or resize without raising the window or activating it. With SWP_NOZORDER
// the null handle passed as the second argument is ignored; without the flag it would mean the top
// of the order.
constexpr uint32_t kKeepOrderAndFocus = SWP_NOZORDER | SWP_NOACTIVATE;

} // namespace

YWindowSystemMSWindows::~YWindowSystemMSWindows()
{
    // Windows refuses this while a window of the class still exists, so the windows must be
    // destroyed before the system. A class left behind by a library that is then unloaded would
    // still name a procedure that is gone. Name and module handle must be those given at
    // registration.
    UnregisterClassW(className.ToWideChars().GetWideChars(), GetModuleHandleW(nullptr));
    HeldKeys = 0;
}

YWindowCapabilities YWindowSystemMSWindows::GetCapabilities() const
{
    return {.reportsMouseLeave = true, .resizesLive = true};
}

YWindowSystemDescription YWindowSystemMSWindows::GetDescription() const
{
    return {0, "Win32 native window-system", "Corvelle"};
}

void YWindowSystemMSWindows::Initialize(YWindows&)
{
    // The thread that calls Initialize counts as the GUI thread from here on. Before this the id
    // is 0, which no thread has, so IsGUIThread would be false everywhere.
    guiThreadId = GetCurrentThreadId();

    // Another library of the framework in this process has its own class, with its own procedure.
    className = YString("YWindow") + UIntegerToString(reinterpret_cast<uintptr_t>(this), 16, 16, u'0');
    // Held in a local so that the characters outlive RegisterClassExW, which reads them through a
    // plain pointer. An object at address 0x12345670 gets the class name
    // "YWindow0000000012345670".
    const YCharBuffer name = className.ToWideChars();
    // CS_DBLCLKS is needed for double-click messages to arrive at all, and the two redraw styles
    // invalidate the whole client area when its width or height changes. The null brush keeps
    // Windows from erasing the background before a paint.
    const WNDCLASSEXW windowClass{.cbSize = sizeof(WNDCLASSEXW),
        .style = CS_VREDRAW | CS_HREDRAW | CS_DBLCLKS | CS_PARENTDC,
        .lpfnWndProc = YWindowProc,
        .hInstance = GetModuleHandleW(nullptr),
        .hbrBackground = GetStockObject(NULL_BRUSH),
        .lpszClassName = name.GetWideChars()};
    RegisterClassExW(&windowClass);
}

YRect YWindowSystemMSWindows::GetWorkArea(const std::optional<YPoint>& screenPoint)
{
    // GetMonitorInfoW fails unless cbSize is set. The rectangles start at zero, so a failed call
    // gives an empty work area and not random numbers.
    MONITORINFO monitor{.cbSize = sizeof(MONITORINFO), .rcMonitor = {}, .rcWork = {}};
    if (screenPoint) {
        GetMonitorInfoW(
            MonitorFromPoint({screenPoint->x, screenPoint->y}, MONITOR_DEFAULTTONEAREST), &monitor);
    } else {
        // Without a point the answer is the work area of the primary monitor. With one it is that
        // of the nearest monitor, even if the point lies off all screens.
        SystemParametersInfoW(SPI_GETWORKAREA, 0, &monitor.rcWork, 0);
    }
    return FromRECT(monitor.rcWork);
}

// ---- The life of a window

void YWindowSystemMSWindows::CreateNativeWindow(
    YControl& window, const YString& title, YWindowKind kind, YPoint position, YSize size)
{
    // The descriptor must be there before the handle is stored in it below. FindDescriptor looks
    // at the root's attachments, so the window given here has to be its own root.
    window.attachments.Attach(YMSWindowsWindowDescriptor::kTag,
        AttachmentSlot(std::make_unique<YMSWindowsWindowDescriptor>(*this)));
    // Without WS_VISIBLE the window starts hidden, and it starts as a popup until SetHostWindow
    // makes it a child. A tool window gets WS_EX_TOOLWINDOW too, which keeps it off the taskbar.
    const HWND handle = CreateWindowExW(WS_EX_TOPMOST | (kind == YWindowKind::Tool ? WS_EX_TOOLWINDOW : 0),
        className.ToWideChars().GetWideChars(), title.ToWideChars().GetWideChars(), WS_POPUP | kWindowStyle,
        position.x, position.y, size.x, size.y, nullptr, nullptr, GetModuleHandleW(nullptr), nullptr);
    FindDescriptor(window)->window = handle;
    // Completes the way back from handle to control. Messages sent during CreateWindowExW come
    // earlier than this, and for them FindControl still gives null.
    SetWindowLongPtrW(handle, GWLP_USERDATA, reinterpret_cast<intptr_t>(&window));
}

void YWindowSystemMSWindows::DestroyNativeWindow(YControl& window)
{
    const MessageLoopCounter counter(*this);
    if (const HWND handle = GetNativeWindow(window)) {
        SetWindowLongPtrW(handle, GWLP_USERDATA, 0); // half of the control is gone: no message may reach it
        // Windows lets a window be destroyed only by the thread that created it. WM_DESTROY and
        // its kin are sent before the call returns, which is why the user data is cleared first.
        DestroyWindow(handle);
        UpdateHeldKeys();
    }
    // Comes last, since GetNativeWindow finds the handle through this descriptor. It also runs
    // when there was no handle.
    window.attachments.Detach(YMSWindowsWindowDescriptor::kTag);
}

void YWindowSystemMSWindows::SetParentWindow(YControl& window, YControl* parent)
{
    // A null parent makes the desktop the parent again.
    SetParent(GetNativeWindow(window), parent ? GetNativeWindow(*parent) : nullptr);
}

void YWindowSystemMSWindows::SetHostWindow(YControl& window, YNativeWindow host)
{
    const MessageLoopCounter counter(*this);
    if (YMSWindowsWindowDescriptor* descriptor = FindDescriptor(window)) {
        descriptor->hostWindow = host;
        // Windows wants WS_CHILD in place of WS_POPUP before a top-level window is put into a
        // parent, so the style is changed ahead of SetParent. The host kept in the descriptor is
        // what Activate and FindNativeOwner go by later.
        SetWindowLongPtrW(descriptor->window, GWL_STYLE, (host ? WS_CHILD : WS_POPUP) | kWindowStyle);
        SetParent(descriptor->window, host);
    }
}

YNativeWindow YWindowSystemMSWindows::GetNativeWindow(const YControl& control)
{
    const YMSWindowsWindowDescriptor* descriptor = FindDescriptor(control);
    return descriptor ? descriptor->window : nullptr;
}

void YWindowSystemMSWindows::SetWindowText(YControl& window)
{
    const MessageLoopCounter counter(*this);
    // Held through the whole statement: the caption is read under it, and SetWindowTextW sends
    // WM_SETTEXT to the window before it returns.
    const YWindowLock lock(window, YAccess::Read);
    SetWindowTextW(GetNativeWindow(window), window.caption.ToWideChars().GetWideChars());
}

YMSWindowsWindowDescriptor* YWindowSystemMSWindows::FindDescriptor(const YControl& control)
{
    // The descriptor hangs on the root, so a control deep inside a window finds the same one as
    // the window itself. The result is null before CreateNativeWindow and after
    // DestroyNativeWindow.
    const AttachmentSlot* slot = control.root->attachments.Find(YMSWindowsWindowDescriptor::kTag);
    return slot ? slot->GetObject<YMSWindowsWindowDescriptor>() : nullptr;
}

YControl* YWindowSystemMSWindows::FindControl(HWND handle)
{
    // A foreign window may keep anything in its user data, so the value is taken for a control
    // only if the window runs our procedure. The W function fits the class registered with
    // RegisterClassExW; the A function could return a handle in place of the procedure's address.
    const bool isOurs = GetWindowLongPtrW(handle, GWLP_WNDPROC) == reinterpret_cast<intptr_t>(&YWindowProc);
    return isOurs ? reinterpret_cast<YControl*>(GetWindowLongPtrW(handle, GWLP_USERDATA)) : nullptr;
}

// ---- Place and size

void YWindowSystemMSWindows::SetPosition(YControl& window, YPoint position)
{
    const MessageLoopCounter counter(*this);
    // For a window inside a host the position counts from the host's client area, for a popup from
    // the screen.
    SetWindowPos(
        GetNativeWindow(window), nullptr, position.x, position.y, 0, 0, SWP_NOSIZE | kKeepOrderAndFocus);
    window.position = position;
}

void YWindowSystemMSWindows::SetSize(YControl& window, YSize size)
{
    const MessageLoopCounter counter(*this);
    const HWND handle = GetNativeWindow(window);
    // The control takes the new size before the native window does, so messages sent by
    // SetWindowPos meet a control that already has it. The least size is told in between, so that
    // a shrinking window is not measured against its former one.
    window.ApplyWindowSize(size);
    TellLeastSize(window);
    SetWindowPos(handle, nullptr, 0, 0, size.x, size.y, SWP_NOMOVE | kKeepOrderAndFocus);
}

void YWindowSystemMSWindows::SetRect(YControl& window, const YRect& rectangle)
{
    const MessageLoopCounter counter(*this);
    const HWND handle = GetNativeWindow(window);
    const YSize size{rectangle.GetWidth(), rectangle.GetHeight()};
    window.position = {rectangle.left, rectangle.top};
    window.ApplyWindowSize(size);
    TellLeastSize(window);
    SetWindowPos(handle, nullptr, rectangle.left, rectangle.top, size.x, size.y, kKeepOrderAndFocus);
}

void YWindowSystemMSWindows::TellLeastSize(const YControl& window)
{
    const YSize shown = window.GetEffectiveSize();
    // The least size must not exceed what is shown. With a minimal size of 400 x 300, a window
    // shown at 800 x 600 gets 400 x 300, but one shown at 320 x 240 gets 320 x 240. A collapsed
    // window gets its present size, whatever its minimal size is.
    const YSize least = window.collapsed ? shown : Smaller(window.minimalSize, shown);
    Desktop::SetLeastSize(GetNativeWindow(window), least.x, least.y);
}

void YWindowSystemMSWindows::SetWindowRegion(YControl& window, const YAlphaMask& shape)
{
    // A window region has no half-transparent pixels: each is inside or outside. This is the alpha
    // threshold handed on for that choice.
    constexpr uint8_t kLeastCoverage = 100;

    const MessageLoopCounter counter(*this);
    YWin32Region region;
    CreateRegionFromAlpha(shape, region, kLeastCoverage);
    // After success Windows owns the region and the wrapper must give it up, or the handle would
    // be deleted twice. After a failure it stays with the wrapper. The last argument asks for no
    // redraw.
    if (SetWindowRgn(GetNativeWindow(window), region.GetHandle(), false)) {
        region.Disown();
    }
}

YRect YWindowSystemMSWindows::GetWindowRect(const YControl& control)
{
    const MessageLoopCounter counter(*this);
    // Zeroed, so a control without a native window gives an empty rectangle. The :: in the next
    // call is needed because the member of the same name hides the Win32 function.
    RECT rectangle{};
    ::GetWindowRect(GetNativeWindow(control), &rectangle);
    return FromRECT(rectangle);
}

std::optional<YPoint> YWindowSystemMSWindows::FindNamesake(const YControl& window, YPoint screenPoint)
{
    const HWND other = WindowFromPoint({screenPoint.x, screenPoint.y});
    char16_t title[256];
    // A title is cut to 255 units here, so a longer caption finds no match. The length is 0 for an
    // untitled window and for no window at all, and neither counts as a namesake, even if our own
    // caption is empty.
    const int length = GetWindowTextW(other, title, std::size(title));
    RECT place{};
    const bool isNamesake = length > 0 && !FindControl(other)
        && YString::CopyFromUnits(title, length) == window.caption && ::GetWindowRect(other, &place);
    return isNamesake ? std::optional(YPoint{place.left, place.top}) : std::nullopt;
}

YSize YWindowSystemMSWindows::GetHostFrame(const YControl& window)
{
    const POINT frame = Desktop::GetHostFrame(GetNativeWindow(window));
    return {frame.x, frame.y};
}

void YWindowSystemMSWindows::Maximize(YControl& window)
{
    const MessageLoopCounter counter(*this);
    YMSWindowsWindowDescriptor* descriptor = FindDescriptor(window);
    // The exchange lets only the first of several calls store the rectangle. A window at 100,100
    // with 800 x 600 keeps 100,100 to 900,700 for Restore; a second call would otherwise overwrite
    // that with the work area.
    if (descriptor && !std::exchange(descriptor->maximized, true)) {
        descriptor->restoreRect = GetWindowRect(window);
        MoveOver(window, YControl::GetScreenWorkArea(&window));
    }
}

void YWindowSystemMSWindows::Restore(YControl& window)
{
    const MessageLoopCounter counter(*this);
    YMSWindowsWindowDescriptor* descriptor = FindDescriptor(window);
    if (!descriptor) {
        return;
    }
    const bool wasMaximized = std::exchange(descriptor->maximized, false);
    // States that Windows itself keeps are undone by Windows. The stored rectangle serves only a
    // window that Maximize had moved, and an empty one, left by a failed GetWindowRect, is not
    // used, as it would shrink the window to nothing.
    if (IsMinimized(window) || IsZoomed(descriptor->window)) {
        ::ShowWindow(descriptor->window, SW_RESTORE);
    } else if (wasMaximized && !descriptor->restoreRect.IsEmpty()) {
        MoveOver(window, descriptor->restoreRect);
    }
}

void YWindowSystemMSWindows::MoveOver(YControl& window, const YRect& screenRect)
{
    // Only the position is set in the control here; unlike SetRect, this does not apply the size
    // to it.
    window.position = {screenRect.left, screenRect.top};
    MoveWindow(GetNativeWindow(window), screenRect.left, screenRect.top, screenRect.GetWidth(),
        screenRect.GetHeight(), true);
}

void YWindowSystemMSWindows::Minimize(YControl& window)
{
    const MessageLoopCounter counter(*this);
    ::ShowWindow(GetNativeWindow(window), SW_MINIMIZE);
}

bool YWindowSystemMSWindows::IsMaximized(const YControl& control)
{
    const YMSWindowsWindowDescriptor* descriptor = FindDescriptor(control);
    // Maximize sets the flag without zooming the native window, while IsZoomed reports what
    // Windows did itself, so both are asked.
    return descriptor && (descriptor->maximized || IsZoomed(descriptor->window));
}

bool YWindowSystemMSWindows::IsMinimized(const YControl& control)
{
    return IsIconic(GetNativeWindow(control));
}

// ---- Showing

bool YWindowSystemMSWindows::IsVisible(const YControl& control)
{
    return IsWindowVisible(GetNativeWindow(control));
}

void YWindowSystemMSWindows::ShowWindow(YControl& window)
{
    const HWND handle = GetNativeWindow(window);
    // A call from another thread returns before the window is shown. It posts a message to the
    // window's own thread and does not wait for that thread inside ShowWindow.
    if (!IsGUIThread()) {
        PostMessageW(
            handle, kShowMessage, 0, 0); // not counted, or the procedure might refuse this very message
        return;
    }
    const MessageLoopCounter counter(*this);
    Desktop::MarkAsMenu(handle, window.controlType == YControlType::Menu);
    // For a top-level window GWLP_HWNDPARENT sets the owner, not the parent. It is worked out anew
    // at each showing and set while the window is still hidden, so that it appears with the right
    // owner.
    SetWindowLongPtrW(handle, GWLP_HWNDPARENT, reinterpret_cast<intptr_t>(FindNativeOwner(window)));
    ::ShowWindow(handle, SW_SHOWNORMAL);
}

// A dialog belongs to the window that it blocks: KWin would else put it behind that one whenever the host's
// comes to the front. All others belong to the host's window around the editor that they were opened from,
// also by way of others.
HWND YWindowSystemMSWindows::FindNativeOwner(const YControl& window)
{
    const auto isPopUp = [&](const YControl* other) {
        return other && !other->IsEmbedded() && other->controlType != YControlType::Menu;
    };
    // The frame's owner counts only while the frame is open. If that owner is embedded, a menu or
    // not visible, the choice falls through to the host's window below.
    const YControl* const blocked = window.frame->isOpen ? window.frame->owner : nullptr;
    if (isPopUp(&window) && isPopUp(blocked) && IsVisible(*blocked)) {
        return GetNativeWindow(*blocked);
    }
    const YControl* const editor = FindEditorWindow(window);
    return editor && editor->IsEmbedded() ? FindDescriptor(*editor)->hostWindow : nullptr;
}

void YWindowSystemMSWindows::HideWindow(YControl& window)
{
    const MessageLoopCounter counter(*this);
    ::ShowWindow(GetNativeWindow(window), SW_HIDE);
    hidingTime = timeGetTime();
}

void YWindowSystemMSWindows::Activate(YControl& window)
{
    const MessageLoopCounter counter(*this);
    if (const YMSWindowsWindowDescriptor* descriptor = FindDescriptor(window)) {
        // Each of these calls runs handlers, which may delete the window.
        const HWND handle = descriptor->window;
        // A child window cannot be the foreground window, so the host is brought forward and the
        // focus then goes to the child. Both handles are copied beforehand: a call on a destroyed
        // handle merely fails, whereas the descriptor may no longer exist.
        const HWND topLevel = descriptor->hostWindow ? descriptor->hostWindow : handle;
        ReleaseCapture();
        SetForegroundWindow(topLevel);
        SetFocus(handle);
    }
}

bool YWindowSystemMSWindows::IsActive(const YControl& window)
{
    if (window.IsWindowFocused()) {
        return true;
    }
    const HWND foreground = GetForegroundWindow();
    // GA_ROOT climbs from an embedded editor to the host's top-level window, so the editor counts
    // as active while the host is in front. The test for null matters: both functions can return
    // null, and two nulls would compare as equal.
    return foreground && foreground == GetAncestor(GetNativeWindow(window), GA_ROOT);
}

YControl* YWindowSystemMSWindows::GetForegroundControl() { return FindControl(GetForegroundWindow()); }

YControl* YWindowSystemMSWindows::GetWindowUnderPointer()
{
    const YPoint pointer = GetScreenCursorPos();
    return FindControl(WindowFromPoint({pointer.x, pointer.y}));
}

// ---- Painting

void YWindowSystemMSWindows::DrawFocusRect(YPoint position, YSize size)
{
    constexpr int32_t kThickness = 4;

    YWin32DC screen;
    screen.InitForWindow(nullptr);
    // Nests one-pixel-apart rectangles to get a thick frame. Position 10,20 with size 100 x 50
    // gives 10,20 to 110,70 first and 13,23 to 107,67 last.
    for (int32_t i = 0; i < kThickness; ++i) {
        screen.DrawFocusRect(
            {position.x + i, position.y + i, position.x + size.x - i, position.y + size.y - i});
    }
}

void YWindowSystemMSWindows::InvalidateWindow(YControl& control, const YRect& windowArea, YInvalidation when)
{
    const HWND handle = GetNativeWindow(control);
    // InvalidateRect with a null handle would redraw all windows on the screen, and PostMessageW
    // would post to the thread with no window.
    if (!handle) {
        return;
    }
    // The posted way returns at once and carries the control but not the area. The other marks
    // just the area, without erasing it first.
    if (when == YInvalidation::Posted) {
        PostMessageW(handle, kRepaintMessage, 0, reinterpret_cast<LPARAM>(&control));
    } else {
        const RECT area = ToRECT(windowArea);
        InvalidateRect(handle, &area, false);
    }
}

void YWindowSystemMSWindows::UpdateWindow(YControl& control)
{
    const MessageLoopCounter counter(*this);
    ::UpdateWindow(GetNativeWindow(control));
}

YDrawer& YWindowSystemMSWindows::GetWindowDrawer(YControl& window)
{
    YMSWindowsWindowDescriptor& descriptor = *FindDescriptor(window);
    // Sets the clip back to the whole buffer, so that a narrower one from earlier drawing does not
    // cut off what the caller draws. The window must have its descriptor already.
    descriptor.SetClipRect(descriptor.backBuffer.GetBounds());
    return descriptor;
}

void YWindowSystemMSWindows::CaptureWindowBitmap(YControl& control, YBitmap& picture)
{
    // Repaint and UpdateWindow bring the back buffer up to date before it is copied. Without a
    // descriptor the picture stays released.
    control.Repaint();
    control.UpdateWindow();
    picture.Release();
    if (const YMSWindowsWindowDescriptor* descriptor = FindDescriptor(control)) {
        picture.Assign(descriptor->backBuffer);
        // The row after the last one serves as the end pointer, so this relies on rows that follow
        // each other in memory from the top. Alpha is then made opaque, whatever painting left
        // there.
        for (YColor& pixel : std::span(picture.GetPixels(), picture.GetRow(picture.GetHeight()))) {
            pixel.alpha = 255;
        }
    }
}

// ---- Input

void YWindowSystemMSWindows::SetMouseCapture(YControl& control, bool captured)
{
    const MessageLoopCounter counter(*this);
    if (captured) {
        SetCapture(GetNativeWindow(control));
    } else {
        // Ends the capture of whichever window of this thread has it; the control is not looked
        // at.
        ReleaseCapture();
    }
}

void YWindowSystemMSWindows::SetCursor(YCursor& cursor)
{
    const MessageLoopCounter counter(*this);
    ::SetCursor(YWin32Cursor::Of(cursor).GetHandle());
}

YPoint YWindowSystemMSWindows::GetScreenCursorPos()
{
    POINT point{};
    ::GetCursorPos(&point);
    return {point.x, point.y};
}

YPoint YWindowSystemMSWindows::GetCursorPos(const YControl& control)
{
    POINT point{};
    ::GetCursorPos(&point);
    // With the client area's corner at 300,200 on the screen, a pointer at 310,250 gives 10,50.
    ScreenToClient(GetNativeWindow(control), &point);
    return {point.x, point.y};
}

void YWindowSystemMSWindows::SetCursorPos(YControl& control, YPoint windowPoint)
{
    const MessageLoopCounter counter(*this);
    // When the conversion fails, as for a control without a native window, the pointer stays where
    // it is.
    if (POINT point{windowPoint.x, windowPoint.y}; ClientToScreen(GetNativeWindow(control), &point)) {
        ::SetCursorPos(point.x, point.y);
    }
}

void YWindowSystemMSWindows::TrackMouseLeave(YControl& window, bool tracked)
{
    // A request lasts for one WM_MOUSELEAVE and has to be made again after it. Nothing is
    // cancelled when tracked is false.
    if (tracked) {
        TRACKMOUSEEVENT request{sizeof(TRACKMOUSEEVENT), TME_LEAVE, GetNativeWindow(window), 0};
        _TrackMouseEvent(&request);
    }
}

uint32_t YWindowSystemMSWindows::GetKeyModifiers()
{
    static constexpr std::pair<int, uint32_t> kModifiers[] = {{VK_LBUTTON, YMouseButton::Left},
        {VK_MBUTTON, YMouseButton::Middle}, {VK_RBUTTON, YMouseButton::Right}, {VK_CONTROL, YKey::Ctrl},
        {VK_MENU, YKey::Alt}, {VK_SHIFT, YKey::Shift}};

    uint32_t modifiers = 0;
    for (const auto& [key, modifier] : kModifiers) {
        // The top bit, which makes the value negative, says that the key is down now. The low bit
        // may tell of an earlier press and must not count. Ctrl held with the left button gives
        // YKey::Ctrl | YMouseButton::Left.
        modifiers |= GetAsyncKeyState(key) < 0 ? modifier : 0;
    }
    return modifiers;
}

void YWindowSystemMSWindows::SetTimer(YControl& control, int32_t milliseconds)
{
    const HWND handle = GetNativeWindow(control);
    // The control's address as id lets several controls of one window have timers side by side,
    // while setting one again for the same control replaces it.
    const auto id = reinterpret_cast<uintptr_t>(&control);
    // The handle is tested first, since SetTimer with a null one would start a timer that belongs
    // to no window. An interval of 0 or less starts nothing and so leads to KillTimer below, which
    // makes it the way to stop a timer.
    control.timerRunning = handle && milliseconds >= 1 && ::SetTimer(handle, id, milliseconds, nullptr);
    if (!control.timerRunning) {
        KillTimer(handle, id);
    }
}
