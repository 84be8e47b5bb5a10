/*
 * Builds the page "style-states", a grid that shows how the style paints its sample controls in
 * different visual states. One table of states sets the number of columns, their titles and the
 * state given to the samples, so a new entry there adds a column without other changes. The
 * constructor fills the grid in reading order: an empty corner, the titles, then the rows, which
 * the group methods add through AddRow. The page object at the end hands the window to the
 * gallery.
 */
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YStatic.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gallery/style/Samples.h"

namespace {

// Flags that an entry leaves out keep their defaults, so "Disabled" differs from "At rest" only by
// not setting enabled.
const std::pair<const char*, YVisualState> kStates[] = {
    {"At rest", {.enabled = true}},
    {"Hot", {.enabled = true, .hot = true}},
    {"Focused", {.enabled = true, .focused = true}},
    {"Focused and hot", {.enabled = true, .focused = true, .hot = true}},
    {"Pressed", {.enabled = true, .pressed = true}},
    {"Pressed and hot", {.enabled = true, .hot = true, .pressed = true}},
    {"Disabled", {}},
};

// A row for each kind of control, a column for each state.
class YStatesWindow : public YWindow {
public:
    // The grid has eight columns, one for the row titles and seven for the states. The panel with
    // its grid is made in the initializer list because a reference member must be bound there.
    YStatesWindow()
        : YWindow({}, "Controls in all states")
        , table(AddLayout<YLayoutVertical>().Add<YPanel>("table").AddLayout<YLayoutGrid>(
              1 + std::ssize(kStates)))
    {
        // Leaves the corner above the row titles empty. Without it the first state's title would
        // stand over the row titles.
        table.SkipCells();
        for (const auto& [title, state] : kStates) {
            table.Add<YStatic>({}, title, YWidth::Growing).minClientSize.x = 140;
        }
        AddButtonsAndFields();
        AddMarks();
        AddValues();
        AddCollections();
    }

private:
    // A call must add as many cells as the grid has columns, a title and then one sample for each
    // state, or later rows slip sideways. The arguments are constant references because the same
    // ones serve all the samples of the row, so they must not be moved from.
    template <typename Sample, typename... Arguments>
    void AddRow(const char* title, const Arguments&... arguments)
    {
        table.Add<YStatic>({}, title);
        for (const auto& [stateName, state] : kStates) {
            table.Add<Sample>(title, arguments...).state = state;
        }
    }

    void AddButtonsAndFields()
    {
        // The alignment is set before the content is handed to AddRow, which passes the same
        // content to the whole row.
        YContentRef presets = YContentData::CreateWithTextAndIcon("Presets", YStdIcon::Process);
        presets.MakeWritable().alignment = YAlignment::Center;
        AddRow<YSample>("Button", YControlType::Button, CenteredText("Randomize"));
        AddRow<YSample>("Caption button", YControlType::CaptionButton, presets);
        AddRow<YSample>("Field", YControlType::Edit, YContentData::CreateWithText("Lead voice"));
        AddRow<YSample>("Switcher", YControlType::Switcher, CenteredText("Minor"));
    }

    void AddMarks()
    {
        AddRow<YCheckSample>("Off", YMarkKind::CheckBox, YCheckBoxState::Off);
        AddRow<YCheckSample>("On", YMarkKind::CheckBox, YCheckBoxState::On);
        AddRow<YCheckSample>("Grayed", YMarkKind::CheckBox, YCheckBoxState::Grayed);
        AddRow<YCheckSample>("Not chosen", YMarkKind::RadioButton, YCheckBoxState::Off);
        AddRow<YCheckSample>("Chosen", YMarkKind::RadioButton, YCheckBoxState::On);
    }

    void AddValues()
    {
        AddRow<YValueSample>("Slider", YControlType::Tracker, 0.6, "-12.00 dB");
        AddRow<YValueSample>("Progress bar", YControlType::ProgressBar, 0.4);
        AddRow<YValueSample>("Knob", YControlType::Knob, 0.3, "440 Hz");
        AddRow<YValueSample>("Rotator", YControlType::Rotator, 0.75, "75%");
        AddRow<YValueSample>("Scroll bar", YControlType::HScrollBar, 0.3);
        AddRow<YValueSample>("Upright", YControlType::VScrollBar, 0.0);
    }

    void AddCollections()
    {
        // The vector is spelled out because the parameter pack of AddRow cannot deduce a type from
        // a bare braced list.
        AddRow<YTitlesSample>("Tabs", YControlType::TabSet, std::vector<YString>{"Main", "Scale"});
        AddRow<YTitlesSample>(
            "Menu bar", YControlType::MenuBar, std::vector<YString>{"File", "Edit", "View"});
        AddRow<YRowsSample>("List", YControlType::ListBox);
        AddRow<YRowsSample>("Tree", YControlType::TreeControl);
        AddRow<YRowsSample>("Menu", YControlType::Menu);
        AddRow<YSplitterSample>("Splitter");
    }

    YLayoutGrid& table;
};

const YGalleryPage page("style-states", YGalleryPage::Make<YStatesWindow>);

} // namespace
