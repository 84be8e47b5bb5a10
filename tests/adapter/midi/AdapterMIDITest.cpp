/*
 * Feeds MIDI messages to a test plug-in, one block per message, and reads back the parameters,
 * presets and events that they move. The fixture leads one parameter by controllers and another by
 * notes, so the parameter that moves tells which path acted; both start at 0.5. The later tests
 * send nothing: they load slots from XML text and store them again, fill unused slots, and reach
 * slots as host parameters.
 */
#include "adapter/midi/ControllerSlots.h"
#include "io/xml/YStoreContext.h"
#include "plugin/YWindowSystemLink.h"
#include "tests/adapter/TestEffect.h"
#include "tests/presets/LibraryFolder.h"
#include "tests/presets/XMLTexts.h"

namespace {

using NoteMode = YNoteControllerMode;

constexpr char kGain[] = "Tone - Gain";
constexpr char kKnob[] = "MultiParameter 1";

// A plug-in with MIDI control of a parameter switched on.
struct MIDIControl {
    MIDIControl()
    {
        plugin.controllersEnabled = plugin.noteControllersEnabled = true;
        Enable(plugin.controllers[3], kGain);
        Enable(plugin.noteControllers[3], kKnob);
    }

    void Enable(YControllerTarget& slot, const char* parameter)
    {
        slot.enabled.asSwitch.value = true;
        slot.Assign(parameter, plugin);
    }

    // In a block of its own.
    void Send(uint8_t status, uint8_t data1, uint8_t data2)
    {
        plugin.ProcessMIDIEvent(0, {.status = status, .data1 = data1, .data2 = data2});
        plugin.FinishBlock();
    }

    double Get(const char* parameter) { return plugin.GetParameter(plugin.FindParameterIndex(parameter)); }

    TestAdapter plugin;
    YController& slot = plugin.controllers[3];
    YNoteController& noteSlot = plugin.noteControllers[3];
};

// The high half of a status byte is the kind of message, the low half the channel counted from 0.
// So kControlChange + 4 is a controller on channel 5.
constexpr uint8_t kNoteOff = 0x80;
constexpr uint8_t kNoteOn = 0x90;
constexpr uint8_t kControlChange = 0xB0;
constexpr uint8_t kPitchBend = 0xE0;

} // namespace

TEST(AdapterMIDI, SetsParametersFromEverySource)
{
    // The slot counts channels from 1, so 0xB4 fits channel 5 and not 4. Both kinds of aftertouch
    // feed the same source, 0xA0 with its second data byte and 0xD0 with its first. The highest
    // velocity gives 126/127, not 1 as controllers do.
    static constexpr struct {
        int32_t code;
        int32_t channel;
        uint8_t message[3];
        double value; // 0.5 is where it was
    } cases[] = {
        {7, 0, {kControlChange, 7, 127}, 1},
        {7, 5, {kControlChange + 4, 7, 0}, 0},
        {7, 4, {kControlChange + 4, 7, 0}, 0.5},
        {7, 0, {kControlChange, 8, 127}, 0.5},
        {Aftertouch, 0, {0xA0, 60, 127}, 1},
        {Aftertouch, 0, {0xD0, 127, 0}, 1},
        {PitchBend, 0, {kPitchBend, 0, 0}, 0},
        {VelocityOn, 0, {kNoteOn, 60, 127}, 126 / 127.0},
        {VelocityOn, 0, {kNoteOff, 60, 127}, 0.5},
    };
    for (const auto& each : cases) {
        MIDIControl test;
        if (each.message[0] == kNoteOff) {
            test.Send(kNoteOn, each.message[1], 64); // before the slot listens
            // Back to the middle, so that 0.5 after the note-off means that VelocityOn ignores the
            // release, even with a velocity of 127.
            test.plugin.SetParameter(test.slot.parameterIndex, 0.5, YParameterChange::Notify);
        }
        test.slot.controller = each.code;
        test.slot.channel = each.channel;
        test.Send(each.message[0], each.message[1], each.message[2]);
        EXPECT_DOUBLE_EQ(test.Get(kGain), each.value) << each.code << " " << each.channel;
    }
}

TEST(AdapterMIDI, MapsValuesIntoRanges)
{
    MIDIControl test;
    // A new slot listens to controller 1. Its 127 is 1, inverted 0, and 0 in the range from 0.25
    // to 0.75 is 0.25.
    test.slot.value.asFloat.value = 0.25;
    test.slot.maxValue.asFloat.value = 0.75;
    test.slot.invert.asSwitch.value = true;
    test.Send(kControlChange, 1, 127);
    EXPECT_EQ(test.Get(kGain), 0.25);

    // The same message now makes slot 3 write 0.25 and slot 9 write 1, so slots have to be worked
    // off in the order of their numbers.
    test.Enable(test.plugin.controllers[9], kGain);
    test.Send(kControlChange, 1, 127);
    EXPECT_EQ(test.Get(kGain), 1) << "the last slot of several wins";

    test.plugin.controllersEnabled = false;
    test.Send(kControlChange, 1, 0);
    EXPECT_EQ(test.Get(kGain), 1);
}

TEST(AdapterMIDI, PlaysPitches)
{
    MIDIControl test;
    test.Send(kNoteOn, 60, 127);
    // The numbers fit a scale from 10 Hz to 10 kHz: note 60 is 261.63 Hz, and log10(261.63 / 10) /
    // 3 is 0.47256.
    EXPECT_NEAR(test.Get(kKnob), 0.472560, 1e-6);
    // A bend has 14 bits, the low 7 first: 0, 0 is the lowest and 0, 64 is 8192, the centre. Note
    // 61 bent down sounds like note 60, hence the same value.
    test.Send(kPitchBend, 0, 0); // down by one
    test.Send(kNoteOn, 61, 127);
    EXPECT_NEAR(test.Get(kKnob), 0.472560, 1e-6);
    // The bend outlasts the note, so it is centred again before the linear scale is checked:
    // (261.63 - 10) / 9990 is 0.025188.
    test.Send(kPitchBend, 0, 64);
    test.noteSlot.mode = NoteMode::Linear;
    test.Send(kNoteOn, 60, 127);
    EXPECT_NEAR(test.Get(kKnob), 0.025188, 1e-6);
    // Note 127 is about 12544 Hz, beyond the end of the scale, and is held at 1.
    test.Send(kNoteOn, 127, 127);
    EXPECT_EQ(test.Get(kKnob), 1);
}

TEST(AdapterMIDI, BendsHeldNotesAlone)
{
    MIDIControl test;
    // Tells whether a bend moves the knob: it is higher at the centre than at the lowest bend if a
    // note is held, and equal otherwise. The bend is left centred for the next call.
    const auto followsBend = [&] {
        test.Send(kPitchBend, 0, 0);
        const double low = test.Get(kKnob);
        test.Send(kPitchBend, 0, 64);
        return test.Get(kKnob) > low;
    };
    EXPECT_FALSE(followsBend());
    test.Send(kControlChange, 64, 127); // the sustain pedal
    test.Send(kNoteOn, 60, 127);
    test.Send(kNoteOff, 60, 0);
    EXPECT_TRUE(followsBend()) << "the pedal holds the note";
    // Note 60 now hangs on the pedal and note 62 on its key. If letting go of the pedal ended
    // both, or note 60 twice, no note would be left to bend.
    test.Send(kNoteOn, 62, 127);
    test.Send(kControlChange, 64, 0);
    EXPECT_TRUE(followsBend()) << "one note ended, once";
    test.Send(kNoteOff, 62, 0);
    EXPECT_FALSE(followsBend());

    // A note that starts while the note slots are off isn't counted. If its release were, the
    // count would fall to -1 and the next note would bring it just to 0.
    test.plugin.noteControllersEnabled = false;
    test.Send(kNoteOn, 60, 127);
    test.plugin.noteControllersEnabled = true;
    test.Send(kNoteOff, 60, 0); // of a note that was not counted
    test.Send(kNoteOn, 60, 127);
    EXPECT_TRUE(followsBend());
}

TEST(AdapterMIDI, SwitchesByKeys)
{
    struct Key {
        uint8_t status, note;
        double value;
    };
    // The slot's note is 48, and 0.5 means that nothing has happened yet. The modes for all
    // octaves compare notes modulo 12: 36, 120 and 0 are the same key as 48, but 37 is not. On/Off
    // follows the key down and up, while Switch changes on a press and ignores the release.
    static const struct {
        NoteMode mode;
        std::vector<Key> keys;
    } cases[] = {
        {NoteMode::OnOff, {{kNoteOn, 36, 0.5}, {kNoteOn, 48, 0.9}, {kNoteOff, 48, 0.1}}},
        {NoteMode::OnOffAllOctaves, {{kNoteOn, 37, 0.5}, {kNoteOn, 36, 0.9}, {kNoteOff, 36, 0.1}}},
        {NoteMode::Switch, {{kNoteOn, 48, 0.1}, {kNoteOff, 48, 0.1}, {kNoteOn, 48, 0.9}, {kNoteOn, 36, 0.9}}},
        {NoteMode::SwitchAllOctaves, {{kNoteOn, 120, 0.1}, {kNoteOn, 0, 0.9}}},
    };
    for (const auto& each : cases) {
        MIDIControl test;
        test.noteSlot.mode = each.mode;
        test.noteSlot.value.asFloat.value = 0.1;
        test.noteSlot.maxValue.asFloat.value = 0.9;
        for (const Key& key : each.keys) {
            test.Send(key.status, key.note, 127);
            EXPECT_EQ(test.Get(kKnob), key.value) << static_cast<int>(each.mode) << " " << int{key.note};
        }
    }
}

TEST(AdapterMIDI, SwitchesToAndFroWhereverItsEndsLie)
{
    // Each pair lies on one side of 0.5, the second upside down and the third almost without
    // width. A switch that compared the knob with 0.5 would stick at one end.
    for (const auto& [value, maxValue] : {std::pair(0.1, 0.4), {0.9, 0.6}, {0.0, 0.01}}) {
        MIDIControl test;
        test.noteSlot.mode = NoteMode::Switch;
        test.noteSlot.value.asFloat.value = value;
        test.noteSlot.maxValue.asFloat.value = maxValue;
        for (const double expected : {value, maxValue, value, maxValue}) { // the knob starts in its middle
            test.Send(kNoteOn, 48, 127);
            EXPECT_DOUBLE_EQ(test.Get(kKnob), expected) << maxValue;
        }
    }
}

// ---- Presets and learning

TEST(AdapterMIDI, StepsThroughPresets)
{
    const LibraryFolder folder;
    folder.Write("Testpresets.xml", "<r><preset/><preset/><preset/><preset/><preset/></r>");
    MIDIControl test;
    test.plugin.controllersEnabled = false;
    test.plugin.presetTrigger.enabled = true;
    test.plugin.settingsPresets =
        std::make_unique<YPresetManager>("Test", test.plugin, test.plugin.currentPresetIndex);

    struct Step {
        uint8_t status, data1, data2;
        int32_t preset;
    };
    const auto run = [&](int32_t code, std::initializer_list<Step> steps) {
        test.plugin.currentPresetIndex = 0;
        test.plugin.presetTrigger.controller = code;
        for (const Step& step : steps) {
            test.Send(step.status, step.data1, step.data2);
            test.plugin.ProcessSteady(0, 1);
            EXPECT_EQ(test.plugin.currentPresetIndex, step.preset) << code << " " << int{step.data2};
        }
    };
    // With five presets, a step back from 0 wraps round to 4. Low values step back and high ones
    // step on, once per crossing: after 90, the 127 changes nothing. The zone between is dead, so
    // 64 on the way up and 50 on the way down do nothing, but 90 and 40 do.
    run(20,
        {{kControlChange, 20, 0, 4}, {kControlChange, 20, 64, 4}, {kControlChange, 20, 90, 0},
            {kControlChange, 20, 127, 0}, {kControlChange, 20, 50, 0}, {kControlChange, 20, 40, 4},
            {kControlChange, 21, 127, 4}});
    run(VelocityOn, {{kNoteOn, 60, 1, 1}, {kNoteOff, 60, 0, 1}});
    run(VelocityOnAndOff, {{kNoteOn, 60, 1, 1}, {kNoteOff, 60, 0, 2}});
    test.plugin.presetTrigger.channel = 2;
    run(20, {{kControlChange, 20, 127, 0}, {kControlChange | 1, 20, 127, 1}});
    run(VelocityOn, {{kNoteOn, 60, 1, 0}, {kNoteOn | 1, 60, 1, 1}});

    // Three notes come before one ProcessSteady. The last run ended at preset 1, and 1 + 3 is 4.
    for (const uint8_t note : {60, 61, 62}) {
        test.Send(kNoteOn | 1, note, 1);
    }
    test.plugin.ProcessSteady(0, 1);
    EXPECT_EQ(test.plugin.currentPresetIndex, 4) << "each of them counts";
}

TEST(AdapterMIDI, TellsLearnersWhatCameIn)
{
    struct WindowSystem : YWindowSystemLink {
        WindowSystem() { WindowSystemLink = this; }
        ~WindowSystem() { WindowSystemLink = nullptr; }
        void SetWorkPending() override { }
    } windowSystem;

    struct Learner : YEventTarget {
        using Source = YOnItemParams<YEffectAdapter::MIDISource>;
        void OnController(Source& source) { Note("c", source); }
        void OnNote(Source& source) { Note("n", source); }
        void Note(const char* kind, const Source& source)
        {
            log += kind + std::to_string(source.item.channel) + "/" + std::to_string(source.item.code) + " ";
        }
        std::string log;
    } learner;

    // Declared after the learner, so the plug-in with its handlers is destroyed before the object
    // that they point to.
    MIDIControl test;
    test.plugin.controllersEnabled = test.plugin.noteControllersEnabled = false;
    test.plugin.midiEvent.AddHandler<&Learner::OnController>(&learner);
    test.plugin.midiNoteEvent.AddHandler<&Learner::OnNote>(&learner);
    test.Send(kControlChange + 2, 7, 1);
    test.Send(0xD0, 1, 0);
    test.Send(kPitchBend, 0, 64);
    test.Send(kNoteOn, 60, 1);
    test.Send(kNoteOff, 60, 0);
    EXPECT_EQ(learner.log, "") << "that is for the GUI thread";

    GlobalEventProcessor.ExecuteEvents();
    std::string controllers, notes;
    std::istringstream words(learner.log);
    for (std::string word; words >> word;) {
        (word[0] == 'c' ? controllers : notes) += word + " ";
    }
    // Channels count from 1: 0xB2 comes in as 3. Note-on and note-off both arrive as code 131,
    // besides their own note event.
    EXPECT_EQ(controllers, "c3/7 c1/128 c1/129 c1/131 c1/131 ");
    EXPECT_EQ(notes, "n1/60 n1/60 ");
}

// ---- Storage and host parameters

TEST(AdapterMIDI, StoresSlotsThatAreNotAsNew)
{
    // The text is compared letter for letter, so the order of the attributes counts. Controller7
    // has no Enabled because it is off, yet it is stored, since its controller and parameter are
    // not those of a new slot.
    static constexpr char kState[] =
        R"(<S><Controllers><Controller3 Channel="5" Controller="131" Enabled="1" FullRange="1" Invert="1")"
        R"( MaxValue="1" ParameterName="Tone - Gain" Range="0.5" Value="0.25"/>)"
        R"(<Controller7 Controller="74" FullRange="4" ParameterName="MultiParameter 1"/></Controllers>)"
        R"(<NoteControllers><NoteController0 Channel="16" Enabled="1" MaxValue="0.75" Mode="On/Off" Note="0")"
        R"( ParameterName="Tone - Gain" Value="0.5"/></NoteControllers></S>)";

    MIDIControl test;
    YXMLItem state = Parse(kState);
    test.plugin.StoreControllers({YStoreMode::Load, state});
    EXPECT_EQ(test.slot.parameterIndex, test.plugin.FindParameterIndex(kGain));
    // The state lacks note slot 3, which the fixture had switched on, so loading has to reset it
    // rather than skip it.
    EXPECT_FALSE(test.noteSlot.enabled.asSwitch.value);
    EXPECT_EQ(test.noteSlot.parameterName, "") << "nothing of the old settings is left";

    NameUnusedSlots(test.plugin); // which is no change of theirs
    YXMLItem stored("S");
    test.plugin.StoreControllers({YStoreMode::Store, stored});
    EXPECT_EQ(ToXML(stored), kState);
}

TEST(AdapterMIDI, LoadsIncompleteAndDamagedSlots)
{
    MIDIControl test;
    // Slot 3 of each kind shows what missing attributes give: MaxValue is 0 for controllers but 1
    // for notes. Slot 4 shows how values out of range go to the nearest end, such as channel 99 to
    // 16 and note 128 to 127.
    YXMLItem state = Parse(R"(<S><Controllers><Controller3 Enabled="1"/>)"
                           R"(<Controller4 Channel="99" Controller="-7" FullRange="9" Value="5" Range="-1"/>)"
                           R"(</Controllers><NoteControllers><NoteController3/>)"
                           R"(<NoteController4 Logarithmic="0" Mode="Switch" Note="128" MaxValue="x"/>)"
                           R"(</NoteControllers></S>)");
    test.plugin.StoreControllers({YStoreMode::Load, state});
    EXPECT_EQ(test.slot.rangeMode, YRangeMode::UpOnly);
    EXPECT_EQ(test.slot.maxValue.asFloat.value, 0);
    EXPECT_EQ(test.noteSlot.mode, NoteMode::Logarithmic);
    EXPECT_EQ(test.noteSlot.maxValue.asFloat.value, 1);
    EXPECT_EQ(test.noteSlot.note, 48);

    const YController& slot = test.plugin.controllers[4];
    EXPECT_EQ(slot.channel, 16);
    EXPECT_EQ(slot.controller, 0);
    EXPECT_EQ(slot.rangeMode, YRangeMode::Interval);
    EXPECT_EQ(slot.value.asFloat.value, 1);
    EXPECT_EQ(slot.range.asFloat.value, 0);
    const YNoteController& noteSlot = test.plugin.noteControllers[4];
    EXPECT_EQ(noteSlot.mode, NoteMode::Linear) << "the older form decides";
    EXPECT_EQ(noteSlot.note, 127);
}

TEST(AdapterMIDI, PreparesSlotsForNamedMultiparameters)
{
    for (const bool isOn : {true, false}) { // the slot that the user has assigned
        TestAdapter plugin;
        plugin.multiParameters[1].name = "Second";
        plugin.multiParameters[2].name = "Third";
        plugin.multiParameters[3].name = "Fourth";
        plugin.controllers[2].Assign("Tone - Steps", plugin);
        plugin.controllers[2].enabled.asSwitch.value = isOn;
        plugin.AssignDefaultControllers();

        // Slot i gets multiparameter i + 1 and controller 20 + i. Slot 2 is taken and stays as the
        // user left it, whether on or off. The multiparameter of slot 0 was given no name, so that
        // slot keeps controller 1 and stays off.
        static constexpr struct {
            const char* parameter;
            int32_t controller;
        } expected[] = {
            {"MultiParameter 1", 1}, {"MultiParameter 2", 21}, {"Tone - Steps", 1}, {"MultiParameter 4", 23}};
        for (const auto& each : expected) {
            const YController& slot = plugin.controllers[&each - expected];
            EXPECT_EQ(slot.parameterName, each.parameter);
            EXPECT_EQ(slot.parameterIndex, plugin.FindParameterIndex(each.parameter));
            EXPECT_EQ(slot.controller, each.controller);
        }
        EXPECT_FALSE(plugin.controllers[0].enabled.asSwitch.value);
    }
}

TEST(AdapterMIDI, LetsHostsAutomateTheSlots)
{
    TestAdapter plugin(TestAdapter::Order::OfCreation);
    const int32_t first = plugin.FindParameterIndex("MIDI controllers - Controller 1 Enabled");
    // A controller slot has five parameters in a row and a note slot three: 31 * 5 + 4 is 159, the
    // last of the controllers, and 160 + 31 * 3 + 2 is 255.
    static constexpr struct {
        int32_t index;
        const char* name;
    } cases[] = {{2, "Controller 1 MaxValue"}, {5, "Controller 2 Enabled"}, {159, "Controller 32 Invert"},
        {160, "Note controller 1 Enabled"}, {255, "Note controller 32 MaxValue"}};
    for (const auto& each : cases) {
        EXPECT_EQ(plugin.GetParameterName(first + each.index), each.name);
    }
    plugin.SetParameter(first + 20, 1, YParameterChange::Notify);
    EXPECT_TRUE(plugin.controllers[4].enabled.asSwitch.value);
}
