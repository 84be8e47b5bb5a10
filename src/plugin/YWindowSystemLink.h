#pragma once

#include "core/threads/YEvent.h"

// All that the sound side knows of the window system, which comes with the first editor of any instance: that
// it exists, and that it runs posted events once it is told that some are waiting.
class YWindowSystemLink {
public:
    virtual void SetWorkPending() = 0; // from any thread, without waiting

protected:
    ~YWindowSystemLink() = default;
};

// Null while there is none.
inline constinit std::atomic<YWindowSystemLink*> WindowSystemLink = nullptr;

// From any thread. Without a window system nobody would take what is posted; false then.
template <typename Params> bool PostToGUI(YEvent<Params>& event, const Params& params)
{
    YWindowSystemLink* const windowSystem = WindowSystemLink;
    if (windowSystem && event.Post(params)) {
        windowSystem->SetWorkPending();
    }
    return windowSystem != nullptr;
}
