#pragma once

#include <cstdint>

class YAudioEffectPluginToAudioPluginAdapter;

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
    const uint32_t loadsBefore;
    const int32_t slotBefore;
};
