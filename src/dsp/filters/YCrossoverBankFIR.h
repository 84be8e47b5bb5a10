#pragma once

#include "dsp/filters/Delay.h"
#include "dsp/filters/YCrossoverLayout.h"
#include "dsp/filters/YFIRKernel.h"

#include <span>

// How wide a linear-phase crossover mixes neighbouring bands.
enum class YFIRCrossoverType {
    Linear, // as narrow as the kernels allow
    Hybrid, // in proportion to the frequency, which rings less
};

// The crossover that leaves phases alone. Its bands add up to the input, `scale` times kCrossoverLatency
// samples late.
struct YCrossoverBankFIR {
    YCrossoverLayout layout;
    YFIRCrossoverType type = YFIRCrossoverType::Linear;
    YFIRKernel<4096> bands[kMaxBands];
    bool hasNewShape = false; // frequencies or a type that the kernels do not know of yet
    int32_t scale = 1; // of the kernels, which last as long at high sample rates as at 48000 Hz
    std::vector<float> highPass; // for the design alone
};

inline constexpr int32_t kCrossoverLatency = 3072;

// May be called whenever something could have changed. While the bands stay the same, their frequencies and
// the type wait for MoveFIRCrossover.
void SetupFIRCrossover(YCrossoverBankFIR& bank, const YCrossoverLayout& layout, YFIRCrossoverType type);

struct YCrossoverChannelStateFIR {
    ResamplingStage2048 stages[kMaxBands];
    YAudioFilters::Delay<float> lowestBand, highestBand;
    int32_t scale = 0; // of the kernels that it is ready for; 0: none yet
};

// Forgets the sound and gets ready for the kernels of the bank.
void ResetFIRCrossoverChannel(YCrossoverBankFIR& bank, YCrossoverChannelStateFIR& state);
void ReserveFIRCrossoverChannel(YCrossoverChannelStateFIR& state, int32_t longestBlock);

// Comes before a block of all channels, the first of which is in use, and brings what has moved into force
// every 40 ms or so. All bands get it at the same moment, or they would not add up.
void MoveFIRCrossover(
    YCrossoverBankFIR& bank, std::span<YCrossoverChannelStateFIR* const> channels, int32_t count);

// Writes one band of a channel; the arrays may be the same. A single band writes nothing.
void SplitBandFIR(YCrossoverBankFIR& bank, YCrossoverChannelStateFIR& state, int32_t band, const float* input,
    float* output, int32_t count);
