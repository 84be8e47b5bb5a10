/*
 * Carries out the channel mode by reordering pointers instead of sound. ChooseMode settles order
 * and processedCount, Prepare readies a delay for each output place behind that count, and Split
 * hands out the pointers in that order. Split also notes in isSplit whether the block was
 * rearranged at all. PassOthers and Rejoin go by that, so the three have to run in this sequence
 * for each block.
 */
#include "plugin/frame/YChannelRouter.h"

#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"

#include <numeric>

YChannelModeCounts CountChannels(YChannelMode mode)
{
    switch (mode) {
    case YChannelMode::Left:
    case YChannelMode::Right:
    case YChannelMode::Mono:
    case YChannelMode::Stereo: return {2, 1};
    case YChannelMode::Surround: return {8, 8};
    default: return {2, 2};
    }
}

void YChannelRouter::ChooseMode(
    const YProcessingSettings& settings, int32_t channelsPerGroup, bool hasSurround)
{
    mode = settings.channelMode;
    if (mode == YChannelMode::Surround && !hasSurround) {
        mode = YChannelMode::LeftAndRight;
    }
    int32_t newCount = CountChannels(mode).processed;
    std::iota(std::begin(order), std::end(order), 0);
    // The second channel takes the one place that is processed, and the first passes behind it.
    if (mode == YChannelMode::Right || mode == YChannelMode::Stereo) {
        std::swap(order[0], order[1]);
    } else if (mode == YChannelMode::Surround) {
        // The chosen channels move to the front but keep their sequence: with 0 and 2 chosen out
        // of 4, the order becomes 0, 2, 1, 3 and the processed count 2.
        const int32_t* const firstPassed = std::stable_partition(order, order + channelsPerGroup,
            [&](int32_t channel) -> bool { return settings.surroundChannels[channel]; });
        newCount = static_cast<int32_t>(firstPassed - order);
    }
    processedCount = newCount;
    // A place may carry another channel from now on, so what the old one left in the delay must
    // not come out.
    for (YMovingDelay& delay : delays) {
        delay.Reset();
    }
}

void YChannelRouter::Prepare(const YChannelCounts& newCounts, int32_t newLatency, int32_t longestBlock)
{
    counts = newCounts;
    latency = newLatency;
    for (int32_t group = 0; group < counts.outputGroups; ++group) {
        for (int32_t channel = processedCount; channel < counts.GetChannels(); ++channel) {
            delays[group * kGroupStride + channel].Prepare(latency, longestBlock);
        }
    }
}

YBlock YChannelRouter::Split(const YBlock& block)
{
    // All modes but Surround tell two channels apart.
    const bool hasPair = counts.inputs == 2;
    isSplit = mode == YChannelMode::Surround || (mode != YChannelMode::LeftAndRight && hasPair);
    if (!isSplit) {
        return block;
    }
    YBlock split{};
    split.count = block.count;
    for (int32_t first = 0; first < counts.GetGroups() * kGroupStride; first += kGroupStride) {
        float* const* inputs = block.inputs + first;
        if (IsMidSideMode(mode)) {
            // Works in place, so the block's own inputs change: 0.8 and 0.2 become 0.5 and 0.3.
            // Rejoin takes the sum and the difference of such a pair, which gives 0.8 and 0.2
            // again.
            StereoMatrixSSE(inputs[0], inputs[1], inputs[0], inputs[1], block.count, 0.5f, 0.5f, 0.5f, -0.5f);
        } else if (mode == YChannelMode::LeftAndRightNegative) {
            VectorScale(inputs[1], block.count, -1);
        }
        for (int32_t channel = 0; channel < counts.GetChannels(); ++channel) {
            split.inputs[first + channel] = inputs[order[channel]];
            split.outputs[first + channel] = block.outputs[first + order[channel]];
        }
    }
    return split;
}

void YChannelRouter::PassOthers(const YBlock& split)
{
    if (!isSplit) {
        return;
    }
    for (int32_t group = 0; group < counts.outputGroups; ++group) {
        for (int32_t channel = processedCount; channel < counts.GetChannels(); ++channel) {
            const int32_t place = group * kGroupStride + channel;
            ippsCopy_32f(split.inputs[place], split.outputs[place], split.count);
            delays[place].Process(split.outputs[place], split.count, latency);
        }
    }
}

void YChannelRouter::Rejoin(const YBlock& block)
{
    if (!isSplit || !IsMidSideMode(mode)) {
        return;
    }
    for (int32_t group = 0; group < counts.outputGroups; ++group) {
        float* const* outputs = block.outputs + group * kGroupStride;
        StereoMatrixSSE(outputs[0], outputs[1], outputs[0], outputs[1], block.count, 1, 1, 1, -1);
    }
}
