#pragma once

#include "adapter/multiband/YBandSettings.h"
#include "editor/panels/YEffectPanel.h"

// The parameters of one band's effect, under a caption with all that treats them as a whole. It is the band's
// link to the editor for as long as it lives.
class YBandPanel : public YEffectPanel {
public:
    YBandPanel(YControl* parent, const YString& name,
        YAudioEffectPluginToAudioPluginMultiBandAdapter& adapter, int32_t band);
    ~YBandPanel() override;

    void CloseWindows() override;
    void ShowLink(); // after a state has changed it

private:
    void AddCaptionButtons();
    YCaptionButton& AddButton(const char* buttonName, YContentRef content, const char* buttonHelp);

    void OnRandomClick();
    void OnCopyClick();
    void OnPasteClick();
    void OnResetClick();

    YAudioEffectPluginToAudioPluginMultiBandAdapter& adapter;
    const int32_t band;
    YBandSettings settings;
    YCaptionButton* link = nullptr;
};
