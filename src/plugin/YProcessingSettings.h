#pragma once

#include "plugin/YChannelMode.h"
#include "core/YSharedValue.h"

// What the user chooses about the processing as a whole. The audio thread follows the first two from one
// block to the next; the others wait for InitProcessing.
struct YProcessingSettings {
    YSharedValue<bool> bypass = false;
    YSharedValue<bool> highQualityUpsampling = true;

    YSharedValue<YChannelMode> channelMode = YChannelMode::LeftAndRight;
    YSharedValue<bool> surroundChannels[8] = {true, true, true, true, true, true, true, true};
    YSharedValue<bool> gainCompensation = false;
};
