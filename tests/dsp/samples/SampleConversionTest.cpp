/*
 * Checks the conversion of raw little-endian sample bytes to float channels, and the byte swapping
 * helper beside it. Convert passes bytes to ConvertSamplesToFloat and reads the channels back
 * frame by frame, so the interleaved order of the input reappears in one flat vector.
 */
#include "dsp/samples/SampleConversion.h"
#include "dsp/samples/YSampleBuffer.h"
#include "tests/TextPrinting.h"

#include <vector>

namespace {

std::vector<float> Convert(
    const std::vector<uint8_t>& bytes, int bits, int channelCount, bool isFloat = false)
{
    YSampleBuffer buffer;
    ConvertSamplesToFloat(buffer, bytes.data(), static_cast<int>(bytes.size()), bits, channelCount, isFloat);
    EXPECT_EQ(buffer.GetChannelCount(), channelCount);
    std::vector<float> frames;
    for (int i = 0; i < buffer.GetLength(); ++i) {
        for (int channel = 0; channel < channelCount; ++channel) {
            frames.push_back(buffer.GetChannel(channel)[i]);
        }
    }
    return frames;
}

using Floats = std::vector<float>;

} // namespace

TEST(SampleConversion, GivesEachDepthItsLevels)
{
    // The inputs hold three samples, either three frames of one channel or one frame of three;
    // Convert flattens both to the same list.
    for (const int channelCount : {1, 3}) {
        SCOPED_TRACE(channelCount);
        // Eight bits are unsigned around 127: (128 - 127) / 127 = 0.007874016.
        EXPECT_EQ(Convert({0, 127, 128}, 8, channelCount), (Floats{-1.0f, 0, 0.007874016f}));
        // The highest value maps to 1, so the lowest one goes a little beyond -1: -32768 / 32767 =
        // -1.0000305.
        EXPECT_EQ(Convert({0x00, 0x80, 0xFF, 0x7F, 0x01, 0x00}, 16, channelCount),
            (Floats{-1.0000305f, 1.0f, 3.0518509e-5f}));
        EXPECT_EQ(Convert({0xFF, 0xFF, 0x7F, 0, 0, 0x80, 0xFF, 0xFF, 0xFF}, 24, channelCount),
            (Floats{1.0f, -1.0000001f, -1.1920930e-7f}));
        const Floats whole = Convert({0, 0, 0, 0x80, 0, 0, 0, 0x40, 0, 0, 0, 0}, 32, channelCount);
        ASSERT_EQ(whole.size(), 3u);
        EXPECT_NEAR(whole[0], -1, 2e-7);
        EXPECT_NEAR(whole[1], 0.5, 1e-7);
        EXPECT_EQ(whole[2], 0);
        // Floats pass through unclipped, as -10 shows.
        EXPECT_EQ(Convert({0, 0, 0x80, 0x3F, 0, 0, 0x20, 0xC1, 0, 0, 0, 0}, 32, channelCount, true),
            (Floats{1, -10, 0}));
    }
}

TEST(SampleConversion, LeavesOutAnIncompleteFrame)
{
    // Ten bytes make two stereo frames of 4 bytes; the 2 bytes left over give no samples.
    EXPECT_EQ(Convert({1, 0, 2, 0, 3, 0, 4, 0, 5, 0}, 16, 2).size(), 4u);
    EXPECT_EQ(Convert({}, 24, 2).size(), 0u);
}

TEST(SampleConversion, RefusesOtherDepthsAndKeepsTheBuffer)
{
    YSampleBuffer buffer;
    buffer.Resize(2, 3);
    for (const int bits : {-8, 0, 4, 12, 20, 64}) {
        EXPECT_EQ(MessageOf([&] { ConvertSamplesToFloat(buffer, "", 0, bits, 1, false); }),
            "Invalid source bitrate.");
    }
    EXPECT_EQ(buffer.GetLength(), 3);
}

TEST(SampleConversion, TurnsTheBytesOfWholeSamples)
{
    const auto swap = [](int sampleSize) {
        char bytes[] = "1234567";
        // Bytes beyond the last whole sample stay in place: size 3 turns 123 and 456 and leaves 7.
        SwapSampleBytes(bytes, 7, sampleSize);
        return std::string(bytes);
    };
    EXPECT_EQ(swap(1), "1234567");
    EXPECT_EQ(swap(2), "2143657");
    EXPECT_EQ(swap(3), "3216547");
    EXPECT_EQ(swap(4), "4321567");
    EXPECT_EQ(swap(5), "1234567");
}
