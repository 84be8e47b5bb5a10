#pragma once

#include "tests/gui/YDesktopDriver.h"

#include <map>
#include <string>

// One page of the gallery. It stands in a file of its own below this folder, as a constant that registers
// itself:
//
//     const YGalleryPage page("buttons", YGalleryPage::Make<YButtonsWindow>,
//         [](YDesktopDriver& desktop) { desktop.MoveTo("OK"); });
class YGalleryPage {
public:
    using Create = std::function<std::unique_ptr<YControl>()>; // a window, on the GUI thread
    using Pose = std::function<void(YDesktopDriver&)>; // before a picture: opens a menu, presses a button

    // The name is also that of its picture: small letters and hyphens.
    YGalleryPage(const std::string& name, Create create, Pose pose = {});
    YGalleryPage(const YGalleryPage&) = delete;
    YGalleryPage& operator=(const YGalleryPage&) = delete;

    template <typename Window> static std::unique_ptr<YControl> Make() { return std::make_unique<Window>(); }

    static const std::map<std::string, const YGalleryPage*>& GetAll();

    YControl& Show(YDesktopDriver& desktop) const; // and poses it

    const Create create;
    const Pose pose;
};

// The built-in style, in which the pages are shown.
std::unique_ptr<YStyle> CreateGalleryStyle(double zoom = 1);
