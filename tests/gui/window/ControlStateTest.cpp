/*
 * Checks how windows and controls store their state and take it up again. Most tests show a small
 * settings window, change or close it, and open another of the same name, so the state passes from
 * one to the next through the stored file. Others write the file's text themselves before opening
 * the window, and compare its place on the screen with the one expected. The last test leaves
 * files out and works on the XML elements directly.
 */
#include "gui/layout/YLayoutClient.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YWindows.h"
#include "tests/gfx/Pictures.h"
#include "tests/gui/YDesktopDriver.h"
#include "tests/gui/YPlainStyle.h"
#include "tests/presets/XMLTexts.h"

#include <fstream>

namespace {

// Plastic on both axes, as the window around it is tested at sizes from its minimum up to a whole
// monitor.
class Room : public YControl {
public:
    using YControl::YControl;
    YPlasticity GetPlasticity() override { return {true, true}; }
};

// At least 208 x 226 with its panel expanded; on the desktop of 1920 x 1080 it first opens in the middle.
class Settings : public YWindow {
public:
    // The name decides which state file the window uses, while the caption stays the same.
    explicit Settings(const YString& name = "Settings")
        : YWindow(name, "Settings")
    {
        size = {400, 300};
        collapsable = true;
        auto& column = AddLayout<YLayoutVertical>();
        column.Add<Room>("room").minClientSize = {192, 92};
        // This name and the button's below cannot serve as XML element names as they are: one has
        // a space and angle brackets, the other starts with a digit. Their state has to come back
        // all the same.
        panel = &column.Add<YControl>("More <options>");
        panel->SetCaption("More");
        panel->collapsable = true;
        // The button works on the member's address, so tests set and read the variable directly
        // instead of clicking.
        panel->AddCaptionButton(std::make_unique<YCaptionButton>("2nd voice", YContentRef(), &secondVoice));
    }

    YControl* panel;
    bool secondVoice = false;
};

// 400 x 300 with inclusive edges, leaving 759 columns free on the left and 761 on the right.
const YRect kCentered{759, 389, 1158, 688};

// Takes the size from the picture and the corner from the window, so the result is what really
// shows.
YRect GetPlaceOnScreen(YDesktopDriver& desktop, const YControl& window)
{
    const YPoint corner = desktop.Run([&] { return window.GetScreenPosition(); });
    return desktop.TakePicture(window).GetBounds().MovedTo(corner);
}

// Searches all subfolders, so the tests need not know where below the scratch folder the files are
// kept.
std::vector<std::filesystem::path> FindStateFiles(const ScratchFolder& folder)
{
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.path)) {
        if (entry.path().extension() == ".winstate") {
            files.push_back(entry.path());
        }
    }
    return files;
}

void Close(YDesktopDriver& desktop, YControl& window)
{
    desktop.Run([&] { window.Close(); });
}

// Opens the window with this in its file.
Settings& ShowWithState(YDesktopDriver& desktop, const ScratchFolder& folder, const std::string& state)
{
    // With no file yet, a window is opened and closed once so that the program creates the file
    // under its own path. If that fails, at(0) throws.
    if (FindStateFiles(folder).empty()) {
        Close(desktop, desktop.Show<Settings>());
    }
    // The stream is a temporary and is closed at the end of this statement, so the text is on disk
    // before the window opens.
    std::ofstream(FindStateFiles(folder).at(0)) << state;
    return desktop.Show<Settings>();
}

std::string Place(int64_t x, int64_t y, int64_t width, int64_t height, const std::string& more = "")
{
    return (std::ostringstream() << "<ControlState windowposx=\"" << x << "\" windowposy=\"" << y
                                 << "\" windowsizex=\"" << width << "\" windowsizey=\"" << height << "\" "
                                 << more << "/>")
        .str();
}

} // namespace

TEST(WindowState, ANamedWindowComesBackInANewProcess)
{
    const ScratchFolder folder;
    // Runs in a child process through ASSERT_EXIT, so nothing it changes in memory can reach the
    // window opened afterwards.
    const auto useAndClose = [] {
        YDesktopDriver desktop;
        Settings& window = desktop.Show<Settings>();
        desktop.DragBy({window, YPoint{100, 10}}, {-300, -200});
        // The corner follows the pointer: 398 + 50 gives a width of 448 and 298 + 20 a height of
        // 318. From the new corner (459, 189) the window thus reaches to 906 and 506.
        desktop.DragBy({window, YPoint{398, 298}}, {50, 20});
        desktop.Run([&] { window.panel->SetCollapsed(true); });
        window.secondVoice = true;
        desktop.PressKey(YKeyCode::Escape);
        // Ends the process without running destructors, so the state must have been written when
        // Escape closed the window.
        std::_Exit(0);
    };
    ASSERT_EXIT(useAndClose(), testing::ExitedWithCode(0), "");

    YDesktopDriver desktop;
    const Settings& window = desktop.Show<Settings>();
    EXPECT_EQ(GetPlaceOnScreen(desktop, window), (YRect{459, 189, 906, 506}));
    EXPECT_TRUE(window.panel->collapsed);
    EXPECT_TRUE(window.secondVoice);
}

TEST(WindowState, AnyFileGivesAUsableWindow)
{
    // Places expected as centred mean that the stored position and size are both dropped. A window
    // reaching over an edge is pushed back with its size kept: 1920 - 500 = 1420 and 1080 - 400 =
    // 680. One too large is cut to the screen, and one too small grows to its minimum before it is
    // pushed back: 1920 - 208 = 1712 and 1080 - 226 = 854. With a position alone the size stays
    // 400 x 300.
    const struct {
        const char* what;
        // A string and not a plain literal, as one of the texts contains a zero byte and needs its
        // length given.
        std::string state;
        YRect place;
    } cases[] = {
        {"empty", "", kCentered},
        {"cut short", R"(<ControlState windowposx="10" windowposy="10" windows)", kCentered},
        {"no XML", std::string("\xff\0\x01<<&", 6), kCentered},
        {"a size without a position", R"(<ControlState windowsizex="500" windowsizey="500"/>)", kCentered},
        {"a position without a size", R"(<Other windowposx="10" windowposy="20"/>)", {10, 20, 409, 319}},
        {"over the bottom right edges", Place(1800, 1000, 500, 400), {1420, 680, 1919, 1079}},
        {"over the top left edges", Place(-100, -50, 500, 400), {0, 0, 499, 399}},
        {"from a larger screen", Place(50, 50, 2500, 1400), {0, 0, 1919, 1079}},
        {"from far away", Place(4000, 10, 500, 400), kCentered},
        {"sums beyond 32 bits", Place(2000000000, 10, 2000000000, 400), kCentered},
        {"no width", Place(10, 10, 0, 400), kCentered},
        {"too small, in the far corner", Place(1915, 1075, 5, 5), {1712, 854, 1919, 1079}},
    };
    const ScratchFolder folder;
    YDesktopDriver desktop;
    for (const auto& item : cases) {
        // Overwrites what the window of the previous case saved on closing, so the cases do not
        // depend on each other.
        Settings& window = ShowWithState(desktop, folder, item.state);
        EXPECT_EQ(GetPlaceOnScreen(desktop, window), item.place) << item.what;
        Close(desktop, window);
    }
}

TEST(WindowState, AWindowReturnsToItsOwnMonitorBelowItsPanel)
{
    const ScratchFolder folder;
    YDesktopDriver desktop;
    const auto monitor = [](const RECT& area) {
        MONITORINFO info{};
        info.rcMonitor = info.rcWork = area;
        // Keeps the top 30 rows of each monitor out of its work area, as a panel there would.
        info.rcWork.top += 30;
        return info;
    };
    desktop.GetMemory().SetMonitors({monitor({0, 0, 1920, 1080}), monitor({1920, 0, 3200, 720})});
    // On the second monitor 400 rows from 500 would end at 899, so the window moves up to 320 to
    // end at 719. A top of 10 moves down to 30, below the panel. The maximised window fills the
    // work area and not the monitor.
    const std::pair<std::string, YRect> cases[] = {
        {Place(2500, 500, 500, 400), {2500, 320, 2999, 719}},
        {Place(2500, 10, 500, 400), {2500, 30, 2999, 429}},
        {R"(<ControlState windowposx="1920" windowposy="30" maximized="1"/>)", {1920, 30, 3199, 719}},
    };
    for (const auto& [state, place] : cases) {
        Settings& window = ShowWithState(desktop, folder, state);
        EXPECT_EQ(GetPlaceOnScreen(desktop, window), place);
        Close(desktop, window);
    }
}

TEST(WindowState, MaximisedAndCollapsedWindowsComeBackSoAndCanBeRestored)
{
    YDesktopDriver desktop;
    Settings& first = desktop.Show<Settings>();
    desktop.Run([&] { first.Maximize(); });
    Close(desktop, first);

    Settings& second = desktop.Show<Settings>();
    EXPECT_EQ(GetPlaceOnScreen(desktop, second), (YRect{0, 0, 1919, 1079}));
    // Restoring gives the centred place, so the file must hold the normal place besides the
    // maximised state.
    desktop.Run([&] { second.Restore(); });
    EXPECT_EQ(GetPlaceOnScreen(desktop, second), kCentered);
    desktop.Run([&] { second.SetCollapsed(true); });
    Close(desktop, second);

    Settings& third = desktop.Show<Settings>();
    // The corner stays and only the caption's height is left. Expanding must then bring back all
    // 300 rows.
    EXPECT_EQ(GetPlaceOnScreen(desktop, third), (YRect{759, 389, 1158, 388 + YPlainStyle::kLargeCaption}));
    desktop.Run([&] { third.SetCollapsed(false); });
    EXPECT_EQ(GetPlaceOnScreen(desktop, third), kCentered);
}

TEST(WindowState, AWindowReturnsToWhereTheWindowManagerMovedIt)
{
    YDesktopDriver desktop;
    Settings& first = desktop.Show<Settings>();
    desktop.Run([&] {
        // Moves the native window directly and keeps its size, so the new position has to be
        // picked up from the system.
        MoveWindow(YWindows::Get().GetWindowSystem().GetNativeWindow(first), 30, 40, 400, 300, true);
    });
    Close(desktop, first);
    EXPECT_EQ(GetPlaceOnScreen(desktop, desktop.Show<Settings>()), kCentered.MovedTo({30, 40}));
}

// Its controls outlive its members, such as the variable of the caption's button.
TEST(WindowState, AWindowThatIsDeletedWhileItShowsSavesItsPlaceAlone)
{
    YDesktopDriver desktop;
    Settings& first = desktop.Show<Settings>();
    first.secondVoice = true;
    Close(desktop, first);

    Settings& second = desktop.Show<Settings>();
    desktop.DragBy({second, YPoint{100, 10}}, {-300, -200});
    // This change must not be saved. The third window finds the new place, but still the value
    // stored when the first one closed.
    second.secondVoice = false;
    desktop.Run([&] { delete &second; });

    const Settings& third = desktop.Show<Settings>();
    EXPECT_EQ(GetPlaceOnScreen(desktop, third), kCentered.MovedBy({-300, -200}));
    EXPECT_TRUE(third.secondVoice);
}

TEST(WindowState, ADialogMayKeepItsStateOnlyWhenItIsAccepted)
{
    YDesktopDriver desktop;
    // Cancel has to come first: after OK the stored value would be true, and the check for Cancel
    // could no longer find false.
    for (const YModalValue result : {YModalValue::Cancel, YModalValue::OK}) {
        Settings& dialog = desktop.Make<Settings>();
        dialog.saveStateOnlyWhenAccepted = true;
        desktop.Run([&] {
            dialog.Show(nullptr);
            dialog.secondVoice = true;
            dialog.EndModal(result);
        });
        Settings& next = desktop.Show<Settings>();
        EXPECT_EQ(next.secondVoice, result == YModalValue::OK);
        Close(desktop, next);
    }
}

TEST(WindowState, OnlyAPlainNameGetsAFile)
{
    const ScratchFolder folder;
    YDesktopDriver desktop;
    // Apart from the empty one, these names contain separators, a drive or a parent folder, and
    // used as a path could lead out of the state folder.
    for (const char* name : {"", "../up", "a/b", "a\\b", "C:drive", ".."}) {
        Close(desktop, desktop.Show<Settings>(name));
        EXPECT_TRUE(FindStateFiles(folder).empty()) << name;
    }

    Settings& described = desktop.Make<Settings>("");
    desktop.Run([&] {
        // The window is made without a name and gets one from the XML before it shows, and the
        // file is named after that.
        described.LoadFromXml(Parse(R"(<window id="Described"/>)"));
        described.ShowWindow();
        described.Close();
    });
    ASSERT_EQ(FindStateFiles(folder).size(), 1u);
    const std::filesystem::path file = FindStateFiles(folder)[0];
    EXPECT_EQ(file.filename(), "Described.winstate");

    // A folder in the file's place makes both opening and writing it fail, and neither may throw
    // out of the window.
    std::filesystem::remove(file);
    std::filesystem::create_directory(file);
    EXPECT_NO_THROW(Close(desktop, desktop.Show<Settings>("Described"))) << "neither readable nor writable";
}

TEST(ControlState, HoldsWhatTakesPartAndLeavesTheRestAlone)
{
    YDesktopDriver desktop;
    YControl& window = desktop.Make();
    desktop.Run([&] {
        window.LoadFromXml(Parse(R"(
            <window savewindowpos="0" savewindowsize="0">
                <control id="outer"><control id="inner" collapsable="1" collapsed="1"/></control>
                <control id="stateless"/>
                <control id="excluded" enablesavestate="0" collapsable="1" collapsed="1"/>
                <control id="closed" savesubcontrolstate="0"><control id="below" collapsable="1"/></control>
            </window>)"));

        // Storing works on an element that already has content. The stale entry of a control with
        // nothing to store is removed, the one of an excluded control is left as it is, and the
        // collapsed inner control is added within its parent.
        YXMLItem state = Parse(R"(<state><stateless old="1"/><excluded old="1"/></state>)");
        EXPECT_TRUE(window.StoreState(state));
        EXPECT_EQ(ToXML(state), R"(<state><excluded old="1"/><outer><inner collapsed="1"/></outer></state>)");

        const YControl& inner = *window.children[0]->children[0];
        // The excluded control has an element without the attribute, which would expand it if it
        // took part. The one below the closed control asks for a collapse that must not happen.
        state = Parse(R"(<state><outer/><excluded/><closed><below collapsed="1"/></closed></state>)");
        window.LoadState(state);
        EXPECT_TRUE(inner.collapsed) << "without an element it stays";
        EXPECT_TRUE(window.children[2]->collapsed);
        EXPECT_FALSE(window.children[3]->children[0]->collapsed);

        // Element names are matched whatever their case.
        state = Parse("<state><OUTER><inner/></OUTER></state>");
        window.LoadState(state);
        EXPECT_FALSE(inner.collapsed) << "without the attribute it expands";
    });
}
