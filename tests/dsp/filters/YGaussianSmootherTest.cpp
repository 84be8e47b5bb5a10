/*
 * Smooths a single point and compares the result with a Gaussian curve, for small and large radii,
 * with and without the transform. The points form a ring: what runs over one end comes in at the
 * other. SetRadius prepares the curve that Convolve then applies, here in place.
 */
#include "dsp/filters/YGaussianSmoother.h"

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

// One point of 1, near the end.
static std::vector<float> SmoothPoint(YGaussianSmoother& smoother, bool allowTransform = true)
{
    std::vector<float> points(1000);
    points[999] = 1;
    smoother.Convolve(points.data(), points.data(), 1000, allowTransform);
    return points;
}

TEST(YGaussianSmoother, SpreadsAPointAcrossTheEnds)
{
    for (const double radius : {1.0, 10.7, 30.0, 31.0, 256.0}) {
        for (const bool allowTransform : {false, true}) {
            YGaussianSmoother smoother;
            smoother.SetRadius(radius);
            const std::vector<float> points = SmoothPoint(smoother, allowTransform);
            double sum = 0;
            for (const float point : points) {
                sum += point;
            }
            EXPECT_NEAR(sum, 1, 1e-5);
            for (const int distance : {1, static_cast<int>(radius / 2), static_cast<int>(radius)}) {
                // The curve relative to its peak: at half the radius it is exp(-1) = 0.368, at the
                // full radius exp(-4) = 0.018.
                const double level = points[999] * std::exp(-std::pow(2 * distance / radius, 2));
                EXPECT_NEAR(points[999 - distance], level, 1e-6) << radius;
                // Points past the end wrap around: a distance of 10 leads to (999 + 10) % 1000 =
                // 9.
                EXPECT_NEAR(points[(999 + distance) % 1000], level, 1e-6) << radius;
            }
            // The first point outside the curve. For a radius of 10.7 it is 999 - 11 - 1 = 987,
            // twelve points away.
            EXPECT_NEAR(points[999 - static_cast<int>(std::ceil(radius)) - 1], 0, 1e-7) << radius;
        }
    }
}

TEST(YGaussianSmoother, KeepsItsCurveWhileTheRadiusRoundsToTheSame)
{
    YGaussianSmoother smoother;
    smoother.SetRadius(40.7);
    const std::vector<float> before = SmoothPoint(smoother);
    smoother.SetRadius(40.2);
    EXPECT_EQ(SmoothPoint(smoother), before);
    smoother.SetRadius(39.9);
    // 40.7 and 40.2 lie between the same whole numbers, but 39.9 does not. Its curve is narrower,
    // and as the sum stays 1, the peak must be higher.
    EXPECT_GT(SmoothPoint(smoother)[999], before[999]);
}

TEST(YGaussianSmoother, LeavesPointsAloneWithAVerySmallRadius)
{
    YGaussianSmoother smoother;
    smoother.SetRadius(1e-9);
    std::vector<float> expected(1000);
    expected[999] = 1;
    EXPECT_EQ(SmoothPoint(smoother), expected);
}
