/*
 * Writes small files to a scratch folder and loads them by path with LoadAudioFile, to check how a
 * reader is picked and which message comes out on failure. The constants hold one minimal file for
 * each format; the tests pair them with fitting, wrong and unknown extensions, or enlarge the
 * sizes in their headers. The same folder is written through its real path and read as "C:/".
 */
#include "dsp/samples/AudioFiles.h"
#include "tests/ScratchFolder.h"
#include "tests/dsp/samples/SampleFiles.h"

#include <fstream>

namespace {

// One channel of 8 bits, so the three bytes of data are three samples. The six zero bytes fill
// fields of the format chunk that loading does not depend on.
const std::string kWAV = "RIFF0000WAVEfmt " + Number(16, 4) + Number(1, 2) + Number(1, 2) + Number(8000, 4)
    + Number(0, 6) + Number(8, 2) + "data" + Number(3, 4) + "abc";
// The length 18 has to be given, since the text contains zero bytes and would otherwise end at the
// first.
const std::string kCommon = "FORM0000AIFFCOMM" + Number(18, 4, YByteOrder::HighestFirst)
    + std::string("\0\1\0\0\0\0\0\x08\x40\x0E\xAC\x44\0\0\0\0\0\0", 18);
const std::string kAIFF =
    kCommon + "SSND" + Number(10, 4, YByteOrder::HighestFirst) + std::string(8, '\0') + "ab";
const std::string kEmptyAIFF =
    kCommon + "SSND" + Number(8, 4, YByteOrder::HighestFirst) + std::string(8, '\0');
const std::string kMPEG = "\xFF\xFB\x94" + std::string(381, '\0');

} // namespace

TEST(AudioFiles, ChoosesTheReaderByExtensionElseTriesAll)
{
    const ScratchFolder folder;
    // A known extension, in upper or lower case, decides alone: AIFF content in g.wav fails with
    // the RIFF message and is not tried elsewhere. Other names get the readers in turn, and only
    // when none accepts the content is the format unknown.
    const struct {
        const char* name;
        std::string content;
        std::string failure;
        int length;
    } cases[] = {
        {"a.WAV", kWAV, "", 3},
        {"b.aif", kAIFF, "", 2},
        {"c.AIFC", kAIFF, "", 2},
        {"d.mp3", kMPEG, "", 1152},
        {"e.wave", kWAV, "", 3},
        {"without extension", kAIFF, "", 2},
        {"f.bin", kMPEG, "", 1152},
        {"g.wav", kAIFF, "Invalid file contents. The stream is not a RIFF standard file.", 0},
        {"h.yaf", kWAV, "Invalid file contents. No YAF header found.", 0},
        {"i.flac", kWAV, "Could not load flac file.", 0},
        {"j.aiff", kEmptyAIFF, "Empty audio file.", 0},
        {"k.txt", "text", "Unknown audio format /k.txt.", 0},
    };
    for (const auto& [name, content, failure, length] : cases) {
        SCOPED_TRACE(name);
        // The temporary stream closes at the end of this statement, so the content is on the disk
        // before it is loaded.
        std::ofstream(folder.path / name, std::ios::binary) << content;
        YSampleBuffer buffer;
        const YString path = YString("C:/") + name;
        EXPECT_EQ(
            MessageOf([&] { LoadAudioFile(buffer, path); }), failure.empty() ? "(nothing thrown)" : failure);
        EXPECT_EQ(buffer.GetLength(), length);
    }
}

TEST(AudioFiles, RefuseWhatIsTooLongForASampleBeforeTheyReadIt)
{
    const ScratchFolder folder;
    constexpr int32_t kSize = 300'000'000; // on the disk these take no room
    std::string longWAV = kWAV, longAIFF = kAIFF;
    // The size field stands before the last three bytes, hence 7 from the end. In the AIFF file it
    // is followed by eight header bytes and two samples, hence 14.
    longWAV.replace(longWAV.size() - 7, 4, Number(kSize, 4));
    longAIFF.replace(longAIFF.size() - 14, 4, Number(kSize, 4, YByteOrder::HighestFirst));
    const std::string longYAF = "YAF1" + std::string(32, '\0') + Number(44100, 4) + Number(2, 4)
        + Number(kSize / 8, 4) + std::string(12, '\0');
    for (const auto& [name, start] :
        {std::pair("a.wav", longWAV), std::pair("b.aif", longAIFF), std::pair("c.yaf", longYAF)}) {
        std::ofstream(folder.path / name, std::ios::binary) << start;
        // The file really is as long as its header claims, so the refusal cannot come from missing
        // data.
        std::filesystem::resize_file(folder.path / name, kSize + 100u);
        YSampleBuffer buffer;
        EXPECT_EQ(MessageOf([&] { LoadAudioFile(buffer, YString("C:/") + name); }),
            "The audio file is too long for a sample.");
    }
    std::ofstream(folder.path / "of unknown kind") << "text";
    // No header gives a length here, so the size of the file itself has to be refused. It still
    // fits into a signed 32-bit number, which keeps overflow out of this case.
    std::filesystem::resize_file(folder.path / "of unknown kind", 1'900'000'000);
    YSampleBuffer buffer;
    EXPECT_EQ(MessageOf([&] { LoadAudioFile(buffer, "C:/of unknown kind"); }),
        "The audio file is too long for a sample.");
}
