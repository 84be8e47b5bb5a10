/*
 * Splits impulses and noise into bands with the FIR crossover and checks that the bands add up to
 * the delayed input, keep to their frequencies and survive block cuts and moving crossovers.
 * SetupFIRCrossover designs the filters in a bank, and SplitBandFIR then runs one band of one
 * channel, with the history in that channel's state. When frequencies change during a run,
 * MoveFIRCrossover comes between the two, once per block. Delay and response length grow with the
 * bank's scale.
 */
#include "dsp/filters/YCrossoverBankFIR.h"

#include "tests/AllocationCounter.h"
#include "tests/dsp/Signals.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

// Band count, crossover frequencies and sample rate. There is one frequency fewer than there are
// bands. Some tests below pick the layout at index 1 and rely on its borders at 300 and 4000 Hz.
const YCrossoverLayout kLayouts[] = {
    {2, {1000}, 48000},
    {3, {300, 4000}, 48000},
    {6, {120, 500, 1300, 4000, 11000}, 48000},
    {3, {300, 4000}, 88200},
    {2, {100}, 768000},
};

} // namespace

TEST(YCrossoverBankFIR, BandsAddUpToTheDelayedInput)
{
    for (const YFIRCrossoverType type : {YFIRCrossoverType::Linear, YFIRCrossoverType::Hybrid}) {
        for (const YCrossoverLayout& layout : kLayouts) {
            SCOPED_TRACE(testing::Message() << layout.bandCount << " bands at " << layout.sampleRate);
            const auto bank = std::make_unique<YCrossoverBankFIR>();
            const auto state = std::make_unique<YCrossoverChannelStateFIR>();
            SetupFIRCrossover(*bank, layout, type);
            std::vector<float> sum(8192 * bank->scale);
            for (int32_t i = 0; i < layout.bandCount; ++i) {
                std::vector<float> band = Impulse<float>(sum.size());
                // One state serves the bands one after another, each with the entire input, so the
                // history of one band must not leak into the next. The impulse is made anew
                // because the split overwrites it.
                SplitBandFIR(*bank, *state, i, band.data(), band.data(), band.size());
                std::transform(sum.begin(), sum.end(), band.begin(), sum.begin(), std::plus());
            }
            // Crossovers that reach into each other's transition leave a trace.
            const double tolerance = layout.bandCount == 2 ? 1e-6 : 1e-3;
            for (int i = 0; i < 8192 * bank->scale; ++i) {
                ASSERT_NEAR(sum[i], i == kCrossoverLatency * bank->scale ? 1 : 0, tolerance) << i;
            }
        }
    }
}

TEST(YCrossoverBankFIR, SplitsAtHighRatesAsAtLowOnes)
{
    const auto getLevels = [](YFIRCrossoverType type, double sampleRate) {
        const auto bank = std::make_unique<YCrossoverBankFIR>();
        const auto state = std::make_unique<YCrossoverChannelStateFIR>();
        SetupFIRCrossover(*bank, {3, {100, 2000}, sampleRate}, type);
        std::vector<double> levels;
        for (int32_t band = 0; band < 3; ++band) {
            std::vector<float> response = Impulse<float>(8192 * bank->scale);
            SplitBandFIR(*bank, *state, band, response.data(), response.data(), response.size());
            for (const double frequency : {20, 80, 100, 150, 400, 1900, 2000, 2500, 15000}) {
                // Dividing by the sample rate keeps the frequency in Hz the same at each rate.
                // Levels are stored as plain amplitudes by band, then frequency: index 13 is band
                // 1 at 400 Hz. In dB, tiny differences deep in a stop band would look large.
                levels.push_back(std::abs(ResponseAt(response, frequency / sampleRate)));
            }
        }
        return levels;
    };
    for (const YFIRCrossoverType type : {YFIRCrossoverType::Linear, YFIRCrossoverType::Hybrid}) {
        for (const double sampleRate : {44100.0, 48000.0}) {
            const std::vector<double> expected = getLevels(type, sampleRate);
            for (const int factor : {2, 4, 16}) {
                const std::vector<double> levels = getLevels(type, factor * sampleRate);
                for (size_t i = 0; i < levels.size(); ++i) {
                    EXPECT_NEAR(levels[i], expected[i], 0.003) << i << " at " << factor * sampleRate;
                }
            }
        }
    }
}

TEST(YCrossoverBankFIR, BandsKeepToTheirFrequencies)
{
    const auto bank = std::make_unique<YCrossoverBankFIR>();
    const auto state = std::make_unique<YCrossoverChannelStateFIR>();
    SetupFIRCrossover(*bank, kLayouts[1], YFIRCrossoverType::Linear);
    // One frequency well inside each band of the layout: below 300 Hz, between 300 and 4000 Hz,
    // and above 4000 Hz.
    const double inside[] = {50, 1500, 10000};
    for (int32_t i = 0; i < 3; ++i) {
        std::vector<float> response = Impulse<float>(8192);
        SplitBandFIR(*bank, *state, i, response.data(), response.data(), response.size());
        for (int32_t other = 0; other < 3; ++other) {
            const double level = Decibels(ResponseAt(response, inside[other] / 48000));
            if (i == other) {
                EXPECT_NEAR(level, 0, 0.01) << "band " << i;
            } else {
                EXPECT_LT(level, -100) << "band " << i << " at " << inside[other];
            }
        }
    }
}

TEST(YCrossoverBankFIR, GoesOnAcrossBlocks)
{
    const auto bank = std::make_unique<YCrossoverBankFIR>();
    const auto whole = std::make_unique<YCrossoverChannelStateFIR>();
    const auto cut = std::make_unique<YCrossoverChannelStateFIR>();
    SetupFIRCrossover(*bank, kLayouts[1], YFIRCrossoverType::Linear);
    const std::vector<float> input = Noise<float>(12000);
    std::vector<float> expected(input.size()), output(input.size());
    for (int32_t band = 0; band < 3; ++band) {
        SplitBandFIR(*bank, *whole, band, input.data(), expected.data(), input.size());

        // Sizes the queues.
        SplitBandFIR(*bank, *cut, band, input.data(), output.data(), input.size());
        // The run before has filled the history as well as sizing the queues. The reset has to
        // clear the history but keep the memory: otherwise the output would differ from the whole
        // run, or the counter below would see allocations.
        ResetFIRCrossoverChannel(*bank, *cut);
        const AllocationCounter allocations;
        InUnevenBlocks(input.size(), [&](int offset, int count) {
            SplitBandFIR(*bank, *cut, band, input.data() + offset, output.data() + offset, count);
        });
        EXPECT_EQ(allocations.GetCount(), 0);
        EXPECT_EQ(output, expected) << "band " << band;
    }
}

TEST(YCrossoverBankFIR, FollowsMovingFrequencies)
{
    const auto bank = std::make_unique<YCrossoverBankFIR>();
    const auto fresh = std::make_unique<YCrossoverBankFIR>();
    const auto state = std::make_unique<YCrossoverChannelStateFIR>();
    YCrossoverLayout layout = kLayouts[1];
    SetupFIRCrossover(*bank, layout, YFIRCrossoverType::Hybrid);
    std::vector<float> response(8192);
    // Clears the history first, so that the result depends on the bank's filters alone. The
    // response is returned as a copy, which is why two calls can be compared although they share
    // one buffer.
    const auto split = [&](YCrossoverBankFIR& splitting, int32_t band) {
        ResetFIRCrossoverChannel(splitting, *state);
        std::fill(response.begin(), response.end(), 0.0f);
        response[0] = 1;
        SplitBandFIR(splitting, *state, band, response.data(), response.data(), response.size());
        return response;
    };
    for (int32_t band = 0; band < 3; ++band) {
        split(*bank, band); // sizes the queues
    }
    for (const double frequency : {500.0, 2000.0, 301.0}) {
        layout.frequencies[0] = frequency;
        const AllocationCounter allocations;
        SetupFIRCrossover(*bank, layout, YFIRCrossoverType::Hybrid);
        // The new design comes first, then the move with the channels and the length of the coming
        // block, then the split of that block. None of the three may allocate, as the queues have
        // their size already.
        MoveFIRCrossover(*bank, {{state.get()}}, response.size());
        SplitBandFIR(*bank, *state, 0, response.data(), response.data(), response.size());
        EXPECT_EQ(allocations.GetCount(), 0);
        // The empty layout separates this design from that of the last round, so the filters of
        // the moved bank are compared with ones that did not come about by moving.
        SetupFIRCrossover(*fresh, {}, YFIRCrossoverType::Hybrid);
        SetupFIRCrossover(*fresh, layout, YFIRCrossoverType::Hybrid);
        for (int32_t band = 0; band < 3; ++band) {
            EXPECT_EQ(split(*bank, band), split(*fresh, band)) << frequency;
        }
    }
}

// In blocks that are no part of a transform, for two channels.
TEST(YCrossoverBankFIR, BandsAddUpWhileTheyMove)
{
    constexpr int32_t kCount = 300, kBlocks = 100;
    for (const double sampleRate : {48000.0, 96000.0}) {
        SCOPED_TRACE(sampleRate);
        const auto bank = std::make_unique<YCrossoverBankFIR>();
        YCrossoverChannelStateFIR states[2];
        YCrossoverChannelStateFIR* const channels[] = {&states[0], &states[1]};
        YCrossoverLayout layout{3, {300, 8000}, sampleRate};
        const std::vector<float> input = Noise<float>(kCount * kBlocks);
        std::vector<float> sums[2] = {std::vector<float>(input.size()), std::vector<float>(input.size())};
        for (size_t start = 0; start < input.size(); start += kCount) {
            // The frequency rises before the first design, so the blocks run from 310 Hz up to 300
            // + 100 * 10 = 1300 Hz, well below the second crossover.
            layout.frequencies[0] += 10;
            SetupFIRCrossover(*bank, layout,
                start < input.size() / 2 ? YFIRCrossoverType::Linear : YFIRCrossoverType::Hybrid);
            // One call moves both channels, before any band of this block is split. Calling it per
            // channel or per band would move the bank more than once for the same block.
            MoveFIRCrossover(*bank, channels, kCount);
            for (int32_t band = 0; band < layout.bandCount; ++band) {
                for (int32_t channel = 0; channel < 2; ++channel) {
                    // The split can't work in place here, because the other bands and the second
                    // channel still need the input.
                    float output[kCount];
                    SplitBandFIR(*bank, states[channel], band, &input[start], output, kCount);
                    std::transform(
                        output, output + kCount, &sums[channel][start], &sums[channel][start], std::plus());
                }
            }
        }
        const size_t latency = kCrossoverLatency * bank->scale;
        // Starting at the latency keeps i - latency from wrapping below zero, and skips the
        // samples that come out before the first input does.
        for (size_t i = latency; i < input.size(); ++i) {
            ASSERT_NEAR(sums[0][i], input[i - latency], 1e-3) << i;
        }
        // Both channels got the same input, so they must agree exactly. This also extends the
        // check against the input to the second channel.
        EXPECT_EQ(sums[0], sums[1]);
    }
}
