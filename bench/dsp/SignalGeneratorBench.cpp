/*
 * Times the Compute call of a signal generator with default settings, with layers and operations,
 * with two degrees of smoothness and in the harmonics mode. Each benchmark sets up its generator
 * once and leaves the loop to a shared helper, so the settings stay fixed while the time is taken.
 */
#include "dsp/generator/YSignalGenerator.h"

#include <benchmark/benchmark.h>

// A new period, which the audio thread makes for each block in which a setting moves.
static void Compute(benchmark::State& run, YSignalGenerator& generator)
{
    for (auto _ : run) {
        generator.Compute();
    }
}

static void ComputeShape(benchmark::State& run)
{
    YSignalGenerator generator;
    Compute(run, generator);
}
BENCHMARK(ComputeShape);

static void ComputeLayersAndOperations(benchmark::State& run)
{
    YSignalGenerator generator;
    generator.steps.depth = generator.envelopeDepth = 0.5;
    generator.operations.skew = generator.operations.fullSkew = generator.operations.halve = 0.3;
    generator.operations.harmonicAmounts[0] = 0.5;
    generator.operations.transformEnabled = generator.operations.amplitudeTransformEnabled = true;
    Compute(run, generator);
}
BENCHMARK(ComputeLayersAndOperations);

static void ComputeSmoothShape(benchmark::State& run)
{
    YSignalGenerator generator;
    // The radius is given in 256ths: 30 makes 0.1171875 and 31 makes 0.12109375, both exact in
    // binary.
    generator.smoothness = static_cast<double>(run.range(0)) / 256;
    Compute(run, generator);
}
BENCHMARK(ComputeSmoothShape)->ArgName("radius")->Arg(30)->Arg(31);

static void ComputeHarmonics(benchmark::State& run)
{
    YSignalGenerator generator;
    generator.mode = YSignalGeneratorMode::Harmonics;
    Compute(run, generator);
}
BENCHMARK(ComputeHarmonics);
