/*
 * Checks that encoded frames come out of the decoder as the right number of 16-bit samples. Frames
 * built by hand are joined into one byte string and put behind a YMemorySource; Decode then probes
 * the header, opens the decoder with it and reads to the end. The silent frames allow a comparison
 * with zeros, value by value, while the loud one shows that sound gets through.
 */
#include "mpeg/YMPEGDecoder.h"
#include "mpeg/YMPEGHeader.h"
#include "tests/mpeg/YMemorySource.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace {

// Layer III frames of zeros are silent: 48 kHz stereo, and 24 kHz mono of MPEG-2.
const YBytes kStereoFrame = YBytes{0xFF, 0xFB, 0x94, 0x00} + YBytes(380);
// At 64,000 bits per second and 24 kHz a frame takes 72 * 64000 / 24000 = 192 bytes, which is the
// header of 4 and 188 zeros.
const YBytes kMonoFrame = YBytes{0xFF, 0xF3, 0x84, 0xC0} + YBytes(188);
// In Layer I any content is sound: 48 kHz mono.
const YBytes kLoudFrame = YBytes{0xFF, 0xFF, 0xE4, 0xC0} + YBytes(444, 0x66);

// Values of both channels together, as Decode returns them.
constexpr int kStereoFrameSamples = 2 * 1152;

YBytes Repeat(const YBytes& frame, int count)
{
    YBytes frames;
    while (count-- > 0) {
        frames = frames + frame;
    }
    return frames;
}

// Decodes in pieces that fit no frame.
std::vector<int16_t> Decode(YMPEGSource& source)
{
    const auto header = ProbeMPEGHeader(source);
    YMPEGDecoder decoder;
    if (!header || !decoder.Open(source, *header)) {
        // Makes the test fail even where it expects no samples, so the ten bytes of a cut frame
        // further down have to open as well.
        ADD_FAILURE() << "The decoder does not open.";
        return {};
    }
    std::vector<int16_t> samples, piece(1000);
    // Read counts bytes and the vector counts values: 1000 values are 2000 bytes, while a stereo
    // frame gives 4608. The first short read ends the loop, after its samples are added.
    const int pieceSize = 2 * static_cast<int>(piece.size());
    for (int size = pieceSize; size == pieceSize;) {
        size = decoder.Read(piece.data(), pieceSize);
        samples.insert(samples.end(), piece.begin(), piece.begin() + size / 2);
    }
    return samples;
}

std::vector<int16_t> Decode(const YBytes& bytes)
{
    YMemorySource source(bytes);
    return Decode(source);
}

} // namespace

TEST(YMPEGDecoder, DecodesEveryFrameAtItsOwnRateAndChannels)
{
    EXPECT_EQ(Decode(kStereoFrame), std::vector<int16_t>(kStereoFrameSamples));
    EXPECT_EQ(Decode(Repeat(kStereoFrame, 100)), std::vector<int16_t>(100 * kStereoFrameSamples));
    EXPECT_EQ(Decode(Repeat(kMonoFrame, 3)), std::vector<int16_t>(3 * 576));

    const auto loud = Decode(Repeat(kLoudFrame, 2));
    EXPECT_EQ(loud.size(), 2u * 384);
    EXPECT_GT(*std::max_element(loud.begin(), loud.end()), 100);
}

TEST(YMPEGDecoder, KeepsTheWholeFramesOfCutAndDamagedData)
{
    const YBytes frames = Repeat(kStereoFrame, 4);
    EXPECT_EQ(Decode({frames.begin(), frames.end() - 1}).size(), 3u * kStereoFrameSamples);
    EXPECT_EQ(Decode({frames.begin(), frames.begin() + 10}).size(), 0u);
    // The decoder has to find the next header behind 5000 bytes of rubbish and lose no frame on
    // either side.
    EXPECT_EQ(Decode(frames + YBytes(5000, 0x55) + frames).size(), 8u * kStereoFrameSamples);
}

TEST(YMPEGDecoder, SkipsATagBetweenFrames)
{
    // Its size, 384 bytes, stands in groups of seven bits.
    const YBytes tag = YBytes{'I', 'D', '3', 4, 0, 0, 0, 0, 3, 0} + kStereoFrame;
    // The tag's content is itself a valid frame of 3 * 128 + 0 = 384 bytes, so a decoder that
    // looked inside the tag would give three frames instead of two.
    EXPECT_EQ(Decode(kStereoFrame + tag + kStereoFrame).size(), 2u * kStereoFrameSamples);
}

TEST(YMPEGDecoder, LetsAnExceptionOfTheSourcePass)
{
    class YFailingSource : public YMemorySource {
    public:
        using YMemorySource::YMemorySource;
        // Peek is inherited and goes on working, so the failure begins with the first real read.
        int Read(void*, int) override { throw std::runtime_error("disk removed"); }
    };
    YFailingSource source(kStereoFrame);
    EXPECT_THROW(Decode(source), std::runtime_error);
}
