/*
 * Tests the plug-in together with its VST 3 adapter: saving and loading beside other work, pitch
 * bend, typed parameter texts, refused values and defaults. A HostedInstance holds both; Save and
 * Load pass the state as a string, and values put into its changes reach the plug-in with the next
 * Play. Where two threads run, the helper clears an atomic flag when it is done, and the main
 * thread checks until then.
 */
#include "tests/product/ProductTest.h"

#include "core/text/NumberText.h"
#include "effect/YPitchAudioEffectPlugin.h"
#include "io/Configuration.h"

#include "tests/product/Amplitude.h"
#include "tests/product/HostedInstance.h"

#include <cmath>
#include <span>

using namespace Steinberg;
using namespace Steinberg::Vst;

namespace {

using Instance = HostedInstance;

constexpr uint32_t kPitchBendId = 10129;

} // namespace

class HostedBrisalto : public ProductTest { };

TEST_F(HostedBrisalto, PlaysEveryBlockWhileItIsSaved)
{
    Instance instance(MakePlugin());
    instance.plugin.CreateDefaultBands(6);
    instance.plugin.settings.bypass = true; // so that every sample is known to sound
    // Gets past the delay at the start, whose silence would otherwise be counted below.
    instance.Play(100);

    std::atomic<bool> isSaving = true;
    std::thread saver([&] {
        for (int i = 0; i < 20; ++i) {
            instance.Save();
            instance.plugin.OnCopySettings();
        }
        isSaving = false;
    });
    int silentBlocks = 0;
    while (isSaving) {
        // Play(1) gives one block of 64 samples. A block that was left out comes back as zeros and
        // adds one to the count.
        silentBlocks += instance.Play(1) == std::vector<float>(64);
    }
    saver.join();
    EXPECT_EQ(silentBlocks, 0);
}

TEST_F(HostedBrisalto, IsNeverSavedHalfLoaded)
{
    // Within each state the three attributes agree, and between the states all of them differ. A
    // saved state in which they disagree was therefore taken in the middle of a load.
    const std::string states[] = {R"(<settings AGC="0" Bypass="0" OutputGain="0"/>)",
        R"(<settings AGC="1" Bypass="1" OutputGain="1" upsampling="2"/>)"};
    Instance instance(MakePlugin());
    std::atomic<bool> isLoading = true;
    std::thread loader([&] {
        for (int i = 0; i < 40; ++i) {
            instance.Load(states[i % 2]);
            // Back at 1, the factor of 2 in the second state is a real change each time it is
            // loaded.
            instance.plugin.upsampling = 1; // each second load takes its time in the middle
        }
        isLoading = false;
    });
    int mixed = 0;
    while (isLoading) {
        YXMLItem saved("settings");
        instance.plugin.Store({YStoreMode::Store, saved});
        const auto read = [&](const char* name) { return StringToInteger(saved.GetAttribute(name)); };
        mixed += read("AGC") != read("Bypass") || read("AGC") != read("OutputGain");
    }
    loader.join();
    EXPECT_EQ(mixed, 0);
}

TEST_F(HostedBrisalto, SaysWhetherItHasLoadedAState)
{
    Instance instance(MakePlugin());
    instance.plugin.CreateDefaultBands(6);
    const std::string whole = instance.Save();
    instance.plugin.CreateDefaultBands(2);
    // Three kinds of damage: no XML at all, a state cut in half, and a missing end tag. None of
    // them may touch the two bands, although the last one names three.
    for (const std::string& damaged : {std::string("hello"), whole.substr(0, whole.size() / 2),
             std::string(R"(<settings BandCount="3"><band0/><band1/>)")}) {
        EXPECT_FALSE(instance.Load(damaged)) << damaged.size();
        EXPECT_EQ(instance.plugin.GetBandCount(), 2);
    }
    EXPECT_FALSE(instance.Load("<settings><Mute0/></settings>")) << "it breaks off at the missing value";
    EXPECT_TRUE(instance.Load(whole));
    EXPECT_EQ(instance.plugin.GetBandCount(), 6);
    // An empty state counts as loaded, unlike a damaged one.
    EXPECT_TRUE(instance.Load(""));
}

TEST_F(HostedBrisalto, KeepsBypassAndGainCompensationInItsState)
{
    Instance source(MakePlugin()), target(MakePlugin());
    // The two switches get opposite values, so mixing them up would show, and the two rounds try
    // both values of each.
    for (const bool bypass : {true, false}) {
        source.plugin.settings.bypass = bypass;
        source.plugin.settings.gainCompensation = !bypass;
        target.Load(source.Save());
        EXPECT_EQ(target.plugin.settings.bypass, bypass);
        EXPECT_EQ(target.plugin.settings.gainCompensation, !bypass);
    }
    // The last round left bypass off and compensation on, so both have to change here.
    target.Load(R"(<settings Bypass="1" AGC="0"/>)");
    EXPECT_TRUE(target.plugin.settings.bypass && !target.plugin.settings.gainCompensation);
}

TEST_F(HostedBrisalto, BendsThePitchOfEveryBand)
{
    Instance instance(MakePlugin());
    YCorvelleAudioEffectPlugin& plugin = instance.plugin;
    plugin.CreateDefaultBands(2); // they meet at 1000 Hz
    // The tones of 220 and 5000 Hz lie on either side of 1000 Hz, so each tests one of the bands.
    // With a range of 12 semitones, the wheel fully up doubles the frequency.
    for (int32_t band = 0; band < 2; ++band) {
        YParameterDescriptor* const descriptors = plugin.bands[band].effect->info.descriptors;
        descriptors[PitchParameter::PitchBendRange].SetFloat(12);
        descriptors[PitchParameter::KeepFormants].SetFloat(0); // a plain tone has nothing but its formant
    }
    YController& slot = plugin.controllers[0];
    plugin.controllersEnabled = slot.enabled.asSwitch.value = true;
    slot.Assign("MultiParameter 1", plugin);
    slot.controller = YControllerCode::PitchBend;
    slot.channel = 1;
    slot.rangeMode = YRangeMode::Interval;
    // With the wheel at 1 the assigned parameter has to arrive at this upper end, which the last
    // check reads.
    slot.maxValue.asFloat.value = 0.875;

    instance.changes.Set(kPitchBendId, 1);
    for (const double frequency : {220.0, 5000.0}) {
        const std::vector<float> sound = instance.Play(250, frequency);
        // The end of the 16000 samples, when the shift has settled.
        const auto end = std::span(sound).last(2000);
        EXPECT_GT(GetAmplitude(end, 2 * frequency), 0.1) << frequency;
        EXPECT_LT(GetAmplitude(end, frequency), 0.02) << frequency;
    }
    EXPECT_EQ(plugin.GetParameter(slot.parameterIndex), 0.875) << "assignments hear it on the first channel";
}

// Each of the first six channels has a band of its own.
TEST_F(HostedBrisalto, BendsLinkedBandsTogetherUntilTheWheelIsBack)
{
    const auto plugin = MakePlugin();
    plugin->CreateDefaultBands(2);
    // The steps build on each other. A bend made while linked moves both bands, and after
    // unlinking, the same wheel still takes both back to the centre. From then on it moves its own
    // band. In the last step the first band stays at 1, because its own wheel has moved it since.
    const struct {
        bool isLinked;
        uint8_t channel, position;
        double first, second; // where the wheels of the two bands stand then
    } steps[] = {
        {false, 0, 127, 1, 0},
        {false, 1, 0, 1, -1},
        {false, 0, 64, 0, -1},
        {false, 1, 64, 0, 0},
        {true, 0, 127, 1, 1},
        {false, 0, 64, 0, 0},
        {false, 0, 127, 1, 0},
        {true, 1, 0, -1, -1},
        {false, 0, 127, 1, -1},
        {false, 1, 64, 1, 0},
    };
    for (const auto& step : steps) {
        plugin->link = step.isLinked;
        const auto status = static_cast<uint8_t>(0xE0 | step.channel);
        // Pitch bend has 14 bits, the fine seven first. Fully up is 127 * 128 + 127 = 16383;
        // without the fine part it would be 16256, and the bend would stop near 0.98. The centre
        // is 64 * 128 = 8192.
        const auto fine = static_cast<uint8_t>(step.position == 127 ? 127 : 0);
        plugin->ProcessMIDIEvent(0, {status, fine, step.position});
        for (const auto& [band, expected] : {std::pair(0, step.first), {1, step.second}}) {
            const double bend = plugin->bands[band].effect->info.midiProcessor->GetPitchBend();
            EXPECT_NEAR(bend, expected, 0.001) << "step " << &step - steps << ", band " << band;
        }
    }
}

TEST_F(HostedBrisalto, GivesTheSameTextWhenItIsTypedAgain)
{
    constexpr int kPositions = 61;
    Instance instance(MakePlugin());
    const auto show = [&](int32_t index, double value) {
        Text text;
        EXPECT_EQ(instance.adapter.getParamStringByValue(index, value, text), Result::Success);
        return YString(text);
    };
    const auto type = [&](int32_t index, const YString& entered) {
        Text text;
        CopyText(entered.ToWideChars().GetWideChars(), text);
        double value = -1;
        EXPECT_EQ(instance.adapter.getParamValueByString(index, text, value), Result::Success);
        return value;
    };
    for (int32_t i = 0; i < instance.plugin.GetParameterCount(); ++i) {
        SCOPED_TRACE(ToStd(instance.plugin.GetParameterID(i)));
        for (int position = 0; position <= kPositions; ++position) {
            const YString shown = show(i, static_cast<double>(position) / kPositions);
            // Compares texts, since a shown text may be rounded and stand for a range of values.
            ASSERT_EQ(show(i, type(i, shown)), shown);
        }
        // Text without a number is no error to the host: the call succeeds and gives the present
        // value.
        for (const char* text : {"", "-", ".", "nan", "rubbish"}) {
            ASSERT_EQ(type(i, text), instance.plugin.GetParameter(i)) << text;
        }
    }
    // A comma serves as decimal sign like a point, and units are converted: 0.02 s is 20 ms.
    const struct {
        const char* name;
        const char* typed;
        const char* shown;
    } cases[] = {{"Band limit 1", "1 kHz", "1000 Hz"}, {"Band limit 1", "1,5k", "1500 Hz"},
        {"Band panorama 1", "-30", "30% left"}, {"Band 1 - Global pitch - Semitones", "2.0", "+2"},
        {"Band 1 - Sound settings - Grain size", "0.02 s", "20 ms"}};
    for (const auto& c : cases) {
        const int32_t index = instance.plugin.FindParameterIndex(c.name);
        EXPECT_EQ(show(index, type(index, c.typed)), c.shown) << c.name;
    }
}

TEST_F(HostedBrisalto, RefusesWhatIsNoNumber)
{
    Instance instance(MakePlugin());
    for (int32_t i = 0; i < instance.plugin.GetParameterCount(); ++i) {
        const double value = instance.plugin.GetParameter(i);
        instance.plugin.SetParameter(i, NAN, YParameterChange::Notify);
        // NaN equals nothing, not even itself, so this would fail if it had been taken over.
        ASSERT_EQ(instance.plugin.GetParameter(i), value) << i;
        ASSERT_EQ(instance.plugin.GetParameterValueNameFrom01(i, NAN), "") << i;
    }
    // The adapter is asked for its own list, whose identifiers need not be the plug-in's numbers.
    for (int32_t i = 0; i < instance.adapter.getParameterCount(); ++i) {
        ParameterInfo info{};
        instance.adapter.getParameterInfo(i, info);
        Text text;
        ASSERT_NE(instance.adapter.getParamStringByValue(info.id, NAN, text), Result::Success) << i;
        ASSERT_NE(instance.adapter.setParamNormalized(info.id, NAN), Result::Success) << i;
    }
}

TEST_F(HostedBrisalto, IsAsNewWithEveryParameterAtItsDefault)
{
    // Has to be made before the changed defaults are stored, or it would start with them too.
    Instance fresh(MakePlugin());
    {
        const auto own = MakePlugin();
        for (int32_t i = 0; i < own->GetParameterCount(); ++i) {
            // Picks a value on the other side of 0.5, so that each parameter is set to something
            // new.
            own->SetParameter(i, own->GetParameter(i) < 0.5 ? 0.6 : 0.3, YParameterChange::Notify);
        }
        StoreDefaultSettings(*own);
    }
    Instance reset(MakePlugin());
    ASSERT_NE(reset.plugin.GetParameter(0), fresh.plugin.GetParameter(0));
    for (int32_t i = 0; i < reset.plugin.GetParameterCount(); ++i) {
        ParameterInfo info{};
        reset.adapter.getParameterInfo(i, info);
        // The changes wait here until the Play(1) below hands them over.
        reset.changes.Set(info.id, info.defaultValue);
    }
    for (Instance* instance : {&fresh, &reset}) {
        instance->Play(1);
        instance->adapter.setActive(1); // forgets the sound so far
    }
    for (int32_t i = 0; i < reset.plugin.GetParameterCount(); ++i) {
        EXPECT_NEAR(reset.plugin.GetParameter(i), fresh.plugin.GetParameter(i), 1e-6)
            << ToStd(reset.plugin.GetParameterID(i));
    }
    const std::vector<float> expected = fresh.Play(100), sound = reset.Play(100);
    // Two silent results would be equal too, so the tone has to be audible.
    EXPECT_GT(GetAmplitude(std::span(sound).last(2000), 440), 0.2);
    for (size_t i = 0; i < sound.size(); ++i) {
        ASSERT_NEAR(sound[i], expected[i], 1e-5) << i;
    }
}
