#pragma once

#include <atomic>

// Tells whether any thread is inside one of the scopes that hold it.
class YScopeCounter {
public:
    class Scope {
    public:
        explicit Scope(YScopeCounter& counter)
            : counter(counter)
        {
            ++counter.count;
        }
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;
        ~Scope() { --counter.count; }

    private:
        YScopeCounter& counter;
    };

    bool IsInside() const { return count > 0; }

private:
    std::atomic<int> count = 0;
};
