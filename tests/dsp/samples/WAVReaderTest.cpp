/*
 * Checks LoadWAV on WAV files that are built in memory. Chunk puts an identifier and a length
 * before its content, Format and Samples supply the contents, and File wraps the chunks in the
 * RIFF header. The readable files carry the sines of GetLevel, which ExpectLevels compares with
 * the loaded channels, while the refused ones are checked by their message through FailureOf.
 */
#include "dsp/samples/AudioFiles.h"
#include "tests/dsp/samples/SampleFiles.h"

#include <cstring>

namespace {

constexpr int kWhole = 1, kFloat = 3;

std::string Chunk(const std::string& identifier, const std::string& content)
{
    return identifier + Number(content.size(), 4) + content;
}

std::string Format(int tag, int channelCount, int sampleRate, int bits)
{
    // The six zero bytes lie where a WAV file has its byte rate and block alignment; the reader
    // has to do without them.
    return Chunk("fmt ",
        Number(tag, 2) + Number(channelCount, 2) + Number(sampleRate, 4) + Number(0, 6) + Number(bits, 2));
}

std::string File(const std::string& chunks) { return Chunk("RIFF", "WAVE" + chunks); }

std::string Samples(int tag, int channelCount, int length, int bits)
{
    std::string data;
    for (int frame = 0; frame < length; ++frame) {
        for (int channel = 0; channel < channelCount; ++channel) {
            const auto level = static_cast<float>(GetLevel(channel, frame));
            uint32_t levelBits;
            std::memcpy(&levelBits, &level, 4);
            // Floats are written as their bit pattern. Whole samples of 8 bits are moved up by
            // 127, since they are stored unsigned: a level of 1 becomes 254 and silence 127.
            data += Number(
                tag == kFloat ? levelBits : GetWholeLevel(channel, frame, bits) + (bits == 8 ? 127 : 0),
                bits / 8);
        }
    }
    return data;
}

std::string Failure(const std::string& file) { return FailureOf(LoadWAV, file); }

} // namespace

TEST(WAVReader, ReadsEveryDepth)
{
    constexpr int kLength = 5000;
    const struct {
        int tag, channelCount, bits;
    } cases[] = {{kWhole, 1, 8}, {kWhole, 2, 16}, {kWhole, 8, 24}, {kWhole, 1, 32}, {kWhole, 2, 32},
        {kFloat, 1, 32}, {kFloat, 2, 32}, {kFloat, 3, 32}};
    for (const auto& [tag, channelCount, bits] : cases) {
        SCOPED_TRACE(testing::Message() << channelCount << " channels, " << bits << " bits, format " << tag);
        YSampleBuffer buffer;
        Load(LoadWAV, buffer,
            File(Format(tag, channelCount, 22050, bits)
                + Chunk("data", Samples(tag, channelCount, kLength, bits))));
        ExpectLevels(buffer, channelCount, kLength, bits);
        EXPECT_EQ(buffer.GetSampleRate(), 22050);
        EXPECT_EQ(buffer.GetSource().isFloat, tag == kFloat);
    }
}

TEST(WAVReader, FindsItsChunksAmongOthers)
{
    // RIFF chunks start at even offsets, so the odd content of 5 bytes is followed by a zero that
    // its length doesn't count.
    const std::string padded = Chunk("LIST", "12345") + '\0';
    std::string longFormat = Format(kWhole, 2, 48000, 16) + "more";
    // Byte 4 is the lowest of the chunk length, which grows from 16 to 20 for the four bytes
    // appended.
    longFormat[4] = 20;
    YSampleBuffer buffer;
    // Ten bytes of data hold two stereo frames of 4 bytes; the rest of the chunk and the junk
    // after it are left out.
    Load(LoadWAV, buffer, File(padded + longFormat + padded + Chunk("data", "0123456789") + "junk"));
    EXPECT_EQ(buffer.GetLength(), 2);
    EXPECT_EQ(buffer.GetSampleRate(), 48000);
}

TEST(WAVReader, RefusesWhatItCannotRead)
{
    const std::string invalid = "Invalid file contents. ";
    const std::string format = Format(kWhole, 2, 44100, 16);
    const std::string data = Chunk("data", "01234567");

    EXPECT_EQ(Failure("RIFF"), invalid + "No WAVE header found.");
    EXPECT_EQ(Failure("FORM0000WAVE"), invalid + "The stream is not a RIFF standard file.");
    EXPECT_EQ(Failure("RIFF0000AVI "), invalid + "Not a WAVE file.");
    EXPECT_EQ(Failure(File(format)), invalid + "No chunk identifier found.");
    // The cut leaves the identifier, the length and only 12 of the 16 content bytes.
    EXPECT_EQ(Failure(File(format.substr(0, 20))), invalid + "No format chunk found.");
    EXPECT_EQ(Failure(File(data + format)), invalid + "No format chunk found.");
    EXPECT_EQ(Failure(File(format + "data")), invalid + "No data chunk length found.");
    EXPECT_EQ(Failure(File(format + Chunk("data", ""))), invalid + "Invalid data chunk length.");
    // Taken as a distance to skip, -8 would lead back to the start of the same chunk, again and
    // again.
    EXPECT_EQ(
        Failure(File(format + "LIST" + Number(-8, 4) + data)), invalid + "No unknown chunk length found.");
    EXPECT_EQ(Failure(File(Format(kWhole, 2, 44100, 12) + data)), "Invalid source bitrate.");
    EXPECT_EQ(Failure(File(Format(kWhole, 2, 44100, 0) + data)), "Invalid source bitrate.");
    // Eight channels are read in the first test, so nine is the first count to be refused.
    for (const std::string& badFormat : {Format(0x55, 2, 44100, 16), Format(kWhole, 0, 44100, 16),
             Format(kWhole, 9, 44100, 16), Format(kWhole, 2, 0, 16)}) {
        EXPECT_EQ(Failure(File(badFormat + data)), invalid + "Invalid WAVE file format tag contents.");
    }
    // The chunk promises 2147483647 bytes and holds four. FailureOf also expects that no channel
    // memory remains.
    EXPECT_EQ(Failure(File(format + "data" + Number(INT32_MAX, 4) + "0123")),
        invalid + "Could not load WAV samples.");
}
