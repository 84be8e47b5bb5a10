#pragma once

#include "core/YStream.h"

class YSampleBuffer;

// What the readers of sample files share. They believe no size of a file before they allocate.

// False when the stream ends within the value.
template <typename T> bool ReadValue(YStream& stream, T& value)
{
    return stream.Read(&value, sizeof(T)) == int32_t{sizeof(T)};
}

bool HoldsBytes(YStream& stream, int64_t count); // from its position on

bool IsValidFormat(int32_t channelCount, double sampleRate);

// Twelve minutes in stereo: whatever is longer would hold up all editors and fill the memory.
inline constexpr int64_t kMostSamples = 1 << 26;
void RefuseTooLong(int64_t frameCount, int32_t channelCount);

// Interleaved samples at the position of a stream.
struct YSampleData {
    int32_t channelCount = 0;
    double sampleRate = 0;
    int32_t bits = 0;
    bool isFloat = false;
    int64_t size = 0; // in bytes; an incomplete last frame does not count
};

// Throws the given reason when the stream holds less. A format with samples of its own kind brings the
// routine that turns them into what ConvertSamplesToFloat takes.
void LoadSampleData(YSampleBuffer& buffer, YStream& stream, const YSampleData& data,
    const char* missingReason, void (*prepare)(void* bytes, int32_t byteCount, int32_t sampleSize) = nullptr);
