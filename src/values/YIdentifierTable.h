#pragma once

#include "core/text/YString.h"

// The names of an enumeration's members in the order of their numbers: the form in which settings are stored,
// shown and typed.
class YIdentifierTable {
public:
    constexpr int32_t GetCount() const { return count; }
    YString GetName(int32_t index) const; // empty outside the table
    int32_t Find(const YString& text) const; // the whole name in any case; -1 when there is none

protected:
    // Every name has one slot. A search starts at the slot of the text's hash value.
    struct Slot {
        int16_t identifier;
        int16_t next; // -1 ends the chain
    };

    const char* const* names = nullptr;
    const Slot* slots = nullptr;
    int32_t count = 0;
    int32_t searchedCount = 0;
    int32_t prefixLength = 1; // how many units the hash value reads
};

// What `ParseX(text)` and `GetXName(member)` of every enumeration are made of. Each enumeration has its
// `IdentifiersOf` beside it.
template <typename E> struct YIdentifierParser {
    // An empty text, or one that names no member, gives `unknown`.
    E operator()(const YString& text, E unknown = E{}) const
    {
        const int32_t index = IdentifiersOf(E{}).Find(text);
        return index < 0 ? unknown : static_cast<E>(index);
    }
};

template <typename E> struct YIdentifierName {
    YString operator()(E member) const { return IdentifiersOf(member).GetName(static_cast<int32_t>(member)); }
};
