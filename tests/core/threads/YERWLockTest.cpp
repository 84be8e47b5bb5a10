#include "core/threads/YERWLock.h"

#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

// Whether a thread that holds nothing gets the lock at once.
bool CanEnterElsewhere(YERWLock& lock, YAccess access)
{
    bool entered;
    std::thread([&] {
        entered = lock.Acquire(access, 0);
        if (entered) {
            lock.Release(access);
        }
    }).join();
    return entered;
}

} // namespace

TEST(YERWLock, ReadersShareItAndAWriterIsAlone)
{
    YERWLock lock;
    {
        const YERWLockGuard reading(&lock, YAccess::Read);
        EXPECT_TRUE(CanEnterElsewhere(lock, YAccess::Read));
        EXPECT_FALSE(CanEnterElsewhere(lock, YAccess::Write));

        const YERWLockGuard writing(&lock, YAccess::Write);
        const YERWLockGuard again(&lock, YAccess::Write);
        const YERWLockGuard readingToo(&lock, YAccess::Read);
        EXPECT_FALSE(CanEnterElsewhere(lock, YAccess::Read));
    }
    EXPECT_TRUE(CanEnterElsewhere(lock, YAccess::Write));
    const YERWLockGuard nothing(nullptr, YAccess::Write);
}

TEST(YERWLock, AWaitingWriterKeepsNewReadersOutButNotThoseInside)
{
    YERWLock lock;
    ASSERT_TRUE(lock.Acquire(YAccess::Read));
    bool written = false;
    std::thread writer([&] {
        const YERWLockGuard guard(&lock, YAccess::Write);
        written = true;
    });
    while (CanEnterElsewhere(lock, YAccess::Read)) { // until the writer waits
    }
    EXPECT_TRUE(lock.Acquire(YAccess::Read, 0));
    lock.Release(YAccess::Read);
    EXPECT_FALSE(written);
    lock.Release(YAccess::Read);
    writer.join();
    EXPECT_TRUE(written);
}

TEST(YERWLock, AReaderBecomesAWriterWhenTheOthersHaveLeft)
{
    YERWLock lock;
    ASSERT_TRUE(lock.Acquire(YAccess::Read));
    std::thread([&] {
        const YERWLockGuard reading(&lock, YAccess::Read);
        EXPECT_EQ(MessageOf([&] { const YERWLockGuard writing(&lock, YAccess::Write, 1); }),
            "Could not acquire emulated synchronization object.");
    }).join();
    EXPECT_TRUE(lock.Acquire(YAccess::Write, 0)) << "the failed attempt left nothing behind";
    lock.Release(YAccess::Write);
    EXPECT_TRUE(CanEnterElsewhere(lock, YAccess::Read)) << "a reader again";
    lock.Release(YAccess::Read);
}

TEST(YERWLock, TwoReadersThatBothWantToWriteDoSoInTurn)
{
    YERWLock lock;
    std::atomic<int> reading = 0;
    int writes = 0;
    const auto upgrade = [&] {
        const YERWLockGuard read(&lock, YAccess::Read);
        for (++reading; reading < 2;) {
            SwitchToThread();
        }
        const YERWLockGuard write(&lock, YAccess::Write);
        ++writes;
    };
    std::thread other(upgrade);
    upgrade();
    other.join();
    EXPECT_EQ(writes, 2);
}

TEST(YLockGuard, ThrowsWhenTheLockIsBusy)
{
    YLock lock;
    YMutex mutex;
    YSemaphore semaphore;
    const YLockGuard holdLock(lock), holdMutex(mutex);
    std::thread([&] {
        for (YSynchronizer* busy : std::initializer_list<YSynchronizer*>{&lock, &mutex, &semaphore}) {
            EXPECT_EQ(MessageOf([&] { const YLockGuard guard(busy, 0); }), "Could not acquire mutex.");
        }
    }).join();
    const YLockGuard again(lock, 0);
    semaphore.Unlock();
    const YLockGuard released(semaphore, 0);
}
