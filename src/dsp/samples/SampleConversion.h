#pragma once

#include <cstdint>

class YSampleBuffer;

// Interleaved samples as files hold them, lowest byte first: 8 bits unsigned, 16, 24 or 32 bits signed, or
// floats of 32 bits. Any other depth throws "Invalid source bitrate." before anything changes.

// Gives the buffer the channels and as many frames as the bytes hold whole.
void ConvertSamplesToFloat(YSampleBuffer& buffer, const void* bytes, int32_t byteCount, int32_t bits,
    int32_t channelCount, bool isFloat);

// The same in pieces, into a buffer that has its final shape.
int32_t GetFrameSize(int32_t bits, int32_t channelCount);
void ConvertFrames(YSampleBuffer& buffer, int32_t position, const void* frames, int32_t frameCount,
    int32_t bits, bool isFloat);

// Turns the bytes of each whole sample of 2, 3 or 4 bytes around; other sizes stay.
void SwapSampleBytes(void* bytes, int32_t byteCount, int32_t sampleSize);
