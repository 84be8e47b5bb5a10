/*
 * Turns modulators into XML and back and checks what survives: single settings, whole states,
 * presets of one modulator or of the set, and the clipboard. Save and Load work on one modulator,
 * StoreLFO on all of them. A running modulator also keeps the value that its parameter had before,
 * so several tests switch it off at the end to see which value comes back. Incomplete, older and
 * damaged input has to load as well.
 */
#include "core/Clipboard.h"
#include "io/streams/YMemoryStream.h"
#include "io/xml/XMLDocuments.h"
#include "io/xml/YStoreContext.h"
#include "tests/TextPrinting.h"
#include "tests/adapter/modulators/ModulatorRig.h"

#include <functional>

static YXMLItem Parse(const char* text)
{
    YMemoryStream stream;
    stream.Attach(text, static_cast<int32_t>(std::strlen(text)));
    YXMLItem item;
    ReadXMLFromStream(item, stream);
    return item;
}

static std::string ToText(const YXMLItem& item)
{
    YMemoryStream stream;
    WriteXMLDocument(item, stream);
    // Compact comes before the read, since the size of the buffer is taken as the length of the
    // text.
    stream.Compact();
    return std::string(stream.GetBuffer().GetChars(), stream.GetBuffer().GetSize());
}

static YXMLItem Save(YLFO& modulator)
{
    YXMLItem item("Modulator");
    modulator.Store({YStoreMode::Store, item}, YModulatorSettings::All);
    return item;
}

// The item comes by value, so that callers can pass a temporary and the context still refers to a
// named item.
static void Load(YLFO& modulator, YXMLItem item)
{
    modulator.Store({YStoreMode::Load, item}, YModulatorSettings::All);
}

// As a state does that lacks it.
static void Remove(YLFO& modulator)
{
    YXMLItem set;
    modulator.StoreInSet({YStoreMode::Load, set});
}

static void RandomizeSettings(YLFO& modulator)
{
    for (const YLFOSource* source : std::initializer_list<const YLFOSource*>{
             &modulator.follower, &modulator.envelope, &modulator.randomizer, &modulator.pitch}) {
        for (YParameterDescriptor* descriptor : source->GetParameters()) {
            descriptor->Randomize(1);
        }
    }
}

// Each setting under its own key, and back from there.
TEST(ModulatorStorage, KeepsEachSettingUnderItsKey)
{
    // Elements and members go by different names: Envelope belongs to the follower, MIDIEnvelope
    // and AudioEnvelope both to the envelope. The text is what the file holds and the value what
    // memory holds; for Length they differ by 7, so -7 is entry 0. Project is tested with 0
    // because a missing key gives 1, and a key that isn't read would go unnoticed.
    static const struct {
        const char* part;
        const char* key;
        const char* text;
        std::function<double(const YLFO&)> get;
        double value;
    } cases[] = {
        {"", "Enabled", "1", [](auto& m) { return m.enabled.asSwitch.value; }, 1},
        {"", "Frequency", "0.25", [](auto& m) { return m.frequency.asFloat.value; }, 0.25},
        {"", "HiSpeed", "1", [](auto& m) { return m.hiSpeed; }, 1},
        {"", "RestoreWhenDisabled", "1", [](auto& m) { return m.restoreWhenDisabled; }, 1},
        {"", "PhaseSyncGroup", "3", [](auto& m) { return m.phaseSyncGroup; }, 3},
        {"", "Mode", "MIDI Envelope", [](auto& m) { return static_cast<int>(YModulatorMode{m.mode}); }, 2},
        {"", "SideChain", "1", [](auto& m) { return m.sideChain.asSwitch.value; }, 1},
        {"", "AutomationR", "1", [](auto& m) { return m.automationR; }, 1},
        {"", "AutomationW", "1", [](auto& m) { return m.automationW; }, 1},
        {"", "CurrentPresetIndex", "5", [](auto& m) { return int32_t{m.currentPresetIndex}; }, 5},
        {"MIDIReset", "Phase", "0.5", [](auto& m) { return m.settings.phase; }, 0.5},
        {"Envelope", "RMSLength", "0.005", [](auto& m) { return m.follower.rmsLength.asFloat.value; }, 0.005},
        {"Envelope", "Project", "0", [](auto& m) { return m.follower.shaping.project; }, 0},
        {"Envelope", "FollowerMode", "Direct",
            [](auto& m) { return static_cast<int>(YLFOFollowerMode{m.follower.mode}); }, 3},
        {"Envelope", "BandPassMin", "2", [](auto& m) { return m.follower.bandPassMin.asFloat.value; }, 2},
        {"MIDIEnvelope", "Attack", "0.5", [](auto& m) { return m.envelope.adsr.attack; }, 0.5},
        {"AudioEnvelope", "Threshold", "MIDI",
            [](auto& m) { return static_cast<int>(YLFOEnvelopeMode{m.envelope.mode}); }, 0},
        {"AudioEnvelope", "ThresholdOn", "0.5", [](auto& m) { return m.envelope.thresholdOn.asFloat.value; },
            0.5},
        {"Random", "Speed", "-2", [](auto& m) { return m.randomizer.speed.asFloat.value; }, -2},
        {"Pitch", "ShiftOctaves", "-1", [](auto& m) { return m.pitch.shiftOctaves.asInteger.value; }, -1},
        {"Pitch", "Threshold", "0.1", [](auto& m) { return m.pitch.threshold.asFloat.value; }, 0.1},
        {"Sync", "Enabled", "1", [](auto& m) { return m.sync.enabled; }, 1},
        {"Sync", "Length", "-7", [](auto& m) { return m.sync.length.asEnum.value; }, 0},
        {"Sync", "Type", "1", [](auto& m) { return m.sync.type.asEnum.value; }, 1},
        {"Sync", "Phase", "0.5", [](auto& m) { return m.sync.phase.asFloat.value; }, 0.5},
    };
    ModulatorRig rig;
    for (const auto& each : cases) {
        YXMLItem item("Modulator");
        (*each.part ? item.AddSubItem(each.part) : item).SetAttribute(each.key, each.text);
        Load(rig.modulator, item);
        EXPECT_DOUBLE_EQ(each.get(rig.modulator), each.value) << each.part << " " << each.key;

        const YXMLItem saved = Save(rig.modulator);
        const YXMLItem& part = *each.part ? saved.GetRequiredSubItem(each.part) : saved;
        EXPECT_EQ(ToStd(part.GetAttribute(each.key)), each.text) << each.part;
    }
}

// There are two sets of defaults. A modulator whose element lacks keys gets the linear mode, an
// RMSLength of 0.01 and length 7; one whose element is missing altogether becomes like new, with
// the logarithmic mode, 0 and 9. Merging them would change what files without these keys load.
TEST(ModulatorStorage, LoadsWhatFilesLeaveOut)
{
    ModulatorRig rig;
    YLFO& modulator = rig.modulator;
    modulator.phaseSyncGroup = 2;
    Load(modulator, YXMLItem("Modulator"));
    EXPECT_FALSE(modulator.enabled.asSwitch.value);
    EXPECT_EQ(modulator.phaseSyncGroup, 0);
    EXPECT_EQ(modulator.follower.mode, YLFOFollowerMode::Linear);
    EXPECT_TRUE(modulator.follower.shaping.project);
    EXPECT_EQ(modulator.follower.rmsLength.asFloat.value, 0.01);
    EXPECT_EQ(modulator.envelope.mode, YLFOEnvelopeMode::Audio);
    EXPECT_EQ(modulator.pitch.speed.asFloat.value, 1);
    EXPECT_EQ(modulator.sync.length.asEnum.value, 7);

    modulator.signal.shapePosition = 3;
    Remove(modulator); // gives what a new one has
    EXPECT_EQ(modulator.follower.mode, YLFOFollowerMode::Logarithmic);
    EXPECT_FALSE(modulator.follower.shaping.project);
    EXPECT_EQ(modulator.follower.rmsLength.asFloat.value, 0);
    EXPECT_EQ(modulator.pitch.speed.asFloat.value, 0.75);
    EXPECT_EQ(modulator.sync.length.asEnum.value, 9);
    EXPECT_EQ(modulator.signal.shapePosition, static_cast<double>(YSignalShape::Sine));
}

TEST(ModulatorStorage, ReadsEarlierForms)
{
    ModulatorRig rig;
    // Enabled in the Envelope element outweighs Mode: 1 gives Envelope without any Mode, and 0
    // gives Normal in spite of Pitch. Names of modes are read without regard to case, and an
    // unknown one gives Normal.
    static constexpr struct {
        const char* text;
        YModulatorMode mode;
    } cases[] = {
        {R"(<Modulator><Envelope Enabled="1"/></Modulator>)", YModulatorMode::Envelope},
        {R"(<Modulator Mode="Pitch"><Envelope Enabled="0"/></Modulator>)", YModulatorMode::Normal},
        {R"(<Modulator Mode="random"/>)", YModulatorMode::Random},
        {R"(<Modulator Mode="Something"/>)", YModulatorMode::Normal},
    };
    for (const auto& each : cases) {
        Load(rig.modulator, Parse(each.text));
        EXPECT_EQ(rig.modulator.mode, each.mode) << each.text;
    }

    // The only target on the element itself
    Load(rig.modulator, Parse(R"(<Modulator ParameterName="Tone - Steps" Value="0.25" ValueBackup="0.5"/>)"));
    const YLFOParameter& target = rig.modulator.GetFirstTarget();
    EXPECT_EQ(target.parameterIndex, rig.adapter.FindParameterIndex("Tone - Steps"));
    EXPECT_EQ(target.value.asFloat.value, 0.25);
    EXPECT_EQ(target.valueBackup, 0.5);
}

// Random settings, all of them, in a whole state that another instance takes over.
TEST(ModulatorStorage, BringsWholeStatesBack)
{
    TestAdapter first, second;
    for (YLFO& modulator : first.modulators) {
        RandomizeSettings(modulator);
        // The parameters differ from modulator to modulator, so targets that end up at the wrong
        // one change the text compared below.
        modulator.AddTarget(0, modulator.index);
        modulator.AddTarget(1, 10 + modulator.index);
        modulator.follower.processorSettings.attackMode = YAttackReleaseMode::Slow;
        modulator.SwitchByBox(true);
    }
    Remove(first.modulators[2]);
    first.modulatorsEnabled = false;

    YXMLItem state("settings");
    first.StoreLFO({YStoreMode::Store, state});
    EXPECT_FALSE(state.GetRequiredSubItem("LFOs").HasSubItem("LFO2")) << "a reset one is left out";
    // Switched on beforehand, because the state has no element for it and loading has to reset it.
    second.modulators[2].SwitchByBox(true);
    const YLFOParameter* const target = &second.modulators[0].GetFirstTarget();
    second.StoreLFO({YStoreMode::Load, state});
    EXPECT_FALSE(second.modulatorsEnabled);
    EXPECT_FALSE(second.modulators[2].IsRunning());
    EXPECT_EQ(&second.modulators[0].GetFirstTarget(), target) << "host parameters are bound to it";

    YXMLItem again("settings");
    second.StoreLFO({YStoreMode::Store, again});
    EXPECT_TRUE(ToText(again) == ToText(state));
    // Storing has to replace what the item holds. If it added to it, the text would grow.
    second.StoreLFO({YStoreMode::Store, again});
    EXPECT_TRUE(ToText(again) == ToText(state)) << "into an item that holds one already";

    ModulatorRig running;
    running.adapter.StoreLFO({YStoreMode::Store, state});
    second.StoreLFO({YStoreMode::Load, state});
    // Sets the parameter to a modulated value, as a host does that restores what it saved. The
    // state also holds the 0.5 from before the modulation, and switching off must give that back.
    second.SetParameter(running.driven, 0.9, YParameterChange::Notify); // where it was saved
    second.modulators[0].SwitchByBox(false);
    EXPECT_DOUBLE_EQ(second.GetParameter(running.driven), 0.5) << "where it was before the modulator ran";

    YXMLItem empty("settings");
    second.StoreLFO({YStoreMode::Load, empty});
    EXPECT_TRUE(second.modulatorsEnabled);
    EXPECT_TRUE(second.modulators[0].IsEmpty());
}

TEST(ModulatorStorage, KeepsWhatHasNoActiveTargetForNow)
{
    TestAdapter first, second;
    // Modulator 0 has a target that isn't switched on, and modulator 1 is on without a target.
    // Neither moves a parameter, yet storing must not take their settings for empty.
    first.modulators[0].AssignTarget(0, 3);
    first.modulators[0].mode = YModulatorMode::Random;
    first.modulators[1].SwitchByBox(true);

    YXMLItem state("settings");
    first.StoreLFO({YStoreMode::Store, state});
    second.StoreLFO({YStoreMode::Load, state});
    EXPECT_EQ(second.modulators[0].mode, YModulatorMode::Random);
    EXPECT_EQ(second.modulators[0].GetFirstTarget().parameterIndex, 3);
    EXPECT_FALSE(second.modulators[0].GetFirstTarget().parameterEnabled);
    EXPECT_TRUE(second.modulators[1].enabled.asSwitch.value);
}

// Every setting as far off as it gets: no block may read beyond a table or leave a broken phase.
TEST(ModulatorStorage, SurvivesHostileStates)
{
    ModulatorRig rig;
    RandomizeSettings(rig.modulator);
    const YXMLItem saved = Save(rig.modulator);
    for (const char* number : {"1e999", "-1e999", "-3", "99999999999999999999", "nan", ""}) {
        for (const char* mode : {"Normal", "Envelope", "MIDI Envelope", "Random", "Pitch"}) {
            YXMLItem item = saved;
            for (YXMLTreeIterator each(item); each.Next();) {
                for (YAttribute* attribute : each.GetCurrent().GetAttributes()) {
                    attribute->value = number;
                }
            }
            // These two are set by name, so that they are present whatever the saved text holds.
            // Mode and Enabled follow because the loop above has overwritten them, and the
            // modulator has to run in each mode.
            for (const char* key : {"Frequency", "PhaseSyncGroup"}) {
                item.SetAttribute(key, number);
            }
            item.SetAttribute("Mode", mode);
            item.SetAttribute("Enabled", "1");
            Load(rig.modulator, item);
            // The name of the target was overwritten too. Without this line nothing would move the
            // parameter that GetOutput reads.
            rig.modulator.AssignTarget(0, rig.driven);
            rig.PlayFrom(1e9);
            rig.Process(ModulatorRig::MakeTone(440, 0.5, 4410), 441);
            // NaN fails both comparisons, so they catch broken values as well as those out of
            // range.
            EXPECT_GE(rig.GetOutput(), -1) << mode << number;
            EXPECT_LE(rig.GetOutput(), 1) << mode << number;
        }
    }
    // A phase left at NaN would stay there and hold the output still. Two readings 0.1 s apart
    // that differ show that loading plain settings gets the modulator going again.
    Load(rig.modulator, YXMLItem("Modulator"));
    rig.modulator.AssignTarget(0, rig.driven);
    rig.modulator.SwitchByBox(true);
    rig.Process(0, 4410);
    const double output = rig.GetOutput();
    rig.Process(0, 4410);
    EXPECT_NE(rig.GetOutput(), output) << "it runs again";
}

// ---- From one modulator to another

TEST(ModulatorStorage, GoesThroughTheClipboard)
{
    ModulatorRig rig;
    YLFO& source = rig.modulator;
    YLFO& target = rig.adapter.modulators[1];
    source.mode = YModulatorMode::Random;
    source.AddTarget(0, 3);
    source.CopyToClipboard();
    const int32_t formerlyDriven = rig.adapter.FindParameterIndex("Tone - Gain");
    const double gain = rig.adapter.GetParameter(formerlyDriven);
    target.AssignTarget(0, formerlyDriven);
    target.GetFirstTarget().parameterEnabled = true;
    target.SwitchByBox(true);
    // The paste replaces a modulator that is running, so it has to give the parameter its earlier
    // value back, not leave the 0.9 set here.
    rig.adapter.SetParameter(formerlyDriven, 0.9, YParameterChange::Notify); // as if modulated
    target.PasteFromClipboard();
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(formerlyDriven), gain);
    EXPECT_TRUE(ToText(Save(target)) == ToText(Save(source)));

    // Replaces the modulator on the clipboard by data of another format; 9 is the length of the
    // text. The refused paste must leave the target as it was.
    WriteClipboard(RegisterClipboardFormatName("CorvelleColor"), YCharBuffer::Borrow("<YColor/>", 9));
    const std::string message = MessageOf([&] { target.PasteFromClipboard(); });
    EXPECT_TRUE(message.starts_with("No data present in clipboard.")) << message;
    EXPECT_TRUE(ToText(Save(target)) == ToText(Save(source)));
}

TEST(ModulatorStorage, HoldsTargetsOnlyInPresetsOfTheWholeSet)
{
    ModulatorRig rig;
    YLFO& modulator = rig.modulator;
    // The preset of a single modulator brings its mode but not its ties to the plug-in: the 0 for
    // Enabled and the Parameter element are passed over.
    YXMLItem single = Parse(R"(<preset Mode="Pitch" Enabled="0"><Parameter Value="0"/></preset>)");
    EXPECT_TRUE(modulator.LoadPreset(single, nullptr));
    EXPECT_EQ(modulator.mode, YModulatorMode::Pitch);
    EXPECT_TRUE(modulator.IsRunning());
    EXPECT_EQ(modulator.GetFirstTarget().parameterIndex, rig.driven);

    rig.adapter.modulators[1].mode = YModulatorMode::Pitch;
    // A preset of the whole set brings targets and switches too. LFO0 has no Enabled and so stops.
    YXMLItem set =
        Parse(R"(<preset><LFO0 Mode="Random"><Parameter ParameterName="Tone - Steps"/></LFO0></preset>)");
    EXPECT_TRUE(rig.adapter.modulatorSetPresets.LoadPreset(set, nullptr));
    EXPECT_EQ(modulator.mode, YModulatorMode::Random);
    EXPECT_FALSE(modulator.IsRunning());
    EXPECT_EQ(modulator.GetFirstTarget().parameterIndex, rig.adapter.FindParameterIndex("Tone - Steps"));
    EXPECT_EQ(rig.adapter.modulators[1].mode, YModulatorMode::Normal) << "reset, since the set lacks it";
}

TEST(ModulatorStorage, LeavesParametersAsTheyWereAfterAPresetOfAnotherSong)
{
    ModulatorRig rig;
    const int32_t steps = rig.adapter.FindParameterIndex("Tone - Steps");
    const double driven = rig.adapter.GetParameter(rig.driven), stepsBefore = rig.adapter.GetParameter(steps);
    rig.modulator.mode = YModulatorMode::Random;
    rig.Process(0, 1000);
    // The ValueBackup of 1 belongs to another song. Unlike in a loaded state it must not count:
    // the new target has to give back the value that its parameter has now.
    YXMLItem set = Parse(R"(<preset><LFO0 Enabled="1" Mode="Random"><Parameter ParameterName="Tone - Steps"
        ValueBackup="1"/></LFO0></preset>)");
    EXPECT_TRUE(rig.adapter.modulatorSetPresets.LoadPreset(set, nullptr));
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(rig.driven), driven);
    rig.Process(0, 1000);
    rig.modulator.SwitchByBox(false);
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(steps), stepsBefore);
}

TEST(ModulatorStorage, GivesBackThePresentValueAfterAPaste)
{
    ModulatorRig rig;
    // The copy is made while the modulator runs. The parameter changes to 0.2 before the paste, so
    // a value from the time of the copy would be out of date, and 0.2 has to come back.
    rig.modulator.CopyToClipboard();
    rig.modulator.SwitchByBox(false);
    rig.adapter.SetParameter(rig.driven, 0.2, YParameterChange::Notify);
    rig.modulator.PasteFromClipboard();
    rig.modulator.mode = YModulatorMode::Random;
    rig.Process(0, 1000);
    // If the modulator hadn't moved the parameter, the last check would prove nothing.
    ASSERT_NE(rig.adapter.GetParameter(rig.driven), 0.2);
    rig.modulator.SwitchByBox(false);
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(rig.driven), 0.2);
}

TEST(ModulatorStorage, GoesOnPastADamagedSample)
{
    ModulatorRig rig;
    rig.adapter.modulators[1].SwitchByBox(true);
    // The sample isn't loaded, but the preset counts as loaded. Modulator 1 has no element and
    // ends switched off, which shows that loading went on past the damaged one.
    YXMLItem preset = Parse(
        R"(<preset><LFOs><LFO0 Frequency="0.5"><Signal><CustomSample Depth="1">AB12</CustomSample></Signal></LFO0></LFOs></preset>)");
    EXPECT_TRUE(rig.adapter.LoadPreset(preset, nullptr));
    EXPECT_FALSE(rig.modulator.signal.customSampleLoaded);
    EXPECT_FALSE(rig.adapter.modulators[1].IsRunning());
}

TEST(ModulatorStorage, GuessesOnlyTheFirstUnknownNamesOfALoad)
{
    const std::string longName = "The tone's Gain" + std::string(900, '!'); // counts for ten
    ModulatorRig rig;
    // Two modulators with 40 targets each make 80 unknown names, of which a load guesses 64. The
    // long name has 915 letters and uses up ten guesses, so 6 of them fit into 64. The third round
    // repeats the first and shows that the count starts anew with each load.
    for (const auto& [parameterName, guesses] : {std::pair("The tone's Gain", 64),
             std::pair(longName.c_str(), 6), std::pair("The tone's Gain", 64)}) {
        YXMLItem preset("preset");
        YXMLItem& set = preset.AddSubItem("LFOs");
        for (const char* name : {"LFO0", "LFO1"}) {
            YXMLItem& modulator = set.AddSubItem(name);
            for (int i = 0; i < 40; ++i) {
                modulator.AddSubItem("Parameter").SetAttribute("ParameterName", parameterName);
            }
        }
        rig.adapter.LoadPreset(preset, nullptr);
        int driving = 0;
        for (const int index : {0, 1}) {
            for (const YLFOParameter* target : rig.adapter.modulators[index].GetTargets()) {
                // A target whose name was guessed is switched on and the others are not, so the
                // sum is the number of guesses.
                driving += target->parameterEnabled;
            }
        }
        EXPECT_EQ(driving, guesses);
    }
}

TEST(ModulatorStorage, MakesNoEndlessListOfTargets)
{
    YXMLItem preset("preset");
    YXMLItem& modulator = preset.AddSubItem("LFOs").AddSubItem("LFO0");
    for (int i = 0; i < 10000; ++i) {
        modulator.AddSubItem("Parameter");
    }
    ModulatorRig rig;
    rig.adapter.LoadPreset(preset, nullptr);
    // The list ends at 4096 targets and the rest of the 10000 elements are dropped, so the length
    // of a file doesn't set the length of the list.
    EXPECT_EQ(rig.modulator.GetTargets().GetCount(), 4096);
}
