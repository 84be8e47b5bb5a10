#include "effect/YAdaptiveGrains.h"
#include "tests/effect/HarmonizerPlayer.h"

#include <gtest/gtest.h>

// Else it would be recorded beyond the end of its memory.
TEST(YAdaptiveGrains, ShortensTheNextGrainTogetherWithTheLongestOne)
{
    constexpr int32_t kRate = 44100;
    constexpr int32_t kShort = kRate / 100;
    constexpr int32_t kRun = 5000; // longer than any grain but those of the long setting

    const std::vector<float> tone = Tone{220}.Make(1);
    const float* const input = tone.data();
    YAdaptiveGrains grains;
    grains.Reset(1, kRate);
    grains.SetLongestGrain(kShort);
    for (int32_t i = 0; i < 50; ++i) {
        grains.Record(&input, kRun); // until the pitch is known
    }

    grains.Record(&input, 10); // begins another one
    grains.SetLongestGrain(kRate);
    grains.Record(&input, kRun); // ends it, so that a long one would come next
    grains.SetLongestGrain(kShort);

    EXPECT_LE(grains.Record(&input, kRun), kShort);
}

TEST(YAdaptiveGrains, PlaysTheLatestGrainOnWhileVoicesUseAllOthers)
{
    YAdaptiveGrains grains;
    grains.Reset(1, 44100);
    grains.SetLongestGrain(2000);
    const auto record = [&](float level) {
        const std::vector<float> sound(2000, level);
        const float* const input = sound.data();
        for (int32_t i = 0; i < 4; ++i) {
            grains.Record(&input, 2000);
        }
    };
    const auto read = [&](int32_t key) {
        float sample;
        grains.Read(0, key, 1e-6, &sample, 1);
        return sample;
    };
    for (int32_t key = 0; key < YHarmonyVoices::kKeys; ++key) {
        record(static_cast<float>(key + 1));
        grains.StartVoice(key);
    }
    EXPECT_EQ(read(0), 1);
    EXPECT_EQ(read(10), 11);
    EXPECT_GT(read(59), 11);
    EXPECT_EQ(read(59), read(58)) << "dropped";

    for (int32_t key = 0; key < YHarmonyVoices::kKeys; ++key) {
        grains.EndVoice(key);
    }
    record(100);
    grains.StartVoice(0);
    EXPECT_EQ(read(0), 100);
}
