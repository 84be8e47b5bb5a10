/*
 * Delays sound by a queue whose length is the delay: each block writes as many samples as it
 * reads, so the length stays.
 */
#include "dsp/filters/Delay.h"

void DelayThroughQueue(YArrayQueue<float>& queue, float* output, const float* input, int32_t count)
{
    if (queue.GetLength() > 0) {
        // Written before reading, so input and output may be the same memory.
        queue.Write(input, count);
        queue.Read(output, count);
    } else if (output != input) {
        std::copy_n(input, count, output);
    }
}

void ResetDelay(YArrayQueue<float>& queue, int32_t length, int32_t longestBlock)
{
    queue.Clear();
    if (length > 0) {
        // Grows the queue once to its fullest, a delay plus one block.
        queue.WriteZeros(length + longestBlock); // its memory stays
        queue.Clear();
        queue.WriteZeros(length);
    }
}
