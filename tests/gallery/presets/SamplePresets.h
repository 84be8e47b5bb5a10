/*
 * Gives a preset manager a target for gallery pages: loading reports success without reading the
 * preset, and adding hands its arguments on to AskNewPresetName.
 */
#pragma once

#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"

// A manager whose presets hold nothing but their names.
struct SamplePresets : YPresetTarget {
    bool LoadPreset(YXMLItem&, YControlLink*) override { return true; }
    bool AddPreset(YXMLItem& preset, int32_t count, YControlLink* list, bool replacing) override
    {
        return AskNewPresetName(preset, count, list, replacing);
    }

    // Declared before the manager, whose initializer uses it.
    YSharedValue<int32_t> currentPresetIndex = 0;
    YPresetManager manager{"Sample", *this, currentPresetIndex};

protected:
    ~SamplePresets() = default;
};
