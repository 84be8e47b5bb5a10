/*
 * Checks the eight settings slots of the plugin: choosing them by call, A/B click or MIDI program
 * change, saving and loading them with the state, and blending the first four in a morph. Only one
 * slot is live at a time, so the tests select a slot, change the live settings and select again to
 * see what was kept. States pass between plugins as XML text. Some tests change slots from a
 * second thread or from inside a host callback, where a half-finished change would show.
 */
#include "tests/product/ProductTest.h"

#include "core/text/NumberText.h"
#include "io/Configuration.h"
#include "tests/AllocationCounter.h"

#include <functional>
#include <random>
#include <thread>

class PresetSlots : public ProductTest {
protected:
    // An editor that shows nothing.
    struct Editor : YEffectAdapterView {
        void Update(uint32_t) override { }
        void SetUpMeters(int32_t, double) override { }
        void FeedMeter(Meter, int32_t, double, int32_t) override { }
        void ResetMeters() override { }
    };

    // Gives the state as text, so that two states can be compared as strings and one plugin's
    // state can be loaded into another.
    static std::string Save(YCorvelleAudioEffectPlugin& plugin)
    {
        YXMLItem state("settings");
        plugin.Store({YStoreMode::Store, state});
        return ToXML(state);
    }
    static void Load(YCorvelleAudioEffectPlugin& plugin, const std::string& text)
    {
        YXMLItem state = Parse(text);
        plugin.Store({YStoreMode::Load, state});
    }
};

TEST_F(PresetSlots, KeepTheirSettingsWhileOthersAreLive)
{
    const auto plugin = MakePlugin();
    TestHost host(*plugin);
    const int32_t gain = plugin->FindParameterIndex("Output gain");
    plugin->SetParameter(gain, 0.25, YParameterChange::Notify);
    // Slot 0 keeps 0.25 while slot 2 comes up with its own 0.5, and the host must hear of the new
    // value too.
    plugin->SelectSlot(2);
    EXPECT_EQ(plugin->GetParameter(gain), 0.5) << "as every slot starts";
    EXPECT_EQ(host.values[gain], 0.5);
    EXPECT_FALSE(host.wasCalledUnderLock);

    plugin->CreateDefaultBands(6);
    // The click goes back to the slot that was live before, here from 2 to 0, and the next click
    // returns to 2. Slot 0 still has one band, as the six were made in slot 2.
    plugin->OnABClick();
    EXPECT_EQ(plugin->GetActiveSlot(), 0);
    EXPECT_EQ(plugin->GetParameter(gain), 0.25);
    EXPECT_EQ(plugin->GetBandCount(), 1);
    plugin->OnABClick();
    EXPECT_EQ(plugin->GetActiveSlot(), 2);
    EXPECT_EQ(plugin->GetBandCount(), 6);
}

TEST_F(PresetSlots, LeadToAnotherOneAfterAProjectCameWithThePreviousOne)
{
    const auto saving = MakePlugin();
    const std::string onA = Save(*saving);
    saving->SelectSlot(1);
    const std::string onB = Save(*saving);

    const auto plugin = MakePlugin();
    Load(*plugin, onB);
    // The loaded state has slot 1 live and slot 0 as the one before, so the clicks alternate from
    // 0 on.
    for (const int32_t slot : {0, 1, 0, 1}) {
        plugin->OnABClick();
        EXPECT_EQ(plugin->GetActiveSlot(), slot);
    }
    // This state was saved on slot 0 before any other had been chosen, yet a click must still lead
    // somewhere else, to slot 1.
    Load(*plugin, onA); // the slot before B
    plugin->OnABClick();
    EXPECT_EQ(plugin->GetActiveSlot(), 1);
}

TEST_F(PresetSlots, FollowProgramChangesWhileAnEditorShowsThem)
{
    const auto plugin = MakePlugin();
    const YMIDIMessage programChange{0xC0, 10, 0};
    // With no view set, the program change is ignored and slot 0 stays live.
    plugin->ProcessMIDIEvent(0, programChange);
    EXPECT_EQ(plugin->GetActiveSlot(), 0);
    Editor editor;
    plugin->SetView(&editor);
    // The event is due at sample 500, inside the block of 1024, so it takes effect while that
    // block is processed. Program 10 leads to slot 2, as 10 modulo 8 is 2.
    plugin->AddInputEvent({500, programChange});
    std::vector<float> left(1024), right(1024);
    float* const channels[kGroupStride] = {left.data(), right.data()};
    plugin->ProcessHostBlock(channels, channels, 1024, YOutputMode::Replace);
    EXPECT_EQ(plugin->GetActiveSlot(), 2);
    // The editor is destroyed before the plugin, so the plugin must let go of it first.
    plugin->SetView(nullptr);
}

// Hosts may stop their audio thread for a new latency, and MIDI comes on that very thread.
TEST_F(PresetSlots, TellTheirLatencyOnAnotherThreadThanThatOfTheProgramChange)
{
    struct Host : TestHost {
        using TestHost::TestHost;
        void ReportLatency() override
        {
            // The thread is noted before the base class handles the report, so it is there by the
            // time the test has waited for latencyReports.
            caller = std::this_thread::get_id();
            TestHost::ReportLatency();
        }
        std::thread::id caller;
    };
    const auto plugin = MakePlugin();
    // Slot 2 gets two bands with a linear-phase crossover, which has latency, so going there from
    // slot 0 makes a new latency to report.
    plugin->SelectSlot(2);
    plugin->CreateDefaultBands(2);
    plugin->ChooseCrossover(YBandCrossover::Kind::LinearPhase);
    plugin->SelectSlot(0);
    Host host(*plugin);
    Editor editor;
    plugin->SetView(&editor);
    plugin->ProcessMIDIEvent(0, {0xC0, 2, 0});
    // The report comes from another thread at some later time, so the test waits for it before
    // reading what the host noted.
    host.latencyReports.Lock(-1);
    EXPECT_NE(host.caller, std::this_thread::get_id());
    EXPECT_GT(host.latency, 0);
    plugin->SetView(nullptr);
}

TEST_F(PresetSlots, StandInTheStateBesideTheLiveSettings)
{
    const auto plugin = MakePlugin(), other = MakePlugin();
    for (int32_t slot = 0; slot < 8; ++slot) {
        plugin->SelectSlot(slot);
        // The slots get 1 to 6 bands, then 1 and 2, so slot 5 has the 6 that are checked at the
        // end.
        plugin->CreateDefaultBands(slot % 6 + 1);
    }
    plugin->SelectSlot(3);
    plugin->upsampling = 2;
    plugin->settings.highQualityUpsampling = false;
    plugin->settings.gainCompensation = true;

    const std::string saved = Save(*plugin);
    // The live slot is saved as the settings themselves, so it must not appear a second time as a
    // slot element.
    EXPECT_EQ(saved.find("<Preset3"), std::string::npos);
    Load(*other, saved);
    // Saving again must give the same text, which covers each stored value without naming it.
    EXPECT_EQ(Save(*other), saved);
    EXPECT_EQ(other->GetActiveSlot(), 3);
    EXPECT_EQ(other->GetUpsamplingFactor(), 2);
    other->SelectSlot(5);
    EXPECT_EQ(other->GetBandCount(), 6);
}

// Program changes come on the host's audio thread, whatever its other threads do.
TEST_F(PresetSlots, AreSavedWholeWhileTheyChange)
{
    const auto plugin = MakePlugin();
    for (int32_t slot = 0; slot < 8; ++slot) {
        plugin->SelectSlot(slot);
        plugin->CreateDefaultBands(6);
        // The gain tells which slot it belongs to: slot 5 has 6 dB. A saved index and gain that do
        // not differ by one come from two different slots.
        plugin->outputGain.asFloat.value = slot + 1;
    }
    for (int32_t slot = 0; slot < 16; ++slot) {
        std::atomic<bool> hasChanged = false;
        std::thread performer([&] {
            plugin->SelectSlot(slot % 8);
            hasChanged = true;
        });
        // Saves at least once and goes on until the other thread has changed the slot, so that
        // some saves may overlap the change.
        do {
            YXMLItem state("settings");
            plugin->Store({YStoreMode::Store, state});
            const int64_t saved = StringToInteger(state.GetAttribute("PresetIndex", ""));
            EXPECT_EQ(StringToInteger(state.GetAttribute("OutputGain", "")), saved + 1);
        } while (!hasChanged);
        // The thread uses locals of this round by reference, so it must end before they do.
        performer.join();
    }
}

TEST_F(PresetSlots, ChangeOnceALoadingStateIsThere)
{
    // Hears of the new latency in the middle of loading
    struct Host : TestHost {
        using TestHost::TestHost;
        void ReportLatency() override { onLatency(); }
        // Must be set before the plugin reports a latency, as calling an empty function throws.
        std::function<void()> onLatency;
    };
    const auto source = MakePlugin(), plugin = MakePlugin();
    for (const int32_t slot : {5, 2}) {
        source->SelectSlot(slot);
        source->CreateDefaultBands(slot);
    }
    source->upsampling = 2;
    Host host(*plugin);
    // The host chooses slot 5 while the state is still loading with slot 2 live. The choice must
    // win and find the loaded five bands, not what the slot held before.
    host.onLatency = [&] { plugin->SelectSlot(5); };
    Load(*plugin, Save(*source));
    // Without this, the selection of slot 2 below could be answered with slot 5 again.
    host.onLatency = [] {};
    EXPECT_EQ(plugin->GetActiveSlot(), 5);
    EXPECT_EQ(plugin->GetBandCount(), 5);
    plugin->SelectSlot(2);
    EXPECT_EQ(plugin->GetBandCount(), 2);
}

TEST_F(PresetSlots, TakeOldAndDamagedStates)
{
    const auto plugin = MakePlugin();
    plugin->SelectSlot(4);
    plugin->settings.highQualityUpsampling = false;
    // Slots run from 0 to 7, so 8 and -1 are ignored and slot 4 stays. The upsampling is limited
    // instead: 4000 becomes 16 and 0 becomes 1. A missing attribute gives its default, which is
    // why high quality comes back on.
    Load(*plugin, R"(<settings PresetIndex="8" upsampling="4000"/>)");
    EXPECT_EQ(plugin->GetActiveSlot(), 4);
    EXPECT_EQ(plugin->GetUpsamplingFactor(), 16);
    EXPECT_TRUE(plugin->settings.highQualityUpsampling);
    Load(*plugin, R"(<settings PresetIndex="-1" upsampling="0"/>)");
    EXPECT_EQ(plugin->GetActiveSlot(), 4);
    EXPECT_EQ(plugin->GetUpsamplingFactor(), 1);
}

TEST_F(PresetSlots, StartWithTheSettingsOfTheUser)
{
    const auto plugin = MakePlugin();
    plugin->CreateDefaultBands(3);
    plugin->SelectSlot(5);
    plugin->CreateDefaultBands(4);
    // Slot 5 is live here, so its four bands become the defaults, not the three of slot 0. A new
    // plugin has them in every slot tried, 0 and 7.
    StoreDefaultSettings(*plugin);

    const auto next = MakePlugin();
    EXPECT_EQ(next->GetActiveSlot(), 0);
    EXPECT_EQ(next->GetBandCount(), 4);
    next->SelectSlot(7);
    EXPECT_EQ(next->GetBandCount(), 4);
}

TEST_F(PresetSlots, AreBlendedByAMorph)
{
    const auto plugin = MakePlugin();
    TestHost host(*plugin);
    const int32_t gain = plugin->FindParameterIndex("Output gain");
    const double gains[] = {0.125, 0.25, 0.75, 0.875};
    for (int32_t slot = 0; slot < 4; ++slot) {
        plugin->SelectSlot(slot);
        plugin->SetParameter(gain, gains[slot], YParameterChange::Notify);
    }
    EXPECT_EQ(plugin->BeginMorph(), 3);
    EXPECT_NEAR(plugin->GetParameter(gain), gains[3], 1e-5);
    for (const int32_t slot : {3, 2, 1, 0}) {
        // The slots are the corners of a square: the first coordinate is slot % 2 and the second
        // slot / 2, so slot 2 lies at (0, 1) and slot 3 at (1, 1).
        plugin->ApplyMorph(slot % 2, slot / 2);
        EXPECT_NEAR(plugin->GetParameter(gain), gains[slot], 1e-5);
    }
    EXPECT_NEAR(host.values[gain], gains[0], 1e-5);
    // Restore brings back the settings from before the morph, 0.875, though the last position was
    // the corner of slot 0.
    plugin->EndMorph(YMorphEnd::Restore);
    EXPECT_NEAR(plugin->GetParameter(gain), gains[3], 1e-5);
    EXPECT_NEAR(host.values[gain], gains[3], 1e-5);

    plugin->BeginMorph();
    // Halfway between slots 0 and 1 the gain is (0.125 + 0.25) / 2 = 0.1875, which then goes to
    // the fifth slot, index 4.
    plugin->ApplyMorph(0.5, 0);
    plugin->EndMorph(YMorphEnd::KeepAsSlotE);
    EXPECT_EQ(plugin->GetActiveSlot(), 4);
    EXPECT_NEAR(plugin->GetParameter(gain), 0.1875, 1e-5);

    const std::string state = Save(*plugin);
    plugin->SelectSlot(3);
    EXPECT_NEAR(plugin->GetParameter(gain), gains[3], 1e-5) << "the corner is as it was";
    plugin->BeginMorph();
    plugin->SelectSlot(0);
    EXPECT_EQ(plugin->GetActiveSlot(), 3) << "until the morph ends";
    Load(*plugin, state);
    // After the load the morph must have no more effect: this position would give 0.125, and
    // Restore would give 0.875.
    plugin->ApplyMorph(0, 0);
    plugin->EndMorph(YMorphEnd::Restore);
    EXPECT_NEAR(plugin->GetParameter(gain), 0.1875, 1e-5) << "what the host has loaded stays";

    YXMLItem preset("preset");
    ASSERT_TRUE(plugin->StoreSettings({YStoreMode::Store, preset}));
    plugin->SelectSlot(2);
    plugin->BeginMorph();
    plugin->LoadPreset(preset, nullptr);
    plugin->ApplyMorph(0, 0);
    plugin->EndMorph(YMorphEnd::Restore);
    EXPECT_NEAR(plugin->GetParameter(gain), 0.1875, 1e-5) << "so does a preset that MIDI has chosen";
}

TEST_F(PresetSlots, EachCornerOfAMorphGivesAllOfItsSlotThoughBandsAreLinked)
{
    const auto plugin = MakePlugin();
    const auto getValues = [&] {
        std::vector<double> values;
        for (int32_t i = 0; i < plugin->GetTotalParameterCount(); ++i) {
            values.push_back(plugin->GetParameter(i));
        }
        return values;
    };
    std::mt19937 random(20);
    std::vector<double> corners[4];
    for (int32_t slot = 0; slot < 4; ++slot) {
        plugin->SelectSlot(slot);
        plugin->CreateDefaultBands(3);
        for (int32_t i = 0; i < plugin->GetTotalParameterCount(); ++i) {
            if (plugin->GetParameterID(i).FindNoCase("Band ") == 0) {
                plugin->SetParameter(
                    i, std::uniform_real_distribution(0.0, 1.0)(random), YParameterChange::Silent);
            }
        }
        plugin->link = true;
    }
    // The corners are read back after selecting each slot, not taken from the random numbers, so
    // they hold what the plugin really made of them.
    for (int32_t slot = 0; slot < 4; ++slot) {
        plugin->SelectSlot(slot);
        corners[slot] = getValues();
    }
    ASSERT_TRUE(plugin->link);

    plugin->BeginMorph();
    for (const int32_t slot : {0, 2, 1, 3}) {
        // The first move may allocate. The second is almost the same position and is counted, as
        // moves during a running morph must do without new memory.
        plugin->ApplyMorph(0.3, 0.6);
        const AllocationCounter allocations;
        plugin->ApplyMorph(0.3001, 0.6);
        EXPECT_EQ(allocations.GetCount(), 0) << "while no harmonizer needs other buffers";
        // With linked bands each one must still reach its own values, so every parameter is
        // compared with that of the slot at this corner.
        plugin->ApplyMorph(slot % 2, slot / 2);
        const std::vector<double> values = getValues();
        for (int32_t i = 0; i < std::ssize(values); ++i) {
            ASSERT_NEAR(values[i], corners[slot][i], 2e-5) << ToStd(plugin->GetParameterID(i));
        }
    }
}
