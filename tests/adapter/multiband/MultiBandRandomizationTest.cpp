/*
 * Checks random settings for the whole plugin and for single bands, and how a band gets its former
 * settings back. GenerateRandomSettings takes the size of the change, while a YBandSettings panel
 * works on one band and chooses by key: Ctrl moves a little, Alt moves far and Shift brings the
 * old settings back. The draws are random, so the tests check bounds or repeat a draw until an
 * outcome is practically certain. Each test first makes a scratch or library folder, which has to
 * exist before the plugin.
 */
#include "tests/TextPrinting.h"
#include "tests/adapter/TestHost.h"
#include "tests/adapter/multiband/TestBands.h"
#include "tests/presets/LibraryFolder.h"

#include "adapter/multiband/YBandSettings.h"
#include "core/text/NumberText.h"
#include "plugin/HeldKeys.h"

#include <functional>
#include <list>
#include <set>

TEST(MultiBandRandomization, LeavesTheBandsInOrder)
{
    const ScratchFolder scratch;
    TestBands plugin(6);
    int32_t emptyBands = 0;
    for (int i = 0; i < 20; ++i) {
        plugin.bands[2].gain.asFloat.value = 5;
        // Rounds alternate between a small change of 0.3, which must leave the band gain at 5, and
        // a full one, which sets it back to 0.
        plugin.GenerateRandomSettings(i % 2 ? 1 : 0.3);
        for (int32_t limit = 1; limit < 5; ++limit) {
            const double width = plugin.limits[limit].asFloat.value - plugin.limits[limit - 1].asFloat.value;
            EXPECT_GE(width, 0);
            emptyBands += i % 2 && width < 1e-6; // small moves may end at the edge of the range
        }
        EXPECT_EQ(plugin.bands[2].gain.asFloat.value, i % 2 ? 0 : 5);
        EXPECT_TRUE(std::isfinite(plugin.Play({MakeTone(300, 2000), MakeTone(300, 2000)})[0].back()));
    }
    // Ten full rounds with four inner bands each give 40 widths. Limits that pushed each other
    // along would often end at the same place and leave many bands empty.
    EXPECT_LT(emptyBands, 15) << "the limits change places instead of pushing each other";
}

TEST(MultiBandRandomization, VariesEverySettingByASmallAmountOnly)
{
    const ScratchFolder scratch;
    TestBands plugin(6);
    plugin.GenerateRandomSettings(1);
    plugin.bands[2].gain.asFloat.value = 5;
    plugin.bands[2].panorama.asFloat.value = 0.5;
    // Values are compared in normalized form, so one bound fits parameters of any unit.
    std::vector<double> before(plugin.GetTotalParameterCount());
    std::set<std::string> moved;
    for (int round = 0; round < 5; ++round) {
        for (int32_t i = 0; i < std::ssize(before); ++i) {
            // The values are read anew in each round, because five moves of up to 0.1 may add up
            // to more than the bound.
            before[i] = plugin.GetParameter(i);
        }
        plugin.GenerateRandomSettings(0.1);
        for (int32_t i = 0; i < std::ssize(before); ++i) {
            if (plugin.GetParameterType(i) == YParameterType::Float && plugin.GetParameter(i) != before[i]) {
                EXPECT_NEAR(plugin.GetParameter(i), before[i], 0.1 + 1e-6) << ToStd(plugin.GetParameterID(i));
                // A single draw may leave a parameter where it was, so the names are gathered over
                // all rounds.
                moved.insert(ToStd(plugin.GetParameterID(i)));
            }
        }
    }
    EXPECT_TRUE(moved.contains("LFO 1 - Envelope - Attack"));
    EXPECT_TRUE(moved.contains("LFO 1 - Shape - Custom morph"));
    EXPECT_EQ(plugin.bands[2].gain.asFloat.value, 5);
    EXPECT_EQ(plugin.bands[2].panorama.asFloat.value, 0.5);
}

TEST(MultiBandRandomization, ReachesTheEffectOfEachBandInUse)
{
    const ScratchFolder withoutPresets;
    TestBands plugin(2);
    const auto getGain = [&](int32_t band) {
        return plugin.GetTestEffect(band).descriptors[TestEffect::Gain].GetFloat();
    };
    plugin.GenerateRandomSettingsSmart();
    EXPECT_NE(getGain(0), 1);
    EXPECT_NE(getGain(1), 1);
    // Band 2 isn't in use, so its effect must keep the neutral gain.
    EXPECT_EQ(getGain(2), 1);
}

TEST(MultiBandRandomization, TellsTheHostNothingWhileItHoldsLocks)
{
    const ScratchFolder withoutPresets;
    TestBands plugin(2);
    TestHost host(plugin);
    YBandSettings(plugin, 0).Randomize();
    // The panel's change does reach the host, which shows that the host is listening and that the
    // check below means something.
    EXPECT_FALSE(host.values.empty());
    host.values.clear();
    plugin.GenerateRandomSettingsSmart();
    // The flag isn't cleared in between, so it covers the panel's change as well.
    EXPECT_FALSE(host.wasCalledUnderLock);
}

TEST(MultiBandRandomization, MovesABandsSettingsOnlyALittleWithCtrl)
{
    const ScratchFolder scratch;
    TestBands plugin;
    const YParameterDescriptor& gain = plugin.GetTestEffect(0).descriptors[TestEffect::Gain];
    YBandSettings settings(plugin, 0);
    const auto getLargestMove = [&](uint32_t key) {
        double largest = 0;
        for (int i = 0; i < 20; ++i) {
            settings.OnRandomClick(key);
            largest = std::max(largest, std::abs(gain.GetFloat() - 1));
            // Going back after each draw makes every move start from the neutral gain of 1;
            // otherwise small moves would add up.
            settings.OnRandomClick(YKey::Shift);
        }
        return largest;
    };
    EXPECT_LE(getLargestMove(YKey::Ctrl), 0.2); // a tenth of the range
    EXPECT_GT(getLargestMove(YKey::Alt), 0.3);
}

TEST(MultiBandRandomization, IsTakenBackInItsOwnBandAlone)
{
    using enum YMultiBandAdapter::Side;
    // The slot can be switched by hand here, to show that a change made in one slot doesn't carry
    // over to the settings kept for another.
    struct SlotsOfBands : TestBands {
        using TestBands::TestBands;
        int32_t GetActiveSlot() const override { return slot; }
        int32_t slot = 0;
    };
    const ScratchFolder scratch;
    const struct {
        const char* name;
        // Most of the lambdas take the base class, which std::function accepts and a plain
        // function pointer to this signature would not.
        std::function<void(SlotsOfBands&)> change;
        int32_t place; // where the band then is, or -1
    } cases[] = {
        {"insert before", [](TestBands& p) { p.InsertBand(1, 2.5, Before); }, 2},
        {"insert after", [](TestBands& p) { p.InsertBand(1, 2.5, After); }, 1},
        {"delete another", [](TestBands& p) { p.DeleteBand(0); }, 0},
        {"delete it", [](TestBands& p) { p.DeleteBand(1); }, -1},
        {"new bands", [](TestBands& p) { p.CreateDefaultBands(3); }, -1},
        {"insert in another slot",
            [](SlotsOfBands& p) { p.slot = 1, p.InsertBand(1, 2.5, Before), p.slot = 0; }, -1},
    };
    for (const auto& each : cases) {
        SlotsOfBands plugin(3);
        const auto getGain = [&](int32_t band) {
            return plugin.GetTestEffect(band).descriptors[TestEffect::Gain].GetFloat();
        };
        // There is a panel for every possible band, also those not in use. A list builds the
        // panels in place and doesn't move them.
        std::list<YBandSettings> panels;
        for (int32_t band = 0; band < kMaxBands; ++band) {
            panels.emplace_back(plugin, band);
        }
        plugin.SetEffectGain(1, 0.125);
        // Band 1 is the one changed. When a band is inserted before it, the panel of band 2 has to
        // bring the 0.125 back, so what is kept follows the band and not the panel that was
        // clicked.
        std::next(panels.begin())->OnRandomClick(YKey::Alt);
        each.change(plugin);
        for (int32_t band = 0; YBandSettings & panel : panels) {
            // It is read just before the click, since in all other bands Shift must change
            // nothing.
            const double before = getGain(band);
            panel.OnRandomClick(YKey::Shift);
            EXPECT_EQ(getGain(band), band == each.place ? 0.125 : before) << each.name << ", band " << band;
            ++band;
        }
    }
}

TEST(MultiBandRandomization, ModulatesEachBandOnce)
{
    const ScratchFolder scratch;
    using enum YBandModulation;
    const std::pair<YBandModulation, const char*> cases[] = {{Limits, "Band limit "},
        {OverlappingLimits, "Band limit "}, {Gains, "Band gain "}, {Panoramas, "Band panorama "}};
    for (const int32_t bands : {1, 2, 6}) {
        TestBands plugin(bands);
        for (const auto& [driven, name] : cases) {
            const bool isOfLimits = driven == Limits || driven == OverlappingLimits;
            // The same plugin gets one kind after another, so each call also has to remove the
            // targets of the one before.
            plugin.GenerateRandomBandModulation(driven);
            // Multisets keep duplicates, so a parameter that is modulated twice would show.
            std::multiset<int32_t> targets, expected;
            for (const YLFO& modulator : plugin.modulators) {
                if (!modulator.enabled.asSwitch.value) {
                    continue;
                }
                for (const YLFOParameter* target : modulator.GetTargets()) {
                    ASSERT_TRUE(target->parameterEnabled);
                    targets.insert(target->parameterIndex);
                    if (driven == Limits) {
                        EXPECT_LT(target->value.GetFloat(), target->maxValue.GetFloat());
                    } else if (!isOfLimits) {
                        EXPECT_GE(target->range.GetFloat(), 0.15);
                    }
                }
            }
            // Bands have one limit fewer than their number, so with a single band no limit may be
            // a target at all.
            for (int32_t i = 1; i <= (isOfLimits ? bands - 1 : bands); ++i) {
                expected.insert(plugin.FindParameterIndex(name + IntegerToString(i)));
            }
            EXPECT_EQ(targets, expected) << name << "in " << bands << " bands";
        }
    }
}

TEST(MultiBandRandomization, MixesBandPresetsAndBringsTheOldSettingsBack)
{
    const LibraryFolder folder;
    // Both presets have 3 steps and name no gain, so whichever way they are mixed the result is 3
    // steps and the default gain of 1.
    folder.Write("Velmorapresets.xml",
        R"(<Velmorapresets><preset name="a" parameterSteps="3"/>
           <preset name="b" parameterSteps="3"/></Velmorapresets>)");
    TestBands plugin(2);
    YParameterDescriptor* const descriptors = plugin.GetTestEffect(1).descriptors;
    descriptors[TestEffect::Steps].SetInteger(-2);
    descriptors[TestEffect::Gain].SetFloat(0.5);

    YBandSettings settings(plugin, 1);
    settings.OnRandomClick(YKey::Shift);
    EXPECT_EQ(descriptors[TestEffect::Steps].GetInteger(), -2) << "there is nothing to bring back";
    bool wasMixed = false; // one time in two all is drawn anew
    // At one chance in two, 40 draws without a mix are practically impossible.
    for (int i = 0; i < 40 && !wasMixed; ++i) {
        settings.OnRandomClick(0);
        wasMixed =
            descriptors[TestEffect::Steps].GetInteger() == 3 && descriptors[TestEffect::Gain].GetFloat() == 1;
        // The result has to be judged before this click, which must bring back the band's own
        // values after a mix as well as after a fresh draw.
        settings.OnRandomClick(YKey::Shift);
        ASSERT_EQ(descriptors[TestEffect::Steps].GetInteger(), -2);
        ASSERT_EQ(descriptors[TestEffect::Gain].GetFloat(), 0.5);
    }
    EXPECT_TRUE(wasMixed);
    // The panel's preset list still works after all this: one step onward loads a preset, and with
    // it the 3 steps.
    EXPECT_TRUE(settings.presets.LoadPresetAtOffset(nullptr, 1));
    EXPECT_EQ(descriptors[TestEffect::Steps].GetInteger(), 3);
}
