/*
 * Applies a gain, a panorama or a mix to samples in place, with a value that may move along the
 * block. ApplyPanorama and MixWith treat steady values as a whole, and work out the value for each
 * sample only while it moves.
 */
#include "adapter/multiband/YBlockRamp.h"

#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"

#include <algorithm>

void ApplyGain(float* samples, int32_t count, YBlockRamp gain)
{
    if (gain.IsSteadyAt(0)) {
        // A product with 0 would leave NaN where a sample is NaN or infinite.
        ippsZero_32f(samples, count); // whatever they are
    } else {
        RampGain(samples, samples, count, gain.start, gain.step);
    }
}

void ApplyPanorama(float* left, float* right, int32_t count, YBlockRamp position)
{
    if (position.IsSteadyAt(0)) {
        return;
    }
    if (position.step == 0) {
        const float toLeft = std::max(-position.start, 0.0f);
        const float toRight = std::max(position.start, 0.0f);
        // At 0.25 the left channel becomes 0.75 * l, and the right one 0.25 * l + r.
        StereoMatrixSSE(left, right, left, right, count, 1 - toRight, toLeft, toRight, 1 - toLeft);
        return;
    }
    for (int32_t i = 0; i < count; ++i) {
        const float now = position.start + static_cast<float>(i) * position.step;
        const float toLeft = std::max(-now, 0.0f);
        const float toRight = std::max(now, 0.0f);
        // Both are read before either is written, since each result needs the two of them.
        const float l = left[i], r = right[i];
        left[i] = (1 - toRight) * l + toLeft * r;
        right[i] = toRight * l + (1 - toLeft) * r;
    }
}

void MixWith(float* samples, const float* others, int32_t count, YBlockRamp share)
{
    if (share.IsSteadyAt(1)) {
        return;
    }
    if (share.IsSteadyAt(0)) {
        ippsCopy_32f(others, samples, count);
        return;
    }
    if (share.step == 0) {
        MixSSE(samples, samples, share.start, others, 1 - share.start, count);
        return;
    }
    for (int32_t i = 0; i < count; ++i) {
        const float now = share.start + static_cast<float>(i) * share.step;
        samples[i] = now * samples[i] + (1 - now) * others[i];
    }
}
