#pragma once

#include <cstdint>

// How many times as many samples a sound has as at 44.1 or 48 kHz: a power of two.
inline int32_t GetRateMultiple(double sampleRate)
{
    constexpr int32_t kHighest = 64; // 16 times 192000 Hz
    int32_t multiple = 1;
    while (multiple < kHighest && sampleRate > multiple * 48000.0) {
        multiple *= 2;
    }
    return multiple;
}
