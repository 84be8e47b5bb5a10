#pragma once

#include "adapter/multiband/YBlockRamp.h"
#include "core/threads/YSharedValue.h"
#include "dsp/filters/YCrossoverBankFIR.h"
#include "dsp/filters/YCrossoverBankIIR.h"
#include "plugin/frame/YChannelLayout.h"

// Splits channels into bands, by the kind of crossover that the user chose. All belongs under the lock of the
// block but for the latency and the tail.
class YBandCrossover {
public:
    enum class Kind { Analog, LinearPhase, Hybrid };
    using Slope = YAudioFilters::CrossoverGeneralizedType; // of the analog one

    // Costs little when nothing is new. The kind that is not in use keeps its design. Unless the crossover
    // fitted before, but for the limits of its bands, ForgetSound has to follow.
    void Setup(const YCrossoverLayout& layout, Kind kind, Slope slope);
    bool Fits(int32_t wantedBandCount, Kind kind, Slope slope) const;

    int32_t GetLatency() const { return Splits() && isLinear ? linearScale * kCrossoverLatency : 0; }
    int32_t GetTailSize() const; // in samples

    void MakeChannel(int32_t place); // comes before its first sound
    void ForgetSound(int32_t longestBlock); // blocks up to this length need no memory then

    void BeginBlock(int32_t count); // comes first in each block

    // Takes a block of a channel before it is split, and gives its sound as late as the bands will be.
    const float* Delay(int32_t place, const float* input, int32_t count);

    // Writes one band of a channel, which is silent beyond the last one. The bands of a block come in rising
    // order.
    void SplitBand(
        int32_t place, int32_t band, const float* input, float* output, int32_t count, YBlockRamp gain);

    // Gives sound that was not split the phase that the sum of all bands has. There is one such channel.
    void FollowPhase(float* samples, int32_t count);

private:
    struct Channel {
        YCrossoverChannelStateIIR analog;
        YCrossoverChannelStateFIR linear;
        YArray<double> samples;
        YArrayQueue<float> delay;
        YArray<float> delayed;
    };

    bool Splits() const { return bandCount > 1; }

    YSharedValue<bool> isLinear = false;
    YSharedValue<int32_t> linearScale = 1; // as in YCrossoverBankFIR
    YSharedValue<int32_t> bandCount = 1;
    YCrossoverBankIIR analogBank;
    YCrossoverBankFIR linearBank;
    std::unique_ptr<Channel> channels[kMostChannels]; // those in use
    YIIRState<float> follower[kMaxCrossovers][5];
};
