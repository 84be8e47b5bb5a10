/*
 * Changes the style while windows are open and checks that they follow, in pixels and in layout,
 * and come back exactly. Each test takes a picture or a size first, changes the style through the
 * desktop driver and compares afterwards. Two windows are open, so a change that reaches only one
 * of them is noticed.
 */
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/style/YTexturedStyle.h"
#include "gui/widgets/YButton.h"
#include "gui/window/YWindows.h"
#include "tests/TextPrinting.h"
#include "tests/gfx/Pictures.h"
#include "tests/gui/YDesktopDriver.h"
#include "tests/gui/style/SmallDefinition.h"

#include <fstream>

namespace {

// Two windows in the built-in style, on a machine that has no file of the product.
class StyleChange : public testing::Test {
protected:
    YWindow& ShowWindow()
    {
        return desktop.Show([](YWindow& window) {
            window.AddLayout<YLayoutTop>().Add<YButton>("button", "A button with a text");
            window.minClientSize = {200, 100};
        });
    }

    // Copies the pixels, because the picture ends with this method.
    std::vector<YColor> GetPixels(const YControl& window)
    {
        const YBitmap picture = desktop.TakePicture(window);
        return {picture.GetPixels(), picture.GetRow(picture.GetHeight())};
    }

    void Apply(YXMLItem configuration)
    {
        // The lambda refers to the parameter, so Run has to be done with it before it returns; the
        // tests also read the result right after.
        desktop.Run([&] { style.ApplyConfiguration(configuration); });
    }

    const ScratchFolder scratch;
    YDesktopDriver desktop{CreateConfiguredStyle};
    // Needs the desktop above it, which gets CreateConfiguredStyle to make the default style. The
    // windows come last, as they are shown on that desktop.
    YTexturedStyle& style = static_cast<YTexturedStyle&>(YWindows::Get().GetDefaultStyle());
    YWindow& first = ShowWindow();
    YWindow& second = ShowWindow();
};

TEST_F(StyleChange, ShowsOtherColorsInAllWindowsAndTheSamePixelsAfterGoingBack)
{
    const std::vector<YColor> before = GetPixels(first);
    YXMLItem red;
    red.SetAttribute("maincolor0", "FF0000");
    Apply(red);
    for (const YWindow* window : {&first, &second}) {
        // A point near the lower left corner, away from the button at the top, where only the
        // ground of the window shows.
        const YColor ground = desktop.TakePicture(*window).GetRow(window->size.y - 20)[20];
        // With a blue of 20, red has to be above 48; the 8 keeps a nearly black ground from
        // passing.
        EXPECT_GT(ground.red, 2 * ground.blue + 8);
    }
    Apply(YXMLItem());
    EXPECT_TRUE(GetPixels(first) == before);
}

TEST_F(StyleChange, LaysAllWindowsOutAnewForAnotherZoom)
{
    const std::vector<YColor> before = GetPixels(first);
    const YSize size = first.size;
    // The reference follows the button through both layouts, so its first height has to be copied.
    const YControl& button = desktop.Find("button", &second);
    const int32_t height = button.size.y;
    YXMLItem large;
    WriteZoom(large, {2, 2});
    Apply(large);
    EXPECT_GT(button.size.y, height * 3 / 2);
    // The smallest client width of 200, twice as large.
    EXPECT_GE(first.size.x, 400);

    Apply(YXMLItem());
    EXPECT_EQ(button.size.y, height);
    EXPECT_EQ(first.size, size);
    EXPECT_TRUE(GetPixels(first) == before);
}

// The size was stored with its zoom.
TEST_F(StyleChange, AWindowThatTheUserSizedFollowsTheZoomOpenOrClosed)
{
    struct Sized : YWindow {
        Sized()
            : YWindow("sized", "Sized")
        {
            size = {300, 200};
        }
        YPlasticity GetPlasticity() override { return {true, true}; }
    };
    YXMLItem large;
    WriteZoom(large, {2, 2});

    Sized& window = desktop.Show<Sized>();
    desktop.Run([&] { window.SetSize({400, 250}); });
    Apply(large);
    EXPECT_EQ(window.size, (YSize{800, 500}));
    desktop.Run([&] { window.Close(); });
    Apply(YXMLItem());
    // A new window, which would be 300 by 200 by its constructor. It was closed at 800 by 500 with
    // a zoom of 2, so it comes back at 400 by 250.
    EXPECT_EQ(desktop.Show<Sized>().size, (YSize{400, 250}));
}

TEST_F(StyleChange, ShowsAnotherFileAndAStoredOneButNoDamagedOne)
{
    YXMLItem violet;
    violet.SetAttribute("maincolor0", "8000FF");
    Apply(violet);
    const std::vector<YColor> before = GetPixels(first);
    // Stored while violet is applied, so loading it at the end has to bring back the violet pixels
    // as well.
    desktop.Run([&] { style.SaveDefinitionFile("C:/stored.yrf"); });
    const auto applyFile = [&](const SmallDefinition& definition) {
        // The stream is a temporary and closes at the end of the statement, so the file is
        // complete before the style reads it. The scratch folder is what the style sees as C:/.
        std::ofstream(scratch.path / "other.yrf") << definition.GetBytes();
        desktop.Run([&] { style.ApplyDefinitionFile("C:/other.yrf"); });
    };

    SmallDefinition damaged;
    damaged.root.RemoveSubItems("splitter");
    EXPECT_THROW(applyFile(damaged), YException);
    // Forces a new drawing; otherwise the old pixels could still be there although the style had
    // changed.
    desktop.Run([&] { first.Invalidate(); });
    EXPECT_TRUE(GetPixels(first) == before);

    applyFile(SmallDefinition().Add("", "<window><image><normal color='00FF00'/></image></window>"));
    EXPECT_EQ(desktop.TakePicture(second).GetRow(second.size.y - 20)[20], (YColor{0, 255, 0, 255}));

    desktop.Run([&] { style.ApplyDefinitionFile("C:/stored.yrf"); });
    EXPECT_TRUE(GetPixels(first) == before);
}

} // namespace
