#include "values/YIdentifierIndex.h"

#include "core/text/TextComparison.h"

YString YIdentifierTable::GetName(int32_t index) const
{
    return index >= 0 && index < count ? YString(names[index]) : YString();
}

int32_t YIdentifierTable::Find(const YString& text) const
{
    if (text.IsEmpty()) {
        return -1;
    }
    int32_t slot = HashIdentifier(text, std::min(prefixLength, text.GetLength())) % searchedCount;
    do {
        const int32_t identifier = slots[slot].identifier;
        if (CompareNoCase(text, names[identifier]) == 0) {
            return identifier;
        }
        slot = slots[slot].next;
    } while (slot >= 0);
    return -1;
}
