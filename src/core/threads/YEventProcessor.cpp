/*
 * Posted events wait in one vector in posting order, and ExecuteEvents takes them off the front
 * one by one. The event lock covers only the queue work, so a handler run by Process may itself
 * post or remove events.
 */
#include "core/threads/YEventProcessor.h"

#include "core/threads/YEvent.h"

void YEventProcessor::ExecuteEvents()
{
    for (;;) {
        YEventBase* event;
        {
            const YEventLockGuard guard;
            if (queue.empty()) {
                return;
            }
            event = queue[0];
            queue.erase(queue.begin());
        }
        event->Process();
    }
}

void YEventProcessor::QueueEvent(YEventBase* event)
{
    const YEventLockGuard guard;
    queue.push_back(event);
}

void YEventProcessor::RemoveEvent(YEventBase* event)
{
    const YEventLockGuard guard;
    std::erase(queue, event);
}

void YEventProcessor::RemoveEntry(YEventBase* event, int32_t record)
{
    const YEventLockGuard guard;
    // record counts down only at entries of this event: with the queue A, B, A and record 1 the
    // third entry goes.
    const auto entry =
        std::ranges::find_if(queue, [&](YEventBase* other) { return other == event && record-- == 0; });
    if (entry != queue.end()) {
        queue.erase(entry);
    }
}
