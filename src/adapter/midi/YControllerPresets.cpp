/*
 * Connects the preset manager to the state of all MIDI slots: the adapter's StoreControllers both
 * reads a preset and fills one, and a load refreshes the editor whether it succeeded or not.
 */
#include "adapter/midi/YControllerPresets.h"

#include "adapter/YEffectAdapter.h"
#include "io/xml/YStoreContext.h"

YControllerPresets::YControllerPresets(YEffectAdapter& adapter)
    : manager(
        (adapter.settingsPresets ? adapter.settingsPresets->key : adapter.GetName()) + "Controllers", *this)
    , adapter(adapter)
{
}

bool YControllerPresets::LoadPreset(YXMLItem& preset, YControlLink*)
{
    const bool isLoaded = adapter.StoreControllers({YStoreMode::Load, preset});
    adapter.RefreshControllerEditor();
    return isLoaded;
}

bool YControllerPresets::AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing)
{
    // Without a name, nothing is stored.
    return AskNewPresetName(preset, presetCount, owner, replacing)
        && adapter.StoreControllers({YStoreMode::Store, preset});
}
