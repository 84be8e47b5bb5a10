/*
 * Checks the band parameters as a host meets them: their order, their text, their effect on the
 * sound, links between bands and availability. The tests look an index up by name with
 * FindParameterIndex and then read or change the parameter through it. TestBands takes the number
 * of bands in use, and a TestHost made on it keeps in host.values what the plugin has told the
 * host.
 */
#include "tests/TextPrinting.h"
#include "tests/adapter/TestHost.h"
#include "tests/adapter/multiband/TestBands.h"

#include "plugin/HeldKeys.h"

class BandParameters : public WithoutUserFiles { };

TEST_F(BandParameters, StandInTheOrderThatProjectsKnow)
{
    TestBands plugin;
    std::vector<YString> names;
    // These are the ends of each run: global values at 0 to 2, band gains at 3 to 8, limits at 9
    // to 13, and the effects' own parameters from 14 on.
    for (const int32_t i : {0, 1, 2, 3, 8, 9, 13}) {
        names.push_back(plugin.GetParameterID(i));
    }
    EXPECT_EQ(names,
        std::vector<YString>({"Dry/wet", "Input gain", "Output gain", "Band gain 1", "Band gain 6",
            "Band limit 1", "Band limit 5"}));
    EXPECT_EQ(plugin.GetParameterID(14).SubString(0, 6), "Band 1");
    EXPECT_GE(plugin.FindParameterIndex("Band 6 - Tone - Gain"), 0)
        << "also those of bands that are not in use";
    EXPECT_GT(
        plugin.FindParameterIndex("Preset trigger - next"), plugin.FindParameterIndex("Band panorama 6"))
        << "parameters of later versions stand behind";
}

TEST_F(BandParameters, ReadAsTheirQuantities)
{
    TestBands plugin(2);
    const auto getText = [&](const char* name) {
        return plugin.GetParameterValueName(plugin.FindParameterIndex(name));
    };
    plugin.bands[0].panorama.asFloat.value = -0.3;
    plugin.bands[1].gain.asFloat.value = 3;
    EXPECT_EQ(getText("Band limit 1"), "1000 Hz");
    EXPECT_EQ(getText("Band panorama 1"), "30% left");
    EXPECT_EQ(getText("Band gain 2"), "+3.00 dB");
}

TEST_F(BandParameters, ReachTheSoundAtOnce)
{
    TestBands plugin(2);
    TestHost host(plugin);
    plugin.bands[0].mute = true;
    const Sound tone{MakeTone(1000), MakeTone(1000)};
    EXPECT_NEAR(GetLevel(plugin.Play(tone)[0], 1000), 0.5, 0.01) << "half way down the crossover";
    // The limit drops far below the tone, which then lies wholly in the second band, where nothing
    // is muted.
    plugin.SetParameter(plugin.FindParameterIndex("Band limit 1"), 0.1, YParameterChange::Silent);
    EXPECT_NEAR(GetLevel(plugin.Play(tone)[0], 1000), 1, 0.01);
}

TEST_F(BandParameters, AreLinkedAmongTheBandsInUse)
{
    TestBands plugin(2);
    TestHost host(plugin);
    const auto getIndex = [&](const char* name) { return plugin.FindParameterIndex(name); };
    const auto getGain = [&](int32_t band) {
        return plugin.GetTestEffect(band).descriptors[TestEffect::Gain].GetFloat();
    };
    plugin.OnParameterChange(getIndex("Band 1 - Tone - Gain"), 0.25);
    HeldKeys = YKey::Alt;
    plugin.OnParameterChange(getIndex("Band 1 - Tone - Gain"), 0.25);
    // HeldKeys outlives this test, so it has to be cleared here.
    HeldKeys = 0;
    EXPECT_EQ(getGain(1), 1) << "keys count in the editor alone";

    plugin.link = true;
    // The value is normalized: 0.25 sets the effect's gain to 0.5, and the neutral gain of 1 lies
    // in the middle.
    plugin.OnParameterChange(getIndex("Band 1 - Tone - Gain"), 0.25);
    EXPECT_EQ(getGain(1), 0.5);
    EXPECT_EQ(getGain(2), 1) << "not in use";
    EXPECT_EQ(host.values[getIndex("Band 2 - Tone - Gain")], 0.25);
    // Links join the parameters of the effects, not the bands' own gains, so the second band stays
    // at 0 dB.
    plugin.OnParameterChange(getIndex("Band gain 1"), 0.25);
    EXPECT_EQ(plugin.bands[1].gain.asFloat.value, 0);
}

TEST_F(BandParameters, AreAvailableForTheBandsInUse)
{
    TestBands plugin(2);
    // An effect's parameters are available only while its band is in use, but the gain of band 6
    // stays available with two bands.
    for (const auto& [name, isAvailable] :
        std::initializer_list<std::pair<const char*, bool>>{{"Band 2 - Tone - Gain", true},
            {"Band 3 - Tone - Gain", false}, {"Band gain 6", true}, {"Dry/wet", true}}) {
        EXPECT_EQ(plugin.IsParameterAvailable(plugin.FindParameterIndex(name)), isAvailable) << name;
    }
}

TEST_F(BandParameters, KeepAPluginBackThatCannotBeMade)
{
    class WithoutEffect : public YMultiBandAdapter {
    public:
        using YMultiBandAdapter::Initialize;
    };
    EXPECT_FALSE(WithoutEffect().Initialize("Test", nullptr));
}
