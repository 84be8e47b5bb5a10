#include "editor/targets/YTargetPanel.h"
#include "tests/editor/YHostedProduct.h"

#include <benchmark/benchmark.h>

namespace {

struct Stage {
    Stage() { host.Open(); }

    YDesktopDriver desktop{YDesktopDriver::StyleMaker()};
    YHostedProduct host{desktop};
};

// At most 150 ms, from the click to the picture and with the closing.
void OpeningAModulatorWindow(benchmark::State& state)
{
    Stage stage;
    for (auto _ : state) {
        stage.desktop.Click("lfo0");
        stage.desktop.RequestClose(stage.desktop.GetTopWindow());
    }
}
BENCHMARK(OpeningAModulatorWindow)->Unit(benchmark::kMillisecond)->UseRealTime();

// At most 150 ms, likewise.
void OpeningTheParameterSelector(benchmark::State& state)
{
    Stage stage;
    stage.desktop.Click("lfo0");
    for (auto _ : state) {
        stage.desktop.Click("add");
        stage.desktop.PressKey(YKeyCode::Escape);
    }
}
BENCHMARK(OpeningTheParameterSelector)->Unit(benchmark::kMillisecond)->UseRealTime();

// It may hold `ModulatorsLock` for 0.1 ms. This is the whole refresh, of which that is a part.
void RefreshingFiftyTargets(benchmark::State& state)
{
    Stage stage;
    for (int32_t index = 1; index < 50; ++index) {
        stage.host.plugin.modulators[0].AddTarget(index - 1, index);
    }
    stage.desktop.Click("lfo0");
    auto& panel = stage.desktop.Find<YTargetPanel<YLFOParameter>>("LFOParameters");
    stage.desktop.Run([&] {
        for (auto _ : state) {
            panel.UpdateTargetList();
        }
    });
}
BENCHMARK(RefreshingFiftyTargets)->Unit(benchmark::kMicrosecond);

} // namespace
