#pragma once

#include "core/containers/YArray.h"

// One quick sort and one binary search for every list of the system. `compare` answers below, at or above
// zero. Ties end where these exact steps put them, and some of them can be seen, so the steps must stay as
// they are.

template <typename T, typename Compare>
void SelectionSortRange(T* items, int32_t first, int32_t last, const Compare& compare)
{
    for (; last > first; --last) {
        int32_t largest = first;
        for (int32_t i = first + 1; i <= last; ++i) {
            if (compare(items[i], items[largest]) > 0) {
                largest = i;
            }
        }
        std::swap(items[largest], items[last]);
    }
}

template <typename T, typename Compare>
void QuickSortRange(T* items, int32_t first, int32_t last, const Compare& compare)
{
    const auto sortPair = [&](int32_t low, int32_t high) {
        if (compare(items[low], items[high]) > 0) {
            std::swap(items[low], items[high]);
        }
    };
    while (last - first >= 7) {
        int32_t pivot = first + (last - first) / 2;
        sortPair(first, last);
        sortPair(first, pivot);
        sortPair(pivot, last);

        int32_t i = first;
        int32_t j = last;
        for (;;) {
            if (pivot > i) {
                do {
                    ++i;
                } while (i < pivot && compare(items[i], items[pivot]) <= 0);
            }
            if (pivot <= i) {
                do {
                    ++i;
                } while (i <= last && compare(items[i], items[pivot]) <= 0);
            }
            do {
                --j;
            } while (j > pivot && compare(items[j], items[pivot]) > 0);
            if (j < i) {
                break;
            }
            std::swap(items[i], items[j]);
            if (pivot == j) {
                pivot = i;
            }
        }

        // Elements equal to the pivot beside it are in place already.
        ++j;
        if (pivot < j) {
            do {
                --j;
            } while (j > pivot && compare(items[j], items[pivot]) == 0);
        }
        if (pivot >= j) {
            do {
                --j;
            } while (j > first && compare(items[j], items[pivot]) == 0);
        }
        QuickSortRange(items, first, j, compare);
        first = i;
    }
    SelectionSortRange(items, first, last, compare);
}

// The index of an element for which `compareTo(index)` answers 0 in an ascending range, or -1. Probes the
// lower middle.
template <typename CompareTo> int32_t FindInSorted(int32_t first, int32_t last, const CompareTo& compareTo)
{
    while (first <= last) {
        const int32_t probe = first + (last - first) / 2;
        const int order = compareTo(probe);
        if (order == 0) {
            return probe;
        }
        if (order < 0) {
            first = probe + 1;
        } else {
            last = probe - 1;
        }
    }
    return -1;
}

// Puts an item before the first one that is not smaller, and returns its index.
template <typename T, typename Compare> int32_t InsertSorted(YArray<T>& list, T item, const Compare& compare)
{
    const T* const place = std::lower_bound(
        list.begin(), list.end(), item, [&](const T& a, const T& b) { return compare(a, b) < 0; });
    return list.Insert(static_cast<int32_t>(place - list.begin()), std::move(item));
}
