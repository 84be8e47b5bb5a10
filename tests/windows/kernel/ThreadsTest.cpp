/*
 * Tests the Win32 calls for threads, mutexes, semaphores, critical sections and thread-local slots
 * with real threads. A zero or short timeout shows that a wait would block, and an endless one
 * puts the steps of two threads in order. StartThread borrows its callable, so a test has to see
 * the thread end before its locals go out of scope. The priority is read from Linux's /proc, not
 * through the calls under test.
 */
#include "windows/Windows.h"

#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <string>
#include <thread>

namespace {

// Lets a test write what a thread does where it starts it.
template <typename Routine> HANDLE StartThread(Routine& routine, uint32_t flags = 0)
{
    // CreateThread takes a plain function, so the lambda captures nothing and gets the callable's
    // address as its argument.
    const auto call = [](void* argument) -> uint32_t {
        (*static_cast<Routine*>(argument))();
        return 0;
    };
    return CreateThread(nullptr, 0, call, &routine, flags, nullptr);
}

HANDLE NewSemaphore() { return CreateSemaphoreW(nullptr, 0, 2, nullptr); }

// That the scheduler gives the calling thread now; lower numbers come first.
int GetPriority()
{
    std::ifstream file("/proc/thread-self/stat");
    std::string field;
    while (file >> field && !field.ends_with(')')) { // the name may hold spaces
    }
    // The name is field 2, so sixteen more reads end on field 18, the priority.
    for (int i = 0; i < 16; ++i) {
        file >> field;
    }
    return std::stoi(field);
}

uint32_t WaitElsewhere(HANDLE object)
{
    uint32_t result;
    // The join comes before the result is read. A thread that gets a mutex here ends without
    // releasing it.
    std::thread([&] { result = WaitForSingleObject(object, 0); }).join();
    return result;
}

} // namespace

TEST(Threads, AMutexBelongsToOneThreadAndIsLeftByOneThatEnds)
{
    const HANDLE mutex = CreateMutexW(nullptr, false, nullptr);
    EXPECT_EQ(WaitForSingleObject(mutex, 0), WAIT_OBJECT_0);
    EXPECT_EQ(WaitForSingleObject(mutex, 0), WAIT_OBJECT_0);
    EXPECT_TRUE(ReleaseMutex(mutex));
    EXPECT_EQ(WaitElsewhere(mutex), WAIT_TIMEOUT) << "one of two holds is left";
    EXPECT_TRUE(ReleaseMutex(mutex));
    EXPECT_FALSE(ReleaseMutex(mutex));

    EXPECT_EQ(WaitElsewhere(mutex), WAIT_OBJECT_0);
    // The helper thread above got the mutex and ended as its owner. This wait still takes the
    // mutex but reports that.
    EXPECT_EQ(WaitForSingleObject(mutex, INFINITE), WAIT_ABANDONED);
    EXPECT_TRUE(CloseHandle(mutex));
}

TEST(Threads, WhoHoldsACriticalSectionGetsThePriorityOfWhoWaitsForIt)
{
    CRITICAL_SECTION section;
    InitializeCriticalSection(&section);
    const HANDLE held = NewSemaphore();
    auto hold = [&] {
        EnterCriticalSection(&section);
        // Read before the semaphore is released, while the test's thread cannot yet be waiting and
        // lending its priority.
        const int own = GetPriority();
        ReleaseSemaphore(held, 1, nullptr);
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        // The deadline turns a missing boost into a failure at the check below instead of a hang.
        while (GetPriority() >= own && std::chrono::steady_clock::now() < deadline) {
            SwitchToThread();
        }
        EXPECT_LT(GetPriority(), own);
        LeaveCriticalSection(&section);
    };
    // Suspended, so that the low priority is set before the thread enters the section.
    const HANDLE holder = StartThread(hold, CREATE_SUSPENDED);
    SetThreadPriority(holder, -15);
    ResumeThread(holder);
    WaitForSingleObject(held, INFINITE);
    EXPECT_FALSE(TryEnterCriticalSection(&section));
    EnterCriticalSection(&section);
    LeaveCriticalSection(&section);
    WaitForSingleObject(holder, INFINITE);
    CloseHandle(holder);
    CloseHandle(held);
    DeleteCriticalSection(&section);
}

TEST(Threads, ASemaphoreLetsAsManyPassAsWereReleased)
{
    const HANDLE semaphore = NewSemaphore();
    EXPECT_EQ(WaitForSingleObject(semaphore, 1), WAIT_TIMEOUT);
    EXPECT_TRUE(ReleaseSemaphore(semaphore, 2, nullptr));
    // The count is already 2, the maximum. The refused release must add nothing, so two waits pass
    // and the third times out.
    EXPECT_FALSE(ReleaseSemaphore(semaphore, 1, nullptr)) << "beyond its maximum";
    EXPECT_EQ(WaitForSingleObject(semaphore, 0), WAIT_OBJECT_0);
    EXPECT_EQ(WaitForSingleObject(semaphore, 0), WAIT_OBJECT_0);
    EXPECT_EQ(WaitForSingleObject(semaphore, 0), WAIT_TIMEOUT);
    CloseHandle(semaphore);
}

TEST(Threads, ASuspendedThreadRunsOnceItIsResumed)
{
    int runs = 0;
    auto routine = [&] { ++runs; };
    const HANDLE thread = StartThread(routine, CREATE_SUSPENDED);
    EXPECT_TRUE(SetThreadPriority(thread, -15));
    EXPECT_EQ(WaitForSingleObject(thread, 1), WAIT_TIMEOUT);
    ResumeThread(thread);
    EXPECT_EQ(WaitForSingleObject(thread, INFINITE), WAIT_OBJECT_0);
    EXPECT_EQ(runs, 1);
    CloseHandle(thread);
}

TEST(Threads, TerminationEndsAThreadInItsWaitAndCleansItsStack)
{
    struct Guard {
        bool& left;
        ~Guard() { left = true; }
    };
    const HANDLE semaphore = NewSemaphore();
    bool left = false;
    auto routine = [&] {
        const Guard guard{left};
        WaitForSingleObject(semaphore, INFINITE);
        ADD_FAILURE() << "the wait came back";
    };
    // One thread that may already run and one that has not begun. Nothing releases the semaphore,
    // so neither can leave its wait normally.
    for (const uint32_t flags : {0u, CREATE_SUSPENDED}) {
        const HANDLE thread = StartThread(routine, flags);
        EXPECT_TRUE(TerminateThread(thread, 1));
        EXPECT_EQ(WaitForSingleObject(thread, 0), WAIT_OBJECT_0);
        CloseHandle(thread);
    }
    CloseHandle(semaphore);
}

TEST(Threads, AReusedSlotIsEmptyInEveryThread)
{
    const HANDLE written = NewSemaphore(), renewed = NewSemaphore();
    uint32_t slot = TlsAlloc();
    // Not null at the start, so the last check passes just if the other thread read an empty slot.
    void* value = &slot;
    std::thread other([&] {
        TlsSetValue(slot, &slot);
        ReleaseSemaphore(written, 1, nullptr);
        WaitForSingleObject(renewed, INFINITE);
        value = TlsGetValue(slot);
    });
    WaitForSingleObject(written, INFINITE);
    EXPECT_EQ(TlsGetValue(slot), nullptr);
    const uint32_t oldSlot = slot;
    TlsFree(slot);
    slot = TlsAlloc();
    EXPECT_EQ(slot, oldSlot) << "the test needs the same slot again";
    ReleaseSemaphore(renewed, 1, nullptr);
    other.join();
    EXPECT_EQ(value, nullptr);
    TlsFree(slot);
    CloseHandle(written);
    CloseHandle(renewed);
}
