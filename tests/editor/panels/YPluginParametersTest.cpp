#include "editor/panels/YPluginParameters.h"

#include "editor/panels/YEffectPanel.h"
#include "editor/panels/YHarmonyPanel.h"
#include "effect/YPitchAudioEffectPlugin.h"
#include "gui/style/YTexturedStyle.h"
#include "gui/window/YWindow.h"
#include "plugin/YPluginHost.h"
#include "tests/adapter/TestEffect.h"
#include "tests/gui/YDesktopDriver.h"

#include <gtest/gtest.h>

namespace {

using Descriptor = YParameterDescriptor;
using Indexes = std::vector<int32_t>;

struct MadeUpEffect : YPlugin {
    enum { Group, Loud, Invert, Title, Fire, Depth, Count };

    MadeUpEffect()
    {
        descriptors[Group].InitGroup("Tone", {}, false, "Tone", &on);
        descriptors[Loud].InitSwitch("Loud", "Loud", {}, false);
        descriptors[Loud].shift[0] = 2;
        descriptors[Invert].InitSwitch("Invert", "Invert", {}, false);
        descriptors[Invert].asSwitch.headerCheckBox = true;
        descriptors[Title].kind = Descriptor::Kind::Text;
        descriptors[Title].key = "Title";
        descriptors[Fire].kind = Descriptor::Kind::Action;
        descriptors[Fire].displayName = "Fire";
        descriptors[Fire].action = [](Descriptor& descriptor, int32_t index) { descriptor.orderKey = index; };
        descriptors[Depth].InitInteger("Amount", "Depth", "Deep.", 0, 10, 1, "{0} m");
        descriptors[Depth].flags.Set(Descriptor::InOrdinaryPanel, false);
        descriptors[Depth].flags.Set(Descriptor::InAdvancedPanel);
        info.descriptors = descriptors;
        info.descriptorCount = Count;
    }
    void OnParameterChange(int32_t index) override { heard.push_back(index); }

    Descriptor descriptors[Count];
    YSharedValue<bool> on = true;
    Indexes heard;
};

struct Panel : YPluginParameters {
    using YPluginParameters::YPluginParameters;
    void OnParameterEdited(int32_t index) override { edited.push_back(index); }
    Indexes edited;
};

struct Scene {
    explicit Scene(YPluginEntry entry, YEditorMode style = YEditorMode::Sliders)
        : mode(style)
    {
        YPluginSystem::CreatePlugin("Effect", entry, host);
        effect = reinterpret_cast<YPlugin*>(host->SendOpcode(YPluginOpcode::GetPlugin));
        effect->info.environment->editorMode = &mode;
        desktop.Show([&](YWindow& window) {
            panel = &window.Add<Panel>("Parameters");
            window.SetClientControl(panel);
            panel->SetPlugin(host.get());
            window.minClientSize.x = 650;
        });
    }

    YSharedValue<YEditorMode> mode;
    std::unique_ptr<YPluginHost> host;
    YPlugin* effect = nullptr;
    Panel* panel = nullptr;
    YDesktopDriver desktop{[] { return CreateConfiguredStyle(); }};
};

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

        cents.flags.Set(Descriptor::Enabled, false);
        scene.effect->NotifyParametersChanged();
        desktop.Settle();
        EXPECT_FALSE(control.enabled);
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
    desktop.Click(*desktop.Find("Invert").parent->children[1]); // the switch of the group
    EXPECT_TRUE(effect.descriptors[MadeUpEffect::Loud].asSwitch.value);
    EXPECT_TRUE(effect.descriptors[MadeUpEffect::Invert].asSwitch.value);
    EXPECT_TRUE(effect.descriptors[MadeUpEffect::Title].textValue == "a");
    EXPECT_EQ(effect.descriptors[MadeUpEffect::Fire].orderKey, MadeUpEffect::Fire);
    EXPECT_FALSE(effect.on);
    EXPECT_FALSE(desktop.Find("Loud").IsEnabled());

    EXPECT_FALSE(desktop.IsShown("Depth"));
    desktop.Click("AdvancedButton");
    desktop.TurnWheel("Depth", 1);
    EXPECT_EQ(effect.descriptors[MadeUpEffect::Depth].GetInteger(), 2);
    EXPECT_TRUE(desktop.Find("Depth").help == "Deep.<p><range>Range: 0 m to 10 m, default 1 m</range>");
    EXPECT_EQ(effect.heard, (Indexes{1, 2, 3, 0, 5}));
    EXPECT_EQ(scene.panel->edited, effect.heard);
}

TEST(YPluginParameters, FollowsTheEffectUntilItIsCleared)
{
    Scene scene(EnterPlugin<MadeUpEffect>);
    static_cast<MadeUpEffect&>(*scene.effect).on = false;
    scene.effect->NotifyPresetChange(MadeUpEffect::Group);
    scene.desktop.Settle();
    EXPECT_FALSE(scene.desktop.Find("Loud").IsEnabled());

    scene.desktop.Run([&] { scene.panel->SetPlugin(nullptr); });
    scene.effect->NotifyPresetChange(MadeUpEffect::Loud);
    scene.desktop.Settle();
    EXPECT_FALSE(scene.desktop.IsShown("Loud"));
    EXPECT_EQ(scene.panel->edited, Indexes{MadeUpEffect::Group});
}

TEST(YHarmonyPanel, BuildsChordsAndOpensTheEnvelope)
{
    YPitchAudioEffectPlugin effect;
    YDesktopDriver desktop([] { return CreateConfiguredStyle(); });
    desktop.Show(
        [&](YWindow& window) { window.SetClientControl(&window.Add<YHarmonyPanel>("Harmony", effect)); });
    const YHarmony& harmony = effect.GetHarmony();

    desktop.Click("D");
    EXPECT_EQ(harmony.GetKeys(), YHarmony::Keys().set(26).set(30).set(33));
    desktop.Click("Reset");
    EXPECT_EQ(harmony.GetKeys(), YHarmony::Keys().set(24));
    desktop.Click({"piano", YPoint{10, 40}});
    EXPECT_EQ(harmony.GetKeys().count(), 2u);

    desktop.Click("Envelope");
    EXPECT_TRUE(desktop.IsShown("ADSR"));
    desktop.Click("okbutton");
    EXPECT_FALSE(desktop.IsShown("ADSR"));
}

TEST(YEffectPanel, ShowsTheHarmonyAndTellsTheAdapterOfEdits)
{
    struct Adapter : TestAdapter {
        using TestAdapter::TestAdapter;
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
    EXPECT_EQ(adapter.changes, 0);
    desktop.TurnWheel("Cents", 1);
    EXPECT_EQ(adapter.changes, 1);
}
