/*
 * Tests the controls that edit a YValue: knobs, rotators, value buttons, trackers and switchers,
 * by pointer, wheel, keyboard, typed text and saved state. The fixture owns the values, the
 * desktop and one counter. Show puts a control on a fixture value and attaches the counter, and
 * ForEachDragged repeats a check for the three kinds that share the same dragging. Most expected
 * numbers start from the default of 400 in a range of 0 to 1000. The last two tests build their
 * window from one XML description instead, to check saved states and random events.
 */
#include "gui/widgets/ValueControls.h"

#include "gui/layout/YLayoutGrid.h"
#include "gui/widgets/YKnob.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YSwitcher.h"
#include "gui/widgets/YTracker.h"
#include "gui/widgets/YValueButton.h"
#include "gui/window/YStyle.h"
#include "io/Configuration.h"
#include "tests/TextPrinting.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/presets/XMLTexts.h"
#include "values/UnitValues.h"

#include <random>

namespace {

constexpr YPoint kFace{15, 15}; // of a knob; also on the track of a tracker and inside the others

// The controls stand in a panel away from the window's corner. An increment of their values is 1.
class ValueControls : public testing::Test, public YEventTarget {
protected:
    ~ValueControls() noexcept override { }

    // Opens a new window with the control on the given values and returns a reference to it. The
    // values are passed as pointers, so the control and the test work on the same objects.
    template <typename Control, typename... Values> Control& Show(Values*... values)
    {
        Control* control = nullptr;
        desktop.Show([&](YWindow& window) {
            window.position = {300, 300};
            auto& panel = window.AddLayout<YLayoutGrid>().Add<YPanel>("panel");
            panel.SetCaption("Panel");
            panel.minClientSize = {0, 40};
            panel.layoutBorder = {20, 20};
            control = &panel.AddLayout<YLayoutGrid>().template Add<Control>("control", values...);
            // The type of OnChange depends on Control, so the word template is needed for the
            // compiler to read the angle brackets as arguments.
            control->OnChange.template AddHandler<&ValueControls::Count>(this);
            window.minClientSize.x = 380;
        });
        return *control;
    }

    // The same as Show, for each of the controls that are dragged up and down.
    template <typename Check> void ForEachDragged(const Check& check)
    {
        // The return type is spelled out because a deduced one would drop the reference and return
        // a copy. It also gives the three lambdas a common type.
        const std::function<YControlValue&()> makers[] = {
            [&]() -> YControlValue& { return Show<YKnob>(&value); },
            [&]() -> YControlValue& { return Show<YRotator>(&value); },
            [&]() -> YControlValue& { return Show<YValueButton>(&value); },
        };
        for (const auto& make : makers) {
            // Reset before the control is made, so each kind starts at 400 whatever the check left
            // behind for the one before.
            value.ResetToDefault();
            YControlValue& control = make();
            SCOPED_TRACE(ToStd(GetControlTypeName(control.controlType)));
            check(control);
        }
    }

    // Where a tracker's track stands for this position.
    YTarget OnTrack(YTracker& tracker, double position)
    {
        // Walks from the left edge to the first pixel whose fraction reaches the position, so the
        // result is exact or slightly above. The position must be one the track reaches, or the
        // loop would not end.
        int32_t x = 0;
        while (tracker.GetStyle().GetTrackerFraction(tracker, x) < position) {
            ++x;
        }
        return {tracker, YPoint{x, 10}};
    }

    void Count() { ++changes; }
    // Adds to the same counter as OnChange, so a test that uses both sees their sum.
    void CountLoads(YControl& control) { control.OnStateLoaded.AddHandler<&ValueControls::Count>(this); }

    // The values are declared before the desktop. Members are destroyed in reverse order, so the
    // desktop goes first and the values outlive it.
    YValueNumber<double> value{400.0, 0, 1000};
    YValueNumber<double> upper{600.0, 0, 1000};
    YValueNumber<int32_t> threeStates{2, 0, 2};
    int changes = 0;
    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
};

constexpr double kPixelOfTrack = 8; // at most, in the units of `value`

} // namespace

TEST_F(ValueControls, ADragCountsFromWhereThePointerStays)
{
    ForEachDragged([&](YControlValue& control) {
        // 4 units a pixel: 10 pixels up turn 400 into 440, and the 7 pixels sideways don't count.
        // The pointer is back where it was pressed, so the edge of the screen can't limit a drag.
        desktop.DragBy({control, kFace}, {7, -10});
        EXPECT_EQ(value.Get(), 440);
        EXPECT_EQ(control.GetContent()->GetText(), value.GetText());
        EXPECT_EQ(desktop.Run([&] { return control.GetCursorPosition(); }), kFace);

        // Ctrl slows the drag to 1 unit a pixel, so 200 pixels down take 440 to 240.
        desktop.DragBy({control, kFace}, {0, 200}, YKey::Ctrl);
        EXPECT_EQ(value.Get(), 240);

        // In tablet mode the pointer is left to move. The step is the same, 240 + 100 * 4 = 640.
        // The flag outlives the drag and has to be cleared for the next control.
        TabletMode = true;
        desktop.DragBy({control, kFace}, {0, -100});
        TabletMode = false;
        EXPECT_EQ(value.Get(), 640);
        EXPECT_EQ(desktop.Run([&] { return control.GetCursorPosition(); }).y, kFace.y - 100);

        changes = 0;
        desktop.RightClick({control, kFace});
        // The second click finds the value at its default already and must not notify, so one
        // change is counted.
        desktop.RightClick({control, kFace});
        EXPECT_EQ(value.Get(), 400);
        EXPECT_EQ(changes, 1);
    });
}

TEST_F(ValueControls, ADragEndsWithItsOwnButtonOrWithTheCapture)
{
    ForEachDragged([&](YControlValue& control) {
        desktop.Press({control, kFace});
        // With the middle button also down, 50 pixels add 50. Its release must not end the left
        // button's drag, and the next 50 pixels add 4 each: 400 + 50 + 200 = 650.
        desktop.GetMemory().PressButton(MouseButton::Middle);
        desktop.MoveBy({0, -50});
        desktop.Release(MouseButton::Middle);
        desktop.MoveBy({0, -50});
        EXPECT_EQ(value.Get(), 650) << "finely while the middle button was held";

        changes = 0;
        desktop.PressKey(YKeyCode::Escape);
        EXPECT_EQ(value.Get(), 400);
        EXPECT_EQ(changes, 1) << "else the sound would keep the dragged value";
        // Escape put the value back without ending the drag, which counts on from the restored
        // 400.
        desktop.MoveBy({0, -1});
        EXPECT_EQ(value.Get(), 404) << "the drag goes on";

        // Losing the capture ends the drag while the button is still down, so the two pixels that
        // follow change nothing. Escape then no longer belongs to a drag and closes the window.
        desktop.Run([] { ReleaseCapture(); });
        desktop.MoveBy({0, -2});
        desktop.Release();
        EXPECT_EQ(value.Get(), 404);
        desktop.PressKey(YKeyCode::Escape);
        EXPECT_FALSE(control.IsWindowShown()) << "without a drag the key is the window's";
    });
}

TEST_F(ValueControls, WheelAndKeysStep)
{
    // notch is what one wheel step is worth. Two steps down leave 392 on a tracker and 398 on the
    // others.
    const auto check = [&](YControlValue& control, double notch) {
        desktop.TurnWheel({control, kFace}, -2);
        EXPECT_EQ(value.Get(), 400 - 2 * notch);
        // The click gives the control the keyboard. End comes first among the keys, so the value
        // the click leaves doesn't matter; from there each key starts where the one before it
        // ended.
        desktop.Click({control, kFace}, YKey::Ctrl);
        const std::pair<YKeyCode, double> keys[] = {{YKeyCode::End, 1000}, {YKeyCode::Left, 999},
            {YKeyCode::Down, 998}, {YKeyCode::Home, 0}, {YKeyCode::Up, 1}, {YKeyCode::Right, 2}};
        for (const auto& [key, expected] : keys) {
            desktop.PressKey(key);
            EXPECT_EQ(value.Get(), expected);
        }
    };
    // The tracker comes first because it relies on the untouched default. ForEachDragged resets
    // the value itself.
    check(Show<YTracker>(&value), 4);
    ForEachDragged([&](YControlValue& control) { check(control, 1); });
}

TEST_F(ValueControls, AfterADragHomeAndEndAreTheHosts)
{
    YTracker& tracker = Show<YTracker>(&value);
    const HWND host = desktop.GetMemory().AddForeignWindow({100, 100, 1000, 700});
    // Inside a foreign host window, a control that got the keyboard through the mouse passes Home
    // and End on, as a press and a release each. After Tab the same key is the control's and moves
    // the value to 0.
    desktop.Run([&] { tracker.root->AttachToHostWindow(host); });
    desktop.DragTo(OnTrack(tracker, 0.5), OnTrack(tracker, 0.7));
    const double dragged = value.Get();
    desktop.PressKey(YKeyCode::Home);
    desktop.PressKey(YKeyCode::End);
    EXPECT_EQ(value.Get(), dragged);
    EXPECT_EQ(desktop.GetMemory().TakeHostKeys(),
        (std::vector<MemoryDesktop::HostKey>{
            {VK_HOME, true}, {VK_HOME, false}, {VK_END, true}, {VK_END, false}}));

    desktop.PressKey(YKeyCode::Tab);
    desktop.PressKey(YKeyCode::Home);
    EXPECT_EQ(value.Get(), 0) << "the keyboard chose the control";
}

TEST_F(ValueControls, AKeyLeavesThePointerOfADragAlone)
{
    YTracker& tracker = Show<YTracker>(&value);
    desktop.Press(OnTrack(tracker, 0.5));
    // During the drag the pointer must keep the drag's shape here, even when a key event arrives.
    desktop.MoveTo({*tracker.root, YPoint{1, tracker.root->size.y / 2}}); // its edge has a pointer of its own
    const auto getCursor = [&] { return desktop.GetMemory().CaptureCursor().pixels; };
    const auto before = getCursor();
    desktop.HoldKey(YKeyCode::Shift);
    EXPECT_EQ(getCursor(), before);
    desktop.ReleaseKey(YKeyCode::Shift);
    desktop.Release();
    // With the drag over, the same edge shows another pointer. That proves that the comparison
    // above could have failed.
    desktop.MoveBy({0, 1});
    EXPECT_NE(getCursor(), before);
}

TEST_F(ValueControls, WhatAsksForTypingMovesNothing)
{
    // Makes the same gesture twice. With typing enabled it opens the dialog, which is cancelled
    // with the value unchanged; with typing disabled it is an ordinary drag and must change the
    // value.
    const auto check = [&](YControlValue& control, YPoint point, uint32_t keys) {
        value.ResetToDefault();
        desktop.DragBy({control, point}, {0, -5}, keys);
        desktop.Click("Cancel");
        EXPECT_EQ(value.Get(), 400);
        control.typingEnabled = false;
        desktop.DragBy({control, point}, {0, -5}, keys);
        EXPECT_NE(value.Get(), 400);
    };
    ForEachDragged([&](YControlValue& control) { check(control, kFace, YKey::Shift); });
    // No key is needed at these points: 80, 20 is beside the knob's face, and the tracker's is 10
    // pixels from its right end.
    check(Show<YKnob>(&value), {80, 20}, 0);
    auto& tracker = Show<YTracker>(&value);
    check(tracker, {tracker.size.x - 10, 10}, 0);
}

TEST_F(ValueControls, TheDialogTakesUnitsAndWords)
{
    YValueFrequency frequency;
    YValueVolume volume;
    YValueNumber<int32_t> count(50);
    const struct {
        YValue& value;
        const char *typed, *shown;
    } cases[] = {{frequency, "5 kHz", "5000 Hz"}, {frequency, "1,5k", "1500 Hz"}, {frequency, "-", "1500 Hz"},
        {volume, "silence", "silence"}, {count, "2.0", "2"}};
    for (const auto& [edited, typed, shown] : cases) {
        Show<YValueButton>(&edited);
        desktop.DoubleClick("control");
        desktop.Type(typed); // over the selected old text
        desktop.PressKey(YKeyCode::Enter);
        EXPECT_EQ(edited.GetText(), shown) << typed;
    }
}

TEST_F(ValueControls, ATrackerFollowsThePointerAndShowsItsValue)
{
    auto& tracker = Show<YTracker>(&value);
    desktop.Press(OnTrack(tracker, 0.8));
    EXPECT_NEAR(value.Get(), 800, kPixelOfTrack);
    // At about 800 the track is filled past its middle. Once the value drops to 200 the middle is
    // empty, while the point at 0.1 is still filled.
    const YColor filled = desktop.GetPixel(OnTrack(tracker, 0.5));
    desktop.MoveTo(OnTrack(tracker, 0.2));
    EXPECT_NEAR(value.Get(), 200, kPixelOfTrack);
    EXPECT_NE(desktop.GetPixel(OnTrack(tracker, 0.5)), filled);
    EXPECT_EQ(desktop.GetPixel(OnTrack(tracker, 0.1)), filled);
    // Beyond the left end the value stops at 0, and the distance below the track doesn't matter.
    desktop.MoveBy({-200, 100});
    desktop.Release();
    EXPECT_EQ(value.Get(), 0);

    // Unlike the left button, these drags don't jump to the pointer but add 1 unit a pixel to the
    // current value: 0 + 30 + 30 = 60. The move after the release adds nothing, and a plain right
    // click restores the default.
    desktop.DragBy({tracker, kFace}, {0, -30}, 0, MouseButton::Middle);
    desktop.DragBy({tracker, kFace}, {0, -30}, YKey::Ctrl, MouseButton::Right);
    desktop.MoveBy({0, -3});
    EXPECT_EQ(value.Get(), 60);
    desktop.RightClick({tracker, kFace});
    EXPECT_EQ(value.Get(), 400);
}

TEST_F(ValueControls, AnIntervalKeepsItsEndsInOrder)
{
    auto& tracker = Show<YTracker>(&value, &upper);
    // Alt directs the wheel to the upper end, which moves by one notch of 4.
    desktop.TurnWheel(tracker, 1, YKey::Alt);
    EXPECT_EQ(upper.Get(), 604);
    // On an interval the right button places the upper end instead of restoring the default. The
    // track is then filled between the ends: 0.5 is inside, and 0.2 and 0.9 are outside.
    desktop.RightClick(OnTrack(tracker, 0.7));
    EXPECT_NEAR(upper.Get(), 700, kPixelOfTrack);
    EXPECT_NE(desktop.GetPixel(OnTrack(tracker, 0.5)), desktop.GetPixel(OnTrack(tracker, 0.2)));
    EXPECT_EQ(desktop.GetPixel(OnTrack(tracker, 0.9)), desktop.GetPixel(OnTrack(tracker, 0.2)));

    const double before = upper.Get();
    // The left button moves the lower end, here past the upper one at about 700. The ends change
    // roles: the lower value takes over the old upper one, and the upper follows the pointer to
    // 900.
    desktop.Press(OnTrack(tracker, 0.9));
    EXPECT_DOUBLE_EQ(value.Get(), before);
    EXPECT_NEAR(upper.Get(), 900, kPixelOfTrack);
    // Backspace during the drag restores both ends, not just the one that was being dragged.
    desktop.PressKey(YKeyCode::Backspace);
    desktop.Release();
    EXPECT_DOUBLE_EQ(value.Get(), 400);
    EXPECT_DOUBLE_EQ(upper.Get(), before);

    value.SetFormat("{0.0}");
    upper.SetFormat("{0.0}");
    // An upper end of 100 would be below the lower end of 400, so the two are put in order.
    desktop.Run([&] { tracker.OnMaxValueTextEntered("100"); });
    EXPECT_EQ(tracker.GetContent()->GetText(), "100 .. 400");
}

TEST_F(ValueControls, AValueButtonWithFewStatesIsClickedNotDragged)
{
    YValueNumber<int32_t>& states = threeStates;
    auto& button = Show<YValueButton>(&states);
    // With three states a press opens a menu in place of a drag, so the 5 pixels have no effect.
    desktop.DragBy(button, {0, 5});
    desktop.PressKey(YKeyCode::Escape); // the menu has opened
    EXPECT_EQ(states.Get(), 2);

    button.clickSteps = true;
    // Steps wrap around: a click takes 2 to 0, and two right clicks go back through 2 to 1. Ctrl
    // with the right button restores the default of 2. These four are the changes counted below;
    // the closed menu added none.
    desktop.Click(button);
    EXPECT_EQ(button.GetContent()->GetText(), "0");
    desktop.RightClick(button);
    desktop.RightClick(button);
    EXPECT_EQ(states.Get(), 1);
    desktop.RightClick(button, YKey::Ctrl);
    EXPECT_EQ(states.Get(), 2);
    EXPECT_EQ(changes, 4);

    // With 20 states the button is dragged again, at one state a pixel: 2 + 5 = 7.
    states.SetRange(0, 19);
    desktop.DragBy(Show<YValueButton>(&states), {0, -5});
    EXPECT_EQ(states.Get(), 7);
}

TEST_F(ValueControls, ASwitcherStepsWithButtonsWheelAndKeys)
{
    auto& switcher = Show<YSwitcher>(&value);
    // Holding the button for a second gives two steps in all, from 400 to 402.
    desktop.Press("Up");
    desktop.AdvanceClock(1000);
    desktop.Release();
    EXPECT_EQ(value.Get(), 402);
    desktop.Click("Down");
    EXPECT_EQ(value.Get(), 401);
    // The wheel is turned over a button inside the switcher and still steps the value, by 1 a
    // notch.
    desktop.TurnWheel("Down", 3);
    EXPECT_EQ(value.Get(), 404);

    desktop.Run([&] { switcher.SetButtonsVisible(false); });
    EXPECT_FALSE(desktop.IsShown("Up") || desktop.IsShown("Down"));
    desktop.Click(switcher);
    desktop.PressKey(YKeyCode::Down);
    EXPECT_EQ(value.Get(), 403);
    EXPECT_EQ(switcher.GetContent()->GetText(), value.GetText());
    // Two steps from the held button, one from Down, three from the wheel and one from the key.
    // Clicking the switcher itself added none.
    EXPECT_EQ(changes, 7);
}

TEST_F(ValueControls, EachKindTakesOneRowOfAForm)
{
    desktop.Show([&](YWindow& window) {
        const auto label = YContentData::CreateWithText("Depth");
        auto& form = window.AddLayout<YLayoutGrid>(2);
        CreateValueControl(form, YEditorMode::Knobs, label, "knob", &value);
        // This value is handed over with its unique_ptr, while the other rows point to the
        // fixture's value.
        CreateValueControl(form, YEditorMode::Sliders, label, "slider", std::make_unique<YValuePan>());
        CreateValueControl(form, YEditorMode::Buttons, label, "button", &value);
        CreateTrackerWithLabel(form, YEditorMode::Knobs, label, "last", &value);
    });
    const YRect knob = desktop.Find<YKnob>("knob").ComputeRectangle();
    const YRect label = desktop.Find("sliderLabel").ComputeRectangle();
    const YRect slider = desktop.Find<YTracker>("slider").ComputeRectangle();
    // The knob spans both columns, from the labels' left edge to the right edge of the controls.
    // The slider's row has its label in the first column and starts below it.
    EXPECT_EQ(knob.left, label.left);
    EXPECT_EQ(knob.right, slider.right);
    EXPECT_GT(label.top, knob.bottom);
    EXPECT_EQ(desktop.Find<YValueButton>("button").ComputeRectangle().left, slider.left);
    // Made by CreateTrackerWithLabel, so it is a tracker in the second column even in the mode for
    // knobs.
    EXPECT_EQ(desktop.Find<YTracker>("last").ComputeRectangle().left, slider.left);
}

namespace {

// Includes awkward cases for the random test: a range of zero length, where normalising could
// divide by zero, and controls without a value.
constexpr char kDescription[] = R"(
    <window><grid>
        <knob id="knob"><value type="frequency"/></knob>
        <rotator id="rotator"><Value type="percents" value="0.5"/></rotator>
        <tracker id="interval"><value type="int" value="20"/><maxvalue type="int" value="70"/></tracker>
        <switcher id="switcher"><value type="stdfont"/></switcher>
        <tracker id="flat"><value type="frequency" min="0" max="0"/></tracker>
        <knob id="bare"/><tracker/><rotator/><switcher/>
    </grid></window>)";

} // namespace

TEST_F(ValueControls, DescribedValuesComeBackWithTheState)
{
    const auto show = [&]() -> YWindow& {
        return desktop.Show([](YWindow& window) { window.LoadFromXml(Parse(kDescription)); });
    };
    const auto textOf = [&](const char* name) {
        return desktop.Find<YControlValue>(name).GetContent()->GetText();
    };
    YXMLItem state("state");
    YWindow& first = show();
    // The knob is found while the lambda is being made, before Run starts.
    desktop.Run([&, &knob = desktop.Find<YKnob>("knob")] { knob.OnValueTextEntered("2.5 kHz"); });
    desktop.TurnWheel("interval", 1, YKey::Alt);
    desktop.Run([&] { first.StoreState(state); });

    YWindow& second = show();
    // Attached before the state is loaded, or the event would be missed. No OnChange handler is
    // attached in these windows, so the count of 1 below is this knob's load alone.
    CountLoads(desktop.Find("knob"));
    desktop.Run([&] { second.LoadState(state); });
    EXPECT_EQ(textOf("knob"), "2500 Hz");
    // The turn with Alt raised the upper end from 70 to 71, and both ends came back.
    EXPECT_EQ(textOf("interval"), "20 .. 71");
    EXPECT_EQ(textOf("bare"), "");
    EXPECT_EQ(changes, 1);
}

TEST_F(ValueControls, RandomInputLeavesNumbers)
{
    YWindow& window = desktop.Show([&](YWindow& window) {
        window.LoadFromXml(Parse(kDescription));
        // Escape is among the random keys and would otherwise close the window in the middle of
        // the loop.
        window.closeOnEscape = false;
        YLayout& form = *window.layouts[0];
        form.Add<YValueButton>({}, &value);
        form.Add<YValueButton>({}, &threeStates).clickSteps = true;
        form.Add<YValueButton>({}).clickSteps = true;
    });
    constexpr YKeyCode kKeys[] = {
        YKeyCode::Home, YKeyCode::End, YKeyCode::Up, YKeyCode::Escape, YKeyCode::Enter};
    desktop.Run([&] {
        std::mt19937 random(16);
        // Gives 0 to count - 1, so count must be above zero.
        const auto below = [&](int count) { return static_cast<int32_t>(random() % count); };
        for (int i = 0; i < 3000; ++i) {
            // The window may have children that don't edit a value; the cast gives null for them
            // and the turn is skipped.
            auto* const control =
                dynamic_cast<YControlValue*>(window.children[below(window.children.GetCount())]);
            if (!control) {
                continue;
            }
            if (i % 20 == 0) {
                // Widths go up to 2 * 59 = 118 and heights up to 2 * 19 = 38. The factor of 0
                // makes a size of zero frequent.
                control->size = {below(3) * below(60), below(3) * below(20)};
                control->UpdateGeometryAll();
                control->RepaintNow();
            }
            // The points run from -10 to 129 across and from -10 to 39 down, so many fall outside
            // the control.
            const YPoint point = control->windowPosition + YPoint{below(140) - 10, below(50) - 10};
            // The event goes straight to the control, in any order and without a matching press or
            // release, which a real pointer would not produce.
            control->DispatchEvent({static_cast<YEventType>(below(static_cast<int>(YEventType::Character))),
                point.x, point.y, static_cast<uint32_t>(below(128)), kKeys[below(5)], 0, below(2000) - 1000});
            for (const YValueEnd end : {YValueEnd::Value, YValueEnd::Maximum}) {
                // A control without a value, or without an upper end, gives null here, which is
                // accepted. What exists must still normalise to a number.
                ASSERT_FALSE(control->GetValue(end) && std::isnan(control->GetValue(end)->GetNormalized()));
            }
        }
    });
}
