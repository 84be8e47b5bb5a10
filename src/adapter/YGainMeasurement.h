#pragma once

#include "adapter/YSettingsOrigin.h"

// Has the gain compensated for a scope, so that it is measured. What the user chose stays as it is.
class YGainMeasurement {
public:
    explicit YGainMeasurement(YAudioEffectPluginToAudioPluginAdapter& plugin);
    YGainMeasurement(const YGainMeasurement&) = delete;
    YGainMeasurement& operator=(const YGainMeasurement&) = delete;
    ~YGainMeasurement();

    // Gives the output gain the measured correction. False once another state or slot is there, which it
    // leaves as it is.
    bool Apply();

private:
    YAudioEffectPluginToAudioPluginAdapter& plugin;
    const YSettingsOrigin origin;
};
