#pragma once

#include "core/containers/YArrayQueue.h"

#include <vector>

// What a block filter keeps between calls: input until a block is complete, filtered output, and the end of
// the last block. A fresh stage puts out one block of silence first, which is its latency.
template <int32_t kBlockSize> struct ResamplingStage {
    ResamplingStage() { Reset(); }

    // The scale is that of the blocks. With a head start, each of them is complete that many samples earlier
    // than without, which changes nothing else.
    void Reset(int32_t scale = 1, int32_t headStart = 0)
    {
        const int32_t blockSize = scale * kBlockSize;
        input.Clear();
        input.WriteZeros(headStart);
        output.Clear();
        output.WriteZeros(blockSize - headStart);
        history.assign(blockSize, 0);
        early.clear();
        early.reserve(blockSize);
    }

    YArrayQueue<float> input;
    YArrayQueue<float> output;
    std::vector<float> history;
    std::vector<float> early; // what the next history gets from a block that was filtered in two parts
};

using ResamplingStage512 = ResamplingStage<512>;
using ResamplingStage2048 = ResamplingStage<2048>;
