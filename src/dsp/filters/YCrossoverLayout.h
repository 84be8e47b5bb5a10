#pragma once

#include <array>
#include <cstdint>

inline constexpr int32_t kMaxBands = 6;
inline constexpr int32_t kMaxCrossovers = kMaxBands - 1;

// Where the bands of a crossover meet.
struct YCrossoverLayout {
    int32_t bandCount = 1;
    std::array<double, kMaxCrossovers> frequencies{}; // in Hz, rising, one fewer than the bands
    double sampleRate = 0;

    int32_t GetCrossoverCount() const { return bandCount - 1; }
    bool operator==(const YCrossoverLayout&) const = default;
};
