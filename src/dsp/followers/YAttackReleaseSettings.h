#pragma once

#include "core/threads/YSharedValue.h"
#include "values/SoundIdentifiers.h"

struct YStoreContext;

// How an envelope follower measures a level and lets it rise and fall. Times are in seconds.
struct YAttackReleaseSettings {
    void Reset(); // all but the sample rate
    void Store(const YStoreContext& context);

    double sampleRate = 44100;
    YSharedValue<double> attack = 0.001;
    YSharedValue<double> release = 0.01;
    double autoReleaseSpeed = 0.1;
    double threshold = 0.3; // a level, for the release times that depend on it
    YSharedValue<double> rmsLength = 0;
    YSharedValue<double> peakHold = 0;
    bool trueRMS = true;
    YReleaseTimeMode releaseTimeMode = YReleaseTimeMode::Manual;
    YAttackReleaseMode attackMode = YAttackReleaseMode::Fast;
    YAttackReleaseMode releaseMode = YAttackReleaseMode::Fast;
};
