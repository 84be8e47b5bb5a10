/*
 * Builds parameter panels for the harmonizer and for a made-up effect in a simulated desktop,
 * operates their controls and checks what the effect, the panel and the sound make of it. A scene
 * creates the plugin through its host, hands it the editor mode and then shows the panel. Harmony
 * tests instead play a sine and measure which semitones come out. Since a rebuilt panel has new
 * controls, tests look them up again by name after setting the plugin anew.
 */
#include "editor/panels/YPluginParameters.h"

#include "editor/panels/YEffectPanel.h"
#include "editor/panels/YHarmonyPanel.h"
#include "effect/YPitchAudioEffectPlugin.h"
#include "gui/style/YCaptionPanel.h"
#include "gui/style/YTexturedStyle.h"
#include "gui/widgets/YKnob.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "gui/window/YWindow.h"
#include "plugin/YPluginHost.h"
#include "tests/adapter/TestEffect.h"
#include "tests/editor/panels/MadeUpEffect.h"
#include "tests/effect/HarmonizerPlayer.h"
#include "tests/gui/YDesktopDriver.h"

#include <gtest/gtest.h>
#include <random>

namespace {

using Descriptor = YParameterDescriptor;
using Indexes = std::vector<int32_t>;

// Keeps the indexes of edited parameters in the order in which the panel reports them.
struct Panel : YPluginParameters {
    using YPluginParameters::YPluginParameters;
    void OnParameterEdited(int32_t index) override { edited.push_back(index); }
    Indexes edited;
};

struct Scene {
    explicit Scene(YPluginEntry entry, YEditorMode style = YEditorMode::Sliders, uint32_t panelFlags = 0)
        : mode(style)
    {
        YPluginSystem::CreatePlugin("Effect", entry, host);
        effect = reinterpret_cast<YPlugin*>(host->SendOpcode(YPluginOpcode::GetPlugin));
        // The effect gets a pointer to the scene's mode, so a test can change it later. It is set
        // before the panel is built, which chooses its controls by it.
        effect->info.environment->editorMode = &mode;
        if (panelFlags != 0) {
            // Two columns are cleared first so that the given flags alone decide the layout. Flags
            // of 0 leave the effect's own choice untouched.
            effect->info.flags.Set(YPluginInfo::PanelInTwoColumns, false);
            effect->info.flags.Set(panelFlags);
        }
        desktop.Show([&](YWindow& window) {
            panel = &window.Add<Panel>("Parameters");
            window.SetClientControl(panel);
            panel->SetPlugin(host.get());
        });
    }

    YSharedValue<YEditorMode> mode;
    std::unique_ptr<YPluginHost> host;
    YPlugin* effect = nullptr;
    Panel* panel = nullptr;
    // Declared last, so the desktop and its panel are destroyed before the host and the mode they
    // refer to.
    YDesktopDriver desktop{[] { return CreateConfiguredStyle(); }};
};

// The harmony panel of an effect that plays.
struct HarmonyScene : HarmonizerPlayer {
    static constexpr int32_t kVocoder = 3;
    static constexpr double kPitch = 220;

    HarmonyScene()
        : HarmonizerPlayer(kVocoder)
    {
        Get(PitchParameter::KeepFormants).SetFloat(0); // a sine would keep its voices from moving away
        Start();
        desktop.Show(
            [&](YWindow& window) { window.SetClientControl(&window.Add<YHarmonyPanel>("Harmony", effect)); });
    }

    // Which of the two octaves of semitones from a sine upwards come out.
    Indexes Listen()
    {
        // 36000 samples at 44100 per second are about 0.8 seconds of sound.
        std::vector<float> sine(36000);
        for (size_t i = 0; i < sine.size(); ++i) {
            sine[i] = static_cast<float>(0.25 * std::sin(2 * std::numbers::pi * kPitch * i / 44100));
        }
        const std::vector<float>& sound = Play(sine);
        Indexes heard;
        for (int32_t semitones = 0; semitones < 24; ++semitones) {
            // Semitone 12 is measured at 440 Hz, twice the pitch played. The threshold of 0.02
            // lies well below the sine's 0.25, so faint remainders do not count as voices.
            if (Measure(sound, kPitch * std::exp2(semitones / 12.0)).level > 0.02) {
                heard.push_back(semitones);
            }
        }
        return heard;
    }

    YDesktopDriver desktop{[] { return CreateConfiguredStyle(); }};
};

// Finds a caption button by name and returns the control that stands for it. A missing button is
// an exception, which one test uses to show that a button is absent.
YControl& FindInCaption(const YControl& captioned, const YString& name)
{
    for (const YCaptionButton* const button : captioned.captionButtons) {
        if (button->name == name) {
            return *YCaptionPanel::FindButton(*button);
        }
    }
    throw std::runtime_error("There is no such button in the caption.");
}

// The middle of one of a selector's cells.
YTarget CellOf(const YControl& selector, int32_t index, int32_t count)
{
    const YSize size = selector.GetEffectiveSize();
    // With a width of 300, index 2 of 3 gives 300 * 5 / 6 = 250, the middle of the cell from 200
    // to 300. Multiplying before dividing keeps the integer division from losing the fraction.
    return {selector, YPoint{size.x * (2 * index + 1) / (2 * count), size.y / 2}};
}

int32_t MeasureWidth(const YControl& control, YContentRef content, YStdFont font)
{
    content.MakeWritable().font = static_cast<int32_t>(font);
    YDrawerUsingStyle drawer(control);
    const YContentPainter painter(*content, drawer);
    // The painter's size includes the border, which is taken off so that the text alone is
    // compared with the room it has.
    return painter.ComputeSize().x - painter.GetBorder().x;
}

} // namespace

TEST(YPluginParameters, EditsTheHarmonizerInEachMode)
{
    for (const YEditorMode mode : {YEditorMode::Sliders, YEditorMode::Knobs, YEditorMode::Buttons}) {
        Scene scene(YPitchAudioEffectPluginInterface, mode);
        YDesktopDriver& desktop = scene.desktop;
        Descriptor& cents = scene.effect->info.descriptors[PitchParameter::Cents];
        YControl& control = desktop.Find("Cents");
        EXPECT_FALSE(desktop.IsShown("KeepPhase"));
        EXPECT_EQ(desktop.Find("Group0").windowPosition.y, desktop.Find("Group9").windowPosition.y);

        desktop.TurnWheel(control, 1);
        EXPECT_GT(cents.GetFloat(), 0);
        ASSERT_FALSE(scene.panel->edited.empty());
        EXPECT_EQ(scene.panel->edited.back(), PitchParameter::Cents);

        Descriptor& choice = scene.effect->info.descriptors[PitchParameter::Mode];
        // The choice is moved off its default before the panel is rebuilt. A panel that took the
        // value found at opening for the default would then reset to the wrong one.
        choice.asEnum.value = choice.asEnum.defaultValue + 1;
        // As when the editor opens next time.
        desktop.Run([&] {
            scene.panel->SetPlugin(nullptr);
            scene.panel->SetPlugin(scene.host.get());
        });
        // The earlier `control` belonged to the panel just taken down, so the new one has to be
        // found.
        auto& reopened = desktop.Find<YControlValue>("Cents");
        desktop.Run([&] {
            reopened.ResetToDefault();
            desktop.Find<YControlValue>("Mode").ResetToDefault();
        });
        EXPECT_EQ(cents.GetFloat(), 0) << "the default is not what it opened with";
        EXPECT_EQ(choice.asEnum.value, choice.asEnum.defaultValue);

        // The flag is changed behind the panel's back; the control follows once the notification
        // has been handled.
        cents.flags.Set(Descriptor::Enabled, false);
        scene.effect->NotifyParametersChanged();
        desktop.Settle();
        EXPECT_FALSE(reopened.enabled);
    }
}

TEST(YPluginParameters, CutsNoTextOfTheHarmonizerAtItsLeastWidth)
{
    for (const YEditorMode mode : {YEditorMode::Sliders, YEditorMode::Knobs, YEditorMode::Buttons}) {
        Scene scene(YPitchAudioEffectPluginInterface, mode);
        // The window opens at the panel's minimal width, the tightest case for the texts checked
        // below.
        EXPECT_EQ(scene.panel->size.x, scene.panel->minimalSize.x);
        EXPECT_LT(scene.panel->size.x, 700);
        for (const char* name : {"DryWet", "Mode", "GrainSize", "PitchBendRange", "Pitch", "FormantShift"}) {
            auto& control = scene.desktop.Find<YControlValue>(name);
            scene.desktop.Run([&] {
                // The smaller of the inner width and the effective width counts, so a text has to
                // fit both.
                const int32_t room = std::min(control.innerRect.GetWidth(), control.GetEffectiveSize().x);
                // Goes through 47 positions from 0 to 1, step 23 being the middle, because the
                // longest text need not be at either end.
                for (int32_t step = 0; step <= 46; ++step) {
                    control.GetValue()->SetNormalized(step / 46.0);
                    // A failure leaves the lambda and not the test, so the remaining controls are
                    // still measured.
                    ASSERT_LE(MeasureWidth(control, control.GetValue()->GetContent(), YStdFont::Small), room)
                        << name << " at step " << step;
                }
                if (const auto* const knob = dynamic_cast<YKnob*>(&control)) {
                    EXPECT_LE(MeasureWidth(control, knob->GetLabel(), YStdFont::Bold), room) << name;
                }
            });
        }
    }
}

TEST(YPluginParameters, EachKindReachesTheEffect)
{
    Scene scene(EnterPlugin<MadeUpEffect>);
    YDesktopDriver& desktop = scene.desktop;
    auto& effect = static_cast<MadeUpEffect&>(*scene.effect);
    EXPECT_GT(desktop.Find("Loud").windowPosition.y, desktop.Find("Title").windowPosition.y) << "it moved";

    desktop.Click("Loud");
    desktop.Click("Invert");
    desktop.Click("Title");
    desktop.Type("a");
    desktop.Click("Fire");
    // The switch has no name to find it by, so it is reached as the second child of the parent it
    // shares with "Invert".
    desktop.Click(*desktop.Find("Invert").parent->children[1]); // the switch of the group
    EXPECT_TRUE(effect.descriptors[MadeUpEffect::Loud].asSwitch.value);
    EXPECT_TRUE(effect.descriptors[MadeUpEffect::Invert].asSwitch.value);
    EXPECT_TRUE(effect.descriptors[MadeUpEffect::Title].textValue == "a");
    EXPECT_EQ(effect.descriptors[MadeUpEffect::Fire].orderKey, MadeUpEffect::Fire);
    EXPECT_FALSE(effect.on);
    // Turning the group off disables the controls in it, which is why this click comes after the
    // others.
    EXPECT_FALSE(desktop.Find("Loud").IsEnabled());

    EXPECT_FALSE(desktop.IsShown("Depth"));
    desktop.Click("AdvancedButton");
    desktop.TurnWheel("Depth", 1);
    // The integer starts at its default of 1, and one step of the wheel makes it 2.
    EXPECT_EQ(effect.descriptors[MadeUpEffect::Depth].GetInteger(), 2);
    EXPECT_TRUE(desktop.Find("Depth").help == "Deep.<p><range>Range: 0 m to 10 m, default 1 m</range>");
    // Loud, Invert, Title, the group's switch and Depth, in the order they were operated. Fire has
    // index 4 and is missing, since an action changes no value.
    EXPECT_EQ(effect.heard, (Indexes{1, 2, 3, 0, 5}));
    EXPECT_EQ(scene.panel->edited, effect.heard);
}

TEST(YPluginParameters, ShowsEachVariantOfAControl)
{
    Scene scene(EnterPlugin<MadeUpEffect>);
    YDesktopDriver& desktop = scene.desktop;
    auto& effect = static_cast<MadeUpEffect&>(*scene.effect);

    // The last of three cells selects "Wall", which has the value 2.
    desktop.Click(CellOf(desktop.Find("Slope"), 2, 3));
    desktop.Click(desktop.Find("Up", &desktop.Find("Order")));
    desktop.Click("Freeze");
    EXPECT_EQ(effect.descriptors[MadeUpEffect::Slope].asEnum.value, 2);
    EXPECT_EQ(effect.descriptors[MadeUpEffect::Order].GetInteger(), 3);
    EXPECT_TRUE(effect.descriptors[MadeUpEffect::Freeze].asSwitch.value);
    // One click on each variant must be one change, with no repeats.
    EXPECT_EQ(effect.heard, (Indexes{MadeUpEffect::Slope, MadeUpEffect::Order, MadeUpEffect::Freeze}));
    EXPECT_NEAR(desktop.Find<YControlValue>("Cutoff").GetNormalized(), 0.5, 1e-9) << "1000 of 16000 Hz";
    EXPECT_TRUE(desktop.IsShown("icon"));

    desktop.Click("Collapse");
    EXPECT_TRUE(desktop.Find("Filter").collapsed);
    EXPECT_TRUE(desktop.Find("Tone").collapsed) << "it stands in the same row";
}

TEST(YPluginParameters, ArrangesItsAreasAsTheEffectAsks)
{
    using enum YPluginInfo::Flag;
    // Tries both options alone, together and not at all. PanelWithAreas is added to each, so the
    // scene gets flags other than 0 even in the first case.
    for (const uint32_t flags : {0u, uint32_t{PanelWithRightArea}, uint32_t{PanelInTwoColumns},
             uint32_t{PanelInTwoColumns | PanelWithRightArea}}) {
        SCOPED_TRACE(flags);
        Scene scene(EnterPlugin<MadeUpEffect>, YEditorMode::Sliders, PanelWithAreas | flags);
        const YPluginEditorAreas areas = scene.panel->GetAreas();
        const YControl& standard = scene.desktop.Find("standard");
        scene.desktop.Run([&] {
            // The empty areas get a size of their own, so that their places can be compared. The
            // minimal size is computed again before the layout is renewed.
            areas.user->minClientSize = areas.right->minClientSize = {50, 50};
            scene.panel->root->UpdateMinimalSize();
            scene.panel->root->Invalidate();
        });
        EXPECT_GE(areas.user->windowPosition.y, standard.windowPosition.y + standard.size.y);
        EXPECT_GE(areas.right->windowPosition.x, standard.windowPosition.x + standard.size.x);
        EXPECT_GE(areas.right->size.x, 50);
        EXPECT_EQ(scene.desktop.Find("Tone").parent, &standard);
    }

    Scene scene(EnterPlugin<MadeUpEffect>);
    scene.desktop.Run([&] {
        scene.panel->Clear();
        // The panel reads this while it is being built, so it is cleared first and then given the
        // plugin again.
        scene.panel->singleArea = true;
        scene.panel->SetPlugin(scene.host.get());
    });
    EXPECT_FALSE(scene.panel->GetAreas().user);
    scene.desktop.Click("Loud");
    EXPECT_EQ(scene.panel->edited, Indexes{MadeUpEffect::Loud});
}

TEST(YPluginParameters, AGroupKeepsPresetsOfItsOwnParameters)
{
    Scene scene(EnterPlugin<MadeUpEffect>);
    YDesktopDriver& desktop = scene.desktop;
    auto& effect = static_cast<MadeUpEffect&>(*scene.effect);
    Descriptor& cutoff = effect.descriptors[MadeUpEffect::Cutoff];
    // Both presets store 16000, so whatever "Random" mixes from them also has to be 16000.
    cutoff.SetFloat(16000);
    for (const char* name : {"Open", "Also open"}) { // "Random" mixes two at least
        desktop.Run([&] { effect.filterPresets.manager.SaveNewPreset(); });
        desktop.Type(name);
        desktop.PressKey(YKeyCode::Enter);
    }
    // Switched on after the presets were saved. If they held this parameter too, loading one would
    // switch it off again.
    desktop.Click("Loud");

    const YControl& group = desktop.Find("Filter");
    for (const char* button : {"presetbutton", "Random"}) {
        // The right-click returns the cutoff to its default of 1000, so that the following load
        // makes a visible difference.
        desktop.RightClick({"Cutoff", YPoint{10, 10}});
        ASSERT_EQ(cutoff.GetFloat(), 1000);
        // Cleared so that 16000 below proves the effect was told of the load, not just that the
        // descriptor changed.
        effect.usedCutoff = 0;
        desktop.Click(FindInCaption(group, button), YKey::Ctrl);
        EXPECT_EQ(effect.usedCutoff, 16000) << button;
        EXPECT_TRUE(desktop.IsShown("16000 Hz")) << button;
    }
    EXPECT_TRUE(effect.descriptors[MadeUpEffect::Loud].asSwitch.value) << "of another group";
    EXPECT_THROW(FindInCaption(group, "presetnext"), std::runtime_error);
}

// The wheel and the middle button change values at random, and then the panel is rebuilt in a
// random mode while a drag is still under way.
TEST(YPluginParameters, BearsRandomInputWhileItIsBuiltAnew)
{
    Scene scene(YPitchAudioEffectPluginInterface);
    YDesktopDriver& desktop = scene.desktop;
    std::mt19937 random(21);
    const auto draw = [&](int32_t count) { return static_cast<int32_t>(random() % count); };
    const char* const names[] = {"DryWet", "Octaves", "Cents", "Pitch", "Width", "PitchBendRange"};
    for (int32_t round = 0; round < 6; ++round) {
        for (int32_t step = 0; step < 5; ++step) {
            desktop.TurnWheel(names[draw(6)], draw(5) - 2);
            desktop.DragBy({names[draw(6)], YPoint{10, 10}}, {draw(400) - 200, 0}, 0, MouseButton::Middle);
        }
        // The button stays down until after the rebuild, so the release arrives when the pressed
        // control has already been replaced.
        desktop.Press({"Pitch", YPoint{10, 10}});
        desktop.MoveBy({draw(400) - 200, draw(400) - 200});
        scene.mode = static_cast<YEditorMode>(draw(3));
        desktop.Run([&] {
            scene.effect->NotifyPresetChange(PitchParameter::Pitch);
            scene.panel->Clear();
            scene.panel->SetPlugin(scene.host.get());
        });
        desktop.Release();
        const Descriptor& pitch = scene.effect->info.descriptors[PitchParameter::Pitch];
        // Whatever the input was, the pitch has to stay within its 24 semitones.
        ASSERT_LE(std::abs(pitch.GetFloat()), 24);
    }
}

TEST(YPluginParameters, FollowsTheEffectUntilItIsCleared)
{
    Scene scene(EnterPlugin<MadeUpEffect>);
    static_cast<MadeUpEffect&>(*scene.effect).on = false;
    // The group's own switch was changed directly, so this notification is what makes the panel
    // disable the controls in it.
    scene.effect->NotifyPresetChange(MadeUpEffect::Group);
    scene.desktop.Settle();
    EXPECT_FALSE(scene.desktop.Find("Loud").IsEnabled());

    scene.desktop.Run([&] { scene.panel->SetPlugin(nullptr); });
    scene.effect->NotifyPresetChange(MadeUpEffect::Loud);
    scene.desktop.Settle();
    EXPECT_FALSE(scene.desktop.IsShown("Loud"));
    // The second notification came after the plugin was taken away and must not be recorded.
    EXPECT_EQ(scene.panel->edited, Indexes{MadeUpEffect::Group});
}

TEST(YHarmonyPanel, WhatIsClickedIsHeard)
{
    HarmonyScene scene;
    YDesktopDriver& desktop = scene.desktop;
    // The fourth of ten types has the intervals 0, 3 and 7. On D, two semitones above the sine,
    // this gives 2, 5 and 9.
    desktop.Click(CellOf(desktop.Find("ChordType"), 3, 10));
    EXPECT_EQ(scene.Listen(), Indexes{0}) << "the type waits for a root";
    desktop.Click("D");
    EXPECT_EQ(scene.Listen(), (Indexes{2, 5, 9}));
    desktop.Click("9");
    desktop.Click("C");
    // The added ninth is 14 semitones above the root. Changing the root to C keeps both the type
    // and the ninth.
    EXPECT_EQ(scene.Listen(), (Indexes{0, 3, 7, 14}));
    desktop.Click("Reset");
    EXPECT_EQ(scene.Listen(), Indexes{0});

    // The keys fill a wide panel: this is the middle of the 19th of 35 white ones.
    desktop.Run([&] {
        YControl& window = desktop.GetTopWindow();
        // The panel grows with the window's minimal size, which makes the keys wide enough to hit
        // one for certain.
        window.minClientSize.x = 800;
        window.UpdateMinimalSize();
        window.Invalidate();
    });
    const YControl& piano = desktop.Find("piano");
    ASSERT_GT(piano.size.x, 750);
    // The 19th key has index 18, and (2 * 18 + 1) / (2 * 35) is 37/70. As 18 is 2 * 7 + 4, it is
    // the fifth white key of an octave, a G, heard 7 semitones up. Two thirds down lies below the
    // black keys.
    desktop.Click({piano, YPoint{piano.size.x * 37 / 70, piano.size.y * 2 / 3}});
    EXPECT_EQ(scene.Listen(), (Indexes{0, 7}));
}

TEST(YHarmonyPanel, TheEnvelopeShapesTheSoundOnceItIsEnabled)
{
    HarmonyScene scene;
    YDesktopDriver& desktop = scene.desktop;
    desktop.Click("Envelope");
    desktop.DragBy({"Sustain", YPoint{20, 10}}, {-100, 0});
    // Sustain is already down, but the envelope is not enabled yet, so the sine still comes
    // through.
    EXPECT_EQ(scene.Listen(), Indexes{0});

    desktop.Click(FindInCaption(desktop.GetTopWindow(), "Enabled"));
    desktop.Click("okbutton");
    EXPECT_FALSE(desktop.IsShown("ADSR"));
    EXPECT_EQ(scene.Listen(), Indexes{}) << "nothing is sustained";

    desktop.Click("Envelope");
    // The drag goes further than the way down did, so sustain rises well above its earlier level
    // and a chord can be heard again.
    desktop.DragBy({"Sustain", YPoint{20, 10}}, {300, 0});
    desktop.Click("okbutton");
    desktop.Click("C");
    EXPECT_EQ(scene.Listen(), (Indexes{0, 4, 7}));
}

TEST(YEffectPanel, ShowsTheHarmonyAndTellsTheAdapterOfEdits)
{
    struct Adapter : TestAdapter {
        using TestAdapter::TestAdapter;
        // Makes the adapter's host accessible, which the panel needs in addition to the adapter.
        YPluginHost& GetHost() { return *effectHandle; }
        void OnParameterChange(int32_t, double) override { ++changes; }
        int32_t changes = 0;
    };
    const ScratchFolder scratch;
    Adapter adapter(TestAdapter::Order::ByKey, YPitchAudioEffectPluginInterface);
    YDesktopDriver desktop;
    desktop.Show([&](YWindow& window) {
        window.SetClientControl(&window.Add<YEffectPanel>("Effect", adapter, adapter.GetHost()));
    });
    EXPECT_TRUE(desktop.IsShown("piano"));
    // Building the panel must not count as an edit; the single step of the wheel after it is
    // reported exactly once.
    EXPECT_EQ(adapter.changes, 0);
    desktop.TurnWheel("Cents", 1);
    EXPECT_EQ(adapter.changes, 1);
}
