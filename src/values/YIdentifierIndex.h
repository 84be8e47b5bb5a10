#pragma once

#include "values/YIdentifierTable.h"

#include <algorithm>
#include <limits>
#include <string_view>

// Exclusive or of the lower-case units, each weighted by its place; only their low bytes count.
template <typename Text> constexpr uint32_t HashIdentifier(const Text& text, int32_t length)
{
    uint32_t hash = 1;
    for (int32_t i = 0; i < length; ++i) {
        const int32_t unit = text[i];
        const int32_t folded = unit >= 'A' && unit <= 'Z' ? unit + 32 : unit;
        hash ^= static_cast<uint32_t>((i + 5) * static_cast<int8_t>(folded));
    }
    return hash;
}

// An identifier table whose slots the compiler fills.
template <int32_t Count> class YIdentifierIndex : public YIdentifierTable {
public:
    // Only the first `searched` names are found by their text.
    constexpr YIdentifierIndex(const char* const (&identifiers)[Count], int32_t searched = Count)
    {
        std::copy_n(identifiers, Count, nameList);
        names = nameList;
        slots = slotList;
        count = Count;
        searchedCount = searched;
        ChoosePrefixLength();
        FillSlots();
    }
    YIdentifierIndex(const YIdentifierIndex&) = delete;
    YIdentifierIndex& operator=(const YIdentifierIndex&) = delete;

private:
    constexpr int32_t HomeSlot(int32_t identifier, int32_t length) const
    {
        const int32_t nameLength = std::string_view(nameList[identifier]).size();
        return HashIdentifier(nameList[identifier], std::min(length, nameLength)) % searchedCount;
    }

    // The shortest prefix that leaves few names on one slot: each collision costs as much as the fullest slot
    // holds.
    constexpr void ChoosePrefixLength()
    {
        int32_t longest = 0;
        for (int32_t i = 0; i < searchedCount; ++i) {
            longest = std::max<int32_t>(longest, std::string_view(nameList[i]).size());
        }
        int32_t best = std::numeric_limits<int32_t>::max();
        for (int32_t length = 1; length <= longest; ++length) {
            int32_t holders[Count] = {};
            int32_t collisions = 0;
            int32_t widest = 0;
            for (int32_t i = 0; i < searchedCount; ++i) {
                const int32_t held = ++holders[HomeSlot(i, length)];
                collisions += held > 1;
                widest = std::max(widest, held);
            }
            if (length + collisions * widest < best) {
                best = length / 4 + collisions * widest;
                prefixLength = length;
                if (widest <= 2) {
                    return;
                }
            }
        }
    }

    // The first name of each hash value takes that value's slot, the others a free one in its chain.
    constexpr void FillSlots()
    {
        std::fill_n(slotList, Count, Slot{-1, -1});
        for (int16_t i = 0; i < searchedCount; ++i) {
            Slot& home = slotList[HomeSlot(i, prefixLength)];
            if (home.identifier < 0) {
                home.identifier = i;
            }
        }
        int16_t free = 0;
        for (int16_t i = 0; i < searchedCount; ++i) {
            Slot& home = slotList[HomeSlot(i, prefixLength)];
            if (home.identifier != i) {
                while (slotList[free].identifier >= 0) {
                    ++free;
                }
                slotList[free] = {i, home.next};
                home.next = free;
            }
        }
    }

    const char* nameList[Count] = {};
    Slot slotList[Count] = {};
};
