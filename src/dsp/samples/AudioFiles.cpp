#include "dsp/samples/AudioFiles.h"

#include "core/files/Paths.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "dsp/samples/SampleReading.h"
#include "dsp/samples/YSampleBuffer.h"
#include "io/streams/YStdFileStream.h"

namespace {

struct YAudioFileKind {
    const char* extension;
    int comparedUnits;
    void (*load)(YSampleBuffer& buffer, const YString& path);
};

// In the order in which a file of unknown kind is tried. MPEG comes last, since it finds frames in anything.
constexpr YAudioFileKind kKinds[] = {
    {"wav", INT_MAX, LoadWAVFile},
    {"aif", 3, LoadAIFFFile},
    {"yaf", INT_MAX, LoadYAFFile},
    {"flac", INT_MAX, LoadFLACFile},
    {"mp3", INT_MAX, LoadMPEGFile},
};

void LoadFileOfKnownKind(YSampleBuffer& buffer, const YString& path)
{
    const YString extension = GetFileExtension(path);
    for (const YAudioFileKind& kind : kKinds) {
        if (CompareNoCase(extension, 0, kind.extension, 0, kind.comparedUnits) == 0) {
            return kind.load(buffer, path);
        }
    }
    for (const YAudioFileKind& kind : kKinds) {
        try {
            return kind.load(buffer, path);
        } catch (const YException&) {
            // The next reader may know it.
        }
    }
    throw TranslatedError(YErrorKind::General, "Unknown audio format {0}.", ToMachinePath(path));
}

void LoadWith(
    void (*load)(YSampleBuffer& buffer, YStream& stream), YSampleBuffer& buffer, const YString& path)
{
    YStdFileStream file(path, YFileMode::Read);
    load(buffer, file);
}

} // namespace

void LoadAudioFile(YSampleBuffer& buffer, const YString& path)
{
    // Some readers look for samples up to the end of the file, which may hold other chunks too.
    constexpr int32_t kMostBytesPerSample = 5;
    RefuseTooLong(YStdFileStream(path, YFileMode::Read).GetSize() / kMostBytesPerSample, 1);

    LoadFileOfKnownKind(buffer, path);
    if (buffer.GetLength() < 1) {
        throw YException("Empty audio file.");
    }
}

void LoadWAVFile(YSampleBuffer& buffer, const YString& path) { LoadWith(LoadWAV, buffer, path); }

void LoadAIFFFile(YSampleBuffer& buffer, const YString& path) { LoadWith(LoadAIFF, buffer, path); }

void LoadYAFFile(YSampleBuffer& buffer, const YString& path) { LoadWith(LoadYAF, buffer, path); }

void LoadFLACFile(YSampleBuffer& buffer, const YString& path) { LoadWith(LoadFLAC, buffer, path); }

void LoadMPEGFile(YSampleBuffer& buffer, const YString& path) { LoadWith(LoadMPEG, buffer, path); }
