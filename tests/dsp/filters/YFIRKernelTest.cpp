/*
 * Reads the taps of designed low passes by sending an impulse through the kernel, then checks
 * their centre, length and frequency response. The template size is that of the transform; a
 * resampling stage of half that size does the work between blocks.
 */
#include "dsp/filters/YFIRKernel.h"

#include "tests/dsp/Signals.h"

#include <gtest/gtest.h>

namespace {

// Without the delay of the transform.
template <int32_t Size> std::vector<float> TapsOf(YFIRKernel<Size>& kernel)
{
    ResamplingStage<Size / 2> stage;
    // The first Size / 2 samples are the delay and get cut off. For a size of 1024, 1536 samples
    // run and 1024 are left.
    std::vector<float> response = Impulse<float>(Size + Size / 2);
    kernel.Filter(stage, response.data(), response.data(), response.size());
    response.erase(response.begin(), response.begin() + Size / 2);
    return response;
}

template <int32_t Size> void ExpectLowPass(int32_t tapCount)
{
    YFIRKernel<Size> kernel;
    kernel.DesignLowPass(9000, 48000, 5000);
    const std::vector<float> taps = TapsOf(kernel);
    // The centre tap of a low pass is twice the cutoff over the sample rate, here 0.375, at index
    // 256 of 513 taps. At the cutoff itself the level is half the amplitude, -6.02 dB.
    EXPECT_NEAR(taps[tapCount / 2], 2 * 9000 / 48000.0, 0.001);
    EXPECT_NEAR(Decibels(ResponseAt(taps, 100 / 48000.0)), 0, 0.001);
    EXPECT_NEAR(Decibels(ResponseAt(taps, 9000 / 48000.0)), -6.02, 0.01);
    EXPECT_LT(Decibels(ResponseAt(taps, 11000 / 48000.0)), -120);
}

} // namespace

TEST(YFIRKernel, DesignsSteepLowPasses)
{
    ExpectLowPass<1024>(513);
    ExpectLowPass<4096>(2049);
}

TEST(YFIRKernel, IsOnlyAsLongAsItsTransitionNeeds)
{
    YFIRKernel<4096> kernel;
    kernel.DesignLowPass(1000, 44100, 1024, 1000);
    const std::vector<float> taps = TapsOf(kernel);
    for (int i = 0; i < 2048; ++i) {
        // 553 / 2 is 276, so the taps from 236 to 788 around the centre at 512 may hold anything,
        // and the rest must be practically zero.
        if (std::abs(i - 512) > 553 / 2) {
            ASSERT_LT(std::abs(taps[i]), 1e-8f) << i;
        }
    }
    EXPECT_NEAR(Decibels(ResponseAt(taps, 100 / 44100.0)), 0, 0.001);
    EXPECT_LT(Decibels(ResponseAt(taps, 2500 / 44100.0)), -120);
}
