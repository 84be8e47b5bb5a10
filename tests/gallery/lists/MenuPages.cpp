/*
 * Offers one window as six pages, each with a script that opens a different menu: a cascade from
 * the menu bar, a menu with descriptions, the lists of two switchers, the list of a combo box and
 * the context menu of its edit field. AddCommands supplies the same commands to the bar and to the
 * preset button. The scripts depend on the names of the controls, and the cascade also on the
 * order in which the items are added.
 */
#include "core/text/NumberText.h"
#include "core/text/YStringList.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/lists/YComboEdit.h"
#include "gui/lists/YMenuBar.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YSwitcher.h"
#include "gui/widgets/YTabSet.h"
#include "tests/gallery/YGalleryPage.h"
#include "values/YValueList.h"

namespace {

constexpr const char* kIntervals[] = {"Unison", "Minor third", "Major third", "Fourth", "Fifth", "Octave"};
constexpr const char* kSources[] = {"Off", "Sine 1", "Sine 2", "Sine 3", "Sine 4", "Sine 5", "Noise",
    "Velocity", "Aftertouch", "Follower low", "Follower middle", "Follower high", "Band 1", "Band 2",
    "Band 3", "Band 4", "Band 5", "Band 6", "Pitch", "Wheel"};

void AddCommands(YMenu& menu)
{
    menu.AddItem("Copy", YStdIcon::ClipboardCopy, 1);
    menu.AddItem("Paste", YStdIcon::ClipboardPaste, 2).enabled = false;
    menu.AddItem("Select all", kNoIcon, 3);
    menu.AddSeparator();
    YMenu& voices = menu.AddSubMenu("Voices", YStdIcon::Play);
    YMenu& added = voices.AddSubMenu("Add", YStdIcon::Add);
    for (const char* interval : kIntervals) {
        // The count is read before the item is added, so the identifiers run from 10 for "Unison"
        // to 15 for "Octave" and stay clear of 1 to 5.
        added.AddItem(interval, kNoIcon, 10 + added.GetItemCount());
    }
    voices.AddItem("Remove the last one", YStdIcon::Delete, 4);
    menu.AddSubMenu("Bands").AddItem("Reset", YStdIcon::Default, 5);
}

class YMenusWindow : public YWindow {
public:
    YMenusWindow()
    {
        SetCaption("Menus");
        AddBar();
        AddLayout<YLayoutOccupyBorder>(4);
        YLayout& rows = AddLayout<YLayoutTop>();

        auto& button = rows.Add<YButton>("Presets", "Presets");
        button.OnClick.AddHandler<&YMenusWindow::RunPresetMenu>(this);
        AddSwitcher(rows, "Interval", kIntervals);
        AddSwitcher(rows, "Source", kSources);

        auto& combo = AddLayout<YLayoutTop>().Add<YComboEdit>("Rate", "48000");
        YStringList rates;
        for (const int32_t rate : {44100, 48000, 88200, 96000}) {
            rates.Add(IntegerToString(rate));
        }
        combo.SetItems(rates);

        auto& tabs = AddLayout<YLayoutTop>().Add<YTabSet>("Tabs");
        for (const char* interval : kIntervals) {
            tabs.AddItem(interval);
        }
        minClientSize = {0, 120};
    }

private:
    void AddBar()
    {
        auto& bar = AddLayout<YLayoutTop>().Add<YMenuBar>("Bar");
        for (const char* title : {"File", "Edit", "View"}) {
            // The bar takes ownership of the menu, so each title needs a new one.
            auto menu = std::make_unique<YMenu>();
            AddCommands(*menu);
            bar.AddItem(YContentData::CreateWithText(title), std::move(menu));
        }
        // This entry and the next have no menu; only this one is disabled.
        bar.AddItem(YContentData::CreateWithText("Tools")).enabled = false;
        bar.AddItem(YContentData::CreateWithText("Help"));
    }

    // The length is deduced from the array, so it cannot disagree with the list: 6 for the
    // intervals and 20 for the sources.
    template <size_t count>
    static void AddSwitcher(YLayout& layout, const char* title, const char* const (&states)[count])
    {
        layout.Add<YSwitcher>(title, std::make_unique<YValueList>(1, states, count)).minClientSize.x = 100;
    }

    void RunPresetMenu()
    {
        // The menu is a local object, so it has to be closed by the time ShowModal returns.
        YMenu menu;
        menu.AddItem("Browse", "Shows all presets in a window.", YStdIcon::Selector, 0);
        menu.AddItem("Reset", "Brings back the default settings.", YStdIcon::Default, 1);
        AddCommands(menu.AddSubMenu("More"));
        menu.ShowModal(this);
    }
};

void OpenCascade(YDesktopDriver& desktop)
{
    auto& bar = desktop.Find<YMenuBar>("Bar");
    // Item 1 is "Edit", as items are counted from 0. The point lies 5 units inside its left edge.
    desktop.Click({bar, YPoint{bar.GetItemRect(1).left + 5, 5}});
    // The rows are "Voices", "Add" and "Major third". The separator counts as a row, which makes
    // "Voices" number 4. A command inserted above one of them in AddCommands would shift these
    // numbers.
    for (const int32_t index : {4, 0, 2}) {
        // Each submenu opens as a new top window, so it is fetched again for every step. The cast
        // throws if that window is not a menu, which stops the script at the step that failed.
        auto* menu = &dynamic_cast<YMenu&>(desktop.GetTopWindow());
        const YRect row = menu->GetItemRect(index);
        desktop.MoveTo({*menu, YPoint{row.left + 40, row.top + 5}});
        // Right opens the submenu of the row. "Major third" has none, so the last step presses
        // another key.
        desktop.PressKey(index == 2 ? YKeyCode::Shift : YKeyCode::Right);
    }
}

constexpr auto kMake = YGalleryPage::Make<YMenusWindow>;

const YGalleryPage pages[] = {
    {"menus-bar", kMake, OpenCascade},
    {"menus-described", kMake, [](YDesktopDriver& desktop) { desktop.Click("Presets"); }},
    {"menus-states", kMake,
        [](YDesktopDriver& desktop) {
            desktop.Click({"Interval", YPoint{20, 10}});
        }},
    {"menus-groups", kMake,
        [](YDesktopDriver& desktop) {
            desktop.Click({"Source", YPoint{20, 10}});
        }},
    {"menus-combo", kMake, [](YDesktopDriver& desktop) { desktop.Click("Menu"); }},
    {"menus-edit", kMake, [](YDesktopDriver& desktop) { desktop.RightClick("Rate"); }},
};

} // namespace
