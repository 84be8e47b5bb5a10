/*
 * Drives a whole adapter around a small test effect and checks what comes out of its processing:
 * the size of the parts a block is cut into, latency reports, allocations, preset triggers, random
 * settings and ramps. A parameter set from the test is followed by a processed block, whose output
 * shows the effect's gain. TestHost and the view in the last test stand on the other side and
 * record or interrupt what the adapter does.
 */
#include "tests/AllocationCounter.h"
#include "tests/TextPrinting.h"
#include "tests/adapter/TestEffect.h"
#include "tests/adapter/TestHost.h"
#include "tests/presets/LibraryFolder.h"

#include "plugin/YWindowSystemLink.h"

#include <functional>

TEST(AdapterProcessing, CutsBlocksOnlyWhileSomethingModulates)
{
    TestAdapter plugin;
    plugin.ProcessSteady(1, 1000);
    // The effect keeps the largest block it was given, so each step sets it back to 0 first.
    EXPECT_EQ(plugin.GetTestEffect().largestBlock, 1000);

    plugin.GetTestEffect().largestBlock = 0;
    plugin.modulators[3].enabled.asSwitch.value = true;
    plugin.ProcessSteady(1, 1000);
    // An adapter starts with a limit of 32, so 1000 samples come as 31 parts of 32 and one of 8.
    EXPECT_EQ(plugin.GetTestEffect().largestBlock, 32);

    plugin.GetTestEffect().largestBlock = 0;
    plugin.maxLFOBlockSize = 200;
    plugin.ProcessSteady(1, 1000);
    EXPECT_EQ(plugin.GetTestEffect().largestBlock, 200);

    plugin.GetTestEffect().largestBlock = 0;
    // The common switch outweighs the modulator's own, which is still on from above.
    plugin.modulatorsEnabled = false;
    plugin.ProcessSteady(1, 1000);
    EXPECT_EQ(plugin.GetTestEffect().largestBlock, 1000);
}

TEST(AdapterProcessing, TellsTheHostOfTheLatencyWithoutHoldingLocks)
{
    TestAdapter plugin;
    TestHost host(plugin);
    plugin.GetTestEffect().descriptors[TestEffect::Latency].SetInteger(100);
    plugin.InitProcessing();
    EXPECT_EQ(host.latency, 100);

    YXMLItem state;
    state.SetAttribute("parameterLatency", "300");
    plugin.Store({YStoreMode::Load, state});
    // Loading a state is enough to report a changed latency; no InitProcessing follows here.
    EXPECT_EQ(host.latency, 300);

    host.latency = 0; // as if it had missed it
    plugin.InitProcessing();
    EXPECT_EQ(host.latency, 0) << "hosts may stop for each report";
    plugin.ResetProcessing();
    EXPECT_EQ(host.latency, 300) << "the user asked for it";

    // Random settings are one more way for the plug-in to call its host; the flag covers all calls
    // since the host was made.
    plugin.GenerateRandomSettings(0.5);
    EXPECT_FALSE(host.wasCalledUnderLock);
}

TEST(AdapterProcessing, AllocatesNothingOnceItRuns)
{
    TestAdapter plugin;
    std::vector<float> samples(512, 0.5f);
    float* channels[kGroupStride] = {samples.data(), samples.data()};
    const auto process = [&] { plugin.ProcessHostBlock(channels, channels, 512, YOutputMode::Replace); };
    // The first block may allocate what later ones reuse, so it runs before the counter starts, as
    // does the search for the parameter by its name.
    process();

    const int32_t gain = plugin.FindParameterIndex("Tone - Gain");
    const AllocationCounter allocations;
    // New values between the blocks make the gain move, so the counted part includes parameter
    // changes and not just steady sound.
    for (const double value : {0.25, 0.5, 0.75}) {
        plugin.SetParameter(gain, value, YParameterChange::Notify);
        process();
    }
    EXPECT_EQ(allocations.GetCount(), 0);
}

TEST(AdapterProcessing, StepsToTheNextPresetEachTimeTheHostPressesTheTrigger)
{
    const LibraryFolder folder;
    folder.Write("Testpresets.xml",
        R"(<r><preset parameterGain="0.25"/><preset parameterGain="0.5"/><preset parameterGain="0.75"/></r>)");
    TestAdapter plugin;
    plugin.settingsPresets = std::make_unique<YPresetManager>("Test", plugin, plugin.currentPresetIndex);

    const int32_t next = plugin.FindParameterIndex("Preset trigger - next");
    const int32_t previous = plugin.FindParameterIndex("Preset trigger - previous");
    struct Case {
        int32_t trigger;
        double value;
        int32_t preset;
    };
    // A press is a rise from a released trigger: 0.7 steps from preset 0 to 1, 0.9 is the same
    // press still held, 0.5 releases it, and 0.8 steps on to 2. The other trigger has a state of
    // its own and steps back to 1.
    for (const Case& step : std::initializer_list<Case>{
             {next, 0.7, 1}, {next, 0.9, 1}, {next, 0.5, 1}, {next, 0.8, 2}, {previous, 1, 1}}) {
        plugin.SetParameter(step.trigger, step.value, YParameterChange::Notify);
        plugin.ProcessSteady(1, 64);
        EXPECT_EQ(plugin.currentPresetIndex, step.preset);
        // The block before has taken in the press, and this one has to sound like the new preset:
        // preset 1 stores a gain of 0.5, which is 0.25 times 2.
        EXPECT_FLOAT_EQ(plugin.ProcessSteady(1, 64), 0.25f * (step.preset + 1));
    }

    // An export does not wait until the windows' thread comes to it.
    struct BusyWindowSystem : YWindowSystemLink {
        BusyWindowSystem() { WindowSystemLink = this; }
        ~BusyWindowSystem() { WindowSystemLink = nullptr; }
        // Being told of work and doing nothing stands for a thread that does not get to it, so the
        // step has to happen without its help.
        void SetWorkPending() override { }
    } windows;
    plugin.rendersOffline = true;
    // The trigger was left at 0.8 by the table above, so it must be released before another press
    // can count.
    plugin.SetParameter(next, 0, YParameterChange::Notify);
    plugin.ProcessSteady(1, 64);
    plugin.SetParameter(next, 1, YParameterChange::Notify);
    plugin.ProcessSteady(1, 64);
    EXPECT_EQ(plugin.currentPresetIndex, 2);
}

// Some save the values of all parameters beside the state, and set them after it.
TEST(AdapterProcessing, TakesATriggerThatTheHostGivesBackAfterALoadForNoPress)
{
    const LibraryFolder folder;
    folder.Write("Testpresets.xml", "<r><preset/><preset/><preset/></r>");
    TestAdapter saved;
    const int32_t next = saved.FindParameterIndex("Preset trigger - next");
    const auto press = [next](TestAdapter& plugin, double value) {
        plugin.SetParameterIfChanged(next, value, YParameterChange::Notify);
        plugin.ProcessSteady(1, 64);
    };
    YXMLItem early("state"), state("state");
    saved.Store({YStoreMode::Store, early}); // as versions that did not store the trigger
    press(saved, 1);
    saved.Store({YStoreMode::Store, state});

    // One state was taken before the press and one while the trigger was down. In both cases the 1
    // that the host sets after the load must leave the preset at 0, and a release with a new press
    // must still work.
    for (YXMLItem* loaded : {&early, &state}) {
        TestAdapter plugin;
        plugin.settingsPresets = std::make_unique<YPresetManager>("Test", plugin, plugin.currentPresetIndex);
        plugin.ProcessSteady(1, 64);
        plugin.Store({YStoreMode::Load, *loaded});
        if (loaded == &state) {
            plugin.ProcessSteady(1, 64); // the host may be late then
        }
        press(plugin, 1);
        EXPECT_EQ(plugin.currentPresetIndex, 0);
        press(plugin, 0);
        press(plugin, 1);
        EXPECT_EQ(plugin.currentPresetIndex, 1);
    }
}

TEST(AdapterRandomization, KeepsToWhatMayChange)
{
    TestAdapter plugin;
    YParameterDescriptor* const descriptors = plugin.GetTestEffect().descriptors;
    plugin.modulatorsEnabled = false; // they get targets of their own
    plugin.ProcessSteady(1, 64);
    bool hasMoved = false;
    for (int round = 0; round < 20; ++round) {
        plugin.GenerateRandomSettings(1);
        const double gain = descriptors[TestEffect::Gain].GetFloat();
        // A single round could happen to land on 1, so the test asks for a change in at least one
        // of the twenty.
        hasMoved |= gain != 1;
        EXPECT_TRUE(gain >= 0 && gain <= 2);
        EXPECT_EQ(descriptors[TestEffect::Latency].GetInteger(), 0) << "not randomisable";
        EXPECT_FLOAT_EQ(plugin.ProcessSteady(1, 64), static_cast<float>(gain)) << "without a ramp";
    }
    EXPECT_TRUE(hasMoved);
}

TEST(AdapterProcessing, LetsAValueThatIsSetDuringARampWin)
{
    // The meters are fed in each part of a block.
    struct Intruder : YEffectAdapterView {
        void Update(uint32_t) override { }
        void SetUpMeters(int32_t, double) override { }
        void ResetMeters() override { }
        void FeedMeter(Meter, int32_t, double, int32_t) override
        {
            // Exactly the tenth call acts, so the value is set once, from within the processing of
            // a block.
            if (++calls == 10) {
                action();
            }
        }
        std::function<void()> action;
        int calls = 0;
    };
    for (const char* name : {"Tone - Gain", "LFO 1 - Shape - Smoothness"}) {
        // The view is declared before the plug-in and so outlives it.
        Intruder intruder;
        TestAdapter plugin;
        const int32_t index = plugin.FindParameterIndex(name);
        // Lets the first value settle, so that the step to 1 afterwards starts a ramp of its own.
        plugin.ProcessSteady(1, 512);
        plugin.SetParameter(index, 1, YParameterChange::Notify);
        intruder.action = [&] { plugin.SetParameter(index, 0.25, YParameterChange::Notify); };
        plugin.SetView(&intruder);
        plugin.ProcessSteady(1, 512);
        EXPECT_EQ(plugin.GetParameter(index), 0.25) << name;
        // The gain runs from 0 to 2, so 0.25 of its range is 0.5. The other parameter leaves the
        // gain at 1.
        EXPECT_FLOAT_EQ(plugin.ProcessSteady(1, 512), name[0] == 'T' ? 0.5f : 1.0f) << name;
    }
}
