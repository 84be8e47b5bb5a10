#pragma once

#include "core/containers/Sorting.h"
#include "core/text/TextComparison.h"

#include <array>

// A small map whose keys are spread over a fixed number of buckets, each in ascending order. Names are found
// without regard to case. A key may stand in it more than once: the newest entry comes first.
template <typename Key, typename Value, int32_t kBuckets> class BucketTable {
    static_assert((kBuckets & (kBuckets - 1)) == 0);

public:
    struct Entry {
        Key key;
        Value value;
    };

    void Insert(const Key& key, Value value)
    {
        InsertSorted(buckets[GetIndex(key)], Entry{key, std::move(value)},
            [](const Entry& a, const Entry& b) { return Compare(a.key, b.key); });
    }

    const Value* Find(const Key& key) const // null when absent
    {
        const YArray<Entry>& bucket = GetBucket(key);
        const int32_t found = FindInSorted(
            0, bucket.GetCount() - 1, [&](int32_t index) { return Compare(bucket[index].key, key); });
        return found < 0 ? nullptr : &bucket[found].value;
    }

    // All entries whose keys share a bucket with this one.
    const YArray<Entry>& GetBucket(const Key& key) const { return buckets[GetIndex(key)]; }

    int32_t GetCount() const
    {
        int32_t count = 0;
        for (const YArray<Entry>& bucket : buckets) {
            count += bucket.GetCount();
        }
        return count;
    }

    void Clear() { buckets = {}; }

private:
    static int32_t GetIndex(int32_t key) { return key & (kBuckets - 1); }
    static int32_t GetIndex(const YString& key) { return key.GetHash() & (kBuckets - 1); }
    static int Compare(int32_t a, int32_t b) { return (a > b) - (a < b); }
    static int Compare(const YString& a, const YString& b) { return CompareNoCase(a, b); }

    std::array<YArray<Entry>, kBuckets> buckets;
};

template <typename Value> using BucketTable8 = BucketTable<int32_t, Value, 8>;
template <typename Value> using BucketTable32 = BucketTable<int32_t, Value, 32>;
template <typename Value> using StringBucketTable8 = BucketTable<YString, Value, 8>;
template <typename Value> using StringBucketTable32 = BucketTable<YString, Value, 32>;
