#include "tests/editor/EditorTest.h"

#include "editor/midi/YControllerEditor.h"
#include "editor/modulators/YLFOEditor.h"
#include "editor/multiparameters/YMultiParameterEditor.h"
#include "editor/settings/YSettingsWindow.h"
#include "editor/settings/YSurroundSettingsWindow.h"
#include "effect/YPitchAudioEffectPlugin.h"
#include "gui/generators/YADSREditor.h"
#include "gui/generators/YDynamicsProcessorAdvancedSettings.h"
#include "gui/generators/YSignalGeneratorEditorAdvanced.h"
#include "gui/generators/YSignalGeneratorEditorHarmonicsGenerator.h"
#include "gui/generators/YStepSequencerEditor.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YSelector.h"
#include "gui/widgets/YTabSet.h"

#include <random>

namespace {

using Draw = std::function<double()>; // from 0 to 1

enum class Controls { All, ThoseWithChoices };

// Sets every control as its user would, on pages that are hidden for now too.
void SetControls(YControl& control, Controls which, const Draw& draw)
{
    const auto drawIndex = [&](int32_t count) { return static_cast<int32_t>(draw() * (count - 0.001)); };
    const auto drawSwitch = [&] { return draw() >= 0.5; };

    if (auto* const value = dynamic_cast<YControlValue*>(&control)) {
        if (value->GetValue() && (which == Controls::All || value->HasStateMenu())) {
            value->SetNormalized(draw());
            if (value->GetValue(YValueEnd::Maximum)) {
                value->SetNormalized(draw(), YValueEnd::Maximum);
            }
        }
    } else if (auto* const box = dynamic_cast<YCheckBox*>(&control)) {
        if (box->IsChecked() != drawSwitch() && !(box->IsInGroup() && box->IsChecked())) {
            box->Toggle();
        }
    } else if (auto* const selector = dynamic_cast<YSelector*>(&control)) {
        selector->SetSelectedSource(drawIndex(selector->GetItemCount()), YNotify::Yes);
    } else if (auto* const tabs = dynamic_cast<YTabSet*>(&control)) {
        tabs->SetSelected(drawIndex(tabs->GetItemCount()), YNotify::Yes);
    } else if (auto* const button = dynamic_cast<YButton*>(&control)) {
        if (button->switchable && drawSwitch()) {
            button->Click({});
        }
    }
    for (YCaptionButton* const button : control.captionButtons) {
        if (button->switchable && button->state.Get() != drawSwitch()) {
            button->state.Set(!button->state.Get());
            YOnItemParams<YCaptionButton*> click{&control, button};
            button->OnClick.Fire(click);
        }
    }
    for (YControl* const child : control.children) {
        // Not those of the user, and not the slots, which would bring back untouched settings.
        if (child->name != "general" && child->name != "presets") {
            SetControls(*child, which, draw);
        }
    }
}

void CollectGraphs(YControl& control, std::vector<YGraphEditor*>& graphs)
{
    if (auto* const graph = dynamic_cast<YGraphEditor*>(&control); graph && !graph->visibleRect.IsEmpty()) {
        graphs.push_back(graph);
    }
    for (YControl* const child : control.children) {
        CollectGraphs(*child, graphs);
    }
}

struct EnvelopeWindow : YWindow {
    explicit EnvelopeWindow(YADSR& adsr)
        : YWindow("Envelope", "Envelope")
    {
        SetClientControl(&Add<YADSREditor>("ADSR", adsr, YEditorMode::Sliders));
    }
};

// Uses all windows that edit the settings of a project.
class User {
public:
    User(YDesktopDriver& desktop, YHostedProduct& host, Controls which, uint32_t seed)
        : desktop(desktop)
        , which(which)
        , random(seed)
    {
        YCorvelleAudioEffectPlugin& plugin = host.plugin;
        for (YLFO& modulator : plugin.modulators) {
            YLFOFollower& follower = modulator.follower;
            Use<YLFOEditor>(modulator);
            Use<YSignalGeneratorEditorAdvanced>(modulator.signal);
            Use<YSignalGeneratorEditorHarmonicsGenerator>(modulator.signal, YEditorMode::Sliders);
            Use<YStepSequencerEditor>("Steps", "Steps", modulator.signal);
            Use<YDynamicsProcessorAdvancedSettings>(follower.processor, follower.processorSettings,
                follower.sideChain, &plugin.pluginMutex, "Detector", "Detector");
            Use<EnvelopeWindow>(modulator.envelope.adsr);
        }
        for (const YMultiBandAdapter::Band& band : plugin.bands) {
            Use<EnvelopeWindow>(static_cast<YPitchAudioEffectPlugin*>(band.effect)->GetADSR());
        }
        for (YMultiParameter& multiParameter : plugin.multiParameters) {
            Use<YMultiParameterEditor>(multiParameter);
        }
        Use<YControllerEditor>(plugin);
        Use<YSurroundSettingsWindow>(plugin);
        Use<YSettingsWindow>(plugin, plugin);
        desktop.Run([&] { SetControls(host.GetWindow(), which, draw); });
        desktop.Settle();
    }

private:
    template <typename Window, typename... Arguments> void Use(Arguments&&... arguments)
    {
        std::unique_ptr<YControl> window;
        std::vector<YGraphEditor*> graphs;
        desktop.Run([&] {
            window = std::make_unique<Window>(std::forward<Arguments>(arguments)...);
            SetControls(*window, which, draw);
        });
        desktop.Settle(); // the changes are posted
        if (which == Controls::All) {
            desktop.Run([&] {
                window->ShowWindow();
                CollectGraphs(*window, graphs);
            });
            std::ranges::for_each(graphs, [this](YGraphEditor* graph) { DrawIn(*graph); });
        }
        desktop.Run([&] { window.reset(); });
    }

    void DrawIn(YGraphEditor& graph)
    {
        const YRect area = graph.GetGraphArea();
        for (int i = 0; i < 3; ++i) {
            const YPoint place{static_cast<int32_t>(std::lerp(area.left, area.right, draw())),
                static_cast<int32_t>(std::lerp(area.top, area.bottom, draw()))};
            desktop.DoubleClick({graph, place}); // adds or removes a point
            desktop.DragBy({graph, place}, {20, 20});
        }
    }

    YDesktopDriver& desktop;
    const Controls which;
    std::mt19937 random;
    const Draw draw = [this] { return std::uniform_real_distribution(0.0, 1.0)(random); };
};

class SavedSettings : public EditorTest { };

} // namespace

TEST_F(SavedSettings, AreAllThatTheEditorCanChange)
{
    YHostedProduct other(desktop, {1000, 40});
    plugin.CreateDefaultBands(kMaxBands);
    host.Open();
    other.Open();
    std::mt19937 random(1);
    for (int32_t i = 0; i < plugin.GetTotalParameterCount(); ++i) { // the editor shows one band at a time
        plugin.SetParameter(i, std::uniform_real_distribution(0.0, 1.0)(random), YParameterChange::Notify);
    }
    plugin.ToggleModulators();
    User(desktop, host, Controls::All, 2);
    User(desktop, host, Controls::ThoseWithChoices, 3); // hides much of what was set
    for (YMultiParameter& multiParameter : plugin.multiParameters) {
        multiParameter.FinishGlide(); // as loading does
    }
    other.LoadState(host.SaveState());

    // Whatever the user switches to now, the same settings come to light.
    for (const uint32_t seed : {4, 5, 6}) {
        EXPECT_EQ(ToXML(other.SaveState()), ToXML(host.SaveState()));
        for (int32_t i = 0; i < plugin.GetTotalParameterCount(); ++i) {
            const YString name = plugin.GetParameterID(i);
            if (name.FindNoCase("Reserved") < 0 && name.FindNoCase("Preset trigger") < 0) {
                EXPECT_NEAR(other.plugin.GetParameter(i), plugin.GetParameter(i), 1e-6) << ToStd(name);
            }
        }
        User(desktop, host, Controls::ThoseWithChoices, seed);
        User(desktop, other, Controls::ThoseWithChoices, seed);
    }
}
