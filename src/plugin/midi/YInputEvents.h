#pragma once

#include "core/threads/YSynchronizer.h"
#include "plugin/midi/YMIDIProcessor.h"

#include <algorithm>
#include <atomic>
#include <climits>
#include <optional>
#include <variant>
#include <vector>

// A move of a parameter that stands for a controller. Only the host adapter knows which one, and plays it.
struct YParameterPoint {
    uint32_t id = 0;
    double value = 0;
};

// A message that the host plays, or a note or a controller of a host that tells its values finer.
struct YInputEvent {
    int32_t place = 0; // in the host's block, in samples
    std::variant<YMIDIMessage, YMIDINoteEvent, YParameterPoint> content;
};

// What the host has played and the plug-in has not heard yet, in the order of its places. Only the
// constructor allocates.
class YInputEvents {
public:
    static constexpr size_t kMost = 2048;

    YInputEvents() { events.reserve(kMost); }

    // False when there is no room. Events at one place stay in the order in which they came.
    bool Add(YInputEvent event)
    {
        event.place = std::max(event.place, 0);
        const YLockGuard guard(lock);
        if (events.size() == kMost) {
            return false;
        }
        events.insert(std::upper_bound(events.begin() + takenCount, events.end(), event,
                          [](const YInputEvent& a, const YInputEvent& b) { return a.place < b.place; }),
            event);
        isEmpty = false;
        return true;
    }

    // Hosts may name places behind the block.
    void FitInto(int32_t sampleCount)
    {
        if (!isEmpty) {
            const YLockGuard guard(lock);
            for (YInputEvent& event : events) {
                event.place = std::min(event.place, sampleCount - 1);
            }
        }
    }

    // INT_MAX when nothing waits.
    int32_t GetNextPlace() const
    {
        if (isEmpty) {
            return INT_MAX;
        }
        const YLockGuard guard(lock);
        return isEmpty ? INT_MAX : events[takenCount].place;
    }

    // The next event, unless it lies behind `last`.
    std::optional<YInputEvent> TakeUntil(int32_t last)
    {
        if (isEmpty) {
            return {};
        }
        const YLockGuard guard(lock);
        if (isEmpty || events[takenCount].place > last) {
            return {};
        }
        const YInputEvent event = events[takenCount++];
        if (takenCount == events.size()) {
            events.clear();
            takenCount = 0;
            isEmpty = true;
        }
        return event;
    }

private:
    mutable YLock lock;
    std::vector<YInputEvent> events;
    size_t takenCount = 0; // of these, from the first on
    std::atomic<bool> isEmpty = true;
};
