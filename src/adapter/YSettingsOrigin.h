#pragma once

#include <cstdint>

class YAudioEffectPluginToAudioPluginAdapter;

// Tells the project and the slot of a moment from later ones, whose settings must be left alone.
class YSettingsOrigin {
public:
    explicit YSettingsOrigin(const YAudioEffectPluginToAudioPluginAdapter& adapter);
    bool operator==(const YSettingsOrigin&) const = default;

private:
    uint32_t loadedStateCount;
    int32_t slot;
};
