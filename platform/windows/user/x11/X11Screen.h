#pragma once

#include "windows/user/BackEnd.h"
#include "windows/user/x11/X11Connection.h"

// Questions about the screen and about any program's windows. Each takes a round trip or more.
namespace X11Screen {

std::vector<MONITORINFO> GetMonitors(X11Connection& connection);

std::optional<RECT> GetPlace(const X11Connection& connection, xcb_window_t window); // on the screen
std::u16string GetTitle(X11Connection& connection, xcb_window_t window);

// By the full name, as _NET_WM_STATE has it.
bool HasState(X11Connection& connection, xcb_window_t window, const char* state);

// Whether all windows around it are mapped, too.
bool IsViewable(const X11Connection& connection, xcb_window_t window);

// Whether its program shows it, be it minimised, rolled up or on another desktop.
bool IsShown(X11Connection& connection, xcb_window_t window);

// The program's own window, not the frame that a window manager puts around it.
xcb_window_t GetTopLevel(X11Connection& connection, xcb_window_t window);

// The frame itself, or what else lies directly on the desktop.
xcb_window_t GetOutermost(const X11Connection& connection, xcb_window_t window);

// The window itself or the nearest one around it that asks for keys; without any, the window itself.
xcb_window_t FindKeyListener(const X11Connection& connection, xcb_window_t window);

xcb_window_t FindInnermostWindow(const X11Connection& connection, POINT point);

} // namespace X11Screen
