#pragma once

#include "values/YValueStorage.h"

#include <algorithm>
#include <cstdint>

// Which of a number of items is selected, 0 when there are none. It may live in a variable that the sound
// reads and that others write: so it is limited whenever it is read, and before it is written.
class YSelectedIndex {
public:
    int32_t Get(int32_t count) const { return Limit(index.Get(), count); }

    // Takes an index or a variable, as YValueStorage::Bind does, and tells whether anything changed.
    bool Bind(const YValueStorage<int32_t>& source, int32_t count)
    {
        if (source.IsAssigned() && !source.IsOutside()) {
            return index.Bind(Limit(source.Get(), count));
        }
        const bool isRebound = index.Bind(source);
        return (index.Get() != Get(count) && index.Bind(Get(count))) || isRebound;
    }

private:
    static int32_t Limit(int32_t wanted, int32_t count) { return std::max(0, std::min(wanted, count - 1)); }

    YValueStorage<int32_t> index;
};
