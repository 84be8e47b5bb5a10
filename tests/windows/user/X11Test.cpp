/*
 * Runs the window layer against a virtual X server and plays the programs around it: hosts, window
 * managers, clipboard owners, drag sources and keyboards. A test acts either through the Windows
 * calls or, as another program, over the test desktop's own X connection. It then settles the
 * desktop, which dispatches what has arrived, and compares the logged lines, pixels or properties
 * with what it expects. The fixture gives most tests one host with one editor inside; tests that
 * need another depth, a window manager or no server at all build their own surroundings.
 */
#include "tests/ScratchFolder.h"
#include "tests/windows/user/LoggedWindows.h"
#include "tests/windows/user/X11TestDesktop.h"

#include "windows/kernel/NativeText.h"
#include "windows/user/Window.h"
#include "windows/user/x11/X11Screen.h"

#include <gtest/gtest.h>

#include <cstring>
#include <fstream>
#include <sstream>
#include <thread>

// What only an X server has: other programs, their protocols, and ways to fail.

namespace {

// As GetColor gives it, 0xRRGGBB. A COLORREF has its bytes the other way round, so the same number
// given to windows.color is blue.
constexpr uint32_t kRed = 0xFF0000;
// Key codes name places on the keyboard, not symbols: a test below gives the space bar's code
// other symbols.
constexpr xcb_keycode_t kSpaceCode = 65;
constexpr xcb_keycode_t kLetterACode = 38;

// The bytes are stored exactly as given, so a text format needs its closing zero from the caller.
// The block isn't freed here, because SetClipboardData hands it over to the clipboard.
void Copy(uint32_t format, std::string_view bytes)
{
    const HANDLE memory = GlobalAlloc(GMEM_MOVEABLE, bytes.size());
    std::memcpy(GlobalLock(memory), bytes.data(), bytes.size());
    OpenClipboard(nullptr);
    EmptyClipboard();
    SetClipboardData(format, memory);
    CloseClipboard();
}

// No value means that the format couldn't be had, which differs from empty contents. GlobalSize
// decides the length, so zeros inside and at the end are kept and count in comparisons.
std::optional<std::string> Paste(uint32_t format)
{
    std::optional<std::string> bytes;
    OpenClipboard(nullptr);
    if (const HANDLE memory = GetClipboardData(format)) {
        bytes.emplace(static_cast<const char*>(GlobalLock(memory)), GlobalSize(memory));
    }
    CloseClipboard();
    return bytes;
}

// Gives the bytes of CF_UNICODETEXT as Copy wants them and Paste returns them. For example, u"old"
// becomes 3 * 2 + 2 = 8 bytes.
std::string WithClosingZero(std::u16string_view text)
{
    const std::string bytes(reinterpret_cast<const char*>(text.data()), text.size() * sizeof(char16_t));
    return bytes + std::string(sizeof(char16_t), '\0');
}

template <typename Text> Text Repeat(const Text& text, int count)
{
    Text repeated;
    while (count-- > 0) {
        repeated += text;
    }
    return repeated;
}

// Another program whose text is on the clipboard. It has it in no other format.
class TextOwner {
public:
    // The clipboard is claimed before the thread starts. From then on the thread alone uses the
    // connection, so no lock is needed.
    explicit TextOwner(std::string text)
        : text(std::move(text))
    {
        xcb_set_selection_owner(
            connection, connection.CreateUnseenWindow(), connection.GetAtom("CLIPBOARD"), XCB_CURRENT_TIME);
        connection.Synchronize();
        thread = std::jthread([this](const std::stop_token& end) { Run(end); });
    }

private:
    void Run(const std::stop_token& end)
    {
        // Waits at most 10 ms for an event, so that a request to stop is noticed even when nobody
        // asks for the text.
        while (!end.stop_requested()) {
            const auto limit = X11Clock::now() + std::chrono::milliseconds(10);
            const X11Event event = connection.AwaitNewEvent(limit);
            if (event && TypeOf(*event) == XCB_SELECTION_REQUEST) {
                Answer(As<xcb_selection_request_event_t>(*event));
            }
        }
    }

    void Answer(const xcb_selection_request_event_t& request)
    {
        // A request for another format, TARGETS included, is answered with property 0, which means
        // a refusal. The asking program then needn't wait for its time limit.
        const bool isText = request.target == connection.GetAtom("UTF8_STRING");
        if (isText) {
            connection.SetBytes(request.requestor, request.property, request.target, text);
        }
        // Goes out after the property is set, since the requestor reads the property as soon as it
        // gets this event.
        connection.Send(request.requestor,
            xcb_selection_notify_event_t{XCB_SELECTION_NOTIFY, 0, 0, request.time, request.requestor,
                request.selection, request.target, isText ? request.property : 0});
    }

    const std::string text;
    X11Connection connection;
    // Declared last and so destroyed first: the thread is stopped and joined while the connection
    // and the text that it uses still exist.
    std::jthread thread;
};

// The host covers 100,100 to 400,300 of the screen and the editor its upper left 200 by 100
// pixels. The editor's point 10,10 is therefore 110,110 on the screen.
class X11 : public testing::Test {
protected:
    // Drops the lines that showing the editor has logged, so that a test compares just what it has
    // caused itself.
    X11()
    {
        desktop.Settle();
        windows.Take({});
    }

    // Lines that match none of the words are gone afterwards too. ADeadKeyOfANewLayoutComposes
    // relies on it: the key down 32 of its first space must not turn up in its next comparison.
    Lines Settle(const Lines& words)
    {
        desktop.Settle();
        return windows.Take(words);
    }

    // Dispatches nothing, so the click waits in the queue until the test settles or waits.
    // ASilentOwnerIsGivenUpAndInputWaitsMeanwhile needs that.
    void ClickEditor()
    {
        VirtualDisplay::RunXdotool({"mousemove", "110", "110", "mousedown", "1", "mouseup", "1"});
    }

    xcb_window_t GetClipboardOwner()
    {
        return other
            .Await(xcb_get_selection_owner_reply, xcb_get_selection_owner(other, other.GetAtom("CLIPBOARD")))
            ->owner;
    }

    // xclip runs as a child while messages are dispatched, because this thread has to answer its
    // request; waiting without dispatching would block both. The shell gets target and file as $0
    // and $1, so neither needs quoting. A target that is refused leaves the file empty and gives
    // an empty string.
    std::string PasteWithXclip(const std::string& target)
    {
        ChildProgram xclip({"sh", "-c", "xclip -selection clipboard -o -t \"$0\" > \"$1\"", target, file});
        EXPECT_TRUE(desktop.WaitFor([&] { return xclip.HasEnded(); }));
        return (std::ostringstream() << std::ifstream(file).rdbuf()).str();
    }

    void CopyWithXclip(const std::string& target, const std::string& bytes)
    {
        std::ofstream(file) << bytes;
        copier.reset();
        // An unseen window takes the clipboard first, so that a change of owner can be told from
        // whatever was there before. Otherwise the wait could end before xclip has claimed
        // anything.
        const xcb_window_t placeholder = other.CreateUnseenWindow();
        xcb_set_selection_owner(other, placeholder, other.GetAtom("CLIPBOARD"), XCB_CURRENT_TIME);
        other.Synchronize();
        // With -quiet xclip stays in the foreground, so copier holds the very process that owns
        // the clipboard, and resetting it takes the owner away.
        copier.emplace(
            std::vector<std::string>{"xclip", "-quiet", "-selection", "clipboard", "-t", target, file});
        EXPECT_TRUE(desktop.WaitFor([&] { return GetClipboardOwner() != placeholder; }));
    }

    // As when the last editor is closed, perhaps with its host.
    void EndProgram()
    {
        // Emptying the clipboard after leaving makes sure that what a later Paste finds hasn't
        // merely stayed in this process's memory.
        Desktop::Leave();
        OpenClipboard(nullptr);
        EmptyClipboard();
        CloseClipboard();
    }

    // Throws away the events of other types that come before the wanted one, so a test must await
    // events in the order in which they arrive. When none comes, the exception fails the test
    // before an empty event is read.
    template <typename Event> Event AwaitEvent(int type)
    {
        X11Event event;
        const auto arrived = [&] {
            while ((event = other.TakeEvent()) && TypeOf(*event) != type) { }
            return event != nullptr;
        };
        return desktop.WaitFor(arrived) ? As<Event>(*event) : throw std::runtime_error("no answer");
    }

    ScratchFolder folder;
    // Set before the desktop is made, so that the clipboard file lands in the scratch folder and
    // not in the user's own runtime folder.
    EnvironmentVariable login{"XDG_RUNTIME_DIR", folder.path};
    std::string file = folder.path / "clipboard";
    X11TestDesktop desktop;
    X11Connection& other = desktop.connection;
    // Declared after the desktop and so destroyed before it: the program is let go while its
    // server still exists.
    std::optional<ChildProgram> copier;
    LoggedWindows windows;
    HWND host = desktop.AddHost({100, 100, 400, 300}, "Host");
    HWND editor = windows.Show(u"editor", {0, 0, 200, 100}, host);
    // Looked up once, so it holds just while the editor stays shown: hiding takes the window off
    // the server.
    xcb_window_t editorId = desktop.FindX11Window(editor);
};

TEST(X11Display, ConnectingFailsWithoutAServer)
{
    // An empty name, one that can't be read as a display, and a well-formed one with no server
    // behind it.
    for (const char* name : {"", "nonsense", ":59999"}) {
        const EnvironmentVariable display("DISPLAY", name);
        EXPECT_FALSE(Desktop::Connect()) << name;
    }
    // unsetenv has nothing that would undo it. This object exists so that DISPLAY gets its earlier
    // value back when the test ends.
    const EnvironmentVariable restored("DISPLAY", "");
    unsetenv("DISPLAY");
    EXPECT_FALSE(Desktop::Connect());
    EXPECT_FALSE(PostMessageW(nullptr, WM_USER, 0, 0));
}

// GetColor gives the raw pixel value at these depths. Blue fills the lowest bits: 5 of them at
// depth 16, which makes 0x1F, and 10 at depth 30, which makes 0x3FF. The two points lie in the
// editor and in the dialog, so a window inside a host and a top-level one are both checked.
TEST(X11Display, AScreenOfAnyDepthShowsOurColours)
{
    const struct {
        int depth;
        uint32_t blue;
    } cases[] = {{16, 0x1F}, {30, 0x3FF}};
    for (const auto& [depth, blue] : cases) {
        X11TestDesktop desktop(VirtualDisplay::Manager::None, depth);
        LoggedWindows windows;
        windows.color = 0xFF0000;
        const HWND host = desktop.AddHost({100, 100, 400, 300}, "Host");
        windows.Show(u"editor", {0, 0, 200, 100}, host);
        windows.Show(u"dialog", {500, 400, 600, 450});
        for (const POINT inside : {POINT{110, 110}, {510, 410}}) {
            EXPECT_TRUE(desktop.WaitFor([&] { return desktop.GetColor(inside) == blue; })) << depth;
        }
    }
}

TEST_F(X11, AfterTheServerIsGoneTheLoopGoesOnAndANewOneServes)
{
    const HWND dialog = windows.Show(u"dialog", {500, 400, 600, 450});
    desktop.Settle();
    desktop.display.EndServer();
    InvalidateRect(editor, nullptr, false);
    UpdateWindow(editor);
    // Timers must go on without a server. The loop below ends at the first WM_TIMER; if none came,
    // it would wait forever.
    SetTimer(editor, 1, 10, nullptr);
    for (MSG message; GetMessageW(&message, nullptr, 0, 0) && message.message != WM_TIMER;) {
        DispatchMessageW(&message);
    }
    KillTimer(editor, 1);
    // With its server gone a window counts as hidden, and showing it has no effect. Questions
    // about the clipboard and the monitors must still return.
    EXPECT_FALSE(IsWindowVisible(editor));
    ShowWindow(dialog, SW_SHOWNORMAL);
    EXPECT_FALSE(IsWindowVisible(dialog));
    EXPECT_FALSE(Paste(CF_TEXT));
    EXPECT_TRUE(MonitorFromPoint({0, 0}, MONITOR_DEFAULTTONEAREST));

    // The editor made on the first server is put into a host on the second one. That host begins
    // at 500,100, so 510,110 is the editor's point 10,10.
    X11TestDesktop second;
    ASSERT_TRUE(Desktop::Connect());
    SetParent(editor, second.AddHost({500, 100, 800, 300}, "Second"));
    ShowWindow(editor, SW_SHOWNORMAL);
    EXPECT_TRUE(second.WaitFor([&] { return second.GetColor({510, 110}) == kRed; }));
}

TEST_F(X11, AnEditorIsOnTheServerExactlyWhileItIsShown)
{
    const auto countChildren = [&] {
        return other.Await(xcb_query_tree_reply, xcb_query_tree(other, NumberOf(host)))->children_len;
    };
    // The two words are the protocol version, 0, and the flags, where 1 asks the embedder to map
    // the window.
    EXPECT_EQ(
        other.GetProperty(editorId, other.GetAtom("_XEMBED_INFO")).GetWords(), (std::vector<uint32_t>{0, 1}));
    // Unmapping alone would leave the window among the host's children, so the count of 0 shows
    // that it is really off the server.
    ShowWindow(editor, SW_HIDE);
    EXPECT_EQ(countChildren(), 0);
    ShowWindow(editor, SW_SHOWNORMAL);
    EXPECT_EQ(countChildren(), 1);
}

TEST_F(X11, APopUpBelongsToTheHostsTopLevelWindowAndIsAboveAllOnlyIfThatOneIs)
{
    // The owner that the next pop-up must name; set it before each call of isAboveAll. Empty means
    // that the property must be missing.
    std::vector<uint32_t> topLevel;
    const auto isAboveAll = [&](HWND owner) {
        const HWND popUp = windows.ShowOwned(owner, u"pop-up", {600, 400, 700, 450});
        const xcb_window_t id = desktop.FindX11Window(popUp);
        EXPECT_EQ(other.GetProperty(id, XCB_ATOM_WM_TRANSIENT_FOR).GetWords(), topLevel);
        const bool isAbove = X11Screen::HasState(other, id, "_NET_WM_STATE_ABOVE");
        DestroyWindow(popUp);
        return isAbove;
    };
    EXPECT_TRUE(isAboveAll(nullptr));

    topLevel = {static_cast<uint32_t>(NumberOf(host))};
    EXPECT_FALSE(isAboveAll(host)) << "it would hide the host's questions";

    const HWND blocked = windows.ShowOwned(host, u"blocked", {600, 500, 700, 550});
    topLevel = {desktop.FindX11Window(blocked)};
    EXPECT_FALSE(isAboveAll(blocked));

    const HWND top = desktop.AddHost({50, 50, 500, 400}, "Top");
    // The host becomes a child of another window, so the pop-up has to name that outer one. The
    // host's own WM_STATE says withdrawn and must not make it pass for a top-level window.
    xcb_reparent_window(other, NumberOf(host), NumberOf(top), 20, 20);
    const xcb_atom_t state = other.GetAtom("WM_STATE");
    other.SetWords(NumberOf(host), state, state, {0, 0}); // as of a withdrawn window, which it was before
    other.SetWords(
        NumberOf(top), other.GetAtom("_NET_WM_STATE"), XCB_ATOM_ATOM, {other.GetAtom("_NET_WM_STATE_ABOVE")});
    other.Synchronize();
    topLevel = {static_cast<uint32_t>(NumberOf(top))};
    EXPECT_TRUE(isAboveAll(host));
}

// At four bytes a pixel the picture takes 2400 * 2800 * 4 = 26,880,000 bytes, while a core request
// holds 262,140, so it has to go in parts. The window begins at y = -2000, which puts its last
// row, 2799, at the screen's last row, 799. The second area starts one column further in, so its
// rows are narrower than the window. Greys read the same in both byte orders.
TEST_F(X11, APictureLargerThanARequestArrivesWhole)
{
    const HWND huge = windows.Show(u"huge", {0, -2000, 2400, 800});
    desktop.Settle();
    const struct {
        RECT area;
        COLORREF grey;
    } cases[] = {{{0, 0, 2400, 2800}, 0x111111}, {{1, 0, 2400, 2800}, 0x222222}};
    for (const auto& [area, grey] : cases) {
        windows.color = grey;
        InvalidateRect(huge, &area, false);
        desktop.Settle();
        EXPECT_EQ(desktop.GetColor({1279, 799}), grey);
    }
}

TEST_F(X11, ASizeThatTheHostGivesArrivesAndOurOwnIsNotEchoed)
{
    // The server reports both sizes back, perhaps after the second call. An echo would show as a
    // third line, or set the size back to 210,110.
    MoveWindow(editor, 0, 0, 210, 110, true);
    MoveWindow(editor, 0, 0, 220, 120, true);
    EXPECT_EQ(Settle({"size"}), (Lines{"editor: size 210,110", "editor: size 220,120"}));

    const uint32_t size[] = {280, 180};
    xcb_configure_window(other, editorId, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, size);
    EXPECT_EQ(Settle({"size"}), Lines{"editor: size 280,180"});
    // The editor begins at 100,100, so with 280 by 180 pixels its last one is 379,279. It is red
    // only if the new part has been painted too.
    EXPECT_EQ(desktop.GetColor({379, 279}), kRed);
}

TEST_F(X11, AClickKeepsTheFocusAlthoughTheHostTakesItInBetween)
{
    desktop.MovePointer({110, 110});
    desktop.SetButton(MouseButton::Left, true);
    desktop.Settle();
    desktop.FocusHost(host);
    // Lets 200 ms pass with messages dispatched while the button is still held, time enough for a
    // loss of focus to be logged.
    SetTimer(editor, 1, 200, nullptr);
    desktop.WaitFor([&] { return windows.Count({"timer"}) > 0; });
    desktop.SetButton(MouseButton::Left, false);
    EXPECT_EQ(Settle({"focus"}), Lines{"editor: focus gained"});
    EXPECT_EQ(other.GetFocus(), editorId);
}

// As Wayland compositors do, which let only windows that they manage have it.
TEST_F(X11, AMenuStaysAndTakesKeysWhereTheFocusIsKeptAtTheHost)
{
    // Takes the focus back whenever it has left the host. Focus in the editor counts as being at
    // the host, since the outermost window decides.
    const auto keepFocusAtHost = [&] {
        desktop.Settle();
        if (X11Screen::GetOutermost(other, other.GetFocus()) != NumberOf(host)) {
            desktop.FocusHost(host);
        }
    };
    ClickEditor();
    keepFocusAtHost();
    for (const char16_t* name : {u"menu", u"submenu"}) {
        const HWND menu = windows.Make(name, {250, 150, 350, 250});
        Desktop::MarkAsMenu(menu, true);
        ShowWindow(menu, SW_SHOWNORMAL);
        keepFocusAtHost();
    }
    desktop.SetKey('A', true);
    desktop.SetKey('A', false);
    // Both menus are open, and the key goes to the one shown last. Code 97 is a small a, as Shift
    // isn't held.
    EXPECT_EQ(Settle({"character", "lost to none"}), Lines{"submenu: character 97"});

    desktop.FocusHost(host);
    EXPECT_EQ(Settle({"lost"}), Lines{"submenu: focus lost to none"}) << "the user has turned to the host";
}

// The test plays the slow window manager: it takes the focus from the dialog, waits 100 ms and
// gives it back. The single line expected shows that the dialog didn't report a loss in between.
TEST_F(X11, ADialogWaitsForAWindowManagerThatGivesItTheFocusLate)
{
    for (int attempt = 0; attempt < 10; ++attempt) {
        ClickEditor();
        desktop.Settle();
        const auto start = X11Clock::now();
        const HWND dialog = windows.Show(u"dialog", {500, 400, 600, 450});
        const xcb_window_t id = desktop.FindX11Window(dialog);
        desktop.WaitFor([&] { return other.GetFocus() == id; });
        desktop.FocusHost(host);
        const auto late = X11Clock::now() + std::chrono::milliseconds(100);
        desktop.WaitFor([&] { return X11Clock::now() > late; });
        xcb_set_input_focus(other, XCB_INPUT_FOCUS_PARENT, id, XCB_CURRENT_TIME);
        other.Synchronize();
        // An attempt that took 400 ms or longer proves nothing about the dialog's patience. Its
        // window and lines are dropped and the next one begins; after ten the test is skipped
        // rather than failed.
        if (X11Clock::now() < start + std::chrono::milliseconds(400)) {
            EXPECT_EQ(Settle({"dialog: focus"}), Lines{"dialog: focus gained"});
            return;
        }
        DestroyWindow(dialog);
        windows.Take({});
    }
    GTEST_SKIP() << "this machine is too busy";
}

// The server reports a loss of focus to the focused window when somebody grabs the keyboard,
// although the focus returns by itself. Reported further, that would look as if the user had
// turned away.
TEST_F(X11, AGrabOfTheKeyboardIsNoLossOfFocus)
{
    windows.Show(u"dialog", {500, 400, 600, 450});
    desktop.Settle();
    other.Await(xcb_grab_keyboard_reply,
        xcb_grab_keyboard(
            other, false, other.GetRoot(), XCB_CURRENT_TIME, XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC));
    EXPECT_EQ(Settle({"focus"}), Lines{"dialog: focus gained"});
}

TEST_F(X11, KeysThatAHostSendsArriveButNotThoseThatItOnlySendsBack)
{
    xcb_key_press_event_t key{};
    key.response_type = XCB_KEY_PRESS;
    key.detail = kLetterACode;
    key.state = XCB_MOD_MASK_SHIFT;
    key.time = 1234;
    key.event = editorId;
    other.Send(editorId, key);
    EXPECT_EQ(Settle({"character"}), Lines{"editor: character 65"});

    // The editor passes the key on to its host. The test returns it as some hosts do, and it must
    // end there: typed again and passed on again, it would go round without end.
    key = AwaitEvent<xcb_key_press_event_t>(XCB_KEY_PRESS);
    EXPECT_EQ(key.detail, kLetterACode);
    key.event = editorId;
    other.Send(editorId, key);
    EXPECT_EQ(Settle({"character"}), Lines{});
}

TEST_F(X11, AKeyForTheHostNamesTheWindowThatListens)
{
    const auto hostId = static_cast<xcb_window_t>(NumberOf(host));
    // Created without an event mask, so key events sent to it would reach nobody. It lies between
    // the host and the inner editor, and the key must name the host, the next window outwards that
    // listens.
    const xcb_window_t deaf = xcb_generate_id(other);
    xcb_create_window(other, XCB_COPY_FROM_PARENT, deaf, hostId, 0, 0, 200, 100, 0,
        XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, 0, nullptr);
    xcb_map_window(other, deaf);
    other.Synchronize();
    windows.Show(u"inner", {0, 0, 200, 100}, HandleOf(deaf));
    ClickEditor();
    EXPECT_EQ(Settle({"focus"}), Lines{"inner: focus gained"});

    desktop.SetKey(VK_SPACE, true);
    desktop.SetKey(VK_SPACE, false);
    EXPECT_EQ(AwaitEvent<xcb_key_press_event_t>(XCB_KEY_PRESS).event, hostId);
}

TEST_F(X11, AHeldKeyGivesManyDownsAndOneUp)
{
    const uint32_t repeat = XCB_AUTO_REPEAT_MODE_ON;
    // Set here so that the test doesn't depend on how the server was started.
    xcb_change_keyboard_control(other, XCB_KB_AUTO_REPEAT_MODE, &repeat);
    ClickEditor();
    desktop.Settle();
    desktop.SetKey(VK_SPACE, true);
    // Counting takes no lines away. The comparison after the release therefore covers the whole
    // time, and an extra key up between two repeats would show.
    EXPECT_TRUE(desktop.WaitFor([&] { return windows.Count({"key down 32"}) >= 3; }));
    desktop.SetKey(VK_SPACE, false);
    EXPECT_EQ(Settle({"key up"}), Lines{"editor: key up 32"});
}

TEST_F(X11, ADeadKeyOfANewLayoutComposes)
{
    ClickEditor();
    desktop.Settle();
    // Makes the editor use the old layout once, so that the new symbols must replace one already
    // in use.
    VirtualDisplay::RunXdotool({"key", "space"});
    EXPECT_EQ(Settle({"character"}), Lines{"editor: character 32"});

    const auto typeAfter = [&](xcb_keysym_t symbol, std::vector<std::string> keys) {
        xcb_change_keyboard_mapping(other, 1, kSpaceCode, 1, &symbol);
        other.Synchronize();
        // xdotool presses a number as a key code, so the changed key is hit whatever its symbol is
        // now. The dead key and the compose key themselves must log no key down.
        keys.insert(keys.begin(), {"key", std::to_string(kSpaceCode)});
        VirtualDisplay::RunXdotool(keys);
        return Settle({"key down", "character"});
    };
    constexpr xcb_keysym_t kDeadAcute = 0xFE51, kCompose = 0xFF20;
    EXPECT_EQ(typeAfter(kDeadAcute, {"e"}), (Lines{"editor: key down 69", "editor: character 233"}));
    EXPECT_EQ(typeAfter(kCompose, {"comma", "c"}), (Lines{"editor: key down 67", "editor: character 231"}))
        << "the comma is no key of its own: it would reach the host";
}

TEST_F(X11, EachLayoutOfTheKeyboardTypesItsOwnAndKeepsTheShortcuts)
{
    ClickEditor();
    desktop.Settle();
    // Code 54 is the C key and gives key down 67 whatever the layout, even for ru alone, which has
    // no Latin letters to go by. The character follows the layout, 1089 or 968, but is 3 whenever
    // Ctrl is held. Code 77 is Num Lock, pressed a second time so that it is off again afterwards.
    const struct {
        const char* layout;
        std::vector<std::string> keys; // by their codes
        Lines expected;
    } cases[] = {
        {"de", {"keydown", "108", "key", "24", "keyup", "108"}, // AltGr with Q
            {"editor: key down 81", "editor: character 64"}},
        {"fr", {"key", "11"}, {"editor: key down 50", "editor: character 233"}}, // digits need Shift there
        {"ru,us", {"key", "54"}, {"editor: key down 67", "editor: character 1089"}},
        {"ru,us", {"keydown", "37", "key", "54", "keyup", "37"}, // Ctrl with C
            {"editor: key down 17", "editor: key down 67", "editor: character 3"}},
        {"ru", {"keydown", "37", "key", "54", "keyup", "37"},
            {"editor: key down 17", "editor: key down 67", "editor: character 3"}},
        {"gr", {"key", "54"}, {"editor: key down 67", "editor: character 968"}},
        {"us(dvorak)", {"keydown", "37", "key", "24", "keyup", "37"},
            {"editor: key down 17"}}, // its apostrophe
        {"us", {"key", "79"}, {"editor: key down 36"}}, // Home on the number pad, 7 with Num Lock
        {"us", {"key", "77", "79", "77"}, {"editor: key down 103", "editor: character 55"}},
    };
    for (const auto& [layout, keys, expected] : cases) {
        ChildProgram({"setxkbmap", "-layout", layout}).End();
        VirtualDisplay::RunXdotool(keys);
        EXPECT_EQ(Settle({"key down", "character"}), expected) << layout;
    }
}

TEST(X11WindowManager, KeepsTheLeastSizeAndTellsOfAWindowThatItMaximised)
{
    X11TestDesktop desktop(VirtualDisplay::Manager::Openbox);
    LoggedWindows windows;
    const HWND dialog = windows.Show(u"dialog", {500, 400, 700, 500});
    Desktop::SetLeastSize(dialog, 150, 80);
    desktop.Settle();
    const xcb_window_t id = desktop.FindX11Window(dialog);
    const auto hasSize = [&](int width, int height) {
        return desktop.WaitFor([&] {
            RECT place{};
            GetWindowRect(dialog, &place);
            return WidthOf(place) == width && HeightOf(place) == height;
        });
    };
    X11Connection& other = desktop.connection;
    const uint32_t size[] = {100, 90};
    xcb_configure_window(other, id, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, size);
    other.Synchronize();
    // Of the 100 by 90 asked for, the width is raised to the least, 150, while the height is above
    // its least of 80 and stays.
    EXPECT_TRUE(hasSize(150, 90));

    // Both ways to fill the screen, maximised in two directions and full screen, must count as
    // zoomed.
    const std::vector<uint32_t> kinds[] = {
        {other.GetAtom("_NET_WM_STATE_MAXIMIZED_VERT"), other.GetAtom("_NET_WM_STATE_MAXIMIZED_HORZ")},
        {other.GetAtom("_NET_WM_STATE_FULLSCREEN")}};
    for (const std::vector<uint32_t>& states : kinds) {
        const auto maximize = [&] {
            desktop.Settle(); // the requests of two programs come in any order
            std::vector<uint32_t> words{1}; // stands for adding
            words.insert(words.end(), states.begin(), states.end());
            // State changes are asked of the window manager, so the message goes to the root
            // window with the mask that the manager listens for.
            other.Send(other.GetRoot(), other.MakeMessage(id, "_NET_WM_STATE", words),
                XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT);
            other.Synchronize();
            EXPECT_TRUE(hasSize(1280, 800));
            EXPECT_TRUE(IsZoomed(dialog));
        };
        // Gives both rounds the same size to return to, since the first one ends at 400 by 300.
        SetWindowPos(dialog, nullptr, 500, 400, 150, 90, SWP_NOZORDER | SWP_NOACTIVATE);
        maximize();
        ShowWindow(dialog, SW_RESTORE);
        EXPECT_TRUE(hasSize(150, 90));
        EXPECT_FALSE(IsZoomed(dialog));

        maximize();
        // Placing a zoomed window ends that state and must give the size asked for, not the one
        // from before.
        SetWindowPos(dialog, nullptr, 200, 100, 400, 300, SWP_NOZORDER | SWP_NOACTIVATE);
        EXPECT_TRUE(desktop.WaitFor([&] { return !IsZoomed(dialog); }));
        EXPECT_TRUE(hasSize(400, 300));
    }
}

TEST(X11WindowManager, AMinimisedWindowOfAHostIsVisibleAndAWithdrawnOneIsNot)
{
    X11TestDesktop desktop(VirtualDisplay::Manager::Openbox);
    const LoggedWindows windows;
    const HWND host = desktop.AddHost({100, 100, 400, 300}, "Host");
    const auto id = static_cast<xcb_window_t>(NumberOf(host));
    X11Connection& other = desktop.connection;
    ASSERT_TRUE(desktop.WaitFor([&] { return X11Screen::IsViewable(other, id); }));
    EXPECT_TRUE(IsWindowVisible(host));

    // The number that the protocol between programs and window managers gives to the iconic state.
    constexpr uint32_t kIconic = 3;
    other.Send(other.GetRoot(), other.MakeMessage(id, "WM_CHANGE_STATE", {kIconic}),
        XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT);
    other.Synchronize();
    // Makes sure that the window is really unmapped when visibility is asked for, or the next line
    // would prove nothing.
    ASSERT_TRUE(desktop.WaitFor([&] { return !X11Screen::IsViewable(other, id); }));
    EXPECT_TRUE(IsWindowVisible(host));

    xcb_map_window(other, id);
    ASSERT_TRUE(desktop.WaitFor([&] { return X11Screen::IsViewable(other, id); }));
    xcb_unmap_window(other, id);
    other.Synchronize();
    EXPECT_TRUE(desktop.WaitFor([&] { return !IsWindowVisible(host); }));
}

// i3 does this to the windows of workspaces that it doesn't show.
TEST_F(X11, AWithdrawnWindowOfAHostIsVisibleWhileItStaysInAFrame)
{
    // Frame and host play a window manager's frame and the program's window in it. Neither is
    // viewable once the frame is unmapped, so viewability can't decide; what counts is that the
    // host still has a parent other than the root.
    const HWND frame = desktop.AddHost({50, 50, 500, 400}, "Frame");
    const auto frameId = static_cast<xcb_window_t>(NumberOf(frame));
    const auto hostId = static_cast<xcb_window_t>(NumberOf(host));
    const uint32_t isUnmanaged = true;
    xcb_change_window_attributes(other, frameId, XCB_CW_OVERRIDE_REDIRECT, &isUnmanaged);
    xcb_reparent_window(other, hostId, frameId, 20, 20);
    const xcb_atom_t state = other.GetAtom("WM_STATE");
    other.SetWords(hostId, state, state, {0, 0});
    xcb_unmap_window(other, frameId);
    other.Synchronize();
    EXPECT_TRUE(IsWindowVisible(host));

    // Unmapped and back at the root, as a window manager leaves a window that its program has
    // withdrawn.
    xcb_unmap_window(other, hostId);
    xcb_reparent_window(other, hostId, other.GetRoot(), 100, 100);
    other.Synchronize();
    EXPECT_FALSE(IsWindowVisible(host)) << "its program has hidden it";
}

TEST_F(X11, PanelsAreCutFromTheWorkArea)
{
    // Four words for each desktop: left, top, width and height. Desktop 1 is current, so the
    // second four count. The width of 4000 is cut to the screen's 1280, and the bottom is 30 + 700
    // = 730.
    other.SetWords(
        other.GetRoot(), other.GetAtom("_NET_WORKAREA"), XCB_ATOM_CARDINAL, {0, 0, 9, 9, 0, 30, 4000, 700});
    other.SetWords(other.GetRoot(), other.GetAtom("_NET_CURRENT_DESKTOP"), XCB_ATOM_CARDINAL, {1});
    other.Synchronize();
    RECT area{};
    SystemParametersInfoW(SPI_GETWORKAREA, 0, &area, 0);
    EXPECT_EQ(area, (RECT{0, 30, 1280, 730}));
}

TEST_F(X11, TextGoesToAndFromOtherProgramsWhateverItsLength)
{
    // One round takes 13 bytes in UTF-8, so the long text has 5,200,000, far more than a core
    // request holds.
    for (const int count : {1, 400'000}) {
        const std::string bytes = Repeat<std::string>("a\\é€\U0001F3B5 \n", count);
        const std::string units = WithClosingZero(Repeat<std::u16string>(u"a\\é€\U0001F3B5 \n", count));
        Copy(CF_UNICODETEXT, units);
        // Compared inside EXPECT_TRUE so that a failure doesn't print megabytes of text.
        EXPECT_TRUE(PasteWithXclip("UTF8_STRING") == bytes) << count;
        EXPECT_TRUE(Paste(CF_UNICODETEXT) == units) << "from ourselves";

        // Replaces the long text that we have just copied. Without it the paste below could
        // succeed with our own old contents.
        Copy(CF_UNICODETEXT, WithClosingZero(u"old"));
        CopyWithXclip("UTF8_STRING", bytes);
        EXPECT_TRUE(Paste(CF_UNICODETEXT) == units) << count;
    }
}

TEST_F(X11, ARegisteredFormatTravelsUnderItsName)
{
    const uint32_t format = RegisterClipboardFormatW(u"Colour");
    // The length is given so that the zero at the end belongs to the data; it must reach the other
    // program unchanged.
    Copy(format, std::string("<a/>\0", 5));
    EXPECT_EQ(PasteWithXclip("TARGETS"), "TARGETS\nColour\n");
    EXPECT_EQ(PasteWithXclip("Colour"), std::string("<a/>\0", 5));
    EXPECT_EQ(PasteWithXclip("UTF8_STRING"), "");

    CopyWithXclip("Colour", "<b/>");
    EXPECT_EQ(Paste(format), "<b/>");
    copier.reset();
    desktop.WaitFor([&] { return !GetClipboardOwner(); });
    EXPECT_FALSE(Paste(format)) << "ours is gone for good";
}

TEST_F(X11, WhatWasCopiedOutlivesItsProgramUntilAnotherOneCopies)
{
    struct GroupedDigits : std::numpunct<char> {
        char do_thousands_sep() const override { return '.'; }
        std::string do_grouping() const override { return "\3"; }
    };
    const uint32_t format = RegisterClipboardFormatW(u"Colour");
    // A line break and a zero would end a text read carelessly. The length of 1006 has more than
    // three digits, so with the grouping below a number written in the global locale would become
    // 1.006.
    const std::string copied = std::string("<a\n/>\0", 6) + std::string(1000, ' ');
    const std::locale before = std::locale::global({std::locale(), new GroupedDigits}); // as some hosts do
    Copy(format, copied);
    std::locale::global(before);
    // What a user copies may be private, so other users must not be able to read the file.
    EXPECT_EQ(std::filesystem::status(folder.path / "corvelle-clipboard").permissions(),
        std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);

    EndProgram();
    Desktop::Connect();
    EXPECT_EQ(Paste(format), copied);
    EXPECT_FALSE(Paste(CF_TEXT));

    CopyWithXclip("UTF8_STRING", "text");
    desktop.WaitFor([&] { return !std::filesystem::exists(folder.path / "corvelle-clipboard"); });
    // With xclip gone nobody owns the clipboard, just as after our own program's end, yet the old
    // contents must not come back.
    copier.reset();
    EXPECT_TRUE(desktop.WaitFor([&] { return GetClipboardOwner() == XCB_NONE; }));
    EXPECT_FALSE(Paste(format));
}

// A clipboard manager does that as soon as nothing is on the clipboard.
TEST_F(X11, WhatWasCopiedStaysWhileTheLastTextIsPutBackAfterItsProgram)
{
    // Text that equals what was there before our copy is taken for a clipboard manager's
    // restoring, and our data stays. Different text means a new copy, and our data goes. Both must
    // hold whether or not we are connected when the text appears.
    const uint32_t format = RegisterClipboardFormatW(u"Colour");
    const struct {
        std::string next;
        bool isSeen; // by an editor that is open
        std::optional<std::string> pasted;
    } cases[] = {
        {"last", false, "<b/>"}, {"last", true, "<b/>"}, {"another", false, {}}, {"another", true, {}}};
    for (const auto& [next, isSeen, pasted] : cases) {
        const TextOwner editor("last");
        // The second copy replaces our own data. The text to remember is still the one from before
        // the first copy, and the data to keep is the second.
        Copy(format, "<a/>");
        Copy(format, "<b/>");
        EndProgram();
        if (isSeen) {
            Desktop::Connect();
        }
        const TextOwner manager(next);
        Desktop::Connect();
        desktop.Settle();
        EXPECT_EQ(Paste(format), pasted) << next << isSeen;
        EXPECT_EQ(Paste(CF_UNICODETEXT), WithClosingZero(FromUtf8Text(next)));
    }

    const TextOwner editor("last");
    Copy(format, "<c/>");
    // The same text again, but this time our program hasn't ended, so nothing needed restoring and
    // it counts as a new copy.
    const TextOwner again("last");
    desktop.Settle();
    EXPECT_FALSE(Paste(format)) << "the user has copied it again";
}

TEST_F(X11, ASilentOwnerIsGivenUpAndInputWaitsMeanwhile)
{
    // This window owns the clipboard, but no code here answers requests for it.
    xcb_set_selection_owner(other, other.CreateUnseenWindow(), other.GetAtom("CLIPBOARD"), XCB_CURRENT_TIME);
    other.Synchronize();
    ClickEditor();
    const auto start = X11Clock::now();
    EXPECT_FALSE(Paste(CF_UNICODETEXT));
    EXPECT_GE(X11Clock::now() - start, std::chrono::seconds(1));
    // A program doesn't expect input in the middle of a clipboard call. The click made before must
    // be held back during the wait and arrive afterwards, not be lost.
    EXPECT_EQ(windows.Count({"press"}), 0u);
    EXPECT_EQ(Settle({"press"}), Lines{"editor: press 10,10 held 1"});
}

TEST_F(X11, DroppedLocalFilesArriveDecoded)
{
    std::vector<std::u16string> dropped;
    POINT position{};
    windows.handler = [&](const MSG& message) {
        if (message.message == WM_DROPFILES) {
            const auto drop = reinterpret_cast<HDROP>(message.wParam);
            for (uint32_t i = 0; i < DragQueryFileW(drop, UINT32_MAX, nullptr, 0); ++i) {
                // Asked without a buffer, the call returns the length without the closing zero.
                // The next call gets one more, as the string has room for that zero.
                std::u16string& path = dropped.emplace_back(DragQueryFileW(drop, i, nullptr, 0), 0);
                DragQueryFileW(drop, i, path.data(), path.size() + 1);
            }
            DragFinish(drop);
            // Must give the place of the drop, 150,120, although the test hasn't moved the pointer
            // there.
            GetCursorPos(&position);
        }
        return false;
    };
    DragAcceptFiles(editor, true);
    desktop.Settle();
    EXPECT_EQ(other.GetProperty(editorId, other.GetAtom("XdndAware")).GetWords(), std::vector<uint32_t>{5});

    const xcb_window_t source = other.CreateUnseenWindow();
    const xcb_atom_t fileList = other.GetAtom("text/uri-list");
    const auto dragIn = [&](xcb_atom_t type) {
        // The message itself has room for three types. Bit 0 beside the version, 5, says that
        // there are more, so the fourth is found just by reading this property. The position packs
        // x into the upper 16 bits and y into the lower. Bit 0 of the answer's second word tells
        // whether a drop would be accepted.
        other.SetWords(source, other.GetAtom("XdndTypeList"), XCB_ATOM_ATOM, {1, 2, 3, type});
        other.Send(editorId, other.MakeMessage(editorId, "XdndEnter", {source, 5 << 24 | 1, 1, 2, 3}));
        other.Send(editorId, other.MakeMessage(editorId, "XdndPosition", {source, 0, 150 << 16 | 120}));
        return AwaitEvent<xcb_client_message_event_t>(XCB_CLIENT_MESSAGE).data.data32[1] & 1;
    };
    EXPECT_FALSE(dragIn(XCB_ATOM_STRING));
    EXPECT_TRUE(dragIn(fileList));

    xcb_set_selection_owner(other, source, other.GetAtom("XdndSelection"), XCB_CURRENT_TIME);
    other.Send(editorId, other.MakeMessage(editorId, "XdndDrop", {source}));
    const auto request = AwaitEvent<xcb_selection_request_event_t>(XCB_SELECTION_REQUEST);
    const std::string root = folder.path;
    const std::string longName(1500, 'x');
    // Three of the lines must arrive: the one with escapes, the one whose single % is no escape
    // and stays, and the long one written with a single slash. The comment, the web address, the
    // file of another machine and the name with a zero in it are left out. A line may end in a
    // bare line feed.
    other.SetBytes(request.requestor, request.property, fileList,
        "# a comment\r\nfile://" + root + "/caf%C3%A9%20noir.wav\r\nhttp://localhost" + root
            + "/web\r\nfile://elsewhere" + root + "/far\r\nfile://" + root
            + "/cut%00short\r\nfile://localhost" + root + "/100%\nfile:" + root + "/" + longName);
    other.Send(request.requestor,
        xcb_selection_notify_event_t{
            XCB_SELECTION_NOTIFY, 0, 0, 0, request.requestor, request.selection, fileList, request.property});

    const auto finished = AwaitEvent<xcb_client_message_event_t>(XCB_CLIENT_MESSAGE);
    EXPECT_EQ(finished.type, other.GetAtom("XdndFinished"));
    // Tells the source that the drop was accepted; until this message it has to keep its data
    // ready.
    EXPECT_EQ(finished.data.data32[1], 1u);
    EXPECT_EQ(dropped,
        (std::vector<std::u16string>{
            u"C:\\café noir.wav", u"C:\\100%", u"C:\\" + std::u16string(1500, u'x')}));
    EXPECT_EQ(position, (POINT{150, 120}));
}

} // namespace
