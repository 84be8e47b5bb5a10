#include "windows/user/Books.h"
#include "windows/user/x11/X11BackEnd.h"

#include <utility>

// The keyboard focus of X11BackEnd, and its grab of the pointer.

namespace {

// On its way between two of our windows, the focus may rest on one of the window manager.
constexpr std::chrono::milliseconds kFocusDelay{50};

} // namespace

void X11BackEnd::Focus(const Window* window)
{
    const Native* native = window ? Find(window->handle) : nullptr;
    const xcb_window_t id = native ? native->id : 0;
    const xcb_window_t before = std::exchange(focused, id);
    if (!id && !before) {
        return;
    }
    if (!before) {
        if (const xcb_window_t holder = connection.GetFocus(); !Find(holder)) {
            foreignFocus = holder;
        }
    }
    if (!native && Find(connection.GetFocus())) {
        xcb_set_input_focus(connection, XCB_INPUT_FOCUS_POINTER_ROOT,
            foreignFocus ? foreignFocus : xcb_window_t{XCB_INPUT_FOCUS_POINTER_ROOT}, XCB_CURRENT_TIME);
    }
    if (native && native->role != Role::Child && native->isViewable) {
        const uint32_t order = XCB_STACK_MODE_ABOVE;
        xcb_configure_window(connection, id, XCB_CONFIG_WINDOW_STACK_MODE, &order);
    }
    TakeFocus();
    UpdateGrab();
    xcb_flush(connection);
}

HWND X11BackEnd::GetForeignFocus()
{
    const xcb_window_t holder = connection.GetFocus();
    return Find(holder) ? nullptr : HandleOf(holder);
}

// A menu leaves the server's focus to the window that it came from, and gets the keys from there. A Wayland
// compositor gives none to a window that it does not manage, and takes back what that has taken.
xcb_window_t X11BackEnd::GetFocusHolder() const
{
    const auto focusedOne = std::ranges::find(natives, focused, &Native::id);
    if (focusedOne == natives.end() || focusedOne->role != Role::Menu) {
        return focused;
    }
    const Native* opener = nullptr;
    for (const Native& native : natives) {
        if (native.role != Role::Menu && native.isViewable
            && (!opener || native.window->focusRank > opener->window->focusRank)) {
            opener = &native;
        }
    }
    return opener ? opener->id : focused;
}

// A window that is not on the screen yet takes it when it arrives there.
void X11BackEnd::TakeFocus()
{
    if (const Native* native = Find(focused); native && native->isViewable) {
        xcb_set_input_focus(connection, XCB_INPUT_FOCUS_PARENT, GetFocusHolder(), XCB_CURRENT_TIME);
        DoubtFocus();
    }
}

void X11BackEnd::DoubtFocus() { focusCheckAt = X11Clock::now() + kFocusDelay; }

void X11BackEnd::CheckFocus()
{
    focusCheckAt.reset();
    const Native* wanted = Find(focused);
    if (wanted && !wanted->isViewable) {
        return;
    }
    // Hosts take the focus back during a click into the editor, and the release takes it again.
    if (isClickInHost) {
        isClickInHost = GetInputState().held & kMouseButtons;
        return DoubtFocus();
    }
    const Native* holder = Find(connection.GetFocus());
    if (wanted && holder != wanted && wanted->role == Role::Managed
        && X11Clock::now() < wanted->focusSettlesAt) {
        return DoubtFocus();
    }
    if ((holder ? holder->id : 0) != GetFocusHolder()) {
        books.AddInput({Input::Kind::Focus, holder ? holder->window->handle : nullptr});
    }
    UpdateGrab();
}

// Only a grab tells of a press outside. It lasts while a menu shows and one of our windows has the focus.
void X11BackEnd::UpdateGrab()
{
    const auto menu = std::ranges::find(natives, Role::Menu, &Native::role);
    if (menu == natives.end() || !focused) {
        if (std::exchange(grabbing, 0)) {
            xcb_ungrab_pointer(connection, XCB_CURRENT_TIME);
        }
    } else if (!grabbing) {
        const auto answer = connection.Await(xcb_grab_pointer_reply,
            xcb_grab_pointer(connection, true, menu->id, kX11PointerEvents, XCB_GRAB_MODE_ASYNC,
                XCB_GRAB_MODE_ASYNC, XCB_NONE, XCB_NONE, XCB_CURRENT_TIME));
        if (answer && answer->status == XCB_GRAB_STATUS_SUCCESS) {
            grabbing = menu->id;
        } else if (answer) { // another program holds it: the next check tries again
            DoubtFocus();
        }
    }
}
