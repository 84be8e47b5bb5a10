/*
 * Checks when YAudioFFTReader hands over a spectrum, by counting the calls of AnalyseFrame while
 * samples are fed in.
 */
#include "dsp/spectra/YAudioFFTReader.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

struct Counter : YAudioFFTReader {
    using YAudioFFTReader::GetHop;
    using YAudioFFTReader::YAudioFFTReader;

    int CountSpectra(int samples)
    {
        spectra = 0;
        // With a constant input of 1, the lowest bin is the plain sum of the window.
        const std::vector<float> input(samples, 1);
        Process(input.data(), samples);
        return spectra;
    }

    void AnalyseFrame(int32_t size, float* spectrum) override
    {
        ++spectra;
        EXPECT_NEAR(spectrum[0], (size - 1) / 2.0, 1e-3) << "the sum of the window";
    }

    int spectra = 0;
};

TEST(YAudioFFTReader, ReadsOverlappingBlocks)
{
    Counter reader(4096, 0.5);
    EXPECT_EQ(reader.CountSpectra(4095), 0);
    EXPECT_EQ(reader.CountSpectra(1), 1);
    // The hop is 2048: after the first full block, 2047 samples are one too few, and 1 + 3 * 2048
    // then complete four.
    EXPECT_EQ(reader.CountSpectra(2047), 0);
    EXPECT_EQ(reader.CountSpectra(1 + 3 * 2048), 4);
}

TEST(YAudioFFTReader, AlwaysMovesOn)
{
    // The hop stays between 1 and the block size: 64 * (1 - 0.99) = 0.64 still gives 1.
    for (const auto& [overlap, hop] : {std::pair{-0.5, 64}, {0.0, 64}, {0.99, 1}, {1.0, 1}, {7.0, 1}}) {
        EXPECT_EQ(Counter(64, overlap).GetHop(), hop) << overlap;
    }
}

TEST(YAudioFFTReader, ASmallerBlockIsFullAtOnce)
{
    Counter reader(1024, 0);
    reader.CountSpectra(1000);
    reader.blockSize = 64;
    reader.UpdateSettings();
    EXPECT_EQ(reader.CountSpectra(1), 1);
    // The second spectrum is due by the 64th sample since the change, not 64 after the first.
    EXPECT_EQ(reader.CountSpectra(63), 1);
}

} // namespace
