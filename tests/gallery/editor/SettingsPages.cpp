/*
 * Shows the settings menus and windows. The menu pages start from an empty window, and their pose
 * creates the menu and opens it with that window as owner. The settings and surround windows need
 * a product, which a base class supplies.
 */
#include "editor/settings/SettingsMenus.h"
#include "editor/settings/YNoteWindow.h"
#include "editor/settings/YSettingsWindow.h"
#include "editor/settings/YSurroundSettingsWindow.h"
#include "gui/lists/YMenu.h"
#include "product/YCorvelleAudioEffectPlugin.h"
#include "tests/gallery/YGalleryPage.h"

namespace {

// As a first base, it outlives the window.
struct WithProduct {
    WithProduct() { product.Initialize(); }

    YCorvelleAudioEffectPlugin product;
};

// Bases are built in the order listed, so the product is initialised before the window's
// constructor receives it.
struct SettingsPage : WithProduct, YSettingsWindow {
    SettingsPage()
        : YSettingsWindow(WithProduct::product, WithProduct::product)
    {
    }
};

struct SurroundPage : WithProduct, YSurroundSettingsWindow {
    SurroundPage()
        : YSurroundSettingsWindow(product)
    {
    }
};

void ShowMenu(YDesktopDriver& desktop, const std::function<std::unique_ptr<YMenu>()>& create)
{
    YControl& owner = desktop.GetTopWindow();
    desktop.MoveTo(owner);
    // The capture is evaluated before Run is entered, so the menu is already adopted when the
    // function that shows it starts.
    desktop.Run([&, &menu = desktop.Adopt(create)] { menu.Show(&owner); });
}

void ShowOnSmallScreen(YDesktopDriver& desktop)
{
    const RECT screen{0, 0, 800, 480};
    desktop.GetMemory().SetMonitors({{sizeof(MONITORINFO), screen, screen}});
    YControl& window = desktop.GetTopWindow();
    desktop.Run([&] {
        // Show has opened the window before this pose, under the former monitors. The old size is
        // therefore dropped before the style change, and the position is set last.
        window.size = {};
        window.OnStyleChanged();
        window.SetScreenPosition({});
    });
}

const YGalleryPage pages[] = {
    {"settings-menu", YGalleryPage::Make<YWindow>,
        [](YDesktopDriver& desktop) {
            ShowMenu(desktop, [] { return CreateMainMenu(YEditorMode::Sliders, YEditorSizing::Resizable); });
        }},
    {"settings-channel-modes", YGalleryPage::Make<YWindow>,
        [](YDesktopDriver& desktop) { ShowMenu(desktop, CreateChannelModeMenu); }},
    {"settings-window", YGalleryPage::Make<SettingsPage>},
    {"settings-small-screen", YGalleryPage::Make<SettingsPage>, ShowOnSmallScreen},
    {"settings-surround", YGalleryPage::Make<SurroundPage>},
    {"settings-note", [] { return std::make_unique<YNoteWindow>(nullptr, "note", "", CreateNoteInfo()); }},
};

} // namespace
