/*
 * Writes the settings of a multiband plug-in to XML, reads them back and checks the result by
 * state text, by fields and by sound. StoreAll and Load both go through StoreSettings, where the
 * mode picks the direction, so a round trip can compare whole states as strings. Handwritten
 * states cover missing, outdated and damaged input. The later tests play sound across a load,
 * since loading must neither jump in level nor drop samples.
 */
#include "tests/adapter/TestHost.h"
#include "tests/adapter/multiband/TestBands.h"
#include "tests/presets/XMLTexts.h"

#include <functional>

class MultiBandStorage : public WithoutUserFiles { };

static std::string StoreAll(TestBands& plugin)
{
    YXMLItem state("settings");
    EXPECT_TRUE(plugin.StoreSettings({YStoreMode::Store, state}));
    return ToXML(state);
}

static bool Load(TestBands& plugin, const std::string& text)
{
    YXMLItem state = Parse(text);
    return plugin.StoreSettings({YStoreMode::Load, state});
}

TEST_F(MultiBandStorage, BringsEverythingBack)
{
    TestBands plugin(4), other(2);
    for (int32_t i = 0; i < plugin.GetParameterCount(); ++i) {
        // Steps of 7 modulo 10 give 0, 0.7, 0.4, 0.1 and so on, so neighbouring parameters differ
        // and a mix-up between them shows in the text.
        plugin.SetParameter(i, (i * 7 % 10) / 10.0, YParameterChange::Notify);
    }
    for (YSharedValue<bool>* flag : {&plugin.bands[1].mute, &plugin.bands[3].bypass, &plugin.link,
             &plugin.editBandPanorama, &plugin.linearPhaseCrossover, &plugin.dryWet100}) {
        *flag = true;
    }
    plugin.dryWetAffectsInputPan = false;
    plugin.dryWetAffectsInputGain = false;
    plugin.crossoverSlope = YBandCrossover::Slope::Slope96;
    // The fields above were written directly, so the adapter has to be told that its structure
    // changed.
    plugin.OnGlobalChange(YMultiBandAdapter::BandChange::Structure);

    const std::string saved = StoreAll(plugin);
    // Without this check the later equality would prove nothing, as both plug-ins might have
    // stored the same text from the start.
    EXPECT_NE(StoreAll(other), saved);
    EXPECT_TRUE(Load(other, saved));
    EXPECT_EQ(StoreAll(other), saved);
    EXPECT_TRUE(other.editBandPanorama);
}

TEST_F(MultiBandStorage, LeavesDefaultsOutAndReadsThemBack)
{
    TestBands plugin;
    const std::string fresh = StoreAll(plugin);
    // The space and the equals sign keep DryWet apart from the longer names that begin with it.
    // InputGain="0 would also match the end of DryWetAffectsInputGain="0", so that switch may be
    // stored as long as it is on.
    for (const char* key : {" DryWet=", "InputGain=\"0", "OutputGain", "DryWet0", "DryWet100",
             "EditBandPanorama", "DryWetAffectsInputPan", "Limit"}) {
        EXPECT_EQ(fresh.find(key), std::string::npos) << key;
    }
    plugin.dryWet.asFloat.value = 0.25;
    plugin.dryWetAffectsInputPan = false;
    Load(plugin, fresh);
    EXPECT_EQ(plugin.dryWet.asFloat.value, 1);
    EXPECT_TRUE(plugin.dryWetAffectsInputPan);
    EXPECT_TRUE(plugin.dryWetAffectsInputGain);
}

TEST_F(MultiBandStorage, TakesStatesOfEveryAge)
{
    TestBands plugin(3);
    const auto getGain = [&](int32_t band) {
        return static_cast<double>(plugin.GetTestEffect(band).descriptors[TestEffect::Gain].asFloat.value);
    };

    // Without BandCount and band elements the root's own attributes belong to the effect of the
    // single band. A state that lacks the DryWetAffectsInputGain attribute loads as false,
    // although a new plug-in starts with true.
    Load(plugin, R"(<settings parameterGain="0.5"/>)");
    EXPECT_EQ(plugin.GetBandCount(), 1) << "the settings of an effect without bands";
    EXPECT_EQ(getGain(0), 0.5);
    EXPECT_FALSE(plugin.dryWetAffectsInputGain);
    EXPECT_EQ(plugin.crossoverSlope, YBandCrossover::Slope::Slope24);

    Load(plugin,
        R"(<settings BandCount="3" CrossoverMode="steep">
           <Mute1 value="1"/><band0 parameterGain="0.25"/></settings>)");
    EXPECT_EQ(plugin.GetBandCount(), 3);
    EXPECT_EQ(getGain(0), 0.25);
    EXPECT_EQ(getGain(1), 1) << "a missing band is new";
    EXPECT_TRUE(plugin.bands[1].mute);
    EXPECT_EQ(plugin.crossoverSlope, YBandCrossover::Slope::Slope12);
}

TEST_F(MultiBandStorage, LoadsDamagedStatesIntoTheirRange)
{
    TestBands plugin;
    // Numbers outside the range go to the nearest end: 700 bands become 6 and a pan of -7 becomes
    // -1. An infinite DryWet ends at 0, not at the upper end. The limits arrive unordered, with
    // one not a number and one absent, and still have to rise strictly.
    EXPECT_TRUE(Load(plugin,
        R"(<settings BandCount="700" Limit0="3" Limit1="2" Limit2="nan" Limit4="1e9" Gain5="900"
           Pan0="-7" DryWet="inf" OutputGain="-99"><band0/></settings>)"));
    EXPECT_EQ(plugin.GetBandCount(), 6);
    for (int32_t i = 1; i < 5; ++i) {
        EXPECT_GT(plugin.limits[i].asFloat.value, plugin.limits[i - 1].asFloat.value) << i;
    }
    EXPECT_EQ(plugin.bands[5].gain.asFloat.value, 24);
    EXPECT_EQ(plugin.bands[0].panorama.asFloat.value, -1);
    EXPECT_EQ(plugin.dryWet.asFloat.value, 0);
    EXPECT_EQ(plugin.outputGain.asFloat.value, -24);
    // A value that is not a number would stay in any filter with feedback, so the last sample is
    // the one to look at.
    EXPECT_TRUE(std::isfinite(plugin.Play({MakeTone(300), MakeTone(300)})[0].back()));

    Load(plugin, R"(<settings BandCount="-3"><band0/></settings>)");
    EXPECT_EQ(plugin.GetBandCount(), 1);
}

TEST_F(MultiBandStorage, PlaysOnAfterAStateThatEndsEarly)
{
    TestBands plugin(1);
    // The damaged state above also has fewer band elements than bands and loads with true, so a
    // missing band alone is no failure.
    EXPECT_FALSE(
        Load(plugin, R"(<settings BandCount="2" LinearPhaseCrossover="1"><Mute0/><band0/></settings>)"));
    EXPECT_EQ(plugin.ComputeLatency(), 3072) << "what was read is in force";
    EXPECT_NEAR(GetLevel(plugin.Play({MakeTone(300), MakeTone(300)})[0], 300), 1, 0.001);
}

// A jump in the sound that plays on would click.
TEST_F(MultiBandStorage, RampsToLoadedGainsWhileItPlays)
{
    const Sound steady{std::vector<float>(64, 1.0f), std::vector<float>(64, 1.0f)};
    for (const bool plays : {false, true}) {
        TestBands plugin;
        if (plays) {
            plugin.Play(steady);
        }
        // 6.0206 dB doubles the level, and two such gains in a row give 4. A plug-in that has not
        // played yet starts at 4 at once; one that has played starts from its old level 1 and gets
        // to 4 within the samples that follow.
        Load(plugin, R"(<settings OutputGain="6.02059991328" Gain0="6.02059991328"><band0/></settings>)");
        EXPECT_NEAR(plugin.Play(steady)[0][0], plays ? 1 : 4, 0.0001);
        plugin.Play({std::vector<float>(256, 1.0f), std::vector<float>(256, 1.0f)});
        EXPECT_NEAR(plugin.Play(steady)[0][0], 4, 0.0001);
    }
}

// The bands of a linear-phase crossover add up to the input, so each sample shows whether one is missing. The
// effects still hold sound when their band goes.
TEST_F(MultiBandStorage, PlaysEverySampleWhileBandsComeAndGo)
{
    using BandCommand = YMultiBandAdapter::BandCommand;
    TestBands plugin;
    const auto load = [&](int32_t bands) {
        // The band count is captured by value, because the parameter of load is gone by the time
        // the change runs.
        return [&plugin, bands] {
            TestBands source(bands);
            source.linearPhaseCrossover = true;
            for (int32_t i = 0; i < bands; ++i) {
                source.SetEffectLatency(i, 300);
            }
            Load(plugin, StoreAll(source));
        };
    };
    // Each change is followed by that many samples, 34000 in all, which is the length of the tone.
    // Stretches of 1000 and 500 are shorter than the delay of 3372, so the next change comes while
    // sound from before the last one is still on its way.
    const std::pair<std::function<void()>, int> changes[] = {
        {load(2), 6000},
        {load(4), 6000},
        {load(3), 1000},
        {load(4), 3500},
        {load(2), 500},
        {[&] { plugin.OnBandMenu(BandCommand::InsertAfter, 1, 3.8); }, 6000},
        {[&] { plugin.OnBandMenu(BandCommand::Delete, 2, 0); }, 6000},
        {[&] { plugin.ChooseCrossover(YBandCrossover::Kind::Hybrid); }, 5000},
    };
    const std::vector<float> tone = MakeTone(440, 34000);
    std::vector<float> result;
    for (const auto& [change, length] : changes) {
        change();
        const auto start = tone.begin() + std::ssize(result);
        const std::vector<float> input(start, start + length), output = plugin.Play({input, input})[0];
        result.insert(result.end(), output.begin(), output.end());
    }
    constexpr size_t kLatency = 3072 + 300;
    // The delay has to stay 3372 samples through every change, or the output would no longer match
    // the shifted tone. The check starts at 6744, shortly after the second change at 6000.
    for (size_t i = 2 * kLatency; i < result.size(); ++i) {
        ASSERT_NEAR(result[i], tone[i - kLatency], 0.001) << i;
    }
}

TEST_F(MultiBandStorage, KeepsTheComparisonSwitchesWhenAPresetLoads)
{
    TestBands plugin;
    TestHost host(plugin);
    plugin.dryWet100 = true;
    YXMLItem preset = Parse(R"(<preset name="dry" DryWet0="1" DryWet="0.5"><band0/></preset>)");
    // LoadPreset skips DryWet0 and DryWet100, whereas loading a state through StoreSettings brings
    // them back. The new dry/wet value must reach the host, but only while no lock is held, as the
    // last check shows.
    EXPECT_TRUE(plugin.LoadPreset(preset, nullptr));
    EXPECT_TRUE(plugin.dryWet100);
    EXPECT_FALSE(plugin.dryWet0);
    EXPECT_EQ(host.values[plugin.FindParameterIndex("Dry/wet")], 0.5);
    EXPECT_FALSE(host.wasCalledUnderLock);
}
