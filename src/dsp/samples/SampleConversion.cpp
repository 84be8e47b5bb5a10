/*
 * Turns interleaved samples of 8, 16, 24 or 32 bits into the separate float channels of a buffer.
 * ConvertSamplesToFloat does a whole block at once, while ConvertFrames fills a part of a buffer
 * that already has its shape. Both end in a loop over each channel, except for mono data of 16 or
 * 32 bit integers, which goes to vector routines. GetFrameSize is the one place that refuses a
 * depth, so it has to run before ConvertFrames.
 */
#include "dsp/samples/SampleConversion.h"

#include "core/YException.h"
#include "dsp/VectorRoutines.h"
#include "dsp/samples/YSampleBuffer.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr float kGain8 = 0.007874016f; // 1 / 127
constexpr float kGain16 = 3.0518509e-5f; // 1 / 32767
constexpr float kGain24 = 1.1920930e-7f; // 1 / 8388607
constexpr float kGain32 = 4.6566134e-10f; // the next above 2^-31
constexpr double kGain32Interleaved = 4.656613150633165e-10;

// Copies the bytes because a sample may lie at any address; reading through a cast pointer would
// need alignment.
template <typename T> T Load(const uint8_t* bytes)
{
    T value;
    std::memcpy(&value, bytes, sizeof(T));
    return value;
}

// Byte 127 becomes zero, 0 becomes about -1 and 255 about 1.008.
float From8Bits(const uint8_t* sample) { return static_cast<float>(*sample - 127) * kGain8; }

float From16Bits(const uint8_t* sample) { return Load<int16_t>(sample) * kGain16; }

float From24Bits(const uint8_t* sample)
{
    // The top byte carries the sign and the lower two are unsigned: FF FF FF gives 65535 | -65536
    // = -1.
    const int32_t value = Load<uint16_t>(sample) | static_cast<int8_t>(sample[2]) * 0x10000;
    return static_cast<float>(value) * kGain24;
}

float From32Bits(const uint8_t* sample)
{
    // Multiplied as double and rounded once at the end, since a float cannot hold all 32 bits.
    return static_cast<float>(Load<int32_t>(sample) * kGain32Interleaved);
}

template <float (*Convert)(const uint8_t*)>
void ConvertChannels(
    YSampleBuffer& buffer, int32_t position, const uint8_t* frames, int32_t frameCount, int32_t sampleSize)
{
    const int32_t channelCount = buffer.GetChannelCount();
    for (int32_t channel = 0; frameCount > 0 && channel < channelCount; ++channel) {
        // In 16 bit stereo the second channel starts at byte 2 and goes on in steps of 4.
        const uint8_t* sample = frames + channel * sampleSize;
        float* const target = buffer.GetChannel(channel) + position;
        for (int32_t i = 0; i < frameCount; ++i, sample += channelCount * sampleSize) {
            target[i] = Convert(sample);
        }
    }
}

template <int32_t kSize> void ReverseEach(uint8_t* samples, int32_t byteCount)
{
    // An incomplete sample at the end stays as it is: of 7 bytes in samples of 3, the last one is
    // not touched.
    for (int32_t i = 0; i <= byteCount - kSize; i += kSize) {
        std::reverse(samples + i, samples + i + kSize);
    }
}

} // namespace

void ConvertSamplesToFloat(YSampleBuffer& buffer, const void* bytes, int32_t byteCount, int32_t bits,
    int32_t channelCount, bool isFloat)
{
    // The division drops an incomplete last frame, so 10 bytes of 16 bit stereo give 2 frames. The
    // channel count must not be 0.
    const int32_t frameCount = byteCount / GetFrameSize(bits, channelCount);
    buffer.Resize(channelCount, frameCount);
    ConvertFrames(buffer, 0, bytes, frameCount, bits, isFloat);
}

int32_t GetFrameSize(int32_t bits, int32_t channelCount)
{
    if (bits != 8 && bits != 16 && bits != 24 && bits != 32) {
        throw YException("Invalid source bitrate.");
    }
    return bits / 8 * channelCount;
}

// Takes the channel count from the buffer and checks no range: position + frameCount must not
// exceed its length. The isFloat flag matters for 32 bits alone, and any depth not tested below is
// read as 32 bits.
void ConvertFrames(YSampleBuffer& buffer, int32_t position, const void* frames, int32_t frameCount,
    int32_t bits, bool isFloat)
{
    const auto* const bytes = static_cast<const uint8_t*>(frames);
    float* const first = buffer.GetChannel(0) + position;
    const bool isMono = buffer.GetChannelCount() == 1;
    if (bits == 8) {
        ConvertChannels<From8Bits>(buffer, position, bytes, frameCount, 1);
    } else if (bits == 16 && isMono) {
        Int16ToFloatSSE(first, static_cast<const int16_t*>(frames), frameCount, kGain16);
    } else if (bits == 16) {
        ConvertChannels<From16Bits>(buffer, position, bytes, frameCount, 2);
    } else if (bits == 24) {
        ConvertChannels<From24Bits>(buffer, position, bytes, frameCount, 3);
    } else if (isFloat) {
        ConvertChannels<Load<float>>(buffer, position, bytes, frameCount, 4);
    } else if (isMono) {
        Int32ToFloatSSE(first, static_cast<const int32_t*>(frames), frameCount, kGain32);
    } else {
        ConvertChannels<From32Bits>(buffer, position, bytes, frameCount, 4);
    }
}

void SwapSampleBytes(void* bytes, int32_t byteCount, int32_t sampleSize)
{
    auto* const samples = static_cast<uint8_t*>(bytes);
    switch (sampleSize) {
    case 2: ReverseEach<2>(samples, byteCount); break;
    case 3: ReverseEach<3>(samples, byteCount); break;
    case 4: ReverseEach<4>(samples, byteCount); break;
    }
}
