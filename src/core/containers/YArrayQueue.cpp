#include "core/containers/YArrayQueue.h"

#include "core/StretchInPlace.h"
#include "core/text/Translation.h"

template <typename Sample> void YArrayQueue<Sample>::Reserve(int32_t count)
{
    if (storage.GetCount() < count) {
        storage.SetCount(count);
    }
}

template <typename Sample> void YArrayQueue<Sample>::Write(const Sample* samples, int32_t count)
{
    std::copy_n(samples, count, Append(count));
}

template <typename Sample> void YArrayQueue<Sample>::WriteZeros(int32_t count)
{
    std::fill_n(Append(count), count, Sample(0));
}

template <typename Sample> void YArrayQueue<Sample>::Read(Sample* samples, int32_t count)
{
    if (length < count) {
        throw TranslatedError(YErrorKind::General, "Not enough data in the queue.");
    }
    std::copy_n(GetItems(), count, samples);
    Drop(count);
}

template <typename Sample> void YArrayQueue<Sample>::Drop(int32_t count)
{
    first += count;
    length -= count;
}

template <typename Sample> bool YArrayQueue<Sample>::Resample(int32_t newLength)
{
    // Memory of this size is worth giving back.
    constexpr int32_t kLargeLength = 1'250'000;

    newLength = std::max(newLength, 1);
    if (newLength == length) {
        return false;
    }
    MoveToFront();
    if (storage.GetCount() < newLength) {
        storage.SetCount(newLength);
    }
    if (length == 0) {
        std::fill_n(storage.GetItems(), newLength, Sample(0));
    } else {
        StretchInPlace(storage.GetItems(), length, newLength);
    }
    if (newLength < length && newLength >= kLargeLength) {
        storage.SetCount(newLength);
    }
    length = newLength;
    return true;
}

// Makes room behind the queued samples and counts it as queued.
template <typename Sample> Sample* YArrayQueue<Sample>::Append(int32_t count)
{
    if (storage.GetCount() < first + length + count) {
        MoveToFront();
        if (storage.GetCount() < length + count) {
            storage.SetCount(2 * (length + count)); // so that the samples move only now and then
        }
    }
    length += count;
    return storage.GetItems() + first + length - count;
}

template <typename Sample> void YArrayQueue<Sample>::MoveToFront()
{
    Sample* const items = storage.GetItems();
    std::copy(items + first, items + first + length, items);
    first = 0;
}

template class YArrayQueue<float>;
template class YArrayQueue<double>;
