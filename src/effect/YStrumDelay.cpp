#include "effect/YStrumDelay.h"

#include <algorithm>
#include <span>
#include <type_traits>

// What the time grows by while a cell moves from the writing head to the reading one. Times wrap around.
static constexpr uint64_t kWay = uint64_t{1} << 62;

void YStrumDelay::Reset(int32_t newChannelCount)
{
    channels.assign(newChannelCount, {});
    for (YArray<float>& channel : channels) {
        channel.Add(0);
    }
    times.Clear();
    times.Add(0);
    writtenCell = readCell = 0;
    length = 0;
    SetLength(1);
}

// The reading head waits on the first cell until the new sound comes.
void YStrumDelay::Clear()
{
    writtenCell = readCell = 0;
    times[0] = 0;
    for (YArray<float>& channel : channels) {
        channel[0] = 0;
    }
}

void YStrumDelay::SetLength(int32_t newLength)
{
    newLength = std::max(newLength, 1);
    if (newLength == length) {
        return;
    }
    length = newLength;
    step = kWay / static_cast<uint64_t>(length);
    const int32_t cellCount = CapacityFor(length + 2);
    if (cellCount > times.GetCount()) {
        Grow(cellCount);
    }
}

// Takes over what is still to be read. The rest stays untouched: clearing long delays would hold up the
// sound.
void YStrumDelay::Grow(int32_t newCellCount)
{
    const uint32_t lastIndex = GetLastIndex();
    const uint32_t newLastIndex = static_cast<uint32_t>(newCellCount) - 1;
    const auto grow = [&](auto& ring) {
        std::remove_reference_t<decltype(ring)> grown;
        grown.SetCount(newCellCount);
        for (uint32_t cell = readCell; cell != writtenCell + 1; ++cell) {
            grown[cell & newLastIndex] = ring[cell & lastIndex];
        }
        ring.Swap(grown);
    };
    for (YArray<float>& channel : channels) {
        grow(channel);
    }
    grow(times);
}

void YStrumDelay::Advance(Head* heads, int32_t count)
{
    const uint32_t lastIndex = GetLastIndex();
    uint64_t time = times[writtenCell & lastIndex];
    for (Head& head : std::span(heads, static_cast<size_t>(count))) {
        time += step;
        times[++writtenCell & lastIndex] = time;

        const uint64_t readTime = time - kWay;
        const auto getWayFrom = [&](uint32_t cell) {
            return static_cast<int64_t>(readTime - times[cell & lastIndex]);
        };
        int64_t wayToNext = getWayFrom(readCell + 1);
        while (wayToNext >= 0) {
            wayToNext = getWayFrom(++readCell + 1);
        }
        // After the delay became longer, the head may have to wait on its cell.
        const int64_t way = std::max<int64_t>(getWayFrom(readCell), 0);
        head = {readCell & lastIndex, static_cast<float>(way) / static_cast<float>(way - wayToNext)};
    }
}

void YStrumDelay::Delay(int32_t channel, const Head* heads, float* samples, int32_t count)
{
    float* const cells = channels[channel].GetItems();
    const uint32_t lastIndex = GetLastIndex();
    uint32_t cell = writtenCell - static_cast<uint32_t>(count);
    for (int32_t i = 0; i < count; ++i) {
        cells[++cell & lastIndex] = samples[i];
        const Head& head = heads[i];
        samples[i] =
            cells[head.cell] * (1 - head.fraction) + cells[(head.cell + 1) & lastIndex] * head.fraction;
    }
}
