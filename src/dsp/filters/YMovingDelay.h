#pragma once

#include "dsp/filters/Delay.h"

// A delay that may get another length while it plays. Until it holds sound enough for a longer one it goes on
// with the old length, and then fades over within a block.
class YMovingDelay {
public:
    void Reset(); // forgets the sound
    void Prepare(int32_t newLength, int32_t longestBlock); // so that no block has to allocate

    // Without any length it neither keeps nor copies anything.
    void Process(float* samples, int32_t count, int32_t newLength);

private:
    YArrayQueue<float> queue; // longer than the delay while it gathers sound
    int32_t length = 0;
    bool isFresh = true;
};
