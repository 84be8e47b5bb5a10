/*
 * Checks the operations that rearrange or reset whole bands: insertion, deletion, solo, mute,
 * expansion, and saving and loading the layout. Most tests set distinct values per band, call the
 * operation directly or through OnBandMenu, and compare what the helpers below collect from the
 * bands in use. Bands are counted from 0, and limit i lies between bands i and i + 1. Positions of
 * limits are logarithms to base 10 of the frequency, so 3 means 1000 Hz.
 */
#include "adapter/multiband/YBandSettings.h"
#include "tests/adapter/multiband/TestBands.h"
#include "tests/presets/XMLTexts.h"

using BandCommand = YMultiBandAdapter::BandCommand;
using Side = YMultiBandAdapter::Side;

class MultiBandOperations : public WithoutUserFiles { };

// The crossovers in Hz, and what each band's effect multiplies by.
static std::vector<int> GetLimits(const TestBands& plugin)
{
    std::vector<int> frequencies;
    // There is one limit fewer than there are bands, so a single band gives an empty list.
    for (int32_t i = 0; i < plugin.GetBandCount() - 1; ++i) {
        // Rounding takes away the small error of going through the logarithm, so that the tests
        // can compare whole numbers.
        frequencies.push_back(static_cast<int>(std::lround(std::pow(10, plugin.limits[i].asFloat.value))));
    }
    return frequencies;
}

static std::vector<double> GetEffectGains(TestBands& plugin)
{
    std::vector<double> gains;
    for (int32_t i = 0; i < plugin.GetBandCount(); ++i) {
        gains.push_back(plugin.GetTestEffect(i).descriptors[TestEffect::Gain].GetFloat());
    }
    return gains;
}

static std::vector<double> GetPanoramas(const TestBands& plugin)
{
    std::vector<double> panoramas;
    for (int32_t i = 0; i < plugin.GetBandCount(); ++i) {
        panoramas.push_back(plugin.bands[i].panorama.GetFloat());
    }
    return panoramas;
}

// The pointer to a member lets one loop read mute, solo or any other flag of this type.
static std::vector<bool> GetFlags(const TestBands& plugin, YSharedValue<bool> YMultiBandAdapter::Band::*flag)
{
    std::vector<bool> flags;
    for (int32_t i = 0; i < plugin.GetBandCount(); ++i) {
        flags.push_back(plugin.bands[i].*flag);
    }
    return flags;
}

TEST_F(MultiBandOperations, InsertAndDeleteBandsWithAllTheyHave)
{
    struct Case {
        const char* name;
        void (*change)(TestBands& plugin);
        std::vector<int> limits;
        std::vector<double> effectGains; // a new band has 1
        std::vector<double> panoramas; // and that of the band that it splits
    };
    // Three bands start with limits at 200 and 2000 Hz. Splitting band 1 at 500 Hz puts the new
    // band at index 1 with Before and at index 2 with After; the split band keeps its effect on
    // the other side. Deleting the first band removes the 200 Hz limit, deleting the last one the
    // 2000 Hz limit.
    const Case cases[] = {
        {"before", [](TestBands& p) { p.InsertBand(1, std::log10(500), Side::Before); }, {200, 500, 2000},
            {0.25, 1, 0.5, 0.75}, {0.25, 0.5, 0.5, 0.75}},
        {"after", [](TestBands& p) { p.InsertBand(1, std::log10(500), Side::After); }, {200, 500, 2000},
            {0.25, 0.5, 1, 0.75}, {0.25, 0.5, 0.5, 0.75}},
        {"behind the last", [](TestBands& p) { p.InsertBand(2, std::log10(8000), Side::After); },
            {200, 2000, 8000}, {0.25, 0.5, 0.75, 1}, {0.25, 0.5, 0.75, 0.75}},
        {"delete the first", [](TestBands& p) { p.DeleteBand(0); }, {2000}, {0.5, 0.75}, {0.5, 0.75}},
        {"delete the last", [](TestBands& p) { p.DeleteBand(2); }, {200}, {0.25, 0.5}, {0.25, 0.5}},
        {"no such band", [](TestBands& p) { p.DeleteBand(3), p.InsertBand(-1, 3, Side::After); }, {200, 2000},
            {0.25, 0.5, 0.75}, {0.25, 0.5, 0.75}},
    };
    for (const Case& c : cases) {
        TestBands plugin(3);
        for (int32_t i = 0; i < 3; ++i) {
            // Multiples of a quarter are exact in binary, so the lists can be compared without a
            // tolerance.
            plugin.SetEffectGain(i, 0.25 * (i + 1));
            plugin.bands[i].panorama.SetFloat(0.25 * (i + 1));
        }
        c.change(plugin);
        EXPECT_EQ(GetLimits(plugin), c.limits) << c.name;
        EXPECT_EQ(GetEffectGains(plugin), c.effectGains) << c.name;
        EXPECT_EQ(GetPanoramas(plugin), c.panoramas) << c.name;
    }

    // With six bands there is no room for another, and the last remaining band can't be deleted.
    // Both calls are ignored.
    TestBands plugin(6);
    plugin.InsertBand(0, 2, Side::Before);
    EXPECT_EQ(plugin.GetBandCount(), 6);
    plugin.CreateDefaultBands(1);
    plugin.DeleteBand(0);
    EXPECT_EQ(plugin.GetBandCount(), 1);
}

TEST_F(MultiBandOperations, TakeTheValuesFromBeforeTheModulation)
{
    const Sound silence = {std::vector<float>(1000), std::vector<float>(1000)};
    // Lets a random modulator move the parameter, and plays a block because the modulator acts
    // during processing. From then on the visible value differs from the one that was set, which
    // comes back when the modulator is switched off.
    const auto modulate = [&](TestBands& plugin, const char* parameter) {
        YLFO& modulator = plugin.modulators[0];
        modulator.mode = YModulatorMode::Random;
        modulator.AssignTarget(0, plugin.FindParameterIndex(parameter));
        modulator.EnableTarget(modulator.GetFirstTarget(), true);
        modulator.SwitchByBox(true);
        plugin.Play(silence);
    };
    TestBands plugin(2);
    plugin.bands[0].gain.asFloat.value = 3;
    plugin.bands[1].gain.asFloat.value = 6;
    modulate(plugin, "Band gain 1");
    // Without this difference the checks below would pass even if the modulated value were copied.
    ASSERT_NE(plugin.bands[0].gain.GetFloat(), 3);
    // The new band at index 1 copies the gain of the band it splits, and has to get the 3 that was
    // set, not the momentary modulated value.
    plugin.InsertBand(0, 2, Side::After);
    EXPECT_NEAR(plugin.bands[1].gain.GetFloat(), 3, 1e-9);
    plugin.Play(silence);
    plugin.DeleteBand(0);
    // The first deletion leaves the inserted band and the one with 6 dB, the second only the
    // latter. The modulator still aims at "Band gain 1", so switching it off must bring back 6 and
    // not the 3 it first found there.
    plugin.DeleteBand(0);
    plugin.Play(silence);
    plugin.modulators[0].SwitchByBox(false);
    EXPECT_NEAR(plugin.bands[0].gain.GetFloat(), 6, 1e-9) << "that of the band which took its place";

    const YParameterDescriptor& gain = plugin.GetTestEffect(0).descriptors[TestEffect::Gain];
    YBandSettings settings(plugin, 0);
    plugin.SetEffectGain(0, 0.5);
    modulate(plugin, "Band 1 - Tone - Gain");
    ASSERT_NE(gain.GetFloat(), 0.5);
    YXMLItem preset("preset");
    // The preset is written while the gain is being modulated, and has to hold the 0.5 from
    // before.
    EXPECT_TRUE(settings.AddPreset(preset, 0, nullptr, true));
    plugin.modulators[0].SwitchByBox(false);
    // The modulator now starts from 0.75. Loading must replace that remembered value too, or
    // switching the modulator off would bring back 0.75 instead of 0.5.
    plugin.SetEffectGain(0, 0.75);
    plugin.modulators[0].SwitchByBox(true);
    plugin.Play(silence);
    EXPECT_TRUE(settings.LoadPreset(preset, nullptr));
    plugin.Play(silence);
    plugin.modulators[0].SwitchByBox(false);
    EXPECT_NEAR(gain.GetFloat(), 0.5, 1e-9);
}

TEST_F(MultiBandOperations, ResetGainsOrPanoramasOfOneBandOrOfAll)
{
    using Values = std::array<double, 4>; // gains, then panoramas
    const std::pair<int32_t, Values> cases[] = {{BandCommand::ResetGain, {3, 0, 0.5, 0.5}},
        {BandCommand::ResetAllGains, {0, 0, 0.5, 0.5}}, {BandCommand::ResetPanorama, {3, 3, 0.5, 0}},
        {BandCommand::ResetAllPanoramas, {3, 3, 0, 0}}};
    for (const auto& [command, expected] : cases) {
        TestBands plugin(2);
        auto &first = plugin.bands[0], &second = plugin.bands[1];
        first.gain.asFloat.value = second.gain.asFloat.value = 3;
        first.panorama.asFloat.value = second.panorama.asFloat.value = 0.5;
        // The command goes to band 1, so the commands for one band must leave the first value of
        // each pair alone.
        plugin.OnBandMenu(command, 1, 0);
        // The outer parentheses keep the macro from taking the commas between the braces as
        // separators of its arguments.
        EXPECT_EQ((Values{first.gain.GetFloat(), second.gain.GetFloat(), first.panorama.GetFloat(),
                      second.panorama.GetFloat()}),
            expected);
    }
}

TEST_F(MultiBandOperations, SoloMutesAllOthers)
{
    const auto kMute = &YMultiBandAdapter::Band::mute;
    const auto kSolo = &YMultiBandAdapter::Band::solo;

    TestBands plugin(4);
    plugin.OnBandMenu(BandCommand::Mute, 3, 0);
    plugin.OnBandMenu(BandCommand::Solo, 1, 0);
    EXPECT_EQ(GetFlags(plugin, kMute), std::vector<bool>({true, false, true, true}));
    EXPECT_EQ(GetFlags(plugin, kSolo), std::vector<bool>({false, true, false, false}));
    EXPECT_EQ(plugin.GetEditedBand(), 1);
    // A second solo of the same band ends it and clears every mute, so the mute of band 3 isn't
    // restored.
    plugin.OnBandMenu(BandCommand::Solo, 1, 0);
    EXPECT_EQ(GetFlags(plugin, kMute), std::vector<bool>(4)) << "also the one that was muted before";

    plugin.CreateDefaultBands(1);
    // A single band has no others to mute, so the command leaves its solo flag off.
    plugin.OnBandMenu(BandCommand::Solo, 0, 0);
    EXPECT_FALSE(plugin.bands[0].solo);
}

TEST_F(MultiBandOperations, CarryTheLayoutButNotTheEffects)
{
    TestBands source(4), target(2);
    source.bands[2].bypass = true;
    // Band 3 isn't in use yet. Its effect must still have this gain once the layout has brought
    // the band into use.
    target.SetEffectGain(3, 0.5);
    YXMLItem layout("Settings");
    source.SaveBandLayout(layout);
    EXPECT_EQ(ToXML(layout).substr(0, 60), R"(<Settings andBypass="0" andLimit="3" andMute="0" BandBypass=)");
    target.LoadBandLayout(layout);
    EXPECT_EQ(GetLimits(target), std::vector<int>({200, 1000, 5000}));
    EXPECT_TRUE(target.bands[2].bypass);
    EXPECT_EQ(GetEffectGains(target)[3], 0.5);

    layout.SetAttribute("BandCount", "7");
    // Seven bands are refused with an exception, and the target still has the four it had.
    EXPECT_EQ(MessageOf([&] { target.LoadBandLayout(layout); }), "Invalid number of bands.");
    EXPECT_EQ(target.GetBandCount(), 4);
}

TEST_F(MultiBandOperations, EndTheExpandedBand)
{
    TestBands plugin(3);
    // All commands act on one plugin, which goes from 3 bands to 4, back to 3 and then to 1.
    // CreateOneBand has to come last, because each round first expands band 1. The commands are
    // given to band 0, so a change elsewhere ends the expansion as well.
    for (const int32_t command : std::initializer_list<int32_t>{
             BandCommand::InsertAfter, BandCommand::Delete, BandCommand::CreateOneBand}) {
        plugin.OnBandMenu(BandCommand::Expand, 1, 0);
        ASSERT_EQ(plugin.GetExpandedBand(), 1);
        plugin.OnBandMenu(command, 0, 3);
        EXPECT_EQ(plugin.GetExpandedBand(), -1) << command;
    }
}

TEST_F(MultiBandOperations, ExpandOnlyABandThatIsHeardAlone)
{
    // Solo and mute end the expansion whether they are given to the expanded band or to another.
    // Bypass and a reset of the gains don't change which bands are heard, so band 1 stays
    // expanded.
    static constexpr struct {
        int32_t command;
        int32_t band;
        int32_t expanded;
    } cases[] = {{BandCommand::Solo, 1, -1}, {BandCommand::Solo, 0, -1}, {BandCommand::Mute, 0, -1},
        {BandCommand::Mute, 1, -1}, {BandCommand::Bypass, 1, 1}, {BandCommand::ResetAllGains, 0, 1}};
    for (const auto& [command, band, expanded] : cases) {
        TestBands plugin(3);
        plugin.OnBandMenu(BandCommand::Expand, 1, 0);
        plugin.OnBandMenu(command, band, 0);
        EXPECT_EQ(plugin.GetExpandedBand(), expanded) << command << " on band " << band;
    }
}
