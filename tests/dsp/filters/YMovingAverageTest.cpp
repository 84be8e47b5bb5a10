/*
 * Feeds blocks of different lengths into a moving average and checks that its mean covers just the
 * last values, and that rounding errors from loud values don't outlive them.
 */
#include "dsp/filters/YMovingAverage.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

TEST(YMovingAverage, CountsTheLastValuesOnly)
{
    YMovingAverage average;
    // The length is cut to 4. The window starts with zeros, so the first mean is (0 + 1 + 2 + 3) /
    // 4 = 1.5.
    average.SetLength(4.9);
    const float values[] = {1, 2, 3, 4, 5, 6, 7};
    average.Add(values, 3);
    EXPECT_DOUBLE_EQ(average.GetMean(), 1.5) << "one zero is left";
    average.Add(values + 3, 3);
    EXPECT_DOUBLE_EQ(average.GetMean(), 4.5);
    average.Add(values, 7);
    EXPECT_DOUBLE_EQ(average.GetMean(), 5.5) << "a block longer than the window";
    average.Add(values, 1);
    // The window now holds 5, 6, 7 and 1, which is 19 / 4.
    EXPECT_DOUBLE_EQ(average.GetMean(), 4.75);
    average.SetLength(0);
    average.Add(values, 2);
    // A length of 0 acts like 1: the mean is the last value.
    EXPECT_DOUBLE_EQ(average.GetMean(), 2);
}

TEST(YMovingAverage, SilenceAfterLoudBlocksIsNeverNegative)
{
    YMovingAverage average;
    average.SetLength(480);
    unsigned seed = 1;
    for (int round = 0; round < 50; ++round) {
        std::vector<float> powers(480);
        for (float& power : powers) {
            seed = seed * 214013 + 2531011;
            // The seed wraps at 32 bits, so the powers lie between 0 and 0.25.
            power = static_cast<float>(seed) * 0x1p-34f;
        }
        average.Add(powers.data(), round % 2 ? 480 : 479);
        const std::vector<float> silence(479);
        average.Add(silence.data(), 479);
        // 479 and 1 zeros together fill the window of 480, so no loud value is left in it.
        average.Add(silence.data(), 1);
        ASSERT_GE(average.GetMean(), 0);
        ASSERT_LT(average.GetMean(), 1e-12);
    }
}

} // namespace
