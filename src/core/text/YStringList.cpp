/*
 * Joins, sorts and searches a list of texts. Sorting and searching share CompareNoCase, so
 * FindSorted needs the whole list in the order that Sort leaves.
 */
#include "core/text/YStringList.h"

#include "core/containers/Sorting.h"
#include "core/text/TextComparison.h"

YString YStringList::Join(const YString& separator) const
{
    YString text;
    for (int32_t i = 0; i < GetCount(); ++i) {
        // Separators stand only between items, so an empty list gives an empty text.
        if (i > 0) {
            text.Append(separator);
        }
        text.Append((*this)[i]);
    }
    return text;
}

void YStringList::QuickSortRange(int32_t first, int32_t last)
{
    ::QuickSortRange(
        GetItems(), first, last, [](const YString& a, const YString& b) { return CompareNoCase(a, b); });
}

int32_t YStringList::FindSorted(const YString& text) const
{
    return FindInSorted(
        0, GetCount() - 1, [&](int32_t index) { return CompareNoCase((*this)[index], text); });
}
