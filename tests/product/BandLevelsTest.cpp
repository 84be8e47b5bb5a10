/*
 * Plays two bands with gain compensation switched on, makes one change, takes it back and looks
 * for a burst. The highest level right after the change back is compared with the level once
 * things have settled. All cases run with blocks of 64 and of 8192 samples.
 */
#include "adapter/multiband/YBandSettings.h"
#include "tests/product/LevelTest.h"

class BandLevels : public LevelTest { };

TEST_F(BandLevels, HaveNoBurstsWhileTheGainIsCompensated)
{
    using Plugin = YCorvelleAudioEffectPlugin;
    using Command = YMultiBandAdapter::BandCommand;
    // A case that ignores isOn sends the same command both times, so the second call has to undo
    // the first.
    static constexpr struct {
        const char* name;
        void (*change)(Plugin& plugin, bool isOn);
    } cases[] = {
        {"solo", [](Plugin& plugin, bool) { plugin.OnBandMenu(Command::Solo, 1, 0); }},
        {"mute", [](Plugin& plugin, bool) { plugin.OnBandMenu(Command::Mute, 0, 0); }},
        {"bypass", [](Plugin& plugin, bool) { plugin.OnBandMenu(Command::Bypass, 0, 0); }},
        {"expanded band", [](Plugin& plugin, bool) { plugin.OnBandMenu(Command::Expand, 1, 0); }},
        {"low gain",
            [](Plugin& plugin, bool isOn) {
                plugin.bands[0].gain.asFloat.value = -24;
                // The gain is set to -24 in both calls, and the way back then goes through the
                // reset command.
                isOn ? plugin.OnGlobalChange(Plugin::BandChange::Values)
                     : plugin.OnBandMenu(Command::ResetGain, 0, 0);
            }},
        {"comparison",
            [](Plugin& plugin, bool isOn) {
                plugin.bands[0].gain.asFloat.value = 12;
                plugin.OnGlobalChange(Plugin::BandChange::Values);
                plugin.dryWet0 = isOn;
            }},
        {"preset",
            [](Plugin& plugin, bool isOn) {
                const auto source = MakePlugin();
                Apply(*source, {4, isOn ? 1 : 7, 0});
                YXMLItem preset;
                source->bands[0].effect->SaveSettings(preset);
                YBandSettings(plugin, 0).LoadPreset(preset, nullptr);
            }},
    };
    for (const int32_t size : {64, 8192}) {
        blockSize = size;
        for (const auto& [name, change] : cases) {
            SCOPED_TRACE(testing::Message() << name << ", " << size);
            const auto plugin = MakePlugin();
            plugin->SetHostSampleRate(sampleRate);
            plugin->CreateDefaultBands(2);
            Apply(*plugin, {3, 7, 0});
            // With the second band turned down, a change to the first weighs heavily in the
            // compensation.
            plugin->bands[1].gain.asFloat.value = -24;
            plugin->settings.gainCompensation = true;
            plugin->InitProcessing();
            Play(*plugin, 3);
            change(*plugin, true);
            Play(*plugin, 2);
            change(*plugin, false);
            const double highest = GetHighest(Play(*plugin, 0.5));
            // This stretch is thrown away, so that the compensation can settle before the level is
            // measured for comparison.
            Play(*plugin, 1);
            EXPECT_LT(highest - GetHighest(Play(*plugin, 0.5)), 3);
        }
    }
}
