#pragma once

#include "dsp/filters/YUpsampler.h"
#include "plugin/frame/YBlockJoint.h"
#include "plugin/frame/YBypass.h"
#include "plugin/frame/YChannelRouter.h"
#include "plugin/frame/YGainCompensationStage.h"
#include "plugin/parameters/YParameterRamps.h"

// A block as the host hands it over, or a part of it.
struct YHostBlock {
    const float* const* inputs; // null, like every pointer inside, for what the host lacks
    float* const* outputs;
    int32_t start; // in the host's channels
    int32_t count;
    YOutputMode mode;
    int32_t inputsPerGroup; // that the host has, -1 when it doesn't tell
    int32_t outputsPerGroup;
};

// The road of a block from the host to the plug-in's processing and back.
class YProcessingFrame {
public:
    explicit YProcessingFrame(YAudioPlugin& plugin)
        : plugin(plugin)
        , ramps(plugin)
    {
    }

    // Both make everything ready for blocks as long as the longest so far, so that the audio thread need not.
    void ChooseChannels(int32_t newChannelsPerGroup); // FitToLatency has to follow
    void FitToLatency();

    void ProcessHostBlock(const YHostBlock& host);

    // What a block leaves that cannot be processed now.
    void WriteSilence(const YHostBlock& host) const;

    // Lets no such block click. Comes after each one, under no lock.
    enum class BlockFate { Processed, Dropped };
    void JoinToLastBlock(const YHostBlock& host, BlockFate fate);

    int32_t GetUpsamplingLatency() const { return upsamplingLatency; } // in samples of the host
    const YChannelRouter& GetRouter() const { return router; }
    YGainCompensationStage& GetGainCompensation() { return gainCompensation; }
    YParameterRamps& GetRamps() { return ramps; }

private:
    // ---- The steps of a block, in their order

    void TakeInputs(const YHostBlock& host, YBlock& block);
    void TakeOutputs(const YHostBlock& host, YBlock& block);
    void EndSound(const YBlock& block);
    int32_t GetLongestDelay() const;
    void Process(const YBlock& block);
    void ProcessUpsampled(const YBlock& block, const YBlockLimits& limits);
    void ProcessRoutedBlock(const YBlock& block, const YBlockLimits& limits);
    void ProcessInParts(YBlock block, const YBlockLimits& limits);
    void AddToHost(const YHostBlock& host, const YBlock& block) const;

    void Reserve(int32_t count);
    void PrepareUpsampling();
    bool FitsLatency() const; // that the plug-in has now
    YUpsamplingSettings GetWantedUpsampling() const;
    const float* FindInput(const YHostBlock& host, int32_t group, int32_t channel) const;

    YAudioPlugin& plugin;
    YParameterRamps ramps;
    YChannelRouter router;
    YGainCompensationStage gainCompensation;
    bool isFresh = true; // no sound came since the channels were chosen

    YChannelCounts counts;
    int32_t channelsPerGroup = 0; // with those that the channel mode does not deal with
    int32_t latency = 0; // of everything, in samples of the host
    int32_t longestBlock = 1024;

    YArray<float> inputs[kMostChannels];
    YArray<float> outputs[kMostChannels]; // where the host's own cannot be written to
    YBypass bypass;
    BlockFate lastFate = BlockFate::Processed;
    YBlockJoint inputJoints[kMostChannels];
    YBlockJoint outputJoints[kMostChannels];
    int32_t soundToEnd = 0; // in samples, that the effect would still give to silence

    YUpsamplingSettings upsampling; // in force
    std::unique_ptr<YUpsampler> upsamplers[kMostChannels]; // made when they are needed first
    YSharedValue<int32_t> upsamplingLatency = 0;
};
