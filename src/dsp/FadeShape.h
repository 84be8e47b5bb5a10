#pragma once

#include <cmath>
#include <numbers>

// How much of the new there is in a fade of which the given part has passed, from 0 to 1. It has no corners.
inline double GetNewShare(double passed)
{
    return passed - std::sin(2 * std::numbers::pi * passed) / (2 * std::numbers::pi);
}
