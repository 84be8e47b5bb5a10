/*
 * Checks the IIR crossover for each slope: the bands must add up to a flat level, fall at the
 * right rate and go on seamlessly across blocks and redesigns. SetupIIRCrossover fills a bank, and
 * SplitBandIIR takes one band at a time from the full input, with the history in a channel state.
 * Split and SumOf do this for whole signals, from which the levels are then read.
 */
#include "dsp/filters/YCrossoverBankIIR.h"

#include "tests/AllocationCounter.h"
#include "tests/dsp/Signals.h"

#include <gtest/gtest.h>

using YAudioFilters::CrossoverGeneralizedType;

namespace {

constexpr double kRate = 48000;

YCrossoverLayout LayoutOf(int32_t bandCount)
{
    YCrossoverLayout layout{bandCount, {}, kRate};
    // Five frequencies are enough for six bands. Fewer bands take the lowest ones: three bands are
    // cut at 120 and 500 Hz.
    const double frequencies[] = {120, 500, 1300, 4000, 11000};
    std::copy_n(frequencies, layout.GetCrossoverCount(), layout.frequencies.begin());
    return layout;
}

std::vector<std::vector<double>> Split(const YCrossoverBankIIR& bank, const std::vector<double>& input)
{
    YCrossoverChannelStateIIR state;
    // Each band starts as its own copy of the input and is filtered in place, so the input is
    // still whole for the next band.
    std::vector<std::vector<double>> bands(bank.layout.bandCount, input);
    for (int32_t band = 0; band < bank.layout.bandCount; ++band) {
        SplitBandIIR(bank, state, band, bands[band].data(), bands[band].data(), input.size());
    }
    return bands;
}

std::vector<double> SumOf(const std::vector<std::vector<double>>& bands)
{
    // The length comes from the first band, so there has to be at least one, and the others must
    // not be shorter.
    std::vector<double> sum(bands[0].size());
    for (const std::vector<double>& band : bands) {
        for (size_t i = 0; i < sum.size(); ++i) {
            sum[i] += band[i];
        }
    }
    return sum;
}

} // namespace

TEST(YCrossoverBankIIR, BandsAddUpFlat)
{
    for (int slope = 0; slope < 6; ++slope) {
        for (int32_t bandCount = 1; bandCount <= kMaxBands; ++bandCount) {
            SCOPED_TRACE(testing::Message() << bandCount << " bands, slope " << slope);
            YCrossoverBankIIR bank;
            SetupIIRCrossover(bank, LayoutOf(bandCount), static_cast<CrossoverGeneralizedType>(slope));
            const std::vector<double> sum = SumOf(Split(bank, Impulse<double>(1 << 16)));

            // The first-order all-passes of the gentlest slope match its bands only in pairs.
            const double tolerance = slope == 0 && bandCount > 2 ? 0.1 : 1e-8;
            // Bins of a 65536 point transform, spread over and between the crossovers. Bin 160 is
            // 160 * 48000 / 65536 = 117 Hz, next to the crossover at 120 Hz, where an error in
            // phase between two bands would show most.
            for (const int bin : {5, 30, 160, 700, 1800, 5400, 15000, 30000}) {
                EXPECT_NEAR(Decibels(ResponseAt(sum, bin / 65536.0)), 0, tolerance) << "bin " << bin;
            }
        }
    }
}

TEST(YCrossoverBankIIR, BandsFallAsSteeplyAsTheSlopeSays)
{
    const int slopes[] = {12, 24, 48, 72, 96, 120};
    for (int i = 0; i < 6; ++i) {
        SCOPED_TRACE(slopes[i]);
        YCrossoverBankIIR bank;
        SetupIIRCrossover(
            bank, YCrossoverLayout{3, {500, 8000}, kRate}, static_cast<CrossoverGeneralizedType>(i));
        const auto bands = Split(bank, Impulse<double>(1 << 14));
        const auto level = [&](int band, double frequency) {
            return Decibels(ResponseAt(bands[band], frequency / kRate));
        };
        // Level one octave past a crossover where both sides are at half amplitude. For a slope of
        // 24 the power is 24 / 6 = 4, so the amplitude is 1 / (1 + 16) and the level -24.6 dB,
        // slightly more than the slope itself.
        const double octaveAway = -20 * std::log10(1 + std::pow(2, slopes[i] / 6));
        EXPECT_NEAR(level(0, 500), -6.02, 0.1);
        EXPECT_NEAR(level(0, 1000), octaveAway, 1);
        EXPECT_NEAR(level(1, 250), octaveAway, 1);
        EXPECT_NEAR(level(2, 8000), -6.02, 0.1);
    }
}

TEST(YCrossoverBankIIR, GoesOnAcrossBlocksAndNewDesigns)
{
    const YCrossoverLayout layout = LayoutOf(6);
    YCrossoverBankIIR bank;
    SetupIIRCrossover(bank, layout, CrossoverGeneralizedType::Slope48);
    const std::vector<double> input = Noise<double>(8000);
    const auto expected = Split(bank, input);

    YCrossoverChannelStateIIR state;
    ResetIIRCrossoverChannel(state);
    std::vector<double> output(input.size());
    SplitBandIIR(bank, state, 2, output.data(), output.data(), 2500); // the longest block sizes the buffer
    // Clears what the sizing run left in the history, but has to keep the buffer, or the first
    // long block would allocate again.
    ResetIIRCrossoverChannel(state);

    std::vector<std::vector<double>> bands(6, input);
    const AllocationCounter allocations;
    InUnevenBlocks(input.size(), [&](int offset, int count) {
        // A detour over fewer bands and another slope, before each block. Coming back must restore
        // the same coefficients, and the history in the state must not notice, because the result
        // has to equal the undisturbed run exactly. The redesigns count for the allocations too.
        SetupIIRCrossover(bank, LayoutOf(2), CrossoverGeneralizedType::Slope120);
        SetupIIRCrossover(bank, layout, CrossoverGeneralizedType::Slope48);
        for (int32_t band = 0; band < 6; ++band) {
            SplitBandIIR(bank, state, band, input.data() + offset, bands[band].data() + offset, count);
        }
    });
    EXPECT_EQ(allocations.GetCount(), 0);
    EXPECT_EQ(bands, expected);
}
