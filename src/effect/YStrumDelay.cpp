/*
 * Keeps the sound of a voice in one ring for each channel and reads it some samples behind. For
 * each run, Delay writes the samples of a channel to its ring and replaces them with the delayed
 * ones. The positions are shared, so they move only in Advance, called once after all channels
 * with the same count, at most kLongestRun. SetLength moves the head at once, lets it slide, or
 * leaves a jump for Advance to make. Reset comes first, as it makes the rings.
 */
#include "effect/YStrumDelay.h"

#include "effect/Fades.h"

#include <algorithm>
#include <utility>

// A whole run is written before it is read, and heads between two cells need one more.
static int32_t GetSizeFor(int32_t length) { return CapacityFor(length + 1 + YStrumDelay::kLongestRun); }

void YStrumDelay::Reset(int32_t newChannelCount, int32_t newFadeLength)
{
    channels.resize(static_cast<size_t>(newChannelCount));
    fadeLength = newFadeLength;
    size = 0;
    Start(1);
}

void YStrumDelay::Reserve(int32_t longestLength)
{
    for (YArray<float>& channel : channels) {
        channel.Reserve(GetSizeFor(longestLength));
    }
}

void YStrumDelay::Start(int32_t newLength)
{
    // With nothing held, MakeRoom has no old cells to move.
    held = 0;
    length = std::max(newLength, 1);
    MakeRoom();
    // Heads between two cells mix the first one with the one before it.
    for (YArray<float>& channel : channels) {
        channel[written & GetLastIndex()] = 0;
    }
    ++written;
    // The silent cell counts too: after Start(3), GetSilenceLeft gives 3 + 1 - 1 = 3, and the
    // fourth sample out is the first one in.
    held = 1;
    head = Head(length);
    isToJump = false;
    fadeLeft = 0;
}

void YStrumDelay::SetLength(int32_t newLength, Change change)
{
    newLength = std::max(newLength, 1);
    if (newLength == length) {
        return;
    }
    length = newLength;
    MakeRoom();
    if (GetSilenceLeft() > 0) {
        head = Head(length);
    } else if (change == Change::Jump) {
        // A change of either kind while the jump waits just moves its target, as Advance reads
        // `length` when it jumps.
        isToJump = true;
    } else if (!isToJump) {
        head.SlideTo(length);
    }
}

void YStrumDelay::MakeRoom()
{
    const int32_t newSize = GetSizeFor(length);
    // Never shrinks: a head that slides or fades out may still read further back than the new
    // length.
    if (newSize <= size) {
        return;
    }
    const uint32_t lastIndex = GetLastIndex();
    const uint32_t newLastIndex = static_cast<uint32_t>(newSize) - 1;
    held = std::min(held, size);
    for (YArray<float>& channel : channels) {
        channel.SetCount(newSize);
        // Cells keep their places or move to the new part.
        for (uint32_t cell = written - static_cast<uint32_t>(held); cell != written; ++cell) {
            // From size 8 to 16, cell 13 moves from index 5 to 13, while cell 19 stays at 3. No
            // old cell is overwritten before it is read.
            channel[cell & newLastIndex] = channel[cell & lastIndex];
        }
    }
    size = newSize;
}

void YStrumDelay::Delay(int32_t channel, float* samples, int32_t count)
{
    float* const cells = channels[channel].GetItems();
    const int32_t start = static_cast<int32_t>(written & GetLastIndex());
    const int32_t untilEnd = std::min(count, size - start);
    std::copy_n(samples, untilEnd, cells + start);
    std::copy(samples + untilEnd, samples + count, cells);

    const int32_t silence = std::min(GetSilenceLeft(), count);
    Read(cells, head, samples, count);
    // What was read here lies before this sound and may be left from an older one.
    std::fill_n(samples, silence, 0.0f);
    if (fadeLeft > 0) {
        float before[kLongestRun];
        const int32_t fading = std::min(fadeLeft, count);
        Read(cells, headBefore, before, fading);
        FadeOver(samples, before, fading, fadeLeft, fadeLength);
    }
}

void YStrumDelay::Read(const float* cells, const Head& from, float* target, int32_t count) const
{
    const uint32_t lastIndex = GetLastIndex();
    const int32_t sliding = std::min(from.stepsLeft, count);
    for (int32_t i = 0; i < sliding; ++i) {
        const double delay = from.delay + (i + 1) * from.step;
        const int32_t whole = static_cast<int32_t>(delay);
        const uint32_t cell = written + static_cast<uint32_t>(i - whole);
        const float sample = cells[cell & lastIndex];
        // A delay of 2.5 gives the middle between the cells 2 and 3 back.
        target[i] = sample + static_cast<float>(delay - whole) * (cells[(cell - 1) & lastIndex] - sample);
    }
    // A negative difference wraps around and still adds up right: written 1000 and delay 300 give
    // cell 700, which is index 188 in a ring of 512.
    const uint32_t first = written + static_cast<uint32_t>(sliding - from.lastDelay);
    const int32_t start = static_cast<int32_t>(first & lastIndex);
    const int32_t untilEnd = std::min(count - sliding, size - start);
    std::copy_n(cells + start, untilEnd, target + sliding);
    std::copy_n(cells, count - sliding - untilEnd, target + sliding + untilEnd);
}

void YStrumDelay::Advance(int32_t count)
{
    written += static_cast<uint32_t>(count);
    held = std::min(held + count, size);
    head.Advance(count);
    headBefore.Advance(count);
    fadeLeft = std::max(0, fadeLeft - count);
    // There is only one headBefore, so a jump waits until the last fade is over.
    if (isToJump && fadeLeft == 0 && held > length) {
        headBefore = std::exchange(head, Head(length));
        fadeLeft = fadeLength;
        isToJump = false;
    }
}

// As on a tape that changes its speed: all that is under way comes out faster or slower.
void YStrumDelay::Head::SlideTo(int32_t newDelay)
{
    // From 100 to 200, the delay grows by 0.5 over 200 samples, so the sound is read at half
    // speed. From 200 to 100 it shrinks by 1 over 100 samples, at double speed.
    step = (newDelay - delay) / newDelay;
    stepsLeft = lastDelay = newDelay;
}

void YStrumDelay::Head::Advance(int32_t count)
{
    if (stepsLeft > 0) {
        stepsLeft = std::max(0, stepsLeft - count);
        // Ends exactly on the whole delay, whatever the rounding of the steps, since Read then
        // copies cells without mixing.
        delay = stepsLeft > 0 ? delay + count * step : lastDelay;
    }
}
