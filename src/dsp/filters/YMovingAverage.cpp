/*
 * Keeps the last `length` values in a ring together with their sum, which Add corrects by the
 * difference between each new value and the oldest.
 */
#include "dsp/filters/YMovingAverage.h"

#include "ipp/ipp.h"

#include <numeric>

static int32_t ToWhole(double length) { return static_cast<int32_t>(std::max(1.0, length)); }

void YMovingAverage::Reserve(double longest)
{
    if (ToWhole(longest) > values.GetCount()) {
        values.SetCount(ToWhole(longest));
    }
}

void YMovingAverage::SetLength(double newLength, double mean)
{
    Reserve(newLength);
    length = ToWhole(newLength);
    const auto value = static_cast<float>(mean);
    ippsSet_32f(value, values.GetItems(), length);
    inverseLength = 1.0 / length;
    // Uses the float that the window holds, so that later subtractions take out just what went in.
    sum = static_cast<double>(value) * length;
    position = 0;
}

void YMovingAverage::Add(const float* newValues, int32_t count)
{
    // Summing a full window afresh also drops the rounding errors gathered so far.
    if (count >= length) {
        ippsCopy_32f(newValues + count - length, values.GetItems(), length);
        sum = std::accumulate(values.begin(), values.begin() + length, 0.0);
        position = 0;
        return;
    }
    for (int32_t i = 0; i < count; ++i) {
        float& oldest = values[position];
        sum += static_cast<double>(newValues[i]) - oldest;
        oldest = newValues[i];
        position = position + 1 < length ? position + 1 : 0;
    }
}
