#include "adapter/multiband/YGainMove.h"

#include "dsp/FadeShape.h"

#include <algorithm>

void YGainMove::Begin(double presentGain, int32_t newLength)
{
    gainBefore = presentGain;
    length = left = std::max(newLength, 1);
}

double YGainMove::Advance(double wantedGain, int32_t count)
{
    left = std::max(left - count, 0);
    if (gainBefore <= 0 || wantedGain <= 0) {
        return wantedGain;
    }
    // The new sound comes as overlapping frames add up. Reciprocals give either sound no more than its own
    // gain at its share.
    const double passed = 1 - static_cast<double>(left) / length;
    return 1 / std::lerp(1 / gainBefore, 1 / wantedGain, GetNewShare(passed));
}
