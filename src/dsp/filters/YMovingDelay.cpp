/*
 * Delays blocks through a queue that holds `length` samples between calls, and more while a longer
 * delay waits for enough sound to fade over.
 */
#include "dsp/filters/YMovingDelay.h"

void YMovingDelay::Reset()
{
    queue.Clear();
    length = 0;
    isFresh = true;
}

void YMovingDelay::Prepare(int32_t newLength, int32_t longestBlock)
{
    if (isFresh) {
        ResetDelay(queue, newLength, longestBlock);
        length = newLength;
    } else {
        queue.Reserve(newLength + 2 * longestBlock);
    }
}

void YMovingDelay::Process(float* samples, int32_t count, int32_t newLength)
{
    if (length != newLength) {
        Prepare(newLength, count);
    }
    isFresh = false;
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
    // Leaves `newLength` samples. Going from 100 to 150 with blocks of 64, the first block finds
    // 100 held and returns; the second finds 164, fades and drops 78.
    queue.Drop(held - newLength + count);
}
