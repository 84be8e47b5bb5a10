#pragma once

#include "core/YObject.h"

#include <cstdint>
#include <vector>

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
    void RemoveEntry(YEventBase* event, int32_t record); // counted from its oldest

private:
    std::vector<YEventBase*> queue; // keeps its room
};

// The one that everybody posts to.
extern YEventProcessor GlobalEventProcessor;
