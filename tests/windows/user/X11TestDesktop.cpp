/*
 * Drives real windows on a virtual X display so that tests can act as the user and as other
 * programs. Host windows, focus and pointer moves go out as xcb requests over the test's
 * connection, while buttons, the wheel and keys go through xdotool. Results come back as host key
 * events, screen pixels or the cursor image. Messages of the windows under test run only inside
 * WaitFor, so a test has to call it, or Settle, before it checks the effects of its input.
 */
#include "tests/windows/user/X11TestDesktop.h"

#include "windows/user/Books.h"
#include "windows/user/x11/X11Keyboard.h"
#include "windows/user/x11/X11Screen.h"

#include <poll.h>
#include <xcb/xfixes.h>

namespace {

using namespace std::chrono_literals;

// Only for handles from AddHost, whose number is the X window id itself; RequestClose has to look
// its window up by position instead.
xcb_window_t IdOf(HWND host) { return static_cast<xcb_window_t>(NumberOf(host)); }

void Dispatch()
{
    for (MSG message; PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
}

// Offers the back end an endless sleep (-1); a limit of 0 or more in return means that it still
// wants to wake up by itself. The books stay locked during the call.
bool HasDoubts()
{
    const BooksLock lock;
    return books.backEnd->LimitSleep(-1) >= 0;
}

std::string NameOf(int key)
{
    const std::map<int, std::string> names{{VK_SHIFT, "Shift_L"}, {VK_CONTROL, "Control_L"},
        {VK_MENU, "Alt_L"}, {VK_RETURN, "Return"}, {VK_BACK, "BackSpace"}, {VK_DELETE, "Delete"},
        {VK_LEFT, "Left"}, {VK_SPACE, "space"}, {VK_F1, "F1"},
        {VK_F4, "70"}}; // by its code: for the name, xdotool adds modifiers
    return names.contains(key) ? names.at(key) : std::string(1, static_cast<char>(std::tolower(key)));
}

} // namespace

X11TestDesktop::X11TestDesktop(VirtualDisplay::Manager manager, int depth)
    : display(manager, depth)
{
    const uint32_t repeat = XCB_AUTO_REPEAT_MODE_OFF; // or a slow machine would type more
    xcb_change_keyboard_control(connection, XCB_KB_AUTO_REPEAT_MODE, &repeat);
}

bool X11TestDesktop::WaitFor(const std::function<bool()>& condition)
{
    for (const auto limit = X11Clock::now() + 30s; X11Clock::now() < limit;) {
        // Messages go first, so that the condition sees their effects.
        Dispatch();
        if (condition()) {
            return true;
        }
        pollfd server{books.backEnd->GetDescriptor(), POLLIN, 0};
        // Wakes early if the server has sent something, and after 5 ms anyway, since a condition
        // may also change without it.
        poll(&server, 1, 5);
    }
    return false;
}

// A message may cause requests, which the window manager answers with new events.
void X11TestDesktop::Settle()
{
    for (int round = 0; round < 2; ++round) {
        WindowFromPoint({0, 0});
        display.Synchronize();
        WindowFromPoint({0, 0});
        // A held left button ends the wait even with doubts left. The lock is released between
        // checks, and running out of time is not reported.
        WaitFor([] { return !HasDoubts() || GetAsyncKeyState(VK_LBUTTON) < 0; });
    }
}

HWND X11TestDesktop::AddHost(const RECT& place, const std::string& title)
{
    const xcb_window_t id = xcb_generate_id(connection);
    // In the order of the mask bits: background, then events. Without the key events, TakeHostKeys
    // would find nothing.
    const uint32_t values[] = {0x606060, XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_KEY_RELEASE};
    xcb_create_window(connection, XCB_COPY_FROM_PARENT, id, connection.GetRoot(), place.left, place.top,
        WidthOf(place), HeightOf(place), 0, XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT,
        XCB_CW_BACK_PIXEL | XCB_CW_EVENT_MASK, values);
    connection.SetBytes(id, XCB_ATOM_WM_NAME, XCB_ATOM_STRING, title);
    std::vector<uint32_t> hints(18);
    hints.front() = 1 | 512; // the user's position, and a gravity
    hints.back() = XCB_GRAVITY_STATIC;
    connection.SetWords(id, XCB_ATOM_WM_NORMAL_HINTS, XCB_ATOM_WM_SIZE_HINTS, hints);
    xcb_map_window(connection, id);
    display.Synchronize();
    return HandleOf(id);
}

void X11TestDesktop::MoveHost(HWND host, POINT corner)
{
    // The server reads x, then y, which is the order of the fields in POINT.
    xcb_configure_window(connection, IdOf(host), XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y, &corner);
    display.Synchronize();
}

void X11TestDesktop::FocusHost(HWND host)
{
    // X refuses the focus for a window that isn't viewable, so the host must be mapped, as AddHost
    // leaves it.
    xcb_set_input_focus(connection, XCB_INPUT_FOCUS_PARENT, IdOf(host), XCB_CURRENT_TIME);
    display.Synchronize();
}

void X11TestDesktop::DestroyHost(HWND host)
{
    xcb_destroy_window(connection, IdOf(host));
    display.Synchronize();
}

std::vector<MemoryDesktop::HostKey> X11TestDesktop::TakeHostKeys()
{
    X11Keyboard keyboard(connection);
    std::vector<MemoryDesktop::HostKey> keys;
    // Empties the queue: events other than keys are dropped, and a second call returns only keys
    // that came later.
    while (const X11Event event = connection.TakeEvent()) {
        const auto& key = As<xcb_key_press_event_t>(*event);
        if (TypeOf(*event) == XCB_KEY_PRESS || TypeOf(*event) == XCB_KEY_RELEASE) {
            keys.push_back({keyboard.Press(key.detail, key.state).key, TypeOf(*event) == XCB_KEY_PRESS});
        }
    }
    return keys;
}

void X11TestDesktop::MovePointer(POINT position)
{
    xcb_warp_pointer(connection, XCB_NONE, connection.GetRoot(), 0, 0, 0, 0, position.x, position.y);
    connection.Synchronize();
}

// A window manager freezes the pointer for each press until it has looked at it.
void X11TestDesktop::SetButton(MouseButton button, bool isDown)
{
    // X counts buttons from 1, so value 0 becomes button 1.
    VirtualDisplay::RunXdotool(
        {isDown ? "mousedown" : "mouseup", std::to_string(static_cast<int>(button) + 1)});
    display.Synchronize();
}

void X11TestDesktop::TurnWheel(int notches)
{
    // X has no wheel events in the core protocol: a notch is a click of button 4 (up) or 5 (down),
    // so -3 gives three clicks of button 5.
    VirtualDisplay::RunXdotool(
        {"click", "--delay", "0", "--repeat", std::to_string(std::abs(notches)), notches > 0 ? "4" : "5"});
}

void X11TestDesktop::SetKey(int key, bool isDown)
{
    VirtualDisplay::RunXdotool({isDown ? "keydown" : "keyup", "--delay", "0", NameOf(key)});
}

void X11TestDesktop::RequestClose(HWND window)
{
    const xcb_window_t id = FindX11Window(window);
    // Asks as a window manager would, so the window itself decides whether it closes.
    connection.Send(id, connection.MakeMessage(id, "WM_PROTOCOLS", {connection.GetAtom("WM_DELETE_WINDOW")}));
    connection.Synchronize();
}

uint32_t X11TestDesktop::GetColor(POINT position)
{
    // Reads from the root, so the pixel is what the screen shows there, whichever window drew it.
    // The plane mask leaves out the top byte.
    const auto image = connection.Await(xcb_get_image_reply,
        xcb_get_image(connection, XCB_IMAGE_FORMAT_Z_PIXMAP, connection.GetRoot(), position.x, position.y, 1,
            1, 0xFFFFFF));
    return *reinterpret_cast<const uint32_t*>(xcb_get_image_data(image.get()));
}

std::vector<uint32_t> X11TestDesktop::GetCursorPixels()
{
    // XFixes demands that a client negotiates the version before its other requests.
    connection.Await(xcb_xfixes_query_version_reply, xcb_xfixes_query_version(connection, 4, 0));
    const auto shown =
        connection.Await(xcb_xfixes_get_cursor_image_reply, xcb_xfixes_get_cursor_image(connection));
    const uint32_t* pixels = xcb_xfixes_get_cursor_image_cursor_image(shown.get());
    // Copies the pixels, since they lie inside the reply, which is freed on return.
    return {pixels, pixels + shown->width * shown->height};
}

xcb_window_t X11TestDesktop::FindX11Window(HWND window)
{
    RECT place{};
    GetWindowRect(window, &place);
    // For a window from x 100 to 300 this looks at x 200. The search goes by position, not by
    // handle.
    return X11Screen::FindInnermostWindow(
        connection, {(place.left + place.right) / 2, (place.top + place.bottom) / 2});
}
