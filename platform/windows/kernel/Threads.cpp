/*
 * Builds the Windows mutexes, semaphores, threads, critical sections and thread-local slots on
 * pthreads and the C++ library. The first three are Handles that keep their state under one lock
 * and sleep in WaitUntil. That is also where a terminated thread leaves: an exception carries it
 * back to ThreadHandle::Run, which marks it as ended. Mutexes still owned at the end of a thread
 * are given up by a pthread key's destructor. Critical sections and slots call pthreads directly,
 * so a termination does not wake a thread that is blocked in one.
 */
#include "windows/Windows.h"
#include "windows/kernel/Handle.h"

#include <chrono>
#include <condition_variable>
#include <exception>
#include <memory>
#include <mutex>
#include <system_error>
#include <thread>
#include <utility>

#include <pthread.h>
#include <sched.h>
#include <sys/resource.h>
#include <unistd.h>

namespace {

constexpr uint32_t kInvalidHandle = 6;
constexpr uint32_t kNotEnoughMemory = 8;
constexpr uint32_t kInvalidParameter = 87;
constexpr uint32_t kNotOwner = 288;
constexpr uint32_t kTooManyPosts = 298;

// Guards the state of all threads, mutexes and semaphores at once, so that a thread can be ended in whichever
// wait it stands.
std::mutex stateLock;

// Carries a terminated thread from its wait to its start.
struct Termination { };

// Shared by a ThreadHandle and its running thread, and guarded by stateLock. The one condition
// tells of both the resumption, for which the thread waits, and the end, for which others wait.
struct ThreadState {
    std::condition_variable changed;
    // The condition this thread sleeps on, null while it is awake. Terminate needs it to wake the
    // thread from a wait on any object.
    std::condition_variable* waitsFor = nullptr;
    // 0 until the thread runs; SetNiceness then leaves its value for Run to apply.
    pid_t id = 0;
    int niceness = 0;
    bool resumed = false;
    bool terminated = false;
    bool ended = false;
};

// Null in threads that CreateThread did not make.
thread_local ThreadState* currentThread = nullptr;

// False when the time passed first. Destructors that run while an exception passes may still wait after a
// termination.
template <typename IsReady>
bool WaitUntil(std::unique_lock<std::mutex>& lock, std::condition_variable& changed, uint32_t milliseconds,
    const IsReady& isReady)
{
    // A fixed deadline, so that wake-ups without a result do not prolong the wait. It goes unused
    // for INFINITE.
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
    bool inTime = true;
    for (;;) {
        // Comes before the readiness test, so a terminated thread takes nothing more. The caller's
        // lock is released as the exception passes. Throwing again out of a destructor during that
        // passage would end the whole process, hence the count of uncaught exceptions.
        if (currentThread && currentThread->terminated && std::uncaught_exceptions() == 0) {
            throw Termination();
        }
        if (isReady()) {
            return true;
        }
        // Readiness has been tested once more after the time ran out. With 0 milliseconds it is
        // tested once and nothing sleeps.
        if (!inTime || milliseconds == 0) {
            return false;
        }
        // Set under the lock, which the wait releases only as it falls asleep. Terminate therefore
        // either finds the condition to notify or has set its flag before the test above.
        if (currentThread) {
            currentThread->waitsFor = &changed;
        }
        if (milliseconds == INFINITE) {
            changed.wait(lock);
        } else {
            inTime = changed.wait_until(lock, deadline) == std::cv_status::no_timeout;
        }
        if (currentThread) {
            currentThread->waitsFor = nullptr;
        }
    }
}

// Gives null and sets the error for null, INVALID_HANDLE_VALUE or an object of another kind. The
// invalid value must be sorted out first, because dynamic_cast reads the object itself.
template <typename Kind> Kind* FromHandle(HANDLE handle)
{
    Kind* object =
        handle == INVALID_HANDLE_VALUE ? nullptr : dynamic_cast<Kind*>(static_cast<Handle*>(handle));
    if (!object) {
        SetLastError(kInvalidHandle);
    }
    return object;
}

// The parameter type matters: it turns a derived pointer into a Handle pointer before it becomes
// void, and FromHandle casts back to just that type.
HANDLE ToHandle(Handle* object) { return object; }

// ---- Mutexes

class MutexHandle : public Handle {
public:
    MutexHandle();
    ~MutexHandle() override;

    uint32_t Wait(uint32_t milliseconds) override;
    bool Release();

    static void AbandonAllOfThisThread(void*);

private:
    std::condition_variable changed;
    // Has a meaning only while holds is above 0.
    pthread_t owner = 0;
    // The owner may wait repeatedly and must release as often: after two waits, the first release
    // leaves 1 and the mutex still owned.
    int32_t holds = 0;
    // Set when an owner ended without releasing; the next one to get the mutex is told once.
    bool abandoned = false;
    MutexHandle* next;
};

// Head of the list of living mutexes, linked through next and guarded by stateLock. The end of a
// thread walks it to find what that thread still owns.
MutexHandle* firstMutex = nullptr;

// Tells of the end of every thread that ever owned a mutex, those of the host included. A thread_local object
// would do so too, but keep the library from being unloaded.
class ThreadEndNotice {
public:
    ThreadEndNotice() { pthread_key_create(&key, MutexHandle::AbandonAllOfThisThread); }
    // Without its key, a host thread that ends later no longer calls into this library, which may
    // be unloaded by then.
    ~ThreadEndNotice() { pthread_key_delete(key); }

    // pthreads call the destructor only for a value that is not null. The object's address serves
    // as such a mark and is not read.
    void Request() { pthread_setspecific(key, this); }

private:
    pthread_key_t key;
};

// Made before the first global that could own a mutex.
[[gnu::init_priority(101)]] ThreadEndNotice threadEnd;

MutexHandle::MutexHandle()
{
    const std::lock_guard lock(stateLock);
    next = firstMutex;
    firstMutex = this;
}

MutexHandle::~MutexHandle()
{
    const std::lock_guard lock(stateLock);
    // Follows the links instead of the objects, so the head needs no case of its own. The
    // constructor has put this mutex in the list, so the loop finds it.
    MutexHandle** link = &firstMutex;
    while (*link != this) {
        link = &(*link)->next;
    }
    *link = next;
}

uint32_t MutexHandle::Wait(uint32_t milliseconds)
{
    std::unique_lock lock(stateLock);
    const pthread_t thisThread = pthread_self();
    // An owner passes at once, whatever its count.
    if (!WaitUntil(lock, changed, milliseconds, [&] { return holds == 0 || owner == thisThread; })) {
        return WAIT_TIMEOUT;
    }
    owner = thisThread;
    ++holds;
    threadEnd.Request();
    // Reading the mark also clears it, so a later owner gets WAIT_OBJECT_0 again. The mutex is
    // owned after either answer.
    return std::exchange(abandoned, false) ? WAIT_ABANDONED : WAIT_OBJECT_0;
}

bool MutexHandle::Release()
{
    const std::lock_guard lock(stateLock);
    if (holds == 0 || owner != pthread_self()) {
        return false;
    }
    if (--holds == 0) {
        // Wakes all, since a single wake-up could go to a waiter that is being terminated and be
        // lost to the others. Each one tests again under the lock, and one gets the mutex.
        changed.notify_all();
    }
    return true;
}

void MutexHandle::AbandonAllOfThisThread(void*)
{
    const std::lock_guard lock(stateLock);
    for (MutexHandle* mutex = firstMutex; mutex; mutex = mutex->next) {
        // Runs in the ending thread itself, so pthread_self names the owner. The count drops to 0
        // however often the mutex was taken.
        if (mutex->holds > 0 && mutex->owner == pthread_self()) {
            mutex->holds = 0;
            mutex->abandoned = true;
            mutex->changed.notify_all();
        }
    }
}

// ---- Semaphores

class SemaphoreHandle : public Handle {
public:
    SemaphoreHandle(int32_t count, int32_t maximum)
        : count(count)
        , maximum(maximum)
    {
    }

    uint32_t Wait(uint32_t milliseconds) override;
    bool Release(int32_t added, int32_t* previous);

private:
    std::condition_variable changed;
    int32_t count;
    const int32_t maximum;
};

uint32_t SemaphoreHandle::Wait(uint32_t milliseconds)
{
    std::unique_lock lock(stateLock);
    if (!WaitUntil(lock, changed, milliseconds, [&] { return count > 0; })) {
        return WAIT_TIMEOUT;
    }
    --count;
    return WAIT_OBJECT_0;
}

bool SemaphoreHandle::Release(int32_t added, int32_t* previous)
{
    const std::lock_guard lock(stateLock);
    // Compares with the room left, since count + added could overflow. With a count of 2 and a
    // maximum of 3, adding 2 is refused and changes nothing, not even *previous.
    if (added <= 0 || added > maximum - count) {
        return false;
    }
    if (previous) {
        *previous = count;
    }
    count += added;
    // Several units may let several waiters go on; those that find none left sleep again.
    changed.notify_all();
    return true;
}

// ---- Threads

class ThreadHandle : public Handle {
public:
    ThreadHandle(uint32_t (*routine)(void*), void* argument);
    ~ThreadHandle() override;

    uint32_t Wait(uint32_t milliseconds) override;
    bool Resume();
    void SetNiceness(int niceness);
    void Terminate();

private:
    static void Run(const std::shared_ptr<ThreadState>& state, uint32_t (*routine)(void*), void* argument);

    std::shared_ptr<ThreadState> state; // the thread may outlive its handle
    std::thread thread;
};

// The order of the members matters: state is declared first and so exists before the thread
// starts. std::thread copies the pointer, which gives the thread a share of its own.
ThreadHandle::ThreadHandle(uint32_t (*routine)(void*), void* argument)
    : state(std::make_shared<ThreadState>())
    , thread(Run, state, routine, argument)
{
}

ThreadHandle::~ThreadHandle()
{
    // A std::thread destroyed while joinable would end the process. Closing the handle just lets
    // the thread run on.
    if (thread.joinable()) {
        thread.detach();
    }
}

void ThreadHandle::Run(const std::shared_ptr<ThreadState>& state, uint32_t (*routine)(void*), void* argument)
{
    // Set before the first wait, so that even a thread that was never resumed can be terminated;
    // its routine then never runs.
    currentThread = state.get();
    try {
        {
            std::unique_lock lock(stateLock);
            state->id = gettid();
            if (state->niceness != 0) {
                setpriority(PRIO_PROCESS, state->id, state->niceness);
            }
            // Every thread starts here as if suspended. The lock is released before the routine is
            // called.
            WaitUntil(lock, state->changed, INFINITE, [&] { return state->resumed; });
        }
        routine(argument);
    } catch (const Termination&) {
    }
    // Destructors of thread-local objects may still wait after this point. No Termination may be
    // thrown there, as nothing would catch it any more.
    currentThread = nullptr;
    const std::lock_guard lock(stateLock);
    state->ended = true;
    state->changed.notify_all();
}

uint32_t ThreadHandle::Wait(uint32_t milliseconds)
{
    std::thread ending;
    {
        std::unique_lock lock(stateLock);
        if (!WaitUntil(lock, state->changed, milliseconds, [&] { return state->ended; })) {
            return WAIT_TIMEOUT;
        }
        // Taken out under the lock, so that only one of several waiters joins. The join comes
        // after the lock is released, because the ending thread needs that lock itself to give up
        // its mutexes, and both would wait forever.
        ending.swap(thread);
    }
    // Not one instruction of the library may run in the thread when its owner goes on to unload it.
    if (ending.joinable()) {
        ending.join();
    }
    return WAIT_OBJECT_0;
}

bool ThreadHandle::Resume()
{
    const std::lock_guard lock(stateLock);
    // There is no count of suspensions: the first call gives false and starts the routine, later
    // ones give true and change nothing.
    const bool wasResumed = std::exchange(state->resumed, true);
    state->changed.notify_all();
    return wasResumed;
}

void ThreadHandle::SetNiceness(int niceness)
{
    const std::lock_guard lock(stateLock);
    state->niceness = niceness;
    // Before the start Run applies the stored value, and after the end the id may belong to
    // another thread. On Linux setpriority with a thread id affects that thread alone.
    if (state->id != 0 && !state->ended) {
        setpriority(PRIO_PROCESS, state->id, niceness);
    }
}

// Stops nothing by force. The thread leaves at its next WaitUntil, or at once if it sleeps in one,
// and the call returns only after it has ended. A routine that never waits there holds up the
// caller until it returns.
void ThreadHandle::Terminate()
{
    {
        const std::lock_guard lock(stateLock);
        state->terminated = true;
        if (state->waitsFor) {
            state->waitsFor->notify_all();
        }
    }
    // Outside the block above, since Wait takes stateLock itself and the lock is not recursive.
    Wait(INFINITE);
}

} // namespace

// ---- Leaving the processor to others

void Sleep(uint32_t milliseconds)
{
    // Nobody else knows this condition, so only the time or a termination ends the sleep. Sleep(0)
    // returns at once, but still lets a terminated thread leave.
    std::condition_variable nothing;
    std::unique_lock lock(stateLock);
    WaitUntil(lock, nothing, milliseconds, [] { return false; });
}

int SwitchToThread() { return sched_yield() == 0; }

// ---- Critical sections

namespace {

pthread_mutex_t* MutexOf(CRITICAL_SECTION* section)
{
    return static_cast<pthread_mutex_t*>(section->section);
}

} // namespace

// Who holds one runs as urgently as the most urgent thread that waits for it. Else the audio thread would
// wait for a thread that the scheduler has set aside.
void InitializeCriticalSection(CRITICAL_SECTION* section)
{
    pthread_mutexattr_t attributes;
    pthread_mutexattr_init(&attributes);
    // A thread may enter a section it already holds and must leave it as often.
    pthread_mutexattr_settype(&attributes, PTHREAD_MUTEX_RECURSIVE);
    pthread_mutexattr_setprotocol(&attributes, PTHREAD_PRIO_INHERIT);
    auto mutex = std::make_unique<pthread_mutex_t>();
    if (pthread_mutex_init(mutex.get(), &attributes) != 0) { // some kernels lend no priorities
        pthread_mutexattr_setprotocol(&attributes, PTHREAD_PRIO_NONE);
        pthread_mutex_init(mutex.get(), &attributes);
    }
    pthread_mutexattr_destroy(&attributes);
    // The section owns the mutex from here on, until DeleteCriticalSection frees it.
    section->section = mutex.release();
}

void EnterCriticalSection(CRITICAL_SECTION* section) { pthread_mutex_lock(MutexOf(section)); }

int TryEnterCriticalSection(CRITICAL_SECTION* section)
{
    return pthread_mutex_trylock(MutexOf(section)) == 0;
}

void LeaveCriticalSection(CRITICAL_SECTION* section) { pthread_mutex_unlock(MutexOf(section)); }

void DeleteCriticalSection(CRITICAL_SECTION* section)
{
    // No thread may hold the section or wait for it here: destroying a locked mutex is undefined.
    pthread_mutex_destroy(MutexOf(section));
    delete MutexOf(section);
}

// ---- Waiting

HANDLE CreateMutexW(void*, int owned, const char16_t*)
{
    auto mutex = std::make_unique<MutexHandle>();
    if (owned) {
        // Nobody else knows the new mutex, so this takes it without sleeping.
        mutex->Wait(INFINITE);
    }
    return ToHandle(mutex.release());
}

int ReleaseMutex(HANDLE handle)
{
    MutexHandle* mutex = FromHandle<MutexHandle>(handle);
    // For a handle of another kind FromHandle has already set its own error, which stays.
    if (mutex && !mutex->Release()) {
        SetLastError(kNotOwner);
        return 0;
    }
    return mutex != nullptr;
}

HANDLE CreateSemaphoreW(void*, int32_t count, int32_t maximum, const char16_t*)
{
    return ToHandle(new SemaphoreHandle(count, maximum));
}

int ReleaseSemaphore(HANDLE handle, int32_t count, int32_t* previous)
{
    SemaphoreHandle* semaphore = FromHandle<SemaphoreHandle>(handle);
    // Counts of 0 or less are refused with the same error as those beyond the maximum.
    if (semaphore && !semaphore->Release(count, previous)) {
        SetLastError(kTooManyPosts);
        return 0;
    }
    return semaphore != nullptr;
}

uint32_t WaitForSingleObject(HANDLE handle, uint32_t milliseconds)
{
    // Accepts every kind of Handle, a process too; the virtual Wait does what suits the kind.
    Handle* object = FromHandle<Handle>(handle);
    return object ? object->Wait(milliseconds) : WAIT_FAILED;
}

int CloseHandle(HANDLE handle)
{
    Handle* object = FromHandle<Handle>(handle);
    // The virtual destructor does what the kind needs, and null is allowed. A thread is not
    // stopped by this.
    delete object;
    return object != nullptr;
}

// ---- Thread-local slots

uint32_t TlsAlloc()
{
    pthread_key_t key;
    // Without a destructor, what a slot still holds at the end of a thread is left to its user to
    // free.
    if (pthread_key_create(&key, nullptr) != 0) {
        SetLastError(kNotEnoughMemory);
        return TLS_OUT_OF_INDEXES;
    }
    return key;
}

int TlsFree(uint32_t slot) { return pthread_key_delete(slot) == 0; }

void* TlsGetValue(uint32_t slot) { return pthread_getspecific(slot); }

int TlsSetValue(uint32_t slot, void* value) { return pthread_setspecific(slot, value) == 0; }

// ---- Threads

HANDLE CreateThread(void*, size_t, uint32_t (*routine)(void*), void* argument, uint32_t flags, uint32_t*)
{
    try {
        auto thread = std::make_unique<ThreadHandle>(routine, argument);
        // The system's thread exists in either case; a suspended one stays in the wait at the
        // start of Run until ResumeThread.
        if (!(flags & CREATE_SUSPENDED)) {
            thread->Resume();
        }
        return ToHandle(thread.release());
    } catch (const std::system_error&) {
        SetLastError(kNotEnoughMemory);
        return nullptr;
    }
}

uint32_t ResumeThread(HANDLE handle)
{
    ThreadHandle* thread = FromHandle<ThreadHandle>(handle);
    if (!thread) {
        return 0xFFFFFFFF;
    }
    // Gives 1 for the call that starts a suspended thread and 0 for each later one.
    return thread->Resume() ? 0 : 1; // how often it was suspended before
}

int SetThreadPriority(HANDLE handle, int priority)
{
    // Raising a priority takes rights that most users lack; without them the thread keeps the one it has.
    static constexpr struct {
        // Niceness runs the other way round: priority -2 becomes 10, and 2 becomes -10. A priority
        // without an entry, such as 3, is refused.
        int priority, niceness;
    } kLevels[] = {{-15, 19}, {-2, 10}, {-1, 5}, {0, 0}, {1, -5}, {2, -10}, {15, -15}};

    ThreadHandle* thread = FromHandle<ThreadHandle>(handle);
    if (!thread) {
        return 0;
    }
    for (const auto& level : kLevels) {
        if (level.priority == priority) {
            thread->SetNiceness(level.niceness);
            return 1;
        }
    }
    SetLastError(kInvalidParameter);
    return 0;
}

int TerminateThread(HANDLE handle, uint32_t)
{
    ThreadHandle* thread = FromHandle<ThreadHandle>(handle);
    if (thread) {
        // Returns after the thread has ended; the handle remains valid and must still be closed.
        thread->Terminate();
    }
    return thread != nullptr;
}
