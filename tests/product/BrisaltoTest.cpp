/*
 * Drives whole plug-in instances the way hosts and users do, and checks their sound, parameter
 * numbers and texts, MIDI, presets and saved state. Sound tests send noise from a fixed seed
 * through ProcessHostBlock, so two runs can be compared sample by sample. Configuration, stored
 * defaults and active presets take effect when an instance is made, so tests of these write them
 * before they call MakePlugin. The last tests add random calls and several threads at once.
 */
#include "tests/product/ProductTest.h"

#include "core/YException.h"
#include "core/text/NumberText.h"
#include "editor/settings/ChannelModes.h"
#include "io/Configuration.h"
#include "plugin/HeldKeys.h"
#include "plugin/HostEntries.h"
#include "plugin/PluginState.h"
#include "plugin/vst2/ShortNames.h"

#include <cmath>
#include <map>
#include <random>
#include <set>
#include <thread>

class Brisalto : public ProductTest { };

// The assertion leaves just this helper: an unknown name marks the test as failed and the negative
// index is not used, but the caller goes on.
static void SetByName(YAudioPlugin& plugin, const YString& name, double value)
{
    const int32_t index = plugin.FindParameterIndex(name);
    ASSERT_GE(index, 0) << ToStd(name);
    plugin.SetParameter(index, value, YParameterChange::Notify);
}

static void MakeHarmonizersDry(YAudioPlugin& plugin)
{
    // Parameter names count the bands from 1, while plugin.bands counts from 0. All six have
    // parameters, even when fewer bands exist.
    for (int32_t band = 1; band <= 6; ++band) {
        SetByName(plugin, "Band " + IntegerToString(band) + " - Sound settings - Dry/wet", 0);
    }
}

// Noise through the plug-in in stereo blocks of 500.
static std::vector<float> PlayNoise(YAudioPlugin& plugin, const std::vector<float>& noise)
{
    // Both channels are processed in place, and the left one is returned. The length has to be a
    // multiple of 500, because the last block counts as full too: with 750 samples the second
    // block would run up to 1000.
    std::vector<float> left = noise, right = noise;
    for (size_t start = 0; start < left.size(); start += 500) {
        float* const channels[kGroupStride] = {&left[start], &right[start]};
        plugin.ProcessHostBlock(channels, channels, 500, YOutputMode::Replace);
    }
    return left;
}

static std::vector<float> MakeNoise(size_t count)
{
    // The seed is the same in each call, so equal counts give equal noise, and a shorter noise is
    // the beginning of a longer one.
    std::mt19937 random(1);
    std::uniform_real_distribution<float> level(-0.5f, 0.5f);
    std::vector<float> noise(count);
    std::generate(noise.begin(), noise.end(), [&] { return level(random); });
    return noise;
}

TEST_F(Brisalto, GivesTheInputBackAsLateAsItSays)
{
    const std::vector<float> noise = MakeNoise(30000);
    for (const int32_t bands : {1, 6}) {
        const auto plugin = MakePlugin();
        plugin->CreateDefaultBands(bands);
        MakeHarmonizersDry(*plugin);
        plugin->ChooseCrossover(YBandCrossover::Kind::LinearPhase);
        const std::vector<float> result = PlayNoise(*plugin, noise);
        const size_t latency = static_cast<size_t>(plugin->ComputeLatency());
        // Linear-phase crossovers between six bands have to look ahead, hence the large minimum. A
        // single band merely has to report some latency.
        EXPECT_GE(latency, bands > 1 ? 3072u : 1u);
        // The start is left out while the output settles. It also keeps i - latency from falling
        // below zero, as long as the latency is at most 10000.
        for (size_t i = 10000; i < result.size(); ++i) {
            ASSERT_NEAR(result[i], noise[i - latency], 0.002) << bands << " bands, sample " << i;
        }
    }
}

TEST_F(Brisalto, PlaysNothingFromLongAgo)
{
    using Command = YMultiBandAdapter::BandCommand;
    // Each case takes something that holds sound out of use, and brings it back when isBack is
    // true.
    static constexpr struct {
        const char* name;
        void (*change)(YCorvelleAudioEffectPlugin& plugin, bool isBack);
    } cases[] = {
        {"bypass", [](auto& plugin, bool isBack) { plugin.settings.bypass = !isBack; }},
        {"fewer bands",
            [](auto& plugin, bool isBack) {
                plugin.OnBandMenu(isBack ? Command::CreateOneBand + 3 : Command::CreateOneBand, 0, 0);
            }},
        {"deleted band",
            [](auto& plugin, bool isBack) {
                plugin.OnBandMenu(isBack ? Command::InsertAfter : Command::Delete, 2, 3.5);
            }},
    };
    for (const auto& [name, change] : cases) {
        const auto plugin = MakePlugin();
        plugin->OnBandMenu(Command::CreateOneBand + 3, 0, 0);
        PlayNoise(*plugin, MakeNoise(20000));
        change(*plugin, false);
        // The part that is out of use sees none of this silence. If it kept its old noise, that
        // would sound in the next stretch, after it is brought back.
        PlayNoise(*plugin, std::vector<float>(20000));
        change(*plugin, true);
        const std::vector<float> result = PlayNoise(*plugin, std::vector<float>(20000));
        EXPECT_LT(*std::max_element(result.begin(), result.end()), 1e-6) << name;
    }
}

// What holds sound lives on from slot to slot: nobody hears the change between two slots with equal settings.
TEST_F(Brisalto, PlaysOnThroughAChangeOfSlot)
{
    // The check inside makes sure that the slot has really changed; otherwise the comparison below
    // would pass without testing anything.
    const auto change = [](YCorvelleAudioEffectPlugin& plugin, int32_t slot) {
        plugin.SelectSlot(slot);
        EXPECT_EQ(plugin.GetActiveSlot(), slot);
    };
    const std::vector<float> noise = MakeNoise(20000);
    for (const auto kind : {YBandCrossover::Kind::Analog, YBandCrossover::Kind::LinearPhase}) {
        // Indexed by changesSlots: 0 is the run that stays in one slot, 1 the run that changes.
        std::vector<float> results[2];
        for (const bool changesSlots : {false, true}) {
            const auto plugin = MakePlugin();
            plugin->settings.gainCompensation = true;
            plugin->upsampling = 2;
            plugin->UpdateUpsamplingFactor();
            // Both slots get the same settings. The loop ends in slot 1, so the run with changes
            // goes to slot 0 first and then back to slot 1.
            for (const int32_t slot : {0, 1}) {
                change(*plugin, slot);
                plugin->CreateDefaultBands(3);
                SetByName(*plugin, "Band 2 - Sound settings - Mode", 0); // waits for the others
                plugin->bands[2].bypass = true;
                plugin->ChooseCrossover(kind);
            }
            PlayNoise(*plugin, noise);
            for (const int32_t slot : {0, 1}) {
                // Without changes the plug-in stays in slot 1 and gives the sound to compare with.
                if (changesSlots) {
                    change(*plugin, slot);
                }
                const std::vector<float> result = PlayNoise(*plugin, noise);
                results[changesSlots].insert(results[changesSlots].end(), result.begin(), result.end());
            }
            // The counter-check: a reset has to drop the sound that is held, so the next 1500
            // samples are silent until new noise has come through the delay. This shows that there
            // was held sound for a change of slot to lose.
            plugin->ResetProcessing();
            const std::vector<float> result = PlayNoise(*plugin, noise);
            EXPECT_LT(*std::max_element(result.begin(), result.begin() + 1500), 1e-6)
                << "but not after a panic";
        }
        // Two silent results would be equal as well, so the sound has to be audible for the
        // comparison to mean something.
        EXPECT_GT(*std::max_element(results[0].begin(), results[0].end()), 0.1);
        for (size_t i = 0; i < results[0].size(); ++i) {
            ASSERT_NEAR(results[0][i], results[1][i], 1e-5) << "sample " << i;
        }
    }
}

TEST_F(Brisalto, EndsTheExpandedBandWithoutABurst)
{
    constexpr int32_t kBand = 2;
    const auto toggle = [](YCorvelleAudioEffectPlugin& plugin) {
        plugin.OnBandMenu(YMultiBandAdapter::BandCommand::Expand, kBand, 0);
    };
    const auto unsolo = [](YCorvelleAudioEffectPlugin& plugin) { plugin.SetSolo(kBand, false); };
    const std::vector<float> noise = MakeNoise(20000);
    // The plus turns a lambda without captures into a plain function pointer, which gives both the
    // same type. The constant kBand can be used inside them without being captured.
    for (void (*const end)(YCorvelleAudioEffectPlugin&) : {+toggle, +unsolo}) {
        const auto plugin = MakePlugin();
        plugin->CreateDefaultBands(6);
        plugin->InitProcessing();
        // The first change expands the band, and the second ends that, once by the same command
        // and once by taking the solo away.
        for (const auto change : {+toggle, end}) {
            change(*plugin);
            const std::vector<float> result = PlayNoise(*plugin, noise);
            // The noise stays within 0.5, so this allows three times its level before it counts as
            // a burst.
            EXPECT_LT(*std::max_element(result.begin(), result.end()), 1.5);
        }
    }
}

TEST_F(Brisalto, KeepsTheLevelWhileItUpsamplesAndCompensates)
{
    const auto plugin = MakePlugin();
    plugin->CreateDefaultBands(6);
    MakeHarmonizersDry(*plugin);
    // The compensation has to make up for this loss, or the tone would come out far below 0.5.
    plugin->outputGain.asFloat.value = -12;
    plugin->settings.gainCompensation = true;
    // The host has to be attached before the upsampling changes, as it is to hear of the new
    // latency.
    TestHost host(*plugin);
    plugin->upsampling = 2;
    plugin->UpdateUpsamplingFactor();
    EXPECT_EQ(host.latency, plugin->ComputeLatency());
    EXPECT_FALSE(host.wasCalledUnderLock);
    std::vector<float> tone(200000);
    for (size_t i = 0; i < tone.size(); ++i) {
        // One period takes about 63 samples (2 pi / 0.1), so the 5000 samples measured at the end
        // hold many peaks.
        tone[i] = 0.5f * static_cast<float>(std::sin(0.1 * static_cast<double>(i)));
    }
    const std::vector<float> result = PlayNoise(*plugin, tone);
    // Only the end is measured, when the compensation has had time to settle.
    EXPECT_NEAR(*std::max_element(result.end() - 5000, result.end()), 0.5, 0.05);
}

// Hosts store automation by these numbers, so that new parameters may only come behind all others.
TEST_F(Brisalto, KeepsTheNumbersOfItsHostParameters)
{
    const auto plugin = MakePlugin();
    // The pairs are spread over the whole list, so a parameter inserted somewhere shifts the pairs
    // behind it and fails here.
    const std::pair<int32_t, const char*> cases[] = {{0, "Dry/wet"},
        {14, "Band 1 - Sound settings - Dry/wet"}, {452, "LFO 1 - Enabled"}, {468, "MultiParameter 1"},
        {477, "Band panorama 6"}, {478, "LFO 1 - MaxValue"}, {498, "LFO 1 - Shape - Shape"},
        {598, "LFO 1 - Follower - Bandpass min"}, {610, "LFO 1 - Follower - Level min"},
        {618, "LFO 1 - Follower - LFO modulation"}, {646, "Band 1 - Sound settings - Tune"},
        {652, "LFO 1 - Pitch - LFO modulation"}, {684, "LFO 1 - Pitch - Threshold"},
        {700, "LFO 1 - Pitch - Stabilization"}, {704, "LFO 1 - Side-chain"}, {708, "LFO 1 - Follower - Hold"},
        {716, "LFO 1 - Parameter 2 Value"}, {788, "MIDI controllers - Controller 1 Enabled"},
        {1045, "Preset trigger - next"}, {1050, "Band 1 - Sound settings - Pitch-bend range"},
        {1068, "LFO 1 - Automated value"}, {1343, "LFO 4 - Shape - Transformations - Halve"}};
    for (const auto& [index, identifier] : cases) {
        EXPECT_EQ(plugin->GetParameterID(index), identifier) << index;
    }
    // The last number is 1343. A parameter added at the end changes this count and none of the
    // pairs above.
    EXPECT_EQ(plugin->GetParameterCount(), 1344);
}

// Hosts of VST 2 look saved values up by these names.
TEST_F(Brisalto, HasShortNamesThatStayApartAndKeepThoseThatDid)
{
    constexpr int32_t kRoom = 24;
    const auto plugin = MakePlugin();
    std::vector<YString> names;
    // The former names were plain cuts after 24 characters. Each one is kept with the numbers of
    // all parameters that shared it.
    std::map<std::string, std::vector<size_t>> formerNames;
    for (int32_t i = 0; i < plugin->GetParameterCount(); ++i) {
        names.push_back(plugin->GetParameterID(i));
        formerNames[ToStd(names.back().SubString(0, kRoom))].push_back(i);
    }
    const std::vector<YString> shortNames = ShortenNames(names, kRoom);
    std::set<std::string> different;
    for (size_t i = 0; i < names.size(); ++i) {
        const std::string name = ToStd(shortNames[i]);
        EXPECT_TRUE(different.insert(name).second) << name;
        EXPECT_LE(name.size(), size_t{kRoom});
        const auto former = formerNames.find(name);
        // A short name that equals a former cut may belong only to the parameter that alone had
        // it. Otherwise a host would put a value saved under that name into another parameter.
        EXPECT_TRUE(former == formerNames.end() || former->second == std::vector{i}) << name;
        const std::string cut = ToStd(names[i].SubString(0, kRoom));
        // Where the cut was unique it has to stay the short name, so that values saved under it
        // are still found.
        EXPECT_TRUE(formerNames[cut].size() > 1 || name == cut) << name;
    }
    // A cut leaves "Band 1 - Sound settings " of "Band 1 - Sound settings - Dry/wet", which its
    // neighbours share. Such names keep the band and the last part and give up the middle.
    for (const auto& [index, name] : {std::pair(21, "Band 1 - Semitones"), {15, "Band 1 - Mode"}}) {
        EXPECT_EQ(shortNames[index], name);
    }
}

TEST_F(Brisalto, KnowsTheTextsThatItGaveToHosts)
{
    const auto plugin = MakePlugin();
    for (int32_t i = 0; i < plugin->GetParameterCount(); ++i) {
        for (const double value : {0.0, 0.37, 1.0}) {
            const YString text = plugin->GetParameterValueNameFrom01(i, value);
            const double found = plugin->ParseParameterValueName(i, text);
            // Texts are compared rather than values, because a text may be rounded: 0.37 need not
            // come back exactly, but the value found has to show the same text again.
            ASSERT_EQ(plugin->GetParameterValueNameFrom01(i, found), text)
                << ToStd(plugin->GetParameterID(i));
        }
    }
    // On a scale from -100 to 100, -30 lies at (100 - 30) / 200 = 0.35.
    EXPECT_EQ(plugin->ParseParameterValueName(plugin->FindParameterIndex("Band panorama 1"), "-30"), 0.35);
}

TEST_F(Brisalto, SendsEachMIDIChannelToItsBand)
{
    const auto plugin = MakePlugin();
    const auto isHeld = [&](int32_t band) { // notes switch the key of the harmony that they lie on
        const YString name = "Band " + IntegerToString(band) + " - Octave 0 - E 0";
        return plugin->GetParameter(plugin->FindParameterIndex(name)) >= 0.5;
    };
    // Status 0x92 is a note-on on the third channel, and note 64 is an E. So the third band alone
    // has to switch its E key.
    plugin->ProcessMIDIEvent(0, {0x92, 64, 100});
    std::vector<bool> held;
    for (int32_t band = 1; band <= 6; ++band) {
        held.push_back(isHeld(band));
    }
    EXPECT_EQ(held, std::vector<bool>({false, false, true, false, false, false}));
    // 0x99 is the tenth channel, which has no band of its own among the six. Its note reaches the
    // first and the last band alike.
    plugin->ProcessMIDIEvent(0, {0x99, 64, 100});
    EXPECT_TRUE(isHeld(1) && isHeld(6));
}

TEST_F(Brisalto, UndoesOneRandomClick)
{
    const auto plugin = MakePlugin();
    plugin->CreateDefaultBands(3);
    // The stored settings as text, so that one comparison covers everything that is saved.
    const auto store = [&] {
        YXMLItem settings("settings");
        plugin->StoreSettings({YStoreMode::Store, settings});
        return ToXML(settings);
    };
    const std::string before = store();
    for (const uint32_t keys : {0u, +YKey::Ctrl, +YKey::Alt}) {
        plugin->OnRandomClick(keys);
        EXPECT_NE(store(), before) << keys;
        // With Shift the click takes back the random click before it, whichever keys that one had.
        plugin->OnRandomClick(YKey::Shift);
        EXPECT_EQ(store(), before) << keys;
    }
    // After the bands have been made anew, a click with Shift must not bring the old three bands
    // back.
    plugin->CreateDefaultBands(2);
    plugin->OnRandomClick(YKey::Shift);
    EXPECT_EQ(plugin->GetBandCount(), 2);
}

TEST_F(Brisalto, ARandomClickWithCtrlMovesTheSoundOnlyALittle)
{
    const auto plugin = MakePlugin();
    const auto getEffectValues = [&] {
        std::vector<double> values;
        for (int32_t i = 0; i < plugin->GetParameterCount(); ++i) {
            // Position 0 means that the name begins with this text, so the values are those of the
            // first band alone.
            if (plugin->GetParameterID(i).FindNoCase("Band 1 - ") == 0) {
                values.push_back(plugin->GetParameter(i));
            }
        }
        return values;
    };
    const auto getLargestMove = [&](uint32_t keys) {
        const std::vector<double> before = getEffectValues();
        plugin->OnRandomClick(keys);
        const std::vector<double> after = getEffectValues();
        // The click is taken back after each measurement, so that all of them start from the same
        // settings and the moves do not add up.
        plugin->OnRandomClick(YKey::Shift);
        double largest = 0;
        for (size_t i = 0; i < before.size(); ++i) {
            largest = std::max(largest, std::abs(after[i] - before[i]));
        }
        return largest;
    };
    // The clicks are random, so one draw could pass by luck; both limits have to hold five times.
    for (int i = 0; i < 5; ++i) {
        EXPECT_LT(getLargestMove(YKey::Ctrl), 0.3);
        EXPECT_GT(getLargestMove(YKey::Alt), 0.3);
    }
}

TEST_F(Brisalto, CopiesItsSettingsButNotItsUpsampling)
{
    const auto source = MakePlugin(), target = MakePlugin();
    source->CreateDefaultBands(4);
    source->upsampling = 2;
    source->OnCopySettings();
    target->OnPasteSettings();
    EXPECT_EQ(target->GetBandCount(), 4);
    // Upsampling stays a matter of the instance: the target keeps its own factor of 1 although the
    // source runs at 2.
    EXPECT_EQ(target->upsampling, 1);
}

TEST_F(Brisalto, StepsThroughItsPresets)
{
    // Saving a preset asks for its name. This answers yes without a window, and has to be taken
    // away afterwards because it is shared by all instances.
    PresetNameQuestion = [](YString&, YControlLink*) { return true; };
    const auto plugin = MakePlugin();
    for (int32_t bands = 1; bands <= 3; ++bands) {
        plugin->CreateDefaultBands(bands);
        plugin->settingsPresets->SaveNewPreset();
    }
    PresetNameQuestion = nullptr;
    // No preset has been stepped to yet, and -1 leads to the last one, with three bands. From
    // there +1 wraps round to the first, with one band.
    EXPECT_TRUE(plugin->settingsPresets->LoadPresetAtOffset(nullptr, -1));
    EXPECT_EQ(plugin->GetBandCount(), 3);
    EXPECT_TRUE(plugin->settingsPresets->LoadPresetAtOffset(nullptr, 1));
    EXPECT_EQ(plugin->GetBandCount(), 1);

    SetByName(*plugin, "Preset trigger - next", 1);
    PlayNoise(*plugin, MakeNoise(500));
    EXPECT_EQ(plugin->GetBandCount(), 2) << "also by the host, between two blocks";

    // The trigger must not come back as pressed in the next instance: SetParameterIfChanged would
    // then find nothing new in a value of 1, and the first press would be lost.
    StoreDefaultSettings(*plugin); // with the trigger still pressed
    const auto next = MakePlugin();
    EXPECT_EQ(next->GetBandCount(), 2);
    next->SetParameterIfChanged(
        next->FindParameterIndex("Preset trigger - next"), 1, YParameterChange::Notify);
    PlayNoise(*next, MakeNoise(500));
    EXPECT_EQ(next->GetBandCount(), 3) << "the first press";
}

TEST_F(Brisalto, TellsTheHostOfAStepInsideABlockWhenItsLocksAreFree)
{
    const auto plugin = MakePlugin();
    PresetNameQuestion = [](YString&, YControlLink*) { return true; };
    plugin->CreateDefaultBands(2);
    plugin->ChooseCrossover(YBandCrossover::Kind::LinearPhase);
    // The default is 0.5, so this value can reach the other instance only through the preset.
    // Together with the linear-phase crossover, one step then changes both a parameter and the
    // latency.
    SetByName(*plugin, "Output gain", 0.25);
    plugin->settingsPresets->SaveNewPreset();
    PresetNameQuestion = nullptr;

    // A second instance, still at its defaults, takes the step, while the first one serves to tell
    // the latency to expect.
    const auto stepped = MakePlugin();
    TestHost host(*stepped);
    SetByName(*stepped, "Preset trigger - next", 1);
    PlayNoise(*stepped, MakeNoise(500));
    // Waits for the report of the latency, which can come after the block has returned. Reading
    // host.latency without waiting could still give the old value.
    host.latencyReports.Lock(-1);
    EXPECT_EQ(host.latency, plugin->ComputeLatency());
    EXPECT_EQ(host.values[stepped->FindParameterIndex("Output gain")], 0.25);
    EXPECT_FALSE(host.wasCalledUnderLock);
}

TEST_F(Brisalto, NumbersItsParametersAsTheyAreMadeWhenTheUserWantsThat)
{
    YXMLItem configuration;
    const YConfigurationFile met = ReadProductConfiguration(configuration);
    // The numbering is settled when an instance is made, so this has to be written first. In the
    // usual numbering "Band panorama 6" is 477 instead of the last one.
    configuration.SetAttribute("AutomationCompatibilityMode", "0");
    WriteProductConfiguration(configuration, met);
    EXPECT_EQ(MakePlugin()->GetParameterID(1343), "Band panorama 6");
}

TEST_F(Brisalto, StartsWithAsManyBandsAsTheUserWants)
{
    YXMLItem configuration;
    const YConfigurationFile met = ReadProductConfiguration(configuration);
    configuration.SetAttribute("DefaultBandCount", "4");
    WriteProductConfiguration(configuration, met);
    const auto plugin = MakePlugin();
    EXPECT_EQ(plugin->GetBandCount(), 4);
    // Bands count from 0, so this is the third of the four.
    EXPECT_EQ(plugin->GetEditedBand(), 2);
}

TEST_F(Brisalto, StartsWithTheFirstActivePreset)
{
    // The settings of a preset stand in the list as escaped text and form a document of their own.
    // The prefix and the name join to "My first". The second preset holds no XML at all.
    folder.Write("Brisaltopresets.active",
        R"(<list NamePrefix="My "><preset Name="first">&lt;settings BandCount="3"&gt;&lt;band0/&gt;)"
        R"(&lt;ActivePreset Edit="1"/&gt;&lt;/settings&gt;</preset><preset Name="broken">no document</preset></list>)");
    const auto plugin = MakePlugin();
    EXPECT_EQ(plugin->activePresets[0].name, "My first");
    EXPECT_EQ(plugin->GetBandCount(), 3);
    // The preset says Edit="1", but starting with it must not switch the editing on.
    EXPECT_FALSE(plugin->activePresetEdit);
    // The broken preset cannot be read, and loading it has to leave the three bands as they are.
    plugin->currentActivePreset = 1;
    plugin->LoadActivePreset();
    EXPECT_EQ(plugin->GetBandCount(), 3);
}

TEST_F(Brisalto, TellsWhatItsChannelModesDo)
{
    EXPECT_STREQ(GetChannelModeTexts(YChannelMode::LeftAndRightNegative).shortName, "L+R-");
    EXPECT_EQ(ChannelModeHelpText(YChannelMode::Mono),
        "<p><b>Mid</b><p>Processes the middle of the stereo picture only.");
}

// All that hosts and users may do, in any order.
TEST_F(Brisalto, SurvivesWhateverHostsDo)
{
    // The fixed seed lets a failure be repeated: the step named in the message comes up again in
    // the next run.
    std::mt19937 random(7);
    const auto draw = [&](int32_t count) {
        // The count has to be above zero. The cast keeps the remainder unsigned, so the result
        // lies between 0 and count - 1.
        return static_cast<int32_t>(random() % static_cast<uint32_t>(count));
    };
    const std::unique_ptr<YAudioPlugin> instance = YCreateAudioPluginInstance();
    auto& plugin = static_cast<YCorvelleAudioEffectPlugin&>(*instance);
    std::vector<YCharBuffer> states;
    const std::vector<float> noise = MakeNoise(16000);
    for (int step = 0; step < 400; ++step) {
        switch (draw(12)) {
        case 0: states.push_back(StorePluginState(plugin)); break;
        case 1:
            if (!states.empty()) {
                YMemoryStream state;
                state.ShareBuffer(states[draw(static_cast<int32_t>(states.size()))]);
                LoadPluginState(plugin, state);
            }
            break;
        case 2:
            plugin.SetHostSampleRate(std::array{8000.0, 44100.0, 48000.0, 192000.0}[draw(4)]);
            plugin.InitProcessing();
            break;
        // Covers the command numbers 0 to 35, a band that exists, and positions from 1.3 to 4.2.
        case 3: plugin.OnBandMenu(draw(36), draw(plugin.GetBandCount()), 1.3 + draw(30) / 10.0); break;
        case 4: plugin.SelectSlot(draw(8)); break;
        case 5: plugin.OnRandomClick(std::array<uint32_t, 3>{0, YKey::Ctrl, YKey::Shift}[draw(3)]); break;
        case 6: plugin.ChooseCrossover(static_cast<YBandCrossover::Kind>(draw(3))); break;
        case 7: plugin.ChooseChannelMode(static_cast<YChannelMode>(draw(8))); break;
        // Draws of 8 to 11 end up here, so about one step in three sets 20 parameters and sends a
        // MIDI event. The values take in both ends, 0 and 1.
        default:
            for (int i = 0; i < 20; ++i) {
                plugin.SetParameter(
                    draw(plugin.GetParameterCount()), draw(1001) / 1000.0, YParameterChange::Notify);
            }
            plugin.ProcessMIDIEvent(0,
                {static_cast<uint8_t>(0x80 + draw(0x70)), static_cast<uint8_t>(draw(128)),
                    static_cast<uint8_t>(draw(128))});
        }
        // Blocks of 1 to 1500 samples, so that lengths change from step to step and odd ones
        // occur.
        std::vector<float> left(noise.begin(), noise.begin() + 1 + draw(1500)), right = left;
        float* const channels[kGroupStride] = {left.data(), right.data()};
        try {
            plugin.ProcessHostBlock(
                channels, channels, static_cast<int32_t>(left.size()), YOutputMode::Replace);
        } catch (const YException&) {
            // The block is dropped while the plug-in takes over a new latency, on a thread of its own.
        }
        // The samples are checked after a dropped block too. A single value that is not finite
        // could stay in a filter and spoil all later sound.
        for (const std::vector<float>* channel : {&left, &right}) {
            ASSERT_TRUE(std::all_of(
                channel->begin(), channel->end(), [](float sample) { return std::isfinite(sample); }))
                << "step " << step;
        }
    }
}

TEST_F(Brisalto, PlaysOnWhileOthersChangeIt)
{
    constexpr int32_t kRounds = 40;
    const auto plugin = MakePlugin();
    // The clock of the test: the main thread counts it up, and the other two act whenever it has
    // moved on.
    std::atomic<int32_t> round = 0;
    const auto runInRounds = [&](const auto& action) {
        return std::thread([&round, action] {
            // Sleeps until the round differs from the last one seen. Rounds that pass during an
            // action are skipped, as the newest is read afterwards. Once that is 40 the loop ends,
            // so a slow thread does not wait for a round that never comes.
            for (int32_t last = 0; last < kRounds; last = round) {
                round.wait(last);
                action();
            }
        });
    };
    std::thread audio = runInRounds([&plugin, noise = MakeNoise(2000)] {
        RunGuarded("audio", [&] { PlayNoise(*plugin, noise); }); // blocks are dropped while it loads
        plugin->ProcessMIDIEvent(0, {0x90, 64, 100});
    });
    std::thread automation = runInRounds([&plugin] {
        for (int32_t i = 0; i < plugin->GetParameterCount(); ++i) {
            // Spreads the values from 0 to 6/7 over neighbouring parameters.
            plugin->SetParameter(i, i % 7 / 7.0, YParameterChange::Notify);
        }
    });
    while (round < kRounds) {
        ++round;
        round.notify_all();
        plugin->SelectSlot(round % 8);
        plugin->OnBandMenu(round % 3 ? YMultiBandAdapter::BandCommand::InsertAfter : 35, 0, 2.5);
        plugin->GenerateRandomBandModulation(static_cast<YBandModulation>(round % 4));
        plugin->ChooseCrossover(static_cast<YBandCrossover::Kind>(round % 3));
        const YCharBuffer saved = StorePluginState(*plugin);
        YMemoryStream state;
        state.ShareBuffer(saved);
        LoadPluginState(*plugin, state);
    }
    // Both threads use round and the plug-in by reference, so they have to end before these go out
    // of scope.
    audio.join();
    automation.join();
    // The last round selects slot 40 % 8 = 0. Loading the state saved after that must not lead to
    // another slot.
    EXPECT_EQ(plugin->GetActiveSlot(), kRounds % 8);
}

TEST_F(Brisalto, RandomizesOnlyEnabledModulatorsAndGivesTheirTargetsBack)
{
    const auto plugin = MakePlugin();
    const int32_t gain = plugin->FindParameterIndex("Output gain");
    YLFO& modulator = plugin->modulators[1];
    const auto modulateGain = [&] {
        modulator.AssignTarget(0, gain);
        modulator.GetFirstTarget().parameterEnabled = true;
        modulator.SwitchByBox(true);
        // Moves the gain away from its 0.5 while it is the target of the modulator, as a
        // modulation would.
        plugin->SetParameter(gain, 0.9, YParameterChange::Silent);
    };
    modulateGain();
    plugin->ToggleModulators();
    EXPECT_FALSE(plugin->modulatorsEnabled);
    // Switching the modulators off gives the target its own value back, not the 0.9 it had been
    // moved to.
    EXPECT_EQ(plugin->GetParameter(gain), 0.5);
    plugin->ToggleModulators();
    EXPECT_TRUE(plugin->modulatorsEnabled);

    modulateGain();
    std::set<int32_t> targets;
    // Targets are drawn at random and may repeat, so three rounds need to give no more than two
    // different ones.
    for (int32_t round = 0; round < 3; ++round) {
        plugin->RandomizeEnabledModulators();
        targets.insert(modulator.GetFirstTarget().parameterIndex);
    }
    EXPECT_GT(targets.size(), 1u);
    // The gain gets its value back as well when the modulator moves on to another target.
    EXPECT_EQ(plugin->GetParameter(gain), 0.5);
    EXPECT_TRUE(modulator.enabled.asSwitch.value && modulator.enableBox);
    // This modulator was never enabled, so the random settings have to pass it by.
    EXPECT_TRUE(plugin->modulators[0].IsEmpty());
}
