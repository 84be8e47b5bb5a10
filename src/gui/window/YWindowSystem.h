#pragma once

#include "core/YObject.h"
#include "core/text/YString.h"
#include "gui/window/ControlTypes.h"

#include <optional>

class YAlphaMask;
class YBitmap;
class YControl;
class YCursor;
class YDrawer;
class YWindows;
enum class YModalValue : int32_t;

// The system's handle of a window, ours or the host's.
using YNativeWindow = void*;

struct YWindowCapabilities {
    bool reportsMouseLeave = false; // so a window that gets mouse input counts as entered
    bool resizesLive = false; // so a drag draws no outline
};

struct YWindowSystemDescription {
    int32_t version = 0;
    YString name;
    YString notice;
};

// Which input becomes events.
struct YInputKinds {
    bool mouse = true;
    bool keyboard = true;
};

// Whether an area is marked at once, or its control is repainted when the GUI thread comes to it.
enum class YInvalidation { Immediate, Posted };

// The one place where controls touch the windows of the system. Any control stands for its top-level window,
// unless it is named `window`; without a native window nothing happens. Rectangles hold their right column
// and bottom row, as everywhere.
class YWindowSystem : public YObject {
public:
    virtual YWindowCapabilities GetCapabilities() const = 0;
    virtual YWindowSystemDescription GetDescription() const = 0;
    virtual void Initialize(YWindows& holder) = 0; // the calling thread becomes the GUI thread

    // Of the monitor nearest to the point; without one, of the desktop.
    virtual YRect GetWorkArea(const std::optional<YPoint>& screenPoint = {}) = 0;
    virtual void SetInputEnabled(YInputKinds kinds) = 0;

    // ---- The life of a window

    virtual void CreateNativeWindow(
        YControl& window, const YString& title, YWindowKind kind, YPoint position, YSize size) = 0;
    virtual void DestroyNativeWindow(YControl& window) = 0;
    virtual void OnWindowRealized(YControl&) { }
    virtual void SetParentWindow(YControl& window, YControl* parent) = 0;
    virtual void SetHostWindow(YControl& window, YNativeWindow host) = 0; // null: a window of its own again
    virtual YNativeWindow GetNativeWindow(const YControl& control) = 0;
    virtual void SetWindowText(YControl& window) = 0; // to its caption

    // ---- Place and size, in the pixels of the screen

    virtual void SetPosition(YControl& window, YPoint position) = 0;
    virtual void SetSize(YControl& window, YSize size) = 0;
    virtual void SetRect(YControl& window, const YRect& rectangle) = 0;
    virtual void SetWindowRegion(YControl& window, const YAlphaMask& shape) = 0;
    virtual YRect GetWindowRect(const YControl& control) = 0;
    // The corner of another program's window of the same title, if that is what shows at the point.
    virtual std::optional<YPoint> FindNamesake(const YControl& window, YPoint screenPoint) = 0;
    virtual YSize GetHostFrame(const YControl& window) = 0; // at the left of an editor and above it
    virtual void Maximize(YControl& window) = 0;
    virtual void Restore(YControl& window) = 0;
    virtual void Minimize(YControl& window) = 0;
    virtual bool IsMaximized(const YControl& control) = 0;
    virtual bool IsMinimized(const YControl& control) = 0;

    // ---- Showing

    virtual bool IsVisible(const YControl& control) = 0;
    virtual void ShowWindow(YControl& window) = 0;
    virtual void HideWindow(YControl& window) = 0; // clicks are then ignored for a moment
    virtual void Activate(YControl& window) = 0;
    virtual bool IsActive(const YControl& window) = 0; // an editor together with the host's window around it
    virtual YControl* GetForegroundControl() = 0; // null when a foreign window is in front
    virtual YControl* GetWindowUnderPointer() = 0; // the upper one; null for a foreign one

    // ---- Loops. Each runs the posted events too, and no exception of a handler leaves it.

    // For long work under a window. Gives how many there were.
    virtual int32_t ProcessPendingMessages(const YControl* window = nullptr) = 0;

    // Until EndModal. The result is then in the window's GetModalResult(), unless the window was deleted
    // meanwhile, which ends the run too.
    virtual void RunModalLoop(YControl& window) = 0;
    virtual void EndModal(YControl& window, YModalValue result) = 0; // the first result stays
    virtual void RunMessageLoop() = 0; // until Quit
    virtual void Quit() = 0;
    virtual void SendForceExecuteEvents() = 0; // wakes the GUI thread, from any other

    // ---- Painting

    virtual void DrawFocusRect(YPoint position, YSize size) = 0; // a second call erases it
    virtual void InvalidateWindow(
        YControl& control, const YRect& windowArea, YInvalidation when = YInvalidation::Immediate) = 0;
    virtual void UpdateWindow(YControl& control) = 0; // paints what is invalid, now
    virtual YDrawer& GetWindowDrawer(YControl& window) = 0; // on the whole back buffer
    virtual void CaptureWindowBitmap(YControl& control, YBitmap& picture) = 0;

    // ---- Input

    virtual void SetMouseCapture(YControl& control, bool captured) = 0;
    virtual void SetCursor(YCursor& cursor) = 0;
    virtual YPoint GetScreenCursorPos() = 0;
    virtual YPoint GetCursorPos(const YControl& control) = 0; // in the pixels of its window
    virtual void SetCursorPos(YControl& control, YPoint windowPoint) = 0;
    virtual void TrackMouseLeave(YControl& window, bool tracked) = 0;
    virtual uint32_t GetKeyModifiers() = 0; // of YMouseButton and YKey

    // Calls this very control's OnTimer, and keeps its `timerRunning`. An interval below 1 stops it.
    virtual void SetTimer(YControl& control, int32_t milliseconds) = 0;
};
