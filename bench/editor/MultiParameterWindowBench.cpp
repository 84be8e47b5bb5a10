#include "editor/multiparameters/YMultiParameterEditor.h"
#include "tests/editor/YHostedProduct.h"

#include <benchmark/benchmark.h>

namespace {

// The first multiparameter has 20 targets and 32 banks.
struct BankStage {
    BankStage()
    {
        YMultiParameter& first = host.plugin.multiParameters[0];
        first.mode = YMultiParameterMode::Banks;
        first.bankCount = YMultiParameterParameter::kMostBanks;
        for (int32_t index = 1; index < 20; ++index) {
            first.AddTarget(index - 1, index);
        }
        host.Open();
    }

    YControl& Open()
    {
        desktop.Click({"multiparam0", YPoint{20, 8}});
        return desktop.GetTopWindow();
    }

    YDesktopDriver desktop{YDesktopDriver::StyleMaker()};
    YHostedProduct host{desktop};
};

// At most 200 ms, from the click to the picture, with the closing and the deletion of the last one.
void OpeningAMultiParameterWindow(benchmark::State& state)
{
    BankStage stage;
    for (auto _ : state) {
        stage.desktop.RequestClose(stage.Open());
    }
}
BENCHMARK(OpeningAMultiParameterWindow)->Unit(benchmark::kMillisecond)->UseRealTime();

// At most a tenth of that, with the painting.
void RefreshingAMultiParameterWindow(benchmark::State& state)
{
    BankStage stage;
    stage.Open();
    for (auto _ : state) {
        stage.desktop.Run([&] { stage.host.plugin.RefreshMultiParameterEditors(); });
    }
}
BENCHMARK(RefreshingAMultiParameterWindow)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
