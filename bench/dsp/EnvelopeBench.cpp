#include "core/Globals.h"
#include "dsp/envelopes/YADSR.h"

#include <benchmark/benchmark.h>

// One sample of one voice, of which there may be 60.
static void PlayADSR(benchmark::State& run)
{
    YADSR adsr;
    adsr.attackShape = adsr.decayShape = adsr.releaseShape = 0.5;
    adsr.Update();
    YADSR::Voice voice;
    for (auto _ : run) {
        if (voice.position == YADSR::Voice::kIdle) {
            adsr.Trigger(voice);
            adsr.Release(voice);
        }
        benchmark::DoNotOptimize(adsr.GetNextValue(voice, 1));
    }
}
BENCHMARK(PlayADSR);

// The table of a signal generator, which is drawn anew while one of its settings moves.
static void FillTable(benchmark::State& run)
{
    YEnvelope envelope;
    for (int i = 0; i <= 16; ++i) {
        YEnvelopePoint& point = *envelope.points.Add(std::make_unique<YEnvelopePoint>(i / 16.0, i % 2));
        point.type = static_cast<YEnvelopePointType>(run.range(0));
        point.c = point.cx = 0.3;
        point.smoothX1 = 0.5;
    }
    YEnvelopeComputer computer;
    float table[8192];
    const bool hadSSE2 = ProcessorFeatures.sse2;
    ProcessorFeatures.sse2 = run.range(1) != 0;
    for (auto _ : run) {
        computer.Build(envelope);
        computer.ComputeFloat(table, 0, 1.0 / 8192, 8192);
        benchmark::DoNotOptimize(table);
    }
    ProcessorFeatures.sse2 = hadSSE2;
}
BENCHMARK(FillTable)->ArgNames({"type", "sse2"})->ArgsProduct({{0, 1, 2, 3, 11}, {0, 1}});
