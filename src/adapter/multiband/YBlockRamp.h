#pragma once

#include <cstdint>

// A value that moves in a line from one end of a block to the other.
struct YBlockRamp {
    YBlockRamp(double from, double to, int32_t count)
        : start(static_cast<float>(from))
        , step(static_cast<float>((to - from) / count))
    {
    }

    bool IsSteadyAt(float value) const { return step == 0 && start == value; }

    float start;
    float step; // for each sample
};

void ApplyGain(float* samples, int32_t count, YBlockRamp gain);

// From -1, where all of the right channel is added to the left one, to 1, where it is the other way round.
void ApplyPanorama(float* left, float* right, int32_t count, YBlockRamp position);

// Leaves the given share of the samples, and fills up with others.
void MixWith(float* samples, const float* others, int32_t count, YBlockRamp share);
