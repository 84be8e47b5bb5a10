/*
 * Drives a single-effect editor on a test desktop and checks three things: a wheel turn changes
 * the sound and is reported once, loaded values reach the controls, and the effect outlives its
 * editor. Scene creates the product first, then builds the editor inside its window, because the
 * editor is given the product's effect handle and panel pointer.
 */
#include "editor/panels/YSingleEffectEditor.h"

#include "effect/YPitchAudioEffectPlugin.h"
#include "tests/adapter/TestEffect.h"
#include "tests/gui/YDesktopDriver.h"

#include <gtest/gtest.h>

namespace {

struct Product : TestAdapter {
    using TestAdapter::effect, TestAdapter::effectHandle, TestAdapter::parameterPanel;
    using TestAdapter::TestAdapter;

    void OnParameterChange(int32_t, double) override { ++automationCount; }

    int32_t automationCount = 0;
};

struct Scene {
    explicit Scene(YPluginEntry entry)
        : product(TestAdapter::Order::ByKey, entry)
    {
        desktop.Show([&](YWindow& window) {
            editor.emplace(product, window, *product.effectHandle, product.parameterPanel);
        });
        desktop.Run([&] { editor->Show(); });
    }
    // Members are destroyed in reverse order, so desktop would go before editor. The editor is
    // taken down here, while desktop can still run the code.
    ~Scene() { DestroyEditor(); }

    void DestroyEditor()
    {
        desktop.Run([&] {
            // A test may have destroyed the editor already; the destructor then finds nothing to
            // do.
            if (editor) {
                editor->DestroyContents();
                editor.reset();
            }
        });
    }

    ScratchFolder scratch;
    Product product;
    std::optional<YSingleEffectEditor> editor;
    YDesktopDriver desktop;
};

} // namespace

TEST(YSingleEffectEditor, EditsTheSoundAndFollowsTheEffectUntilItGoes)
{
    Scene scene(EnterPlugin<TestEffect>);
    Product& product = scene.product;
    YDesktopDriver& desktop = scene.desktop;
    EXPECT_EQ(product.automationCount, 0);
    EXPECT_NE(product.parameterPanel, nullptr);

    desktop.TurnWheel("Gain", -1);
    EXPECT_EQ(product.automationCount, 1);
    EXPECT_NEAR(product.ProcessSteady(1, 4096), 0.996, 1e-4);

    product.GetTestEffect().descriptors[TestEffect::Steps].SetInteger(3);
    product.ActualiseAfterLoading();
    desktop.Settle();
    EXPECT_TRUE(desktop.IsShown("+3 steps"));
    // The count is still 1 from the wheel, so loading is not reported as automation.
    EXPECT_EQ(product.automationCount, 1);

    scene.DestroyEditor();
    EXPECT_EQ(product.parameterPanel, nullptr);
    // With the editor gone, this notification must not reach its controls.
    product.effect->NotifyPresetChange(TestEffect::Gain);
    desktop.Settle();
    EXPECT_NEAR(product.ProcessSteady(1, 4096), 0.996, 1e-4);
}

TEST(YSingleEffectEditor, ShowsLoadedChordSettings)
{
    Scene scene(YPitchAudioEffectPluginInterface);
    const YColor selected = scene.desktop.GetPixel({"ChordSpread", YPoint{3, 3}});
    static_cast<YPitchAudioEffectPlugin*>(scene.product.effect)->GetHarmony().chordSpread = 2;
    scene.product.ActualiseAfterLoading();
    scene.desktop.Settle();
    EXPECT_NE(scene.desktop.GetPixel({"ChordSpread", YPoint{3, 3}}), selected);
}
