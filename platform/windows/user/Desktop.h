#pragma once

#include "windows/user/User.h"

#include <functional>

// What the window functions need on Linux and Windows has no name for.
namespace Desktop {

// What the window thread is called in a debugger or a list of threads.
inline constexpr char kThreadName[] = "window thread";

// Makes the calling thread the window thread: of the MemoryDesktop while one exists, else of the X server
// that DISPLAY names. False when that does not answer, or when another thread is the window thread. That
// thread may call again at any time, which connects anew after the server was lost.
bool Connect();

// Forgets all windows, classes and waiting messages and closes the connection. Queued calls are dropped.
void Leave();

// From any thread: the window thread runs the call inside its next GetMessageW or PeekMessageW, ahead of all
// messages, and that then gives WM_NULL. Does not wait. False without a window thread.
bool QueueCall(std::function<void()> call);

// A menu appears past the window manager, and a press outside our windows takes the focus from it. Counts
// from the next showing on.
void MarkAsMenu(HWND window, bool isMenu);

// The smallest size that the user should be able to give a pop-up. A window manager may go below it all the
// same.
void SetLeastSize(HWND window, int width, int height);

// What lies at the left of an embedded window and above it: its host's bars and the title bar around them.
// Nothing yet before the host's window shows.
POINT GetHostFrame(HWND window);

} // namespace Desktop
