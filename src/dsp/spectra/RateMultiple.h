#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>

// How many samples there are for each one at 44.1 or 48 kHz: a power of two.
inline int32_t GetRateMultiple(double sampleRate)
{
    constexpr double kLowestRate = 44100;
    constexpr double kHighest = 64; // 192 kHz, upsampled 16 times
    const double multiple = std::clamp(sampleRate / kLowestRate, 1.0, kHighest);
    return static_cast<int32_t>(std::bit_floor(static_cast<uint32_t>(multiple)));
}
