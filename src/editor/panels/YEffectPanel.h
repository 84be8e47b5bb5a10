#pragma once

#include "adapter/ParameterBase.h"
#include "adapter/YEffectAdapter.h"
#include "editor/panels/YPluginParameters.h"

class YPlugin;

// The panel of one of an adapter's effects: its edits reach the host, and the harmonizer gets its keys.
// Whoever gives it to the adapter as a link takes that back before deleting it.
class YEffectPanel : public YPluginParameters, public YParameterPanelLink {
public:
    YEffectPanel(YControl* parent, const YString& name, YEffectAdapter& adapter, YPluginHost& host);

    void RefreshParameter(int32_t index) override { YPluginParameters::RefreshParameter(index); }
    void OnParameterEdited(int32_t index) override;
    void Actualise() override; // all values, the harmony too
    void CloseWindows() override;

private:
    YEffectAdapter& adapter;
    YPlugin& effect;
    YControlWatch harmonyPanel;
};
