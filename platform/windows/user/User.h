#pragma once

#include "windows/graphics/Graphics.h"
#include "windows/user/Messages.h"

// The window functions of Windows that the system calls. They work between Desktop::Connect and
// Desktop::Leave, for the thread that connected; any thread may post, invalidate and ask. A change holds when
// its call returns, and the messages it causes have been sent by then. What fails answers 0 or null, also for
// a dead handle.
//
// Windows have no frame. The handle of a host's window is the pointer that the host gave, as it is.

using HWND = HANDLE;
using HMONITOR = HANDLE;
using HDROP = HANDLE;
using HCURSOR = HICON;
using WPARAM = uintptr_t;
using LPARAM = intptr_t;
using LRESULT = intptr_t;
using WNDPROC = LRESULT (*)(HWND window, uint32_t message, WPARAM wParam, LPARAM lParam);

uint32_t GetCurrentThreadId();

// ---- Classes

inline constexpr uint32_t CS_VREDRAW = 0x01;
inline constexpr uint32_t CS_HREDRAW = 0x02;
inline constexpr uint32_t CS_DBLCLKS = 0x08;
inline constexpr uint32_t CS_PARENTDC = 0x80;

struct WNDCLASSEXW {
    uint32_t cbSize;
    uint32_t style; // every class behaves as with all four styles above
    WNDPROC lpfnWndProc;
    HANDLE hInstance;
    HBRUSH hbrBackground;
    const char16_t* lpszClassName;
};

uint16_t RegisterClassExW(const WNDCLASSEXW* windowClass);
int UnregisterClassW(const char16_t* name, HANDLE instance);

// ---- Windows

inline constexpr uint32_t WS_MAXIMIZEBOX = 0x00010000;
inline constexpr uint32_t WS_MINIMIZEBOX = 0x00020000;
inline constexpr uint32_t WS_SYSMENU = 0x00080000;
inline constexpr uint32_t WS_CLIPSIBLINGS = 0x04000000;
inline constexpr uint32_t WS_CHILD = 0x40000000;
inline constexpr uint32_t WS_POPUP = 0x80000000;
inline constexpr uint32_t WS_EX_TOPMOST = 0x08;
inline constexpr uint32_t WS_EX_TOOLWINDOW = 0x80; // not in the taskbar

// Starts hidden. The parent alone, not the style, tells a child from a pop-up.
HWND CreateWindowExW(uint32_t extendedStyle, const char16_t* className, const char16_t* title, uint32_t style,
    int x, int y, int width, int height, HWND parent, HANDLE menu, HANDLE instance, void* parameter);
int DestroyWindow(HWND window);
int IsWindow(HWND window); // one of ours that lives

inline constexpr int GWLP_WNDPROC = -4;
inline constexpr int GWLP_HWNDPARENT = -8;
inline constexpr int GWL_STYLE = -16;
inline constexpr int GWLP_USERDATA = -21;

// A pop-up may have another one that is shown, or a host's window, as GWLP_HWNDPARENT, from its next showing
// on: it stays above the top-level window around that and is minimised with it. Only without one is it above
// all others.
intptr_t GetWindowLongPtrW(HWND window, int index); // 0 for foreign windows
intptr_t SetWindowLongPtrW(HWND window, int index, intptr_t value);

HWND SetParent(HWND window, HWND parent); // a window inside a host's stays at 0, 0 of it
HWND GetParent(HWND window);

int SetWindowTextW(HWND window, const char16_t* title);
int GetWindowTextW(HWND window, char16_t* title, int units); // also of foreign windows

inline constexpr int SW_HIDE = 0;
inline constexpr int SW_MINIMIZE = 6;
inline constexpr int SW_RESTORE = 9;

// Showing gives a pop-up the focus, but not a child; hiding passes the focus on to the window that had it
// last. A child is on the screen, or gone from it, when the call returns. Answers whether it was visible
// before.
int ShowWindow(HWND window, int command);
// Not when its host destroyed it or the display was lost. A foreign window counts as visible until its
// program hides it, also while it is minimised or on another desktop.
int IsWindowVisible(HWND window);
int IsIconic(HWND window);
int IsZoomed(HWND window); // the window manager has maximised it; SW_RESTORE takes that back

inline constexpr uint32_t SWP_NOSIZE = 0x01;
inline constexpr uint32_t SWP_NOMOVE = 0x02;
inline constexpr uint32_t SWP_NOZORDER = 0x04;
inline constexpr uint32_t SWP_NOACTIVATE = 0x10;

// Neither changes the order of windows or the focus. A new size sends WM_SIZE and invalidates everything. Of
// a host's window only the size is set.
int SetWindowPos(HWND window, HWND after, int x, int y, int width, int height, uint32_t flags);
int MoveWindow(HWND window, int x, int y, int width, int height, int repaint);
int SetWindowRgn(HWND window, HRGN region, int redraw); // takes the region over; null removes the shape

int GetWindowRect(HWND window, RECT* rectangle); // on the screen
int ScreenToClient(HWND window, POINT* point);
int ClientToScreen(HWND window, POINT* point);
HWND WindowFromPoint(POINT point); // one of ours, or a foreign top-level window

// ---- Monitors

inline constexpr uint32_t MONITOR_DEFAULTTONEAREST = 2;
inline constexpr uint32_t SPI_GETWORKAREA = 0x30;

struct MONITORINFO {
    uint32_t cbSize;
    RECT rcMonitor;
    RECT rcWork;
};

HMONITOR MonitorFromPoint(POINT point, uint32_t flags);
int GetMonitorInfoW(HMONITOR monitor, MONITORINFO* info);
int SystemParametersInfoW(uint32_t action, uint32_t, void* rectangle, uint32_t); // of the primary monitor

// ---- Messages

struct MSG {
    HWND hwnd;
    uint32_t message;
    WPARAM wParam;
    LPARAM lParam;
};

inline constexpr uint32_t PM_REMOVE = 1;

// Both take the next message of any window and kind: queued calls (Desktop.h), then posted messages, WM_QUIT,
// input, WM_PAINT, WM_TIMER. A flood of moves starves neither of the last two.
int GetMessageW(MSG* message, HWND, uint32_t, uint32_t); // waits; 0 for WM_QUIT and without a connection
int PeekMessageW(MSG* message, HWND, uint32_t, uint32_t, uint32_t remove);
int TranslateMessage(const MSG* message); // posts the WM_CHAR of a key
LRESULT DispatchMessageW(const MSG* message);

// Alt+F4 sends WM_CLOSE. A key of an embedded window that arrives here, and all of its characters too, goes
// on to the host with its release.
LRESULT DefWindowProcW(HWND window, uint32_t message, WPARAM wParam, LPARAM lParam);

int PostMessageW(HWND window, uint32_t message, WPARAM wParam, LPARAM lParam);
int PostThreadMessageW(uint32_t thread, uint32_t message, WPARAM wParam, LPARAM lParam);
void PostQuitMessage(int exitCode);

// The same id restarts the timer. At most one tick waits, and killing removes it.
uintptr_t SetTimer(HWND window, uintptr_t id, uint32_t milliseconds, void* callback);
int KillTimer(HWND window, uintptr_t id);

// ---- Painting

struct PAINTSTRUCT {
    HDC hdc;
    RECT rcPaint;
};

int InvalidateRect(HWND window, const RECT* rectangle, int erase); // null: all of it
int GetUpdateRect(HWND window, RECT* rectangle, int erase);
int UpdateWindow(HWND window); // sends WM_PAINT now, when something is invalid

// Validates. The context is clipped to what was invalid, which may be less than `rcPaint` around it.
HDC BeginPaint(HWND window, PAINTSTRUCT* paint);
int EndPaint(HWND window, const PAINTSTRUCT* paint);

// ---- Focus

// A press gives its window the focus before it is delivered. Once a foreign window has the focus, these two
// take it back only while the pointer is in one of ours; an embedded window gets it only after the user has
// come to it. Hidden windows get none.
HWND SetFocus(HWND window); // answers the window that had it
int SetForegroundWindow(HWND window);
HWND GetFocus();
HWND GetForegroundWindow(); // for an embedded window, the host's top-level one

inline constexpr uint32_t GA_ROOT = 2;

HWND GetAncestor(HWND window, uint32_t kind); // GA_ROOT: the top-level window around it, also a host's

// ---- Pointer and keys

HWND SetCapture(HWND window);
int ReleaseCapture();
HWND GetCapture();

inline constexpr uint32_t TME_LEAVE = 2;

struct TRACKMOUSEEVENT {
    uint32_t cbSize;
    uint32_t dwFlags;
    HWND hwndTrack;
    uint32_t dwHoverTime;
};

int _TrackMouseEvent(TRACKMOUSEEVENT* request); // one WM_MOUSELEAVE, never during a capture

// While an input message is handled, these tell how things stood right after its event.
int GetCursorPos(POINT* point);
int16_t GetAsyncKeyState(int key); // negative while it is down; knows the buttons, Shift, Ctrl and Alt
int SetCursorPos(int x, int y); // moves from before are dropped

void SetCursor(HCURSOR cursor); // null: the desktop's own
int DestroyCursor(HCURSOR cursor);

// ---- Dropped files

void DragAcceptFiles(HWND window, int accept);

// Index 0xFFFFFFFF answers the number of files, a null buffer the length of a name.
uint32_t DragQueryFileW(HDROP drop, uint32_t index, char16_t* path, uint32_t units);
void DragFinish(HDROP drop);
