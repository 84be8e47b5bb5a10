/*
 * Drives the window for MIDI controllers, notes and the preset switch trigger with simulated
 * mouse, wheel and keys, and compares what it shows with what the plug-in's slots hold. The
 * fixture opens the host's editor; Open or AttachByMenu then brings up the window, and TakeWindow
 * stores pointers to it and its three groups, which the other helpers take as the place to search.
 * These pointers belong to one opened window, so they have to be taken again after it is reopened.
 * MIDI goes straight into the plug-in, so a test sees both the slot that reacts and the text that
 * follows it.
 */
#include "tests/editor/EditorTest.h"

#include "adapter/midi/ControllerSlots.h"
#include "editor/midi/MIDIGroups.h"
#include "editor/midi/YControllerEditor.h"
#include "gui/help/HelpWindows.h"
#include "gui/trees/YStringListBoxWithTree.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/window/YWindows.h"
#include "tests/gui/HelpCheck.h"
#include "tests/gui/YRandomUser.h"

#include <semaphore>

namespace {

using YSlotList = YListBoxT<YControllerListBoxItem>;
using Source = std::pair<int32_t, int32_t>;

// The low four bits of a status byte hold the channel counted from zero, while slots count from
// one: kControlChange + 1 is channel 2.
constexpr uint8_t kNoteOn = 0x90, kControlChange = 0xB0;

Source GetSource(const auto& slot) { return {slot.channel, slot.controller}; }

class MIDISettings : public EditorTest {
protected:
    MIDISettings() { host.Open(); }

    void Open()
    {
        desktop.Click(FindCaptionButton("settings"));
        ClickRow(dynamic_cast<YListBoxBase&>(desktop.GetTopWindow()), 1);
        TakeWindow();
    }

    void AttachByMenu(const char* multiParameterButton)
    {
        desktop.RightClick({multiParameterButton, YPoint{10, 8}});
        ClickRow(dynamic_cast<YListBoxBase&>(desktop.GetTopWindow()), 2);
    }

    void OpenLearning(const YString& name)
    {
        const int32_t slot = ReserveController(plugin, name);
        Open();
        desktop.Run([&] { window->LearnController(slot); });
    }

    void TakeWindow()
    {
        window = &dynamic_cast<YControllerEditor&>(desktop.GetTopWindow());
        controllers = &desktop.Find<YControllersGroup>("Controllers", window);
        notes = &desktop.Find<YNotesGroup>("Notes", window);
        trigger = &desktop.Find<YPresetTriggerGroup>("PresetSwitchTrigger", window);
    }

    YSlotList& GetList(YControl* group)
    {
        return desktop.Find<YSlotList>(group == notes ? "NoteControllers" : "Controllers", group);
    }

    // The last argument chooses which rectangle of the row is hit: by default the row itself,
    // which selects it, or its check box, which switches the slot. The click goes to the middle,
    // so edges of 10 and 30 give 20.
    void ClickRow(YListBoxBase& list, int32_t index,
        YRect (YListBoxBase::*part)(int32_t) const = &YListBoxBase::GetItemRect)
    {
        const YRect place = desktop.Run([&] { return (list.*part)(index); });
        desktop.Click({list, YPoint{(place.left + place.right) / 2, (place.top + place.bottom) / 2}});
    }

    void Enable(YControl* group) { desktop.Click(FindCaptionButton("Enable", group)); }

    // The trigger's button is searched in the whole group, that of the other two groups within
    // their panel "MIDI".
    YControl& GetLearn(YControl* group)
    {
        return FindCaptionButton("Learn", group == trigger ? group : &desktop.Find<YPanel>("MIDI", group));
    }

    void Choose(YControl* group, const char* parameter)
    {
        desktop.Click(desktop.Find("Parameter", group));
        auto& selector = desktop.Find<YStringListBoxWithTree>("ParameterSelector");
        desktop.Run([&] { selector.SelectValue(plugin.FindParameterIndex(parameter)); });
        desktop.Click("Ok");
    }

    void Enter(YControl* group, const char* name, const YString& text)
    {
        desktop.Click(desktop.Find<YControlValue>(name, group), YKey::Shift);
        desktop.Type(text);
        desktop.PressKey(YKeyCode::Enter);
    }

    void Step(YControl* group, const char* name, int notches)
    {
        desktop.TurnWheel(desktop.Find<YControlValue>(name, group), notches);
    }

    std::string GetText(YControl* group, const char* name)
    {
        auto& control = desktop.Find<YControlContent>(name, group);
        return ToStd(desktop.Run([&] { return control.GetContent()->GetText(); }));
    }

    // FinishBlock follows the event as at the end of a processing block, and Settle comes last so
    // that the window has caught up before a test reads its texts.
    void Send(uint8_t status, uint8_t data1, uint8_t data2)
    {
        plugin.ProcessMIDIEvent(0, {.status = status, .data1 = data1, .data2 = data2});
        plugin.FinishBlock();
        desktop.Settle();
    }

    int32_t CountWindows()
    {
        return desktop.Run([] {
            return static_cast<int32_t>(std::ranges::count_if(YWindows::Get().windows,
                [](YControl* other) { return dynamic_cast<YControllerEditor*>(other) != nullptr; }));
        });
    }

    YControllerEditor* window = nullptr;
    YControl* controllers = nullptr;
    YControl* notes = nullptr;
    YControl* trigger = nullptr;
};

TEST_F(MIDISettings, AControllerThatIsSetUpInTheWindowChangesTheSound)
{
    const double before = std::ranges::max(host.Play(20));
    Open();
    EXPECT_EQ(desktop.Run([&] { return FindHelpFaults(*window); }), "");
    EXPECT_EQ(GetText(controllers, "Parameter"), ToStd(plugin.GetParameterID(0)));
    ClickRow(GetList(controllers), 2, &YListBoxBase::GetCheckBoxRect);
    EXPECT_FALSE(plugin.controllers[2].enabled.asSwitch.value) << "the group is off";

    Enable(controllers);
    ClickRow(GetList(controllers), 2, &YListBoxBase::GetCheckBoxRect);
    // The click on the check box switched the slot on; this one selects the row, so that the
    // controls of the group edit slot 2.
    ClickRow(GetList(controllers), 2);
    Choose(controllers, "Output gain");
    EXPECT_EQ(ToStd(GetList(controllers).GetItem(2)->GetContent()->GetText()), "Output gain");
    Enter(controllers, "Value", "-12");
    // Far above the range, so the value stops at the upper end, which is 1 as a position from 0 to
    // 1.
    Enter(controllers, "MaxValue", "1000");
    EXPECT_EQ(plugin.controllers[2].maxValue.GetFloat(), 1) << "the nearest end";
    // An untouched slot stands at channel 0 and controller 1, so two and six notches lead to
    // channel 2 and controller 7, the source of the messages sent below.
    Step(controllers, "Channel", 2);
    Step(controllers, "Controller", 6);
    EXPECT_EQ(GetText(controllers, "Controller"), "7 - Main volume");

    Send(kControlChange + 1, 7, 0);
    host.Play(20);
    EXPECT_NEAR(20 * std::log10(std::ranges::max(host.Play(4)) / before), -12, 1);
    desktop.Click(desktop.Find<YCheckBox>("Invert", controllers));
    // Inverted, the lowest controller value leads to MaxValue, which was set to the upper end,
    // hence 1.
    Send(kControlChange + 1, 7, 0);
    EXPECT_EQ(plugin.GetParameter(plugin.FindParameterIndex("Output gain")), 1);

    EXPECT_FALSE(desktop.Find("Depth", controllers).enabled) << "an interval has two ends instead";
    Step(controllers, "Range mode", -2);
    EXPECT_FALSE(desktop.Find("MaxValue", controllers).enabled);
    Enter(controllers, "Depth", "25");
    EXPECT_EQ(plugin.controllers[2].rangeMode, YRangeMode::UpOnly);
    EXPECT_EQ(plugin.controllers[2].range.GetFloat(), 0.25);
    ClickRow(GetList(controllers), 0);
    EXPECT_EQ(GetText(controllers, "Controller"), "1 - Modulation wheel");
    EXPECT_EQ(GetText(controllers, "Range mode"), "Interval");
    EXPECT_FALSE(plugin.noteControllers[2].enabled.asSwitch.value);

    ClickRow(GetList(controllers), 2, &YListBoxBase::GetCheckBoxRect);
    const double gain = plugin.outputGain.GetFloat();
    Send(kControlChange + 1, 7, 127);
    EXPECT_EQ(plugin.outputGain.GetFloat(), gain) << "the slot is off again";
}

TEST_F(MIDISettings, ALearnedNoteSwitchesAParameter)
{
    Open();
    Enable(notes);
    ClickRow(GetList(notes), 1, &YListBoxBase::GetCheckBoxRect);
    ClickRow(GetList(notes), 1);
    Choose(notes, "Input gain");
    Step(notes, "Mode", 1);
    Enter(notes, "MinValue", "-6");
    Enter(notes, "MaxValue", "3");
    desktop.Click(GetLearn(notes));
    Send(kNoteOn + 4, 61, 100);
    // The second click ends learning. Without it the notes sent below would be taken as a source
    // again.
    desktop.Click(GetLearn(notes));
    EXPECT_EQ(GetText(notes, "Channel"), "5");
    Step(notes, "Note", 1);

    Send(kNoteOn + 4, 62, 100);
    EXPECT_NEAR(plugin.inputGain.GetFloat(), 3, 1e-3);
    // A note-on with velocity 0 counts as a note-off in MIDI, so the parameter goes back to
    // MinValue.
    Send(kNoteOn + 4, 62, 0);
    EXPECT_NEAR(plugin.inputGain.GetFloat(), -6, 1e-3);
    EXPECT_EQ(plugin.noteControllers[0].note, 48);
}

TEST_F(MIDISettings, TheHelpTellsThatLearningMovesNothingWithoutATick)
{
    Open();
    const auto tells = [&](YControl& control) {
        return desktop.Run([&] { return ComposeControlHelp(control).markup.FindNoCase("ticked") >= 0; });
    };
    for (YControl* group : {static_cast<YControl*>(controllers), static_cast<YControl*>(notes)}) {
        EXPECT_TRUE(tells(GetLearn(group)));
        EXPECT_TRUE(tells(GetList(group)));
    }
    EXPECT_FALSE(tells(GetLearn(trigger))) << "it has no rows";
}

TEST_F(MIDISettings, SeveralLearnAtOnceUntilTheWindowIsClosed)
{
    Open();
    Enable(controllers);
    Enable(trigger);
    desktop.Click(GetLearn(controllers));
    // The first click was for slot 0, the selected row; learning goes on there while slot 1 is
    // selected and begins to learn as well.
    ClickRow(GetList(controllers), 1);
    desktop.Click(GetLearn(controllers));
    desktop.Click(GetLearn(trigger));
    Send(kControlChange + 2, 74, 64);
    for (const Source& learned : {GetSource(plugin.controllers[0]), GetSource(plugin.controllers[1]),
             GetSource(plugin.presetTrigger)}) {
        EXPECT_EQ(learned, Source(3, 74));
    }
    EXPECT_EQ(GetSource(plugin.controllers[2]), Source(0, 1));
    EXPECT_EQ(GetText(controllers, "Controller"), "74 - Brightness");
    EXPECT_EQ(GetText(trigger, "Channel"), "3");
    EXPECT_TRUE(plugin.presetTrigger.enabled);

    // Ends learning for the trigger alone, so the next message reaches slots 0 and 1 while the
    // trigger keeps channel 3 and controller 74.
    desktop.Click(GetLearn(trigger));
    Send(kControlChange, 5, 0);
    EXPECT_EQ(GetSource(plugin.controllers[0]), Source(1, 5));
    EXPECT_EQ(GetSource(plugin.presetTrigger), Source(3, 74));

    desktop.Click("Ok");
    Send(kNoteOn, 60, 100);
    EXPECT_EQ(GetSource(plugin.controllers[0]), Source(1, 5)) << "what the user plays now is music";
    Open();
    Send(kNoteOn, 60, 100);
    EXPECT_EQ(GetText(controllers, "Controller"), "5 - Portamento time");
    EXPECT_EQ(CountWindows(), 1);

    desktop.Click(desktop.Find("Parameter", controllers));
    host.Close();
    EXPECT_FALSE(desktop.IsShown("ParameterSelector"));
    EXPECT_EQ(CountWindows(), 0);
}

TEST_F(MIDISettings, AttachingSwitchesOnTheSlotWithTheNameOrAnotherOne)
{
    for (YController& slot : plugin.controllers) {
        slot.enabled.asSwitch.value = slot.invert.asSwitch.value = true;
        slot.Assign("Input gain", plugin);
    }
    plugin.controllers[25].Assign("MultiParameter 2", plugin);
    // Every slot is on here, so attaching ends in a message, opens no window and leaves the saved
    // state as it was.
    const std::string before = ToXML(host.SaveState());
    AttachByMenu("multiparam2");
    EXPECT_EQ(GetText(&desktop.GetTopWindow(), "Info"), "Sorry, all controllers are already in use.");
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(CountWindows(), 0);
    EXPECT_EQ(ToXML(host.SaveState()), before);

    // Three kinds of free slot: 3 bears another parameter's name, 9 gets no name and 25 bears the
    // name of MultiParameter 2. The attachments below take them in the order 9, 25, 3.
    for (const int32_t off : {3, 9, 25}) {
        plugin.controllers[off].enabled.asSwitch.value = false;
    }
    plugin.controllers[9].Assign("", plugin);
    plugin.controllers[9].invert.asSwitch.value = false;
    // The window opened from the menu learns at once: the messages set the source, and the second
    // one leaves the parameter at the end that belongs to 127.
    const auto attach = [&](const char* button, uint8_t controller) {
        AttachByMenu(button);
        TakeWindow();
        Send(kControlChange, controller, 0);
        Send(kControlChange, controller, 127);
        desktop.Click("Ok");
    };
    // The buttons count from zero and the parameters from one, so multiparam2 belongs to
    // MultiParameter 3. No free slot bears that name, so the one without a name is taken before
    // slot 3.
    attach("multiparam2", 20);
    EXPECT_EQ(plugin.GetParameter(plugin.FindParameterIndex("MultiParameter 3")), 1);
    EXPECT_EQ(GetSource(plugin.controllers[9]), Source(1, 20)) << "nobody had assigned it";

    // Slot 25 already bears this name and is reused with its settings, so 127 leads to 0 because
    // invert is still on.
    attach("multiparam1", 21);
    EXPECT_EQ(plugin.GetParameter(plugin.FindParameterIndex("MultiParameter 2")), 0) << "still inverted";
    EXPECT_EQ(GetSource(plugin.controllers[25]), Source(1, 21));
    for (int32_t other = 0; other < YEffectAdapter::kControllerCount; ++other) {
        const YController& slot = plugin.controllers[other];
        if (other != 9 && other != 25) {
            EXPECT_EQ(slot.parameterName, "Input gain") << other;
            EXPECT_EQ(slot.enabled.asSwitch.value, other != 3) << other;
        }
    }

    attach("multiparam3", 22);
    EXPECT_EQ(GetSource(plugin.controllers[3]), Source(1, 22)) << "the last that is off";
}

TEST_F(MIDISettings, ShowsAutomationAndLoads)
{
    plugin.controllers[0].enabled.asSwitch.value = true; // as a host does, who gives it no name
    const YXMLItem initial = host.SaveState();
    OpenLearning("Output gain");
    // The name counts from one, so this is slot 1, which OpenLearning reserved because slot 0 was
    // already on. The window shows the change some time later, hence the wait.
    plugin.SetParameter(
        plugin.FindParameterIndex("MIDI controllers - Controller 2 Range"), 0.5, YParameterChange::Notify);
    const YString half = YValuePercents(0.5, 0, 1).FormatValue();
    auto& depth = desktop.Find<YControlValue>("Depth", controllers);
    EXPECT_TRUE(WaitUntil([&] { return depth.GetContent()->GetText() == half; }));

    plugin.controllers[0].parameterIndex = -1;
    plugin.controllers[0].parameterName = {};
    Open();
    EXPECT_EQ(GetText(controllers, "Parameter"), "");
    Enter(controllers, "Value", "50");
    EXPECT_EQ(plugin.controllers[0].value.GetFloat(), 0.5) << "percents without a parameter";

    // The state was saved before OpenLearning, so the group is off again and slot 0 has its first
    // parameter back.
    host.LoadState(initial);
    desktop.Settle();
    EXPECT_FALSE(controllers->contentEnabled);
    EXPECT_EQ(GetText(controllers, "Parameter"), ToStd(plugin.GetParameterID(0)));
}

TEST_F(MIDISettings, PresetsHoldTheSlotsButNotTheSwitches)
{
    OpenLearning("Output gain");
    plugin.noteControllers[4].enabled.asSwitch.value = true;
    plugin.noteControllers[4].note = 70;
    desktop.Click(FindCaptionButton("presetbutton", window));
    desktop.Click(desktop.Find("add", &desktop.Find<YListBoxBase>("listbox")));
    desktop.Type("Stage");
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_NE(folder.Read("BrisaltoControllerspresets.xml").find("Stage"), std::string::npos);

    Choose(controllers, "Input gain");
    // Has to come before Enable, which switches the group off here: a check box in a group that is
    // off takes no click.
    ClickRow(GetList(controllers), 3, &YListBoxBase::GetCheckBoxRect);
    plugin.noteControllers[4].note = 10;
    Enable(controllers);
    desktop.Click(FindCaptionButton("presetnext", window));
    EXPECT_EQ(GetText(controllers, "Parameter"), "Output gain");
    EXPECT_FALSE(plugin.controllers[3].enabled.asSwitch.value);
    EXPECT_EQ(plugin.noteControllers[4].note, 70);
    EXPECT_FALSE(plugin.controllersEnabled);
}

TEST_F(MIDISettings, RandomInputWhileAnotherThreadPlaysAndLoads)
{
    constexpr int32_t kSteps = 6;

    plugin.noteControllersEnabled = plugin.presetTrigger.enabled = true;
    OpenLearning("Band limit 1");
    const YXMLItem state = host.SaveState();
    std::counting_semaphore<> due(0);
    std::thread other([&] {
        for (uint8_t step = 0; step < kSteps; ++step) {
            due.acquire();
            plugin.ProcessMIDIEvent(
                0, {.status = step % 2 ? kNoteOn : kControlChange, .data1 = step, .data2 = 64});
            host.Play(1);
            if (step % 3 == 0) {
                host.LoadState(state);
            }
        }
    });
    YRandomUser user(desktop, 24);
    for (int32_t action = 0; action < 5 * kSteps; ++action) {
        // One permit for five actions: 30 actions release 6, as many as the other thread acquires,
        // so join does not wait for a missing one. In the remaining actions release gets 0 and
        // adds nothing.
        due.release(action % 5 == 0);
        if (&desktop.GetTopWindow() == &host.GetWindow()) {
            Open();
        }
        user.Act();
    }
    other.join();
    // The other thread loads at steps 0 and 3 and the user goes on after that, so the state is
    // loaded once more to make the result certain.
    host.LoadState(state);
    desktop.Settle();
    auto& list = desktop.Find<YSlotList>("Controllers"); // the user may have opened another window
    EXPECT_EQ(ToStd(list.GetItem(0)->GetContent()->GetText()), "Band limit 1");
}

} // namespace
