#pragma once

#include "core/containers/YArrayQueue.h"

#include <vector>

// What a block filter keeps between calls: input until a block is complete, filtered output, and the end of
// the last block. A fresh stage puts out one block of silence first, which is its latency.
template <int32_t kBlockSize> struct ResamplingStage {
    ResamplingStage() { Reset(); }

    void Reset(int32_t scale = 1) // of the blocks
    {
        const int32_t blockSize = scale * kBlockSize;
        input.Clear();
        output.Clear();
        output.WriteZeros(blockSize);
        history.assign(blockSize, 0);
    }

    YArrayQueue<float> input;
    YArrayQueue<float> output;
    std::vector<float> history;
};

using ResamplingStage512 = ResamplingStage<512>;
using ResamplingStage2048 = ResamplingStage<2048>;
