/*
 * Lets a preset manager load and store one group of an effect's parameters, and tells the effect
 * after each load.
 */
#include "presets/YPresetManagerPluginGroupBase.h"

#include "plugin/YPlugin.h"

// The manager is built first and only keeps the reference to this target, so the members after it
// may still be unset.
YPresetManagerPluginGroupBase::YPresetManagerPluginGroupBase(
    const YString& key, YPlugin& effect, int32_t firstParameter)
    : manager(key, *this)
    , effect(effect)
    , firstParameter(firstParameter)
{
}

bool YPresetManagerPluginGroupBase::LoadPreset(YXMLItem& preset, YControlLink*)
{
    effect.LoadParameterGroup(firstParameter, preset);
    effect.OnParametersChanged();
    effect.NotifyPresetChange(-1);
    return true;
}

bool YPresetManagerPluginGroupBase::AddPreset(
    YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing)
{
    if (!AskNewPresetName(preset, presetCount, owner, replacing)) {
        return false;
    }
    effect.SaveParameterGroup(firstParameter, preset);
    return true;
}
