/*
 * Times ProcessHostBlock around a plug-in whose own processing is empty, once plain and once for
 * each of several settings. Every benchmark makes a new plug-in, changes its settings and then
 * hands it to one common function, which sets the layout, initialises the processing and runs the
 * loop.
 */
#include "plugin/YAudioPlugin.h"

#include <benchmark/benchmark.h>

// What the frame itself costs: the plug-in does nothing. Blocks are stereo, 64 samples at 44100 Hz, so that
// one percent of a core is 14.5 microseconds.

namespace {

class IdlePlugin : public YAudioPlugin {
protected:
    void Process(float* const*, float* const*, int32_t) override { }
};

void ProcessBlocks(benchmark::State& state, YAudioPlugin& plugin)
{
    constexpr int kCount = 64;

    YChannelLayout layout;
    for (const char* side : {"L", "R"}) {
        layout.inputNames.Add(side);
        layout.outputNames.Add(side);
    }
    // Layout and initialisation come after the caller's settings and before the first block, so a
    // setting has to be made before this function is called.
    plugin.SetLayout(layout);
    plugin.InitProcessing();

    float left[kCount], right[kCount];
    std::fill_n(left, kCount, 0.25f);
    std::fill_n(right, kCount, 0.5f);
    float* const channels[] = {left, right};
    for (auto _ : state) {
        // Input and output are the same buffers, so each block starts from what the last one left.
        plugin.ProcessHostBlock(channels, channels, kCount, YOutputMode::Replace);
        // Gives each channel a sample other than zero again, so that no block starts out silent,
        // whatever the one before has written.
        left[0] = right[0] = 0.5f;
        benchmark::ClobberMemory();
    }
}

} // namespace

static void ProcessPlain(benchmark::State& state)
{
    IdlePlugin plugin;
    ProcessBlocks(state, plugin);
}
BENCHMARK(ProcessPlain);

static void ProcessMiddle(benchmark::State& state)
{
    IdlePlugin plugin;
    plugin.settings.channelMode = YChannelMode::Mono;
    ProcessBlocks(state, plugin);
}
BENCHMARK(ProcessMiddle);

static void ProcessBypassed(benchmark::State& state)
{
    IdlePlugin plugin;
    plugin.settings.bypass = true;
    ProcessBlocks(state, plugin);
}
BENCHMARK(ProcessBypassed);

static void CompensateGain(benchmark::State& state)
{
    IdlePlugin plugin;
    plugin.settings.gainCompensation = true;
    ProcessBlocks(state, plugin);
}
BENCHMARK(CompensateGain);

static void ProcessUpsampled(benchmark::State& state)
{
    IdlePlugin plugin;
    // The second argument is a switch, the first the factor: with 8, a block of 64 samples becomes
    // 512.
    plugin.settings.highQualityUpsampling = state.range(1) != 0;
    plugin.SetUpsamplingFactor(static_cast<int32_t>(state.range(0)));
    ProcessBlocks(state, plugin);
}
BENCHMARK(ProcessUpsampled)
    ->ArgNames({"factor", "hq"})
    ->Args({2, 0})
    ->Args({2, 1})
    ->Args({4, 1})
    ->Args({8, 1});
