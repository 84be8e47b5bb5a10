/*
 * Checks the designed filters by their measured response: levels at given frequencies, the slope
 * of the cuts and the phase between two outputs. Each test sets up a filter bank for a sample
 * rate, runs an impulse through it and reads the result at frequencies given as a fraction of that
 * rate.
 */
#include "dsp/filters/FilterDesigns.h"

#include "tests/dsp/Signals.h"

#include <gtest/gtest.h>

namespace {

template <int32_t Capacity> std::vector<float> ImpulseResponse(const YFilterCascade<Capacity>& cascade)
{
    YIIRState<float> states[Capacity];
    std::vector<float> samples = Impulse<float>(1 << 16);
    ApplyFilterCascade(cascade, states, samples.data(), samples.data(), samples.size());
    return samples;
}

} // namespace

TEST(FilterDesigns, LoudnessWeighting)
{
    static constexpr struct {
        double frequency, level;
    } cases[] = {{20, -13.25}, {38.05, -5.98}, {100, -1.13}, {1000, 0.70}, {1501.5, 2.04}, {3000, 3.81},
        {10000, 4.04}};
    YFilterCascade<2> cascade;
    SetupLoudnessWeighting(cascade, 44100);
    const std::vector<float> response = ImpulseResponse(cascade);
    for (const auto& [frequency, level] : cases) {
        EXPECT_NEAR(Decibels(ResponseAt(response, frequency / 44100)), level, 0.01) << frequency;
    }
}

TEST(FilterDesigns, CutsFallAsSteeplyAsTheirSlopeSays)
{
    for (int32_t slope = 0; slope <= 10; ++slope) {
        SCOPED_TRACE(slope);
        // Slope 0 is a single 6 dB filter; from 1 on each step adds 12 dB. As 6.02 dB is a factor
        // of 4 in power, slope 1 gives 10^1.204 = 16 = 4^2 in the formula below.
        const double perOctave = slope == 0 ? 6.02 : 12.04 * slope;
        CutFilterCascade lowPass, highPass;
        SetupLowPassCascade(lowPass, 500, 48000, slope);
        SetupHighPassCascade(highPass, 500, 48000, slope);
        const std::vector<float> low = ImpulseResponse(lowPass), high = ImpulseResponse(highPass);
        EXPECT_NEAR(Decibels(ResponseAt(low, 500 / 48000.0)), -3.01, 0.02);
        EXPECT_NEAR(Decibels(ResponseAt(high, 500 / 48000.0)), -3.01, 0.02);
        // One octave away a Butterworth filter of order n has lost 10 log10(1 + 4^n) dB.
        const double expected = -10 * std::log10(1 + std::pow(10, perOctave / 10));
        EXPECT_NEAR(Decibels(ResponseAt(low, 1000 / 48000.0)), expected, 1);
        EXPECT_NEAR(Decibels(ResponseAt(high, 250 / 48000.0)), expected, 1);
    }
}

TEST(FilterDesigns, PrefilterSectionsAboveHalfTheRatePassEverything)
{
    YFilterCascade<4> normal, slow;
    SetupFilterBankFromTable(normal, 44100, kPsychoAcousticPrefilter);
    SetupFilterBankFromTable(slow, 8000, kPsychoAcousticPrefilter);
    EXPECT_NEAR(Decibels(ResponseAt(ImpulseResponse(normal), 21000 / 44100.0)), 13.1, 0.1);
    // At 8000 Hz the last section lies above the 4000 Hz limit and is set to pass its input on,
    // with b0 = 1; the one before still filters.
    EXPECT_EQ(slow.sections[3].b0, 1);
    EXPECT_NE(slow.sections[2].b0, 1);
}

TEST(FilterDesigns, PhaseSplitOutputsAreAQuarterCycleApart)
{
    YPhaseSplitBank bank;
    SetupPhaseSplitBank(bank, 44100);
    YIIRState<float> states[8];
    std::vector<float> first = Impulse<float>(1 << 16), second(first.size());
    ApplyPhaseSplitPair(bank, states, first.data(), first.data(), second.data(), first.size());
    for (const double frequency : {50, 200, 1000, 5000, 18000}) {
        // Dividing the responses cancels the phase shift both outputs share, which leaves the
        // difference between them.
        const auto ratio = ResponseAt(second, frequency / 44100) / ResponseAt(first, frequency / 44100);
        EXPECT_NEAR(std::abs(ratio), 1, 1e-4) << frequency;
        EXPECT_NEAR(std::arg(ratio) * 180 / std::numbers::pi, 90, 1.1) << frequency;
    }
}
