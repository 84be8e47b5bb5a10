/*
 * Checks that a saved project brings back what can be set in the editor and its windows. A User
 * sets the controls of one hosted plugin from a sequence of drawn numbers, LoadIntoOther carries
 * the saved state over to a second host, and the two are compared by what their controls show, by
 * their states and by their parameters. Seeded or alternating draws make the choices repeatable.
 * Controls are made, changed and read on the GUI thread through desktop.Run, and Settle lets
 * posted changes arrive before anything is compared.
 */
#include "tests/editor/EditorTest.h"

#include "core/text/NumberText.h"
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

// The generator lives inside the function object, so equal seeds give equal sequences. Copying a
// Draw would copy its position too and repeat numbers, which is why it is handed on by reference.
Draw DrawRandomly(uint32_t seed)
{
    return [random = std::mt19937(seed), range = std::uniform_real_distribution()]() mutable {
        return range(random);
    };
}

// Each choice is the opposite of the one before, since neighbours may exclude each other.
Draw DrawInTurns(bool first)
{
    // The returned bool becomes 1 or 0, so starting with true gives 1, 0, 1, 0.
    return [next = first]() mutable { return std::exchange(next, !next); };
}

// ThoseWithChoices leaves out value controls without a state menu and the drawing in graphs, but
// still sets switches, selectors and tabs.
enum class Controls { All, ThoseWithChoices };

// Sets every control as its user would, on pages that are hidden for now too.
void SetControls(YControl& control, Controls which, const Draw& draw)
{
    // Taking off 0.001 keeps a draw of exactly 1 in range: of 4 items it picks index 3, as 3.999
    // is cut off.
    const auto drawIndex = [&](int32_t count) { return static_cast<int32_t>(draw() * (count - 0.001)); };
    const auto drawSwitch = [&] { return draw() >= 0.5; };

    if (auto* const value = dynamic_cast<YControlValue*>(&control)) {
        if (value->GetValue() && (which == Controls::All || value->HasStateMenu())) {
            value->SetNormalized(draw());
            // A control with a range has a second value, which gets a draw of its own.
            if (value->GetValue(YValueEnd::Maximum)) {
                value->SetNormalized(draw(), YValueEnd::Maximum);
            }
        }
    } else if (auto* const box = dynamic_cast<YCheckBox*>(&control)) {
        // The draw comes first in the condition, so the box uses one up whatever its state, and
        // two hosts with different settings stay in step. A checked box of a group isn't toggled,
        // which leaves the group its choice.
        if (box->IsChecked() != drawSwitch() && !(box->IsInGroup() && box->IsChecked())) {
            box->Toggle();
        }
    } else if (auto* const selector = dynamic_cast<YSelector*>(&control)) {
        // With the notification, the choice reaches the listeners like one made by hand.
        selector->SetSelectedSource(drawIndex(selector->GetItemCount()), YNotify::Yes);
    } else if (auto* const tabs = dynamic_cast<YTabSet*>(&control)) {
        tabs->SetSelected(drawIndex(tabs->GetItemCount()), YNotify::Yes);
    } else if (auto* const button = dynamic_cast<YButton*>(&control)) {
        if (button->switchable && button->IsSwitched() != drawSwitch()) {
            button->Click({});
        }
    }
    // Caption buttons are no children, so the loop below wouldn't reach them. The state is turned
    // before the event fires, so that its handlers find the new one.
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
    // A graph on a hidden page has an empty visible area and can't be clicked, so this gives a
    // useful result only once the window is shown.
    if (auto* const graph = dynamic_cast<YGraphEditor*>(&control); graph && !graph->visibleRect.IsEmpty()) {
        graphs.push_back(graph);
    }
    for (YControl* const child : control.children) {
        CollectGraphs(*child, graphs);
    }
}

// Puts an envelope editor into a window of its own, so that it can be made, shown and closed like
// the others in the list.
struct EnvelopeWindow : YWindow {
    explicit EnvelopeWindow(YADSR& adsr)
        : YWindow("Envelope", "Envelope")
    {
        SetClientControl(&Add<YADSREditor>("ADSR", adsr, YEditorMode::Sliders));
    }
};

using MakeWindow = std::function<std::unique_ptr<YControl>()>;

// Those that edit the settings of a project, beside the editor itself.
std::vector<MakeWindow> ListWindows(YCorvelleAudioEffectPlugin& plugin)
{
    // The lambdas capture references, so they refer to the objects of the plugin and not to loop
    // variables, but they must not outlive the plugin. The order of the list depends only on the
    // plugin's contents, which lets the windows of two hosts be matched by position.
    std::vector<MakeWindow> windows;
    for (YLFO& modulator : plugin.modulators) {
        YLFOFollower& follower = modulator.follower;
        windows.insert(windows.end(),
            {[&] { return std::make_unique<YLFOEditor>(modulator); },
                [&] { return std::make_unique<YSignalGeneratorEditorAdvanced>(modulator.signal); },
                [&] {
                    return std::make_unique<YSignalGeneratorEditorHarmonicsGenerator>(
                        modulator.signal, YEditorMode::Sliders);
                },
                [&] { return std::make_unique<YStepSequencerEditor>("Steps", "Steps", modulator.signal); },
                [&] {
                    return std::make_unique<YDynamicsProcessorAdvancedSettings>(follower.processor,
                        follower.processorSettings, follower.sideChain, &plugin.pluginMutex, "Detector",
                        "Detector");
                },
                [&] { return std::make_unique<EnvelopeWindow>(modulator.envelope.adsr); }});
    }
    for (const YMultiBandAdapter::Band& band : plugin.bands) {
        // The cast is unchecked: each band's effect must be a YPitchAudioEffectPlugin.
        YADSR& adsr = static_cast<YPitchAudioEffectPlugin*>(band.effect)->GetADSR();
        windows.push_back([&] { return std::make_unique<EnvelopeWindow>(adsr); });
    }
    for (YMultiParameter& multiParameter : plugin.multiParameters) {
        windows.push_back([&] { return std::make_unique<YMultiParameterEditor>(multiParameter); });
    }
    windows.push_back([&] { return std::make_unique<YControllerEditor>(plugin); });
    windows.push_back([&] { return std::make_unique<YSurroundSettingsWindow>(plugin); });
    windows.push_back([&] { return std::make_unique<YSettingsWindow>(plugin, plugin); });
    return windows;
}

// Uses all of them.
class User {
public:
    // All the work happens in the constructor, so a test just creates a temporary. The windows
    // come first, one at a time, then the editor, and all of them take from one sequence of draws.
    User(YDesktopDriver& desktop, YHostedProduct& host, Controls which, Draw drawn)
        : desktop(desktop)
        , which(which)
        , draw(std::move(drawn))
    {
        std::ranges::for_each(ListWindows(host.plugin), [this](const MakeWindow& make) { Use(make); });
        desktop.Run([&] { SetControls(host.GetWindow(), which, draw); });
        desktop.Settle();
    }

private:
    void Use(const MakeWindow& make)
    {
        std::unique_ptr<YControl> window;
        std::vector<YGraphEditor*> graphs;
        desktop.Run([&] {
            window = make();
            SetControls(*window, which, draw);
        });
        desktop.Settle(); // the changes are posted
        // Clicking needs a window on the screen, while setting controls works without showing it.
        if (which == Controls::All) {
            desktop.Run([&] {
                window->ShowWindow();
                CollectGraphs(*window, graphs);
            });
            // This stays outside desktop.Run, since the mouse actions go through the driver
            // itself.
            std::ranges::for_each(graphs, [this](YGraphEditor* graph) { DrawIn(*graph); });
        }
        // The window has to go on the GUI thread as well, and the collected graph pointers die
        // with it.
        desktop.Run([&] { window.reset(); });
    }

    void DrawIn(YGraphEditor& graph)
    {
        const YRect area = graph.GetGraphArea();
        for (int i = 0; i < 3; ++i) {
            // The braces fix the order of evaluation, so x takes the first draw and y the second
            // with any compiler.
            const YPoint place{static_cast<int32_t>(std::lerp(area.left, area.right, draw())),
                static_cast<int32_t>(std::lerp(area.top, area.bottom, draw()))};
            desktop.DoubleClick({graph, place}); // adds or removes a point
            desktop.DragBy({graph, place}, {20, 20});
        }
    }

    YDesktopDriver& desktop;
    const Controls which;
    const Draw draw;
};

// A line for each control, also on hidden pages.
void ReadControls(YControl& parent, const std::string& place, std::vector<std::string>& shown)
{
    for (YControl* const child : parent.children) {
        // The place is a path of names, in which a control without its own name leaves an empty
        // step: directly below the editor it reads "Editor/".
        const std::string childPlace = place + '/' + (child->hasOwnName ? ToStd(child->name) : "");
        YXMLItem state("state");
        child->saveSubControlState = false; // each answers for itself
        child->StoreState(state);
        for (YXMLTreeIterator items(state); YXMLItem* const item = items.Next();) {
            for (YAttribute* const attribute : item->GetAttributes()) {
                // Both hosts get the same rounding, so a difference in the last digits from saving
                // and loading doesn't count. Values that read as 0 stay as they are written.
                if (const double number = StringToDouble(attribute->value); number != 0) {
                    attribute->value = DoubleToString(number, 6); // states have a few digits more
                }
            }
        }
        shown.push_back(childPlace + ' ' + ToXML(state));
        ReadControls(*child, childPlace, shown);
    }
}

// Adds a second host on the same desktop, with a plugin of its own that takes over the saved state
// of the first.
class SavedSettings : public EditorTest {
protected:
    void LoadIntoOther()
    {
        // A value still on its way would be compared with one that has already arrived.
        for (YMultiParameter& multiParameter : plugin.multiParameters) {
            multiParameter.FinishGlide(); // as loading does
        }
        other.LoadState(host.SaveState());
    }

    void ExpectSameWindows()
    {
        const std::vector<std::string> shown = ReadWindows(host), loaded = ReadWindows(other);
        // The lines are compared by position, so a control missing on one side must stop the test
        // before the loop.
        ASSERT_EQ(loaded.size(), shown.size());
        for (size_t i = 0; i < shown.size(); ++i) {
            EXPECT_EQ(loaded[i], shown[i]);
        }
    }

    void ExpectSameStates()
    {
        EXPECT_EQ(ToXML(other.SaveState()), ToXML(host.SaveState()));
        // The parameters are also asked directly, which covers the values in use and not just
        // their saved text.
        for (int32_t i = 0; i < plugin.GetTotalParameterCount(); ++i) {
            const YString name = plugin.GetParameterID(i);
            // FindNoCase gives a negative position where the text is missing, so reserved
            // parameters and the preset triggers are passed over.
            if (name.FindNoCase("Reserved") < 0 && name.FindNoCase("Preset trigger") < 0) {
                EXPECT_NEAR(other.plugin.GetParameter(i), plugin.GetParameter(i), 1e-6) << ToStd(name);
            }
        }
    }

    YHostedProduct other{desktop, {1000, 40}};

private:
    std::vector<std::string> ReadWindows(YHostedProduct& read)
    {
        desktop.Settle();
        // The windows are made anew for reading, so they show what the plugin holds and not what
        // an older window remembers.
        return desktop.Run([&] {
            std::vector<std::string> shown;
            ReadControls(read.GetWindow(), "Editor", shown);
            for (const MakeWindow& make : ListWindows(read.plugin)) {
                const std::unique_ptr<YControl> window = make();
                ReadControls(*window, ToStd(window->caption), shown);
            }
            return shown;
        });
    }
};

} // namespace

// Runs in two stages. The first compares all windows after loading, once from each set of
// alternating choices. The second loads once and then gives both hosts the same choices without
// loading again, so that a setting lost while hidden shows up as a difference between the states.
TEST_F(SavedSettings, AreAllThatTheEditorCanChange)
{
    // The bands must exist before the loop over the parameters, and ListWindows makes an envelope
    // window for each of them.
    plugin.CreateDefaultBands(kMaxBands);
    host.Open();
    other.Open();
    const Draw draw = DrawRandomly(1);
    for (int32_t i = 0; i < plugin.GetTotalParameterCount(); ++i) { // the editor shows one band at a time
        plugin.SetParameter(i, draw(), YParameterChange::Notify);
    }
    YSampleBuffer sample;
    sample.Resize(1, 100);
    for (YLFO& modulator : plugin.modulators) {
        // SetControls clicks only buttons that are switchable, so a sample has to be loaded here.
        modulator.signal.LoadCustomSample(sample);
    }
    plugin.ToggleModulators();
    User(desktop, host, Controls::All, DrawRandomly(2));

    // What no state holds would stay as it was in the other one, where all choices are the opposite.
    for (const bool first : {true, false}) {
        User(desktop, host, Controls::ThoseWithChoices, DrawInTurns(first));
        // While both hosts have the same controls, each draw here is the opposite of the one the
        // first host got. The second round exchanges the roles.
        User(desktop, other, Controls::ThoseWithChoices, DrawInTurns(!first));
        LoadIntoOther();
        ExpectSameWindows();
    }

    // Whatever the user switches to now, the same settings come to light.
    User(desktop, host, Controls::ThoseWithChoices, DrawRandomly(3)); // hides much of what was set
    LoadIntoOther();
    ExpectSameStates();
    for (const uint32_t seed : {4, 5}) {
        User(desktop, host, Controls::ThoseWithChoices, DrawRandomly(seed));
        // The same seed leads both hosts through the same choices, so any difference must come
        // from settings that the loading missed.
        User(desktop, other, Controls::ThoseWithChoices, DrawRandomly(seed));
        ExpectSameStates();
    }
}
