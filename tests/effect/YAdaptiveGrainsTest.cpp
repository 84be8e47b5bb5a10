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
