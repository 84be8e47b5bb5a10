#pragma once

#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"

class YAudioEffectPluginToAudioPluginMultiBandAdapter;

// What the user does with the effect of one band as a whole: presets, clipboard and random settings.
class YBandSettings : public YPresetTarget {
public:
    YBandSettings(YAudioEffectPluginToAudioPluginMultiBandAdapter& adapter, int32_t band);

    bool LoadPreset(YXMLItem& preset, YControlLink* owner) override;
    bool AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing) override;

    void OnCopyClick();
    void OnPasteClick(); // throws when the clipboard holds settings of the whole plug-in
    void OnResetClick();
    void OnRandomClick(uint32_t keys); // of YKey

    void Randomize(); // from presets, now and then all anew

    YPresetManager presets;

private:
    template <typename Change> void ChangeEffect(const Change& change);
    void SaveEffect(YXMLItem& settings); // as it is without modulators

    YAudioEffectPluginToAudioPluginMultiBandAdapter& adapter;
    const int32_t band;
};
