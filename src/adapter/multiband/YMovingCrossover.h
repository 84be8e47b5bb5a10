#pragma once

#include "adapter/multiband/YBandCrossover.h"

#include <optional>

// A crossover that may get other bands or slopes while it plays. The one before goes on until the new one has
// gathered sound, and then fades into it. Everything is as with YBandCrossover.
class YMovingCrossover {
public:
    void Setup(const YCrossoverLayout& layout, YBandCrossover::Kind kind, YBandCrossover::Slope slope);

    int32_t GetLatency() const { return crossovers[present].GetLatency(); }
    int32_t GetTailSize() const { return crossovers[present].GetTailSize(); }

    void MakeChannel(int32_t place);
    void ForgetSound(); // ends a change too

    // Comes first in each block. While the crossover changes, the bands of both have sound.
    void BeginBlock(int32_t count);
    bool IsChanging() const { return share.has_value(); }

    const float* Delay(int32_t place, const float* input, int32_t count);
    void SplitBand(
        int32_t place, int32_t band, const float* input, float* output, int32_t count, YBlockRamp gain);
    void FollowPhase(float* samples, int32_t count); // in blocks of its own

private:
    // Leads from the crossover before to the present one.
    struct Fade {
        void Start(int32_t samplesToGather, double sampleRate);
        void TurnBack() { position = length - std::max(position, 0); }
        bool IsOver() const { return position >= length; }
        YBlockRamp Advance(int32_t count); // answers the share of the present one

        int32_t length = 0;
        int32_t position = 0; // below 0 while the present one gathers sound
    };

    YBandCrossover crossovers[2];
    YSharedValue<int32_t> present = 0;
    Fade bandFade, followerFade;
    std::optional<YBlockRamp> share; // of the present one, in a block with both
    int32_t longestBlock = 0;
    YArray<float> former; // what the one before gives
    YArray<float> delayed[kMostChannels]; // of the channels in use
};
