/*
 * Checks and loads the interleaved samples of a file whose header has already been read.
 * LoadSampleData compares the claimed size with the stream and with the length limit before it
 * shapes the buffer, then reads, prepares and converts one piece after another. The small checks
 * also serve readers with a sample layout of their own.
 */
#include "dsp/samples/SampleReading.h"

#include "core/text/Translation.h"
#include "dsp/samples/SampleConversion.h"
#include "dsp/samples/YSampleBuffer.h"

#include <algorithm>

bool HoldsBytes(YStream& stream, int64_t count) { return count <= stream.GetSize() - stream.GetPosition(); }

bool IsValidFormat(int32_t channelCount, double sampleRate)
{
    return channelCount >= 1 && channelCount <= YSampleBuffer::kMostChannels && sampleRate > 0
        && sampleRate <= INT32_MAX;
}

// Divides the limit instead of multiplying the frames, which could overflow. Stereo may have
// 67108864 / 2 = 33554432 frames. The channel count must not be 0, so IsValidFormat comes first.
void RefuseTooLong(int64_t frameCount, int32_t channelCount)
{
    if (frameCount > kMostSamples / channelCount) {
        throw TranslatedError(YErrorKind::General, "The audio file is too long for a sample.");
    }
}

void LoadSampleData(YSampleBuffer& buffer, YStream& stream, const YSampleData& data,
    const char* missingReason, void (*prepare)(void* bytes, int32_t byteCount, int32_t sampleSize))
{
    const int32_t frameSize = GetFrameSize(data.bits, data.channelCount);
    const int64_t frameCount = data.size / frameSize;
    if (!HoldsBytes(stream, frameCount * frameSize)) {
        ThrowInvalidContents(missingReason);
    }
    RefuseTooLong(frameCount, data.channelCount);
    buffer.Setup(data.channelCount, data.sampleRate, static_cast<int32_t>(frameCount));
    buffer.SetSource({.bits = data.bits, .isFloat = data.isFloat});

    alignas(float) uint8_t piece[16384];
    // Whole frames, so that none is split between two reads: 24 bit stereo has 6 bytes per frame,
    // which gives 2730 frames or 16380 bytes.
    const int32_t pieceFrames = int32_t{sizeof piece} / frameSize;
    for (int32_t position = 0, count; position < buffer.GetLength(); position += count) {
        count = std::min(pieceFrames, buffer.GetLength() - position);
        // A failure here leaves the buffer in its new shape with the pieces converted so far.
        if (stream.Read(piece, count * frameSize) < count * frameSize) {
            ThrowInvalidContents(missingReason);
        }
        if (prepare) {
            prepare(piece, count * frameSize, data.bits / 8);
        }
        ConvertFrames(buffer, position, piece, count, data.bits, data.isFloat);
    }
}
