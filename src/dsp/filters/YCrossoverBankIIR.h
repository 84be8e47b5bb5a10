#pragma once

#include "core/containers/YArray.h"
#include "dsp/filters/YAudioFilters.h"
#include "dsp/filters/YCrossoverLayout.h"

// The crossover without latency. Its bands add up to the input behind all-passes: flat, but for phase.
struct YCrossoverBankIIR {
    using Cascade = YFilterCascade<5>;

    YCrossoverLayout layout;
    YAudioFilters::CrossoverGeneralizedType slope = YAudioFilters::CrossoverGeneralizedType::Slope24;
    Cascade highPass[kMaxCrossovers];
    Cascade lowPass[kMaxCrossovers];
    Cascade allPass[kMaxCrossovers];
};

// Designs again only what is new, so it may be called whenever something could have changed.
void SetupIIRCrossover(
    YCrossoverBankIIR& bank, const YCrossoverLayout& layout, YAudioFilters::CrossoverGeneralizedType slope);

// The filter memory of one channel: every band has its own.
struct YCrossoverChannelStateIIR {
    using CascadeStates = YIIRState<double>[5];

    CascadeStates bands[kMaxBands][2 * kMaxCrossovers];
    CascadeStates allPass[kMaxCrossovers - 1];
    YArray<double> compensated; // the input behind the all-passes of the bands split so far
};

void ResetIIRCrossoverChannel(YCrossoverChannelStateIIR& state);

// Writes one band of a channel; the arrays may be the same. The bands of a block come in rising order. A
// single band writes nothing.
void SplitBandIIR(const YCrossoverBankIIR& bank, YCrossoverChannelStateIIR& state, int32_t band,
    const double* input, double* output, int32_t count);
