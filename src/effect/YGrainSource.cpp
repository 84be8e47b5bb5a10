/*
 * Plays a recording at a voice's speed by mixing two reading places while a fade moves between
 * them, and works out without a loop how many steps a position may take before it leaves its
 * range.
 */
#include "effect/YGrainSource.h"

#include <algorithm>
#include <cmath>

void YGrainSource::ReadHeads(const Heads& heads, float* target, int32_t count)
{
    double position = heads.position;
    float fade = static_cast<float>(heads.fade);
    const float fadeStep = static_cast<float>(heads.fadeStep);
    for (int32_t i = 0; i < count; ++i) {
        const int32_t index = static_cast<int32_t>(position);
        const float fraction = static_cast<float>(position - index);
        const float* const first = heads.first + index;
        const float* const second = heads.second + (index + heads.distance);
        const float before = second[0] + fade * (first[0] - second[0]);
        const float after = second[1] + fade * (first[1] - second[1]);
        target[i] = before + fraction * (after - before);
        position += heads.speed;
        fade += fadeStep;
    }
}

int32_t YGrainSource::CountSteps(double position, double step, double low, double high, int32_t most)
{
    double steps = most;
    if (step > 0) {
        // From 3 by 2 with `high` 8, ceil(5 / 2) = 3 steps lead to 9.
        steps = std::ceil((high - position) / step);
    } else if (step < 0) {
        // `low` still belongs to the range: from 4 by -2 with `low` 0, 2 + 1 steps lead to -2.
        steps = std::floor((low - position) / step) + 1;
    }
    return static_cast<int32_t>(std::clamp<double>(steps, 1, most));
}
