/*
 * Opens small windows on a simulated desktop and compares the corners and rectangles they get with
 * those worked out from the monitors, the owner and the windows already open. The fixture's
 * helpers pass each call into a window through desktop.Run and hand back plain points and
 * rectangles to compare. What a closed window leaves behind decides where a later one of the same
 * name opens, so the order of opening, moving and closing matters in each test.
 */
#include "gui/window/YStyle.h"
#include "tests/gui/YDesktopDriver.h"

#include <gtest/gtest.h>

// Where windows appear, beside others and on more than one monitor.

namespace {

constexpr YSize kUsualSize{400, 300};

class Place : public YWindow {
public:
    explicit Place(const YString& name)
        : YWindow(name, "Place")
    {
        size = kUsualSize;
    }
    YPlasticity GetPlasticity() override { return {true, true}; }
};

// The right monitor is the smaller one, and lies lower.
constexpr YRect kLeft{0, 0, 1919, 1079}, kRight{1920, 300, 3199, 999};

class WindowPlaces : public testing::Test {
protected:
    ~WindowPlaces() noexcept override { }

    void SetMonitors(const std::vector<YRect>& areas)
    {
        std::vector<MONITORINFO> monitors;
        for (const YRect& area : areas) {
            // YRect includes its last pixel while a RECT ends one past it, so 1919 becomes 1920.
            const RECT rectangle{area.left, area.top, area.right + 1, area.bottom + 1};
            monitors.push_back({sizeof(MONITORINFO), rectangle, rectangle});
        }
        desktop.GetMemory().SetMonitors(monitors);
    }

    YPoint GetCorner(const YControl& window)
    {
        return desktop.Run([&] { return window.GetScreenPosition(); });
    }
    YRect GetRect(const YControl& window)
    {
        const YSize size = desktop.Run([&] { return window.GetEffectiveSize(); });
        return YRect{0, 0, size.x - 1, size.y - 1}.MovedTo(GetCorner(window));
    }
    void Move(YControl& window, YPoint corner)
    {
        desktop.Run([&] { window.SetScreenPosition(corner); });
    }
    void Close(YControl& window)
    {
        desktop.Run([&] { window.Close(); });
    }

    YDesktopDriver desktop;
};

// The edges are added and halved first, then half the size is taken off, both rounded down. For
// the right monitor and the usual size the corner is 5119 / 2 - 200 = 2359 and 1299 / 2 - 150 =
// 499.
YRect CenterIn(const YRect& area, YSize size)
{
    return YRect{0, 0, size.x - 1, size.y - 1}.MovedTo(
        {(area.left + area.right) / 2 - size.x / 2, (area.top + area.bottom) / 2 - size.y / 2});
}

} // namespace

TEST_F(WindowPlaces, ADialogOpensOnTheMonitorOfItsOwnerAndOtherWindowsWhereTheyWereLeft)
{
    SetMonitors({kLeft, kRight});
    YControl& owner = desktop.Show<Place>("Owner");
    const auto open = [&](bool blocks) -> Place& {
        // A new object each time, but of the same name, so what carries over between them cannot
        // be kept in the window itself.
        Place& window = desktop.Make<Place>("Entry");
        desktop.Run([&] { blocks ? window.Show(&owner) : window.ShowBeside(owner); });
        return window;
    };
    constexpr YPoint kParked{100, 700};
    Place& first = open(true);
    Move(first, kParked);
    Close(first);

    Move(owner, {2100, 400});
    // The second round shows that centring the dialog did not replace the parked place, and that
    // the parked window did not draw the next dialog away from its owner.
    for (int32_t times = 0; times < 2; ++times) {
        Place& dialog = open(true);
        EXPECT_EQ(GetRect(dialog), CenterIn(kRight, kUsualSize));
        Close(dialog);
        Place& beside = open(false);
        EXPECT_EQ(GetCorner(beside), kParked);
        Close(beside);
    }

    Move(owner, {800, 100});
    Place& dialog = open(true);
    EXPECT_EQ(GetCorner(dialog), kParked);
    Close(dialog);
    Move(owner, {2100, 400});
    desktop.Run([&] { dialog.Show(&owner); });
    EXPECT_EQ(GetRect(dialog), CenterIn(kRight, kUsualSize)) << "the same window again";
}

TEST_F(WindowPlaces, ADialogFitsTheMonitorToWhichItFollowsItsOwner)
{
    // 1500 x 900 pixels, more than the 1280 x 700 of the right monitor in both directions, so the
    // second dialog has to shrink to exactly that monitor.
    constexpr YRect kLarge{10, 10, 1509, 909};
    SetMonitors({kLeft, kRight});
    YControl& owner = desktop.Show<Place>("Owner");
    for (const auto& [isMaximized, isMeasured] : {std::pair(false, false), {false, true}, {true, true}}) {
        const auto open = [&, isMeasured = isMeasured](YPoint ownerCorner) -> Place& {
            Move(owner, ownerCorner);
            Place& dialog = desktop.Make<Place>("Entry");
            dialog.autoDetectMinimalSize = isMeasured;
            desktop.Run([&] { dialog.Show(&owner); });
            return dialog;
        };
        Place& first = open({500, 0});
        desktop.Run(
            [&, isMaximized = isMaximized] { isMaximized ? first.Maximize() : first.SetWindowRect(kLarge); });
        Close(first);

        Place& second = open({2100, 400});
        EXPECT_EQ(GetRect(second), kRight) << isMaximized << isMeasured;
        Close(second);

        // Back on the left monitor the large size must return, so the shrunken rectangle of the
        // second dialog may not have been stored over it.
        Place& third = open({500, 0});
        EXPECT_EQ(GetRect(third), isMaximized ? kLeft : kLarge) << "as it was";
        Close(third);
    }
}

TEST_F(WindowPlaces, AWindowMakesWayForOthersWithoutWandering)
{
    Place& first = desktop.Show<Place>("Same");
    const YPoint home = GetCorner(first);
    const int32_t caption = desktop.Run([&] { return first.GetStyle().GetCaptionSize(first).y; });
    const YPoint step{caption, caption}, way{200, 5};
    // If a window stored the corner to which it had stepped aside, each round would start one
    // caption further.
    for (int32_t times = 0; times < 3; ++times) {
        Place& second = desktop.Show<Place>("Same");
        EXPECT_EQ(GetCorner(second), home + step);
        Place& third = desktop.Show<Place>("Another");
        EXPECT_EQ(GetCorner(third), home + step + step);
        Close(second);
        Close(third);
    }
    Close(first);
    Place& alone = desktop.Show<Place>("Same");
    EXPECT_EQ(GetCorner(alone), home);

    Place& moved = desktop.Show<Place>("Same");
    desktop.DragBy({moved, YPoint{100, 10}}, way);
    Close(moved);
    // Being dragged does count as a new place, unlike stepping aside.
    EXPECT_EQ(GetCorner(desktop.Show<Place>("Same")), home + step + way);
}

TEST_F(WindowPlaces, AWindowMakesWayForItsNamesakeInAnotherProgram)
{
    const YPoint home = GetCorner(desktop.Show<Place>("Same"));
    Close(desktop.GetTopWindow());
    // Both foreign windows cover exactly the place where ours opens, so only their text tells the
    // two cases apart: "Place" is also what our class hands to YWindow.
    const RECT place{home.x, home.y, home.x + 400, home.y + 300};
    desktop.GetMemory().AddForeignWindow(place, u"Host");
    EXPECT_EQ(GetCorner(desktop.Show<Place>("Same")), home);
    Close(desktop.GetTopWindow());
    desktop.GetMemory().AddForeignWindow(place, u"Place");
    EXPECT_GT(GetCorner(desktop.Show<Place>("Same")).y, home.y);
}

TEST_F(WindowPlaces, ManyWindowsStayOnTheScreen)
{
    constexpr YRect kSmall{200, 100, 999, 699};
    SetMonitors({kSmall});
    std::vector<YPoint> corners;
    // A window may start at most 300 pixels below the top of this monitor, so 40 on one diagonal
    // would need steps of 7 pixels or less. Larger steps must turn back somewhere and still not
    // land on a used corner.
    for (int32_t i = 0; i < 40; ++i) {
        Place& window = desktop.Show<Place>("Same");
        EXPECT_EQ(GetRect(window).ClippedTo(kSmall), GetRect(window));
        corners.push_back(GetCorner(window));
    }
    for (int32_t i = 0; i < std::ssize(corners); ++i) {
        EXPECT_EQ(std::ranges::count(corners, corners[i]), 1) << i;
    }
}
