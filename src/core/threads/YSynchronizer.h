#pragma once

#include "windows/Windows.h"

// A lock that can be taken within a time in milliseconds (-1: for ever).
class YSynchronizer {
public:
    virtual int Lock(int milliseconds) = 0; // 0 when acquired
    virtual void Unlock() = 0;

protected:
    ~YSynchronizer() = default;
};

// Re-entrant for the thread that holds it. Any time but 0 waits for ever.
class YLock : public YSynchronizer {
public:
    YLock() { InitializeCriticalSection(&section); }
    YLock(const YLock&) = delete;
    YLock& operator=(const YLock&) = delete;
    ~YLock() { DeleteCriticalSection(&section); }

    int Lock(int milliseconds) override;
    void Unlock() override;

private:
    CRITICAL_SECTION section;
};

// Re-entrant; one left locked by a thread that ended counts as acquired.
class YMutex : public YSynchronizer {
public:
    YMutex();
    YMutex(const YMutex&) = delete;
    YMutex& operator=(const YMutex&) = delete;
    ~YMutex();

    int Lock(int milliseconds) override;
    void Unlock() override;

private:
    HANDLE handle;
};

// Starts at 0; each Unlock lets one Lock pass.
class YSemaphore : public YSynchronizer {
public:
    YSemaphore();
    YSemaphore(const YSemaphore&) = delete;
    YSemaphore& operator=(const YSemaphore&) = delete;
    ~YSemaphore();

    int Lock(int milliseconds) override;
    void Unlock() override;

private:
    HANDLE handle;
};

// Holds a lock for a scope; throws "Could not acquire mutex." when it cannot be had. Null holds nothing.
class YLockGuard {
public:
    explicit YLockGuard(YSynchronizer& lock, int milliseconds = -1)
        : YLockGuard(&lock, milliseconds)
    {
    }
    explicit YLockGuard(YSynchronizer* lock, int milliseconds = -1);
    YLockGuard(const YLockGuard&) = delete;
    YLockGuard& operator=(const YLockGuard&) = delete;
    ~YLockGuard();

private:
    YSynchronizer* lock;
};

// A slot that holds one pointer for each thread, null at first; TlsFree gives it back. Throws when there is
// none left.
uint32_t AllocateTlsSlot();
