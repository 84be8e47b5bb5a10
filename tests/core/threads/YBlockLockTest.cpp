#include "core/threads/YBlockLock.h"

#include <gtest/gtest.h>

#include <thread>

TEST(YBlockLock, IsPassedByUntilTheOutermostBypassEnds)
{
    YBlockLock lock;
    const YLockGuard block(lock);
    std::thread([&] {
        {
            const YBlockLock::Bypass looking;
            {
                const YBlockLock::Bypass lookingCloser;
            }
            EXPECT_EQ(lock.Lock(0), 0);
        }
        EXPECT_NE(lock.Lock(0), 0);
    }).join();
}
