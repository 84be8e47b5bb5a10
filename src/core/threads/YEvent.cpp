/*
 * Keeps the listener's side of event connections, so that a destroyed target is disconnected from
 * its events. The destructor holds the event lock while Disconnect takes it again, so the lock
 * must allow re-entry.
 */
#include "core/threads/YEvent.h"

YEventTarget::~YEventTarget()
{
    const YEventLockGuard guard;
    while (!connectedEvents.IsEmpty()) {
        connectedEvents[0]->Disconnect(this); // takes the event out of the list
    }
}

void YEventTarget::AddEvent(YEventBase* event)
{
    const YEventLockGuard guard;
    if (std::find(connectedEvents.begin(), connectedEvents.end(), event) == connectedEvents.end()) {
        connectedEvents.Add(event);
    }
}

void YEventTarget::RemoveEvent(YEventBase* event)
{
    const YEventLockGuard guard;
    YEventBase** found = std::find(connectedEvents.begin(), connectedEvents.end(), event);
    // A destroyed event asks once per handler, so a target with two handlers is no longer listed
    // the second time.
    if (found != connectedEvents.end()) {
        connectedEvents.RemoveAt(static_cast<int32_t>(found - connectedEvents.begin()));
    }
}
