#include "core/StretchInPlace.h"

#include <algorithm>

template <typename Value> void StretchInPlace(Value* values, int32_t count, int32_t newCount)
{
    if (newCount < 2 || count == newCount || count <= 0) {
        return;
    }
    if (count == 1) {
        std::fill(values + 1, values + newCount, values[0]);
        return;
    }
    const double step = (count - 1.0) / (newCount - 1.0);
    const auto interpolate = [&](int32_t index) {
        const double place = index * step;
        const int32_t before = static_cast<int32_t>(place);
        const double fraction = place - before;
        values[index] = static_cast<Value>((1 - fraction) * values[before] + fraction * values[before + 1]);
    };
    // Each order reads every old value before a new one takes its place.
    const Value last = values[count - 1];
    if (count > newCount) {
        for (int32_t i = 1; i < newCount - 1; ++i) {
            interpolate(i);
        }
        values[newCount - 1] = last;
    } else {
        values[newCount - 1] = last;
        for (int32_t i = newCount - 2; i > 0; --i) {
            interpolate(i);
        }
    }
}

template void StretchInPlace(float*, int32_t, int32_t);
template void StretchInPlace(double*, int32_t, int32_t);
