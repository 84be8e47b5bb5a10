#pragma once

#include "core/containers/YArrayQueue.h"

#include <array>

// What a block filter keeps between calls: input until a block is complete, filtered output, and the end of
// the last block. A fresh stage puts out one block of silence first, which is its latency.
template <int32_t kBlockSize> struct ResamplingStage {
    ResamplingStage() { Reset(); }

    void Reset()
    {
        input.Clear();
        output.Clear();
        output.WriteZeros(kBlockSize);
        history.fill(0);
    }

    YArrayQueue<float> input;
    YArrayQueue<float> output;
    std::array<float, kBlockSize> history;
};

using ResamplingStage512 = ResamplingStage<512>;
using ResamplingStage2048 = ResamplingStage<2048>;
