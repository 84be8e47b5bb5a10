#pragma once

#include "core/YArray.h"

// The first-in, first-out buffer through which the audio path changes block sizes, or a delay line of fixed
// length. Its memory only grows, so that it allocates nothing once the sizes are known. For float and double.
template <typename Sample> class YArrayQueue {
public:
    int32_t GetLength() const { return length; }
    void Clear() { length = position = 0; }

    void Write(const Sample* samples, int32_t count);
    void WriteZeros(int32_t count);
    void Read(Sample* samples, int32_t count); // throws when fewer are queued

    // Stretches or squeezes the queued samples to a new length of at least 1 by linear interpolation. False
    // when it has that length already.
    bool Resample(int32_t newLength);

    // One step of a delay line: puts a sample in and takes out the one that went in `length` steps before.
    Sample Exchange(Sample sample)
    {
        std::swap(sample, storage[position]);
        position = position + 1 < length ? position + 1 : 0;
        return sample;
    }

private:
    Sample* Append(int32_t count);
    void Linearize();

    YArray<Sample> storage;
    int32_t length = 0;
    int32_t position = 0; // of the oldest sample; above 0 in delay lines alone
};
