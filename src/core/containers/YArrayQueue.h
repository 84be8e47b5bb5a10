#pragma once

#include "core/containers/YArray.h"

// The first-in, first-out buffer through which the audio path changes block sizes. Its memory only grows, so
// that it allocates nothing once the sizes are known. For float and double.
template <typename Sample> class YArrayQueue {
public:
    int32_t GetLength() const { return length; }
    void Clear() { first = length = 0; }
    void Reserve(int32_t count); // what is queued at once without an allocation

    void Write(const Sample* samples, int32_t count);
    void WriteZeros(int32_t count);
    void Read(Sample* samples, int32_t count); // throws when fewer are queued

    const Sample* GetItems() const { return storage.GetItems() + first; } // all that are queued, in order
    void Drop(int32_t count); // the first ones; there must be as many

    // Stretches or squeezes the queued samples to a new length of at least 1 by linear interpolation. False
    // when it has that length already.
    bool Resample(int32_t newLength);

private:
    Sample* Append(int32_t count);
    void MoveToFront();

    YArray<Sample> storage;
    int32_t first = 0;
    int32_t length = 0;
};
