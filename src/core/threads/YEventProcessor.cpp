#include "core/threads/YEventProcessor.h"

#include "core/threads/YEvent.h"

void YEventProcessor::ExecuteEvents()
{
    for (;;) {
        YEventBase* event;
        {
            const YEventLockGuard guard;
            if (queue.IsEmpty()) {
                return;
            }
            event = queue[0];
            queue.RemoveAt(0);
        }
        event->Process();
    }
}

void YEventProcessor::QueueEvent(YEventBase* event)
{
    const YEventLockGuard guard;
    queue.Add(event);
}

void YEventProcessor::RemoveEvent(YEventBase* event)
{
    const YEventLockGuard guard;
    for (int32_t i = queue.GetCount(); i-- > 0;) {
        if (queue[i] == event) {
            queue.RemoveAt(i);
        }
    }
}
