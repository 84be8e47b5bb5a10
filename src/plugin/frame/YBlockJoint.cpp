/*
 * Mixes the mirrored end of the previous block into the start of one that does not follow from it,
 * then keeps the end of the result.
 */
#include "plugin/frame/YBlockJoint.h"

#include <algorithm>

void YBlockJoint::Join(float* samples, int32_t count, bool follows)
{
    const int32_t fading = follows ? 0 : std::min(count, lastCount);
    for (int32_t i = 0; i < fading; ++i) {
        // With a fading of 3 the shares are 3/4, 2/4 and 1/4.
        const float share = static_cast<float>(fading - i) / static_cast<float>(fading + 1);
        samples[i] += share * (last[i] - samples[i]);
    }
    lastCount = std::min(count, kLength);
    std::reverse_copy(samples + count - lastCount, samples + count, last);
}
