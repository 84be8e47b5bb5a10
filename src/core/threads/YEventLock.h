#pragma once

#include "core/threads/YSynchronizer.h"

// Guards the handlers and queues of all events. A host of the same framework puts its own lock here before
// the first event is used.
extern YSynchronizer* GlobalEventLock;

// Holds the event lock for a scope. It is always the innermost lock: nothing that is called under it may take
// another one or run a handler.
class YEventLockGuard {
public:
    YEventLockGuard() { lock.Lock(-1); }
    YEventLockGuard(const YEventLockGuard&) = delete;
    YEventLockGuard& operator=(const YEventLockGuard&) = delete;
    ~YEventLockGuard() { lock.Unlock(); }

private:
    YSynchronizer& lock = *GlobalEventLock;
};
