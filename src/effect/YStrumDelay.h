#pragma once

#include "core/containers/YArray.h"

#include <vector>

// Delays a voice, in step on all its channels. A new length stretches or squeezes the sound under way, as on
// a tape that changes its speed between two heads: this costs the same however long the delay is.
class YStrumDelay {
public:
    // Where the reading head stands: on a cell of the tape, or some way from it to the next.
    struct Head {
        uint32_t cell;
        float fraction;
    };

    void Reset(int32_t newChannelCount); // to silence, and the shortest delay of one sample
    void SetLength(int32_t newLength); // in samples
    void Clear(); // to silence

    // Moves the tape on and tells the way of the reading head. Then each channel is delayed along it.
    void Advance(Head* heads, int32_t count);
    void Delay(int32_t channel, const Head* heads, float* samples, int32_t count);

private:
    void Grow(int32_t newCellCount);
    uint32_t GetLastIndex() const { return static_cast<uint32_t>(times.GetCount()) - 1; }

    // Rings whose size is a power of two. Cells are counted on and on.
    std::vector<YArray<float>> channels;
    YArray<uint64_t> times; // when each cell was written, measured by the way between the heads
    uint32_t writtenCell = 0;
    uint32_t readCell = 0;
    int32_t length = 0;
    uint64_t step = 0; // of the time, with each sample
};
