/*
 * Drives the style configuration window with simulated clicks and keys and checks its effect on
 * live windows through pixels, sizes and the state of the default style. Open starts the modal
 * window and hands back an answer that is given once the window has ended, so a test goes on
 * clicking while it is up. The fixture shows two equal windows: one owns the dialog, the other is
 * the one photographed. A usual test takes a picture first, changes colours, style or zoom, then
 * leaves by a particular way out and compares with that picture.
 */
#include "gui/dialogs/YBaseStyleConfiguration.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/lists/YListBox.h"
#include "gui/style/YTexturedStyle.h"
#include "gui/widgets/YButton.h"
#include "gui/window/YGUIThread.h"
#include "gui/window/YWindows.h"
#include "tests/TextPrinting.h"
#include "tests/gui/YDesktopDriver.h"

#include <fstream>

namespace {

// The styles folder holds "Broken" and "Copy", which is the built-in style.
class StyleWindow : public testing::Test {
protected:
    StyleWindow()
    {
        // C:/ is the scratch folder here: what is saved as C:/Copy.yrf is later removed as
        // scratch.path / "Copy.yrf".
        style.stylesFolder = "C:/";
        std::ofstream(scratch.path / "Broken.yrf") << "no archive";
        desktop.Run([&] { style.SaveDefinitionFile("C:/Copy.yrf"); });
    }
    ~StyleWindow() noexcept override { }

    YAnswer<bool> Open()
    {
        return desktop.Begin([&] { return style.ShowConfigurationWindow(&owner); });
    }

    void ClickRow(const YString& list, const YString& text)
    {
        auto& box = desktop.Find<YListBoxBase>(list);
        const YRect row = desktop.Run([&] { return box.GetItemRect(box.FindItemByText(text)); });
        desktop.Click({box, YPoint{row.left + 30, row.top + 5}});
    }

    // Leaves the colour window open.
    void PickRedAsFirstColor()
    {
        // The first click brings up the colour window, which is then the top window, and its
        // second child is the red choice. The style takes the colour before "buttonok" confirms
        // it.
        desktop.Click("maincoloreditor0");
        desktop.Click(*desktop.GetTopWindow().children[1]);
    }

    void ZoomToDoubleHeight()
    {
        // The tracker needs the focus before End reaches it. End moves it to its maximum, which is
        // 2, so the zoom becomes {1, 2} and the width stays as it is.
        desktop.Run([&tracker = desktop.Find("resizey")] { tracker.SetFocus(); });
        desktop.PressKey(YKeyCode::End);
    }

    std::vector<YColor> GetPixels()
    {
        const YBitmap picture = desktop.TakePicture(other);
        // The row just past the last one serves as the end pointer, so the rows have to lie in
        // memory without gaps. The pixels are copied and outlive the picture.
        return {picture.GetPixels(), picture.GetRow(picture.GetHeight())};
    }

    static void Fill(YWindow& window)
    {
        window.AddLayout<YLayoutTop>().Add<YButton>("button", "A button").tabStop = false;
        window.minClientSize = {200, 100};
    }

    // The order of these members matters: the default style and both windows can be had once the
    // desktop exists, and the folder outlives them because destruction runs in reverse.
    const ScratchFolder scratch;
    YDesktopDriver desktop{CreateConfiguredStyle};
    // The cast is unchecked, so CreateConfiguredStyle has to produce a YTexturedStyle.
    YTexturedStyle& style = static_cast<YTexturedStyle&>(YWindows::Get().GetDefaultStyle());
    YWindow& other = desktop.Show(Fill);
    YWindow& owner = desktop.Show(Fill);
};

TEST_F(StyleWindow, ChangesShowAtOnceAndCancelBringsAllBack)
{
    const auto changed = Open();
    const std::vector<YColor> before = GetPixels();
    const int32_t height = other.size.y;

    PickRedAsFirstColor();
    const std::vector<YColor> red = GetPixels();
    EXPECT_FALSE(red == before);
    desktop.Click("buttonok");

    ClickRow("styles", "Copy");
    EXPECT_EQ(style.GetStyleName(), "Copy");
    EXPECT_TRUE(GetPixels() == red) << "the colours carry over";
    ZoomToDoubleHeight();
    EXPECT_GT(other.size.y, height * 3 / 2);

    desktop.FocusOtherProgram();
    desktop.Click("cancel");
    // The answer is true even after a cancel, so it doesn't tell which button ended the window.
    // With the damaged file below, "ok" gives false because nothing had taken effect.
    EXPECT_TRUE(changed.Get());
    EXPECT_EQ(style.GetStyleName(), "Default");
    EXPECT_TRUE(GetPixels() == before);

    Open();
    ZoomToDoubleHeight();
    desktop.PressKey(YKeyCode::Escape);
    EXPECT_TRUE(GetPixels() == before);
}

TEST_F(StyleWindow, AResizableWindowGetsItsSizeBackWithTheZoom)
{
    YWindow& resizable = desktop.Show([](YWindow& window) {
        window.AddLayout<YLayoutVertical>().Add<YStringListBox>("list").minClientSize = {100, 100};
    });
    ASSERT_TRUE(resizable.resizableY);
    // The size differs from the one the layout gave, so a window that merely falls back to its
    // natural size fails the last comparison.
    const YSize chosen = resizable.size + YSize{30, 20};
    desktop.Run([&] { resizable.SetSize(chosen); });

    Open();
    ZoomToDoubleHeight();
    EXPECT_GT(resizable.size.y, chosen.y * 4 / 3);
    desktop.PressKey(YKeyCode::Home);
    EXPECT_LE(resizable.size.y, chosen.y);
    ZoomToDoubleHeight();
    // The zoom has gone up, down and up again by now, and the size must still match exactly, so
    // rounding along the way must not show.
    desktop.Click("cancel");
    EXPECT_EQ(resizable.size, chosen);

    Open();
    ZoomToDoubleHeight();
    desktop.Click("ok");
    Open(); // now with the large size as the saved one
    // The zoom is at its maximum already. The call still matters, as it gives the tracker the
    // focus that Home needs.
    ZoomToDoubleHeight();
    desktop.PressKey(YKeyCode::Home);
    EXPECT_LE(resizable.size.y, chosen.y);
}

TEST_F(StyleWindow, TheZoomFollowsThePointerAndAllWindowsStayOnTheScreen)
{
    constexpr int32_t kStep = 12;

    Open();
    const YControl& slider = desktop.Find("resizex");
    const YRect screen = desktop.Run([] { return YControl::GetScreenWorkArea(nullptr); });
    const std::initializer_list<YControl*> windows{&other, slider.root};
    // Both windows go to the bottom right corner, where growing has the least room. One of them
    // holds the slider itself, so it changes under the pointer during the drag.
    for (YControl* const window : windows) {
        desktop.Run([&] { window->SetScreenPosition({screen.right, screen.bottom}); });
    }
    desktop.Press({slider, YPoint{slider.size.x / 3, slider.size.y / 2}});
    const double pressed = style.GetZoom().x;
    for (const int32_t way : {kStep, -kStep}) {
        for (int32_t step = 0; step < 10; ++step) {
            const double before = style.GetZoom().x;
            desktop.MoveBy({way, 0});
            // The product is negative only if the zoom went against the pointer: a change of -0.1
            // with a step of -12 gives 1.2 and passes. No change at all passes too.
            EXPECT_GE((style.GetZoom().x - before) * way, 0);
        }
        // Ten steps of 12 take the pointer 120 to the right, where the zoom must be above the
        // pressed value. The next ten bring it back to where it was pressed, where it must not be
        // above it any more.
        EXPECT_EQ(style.GetZoom().x > pressed, way > 0);
    }
    desktop.Release();

    ZoomToDoubleHeight();
    for (const YControl* const window : windows) {
        const YRect place =
            desktop.Run([&] { return YWindows::Get().GetWindowSystem().GetWindowRect(*window); });
        // Clipping leaves a rectangle unchanged only if it lies wholly inside the screen.
        EXPECT_EQ(place.ClippedTo(screen), place);
    }
}

TEST_F(StyleWindow, ADamagedFileGivesAMessageAndChangesNothing)
{
    const auto changed = Open();
    const std::vector<YColor> before = GetPixels();
    ClickRow("styles", "Broken");
    EXPECT_EQ(desktop.GetTopWindow().caption, "Error");
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(desktop.Find<YStringListBox>("styles").GetCurrentItem()->text, "Default");
    desktop.Click("ok");
    EXPECT_FALSE(changed.Get());
    EXPECT_TRUE(GetPixels() == before);
}

TEST_F(StyleWindow, AStyleWhoseFileIsGoneStaysThroughAZoom)
{
    Open();
    ClickRow("styles", "Copy");
    desktop.Click("ok");
    // The style in use must not need its file again, although a zoom makes it adapt its looks.
    std::filesystem::remove(scratch.path / "Copy.yrf");

    Open();
    ZoomToDoubleHeight();
    EXPECT_EQ(style.GetStyleName(), "Copy");
    EXPECT_EQ(style.GetZoom(), (YZoom{1, 2}));
}

TEST_F(StyleWindow, AClosingEditorEndsThreeNestedDialogsAndTakesTheUnconfirmedColorBack)
{
    const auto changed = Open();
    const std::vector<YColor> before = GetPixels();
    PickRedAsFirstColor();
    desktop.Click("hex");
    // What is pasted is not accepted as a colour, so the error message stands above the colour
    // window, which stands above the configuration window.
    desktop.PressKey(KeyCodeOf('V'), YKey::Ctrl);
    ASSERT_EQ(desktop.GetTopWindow().caption, "Error");

    // By the time the callback runs, the outermost dialog must have given its answer, which means
    // that the two above it have ended as well.
    YGUIThread::CallToClose(nullptr, [&] { EXPECT_TRUE(changed.IsGiven()); });
    desktop.Settle();
    EXPECT_TRUE(GetPixels() == before);
}

TEST_F(StyleWindow, TheBaseWindowSavesAndLoadsDefinitions)
{
    const auto load = [&](const YString& file) {
        desktop.Click("loaddef");
        ClickRow("FileList", file);
        desktop.Click("ok");
    };
    // The qualified name bypasses the override in YTexturedStyle and opens the window of the base
    // class.
    desktop.Begin([&] { return style.YBaseStyle::ShowConfigurationWindow(&owner); });
    const std::vector<YColor> before = GetPixels();
    PickRedAsFirstColor();
    desktop.Click("buttonok");
    const std::vector<YColor> red = GetPixels();
    YXMLItem preset;
    desktop.Find<YBaseStyleConfiguration>("YBaseStyleConfiguration").StoreColors(preset);
    EXPECT_EQ(preset.GetAttribute("value0"), "FF0000FF");

    desktop.Click("savedef");
    desktop.Click("path");
    desktop.PressKey(KeyCodeOf('A'), YKey::Ctrl);
    desktop.Type("C:/");
    desktop.PressKey(YKeyCode::Enter);
    desktop.Click("filename");
    // The name is typed without an extension, and the file is later picked as Red.yrf, so the
    // dialog completes it.
    desktop.Type("Red");
    desktop.Click("ok");

    load("Copy.yrf");
    EXPECT_TRUE(GetPixels() == before);
    load("Broken.yrf");
    EXPECT_TRUE(desktop.IsShown("Error loading specified style definition."));
    desktop.PressKey(YKeyCode::Enter);
    load("Red.yrf");
    EXPECT_TRUE(GetPixels() == red);
}

} // namespace
