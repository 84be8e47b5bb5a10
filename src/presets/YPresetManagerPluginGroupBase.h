#pragma once

#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"

class YPlugin;

// The presets of one group of an effect's parameters. The effect owns them, and links the group's descriptor
// to `manager`. Groups with the same key share a library.
class YPresetManagerPluginGroupBase : public YPresetTarget {
public:
    YPresetManagerPluginGroupBase(const YString& key, YPlugin& effect, int32_t firstParameter);

    bool LoadPreset(YXMLItem& preset, YControlLink* owner) override;
    bool AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing) override;

    YPresetManager manager;

private:
    YPlugin& effect;
    const int32_t firstParameter;
};
