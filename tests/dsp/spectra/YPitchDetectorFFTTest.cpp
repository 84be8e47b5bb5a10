/*
 * Checks the pitch that YPitchDetectorFFT finds in synthetic voices. Voice adds up sine partials,
 * the detector takes them through Process, and GetPitch is compared with the known fundamental, 0
 * meaning that none was found. The tests go from single steady notes over level and range limits
 * to the behaviour in time, where stabilityTime and smoothing delay a change, and end with broken
 * input.
 */
#include "dsp/spectra/YPitchDetectorFFT.h"

#include "dsp/spectra/RateMultiple.h"
#include "tests/AllocationCounter.h"

#include <gtest/gtest.h>

#include <cmath>
#include <memory>
#include <numbers>
#include <vector>

namespace {

// A voice whose partials carry the given strengths.
std::vector<float> Voice(double pitch, double sampleRate, int count, const std::vector<double>& strengths)
{
    std::vector<float> samples(count);
    for (int i = 0; i < count; ++i) {
        for (size_t k = 0; k < strengths.size(); ++k) {
            // The first strength belongs to the fundamental, the next to twice its frequency, and
            // so on.
            const double angle = 2 * std::numbers::pi * pitch * (k + 1) * i / sampleRate;
            samples[i] += static_cast<float>(strengths[k] * std::sin(angle));
        }
    }
    return samples;
}

// The second partial is the strongest, so picking the loudest peak would land an octave too high.
const std::vector<double> kSung{0.3, 0.5, 0.2, 0.1, 0.05};

// A frame is due every 2048 samples.
void FeedFrames(YPitchDetectorFFT& detector, double pitch, int frames)
{
    // The detector must be set to 44100 Hz, or the pitch it reports will be off by the ratio of
    // the rates.
    const std::vector<float> samples = Voice(pitch, 44100, 2048 * frames, kSung);
    detector.Process(samples.data(), 2048 * frames);
}

// The partials of a note between two bins lie beside the multiples of its bin.
TEST(YPitchDetectorFFT, FindsAWeakFundamentalOfEveryNote)
{
    std::vector<double> strengths{0.1};
    for (int partial = 2; partial <= 12; ++partial) {
        // The second partial gets 0.3, three times the fundamental, and the twelfth still 0.05.
        strengths.push_back(0.6 / partial);
    }
    // Goes up in semitones from 82.41 Hz to 880 Hz; the tolerance of 1 % is about a sixth of a
    // semitone.
    for (int note = 0; note < 42; ++note) {
        const double pitch = 82.41 * std::exp2(note / 12.0);
        const auto detector = std::make_unique<YPitchDetectorFFT>();
        detector->SetSampleRate(48000);
        detector->Process(Voice(pitch, 48000, 4096 * 3, strengths).data(), 4096 * 3);
        EXPECT_NEAR(detector->GetPitch(), pitch, pitch * 0.01);
    }
}

TEST(YPitchDetectorFFT, FindsTheFundamental)
{
    struct Case {
        double pitch, sampleRate;
        std::vector<double> strengths;
    };
    const Case cases[] = {
        {440, 44100, {1}},
        {82.41, 44100, kSung},
        {220, 48000, kSung},
        {987.77, 96000, kSung},
        {110, 192000, kSung},
        {82.41, 768000, kSung},
        {150, 8000, kSung},
        {1900, 8000, {1}},
    };
    for (const Case& c : cases) {
        const auto detector = std::make_unique<YPitchDetectorFFT>();
        detector->SetSampleRate(c.sampleRate);
        // The same count covers less time at a higher rate: 12288 samples last 0.28 s at 44100 Hz
        // but only 0.016 s at 768000 Hz. The rate multiple makes up for that.
        const int32_t count = 4096 * 3 * GetRateMultiple(c.sampleRate);
        const std::vector<float> samples = Voice(c.pitch, c.sampleRate, count, c.strengths);
        const AllocationCounter allocations;
        detector->Process(samples.data(), count);
        EXPECT_EQ(allocations.GetCount(), 0);
        EXPECT_NEAR(detector->GetPitch(), c.pitch, c.pitch * 0.002) << c.pitch << " Hz at " << c.sampleRate;
    }
}

TEST(YPitchDetectorFFT, PassesOverWhatIsTooQuietOrOutOfRange)
{
    struct Case {
        double levelGate, minFrequency, maxFrequency, pitch;
    };
    // A sine of strength 1 passes a gate of 0.45 but not one of 0.55. In the last two cases 440 Hz
    // lies just below the minimum or just above the maximum.
    const Case cases[] = {{-1, 50, 2000, 440}, {0.45, 50, 2000, 440}, {0.55, 50, 2000, 0}, {-1, 450, 2000, 0},
        {-1, 50, 430, 0}};
    for (const Case& c : cases) {
        const auto detector = std::make_unique<YPitchDetectorFFT>();
        detector->levelGate = c.levelGate;
        detector->minFrequency = c.minFrequency;
        detector->maxFrequency = c.maxFrequency;
        const std::vector<float> samples = Voice(440, 44100, 4096 * 3, {1});
        detector->Process(samples.data(), 4096 * 3);
        EXPECT_NEAR(detector->GetPitch(), c.pitch, 0.5);
    }
}

TEST(YPitchDetectorFFT, ANewPitchMustLast)
{
    const auto detector = std::make_unique<YPitchDetectorFFT>();
    // 0.1 * 44100 / 2048 = 2.15, of which the whole frames count.
    detector->stabilityTime = 0.1; // two frames
    detector->SetSampleRate(44100);
    FeedFrames(*detector, 200, 8);
    EXPECT_NEAR(detector->GetPitch(), 200, 0.5);
    FeedFrames(*detector, 300, 2);
    EXPECT_NEAR(detector->GetPitch(), 200, 0.5);
    FeedFrames(*detector, 300, 6);
    EXPECT_NEAR(detector->GetPitch(), 300, 0.5);
}

TEST(YPitchDetectorFFT, SmoothingLimitsEachStep)
{
    const auto detector = std::make_unique<YPitchDetectorFFT>();
    FeedFrames(*detector, 200, 6);
    detector->smoothing = 0.5; // 0.05852 decades at a time
    detector->UpdateSmoothing();
    const double start = detector->GetPitch();
    FeedFrames(*detector, 800, 6);
    FeedFrames(*detector, 800, 1);
    const double before = detector->GetPitch();
    EXPECT_GT(before, start);
    // A step multiplies the pitch by at most 1.144, so seven frames lead from 200 Hz to no more
    // than 514 Hz.
    EXPECT_LT(before, 600);
    FeedFrames(*detector, 800, 1);
    // The way to 800 Hz takes more than ten steps, so the eighth frame is still a full one.
    EXPECT_NEAR(std::log10(detector->GetPitch() / before), 0.05852, 1e-4);
}

TEST(YPitchDetectorFFT, SurvivesAnySampleRateAndSignal)
{
    std::vector<float> samples = Voice(440, 44100, 4096 * 3, kSung);
    // A single infinite or NaN sample spreads through the whole spectrum of its frame.
    for (const float broken : {0.0f, HUGE_VALF, std::nanf("")}) {
        samples[100] = broken;
        for (const double sampleRate : {0.0, 1e-9, 1.0, 99.0, 1e9}) {
            const auto detector = std::make_unique<YPitchDetectorFFT>();
            detector->SetSampleRate(sampleRate);
            detector->Process(samples.data(), 4096 * 3);
            // A NaN pitch fails every one of these comparisons, so it can't slip through.
            EXPECT_TRUE(
                detector->GetPitch() == 0 || (detector->GetPitch() >= 50 && detector->GetPitch() <= 2000));
        }
    }
}

} // namespace
