/*
 * Runs a system thread around the virtual Run. Start, SetPriority, Wait and an owner's Stop go
 * through ownerLock, and the first two create the thread suspended if there is none; the new
 * thread passes from Enter through Run to Finish. A stop is only a request: the flag is set first,
 * then the semaphore wakes a waiting body, which finds it. Once the end has been seen, WaitForEnd
 * drops the handle and resets the state, so that Start can create another thread.
 */
#include "core/threads/YThread.h"

#include "core/Globals.h"
#include "core/text/Translation.h"

namespace {

constexpr int32_t kFailed = -1;

thread_local const YThread* currentThread = nullptr;

} // namespace

YThread::~YThread() { Stop(); }

void YThread::SetPriority(Priority priority)
{
    static constexpr int kSystemPriorities[] = {-15, -2, -1, 0, 1, 2, 15};

    const YLockGuard guard(ownerLock);
    Create();
    if (!SetThreadPriority(handle, kSystemPriorities[static_cast<int>(priority)])) {
        throw TranslatedError(YErrorKind::General, "Could not set thread priority.");
    }
}

void YThread::Start()
{
    const YLockGuard guard(ownerLock);
    stopRequested = false;
    Create();
    ResumeThread(handle);
}

void YThread::RequestStop()
{
    stopRequested = true;
    WakeUp();
}

bool YThread::Wait(int milliseconds)
{
    bool terminated;
    {
        const YLockGuard guard(ownerLock);
        terminated = handle && LibraryUnloading;
        if (!WaitForEnd(milliseconds)) {
            return false;
        }
    }
    // A thread ended by force does not get to delete the object, so the waiter does. The guard
    // must be gone by now, because ownerLock is a member.
    if (terminated && deletesItself) {
        delete this;
    }
    return true;
}

void YThread::WaitForWakeUp(int milliseconds)
{
    // With Stays the count just taken is put back, so later waits pass at once too; a timeout puts
    // nothing back.
    if (wakeUps.Lock(milliseconds) == 0 && wakeUp == YWakeUp::Stays) {
        wakeUps.Unlock();
    }
}

void YThread::Stop()
{
    // Reached when Finish deletes the object on its own thread, where waiting for the end would
    // never return.
    if (currentThread == this) {
        if (handle) {
            CloseHandle(handle);
            handle = nullptr;
        }
        return;
    }
    const YLockGuard guard(ownerLock);
    if (handle) {
        RequestStop();
        ResumeThread(handle); // one that was never started must see the request too
        WaitForEnd(-1);
    }
}

void YThread::Create()
{
    if (!handle) {
        handle = CreateThread(nullptr, 0, Enter, this, CREATE_SUSPENDED, nullptr);
        if (!handle) {
            throw TranslatedError(YErrorKind::General, "Could not create system thread.");
        }
    }
}

bool YThread::WaitForEnd(int milliseconds)
{
    if (!handle) {
        return true;
    }
    if (LibraryUnloading) {
        terminated = true;
        TerminateThread(handle, static_cast<uint32_t>(kFailed));
    } else if (WaitForSingleObject(handle, static_cast<uint32_t>(milliseconds)) == WAIT_TIMEOUT) {
        return false;
    }
    CloseHandle(handle);
    handle = nullptr;
    exitCode = kNotRun;
    stopRequested = false;
    return true;
}

uint32_t YThread::Enter(void* argument)
{
    YThread* thread = static_cast<YThread*>(argument);
    // A thread that Stop resumes without a Start leaves here, with neither Run nor Finish.
    if (thread->stopRequested) {
        return 0;
    }
    currentThread = thread;
    int32_t exitCode = kFailed;
    try {
        exitCode = thread->Run();
    } catch (...) {
        if (!thread->terminated) { // by this exception
            ReportSystemException("YThread::Run");
        }
    }
    thread->exitCode = exitCode;
    if (!thread->terminated) {
        thread->Finish();
    }
    return static_cast<uint32_t>(exitCode);
}

void YThread::Finish()
{
    try {
        OnRunFinished();
        if (eventProcessor) {
            OnFinished.Post({this}, *eventProcessor);
            eventProcessor->Signal();
        }
        if (deletesItself) {
            {
                // Start holds ownerLock until ResumeThread has returned. Taking it once waits for
                // that, and the scope releases it before the delete destroys it.
                const YLockGuard ownerHasLeftStart(ownerLock);
            }
            delete this;
        }
    } catch (...) {
        ReportSystemException("YThread::Finish");
    }
}
