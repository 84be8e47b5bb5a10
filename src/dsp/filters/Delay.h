#pragma once

#include "core/containers/YArrayQueue.h"

namespace YAudioFilters {

// A delay line is a queue that always holds as many samples as it delays: ResetDelay sets its length,
// DelayThroughQueue takes it on.
template <typename Sample> using Delay = YArrayQueue<Sample>;

} // namespace YAudioFilters

// The arrays may be the same. An empty queue delays nothing.
void DelayThroughQueue(YArrayQueue<float>& queue, float* output, const float* input, int32_t count);

// Makes the queue delay by `length` samples, silent ones at first, and ready for blocks up to the given
// length.
void ResetDelay(YArrayQueue<float>& queue, int32_t length, int32_t longestBlock);
