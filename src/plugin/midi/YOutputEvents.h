#pragma once

#include "core/threads/YSynchronizer.h"

#include <vector>

// Events that the plug-in makes on any thread, until the audio thread hands them to the host.
template <typename Event> class YOutputEvents {
public:
    void Add(const Event& event)
    {
        const YLockGuard guard(lock);
        queued.push_back(event);
    }

    // Takes all events out and gives them to the action, when there are any. The lock is free by then, since
    // the host may call back.
    template <typename Action> void Flush(const Action& action)
    {
        std::vector<Event> taken;
        {
            const YLockGuard guard(lock);
            if (queued.empty()) {
                return;
            }
            taken.swap(queued);
            queued.swap(spare);
        }
        action(taken);
        taken.clear();
        const YLockGuard guard(lock);
        spare.swap(taken);
    }

private:
    YLock lock;
    std::vector<Event> queued;
    std::vector<Event> spare; // empty; its memory serves the next events
};
