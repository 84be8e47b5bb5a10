/*
 * Shows one effect of an adapter, hands parameter edits on to that adapter together with the
 * effect they belong to, and adds the harmony keys when the effect is a YPitchAudioEffectPlugin.
 */
#include "editor/panels/YEffectPanel.h"

#include "editor/panels/YHarmonyPanel.h"
#include "effect/YPitchAudioEffectPlugin.h"
#include "gui/layout/YLayoutSide.h"
#include "plugin/YPluginHost.h"

YEffectPanel::YEffectPanel(YControl* parent, const YString& name, YEffectAdapter& adapter, YPluginHost& host)
    : YPluginParameters(parent, name)
    , adapter(adapter)
    , effect(*reinterpret_cast<YPlugin*>(host.SendOpcode(YPluginOpcode::GetPlugin)))
{
    // This has to come first: until a plugin is set, GetAreas().user is null, and the harmony
    // panel goes into that area.
    SetPlugin(&host);
    if (auto* const harmonizer = dynamic_cast<YPitchAudioEffectPlugin*>(&effect)) {
        harmonyPanel = &GetAreas().user->AddLayout<YLayoutTop>().Add<YHarmonyPanel>("Harmony", *harmonizer);
    }
}

void YEffectPanel::OnParameterEdited(int32_t index) { adapter.OnParameterEdited(effect, index); }

void YEffectPanel::Actualise()
{
    RefreshAll();
    if (harmonyPanel) {
        harmonyPanel->Actualise();
    }
}

void YEffectPanel::CloseWindows()
{
    YPluginParameters::CloseWindows();
    if (harmonyPanel) {
        static_cast<YHarmonyPanel*>(harmonyPanel.Get())->DeleteEnvelopeWindow();
    }
}
