/*
 * Offers the actions that concern the modulators as a whole and performs the chosen one when the
 * menu closes. The constructor adds the items with ids from Command, plus the band modulations if
 * the adapter is a multiband one. OnModulatorsMenu sorts the id: nothing chosen, the preset
 * window, or a change made through the adapter.
 */
#include "editor/bands/YModulatorMenu.h"

#include "adapter/YReportedChange.h"
#include "adapter/multiband/YMultiBandAdapter.h"
#include "core/text/Translation.h"
#include "gui/presets/PresetBar.h"

namespace {

// These numbers are the item ids and come back as chosenId. The band modulations take 10 to 13, so
// a new command needs a number outside that range.
enum Command : int32_t {
    kPresets = 0,
    kRandomize = 2,
    kRandomizeEnabled = 3,
    kEnable = 5,
    kFirstBandModulation = 10, // the other types follow
};

// In the order of YBandModulation.
constexpr std::pair<const char*, const char*> kBandModulations[] = {
    {"Randomize band limits", "Generates random band limit modulation."},
    {"Randomize band limits (overlapping)",
        "Generates random band limit modulation without constraining their potential overlap."},
    {"Randomize band gains", "Generates random band gain modulation."},
    {"Randomize band panorama", "Generates random band panorama modulation."},
};

} // namespace

YModulatorMenu::YModulatorMenu(YControl& editor, YEffectAdapter& adapter)
    : editor(editor)
    , adapter(adapter)
{
    using enum YStdIcon;
    const auto add = [this](const char* title, const char* description, YStdIcon icon, int32_t command) {
        AddItem(TranslateText(title), TranslateText(description), icon, command);
    };
    add("Enable modulators", "Enables or disables the modulators.",
        adapter.modulatorsEnabled ? CheckBoxOn : CheckBoxOff, kEnable);
    add("Randomize", "Draws up to three modulators anew and switches the others off, or all of them.",
        Process, kRandomize);
    add("Randomize (only enabled)", "Generates random settings, but only for enabled modulators.", Process,
        kRandomizeEnabled);
    add("Presets", "Shows modulator presets.", Load, kPresets);
    // Other adapters have no bands to modulate, so they get neither the separator nor these items.
    if (dynamic_cast<YMultiBandAdapter*>(&adapter)) {
        AddSeparator();
        // Ids are handed out in table order, so reordering the table without YBandModulation would
        // make an item start another modulation than its title says.
        for (int32_t command = kFirstBandModulation; const auto& [title, description] : kBandModulations) {
            add(title, description, Process, command++);
        }
    }
    OnClose.AddHandler<&YModulatorMenu::OnModulatorsMenu>(this);
}

void YModulatorMenu::OnModulatorsMenu()
{
    if (chosenId == kNothingChosen) {
        return;
    }
    // Handled before the change report is set up, because opening the window alters no modulator
    // yet.
    if (chosenId == kPresets) {
        OpenPresetWindow(adapter.modulatorSetPresets.manager, editor, TranslateText("Modulators"));
        return;
    }
    // Lives until the method returns and so encloses whichever change the switch makes.
    const YReportedChange reported(adapter);
    switch (chosenId) {
    case kRandomize: adapter.GenerateRandomModulators(); break;
    case kRandomizeEnabled: adapter.RandomizeEnabledModulators(); break;
    case kEnable: adapter.ToggleModulators(); break;
    default:
        // Undoes the numbering of the constructor: id 12, the band gains, becomes 12 - 10 = 2, the
        // third value of YBandModulation.
        adapter.GenerateRandomBandModulation(static_cast<YBandModulation>(chosenId - kFirstBandModulation));
    }
}
