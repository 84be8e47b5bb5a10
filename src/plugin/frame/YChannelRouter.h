#pragma once

#include "dsp/filters/YMovingDelay.h"
#include "plugin/frame/YChannelLayout.h"
#include "plugin/frame/YProcessingSettings.h"

// The channels of a block, kGroupStride places for each group. Every input has memory of its own.
struct YBlock {
    float* inputs[kMostChannels];
    float* outputs[kMostChannels];
    int32_t count;
};

// How many groups there are, and how many channels of each the channel mode deals with.
struct YChannelCounts {
    int32_t inputGroups = 0;
    int32_t outputGroups = 0;
    int32_t inputs = 0;
    int32_t outputs = 0;

    int32_t GetGroups() const { return std::max(inputGroups, outputGroups); }
    int32_t GetChannels() const { return std::max(inputs, outputs); }
};

// Gives the plug-in the part of each group that the channel mode chooses, in the first places, and lets the
// rest pass with the delay of the processing.
class YChannelRouter {
public:
    // Comes first, since the plug-in's channel counts depend on it. Without surround groups its mode, which a
    // project from elsewhere may have, works like the left and right one.
    void ChooseMode(const YProcessingSettings& settings, int32_t channelsPerGroup, bool hasSurround);
    YChannelMode GetMode() const { return mode; }
    int32_t GetProcessedCount() const { return processedCount; } // at most, in each group

    void Prepare(const YChannelCounts& newCounts, int32_t latency, int32_t longestBlock);

    // Around the processing of a block: Split changes the inputs and sorts the channels, so that those that
    // pass stand last. PassOthers takes care of these, and Rejoin turns the outputs back.
    YBlock Split(const YBlock& block);
    void PassOthers(const YBlock& split);
    void Rejoin(const YBlock& block);

    // Whether the second channel of each group passes beside the one that is processed.
    bool PassesSecond() const { return isSplit && mode != YChannelMode::Surround && processedCount == 1; }

private:
    YSharedValue<YChannelMode> mode = YChannelMode::LeftAndRight;
    YSharedValue<int32_t> processedCount = 2;
    int32_t order[kGroupStride] = {0, 1, 2, 3, 4, 5, 6, 7}; // of a group's channels after the split
    YChannelCounts counts;
    int32_t latency = 0;
    YMovingDelay delays[kMostChannels];
    bool isSplit = false; // the block at hand
};
