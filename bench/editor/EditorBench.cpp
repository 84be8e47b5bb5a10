/*
 * Measures a hosted plug-in and its editor: opening, repainting, dragging, running meters, playing
 * blocks and holding locks. A Stage chooses the bands, then opens the editor, and the benchmarks
 * act on it through the desktop driver. Where the plain time of a pass isn't the figure wanted,
 * they set the time by hand or report a counter.
 */
#include "bench/Usage.h"
#include "core/text/NumberText.h"
#include "gui/graphs/YGraphEditor.h"
#include "tests/editor/YHostedProduct.h"

#include <benchmark/benchmark.h>

#include <thread>

// The product's editor on a desktop in memory: six bands, 44100 Hz, stereo blocks of 512 samples.

namespace {

using Clock = std::chrono::steady_clock;

// Finds each parameter by its full name, such as "Band 1 - Octave 0 - E 0", where bands count from
// 1. Processing is initialized last, once the bands and their notes are set.
void ChooseSixBands(YCorvelleAudioEffectPlugin& plugin)
{
    plugin.CreateDefaultBands(kMaxBands);
    for (int32_t band = 1; band <= kMaxBands; ++band) {
        const YString key = "Band " + IntegerToString(band) + " - Octave 0 - E 0";
        plugin.SetParameter(plugin.FindParameterIndex(key), 1, YParameterChange::Notify);
    }
    plugin.InitProcessing();
}

struct Stage {
    Stage()
    {
        ChooseSixBands(host.plugin);
        host.Open();
    }

    // The desktop must stay above the host, which is built on it: members are made in this order
    // and destroyed in reverse.
    YDesktopDriver desktop{YDesktopDriver::StyleMaker()};
    YHostedProduct host{desktop};
};

// At most 80 ms.
void BuildingAndFirstPaint(benchmark::State& state)
{
    Stage stage; // has loaded the style
    stage.host.Close();
    for (auto _ : state) {
        YHostedProduct host(stage.desktop);
        ChooseSixBands(host.plugin);
        // Only Open is timed. Making the host, choosing its bands and destroying it stay outside.
        const Clock::time_point start = Clock::now();
        host.Open();
        state.SetIterationTime(std::chrono::duration<double>(Clock::now() - start).count());
    }
}
BENCHMARK(BuildingAndFirstPaint)->Unit(benchmark::kMillisecond)->UseManualTime();

// At most 15 ms.
void RepaintingAll(benchmark::State& state)
{
    Stage stage;
    // One Run encloses the whole loop, so getting into it isn't part of any pass.
    stage.desktop.Run([&] {
        for (auto _ : state) {
            stage.host.GetWindow().RepaintNow();
        }
    });
}
BENCHMARK(RepaintingAll)->Unit(benchmark::kMillisecond);

// At most 4 ms.
void AStepOfACrossoverDrag(benchmark::State& state)
{
    Stage stage;
    const auto& graph = stage.desktop.Find<YGraphEditor>("bands");
    const YParameterDescriptor& limit = stage.host.plugin.limits[2];
    const double before = limit.GetFloat();
    const YRect area = graph.GetGraphArea();
    // The share of the parameter's range that lies below its value. Halfway through the range it
    // is 0.5, and the press lands in the middle of the graph's width.
    const double place = (before - limit.asFloat.min) / (limit.asFloat.max - limit.asFloat.min);
    stage.desktop.Press({graph, YPoint{area.left + RoundPixel(place * area.GetWidth()), area.bottom - 10}});
    stage.desktop.MoveBy({10, 0});
    // The first move shows whether the press has caught the limit. If not, the loop below ends at
    // once instead of timing moves that change nothing.
    if (limit.GetFloat() == before) {
        state.SkipWithError("The pointer has missed the crossover.");
    }
    int32_t step = 5;
    for (auto _ : state) {
        // The sign flips first, so the moves are -5, +5, -5 and so on. The pointer swings between
        // 5 and 10 pixels from the press and never drifts away.
        stage.desktop.MoveBy({step = -step, 0});
    }
    stage.desktop.Release();
}
BENCHMARK(AStepOfACrossoverDrag)->Unit(benchmark::kMillisecond)->UseRealTime();

// "percent" of a core that the GUI thread takes: at most 5.
void RunningMetersAndAModulatedCrossover(benchmark::State& state)
{
    constexpr int32_t kTickMilliseconds = 50;

    Stage stage;
    YLFO& modulator = stage.host.plugin.modulators[0];
    modulator.AssignTarget(0, stage.host.plugin.FindParameterIndex("Band limit 3"));
    modulator.GetFirstTarget().range.SetFloat(0.1);
    modulator.GetFirstTarget().parameterEnabled = true;
    modulator.SwitchByBox(true);

    // A thread's clock counts for the thread that reads it, so both readings go through Run.
    // Called directly, it would give the time of the benchmark's own thread.
    const double start = stage.desktop.Run(GetThreadSeconds);
    Clock::time_point tick = Clock::now();
    for (auto _ : state) { // in real time, as other threads ask for updates by the machine's clock
        for (int32_t block = 0; block < 4; ++block) {
            // With a clock that counts nanoseconds, the last argument rises from 0.05 to 0.35 in
            // seven steps of 100 ms and starts again, so the sound keeps changing.
            stage.host.Play(1, 440, 0.05 * (1 + tick.time_since_epoch().count() / 100'000'000 % 7));
            // Waits for a point in time, 12.5 ms after the last one, not for a duration. A late
            // block thus doesn't delay all later ones.
            std::this_thread::sleep_until(tick += std::chrono::microseconds(kTickMilliseconds * 1000 / 4));
        }
        stage.desktop.GetMemory().AdvanceClock(kTickMilliseconds);
    }
    const double used = 1000 * (stage.desktop.Run(GetThreadSeconds) - start);
    // 60 passes stand for 3000 ms, so 150 ms of use would be 5 percent.
    state.counters["percent"] = 100 * used / (static_cast<double>(state.iterations()) * kTickMilliseconds);
}
BENCHMARK(RunningMetersAndAModulatedCrossover)->Unit(benchmark::kMillisecond)->Iterations(60);

// Shown, at most 1.05 times as much.
void ABlock(benchmark::State& state)
{
    Stage stage;
    // The editor has been open in both cases, so they differ in whether it still is.
    if (state.range(0) == 0) {
        stage.host.Close();
    }
    for (auto _ : state) {
        stage.host.Play(1);
    }
}
BENCHMARK(ABlock)->ArgName("shown")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// "longest_ms" that another thread finds a lock of the plug-in taken: at most 0.2. A busy machine adds to it.
void HoldingLocksWhileOpeningAndClosing(benchmark::State& state)
{
    Stage stage;
    Clock::duration longest{};
    for (auto _ : state) {
        YHostedProduct host(stage.desktop);
        ChooseSixBands(host.plugin);
        // Declared after the host, so at the end of a pass it is stopped and joined before the
        // host and its locks go. This also makes it sound to read `longest` after the loop.
        const std::jthread prober([&](const std::stop_token& stop) {
            while (!stop.stop_requested()) {
                for (YLock* lock : std::initializer_list<YLock*>{
                         &host.plugin.frameLock, &host.plugin.editorLock, &host.plugin.pluginMutex}) {
                    const Clock::time_point start = Clock::now();
                    // Lock(0) gives 0 once the lock is taken. Only failed tries extend `longest`,
                    // so a lock that is free at once adds nothing.
                    while (lock->Lock(0) != 0) {
                        longest = std::max(longest, Clock::now() - start);
                    }
                    lock->Unlock();
                }
            }
        });
        host.Open();
        stage.desktop.AdvanceClock(50);
        host.Close();
    }
    state.counters["longest_ms"] = std::chrono::duration<double, std::milli>(longest).count();
}
BENCHMARK(HoldingLocksWhileOpeningAndClosing)->Unit(benchmark::kMillisecond)->Iterations(10);

} // namespace
