#pragma once

#include "dsp/samples/YSampleBuffer.h"
#include "io/streams/YMemoryStream.h"
#include "tests/TextPrinting.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string>

enum class YByteOrder { LowestFirst, HighestFirst };

// The lowest bytes of a number.
inline std::string Number(int64_t number, int size, YByteOrder order = YByteOrder::LowestFirst)
{
    std::string bytes;
    for (int i = 0; i < size; ++i) {
        const int place = order == YByteOrder::LowestFirst ? i : size - 1 - i;
        bytes += static_cast<char>(number >> 8 * place);
    }
    return bytes;
}

// What the sample files of the tests hold: another sine in each channel, the first one the loudest.
inline double GetLevel(int channel, int frame)
{
    return std::sin(0.05 * (channel + 1) * frame) / (channel + 1);
}

inline int64_t GetWholeLevel(int channel, int frame, int bits)
{
    return std::llround(GetLevel(channel, frame) * ((int64_t{1} << (bits - 1)) - 1));
}

inline void ExpectLevels(const YSampleBuffer& buffer, int channelCount, int length, int bits)
{
    ASSERT_EQ(buffer.GetChannelCount(), channelCount);
    ASSERT_EQ(buffer.GetLength(), length);
    EXPECT_EQ(buffer.GetSource().bits, bits);
    const double tolerance = std::ldexp(3.0, -std::min(bits, 24));
    for (int channel = 0; channel < channelCount; ++channel) {
        for (int frame = 0; frame < length; ++frame) {
            ASSERT_NEAR(buffer.GetChannel(channel)[frame], GetLevel(channel, frame), tolerance)
                << "channel " << channel << ", frame " << frame;
        }
    }
}

using YStreamReader = void (*)(YSampleBuffer& buffer, YStream& stream);

inline void Load(YStreamReader reader, YSampleBuffer& buffer, const std::string& file)
{
    YMemoryStream stream;
    stream.Attach(file.data(), static_cast<int32_t>(file.size()));
    reader(buffer, stream);
}

// The message that a file ends in. A reader gives the buffer its memory only once it knows that the samples
// are there.
inline std::string FailureOf(YStreamReader reader, const std::string& file)
{
    YSampleBuffer buffer;
    buffer.Resize(1, 1);
    const std::string message = MessageOf([&] { Load(reader, buffer, file); });
    EXPECT_EQ(buffer.GetChannel(0), nullptr) << message;
    return message;
}
