/*
 * Declares the window system that maps operations on a YControl to its native window and receives
 * that window's messages. Public calls come from the GUI and go out through the handle in the
 * control's descriptor; messages come in through the static YWindowProc and the private handlers.
 * Both directions share the two call counters, which tell the procedure whether it was entered in
 * the middle of such a call. Initialize has to precede the rest, as it sets the thread id by which
 * the counters are chosen.
 */
#pragma once

#include "gui/window/YWindowSystem.h"
#include "windows/user/User.h"

#include <atomic>

class YMSWindowsWindowDescriptor;
class YWin32DC;
struct YSystemEvent;
enum class YEventType : int32_t;

// The window system on the window functions of Windows. Its loops stand in MessageLoops.cpp, and what turns
// messages into events in WindowProcedure.cpp.
class YWindowSystemMSWindows final : public YWindowSystem {
public:
    ~YWindowSystemMSWindows() override;

    YWindowCapabilities GetCapabilities() const override;
    YWindowSystemDescription GetDescription() const override;
    void Initialize(YWindows& holder) override;
    YRect GetWorkArea(const std::optional<YPoint>& screenPoint) override;
    // Merely stores the kinds; no native window is changed by it.
    void SetInputEnabled(YInputKinds kinds) override { input = kinds; }

    void CreateNativeWindow(
        YControl& window, const YString& title, YWindowKind kind, YPoint position, YSize size) override;
    void DestroyNativeWindow(YControl& window) override;
    // CreateNativeWindow tells the window manager no least size, so a new window's is told here.
    void OnWindowRealized(YControl& window) override { TellLeastSize(window); }
    void SetParentWindow(YControl& window, YControl* parent) override;
    void SetHostWindow(YControl& window, YNativeWindow host) override;
    // Null when the control's root has no descriptor.
    YNativeWindow GetNativeWindow(const YControl& control) override;
    void SetWindowText(YControl& window) override;

    void SetPosition(YControl& window, YPoint position) override;
    void SetSize(YControl& window, YSize size) override;
    void SetRect(YControl& window, const YRect& rectangle) override;
    void SetWindowRegion(YControl& window, const YAlphaMask& shape) override;
    YRect GetWindowRect(const YControl& control) override;
    std::optional<YPoint> FindNamesake(const YControl& window, YPoint screenPoint) override;
    YSize GetHostFrame(const YControl& window) override;
    void Maximize(YControl& window) override;
    void Restore(YControl& window) override;
    void Minimize(YControl& window) override;
    bool IsMaximized(const YControl& control) override;
    bool IsMinimized(const YControl& control) override;

    bool IsVisible(const YControl& control) override;
    void ShowWindow(YControl& window) override;
    void HideWindow(YControl& window) override;
    void Activate(YControl& window) override;
    bool IsActive(const YControl& window) override;
    YControl* GetForegroundControl() override;
    YControl* GetWindowUnderPointer() override;

    int32_t ProcessPendingMessages(const YControl* window) override;
    void RunModalLoop(YControl& window) override;
    void EndModal(YControl& window, YModalValue result) override;
    void RunMessageLoop() override;
    void Quit() override;
    void SendForceExecuteEvents() override;

    void DrawFocusRect(YPoint position, YSize size) override;
    void InvalidateWindow(YControl& control, const YRect& windowArea, YInvalidation when) override;
    void UpdateWindow(YControl& control) override;
    // The reference is to the window's descriptor, so it must not be used after
    // DestroyNativeWindow. The native window has to exist when this is called.
    YDrawer& GetWindowDrawer(YControl& window) override;
    void CaptureWindowBitmap(YControl& control, YBitmap& picture) override;

    void SetMouseCapture(YControl& control, bool captured) override;
    void SetCursor(YCursor& cursor) override;
    YPoint GetScreenCursorPos() override;
    YPoint GetCursorPos(const YControl& control) override;
    void SetCursorPos(YControl& control, YPoint windowPoint) override;
    void TrackMouseLeave(YControl& window, bool tracked) override;
    uint32_t GetKeyModifiers() override;
    void SetTimer(YControl& control, int32_t milliseconds) override;

private:
    // Our own messages.
    static constexpr uint32_t kEndModalMessage = WM_USER; // only wakes: each run has its own mark
    // Numbers from WM_USER up are left by Windows to each window class, so these have their
    // meaning only for windows that run YWindowProc. They must stay distinct from one another.
    static constexpr uint32_t kWakeUpMessage = WM_USER + 1;
    static constexpr uint32_t kRepaintMessage = WM_USER + 2; // lParam: the control
    // Posted by ShowWindow when another thread calls it. It needs no parameters, since the handle
    // already tells which window is meant.
    static constexpr uint32_t kShowMessage = WM_USER + 3;

    // Counts a loop or a call for its scope. While the GUI thread is inside one, the window procedure leaves
    // the posted events for later; while another thread is, it handles nothing.
    class MessageLoopCounter {
    public:
        // The counter is picked once and kept as a reference, so the destructor lowers the very
        // one that was raised. An object must therefore end on the scope that made it, before the
        // window system is gone.
        explicit MessageLoopCounter(YWindowSystemMSWindows& system)
            : count(system.IsGUIThread() ? system.ownCalls : system.foreignCalls)
        {
            ++count;
        }
        // A copy would lower the count a second time without having raised it.
        MessageLoopCounter(const MessageLoopCounter&) = delete;
        MessageLoopCounter& operator=(const MessageLoopCounter&) = delete;
        ~MessageLoopCounter() { --count; }

    private:
        std::atomic<int32_t>& count;
    };

    class ModalRun;

    static YMSWindowsWindowDescriptor* FindDescriptor(const YControl& control);
    static YControl* FindControl(HWND handle); // null for a foreign window
    // Meaningful only after Initialize, which stores the calling thread's id.
    bool IsGUIThread() const { return GetCurrentThreadId() == guiThreadId; }
    // Null leaves the window without an owner.
    HWND FindNativeOwner(const YControl& window);
    // For Maximize and Restore, in screen coordinates.
    void MoveOver(YControl& window, const YRect& screenRect);
    void TellLeastSize(const YControl& window); // to the window manager
    bool EndRunsOf(YControl& window, YModalValue result); // false when it has none
    static void HideAnswered(ModalRun* innermost);

    // Static because Windows calls it through a plain function pointer. FindControl compares a
    // window's procedure with this address to tell our windows from foreign ones.
    static LRESULT YWindowProc(HWND handle, uint32_t kind, WPARAM wParam, LPARAM lParam);
    LRESULT HandleMessage(YControl& window, const MSG& message);
    LRESULT HandleKey(YControl& window, const MSG& message, YEventType type);
    LRESULT HandleMouse(YControl& window, const MSG& message, YEventType type);
    bool ProcessMouseMessage(YControl& window, const YSystemEvent& event);
    bool AreClicksIgnored();
    void HandleFocusGain(YControl& window);
    void HandleFocusLoss(YControl& window, HWND receiver);
    void HandleSize(YControl& window, const MSG& message);
    void HandleClose(YControl& window);
    void HandlePaint(YControl& window, HWND handle);
    void PaintWindow(YControl& window, const YRect& area, YWin32DC& context);
    void UpdateHeldKeys();

    uint32_t guiThreadId = 0;
    // Holds this object's address in hexadecimal, so two window systems in one process do not
    // register the same class. The destructor needs it again to unregister.
    YString className;
    YInputKinds input;
    std::optional<uint32_t> hidingTime; // while clicks are ignored after it
    // Changed by the GUI thread alone, through MessageLoopCounter. It has the same atomic type as
    // foreignCalls so that one reference can stand for either.
    std::atomic<int32_t> ownCalls = 0;
    // Raised and lowered by several threads, possibly at once, hence atomic.
    std::atomic<int32_t> foreignCalls = 0;
    ModalRun* innermostRun = nullptr;
};
