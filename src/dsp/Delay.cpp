/*
 * Passes samples through a queue whose backlog is the delay; an empty queue means a plain copy.
 */
#include "dsp/Delay.h"

void DelayThroughQueue(YArrayQueue<float>& queue, float* output, const float* input, int32_t count)
{
    if (queue.GetLength() > 0) {
        queue.Write(input, count);
        queue.Read(output, count);
    } else if (output != input) {
        std::copy_n(input, count, output);
    }
}
