#pragma once

#include "core/YObject.h"
#include "core/containers/YArray.h"

class YEventBase;

// The queue of events that were posted. The GUI thread runs them after each window message; any thread may
// add to it.
class YEventProcessor : public YObject {
public:
    // Runs posted events until none is left, those included that are posted meanwhile. An exception of a
    // handler passes; the rest waits for the next call.
    void ExecuteEvents();

    // Called by a thread after it posted that it has finished.
    virtual void Signal() { }

    // For events alone: one entry for each posted record.
    void QueueEvent(YEventBase* event);
    void RemoveEvent(YEventBase* event);

private:
    YArray<YEventBase*> queue;
};

// The one that everybody posts to.
extern YEventProcessor GlobalEventProcessor;
