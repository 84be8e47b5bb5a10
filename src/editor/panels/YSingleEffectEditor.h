#pragma once

#include "core/threads/YSharedValue.h"
#include "editor/frame/YAdapterEditor.h"

class YEffectPanel;
class YParameterPanelLink;
class YPluginHost;

// The editor of a product with one effect and no bands.
class YSingleEffectEditor : public YAdapterEditor {
public:
    // The product hands over its `effectHandle` and its `parameterPanel`.
    YSingleEffectEditor(YAudioEffectPluginToAudioPluginAdapter& adapter, YControl& window,
        YPluginHost& effect, YSharedValue<YParameterPanelLink*>& parameterPanel);

    void Update(uint32_t changed) override;

    // Empty, for others to fill.
    YControl* userControls = nullptr;

protected:
    void CloseWindows() override;
    void ReleasePanels() override;

private:
    YSharedValue<YParameterPanelLink*>& parameterPanel;
    YEffectPanel* panel = nullptr;
};
