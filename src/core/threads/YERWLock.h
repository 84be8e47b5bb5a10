#pragma once

#include "core/YObject.h"
#include "core/threads/YSynchronizer.h"

enum class YAccess { Read, Write };

// Whether a thread that gave a lock free lets the others run at once.
enum class YAfterRelease { Yield, GoOn };

// A lock made of counters: whoever may not enter yields and looks again, so it is meant for short work. The
// derived class keeps the counters; its operations run under the inner lock.
class YSynchronizationObject : public YObject {
public:
    // -1 waits for ever. False when the time has passed.
    bool Acquire(YAccess access, int milliseconds = -1);
    void Release(YAccess access, YAfterRelease after = YAfterRelease::Yield);

protected:
    virtual void BeginWait(YAccess access) = 0;
    virtual bool CanAcquire(YAccess access) = 0;
    virtual void EndWait(YAccess access) = 0; // acquired or not
    virtual void OnAcquired(YAccess access) = 0;
    virtual bool OnReleased(YAccess access) = 0; // true when the lock is free now

private:
    YLock counters;
};

// Many readers or one writer. A thread that holds it may take it again, also to write after reading: then it
// waits until only writers in waiting still read. Waiting writers go before new readers.
class YERWLock : public YSynchronizationObject {
public:
    YERWLock();
    YERWLock(const YERWLock&) = delete;
    YERWLock& operator=(const YERWLock&) = delete;
    ~YERWLock() override;

protected:
    void BeginWait(YAccess access) override;
    bool CanAcquire(YAccess access) override;
    void OnAcquired(YAccess access) override;
    void EndWait(YAccess access) override;
    bool OnReleased(YAccess access) override;

private:
    // The calling thread's own holds; at most 65535 of each kind.
    struct Holds {
        uint16_t reads, writes;
    };
    Holds GetHolds() const;
    void AddHolds(YAccess access, int change);

    int32_t readHolds = 0;
    int32_t writeHolds = 0;
    int32_t waitingWriters = 0;
    int32_t readHoldsOfWaitingWriters = 0;
    const uint32_t threadSlot;
};

// Holds the lock for a scope; throws "Could not acquire emulated synchronization object." when the time has
// passed. Null holds nothing.
class YERWLockGuard {
public:
    explicit YERWLockGuard(
        YERWLock* lock, YAccess access, int milliseconds = -1, YAfterRelease after = YAfterRelease::Yield);
    YERWLockGuard(const YERWLockGuard&) = delete;
    YERWLockGuard& operator=(const YERWLockGuard&) = delete;
    ~YERWLockGuard();

private:
    YERWLock* lock;
    YAccess access;
    YAfterRelease after;
};
