#pragma once

#include "editor/frame/YAdapterEditor.h"

class YAudioEffectPluginToAudioPluginMultiBandAdapter;
class YButton;
class YLayout;
class YProductLink;
class YSelector;
class YSwitcher;

// What the product adds to its editor: the title, "Random", and at the right edge the column with the gain
// compensation, the slots and the upsampling.
class YEditorHeader : public YEditorPart {
public:
    YEditorHeader(YAdapterEditor& editor, YProductLink& product);

    void Update(uint32_t changed) override;
    void OnShow() override;

private:
    void AddTitle();
    void AddRandomButton();
    void AddColumn();
    void AddUpsampling(YLayout& foot);
    void AddGainButtons(YLayout& column);
    void AddSlotSelector(YLayout& column);
    void AddSlotButtons(YLayout& column);

    void OnRandomClick();
    void OnUpsamplingChange();
    void OnAGCChange();
    void OnSlotSelectorChange();
    void OnABClick();
    void OnMorphClick();
    void OnCopyClick();
    void OnPasteClick();

    YAdapterEditor& editor;
    YProductLink& product;
    YSwitcher* upsampling = nullptr;
    YButton* compensation = nullptr;
    YSelector* slots = nullptr;
};

// Fills the window with the product's whole editor.
std::unique_ptr<YAdapterEditor> CreateProductEditor(
    YAudioEffectPluginToAudioPluginMultiBandAdapter& adapter, YProductLink& product, YControl& window);
