/*
 * Registers gallery pages for the multiparameter editor, two without banks and two with 4 and 32
 * of them. The first base of the window fills the plug-in's first multiparameter with targets and
 * bank values, and the editor base is then built on it.
 */
#include "editor/multiparameters/YMultiParameterEditor.h"
#include "io/Configuration.h"
#include "product/YCorvelleAudioEffectPlugin.h"
#include "tests/gallery/YGalleryPage.h"

#include <cmath>

namespace {

// A base of the window, so that it comes first and goes last.
struct YMorphingProduct {
    YMorphingProduct(YEditorMode mode, int32_t bankCount, int32_t moreTargets)
    {
        SetEditorMode(mode);
        plugin.Initialize();
        YMultiParameter& first = plugin.multiParameters[0];
        first.name = "Width";
        first.group = "Choir";
        first.AssignTarget(0, plugin.FindParameterIndex("Band limit 1"));
        first.GetFirstTarget().parameterEnabled = first.GetFirstTarget().shapeEnabled = true;
        // The loop index doubles as the parameter index, so 17 more targets means parameters 0 to
        // 16.
        for (int32_t index = 0; index < moreTargets; ++index) {
            first.AddTarget(0, index);
        }
        first.AddTarget(0, plugin.FindParameterIndex("Band 1 - Global pitch - Pitch"));
        first.AddTarget(0, plugin.FindParameterIndex("Output gain"));
        if (bankCount > 0) {
            first.mode = YMultiParameterMode::Banks;
            first.bankCount = bankCount;
            // Needs at least 2 banks, as the divisor is one less than their number. With 4 banks
            // the value is 1.25 / 3, about 0.417.
            first.value.SetFloat(1.25 / (bankCount - 1));
        }
        // Scattered values that are the same on each run: 0.382, 0.764, 0.146, 0.528 and so on.
        // The sequence carries on from one target to the next.
        float drawn = 0;
        for (YMultiParameterParameter* target : first.GetTargets()) {
            for (YSharedValue<float>& value : target->bankValues) {
                value = drawn = std::fmod(drawn + 0.382f, 1.0f);
            }
        }
    }

    YCorvelleAudioEffectPlugin plugin;
};

struct YMultiParameterWindow : YMorphingProduct, YMultiParameterEditor {
    YMultiParameterWindow(YEditorMode mode, int32_t bankCount, int32_t moreTargets)
        : YMorphingProduct(mode, bankCount, moreTargets)
        , YMultiParameterEditor(plugin.multiParameters[0])
    {
    }
};

template <YEditorMode mode, int32_t bankCount = 0, int32_t moreTargets = 0> std::unique_ptr<YControl> Make()
{
    return std::make_unique<YMultiParameterWindow>(mode, bankCount, moreTargets);
}

using enum YEditorMode;

const YGalleryPage pages[] = {
    {"multiparameter-sliders", Make<Sliders>},
    {"multiparameter-knobs", Make<Knobs>},
    {"multiparameter-banks", Make<Sliders, 4>},
    {"multiparameter-many-banks", Make<Sliders, 32, 17>},
};

} // namespace
