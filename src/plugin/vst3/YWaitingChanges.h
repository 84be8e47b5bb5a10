#pragma once

#include <algorithm>
#include <bitset>
#include <cstdint>
#include <vector>

// The last value that the host has given each parameter and the plug-in has not got yet. Only Reset
// allocates.
class YWaitingChanges {
public:
    static constexpr uint32_t kIdCount = 0x8000;

    void Reset(int32_t parameterCount)
    {
        isWaiting.reset();
        changes.clear();
        changes.reserve(static_cast<size_t>(parameterCount));
    }

    // What lies beyond the identifiers or the room belongs to no parameter.
    void Set(uint32_t id, double value)
    {
        if (id >= kIdCount) {
            return;
        }
        if (isWaiting[id]) {
            std::ranges::find(changes, id, &Change::id)->value = value;
        } else if (changes.size() < changes.capacity()) {
            changes.push_back({id, value});
            isWaiting[id] = true;
        }
    }

    bool IsEmpty() const { return changes.empty(); }

    // Hands over each identifier with its value, in the order in which they came first.
    template <typename Apply> void Flush(const Apply& apply)
    {
        for (const Change& change : changes) {
            isWaiting[change.id] = false;
            apply(change.id, change.value);
        }
        changes.clear();
    }

private:
    struct Change {
        uint32_t id;
        double value;
    };
    std::vector<Change> changes;
    std::bitset<kIdCount> isWaiting; // by identifier
};
