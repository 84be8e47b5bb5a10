#pragma once

#include "values/ValueText.h"
#include "values/YValue.h"

#include <algorithm>

// The state that lies nearest to a normalised position. Without states, or for what is no number, it is 0.
inline int32_t GetStateAt(const YValue& value, double position)
{
    const int32_t last = value.GetStateCount() - 1;
    return last > 0 && position > 0 ? static_cast<int32_t>(RoundHalfUp(std::min(position, 1.0) * last)) : 0;
}

inline int32_t GetPresentState(const YValue& value) { return GetStateAt(value, value.GetNormalized()); }
