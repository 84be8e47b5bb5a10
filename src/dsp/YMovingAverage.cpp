/*
 * Averages by keeping the running sum of the last `length` values in a ring, so that a new value
 * costs one addition and one subtraction whatever the length.
 */
#include "dsp/YMovingAverage.h"

#include "ipp/ipp.h"

#include <numeric>

void YMovingAverage::SetLength(double newLength)
{
    length = static_cast<int32_t>(std::max(1.0, newLength));
    if (length > values.GetCount()) {
        values.SetCount(length);
    }
    ippsZero_32f(values.GetItems(), length);
    inverseLength = 1.0 / length;
    sum = 0;
    position = 0;
}

void YMovingAverage::Add(const float* newValues, int32_t count)
{
    if (count >= length) {
        // Older values would drop out anyway. The copy lies oldest first, so the next replacement
        // starts at 0.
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
