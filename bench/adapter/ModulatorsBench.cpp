/*
 * Times how long an effect adapter takes for one second of sound while its modulators act on one
 * another. The adapter is built once per run and puts every modulator in the mode given by the
 * first argument. The second argument switches modulation as a whole, so the row {0, 0} shows the
 * cost of the rest and the others can be read against it.
 */
#include "adapter/YEffectAdapter.h"

#include <benchmark/benchmark.h>

#include <cmath>

namespace {

// A plug-in without an effect, whose modulators drive parameters of each other.
class ModulatedAdapter : public YEffectAdapter {
public:
    explicit ModulatedAdapter(YModulatorMode mode)
    {
        SetupChannelNames(1);
        CreateModulatorParameters();
        RebuildParameterIndex();
        InitProcessing();
        for (YLFO& modulator : modulators) {
            modulator.mode = mode;
            modulator.GetFirstTarget().parameterEnabled = true;
            // The targets are mirrored: 0 drives 3, 1 drives 2 and the other way round, so no
            // modulator targets itself.
            modulator.AssignTarget(0, modulators[3 - modulator.index].automatedValueParameter->firstIndex);
            modulator.SwitchByBox(true);
        }
    }
    ~ModulatedAdapter() override { ClearAutomationAdapters(); }
};

} // namespace

// One second of stereo sound with four modulators. Without any, most of the rest stays.
static void ModulateSecond(benchmark::State& run)
{
    constexpr int32_t kRate = 44100;
    constexpr int32_t kBlock = 441;

    ModulatedAdapter adapter(static_cast<YModulatorMode>(run.range(0)));
    adapter.modulatorsEnabled = run.range(1) != 0;
    std::vector<float> sound(kRate), left(kBlock), right(kBlock);
    for (int32_t i = 0; i < kRate; ++i) {
        sound[i] = 0.5f * std::sin(0.05f * i);
    }
    for (auto _ : run) {
        // 441 divides 44100, so a pass is exactly 100 full blocks and the last one ends with the
        // sound.
        for (int32_t start = 0; start < kRate; start += kBlock) {
            const float* const inputs[kGroupStride] = {&sound[start], &sound[start]};
            float* const outputs[kGroupStride] = {left.data(), right.data()};
            adapter.ProcessHostBlock(inputs, outputs, kBlock, YOutputMode::Replace);
        }
    }
}
BENCHMARK(ModulateSecond)
    ->ArgNames({"mode", "on"})
    ->Args({0, 0})
    ->ArgsProduct({benchmark::CreateDenseRange(0, 4, 1), {1}})
    ->Unit(benchmark::kMillisecond);
