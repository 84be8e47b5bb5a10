#include "tests/adapter/multiband/TestBands.h"
#include "tests/presets/LibraryFolder.h"

#include "adapter/multiband/YBandSettings.h"
#include "core/text/NumberText.h"
#include "plugin/HeldKeys.h"

#include <set>

TEST(MultiBandRandomization, LeavesTheBandsInOrder)
{
    const ScratchFolder scratch;
    TestBands plugin(6);
    plugin.bands[2].gain.asFloat.value = 5;
    for (int i = 0; i < 20; ++i) {
        plugin.GenerateRandomSettings(i % 2 ? 1 : 0.3);
        for (int32_t limit = 1; limit < 5; ++limit) {
            EXPECT_LE(plugin.limits[limit - 1].asFloat.value, plugin.limits[limit].asFloat.value);
        }
        EXPECT_EQ(plugin.bands[2].gain.asFloat.value, 0);
        EXPECT_TRUE(std::isfinite(plugin.Play({MakeTone(300, 2000), MakeTone(300, 2000)})[0].back()));
    }
}

TEST(MultiBandRandomization, ModulatesEachBandOnce)
{
    const ScratchFolder scratch;
    const char* const names[] = {"Band limit ", "Band limit ", "Band gain ", "Band panorama "};
    for (const int32_t bands : {1, 2, 6}) {
        TestBands plugin(bands);
        for (int32_t type = 0; type < 4; ++type) {
            plugin.GenerateRandomBandModulation(type);
            std::multiset<int32_t> targets, expected;
            for (const YLFO& modulator : plugin.modulators) {
                if (!modulator.enabled.asSwitch.value) {
                    continue;
                }
                for (const YLFOParameter* target : modulator.GetTargets()) {
                    ASSERT_TRUE(target->parameterEnabled);
                    targets.insert(target->parameterIndex);
                    if (type == 0) {
                        EXPECT_LT(target->value.GetFloat(), target->maxValue.GetFloat());
                    }
                }
            }
            for (int32_t i = 1; i <= (type < 2 ? bands - 1 : bands); ++i) {
                expected.insert(plugin.FindParameterIndex(names[type] + IntegerToString(i)));
            }
            EXPECT_EQ(targets, expected) << names[type] << "in " << bands << " bands";
        }
    }
}

TEST(MultiBandRandomization, MixesBandPresetsAndBringsTheOldSettingsBack)
{
    const LibraryFolder folder;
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
    for (int i = 0; i < 40 && !wasMixed; ++i) {
        settings.OnRandomClick(0);
        wasMixed =
            descriptors[TestEffect::Steps].GetInteger() == 3 && descriptors[TestEffect::Gain].GetFloat() == 1;
        settings.OnRandomClick(YKey::Shift);
        ASSERT_EQ(descriptors[TestEffect::Steps].GetInteger(), -2);
        ASSERT_EQ(descriptors[TestEffect::Gain].GetFloat(), 0.5);
    }
    EXPECT_TRUE(wasMixed);
    EXPECT_TRUE(settings.presets.LoadPresetAtOffset(nullptr, 1));
    EXPECT_EQ(descriptors[TestEffect::Steps].GetInteger(), 3);
}
