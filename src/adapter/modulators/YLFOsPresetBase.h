/*
 * Declares the target through which a preset manager loads and adds presets that span all
 * modulators.
 */
#pragma once

#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"

class YAudioEffectPluginToAudioPluginAdapter;

// The presets of all modulators at once.
class YLFOsPresetBase : public YPresetTarget {
public:
    explicit YLFOsPresetBase(YAudioEffectPluginToAudioPluginAdapter& adapter);

    bool LoadPreset(YXMLItem& preset, YControlLink* owner) override;
    bool AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing) override;

    // Constructed before the adapter reference, so its constructor must not call back into this
    // object.
    YPresetManager manager;

private:
    YAudioEffectPluginToAudioPluginAdapter& adapter;
};
