/*
 * Runs the plug-in: its start, its saved state, its slots of settings and the buttons of the
 * editor's header. The active slot's settings live in the plug-in itself, while the array of slots
 * holds those of the others. A switch is first asked for in requestedSlot, by the user or by a
 * MIDI program change; OnChangePreset then takes the locks, stores the present settings in their
 * slot and loads the wanted one. Requests wait while a morph runs.
 */
#include "product/YCorvelleAudioEffectPlugin.h"

#include "adapter/StoredSettings.h"
#include "adapter/multiband/SettingsClipboard.h"
#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "editor/frame/YEditorHeader.h"
#include "editor/frame/YEditorShell.h"
#include "effect/YPitchAudioEffectPlugin.h"
#include "io/Configuration.h"
#include "plugin/HeldKeys.h"
#include "plugin/HostEntries.h"
#include "presets/Crossbreeding.h"

std::unique_ptr<YAudioPlugin> YCreateAudioPluginInstance()
{
    auto plugin = std::make_unique<YCorvelleAudioEffectPlugin>();
    if (!plugin->Initialize()) {
        throw TranslatedError(YErrorKind::General, "Error creating plugin.");
    }
    return plugin;
}

YCorvelleAudioEffectPlugin::YCorvelleAudioEffectPlugin()
{
    editor = std::make_unique<YEditorShell>(*this, YSize{kLeastEditorWidth, 0},
        [this](YControl& window) { return CreateProductEditor(*this, *this, window); });
    sortsAdapters = GetAutomationCompatibilityMode();
}

YCorvelleAudioEffectPlugin::~YCorvelleAudioEffectPlugin()
{
    RunGuarded("YCorvelleAudioEffectPlugin::~YCorvelleAudioEffectPlugin", [this] {
        editor.reset();
        ClearAutomationAdapters(); // the thread of the updates may ask this class until then
    });
}

bool YCorvelleAudioEffectPlugin::Initialize()
{
    bool isComplete = YMultiBandAdapter::Initialize("Brisalto", YPitchAudioEffectPluginInterface);
    RunGuarded("YCorvelleAudioEffectPlugin::Initialize", [&] {
        settingsPresets = std::make_unique<YPresetManager>(name, *this, currentPresetIndex);
        activeSlot = requestedSlot = 0; // whatever the user's default settings say
        isComplete = isComplete && StoreSettings({YStoreMode::Store, slots[0]});
        // The other slots start as copies of the first, so that a switch to one finds settings to
        // load.
        std::fill(slots + 1, std::end(slots), slots[0]);
        InitProcessing();
    });
    return isComplete;
}

// ---- State

bool YCorvelleAudioEffectPlugin::StoreState(const YStoreContext& context)
{
    const bool isComplete = StoreGuarded("YCorvelleAudioEffectPlugin::Store", [&] {
        // A loaded number goes through a local and is clamped, so a stored 0 gives a factor of 1.
        int32_t factor = upsampling;
        StoreKeptNumber(context, "upsampling", factor);
        if (!context.IsStoring()) {
            upsampling = std::clamp(factor, 1, kMostUpsampling);
            settings.highQualityUpsampling = true; // the only kind that early versions had
        }
        StoreKeptSetting(context, "hqupsampling", settings.highQualityUpsampling);
        StoreKeptSetting(context, "AGC", settings.gainCompensation);
        if (!context.IsStoring()) {
            UpdateUpsamplingFactor();
        }
        StoreSlots(context);
    });
    // The base comes first in the condition, so it stores or loads its part even when this one
    // failed.
    return YMultiBandAdapter::StoreState(context) && isComplete;
}

void YCorvelleAudioEffectPlugin::StoreSlots(const YStoreContext& context)
{
    int32_t slot = activeSlot;
    StoreKeptNumber(context, "PresetIndex", slot);
    if (!context.IsStoring()) {
        if (slot >= 0 && slot < kSlotCount) {
            activeSlot = slot;
        }
        // Without this, the next MIDI event would switch to a slot asked for before the load.
        requestedSlot = activeSlot;
        AbandonMorph();
    }
    // Needs activeSlot settled above, as it decides which slot is left out: with slot 2 active,
    // Preset2 is neither written nor read. A slot that the state lacks keeps its settings.
    for (int32_t i = 0; i < kSlotCount; ++i) {
        const YString key = "Preset" + IntegerToString(i);
        if (i == activeSlot) {
            continue; // the state itself holds its settings
        }
        if (context.IsStoring()) {
            YXMLItem& item = context.item->GetOrAddSubItem(key);
            item = slots[i];
            // The assignment can bring another name along, and loading looks for the key.
            item.SetName(key);
        } else if (const YXMLItem* item = context.item->FindSubItem(key)) {
            slots[i] = *item;
        }
    }
}

// Cancelling the morph would bring the former settings back.
bool YCorvelleAudioEffectPlugin::LoadPreset(YXMLItem& preset, YControlLink* owner)
{
    const LockAll lock(*this);
    AbandonMorph();
    return YMultiBandAdapter::LoadPreset(preset, owner);
}

// ---- Slots

void YCorvelleAudioEffectPlugin::SelectSlot(int32_t slot)
{
    requestedSlot = std::clamp(slot, 0, kSlotCount - 1);
    OnChangePreset();
}

// The previous slot is the present one where a state brought it.
void YCorvelleAudioEffectPlugin::OnABClick()
{
    // From slot 1 with 3 as the previous one, this goes to 3, and the next click back to 1. Where
    // both are the same, slot 0 leads to 1 and the others to 0.
    SelectSlot(previousSlot != activeSlot ? previousSlot : activeSlot == 0 ? 1 : 0);
}

void YCorvelleAudioEffectPlugin::OnChangePreset(FrameGuard::For purpose)
{
    // A cheap test without the locks, as each MIDI event comes through here; it is repeated under
    // them.
    if (requestedSlot == activeSlot || morphing) {
        return;
    }
    RunGuarded("YCorvelleAudioEffectPlugin::OnChangePreset", [&] {
        const LockAll lock(*this, purpose);
        // Copied once, since SelectSlot changes the request without these locks.
        const int32_t slot = requestedSlot;
        if (slot == activeSlot || morphing) {
            return; // another thread was faster
        }
        YXMLItem present;
        if (!StoreSettings({YStoreMode::Store, present})) {
            // Going on would lose the present settings. The request is dropped, or each further
            // MIDI event would try again.
            requestedSlot = activeSlot;
            return;
        }
        slots[activeSlot] = present;
        previousSlot = activeSlot;
        activeSlot = slot;
        loadsSameSettings = present.HasSameContents(slots[slot]);
        StoreSettings({YStoreMode::Load, slots[slot]});
        loadsSameSettings = false;
        SendAllAutomation();
    });
    // Returning above leaves only the guarded function, so the view is refreshed also when the
    // settings could not be stored.
    RequestViewUpdate(YEffectAdapterView::PresetSlots);
}

// MIDI comes with `pluginMutex` held, and other settings need the locks before it. So the slot changes when
// the event is done.
bool YCorvelleAudioEffectPlugin::ProcessMIDIEvent(int32_t offset, const YMIDIMessage& message)
{
    const bool isUsed = YMultiBandAdapter::ProcessMIDIEvent(offset, message);
    OnChangePreset(FrameGuard::For::ChangeByMIDI);
    return isUsed;
}

void YCorvelleAudioEffectPlugin::ProcessProgramChange(
    int32_t offset, double time, uint8_t channel, uint8_t program)
{
    YMultiBandAdapter::ProcessProgramChange(offset, time, channel, program);
    if (view) { // only the editor shows the slots
        // Programs beyond the last slot wrap around: number kSlotCount asks for slot 0. The switch
        // itself follows in ProcessMIDIEvent.
        requestedSlot = program % kSlotCount;
    }
}

// ---- The header of the editor

void YCorvelleAudioEffectPlugin::OnRandomClick(uint32_t keys)
{
    constexpr double kVariation = 0.1;

    if (keys & YKey::Shift) {
        randomBackup.Restore([this](YXMLItem& item) { StoreSettings({YStoreMode::Load, item}); });
        return;
    }
    // Kept before the settings change, so that a click with Shift can bring them back.
    randomBackup.Keep([this](YXMLItem& item) { StoreSettings({YStoreMode::Store, item}); });
    const double amount = keys & YKey::Ctrl ? kVariation : 1;
    if (!activePresets.IsEmpty() && !activePresetEdit) {
        GenerateRandomSettingsForMultiParameters(amount);
        return;
    }
    // Ctrl varies by 0.1, and Alt alone draws with the full amount of 1. Without either, the smart
    // way runs first, and the full draw follows only when its result needs more variety.
    if (keys & (YKey::Ctrl | YKey::Alt)) {
        GenerateRandomSettings(amount);
    } else if (NeedsMoreVariety(GenerateRandomSettingsSmart())) {
        GenerateRandomSettings(1);
    }
    UpdateEditor();
}

void YCorvelleAudioEffectPlugin::OnCopySettings()
{
    RunGuarded("OnCopySettings", [this] {
        YXMLItem item("YAudioPluginSettings");
        StoreSettings({YStoreMode::Store, item});
        CopySettings(item);
    });
}

void YCorvelleAudioEffectPlugin::OnPasteSettings()
{
    YXMLItem item;
    if (ReadCopiedSettings(YCopiedSettings::OfPlugin, item)) {
        StoreSettings({YStoreMode::Load, item});
    }
}

void YCorvelleAudioEffectPlugin::ChooseChannelMode(YChannelMode mode)
{
    settings.channelMode = mode;
    InitProcessing();
    RefreshGlobalControls();
}

void YCorvelleAudioEffectPlugin::UpdateUpsamplingFactor()
{
    SetUpsamplingFactor(upsampling);
    RefreshGlobalControls();
}

// ---- The editor

YEditorLink* YCorvelleAudioEffectPlugin::GetEditor() { return editor.get(); }

// Without an open window the size stays untouched and the answer is false.
bool YCorvelleAudioEffectPlugin::GetEditorSize(YEditorSize& size) const
{
    const YControl* const window = editor->GetControl();
    if (window) {
        size = {window->GetEffectiveSize().x, window->GetEffectiveSize().y};
    }
    return window != nullptr;
}
