/*
 * Puts the Windows lock objects behind one Lock and Unlock pair, where 0 means acquired, and adds
 * a scope guard and the allocation of thread-local slots. The waits on handles take -1 cast to
 * unsigned, which is INFINITE.
 */
#include "core/threads/YSynchronizer.h"

#include "core/text/Translation.h"

#include <climits>

int YLock::Lock(int milliseconds)
{
    if (milliseconds == 0) {
        return TryEnterCriticalSection(&section) ? 0 : 1;
    }
    EnterCriticalSection(&section);
    return 0;
}

void YLock::Unlock() { LeaveCriticalSection(&section); }

YMutex::YMutex()
    : handle(CreateMutexW(nullptr, false, nullptr))
{
}

YMutex::~YMutex() { CloseHandle(handle); }

int YMutex::Lock(int milliseconds)
{
    const uint32_t result = WaitForSingleObject(handle, static_cast<uint32_t>(milliseconds));
    // The waiter owns an abandoned mutex all the same and has to unlock it.
    return result == WAIT_OBJECT_0 || result == WAIT_ABANDONED ? 0 : 1;
}

void YMutex::Unlock() { ReleaseMutex(handle); }

YSemaphore::YSemaphore()
    : handle(CreateSemaphoreW(nullptr, 0, INT_MAX, nullptr))
{
}

YSemaphore::~YSemaphore() { CloseHandle(handle); }

int YSemaphore::Lock(int milliseconds)
{
    return WaitForSingleObject(handle, static_cast<uint32_t>(milliseconds)) == WAIT_OBJECT_0 ? 0 : 1;
}

void YSemaphore::Unlock() { ReleaseSemaphore(handle, 1, nullptr); }

YLockGuard::YLockGuard(YSynchronizer* lock, int milliseconds)
    : lock(lock)
{
    // When this throws, the destructor does not run, so a lock that was not acquired is not
    // released.
    if (lock && lock->Lock(milliseconds) != 0) {
        throw YException("Could not acquire mutex.");
    }
}

YLockGuard::~YLockGuard()
{
    if (lock) {
        lock->Unlock();
    }
}

uint32_t AllocateTlsSlot()
{
    const uint32_t slot = TlsAlloc();
    if (slot == TLS_OUT_OF_INDEXES) {
        throw TranslatedError(YErrorKind::General, "Could not create thread local storage.");
    }
    return slot;
}
