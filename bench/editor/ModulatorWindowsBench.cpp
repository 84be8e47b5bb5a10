#include "core/text/NumberText.h"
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

// The four modulators, the four multiparameters and the MIDI settings, each moved off the editor.
void OpenNineWindows(YDesktopDriver& desktop)
{
    const auto moveAside = [&] { desktop.Run([&] { desktop.GetTopWindow().SetScreenPosition({900, 0}); }); };
    for (int32_t i = 0; i < 4; ++i) {
        desktop.Click("lfo" + IntegerToString(i));
        moveAside();
        desktop.Click({"multiparam" + IntegerToString(i), YPoint{20, 8}});
        moveAside();
    }
    desktop.Click("Settings");
    desktop.PressKey(YKeyCode::Down);
    desktop.PressKey(YKeyCode::Enter);
}

// With the windows at most 1.1 times as much. Their timers go on meanwhile.
void ABlockWithFourModulators(benchmark::State& state)
{
    Stage stage;
    for (int32_t i = 0; i < 4; ++i) {
        YLFO& modulator = stage.host.plugin.modulators[i];
        modulator.AssignTarget(
            0, stage.host.plugin.FindParameterIndex("Band limit " + IntegerToString(i + 1)));
        modulator.GetFirstTarget().parameterEnabled = true;
        modulator.SwitchByBox(true);
    }
    if (state.range(0) > 0) {
        OpenNineWindows(stage.desktop);
    }
    if (std::ssize(stage.desktop.GetShownWindows()) != 1 + state.range(0)) {
        state.SkipWithError("A window has not opened.");
    }
    for (auto _ : state) {
        stage.host.Play(1);
        stage.desktop.GetMemory().AdvanceClock(1);
    }
}
BENCHMARK(ABlockWithFourModulators)
    ->ArgName("windows")
    ->Arg(0)
    ->Arg(9)
    ->Unit(benchmark::kMicrosecond)
    ->UseRealTime();

} // namespace
