/*
 * Lays out an editor for a single effect, with an empty user area above the effect's panel and the
 * multiparameters and modulators below it, and publishes the panel through a shared link until
 * ReleasePanels.
 */
#include "editor/panels/YSingleEffectEditor.h"

#include "editor/modulators/YModulatorsPanel.h"
#include "editor/multiparameters/YMultiParametersPanel.h"
#include "editor/panels/YEffectPanel.h"
#include "gui/layout/YLayoutSide.h"

YSingleEffectEditor::YSingleEffectEditor(YEffectAdapter& adapter, YControl& window, YPluginHost& effect,
    YSharedValue<YParameterPanelLink*>& parameterPanel)
    : YAdapterEditor(adapter, window)
    , parameterPanel(parameterPanel)
{
    userControls = &GetFrame().AddLayout<YLayoutTop>().Add<YContainer>("UserControls");
    auto& container = GetFrame().Add<YContainer>("PluginParametersContainer");
    GetFrame().SetClientControl(&container);

    panel = &container.Add<YEffectPanel>("MainPluginParameters", adapter, effect);
    container.SetClientControl(panel);
    AddPart<YMultiParametersPanel>(
        *this, container.AddLayout<YLayoutBottom>().Add<YContainer>("MultiParameters"));
    AddPart<YModulatorsPanel>(*this, container.AddLayout<YLayoutBottom>().Add<YContainer>("LFOs"));

    // Set last, when the panel is complete, since others can reach it from here on.
    parameterPanel = panel;
}

void YSingleEffectEditor::Update(uint32_t changed)
{
    YAdapterEditor::Update(changed);
    if (changed == Everything) {
        panel->Actualise();
    }
}

void YSingleEffectEditor::CloseWindows() { panel->CloseWindows(); }

void YSingleEffectEditor::ReleasePanels()
{
    // The link goes first, so that nobody finds the panel through it while its plugin is being
    // taken away.
    parameterPanel = nullptr;
    panel->SetPlugin(nullptr);
}
