/*
 * Connects a signal generator to a preset manager and has it computed anew after each preset.
 */
#include "presets/YSignalGeneratorPresets.h"

#include "dsp/generator/YSignalGenerator.h"

// Here generator is the parameter, as the member is bound after the manager. The manager shares
// the generator's preset number instead of using its own.
YSignalGeneratorPresets::YSignalGeneratorPresets(YSignalGenerator& generator)
    : manager("YSignalGenerator", *this, generator.currentPresetIndex)
    , generator(generator)
{
}

bool YSignalGeneratorPresets::LoadPreset(YXMLItem& preset, YControlLink*)
{
    generator.LoadFromXml(preset, YSignalSettings::ModeInUse);
    generator.Compute();
    return true;
}

bool YSignalGeneratorPresets::AddPreset(
    YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing)
{
    if (!AskNewPresetName(preset, presetCount, owner, replacing)) {
        return false;
    }
    generator.SaveToXml(preset, YSignalSettings::ModeInUse);
    return true;
}
