/*
 * Compares the library's filters with a plain loop, on blocks of 256 samples. One low-pass section
 * is run both ways, then a six-band crossover against 44 plain sections, and last the FIR
 * crossover with the same bands. Filters and their states are set up before the timed loops, so
 * the memory of the signal carries over from pass to pass as in a running stream.
 */
#include "dsp/VectorRoutines.h"
#include "dsp/filters/YCrossoverBankFIR.h"
#include "dsp/filters/YCrossoverBankIIR.h"

#include <benchmark/benchmark.h>

#include <memory>
#include <vector>

namespace {

constexpr int32_t kBlock = 256;

// The plain loop that the filters are measured against.
struct HandWrittenSection {
    explicit HandWrittenSection(const YAudioFilters::Filter<double>& design)
        : design(design)
    {
    }

    // Works in place. The two memories hold what earlier samples still add to later outputs. The
    // feedback coefficients come negated, so they are added here.
    template <typename Sample> void Run(Sample* samples)
    {
        const auto [b0, b1, b2, a1, a2] =
            std::array{design.b0, design.b1, design.b2, design.negA1, design.negA2};
        // Locals spare a store for each sample: with double samples the compiler would have to
        // assume that the buffer may overlap the members.
        double first = memory1, second = memory2;
        for (int32_t i = 0; i < kBlock; ++i) {
            const double input = samples[i];
            const double output = b0 * input + first;
            // Needs the old `second`, so it must come before the next line. Swapped, the b2 and a2
            // terms would arrive one sample early.
            first = b1 * input + a1 * output + second;
            second = b2 * input + a2 * output;
            // The guard goes into the buffer only; the memories above were fed with the output
            // without it.
            samples[i] = static_cast<Sample>(output) + kDenormalGuard;
        }
        memory1 = first;
        memory2 = second;
    }

    YAudioFilters::Filter<double> design;
    double memory1 = 0;
    double memory2 = 0;
};

YAudioFilters::Filter<double> LowPass()
{
    YAudioFilters::Filter<double> section;
    section.Setup(YAudioFilters::FilterType::LowPass, 0, 1000, 48000, 0.7);
    return section;
}

void OneBiquad(benchmark::State& state)
{
    YFilterCascade<1> cascade{{LowPass()}, 1};
    YIIRState<float> states[1];
    std::vector<float> samples(kBlock, 0.5f);
    for (auto _ : state) {
        ApplyFilterCascade(cascade, states, samples.data(), samples.data(), kBlock);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(OneBiquad);

void OneBiquadByHand(benchmark::State& state)
{
    HandWrittenSection section(LowPass());
    std::vector<float> samples(kBlock, 0.5f);
    for (auto _ : state) {
        section.Run(samples.data());
        benchmark::ClobberMemory();
    }
}
BENCHMARK(OneBiquadByHand);

const YCrossoverLayout kSixBands{6, {120, 500, 1300, 4000, 11000}, 48000};

// Six bands at 24 dB per octave take 44 sections.
void Crossover(benchmark::State& state)
{
    YCrossoverBankIIR bank;
    SetupIIRCrossover(bank, kSixBands, YAudioFilters::CrossoverGeneralizedType::Slope24);
    YCrossoverChannelStateIIR channel;
    const std::vector<double> input(kBlock, 0.5);
    std::vector<double> output(kBlock);
    for (auto _ : state) {
        // The bands share one input and one channel state. All six results go to the same buffer,
        // as only the time counts.
        for (int32_t band = 0; band < 6; ++band) {
            SplitBandIIR(bank, channel, band, input.data(), output.data(), kBlock);
            benchmark::ClobberMemory();
        }
    }
}
BENCHMARK(Crossover);

void CrossoverByHand(benchmark::State& state)
{
    // The sections run one after another over the same buffer, so each takes the result of the one
    // before.
    std::vector<HandWrittenSection> sections(44, HandWrittenSection(LowPass()));
    std::vector<double> output(kBlock, 0.5);
    for (auto _ : state) {
        for (HandWrittenSection& section : sections) {
            section.Run(output.data());
        }
        benchmark::ClobberMemory();
    }
}
BENCHMARK(CrossoverByHand);

void LinearPhaseCrossover(benchmark::State& state)
{
    const auto bank = std::make_unique<YCrossoverBankFIR>();
    const auto channel = std::make_unique<YCrossoverChannelStateFIR>();
    SetupFIRCrossover(*bank, kSixBands, YFIRCrossoverType::Linear);
    const std::vector<float> input(kBlock, 0.5f);
    std::vector<float> output(kBlock);
    for (auto _ : state) {
        for (int32_t band = 0; band < 6; ++band) {
            SplitBandFIR(*bank, *channel, band, input.data(), output.data(), kBlock);
        }
    }
}
BENCHMARK(LinearPhaseCrossover);

} // namespace
