/*
 * Loads and saves modulators for songs, the clipboard and presets. All of these end in
 * YLFO::Store, where the context gives the direction and the extent says whether the switch and
 * the targets take part. Sets and the clipboard carry everything, while presets leave switch and
 * targets out. A paste goes through Replace, which gives the old targets their values back first
 * and takes new backups afterwards.
 */
#include "adapter/StoredSettings.h"
#include "adapter/YEffectAdapter.h"
#include "core/Clipboard.h"
#include "core/text/NumberText.h"
#include "io/xml/StoredParts.h"
#include "io/xml/XMLDocuments.h"

void YLFOParameter::Store(const YStoreContext& context, YAudioPlugin& plugin)
{
    YParameterToEdit::Store(context, plugin);
    // Saved along with the target, so that a song stored while the parameter was modulated can
    // still give it its own value back.
    StoreSetting(context, "ValueBackup", valueBackup, kNone);
}

void YLFO::StoreTarget(YLFOParameter& target, const YStoreContext& context) { target.Store(context, *owner); }

void YLFO::Store(const YStoreContext& context, YModulatorSettings extent)
{
    const YLockGuard guard(owner->pluginMutex);
    const auto getPart = [&context](const char* name) {
        return YStoreContext(context.mode, context.item->GetOrAddSubItem(name));
    };

    if (extent == YModulatorSettings::All) {
        StoreSetting(context, "Enabled", enabled);
        StoreTargets(context);
    }
    StoreSetting(context, "Frequency", frequency, 0.1);
    StoreSetting(context, "HiSpeed", hiSpeed);
    StoreSetting(context, "RestoreWhenDisabled", restoreWhenDisabled);
    StoreSetting(context, "PhaseSyncGroup", phaseSyncGroup);
    StoreNamedSetting(context, "Mode", mode);
    StoreSetting(context, "SideChain", sideChain);
    StoreSetting(context, "AutomationR", automationR);
    StoreSetting(context, "AutomationW", automationW);
    StoreRangedSetting(context, "AutomatedValue", automatedValue, 0.5);
    StoreKeptSetting(context, "CurrentPresetIndex", currentPresetIndex);

    settings.Store(getPart("MIDIReset"));
    const YStoreContext followerPart = getPart("Envelope");
    const YString* const formerSwitch = followerPart.item->FindAttribute("Enabled"); // of early versions
    if (!context.IsStoring() && formerSwitch) {
        // This comes after Mode was read and overrides it: 0 gives Normal, any other number
        // Envelope.
        mode = StringToInteger(*formerSwitch) != 0 ? YModulatorMode::Envelope : YModulatorMode::Normal;
    }
    follower.Store(followerPart);
    envelope.adsr.Store(getPart("MIDIEnvelope"));
    envelope.Store(getPart("AudioEnvelope"));
    randomizer.Store(getPart("Random"));
    pitch.Store(getPart("Pitch"));

    const YStoreContext signalPart = getPart("Signal");
    if (context.IsStoring()) {
        signal.SaveToXml(*signalPart.item);
    } else {
        signal.LoadFromXml(*signalPart.item);
    }
    sync.Store(getPart("Sync"));

    if (!context.IsStoring()) {
        // The box is not stored itself but follows the switch.
        enableBox = enabled.asSwitch.value;
        // Both ends are valid: 0 means no group and kCount is the last one, while -1 or kCount + 1
        // turns into 0.
        if (phaseSyncGroup < 0 || phaseSyncGroup > YPhaseSyncGroups::kCount) {
            phaseSyncGroup = 0;
        }
        // A preset leaves the targets alone, so their backups and this flag still hold.
        if (extent == YModulatorSettings::All) {
            // The backups were saved with the modulated parameters.
            holdsTargets = enabled.asSwitch.value && owner->modulatorsEnabled;
        }
        CancelLearn();
        owner->RestartParameterRamps();
    }
}

// The switch is tested twice because Store may change it: first it speaks for the old targets,
// then for the new ones. Processing needs pluginMutex too, so no block can run between these
// steps.
void YLFO::Replace(const YStoreContext& context)
{
    const YLockGuard guard(owner->pluginMutex);
    if (enabled.asSwitch.value) {
        RestoreTargets(); // it forgets them
    }
    Store(context, YModulatorSettings::All);
    if (enabled.asSwitch.value) {
        BackUpTargets(); // the stored values may be another song's
    }
}

// The index counts from 0 here, but from 1 in captions and host parameters: "LFO0" is "Modulator
// 1". Stored sets are read by these names, so a change would lose their modulators.
YString YLFO::GetItemName() const { return "LFO" + IntegerToString(index); }

void YLFO::StoreInSet(const YStoreContext& set)
{
    StoreUnlessNew(set, GetItemName(), owner->newModulator,
        [this](const YStoreContext& item) { Store(item, YModulatorSettings::All); });
}

// ---- Clipboard

static int32_t GetClipboardFormat() { return RegisterClipboardFormatName("CorvelleModulator"); }

void YLFO::CopyToClipboard()
{
    YStoreDocument document(YStoreMode::Store, "Modulator");
    Store(document, YModulatorSettings::All);
    CopyXMLToClipboard(GetClipboardFormat(), document.root);
}

void YLFO::PasteFromClipboard()
{
    YStoreDocument document(YStoreMode::Load, {});
    // This throws when there is nothing to paste, before Replace has touched the modulator.
    ReadXMLFromClipboard(GetClipboardFormat(), document.root);
    Replace(document);
    owner->UpdateModulatorCaptions();
    owner->RefreshModulatorEditors();
}

// ---- Presets

bool YLFO::LoadPreset(YXMLItem& preset, YControlLink*)
{
    // Replace is not needed, since neither the switch nor the targets change.
    Store({YStoreMode::Load, preset}, YModulatorSettings::WithoutTargets);
    owner->UpdateModulatorCaptions();
    owner->RefreshModulatorEditors();
    return true;
}

bool YLFO::AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* control, bool replacing)
{
    if (!AskNewPresetName(preset, presetCount, control, replacing)) {
        return false;
    }
    Store({YStoreMode::Store, preset}, YModulatorSettings::WithoutTargets);
    return true;
}
