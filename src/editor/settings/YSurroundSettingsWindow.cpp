/*
 * Draws a table of eight channels: a box that switches each one on, its number, and its speaker in
 * 5.1, 6.1 and 7.1. The boxes are bound to the plugin's own variables, so the change handler
 * copies no value and only calls InitProcessing.
 */
#include "editor/settings/YSurroundSettingsWindow.h"

#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YStatic.h"
#include "plugin/YAudioPlugin.h"

namespace {

constexpr int32_t kChannelCount = 8;

struct SpeakerLayout {
    const char* title;
    const char* name;
    const char* channels[kChannelCount]; // null where it has none
};

// Entries not listed are null by aggregate initialization: 5.1 names six speakers, so its
// channels[6] and channels[7] are null.
constexpr SpeakerLayout kLayouts[] = {
    {"5.1", "51", {"L", "R", "C", "LFe", "L surr", "R surr"}},
    {"6.1", "61", {"L", "R", "C", "LFe", "L surr", "R surr", "C surround"}},
    {"7.1", "71", {"L", "R", "C", "LFe", "L surr", "R surr", "L center", "R center"}},
};

void AddHeading(YLayoutGrid& grid, const YString& name, const YString& text)
{
    YStatic& heading = grid.Add<YStatic>(name, text);
    heading.SetFont(YStdFont::Bold);
    heading.minClientSize.x = 64;
}

} // namespace

YSurroundSettingsWindow::YSurroundSettingsWindow(YAudioPlugin& plugin)
    : YWindow("SurroundSettings", TranslateText("Surround settings"))
    , plugin(plugin)
{
    saveSubControlState = false;

    YPanel& panel = Add<YPanel>("EnabledChannels");
    SetClientControl(&panel);
    // Three layouts make five columns: box, number and one for each layout.
    auto& grid = panel.AddLayout<YLayoutGrid>(2 + std::ssize(kLayouts));

    // Leaves the box column without a heading.
    grid.SkipCells();
    AddHeading(grid, "Number", "Channel");
    for (const SpeakerLayout& layout : kLayouts) {
        AddHeading(grid, layout.title, layout.title);
    }
    for (int32_t channel = 0; channel < kChannelCount; ++channel) {
        AddChannelRow(grid, channel);
    }
}

void YSurroundSettingsWindow::AddChannelRow(YLayoutGrid& grid, int32_t channel)
{
    // Channel 0 is shown as 1 and gives the controls check1, index1, 511, 611 and 711.
    const YString number = IntegerToString(channel + 1);
    grid.Add<YCheckBox>("check" + number, YString(), plugin.settings.surroundChannels[channel].GetVariable())
        .OnChange.AddHandler<&YSurroundSettingsWindow::OnChannelEnableChange>(this);
    grid.Add<YStatic>("index" + number, number);
    for (const SpeakerLayout& layout : kLayouts) {
        if (const char* const speaker = layout.channels[channel]) {
            grid.Add<YStatic>(layout.name + number, YString(speaker));
        } else {
            // An empty cell keeps the later columns in place: in the row of channel 7, 5.1 has no
            // speaker, yet "C surround" must stay under 6.1.
            grid.SkipCells();
        }
    }
}

void YSurroundSettingsWindow::OnChannelEnableChange() { plugin.InitProcessing(); }
