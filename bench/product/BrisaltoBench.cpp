#include "product/YCorvelleAudioEffectPlugin.h"

#include "bench/Usage.h"
#include "core/text/NumberText.h"
#include "io/streams/YMemoryStream.h"
#include "io/xml/YStoreContext.h"
#include "plugin/PluginState.h"
#include "plugin/YEditWatch.h"
#include "tests/ScratchFolder.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <random>
#include <thread>

// The whole plug-in on one core, at 44100 Hz, in stereo blocks of 512 samples. "speed" is how many times
// faster than real time it runs: 100 is wanted of one band, 15 of six with three voices each.

namespace {

constexpr double kSampleRate = 44100;
constexpr int32_t kBlockSize = 512;

using Plugin = std::unique_ptr<YCorvelleAudioEffectPlugin>;

Plugin MakePlugin(int32_t bandCount, std::initializer_list<const char*> keys)
{
    static const ScratchFolder withoutUserFiles;
    auto plugin = std::make_unique<YCorvelleAudioEffectPlugin>();
    plugin->Initialize();
    plugin->CreateDefaultBands(bandCount);
    for (int32_t band = 1; band <= bandCount; ++band) {
        for (const char* key : keys) {
            const YString name = "Band " + IntegerToString(band) + " - " + key;
            plugin->SetParameter(plugin->FindParameterIndex(name), 1, YParameterChange::Notify);
        }
    }
    plugin->InitProcessing();
    return plugin;
}

Plugin MakeSixBands() { return MakePlugin(6, {"Octave 0 - E 0", "Octave 0 - G 0"}); }

void ProcessBlocks(benchmark::State& state, YCorvelleAudioEffectPlugin& plugin)
{
    std::vector<float> song(1 << 16);
    double phase = 0;
    for (float& sample : song) { // a sweep with many partials
        phase += 110 * (1 + phase / 500) / kSampleRate;
        sample = static_cast<float>(phase - std::floor(phase) - 0.5);
    }
    float left[kBlockSize], right[kBlockSize];
    float* const outputs[kGroupStride] = {left, right};
    size_t place = 0;
    for (auto _ : state) {
        const float* const inputs[kGroupStride] = {&song[place], &song[place]};
        plugin.ProcessHostBlock(inputs, outputs, kBlockSize, YOutputMode::Replace);
        place = (place + kBlockSize) % song.size();
    }
    state.counters["speed"] = benchmark::Counter(
        static_cast<double>(state.iterations()) * kBlockSize / kSampleRate, benchmark::Counter::kIsRate);
}

} // namespace

static void PlayOneBand(benchmark::State& state) { ProcessBlocks(state, *MakePlugin(1, {})); }
BENCHMARK(PlayOneBand)->Unit(benchmark::kMicrosecond);

// What a new instance costs while nothing sounds, in blocks of 64. Most of it is to look for parameters that
// have moved.
static void PlaySilence(benchmark::State& state)
{
    constexpr int32_t kCount = 64;
    const Plugin plugin = MakePlugin(1, {});
    float left[kCount]{}, right[kCount]{};
    const float* const inputs[kGroupStride] = {left, right};
    float* const outputs[kGroupStride] = {left, right};
    for (auto _ : state) {
        plugin->ProcessHostBlock(inputs, outputs, kCount, YOutputMode::Replace);
    }
}
BENCHMARK(PlaySilence)->Unit(benchmark::kMicrosecond);

static void PlaySixBands(benchmark::State& state) { ProcessBlocks(state, *MakeSixBands()); }
BENCHMARK(PlaySixBands)->Unit(benchmark::kMicrosecond);

// May cost 1.3 times as much as without the modulator.
static void PlaySixBandsWithModulatedLimit(benchmark::State& state)
{
    const Plugin plugin = MakeSixBands();
    plugin->ChooseCrossover(static_cast<YBandCrossover::Kind>(state.range(0)));
    YLFO& modulator = plugin->modulators[0];
    modulator.AssignTarget(0, plugin->FindParameterIndex("Band limit 3"));
    modulator.GetFirstTarget().range.SetFloat(0.1);
    modulator.GetFirstTarget().parameterEnabled = true;
    modulator.SwitchByBox(true);
    ProcessBlocks(state, *plugin);
}
BENCHMARK(PlaySixBandsWithModulatedLimit)
    ->ArgName("crossover")
    ->DenseRange(0, 2)
    ->Unit(benchmark::kMicrosecond);

// At most 30 ms.
static void LoadState(benchmark::State& state)
{
    const Plugin plugin = MakeSixBands();
    for (int32_t slot = 1; slot < YCorvelleAudioEffectPlugin::kSlotCount; ++slot) {
        plugin->SelectSlot(slot);
        plugin->CreateDefaultBands(6);
    }
    const YCharBuffer saved = StorePluginState(*plugin);
    for (auto _ : state) {
        YMemoryStream stream;
        stream.ShareBuffer(saved);
        LoadPluginState(*plugin, stream);
    }
}
BENCHMARK(LoadState)->Unit(benchmark::kMillisecond);

// At 48000 Hz in blocks of 64, which come at their time. None may be silent.
static void SaveWhilePlaying(benchmark::State& state)
{
    using Clock = std::chrono::steady_clock;
    constexpr int32_t kCount = 64;
    constexpr std::chrono::nanoseconds kLength(1'000'000'000LL * kCount / 48000);

    const Plugin plugin = MakeSixBands();
    plugin->SetHostSampleRate(48000);
    plugin->InitProcessing();
    std::atomic<bool> isPlaying = true;
    int silentBlocks = 0;
    std::thread audio([&] {
        float input[kCount], left[kCount], right[kCount];
        std::ranges::fill(input, 0.25f);
        const float* const inputs[kGroupStride] = {input, input};
        float* const outputs[kGroupStride] = {left, right};
        for (Clock::time_point due = Clock::now(); isPlaying; due += kLength) {
            std::this_thread::sleep_until(due);
            try {
                plugin->ProcessHostBlock(inputs, outputs, kCount, YOutputMode::Replace);
            } catch (const YException&) {
                ++silentBlocks;
            }
        }
    });
    for (auto _ : state) {
        StorePluginState(*plugin);
    }
    isPlaying = false;
    audio.join();
    state.counters["silent"] = silentBlocks;
}
BENCHMARK(SaveWhilePlaying)->Unit(benchmark::kMicrosecond)->Iterations(1000);

// Automates each parameter in turn from end to end, at 48000 Hz in blocks of 64. "worst" is the thread's own
// time for the slowest block, in lengths of a block; the label names its parameter. Preset steps read files.
static void AutomateEachParameter(benchmark::State& state)
{
    constexpr int32_t kCount = 64, kSteps = 8;
    const Plugin plugin = MakeSixBands();
    plugin->SetHostSampleRate(48000);
    for (int32_t band = 1; band <= 6; ++band) {
        const YString mode = "Band " + IntegerToString(band) + " - Sound settings - Mode";
        plugin->SetParameter(plugin->FindParameterIndex(mode), static_cast<double>(state.range(0)) / 6,
            YParameterChange::Notify);
    }
    plugin->modulators[0].SwitchByBox(true); // its shape is computed only while it runs
    plugin->InitProcessing();
    float input[kCount], left[kCount], right[kCount];
    std::ranges::fill(input, 0.25f);
    const float* const inputs[kGroupStride] = {input, input};
    float* const outputs[kGroupStride] = {left, right};
    const auto playWith = [&](int32_t index, double value) {
        const double start = GetThreadSeconds();
        plugin->SetParameter(index, value, YParameterChange::Notify);
        plugin->ProcessHostBlock(inputs, outputs, kCount, YOutputMode::Replace);
        return (GetThreadSeconds() - start) * 48000 / kCount;
    };

    std::pair<double, std::string> slowest;
    for (auto _ : state) {
        for (int32_t index = 0; index < plugin->GetParameterCount(); ++index) {
            const YString name = plugin->GetParameterID(index);
            if (name.FindNoCase("preset") >= 0) {
                continue;
            }
            const double before = plugin->GetParameter(index);
            double worst = 0;
            for (int32_t step = 0; step <= kSteps; ++step) {
                worst = std::max(worst, playWith(index, 1.0 * step / kSteps));
            }
            slowest =
                std::max(slowest, {std::max(worst, playWith(index, before)), name.ToChars().GetChars()});
        }
    }
    state.counters["worst"] = slowest.first;
    state.SetLabel(slowest.second);
}
BENCHMARK(AutomateEachParameter)
    ->ArgName("mode")
    ->DenseRange(0, 6)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1);

// The part of a save for which a block may have to wait.
static void StoreLiveSettings(benchmark::State& state)
{
    const Plugin plugin = MakeSixBands();
    for (auto _ : state) {
        YXMLItem settings("settings");
        plugin->StoreSettings({YStoreMode::Store, settings});
    }
}
BENCHMARK(StoreLiveSettings)->Unit(benchmark::kMicrosecond);

static Plugin MakeFullInstance()
{
    constexpr int32_t kTargets = 18; // of each modulator

    Plugin plugin = MakeSixBands();
    std::mt19937 random(1);
    std::uniform_real_distribution<float> sample(-1, 1);
    for (YLFO& modulator : plugin->modulators) {
        YSampleBuffer noise;
        noise.Resize(1, 10000);
        std::generate_n(noise.GetChannel(0), 10000, [&] { return sample(random); });
        modulator.signal.LoadCustomSample(noise);
        for (int32_t target = 1; target < kTargets; ++target) {
            modulator.AddTarget(0, target * 5 + modulator.index);
        }
        modulator.SwitchByBox(true);
    }
    return plugin;
}

// At each click in the editor, and once or twice after it: at most 2 ms.
static void LookForEdits(benchmark::State& state)
{
    const Plugin plugin = MakeFullInstance();
    YEditWatch watch(*plugin);
    for (auto _ : state) {
        watch.OnInput();
        state.PauseTiming();
        watch.Finish();
        state.ResumeTiming();
    }
}
BENCHMARK(LookForEdits)->Unit(benchmark::kMicrosecond);

// What a block waits for its locks meanwhile, in microseconds: nothing, but for what the system itself takes.
// Most of 10,000 blocks tell more than the longest wait, which other programs may cause.
static void WaitForLooks(benchmark::State& state)
{
    using Clock = std::chrono::steady_clock;

    const Plugin plugin = MakeFullInstance();
    std::vector<double> waits;
    std::jthread audio([&](const std::stop_token& stop) {
        for (Clock::time_point start = Clock::now(); !stop.stop_requested();) {
            std::this_thread::sleep_until(start += std::chrono::microseconds(500));
            const Clock::time_point asked = Clock::now();
            const YAudioPlugin::LockForBlock lock(*plugin);
            waits.push_back(std::chrono::duration<double, std::micro>(Clock::now() - asked).count());
        }
    });
    YEditWatch watch(*plugin);
    for (auto _ : state) {
        watch.OnInput();
        watch.Finish();
    }
    audio.request_stop();
    audio.join();
    std::ranges::sort(waits);
    state.counters["of 99.9 %"] = waits[waits.size() * 999 / 1000];
    state.counters["longest"] = waits.back();
}
BENCHMARK(WaitForLooks)->Iterations(2000)->Unit(benchmark::kMicrosecond);

// Between slots in which every parameter differs. The sound waits for it: at most 0.5 ms.
static void MorphOneStep(benchmark::State& state)
{
    const Plugin plugin = MakeSixBands();
    std::mt19937 random(1);
    std::uniform_real_distribution<double> share(0, 1);
    for (int32_t slot = 0; slot < YMorphTarget::kCornerCount; ++slot) {
        plugin->SelectSlot(slot);
        plugin->CreateDefaultBands(6);
        for (int32_t i = 0; i < plugin->GetTotalParameterCount(); ++i) {
            plugin->SetParameter(i, share(random), YParameterChange::Silent);
        }
    }
    plugin->BeginMorph();
    for (auto _ : state) {
        plugin->ApplyMorph(share(random), share(random));
    }
    plugin->EndMorph(YMorphEnd::Restore);
}
BENCHMARK(MorphOneStep)->Unit(benchmark::kMicrosecond);

// An instance that plays takes at most 120 MB.
static void CreateInstance(benchmark::State& state)
{
    std::vector<Plugin> plugins;
    const double before = GetResidentMegabytes();
    for (auto _ : state) {
        plugins.push_back(MakeSixBands());
    }
    state.counters["MB"] = (GetResidentMegabytes() - before) / static_cast<double>(plugins.size());
}
BENCHMARK(CreateInstance)->Unit(benchmark::kMillisecond)->Iterations(5);
