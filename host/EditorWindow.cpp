/*
 * Gives a plug-in's editor a parent window on the X display and carries sizes between the two. The
 * constructor creates the window, opens the editor in it, takes over the editor's size and only
 * then maps it. After that the owner has to call Run again and again, which handles the server's
 * events and gives the editor its idle time.
 */
#include "host/EditorWindow.h"

#include <algorithm>
#include <utility>

#include <poll.h>

EditorWindow::EditorWindow(HostedPlugin& plugin)
    : plugin(plugin)
{
    if (connection.IsLost())
        throw std::runtime_error("There is no display to show the editor on.");

    window = xcb_generate_id(connection);
    // In the order of their mask bits, as xcb requires: background pixel before event mask.
    const uint32_t values[] = {
        connection.GetScreen().black_pixel, XCB_EVENT_MASK_STRUCTURE_NOTIFY | XCB_EVENT_MASK_KEY_PRESS};
    xcb_create_window(connection, XCB_COPY_FROM_PARENT, window, connection.GetRoot(), 0, 0, size.width,
        size.height, 0, XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT,
        XCB_CW_BACK_PIXEL | XCB_CW_EVENT_MASK, values);
    connection.SetBytes(window, XCB_ATOM_WM_NAME, XCB_ATOM_STRING, plugin.GetName());
    connection.SetWords(
        window, connection.GetAtom("WM_PROTOCOLS"), XCB_ATOM_ATOM, {connection.GetAtom("WM_DELETE_WINDOW")});
    // The server must know the window before the plug-in uses it, perhaps over another connection,
    // whose requests have no fixed order with these.
    connection.Synchronize();

    // Stores the size before asking for it, so the server's notice shows no change in OnResized
    // and isn't passed back to the plug-in. SetSize alone leaves the old size, and so the editor
    // hears of it.
    const auto follow = [this](EditorSize wanted) {
        size = wanted;
        SetSize(wanted);
    };
    if (!plugin.OpenEditor(window, follow))
        throw std::runtime_error("The plug-in shows no editor.");
    follow(plugin.GetEditorSize());
    xcb_map_window(connection, window);
    connection.Synchronize();
}

// The body runs before the members are destroyed, so the editor closes while the connection still
// exists.
EditorWindow::~EditorWindow() { plugin.CloseEditor(); }

bool EditorWindow::Run(std::chrono::milliseconds longest)
{
    // Requests still in the buffer would otherwise wait out the poll, and their events with them.
    xcb_flush(connection);
    pollfd server{xcb_get_file_descriptor(connection), POLLIN, 0};
    poll(&server, 1, static_cast<int>(longest.count()));

    bool staysOpen = true;
    while (const X11Event event{xcb_poll_for_event(connection)})
        staysOpen = HandleEvent(*event) && staysOpen;
    plugin.IdleEditor();
    return staysOpen && !connection.IsLost();
}

bool EditorWindow::HandleEvent(const xcb_generic_event_t& event)
{
    // The top bit only marks events that another client sent, such as a window manager's close
    // request.
    switch (event.response_type & 0x7F) {
    case XCB_CONFIGURE_NOTIFY: {
        const auto& change = reinterpret_cast<const xcb_configure_notify_event_t&>(event);
        // An event carries the number of the last request the server had processed. If the
        // no-operation in SetSize was 40, a notice with 39 tells of an older size and is dropped,
        // while 41 counts.
        if (event.full_sequence >= lastSizeRequest)
            OnResized({change.width, change.height});
        return true;
    }
    case XCB_KEY_PRESS:
        if (onKey)
            onKey(reinterpret_cast<const xcb_key_press_event_t&>(event).detail);
        return true;
    case XCB_CLIENT_MESSAGE:
        return reinterpret_cast<const xcb_client_message_event_t&>(event).data.data32[0]
            != connection.GetAtom("WM_DELETE_WINDOW");
    default: return true;
    }
}

// Where the interface has no call for it, hosts size the plug-in's window themselves.
void EditorWindow::OnResized(EditorSize newSize)
{
    // The new size is stored even if the plug-in declines it; then its window is sized from here.
    if (std::exchange(size, newSize) != newSize && !plugin.ResizeEditor(newSize))
        Configure(FindEditor(), newSize);
}

// Asks the server each time and takes the first child. Answers 0 without a child or a reply.
xcb_window_t EditorWindow::FindEditor() const
{
    const auto tree = connection.Await(xcb_query_tree_reply, xcb_query_tree(connection, window));
    return tree && tree->children_len > 0 ? *xcb_query_tree_children(tree.get()) : 0;
}

void EditorWindow::SetSize(EditorSize newSize)
{
    // Sent only for its sequence number, just ahead of the request that changes the size.
    lastSizeRequest = xcb_no_operation(connection).sequence;
    Configure(window, newSize);
}

void EditorWindow::Configure(xcb_window_t target, EditorSize newSize) const
{
    // X refuses a width or height of 0.
    const int values[] = {std::max(newSize.width, 1), std::max(newSize.height, 1)};
    xcb_configure_window(connection, target, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, values);
    xcb_flush(connection);
}

void EditorWindow::SendClick(int x, int y)
{
    xcb_button_press_event_t click{};
    click.detail = XCB_BUTTON_INDEX_1;
    click.root = connection.GetRoot();
    click.event = FindEditor();
    click.event_x = static_cast<int16_t>(x);
    click.event_y = static_cast<int16_t>(y);
    // The click is given in the editor's coordinates, but the event needs those of the root window
    // too. Without a reply, as when there is no editor window, no click is sent.
    const auto place = connection.Await(xcb_translate_coordinates_reply,
        xcb_translate_coordinates(connection, click.event, click.root, click.event_x, click.event_y));
    if (!place)
        return;
    click.root_x = place->dst_x;
    click.root_y = place->dst_y;
    for (const uint8_t type : {XCB_BUTTON_PRESS, XCB_BUTTON_RELEASE}) {
        click.response_type = type;
        connection.Send(click.event, click);
    }
}

// The server destroys the editor's window inside along with it. The destructor still calls
// CloseEditor afterwards.
void EditorWindow::DestroyWindow()
{
    xcb_destroy_window(connection, window);
    connection.Synchronize();
}
