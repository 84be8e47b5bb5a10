/*
 * Drives the multiparameter strips and their editor window with simulated clicks and keys, then
 * checks the shown texts, the stored values and the loudness of a played tone. The fixture
 * prepares the plugin before the host opens the editor. Its helpers look for strips on the whole
 * desktop and for the window's controls inside `window`, which Open has to set first. State
 * written straight into a multiparameter needs Refresh or a settled desktop before open controls
 * are read. A derived fixture starts a gain measurement over two banks, and its tests end that run
 * in different ways.
 */
#include "tests/editor/EditorTest.h"

#include "core/text/NumberText.h"
#include "editor/multiparameters/YBankPanel.h"
#include "editor/multiparameters/YMultiParameterEditor.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YColorBox.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YKnob.h"
#include "gui/widgets/YScroller.h"
#include "gui/widgets/YValueButton.h"
#include "tests/gui/HelpCheck.h"

#include <random>
#include <semaphore>

namespace {

using Texts = std::vector<YString>;

class MultiParameterWindows : public EditorTest {
protected:
    MultiParameterWindows()
    {
        // The plugin gets its state before the host opens it, so the editor is built from these
        // values and needs no refresh.
        plugin.dryWet.asFloat.value = 0;
        plugin.activePresets.Add({"Plain", {}});
        plugin.activePresetEdit = true;
        host.Open();
    }

    // Each goes through its whole range.
    void SetTargets(const Texts& names)
    {
        // The first target is kept and given a new parameter, and further names are added behind
        // it. So the list may not be empty, and the order of the names is the order of the rows in
        // the bank panel.
        first.KeepFirstTarget();
        first.AssignTarget(0, plugin.FindParameterIndex(names[0]));
        first.GetFirstTarget().parameterEnabled = true;
        for (int32_t index = 1; index < std::ssize(names); ++index) {
            first.AddTarget(index - 1, plugin.FindParameterIndex(names[index]));
        }
        Refresh();
    }

    // "Input gain" and "Output gain", in decibels.
    void SetBanks(const std::vector<std::pair<int, int>>& gains)
    {
        // Mode and count come before SetTargets, whose Refresh then shows them. The bank values
        // are written after that Refresh, so tests open the window once this is done.
        first.mode = YMultiParameterMode::Banks;
        first.bankCount = static_cast<int32_t>(gains.size());
        SetTargets({"Input gain", "Output gain"});
        for (size_t bank = 0; bank < gains.size(); ++bank) {
            for (YMultiParameterParameter* target : first.GetTargets()) {
                // A pair belongs to one bank: {2, -9} as the second pair puts 2 dB of input gain
                // and -9 dB of output gain into bank 1.
                const int gain = target == &first.GetFirstTarget() ? gains[bank].first : gains[bank].second;
                // The plugin parses the decibels as it would a typed text, so the bank holds the
                // value in the parameter's own terms.
                target->bankValues[bank] = static_cast<float>(
                    plugin.ParseParameterValueName(target->parameterIndex, IntegerToString(gain)));
            }
        }
    }

    void Refresh()
    {
        desktop.Run([&] { plugin.UpdateEditor(); });
    }

    YControl& Strip(int32_t index = 0) { return desktop.Find("multiparam" + IntegerToString(index)); }
    YControl& InStrip(const char* name, int32_t index = 0) { return desktop.Find(name, &Strip(index)); }
    void ClickStrip(int32_t index = 0) { desktop.Click({Strip(index), YPoint{20, 8}}); }

    void Open(int32_t index = 0)
    {
        ClickStrip(index);
        // The cast throws if the click brought up another window, so a test stops here and not at
        // a later Find. Tests that close the window call Open again before they use Find.
        window = &dynamic_cast<YMultiParameterEditor&>(desktop.GetTopWindow());
    }

    template <typename Control = YControl> Control& Find(const char* name)
    {
        return desktop.Find<Control>(name, window);
    }

    // Columns stand in the order of the banks, counted from 0.
    YControl& Column(int32_t bank) { return *Find<YScroller>("Scroller").container.children[bank]; }
    void ClickInColumn(const char* name, int32_t bank) { desktop.Click(desktop.Find(name, &Column(bank))); }
    YControl& Value(int32_t bank, int32_t row)
    {
        return *desktop.Find<YContainer>("values", &Column(bank)).children[row];
    }

    // What a row shows in the visible columns, in whole numbers.
    std::vector<long> GetRow(int32_t row)
    {
        std::vector<long> shown;
        // Columns beyond the bank count exist but are invisible, so the first hidden one ends the
        // row: with two banks this returns two numbers.
        for (int32_t bank = 0; bank < YMultiParameterParameter::kMostBanks && Column(bank).visible; ++bank) {
            // Rounding lets the tests compare gains as whole decibels, whatever decimals and unit
            // the text carries.
            shown.push_back(std::lround(StringToDouble(GetText(Value(bank, row)))));
        }
        return shown;
    }

    YString GetText(YControl& control)
    {
        return desktop.Run([&] { return dynamic_cast<YControlContent&>(control).GetContent()->GetText(); });
    }

    void Enter(YControl& control, const YString& text)
    {
        // A click with Shift opens a text entry on the value. What is typed replaces the old text
        // and is applied by Enter; Enter alone leaves the value as it was.
        desktop.Click(control, YKey::Shift);
        desktop.Type(text);
        desktop.PressKey(YKeyCode::Enter);
    }

    void ChooseInMenu(int32_t row)
    {
        // The menu has to be the topmost window by now, or the cast throws.
        auto& menu = dynamic_cast<YListBoxBase&>(desktop.GetTopWindow());
        const YRect place = desktop.Run([&] { return menu.GetItemRect(row); });
        // The menu itself tells where the row lies, and the click goes to half its height: a row
        // from 20 to 40 is clicked at 30.
        desktop.Click({menu, YPoint{place.left + 30, (place.top + place.bottom) / 2}});
    }

    void Choose(const char* switcher, int32_t row)
    {
        desktop.Click({Find(switcher), YPoint{20, 10}});
        ChooseInMenu(row);
    }

    // Of the tone, against the input, in decibels.
    double Hear(int32_t blocksBefore = 30)
    {
        // The blocks played first let glides and level changes run out; their sound is thrown away
        // and the peak is taken from two more blocks.
        host.Play(blocksBefore);
        desktop.Settle();
        // A peak of 0.25 gives 0 dB and one of 0.125 about -6 dB. Silence gives minus infinity,
        // which fails a comparison with EXPECT_NEAR.
        return 20 * std::log10(std::ranges::max(host.Play(2)) / 0.25);
    }

    YMultiParameter& first = plugin.multiParameters[0];
    YMultiParameterEditor* window = nullptr;
};

using Row = std::vector<long>;

// Moving the output gain to -12 and then to 0 while the strip shows "REC" teaches the range from
// -12 to 0 dB. A quarter of it is -12 + 0.25 * 12 = -9 dB, and three quarters are -3 dB.
TEST_F(MultiParameterWindows, ALearnedRangeIsPlayedByTheSliderAndByTheHost)
{
    desktop.Click(InStrip("Menu"));
    ChooseInMenu(1);
    EXPECT_EQ(GetText(Strip()), "REC");
    for (const char* gain : {"-12", "0"}) {
        Enter(desktop.Find("OutputGain.Editor"), gain);
    }
    ClickStrip();
    EXPECT_EQ(desktop.GetShownWindows().size(), 1u) << "that click only ends it";
    EXPECT_EQ(GetText(Strip()), "Multiparameter 1");

    // Taking the automation here drops what came before, so the next take tells of the slider
    // alone.
    host.TakeAutomation();
    Enter(InStrip("value"), "25");
    EXPECT_NEAR(Hear(), -9, 0.1);
    const int32_t knob = plugin.FindParameterIndex("MultiParameter 1");
    EXPECT_EQ(host.TakeAutomation()[knob], 0.25);

    plugin.SetParameter(knob, 0.75, YParameterChange::Notify);
    auto& slider = dynamic_cast<YControlValue&>(InStrip("value"));
    // A change from the host reaches the slider with a delay, hence the wait.
    EXPECT_TRUE(WaitUntil([&] { return slider.GetContent()->GetText() == "75.0%"; }));

    Open();
    // This makes the present 75% the default. The click near the left end then sets a low value,
    // under a sixth of the range for less than -10 dB, and the right-click returns to 75%, which
    // is -3 dB again.
    desktop.Click(Find("SetDefault"));
    desktop.RequestClose(*window);
    desktop.Click({slider, YPoint{8, 10}});
    EXPECT_LT(Hear(), -10);
    desktop.RightClick({slider, YPoint{8, 10}});
    EXPECT_NEAR(Hear(), -3, 0.1);
    EXPECT_EQ(desktop.GetShownWindows().size(), 1u) << "the slider is no part of the button";
}

// With the second value mode the slider speaks in the first target's unit, so "500" is read as
// that parameter would read it and not as a percentage.
TEST_F(MultiParameterWindows, TheSliderTakesTheUnitsOfTheFirstTarget)
{
    SetTargets({"Band limit 1"});
    Open();
    Choose("ValueMode", 1);
    desktop.RequestClose(*window);
    Enter(InStrip("value"), "500");
    EXPECT_EQ(GetText(InStrip("value")), plugin.GetParameterValueName(first.GetFirstTarget().parameterIndex));
    EXPECT_EQ(StringToDouble(GetText(InStrip("value"))), 500);
    // Opening the entry and confirming it untouched must not move the knob. Parsing the rounded
    // text again could change it slightly, so the comparison is exact.
    const double knob = first.value.GetFloat();
    desktop.Click(InStrip("value"), YKey::Shift);
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(first.value.GetFloat(), knob);
}

TEST_F(MultiParameterWindows, SwitchesAndTriggersGlide)
{
    SetTargets({"Output gain"});
    first.GetFirstTarget().range.SetFloat(0.25);
    Open();
    EXPECT_FALSE(Find("SwitchTime").enabled);
    Choose("Mode", 1);
    // The entry takes milliseconds while the parameter holds seconds, so 200 becomes 0.2.
    Enter(Find("SwitchTime"), "200");
    EXPECT_DOUBLE_EQ(first.switchTime.GetFloat(), 0.2);
    desktop.RequestClose(*window);
    EXPECT_FALSE(InStrip("value").visible);

    // The strip keeps this button when the mode changes from switch to trigger, so the reference
    // serves for both halves of the test.
    auto& button = dynamic_cast<YButton&>(InStrip("switch"));
    desktop.Click(button);
    const double on = Hear();
    EXPECT_TRUE(button.IsSwitched());
    desktop.Click(button);
    const double off = Hear();
    EXPECT_FALSE(button.IsSwitched());
    EXPECT_GT(on, off + 6);

    Open();
    Choose("Mode", 2);
    desktop.RequestClose(*window);
    desktop.Click(button);
    EXPECT_FALSE(button.IsSwitched());
    // A trigger goes up and comes back by itself. Fifteen blocks are few enough to catch it while
    // it is up; the next call plays thirty more, after which it has returned to the level of the
    // switch turned off.
    EXPECT_GT(Hear(15), off + 6);
    EXPECT_NEAR(Hear(), off, 0.1);
}

TEST_F(MultiParameterWindows, TextsAreTypedCopiedAndReordered)
{
    SetTargets({"Output gain"});
    Open();
    EXPECT_EQ(desktop.Run([&] { return FindHelpFaults(*window); }), "");
    desktop.Click(FindCaptionButton("Paste", window));
    desktop.PressKey(YKeyCode::Enter); // there is nothing
    desktop.Click(Find("Name"));
    desktop.Type("Lod");
    // The cursor now stands before the "d". If the refresh rewrote the field or moved the cursor,
    // the "u" would not land where it makes "Loud".
    desktop.PressKey(YKeyCode::Left);
    Refresh();
    desktop.Type("u");
    desktop.Click(Find("Group"));
    desktop.Type("Mix");
    desktop.Click(Find("Info"));
    desktop.Type("How loud");
    desktop.Click("Ok");
    EXPECT_EQ(GetMultiParameterTexts(first), (YMultiParameterTexts{"Loud", "Mix", "How loud"}));
    Choose("Mode", 3);
    desktop.Click(FindCaptionButton("Copy", window));
    desktop.RequestClose(*window);

    // From here on `window` is the editor of the third multiparameter, which takes over the copied
    // texts and the mode.
    Open(2);
    desktop.Click(FindCaptionButton("Paste", window));
    EXPECT_EQ(GetText(Strip(2)), "Loud");
    EXPECT_EQ(Find<YEdit>("Group").GetText(), "Mix");
    EXPECT_EQ(GetText(Find("Mode")), "Banks");
    EXPECT_TRUE(Find<YBankPanel>("Bank").visible);

    // The window moves aside so that the right-click can reach the strip.
    desktop.Run([&] { window->SetScreenPosition({1100, 0}); });
    desktop.RightClick({Strip(2), YPoint{20, 8}});
    ChooseInMenu(5); // to the second place
    EXPECT_EQ((Texts{GetText(Strip(1)), GetText(Strip(2))}), (Texts{"Loud", "Multiparameter 3"}));
    // The window stays with the third place and not with the content that moved away. It now shows
    // the unnamed multiparameter that was second, which has no banks.
    EXPECT_EQ(Find<YEdit>("Name").GetText(), "");
    EXPECT_FALSE(Find<YBankPanel>("Bank").visible);
}

TEST_F(MultiParameterWindows, TheHostGetsTheSpaceBarUnlessATextIsBeingTyped)
{
    Open();
    const auto playsAndStops = [&] {
        // Keys sent to the host earlier are discarded, so the count covers this space bar alone.
        desktop.GetMemory().TakeHostKeys();
        desktop.PressKey(YKeyCode::Space);
        return desktop.GetMemory().TakeHostKeys().size() == 2; // its press and release
    };
    EXPECT_TRUE(playsAndStops());
    desktop.Click(Find("Name"));
    desktop.Type("Lead");
    EXPECT_FALSE(playsAndStops());
    desktop.Type("voice");
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_TRUE(playsAndStops());
    // The one space in the name is the one pressed during typing. Those before the click and after
    // Enter went to the host and left no trace in the text.
    EXPECT_EQ(Find<YEdit>("Name").GetText(), "Lead voice");
}

TEST_F(MultiParameterWindows, BanksAreSavedTypedAndLoaded)
{
    SetBanks({{0, 0}, {0, 0}});
    Open();
    // One step of the wheel adds a third bank, which Save then fills with the gains the plugin has
    // at that moment.
    desktop.TurnWheel(desktop.Find<YControlValue>("Banks", &Find<YBankPanel>("Bank")), 1);
    plugin.inputGain.SetFloat(-2);
    plugin.outputGain.SetFloat(-6);
    ClickInColumn("Save", 2);
    Enter(Value(0, 1), "-12");
    // A value beyond the range is limited to the maximum and not refused.
    Enter(Value(1, 0), "1000");
    EXPECT_EQ(GetRow(0), (Row{0, std::lround(plugin.inputGain.asFloat.max), -2}));
    EXPECT_EQ(GetRow(1), (Row{-12, 0, -6}));

    // The first child of a column is a colour box that is opaque to some degree while its bank is
    // the current one.
    const auto getLit = [&] {
        Row lit;
        for (int32_t bank = 0; bank < 3; ++bank) {
            lit.push_back(dynamic_cast<YColorBox&>(*Column(bank).children[0]).opacity > 0);
        }
        return lit;
    };
    ClickInColumn("Load", 0);
    // The gains of a bank add up: bank 0 holds 0 and -12 dB, and bank 2 holds -2 and -6, which
    // makes -8.
    EXPECT_NEAR(Hear(), -12, 0.1);
    EXPECT_EQ(getLit(), (Row{1, 0, 0}));
    ClickInColumn("Load", 2);
    EXPECT_NEAR(Hear(), -8, 0.1);
    EXPECT_EQ(getLit(), (Row{0, 0, 1}));
    // The strip counts banks from 1, so the third one reads 3 although its index is 2.
    EXPECT_EQ(StringToDouble(GetText(InStrip("value"))), 3);

    // The check box acts on the target selected in the list, at first the one in row 0.
    desktop.Click({Find("Interpolate"), YPoint{8, 8}});
    EXPECT_FALSE(first.GetFirstTarget().interpolate);
    EXPECT_TRUE(first.GetTargets()[1]->interpolate);
    desktop.Run([&] { Find<YStringListBox>("List").SetSelected(1, YNotify::Yes); });
    desktop.Click({Find("Interpolate"), YPoint{8, 8}});
    EXPECT_FALSE(first.GetTargets()[1]->interpolate);
}

TEST_F(MultiParameterWindows, BanksAreSortedMovedAndRandomised)
{
    SetBanks({{1, -5}, {2, -9}, {3, -7}, {4, -3}});
    Open();
    desktop.Click(Find("Reverse"));
    EXPECT_EQ(GetRow(0), (Row{4, 3, 2, 1}));
    desktop.Run([&] { Find<YStringListBox>("List").SetSelected(1, YNotify::Yes); });
    // Sorting goes by the selected target and moves whole columns. Output gains of -9, -7, -5 and
    // -3 belong to input gains of 2, 3, 1 and 4, which is what row 0 shows.
    desktop.Click(Find("SortUp"));
    EXPECT_EQ(GetRow(0), (Row{2, 3, 1, 4}));
    desktop.Click(Find("SortDown"));
    EXPECT_EQ(GetRow(1), (Row{-3, -5, -7, -9}));
    ClickInColumn("Process", 0);
    // A menu closed by Escape must leave the order alone and open again.
    desktop.PressKey(YKeyCode::Escape);
    ClickInColumn("Process", 0);
    // After sorting down, row 0 reads 4, 1, 3, 2. The third item takes the first column to the
    // third place, which gives 1, 3, 4, 2.
    ChooseInMenu(2);
    EXPECT_EQ(GetRow(0), (Row{1, 3, 4, 2}));

    first.AssignTarget(1, plugin.FindParameterIndex("Band limit 1"));
    Refresh();
    const YString before = GetText(Value(1, 1));
    ClickInColumn("Random", 1);
    EXPECT_FALSE(window->IsDismissed());
    EXPECT_NE(GetText(Value(1, 1)), before);
    // Random values go into the clicked column and leave this one as it was.
    EXPECT_EQ(GetRow(0)[2], 4);
}

TEST_F(MultiParameterWindows, BankValuesFollowTheTargetsAndDropAStaleEntry)
{
    SetBanks({{1, -5}, {2, -9}});
    Open();
    const int32_t height = window->size.y;
    // The entry stays open with an unconfirmed 7 when its row disappears. It has to close without
    // applying the 7 to the target that moves up into row 0.
    desktop.Click(Value(0, 0), YKey::Shift);
    desktop.Type("7");
    first.DeleteTarget(0);
    desktop.Settle();
    EXPECT_EQ(&desktop.GetTopWindow(), window);
    EXPECT_EQ(GetRow(0), (Row{-5, -9}));
    EXPECT_EQ(Value(0, 0).parent->children.GetCount(), 1);

    for (int32_t count = 2; count <= 50; ++count) {
        // One target was left after the deletion, so at a count of 10 there are ten rows and row 9
        // is the last.
        first.AddTarget(count, count);
        if (count == 10) {
            Refresh();
            Enter(Value(1, 9), "0"); // it is in reach
        }
    }
    Refresh();
    // Fifty rows instead of two must not make the window twice as high.
    EXPECT_LT(window->size.y, 2 * height);
}

// Begins the test with a measurement already running. The banks differ by 12 dB in input gain and
// have equal output gains, so a finished run has something to even out.
class AutoGain : public MultiParameterWindows {
protected:
    AutoGain()
    {
        SetBanks({{-6, 0}, {6, 0}});
        Open();
        // Pumping is accepted before the click that starts the run; the test that plays it to its
        // end withdraws this afterwards.
        desktop.AcceptPumping(true);
        desktop.Click(Find("Auto-gain"));
    }

    bool IsRunning() { return desktop.IsShown("Computing optimal output gain using AGC"); }
    bool WaitForTheEnd()
    {
        return WaitUntil([&] { return !plugin.settings.measuresGain; });
    }
};

TEST_F(AutoGain, MakesTheBanksEquallyLoud)
{
    EXPECT_TRUE(IsRunning());
    // The measurement needs both sound and time to advance. The limit on steps keeps a run that
    // never ends from hanging the test.
    for (int32_t step = 0; step < 5000 && plugin.settings.measuresGain; ++step) {
        host.Play(8);
        desktop.AdvanceClock(100);
    }
    desktop.AcceptPumping(false);
    desktop.Settle();
    EXPECT_FALSE(IsRunning());
    // The second bank gets the louder input, so its output gain has to end up lower than the first
    // one's.
    EXPECT_LT(GetRow(1)[1], GetRow(1)[0]);
    ClickInColumn("Load", 0);
    const double loudness = Hear();
    ClickInColumn("Load", 1);
    EXPECT_NEAR(Hear(), loudness, 2);
}

TEST_F(AutoGain, IsCancelled)
{
    EXPECT_TRUE(plugin.settings.measuresGain);
    desktop.Click("cancel");
    desktop.Click("Yes");
    EXPECT_TRUE(WaitForTheEnd());
    // A cancelled run leaves the output gains of both banks where they were.
    EXPECT_EQ(GetRow(1), (Row{0, 0}));
}

TEST_F(AutoGain, GivesUpWhenTheTargetsChange)
{
    first.DeleteTarget(1);
    EXPECT_TRUE(WaitForTheEnd());
}

TEST_F(AutoGain, GivesUpWithItsWindow)
{
    first.CloseEditor();
    EXPECT_TRUE(WaitForTheEnd());
}

// The state is saved during the run and marked as having compensation on. Loading it closes the
// window, and whatever ends the run must not switch the loaded setting off again.
TEST_F(AutoGain, LeavesTheCompensationOfALoadedStateAlone)
{
    YXMLItem state = host.SaveState();
    state.SetAttribute("AGC", "1");
    const auto watch = desktop.Run([&] { return std::make_shared<YControlWatch>(window); });
    host.LoadState(state);
    EXPECT_TRUE(WaitUntil([&] { return !*watch; }));
    EXPECT_TRUE(plugin.settings.gainCompensation);
}

TEST_F(AutoGain, GivesUpWithTheEditor)
{
    host.Close();
    // There is no wait here: the run has to be over when Close returns.
    EXPECT_FALSE(plugin.settings.measuresGain);
}

TEST_F(MultiParameterWindows, NamedOnesStandBesideTheActivePresets)
{
    SetTargets({"Output gain"});
    desktop.Click(FindCaptionButton("EditButton"));
    EXPECT_TRUE(desktop.IsShown("NoEditor"));

    // Name and group, looked up by the multiparameter's index, so there must be a row for each of
    // them. A leading asterisk keeps a name out of the panel.
    const char* const texts[][2] = {{"Loud", "B"}, {"Plain one", ""}, {"Kick", "a"}, {"*Inner", ""}};
    for (YMultiParameter& multiParameter : plugin.multiParameters) {
        SetMultiParameterText(multiParameter, &YMultiParameter::name, texts[multiParameter.index][0]);
        SetMultiParameterText(multiParameter, &YMultiParameter::group, texts[multiParameter.index][1]);
    }
    plugin.multiParameters[2].mode = YMultiParameterMode::Switch;
    Refresh();
    EXPECT_FALSE(desktop.IsShown("NoEditor"));
    EXPECT_FALSE(desktop.IsShown("*Inner"));
    auto& knob = desktop.Find<YRotator>("Loud");
    auto& button = desktop.Find<YButton>("Kick");
    // The ungrouped one comes first, then group "a" and then "B". Letter case is ignored, since by
    // character code "B" would precede "a".
    EXPECT_LT(desktop.Locate(desktop.Find<YRotator>("Plain one")).y, desktop.Locate(button).y);
    EXPECT_LT(desktop.Locate(button).y, desktop.Locate(knob).y);
    EXPECT_NO_THROW(desktop.Find<YRotator>("Loud", &desktop.Find<YPanel>("B")));

    desktop.Click(button);
    EXPECT_TRUE(plugin.multiParameters[2].IsSwitchedOn());
    desktop.Click(knob, YKey::Shift);
    Refresh(); // it leaves the knob and its entry alone
    desktop.Type("25");
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_LT(Hear(), -3);
    EXPECT_EQ(GetText(InStrip("value")), "25.0%");

    plugin.SetParameter(plugin.FindParameterIndex("MultiParameter 1"), 0.4, YParameterChange::Notify);
    EXPECT_TRUE(WaitUntil([&] { return knob.GetContent()->GetText() == "40.0%"; }));
    // The host's names count from 1, so this is the switch at index 2.
    plugin.SetParameter(plugin.FindParameterIndex("MultiParameter 3"), 0, YParameterChange::Notify);
    EXPECT_TRUE(WaitUntil([&] { return !button.IsSwitched(); }));

    // Renaming replaces the knob while its entry is open. `knob` is not used after this, and the
    // control is looked up by its new name.
    desktop.Click(knob, YKey::Shift);
    SetMultiParameterText(first, &YMultiParameter::name, "Level");
    SetMultiParameterText(first, &YMultiParameter::info, "Loud\nif > 3 or < 5");
    desktop.Settle();
    EXPECT_EQ(desktop.GetShownWindows().size(), 1u) << "the entry went with its knob";
    EXPECT_EQ(GetText(desktop.Find<YRotator>("Level")), "40.0%");
    EXPECT_EQ(desktop.Find<YRotator>("Level").help, "Loud&#10;if &gt; 3 or &lt; 5") << "as it was typed";
}

TEST_F(MultiParameterWindows, RandomInputWhileAnotherThreadPlaysAndLoads)
{
    constexpr int32_t kSteps = 12;

    SetBanks({{1, -5}, {2, -9}});
    YXMLItem settings("settings");
    // The other thread loads these settings during the input, while the state saved next is for
    // the whole load at the end.
    ASSERT_TRUE(plugin.StoreSettings({YStoreMode::Store, settings}));
    const YXMLItem state = host.SaveState();
    Open();
    // Escape is among the random keys and would otherwise close the window under test.
    desktop.Run([&] { window->closeOnEscape = false; });
    const YControl& columns = Find("Scroller"); // elsewhere a click might begin seconds of work
    const YPoint corner = desktop.Run([&] { return columns.GetScreenPosition(); });
    const YSize size = columns.size;
    const int32_t knob = plugin.FindParameterIndex("MultiParameter 1");

    // Starts at 0, so the other thread waits for the first release. Both loops take kSteps turns,
    // which pairs every acquire with a release and lets the join return.
    std::counting_semaphore<> due(0);
    std::jthread other([&] {
        for (int32_t step = 0; step < kSteps; ++step) {
            due.acquire();
            RunGuarded("Play", [&] { host.Play(1); }); // a random bank drops blocks, by an exception
            plugin.SetParameter(knob, 1.0 * step / kSteps, YParameterChange::Notify);
            // Odd steps add a target and even ones load the settings, so rows come and go under
            // the input.
            step % 2 ? first.AddTarget(0, step) : void(plugin.StoreSettings({YStoreMode::Load, settings}));
        }
    });
    // The fixed seed repeats the same input in each run, though the timing between the threads
    // still varies.
    std::mt19937 random(24);
    const auto draw = [&](int32_t count) { return static_cast<int32_t>(random() % count); };
    for (int32_t step = 0; step < kSteps; ++step) {
        const YTarget place = YTarget::OnScreen(corner + YPoint{draw(size.x), draw(size.y)});
        due.release();
        // Every third step is a double-click; the others drag by -4 to 4 pixels in both
        // directions.
        step % 3 ? desktop.DragBy(place, {draw(9) - 4, draw(9) - 4}) : desktop.DoubleClick(place);
        desktop.PressKey(step % 2 ? YKeyCode::Escape : YKeyCode::Enter);
    }
    // The other thread has to be finished before the final load, so that the load alone accounts
    // for the closing window.
    other.join();

    const auto watch = desktop.Run([&] { return std::make_shared<YControlWatch>(window); });
    host.LoadState(state);
    EXPECT_TRUE(WaitUntil([&] { return !*watch; })) << "a whole load closes it";
}

} // namespace
