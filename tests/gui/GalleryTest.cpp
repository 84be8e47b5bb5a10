#include "gui/window/YStyle.h"
#include "tests/TextPrinting.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gui/HelpCheck.h"

#include <span>

namespace {

std::vector<std::string> GetPageNames()
{
    std::vector<std::string> names;
    for (const auto& [name, page] : YGalleryPage::GetAll()) {
        names.push_back(name);
    }
    return names;
}

class Gallery : public testing::TestWithParam<std::string> { };

TEST_P(Gallery, PageOpensShowsSomethingAndHasSoundHelp)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    YGalleryPage::GetAll().at(GetParam())->Show(desktop);

    const YBitmap picture = desktop.TakePicture();
    const std::span pixels(picture.GetPixels(), picture.GetRow(picture.GetHeight()));
    EXPECT_LT(std::ranges::count(pixels, pixels.front()), std::ssize(pixels));

    for (YControl* window : desktop.GetShownWindows()) {
        EXPECT_EQ(desktop.Run([&] { return FindHelpFaults(*window); }), "");
    }
}

INSTANTIATE_TEST_SUITE_P(, Gallery, testing::ValuesIn(GetPageNames()), [](const auto& page) {
    std::string name = page.param;
    std::ranges::replace(name, '-', '_');
    return name;
});

} // namespace
