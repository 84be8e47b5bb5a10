#include "effect/YPitchFFTPeak.h"

#include <gtest/gtest.h>

#include <cmath>
#include <memory>
#include <vector>

namespace {

constexpr int32_t kFrameSize = 2048;

// A spectrum with magnitudes in a few bins and next to nothing in all others.
std::vector<float> MakeSpectrum(std::initializer_list<std::pair<int32_t, float>> magnitudes)
{
    std::vector<float> spectrum(kFrameSize, 1e-15f);
    for (const auto& [bin, magnitude] : magnitudes) {
        spectrum[2 * static_cast<size_t>(bin)] = magnitude;
    }
    return spectrum;
}

TEST(YPitchFFTPeak, FindsThePartialsAndTheBinsThatBelongToThem)
{
    const auto analysis = std::make_unique<YPitchFFTPeak>();
    analysis->PrepareAnalysis(kFrameSize, 4, 44100);

    analysis->AnalysePeaks(kFrameSize, MakeSpectrum({{39, 20}, {40, 50}, {41, 30}}).data());
    ASSERT_EQ(analysis->peakCount, 1);
    EXPECT_EQ(analysis->peaks[0], 40);
    EXPECT_EQ(analysis->regionStart[0], 1);
    EXPECT_EQ(analysis->regionStart[1], kFrameSize / 2);
    EXPECT_FLOAT_EQ(analysis->maxMagnitude, 50);

    // A bin has to be louder than those beside it, and a soft one than two on either side.
    analysis->AnalysePeaks(kFrameSize,
        MakeSpectrum({{10, 9}, {11, 3}, {12, 8}, {16, 5}, {17, 0.02f}, {18, 0.05f}, {1021, 6}, {1022, 7}})
            .data());
    ASSERT_EQ(analysis->peakCount, 3);
    EXPECT_EQ(analysis->peaks[1], 12);
    EXPECT_EQ(analysis->peaks[2], 16);
    EXPECT_EQ(analysis->regionStart[1], 11);
    EXPECT_EQ(analysis->regionStart[2], 13) << "the first of the lowest bins";
}

TEST(YPitchFFTPeak, KeepsThePitchUntilAnotherOneIsFound)
{
    const auto analysis = std::make_unique<YPitchFFTPeak>();
    analysis->PrepareAnalysis(kFrameSize, 4, 44100);
    analysis->pitchTracking = true;
    // From frame to frame the phase of bin 20 moves on by whole turns.
    const std::vector<float> voice = MakeSpectrum({{20, 90}, {40, 60}, {60, 40}, {80, 30}});
    analysis->AnalysePeaks(kFrameSize, voice.data());
    analysis->AnalysePeaks(kFrameSize, voice.data());
    const double pitch = 20 * 44100.0 / kFrameSize;
    EXPECT_NEAR(analysis->detectedPitch, pitch, 1e-6);
    EXPECT_NEAR(analysis->detectedNote, 57 + 12 * std::log2(pitch / 440), 1e-6);

    analysis->AnalysePeaks(kFrameSize, MakeSpectrum({}).data());
    EXPECT_NEAR(analysis->detectedPitch, pitch, 1e-6);
}

TEST(SmoothTwoWay, FiltersBackAndForth)
{
    std::vector<float> values(64), expected(64);
    for (size_t i = 0; i < values.size(); ++i) {
        values[i] = expected[i] = static_cast<float>((i * 37) % 11);
    }
    SmoothTwoWay(values.data(), 64, 0.7f);

    float y = expected.back(); // as if it had come before
    for (size_t i = 64; i-- > 0;) {
        expected[i] = y = 0.3f * expected[i] + 0.7f * y;
    }
    y = expected.front() * 0.7f / 0.3f;
    for (size_t i = 0; i < 64; ++i) {
        expected[i] = y = 0.7f * expected[i] + 0.7f * y;
        EXPECT_NEAR(values[i], expected[i], 1e-4f) << i;
    }
}

} // namespace
