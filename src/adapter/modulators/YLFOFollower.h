#pragma once

#include "adapter/modulators/YLFOSource.h"
#include "dsp/filters/YSideChainFilter.h"
#include "dsp/followers/YAttackReleaseProcessor.h"
#include "plugin/frame/YChannelLayout.h"

// Follows the level of the input.
class YLFOFollower : public YLFOSource {
public:
    YLFOFollower();

    void Store(const YStoreContext& context); // the item of the follower itself

    void InitProcessing(double sampleRate, YSynchronizer& lock);
    void ApplySettings(); // under that lock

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
    YParameterDescriptor threshold; // compared with the power of all channels
    YParameterDescriptor bandPassMin; // log10 of Hz
    YParameterDescriptor bandPassMax;
    YParameterDescriptor bandPassQ;

    YSideChainFilter sideChain; // its band is that of the settings above, and so are the four times here
    YDynamicsProcessorFollower::YAttackReleaseProcessor processor;
    YAttackReleaseSettings processorSettings;

private:
    void StoreAdvanced(const YStoreContext& context);
    void ResetAdvanced();
    bool TakeTimes(YAttackReleaseSettings& settings) const; // whether any was another one
    void ForgetSound();
    void UpdateBand();
    double MeasureLevel(const YModulatorBlock& block);
    double FindPosition(double amplitude) const;

    double level = 0; // 0 to 1, of the last block
    YSideChainFilter::ChannelState channels[kGroupStride];
    YAttackReleaseChannel state;
    YArray<float> filtered; // one channel; both only grow
    YArray<float> power; // of all channels
};
