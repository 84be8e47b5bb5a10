#pragma once

#include "core/containers/YArray.h"
#include "core/text/YString.h"

class YStringList : public YArray<YString> {
public:
    YString Join(const YString& separator) const;

    // Sort ascending without regard to case and accents, both ends included.
    void QuickSortRange(int32_t first, int32_t last);
    void Sort() { QuickSortRange(0, GetCount() - 1); }

    int32_t FindSorted(const YString& text) const; // -1 when absent
};
