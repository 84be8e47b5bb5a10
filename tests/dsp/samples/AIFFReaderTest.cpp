/*
 * Puts AIFF files together in memory and passes them to LoadAIFF through the helpers Load and
 * FailureOf. Chunk, Common, Sound and File nest like the format itself: File wraps the chunks that
 * the others make, so a test can reorder, lengthen or spoil one part and leave the rest valid.
 */
#include "dsp/samples/AudioFiles.h"
#include "tests/dsp/samples/SampleFiles.h"

namespace {

// An 80-bit extended float: exponent 0x400E means 2^15, and the mantissa starts with 0xAC44, which
// is 44100.
const std::string k44100 = "\x40\x0E\xAC\x44" + std::string(6, '\0');

std::string Big(int64_t number, int size) { return Number(number, size, YByteOrder::HighestFirst); }

// Content of odd length gets a zero byte that its size does not count; "odd" is stored with size 3
// but takes 4 bytes.
std::string Chunk(const std::string& identifier, const std::string& content)
{
    return identifier + Big(content.size(), 4) + content + std::string(content.size() % 2, '\0');
}

// The frame count is left at 0, so the lengths that the tests expect must come from the size of
// the sound chunk.
std::string Common(int channelCount, int bits, const std::string& sampleRate = k44100)
{
    return Chunk("COMM", Big(channelCount, 2) + Big(0, 4) + Big(bits, 2) + sampleRate);
}

// The samples start `offset` bytes after the two header numbers, and the filler shows up as wrong
// levels if the offset is ignored.
std::string Sound(const std::string& samples, int offset = 0)
{
    return Chunk("SSND", Big(offset, 4) + Big(0, 4) + std::string(offset, '-') + samples);
}

std::string File(const std::string& chunks) { return Chunk("FORM", "AIFF" + chunks); }

} // namespace

TEST(AIFFReader, ReadsEveryDepth)
{
    constexpr int kLength = 5000;
    for (const int bits : {8, 16, 24, 32}) {
        SCOPED_TRACE(bits);
        std::string samples;
        for (int frame = 0; frame < kLength; ++frame) {
            for (int channel = 0; channel < 2; ++channel) {
                // The converter takes 127 for the middle of 8 bits.
                samples += Big(GetWholeLevel(channel, frame, bits) - (bits == 8 ? 1 : 0), bits / 8);
            }
        }
        YSampleBuffer buffer;
        Load(LoadAIFF, buffer, File(Common(2, bits) + Sound(samples)));
        ExpectLevels(buffer, 2, kLength, bits);
        EXPECT_EQ(buffer.GetSampleRate(), 44100);
        EXPECT_FALSE(buffer.GetSource().isFloat);
    }
}

TEST(AIFFReader, TakesChunksOfAnyOrderAndSize)
{
    const std::string samples = Big(0x4000, 2) + Big(0, 2);
    const std::string odd = Chunk("NAME", "odd");
    const std::string longCommon =
        Chunk("COMM", Big(2, 2) + Big(0, 4) + Big(16, 2) + k44100 + std::string(20, '-'));
    // The offset 3 also makes the sound chunk odd, 8 + 3 + 4 bytes. Four bytes of 16-bit stereo
    // make one frame, and 0x4000 / 32768 is 0.5. The trailing "junk" is too short for a chunk
    // header and must not matter once both needed chunks are read.
    for (const std::string& file : {File(odd + longCommon + odd + Sound(samples, 3)),
             File(Sound(samples, 4) + odd + longCommon), File(Common(2, 16) + Sound(samples) + "junk")}) {
        YSampleBuffer buffer;
        Load(LoadAIFF, buffer, file);
        ASSERT_EQ(buffer.GetLength(), 1);
        EXPECT_NEAR(buffer.GetChannel(0)[0], 0.5, 1e-4);
    }
}

TEST(AIFFReader, RefusesWhatItCannotRead)
{
    const std::string notStandard = "Invalid file contents. The stream is not an AIFF standard file.";
    const std::string cut = "Could not read required data from stream.";
    const std::string sound = Sound("01234567");
    // An exponent of all ones is infinity. The next one sets only the sign bit of 44100, and ten
    // zero bytes further down make a rate of 0.
    const std::string infinite = "\x7F\xFF\x80" + std::string(7, '\0');
    const std::string negative = "\xC0" + k44100.substr(1);

    EXPECT_EQ(FailureOf(LoadAIFF, "FO"), cut);
    EXPECT_EQ(FailureOf(LoadAIFF, File(Common(2, 16))), cut);
    EXPECT_EQ(FailureOf(LoadAIFF, File(Common(2, 16) + "LIST" + Big(-1, 4) + sound)), cut);
    EXPECT_EQ(FailureOf(LoadAIFF, "RIFF0000AIFF"), notStandard);
    EXPECT_EQ(FailureOf(LoadAIFF, "FORM0000AIFC"), notStandard);
    for (const std::string& common : {Common(0, 16), Common(9, 16), Common(2, 16, infinite),
             Common(2, 16, negative), Common(2, 16, std::string(10, '\0'))}) {
        EXPECT_EQ(FailureOf(LoadAIFF, File(common + sound)), notStandard);
    }
    EXPECT_EQ(FailureOf(LoadAIFF, File(Common(2, 12) + sound)), "Invalid source bitrate.");
    // A size of -2 leaves no room even for the eight bytes before the samples.
    EXPECT_EQ(FailureOf(LoadAIFF, File(Common(1, 8) + "SSND" + Big(-2, 4) + Big(0, 8) + "0123")),
        "Invalid file contents. Could not load AIFF samples.");
}
