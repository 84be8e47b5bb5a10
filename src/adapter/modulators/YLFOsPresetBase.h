#pragma once

#include "core/threads/YSharedValue.h"
#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"

class YAudioEffectPluginToAudioPluginAdapter;

// The presets of all modulators at once.
class YLFOsPresetBase : public YPresetTarget {
public:
    explicit YLFOsPresetBase(YAudioEffectPluginToAudioPluginAdapter& adapter);

    bool LoadPreset(YXMLItem& preset, YControlLink* owner) override;
    bool AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing) override;

private:
    YAudioEffectPluginToAudioPluginAdapter& adapter;
    YSharedValue<int32_t> currentPresetIndex = 0;

public:
    YPresetManager manager;
};
