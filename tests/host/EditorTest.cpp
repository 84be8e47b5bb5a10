/*
 * Drives a plug-in's editor through xdotool and judges it by the edits, gestures, sizes and sound
 * of the plug-in and by the X server's window tree. Most tests use EditorInHost, which runs for
 * both interfaces, with and without Openbox: input goes to the server, Await runs the host's loop
 * until the result shows, and edits arrive in Instance through onEdit. The EditorLibrary tests set
 * up displays and lifetimes themselves, to see what the library leaves in the process or how the
 * host program fares with it.
 */
#include "host/EditorWindow.h"

#include "tests/EmptyHome.h"
#include "tests/VirtualDisplay.h"

#include <gtest/gtest.h>

#include <fstream>
#include <mutex>
#include <thread>

// The editor of a loaded library inside a host's window, on an X server, with real mouse and keys.

using namespace std::chrono_literals;

namespace {

// The values are the plug-in's parameter indices and also index Instance::edits.
enum Parameter { Gain, Mute };

// The middles of the test editor's rows.
constexpr int kGainRow = 60, kTextRow = 115, kPopUpRow = 170, kDialogRow = 225;

// A started plug-in with the last value it told the host for each parameter. The callback holds
// this object's address, so it must not move; the mutex already forbids that.
struct Instance {
    explicit Instance(PluginInterface interface)
        : plugin(HostedPlugin::Open(EDITOR_BUNDLE, interface))
    {
        plugin->onEdit = [this](const ParameterChange& edit) {
            // Lets the plug-in tell an edit from another thread than the one that reads it in
            // GetEdit.
            const std::lock_guard guard(lock);
            edits[edit.parameter] = edit.value;
        };
        plugin->Start(44100, 64, 2);
    }

    double GetEdit(Parameter parameter)
    {
        const std::lock_guard guard(lock);
        return edits[parameter];
    }

    // What becomes of a steady level of 1.
    float Play(std::vector<ParameterChange> changes = {})
    {
        std::vector<float> left, right;
        // Sixteen blocks of 64 give a change 1024 frames to take effect before the last sample is
        // read. The buffers serve as input and output at once, so they are filled with 1 again for
        // each block.
        for (int block = 0; block < 16; ++block) {
            left.assign(64, 1);
            right = left;
            float* channels[] = {left.data(), right.data()};
            plugin->Process(
                {.frameCount = 64, .inputs = channels, .outputs = channels, .changes = changes, .midi = {}});
            // The changes belong to the first block alone.
            changes.clear();
        }
        return left.back();
    }

    std::mutex lock;
    // Parameter values run from 0 to 1, so -1 means that no edit has been told yet.
    double edits[2] = {-1, -1};
    // Declared last and therefore destroyed first: an edit told while the plug-in closes still
    // finds the lock and the array.
    std::unique_ptr<HostedPlugin> plugin;
};

struct Setting {
    PluginInterface interface;
    VirtualDisplay::Manager manager;
};

class EditorInHost : public testing::TestWithParam<Setting> {
protected:
    EditorInHost() { display.Synchronize(); }

    // Runs the host's loop until that is so.
    bool Await(const std::function<bool()>& isReached, bool idles = true)
    {
        const auto limit = std::chrono::steady_clock::now() + 30s;
        // The condition is tested before the time, so a condition that itself waits may carry the
        // whole beyond 30 seconds.
        while (!isReached()) {
            if (std::chrono::steady_clock::now() > limit)
                return false;
            // With idles false, or once the window is closed, the host's loop stands still and
            // only the X connection is synchronised.
            idles&& window ? static_cast<void>(window->Run(5ms)) : display.Synchronize();
        }
        return true;
    }

    static void Point(const EditorWindow& target, int x, int y, std::vector<std::string> then)
    {
        // The move is put in front of the given commands, so that xdotool does all of it in one
        // run. The coordinates count from the corner of the host's window.
        then.insert(then.begin(),
            {"mousemove", "--window", std::to_string(target.GetWindow()), std::to_string(x),
                std::to_string(y)});
        VirtualDisplay::RunXdotool(then);
    }
    void Click(int x, int y) { Point(*window, x, y, {"click", "1"}); }

    // The mapped windows that the plug-in has beside its editors.
    int CountOwnWindows(xcb_window_t parent = 0)
    {
        X11Connection& x = display.GetConnection();
        const auto tree = x.Await(xcb_query_tree_reply, xcb_query_tree(x, parent ? parent : x.GetRoot()));
        int count = 0;
        for (int i = 0; tree && i < tree->children_len; ++i) {
            const xcb_window_t child = xcb_query_tree_children(tree.get())[i];
            const auto state = x.Await(xcb_get_window_attributes_reply, xcb_get_window_attributes(x, child));
            // A window may vanish between the two requests; then there is no reply and it is
            // passed over.
            if (!state || state->map_state != XCB_MAP_STATE_VIEWABLE
                || x.GetProperty(child, x.GetAtom("_XEMBED_INFO")).type)
                continue;
            count += x.GetProperty(child, x.GetAtom("_NET_WM_WINDOW_TYPE")).type ? 1 : CountOwnWindows(child);
        }
        return count;
    }

    // At a press a window manager may give it to the host's window, from which the editor takes it back.
    bool HasEditorTheFocus()
    {
        display.Synchronize();
        return display.GetConnection().GetFocus() == window->FindEditor();
    }

    bool HasFocusLeftTheEditor()
    {
        const xcb_window_t focus = display.GetConnection().GetFocus();
        X11Connection& x = display.GetConnection();
        // X uses 0 and 1 for no focus and for focus that follows the pointer, so only greater
        // values are windows.
        return focus > 1 && x.GetProperty(focus, x.GetAtom("_NET_WM_WINDOW_TYPE")).type;
    }

    // Clicks are ignored for a moment after a window has closed, so it tries again.
    void OpenFrom(int row)
    {
        ASSERT_TRUE(Await([&] {
            const auto again = std::chrono::steady_clock::now() + 500ms;
            Click(150, row);
            // The inner wait ends when a window shows or after 500 ms. The second count tells the
            // two apart, and in the latter case the outer wait clicks again.
            return Await([&] { return CountOwnWindows() > 0 || std::chrono::steady_clock::now() > again; })
                && CountOwnWindows() > 0;
        }));
        if (row != kPopUpRow) { // a menu gets its keys through the editor
            ASSERT_TRUE(Await([&] { return HasFocusLeftTheEditor(); }));
        }
    }

    EditorSize GetRealSize(xcb_window_t target)
    {
        X11Connection& x = display.GetConnection();
        const auto geometry = x.Await(xcb_get_geometry_reply, xcb_get_geometry(x, target));
        return geometry ? EditorSize{geometry->width, geometry->height} : EditorSize{};
    }

    // The order matters: the display must be there before the plug-in's editor opens, and on
    // destruction the editor closes before its plug-in, and both before the display.
    const EmptyHome home;
    VirtualDisplay display{GetParam().manager};
    Instance first{GetParam().interface};
    // Optional, so that a test can close the editor at a chosen moment and open another.
    std::optional<EditorWindow> window{std::in_place, *first.plugin};
};

TEST_P(EditorInHost, TakesMouseAndKeysAndTellsTheHost)
{
    // The drag ends at 50 + 247 = 297, where the slider stands at 0.75. The plug-in plays at twice
    // the gain, so a level of 1 becomes 1.5.
    Point(*window, 50, kGainRow, {"mousedown", "1", "mousemove_relative", "247", "0", "mouseup", "1"});
    EXPECT_TRUE(Await([&] { return std::abs(first.GetEdit(Gain) - 0.75) < 0.02; }));
    EXPECT_NEAR(first.Play(), 1.5, 0.04);

    std::vector<int> hostKeys;
    window->onKey = [&](int key) { hostKeys.push_back(key); };
    // No text field has been clicked yet, so the key is left to the host. The same key typed into
    // the text row below must not reach it.
    VirtualDisplay::RunXdotool({"key", "space"});
    ASSERT_TRUE(Await([&] { return !hostKeys.empty(); })) << "the host's space bar";

    Click(150, kTextRow);
    ASSERT_TRUE(Await([&] { return HasEditorTheFocus(); }));
    VirtualDisplay::RunXdotool({"type", "a B"});
    // Each character in the text row counts 0.01: "a B" has three and gives 0.03, and the c sent
    // next makes it 0.04.
    EXPECT_TRUE(Await([&] { return std::abs(first.GetEdit(Gain) - 0.03) < 1e-6; }));
    EXPECT_TRUE(Await([&] { return first.plugin->SendKey(u'c', 0); })) << "a busy editor may miss it once";
    EXPECT_TRUE(Await([&] { return std::abs(first.GetEdit(Gain) - 0.04) < 1e-6; }));
    EXPECT_EQ(std::ranges::count(hostKeys, hostKeys.front()), 1) << "the typed space stayed in the editor";

    OpenFrom(kPopUpRow);
    VirtualDisplay::RunXdotool({"key", "Return"});
    EXPECT_TRUE(Await([&] { return first.GetEdit(Mute) == 1 && CountOwnWindows() == 0; }));
    EXPECT_EQ(first.Play(), 0);
}

TEST_P(EditorInHost, AGestureLastsAsLongAsItsDragOrTheEditor)
{
    // A stalled editor may be late to tell of the drag, so it moves again.
    const auto dragAndRest = [&] {
        Point(*window, 50, kGainRow, {"mousedown", "1"});
        return Await([&] {
            VirtualDisplay::RunXdotool({"mousemove_relative", "3", "0"});
            const auto rested = std::chrono::steady_clock::now() + 600ms;
            return Await([&] { return std::chrono::steady_clock::now() > rested; })
                && first.plugin->openGestures == 1;
        });
    };
    ASSERT_TRUE(dragAndRest());
    VirtualDisplay::RunXdotool({"mouseup", "1"});
    ASSERT_TRUE(Await([&] { return first.plugin->openGestures == 0; }));

    ASSERT_TRUE(dragAndRest());
    // The button is still held here, so closing the editor has to end the gesture.
    window.reset();
    EXPECT_TRUE(Await([&] { return first.plugin->openGestures == 0; }));
}

TEST_P(EditorInHost, AVst2HostWithAThreadForEditorsHearsOfGesturesToo)
{
    std::optional<Instance> other;
    // The plug-in is loaded on a thread that has ended before its editor is opened on this one.
    std::thread([&] { other.emplace(PluginInterface::VST2); }).join();
    window.emplace(*other->plugin);
    EXPECT_TRUE(Await([&] { // clicks are ignored for a moment after the first editor has closed
        // The release comes first because an earlier try may have left the button down. Success
        // leaves it pressed, with the gesture open for the checks below.
        Point(*window, 50, kGainRow, {"mouseup", "1", "mousedown", "1", "mousemove_relative", "100", "0"});
        window->Run(50ms);
        return other->GetEdit(Gain) >= 0;
    }));
    EXPECT_EQ(other->plugin->openGestures, 1);
    window.reset();
    // Read without waiting: the gesture must have ended by the time the editor is closed.
    EXPECT_EQ(other->plugin->openGestures, 0);
}

TEST_P(EditorInHost, IsResizedByEitherSide)
{
    // A size counts only when the editor's window, the host's window and the plug-in's own answer
    // all agree.
    const auto isEverywhere = [&](EditorSize size) {
        return Await([&] {
            return GetRealSize(window->FindEditor()) == size && GetRealSize(window->GetWindow()) == size
                && first.plugin->GetEditorSize() == size;
        });
    };
    ASSERT_TRUE(isEverywhere({400, 260}));

    OpenFrom(kDialogRow);
    // Confirming the dialog widens the editor by 50 and sets a latency of 64.
    VirtualDisplay::RunXdotool({"key", "Return"});
    EXPECT_TRUE(isEverywhere({450, 260}));
    EXPECT_TRUE(Await([&] { return first.plugin->GetLatency() == 64; }));

    window->SetSize({500, 400});
    EXPECT_TRUE(isEverywhere({500, 400}));

    window->SetSize({50, 50});
    EXPECT_TRUE(Await([&] {
        return first.plugin->GetEditorSize() == EditorSize{400, 260};
    })) << "no smaller than its contents";
}

TEST_P(EditorInHost, AnEditThatWaitsIsNotPulledBackByTheHost)
{
    window->Run(0ms);
    Click(297, kGainRow);
    // The host's loop is kept still here, so the plug-in already has the new value while the host
    // has not heard of it.
    ASSERT_TRUE(Await([&] { return first.plugin->GetParameters()[Gain].value > 0.7; }, false));
    const bool waits = first.GetEdit(Gain) < 0;
    // The host sends 0.1 while the edit waits. The user's 0.75 must win, which gives 1.5 and not
    // 0.2.
    const float level = first.Play({{Gain, 0.1}});
    if (waits && first.GetEdit(Gain) < 0) { // else this machine was so slow that the plug-in gave up waiting
        EXPECT_NEAR(level, 1.5, 0.04);
    }

    window.reset();
    EXPECT_NEAR(first.GetEdit(Gain), 0.75, 0.02) << "closing delivers the rest";
    // Once the edit is delivered the host's value counts again: twice 0.1 is 0.2.
    EXPECT_NEAR(first.Play({{Gain, 0.1}}), 0.2, 1e-6);
}

TEST_P(EditorInHost, ADialogStopsNothingAndEndsWithItsOwnEditorAlone)
{
    std::optional<Instance> second(GetParam().interface);
    OpenFrom(kDialogRow);
    EXPECT_EQ(first.Play(), 1);
    EXPECT_FALSE(first.plugin->SaveState().empty());

    // Destroying another instance of the same library must leave the first one's dialog open.
    second.reset();
    EXPECT_EQ(CountOwnWindows(), 1);
    window.reset();
    EXPECT_TRUE(Await([&] { return CountOwnWindows() == 0; }));
    // Confirming would have set 64.
    EXPECT_EQ(first.plugin->GetLatency(), 0) << "it was cancelled";
}

TEST_P(EditorInHost, ADialogBelongsToTheHostsWindowAndClosesWhenThatIsHidden)
{
    OpenFrom(kDialogRow);
    X11Connection& x = display.GetConnection();
    const xcb_window_t hostWindow = window->GetWindow();
    // OpenFrom has waited until the focus is in the dialog, so the focused window is the one whose
    // owner is asked for.
    EXPECT_EQ(x.GetProperty(x.GetFocus(), XCB_ATOM_WM_TRANSIENT_FOR).GetWords(), std::vector{hostWindow});

    xcb_unmap_window(x, hostWindow);
    EXPECT_TRUE(Await([&] { return CountOwnWindows() == 0; }));
}

TEST_P(EditorInHost, OutlivesItsWindowAndItsDisplay)
{
    OpenFrom(kDialogRow);
    // The window goes first, with the editor still in it, and only then the object that manages
    // it. The plug-in must be able to open an editor again after that.
    window->DestroyWindow();
    window.reset();
    window.emplace(*first.plugin);
    EXPECT_NE(window->FindEditor(), 0u);

    display.EndServer();
    // Run answers false once the server is gone, which ends this loop.
    while (window->Run(5ms)) { }
    EXPECT_EQ(first.Play(), 1);
    window.reset();
    EXPECT_FALSE(first.plugin->OpenEditor(1, {}));

    VirtualDisplay another;
    EXPECT_NE(EditorWindow(*first.plugin).FindEditor(), 0u);
}

INSTANTIATE_TEST_SUITE_P(, EditorInHost,
    testing::Values(Setting{PluginInterface::VST2, VirtualDisplay::Manager::None},
        Setting{PluginInterface::VST2, VirtualDisplay::Manager::Openbox},
        Setting{PluginInterface::VST3, VirtualDisplay::Manager::None},
        Setting{PluginInterface::VST3, VirtualDisplay::Manager::Openbox}),
    [](const auto& info) {
        // Gives names such as VST2 and VST3WithOpenbox.
        return std::string(info.param.interface == PluginInterface::VST2 ? "VST2" : "VST3")
            + (info.param.manager == VirtualDisplay::Manager::None ? "" : "WithOpenbox");
    });

long CountEntries(const char* folder)
{
    // Counting /proc/self/fd includes the descriptor that reads the folder. It does so each time,
    // so two counts can still be compared.
    return std::distance(std::filesystem::directory_iterator(folder), {});
}

bool IsLibraryMapped()
{
    std::ifstream maps("/proc/self/maps");
    return std::string(std::istreambuf_iterator<char>(maps), {}).find("TestEditor.so") != std::string::npos;
}

TEST(EditorLibrary, PlaysWithoutADisplay)
{
    const EmptyHome home;
    const long threads = CountEntries("/proc/self/task");
    for (const PluginInterface interface : {PluginInterface::VST2, PluginInterface::VST3}) {
        for (const char* name : {"", "/nowhere:0"}) {
            const EnvironmentVariable display("DISPLAY", name);
            Instance instance(interface);
            EXPECT_FALSE(instance.plugin->OpenEditor(1, {}));
            EXPECT_EQ(instance.Play(), 1);
        }
    }
    EXPECT_LE(CountEntries("/proc/self/task"), threads + 1); // one may still be leaving, or a sanitizer's
}

TEST(EditorLibrary, LeavesNothingBehind)
{
    const EmptyHome home;
    VirtualDisplay display;
    // Counted after the display has started, so that what it uses is in both counts.
    const long threads = CountEntries("/proc/self/task"), descriptors = CountEntries("/proc/self/fd");
    for (int round = 0; round < 100; ++round) {
        Instance instance(round % 2 == 0 ? PluginInterface::VST2 : PluginInterface::VST3);
        // The temporary window closes at the end of this statement, before the instance that it
        // shows.
        EditorWindow(*instance.plugin).Run(0ms);
    }
    EXPECT_LE(CountEntries("/proc/self/task"), threads + 1);
    EXPECT_EQ(CountEntries("/proc/self/fd"), descriptors);
    EXPECT_FALSE(IsLibraryMapped());
}

TEST(EditorLibrary, LetsTheProcessEndUnderADialog)
{
    const EmptyHome home;
    VirtualDisplay display;
    const auto exitUnderDialog = [] {
        // Neither object is ever deleted, so the plug-in is still loaded and its dialog open while
        // the process exits.
        static Instance* const instance = new Instance(PluginInterface::VST3);
        static const EditorWindow* const window = new EditorWindow(*instance->plugin);
        constexpr int kTab = 2, kEnter = 4;
        for (int button = 0; button < 3; ++button) {
            // Repeats each Tab until the editor takes it. Three of them lead to the button that
            // opens the dialog.
            while (!instance->plugin->SendKey(0, kTab)) { }
        }
        X11Connection x;
        const auto isDialogOpen = [&] {
            const xcb_window_t focus = x.GetFocus();
            return focus > 1 && focus != window->FindEditor();
        };
        while (!isDialogOpen()) {
            instance->plugin->SendKey(0, kEnter); // a busy editor may miss the release, which clicks
            const auto again = std::chrono::steady_clock::now() + 500ms;
            while (!isDialogOpen() && std::chrono::steady_clock::now() < again) { }
        }
        std::exit(0);
    };
    // The function runs in a child process, so its exit doesn't end the tests.
    EXPECT_EXIT(exitUnderDialog(), testing::ExitedWithCode(0), "");
}

TEST(EditorLibrary, BearsTheStressOfTheHostProgram)
{
    const EmptyHome home;
    VirtualDisplay display;
    EXPECT_TRUE(
        ChildProgram({HOST_PROGRAM, "--editor", "--stress", "4", "--seed", "1", EDITOR_BUNDLE}).End());
}

TEST(EditorLibrary, ShowsInTheHostProgram)
{
    const EmptyHome home;
    VirtualDisplay display;
    ChildProgram host({HOST_PROGRAM, "--editor", EDITOR_BUNDLE});
    // The program writes this line when its editor is open, so it is read before any input is
    // sent.
    const std::string opened = host.ReadLine();
    ASSERT_TRUE(opened.starts_with("The editor is in window ")) << opened;
    // Without --window these are coordinates of the screen, so the window has to be at its corner.
    // One typed character gives 0.01.
    VirtualDisplay::RunXdotool({"mousemove", "150", std::to_string(kTextRow), "click", "1", "type", "x"});
    EXPECT_EQ(host.ReadLine(), "Edit: Gain = 0.0100");
    EXPECT_TRUE(host.End(SIGTERM));
}

} // namespace
