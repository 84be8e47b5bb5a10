#pragma once

#include "adapter/modulators/YLFOSource.h"
#include "dsp/YAttackReleaseProcessor.h"
#include "dsp/YSideChainFilter.h"

// Follows the level of the input.
class YLFOFollower {
public:
    static constexpr int32_t kMostChannels = 8;

    void ResetSettings();
    void Store(const YStoreContext& context); // the item of the follower itself

    void InitProcessing(double sampleRate, YSynchronizer& lock);

    // The value for this block, -1 to 1, which is that of the sound before it.
    double Process(const YModulatorBlock& block, const YSignalGenerator& signal);

    YLFOShaping shaping;
    YParameterDescriptor attack; // seconds, like the next three
    YParameterDescriptor release;
    YParameterDescriptor hold;
    YParameterDescriptor rmsLength;
    YSharedValue<bool> maximize = false; // only tells whether the sound is above the threshold
    YSharedValue<YLFOFollowerMode> mode = YLFOFollowerMode::Logarithmic;
    YParameterDescriptor levelMin; // dB
    YParameterDescriptor levelMax;
    YParameterDescriptor threshold; // an amplitude
    YParameterDescriptor bandPassMin; // log10 of Hz
    YParameterDescriptor bandPassMax;
    YParameterDescriptor bandPassQ;

    YSideChainFilter sideChain;
    YDynamicsProcessorFollower::YAttackReleaseProcessor processor;
    YAttackReleaseSettings processorSettings; // the times are those above

private:
    double level = 0; // 0 to 1, of the last block
    YSideChainFilter::ChannelState channels[kMostChannels];
    YAttackReleaseChannel state;
    YArray<float> buffers[kMostChannels]; // these only grow
};
