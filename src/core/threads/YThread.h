#pragma once

#include "core/threads/YEvent.h"

#include <atomic>

// Whether a wake-up serves one wait of the thread or stays in force for all that follow.
enum class YWakeUp { Once, Stays };

// A thread of the framework. The derived class supplies the body, which works in rounds:
//
//     int32_t Run() override
//     {
//         while (!IsStopRequested()) {
//             ...
//             WaitForWakeUp(50);
//         }
//         return 0;
//     }
//
// Its destructor calls Stop first, since the body uses its fields.
class YThread : public YObject {
public:
    enum class Priority { Idle, Lowest, Low, Normal, High, Highest, Critical };

    explicit YThread(YWakeUp wakeUp = YWakeUp::Once)
        : wakeUp(wakeUp)
    {
    }
    YThread(const YThread&) = delete;
    YThread& operator=(const YThread&) = delete;
    ~YThread() override;

    void SetPriority(Priority priority); // before or after Start
    void Start(); // again only after Wait has seen the end
    void WakeUp() { wakeUps.Unlock(); }
    void RequestStop();
    bool IsStopRequested() const { return stopRequested; }

    // True when the thread has ended or there is none, false when the time in milliseconds passed (-1: for
    // ever). While the library is being unloaded the thread is ended by force.
    bool Wait(int milliseconds = -1);

    // What Run returned; -1 after an exception, -2 until then and again after Wait.
    int32_t GetExitCode() const { return exitCode; }

    // Where OnFinished is posted; null posts nothing.
    void SetEventProcessor(YEventProcessor* processor) { eventProcessor = processor; }
    YEvent<YOnThreadNotifyParams> OnFinished;

    // The object is deleted by its own thread in the end: only the unloading of the library may wait for it.
    void DeleteWhenFinished() { deletesItself = true; }

protected:
    virtual int32_t Run() { return 0; }
    virtual void OnRunFinished() { }

    void WaitForWakeUp(int milliseconds);

    // For the destructor: asks the thread to end and waits for it. Called by the thread itself it only lets
    // go of it.
    void Stop();

private:
    static uint32_t Enter(void* thread);
    void Finish();
    void Create();
    bool WaitForEnd(int milliseconds);

    HANDLE handle = nullptr;
    YMutex ownerLock; // for those who create, start, wait and destroy; never taken by the body
    YSemaphore wakeUps;
    const YWakeUp wakeUp;
    YEventProcessor* eventProcessor = nullptr;
    std::atomic<int32_t> exitCode = kNotRun;
    std::atomic<bool> stopRequested = false;
    std::atomic<bool> terminated = false;
    bool deletesItself = false;

    static constexpr int32_t kNotRun = -2;
};
