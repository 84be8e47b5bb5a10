/*
 * Tests labels, color controls, buttons, check boxes and the buttons of captions by operating them
 * on a simulated desktop. Show fills a column with controls, Listen ties an event to a letter that
 * is added to heard, and flag and index are variables that controls are bound to. TakeHeard
 * returns the letters and clears them, while heard read directly has all of them since the test
 * began or they were last taken. Results are checked in the bound variables, in the order of the
 * letters and in what is drawn. Caption buttons have a fixture of their own, which lists the
 * visible ones from right to left.
 */
#include "gui/layout/YLayoutGrid.h"
#include "gui/widgets/YButtonWithInfo.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YColorBox.h"
#include "gui/widgets/YColorButton.h"
#include "gui/widgets/YPanelGradient.h"
#include "gui/widgets/YRepeaterButton.h"
#include "gui/window/YCaptionButton.h"
#include "tests/gui/widgets/WidgetFixture.h"
#include "tests/presets/XMLTexts.h"

namespace {

using enum YCheckBoxState;
using Statics = WidgetFixture;
using Buttons = WidgetFixture;
using CheckBoxes = WidgetFixture;

// The first three members run against the order of the digits in XML, where E8B45A loads as this
// color.
constexpr YColor kAmber{0x5A, 0xB4, 0xE8, 255};
constexpr YPoint kMark{5, 9}; // inside the mark of a check box, beside the tick

} // namespace

// ---- Labels and panels

TEST_F(Statics, ALabelStandsBeforeItsControlAndSharesItsFate)
{
    desktop.Show([](YWindow& window) {
        auto& form = window.AddLayout<YLayoutGrid>(2);
        for (const char* name : {"first", "second"}) {
            // With two columns each label and its control fill one row. The label is found under
            // the name of the control with Label behind it.
            AddControlWithLabel(form, YContentData::CreateWithText("Label"), window.Add<YButton>(name, name));
        }
    });
    YControl &second = desktop.Find("second"), &label = desktop.Find("secondLabel");
    EXPECT_LT(label.windowPosition.x, second.windowPosition.x);
    EXPECT_GT(label.windowPosition.y, desktop.Find("firstLabel").windowPosition.y);

    // Tab goes from first straight to second, as the label between them takes no focus.
    desktop.Click("first");
    desktop.PressKey(YKeyCode::Tab);
    EXPECT_TRUE(second.IsFocusedControl());
    desktop.Run([&] { second.SetEnabled(false); });
    EXPECT_FALSE(label.IsEnabled());
    desktop.Run([&] { second.SetVisible(false); });
    EXPECT_FALSE(desktop.IsShown("secondLabel"));
}

TEST_F(Statics, SwatchesAndGradientsShowTheirColors)
{
    Show([&](YLayout& column) {
        auto& box = column.Add<YColorBox>("box");
        box.colorSetting.own = kAmber;
        box.inset = 3;
        box.minClientSize.y = 20;
        auto& header = column.Add<YPanelGradientRed>("header", YContentData::CreateWithText("x"));
        Listen<'C'>(header.OnChange);
    });
    // An inset of 3 leaves the pixels 0 to 2 free, so the color begins at 3.
    EXPECT_EQ(desktop.GetPixel({"box", YPoint{3, 3}}), kAmber);
    EXPECT_NE(desktop.GetPixel({"box", YPoint{2, 3}}), kAmber);
    // Red falls from about 128 at the top edge to less than 110 at the place that the bare name
    // stands for, which an even fill could not give.
    EXPECT_NEAR(desktop.GetPixel({"header", YPoint{100, 0}}).red, 128, 3);
    EXPECT_LT(desktop.GetPixel("header").red, 110);
    desktop.Click("header");
    EXPECT_EQ(heard, "C");
}

// ---- Buttons

TEST_F(Buttons, AClickNeedsItsPressAndAReleaseInside)
{
    Show([&](YLayout& column) {
        Listen<'K'>(column.Add<YButton>("button", "Go").OnClick);
        column.Add<YButton>("next", "Next");
    });
    // The press alone is silent, and the click comes with the release. A double click counts as
    // two clicks.
    desktop.Press("button");
    EXPECT_EQ(TakeHeard(), "");
    desktop.Release();
    EXPECT_EQ(TakeHeard(), "K");
    desktop.DoubleClick("button");
    EXPECT_EQ(TakeHeard(), "KK");
    // The drag ends 30 pixels lower, off the button, so its press comes to nothing. So does a
    // release of Enter that had no press before it.
    desktop.DragBy("button", {0, 30});
    desktop.ReleaseKey(YKeyCode::Enter);
    EXPECT_EQ(TakeHeard(), "");

    // The second HoldKey acts as the repeat of a key that stays down. It adds no click of its own.
    desktop.HoldKey(YKeyCode::Enter);
    desktop.HoldKey(YKeyCode::Enter);
    desktop.ReleaseKey(YKeyCode::Enter);
    EXPECT_EQ(TakeHeard(), "K");

    // Tab takes the focus away while Enter is down, which ends the press without a click. The
    // letters are next taken after the mouse case below, so that check covers both presses that
    // were broken off.
    desktop.HoldKey(YKeyCode::Enter);
    desktop.PressKey(YKeyCode::Tab);
    EXPECT_FALSE(desktop.Find<YButton>("button").IsShownPressed());
    desktop.ReleaseKey(YKeyCode::Enter);

    desktop.Press("button");
    desktop.FocusOtherProgram();
    desktop.Release();
    EXPECT_EQ(TakeHeard(), "");
    EXPECT_FALSE(desktop.Find<YButton>("button").IsShownPressed());
}

TEST_F(Buttons, EnterEndsADialogThroughItsDefaultButtonWhileThatCanBeClicked)
{
    YWindow& dialog = desktop.Make<YWindow>();
    // Without the return type the lambda would drop the reference, but yes has to be the very
    // button in the dialog.
    YButton& yes = desktop.Run([&]() -> YButton& {
        auto& column = dialog.AddLayout<YLayoutGrid>();
        // The focus is on another control, so Enter reaches the button as the default one and not
        // as the focused one.
        column.Add<YControl>("other").SetFocus();
        auto& button = column.Add<YButton>("yes", YStdButton::Yes);
        button.SetDefault();
        button.SetEnabled(false);
        return button;
    });
    // The dialog stays open during the next steps. The button is first disabled and then enabled
    // but hidden, and both times Enter gives no answer.
    const auto answer = desktop.Begin([&] { return dialog.ShowModal(nullptr); });
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_FALSE(answer.IsGiven());
    desktop.Run([&] {
        yes.SetEnabled(true);
        yes.SetVisible(false);
    });
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_FALSE(answer.IsGiven());
    desktop.Run([&] { yes.SetVisible(true); });
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(answer.Get(), YModalValue::Yes);
}

TEST_F(Buttons, ASwitchFlipsItsVariableAndItsFace)
{
    Show([&](YLayout& column) {
        auto& button = column.Add<YButton>("switch", "Play");
        button.switchable = true;
        button.SetSwitchedSource(&flag);
        button.SetAlternativeContent(YContentData::CreateWithText("Stop"));
        Listen<'C'>(button.OnChange);
        Listen<'K'>(button.OnClick);
    });
    // The button is found by the text it shows, so the click on Stop also proves that its face has
    // changed.
    desktop.Click("Play");
    EXPECT_TRUE(flag);
    desktop.Click("Stop");
    EXPECT_FALSE(flag);
    // Switching from code raises neither event. The four letters belong to the two clicks, each
    // with the change before the click.
    desktop.Run([&button = desktop.Find<YButton>("switch")] { button.SetSwitched(true); });
    EXPECT_EQ(heard, "CKCK");
}

TEST_F(Buttons, AGroupHasOneSelection)
{
    Show([&](YLayout& column) {
        // This pointer ends with the lambda, so from then on the buttons have to keep the group
        // alive. The group writes the number of the selected button to index.
        const auto group = std::make_shared<YButtonGroup>(YButtonGroup{&index});
        column.Add<YButton>("stays", "A").JoinGroup(group, 5);
        auto& leaves = column.Add<YButton>("leaves", "B");
        leaves.JoinGroup(group, 7);
        leaves.maySwitchOff = true;
    });
    // A second click on A leaves 5 in place. B may switch off, so it gives 7 and then -1, which
    // stands for no selection.
    for (const auto& [clicked, selection] : {std::pair{"A", 5}, {"A", 5}, {"B", 7}, {"B", -1}}) {
        desktop.Click(clicked);
        EXPECT_EQ(index, selection) << clicked;
    }

    YXMLItem state = Parse(R"(<b switched="1"/>)");
    // Loading the same state twice shows that it sets the switch and does not flip it: a flip
    // would bring index to -1 the second time.
    for (int time = 0; time < 2; ++time) {
        desktop.Run([&, &leaves = desktop.Find("leaves")] { leaves.LoadState(state); });
        EXPECT_EQ(index, 7);
    }
}

TEST_F(Buttons, ARepeaterSpeedsUpUntilItIsReleasedOrLosesTheMouse)
{
    Show([&](YLayout& column) { Listen<'K'>(column.Add<YRepeaterButton>("more", "More").OnClick); });
    desktop.Press("more");
    // The first click comes with the press, before the clock moves. The hundred steps of 10 add
    // six more, which makes seven, and the release adds none.
    for (int step = 0; step < 100; ++step) {
        desktop.AdvanceClock(10);
    }
    EXPECT_EQ(TakeHeard().size(), 7u);
    desktop.Release();
    desktop.AdvanceClock(1000);
    EXPECT_EQ(TakeHeard(), "");

    // The mouse is lost right after the press, so that first click is the only one, however far
    // the clock goes.
    desktop.Press("more");
    desktop.FocusOtherProgram();
    desktop.AdvanceClock(1000);
    EXPECT_EQ(TakeHeard(), "K");
}

TEST_F(Buttons, AColorButtonShowsAndRestoresItsVariable)
{
    YColor color{1, 2, 3, 255};
    // The button works on the variable itself, so the last check can read color without asking the
    // button.
    Show([&](YLayout& column) { column.Add<YColorButton>("color", &color); });
    auto& button = desktop.Find<YColorButton>("color");
    YXMLItem state, silent;
    desktop.Run([&] { button.LoadFromXml(Parse(R"(<b color="E8B45A"/>)")); });
    EXPECT_EQ(desktop.GetPixel("color"), kAmber);
    desktop.Run([&] {
        button.StoreState(state);
        button.SetColor(YColor{});
        button.LoadState(state);
        // A state that names no color has to leave the one just restored.
        button.LoadState(silent);
    });
    EXPECT_EQ(color, kAmber);
}

TEST_F(Buttons, AnExplanationTakesALineOfItsOwn)
{
    Show([&](YLayout& column) {
        column.Add<YButton>("plain", "Title");
        column.Add<YButtonWithInfo>("button", "Title", "Explanation", YStdIcon::Default);
        column.Add<YCheckBoxWithInfo>("box", "Title", "Explanation");
    });
    for (const char* name : {"button", "box"}) {
        // Asking for 8 pixels more keeps a slight difference in the borders from passing for a
        // second line.
        EXPECT_GT(desktop.Find(name).size.y, desktop.Find("plain").size.y + 8) << name;
    }
}

// ---- Check boxes

TEST_F(CheckBoxes, ThePressAndEnterToggleTheVariableAndTheMark)
{
    Show([&](YLayout& column) { Listen<'C'>(column.Add<YCheckBox>("box", "Label", &flag).OnChange); });
    // Unlike a button, a check box acts on the press, and the release changes nothing more.
    desktop.Press("box");
    EXPECT_TRUE(flag);
    desktop.Release();
    // The mark makes this pixel bright in green and its absence leaves it dark. The gap between
    // 100 and 150 keeps the two apart.
    EXPECT_GT(desktop.GetPixel({"box", kMark}).green, 150);
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_FALSE(flag);
    EXPECT_LT(desktop.GetPixel({"box", kMark}).green, 100);
    desktop.DoubleClick("box");
    // The double click toggles twice and leaves flag false, so the true comes from SetCheck, which
    // raises no event. The four letters are the press, Enter and the two clicks.
    desktop.Run([&box = desktop.Find<YCheckBox>("box")] { box.SetCheck(true); });
    EXPECT_TRUE(flag);
    EXPECT_EQ(heard, "CCCC");
}

TEST_F(CheckBoxes, AHeldEnterTogglesOnce)
{
    Show([&](YLayout& column) { column.Add<YCheckBox>("box", "Label", &flag).SetFocus(); });
    desktop.HoldKey(YKeyCode::Enter);
    desktop.HoldKey(YKeyCode::Enter);
    EXPECT_TRUE(flag);

    // The box does not see this release. It has to forget the held key when the focus goes, or the
    // last Enter would pass for one more repeat and toggle nothing.
    desktop.FocusOtherProgram(); // where the key is released
    desktop.ReleaseKey(YKeyCode::Enter);
    desktop.Click("box");
    EXPECT_FALSE(flag);
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_TRUE(flag);
}

TEST_F(CheckBoxes, ThreeStatesGoRoundWhereTheVariableCanHoldThem)
{
    // A value outside the three states. Binding the box to it has to turn it into Grayed before
    // the first click.
    auto state = YCheckBoxState{7};
    Show([&](YLayout& column) {
        column.Add<YCheckBox>("state", "", &state).threeState = true;
        column.Add<YCheckBox>("flag", "", &flag).threeState = true;
    });
    EXPECT_EQ(state, Grayed);
    // A bool cannot hold a third state, so the box on flag goes between true and false although
    // its threeState is set, while the other goes from Grayed to Off, On and Grayed again.
    for (const auto& [nextState, nextFlag] : {std::pair{Off, true}, {On, false}, {Grayed, true}}) {
        desktop.Click("state");
        desktop.Click("flag");
        EXPECT_EQ(state, nextState);
        EXPECT_EQ(flag, nextFlag);
    }
}

TEST_F(CheckBoxes, AGroupKeepsOneOnAndEitherSideMayGoFirst)
{
    std::array on{true, false, true};
    // Being optional, the group can be ended while boxes that joined it are still there.
    std::optional<YCheckBoxGroup> group(std::in_place);
    Show([&](YLayout& column) {
        for (int i = 0; i < 3; ++i) {
            // The variables are set before the boxes join. The first one that is on stays on, so c
            // is turned off when it comes after a.
            group->Add(column.Add<YCheckBox>(std::array{"a", "b", "c"}[i], "", &on[i]));
        }
    });
    EXPECT_EQ(on, (std::array{true, false, false}));
    // The second click on b must not turn it off, as the group would then have none that is on.
    for (int time = 0; time < 2; ++time) {
        desktop.Click("b");
        EXPECT_EQ(on, (std::array{false, true, false}));
    }
    // The group has to let go of a deleted box, or a later click could reach into freed memory.
    desktop.Run([&box = desktop.Find("a")] { delete &box; });
    desktop.Click("c");
    EXPECT_EQ(on, (std::array{false, false, true}));
    // Without its group c is a box like others, and a click turns it off again.
    desktop.Run([&] { group.reset(); });
    desktop.Click("c");
    EXPECT_FALSE(on[2]);
}

// ---- The buttons of captions

namespace {

class CaptionButtons : public WidgetFixture {
protected:
    YWindow& ShowResizable()
    {
        return desktop.Show([](YWindow& window) {
            window.SetCaption("Title");
            window.minClientSize = {300, 100};
            window.autoDetectMinimalSize = false;
            window.size = {320, 160};
        });
    }

    // From right to left.
    std::string ListButtons(const YControl& captioned)
    {
        // A map runs through its keys in rising order, so the negative x puts the rightmost button
        // first. A button is left out if it or its parent is hidden.
        std::map<int32_t, std::string> byPlace;
        for (const YControl* button : desktop.Find("CaptionPanel", &captioned).children) {
            if (button->visible && button->parent->visible) {
                byPlace[-button->windowPosition.x] = ToStd(button->name) + " ";
            }
        }
        std::string names;
        for (const auto& [place, name] : byPlace) {
            names += name;
        }
        return names;
    }

    void RemoveButtons(YOnItemParams<YCaptionButton*>& click)
    {
        // Runs during the click of one of the buttons that it deletes, so raising the event has to
        // bear the loss of its own button. The sender is the control that owns the caption.
        static_cast<YControl*>(click.sender)->DeleteCaptionButtons();
    }

    // The state is a value of its own when given as false, and a variable that the button switches
    // when given as &flag.
    static YCaptionButton& AddSwitch(YControl& control, const char* text, const YValueStorage<bool>& state)
    {
        return control.AddCaptionButton(
            std::make_unique<YCaptionButton>(text, YContentData::CreateWithText(text), state));
    }

    void ListenAndRemove(YCaptionButton& button)
    {
        button.OnClick.AddHandler<&CaptionButtons::RemoveButtons>(this);
    }
};

} // namespace

TEST_F(CaptionButtons, FollowWhatTheWindowAllows)
{
    YWindow& window = ShowResizable();
    // Each step builds on those before it. Maximize goes when the window is collapsed or its
    // height is fixed, and Help when the parent's help is used. Clearing the flags takes Close and
    // Minimize but not Collapse. The added buttons are listed by their place in captionButtons and
    // not by their text, the later one further to the right. The buttons that remain are still
    // there after DeleteChildren, and without a caption there are none.
    const std::pair<std::function<void()>, const char*> steps[] = {
        {[] {}, "Close Maximize Minimize "},
        {[&] { window.help = "Help", window.captionFlags.help = window.collapsable = true; },
            "Close Maximize Minimize Collapse Help "},
        {[&] { window.SetCollapsed(true); }, "Close Minimize Collapse Help "},
        {[&] { window.SetCollapsed(false); }, "Close Maximize Minimize Collapse Help "},
        {[&] { window.useParentHelp = true, window.resizableY = false; }, "Close Minimize Collapse "},
        {[&] { AddSwitch(window, "A", false), AddSwitch(window, "B", false); },
            "Close Minimize Collapse Button1 Button0 "},
        {[&] { window.captionFlags = {}, window.captionButtons[1]->visible = false; }, "Collapse Button0 "},
        {[&] { window.DeleteChildren(); }, "Collapse Button0 "},
        {[&] { window.captionType = YCaptionType::None; }, ""},
    };
    for (const auto& [change, buttons] : steps) {
        desktop.Run([&] {
            change();
            window.Invalidate();
        });
        EXPECT_EQ(ListButtons(window), buttons);
    }
}

TEST_F(CaptionButtons, LeaveTheHostsWindowAlone)
{
    YWindow &editor = ShowResizable(), &dialog = ShowResizable();
    const HWND host = desktop.GetMemory().AddForeignWindow({100, 100, 700, 600});
    desktop.Run([&] {
        // The attached editor keeps Close alone. The dialog is not attached itself, but the host's
        // window costs it Minimize as well.
        editor.AttachToHostWindow(host);
        editor.Invalidate();
        dialog.Invalidate();
    });
    EXPECT_EQ(ListButtons(editor), "Close ");
    EXPECT_EQ(ListButtons(dialog), "Close Maximize ") << "the host would be minimised along with it";
}

TEST_F(CaptionButtons, OfferHelpWhereTheControlsInsideHaveSome)
{
    Show([](YLayout& column) {
        for (const char* const name : {"silent", "explained"}) {
            auto& section = column.Add<YPanel>(name);
            section.SetCaption(name);
            section.minClientSize.y = 20;
            section.Add<YControl>("child");
        }
    });
    YControl& explained = desktop.Find("explained");
    desktop.Run([&] {
        // Both sections hold a control called child, so the search has to be limited to the right
        // section.
        desktop.Find("child", &explained).SetHelp("<name>Child</name> has help.");
        // The section is given no help itself: the button rests on this flag and on the help of
        // the control inside.
        explained.captionFlags.help = true;
        explained.Invalidate();
    });
    EXPECT_EQ(ListButtons(explained), "Help ");
    EXPECT_EQ(ListButtons(desktop.Find("silent")), "");
}

TEST_F(CaptionButtons, MaximizeMoveAndCloseTheWindow)
{
    YWindow& window = ShowResizable();
    const auto isMaximized = [&] { return desktop.Run([&] { return window.IsMaximized(); }); };
    desktop.Click("Maximize");
    EXPECT_TRUE(isMaximized());
    EXPECT_TRUE(desktop.Find<YButton>("Maximize").IsSwitched());
    // This point is on the caption, to the left of the buttons. A double click there undoes
    // Maximize, and the button has to show that although it was not clicked.
    desktop.DoubleClick({window, YPoint{60, 14}});
    EXPECT_FALSE(isMaximized());
    EXPECT_FALSE(desktop.Find<YButton>("Maximize").IsSwitched());

    // Taken once the window is back from being maximized, so the drag of 15 by 10 is the whole
    // difference.
    const YPoint before = window.position;
    desktop.DragBy({window, YPoint{60, 14}}, {15, 10});
    EXPECT_EQ(window.position, (before + YPoint{15, 10}));
    desktop.Click("Close");
    EXPECT_TRUE(desktop.GetShownWindows().empty());
}

TEST_F(CaptionButtons, CollapseAPanelByButtonAndByDoubleClick)
{
    Show([](YLayout& column) {
        auto& section = column.Add<YPanel>("section");
        section.SetCaption("Section");
        section.collapsable = true;
        section.minClientSize.y = 50;
    });
    YControl& section = desktop.Find("section");
    desktop.Click("Collapse");
    EXPECT_TRUE(section.collapsed);
    desktop.DoubleClick({section, YPoint{40, 10}});
    EXPECT_FALSE(section.collapsed);
    // The panel is open, collapsed and open again. If the two clicks also counted as a double
    // click on the caption, a third change would leave it collapsed.
    desktop.DoubleClick("Collapse");
    EXPECT_FALSE(section.collapsed) << "two clicks on the button, and none on the caption";
}

TEST_F(CaptionButtons, ALongCaptionEndsBeforeThem)
{
    Show([](YLayout& column) {
        auto& section = column.Add<YPanel>("section");
        section.SetCaption("A");
        section.collapsable = true;
    });
    // Returns a copy, as the picture ends with the lambda. The row at GetHeight() begins right
    // behind the last pixel and so marks the end.
    const auto getButtonPixels = [&] {
        const YBitmap picture = desktop.TakePicture(desktop.Find("Collapse"));
        return std::vector<YColor>(picture.GetPixels(), picture.GetRow(picture.GetHeight()));
    };
    // The button beside a short caption is the measure. If the long text ran into it, some pixel
    // would differ.
    const std::vector<YColor> clear = getButtonPixels();
    desktop.Run([&section = desktop.Find("section")] {
        section.SetCaption("WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW");
    });
    EXPECT_TRUE(getButtonPixels() == clear);
}

TEST_F(CaptionButtons, ASpecialOneWorksItsRecordAndGoesWithIt)
{
    Show([&](YLayout& column) {
        auto& section = column.Add<YPanel>("section");
        section.SetCaption("Section");
        // The content is disabled, but the buttons in the caption have to work all the same.
        section.contentEnabled = false;
        // This is the record that the section keeps. The power outside the lambda is the control
        // that shows it, and the style finds the one from the other.
        YCaptionButton& power = AddSwitch(section, "Off", &flag);
        power.switchedContent = YContentData::CreateWithText("Running");
        power.separatorBefore = true;
        Listen<'K'>(power.OnClick);
        ListenAndRemove(AddSwitch(section, "Remove", false));
    });
    YControl &section = desktop.Find("section"), &power = desktop.Find("Off");
    EXPECT_EQ(
        desktop.Run([&] { return section.GetStyle().GetSpecialCaptionButtons(*section.captionButtons[0]); }),
        &power);
    // Remove was added second and stands to the right of power, so this is the gap between them,
    // which the separator makes at least 8 pixels wide.
    EXPECT_GE(desktop.Find("Remove").windowPosition.x - power.windowPosition.x - power.size.x, 8);
    desktop.Click("Off");
    EXPECT_TRUE(flag);
    // With flag on, the button shows its switched content, so it is now found as Running.
    desktop.Click("Running");
    EXPECT_FALSE(flag);
    EXPECT_EQ(heard, "KK");

    // The handler deletes both records while Remove is being clicked, and their controls have to
    // go with them. The section is not collapsable, so no other button remains.
    desktop.Click("Remove");
    EXPECT_EQ(ListButtons(section), "");
}
