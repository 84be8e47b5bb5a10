#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"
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

    EXPECT_EQ(desktop.Find("last").size.y, 44);
    EXPECT_LT(desktop.Find("last").ComputeRectangle().bottom, desktop.Find("band").ComputeRectangle().top);
}
