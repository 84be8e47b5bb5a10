#include "dsp/samples/AudioFiles.h"
#include "tests/dsp/samples/EncodedFiles.h"
#include "tests/dsp/samples/SampleFiles.h"

#include <cmath>
#include <vector>

namespace {

// A Layer III frame of zeros is silent: 48 kHz stereo.
const std::string kSilentFrame = "\xFF\xFB\x94" + std::string(381, '\0');

// Makes one frame with a constant level for each channel, the number of levels being the number of
// channels.
std::string SteadyFrame(const std::vector<double>& levels)
{
    return EncodeMPEG(1, std::ssize(levels), [&](int channel, int) { return levels[channel]; });
}

std::string Repeat(const std::string& frame, int count)
{
    std::string frames;
    while (count-- > 0) {
        frames += frame;
    }
    return frames;
}

std::string Failure(const std::string& file) { return FailureOf(LoadMPEG, file); }

} // namespace

TEST(MPEGReader, FindsTheAudioInItsContainers)
{
    const std::string frames = Repeat(kSilentFrame, 3);
    const std::string size = Number(frames.size(), 4);
    const std::string packetSize = Number(frames.size() + 3, 2, YByteOrder::HighestFirst);
    // Each container tells its length in its own way. ID3 uses seven bits per byte, so 1 and 2
    // mean 128 + 2 = 130. The LIST chunk of five bytes is followed directly by the next, without a
    // fill byte. The frame after the WAVE data lies outside the stated size and must not be read.
    // The packet size includes the three bytes ahead of the frames.
    const struct {
        const char* container;
        std::string file;
    } cases[] = {
        {"none", frames},
        {"junk", "-" + std::string(1023, '\xFF') + frames},
        {"ID3", "ID3\x03" + std::string(4, '\0') + "\x01\x02" + std::string(130, '-') + frames},
        {"INFO", "INFO" + Number(5, 4, YByteOrder::HighestFirst) + "12345" + frames},
        {"WAVE", "RIFF0000WAVELIST" + Number(5, 4) + "12345data" + size + frames + kSilentFrame},
        {"program stream",
            std::string("\0\0\1\xBA\x21\0\0\0\0\0\0\0", 12) + std::string("\0\0\1\xC0", 4) + packetSize
                + std::string("\x80\0\0", 3) + frames},
    };
    for (const auto& [container, file] : cases) {
        SCOPED_TRACE(container);
        YSampleBuffer buffer;
        Load(LoadMPEG, buffer, file);
        EXPECT_EQ(buffer.GetChannelCount(), 2);
        // A Layer III frame at 48 kHz holds 1152 samples per channel.
        EXPECT_EQ(buffer.GetLength(), 3 * 1152);
        EXPECT_EQ(buffer.GetSampleRate(), 48000);
        EXPECT_EQ(buffer.GetSource().bits, 16);
    }
}

TEST(MPEGReader, GivesEachChannelItsLevelToTheEnd)
{
    for (const std::vector<double>& levels : {std::vector<double>{0.5}, {0.75, -0.25}}) {
        YSampleBuffer buffer;
        Load(LoadMPEG, buffer, Repeat(SteadyFrame(levels), 200));
        EXPECT_EQ(buffer.GetSampleRate(), 32000);
        ASSERT_EQ(buffer.GetChannelCount(), static_cast<int>(levels.size()));
        ASSERT_EQ(buffer.GetLength(), 200 * 384);
        for (size_t i = 0; i < levels.size(); ++i) {
            // The first samples are passed over while the decoder's filter fills up from silence.
            // Reading on to the very end shows that no frame is dropped there.
            for (int frame = 1000; frame < buffer.GetLength(); ++frame) {
                ASSERT_NEAR(buffer.GetChannel(i)[frame], levels[i], 0.001) << frame;
            }
        }
    }
}

TEST(MPEGReader, RefusesWhatItCannotRead)
{
    const std::string invalid = "Invalid file contents. ";
    const std::string format = "RIFF0000WAVEfmt " + Number(4, 4) + "1234";

    EXPECT_EQ(Failure(""), invalid + "Error initializing MPEG decoder.");
    // One byte more than the 1024 bytes of junk that are accepted before the first frame.
    EXPECT_EQ(Failure(std::string(1025, '-') + kSilentFrame), invalid + "Error initializing MPEG decoder.");
    // The tag claims 2^28 - 1 bytes, far beyond the end of the file, so the frame behind it is not
    // reached.
    EXPECT_EQ(Failure("ID3\x03" + std::string(6, '\x7F') + kSilentFrame),
        invalid + "Error initializing MPEG decoder.");
    // This header is well formed but has an unsuitable rate. The file is refused for it, although
    // good frames follow.
    const std::string frameOf8kHz = "\xFF\xE3\x18\xC0" + std::string(20, '-');
    EXPECT_EQ(
        Failure(frameOf8kHz + Repeat(SteadyFrame({0.5}), 3)), invalid + "Error initializing MPEG decoder.")
        << "what is inside its frames may look like anything";
    // The chunks end before any data chunk appears. The two cases after it state sizes with all
    // bits set, and these must not send the search backwards or past the end.
    EXPECT_EQ(Failure(format), invalid + "Invalid MPEG header in WAVE file.");
    EXPECT_EQ(Failure(format + "data" + Number(-1, 4)), invalid + "Invalid MPEG header in WAVE file.");
    EXPECT_EQ(Failure("INFO" + std::string(4, '\xFF')), invalid + "Invalid MPEG header in WAVE file.");
    EXPECT_EQ(Failure(std::string("\0\0\1\xBA", 4)), invalid + "MPEG stream header error.");
}
