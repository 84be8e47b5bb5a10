#include "editor/modulators/YLFOEditor.h"
#include "product/YCorvelleAudioEffectPlugin.h"
#include "tests/gallery/YGalleryPage.h"

namespace {

// A base of the window, so that it comes first and goes last.
struct YModulatedProduct {
    explicit YModulatedProduct(YEditorMode mode)
    {
        SetEditorMode(mode);
        plugin.Initialize();
        YLFO& first = plugin.modulators[0];
        first.AssignTarget(0, plugin.FindParameterIndex("Band limit 1"));
        first.AddTarget(0, plugin.FindParameterIndex("Band gain 2"));
        first.AddTarget(1, plugin.FindParameterIndex("Band panorama 3"));
        first.GetTargets()[2]->parameterEnabled = false;
        first.GetFirstTarget().parameterEnabled = true;
        first.GetFirstTarget().shapeEnabled = mode != YEditorMode::Buttons;
        first.GetFirstTarget().range.SetFloat(0.35);
    }

    YCorvelleAudioEffectPlugin plugin;
};

struct YModulatorWindow : YModulatedProduct, YLFOEditor {
    explicit YModulatorWindow(YEditorMode mode)
        : YModulatedProduct(mode)
        , YLFOEditor(plugin.modulators[0])
    {
    }
};

template <YEditorMode mode> std::unique_ptr<YControl> Make()
{
    return std::make_unique<YModulatorWindow>(mode);
}

using enum YEditorMode;

const YGalleryPage pages[] = {
    {"modulator-sliders", Make<Sliders>},
    {"modulator-knobs", Make<Knobs>},
    {"modulator-buttons", Make<Buttons>},
    {"modulator-selector", Make<Sliders>, [](YDesktopDriver& desktop) { desktop.Click("Band limit 1"); }},
};

} // namespace
