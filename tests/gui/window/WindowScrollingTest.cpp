/*
 * Puts windows on monitors that are too small for what they hold and checks that they are cut to
 * the monitor, get scrollbars and still let the user reach their buttons. Most tests stack three
 * buttons with ShowButtons, then compare sizes and places before and after scrolling, a change of
 * monitor or a move of the focus. The monitor has to be set before a window is shown or measured
 * again, as it limits the size found then.
 */
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindow.h"
#include "gui/window/YWindows.h"
#include "tests/gallery/YGalleryPage.h"

namespace {

constexpr YSize kMonitor = {400, 300};

struct WindowScrolling : testing::Test {
    // The desktop is built before this body runs, though it is declared further down.
    WindowScrolling() { SetMonitor(kMonitor); }

    void SetMonitor(YSize size)
    {
        const RECT area{0, 0, size.x, size.y};
        desktop.GetMemory().SetMonitors({{sizeof(MONITORINFO), area, area}});
    }

    // Three buttons above each other, of which the last one closes it.
    YWindow& ShowButtons(YSize buttonSize)
    {
        return desktop.Show([=](YWindow& window) {
            for (const char* const name : {"first", "second", "last"}) {
                auto& button = window.AddLayout<YLayoutTop>().Add<YButton>(name, YString(name));
                button.minClientSize = buttonSize;
                // Each of the three gets this handler, so a hidden window proves that a click
                // reached a button.
                button.OnClick.AddHandler<&YControl::Close>(&window);
            }
        });
    }

    YDesktopDriver desktop{[] { return CreateGalleryStyle(1); }};
};

TEST_F(WindowScrolling, AWindowThatIsTooLargeFitsItsMonitorAndScrolls)
{
    const YWindow& window = ShowButtons({700, 150});
    EXPECT_EQ(window.size, kMonitor);

    const auto getPlace = [&](const char* name) { return desktop.Find(name).GetScreenPosition(); };
    const YPoint before = getPlace("last");
    desktop.TurnWheel(desktop.Find("vscrollbar", &window), -30);
    EXPECT_LT(getPlace("last").y, before.y);
    desktop.DragBy(desktop.Find("hscrollbar", &window), {kMonitor.x, 0});
    EXPECT_LT(getPlace("last").x, before.x);

    const YControl& last = desktop.Find("last");
    EXPECT_LE(last.GetScreenPosition().x + last.size.x, kMonitor.x);
    EXPECT_LE(last.GetScreenPosition().y + last.size.y, kMonitor.y);
    desktop.Click("last");
    EXPECT_FALSE(window.visible);
}

TEST_F(WindowScrolling, AWindowThatWasMadeForALargerMonitorOpensWhole)
{
    const YWindow& window = desktop.Show([](YWindow& made) {
        made.size = {900, 700};
        made.autoDetectMinimalSize = made.sizeAdapted = false;
        made.AddLayout<YLayoutTop>().Add<YButton>("button", "A button");
    });
    EXPECT_EQ(window.size, kMonitor);
}

TEST_F(WindowScrolling, ALowMonitorMakesAWindowOnlyAsMuchWiderAsItsBar)
{
    YWindow& window = ShowButtons({200, 150});
    EXPECT_EQ(window.size.y, kMonitor.y);
    EXPECT_FALSE(desktop.Find("hscrollbar", &window).visible);
    const int32_t scrolledWidth = window.size.x;
    // Read while the bar still shows. Three buttons of 150 need 450 pixels where the monitor has
    // 300, so the bar is there, and the window has grown by its width so that the buttons need no
    // second bar.
    const int32_t barWidth = desktop.Find("vscrollbar", &window).size.x;

    SetMonitor({1920, 1080});
    desktop.Run([&] { window.OnStyleChanged(); }); // as a new zoom does
    EXPECT_GT(window.size.y, 3 * 150);
    EXPECT_FALSE(desktop.Find("vscrollbar", &window).visible);
    EXPECT_EQ(window.size.x, scrolledWidth - barWidth);
}

TEST_F(WindowScrolling, AWindowThatWasMadeTooSmallScrollsToWhatGetsTheFocusByAKey)
{
    SetMonitor({1920, 1080});
    YWindow& window = ShowButtons({200, 100});
    const HWND handle =
        desktop.Run([&] { return YWindows::Get().GetWindowSystem().GetNativeWindow(window); });
    const POINT told = desktop.GetMemory().GetLeastSize(handle);
    EXPECT_EQ((YSize{told.x, told.y}), window.minimalSize);

    // Placing the window directly gets it below its minimal size: 180 x 270 for buttons that need
    // 200 x 300.
    desktop.GetMemory().PlaceWindow(handle, {0, 0, 180, 270});
    desktop.Settle();
    EXPECT_EQ(window.size, (YSize{180, 270}));
    const YControl& last = desktop.Find("last");
    const auto getBottom = [&] { return last.GetScreenPosition().y + last.size.y; };
    EXPECT_GT(getBottom(), 270);
    desktop.PressKey(YKeyCode::Tab);
    desktop.PressKey(YKeyCode::Tab);
    EXPECT_TRUE(last.IsFocusedControl());
    EXPECT_LE(getBottom(), 270);
    const int32_t bottom = getBottom();
    // With the last button at the lower edge, two buttons of 100 fit into the 270 pixels, so going
    // back by one must not scroll.
    desktop.PressKey(YKeyCode::Tab, YKey::Shift);
    EXPECT_EQ(getBottom(), bottom) << "the one before shows already";
    desktop.Click(last);
    EXPECT_FALSE(window.visible);
}

} // namespace
