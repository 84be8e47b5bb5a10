#include "tests/product/LevelTest.h"

class BandLevels : public LevelTest { };

TEST_F(BandLevels, HaveNoBurstsWhileTheGainIsCompensated)
{
    using Command = YMultiBandAdapter::BandCommand;
    static constexpr struct {
        const char* name;
        int32_t command, band; // once to begin with it and once to end it
    } cases[] = {
        {"solo", Command::Solo, 1},
        {"mute", Command::Mute, 0},
        {"bypass", Command::Bypass, 0},
        {"expanded band", Command::Expand, 1},
    };
    for (const int32_t size : {64, 8192}) {
        blockSize = size;
        for (const auto& [name, command, band] : cases) {
            SCOPED_TRACE(testing::Message() << name << ", " << size);
            const auto plugin = MakePlugin();
            plugin->SetHostSampleRate(sampleRate);
            plugin->CreateDefaultBands(2);
            Apply(*plugin, {3, 7, 0});
            plugin->bands[1].gain.asFloat.value = -24;
            plugin->settings.gainCompensation = true;
            plugin->InitProcessing();
            Play(*plugin, 3);
            plugin->OnBandMenu(command, band, 0);
            Play(*plugin, 2);
            plugin->OnBandMenu(command, band, 0);
            const double change = GetHighest(Play(*plugin, 0.5));
            Play(*plugin, 1);
            EXPECT_LT(change - GetHighest(Play(*plugin, 0.5)), 3);
        }
    }
}
