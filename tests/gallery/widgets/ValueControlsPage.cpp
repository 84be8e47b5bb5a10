/*
 * Makes the page "widgets-values", a grid of controls that edit values, with a row for each kind
 * and a column for each pose. The values belong to the window, and the controls of a row work on
 * the same ones. A change in one control therefore has to reach the others, which the shared
 * handler does by refreshing the whole list.
 */
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/widgets/YKnob.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YSwitcher.h"
#include "gui/widgets/YTracker.h"
#include "gui/widgets/YValueButton.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gallery/widgets/YPosed.h"
#include "values/UnitValues.h"

namespace {

class YValueControlsWindow : public YWindow {
public:
    // Five poses and the column of row titles make six columns. The rows are added in the body,
    // when the values below have been constructed.
    YValueControlsWindow()
        : YWindow({}, "Value controls")
        , table(AddLayout<YLayoutVertical>().Add<YPanel>("table").AddLayout<YLayoutGrid>(
              1 + std::ssize(kPoses)))
    {
        table.SkipCells();
        for (const auto& [title, pose] : kPoses) {
            table.Add<YStatic>({}, title, YWidth::Growing).minClientSize.x = 220;
        }
        AddRow<YKnob>("Knob", &frequency);
        AddRow<YRotator>("Rotator", &mix);
        AddRow<YTracker>("Tracker", &volume);
        AddRow<YTracker>("Long text", &phase);
        AddRow<YTracker>("Longer text", &shape);
        // With two values the tracker shows an interval, here from 0.25 to 0.8.
        AddRow<YTracker>("Interval", &lowest, &highest);
        AddRow<YValueButton>("Value button", &pan);
        AddRow<YSwitcher>("Switcher", &note);
    }

private:
    // The controls of a row share their values.
    template <typename Control, typename... Values> void AddRow(const char* title, Values*... values)
    {
        table.Add<YStatic>({}, title);
        // The same pointers go to the five controls of the row, which is what makes them share.
        for (const auto& [column, pose] : kPoses) {
            auto& control = table.Add<YPosed<Control>>(title, values...);
            control.pose = pose;
            control.enabled = !pose || pose->enabled;
            // The word template is required because the type of control depends on the template
            // parameter.
            control.OnChange.template AddHandler<&YValueControlsWindow::ShowValues>(this);
            // Resolved at compile time, so the other kinds need no SetCaption that takes such
            // content.
            if constexpr (std::is_same_v<Control, YKnob>) {
                control.SetCaption(YContentData::CreateWithText("Frequency"));
            }
            controls.Add(&control);
        }
    }

    // Refreshes the controls of all rows, not only those that share the changed value, so the
    // handler need not know which one changed.
    void ShowValues() { RefreshControlList(controls); }

    // The controls get pointers to these values, so they are members and not locals of the
    // constructor.
    YValueFrequency frequency{440.0};
    YValuePercents mix{0.75, 0, 1};
    YValueVolume volume{0.6};
    YValueDegreesFrom01 phase{0.75, 0, 1};
    YValueSignalGeneratorShape shape{2.3, 0, 15};
    YValuePercents lowest{0.25, 0, 1};
    YValuePercents highest{0.8, 0, 1};
    YValuePan pan{-0.26};
    YValueMIDINote note{61};
    YLayoutGrid& table;
    YArray<YControl*> controls;
};

// The first knob has no pose and would show its own focus under "At rest".
const YGalleryPage page("widgets-values", YGalleryPage::Make<YValueControlsWindow>,
    [](YDesktopDriver& desktop) { desktop.PressKey(YKeyCode::Tab); }); // the first knob gives up the focus

} // namespace
