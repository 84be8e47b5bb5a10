#pragma once

// Parameters may drive each other or show each other's texts, in circles too. This tells whether the thread
// is already at the same work for the same object; other threads don't count.
class ReentryGuard {
public:
    enum class Work { Driving, KnobText, TargetText, TargetParsing };

    ReentryGuard(const void* owner, Work work)
        : owner(owner)
        , work(work)
        , outer(innermost)
    {
        for (const ReentryGuard* guard = outer; guard && isFirst; guard = guard->outer) {
            isFirst = guard->owner != owner || guard->work != work;
        }
        innermost = this;
    }
    ReentryGuard(const ReentryGuard&) = delete;
    ReentryGuard& operator=(const ReentryGuard&) = delete;
    ~ReentryGuard() { innermost = outer; }

    bool IsFirst() const { return isFirst; }

private:
    static inline constinit thread_local const ReentryGuard* innermost = nullptr;

    const void* owner;
    Work work;
    const ReentryGuard* outer;
    bool isFirst = true;
};
