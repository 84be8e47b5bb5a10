#include "dsp/filters/YMovingDelay.h"

#include <utility>

void YMovingDelay::Process(float* samples, int32_t count, int32_t newLength)
{
    if (std::exchange(isFresh, false)) {
        ResetDelay(queue, newLength, count);
        length = newLength;
    }
    if (length == 0 && newLength == 0) {
        queue.Clear();
        return;
    }
    queue.Write(samples, count);
    const int32_t held = queue.GetLength() - count;
    std::copy_n(queue.GetItems() + held - length, count, samples);
    if (held < newLength) {
        return;
    }
    if (length != newLength) {
        const float* const target = queue.GetItems() + held - newLength;
        for (int32_t i = 0; i < count; ++i) {
            samples[i] += (target[i] - samples[i]) * static_cast<float>(i + 1) / static_cast<float>(count);
        }
        length = newLength;
    }
    queue.Drop(held - newLength + count);
}
