/*
 * Checks YRealFFT by sending samples to the spectrum and back in place, with and without division
 * by the size, and by using copies after their original is gone.
 */
#include "dsp/spectra/YRealFFT.h"

#include <gtest/gtest.h>

#include <optional>
#include <vector>

namespace {

TEST(YRealFFT, ReturnsFromTheSpectrumScaled)
{
    const std::vector<float> samples{1, -2, 3, 0.5f, 0, 4, -1, 2};
    for (const bool divide : {true, false}) {
        YRealFFT transform;
        transform.divideInverse = divide;
        transform.scale = 0.5f;
        transform.Prepare(8);
        std::vector<float> data = samples;
        transform.Forward(data.data());
        EXPECT_FLOAT_EQ(data[0], 7.5f) << "the sum of all samples";
        EXPECT_FLOAT_EQ(data[1], -1.5f) << "the sum with every other sample negated";
        transform.InverseScaled(data.data());
        for (int i = 0; i < 8; ++i) {
            // Undivided, the way there and back multiplies by the size, so a scale of 0.5 leaves 8
            // * 0.5 = 4.
            EXPECT_NEAR(data[i], samples[i] * (divide ? 0.5f : 4), 1e-5);
        }
    }
}

TEST(YRealFFT, CopiesOutliveTheirOriginal)
{
    std::optional<YRealFFT> original(std::in_place);
    original->divideInverse = false;
    original->Prepare(4);
    YRealFFT copy(*original), assigned;
    assigned.Prepare(4); // divides, until the other's set-up replaces this one
    assigned = copy;
    // Tables shared with the original without ownership would be gone from here on.
    original.reset();
    for (YRealFFT* transform : {&copy, &assigned}) {
        std::vector<float> data{1, 0, 0, 0};
        transform->Forward(data.data());
        transform->InverseScaled(data.data());
        // Returning 4 instead of 1 shows that both copies took over the undivided set-up for size
        // 4.
        EXPECT_FLOAT_EQ(data[0], 4);
    }
}

} // namespace
