/*
 * Runs two plug-in instances, a harmonizer and a multiband adapter around the same effect, under
 * four threads. Each instance has an audio thread that calls Play; one more thread calls UseAsHost
 * on both in turn, and the test's own thread calls Edit on both as their user. The audio threads
 * go on until the other two have done their rounds. Values are derived from the round number, so
 * the work of a round is the same in each run and just the timing differs.
 */
#include "adapter/multiband/YMultiBandAdapter.h"
#include "adapter/multiparameters/MultiParameterBanks.h"
#include "adapter/multiparameters/MultiParameterOrder.h"
#include "core/Globals.h"
#include "core/YException.h"
#include "effect/YPitchAudioEffectPlugin.h"
#include "plugin/YAudioPluginAdapter.h"
#include "plugin/YEditWatch.h"
#include "plugin/YWindowSystemLink.h"
#include "tests/ScratchFolder.h"
#include "tests/adapter/TestEffect.h"

#include <array>
#include <cmath>
#include <thread>

// All threads of a host at once. What they do has no result to look at: it must neither stand still nor,
// under the thread sanitizer (preset `threads`), race. The variable STRESS_ROUNDS makes it last longer.

namespace {

// The rounds are shared by two instances, so 8 means four for each. A text that is no number gives
// 0, and then neither host nor user does anything.
int32_t GetRounds()
{
    const char* const rounds = std::getenv("STRESS_ROUNDS");
    return rounds ? std::atoi(rounds) : 8;
}

// A host that has a lock of its own, as many have: it calls the plug-in with it, and takes it when the
// plug-in calls. Only the audio thread does without. So whoever calls the host while it holds a lock stands
// still soon.
class LockingHost : public YAudioPluginAdapter {
public:
    explicit LockingHost(YAudioPlugin& plugin)
        : plugin(plugin)
    {
        plugin.SetHostAdapter(this);
    }
    // The plug-in outlives its host here and must not keep a pointer to it.
    ~LockingHost() { plugin.SetHostAdapter(nullptr); }

    void SendAutomation(int32_t index, double) override
    {
        // The audio thread passes no lock and the guard then holds none. The call back into the
        // plug-in shows whether the caller still held a lock that this needs.
        const YLockGuard guard(isAudioThread ? nullptr : &lock);
        plugin.GetParameter(index);
    }
    void SendBypassAutomation(bool) override { }
    void GenerateMIDIEvent(int32_t, const YMIDIMessage&) override { }
    void ReportLatency() override
    {
        // This takes the lock on whatever thread it comes, unlike the automation above.
        const YLockGuard guard(lock);
        plugin.ComputeLatency();
    }
    bool ChangeEditorSize(const YEditorSize&) override { return false; }

    YLock lock;
    // One flag for each thread and not for each host, since a thread plays a single role
    // throughout the test.
    static inline thread_local bool isAudioThread = false;

private:
    YAudioPlugin& plugin;
};

// Levels banks without pausing: the wait between the steps returns at once, so that a round stays
// short.
class ImpatientUser : public YBankLeveling {
public:
    void OnStep() override { }
    void Wait(int32_t) override { }
};

// An instance with its host and an editor, which comes and goes.
class Instance : public YEffectAdapterView {
public:
    explicit Instance(YEffectAdapter& plugin)
        : plugin(plugin)
        , host(plugin)
    {
    }
    // The view goes first, while the host member still exists; the host then takes itself out in
    // its own destructor.
    virtual ~Instance() { plugin.SetView(nullptr); }

    // Reads what an editor shows, while the other threads may be changing it.
    void Update(uint32_t) override
    {
        for (int32_t i = 0; i < YEffectAdapter::kModulatorCount; ++i) {
            plugin.GetModulatorCaption(i);
            plugin.GetMultiParameterCaption(i);
            uint8_t levels[YMultiParameterParameter::kMostBanks];
            GetBankLevels(plugin.multiParameters[i], levels);
        }
    }
    void SetUpMeters(int32_t, double) override { }
    void FeedMeter(Meter, int32_t, double, int32_t) override { }
    void ResetMeters() override { }

    // ---- One round of each thread's work

    void Play(int32_t round);
    void UseAsHost(int32_t round);
    void Edit(int32_t round);

private:
    void EditModulator(YLFO& modulator, int32_t round);
    void EditMultiParameter(YMultiParameter& multiParameter, int32_t round);
    void Learn(int32_t round);

    YEffectAdapter& plugin;
    LockingHost host;
};

void Instance::Play(int32_t round)
{
    plugin.hostTime.tempo = 100 + round % 50;
    plugin.hostTime.position = round * 0.01;
    // Plays for 80 rounds, then stands still for 20, so starts and stops both occur.
    plugin.playState.Update(round % 100 < 80, plugin.hostTime.position);
    // The value runs from 0 to 1 in steps of a ninth, both ends included.
    plugin.SetParameterIfChanged(
        round % plugin.GetParameterCount(), round % 10 / 9.0, YParameterChange::Notify);

    const auto data = static_cast<uint8_t>(round % 128);
    // Note on, controller, pitch bend, channel pressure and note off, in this order, so that the
    // note started in a round also ends in it.
    for (const uint8_t status : {0x90, 0xB0, 0xE0, 0xD0, 0x80}) {
        plugin.ProcessMIDIEvent(0, {.status = status, .data1 = data, .data2 = 100});
    }
    float left[64], right[64];
    std::ranges::fill(left, 0.5f);
    std::ranges::fill(right, -0.5f);
    float* const channels[kGroupStride] = {left, right};
    try {
        plugin.ProcessHostBlock(channels, channels, 64, YOutputMode::Replace);
    } catch (const YException&) {
        // The plug-in is busy changing.
    }
    // The block is processed in place, so after an exception the buffer still holds a number to
    // check.
    EXPECT_TRUE(std::isfinite(left[63]));
}

void Instance::UseAsHost(int32_t round)
{
    const YLockGuard guard(round % 2 == 0 ? &host.lock : nullptr); // without, it meets the user more often
    YXMLItem state;
    plugin.Store({YStoreMode::Store, state});
    // Starts at 0 to 4 and takes each fifth parameter, so five rounds in a row cover them all.
    for (int32_t i = round % 5; i < plugin.GetParameterCount(); i += 5) {
        plugin.GetParameterName(i);
        plugin.GetParameterID(i);
        plugin.GetParameterUnitsName(i);
        plugin.GetParameterDefaultValue(i);
        plugin.GetParameterValueNameFrom01(i, 0.3);
        plugin.ParseParameterValueName(i, plugin.GetParameterValueName(i));
        // Mirrors the value, 0.3 to 0.7, so that there is a real change unless it stands in the
        // middle.
        plugin.SetParameter(i, 1 - plugin.GetParameter(i), YParameterChange::Notify);
    }
    plugin.SetHostSampleRate(round % 2 == 0 ? 44100 : 48000);
    plugin.SetHostChannelsPerGroup(1 + round % 2, 1);
    // The factor is 2 in each fourth round and 1 otherwise: the remainder 3 divided by 3 gives 1,
    // the smaller ones give 0.
    plugin.SetUpsamplingFactor(1 + round % 4 / 3);
    plugin.InitProcessing();
    plugin.GetHostTailSize();
    // Brings back the state from the start of the round, over whatever the user has changed
    // meanwhile.
    plugin.Store({YStoreMode::Load, state});
}

// Changes targets, signal and envelope, each under the lock that belongs to it. Each lock has a
// block of its own, so none of them is still held when the next is taken or when the presets are
// loaded.
void Instance::EditModulator(YLFO& modulator, int32_t round)
{
    modulator.SwitchByBox(true);
    modulator.mode = static_cast<YModulatorMode>(round % 5);
    modulator.AddTarget(0, round * 7 % plugin.GetParameterCount());
    modulator.AssignTarget(0, round * 11 % plugin.GetParameterCount());
    {
        const YLockGuard guard(ModulatorsLock);
        YLFOParameter& target = *modulator.GetTargets()[modulator.GetTargets().GetCount() - 1];
        target.shapeEnabled = true;
        target.shape.points[0]->y = round % 3 * 0.5;
        target.shapeComputer.Build(target.shape);
        target.invert = !target.invert;
    }
    {
        YSignalGenerator& signal = modulator.signal;
        const YLockGuard guard(signal.GetLock());
        signal.shapePosition = round % 10;
        signal.steps.values[round % YSignalGenerator::kMostSteps] = -0.5f;
        signal.steps.depth = round % 3 * 0.5;
        signal.shapeEnvelope.points[1]->y = 0.2;
        // Comes after the changes and under the same lock, so the request covers all of them.
        signal.RequestUpdate();
    }
    {
        const YLockGuard guard(plugin.pluginMutex);
        modulator.envelope.adsr.attack = round % 7 * 0.01;
        modulator.envelope.adsr.Update();
    }
    YXMLItem preset;
    // Saved and loaded at once, which replaces the modulator's settings while it may be playing.
    modulator.Store({YStoreMode::Store, preset}, YModulatorSettings::WithoutTargets);
    modulator.LoadPreset(preset, nullptr);
    modulator.DeleteTarget(1);
    modulator.RandomizeFromPresets();
}

void Instance::EditMultiParameter(YMultiParameter& multiParameter, int32_t round)
{
    {
        const YLockGuard guard(MultiParametersLock);
        multiParameter.name = round % 3 == 0 ? "" : "Knob";
    }
    // Eight rounds go through each pair of the two modes: round 5 gives 1 and 1.
    multiParameter.mode = static_cast<YMultiParameterMode>(round % 4);
    multiParameter.valueMode = static_cast<YMultiParameterValueMode>(round / 4 % 2);
    // From 3 to 7 banks, so that the banks 0, 1 and 2 used below exist.
    multiParameter.bankCount = 3 + round % 5;
    multiParameter.value.asFloat.value = round % 9 / 8.0;
    multiParameter.OnKnobTurned();
    multiParameter.OnSwitchClicked();
    multiParameter.SetValueFromText(multiParameter.GetCurrentValueText());
    SaveBank(multiParameter, 1);
    MoveBank(multiParameter, 0, 2);
    SortBanks(multiParameter, 0, YSortOrder::Up);
    LoadBank(multiParameter, 1);
    RandomizeBank(multiParameter, 2);
    ImpatientUser user;
    LevelBanks(multiParameter, user);
    MoveMultiParameter(plugin, 0, 2);
}

// Lets a modulator and a multiparameter learn at the same time from the same moves, with and
// without their earlier targets.
void Instance::Learn(int32_t round)
{
    const YLearn learn = round % 2 == 0 ? YLearn::ClearTargets : YLearn::KeepTargets;
    YLFO& modulator = plugin.modulators[round % 4];
    YMultiParameter& multiParameter = plugin.multiParameters[round % 4];
    modulator.StartLearn(learn);
    multiParameter.StartLearn(learn);
    // Two distant values, so that the parameter visibly moves while both listen.
    for (const double value : {0.1, 0.9}) {
        plugin.OnParameterChange(round % plugin.GetParameterCount(), value);
    }
    multiParameter.FinishLearn();
    modulator.FinishLearn();
}

void EditBands(YMultiBandAdapter& plugin, int32_t round)
{
    using Kind = YBandCrossover::Kind;

    // Two to four bands, so that the bands 0 and 1 named below exist in each round.
    plugin.CreateDefaultBands(2 + round % 3);
    plugin.InsertBand(round % 2, 2.5, YMultiBandAdapter::Side::After);
    plugin.ChooseCrossover(std::array{Kind::Analog, Kind::LinearPhase, Kind::Hybrid}[round % 3]);
    plugin.OnBandMenu(YMultiBandAdapter::BandCommand::Expand, 1, 0);
    plugin.OnBandMenu(YMultiBandAdapter::BandCommand::Mute, 0, 0);
    plugin.link = !plugin.link;
    YXMLItem layout;
    // The layout is taken before the band is deleted, so loading it has to bring that band back.
    plugin.SaveBandLayout(layout);
    plugin.DeleteBand(0);
    plugin.LoadBandLayout(layout);
}

void Instance::Edit(int32_t round)
{
    // In each fourth round the editor is closed, while the audio thread may be feeding its meters.
    plugin.SetView(round % 4 == 3 ? nullptr : this);
    YEditWatch watch(plugin);
    watch.OnInput();
    EditModulator(plugin.modulators[round % 4], round);
    EditMultiParameter(plugin.multiParameters[round % 4], round);
    Learn(round);
    // The harmonizer has no bands and skips this.
    if (auto* const bands = dynamic_cast<YMultiBandAdapter*>(&plugin)) {
        EditBands(*bands, round);
    }
    plugin.controllersEnabled = plugin.noteControllersEnabled = true;
    plugin.AssignDefaultControllers();
    // The amount goes through 0, 0.5 and 1.
    plugin.GenerateRandomSettings(round % 3 * 0.5);
    plugin.GenerateRandomSettingsForMultiParameters(1);
    watch.Finish();
    plugin.ResetProcessing();
    // The window system does nothing when work is pending, so the user's thread runs the waiting
    // events itself.
    GlobalEventProcessor.ExecuteEvents();
}

class HarmonizerBands : public YMultiBandAdapter {
public:
    HarmonizerBands()
    {
        EXPECT_TRUE(Initialize("Test Bands", YPitchAudioEffectPluginInterface));
        InitProcessing();
    }
    // Done here, while the derived object is still whole, and not left to the base class.
    ~HarmonizerBands() override { ClearAutomationAdapters(); }
};

class WindowSystem : public YWindowSystemLink {
public:
    WindowSystem() { WindowSystemLink = this; }
    virtual ~WindowSystem() { WindowSystemLink = nullptr; }
    void SetWorkPending() override { }
};

} // namespace

// The instances share the locks of modulators and multiparameters.
TEST(AdapterThreads, BearAUserAndAHostWhilePlaying)
{
    const int32_t rounds = GetRounds();
    const ScratchFolder withoutUserFiles;
    // Declared before the plug-ins, so the link is there from their construction until after their
    // end.
    const WindowSystem windowSystem;
    TestAdapter harmonizer(TestAdapter::Order::ByKey, YPitchAudioEffectPluginInterface);
    HarmonizerBands bands;
    // The elements are built in place, not copied, so the addresses that the hosts gave to the
    // plug-ins stay right.
    Instance instances[] = {Instance(harmonizer), Instance(bands)};

    // Counts the host's thread and this one, not the audio threads, which wait for it to reach 0.
    std::atomic<int32_t> busyThreads = 2;
    std::vector<std::thread> threads;
    for (Instance& instance : instances) {
        threads.emplace_back([&] {
            // The flag belongs to the thread, so it has to be set in here and not where the thread
            // is made.
            LockingHost::isAudioThread = true;
            for (int32_t round = 0; busyThreads > 0; ++round) {
                instance.Play(round);
            }
        });
    }
    threads.emplace_back([&] {
        for (int32_t round = 0; round < rounds; ++round) {
            // Round 5 is round 2 of the second instance. The user's loop shares the work in the
            // same way, so both tend to meet at one instance.
            instances[round % 2].UseAsHost(round / 2);
        }
        --busyThreads;
    });
    for (int32_t round = 0; round < rounds; ++round) {
        instances[round % 2].Edit(round / 2);
    }
    // Has to come before the joins, as the audio threads would otherwise play on and the test
    // would not end.
    --busyThreads;
    for (std::thread& thread : threads) {
        thread.join();
    }
}
