/*
 * Sends a slow sine through a delay whose length changes, and checks that the output moves without
 * jumps, arrives at the exact delay and starts silent after a reset. Time runs on through the
 * lengths, so each move starts from the last one's result.
 */
#include "dsp/filters/YMovingDelay.h"

#include <gtest/gtest.h>

#include <cmath>

// A slow wave tells by its value how old it is, and shows each gap.
TEST(YMovingDelay, MovesToEachLengthWithoutAGap)
{
    constexpr int kBlock = 50;
    const auto wave = [](int time) { return time < 0 ? 0 : std::sin(0.002f * static_cast<float>(time)); };

    YMovingDelay delay;
    int time = 0;
    float last = 0;
    for (const int length : {300, 0, 0, 700, 20, 400, 0}) {
        for (int i = 0; i < 1000; i += kBlock) {
            float samples[kBlock];
            for (int j = 0; j < kBlock; ++j) {
                samples[j] = wave(time + j);
            }
            delay.Process(samples, kBlock, length);
            for (const float sample : samples) {
                // The wave changes by at most 0.002 per sample, so 0.04 allows the delay to catch
                // up at about 20 samples per sample, but no large jump.
                EXPECT_NEAR(sample, last, 0.04) << "sample " << time << " on the way to " << length;
                last = sample;
                // The move must be over by then: for a length of 300, the blocks from sample 350
                // on have to match exactly.
                if (i >= length + kBlock) {
                    EXPECT_EQ(sample, wave(time - length)) << "sample " << time;
                }
                ++time;
            }
        }
    }
    delay.Reset();
    float loud[] = {1, 1, 1};
    delay.Process(loud, 3, 2);
    EXPECT_EQ(loud[1], 0) << "it starts with silence";
    EXPECT_EQ(loud[2], 1);
}
