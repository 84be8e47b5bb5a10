#include "dsp/YSignalGenerator.h"

#include <benchmark/benchmark.h>

// A new period, which the audio thread makes for each block in which a setting moves.
static void ComputePeriod(benchmark::State& run)
{
    YSignalGenerator generator;
    switch (run.range(0)) {
    case 1: generator.steps.depth = generator.envelopeDepth = 0.5; break;
    case 2: generator.operations.skew = generator.operations.fullSkew = generator.operations.halve = 0.3; break;
    case 3:
        for (double& amount : generator.operations.harmonicAmounts) {
            amount = 0.1;
        }
        break;
    case 4: generator.smoothness = 0.1; break;
    case 5: generator.smoothness = 0.5; break;
    case 6: generator.operations.transformEnabled = generator.operations.amplitudeTransformEnabled = true; break;
    case 7: generator.mode = YSignalGeneratorMode::Harmonics; break;
    }
    for (auto _ : run) {
        generator.Compute();
    }
}
BENCHMARK(ComputePeriod)->DenseRange(0, 7);
