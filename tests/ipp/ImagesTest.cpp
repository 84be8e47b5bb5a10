#include "ipp/ipp.h"

#include <gtest/gtest.h>

#include <numeric>
#include <vector>

TEST(Images, CopyAndFillTouchTheirRectangleAlone)
{
    // 20 of 24 pixels in each of three rows: long enough for the wide path and a rest.
    constexpr int kStep = 4 * 24;
    constexpr IppiSize kSize{20, 3};
    std::vector<std::uint8_t> source(3 * kStep);
    std::iota(source.begin(), source.end(), std::uint8_t{1});
    const std::uint8_t value[4]{10, 20, 30, 40};

    std::vector<std::uint8_t> copied(3 * kStep, 0), filled(3 * kStep, 0);
    ippiCopy_8u_C4R(source.data(), kStep, copied.data(), kStep, kSize);
    ippiSet_8u_C4R(value, filled.data(), kStep, kSize);
    for (int i = 0; i < 3 * kStep; ++i) {
        const bool isInside = i % kStep < 4 * kSize.width;
        EXPECT_EQ(copied[i], isInside ? source[i] : 0) << i;
        EXPECT_EQ(filled[i], isInside ? value[i % 4] : 0) << i;
    }

    ippiCopy_8u_C4R(source.data(), kStep, copied.data(), kStep, {24, 3}); // without gaps
    EXPECT_EQ(copied, source);
    ippiSet_8u_C4R(value, copied.data(), kStep, {0, 3});
    EXPECT_EQ(copied, source);
}
