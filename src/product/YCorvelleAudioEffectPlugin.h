#pragma once

#include "adapter/YSettingsBackup.h"
#include "adapter/multiband/YMultiBandAdapter.h"

// Brisalto itself: the harmonizer in up to six bands, and eight slots with whole settings to switch between.
class YCorvelleAudioEffectPlugin final : public YMultiBandAdapter {
public:
    YCorvelleAudioEffectPlugin();
    ~YCorvelleAudioEffectPlugin() override;

    // Comes first. False when it failed: the plug-in cannot be used then.
    bool Initialize();

    bool ProcessMIDIEvent(int32_t offset, const YMIDIMessage& message) override;
    void ProcessProgramChange(int32_t offset, double time, uint8_t channel, uint8_t program) override;

    // ---- Slots. The one in use is live: its settings go into the slot when another one comes.

    static constexpr int32_t kSlotCount = 8;
    void SelectSlot(int32_t slot); // the nearest one there is
    void OnABClick(); // back to the slot before this one
    int32_t GetActiveSlot() const { return activeSlot; }

    // ---- What the user does in the header of the editor

    void OnRandomClick(uint32_t keys); // of YKey
    void OnCopySettings();
    void OnPasteSettings();
    void ChooseChannelMode(YChannelMode mode);

    static constexpr int32_t kMostUpsampling = 16;
    YSharedValue<int32_t> upsampling = 1; // from UpdateUpsamplingFactor on
    void UpdateUpsamplingFactor();

private:
    bool StoreState(const YStoreContext& context) override;
    void StoreSlots(const YStoreContext& context);
    void OnChangePreset();

    YXMLItem slots[kSlotCount]; // under `editorLock`; the active one is outdated
    YSharedValue<int32_t> activeSlot = 0;
    YSharedValue<int32_t> requestedSlot = 0;
    int32_t previousSlot = -1; // none yet
    YSettingsBackup randomBackup;
};
