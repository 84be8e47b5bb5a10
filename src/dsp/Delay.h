#pragma once

#include "core/YArray.h"

namespace YAudioFilters {

// Gives back each sample `length` samples later. For float and double.
template <typename Sample> class Delay {
public:
    int32_t GetLength() const { return length; }

    // At least 1. What the line holds is stretched to the new length. False when that is the length already.
    bool SetLength(int32_t newLength);

    void Clear();

    // The arrays may be the same.
    void Process(const Sample* input, Sample* output, int32_t count);

    Sample Process(Sample input)
    {
        std::swap(input, ring[position]);
        position = position + 1 < length ? position + 1 : 0;
        return input;
    }

private:
    YArray<Sample> ring;
    int32_t length = 0;
    int32_t position = 0; // of the oldest sample
};

} // namespace YAudioFilters
