#include "tests/gallery/YGalleryPage.h"

#include "tests/gui/YPlainStyle.h"

#include <cmath>

namespace {

std::map<std::string, const YGalleryPage*>& GetPages()
{
    static std::map<std::string, const YGalleryPage*> pages;
    return pages;
}

class YZoomedPlainStyle : public YPlainStyle {
public:
    explicit YZoomedPlainStyle(double zoom)
        : zoom(zoom)
    {
    }

    int32_t ScaleX(int32_t length) const override { return static_cast<int32_t>(std::lround(length * zoom)); }
    int32_t ScaleY(int32_t length) const override { return ScaleX(length); }

private:
    double zoom;
};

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

std::unique_ptr<YStyle> CreateGalleryStyle(double zoom) { return std::make_unique<YZoomedPlainStyle>(zoom); }
