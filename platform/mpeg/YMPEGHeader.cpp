/*
 * Decodes the first four bytes of an audio frame by bit fields and table lookups. It only peeks,
 * so whoever reads the source next still gets the header.
 */
#include "mpeg/YMPEGHeader.h"

#include "mpeg/YMPEGSource.h"

namespace {

constexpr int kSamplingFrequencies[2][3] = {{44100, 48000, 32000}, {22050, 24000, 16000}};

// Kilobits per second by version, layer and index. Index 0 is free format, index 15 is not valid.
constexpr int kBitRates[2][3][15] = {
    {
        {0, 32, 64, 96, 128, 160, 192, 224, 256, 288, 320, 352, 384, 416, 448},
        {0, 32, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320, 384},
        {0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320},
    },
    {
        {0, 32, 48, 56, 64, 80, 96, 112, 128, 144, 160, 176, 192, 224, 256},
        {0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160},
        {0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160},
    },
};

} // namespace

std::optional<YMPEGHeader> ProbeMPEGHeader(YMPEGSource& source)
{
    unsigned char bytes[4];
    if (source.Peek(bytes, 4) < 4 || bytes[0] != 0xFF || bytes[1] < 0xF0) {
        return std::nullopt;
    }
    const int version = bytes[1] & 8 ? 1 : 2;
    const int layer = 4 - (bytes[1] >> 1 & 3);
    const int bitRateIndex = bytes[2] >> 4;
    const int frequencyIndex = bytes[2] >> 2 & 3;
    const int mode = bytes[3] >> 6;
    // This has to come before the lookups: layer 4, bit rate index 15 and frequency index 3 lie
    // outside the tables.
    if (layer == 4 || bitRateIndex == 0 || bitRateIndex == 15 || frequencyIndex == 3) {
        return std::nullopt;
    }
    return YMPEGHeader{
        .version = version,
        .layer = layer,
        .samplingFrequency = kSamplingFrequencies[version - 1][frequencyIndex],
        .isStereo = mode != 3,
        .bitRate = kBitRates[version - 1][layer - 1][bitRateIndex] * 1000,
    };
}
