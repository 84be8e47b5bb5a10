#pragma once

#include <cstdint>

// Turns the first `count` values of an array into `newCount` by linear interpolation; the ends keep their
// values. The array holds the larger of the two numbers. For float and double.
template <typename Value> void StretchInPlace(Value* values, int32_t count, int32_t newCount);
