/*
 * Checks when the plugin reports an unsaved edit to the host, and when it must keep quiet. The
 * tests make a change or merely look at something, let time pass with sound playing, and then take
 * the report, which also clears it. A report is due for user changes that are not automation, and
 * it may come just once for each. Modulators, playing, loading and storing presets must not cause
 * one, and what the host has already heard as a parameter change must not be reported again.
 */
#include "tests/editor/EditorTest.h"

#include "core/text/NumberText.h"
#include "gui/lists/YListBoxBase.h"
#include "gui/widgets/YPanel.h"

namespace {

// What the host has to be told of, or it would close the project without a question.
class UnsavedEdits : public EditorTest {
protected:
    // Once the user has paused. The sound goes on meanwhile.
    bool IsHostTold()
    {
        // 12 ticks of 50 ms make 600 ms, with 48 blocks played in between so that modulators keep
        // moving. Taking the report resets it, so a second call returns true only after a further
        // edit.
        constexpr int kTicks = 12;
        for (int i = 0; i < kTicks; ++i) {
            host.Play(4);
            desktop.AdvanceClock(50);
        }
        return host.TakeUnsavedEdit();
    }

    void Modulate(int32_t modulator, const char* parameter, YSignalShape shape)
    {
        YLFO& source = plugin.modulators[modulator];
        // The target is assigned first, because the next line enables the parameter of that first
        // target.
        source.AssignTarget(0, plugin.FindParameterIndex(parameter));
        source.GetFirstTarget().parameterEnabled = true;
        source.frequency.SetFloat(1);
        source.signal.shapePosition = static_cast<double>(shape);
        // Comes after the new shape position, so that the signal is rebuilt from it.
        source.signal.RequestUpdate();
        source.SwitchByBox(true);
    }

    void CloseTopWindow()
    {
        desktop.RequestClose(desktop.GetTopWindow());
        // The window has to be really gone before a caller looks for the top window again.
        desktop.Settle();
    }

    void ChooseInMainMenu(int32_t row)
    {
        desktop.Click(FindCaptionButton("settings"));
        // The cast to a reference throws if no list has opened, so a missing menu fails here and
        // not in a later click.
        auto& menu = dynamic_cast<YListBoxBase&>(desktop.GetTopWindow());
        const YRect place = desktop.Run([&] { return menu.GetItemRect(row); });
        desktop.Click({menu, YPoint{place.left + 5, (place.top + place.bottom) / 2}});
    }
};

} // namespace

TEST_F(UnsavedEdits, AreToldWhateverTheUserChanges)
{
    // Keeps the output gain moving during all cases, so an edit must be recognised among changes
    // that the user didn't make.
    Modulate(3, "Output gain", YSignalShape::Sine);
    // The window behind "lfo1" is searched for its ADSR envelope below, so this modulator is put
    // into an envelope mode first.
    plugin.modulators[1].mode = YModulatorMode::MIDIEnvelope;
    host.Open();
    const auto clickNothing = [] {};
    const auto chooseNext = [&] {
        desktop.PressKey(YKeyCode::Down);
        desktop.PressKey(YKeyCode::Enter);
    };
    const struct {
        const char* name;
        std::function<void()> open;
        std::function<void()> edit;
    } cases[] = {
        {"a modulator's switch", clickNothing, [&] { desktop.Click("enable0"); }},
        {"AGC", clickNothing, [&] { desktop.Click("AGC"); }},
        {"the channel mode", [&] { desktop.Click(FindCaptionButton("ChannelMode")); }, chooseNext},
        {"upsampling", [&] { desktop.Click("upsampling"); }, chooseNext},
        {"a modulator's rate", [&] { desktop.Click("lfo0"); }, [&] { desktop.Click("High-speed"); }},
        {"what comes with parameters that stay as they are", [&] { desktop.Click("lfo1"); },
            [&] {
                desktop.Click(FindCaptionButton(
                    "CustomShape", &desktop.Find("Envelope.ADSR", &desktop.GetTopWindow())));
            }},
        {"a multiparameter", [&] { desktop.Click("multiparam0"); }, [&] { desktop.Click("Invert"); }},
        {"what was entered in a window that closes without the focus",
            [&] {
                desktop.Click("multiparam0");
                desktop.Click(desktop.Find("Key", &desktop.Find("Name", &desktop.GetTopWindow())));
                // The choice alone must not be reported yet. The click on "Meters" in the edit
                // step takes the window away, and only then does the entry count as made.
                desktop.Click(desktop.Find("A", &desktop.GetTopWindow()));
            },
            [&] { desktop.Click("Meters"); }},
        {"the envelope", [&] { desktop.Click("Envelope"); }, [&] { desktop.TurnWheel("Attack", -1); }},
    };
    for (const auto& [name, open, edit] : cases) {
        open();
        // Each case is asked three times: opening a window is no edit, the change is one, and the
        // same change must not be told twice.
        EXPECT_FALSE(IsHostTold()) << name;
        edit();
        EXPECT_TRUE(IsHostTold()) << name;
        EXPECT_FALSE(IsHostTold()) << name << ", a second time";
        // Some cases leave a window open and others only used a list that has closed itself.
        // Without the comparison the editor would be closed in the latter case.
        if (&desktop.GetTopWindow() != &host.GetWindow()) {
            CloseTopWindow();
        }
    }

    desktop.Click("AGC");
    host.Close();
    // Asked directly and not through IsHostTold, as the pause must not be needed: closing has to
    // deliver what is still pending.
    EXPECT_TRUE(host.TakeUnsavedEdit()) << "closed at once";
}

TEST_F(UnsavedEdits, AreNotMadeByModulatorsAndByLooking)
{
    Modulate(0, "Output gain", YSignalShape::Sine);
    // Rectangles jump between values instead of gliding, so these settings change in sudden steps
    // while the windows are open.
    Modulate(1, "Band 1 - Octave 0 - E 0", YSignalShape::Rectangle);
    Modulate(2, "Band 1 - Global pitch - Octaves", YSignalShape::Rectangle);
    Modulate(3, "LFO 1 - Length", YSignalShape::Rectangle);
    plugin.modulators[0].mode = YModulatorMode::Envelope;
    plugin.modulators[0].follower.shaping.lfoModulation.SetFloat(1); // it goes on as a sine
    // Modulator 3 moves settings of the first modulator, whose window "lfo0" opens below. Its
    // controls then change in front of the user without the user's doing.
    for (const char* const parameter :
        {"LFO 1 - Type", "LFO 1 - Phase", "LFO 1 - Follower - Attack", "LFO 1 - Follower - Bandpass min"}) {
        plugin.modulators[3].AddTarget(0, plugin.FindParameterIndex(parameter));
    }
    host.Open();
    const std::pair<const char*, std::function<void()>> looks[] = {
        {"nothing", [] {}},
        {"a modulator", [&] { desktop.Click("lfo0"); }},
        {"a multiparameter", [&] { desktop.Click("multiparam0"); }},
        {"presets", [&] { desktop.Click(FindCaptionButton("presetbutton")); }},
        {"the envelope", [&] { desktop.Click("Envelope"); }},
        {"settings", [&] { ChooseInMainMenu(0); }},
        {"MIDI settings", [&] { ChooseInMainMenu(1); }},
    };
    for (const auto& [name, look] : looks) {
        look();
        // Asked with the window open and again after it has closed, as either could write values
        // back that a modulator has moved.
        EXPECT_FALSE(IsHostTold()) << name;
        if (&desktop.GetTopWindow() != &host.GetWindow()) {
            CloseTopWindow();
        }
        EXPECT_FALSE(IsHostTold()) << "after " << name;
    }
    desktop.Click("lfo0");
    // Closes the editor while the modulator's window is still open, the moment at which pending
    // edits are delivered.
    host.Close();
    EXPECT_FALSE(host.TakeUnsavedEdit());
}

TEST_F(UnsavedEdits, AreNotMadeByPlaying)
{
    plugin.controllersEnabled = true;
    plugin.controllers[0].Assign("Input gain", plugin);
    plugin.controllers[0].enabled.asSwitch.value = true;
    host.Open();
    desktop.Click("lfo0");
    // 0x90 is a note-on and 0xB0 a control change, both on the first channel. What they move
    // belongs to the performance and is no edit of the project.
    plugin.ProcessMIDIEvent(0, {.status = 0x90, .data1 = 64, .data2 = 100});
    plugin.ProcessMIDIEvent(0, {.status = 0xB0, .data1 = 1, .data2 = 100});
    EXPECT_FALSE(IsHostTold());
}

// It restored all settings when it was left, over those that the modulator had moved since.
TEST_F(UnsavedEdits, AreNotMadeByAMorphThatNobodyMoves)
{
    Modulate(0, "Output gain", YSignalShape::Rectangle);
    host.Open();
    desktop.Click("Morph");
    EXPECT_FALSE(IsHostTold());
    // Drops what was reported while the window was open, so that only what leaving it causes is
    // checked.
    host.TakeAutomation();
    desktop.PressKey(YKeyCode::Escape);
    EXPECT_TRUE(host.TakeAutomation().empty());
    EXPECT_FALSE(IsHostTold());
}

TEST_F(UnsavedEdits, AreNotMadeByStoringAPreset)
{
    host.Open();
    for (int i = 0; i < 2; ++i) { // the second one gets another number
        desktop.Click(FindCaptionButton("presetbutton"));
        desktop.Click(desktop.Find("add", &desktop.Find<YListBoxBase>("listbox")));
        desktop.Type(i == 0 ? "One" : "Two");
        desktop.PressKey(YKeyCode::Enter);
        EXPECT_FALSE(IsHostTold());
    }
    // Counted from 0, this is the second preset. The index did change, then, although no edit was
    // reported.
    EXPECT_EQ(plugin.currentPresetIndex, 1);
}

TEST_F(UnsavedEdits, AreMadeByWhatIsLearnt)
{
    plugin.controllersEnabled = plugin.noteControllersEnabled = true;
    host.Open();
    ChooseInMainMenu(1);
    for (const char* const groupName : {"Controllers", "Notes", "PresetSwitchTrigger"}) {
        YControl& group = desktop.Find<YPanel>(groupName, &desktop.GetTopWindow());
        // Compares the text and not the pointers, since one side is a std::string. The first two
        // groups have a "MIDI" panel for the chosen slot; the third holds its "Learn" button
        // directly.
        const bool hasSlots = groupName != std::string("PresetSwitchTrigger");
        YControl& learn =
            FindCaptionButton("Learn", hasSlots ? &desktop.Find<YPanel>("MIDI", &group) : &group);
        desktop.Click(learn);
        // Starting to learn is no edit yet, as nothing has been assigned.
        EXPECT_FALSE(IsHostTold()) << groupName;
        const auto play = [&] {
            // Note 61 pressed and released on the third channel. The first time it is something
            // new and counts as an edit; the second time it is what was already learnt.
            plugin.ProcessMIDIEvent(0, {.status = 0x92, .data1 = 61, .data2 = 100});
            plugin.ProcessMIDIEvent(0, {.status = 0x82, .data1 = 61, .data2 = 0});
            desktop.Settle();
        };
        play();
        EXPECT_TRUE(IsHostTold()) << groupName;
        play();
        EXPECT_FALSE(IsHostTold()) << groupName << ", the same again";
        desktop.Click(learn);
    }
}

// One more report would be one more step for the host's "Undo".
TEST_F(UnsavedEdits, AreNotWhatTheHostHasHeardOfAsParameters)
{
    // Leaves the measurement about 12 dB to correct, so that it ends with a real change.
    plugin.outputGain.SetFloat(-12);
    host.Open();
    const std::pair<const char*, std::function<void()>> edits[] = {
        {"work that ends long after the click",
            [&] {
                desktop.Click("SetAGC");
                host.Play(260);
                // IsHostTold itself moves the clock by 600 ms, well within the four seconds of the
                // measurement, so nothing may have been reported by now. The 4000 ms below carry
                // it past its end.
                EXPECT_FALSE(IsHostTold());
                EXPECT_TRUE(host.TakeAutomation().empty());
                desktop.AdvanceClock(4000);
            }},
        {"a slider",
            [&] {
                desktop.DragBy("OutputGain.Editor", {-40, 0});
            }},
        {"a key",
            [&] {
                desktop.Click({"piano", YPoint{20, 40}});
            }},
        {"bypass", [&] { desktop.Click(FindCaptionButton("Bypass")); }},
    };
    for (const auto& [name, edit] : edits) {
        edit();
        EXPECT_FALSE(IsHostTold()) << name;
        // The change must have reached the host as automation, or the missing report above would
        // mean that it was lost.
        EXPECT_FALSE(host.TakeAutomation().empty()) << name;
    }
    desktop.DragBy("OutputGain.Editor", {-40, 0});
    // Closing delivers pending edits at once, and a slider's change must not be among them.
    host.Close();
    EXPECT_FALSE(host.TakeUnsavedEdit()) << "closed at once";
}

TEST_F(UnsavedEdits, AreNotMadeByALoad)
{
    const YXMLItem state = host.SaveState();
    host.Open();
    desktop.Click("AGC");
    // Takes the report of the click as well, so that it can't be mistaken for one caused by the
    // load.
    ASSERT_TRUE(IsHostTold());
    // The load then has a further window to refresh, and refreshing its controls must not look
    // like an edit.
    desktop.Click("lfo0");
    host.LoadState(state);
    EXPECT_FALSE(IsHostTold());
}

// The window of a modulator has no owner, so both look when it is used.
TEST_F(UnsavedEdits, AreToldByTheInstanceAloneThatWasEdited)
{
    Modulate(0, "Output gain", YSignalShape::Sine);
    YHostedProduct other(desktop, {1000, 40});
    host.Open();
    other.Open();
    for (YHostedProduct* const edited : {&host, &other}) {
        desktop.Click(desktop.Find("lfo0", &edited->GetWindow()));
        EXPECT_FALSE(IsHostTold());
        desktop.Click("High-speed");
        // Has to be asked first: it moves the clock that both instances share, so the other one
        // has had its pause as well when its report is taken in the next line.
        EXPECT_EQ(IsHostTold(), edited == &host);
        EXPECT_EQ(other.TakeUnsavedEdit(), edited == &other);
        // "High-speed" is looked up on the whole desktop, so the first instance's window must be
        // gone before the second one's opens.
        CloseTopWindow();
    }
}
