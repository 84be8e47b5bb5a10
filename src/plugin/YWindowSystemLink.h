#pragma once

#include <atomic>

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
