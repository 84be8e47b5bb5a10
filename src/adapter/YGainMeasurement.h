#pragma once

#include <cstdint>

class YAudioEffectPluginToAudioPluginAdapter;

// Switches the gain compensation on for a scope, so that it measures. Afterwards it is as it was, or as a
// state that was loaded meanwhile has it.
class YGainMeasurement {
public:
    explicit YGainMeasurement(YAudioEffectPluginToAudioPluginAdapter& plugin);
    YGainMeasurement(const YGainMeasurement&) = delete;
    YGainMeasurement& operator=(const YGainMeasurement&) = delete;
    ~YGainMeasurement();

    // Gives the output gain the measured correction. False after a load, which it leaves as it is.
    bool Apply();

private:
    bool IsOutdated() const;

    YAudioEffectPluginToAudioPluginAdapter& plugin;
    uint32_t loadsBefore;
    bool wasOn;
};
