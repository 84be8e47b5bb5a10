/*
 * Turns the native messages of a window into calls on its control. YWindowProc finds the control
 * in the window's user data, turns some messages away, and runs HandleMessage under a guard;
 * events posted meanwhile may run right after it. Mouse and key messages become a YSystemEvent for
 * DispatchEvent, while focus, size, close and paint have handlers of their own. A handler may
 * destroy the window it works on, so steps that follow such a call first ask a YControlWatch.
 * HeldKeys is brought up to date before a key or mouse event is dispatched.
 */
#include "core/YException.h"
#include "core/files/Paths.h"
#include "core/text/YStringList.h"
#include "gfx/YWin32DC.h"
#include "gui/window/YControl.h"
#include "gui/window/YGUIThread.h"
#include "gui/window/YMSWindowsWindowDescriptor.h"
#include "gui/window/YSystemEvent.h"
#include "gui/window/YWindowFrame.h"
#include "gui/window/YWindowSystemMSWindows.h"

#include <string>

namespace {

LRESULT HandleByDefault(const MSG& message)
{
    return DefWindowProcW(message.hwnd, message.message, message.wParam, message.lParam);
}

// A message that carries an address may outlive its control.
YControl* FindByAddress(YControl& control, uintptr_t address)
{
    // The address is compared as a number and not dereferenced, so one whose control is gone
    // simply finds nothing.
    if (reinterpret_cast<uintptr_t>(&control) == address) {
        return &control;
    }
    for (YControl* child : control.children) {
        if (YControl* found = FindByAddress(*child, address)) {
            return found;
        }
    }
    return nullptr;
}

std::optional<YEventType> GetMouseEventType(uint32_t message)
{
    using enum YEventType;
    static constexpr std::pair<uint32_t, YEventType> kTypes[] = {{WM_MOUSEMOVE, MouseMove},
        {WM_MOUSEWHEEL, MouseWheel}, {WM_LBUTTONDOWN, LeftDown}, {WM_RBUTTONDOWN, RightDown},
        {WM_MBUTTONDOWN, MiddleDown}, {WM_LBUTTONUP, LeftUp}, {WM_RBUTTONUP, RightUp},
        {WM_MBUTTONUP, MiddleUp}, {WM_LBUTTONDBLCLK, LeftDoubleClick}, {WM_RBUTTONDBLCLK, RightDoubleClick},
        {WM_MBUTTONDBLCLK, MiddleDoubleClick}};

    for (const auto& [cause, type] : kTypes) {
        if (cause == message) {
            return type;
        }
    }
    // No value tells HandleMessage to go on with its switch.
    return std::nullopt;
}

// Expects one of the three double clicks: whatever is neither left nor right yields MiddleDown.
YEventType GetPressOf(YEventType doubleClick)
{
    using enum YEventType;
    return doubleClick == LeftDoubleClick ? LeftDown
        : doubleClick == RightDoubleClick ? RightDown
                                          : MiddleDown;
}

uint32_t GetMouseModifiers(WPARAM state)
{
    static constexpr std::pair<uint32_t, uint32_t> kModifiers[] = {{MK_LBUTTON, YMouseButton::Left},
        {MK_MBUTTON, YMouseButton::Middle}, {MK_RBUTTON, YMouseButton::Right}, {MK_CONTROL, YKey::Ctrl},
        {MK_SHIFT, YKey::Shift}};

    // The MK_ bits of a mouse message do not include Alt, so its state is asked for. A negative
    // result has the top bit set, which means that the key is down.
    uint32_t modifiers = GetAsyncKeyState(VK_MENU) < 0 ? uint32_t{YKey::Alt} : 0;
    for (const auto& [bit, modifier] : kModifiers) {
        modifiers |= state & bit ? modifier : 0;
    }
    return modifiers;
}

// Some hosts' mixers take the focus from whatever opens above them.
bool IsMixerUnderPointer()
{
    POINT pointer{};
    GetCursorPos(&pointer);
    char16_t title[256];
    // Without a window or a title the length is 0, and an empty title contains no "mixer".
    const int length = GetWindowTextW(WindowFromPoint(pointer), title, std::size(title));
    return YString::CopyFromUnits(title, length).FindNoCase("mixer") >= 0;
}

// Menus and whatever else closes without the focus are none.
bool HasOpenDialog(const YControl& window)
{
    const YControl* open = window.FindOpenOwnedWindow();
    // Goes on through windows that close on focus loss, so a dialog that was opened from a menu is
    // still found.
    while (open && open->closeOnFocusLoss) {
        open = open->FindOpenOwnedWindow();
    }
    return open != nullptr;
}

void ClampSizing(const YControl& window, RECT& proposed)
{
    // Keeps the start and moves the end. With start 100, end 700, minimal 299 and maximal 499, the
    // distance of 600 is cut to 500 and the end becomes 600; if not resizable, it is 300 and the
    // end 400. The minimum wins over a smaller maximum. The 64 bits let a maximum of INT32_MAX
    // take the + 1.
    const auto clamp = [](int32_t start, int32_t& end, int64_t minimal, int64_t maximal, bool resizable) {
        const int64_t largest = (resizable ? maximal : minimal) + 1;
        end = static_cast<int32_t>(start + std::max(minimal + 1, std::min(largest, int64_t{end} - start)));
    };
    clamp(proposed.left, proposed.right, window.minimalSize.x, window.maximalSize.x, window.resizableX);
    clamp(proposed.top, proposed.bottom, window.minimalSize.y, window.maximalSize.y, window.resizableY);
}

YStringList TakeDroppedFiles(HDROP drop)
{
    constexpr uint32_t kCount = 0xFFFFFFFF;

    // Takes over the drop handle: it is released on every way out, also when an exception leaves
    // the loop.
    const std::unique_ptr<void, decltype(&DragFinish)> finish(drop, DragFinish);
    YStringList files;
    for (uint32_t i = 0, count = DragQueryFileW(drop, kCount, nullptr, 0); i < count; ++i) {
        // The length that is returned without a buffer leaves out the terminating zero, hence the
        // + 1.
        std::u16string path(DragQueryFileW(drop, i, nullptr, 0) + 1, u'\0');
        const uint32_t length = DragQueryFileW(drop, i, path.data(), static_cast<uint32_t>(path.size()));
        if (length == 0) {
            break;
        }
        files.Add(NormalizePath(YString::CopyFromUnits(path.data(), static_cast<int>(length))));
    }
    return files;
}

} // namespace

LRESULT YWindowSystemMSWindows::YWindowProc(HWND handle, uint32_t kind, WPARAM wParam, LPARAM lParam)
{
    const MSG message{handle, kind, wParam, lParam};
    auto* window = reinterpret_cast<YControl*>(GetWindowLongPtrW(handle, GWLP_USERDATA));
    // Windows sends messages before a control has been stored in the user data; those get the
    // default treatment.
    if (!window) {
        return HandleByDefault(message);
    }
    // A paint that is refused stays invalid, and so comes again.
    YWindowSystemMSWindows& system = FindDescriptor(*window)->system;
    // For WM_ERASEBKGND the 1 means that the background is done, so nothing is erased before
    // PaintWindow copies its buffer. For WM_NCHITTEST it is HTCLIENT, which makes the whole window
    // client area.
    if (system.foreignCalls > 0 || kind == WM_DESTROY || kind == WM_ERASEBKGND || kind == WM_NCHITTEST) {
        return 1;
    }

    LRESULT result = 0;
    // The result is assigned only once HandleMessage returns, so a handler that is broken off
    // leaves 0.
    RunGuarded("YWindowProc (messages)", [&] { result = system.HandleMessage(*window, message); });
    // The handler may have destroyed the window, so from here on only the system, the kind and the
    // result are used.
    if (system.ownCalls == 0) {
        YGUIThread::ExecuteEvents();
    } else if (kind == WM_SETFOCUS || kind == WM_KILLFOCUS || kind == WM_CAPTURECHANGED || kind == WM_CLOSE) {
        // These may be sent from inside a loop's wait, which would then sleep on what their handlers posted.
        system.SendForceExecuteEvents();
    }
    return result;
}

LRESULT YWindowSystemMSWindows::HandleMessage(YControl& window, const MSG& message)
{
    if (const std::optional<YEventType> type = GetMouseEventType(message.message)) {
        return HandleMouse(window, message, *type);
    }
    switch (message.message) {
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN: return HandleKey(window, message, YEventType::KeyDown);
    case WM_KEYUP:
    case WM_SYSKEYUP: return HandleKey(window, message, YEventType::KeyUp);
    case WM_CHAR: return HandleKey(window, message, YEventType::Character);
    case WM_MOUSELEAVE:
        // With mouse input switched off the message is swallowed.
        if (input.mouse) {
            window.OnMouseLeave();
        }
        return 0;
    case WM_CAPTURECHANGED: window.OnCaptureLost(); return 0;
    case WM_DROPFILES:
        return window.ProcessDroppedFiles(TakeDroppedFiles(reinterpret_cast<HDROP>(message.wParam)))
            ? 0
            : HandleByDefault(message);
    case WM_SETFOCUS: HandleFocusGain(window); return 0;
    case WM_KILLFOCUS: HandleFocusLoss(window, reinterpret_cast<HWND>(message.wParam)); return 0;
    case WM_SIZE: HandleSize(window, message); return 0;
    case WM_SIZING: ClampSizing(window, *reinterpret_cast<RECT*>(message.lParam)); return 0;
    case WM_CLOSE: HandleClose(window); return 0;
    case WM_PAINT: HandlePaint(window, message.hwnd); return 0;
    case WM_TIMER:
        // The timer's id is the address of its control. A WM_TIMER that was already queued still
        // arrives after the timer was stopped, hence the look at timerRunning.
        if (YControl* control = FindByAddress(window, message.wParam); control && control->timerRunning) {
            control->OnTimer();
        }
        return 0;
    case kRepaintMessage:
        // Here the address comes in lParam, not in wParam as for a timer.
        if (YControl* control = FindByAddress(window, message.lParam)) {
            control->Repaint();
        }
        return 0;
    case kShowMessage: ShowWindow(window); return 0;
    default: return HandleByDefault(message);
    }
}

// ---- Keys

LRESULT YWindowSystemMSWindows::HandleKey(YControl& window, const MSG& message, YEventType type)
{
    // Stands before the test of input.keyboard, so that HeldKeys stays right even while keys are
    // refused.
    UpdateHeldKeys();
    if (!input.keyboard) {
        return 0;
    }
    // While no window of ours has the focus, hosts still send keys to the editor, also under a dialog.
    YControl* const blocking = GetFocus() ? nullptr : window.GetBlockingWindow();
    YControl& target = blocking ? *blocking : window;
    const YPoint pointer = GetCursorPos(target);
    YSystemEvent event{.type = type, .x = pointer.x, .y = pointer.y, .modifiers = GetKeyModifiers()};
    // WM_CHAR carries a UTF-16 unit, the other messages a virtual key code, so one of the two
    // fields is filled.
    if (type == YEventType::Character) {
        event.character = LOWORD(message.wParam);
    } else {
        event.key = static_cast<YKeyCode>(message.wParam);
    }
    // What nobody handles goes to Windows, which makes Alt+F4 and the like work.
    return target.DispatchEvent(event) ? 1 : HandleByDefault(message);
}

// Without the focus we would not hear of a key's release, and it would count as held for ever.
void YWindowSystemMSWindows::UpdateHeldKeys()
{
    // The mouse buttons are masked out, since GetKeyModifiers reports them along with the keys.
    HeldKeys = GetFocus() ? GetKeyModifiers() & ~uint32_t{YMouseButton::Any} : 0;
}

// ---- The mouse

LRESULT YWindowSystemMSWindows::HandleMouse(YControl& window, const MSG& message, YEventType type)
{
    // Position and modifiers are those of the moment when the message was made. The macros keep
    // the sign, as a captured mouse may be left of or above the client area.
    YSystemEvent event{.type = type,
        .x = GET_X_LPARAM(message.lParam),
        .y = GET_Y_LPARAM(message.lParam),
        .modifiers = GetMouseModifiers(message.wParam)};
    const auto takeCurrentState = [&] {
        const YPoint pointer = GetCursorPos(window);
        event.x = pointer.x;
        event.y = pointer.y;
        event.modifiers = GetKeyModifiers();
    };
    if (type == YEventType::MouseWheel) {
        event.wheelDelta = GET_WHEEL_DELTA_WPARAM(message.wParam);
        takeCurrentState(); // its own position is on the screen
    }

    const YControlWatch watch(&window);
    const bool handled = ProcessMouseMessage(window, event);
    // A double click that nobody takes is repeated as a plain press. Two quick clicks arrive as
    // down, up, double click, up; a control that knows only presses then gets down, up, down, up.
    if (handled || !event.IsDoubleClick() || !watch) {
        return handled;
    }
    event.type = GetPressOf(type);
    // The first attempt may have taken time, so the repeated press gets the present position and
    // modifiers.
    takeCurrentState();
    return ProcessMouseMessage(window, event);
}

bool YWindowSystemMSWindows::ProcessMouseMessage(YControl& window, const YSystemEvent& event)
{
    // A refused message still updates the cursor, which would otherwise keep the shape of an
    // earlier state.
    if (!input.mouse || window.GetBlockingWindow()) {
        window.UpdateCursor();
        return false;
    }
    // While the window lacks the focus, a press activates it and then goes on to the control.
    // Moves, wheel turns and releases do so only with activateOnClick; otherwise they pass if the
    // window is active and are dropped if not. A control with inputWhileInactive gets its events
    // without all this.
    if (!window.frame->isFocused && !window.FindControlAt({event.x, event.y}).inputWhileInactive) {
        if (event.IsPress() || event.IsDoubleClick() || window.activateOnClick) {
            const YControlWatch watch(&window);
            window.Activate();
            if (!watch) {
                // Counts as handled, so that HandleMouse does not go on with a window that is
                // gone.
                return true;
            }
        } else if (!IsActive(window)) {
            window.UpdateCursor();
            return false;
        }
    }
    UpdateHeldKeys();
    // Moves pass even while clicks are ignored. An ignored click counts as handled, so an ignored
    // double click is not repeated as a press.
    return (event.type != YEventType::MouseMove && AreClicksIgnored()) || window.DispatchEvent(event);
}

// The click that closes a menu must not act on what lies behind it.
bool YWindowSystemMSWindows::AreClicksIgnored()
{
    constexpr uint32_t kMilliseconds = 100;

    // With a hidingTime of 5000, a click at 5099 is ignored and one at 5100 acts again. The
    // expired time is dropped, so later calls need no comparison.
    if (hidingTime && timeGetTime() - *hidingTime >= kMilliseconds) {
        hidingTime.reset();
    }
    return hidingTime.has_value();
}

// ---- The focus

void YWindowSystemMSWindows::HandleFocusGain(YControl& window)
{
    UpdateHeldKeys();
    const YControlWatch watch(&window);
    window.Activate();
    // Activating may destroy the window or show that another one blocks it; in both cases it is
    // not told of the focus.
    if (watch && !window.GetBlockingWindow()) {
        window.DispatchEvent({.type = YEventType::WindowFocus, .gained = true});
    }
}

void YWindowSystemMSWindows::HandleFocusLoss(YControl& window, HWND receiver)
{
    // The releases of held keys will go to the window that gets the focus, so none may count as
    // held here.
    HeldKeys = 0;
    // A window that would close on this loss takes the focus back if the pointer is over a mixer.
    if (window.frame->isOpen && window.closeOnFocusLoss && IsMixerUnderPointer()) {
        window.Activate();
    } else {
        window.DispatchEvent({.type = YEventType::WindowFocus, .otherWindow = FindControl(receiver)});
    }
}

// ---- Size and end

void YWindowSystemMSWindows::HandleSize(YControl& window, const MSG& message)
{
    // A minimized window reports a size of 0 by 0, which must not reach the layout.
    if (message.wParam == SIZE_MINIMIZED) {
        return;
    }
    bool& maximized = FindDescriptor(window)->maximized;
    // A collapsed window is left out of the comparison and so keeps its flag.
    if (maximized && !window.collapsed && GetWindowRect(window) != YControl::GetScreenWorkArea(&window)) {
        maximized = false; // the window manager gave it another place
    }
    window.ApplyWindowSize({LOWORD(message.lParam), HIWORD(message.lParam)});
}

void YWindowSystemMSWindows::HandleClose(YControl& window)
{
    if (HasOpenDialog(window)) {
        return window.Activate(); // which shows the dialog
    }
    const YControlWatch watch(&window);
    // QueryClose may destroy the window, so the watch is asked before EndRunsOf touches it. If
    // that ended a modal run, CancelWindow is not called as well.
    if (window.QueryClose() && watch && !EndRunsOf(window, YModalValue::None)) {
        window.CancelWindow();
    }
}

// ---- Painting

void YWindowSystemMSWindows::HandlePaint(YControl& window, HWND handle)
{
    if (RECT invalid; !GetUpdateRect(handle, &invalid, false)) {
        return;
    }
    // Repeated at each paint, so a change of acceptsDroppedFiles takes effect with the next one.
    DragAcceptFiles(handle, window.acceptsDroppedFiles);
    PAINTSTRUCT paint{};
    // The context belongs to BeginPaint and EndPaint, so the wrapper must not delete it.
    YWin32DC context(BeginPaint(handle, &paint), YHandleOwner::Other);
    // The guard makes sure that EndPaint, which must follow each BeginPaint, is reached after a
    // failure too.
    RunGuarded("YWindowProc (messages)", [&] { PaintWindow(window, FromRECT(paint.rcPaint), context); });
    EndPaint(handle, &paint);
}

void YWindowSystemMSWindows::PaintWindow(YControl& window, const YRect& area, YWin32DC& context)
{
    const YSize size = window.GetEffectiveSize();
    if (area.IsEmpty() || size.x < 1 || size.y < 1) {
        return;
    }
    YBitmap& backBuffer = FindDescriptor(window)->backBuffer;
    // A resized buffer has lost its picture, so everything is drawn anew; otherwise RenderDirty
    // would fill in the dirty parts alone.
    if (backBuffer.GetSize() != size) {
        backBuffer.SetSize(size, YBitmapMemory::System);
        window.InvalidateRendererAll();
    }
    // Has a guard of its own: if rendering fails, the buffer is still copied to the window.
    RunGuarded("YWindowSystemMSWindows::PaintWindow", [&] {
        window.CollectDirtyRects();
        window.RenderDirty();
    });

    YWin32DC source;
    source.InitCompatibleWith(context);
    source.SelectObject(*backBuffer.GetSystemBitmap());
    const RestoreGDIObject restore(source, *backBuffer.GetSystemBitmap());
    // Buffer and window share their coordinates, so the invalid area is copied from the same
    // place.
    context.BitBlt(area, source, {area.left, area.top});
}
