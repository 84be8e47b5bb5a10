/*
 * Lets many readers or one writer in by counting holds under an inner lock. Acquire announces the
 * wait, polls CanAcquire and books the hold before it lets the inner lock go, so nobody can enter
 * between check and booking. The totals are shared, while each thread's own holds sit in its TLS
 * slot, which makes re-entry possible.
 */
#include "core/threads/YERWLock.h"

#include "core/YException.h"

bool YSynchronizationObject::Acquire(YAccess access, int milliseconds)
{
    const uint32_t start = timeGetTime();
    counters.Lock(-1);
    BeginWait(access);
    bool acquired = CanAcquire(access);
    // The unsigned difference stays right when timeGetTime wraps: from 0xFFFFFFF0 to 0x10 are 32
    // ms. A timeout of 0 still gets the one check above.
    while (!acquired && (milliseconds < 0 || timeGetTime() - start < static_cast<uint32_t>(milliseconds))) {
        counters.Unlock();
        SwitchToThread();
        counters.Lock(-1);
        acquired = CanAcquire(access);
    }
    EndWait(access);
    if (acquired) {
        OnAcquired(access);
    }
    counters.Unlock();
    return acquired;
}

void YSynchronizationObject::Release(YAccess access, YAfterRelease after)
{
    counters.Lock(-1);
    const bool isFree = OnReleased(access);
    counters.Unlock();
    if (isFree && after == YAfterRelease::Yield) {
        SwitchToThread();
    }
}

YERWLock::YERWLock()
    : threadSlot(AllocateTlsSlot())
{
}

YERWLock::~YERWLock() { TlsFree(threadSlot); }

void YERWLock::BeginWait(YAccess access)
{
    if (access == YAccess::Write) {
        ++waitingWriters;
        readHoldsOfWaitingWriters += GetHolds().reads;
    }
}

bool YERWLock::CanAcquire(YAccess access)
{
    const Holds own = GetHolds();
    if (own.writes > 0) {
        return true;
    }
    if (access == YAccess::Read) {
        // A thread that already reads passes waiting writers; otherwise it would wait for a writer
        // that waits for its read hold.
        return own.reads > 0 || (writeHolds == 0 && waitingWriters == 0);
    }
    // With 2 reads of the waiting writer and 1 of another thread, 3 is not 2, so it waits until
    // the other read ends.
    return writeHolds == 0 && readHolds == readHoldsOfWaitingWriters;
}

void YERWLock::OnAcquired(YAccess access) { AddHolds(access, 1); }

void YERWLock::EndWait(YAccess access)
{
    if (access == YAccess::Write) {
        --waitingWriters;
        // The thread's own reads can't change while it waits, so this takes off what BeginWait
        // added.
        readHoldsOfWaitingWriters -= GetHolds().reads;
    }
}

bool YERWLock::OnReleased(YAccess access)
{
    AddHolds(access, -1);
    return readHolds == 0 && writeHolds == 0;
}

YERWLock::Holds YERWLock::GetHolds() const
{
    const auto word = reinterpret_cast<uintptr_t>(TlsGetValue(threadSlot));
    return {static_cast<uint16_t>(word), static_cast<uint16_t>(word >> 16)};
}

void YERWLock::AddHolds(YAccess access, int change)
{
    Holds own = GetHolds();
    if (access == YAccess::Read) {
        readHolds += change;
        own.reads = static_cast<uint16_t>(own.reads + change);
    } else {
        writeHolds += change;
        own.writes = static_cast<uint16_t>(own.writes + change);
    }
    // 3 reads and 1 write make 0x10003.
    const uintptr_t word = uintptr_t{own.writes} << 16 | own.reads;
    TlsSetValue(threadSlot, reinterpret_cast<void*>(word));
}

YERWLockGuard::YERWLockGuard(YERWLock* lock, YAccess access, int milliseconds, YAfterRelease after)
    : lock(lock)
    , access(access)
    , after(after)
{
    if (lock && !lock->Acquire(access, milliseconds)) {
        throw YException("Could not acquire emulated synchronization object.");
    }
}

YERWLockGuard::~YERWLockGuard()
{
    if (lock) {
        lock->Release(access, after);
    }
}
