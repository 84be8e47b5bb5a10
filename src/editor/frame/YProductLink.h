#pragma once

#include "core/threads/YSharedValue.h"
#include "presets/YMorphTarget.h"
#include "values/SoundIdentifiers.h"

class YPluginEditor;

// What the editor needs of the product beyond its adapter.
class YProductLink : public YMorphTarget {
public:
    static constexpr int32_t kSlotCount = 8;
    virtual void SelectSlot(int32_t slot) = 0; // the nearest one there is
    virtual void OnABClick() = 0; // back to the slot before this one
    virtual int32_t GetActiveSlot() const = 0;

    virtual void OnRandomClick(uint32_t keys) = 0; // of YKey
    virtual void OnCopySettings() = 0;
    virtual void OnPasteSettings() = 0; // throws when the clipboard holds those of a band
    virtual void ChooseChannelMode(YChannelMode mode) = 0;

    static constexpr int32_t kMostUpsampling = 16;
    YSharedValue<int32_t> upsampling = 1; // from UpdateUpsamplingFactor on
    virtual void UpdateUpsamplingFactor() = 0;

    virtual YPluginEditor& GetPluginEditor() = 0; // the window in the host: for its size and for rebuilding

protected:
    ~YProductLink() = default;
};
