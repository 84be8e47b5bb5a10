#pragma once

#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"

class YAudioEffectPluginToAudioPluginAdapter;

// The presets of all controller and note slots at once. They hold neither the switches of the two kinds nor
// the preset trigger.
class YControllerPresets : public YPresetTarget {
public:
    explicit YControllerPresets(YAudioEffectPluginToAudioPluginAdapter& adapter);

    bool LoadPreset(YXMLItem& preset, YControlLink* owner) override;
    bool AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing) override;

    YPresetManager manager;

private:
    YAudioEffectPluginToAudioPluginAdapter& adapter;
};
