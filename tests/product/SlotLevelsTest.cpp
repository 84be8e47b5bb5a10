/*
 * Plays through switches between a soft slot 0 and a loud slot 1 and checks that the change is not
 * much louder than either side. Each case sets up both slots, lets the level settle, then goes to
 * slots 1, 0 and 1, measuring the peak during and after each switch.
 */
#include "tests/product/LevelTest.h"

class SlotLevels : public LevelTest { };

TEST_F(SlotLevels, HaveNoBurstsBetweenThem)
{
    static constexpr struct {
        const char* name;
        Voices soft, loud;
        bool compensates;
        int32_t blockSize, upsampling;
        double most; // dB above the louder of both
    } cases[] = {
        {"AGC", {3, 1, -12}, {3, 1, 12}, true, 64, 1, 3},
        {"AGC and another latency", {3, 1, -12}, {2, 1, 12}, true, 1024, 1, 3},
        {"AGC and upsampling", {3, 1, -12}, {3, 1, 12}, true, 1024, 2, 3},
        {"AGC and grains", {1, 1, -12}, {1, 1, 12}, true, 64, 1, 4},
        {"AGC and grains in long blocks", {1, 1, -12}, {1, 1, 12}, true, 8192, 1, 4},
        {"output gain", {3, 5, -7}, {3, 1, 0}, false, 64, 1, 2},
        {"output gain in long blocks", {3, 5, -7}, {3, 1, 0}, false, 1024, 1, 2},
    };
    for (const auto& [name, soft, loud, compensates, size, factor, most] : cases) {
        SCOPED_TRACE(name);
        blockSize = size;
        const auto plugin = MakePlugin();
        plugin->SetHostSampleRate(sampleRate);
        Apply(*plugin, soft);
        plugin->SelectSlot(1);
        Apply(*plugin, loud);
        plugin->SelectSlot(0);
        plugin->settings.gainCompensation = compensates;
        plugin->upsampling = factor;
        plugin->UpdateUpsamplingFactor();
        plugin->InitProcessing();
        Play(*plugin, compensates ? 2.5 : 0.2);
        double before = GetHighest(Play(*plugin, 0.2));
        for (const int32_t slot : {1, 0, 1}) {
            plugin->SelectSlot(slot);
            const double change = GetHighest(Play(*plugin, 0.3));
            Play(*plugin, compensates ? 1 : 0.1);
            // Set to zero after the switch has settled, so the check below covers steady playing
            // alone.
            allocationCount = 0;
            const double after = GetHighest(Play(*plugin, 0.2));
            EXPECT_EQ(allocationCount, 0);
            // With peaks of -12 dB before and 0 dB after, a limit of 3 fails the case once the
            // change reaches 3 dB.
            EXPECT_LT(change - std::max(before, after), most) << "to " << slot;
            // The level after this switch is the one before the next.
            before = after;
        }
    }
}
