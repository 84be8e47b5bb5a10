#pragma once

#include "core/threads/YSharedValue.h"
#include "values/SoundIdentifiers.h"

// What the user chooses about the processing as a whole.
struct YProcessingSettings {
    // From the next block on
    YSharedValue<bool> bypass = false;
    YSharedValue<bool> gainCompensation = false;
    YSharedValue<bool> measuresGain = false; // compensates for a while, whatever the user chose

    YSharedValue<bool> highQualityUpsampling = true; // soon after, at the price of latency

    // From InitProcessing on
    YSharedValue<YChannelMode> channelMode = YChannelMode::LeftAndRight;
    YSharedValue<bool> surroundChannels[8] = {true, true, true, true, true, true, true, true};
    YSharedValue<double> gainCompensationSeconds = 0.4; // over which it measures
};

// How many channels of a group a mode deals with, and how many of these the plug-in gets.
struct YChannelModeCounts {
    int32_t streams;
    int32_t processed;
};
YChannelModeCounts CountChannels(YChannelMode mode);

// Mono is the middle of the stereo picture then, Stereo its sides.
constexpr bool IsMidSideMode(YChannelMode mode)
{
    return mode == YChannelMode::Mono || mode == YChannelMode::Stereo || mode == YChannelMode::MonoAndStereo;
}
