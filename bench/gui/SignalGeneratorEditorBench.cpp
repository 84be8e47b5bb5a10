/*
 * Measures how long the generator's lock is held while its editor paints a signal and while a
 * harmonics setting is edited. A Scene gives the generator a TimedLock, which records its longest
 * hold. TimeLongestHold clears that record, runs an action and reports the record as the time of
 * the iteration, so the results are times of the lock and not of the whole action.
 */
#include "dsp/generator/YSignalGenerator.h"
#include "gui/generators/YSignalGeneratorEditor.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/widgets/YControlValue.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"

#include <benchmark/benchmark.h>

#include <chrono>

namespace {

// Remembers the longest time for which the sound would have waited.
class TimedLock final : public YSynchronizer {
public:
    int Lock(int milliseconds) override
    {
        const int result = lock.Lock(milliseconds);
        // The clock starts after the inner lock has returned, so waiting for it is not counted. A
        // nested Lock finds depth above 0 and leaves the start alone.
        if (depth++ == 0) {
            start = std::chrono::steady_clock::now();
        }
        return result;
    }
    void Unlock() override
    {
        // Only the outermost Unlock ends a hold, and it stores the time before it lets another
        // thread in.
        if (--depth == 0) {
            longest = std::max(
                longest, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        }
        lock.Unlock();
    }

    double longest = 0;

private:
    YLock lock;
    int depth = 0;
    std::chrono::steady_clock::time_point start;
};

// The generator has a sample of ten minutes.
struct Scene : YEventTarget {
    explicit Scene(YSignalGeneratorMode mode)
    {
        const auto sample = std::make_shared<YSampleBuffer>();
        sample->Setup(1, 44100, 600 * 44100);
        for (int32_t i = 0; i < sample->GetLength(); ++i) {
            // A sawtooth that climbs from -1 to 0.98 and starts again every 100 values.
            sample->GetChannel(0)[i] = i % 100 / 50.0f - 1;
        }
        generator.analysedSample = sample;
        generator.lock = &lock;
        generator.mode = mode;
        std::ranges::fill(generator.steps.types, 21);
        desktop.Show([&](YWindow& window) {
            auto& editor = window.AddLayout<YLayoutVertical>().Add<YSignalGeneratorEditor>(
                "editor", generator, YEditorMode::Sliders);
            editor.minClientSize = {850, 520};
            editor.OnChange.AddHandler<&Scene::CountComputation>(this);
        });
    }
    void CountComputation() { ++computations; }

    // Needs a benchmark registered with UseManualTime, which takes its time from SetIterationTime.
    template <typename Action> void TimeLongestHold(benchmark::State& state, const Action& action)
    {
        for (auto _ : state) {
            lock.longest = 0;
            action();
            state.SetIterationTime(lock.longest);
        }
    }

    // The generator keeps a pointer to the lock, so the lock is declared first and destroyed last.
    TimedLock lock;
    YSignalGenerator generator;
    int computations = 0;
    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
};

// At most 0.1 ms.
void HoldWhilePaintingASignal(benchmark::State& state)
{
    Scene scene(YSignalGeneratorMode::Normal);
    if (state.range(0)) {
        const YControl& depth = scene.desktop.Find("StepDepth");
        scene.desktop.Click({depth, YPoint{depth.size.x + 20, depth.size.y / 2}}); // its Edit button
    }
    YControl& painted = scene.desktop.Find(state.range(0) ? "graph" : "Viewer");
    scene.TimeLongestHold(state, [&] { scene.desktop.Run([&] { painted.Repaint(); }); });
}
BENCHMARK(HoldWhilePaintingASignal)
    ->Unit(benchmark::kMicrosecond)
    ->UseManualTime()
    ->Iterations(200)
    ->ArgName("steps")
    ->Arg(0)
    ->Arg(1);

// An edit may hold the lock 1.5 times as long as the plain work. Its 100 changes may cost two computations.
void HoldWhileEditingHarmonics(benchmark::State& state)
{
    Scene scene(YSignalGeneratorMode::Harmonics);
    scene.desktop.Click("Generator");
    auto& slope = scene.desktop.Find<YControlValue>("Slope");
    scene.TimeLongestHold(state, [&] {
        scene.desktop.Run([&] {
            if (!state.range(0)) {
                // The yardstick: the analysis and the computation under one hold, without the
                // editor.
                const YLockGuard guard(scene.lock);
                scene.generator.AnalyseCustomSample();
                return scene.generator.Compute();
            }
            // Goes from 0 to 0.99 within one call on the GUI thread.
            for (int32_t i = 0; i < 100; ++i) {
                slope.SetNormalized(i / 100.0);
            }
        });
    });
    // The counter is divided by the iterations: 400 computations in 200 iterations show as 2.
    state.counters["computations"] =
        benchmark::Counter(scene.computations, benchmark::Counter::kAvgIterations);
}
BENCHMARK(HoldWhileEditingHarmonics)
    ->Unit(benchmark::kMicrosecond)
    ->UseManualTime()
    ->Iterations(200)
    ->ArgName("edit")
    ->Arg(0)
    ->Arg(1);

} // namespace
