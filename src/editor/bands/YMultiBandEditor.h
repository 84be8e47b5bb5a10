/*
 * Declares the multiband editor, whose raw pointers refer to controls that the window's layouts
 * hold; they are filled during construction and not replaced later.
 */
#pragma once

#include "editor/frame/YAdapterEditor.h"
#include "io/YEditorMode.h"

class YAudioEffectPluginToAudioPluginMultiBandAdapter;
class YBandGraph;
class YBandPanel;
class YButton;
class YLayout;
class YParameterDescriptor;

// The editor of a plug-in with bands: their graph beside their meters, the master controls, and the panel of
// the band that is selected.
class YMultiBandEditor : public YAdapterEditor {
public:
    YMultiBandEditor(YAudioEffectPluginToAudioPluginMultiBandAdapter& multiBand, YControl& window);

    void Update(uint32_t changed) override;

private:
    // Pairs a control with the parameter it edits, so that a change can be traced from its sender
    // to the automation to send.
    struct MasterControl {
        YControl* control;
        YParameterDescriptor* parameter;
    };

    // The Add methods run once, from the constructor. AddCompareButtons must precede any use of
    // `allDry` and `allWet`.
    void AddMeters(YLayout& place);
    YControl& AddBandPanels(); // gives what holds them
    void AddMasterRows(YEditorMode mode);
    void AddMasterKnobs();
    YControl& AddMasterControl(YLayout& place, YEditorMode mode, const char* name,
        YParameterDescriptor& parameter, const char* help);
    void AddCompareButtons(YLayout& place);
    YButton& AddAutoButton(YLayout& place);

    void ShowBands();
    void ShowMasterValues();

    void OnMasterValueEdited(YOnNotifyParams& change);
    void OnDryWetCompareClick(YOnClickParams& click);
    void CloseWindows() override;

    // The same object as the base class's adapter, kept in its multiband type for access to the
    // bands.
    YAudioEffectPluginToAudioPluginMultiBandAdapter& multiBand;
    YControl* masterArea = nullptr;
    YBandGraph* graph = nullptr;
    YControl* meterDisplay = nullptr;
    // Indexed by band like `panels`, and as long as kMaxBands; the input and output meters are not
    // in it.
    std::vector<YControl*> bandMeters;
    std::vector<MasterControl> masterControls;
    YButton* allDry = nullptr;
    YButton* allWet = nullptr;
    std::vector<YBandPanel*> panels;
};
