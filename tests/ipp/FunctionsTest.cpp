#include "tests/ipp/BothPaths.h"

#include <cmath>
#include <gtest/gtest.h>
#include <limits>
#include <numbers>
#include <vector>

namespace {

class FunctionsTest : public BothPaths { };
INSTANTIATE_TEST_SUITE_P(, FunctionsTest, testing::Bool(), PathName);

constexpr double kPi = std::numbers::pi;
constexpr float kInfinity = std::numeric_limits<float>::infinity();

TEST_P(FunctionsTest, SineAndCosineHoldForAnyAngle)
{
    std::vector<double> angles = {0, 1e-300, 999999.5, 1e6 + 0.25, -1e7, 1e22, -1e300};
    for (int i = -400; i <= 400; ++i)
        angles.insert(angles.end(), {i * 0.037, i * kPi / 4, i * 1234.5 * kPi});
    const int count = static_cast<int>(angles.size());
    std::vector<double> sines(count), cosines(count);
    ippsSinCos_64f_A53(angles.data(), sines.data(), cosines.data(), count);
    for (int i = 0; i < count; ++i) {
        EXPECT_NEAR(sines[i], std::sin(angles[i]), 3e-16) << angles[i];
        EXPECT_NEAR(cosines[i], std::cos(angles[i]), 3e-16) << angles[i];
    }
    EXPECT_EQ(sines[1], 1e-300);

    for (const float angle : {0.5f, -3.1415927f, 12345.678f, 1e8f, 3e38f}) {
        float sine = 0, cosine = 0;
        ippsSinCos_32f_A24(&angle, &sine, &cosine, 1);
        EXPECT_FLOAT_EQ(sine, static_cast<float>(std::sin(static_cast<double>(angle)))) << angle;
        EXPECT_FLOAT_EQ(cosine, static_cast<float>(std::cos(static_cast<double>(angle)))) << angle;
    }
}

TEST_P(FunctionsTest, MagnitudeAndPhaseCoverTheWholePlane)
{
    std::vector<Ipp32fc> points = {{0, 0}, {-0.0f, 0}, {1, 0}, {0, 1}, {-1, 0}, {0, -1}, {-2e-15f, 1e-15f}};
    for (int i = 0; i < 720; ++i)
        points.push_back({3 * std::cos(i * 0.01f), 3 * std::sin(i * 0.01f)});
    const int count = static_cast<int>(points.size());
    std::vector<float> magnitudes(count), phases(count);
    ippsMagnitude_32fc(points.data(), magnitudes.data(), count);
    ippsPhase_32fc(points.data(), phases.data(), count);
    EXPECT_EQ(phases[0], 0);
    EXPECT_EQ(phases[1], 0);
    for (int i = 2; i < count; ++i) {
        EXPECT_FLOAT_EQ(magnitudes[i], std::hypot(points[i].re, points[i].im)) << i;
        EXPECT_NEAR(phases[i], std::atan2(points[i].im, points[i].re), 4e-7) << i;
    }
}

TEST_P(FunctionsTest, PowersMatchTheCLibrary)
{
    const std::vector<float> bases = {0, 1e-45f, 1e-30f, 0.001f, 0.5f, 0.70710677f, 0.7071068f, 0.99999994f,
        1, 1.5f, 2, 1000, 3e38f, kInfinity, -2, 0.3f, 0};
    const int count = static_cast<int>(bases.size());
    for (const float exponent : {0.5f, 0.731f, 1.0f, 2.0f, 0.0f, -1.5f, 3.0f, 1e6f}) {
        std::vector<float> powers(count);
        ippsPowx_32f_A24(bases.data(), exponent, powers.data(), count);
        for (int i = 0; i < count; ++i) {
            const float expected = std::pow(bases[i], exponent);
            if (std::isnan(expected))
                EXPECT_TRUE(std::isnan(powers[i])) << bases[i] << " to " << exponent;
            else
                EXPECT_FLOAT_EQ(powers[i], expected) << bases[i] << " to " << exponent;
        }
    }
}

// A value gets the same result in every place of an array, and nothing is written behind its end.
TEST_P(FunctionsTest, PlaceAndCountChangeNothing)
{
    const std::vector<float> values(2 * 19, 0.3f);
    const auto* points = reinterpret_cast<const Ipp32fc*>(values.data());
    for (int count = -1; count <= 18; ++count) {
        std::vector<float> results[5] = {};
        for (auto& result : results)
            result.assign(19, 7.0f);
        ippsMagnitude_32fc(points, results[0].data(), count);
        ippsPhase_32fc(points, results[1].data(), count);
        ippsPowx_32f_A24(values.data(), 0.7f, results[2].data(), count);
        ippsSinCos_32f_A24(values.data(), results[3].data(), results[4].data(), count);
        for (const auto& result : results)
            for (int i = 0; i < 19; ++i)
                ASSERT_EQ(result[i], i < count ? result[0] : 7.0f) << count;
    }
}

} // namespace
