/*
 * Hosts a plug-in in a window and shows its parameter panel in a given editor mode. The pitch
 * effect also gets fixed parameter values, two held notes and a harmony panel in the user area,
 * while another effect shows its parameters alone. The poses then click a key or open the
 * envelope.
 */
#include "editor/panels/YHarmonyPanel.h"
#include "editor/panels/YPluginParameters.h"
#include "effect/YPitchAudioEffectPlugin.h"
#include "gui/layout/YLayoutSide.h"
#include "plugin/YPluginHost.h"
#include "tests/editor/panels/MadeUpEffect.h"
#include "tests/gallery/YGalleryPage.h"

namespace {

class YEffectWindow : public YWindow {
public:
    YEffectWindow(YPluginEntry entry, YEditorMode style)
        : YWindow({}, "Effect")
        , mode(style)
    {
        saveSubControlState = false;
        YPluginSystem::CreatePlugin("Effect", entry, host);
        auto* const effect = reinterpret_cast<YPlugin*>(host->SendOpcode(YPluginOpcode::GetPlugin));
        effect->info.environment->editorMode = &mode;

        auto& panel = Add<YPluginParameters>("Parameters");
        SetClientControl(&panel);
        panel.SetPlugin(host.get());
        // Null for an effect of another class, which skips the whole block.
        if (auto* const harmonizer = dynamic_cast<YPitchAudioEffectPlugin*>(effect)) {
            harmonizer->InitProcessing(2, 44100);
            effect->info.descriptors[PitchParameter::DryWet].SetFloat(1);
            effect->info.descriptors[PitchParameter::Pitch].SetFloat(-20.08);
            for (const uint8_t note : {64, 69}) { // one that the chord has as well
                effect->info.midiProcessor->ProcessNote({.note = note, .on = true});
            }
            panel.GetAreas().user->AddLayout<YLayoutTop>().Add<YHarmonyPanel>("Harmony", *harmonizer);
        }
    }
    // The controls refer to the plug-in and its host, so they go before the members do.
    ~YEffectWindow() override { DeleteChildren(); }

private:
    // The plug-in's environment keeps the address of this value. Declared before the host, it is
    // destroyed after it.
    YSharedValue<YEditorMode> mode;
    std::unique_ptr<YPluginHost> host;
};

// A page's Create takes no arguments, so mode and plug-in are template arguments and each
// combination becomes a function of its own.
template <YEditorMode mode, YPluginEntry entry = YPitchAudioEffectPluginInterface>
std::unique_ptr<YControl> MakeWindow()
{
    return std::make_unique<YEffectWindow>(entry, mode);
}

void PlayChord(YDesktopDriver& desktop) { desktop.Click("D"); }
void OpenEnvelope(YDesktopDriver& desktop) { desktop.Click("Envelope"); }

const YGalleryPage sliders("panels-sliders", MakeWindow<YEditorMode::Sliders>, PlayChord);
const YGalleryPage knobs("panels-knobs", MakeWindow<YEditorMode::Knobs>, PlayChord);
const YGalleryPage buttons("panels-buttons", MakeWindow<YEditorMode::Buttons>, PlayChord);
const YGalleryPage envelope("panels-envelope", MakeWindow<YEditorMode::Sliders>, OpenEnvelope);
const YGalleryPage madeUp("panels-made-up", MakeWindow<YEditorMode::Sliders, EnterPlugin<MadeUpEffect>>);

} // namespace
