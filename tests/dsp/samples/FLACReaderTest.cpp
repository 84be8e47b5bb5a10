/*
 * Encodes known levels with EncodeFLAC and checks that LoadFLAC gives them back, for several
 * depths and channel counts. Further tests spoil single bytes of a good file and expect one common
 * message, or let the stream itself fail and expect its own exception.
 */
#include "dsp/samples/AudioFiles.h"
#include "tests/dsp/samples/EncodedFiles.h"
#include "tests/dsp/samples/SampleFiles.h"

#include <stdexcept>
#include <vector>

namespace {

constexpr int kLength = 5000;

std::string File(int channelCount, int bits, int sampleRate = 44100)
{
    std::vector<int32_t> samples;
    for (int frame = 0; frame < kLength; ++frame) {
        for (int channel = 0; channel < channelCount; ++channel) {
            samples.push_back(static_cast<int32_t>(GetWholeLevel(channel, frame, bits)));
        }
    }
    return EncodeFLAC(samples, channelCount, bits, sampleRate);
}

} // namespace

TEST(FLACReader, ReadsEveryDepth)
{
    const struct {
        int channelCount, bits;
    } cases[] = {{1, 8}, {2, 12}, {2, 16}, {8, 24}, {2, 32}};
    for (const auto& [channelCount, bits] : cases) {
        SCOPED_TRACE(bits);
        YSampleBuffer buffer;
        Load(LoadFLAC, buffer, File(channelCount, bits, 48000));
        ExpectLevels(buffer, channelCount, kLength, bits);
        EXPECT_EQ(buffer.GetSampleRate(), 48000);
    }
}

TEST(FLACReader, RefusesCutDamagedAndUnsuitableFiles)
{
    const std::string good = File(2, 16);
    std::string damaged = good;
    // One changed bit within the compressed audio leaves the header intact, so the damage must be
    // noticed while decoding.
    damaged[good.size() / 2] ^= 1;

    // The channel count of the stream stands in three bits of the 21st byte, that of a frame in the frame.
    std::string otherChannels = good;
    // The field holds the count less one: 1 for stereo becomes 3, so the header claims four
    // channels while the frames have two.
    otherChannels[20] ^= 4;

    std::string withoutLength = good;
    // The length takes 36 bits, the low half of this byte and the four after it. The high half
    // belongs to the bit depth and must stay. Zero means an unknown length in this format.
    withoutLength[21] &= '\xF0';
    std::fill_n(withoutLength.begin() + 22, 4, '\0');

    // Thirty bytes end inside the first header block. The last file is sound, but its rate of 8000
    // is not accepted.
    for (const std::string& file : {std::string(), std::string("RIFF0000WAVE"), good.substr(0, 30),
             good.substr(0, good.size() - 100), damaged, otherChannels, withoutLength, File(1, 16, 8000)}) {
        EXPECT_EQ(FailureOf(LoadFLAC, file), "Could not load flac file.");
    }
}

TEST(FLACReader, LetsAnExceptionOfTheStreamPass)
{
    class YFailingStream : public YStream {
    public:
        int32_t Read(void*, int32_t) override { throw std::runtime_error("disk removed"); }
    };
    YFailingStream stream;
    YSampleBuffer buffer;
    // A failure of the stream must keep its type and not be reported as a bad file.
    EXPECT_THROW(LoadFLAC(buffer, stream), std::runtime_error);
}
