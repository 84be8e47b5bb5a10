/*
 * Checks the run that levels the loudness of stored presets, by way of a library of two presets
 * whose output gains differ and a plugin that passes its input dry. A test begins the run on the
 * driven desktop, then plays a tone and advances the clock, since the run needs both processed
 * sound and time. The results are read from the library, the preset file and the shown windows.
 */
#include "gui/presets/PresetGains.h"

#include "presets/YPresetManager.h"
#include "tests/gui/YDesktopDriver.h"
#include "tests/product/ProductTest.h"

#include <cmath>
#include <numbers>

class ProductPresetGains : public ProductTest {
protected:
    ProductPresetGains()
    {
        // One band at dry/wet 0 leaves the tone unprocessed, so the output gain alone decides how
        // loud a preset is.
        plugin->CreateDefaultBands(1);
        plugin->SetParameter(
            plugin->FindParameterIndex("Band 1 - Sound settings - Dry/wet"), 0, YParameterChange::Notify);
        for (const auto& [name, decibels] : {std::pair("loud", 6.0), {"quiet", -9.0}}) {
            plugin->outputGain.asFloat.value = decibels;
            YXMLItem preset("preset");
            preset.SetAttribute("name", name);
            plugin->StoreSettings({YStoreMode::Store, preset});
            manager.GetLibrary().AddPreset(preset);
        }
    }
    ~ProductPresetGains() noexcept override { }

    void Begin()
    {
        desktop.Run([&] {
            // The count is copied when the run begins, so the callback turns true as soon as
            // another state has been loaded since.
            ProcessPresetGains(*plugin, manager, nullptr, [this, loads = plugin->loadedStateCount.load()] {
                return plugin->loadedStateCount != loads;
            });
        });
    }

    void PlayTone()
    {
        constexpr int32_t kBlock = 441; // ten periods
        float left[kBlock], right[kBlock], tone[kBlock];
        // Whole periods fit the block, so the wave at i = 441 would equal that at 0 and repeated
        // blocks join without a jump.
        for (int32_t i = 0; i < kBlock; ++i) {
            tone[i] = 0.1f * std::sin(20 * std::numbers::pi_v<float> * i / kBlock);
        }
        const float* const inputs[kGroupStride] = {tone, tone};
        float* const outputs[kGroupStride] = {left, right};
        for (int32_t block = 0; block < 350; ++block) {
            plugin->ProcessHostBlock(inputs, outputs, kBlock, YOutputMode::Replace);
        }
    }

    // Member order matters: the manager is a reference into the plugin, so the plugin must be made
    // first.
    const std::unique_ptr<YCorvelleAudioEffectPlugin> plugin = MakePlugin();
    YPresetManager& manager = *plugin->settingsPresets;
    YDesktopDriver desktop;
};

TEST_F(ProductPresetGains, AreCorrectedWhileSoundRuns)
{
    Begin();
    // One round of sound and time for each of the two presets.
    for (int32_t preset = 0; preset < 2; ++preset) {
        PlayTone();
        desktop.AdvanceClock(5000);
    }
    EXPECT_TRUE(desktop.GetShownWindows().empty());
    EXPECT_TRUE(plugin->settings.gainCompensation);

    YPresetLibrary library = manager.GetLibrary();
    std::string names;
    for (const YXMLItem* preset : library.ReadPresets()) {
        manager.LoadPresetItem(*preset, nullptr);
        // Dry sound needs no correction, so both +6 dB and -9 dB must end near 0 dB.
        EXPECT_NEAR(plugin->outputGain.asFloat.value, 0, 0.2);
        names += ToStd(preset->GetAttribute("name"));
    }
    // The joined names show that no preset was lost, doubled or moved.
    EXPECT_EQ(names, "loudquiet");
}

TEST_F(ProductPresetGains, StayWhileTheHostIsStopped)
{
    const std::string file = ToStd(manager.GetPresetFileName());
    const std::string before = folder.Read(file);
    Begin();
    // Time passes without a single block, so there is nothing to measure and the run must say so.
    desktop.AdvanceClock(5000);
    EXPECT_TRUE(desktop.IsShown("No sound has been processed."));
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(folder.Read(file), before);
}

TEST_F(ProductPresetGains, LeaveAProjectAloneThatIsLoadedMeanwhile)
{
    const std::string file = ToStd(manager.GetPresetFileName());
    const std::string before = folder.Read(file);
    plugin->outputGain.asFloat.value = 3;
    plugin->currentPresetIndex = 1;
    YXMLItem project("state");
    ASSERT_TRUE(plugin->Store({YStoreMode::Store, project}));
    Begin();
    // Loading after Begin changes the count the callback compares.
    plugin->Store({YStoreMode::Load, project});
    PlayTone();
    desktop.AdvanceClock(5000);
    // The project's 3 dB must stay, neither corrected nor replaced by a preset's 6 or -9 dB.
    EXPECT_EQ(plugin->outputGain.asFloat.value, 3);
    EXPECT_TRUE(desktop.GetShownWindows().empty());
    EXPECT_EQ(folder.Read(file), before);
}
