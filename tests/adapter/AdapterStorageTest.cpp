/*
 * Saves and loads adapter states and compares what comes back. States go through Store, which
 * reads or writes an XML item depending on its mode, and StoreAll flattens such an item into a
 * list that can be compared. Besides the full round trip, the tests load states that are empty,
 * damaged or from a machine with other channels, and check that presets reach the host.
 */
#include "effect/YPitchAudioEffectPlugin.h"
#include "tests/TextPrinting.h"
#include "tests/adapter/TestEffect.h"
#include "tests/adapter/TestHost.h"

#include <vector>

namespace {

// Every attribute and text below an item, each with its path.
void CollectSettings(const YXMLItem& item, const YString& path, std::vector<YString>& settings)
{
    // At the root the path is empty, so a version attribute becomes "/Version=461312"; one level
    // down the item's name comes before it. The text is added even when empty, so an item without
    // attributes counts too.
    for (const YAttribute* attribute : item.GetAttributes()) {
        settings.push_back(path + "/" + attribute->name + "=" + attribute->value);
    }
    settings.push_back(path + " " + item.GetText());
    for (const YXMLItem* subItem : item.GetSubItems()) {
        CollectSettings(*subItem, path + "/" + subItem->GetName(), settings);
    }
}

// Two adapters are equal here if they would save the same, in the same order; what is not stored
// goes unnoticed.
std::vector<YString> StoreAll(TestAdapter& plugin)
{
    YXMLItem state;
    plugin.Store({YStoreMode::Store, state});
    std::vector<YString> settings;
    CollectSettings(state, {}, settings);
    return settings;
}

} // namespace

TEST(AdapterStorage, BringsEverythingBackKeyByKey)
{
    for (const YPluginEntry effect :
        {YPluginEntry{EnterPlugin<TestEffect>}, YPitchAudioEffectPluginInterface}) {
        TestAdapter plugin(TestAdapter::Order::ByKey, effect);
        for (int32_t i = 0; i < plugin.GetParameterCount(); ++i) {
            // Gives 0, 0.7, 0.4, 0.1 and so on: neighbours differ, so values that load into the
            // wrong parameter show up.
            plugin.SetParameter(i, (i * 7 % 10) / 10.0, YParameterChange::Notify);
        }
        YLFO& modulator = plugin.modulators[2];
        modulator.StartLearn(YLearn::ClearTargets);
        // Parameter 1 is moved from one end to the other while the modulator learns, which is how
        // it becomes a target.
        modulator.OnLearnParameterChange(1, 0);
        modulator.OnLearnParameterChange(1, 1);
        modulator.FinishLearn();
        plugin.settings.channelMode = YChannelMode::MonoAndStereo;
        plugin.controllersEnabled = true;
        plugin.presetTrigger.controller = 130;
        plugin.currentPresetIndex = 12;
        plugin.currentActivePreset = 3;
        plugin.activePresetEdit = true;

        YXMLItem state;
        plugin.Store({YStoreMode::Store, state});
        TestAdapter other(TestAdapter::Order::ByKey, effect);
        // Without this difference the comparison after the load would prove nothing.
        EXPECT_NE(StoreAll(other), StoreAll(plugin));
        other.Store({YStoreMode::Load, state});
        EXPECT_EQ(StoreAll(other), StoreAll(plugin));
        EXPECT_TRUE(other.activePresetEdit);
    }
}

TEST(AdapterStorage, KnowsWhatEarlyVersionsLeftOut)
{
    TestAdapter plugin;
    YXMLItem fresh;
    plugin.Store({YStoreMode::Store, fresh});
    EXPECT_EQ(fresh.GetAttribute("Version"), "461312");
    EXPECT_EQ(fresh.GetAttribute("MaxLFOBlockSize"), "32");

    YXMLItem empty;
    plugin.Store({YStoreMode::Load, empty});
    // A state without the attribute means 256, not the 32 of a new instance, so that old projects
    // keep their sound.
    EXPECT_EQ(plugin.maxLFOBlockSize, 256);
    EXPECT_TRUE(plugin.activePresetEdit);
    YXMLItem again;
    plugin.Store({YStoreMode::Store, again});
    // The instance keeps the version it loaded: an old state that is saved again is still an old
    // one, and loads again by the old rules.
    EXPECT_EQ(again.GetAttribute("Version"), "328448");
    EXPECT_FALSE(again.HasAttribute("MaxLFOBlockSize"));
}

TEST(AdapterStorage, LoadsDamagedStatesIntoTheirRange)
{
    TestAdapter plugin;
    YXMLItem state;
    state.SetAttribute("ChannelMode", "Surround");
    state.SetAttribute("EnableSurroundProcessing", "1");
    state.SetAttribute("MaxLFOBlockSize", "-5");
    state.SetAttribute("parameterGain", "1e99");
    state.SetAttribute("parameterLatency", "-7");
    YXMLItem& trigger = state.GetOrAddSubItem("PreviousNextPresetController");
    trigger.SetAttribute("Controller", "5000");
    trigger.SetAttribute("Channel", "-1");
    plugin.Store({YStoreMode::Load, state});

    EXPECT_EQ(plugin.GetChannelMode(), YChannelMode::LeftAndRight) << "two channels are no surround";
    // A negative size counts like a missing one, while the controller below is cut to its nearest
    // limit: 5000 becomes 131, and channel -1 becomes 0.
    EXPECT_EQ(plugin.maxLFOBlockSize, 256);
    EXPECT_EQ(plugin.presetTrigger.controller, 131);
    EXPECT_EQ(plugin.presetTrigger.channel, 0);
    EXPECT_FLOAT_EQ(plugin.ProcessSteady(1, 64), 2.0f) << "the gain's maximum, without a ramp";
}

// A project from a machine with surround, saved on another one.
TEST(AdapterStorage, KeepsTheSurroundSettingsWhereThereIsNoSurround)
{
    TestAdapter plugin;
    YXMLItem state("state");
    state.SetAttribute("ChannelMode", "Surround");
    state.SetAttribute("SurroundChannelsEnable", "10111101");
    for (const char* mode : {"Surround", "Right"}) { // until the user chooses another one
        plugin.Store({YStoreMode::Load, state});
        plugin.settings.channelMode = ParseChannelMode(mode);
        // The item is emptied and written anew, so the second pass loads what the first one saved.
        state.Clear();
        plugin.Store({YStoreMode::Store, state});
        EXPECT_EQ(state.GetAttribute("ChannelMode"), mode);
        EXPECT_EQ(state.GetAttribute("SurroundChannelsEnable"), "10111101");
    }
    YXMLItem newState;
    TestAdapter().Store({YStoreMode::Store, newState});
    EXPECT_FALSE(newState.HasAttribute("SurroundChannelsEnable"));
    plugin.Store({YStoreMode::Load, newState});
    // Channel 1 was off in "10111101". A state that says nothing of the channels has to switch it
    // on again instead of leaving the last project's setting.
    EXPECT_TRUE(plugin.settings.surroundChannels[1]);
}

TEST(AdapterStorage, TellsTheHostOfTheValuesOfAPreset)
{
    TestAdapter source, target;
    source.SetParameter(source.FindParameterIndex("Tone - Gain"), 1, YParameterChange::Notify);
    YXMLItem preset;
    ASSERT_TRUE(source.StoreSettings({YStoreMode::Store, preset}));

    TestHost host(target);
    EXPECT_TRUE(target.LoadPreset(preset, nullptr));
    // The host gets the value in its range from 0 to 1, so the maximum arrives as 1 and not as a
    // gain of 2.
    EXPECT_EQ(host.values[target.FindParameterIndex("Tone - Gain")], 1);
    EXPECT_FALSE(host.wasCalledUnderLock);
}
