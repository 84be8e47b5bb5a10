/*
 * Reads a WAVE file by walking its chunks up to the sample data. ReadWAVHeader checks the
 * container, takes the format from the format chunk, skips chunks it does not know and stops at
 * the first sample. LoadWAV passes the result to LoadSampleData, which also refuses unsupported
 * depths. The format chunk has to come before the data chunk.
 */
#include "core/containers/TaggedTable.h"
#include "dsp/samples/AudioFiles.h"
#include "dsp/samples/SampleReading.h"
#include "dsp/samples/YSampleBuffer.h"

namespace {

// Read straight from the stream after the chunk identifier, so the order and sizes of the fields
// are those of the file. The byte rate and frame size go unused, as LoadSampleData works out the
// frame size itself.
struct YFormatChunk {
    int32_t length;
    int16_t formatTag;
    int16_t channelCount;
    int32_t sampleRate;
    int32_t byteRate;
    int16_t frameSize;
    int16_t bits;
};
constexpr int32_t kLeastFormatLength = 16;
constexpr int16_t kWholeNumbers = 1;
constexpr int16_t kFloats = 3;

YSampleData ReadFormat(YStream& stream)
{
    YFormatChunk format;
    if (!ReadValue(stream, format) || format.length < kLeastFormatLength) {
        ThrowInvalidContents("No format chunk found.");
    }
    if ((format.formatTag != kWholeNumbers && format.formatTag != kFloats)
        || !IsValidFormat(format.channelCount, format.sampleRate)) {
        ThrowInvalidContents("Invalid WAVE file format tag contents.");
    }
    // Steps over an extension of the format: a length of 18 leaves 2 bytes to skip. The check
    // above keeps this distance from being negative.
    stream.Seek(format.length - kLeastFormatLength, YSeekOrigin::Current);
    return {
        .channelCount = format.channelCount,
        .sampleRate = static_cast<double>(format.sampleRate),
        .bits = format.bits,
        .isFloat = format.formatTag == kFloats,
    };
}

// Leaves the stream at the first sample.
YSampleData ReadWAVHeader(YStream& stream)
{
    struct {
        int32_t container, size, form;
    } header;
    if (!ReadValue(stream, header)) {
        ThrowInvalidContents("No WAVE header found.");
    }
    if (header.container != MakeTag("RIFF")) {
        ThrowInvalidContents("The stream is not a RIFF standard file.");
    }
    if (header.form != MakeTag("WAVE")) {
        ThrowInvalidContents("Not a WAVE file.");
    }

    YSampleData data;
    for (;;) {
        int32_t identifier, length;
        if (!ReadValue(stream, identifier)) {
            ThrowInvalidContents("No chunk identifier found.");
        }
        // ReadFormat reads the length as part of its struct, which is why the length is not read
        // before the branches.
        if (identifier == MakeTag("fmt ")) {
            data = ReadFormat(stream);
        } else if (identifier == MakeTag("data")) {
            if (!ReadValue(stream, length)) {
                ThrowInvalidContents("No data chunk length found.");
            }
            if (length <= 0) {
                ThrowInvalidContents("Invalid data chunk length.");
            }
            // A valid format has at least one channel, so 0 means that no format chunk has come
            // yet.
            if (data.channelCount == 0) {
                ThrowInvalidContents("No format chunk found.");
            }
            data.size = length;
            return data;
        } else {
            if (!ReadValue(stream, length) || length < 0) {
                ThrowInvalidContents("No unknown chunk length found.");
            }
            // Chunks start at even offsets, so an odd length has a pad byte: 5 bytes take up 6.
            // The sum is 64 bits wide because the largest length plus 1 would overflow.
            stream.Seek(int64_t{length} + length % 2, YSeekOrigin::Current);
        }
    }
}

} // namespace

void LoadWAV(YSampleBuffer& buffer, YStream& stream)
{
    buffer.Release();
    LoadSampleData(buffer, stream, ReadWAVHeader(stream), "Could not load WAV samples.");
}
