/*
 * Drives the editor window of a modulator the way a user would, with clicks, typing, drags and
 * wheel turns on a simulated desktop, and checks the result in the plugin, in the sound and in
 * what the host records. Each test sets up targets or values, calls Open, which stores the window
 * that Find and the helpers built on it search, and then compares rows, texts or parameter values.
 * Host automation and state loads are mixed in while entries, menus, drags or dialogs are under
 * way. Changes that reach the window later are awaited with WaitUntil or Settle before they are
 * checked.
 */
#include "tests/editor/EditorTest.h"

#include "core/Clipboard.h"
#include "editor/modulators/YLFOEditor.h"
#include "editor/targets/YTargetPanel.h"
#include "gui/generators/YEnvelopeEditor.h"
#include "gui/generators/YSignalGeneratorEditor.h"
#include "gui/trees/YStringListBoxWithTree.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YTabSet.h"
#include "gui/window/YWindows.h"
#include "tests/gui/HelpCheck.h"

#include <random>
#include <semaphore>

namespace {

using Names = std::vector<YString>;
using Automation = std::map<int32_t, double>;

// Opens the host's editor before each test, since the buttons that lead to the modulator windows
// are clicked there.
class ModulatorWindows : public EditorTest {
protected:
    ModulatorWindows() { host.Open(); }

    // Searches the parameters by identifier and throws if there is none, so a misspelt name ends
    // the test instead of passing on a wrong index.
    int32_t IndexOf(const YString& identifier)
    {
        for (int32_t index = 0; index < plugin.GetTotalParameterCount(); ++index) {
            if (plugin.GetParameterID(index) == identifier) {
                return index;
            }
        }
        throw std::runtime_error("There is no such parameter.");
    }

    // Leaves the modulator with exactly these targets in this order. The names must not be empty,
    // as names[0] is read unconditionally.
    void SetTargets(const Names& names)
    {
        modulator.KeepFirstTarget();
        modulator.AssignTarget(0, IndexOf(names[0]));
        modulator.GetFirstTarget().parameterEnabled = true;
        for (int32_t index = 1; index < std::ssize(names); ++index) {
            // The first argument is the position of the preceding target, so names[1] goes in
            // behind target 0, names[2] behind target 1, and GetTargets()[i] matches names[i].
            modulator.AddTarget(index - 1, IndexOf(names[index]));
        }
    }

    // Keeps the window that comes up on top for all later lookups. The cast to a reference throws
    // if the click brought up anything else. After the window closes the pointer is stale until
    // Open is called again.
    YLFOEditor& Open(const char* button = "lfo0")
    {
        desktop.Click(button);
        return *(window = &dynamic_cast<YLFOEditor&>(desktop.GetTopWindow()));
    }

    // Searches below the stored window, so Open has to come first.
    template <typename Control = YControl> Control& Find(const char* name)
    {
        return desktop.Find<Control>(name, window);
    }

    // Copies the texts inside desktop.Run, so that the comparison afterwards no longer touches the
    // list or its items.
    Names GetRows()
    {
        auto& list = Find<YStringListBox>("List");
        return desktop.Run([&] {
            Names names;
            for (const YStringListBoxItem* row : list.GetItems()) {
                names.push_back(row->text);
            }
            return names;
        });
    }

    // Clicks the middle of a part of the row. The part is chosen by a member function pointer, by
    // default the whole row, or GetCheckBoxRect for the box. A part from 10 to 30 is hit at 20.
    void ClickRow(int32_t index, YRect (YListBoxBase::*part)(int32_t) const = &YListBoxBase::GetItemRect)
    {
        auto& list = Find<YStringListBox>("List");
        const YRect place = desktop.Run([&] { return (list.*part)(index); });
        desktop.Click({list, YPoint{(place.left + place.right) / 2, (place.top + place.bottom) / 2}});
    }

    // Clicks a little inside the top left corner of the tab, so the width of the tab hardly
    // matters.
    void ClickTab(int32_t index)
    {
        auto& tabs = Find<YTabSet>("Mode");
        const YRect tab = desktop.Run([&] { return tabs.GetItemRect(index); });
        desktop.Click({tabs, YPoint{tab.left + 20, tab.top + 8}});
    }

    // Needs an open parameter selector. It is looked up on the whole desktop, not below the
    // modulator window, and the parameter is selected by index instead of by clicking through the
    // tree.
    void Choose(const YString& identifier)
    {
        auto& selector = desktop.Find<YStringListBoxWithTree>("ParameterSelector");
        desktop.Run([&] { selector.SelectValue(IndexOf(identifier)); });
        desktop.Click("Ok");
    }

    // An open menu is itself a list box and the top window. Without one the cast throws.
    void ChooseInMenu(int32_t row)
    {
        auto& menu = dynamic_cast<YListBoxBase&>(desktop.GetTopWindow());
        const YRect place = desktop.Run([&] { return menu.GetItemRect(row); });
        desktop.Click({menu, YPoint{place.left + 30, place.top + 8}});
    }

    // A click with Shift opens a text entry on the control, and Enter commits what was typed.
    void Enter(const char* name, const YString& text)
    {
        desktop.Click(Find(name), YKey::Shift);
        desktop.Type(text);
        desktop.PressKey(YKeyCode::Enter);
    }

    // The text belongs to the control's content, which is reached by a cast that throws for
    // controls without content.
    YString GetText(YControl& control)
    {
        return desktop.Run([&] { return dynamic_cast<YControlContent&>(control).GetContent()->GetText(); });
    }

    // Goes through all windows there are and counts just the modulator editors, so selectors,
    // menus and messages don't matter.
    int32_t CountWindows()
    {
        return desktop.Run([] {
            return static_cast<int32_t>(std::ranges::count_if(YWindows::Get().windows,
                [](YControl* other) { return dynamic_cast<YLFOEditor*>(other) != nullptr; }));
        });
    }

    // By how many decibels the level of a steady tone varies.
    double MeasureSwing()
    {
        // This first stretch is played and dropped, so that the transition after a switch doesn't
        // count as swing.
        host.Play(40);
        double lowest = 1e9, highest = 0;
        for (int32_t step = 0; step < 45; ++step) {
            const double peak = std::ranges::max(host.Play(2));
            lowest = std::min(lowest, peak);
            highest = std::max(highest, peak);
        }
        // A peak that falls from 1.0 to 0.5 gives 20 * log10(2), about 6.02 dB, so a limit of 6
        // asks for nearly a factor of two. Pure silence would give 0 / 0, a NaN, which fails both
        // kinds of comparison.
        return 20 * std::log10(highest / lowest);
    }

    YLFO& modulator = plugin.modulators[0];
    // Not owned. It is null until Open has been called.
    YLFOEditor* window = nullptr;
};

TEST_F(ModulatorWindows, AnAddedTargetIsHeardUntilTheBoxIsCleared)
{
    plugin.dryWet.asFloat.value = 0;
    modulator.frequency.asFloat.value = 1;
    Open();
    EXPECT_EQ(desktop.Run([&] { return FindHelpFaults(*window); }), "");
    desktop.Click(Find("add"));
    Choose("Output gain");
    // The first row shows parameter 0 although the first target has no name yet. Adding a second
    // target must not turn that display into an assignment.
    EXPECT_EQ(GetRows(), (Names{plugin.GetParameterID(0), "Output gain"}));
    EXPECT_EQ(GetText(Find("Parameter")), "Output gain");
    EXPECT_TRUE(modulator.GetFirstTarget().parameterName.IsEmpty()) << "it is only shown";
    Enter("Depth", "25");
    desktop.RequestClose(*window);
    EXPECT_EQ(CountWindows(), 0);
    // The new target has a depth now, but the modulator as a whole is still off, so the level
    // stays steady.
    EXPECT_LT(MeasureSwing(), 0.1);

    desktop.Click("enable0");
    EXPECT_EQ(CountWindows(), 0) << "the box is no part of the button";
    EXPECT_GT(MeasureSwing(), 6);
    desktop.Click("enable0");
    EXPECT_LT(MeasureSwing(), 0.1);
    // Switching off also gives the modulated parameter its own value back.
    EXPECT_NEAR(plugin.outputGain.GetFloat(), 0, 1e-9);

    // Taken while the box is clear, for comparison once the host has switched the modulator on.
    // The box follows automation with a delay, hence the wait for its state and then for the
    // painting.
    const YColor withoutTick = desktop.GetPixel("enable0");
    plugin.SetParameter(IndexOf("LFO 1 - Enabled"), 1, YParameterChange::Notify);
    EXPECT_TRUE(WaitUntil([&] { return static_cast<bool>(modulator.enableBox); }));
    desktop.Settle();
    EXPECT_NE(desktop.GetPixel("enable0"), withoutTick);
}

TEST_F(ModulatorWindows, TargetsAreTickedChosenAndDeleted)
{
    Open();
    // Ticking the box does assign the parameter that was merely displayed, so the target now has
    // its name.
    ClickRow(0, &YListBoxBase::GetCheckBoxRect);
    EXPECT_TRUE(modulator.GetFirstTarget().parameterEnabled);
    EXPECT_EQ(modulator.GetFirstTarget().parameterName, plugin.GetParameterID(0));

    // This button exchanges the parameter of the selected target, whereas "add" makes a new one.
    desktop.Click(Find("Parameter"));
    Choose("Input gain");
    for (const char* name : {"Band limit 1", "Output gain"}) {
        // A new target goes in right behind the selected one. With row 0 selected each time, "Band
        // limit 1" lands in row 1 and is then pushed to row 2 by "Output gain".
        ClickRow(0);
        desktop.Click(Find("add"));
        Choose(name);
    }
    // Cancelling the selector must not leave a row behind.
    desktop.Click(Find("add"));
    desktop.Click("Cancel");
    EXPECT_EQ(GetRows(), (Names{"Input gain", "Output gain", "Band limit 1"}));

    ClickRow(2);
    desktop.Click(Find("delete"));
    // After the last row is deleted, the row before it becomes the selected one.
    EXPECT_EQ(GetText(Find("Parameter")), "Output gain");
    ClickRow(0);
    desktop.Click(Find("delete"));
    // The click before this one removed "Input gain" and left one row. This one is refused with a
    // message, and the remaining target moves up to be the first.
    desktop.Click(Find("delete"));
    EXPECT_TRUE(desktop.IsShown("There must be at least one parameter."));
    EXPECT_EQ(GetRows(), Names{"Output gain"});
    EXPECT_EQ(modulator.GetFirstTarget().parameterIndex, IndexOf("Output gain"));

    // Dismisses the message, which would otherwise stay on top of the window.
    desktop.PressKey(YKeyCode::Enter);
    auto& list = Find<YStringListBox>("List");
    const YRect row = desktop.Run([&] { return list.GetItemRect(0); });
    // A double click well to the right of the box opens the selector for that row, and the choice
    // replaces its parameter instead of adding a row.
    desktop.DoubleClick({list, YPoint{row.left + 100, row.top + 8}});
    Choose("Band limit 2");
    EXPECT_EQ(GetRows(), Names{"Band limit 2"});
}

TEST_F(ModulatorWindows, TwoQuickClicksOnABoxOnlySwitchItsTarget)
{
    SetTargets({"Input gain", "Output gain"});
    Open();
    auto& list = Find<YStringListBox>("List");
    const YRect box = desktop.Run([&] { return list.GetCheckBoxRect(1); });
    // Elsewhere on the row a double click opens the selector. On the box it counts as two
    // switches, so no window may come up and the target ends enabled.
    desktop.DoubleClick({list, YPoint{box.left + 5, box.top + 5}});
    EXPECT_EQ(&desktop.GetTopWindow(), window);
    EXPECT_TRUE(modulator.GetTargets()[1]->parameterEnabled);
}

TEST_F(ModulatorWindows, TheSettingsAreThoseOfTheSelectedTarget)
{
    SetTargets({"Input gain", "Output gain"});
    YLFOParameter& second = *modulator.GetTargets()[1];
    // Gives one sign per control in the order of the list, so "++-+-" means that RangeMode, Value
    // and Depth can be used while MaxValue and UseFirstRange can't.
    const auto getUsable = [&] {
        std::string usable;
        for (const char* name : {"RangeMode", "Value", "MaxValue", "Depth", "UseFirstRange"}) {
            usable += Find(name).enabled ? '+' : '-';
        }
        return usable;
    };
    Open();
    // The first target is selected here. It can't take over the range of the first one, so
    // UseFirstRange is off.
    EXPECT_EQ(getUsable(), "++-+-");
    ClickRow(1);
    desktop.Click(Find("RangeMode"));
    ChooseInMenu(4);
    EXPECT_EQ(second.rangeMode, YRangeMode::Interval);
    // An interval has two ends instead of a depth, so MaxValue and Depth change places.
    // UseFirstRange is on because the second target is selected.
    EXPECT_EQ(getUsable(), "+++-+");
    Enter("MaxValue", "24");
    // Typing 24 puts the upper end at 1.0, the top of the range, and must leave the lower end at
    // 0.5.
    EXPECT_EQ(std::pair(second.value.GetFloat(), second.maxValue.GetFloat()), std::pair(0.5, 1.0));
    desktop.Click(Find("Invert"));
    desktop.Click(Find("UseFirstRange"));
    // With the range taken from the first target, its own four controls are locked. Just the
    // switch itself stays usable, to get back.
    EXPECT_EQ(getUsable(), "----+");
    EXPECT_TRUE(second.invert && second.useFirstRange);
    EXPECT_FALSE(modulator.GetFirstTarget().invert);

    auto& shape = Find<YEnvelopeEditorControl>("Shape");
    EXPECT_FALSE(Find("Graph").IsEnabled());
    // The graph takes no input until the shape is enabled.
    desktop.Click(FindCaptionButton("ShapeEnabled", &shape));
    // Adds a point in the middle, a fifth of the height below the top, so at about 0.8. The
    // untouched shape gives 0.5 there, so a result above 0.65 shows that the point has arrived.
    desktop.DoubleClick({Find("Graph"), YPoint{Find("Graph").size.x / 2, Find("Graph").size.y / 5}});
    EXPECT_TRUE(second.shapeEnabled);
    EXPECT_GT(second.shapeComputer.GetValue(0.5), 0.65) << "the sound uses the new point";
    EXPECT_NEAR(modulator.GetFirstTarget().shapeComputer.GetValue(0.5), 0.5, 0.01);
}

TEST_F(ModulatorWindows, ValuesAreTypedInTheTargetsUnits)
{
    SetTargets({"Input gain", "Band limit 1"});
    const int32_t limit = IndexOf("Band limit 1");
    const YParameterDescriptor& value = modulator.GetTargets()[1]->value;
    Open();
    ClickRow(1);
    // Each pair holds the typed text and the value it must lead to. The order counts: "-5" is
    // refused and leaves the 200 of the pair before, while "1" and "99999" are limited to 20 and
    // 20000.
    for (const auto& [typed, meant] :
        {std::pair("200", "200"), {"-5", "200"}, {"1", "20"}, {"99999", "20000"}}) {
        Enter("Value", typed);
        EXPECT_NEAR(value.GetFloat(), plugin.ParseParameterValueName(limit, meant), 1e-6) << typed;
    }
    EXPECT_EQ(GetText(Find("Value")), "20.0 kHz");
    // An empty entry leaves the value at 1, the top that 99999 was limited to.
    Enter("Value", "");
    EXPECT_EQ(value.GetFloat(), 1);
}

TEST_F(ModulatorWindows, TheHostRecordsTheFirstFourTargets)
{
    SetTargets({"Input gain", "Output gain", "Band limit 1", "Band limit 2", "Band limit 3"});
    Open();
    // Drops whatever has been recorded so far, so that the first row is compared with its own
    // change alone.
    host.TakeAutomation();
    // One entry per row. The range of the first target has no number in its name, targets 2 to 4
    // do, and the fifth has no parameter for the host, so nothing may be recorded for it.
    const Automation expected[] = {{{IndexOf("LFO 1 - Range"), 0.25}},
        {{IndexOf("LFO 1 - Parameter 2 Range"), 0.25}}, {{IndexOf("LFO 1 - Parameter 3 Range"), 0.25}},
        {{IndexOf("LFO 1 - Parameter 4 Range"), 0.25}}, {}};
    for (int32_t row = 0; row < std::ssize(expected); ++row) {
        ClickRow(row);
        Enter("Depth", "25");
        EXPECT_EQ(host.TakeAutomation(), expected[row]) << row;
        // The fifth target must take its depth as well, even though the host hears nothing of it.
        EXPECT_EQ(modulator.GetTargets()[row]->range.GetFloat(), 0.25);
    }
}

TEST_F(ModulatorWindows, AutomationShowsAndBreaksNoDrag)
{
    SetTargets({"Input gain", "Output gain"});
    const YParameterDescriptor& value = modulator.GetTargets()[1]->value;
    Open();
    ClickRow(1);
    // Starts a drag on one control and keeps the button down while automation changes another
    // control of the same target.
    desktop.Press({Find("Value"), YPoint{20, 10}});
    desktop.MoveBy({10, -10});
    const double halfway = value.GetFloat();
    // The drag so far has been recorded too. It is dropped here, so that the check below sees just
    // what the refresh might send.
    host.TakeAutomation();

    plugin.SetParameter(IndexOf("LFO 1 - Parameter 2 Range"), 0.125, YParameterChange::Notify);
    auto& depth = Find<YControlContent>("Depth");
    EXPECT_TRUE(WaitUntil([&] { return depth.GetContent()->GetText() == "12.5%"; }));
    EXPECT_EQ(host.TakeAutomation(), Automation{}) << "a refresh tells nobody";
    // Moves on in the same direction. The value must rise above halfway, which shows that the
    // refresh didn't end the drag.
    desktop.MoveBy({20, -20});
    desktop.Release();
    EXPECT_GT(value.GetFloat(), halfway);
}

TEST_F(ModulatorWindows, TheHostRecordsShapeAndEnvelope)
{
    Open();
    host.TakeAutomation();

    desktop.TurnWheel(Find("Smoothness"), 3);
    // If the parameter wasn't recorded, the map's operator[] yields 0 and the comparison fails
    // without an exception.
    EXPECT_GT(host.TakeAutomation()[IndexOf("LFO 1 - Shape - Smoothness")], 0);
    const int32_t attack = IndexOf("LFO 1 - Envelope - Attack");
    const double before = plugin.GetParameter(attack);
    // The attack control is on the third tab, so that has to be in front before the wheel can
    // reach it.
    ClickTab(2);
    desktop.TurnWheel(Find("Attack"), 3);
    EXPECT_GT(host.TakeAutomation()[attack], before);

    auto& signal = Find<YSignalGeneratorEditor>("SignalGenerator");
    // Posts the events of the generator directly. Their indices count from 0 and the parameter
    // names from 1, so step 2 is reported as "Value 3" and type 3 as "Shape 4".
    desktop.Run([&] {
        signal.OnStepSequenceChange.Post({&signal, 2});
        signal.OnStepTypesChange.Post({&signal, 3});
        signal.OnPhaseChange.Post({&signal});
    });
    Names told;
    // The map is sorted by parameter index, so the names come in the order of the parameters and
    // not in that of the events.
    for (const auto& [index, position] : host.TakeAutomation()) {
        told.push_back(plugin.GetParameterName(index));
    }
    EXPECT_EQ(told, (Names{"Value 3", "Shape 4", "Phase"}));
}

TEST_F(ModulatorWindows, CopyPasteAndPresets)
{
    SetTargets({"Input gain", "Output gain"});
    Open();
    ClickTab(3);
    EXPECT_EQ(modulator.mode, YModulatorMode::Random);
    desktop.Click(FindCaptionButton("AutomationR", window));
    EXPECT_TRUE(modulator.automationR);
    // The second click takes AutomationR back, so the copy carries one switch that is off next to
    // two that are on.
    desktop.Click(FindCaptionButton("AutomationR", window));
    desktop.Click(FindCaptionButton("AutomationW", window));
    desktop.Click(FindCaptionButton("RestoreWhenDisabled", &Find("LFOParameters")));
    desktop.Click(FindCaptionButton("ModulatorCopy", window));
    desktop.RequestClose(*window);

    YLFO& other = plugin.modulators[1];
    // From here on the helpers work on the window of the second modulator.
    Open("lfo1");
    desktop.Click(FindCaptionButton("ModulatorPaste", window));
    EXPECT_TRUE(other.automationW && other.restoreWhenDisabled && !other.automationR);
    EXPECT_EQ(Find<YTabSet>("Mode").GetSelected(), 3);

    // Well-formed XML, but not what the copy button writes. The paste must be refused and leave
    // the mode alone.
    desktop.Run([] { SetClipboardText("<Modulator/>"); });
    desktop.Click(FindCaptionButton("ModulatorPaste", window));
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(other.mode, YModulatorMode::Random) << "other data changes nothing";

    desktop.Click(FindCaptionButton("random", window));
    EXPECT_EQ(desktop.GetTopWindow().caption, "Information");
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(other.mode, YModulatorMode::Random) << "there is nothing to mix yet";

    // Both presets have the same mode, so the result is tab 4 whichever of them the random choice
    // takes.
    folder.Write("YModulatorpresets.xml",
        R"(<presets><preset name="A" Mode="Pitch"/><preset name="B" Mode="Pitch"/></presets>)");
    desktop.Click(FindCaptionButton("random", window));
    EXPECT_EQ(Find<YTabSet>("Mode").GetSelected(), 4);
    // With Shift the same button leads back to the tab that was selected before the random choice.
    desktop.Click(FindCaptionButton("random", window), YKey::Shift);
    EXPECT_EQ(Find<YTabSet>("Mode").GetSelected(), 3);
    desktop.Click(FindCaptionButton("presetnext", window));
    EXPECT_EQ(Find<YTabSet>("Mode").GetSelected(), 4);
    // The presets name nothing but a mode, so the targets that came with the paste must still be
    // there.
    EXPECT_EQ(GetRows(), (Names{"Input gain", "Output gain"}));
}

TEST_F(ModulatorWindows, LearningRecordsWhatIsMoved)
{
    SetTargets({"Band limit 1"});
    YControl& button = desktop.Find("lfo0");
    // Starts learning from the open menu and turns the control twice. The second turn must not add
    // the same parameter again.
    const auto learn = [&](int32_t menuRow, const char* control) {
        ChooseInMenu(menuRow);
        EXPECT_EQ(GetText(button), "REC");
        desktop.TurnWheel(control, 5);
        desktop.TurnWheel(control, 5);
    };
    desktop.RightClick(button);
    // Opening the menu and leaving it must not start learning.
    desktop.PressKey(YKeyCode::Escape);
    EXPECT_FALSE(modulator.IsLearning());

    desktop.RightClick(button);
    learn(0, "InputGain.Editor");
    // While learning, a click on the button ends it and doesn't open the window.
    desktop.Click(button);
    EXPECT_EQ(GetText(button), "Modulator 1");
    EXPECT_EQ(CountWindows(), 0);
    Open();
    // The first menu row adds to the existing targets. The second one, used below, replaces them.
    EXPECT_EQ(GetRows(), (Names{"Band limit 1", "Input gain"}));

    YButton& pencil = desktop.Find<YButton>("Menu", &button);
    desktop.Run([&] { pencil.Click(); }); // the window may cover it
    learn(1, "OutputGain.Editor");
    // The window opened above must be gone after learning has begun from the menu.
    EXPECT_EQ(CountWindows(), 0);
    desktop.Click(pencil);
    Open();
    EXPECT_EQ(GetRows(), Names{"Output gain"});
}

TEST_F(ModulatorWindows, ALoadUnderTheSelectorDropsTheChoice)
{
    SetTargets({"Band limit 1", "Band limit 2"});
    const YXMLItem state = host.SaveState();
    SetTargets({"Input gain", "Output gain", "Band limit 3"});
    Open();
    ClickRow(1);
    desktop.Click(Find("Parameter"));
    // The selector is still open for row 1 of the old targets. The load replaces them, so the
    // choice confirmed below has lost its target and must change nothing.
    host.LoadState(state);
    desktop.Settle();
    Choose("Band limit 4");
    EXPECT_EQ(GetRows(), (Names{"Band limit 1", "Band limit 2"}));
    // The window itself goes on working, and the entry reaches the second of the loaded targets.
    Enter("Depth", "25");
    EXPECT_EQ(modulator.GetTargets()[1]->range.GetFloat(), 0.25);
}

TEST_F(ModulatorWindows, CancellingAShapeKeepsWhatWasLoadedMeanwhile)
{
    // The whole signal as XML text, so that any difference in it shows up in one comparison.
    const auto getShape = [&] {
        YXMLItem shape("shape");
        modulator.signal.SaveToXml(shape);
        return ToXML(shape);
    };
    // Checks that the drag really changes the shape, as otherwise the comparison after Escape
    // would prove nothing.
    const auto draw = [&] {
        const std::string before = getShape();
        desktop.DragTo({"graph", YPoint{80, 100}}, {"graph", YPoint{130, 60}}, YKey::Ctrl);
        EXPECT_NE(getShape(), before);
    };
    modulator.signal.steps.values[0] = 0.25;
    modulator.signal.shapeEnvelope.points[1]->y = 0.5;
    const YXMLItem state = host.SaveState();
    const std::string loaded = getShape();
    Open();
    // The name hides the member here and is the index of the edit button, 0 or 1. Find still uses
    // the member.
    for (const int32_t window : {0, 1}) {
        for (const bool drawsAgain : {false, true}) {
            SCOPED_TRACE(testing::Message() << "window " << window << ", draws again: " << drawsAgain);
            // Makes the shape differ from the loaded state before the dialog opens. Escape could
            // otherwise bring back the shape from before the load without being noticed.
            modulator.signal.steps.values[0] = -0.75;
            modulator.signal.shapeEnvelope.points[1]->y = -0.75;
            std::vector<YControl*> buttons;
            std::ranges::copy_if(Find("Trackers").children, std::back_inserter(buttons),
                [](YControl* child) { return child->name == "edit"; });
            desktop.Click(*buttons[window]);
            draw();
            host.LoadState(state);
            desktop.Settle();
            // A stroke after the load has to be undone by Escape as well, and again only back to
            // the loaded shape.
            if (drawsAgain) {
                draw();
            }
            desktop.PressKey(YKeyCode::Escape);
            EXPECT_EQ(getShape(), loaded);
        }
    }
}

TEST_F(ModulatorWindows, AnEntryOrAMenuGoesWithItsTargetButNotWithAutomation)
{
    SetTargets({"Input gain", "Output gain", "Band limit 1"});
    const YLFOParameter& first = modulator.GetFirstTarget();
    Open();
    desktop.Click(Find("Depth"), YKey::Shift);
    desktop.Type("2");
    plugin.SetParameter(IndexOf("LFO 1 - Range"), 0.125, YParameterChange::Notify);
    auto& depth = Find<YControlContent>("Depth");
    EXPECT_TRUE(WaitUntil([&] { return depth.GetContent()->GetText() == "12.5%"; }));
    // The control already shows 12.5%, but the entry still holds the "2". With this digit it reads
    // "25" and gives 0.25.
    desktop.Type("5");
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(first.range.GetFloat(), 0.25);

    // Runs once with a text entry and once with a menu. Each pass deletes the first target, so of
    // the three one is left at the end.
    for (const auto& [control, keys] :
        {std::pair<const char*, uint32_t>("Depth", YKey::Shift), {"RangeMode", 0}}) {
        desktop.Click(Find(control), keys);
        EXPECT_NE(&desktop.GetTopWindow(), window);
        modulator.DeleteTarget(0);
        desktop.Settle();
        EXPECT_EQ(&desktop.GetTopWindow(), window) << control;
    }
}

TEST_F(ModulatorWindows, AWindowIsDismissedUnderItsSelector)
{
    YButton& button = desktop.Find<YButton>("lfo0");
    // Closing the host comes last, because nothing in the loop opens its editor again.
    const std::function<void()> dismissals[] = {[&] { modulator.CloseEditor(); },
        [&] { desktop.Run([&] { button.Click(); }); }, [&] { host.Close(); }};
    for (int32_t way = 0; way < 3; ++way) {
        Open();
        desktop.Click(Find("add"));
        dismissals[way]();
        desktop.Settle();
        EXPECT_FALSE(desktop.IsShown("ParameterSelector"));
        EXPECT_EQ(CountWindows(), way == 1) << "a second click opens a new one";
        EXPECT_EQ(plugin.modulatorEditors[0] != nullptr, way == 1);
        // Closes the new window that the second way leaves open, so that each pass starts without
        // one.
        modulator.CloseEditor();
        desktop.Settle();
    }
}

TEST_F(ModulatorWindows, RandomInputWhileAnotherThreadPlaysAndLoads)
{
    SetTargets({"Band limit 1"});
    const YXMLItem one = host.SaveState();
    SetTargets({"Input gain", "Output gain", "Band limit 3"});
    modulator.SwitchByBox(true);
    for (YLFOParameter* target : modulator.GetTargets()) {
        target->shapeEnabled = true;
    }
    const YXMLItem three = host.SaveState();
    Open();
    YControl& panel = Find("LFOParameters");
    const YPoint corner = desktop.Run([&] { return panel.GetScreenPosition(); });
    const YSize size = panel.size;
    // The places to click are computed once from the corner of the panel, so the window must
    // neither be dragged away nor be closed by Escape.
    desktop.Run([&] { window->movable = window->closeOnEscape = false; });

    std::counting_semaphore<> due(0);
    constexpr int32_t kSteps = 16;
    const int32_t automated = IndexOf("LFO 1 - Parameter 2 Value");
    std::thread other([&] {
        for (int32_t step = 0; step < kSteps; ++step) {
            // Waits for one release per step. Both loops run kSteps times, so the thread gets all
            // it waits for and can be joined.
            due.acquire();
            host.Play(1);
            plugin.SetParameter(automated, 1.0 * step / kSteps, YParameterChange::Notify);
            if (step % 3 == 0) {
                // Loads happen in steps 0, 3, 6, 9, 12 and 15, taking turns between one target and
                // three, so the number of rows changes under the user's hands.
                host.LoadState(step % 2 ? three : one);
            }
        }
    });
    // The constant seed makes the sequence of inputs the same in each run. How the two threads
    // interleave still varies.
    std::mt19937 random(24);
    const auto draw = [&](int32_t count) { return static_cast<int32_t>(random() % count); };
    for (int32_t step = 0; step < kSteps; ++step) {
        // Leaves out the top 30 pixels of the panel.
        const YTarget place = YTarget::OnScreen(corner + YPoint{draw(size.x), 30 + draw(size.y - 30)});
        due.release();
        switch (draw(4)) {
        case 0: desktop.DoubleClick(place); break;
        case 1: desktop.RightClick(place); break;
        default: desktop.DragBy(place, {draw(41) - 20, draw(41) - 20});
        }
        // Dismisses what the input may have opened, by turns with Enter and Escape.
        desktop.PressKey(step % 2 ? YKeyCode::Escape : YKeyCode::Enter);
    }
    other.join();
    // The last load decides the final state, so the rows can be checked whatever the random input
    // has done.
    host.LoadState(three);
    desktop.Settle();
    EXPECT_EQ(GetRows(), (Names{"Input gain", "Output gain", "Band limit 3"}));
}

TEST_F(ModulatorWindows, TheMenuOfAllModulatorsOpens)
{
    desktop.Click("LFOMenu");
    // The first entry switches all modulators off at once.
    ChooseInMenu(0);
    EXPECT_FALSE(plugin.modulatorsEnabled);
}

TEST_F(ModulatorWindows, AMultiParameterRestoresNoBackup)
{
    YMultiParameter& multiParameter = plugin.multiParameters[0];
    // Shows the panel in a bare window of its own, without the editor that normally surrounds it.
    desktop.Show([&](YWindow& shown) {
        shown.SetClientControl(&shown.Add<YTargetPanel<YMultiParameterParameter>>(multiParameter));
    });
    desktop.Click("add");
    Choose("Output gain");
    desktop.TurnWheel("Depth", -1);
    EXPECT_LT(host.TakeAutomation().at(IndexOf("MultiParameter 1 - Parameter 2 Range")), 1);
    // Changes the parameter after it has become a target. Unlike a modulator that is switched off,
    // the deleted target must not bring back an earlier value.
    plugin.outputGain.asFloat.value = -6;
    desktop.Click("delete");
    EXPECT_EQ(multiParameter.GetTargets().GetCount(), 1);
    EXPECT_EQ(plugin.outputGain.GetFloat(), -6);
    YControl& shown = desktop.GetTopWindow();
    // The panel refers to a multiparameter of the plugin, so the window is deleted here, before
    // the fixture takes the plugin down.
    desktop.Run([&] { delete &shown; });
}

} // namespace
