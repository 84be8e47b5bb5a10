#pragma once

#include <cstdint>

// Long enough not to click, and too short to be heard as a fade.
inline constexpr double kFadeSeconds = 0.005;

// Leads from the sound before to the one in the target. The fade takes `length` samples, the last `left` of
// which are still to come.
inline void FadeOver(float* target, const float* before, int32_t count, int32_t left, int32_t length)
{
    for (int32_t i = 0; i < count; ++i) {
        target[i] += static_cast<float>(left - i) / static_cast<float>(length) * (before[i] - target[i]);
    }
}
