/*
 * Answers questions about monitors and windows by asking the X server each time; nothing is
 * remembered here between calls. Windows are found by walking the tree, upwards by parents for the
 * top-level window, the outermost one and the key listener, downwards for the one under a point.
 * IsManaged tells a program's own window from the frame around it, and both GetTopLevel and
 * IsShown rest on it. Any window may vanish between two requests, so a missing answer ends a walk
 * or counts as no. Where a step needs two answers, the first request is often sent before waiting
 * for the second, which saves a round trip.
 */
#include "windows/user/x11/X11Screen.h"

#include "windows/kernel/NativeText.h"

#include <xcb/randr.h>

namespace {

std::vector<RECT> GetMonitorAreas(X11Connection& connection)
{
    std::vector<RECT> areas;
    const auto answer = connection.Has(xcb_randr_id) ? connection.Await(xcb_randr_get_monitors_reply,
                            xcb_randr_get_monitors(connection, connection.GetRoot(), 1))
                                                     : nullptr;
    if (answer) {
        for (auto each = xcb_randr_get_monitors_monitors_iterator(answer.get()); each.rem > 0;
             xcb_randr_monitor_info_next(&each)) {
            const xcb_randr_monitor_info_t& monitor = *each.data;
            // The primary monitor goes to the front and the others keep their order: A, B, C with
            // B as primary become B, A, C.
            areas.insert(monitor.primary ? areas.begin() : areas.end(),
                RectangleAt({monitor.x, monitor.y}, monitor.width, monitor.height));
        }
    }
    // Without RandR, or with an answer that names no monitor, the whole screen counts as one, so
    // callers find at least one entry.
    if (areas.empty()) {
        areas.push_back(
            {0, 0, connection.GetScreen().width_in_pixels, connection.GetScreen().height_in_pixels});
    }
    return areas;
}

// Also while it is minimised or on another desktop. One that its program hid has no state, or a 0 as such. i3
// also gives a 0 to what it doesn't show, but leaves it in its frame.
bool IsManaged(X11Connection& connection, xcb_window_t window)
{
    const auto state = connection.GetProperty(window, connection.GetAtom("WM_STATE")).GetWords();
    // A state of 1 (normal) or 3 (iconic) settles it as managed, and a missing property as not.
    // Only a 0 needs the look at the parent below.
    if (state.empty() || state[0] != 0) {
        return !state.empty();
    }
    const auto tree = connection.Await(xcb_query_tree_reply, xcb_query_tree(connection, window));
    // With a 0 and no frame around it, the window has been withdrawn by its program.
    if (!tree || tree->parent == tree->root) {
        return false;
    }
    const auto frame = connection.Await(
        xcb_get_window_attributes_reply, xcb_get_window_attributes(connection, tree->parent));
    // Having a parent is not enough, as the window may be embedded in another. Override-redirect
    // on the parent is taken as the sign of a frame.
    return frame && frame->override_redirect;
}

// What panels leave free of all monitors together; empty without a window manager.
RECT GetWorkArea(X11Connection& connection)
{
    const auto read = [&](const char* name) {
        return connection.GetProperty(connection.GetRoot(), connection.GetAtom(name)).GetWords();
    };
    const auto desktop = read("_NET_CURRENT_DESKTOP");
    const auto areas = read("_NET_WORKAREA");
    // The property holds four numbers for each desktop, so those of desktop 2 start at 8 and the
    // list needs at least 12. A shorter list gives an empty area.
    const size_t first = desktop.empty() ? 0 : size_t{4} * desktop[0];
    if (first + 4 > areas.size()) {
        return {};
    }
    // Keeps the low 16 bits with their sign, so that 0xFFFFFF80 becomes -128.
    const auto number = [&](size_t index) { return static_cast<int16_t>(areas[first + index]); };
    return RectangleAt({number(0), number(1)}, number(2), number(3));
}

} // namespace

std::vector<MONITORINFO> X11Screen::GetMonitors(X11Connection& connection)
{
    const RECT workArea = GetWorkArea(connection);
    std::vector<MONITORINFO> monitors;
    for (const RECT& area : GetMonitorAreas(connection)) {
        const RECT free = Intersection(area, workArea);
        // The work area is one rectangle for all monitors. With two of 1920 by 1080 side by side
        // and a work area of 3840 by 1050 from y 30, each gets its own part starting at 30. Where
        // the two don't meet, or there is no work area, the full monitor is used.
        monitors.push_back({sizeof(MONITORINFO), area, IsEmpty(free) ? area : free});
    }
    return monitors;
}

std::optional<RECT> X11Screen::GetPlace(const X11Connection& connection, xcb_window_t window)
{
    // The geometry has a position relative to the parent only, which may be a frame, so the corner
    // is translated to the root instead. Both answers are awaited before either is tested, so none
    // stays behind in the queue.
    const auto askedCorner = xcb_translate_coordinates(connection, window, connection.GetRoot(), 0, 0);
    const auto size = connection.Await(xcb_get_geometry_reply, xcb_get_geometry(connection, window));
    const auto corner = connection.Await(xcb_translate_coordinates_reply, askedCorner);
    if (!size || !corner) {
        return std::nullopt;
    }
    return RectangleAt({corner->dst_x, corner->dst_y}, size->width, size->height);
}

std::u16string X11Screen::GetTitle(X11Connection& connection, xcb_window_t window)
{
    const X11Property title = connection.GetProperty(window, connection.GetAtom("_NET_WM_NAME"));
    // Only a missing _NET_WM_NAME leads to the older WM_NAME. One that exists but is empty has a
    // type and gives an empty title.
    return FromUtf8Text(title.type ? title.bytes : connection.GetProperty(window, XCB_ATOM_WM_NAME).bytes);
}

bool X11Screen::HasState(X11Connection& connection, xcb_window_t window, const char* state)
{
    const auto states = connection.GetProperty(window, connection.GetAtom("_NET_WM_STATE")).GetWords();
    return std::ranges::count(states, connection.GetAtom(state)) > 0;
}

bool X11Screen::IsViewable(const X11Connection& connection, xcb_window_t window)
{
    const auto attributes =
        connection.Await(xcb_get_window_attributes_reply, xcb_get_window_attributes(connection, window));
    return attributes && attributes->map_state == XCB_MAP_STATE_VIEWABLE;
}

bool X11Screen::IsShown(X11Connection& connection, xcb_window_t window)
{
    // A viewable window needs no further questions. A minimised one isn't viewable, so the state
    // of its top-level window decides.
    return IsViewable(connection, window) || IsManaged(connection, GetTopLevel(connection, window));
}

xcb_window_t X11Screen::GetTopLevel(X11Connection& connection, xcb_window_t window)
{
    for (;;) {
        // Sent ahead of the requests in IsManaged, so that its answer arrives along with theirs.
        const auto askedTree = xcb_query_tree(connection, window);
        const bool isManaged = IsManaged(connection, window);
        const auto tree = connection.Await(xcb_query_tree_reply, askedTree);
        // The root has no parent, so asking for the root gives none, as does a window that has
        // vanished.
        if (!tree || !tree->parent) {
            return XCB_NONE;
        }
        // From a button within a program's window within a frame, the walk stops at the program's
        // window, which is managed, and never gets to the frame. A menu that no window manager
        // handles is returned because it lies directly on the root.
        if (isManaged || tree->parent == tree->root) {
            return window;
        }
        window = tree->parent;
    }
}

xcb_window_t X11Screen::GetOutermost(const X11Connection& connection, xcb_window_t window)
{
    for (;;) {
        const auto tree = connection.Await(xcb_query_tree_reply, xcb_query_tree(connection, window));
        // If an answer fails on the way, the last window reached is returned, not none.
        if (!tree || !tree->parent || tree->parent == tree->root) {
            return window;
        }
        window = tree->parent;
    }
}

xcb_window_t X11Screen::FindKeyListener(const X11Connection& connection, xcb_window_t window)
{
    for (xcb_window_t each = window;;) {
        const auto askedTree = xcb_query_tree(connection, each);
        const auto attributes =
            connection.Await(xcb_get_window_attributes_reply, xcb_get_window_attributes(connection, each));
        const auto tree = connection.Await(xcb_query_tree_reply, askedTree);
        // The mask joins what all clients asked for, not only this one. It is tested before the
        // parent, so that a window directly on the root can still be the listener.
        if (attributes && attributes->all_event_masks & XCB_EVENT_MASK_KEY_PRESS) {
            return each;
        }
        if (!tree || !tree->parent || tree->parent == tree->root) {
            return window;
        }
        each = tree->parent;
    }
}

xcb_window_t X11Screen::FindInnermostWindow(const X11Connection& connection, POINT point)
{
    const xcb_window_t root = connection.GetRoot();
    for (xcb_window_t window = root;;) {
        // The point is always given relative to the root, so it needs no adjusting on the way
        // down. The child in the answer is the mapped one that contains the point; when there is
        // none, the window just asked is the innermost.
        const auto answer = connection.Await(xcb_translate_coordinates_reply,
            xcb_translate_coordinates(
                connection, root, window, static_cast<int16_t>(point.x), static_cast<int16_t>(point.y)));
        if (!answer || !answer->child) {
            return window;
        }
        window = answer->child;
    }
}
