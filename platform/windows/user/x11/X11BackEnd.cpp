/*
 * Puts our windows on an X server and reports back what a window manager makes of them. Connect
 * finds a visual, Show creates a native window and records it in natives, and the later calls look
 * it up there, so they need a Show before them and no Hide in between. Requests are sent without
 * waiting for their effect. What became of a requested place is found out by CheckPlace, which
 * queues a Placed input in books if the outcome differs from what natives records.
 */
#include "windows/user/x11/X11BackEnd.h"

#include "windows/kernel/NativeText.h"
#include "windows/user/Books.h"
#include "windows/user/x11/X11Screen.h"

#include <utility>

#include <xcb/randr.h>
#include <xcb/render.h>
#include <xcb/xfixes.h>

namespace {

using namespace std::chrono_literals;

constexpr auto kWindowManagerDelay = 200ms; // until it has done what it was asked
// How often CheckPlace puts off its verdict: 25 further delays of 200 ms make 5 seconds.
constexpr int kBusyWindowManagerDelays = 25;
constexpr auto kFocusOfNewWindowDelay = 500ms; // Weston leaves it at the host's until it shows the new one

// With the last one, a drag is seen by each of our windows that it crosses.
constexpr uint32_t kWindowEvents = kX11PointerEvents | XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_KEY_RELEASE
    | XCB_EVENT_MASK_EXPOSURE | XCB_EVENT_MASK_VISIBILITY_CHANGE | XCB_EVENT_MASK_STRUCTURE_NOTIFY
    | XCB_EVENT_MASK_FOCUS_CHANGE | XCB_EVENT_MASK_OWNER_GRAB_BUTTON;

// Handles of foreign windows are their X ids in another type; HandleOf leads back.
xcb_window_t IdOf(HWND foreign) { return static_cast<xcb_window_t>(NumberOf(foreign)); }

// X refuses windows without width or height. The corner stays: an empty place at 10, 20 becomes
// 10, 20, 11, 21.
RECT AtLeastOnePixel(const RECT& place)
{
    return RectangleAt(CornerOf(place), std::max(WidthOf(place), 1), std::max(HeightOf(place), 1));
}

// Left, top, width and height, as requests and hints take them.
std::array<uint32_t, 4> ToWords(const RECT& place)
{
    // Negative coordinates keep their bit pattern, -5 becoming 0xFFFFFFFB, which the server reads
    // as signed again.
    const auto word = [](int value) { return static_cast<uint32_t>(value); };
    return {word(place.left), word(place.top), word(WidthOf(place)), word(HeightOf(place))};
}

// WM_NORMAL_HINTS: the user has chosen position and size, and they are those of the window itself.
std::vector<uint32_t> MakePlaceHints(const RECT& place, POINT leastSize)
{
    constexpr uint32_t kUserPosition = 1, kUserSize = 2, kLeastSize = 16, kGravity = 512;
    // Word 0 holds the flags, 1 to 4 the place, 5 and 6 the least size and 17 the gravity. The
    // words between remain 0 and no flag announces them.
    std::vector<uint32_t> hints(18);
    hints.front() = kUserPosition | kUserSize | kLeastSize | kGravity;
    std::ranges::copy(ToWords(place), hints.begin() + 1);
    hints[5] = std::max(leastSize.x, 1);
    hints[6] = std::max(leastSize.y, 1);
    hints.back() = XCB_GRAVITY_STATIC;
    return hints;
}

} // namespace

// Null when no visual fits; the connection then closes with its owner. The visual is looked up
// before the connection is moved away.
std::shared_ptr<X11BackEnd> X11BackEnd::Connect()
{
    auto connection = std::make_unique<X11Connection>();
    const X11Pictures::Visual visual = X11Pictures::FindVisual(*connection);
    return visual.id ? std::make_shared<X11BackEnd>(std::move(connection), visual) : nullptr;
}

// The helpers are built on the connection, which refers to what ownedConnection holds, so
// ownedConnection has to be declared before them in the class.
X11BackEnd::X11BackEnd(std::unique_ptr<X11Connection> opened, X11Pictures::Visual visual)
    : ownedConnection(std::move(opened))
    , connection(*ownedConnection)
    , keyboard(connection)
    , clipboard(connection)
    , drops(connection)
    , visual(visual)
    , colormap(xcb_generate_id(connection))
{
    xcb_create_colormap(connection, XCB_COLORMAP_ALLOC_NONE, colormap, connection.GetRoot(), visual.id);

    // Extensions serve only the version that was asked for.
    if (connection.Has(xcb_xfixes_id)) {
        const auto version =
            connection.Await(xcb_xfixes_query_version_reply, xcb_xfixes_query_version(connection, 4, 0));
        // Hiding the cursor came with version 4 of XFixes; MovePointer depends on this flag.
        // WatchOwner follows the version query because the server wants that one first.
        canHideCursor = version && version->major_version >= 4;
        clipboard.WatchOwner();
    }
    if (connection.Has(xcb_randr_id)) {
        connection.Await(xcb_randr_query_version_reply, xcb_randr_query_version(connection, 1, 5));
    }
    if (connection.Has(xcb_render_id)) {
        connection.Await(xcb_render_query_version_reply, xcb_render_query_version(connection, 0, 5));
    }
}

// ---- Our windows

bool X11BackEnd::Show(const Window& window)
{
    // The parent is the root for a top-level window, the host's window for an embedded one and our
    // own native window for a child. If that one is not shown, the id 0 makes the server refuse
    // the new window, and Show returns false.
    xcb_window_t parent = window.IsEmbedded() ? IdOf(window.parent) : connection.GetRoot();
    if (window.parent && !window.IsEmbedded()) {
        const Native* own = Find(window.parent);
        parent = own ? own->id : 0;
    }
    // Having a parent outweighs isMenu. Menus are created with override-redirect, so the window
    // manager leaves them alone, and the rest is left to its care.
    const Role role = window.parent ? Role::Child : window.isMenu ? Role::Menu : Role::Managed;
    const RECT place = AtLeastOnePixel(window.place);
    const xcb_window_t id = xcb_generate_id(connection);

    // With a visual, a border pixel and a colormap of its own it fits into a parent of any depth.
    const uint32_t values[] = {
        0, XCB_GRAVITY_NORTH_WEST, role == Role::Menu, kWindowEvents, colormap, cursor};
    // The values stand in the order of the mask's bits, not in that of the mask as written; a new
    // attribute has to be fitted in by its bit. The checked request waits for the answer, since a
    // host's window may have gone by now. Nothing has been recorded yet, so a failure leaves
    // natives untouched.
    const X11Reply<xcb_generic_error_t> error(xcb_request_check(connection,
        xcb_create_window_checked(connection, visual.depth, id, parent, place.left, place.top, WidthOf(place),
            HeightOf(place), 0, XCB_WINDOW_CLASS_INPUT_OUTPUT, visual.id,
            XCB_CW_BORDER_PIXEL | XCB_CW_BIT_GRAVITY | XCB_CW_OVERRIDE_REDIRECT | XCB_CW_EVENT_MASK
                | XCB_CW_COLORMAP | XCB_CW_CURSOR,
            values)));
    if (error || IsLost()) {
        return false;
    }
    // A graphics context needs a drawable of its depth, so it waits for the first window. It
    // outlives that window and serves the others, which share the visual's depth.
    if (!context) {
        context = xcb_generate_id(connection);
        xcb_create_gc(connection, context, id, 0, nullptr);
    }
    const auto now = X11Clock::now();
    // Keeps the address of the window, which must therefore stay where it is until Hide. The
    // vector may move its entries, so a pointer from Find does not outlast a Show or Hide.
    natives.push_back({&window, id, role, place, now + kWindowManagerDelay, now + kFocusOfNewWindowDelay});
    // A managed window appears when the window manager decides so. Until it counts as viewable,
    // CheckPlace reports no place for it.
    natives.back().isViewable = role != Role::Managed;
    if (role == Role::Child) {
        constexpr uint32_t kMapped = 1;
        const xcb_atom_t embedding = connection.GetAtom("_XEMBED_INFO");
        connection.SetWords(id, embedding, embedding, {0, kMapped});
    } else {
        IntroduceToWindowManager(natives.back());
    }
    // Title, hints and shape have to be there before the window is mapped, as that is when a
    // window manager reads them.
    Decorate(window);
    xcb_map_window(connection, id);
    connection.Synchronize();
    return true;
}

// Writes the properties by which a window manager decides on layer, frame and focus. Show calls it
// before mapping; menus need just the first few.
void X11BackEnd::IntroduceToWindowManager(const Native& native)
{
    const auto setAtoms = [&](const char* property, const std::vector<const char*>& names) {
        std::vector<uint32_t> atoms;
        for (const char* name : names) {
            atoms.push_back(connection.GetAtom(name));
        }
        connection.SetWords(native.id, connection.GetAtom(property), XCB_ATOM_ATOM, atoms);
    };
    // Looked up anew each time: hosts move editors between their windows.
    const HWND owner = native.window->owner;
    const Native* const own = Find(owner);
    // A foreign owner may be a window deep inside a host, which means nothing to the window
    // manager, so its top-level window is named instead.
    const xcb_window_t below = own ? own->id
        : IsForeign(owner)         ? X11Screen::GetTopLevel(connection, IdOf(owner))
                                   : XCB_NONE;
    if (below) {
        connection.SetWords(native.id, XCB_ATOM_WM_TRANSIENT_FOR, XCB_ATOM_WINDOW, {below});
    }
    if (native.role == Role::Menu) { // for compositors
        return setAtoms("_NET_WM_WINDOW_TYPE", {"_NET_WM_WINDOW_TYPE_POPUP_MENU"});
    }
    setAtoms("_NET_WM_WINDOW_TYPE", {"_NET_WM_WINDOW_TYPE_DIALOG"});
    // With this a click on the close button arrives as a message; without it the window manager
    // may cut the connection.
    setAtoms("WM_PROTOCOLS", {"WM_DELETE_WINDOW"});
    std::vector<const char*> states;
    // In front of a host's usual window it would hide the questions that the host asks.
    if (!below || X11Screen::HasState(connection, below, "_NET_WM_STATE_ABOVE")) {
        states.push_back("_NET_WM_STATE_ABOVE");
    }
    if (native.window->isTool) {
        states.push_back("_NET_WM_STATE_SKIP_TASKBAR");
    }
    // Before mapping, the states are simply written as a property. Once the window is mapped they
    // have to be requested through the root window, as EndMaximized does.
    setAtoms("_NET_WM_STATE", states);

    constexpr uint32_t kDecorationsGiven = 2, kInputGiven = 1;
    const xcb_atom_t motifHints = connection.GetAtom("_MOTIF_WM_HINTS");
    // The flag declares the third word valid, and its 0 asks for no decorations: the window draws
    // its own frame.
    connection.SetWords(native.id, motifHints, motifHints, {kDecorationsGiven, 0, 0, 0, 0});
    // The flag declares the second word valid, which says that the window wants the focus from the
    // window manager.
    connection.SetWords(
        native.id, XCB_ATOM_WM_HINTS, XCB_ATOM_WM_HINTS, {kInputGiven, true, 0, 0, 0, 0, 0, 0, 0});
    // Left out while there is no time yet, because a user time of 0 asks that the new window not
    // get the focus.
    if (lastUserTime) { // shows that the window does not steal the focus
        connection.SetWords(
            native.id, connection.GetAtom("_NET_WM_USER_TIME"), XCB_ATOM_CARDINAL, {lastUserTime});
    }
}

void X11BackEnd::Place(const Window& window)
{
    Native& native = *Find(window.handle);
    // The new place is recorded at once, before the server has acted on it, so a repeated request
    // ends here. Each place asked for is also kept in askedPlaces, by which CheckPlace tells a
    // late window manager from one that has decided otherwise.
    if (const RECT place = AtLeastOnePixel(window.place); place != std::exchange(native.place, place)) {
        native.placeSettlesAt = X11Clock::now() + kWindowManagerDelay;
        native.askedPlaces.push_back(place);
        native.patience = kBusyWindowManagerDelays;
        if (native.isMaximized) { // the window manager would refuse
            EndMaximized(window);
        }
        xcb_configure_window(connection, native.id,
            XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y | XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT,
            ToWords(place).data());
        xcb_flush(connection);
    }
}

// Compares where the window is with where it was last asked to be. Asked for A and then B, a
// window still at A is only late, and the check is put off. A place C that was never asked for is
// the will of the user or the window manager and is reported at once. When patience runs out, even
// A is accepted and reported.
void X11BackEnd::CheckPlace(Native& native)
{
    auto place = X11Screen::GetPlace(connection, native.id);
    if (place && native.role == Role::Child) {
        // The server's answer is on the screen, but a child's place is relative to its parent.
        // Taking over the recorded corner leaves just the size to compare.
        place = MovedTo(*place, CornerOf(native.place));
    }
    const bool lagsBehind =
        place && *place != native.place && std::ranges::count(native.askedPlaces, *place) > 0;
    if (lagsBehind && native.patience-- > 0) {
        native.placeSettlesAt = X11Clock::now() + kWindowManagerDelay;
        return;
    }
    // The matter is settled. Old requests are forgotten, or a later move by the user back to one
    // of those places would pass for lateness.
    native.isPlaceInDoubt = false;
    native.askedPlaces.clear();
    if (!place || !native.isViewable) {
        return;
    }
    // Stands before the condition, whose || could skip it; both records must be renewed even if
    // just one has changed.
    const bool wasMaximized = std::exchange(native.isMaximized, IsMaximized(native));
    if (*place != std::exchange(native.place, *place) || native.isMaximized != wasMaximized) {
        books.AddInput({.kind = Input::Kind::Placed,
            .window = native.window->handle,
            .place = *place,
            .isMaximized = native.isMaximized});
    }
}

// Some window managers take a window that covers its monitor for full screen, and then hold it there.
bool X11BackEnd::IsMaximized(const Native& native)
{
    // Maximised in one direction alone does not count: both halves must be set, unless the window
    // is in full screen.
    const auto has = [&](const char* state) { return X11Screen::HasState(connection, native.id, state); };
    return native.role == Role::Managed
        && (has("_NET_WM_STATE_FULLSCREEN")
            || (has("_NET_WM_STATE_MAXIMIZED_VERT") && has("_NET_WM_STATE_MAXIMIZED_HORZ")));
}

// Show calls this before mapping, and it serves for later changes too. The hints use the recorded
// place, which is at least one pixel in size, rather than that of the window.
void X11BackEnd::Decorate(const Window& window)
{
    const Native& native = *Find(window.handle);
    const xcb_window_t id = native.id;
    if (native.role == Role::Managed) {
        connection.SetWords(id, XCB_ATOM_WM_NORMAL_HINTS, XCB_ATOM_WM_SIZE_HINTS,
            MakePlaceHints(native.place, window.leastSize));
    }
    const std::string title = ToNativeText(window.title);
    // The title goes into the newer property and into the old one, for window managers that know
    // just WM_NAME.
    for (const xcb_atom_t property : {connection.GetAtom("_NET_WM_NAME"), xcb_atom_t{XCB_ATOM_WM_NAME}}) {
        connection.SetBytes(id, property, connection.GetAtom("UTF8_STRING"), title);
    }
    X11Pictures::SetShape(connection, id, window.shape);
    drops.Accept(id, window.acceptsFiles);
    xcb_flush(connection);
}

// A client cannot iconify itself; it asks the window manager through a message to the root. The
// way back is simply to map the window again.
void X11BackEnd::Minimize(const Window& window)
{
    const xcb_window_t id = Find(window.handle)->id;
    if (window.isMinimized) {
        constexpr uint32_t kIconic = 3;
        connection.Send(connection.GetRoot(), connection.MakeMessage(id, "WM_CHANGE_STATE", {kIconic}),
            XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY);
    } else {
        xcb_map_window(connection, id);
    }
    xcb_flush(connection);
}

// Only asks, and leaves isMaximized to CheckPlace, which reads the result later. One such message
// has room for two states, so the three take two messages.
void X11BackEnd::EndMaximized(const Window& window)
{
    const auto remove = [&](const std::vector<uint32_t>& states) {
        std::vector<uint32_t> words{0}; // stands for removing
        words.insert(words.end(), states.begin(), states.end());
        connection.Send(connection.GetRoot(),
            connection.MakeMessage(Find(window.handle)->id, "_NET_WM_STATE", words),
            XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY);
    };
    remove({connection.GetAtom("_NET_WM_STATE_FULLSCREEN")});
    remove({connection.GetAtom("_NET_WM_STATE_MAXIMIZED_VERT"),
        connection.GetAtom("_NET_WM_STATE_MAXIMIZED_HORZ")});
    xcb_flush(connection);
}

void X11BackEnd::Present(const Window& window, const RECT& area)
{
    X11Pictures::Put(connection, Find(window.handle)->id, context, visual.depth, *window.surface, area);
    xcb_flush(connection);
}

void X11BackEnd::Hide(const Window& window)
{
    // The id is copied first, as the entry it comes from is erased next. After that, Find no
    // longer returns the window for anything that still arrives for it.
    const xcb_window_t id = Find(window.handle)->id;
    std::erase_if(natives, [&](const Native& native) { return native.id == id; });
    for (xcb_window_t* holder : {&focused, &grabbing}) {
        if (*holder == id) {
            *holder = XCB_NONE;
        }
    }
    xcb_destroy_window(connection, id);
    // Comes after focused and grabbing are cleared, so that it does not work with the destroyed
    // window.
    UpdateGrab();
    connection.Synchronize(); // a host may destroy the parent next
}

X11BackEnd::Native* X11BackEnd::Find(xcb_window_t id)
{
    const auto found = std::ranges::find(natives, id, &Native::id);
    return found == natives.end() ? nullptr : &*found;
}

// Also null for foreign handles, which is how callers tell our windows from others.
X11BackEnd::Native* X11BackEnd::Find(HWND handle)
{
    const auto found =
        std::ranges::find(natives, handle, [](const Native& native) { return native.window->handle; });
    return found == natives.end() ? nullptr : &*found;
}

// ---- The pointer

void X11BackEnd::MovePointer(POINT position)
{
    const xcb_window_t root = connection.GetRoot();
    if (canHideCursor) { // Xwayland moves only a hidden one
        xcb_xfixes_hide_cursor(connection, root);
    }
    // Keeps the request's number with its target. Events carry the number of the last request the
    // server had handled, so those from before the move can be told apart.
    warp = {
        xcb_warp_pointer(connection, XCB_NONE, root, 0, 0, 0, 0, position.x, position.y).sequence, position};
    if (canHideCursor) {
        xcb_xfixes_show_cursor(connection, root);
    }
    xcb_flush(connection);
    // The stored state is corrected by hand, so whoever reads it before the next event gets the
    // new position.
    if (inputState) {
        inputState->pointer = position;
    }
}

void X11BackEnd::ShowCursor(const CursorPicture& picture)
{
    if (const xcb_cursor_t old = std::exchange(cursor, X11Pictures::CreateCursor(connection, picture))) {
        // May be freed while windows still show it: the server keeps the picture until the last of
        // them has changed. Show gives the new one to later windows.
        xcb_free_cursor(connection, old);
    }
    for (const Native& native : natives) {
        xcb_change_window_attributes(connection, native.id, XCB_CW_CURSOR, &cursor);
    }
    xcb_flush(connection); // a wait cursor comes before long work
}

// ---- The screen and other programs' windows

std::vector<MONITORINFO> X11BackEnd::GetMonitors() { return X11Screen::GetMonitors(connection); }

// A window of ours is returned itself, even deep inside a host; for anything else the answer is
// the top-level window.
HWND X11BackEnd::FindWindowAt(POINT point)
{
    const xcb_window_t id = X11Screen::FindInnermostWindow(connection, point);
    const Native* own = Find(id);
    return own ? own->window->handle : HandleOf(X11Screen::GetTopLevel(connection, id));
}

// Asks the server once and then answers from the entry's corner until that is emptied. Before the
// window is shown, the corner of its parent stands in for it; an unknown place counts as 0, 0.
POINT X11BackEnd::GetEmbeddedCorner(const Window& window)
{
    const auto ask = [&](xcb_window_t id) {
        return CornerOf(X11Screen::GetPlace(connection, id).value_or(RECT{}));
    };
    Native* native = Find(window.handle);
    if (native && !native->corner) {
        native->corner = ask(native->id);
    }
    return native ? *native->corner : ask(IdOf(window.parent));
}

// The distance from the outermost window around ours: ours at 108, 130 in one at 100, 100 gives 8,
// 30. It is zero while the window is not viewable.
POINT X11BackEnd::GetHostFrame(const Window& window)
{
    const xcb_window_t id = Find(window.handle)->id;
    if (!X11Screen::IsViewable(connection, id)) {
        return {};
    }
    const auto own = X11Screen::GetPlace(connection, id);
    const auto outermost = X11Screen::GetPlace(connection, X11Screen::GetOutermost(connection, id));
    return own && outermost ? CornerOf(*own) - CornerOf(*outermost) : POINT{};
}

std::optional<RECT> X11BackEnd::GetForeignPlace(HWND window)
{
    return X11Screen::GetPlace(connection, IdOf(window));
}

std::u16string X11BackEnd::GetForeignTitle(HWND window)
{
    return X11Screen::GetTitle(connection, IdOf(window));
}

HWND X11BackEnd::GetForeignTopLevel(HWND window)
{
    return HandleOf(X11Screen::GetTopLevel(connection, IdOf(window)));
}

bool X11BackEnd::IsForeignVisible(HWND window) { return X11Screen::IsShown(connection, IdOf(window)); }

void X11BackEnd::ResizeForeign(HWND window, int width, int height)
{
    const auto words = ToWords(AtLeastOnePixel({0, 0, width, height}));
    // The server expects values just for the bits in the mask, so the list starts at the third
    // word, the width.
    xcb_configure_window(
        connection, IdOf(window), XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, &words[2]);
    xcb_flush(connection);
}
