#pragma once

#include "core/threads/YSynchronizer.h"

#include <utility>

// A lock that blocks of sound have to wait for. A thread that only looks, such as the one of the windows, is
// not worth that wait: while a Bypass stands on its stack, it takes no such lock, wherever it comes to one.
//
// What it looks at may change meanwhile. So blocks write only to `YSharedValue`s, and texts, lists and all
// else change in the looking thread itself, or under another lock that it holds.
class YBlockLock final : public YLock {
public:
    class Bypass {
    public:
        Bypass() = default;
        Bypass(const Bypass&) = delete;
        Bypass& operator=(const Bypass&) = delete;
        ~Bypass() { isBypassed = wasBypassed; }

    private:
        const bool wasBypassed = std::exchange(isBypassed, true);
    };

    int Lock(int milliseconds) override { return isBypassed ? 0 : YLock::Lock(milliseconds); }
    void Unlock() override
    {
        if (!isBypassed) {
            YLock::Unlock();
        }
    }

private:
    static inline constinit thread_local bool isBypassed = false;
};
