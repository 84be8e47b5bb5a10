/*
 * Tests what an audio plug-in does between its host, its parameters and its editor, mostly with
 * TestPlugin as the subject. The helpers record calls: TestHost what reaches the host, TestAdapter
 * what reaches the parameters, and TestWindowSystem that work was posted for the GUI thread.
 * Latency reports and editor updates may come from another thread, so those tests wait on a
 * semaphore before they look at the results. The fixture gives each test a fresh folder, module
 * and host.
 */
#include "tests/ScratchFolder.h"
#include "tests/TextPrinting.h"
#include "tests/plugin/TestPlugin.h"

#include "io/Configuration.h"
#include "io/module/Module.h"
#include "plugin/YAudioPluginAdapter.h"
#include "plugin/YWindowSystemLink.h"

namespace {

// Notes what the plug-in tells the host.
class TestHost : public YAudioPluginAdapter {
public:
    void SendAutomation(int32_t index, double value) override { automation.push_back({index, value}); }
    void SendBypassAutomation(bool) override { }
    void GenerateMIDIEvent(int32_t offset, const YMIDIMessage& message) override
    {
        midi.push_back({offset, message.status, message.data1, message.data2});
    }
    void ReportLatency() override
    {
        ++latencyReports;
        // Unlocks after counting, so a test that wakes up here already sees the new count.
        reported.Unlock();
    }
    bool ChangeEditorSize(const YEditorSize&) override { return false; }

    // Uses up one report for each call. A report that came before the call also counts, so nothing
    // is missed between the trigger and the wait.
    bool HearsOfLatency() { return reported.Lock(20'000) == 0; } // only a fault takes so long

    std::vector<std::pair<int, double>> automation;
    std::vector<std::array<int, 4>> midi;
    std::atomic<int> latencyReports = 0;
    YSemaphore reported;
};

// Some parameters that remember what was done to them.
class TestAdapter : public YAudioPlugin::AutomationAdapter {
public:
    TestAdapter(int32_t parameterCount, const char* parameterName, int32_t key = 0)
        : parameterName(parameterName)
    {
        count = parameterCount;
        // Decides the place among the other adapters when the plug-in sorts them.
        orderKey = key;
        values.resize(parameterCount);
    }

    void SetParameter(int32_t index, double value, YParameterChange) override
    {
        lastIndex = index;
        // Throws for an index out of range, by which time lastIndex has already changed.
        values.at(index) = value;
    }
    double GetParameter(int32_t index) const override { return values.at(index); }
    YString GetParameterName(int32_t) const override { return parameterName; }
    void UpdateGUI() override { ++updates; }

    const char* parameterName;
    std::vector<double> values;
    int lastIndex = -1;
    int updates = 0;
};

// Lets a test wait until a thread has told of posted work.
class TestWindowSystem : public YWindowSystemLink {
public:
    // Registers itself in a global pointer, so there can be one at a time, and threads that post
    // work must have stopped before it is destroyed.
    TestWindowSystem() { WindowSystemLink = this; }
    ~TestWindowSystem() { WindowSystemLink = nullptr; }

    void SetWorkPending() override { pending.Unlock(); }
    void RunPostedWork()
    {
        // Waits without a limit for SetWorkPending, then runs the queued events on the calling
        // thread, which so takes the part of the GUI thread.
        pending.Lock(-1);
        GlobalEventProcessor.ExecuteEvents();
    }

private:
    YSemaphore pending;
};

} // namespace

class YAudioPluginTest : public testing::Test {
protected:
    // Members are destroyed in reverse order, so the folder is still there while the module goes
    // down.
    const ScratchFolder folder;
    const YModuleHold module;
    TestHost host;
};

TEST_F(YAudioPluginTest, CountsChannelsInGroups)
{
    struct Counts {
        int inputs, outputs, processedInputs, processedOutputs;
        bool operator==(const Counts&) const = default;
    };
    using Mode = YChannelMode;
    // With -1 the host sets no limit and the layout decides. The stereo modes use 2 channels even
    // of a group of 8. Left and Stereo process one channel of the two, except that Stereo without
    // an input processes both outputs. In surround, two channels are switched off below: 8 leave 6
    // to process, and a host limit of 6 leaves 4.
    static constexpr struct {
        int groupSize, inputGroups;
        Mode mode;
        int hostChannels;
        Counts expected;
    } cases[] = {
        {2, 1, Mode::LeftAndRight, -1, {2, 2, 2, 2}},
        {2, 0, Mode::LeftAndRight, -1, {0, 2, 0, 2}},
        {2, 1, Mode::LeftAndRight, 1, {1, 1, 1, 1}},
        {2, 1, Mode::Left, -1, {2, 2, 1, 1}},
        {2, 1, Mode::Stereo, -1, {2, 2, 1, 1}},
        {2, 0, Mode::Stereo, -1, {0, 2, 0, 2}},
        {8, 1, Mode::LeftAndRight, -1, {2, 2, 2, 2}},
        {8, 1, Mode::Surround, -1, {8, 8, 6, 6}},
        {8, 1, Mode::Surround, 6, {6, 6, 4, 4}},
    };
    for (const auto& each : cases) {
        TestPlugin plugin({.groupSize = each.groupSize, .inputGroups = each.inputGroups});
        plugin.settings.channelMode = each.mode;
        plugin.settings.surroundChannels[1] = false;
        plugin.settings.surroundChannels[3] = false;
        plugin.SetHostChannelsPerGroup(each.hostChannels, each.hostChannels);
        plugin.InitProcessing();
        const Counts counts{plugin.GetInputChannelCount(), plugin.GetOutputChannelCount(),
            plugin.GetProcessingInputChannelCount(), plugin.GetProcessingOutputChannelCount()};
        EXPECT_EQ(counts, each.expected) << ToStd(GetChannelModeName(each.mode)) << each.groupSize;
        EXPECT_EQ(plugin.GetInputGroupCount(), each.inputGroups);
    }
}

TEST_F(YAudioPluginTest, TellsTheHostOfItsLatencyOnce)
{
    TestPlugin plugin({.latency = 1000});
    plugin.SetHostAdapter(&host);
    plugin.InitProcessing();
    // The same latency again must not lead to a second report.
    plugin.InitProcessing();
    EXPECT_EQ(host.latencyReports, 1);
    EXPECT_EQ(plugin.ComputeLatency(), 1000);

    EXPECT_EQ(plugin.SetHostSampleRate(192000), 192000);
    plugin.SetUpsamplingFactor(2);
    EXPECT_EQ(plugin.hostTime.sampleRate, 384000);
    // The 1000 samples count at the doubled rate, which makes 500 of the host's; the 3072 come on
    // top with the upsampling. The new sample rate and the upsampling together add just one
    // report.
    EXPECT_EQ(plugin.ComputeLatency(), 500 + 3072);
    EXPECT_EQ(host.latencyReports, 2);
}

TEST_F(YAudioPluginTest, FollowsALatencyThatChangesOnTheWay)
{
    TestPlugin plugin;
    plugin.SetHostAdapter(&host);
    plugin.InitProcessing();
    plugin.StartAutomationUpdates();
    float sound[64] = {};
    // Both channels share one buffer and are processed in place, which does no harm as it holds
    // silence.
    float* const channels[] = {sound, sound};
    // Set without another InitProcessing, so it is up to the next block to notice the change.
    plugin.latency = 200;
    plugin.ProcessHostBlock(channels, channels, 64, YOutputMode::Replace);
    ASSERT_TRUE(host.HearsOfLatency());
    EXPECT_EQ(plugin.ComputeLatency(), 200);

    plugin.SetUpsamplingFactor(2);
    ASSERT_TRUE(host.HearsOfLatency());
    plugin.settings.highQualityUpsampling = false;
    plugin.ProcessHostBlock(channels, channels, 64, YOutputMode::Replace);
    ASSERT_TRUE(host.HearsOfLatency());
    // 200 samples at twice the rate are 100 of the host's, and without the high quality nothing
    // comes on top. The three reports belong to the new latency, the upsampling and the change of
    // quality.
    EXPECT_EQ(plugin.ComputeLatency(), 100);
    EXPECT_EQ(host.latencyReports, 3);
}

TEST_F(YAudioPluginTest, TellsANewLatencyBetweenBlocksThatComeBackToBack)
{
    TestPlugin plugin;
    plugin.SetHostAdapter(&host);
    plugin.InitProcessing();
    plugin.StartAutomationUpdates();
    // Blocks fill all the time there is, as in an export.
    plugin.onBlock = [this] { host.reported.Lock(20); };
    plugin.latency = 200;
    float sound[64] = {};
    float* const channels[] = {sound, sound};
    // The hook waits on the host's semaphore inside each block, so a report has to get through
    // while blocks are being processed. The loop ends with the first report, or gives up after 250
    // blocks.
    for (int block = 0; block < 250 && host.latencyReports == 0; ++block) {
        ASSERT_NO_THROW(plugin.ProcessHostBlock(channels, channels, 64, YOutputMode::Replace));
    }
    EXPECT_EQ(host.latencyReports, 1);
}

TEST_F(YAudioPluginTest, HasATailAsLongAsThatOfItsParts)
{
    class TailPlugin : public TestPlugin {
    public:
        int32_t GetTailSize() const override { return tail; }
        int32_t tail = 1000;
    } plugin;
    EXPECT_EQ(plugin.GetHostTailSize(), 1000);
    plugin.SetUpsamplingFactor(2);
    // The 1000 samples are 500 at the host's rate, and 16384 are added with the upsampling. A tail
    // of -1 contributes nothing of its own, which leaves 16383.
    EXPECT_EQ(plugin.GetHostTailSize(), 16884);
    plugin.tail = -1;
    EXPECT_EQ(plugin.GetHostTailSize(), 16383);
}

// Whose own release may have come while the plug-in was off.
TEST_F(YAudioPluginTest, StartsWithTheKeysAndThePedalUp)
{
    class Listener : public YMIDIProcessorBase {
    public:
        void ProcessNote(const YMIDINoteEvent& event) override { last = event; }
        YMIDINoteEvent last;
    } listener;
    TestPlugin plugin;
    plugin.AddChild(listener);
    // Presses and releases a key with the end of a block in between, then returns the count of
    // notes still sounding: 1 if the pedal holds the note, 0 if not.
    const auto play = [&] {
        plugin.ProcessMIDIEvent(0, {0x90, 60, 100});
        plugin.FinishBlock();
        plugin.ProcessMIDIEvent(0, {0x80, 60, 0});
        return listener.last.noteCount;
    };
    plugin.ProcessMIDIEvent(0, {0xB0, YMIDIProcessor::kSustainController, 127});
    EXPECT_EQ(play(), 1) << "the pedal holds it";
    // Has to lift the pedal and tell the listeners that the held note is over. The second play
    // shows that the pedal stays up afterwards.
    plugin.Activate();
    EXPECT_EQ(listener.last.noteCount, 0);
    EXPECT_EQ(play(), 0);
}

TEST_F(YAudioPluginTest, SendsMIDIToTheHost)
{
    TestPlugin plugin;
    // There is no host yet, so this note is dropped and must not turn up once one is set.
    plugin.GenerateNoteEvent(0, 3, 60, 0.5, true);
    plugin.SetHostAdapter(&host);
    plugin.GenerateNoteEvent(7, 3, 60, 0.5, true);
    ASSERT_EQ(host.midi.size(), 1u);
    // 0x90 is a note-on, and channel 3 makes it 0x93. The velocity is 0.5 * 127 = 63.5, cut to 63.
    EXPECT_EQ(host.midi[0], (std::array{7, 0x93, 60, 63}));
}

TEST_F(YAudioPluginTest, FindsTheAdapterOfAParameter)
{
    // Added by reference below, so the plug-in doesn't own it. It is declared first to outlive the
    // plug-in, which clears its adapters when destroyed.
    TestAdapter kept(15, "Gain");
    TestPlugin plugin;
    plugin.ClearAutomationAdapters();
    kept.prefix = "Band 1";
    TestAdapter& first =
        static_cast<TestAdapter&>(plugin.AddAutomationAdapter(std::make_unique<TestAdapter>(10, "Bypass")));
    plugin.AddAutomationAdapter(kept);
    TestAdapter& last =
        static_cast<TestAdapter&>(plugin.AddAutomationAdapter(std::make_unique<TestAdapter>(5, "Pan")));
    // Set before the index is rebuilt. The adapters then cover 0 to 9, 10 to 24 and 25 to 29, and
    // GetParameterCount leaves out the last, temporary five.
    last.temporary = true;
    plugin.RebuildParameterIndex();
    EXPECT_EQ(plugin.GetParameterCount(), 25);
    EXPECT_EQ(plugin.GetTotalParameterCount(), 30);

    plugin.SetParameter(12, 0.5, YParameterChange::Notify);
    // Each adapter gets an index of its own: 12 - 10 = 2 here, and 29 - 25 = 4 below.
    EXPECT_EQ(kept.lastIndex, 2);
    plugin.SetParameter(29, 0.5, YParameterChange::Notify);
    EXPECT_EQ(last.lastIndex, 4);
    // An index below zero belongs to no adapter, so the first one must not see it.
    plugin.SetParameter(-1, 1, YParameterChange::Notify);
    EXPECT_EQ(first.lastIndex, -1);
    plugin.SetParameter(99, 1, YParameterChange::Notify); // the adapter throws
    EXPECT_EQ(plugin.GetParameter(99), 0);
    EXPECT_EQ(plugin.GetParameterDefaultValue(-1), 0.5);
    EXPECT_EQ(plugin.GetParameterID(12), "Band 1 - Gain");

    // A difference of 5e-8 counts as no change, while 2e-7 is passed on.
    plugin.SetParameterIfChanged(12, 0.5 + 5e-8, YParameterChange::Notify);
    EXPECT_EQ(plugin.GetParameter(12), 0.5);
    plugin.SetParameterIfChanged(12, 0.5 + 2e-7, YParameterChange::Notify);
    EXPECT_NE(plugin.GetParameter(12), 0.5);

    plugin.SetHostAdapter(&host);
    kept.SendAutomationValueWithChange(1, 0);
    // Parameter 1 of this adapter is 10 + 1 = 11 for the host. Its value is 0 already, so a
    // slightly different 1e-10 goes first to make the 0 arrive as a change.
    EXPECT_EQ(host.automation, (std::vector<std::pair<int, double>>{{11, 1e-10}, {11, 0}}));
    host.automation.clear();
    plugin.SendAllAutomation();
    EXPECT_EQ(host.automation.size(), 25u) << "without those that are hidden";

    YStringList excluded;
    excluded.Add("Bypass");
    excluded.Add("Pa");
    for (int i = 0; i < 50; ++i) {
        const int picked = plugin.PickRandomParameter(excluded);
        // Bypass has 0 to 9, so a pick must lie in 10 to 24. Once Gain is excluded too, nothing is
        // left and the answer is -1.
        EXPECT_TRUE(picked >= 10 && picked < 25) << picked;
    }
    excluded.Add("Gain");
    EXPECT_EQ(plugin.PickRandomParameter(excluded), -1);

    plugin.RemoveTemporaryAutomationAdapters();
    plugin.RebuildParameterIndex();
    EXPECT_EQ(plugin.GetTotalParameterCount(), 25);
}

TEST_F(YAudioPluginTest, DrawsParametersAnewOrMovesThemAround)
{
    TestAdapter adapter(100, "Gain");
    // A full amount draws over the whole range, so 100 values practically must spread over more
    // than half of it. The smaller amount below moves each value by at most 0.1 and keeps it
    // within 0 to 1.
    adapter.Randomize(1);
    const std::vector<double> drawn = adapter.values;
    const auto [lowest, highest] = std::minmax_element(drawn.begin(), drawn.end());
    EXPECT_GT(*highest - *lowest, 0.5);

    adapter.Randomize(0.1);
    EXPECT_NE(adapter.values, drawn);
    for (size_t i = 0; i < drawn.size(); ++i) {
        EXPECT_NEAR(adapter.values[i], drawn[i], 0.1);
        EXPECT_TRUE(adapter.values[i] >= 0 && adapter.values[i] <= 1);
    }
}

TEST_F(YAudioPluginTest, ShowsHostsTheParametersInOrder)
{
    TestPlugin plugin;
    plugin.ClearAutomationAdapters();
    for (const auto& [name, key] : {std::pair("A", 11), {"B", 0}, {"C", 11}, {"D", 0}}) {
        plugin.AddAutomationAdapter(std::make_unique<TestAdapter>(1, name, key));
    }
    const auto names = [&] {
        // A change of sortsAdapters shows only after the index is rebuilt.
        plugin.RebuildParameterIndex();
        std::string names;
        for (int i = 0; i < plugin.GetParameterCount(); ++i) {
            names += ToStd(plugin.GetParameterName(i));
        }
        return names;
    };
    plugin.sortsAdapters = false;
    EXPECT_EQ(names(), "ABCD");
    plugin.sortsAdapters = true;
    // The lower key goes first, and equal keys keep the order in which they were added: B and D
    // with 0, then A and C with 11.
    EXPECT_EQ(names(), "BDAC");
}

TEST_F(YAudioPluginTest, UpdatesTheEditorOnTheGUIThread)
{
    class ShownPlugin : public TestPlugin {
    public:
        void UpdateEditor() override { ++updates; }
        int updates = 0;
    };
    TestAdapter adapter(1, "Gain");
    ShownPlugin plugin;
    plugin.AddAutomationAdapter(adapter);
    plugin.RebuildParameterIndex();
    plugin.StartAutomationUpdates();
    // A second start has to be harmless.
    plugin.StartAutomationUpdates();
    YStoreDocument state(YStoreMode::Load, "settings");
    plugin.Store(state);
    GlobalEventProcessor.ExecuteEvents();
    EXPECT_EQ(plugin.updates, 0) << "there are no windows";

    TestWindowSystem windows;
    for (int i = 0; i < 3; ++i) {
        // Three requests in a row are merged into a single update.
        plugin.RequestAutomationUpdate(adapter);
    }
    // The posted work may be something else than the awaited update, so this waits again until the
    // update has come.
    while (adapter.updates == 0) {
        windows.RunPostedWork();
    }
    EXPECT_EQ(adapter.updates, 1);

    plugin.Store(state);
    EXPECT_EQ(plugin.updates, 0) << "never on the loading thread";
    while (plugin.updates == 0) {
        windows.RunPostedWork();
    }
    plugin.ClearAutomationAdapters(); // stops the thread before the window system goes
}

TEST_F(YAudioPluginTest, StartsWithTheSettingsThatTheUserStored)
{
    TestPlugin plugin;
    EXPECT_FALSE(plugin.LoadDefaultSettings());
    // The compact name leaves out the space of Test Gain.
    EXPECT_EQ(plugin.GetCompactName(), "TestGain");
    plugin.gain = 0.125;
    StoreDefaultSettings(plugin);
    // Moves the gain away from the stored value, so the 0.125 at the end can only come from
    // loading. Until something was stored, LoadDefaultSettings answered false.
    plugin.gain = 1;
    EXPECT_TRUE(plugin.LoadDefaultSettings());
    EXPECT_EQ(plugin.gain, 0.125);
}
