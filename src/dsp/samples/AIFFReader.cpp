/*
 * Walks through the chunks of an AIFF stream until it knows both the format and the place of the
 * samples, then goes back to the samples and hands them to LoadSampleData. PrepareSamples brings
 * their bytes into the form used elsewhere. The stream must be able to seek, and trouble on the
 * way ends in an exception.
 */
#include "core/containers/TaggedTable.h"
#include "dsp/samples/AudioFiles.h"
#include "dsp/samples/SampleConversion.h"
#include "dsp/samples/SampleReading.h"
#include "dsp/samples/YSampleBuffer.h"

#include <algorithm>
#include <cmath>

namespace {

[[noreturn]] void ThrowNotStandard() { ThrowInvalidContents("The stream is not an AIFF standard file."); }

// Takes the four bytes as they lie, unlike ReadNumber, to compare them with MakeTag.
int32_t ReadTag(YStream& stream)
{
    int32_t tag;
    if (!ReadValue(stream, tag)) {
        ThrowStreamReadError();
    }
    return tag;
}

// Highest byte first, as all numbers of the format.
template <typename T> T ReadNumber(YStream& stream)
{
    uint8_t bytes[sizeof(T)];
    if (!ReadValue(stream, bytes)) {
        ThrowStreamReadError();
    }
    uint64_t number = 0;
    for (const uint8_t byte : bytes) {
        // The bytes AC 44 give 44100 as an unsigned number. The cast to T restores the sign of
        // narrower signed types.
        number = number << 8 | byte;
    }
    return static_cast<T>(number);
}

// A float of 80 bits, rounded to a whole number.
double ReadSampleRate(YStream& stream)
{
    // The exponent is biased by 16383, and the mantissa has 63 bits below its leading one. For
    // 44100 the stored exponent is 16398, so the mantissa AC44 followed by 48 zero bits is scaled
    // by 2^-48.
    constexpr int kExponentOfLowestBit = 16383 + 63;
    const auto signAndExponent = ReadNumber<uint16_t>(stream);
    const auto mantissa = static_cast<double>(ReadNumber<uint64_t>(stream));
    const double size = std::ldexp(mantissa, (signAndExponent & 0x7FFF) - kExponentOfLowestBit);
    return std::floor((signAndExponent & 0x8000 ? -size : size) + 0.5);
}

void ReadCommonChunk(YStream& stream, YSampleData& data)
{
    data.channelCount = ReadNumber<int16_t>(stream);
    ReadNumber<uint32_t>(stream); // the frame count, which the size of the samples tells as well
    data.bits = ReadNumber<int16_t>(stream);
    data.sampleRate = ReadSampleRate(stream);
    if (!IsValidFormat(data.channelCount, data.sampleRate)) {
        ThrowNotStandard();
    }
}

// Samples of 8 bits are signed here, unlike everywhere else.
void PrepareSamples(void* bytes, int32_t byteCount, int32_t sampleSize)
{
    if (sampleSize == 1) {
        auto* const samples = static_cast<uint8_t*>(bytes);
        // Flipping the top bit shifts the range: -128 becomes 0 and 0 becomes 128.
        std::transform(samples, samples + byteCount, samples, [](uint8_t sample) { return sample ^ 0x80; });
    } else {
        SwapSampleBytes(bytes, byteCount, sampleSize);
    }
}

} // namespace

void LoadAIFF(YSampleBuffer& buffer, YStream& stream)
{
    buffer.Release();
    if (ReadTag(stream) != MakeTag("FORM")) {
        ThrowNotStandard();
    }
    ReadNumber<uint32_t>(stream); // the size of the file
    if (ReadTag(stream) != MakeTag("AIFF")) {
        ThrowNotStandard();
    }

    // The chunks may come in any order.
    constexpr int32_t kLeastCommonSize = 18;
    constexpr int32_t kSoundHeaderSize = 8;
    YSampleData data;
    int64_t soundStart = 0;
    while (data.channelCount == 0 || soundStart == 0) {
        const int32_t identifier = ReadTag(stream);
        const int64_t size = ReadNumber<uint32_t>(stream);
        const int64_t start = stream.GetPosition();
        if (identifier == MakeTag("COMM")) {
            // Two numbers of 2 bytes, one of 4 and the rate of 10 make 18.
            if (size < kLeastCommonSize) {
                ThrowNotStandard();
            }
            ReadCommonChunk(stream, data);
        } else if (identifier == MakeTag("SSND")) {
            // The samples start after the two header numbers and the offset given by the first. A
            // chunk of 1008 bytes with offset 0 holds 1000 bytes of samples.
            const int64_t headerSize = int64_t{kSoundHeaderSize} + ReadNumber<uint32_t>(stream);
            ReadNumber<uint32_t>(stream); // the size of the blocks that some hardware wanted
            soundStart = start + headerSize;
            data.size = std::max<int64_t>(size - headerSize, 0);
        }
        // Chunks are padded to an even size, so one of 5 bytes takes 6. Seeking from the chunk's
        // start works however much of it was read.
        stream.Seek(start + size + size % 2, YSeekOrigin::Start);
    }
    stream.Seek(soundStart, YSeekOrigin::Start);
    LoadSampleData(buffer, stream, data, "Could not load AIFF samples.", PrepareSamples);
}
