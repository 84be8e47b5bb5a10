/*
 * Registers gallery pages for the modulator editor: five modulator modes, each in three editor
 * modes, and one page that clicks a parameter's name. A page's Make instantiation builds a window
 * from two bases. The first prepares a plug-in and its first modulator, and the second edits that
 * modulator.
 */
#include "editor/modulators/YLFOEditor.h"
#include "io/Configuration.h"
#include "product/YCorvelleAudioEffectPlugin.h"
#include "tests/gallery/YGalleryPage.h"

namespace {

// A base of the window, so that it comes first and goes last.
struct YModulatedProduct {
    YModulatedProduct(YEditorMode mode, YModulatorMode page)
    {
        // The mode is held outside the window, so it is set here, before the editor base is
        // constructed.
        SetEditorMode(mode);
        plugin.Initialize();
        YLFO& first = plugin.modulators[0];
        first.mode = page;
        first.envelope.shaping.project = first.pitch.autoTuneEnable = true;
        first.sync.enabled = mode == YEditorMode::Buttons;
        first.AssignTarget(0, plugin.FindParameterIndex("Band limit 1"));
        first.AddTarget(0, plugin.FindParameterIndex("Band gain 2"));
        first.AddTarget(1, plugin.FindParameterIndex("Band panorama 3"));
        // Index 2 needs at least three targets in the list, so this has to follow the calls that
        // add them.
        first.GetTargets()[2]->parameterEnabled = false;
        first.GetFirstTarget().parameterEnabled = true;
        // The opposite of sync above: shaping is on for sliders and knobs, sync for buttons.
        first.GetFirstTarget().shapeEnabled = mode != YEditorMode::Buttons;
        first.GetFirstTarget().range.SetFloat(0.35);
    }

    YCorvelleAudioEffectPlugin plugin;
};

struct YModulatorWindow : YModulatedProduct, YLFOEditor {
    YModulatorWindow(YEditorMode mode, YModulatorMode page)
        : YModulatedProduct(mode, page)
        , YLFOEditor(plugin.modulators[0])
    {
    }
};

// With the choices as template arguments, each instantiation is a function without parameters, as
// the table below needs.
template <YEditorMode mode, YModulatorMode page = YModulatorMode::Normal> std::unique_ptr<YControl> Make()
{
    return std::make_unique<YModulatorWindow>(mode, page);
}

using enum YEditorMode;

const YGalleryPage pages[] = {
    {"modulator-sliders", Make<Sliders>},
    {"modulator-knobs", Make<Knobs>},
    {"modulator-buttons", Make<Buttons>},
    {"modulator-follower-sliders", Make<Sliders, YModulatorMode::Envelope>},
    {"modulator-follower-knobs", Make<Knobs, YModulatorMode::Envelope>},
    {"modulator-follower-buttons", Make<Buttons, YModulatorMode::Envelope>},
    {"modulator-envelope-sliders", Make<Sliders, YModulatorMode::MIDIEnvelope>},
    {"modulator-envelope-knobs", Make<Knobs, YModulatorMode::MIDIEnvelope>},
    {"modulator-envelope-buttons", Make<Buttons, YModulatorMode::MIDIEnvelope>},
    {"modulator-random-sliders", Make<Sliders, YModulatorMode::Random>},
    {"modulator-random-knobs", Make<Knobs, YModulatorMode::Random>},
    {"modulator-random-buttons", Make<Buttons, YModulatorMode::Random>},
    {"modulator-pitch-sliders", Make<Sliders, YModulatorMode::Pitch>},
    {"modulator-pitch-knobs", Make<Knobs, YModulatorMode::Pitch>},
    {"modulator-pitch-buttons", Make<Buttons, YModulatorMode::Pitch>},
    {"modulator-selector", Make<Sliders>, [](YDesktopDriver& desktop) { desktop.Click("Band limit 1"); }},
};

} // namespace
