/*
 * Loads and stores the settings of all modulators as one preset. LoadPreset changes them under the
 * plug-in's lock and then refreshes captions and editors, while AddPreset fills a preset with one
 * sub-item per modulator.
 */
#include "adapter/modulators/YLFOsPresetBase.h"

#include "adapter/YEffectAdapter.h"
#include "io/xml/YStoreContext.h"

YLFOsPresetBase::YLFOsPresetBase(YEffectAdapter& adapter)
    : manager("YModulators", *this)
    , adapter(adapter)
{
}

bool YLFOsPresetBase::LoadPreset(YXMLItem& preset, YControlLink*)
{
    {
        const YLockGuard guard(adapter.pluginMutex);
        // Must come before loading, so that BackUpTargets below finds the parameters' own values
        // and not modulated ones.
        adapter.RestoreModulatedParameters();
        for (YLFO& modulator : adapter.modulators) {
            modulator.StoreInSet({YStoreMode::Load, preset});
            if (modulator.enabled.asSwitch.value) {
                modulator.BackUpTargets(); // the values in the preset may be another song's
            }
        }
    }
    adapter.UpdateModulatorCaptions();
    adapter.RefreshModulatorEditors();
    return true;
}

bool YLFOsPresetBase::AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing)
{
    // The name comes first, so a refusal leaves without anything stored.
    if (!AskNewPresetName(preset, presetCount, owner, replacing)) {
        return false;
    }
    for (YLFO& modulator : adapter.modulators) {
        modulator.Store(
            {YStoreMode::Store, preset.GetOrAddSubItem(modulator.GetItemName())}, YModulatorSettings::All);
    }
    return true;
}
