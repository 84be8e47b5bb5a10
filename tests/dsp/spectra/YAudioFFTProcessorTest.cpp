/*
 * Checks that YAudioFFTProcessor cuts a stream into overlapping frames and joins them again
 * without a trace. With the spectra left alone, the output has to equal the input one frame later,
 * whatever the block size, window setting or overlap. Further tests cover changes of settings in a
 * running stream, Reset, and a subclass that replaces the spectra.
 */
#include "dsp/spectra/YAudioFFTProcessor.h"

#include "tests/AllocationCounter.h"

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

namespace {

std::vector<float> Hum(int count)
{
    std::vector<float> samples(count);
    for (int i = 0; i < count; ++i) {
        samples[i] = std::sin(i * 0.05f) + 0.3f * std::sin(i * 0.71f);
    }
    return samples;
}

// Sends samples through in place, block by block.
void PassThrough(YAudioFFTProcessor& processor, std::vector<float>& samples, int blockSize)
{
    const int count = static_cast<int>(samples.size());
    for (int i = 0; i < count; i += blockSize) {
        // The last block may be shorter: 6000 samples in blocks of 333 leave 6 for the end.
        processor.Process(&samples[i], &samples[i], std::min(blockSize, count - i));
    }
}

void ExpectDelayed(const std::vector<float>& output, const std::vector<float>& input, int delay)
{
    // The first outputs are skipped, as they stem from what went through before this input.
    for (size_t i = delay; i < output.size(); ++i) {
        ASSERT_NEAR(output[i], input[i - delay], 1e-4) << "at " << i;
    }
}

TEST(YAudioFFTProcessor, AnUnchangedSpectrumGivesTheInputAFrameLater)
{
    const std::vector<float> input = Hum(6000);
    for (const bool windowTwice : {false, true}) {
        // Covers single samples, blocks shorter than a frame, and one block that spans several
        // frames.
        for (const int blockSize : {1, 64, 333, 6000}) {
            YAudioFFTProcessor processor;
            processor.windowTwice = windowTwice;
            std::vector<float> samples = input;
            PassThrough(processor, samples, blockSize);
            SCOPED_TRACE(blockSize);
            ExpectDelayed(samples, input, 1024);
        }
    }
}

TEST(YAudioFFTProcessor, TakesNewSizesAndOverlapsOver)
{
    const std::vector<float> input = Hum(6000);
    YAudioFFTProcessor processor;
    std::vector<float> samples = input;
    PassThrough(processor, samples, 500);

    processor.frameSize = 256;
    processor.UpdateSettings();
    // With a frame of 256 and an overlap factor of 8, a new frame starts every 32 samples, which
    // leaves 224 shared.
    EXPECT_EQ(processor.GetOverlapLength(), 224);
    samples = input;
    PassThrough(processor, samples, 500);
    ExpectDelayed(samples, input, 256);

    for (const int overlapFactor : {4, 8}) {
        processor.overlapFactor = overlapFactor; // the stream goes on
        samples = input;
        PassThrough(processor, samples, 500);
        ExpectDelayed(samples, input, 256);
    }

    processor.Reset();
    samples.assign(1000, 0);
    PassThrough(processor, samples, 100);
    // Without the reset, the first output would be the hum that went in 256 samples earlier.
    EXPECT_NEAR(samples[0], 0, 1e-12) << "nothing of the old stream is left";
    EXPECT_NEAR(samples[300], 0, 1e-12);
}

TEST(YAudioFFTProcessor, HandsSpectraOverWithoutAllocating)
{
    struct Silencer : YAudioFFTProcessor {
        void ProcessSpectrum(int32_t size, float* spectrum) override
        {
            ++spectra;
            std::fill(spectrum, spectrum + size, 0.0f);
        }
        int spectra = 0;
    };
    // Processor and samples are made before the counter starts, so only the processing itself must
    // do without allocations.
    Silencer processor;
    std::vector<float> samples = Hum(2048);
    const AllocationCounter allocations;
    PassThrough(processor, samples, 300);
    EXPECT_EQ(allocations.GetCount(), 0);
    EXPECT_EQ(processor.spectra, 16) << "one every 128 samples";
    // Exact zeros show that the output comes from the spectra alone, with no input mixed in.
    EXPECT_EQ(samples, std::vector<float>(2048));
}

} // namespace
