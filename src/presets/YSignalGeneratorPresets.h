#pragma once

#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"

class YSignalGenerator;

// The presets of one signal generator, for whoever owns it.
class YSignalGeneratorPresets : public YPresetTarget {
public:
    explicit YSignalGeneratorPresets(YSignalGenerator& generator);

    bool LoadPreset(YXMLItem& preset, YControlLink* owner) override;
    bool AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing) override;

    YPresetManager manager;

private:
    YSignalGenerator& generator;
};
