/*
 * Sends signals up to a multiple of the sample rate and back down, and checks delay, level, mirror
 * images and block cuts. Upsample leaves its result in the upsampler, the caller fills the buffer
 * from GetOutput with count * factor samples, and Downsample turns these into count samples again.
 * Setup comes first, and calling it again starts over without history.
 */
#include "dsp/filters/YUpsampler.h"

#include "tests/AllocationCounter.h"
#include "tests/dsp/Signals.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

// Up and straight down again.
void Pass(YUpsampler& upsampler, const float* input, float* output, int count)
{
    // The input is used up before the output is written, so both may be the same buffer.
    upsampler.Upsample(input, count);
    std::copy_n(upsampler.GetUpsampled(), count * upsampler.GetSettings().factor, upsampler.GetOutput());
    upsampler.Downsample(output, count, false);
}

} // namespace

TEST(YUpsampler, DelaysByItsLatencyAndKeepsTheLevel)
{
    static constexpr struct {
        YUpsamplingSettings settings;
        // In samples at the original rate. Times the factor, the delay is 768 * 2 = 384 * 4 = 1536
        // for the short filter, and 1536 * 4 = 768 * 8 = 6144 for the long one. Low quality and a
        // factor of 1 report no delay.
        int latency;
    } cases[] = {
        {{44100, 2, true}, 768},
        {{48000, 4, true}, 384}, // 192 kHz: still the short filter
        {{96000, 4, true}, 1536},
        {{44100, 8, true}, 768},
        {{44100, 2, false}, 0},
        {{44100, 1, true}, 0},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(testing::Message() << expected.settings.sampleRate << " x " << expected.settings.factor);
        const auto upsampler = std::make_unique<YUpsampler>();
        upsampler->Setup(expected.settings);
        EXPECT_EQ(upsampler->GetLatency(), expected.latency);
        std::vector<float> response = Impulse<float>(8192);
        Pass(*upsampler, response.data(), response.data(), response.size());
        EXPECT_NEAR(Decibels(ResponseAt(response, 0.01)), 0, 0.001);
        // 0.4 of the sample rate is 17640 Hz at 44100 Hz, close to the upper end of what the
        // filters must keep.
        EXPECT_NEAR(Decibels(ResponseAt(response, 0.4)), 0, 0.01);
        // With high quality the peak sits exactly at the reported latency. Without it the latency
        // is 0, and the place of the peak is left open.
        if (expected.settings.highQuality) {
            EXPECT_EQ(
                std::max_element(response.begin(), response.end()) - response.begin(), expected.latency);
        }
    }
}

TEST(YUpsampler, LeavesNoMirrorImages)
{
    for (const bool highQuality : {false, true}) {
        const auto upsampler = std::make_unique<YUpsampler>();
        upsampler->Setup({48000, 2, highQuality});
        const std::vector<float> input = Impulse<float>(4096);
        upsampler->Upsample(input.data(), input.size());
        const std::vector<float> upsampled(upsampler->GetUpsampled(), upsampler->GetUpsampled() + 8192);
        // Twice as many samples carry the same signal, so the sum over them doubles: 20 * log10(2)
        // = 6.02 dB.
        EXPECT_NEAR(Decibels(ResponseAt(upsampled, 1000 / 96000.0)), 6.02, 0.01);
        // 47000 Hz is where the image of 1000 Hz would lie, mirrored at half the original rate:
        // 48000 - 1000.
        EXPECT_LT(Decibels(ResponseAt(upsampled, 47000 / 96000.0)), -100);
    }
}

TEST(YUpsampler, GoesOnAcrossBlocks)
{
    const std::vector<float> input = Noise<float>(12000);
    for (const YUpsamplingSettings settings :
        {YUpsamplingSettings{48000, 3, true}, {96000, 3, true}, {48000, 3, false}}) {
        const auto upsampler = std::make_unique<YUpsampler>();
        upsampler->Setup(settings);
        std::vector<float> expected(input.size()), output(input.size());
        Pass(*upsampler, input.data(), expected.data(), input.size());

        // Clears the history of the run above, so both runs start alike. It stands before the
        // counter, because just the processing has to do without allocations.
        upsampler->Setup(settings);
        const AllocationCounter allocations;
        InUnevenBlocks(input.size(), [&](int offset, int count) {
            Pass(*upsampler, input.data() + offset, output.data() + offset, count);
        });
        EXPECT_EQ(allocations.GetCount(), 0);
        EXPECT_EQ(output, expected);
    }
}

TEST(YUpsampler, AddsToTheTargetWhenAsked)
{
    const auto upsampler = std::make_unique<YUpsampler>();
    upsampler->Setup({44100, 2, false});
    const std::vector<float> input = Noise<float>(300);
    std::vector<float> replaced(300, 5.0f), added(300, 5.0f);
    Pass(*upsampler, input.data(), replaced.data(), 300);
    // The second run needs the same start as the first, or the sums would not match exactly.
    upsampler->Setup({44100, 2, false});
    upsampler->Upsample(input.data(), 300);
    std::copy_n(upsampler->GetUpsampled(), 600, upsampler->GetOutput());
    // The flag adds to the 5 in the target. The other target held 5 as well, so the comparison
    // also shows that Pass replaces what was there.
    upsampler->Downsample(added.data(), 300, true);
    for (int i = 0; i < 300; ++i) {
        ASSERT_EQ(added[i], replaced[i] + 5.0f);
    }
}
