/*
 * Checks LoadYAF on files built in memory: a header of 60 bytes, then 32-bit whole samples, one
 * channel after the other. File assembles both parts, so a test can make a header that contradicts
 * its samples.
 */
#include "dsp/samples/AudioFiles.h"
#include "tests/dsp/samples/SampleFiles.h"

namespace {

std::string File(int sampleRate, int channelCount, int length, const std::string& samples)
{
    const std::string amplitude = Number(0x3F000000, 4); // 0.5
    return "YAF1" + std::string(32, '-') + Number(sampleRate, 4) + Number(channelCount, 4) + Number(length, 4)
        + amplitude + std::string(8, '-') + samples;
}

} // namespace

TEST(YAFReader, ReadsChannelAfterChannelAtTheFilesAmplitude)
{
    constexpr int kLength = 5000;
    std::string samples;
    for (int channel = 0; channel < 2; ++channel) {
        for (int frame = 0; frame < kLength; ++frame) {
            // The amplitude of 0.5 halves the samples on loading, so they are stored doubled.
            // Starting at the sine of channel 1, which reaches only 0.5, keeps the doubled values
            // within 32 bits.
            samples += Number(2 * GetWholeLevel(channel + 1, frame, 32), 4);
        }
    }
    YSampleBuffer buffer;
    Load(LoadYAF, buffer, File(96000, 2, kLength, samples));
    EXPECT_EQ(buffer.GetChannelCount(), 2);
    EXPECT_EQ(buffer.GetLength(), kLength);
    EXPECT_EQ(buffer.GetSampleRate(), 96000);
    EXPECT_EQ(buffer.GetSource().amplitude, 0.5f);
    for (int frame = 0; frame < kLength; ++frame) {
        ASSERT_NEAR(buffer.GetChannel(0)[frame], GetLevel(1, frame), 1e-7);
        ASSERT_NEAR(buffer.GetChannel(1)[frame], GetLevel(2, frame), 1e-7);
    }
}

TEST(YAFReader, RefusesWhatItCannotRead)
{
    const std::string invalid = "Invalid file contents. ";
    const std::string samples(16, '\0');
    std::string otherMagic = File(44100, 2, 2, samples);
    otherMagic[3] = '2';

    // One byte less than the header needs.
    EXPECT_EQ(FailureOf(LoadYAF, otherMagic.substr(0, 59)), invalid + "No YAF header found.");
    for (const std::string& file : {otherMagic, File(0, 2, 2, samples), File(44100, 0, 2, samples),
             File(44100, 9, 2, samples), File(44100, 2, -1, samples)}) {
        EXPECT_EQ(FailureOf(LoadYAF, file), invalid + "Invalid YAF header.");
    }
    // Three stereo frames take 24 bytes, but only 16 follow.
    EXPECT_EQ(FailureOf(LoadYAF, File(44100, 2, 3, samples)), invalid + "Could not load samples.");
    // The size must not be computed in 32 bits: 8 * 4 * 2147483647 would wrap to -32.
    EXPECT_EQ(FailureOf(LoadYAF, File(44100, 8, INT32_MAX, samples)), invalid + "Could not load samples.");
}
