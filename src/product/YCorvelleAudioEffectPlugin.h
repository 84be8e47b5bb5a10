#pragma once

#include "adapter/YSettingsBackup.h"
#include "adapter/multiband/YMultiBandAdapter.h"
#include "editor/frame/YProductLink.h"

#include <array>
#include <vector>

// Brisalto itself: the harmonizer in up to six bands, and eight slots with whole settings to switch between.
// The link comes first: the sanitizers take a base that lies more than a megabyte into its object for
// damaged.
class YCorvelleAudioEffectPlugin final : public YProductLink, public YMultiBandAdapter {
public:
    YCorvelleAudioEffectPlugin();
    ~YCorvelleAudioEffectPlugin() override;

    // Comes first. False when it failed: the plug-in cannot be used then.
    bool Initialize();

    bool LoadPreset(YXMLItem& preset, YControlLink* owner) override;

    bool ProcessMIDIEvent(int32_t offset, const YMIDIMessage& message) override;
    void ProcessProgramChange(int32_t offset, double time, uint8_t channel, uint8_t program) override;

    // ---- Slots. The one in use is live: its settings go into the slot when another one comes.

    void SelectSlot(int32_t slot) override;
    void OnABClick() override;
    int32_t GetActiveSlot() const override { return activeSlot; }

    // ---- Blending the slots A to D (SlotMorphing.cpp). Changes of the slot wait for its end, and a state
    // or a preset that is loaded ends it.

    int32_t BeginMorph() override;
    void ApplyMorph(double x, double y) override;
    void EndMorph(YMorphEnd end) override;

    // ---- What the user does in the header of the editor

    void OnRandomClick(uint32_t keys) override;
    void OnCopySettings() override;
    void OnPasteSettings() override;
    void ChooseChannelMode(YChannelMode mode) override;
    void UpdateUpsamplingFactor() override;

    // ---- The editor

    static constexpr int32_t kLeastEditorWidth = 650; // inside its borders
    YEditorLink* GetEditor() override;
    YPluginEditor& GetPluginEditor() override { return *editor; }
    bool GetEditorSize(YEditorSize& size) const override; // on the GUI thread

private:
    bool StoreState(const YStoreContext& context) override;
    void AbandonMorph();
    bool HasMorphMoved();
    void StoreSlots(const YStoreContext& context);
    void OnChangePreset(FrameGuard::For purpose = FrameGuard::For::Change);

    YXMLItem slots[kSlotCount]; // under `editorLock`; the active one is outdated
    YSharedValue<int32_t> activeSlot = 0;
    YSharedValue<int32_t> requestedSlot = 0;
    int32_t previousSlot = 1; // for "A/B", which leads to B at first
    YSettingsBackup randomBackup{*this};

    struct Morph {
        YXMLItem backup;
        std::vector<std::array<double, kCornerCount>> corners; // for each parameter
        bool isMoved = false;
    };
    std::unique_ptr<Morph> morph; // under `pluginMutex`
    YSharedValue<bool> morphing = false; // the same, for those who take no lock

    std::unique_ptr<YPluginEditor> editor;
};
