/*
 * Opens windows at a zoom of 2 on a test desktop and checks that sizes from the style reach the
 * layout and the painted icons. The controls are found by name once the window is shown.
 */
#include "gfx/YBitmap.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YEdit.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"

// The zoom makes a button higher than its text needs.
TEST(ZoomedWindow, OpensHighEnoughForItsRowsOfButtons)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(2); });
    desktop.Show([](YWindow& window) {
        window.AddLayout<YLayoutBottom>().Add<YButton>("band", "In a band");
        auto& grid = window.AddLayout<YLayoutGrid>();
        grid.Add<YButton>("first", "In a grid");
        grid.Add<YButton>("last", "Below it");
    });

    EXPECT_EQ(desktop.Find("last").size.y, 40);
    // If the grid got only the height its text needs, its last button would run into the band at
    // the bottom.
    EXPECT_LT(desktop.Find("last").ComputeRectangle().bottom, desktop.Find("band").ComputeRectangle().top);
}

TEST(ZoomedWindow, EnlargesTheKeyboardIconOfATextField)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(2); });
    desktop.Show([](YWindow& window) {
        window.minClientSize.x = 150;
        window.AddLayout<YLayoutTop>().Add<YEdit>("field", YString(), YKeyboardButton::Yes);
    });

    const YBitmap picture = desktop.TakePicture(desktop.Find("Key"));
    const YColor* const row = picture.GetRow(picture.GetHeight() / 2);
    std::vector<int32_t> inked;
    for (int32_t x = 0; x < picture.GetWidth(); ++x) {
        // The first pixel of the row stands for the background, and ink is what is clearly greener
        // than it.
        if (row[x].green > row[0].green + 40) {
            inked.push_back(x);
        }
    }
    ASSERT_FALSE(inked.empty());
    // The ink spans both ends, hence the 1. The icon is 19 wide without zoom, and 2 pixels may be
    // lost at soft edges.
    EXPECT_NEAR(inked.back() - inked.front() + 1, 2 * 19, 2);
}
