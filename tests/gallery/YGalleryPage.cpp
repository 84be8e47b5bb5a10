/*
 * Registers named pages in one process-wide table and shows them. A page's constructor enters it
 * there, GetAll hands out the table sorted by name, and Show builds the window, opens it through
 * the driver and then runs the pose, if there is one.
 */
#include "tests/gallery/YGalleryPage.h"

#include "gui/style/YTexturedStyle.h"
#include "io/xml/YXMLItem.h"

namespace {

std::map<std::string, const YGalleryPage*>& GetPages()
{
    // Built on the first call, so constants in other files can register during static
    // initialisation, whatever their order.
    static std::map<std::string, const YGalleryPage*> pages;
    return pages;
}

} // namespace

YGalleryPage::YGalleryPage(const std::string& name, Create create, Pose pose)
    : create(std::move(create))
    , pose(std::move(pose))
{
    if (!GetPages().emplace(name, this).second) {
        throw std::logic_error("Two pages of the gallery are called " + name);
    }
}

const std::map<std::string, const YGalleryPage*>& YGalleryPage::GetAll() { return GetPages(); }

YControl& YGalleryPage::Show(YDesktopDriver& desktop) const
{
    YControl& window = desktop.Adopt(create);
    desktop.Run([&] { window.ShowWindow(); });
    if (pose) {
        pose(desktop);
    }
    return window;
}

std::unique_ptr<YStyle> CreateGalleryStyle(double zoom)
{
    YXMLItem configuration;
    configuration.SetDoubleAttribute("ResizeX", zoom);
    configuration.SetDoubleAttribute("ResizeY", zoom);
    auto style = std::make_unique<YTexturedStyle>();
    style->LoadBuiltInStyle();
    style->YBaseStyle::LoadConfiguration(configuration); // no style file of this machine
    return style;
}
