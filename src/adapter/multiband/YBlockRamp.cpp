#include "adapter/multiband/YBlockRamp.h"

#include "dsp/VectorRoutines.h"

#include <algorithm>

void ApplyGain(float* samples, int32_t count, YBlockRamp gain)
{
    RampGain(samples, samples, count, gain.start, gain.step);
}

void ApplyPanorama(float* left, float* right, int32_t count, YBlockRamp position)
{
    if (position.IsSteadyAt(0)) {
        return;
    }
    if (position.step == 0) {
        const float toLeft = std::max(-position.start, 0.0f);
        const float toRight = std::max(position.start, 0.0f);
        StereoMatrixSSE(left, right, left, right, count, 1 - toRight, toLeft, toRight, 1 - toLeft);
        return;
    }
    for (int32_t i = 0; i < count; ++i) {
        const float now = position.start + static_cast<float>(i) * position.step;
        const float toLeft = std::max(-now, 0.0f);
        const float toRight = std::max(now, 0.0f);
        const float l = left[i], r = right[i];
        left[i] = (1 - toRight) * l + toLeft * r;
        right[i] = toRight * l + (1 - toLeft) * r;
    }
}

void MixWithDry(float* processed, const float* dry, int32_t count, YBlockRamp wet)
{
    if (wet.IsSteadyAt(1)) {
        return;
    }
    if (wet.step == 0) {
        MixSSE(processed, processed, wet.start, dry, 1 - wet.start, count);
        return;
    }
    for (int32_t i = 0; i < count; ++i) {
        const float now = wet.start + static_cast<float>(i) * wet.step;
        processed[i] = now * processed[i] + (1 - now) * dry[i];
    }
}
