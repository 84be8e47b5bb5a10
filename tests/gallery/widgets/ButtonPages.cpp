/*
 * Makes three gallery pages of widgets: buttons and check boxes, choices such as tabs and
 * selectors, and panels with their captions. The first two share a base window whose grid has a
 * row for each widget and a column for each pose; its AddRow returns the new controls so that the
 * derived window can adjust them. The controls are real ones that only report a fixed visual
 * state, so what a pose cannot express is set on the control itself or done by the page's driver
 * function after the window is built.
 */
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButtonWithInfo.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YColorBox.h"
#include "gui/widgets/YColorButton.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YPanelGradient.h"
#include "gui/widgets/YProgressBar.h"
#include "gui/widgets/YRepeaterButton.h"
#include "gui/widgets/YSelector.h"
#include "gui/widgets/YSpacer.h"
#include "gui/widgets/YTabSet.h"
#include "gui/window/YCaptionButton.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gallery/widgets/YPosed.h"

namespace {

constexpr YColor kAmber{0x5A, 0xB4, 0xE8, 255};

YContentRef Text(const char* text) { return YContentData::CreateWithText(text); }
YContentRef Icon(YStdIcon icon) { return YContentData::CreateWithStdIcon(icon); }

// A row for each widget, a column for each state.
class YStatesWindow : public YWindow {
protected:
    // Five poses and the column of row titles make six columns. The corner cell is skipped so that
    // the pose titles stand over their controls.
    explicit YStatesWindow(const char* title)
        : YWindow({}, title)
        , table(AddLayout<YLayoutVertical>().Add<YPanel>("table").AddLayout<YLayoutGrid>(
              1 + std::ssize(kPoses)))
    {
        table.SkipCells();
        for (const auto& [column, pose] : kPoses) {
            table.Add<YStatic>({}, column, YWidth::Growing).minClientSize.x = 190;
        }
    }

    // Adds a title and one control for each pose, which fills exactly one row of the grid. The
    // result holds the controls in the order of kPoses, so index 0 is "At rest" and index 4
    // "Disabled". The pointers do not own the controls. They have the type of the plain widget,
    // which hides the YPosed wrapper from the callers.
    template <typename Control, typename... Arguments>
    std::vector<Control*> AddRow(const char* title, const Arguments&... arguments)
    {
        std::vector<Control*> row;
        table.Add<YStatic>({}, title);
        for (const auto& [column, pose] : kPoses) {
            auto& control = table.Add<YPosed<Control>>(title, arguments...);
            // Without a pose, as in the column "At rest", the control reports its own state.
            control.pose = pose;
            // The control is really disabled where its pose is, not just painted so. No pose means
            // enabled: "At rest" and "Hot" give true, "Disabled" gives false.
            control.enabled = !pose || pose->enabled;
            row.push_back(&control);
        }
        return row;
    }

    YLayoutGrid& table;
};

class YButtonsWindow : public YStatesWindow {
public:
    YButtonsWindow()
        : YStatesWindow("Buttons and check boxes")
    {
        AddButtons();
        AddCheckBoxes();
    }

private:
    void AddButtons()
    {
        AddRow<YButton>("Button", "Randomize");
        AddRow<YButton>("Standard", YStdButton::Process);
        // The button is really switched on instead of being posed so. YPosed adds the control's
        // own pressed flag to the pose, so a pressed state that the button reports shows in the
        // other columns too.
        for (YButton* button : AddRow<YButton>("Switched", "Bypass")) {
            button->switchable = true;
            button->SetSwitched(true);
        }
        for (YButton* button : AddRow<YButton>("Flat", "Presets")) {
            button->SetStyleElementKind(false);
        }
        AddRow<YRepeaterButton>("Repeater", Icon(YStdIcon::Right));
        AddRow<YColorButton>("Colour", kAmber);
        AddRow<YButtonWithInfo>("With info", "Reset", "Removes all points.", YStdIcon::Default);
        AddRow<YButtonWithInfo>("No icon", "Invert", "Turns it upside down.");
    }

    void AddCheckBoxes()
    {
        AddRow<YCheckBox>("Off", "Keep formants");
        AddRow<YCheckBox>("On", "Keep formants", true);
        for (YCheckBox* box : AddRow<YCheckBox>("Grayed", "All bands", YCheckBoxState::Grayed)) {
            box->threeState = true;
        }
        // The two rows are paired by column: groups[0] gets both boxes of "At rest", groups[1]
        // both of "Hot", and so on. A single group would tie all ten boxes to one choice.
        const std::vector<YCheckBox*> first = AddRow<YCheckBox>("Chosen", "Analog", true);
        const std::vector<YCheckBox*> second = AddRow<YCheckBox>("Not chosen", "Linear-phase");
        for (size_t column = 0; column < std::size(groups); ++column) {
            groups[column].Add(*first[column]);
            groups[column].Add(*second[column]);
        }
        AddRow<YCheckBoxWithInfo>("Box with info", "True RMS", "Slower, but exact.", true);
    }

    // One group for each column, held by the window because the groups must outlast the
    // constructor that fills them.
    YCheckBoxGroup groups[std::size(kPoses)];
};

class YChoicesWindow : public YStatesWindow {
public:
    YChoicesWindow()
        : YStatesWindow("Tabs, selectors and progress")
    {
        AddTabs("Tabs", YTabFit::FitAll, {"Normal", "Pitch", "Random"});
        AddTabs("Scrolling", YTabFit::Scrolling, {"Low", "Middle", "High", "Air", "Side chain"});
        // The list of texts is empty because these items are added here, where the returned item
        // is needed to bind its indicator.
        for (YTabSet* tabs : AddTabs("Indicators", YTabFit::FitAll, {})) {
            tabs->AddItem("Band 1").indicator.Bind(true);
            tabs->AddItem("Band 2").indicator.Bind(false);
        }
        for (YTabSet* tabs : AddTabs("Plain", YTabFit::FitAll, {"Left", "Right"})) {
            tabs->controlType = YControlType::NoBackground;
        }
        AddSelectors("Selector");
        for (YSelector* selector : AddSelectors("Column")) {
            selector->axis = YAxis::Vertical;
            selector->alwaysTinted = true;
        }
        // The five bars get 0, 25, 50, 75 and 100 from left to right, so in this row the value
        // changes along with the pose.
        double percent = 0;
        for (YProgressBar* bar : AddRow<YProgressBar>("Progress")) {
            bar->value = percent;
            percent += 25;
        }
        // Only the bar at rest is set to 100. The other four keep the value they start with.
        AddRow<YProgressBar>("Complete")[0]->value = 100;
    }

    // These have a hot item of their own, which only the pointer sets.
    static void PointAtItems(YDesktopDriver& desktop)
    {
        // The children are picked by the state that they report, which for a posed control is its
        // pose. That selects the columns "Hot" and "Pressed", so nothing here has to know the
        // order of the grid.
        desktop.Run([&table = desktop.Find("table")] {
            for (YControl* control : table.children) {
                if (control->GetVisualState().hot) {
                    // The point is in window coordinates, four to the right of the control's
                    // middle. A control of 190 by 24 at {100, 50} gets {199, 62}. The event goes
                    // straight to the control, so several controls can have a hot item at the same
                    // time, which one real pointer could not do.
                    const YPoint point =
                        control->windowPosition + YPoint{control->size.x / 2 + 4, control->size.y / 2};
                    control->HandleEvent({YEventType::MouseMove, point.x, point.y});
                }
            }
        });
    }

private:
    // Gives the same items to the whole row and returns it, so that the caller can go on to change
    // the tab sets. An empty list leaves them without items.
    std::vector<YTabSet*> AddTabs(const char* title, YTabFit fit, std::initializer_list<const char*> texts)
    {
        const std::vector<YTabSet*> row = AddRow<YTabSet>(title, fit);
        for (YTabSet* tabs : row) {
            for (const char* text : texts) {
                tabs->AddItem(text);
            }
        }
        return row;
    }

    // Fills each selector with the same three items and returns the row, as AddTabs does.
    std::vector<YSelector*> AddSelectors(const char* title)
    {
        const std::vector<YSelector*> row = AddRow<YSelector>(title);
        for (YSelector* selector : row) {
            for (const char* text : {"major", "minor", "sus4"}) {
                selector->AddItem(text);
            }
        }
        return row;
    }
};

// What windows are laid out with, under captions whose buttons work.
class YPanelsWindow : public YWindow {
public:
    YPanelsWindow()
        : YWindow({}, "Panels, labels and captions")
    {
        help = "Every button in these captions works, but for this one.";
        AddCaptionButton(std::make_unique<YCaptionButton>("presets", Text("Presets"))).separatorBefore = true;
        auto& column = AddLayout<YLayoutVertical>();
        AddLabels(AddPanel(column, "Labels", YCaptionType::Normal));
        AddHeaders(AddPanel(column, "Headers", YCaptionType::Small));
        // Collapsed through the returned reference, after AddPanel has given it the same caption
        // buttons as the others.
        AddPanel(
            column, "A collapsed panel with a caption that is far too long for its room", YCaptionType::Large)
            .collapsed = true;
        column.Add<YSpacer>({}, YSize{1, 40}).layoutRatio = {100, 100}; // a collapsed panel asks for no room
    }

private:
    // Makes a collapsable panel whose caption has three buttons: a disabled one with an icon, one
    // made with false and one made with true, the last set apart by a separator. The vertical
    // ratio of 0 keeps the panel from growing in height, which leaves spare room to the spacer at
    // the end of the column.
    static YPanel& AddPanel(YLayout& column, const char* title, YCaptionType type)
    {
        auto& panel = column.Add<YPanel>(title);
        panel.SetCaption(title, type);
        panel.collapsable = true;
        panel.minClientSize.x = 400;
        panel.layoutRatio.y = 0;
        panel.AddCaptionButton(std::make_unique<YCaptionButton>("reset", Icon(YStdIcon::Default))).enabled =
            false;
        panel.AddCaptionButton(std::make_unique<YCaptionButton>("solo", Text("Solo"), false));
        panel.AddCaptionButton(std::make_unique<YCaptionButton>("on", Icon(YStdIcon::Enable), true))
            .separatorBefore = true;
        return panel;
    }

    // Uses two layouts of the same panel, a grid of two columns for the labelled boxes and then
    // one at the top for the wrapped text.
    static void AddLabels(YControl& panel)
    {
        auto& form = panel.AddLayout<YLayoutGrid>(2);
        // The boxes are added to the panel first. AddControlWithLabel then gets the finished
        // control together with its label and the grid.
        auto& swatch = panel.Add<YColorBox>("swatch");
        AddControlWithLabel(form, Text("Colour box"), swatch);
        auto& rounded = panel.Add<YColorBox>("rounded");
        rounded.colorSetting.own = kAmber;
        rounded.cornerRadius = 4;
        rounded.inset = 2;
        AddControlWithLabel(form, Text("Rounded, inset"), rounded);
        panel.AddLayout<YLayoutTop>()
            .Add<YStaticMultiLine>("wrapped",
                "A text of several lines wraps to the width that it gets, however often that takes it.")
            .plastic = true;
    }

    static void AddHeaders(YControl& panel)
    {
        auto& row = panel.AddLayout<YLayoutHorizontal>();
        row.Add<YPanelGradient>({}, Text("Gradient")).bottomEdge = {{YStdColor::Highlight}};
        row.Add<YPanelGradientRed>({}, Text("Red"));
        row.Add<YPanelGradientBlack>({}, Text("Black"));
    }
};

// The first button has no pose and would show a focus of its own under "At rest", so Tab moves the
// focus on.
const YGalleryPage buttons("widgets-buttons", YGalleryPage::Make<YButtonsWindow>,
    [](YDesktopDriver& desktop) { desktop.PressKey(YKeyCode::Tab); }); // the first one gives up the focus
// The window is complete when this runs, so PointAtItems can rely on the sizes and positions of
// the controls.
const YGalleryPage choices(
    "widgets-choices", YGalleryPage::Make<YChoicesWindow>, [](YDesktopDriver& desktop) {
        desktop.PressKey(YKeyCode::Tab);
        YChoicesWindow::PointAtItems(desktop);
    });
// The name is that of the caption's own button, so the pointer rests on a working button in the
// caption.
const YGalleryPage panels("widgets-panels", YGalleryPage::Make<YPanelsWindow>,
    [](YDesktopDriver& desktop) { desktop.MoveTo("Close"); });

} // namespace
