#pragma once

#include "plugin/frame/YChannelRouter.h"

// Lets the sound pass beside the effect, as late as the effect gives it. When the bypass ends, the dry sound
// goes on until that of the effect has arrived. Then, as when it begins, one fades into the other.
class YBypass {
public:
    void Restart(); // forgets the sound so far; Prepare has to follow
    void Prepare(const YChannelCounts& newCounts, int32_t newChannelsPerGroup, int32_t newLatency,
        int32_t longestBlock, double newSampleRate);

    // Comes before the effect, which may change the inputs, and fades these in when it has had none before.
    void TakeInputs(const YBlock& block, bool isOn);
    bool FeedsEffect() const { return !isOn || fadePosition > 0; } // with the sound of this block
    bool HidesEffect() const { return fadePosition == 0; }
    void MixOutputs(const YBlock& block, int32_t longestWait); // for what is later than the latency says

private:
    int32_t FindArrival(const YBlock& block, int32_t longestWait);
    bool IsEffectHeard(const YBlock& block, int32_t start, int32_t count);
    bool IsDryHeard() const { return isOn || fadePosition < fadeLength; }

    YChannelCounts counts;
    int32_t channelsPerGroup = 0; // with those that the channel mode does not deal with, which are always dry
    int32_t latency = 0;
    double sampleRate = 0;
    YMovingDelay delays[kMostChannels];
    YArray<float> dry[kMostChannels]; // of the block at hand

    bool isOn = false;
    bool isStarting = true; // the first block does not fade
    int32_t fadeLength = 1;
    int32_t fadePosition = 1; // from 0, all dry, to its length

    int32_t fedSamples = 0; // since the effect gets sound again
    double effectEnergy = 0; // since it should be heard
    double dryEnergy = 0;
};
