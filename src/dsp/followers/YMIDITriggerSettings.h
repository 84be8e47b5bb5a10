#pragma once

#include "core/threads/YSharedValue.h"

struct YStoreContext;

// Which notes start something anew, such as the cycle of a modulator.
struct YMIDITriggerSettings {
    void Store(const YStoreContext& context);

    YSharedValue<bool> enabled = false;
    YSharedValue<bool> noteOn = true;
    YSharedValue<bool> noteOnOnlyFirst = false; // only when no other note is held
    YSharedValue<bool> noteOff = false;
    YSharedValue<bool> noteOffOnlyLast = false; // only when no note is held any more
    YSharedValue<double> minVelocity = 0.0;
    YSharedValue<double> maxVelocity = 1.0;
    YSharedValue<int32_t> minNote = 0;
    YSharedValue<int32_t> maxNote = 127;
    YSharedValue<int32_t> channel = 0; // 0: any; 1 to 16
    YSharedValue<double> phase = 0.0; // where the cycle starts
};
