#include "core/threads/YThread.h"

#include "core/Globals.h"
#include "tests/SystemExceptions.h"

#include <gtest/gtest.h>

#include <functional>

namespace {

// A base class that comes first, and so is destroyed last.
struct EndNotice {
    ~EndNotice()
    {
        if (onDestroyed) {
            onDestroyed->Unlock();
        }
    }
    YSemaphore* onDestroyed = nullptr;
};

class Worker : public EndNotice, public YThread {
public:
    explicit Worker(std::function<int32_t(Worker&)> body, YWakeUp wakeUp = YWakeUp::Once)
        : YThread(wakeUp)
        , body(std::move(body))
    {
    }
    ~Worker() override { Stop(); }

    using YThread::WaitForWakeUp;

private:
    int32_t Run() override { return body(*this); }

    std::function<int32_t(Worker&)> body;
};

int32_t RunUntilStopped(Worker& worker)
{
    while (!worker.IsStopRequested()) {
        worker.WaitForWakeUp(-1);
    }
    return 3;
}

} // namespace

TEST(YThread, TellsItsExitCodeThroughTheProcessorItWasGiven)
{
    struct Owner : YEventTarget {
        void OnFinished(YOnThreadNotifyParams& params)
        {
            exitCode = static_cast<YThread*>(params.sender)->GetExitCode();
        }
        int32_t exitCode = 0;
    };
    struct Processor : YEventProcessor {
        void Signal() override { signalled.Unlock(); }
        YSemaphore signalled;
    };

    const struct {
        int32_t (*body)(Worker&);
        int32_t exitCode;
    } cases[] = {
        {[](Worker&) { return 5; }, 5},
        {[](Worker&) -> int32_t { throw 1; }, -1},
    };
    const ExpectSystemExceptions expected;
    for (const auto& each : cases) {
        Owner owner;
        Processor processor;
        Worker worker(each.body);
        worker.SetEventProcessor(&processor);
        worker.OnFinished.AddHandler<&Owner::OnFinished>(&owner);
        EXPECT_EQ(worker.GetExitCode(), -2);
        worker.Start();
        processor.signalled.Lock(-1);
        EXPECT_EQ(owner.exitCode, 0) << "not on the ending thread";
        processor.ExecuteEvents();
        EXPECT_EQ(owner.exitCode, each.exitCode);
    }
}

TEST(YThread, StopsWhenAskedAndStartsAgain)
{
    YSemaphore started;
    Worker worker([&](Worker& self) {
        started.Unlock();
        return RunUntilStopped(self);
    });
    EXPECT_TRUE(worker.Wait()) << "never started";
    worker.SetPriority(YThread::Priority::Lowest);
    for (int i = 0; i < 2; ++i) {
        worker.Start();
        started.Lock(-1);
        EXPECT_FALSE(worker.Wait(1));
        worker.RequestStop();
        EXPECT_TRUE(worker.Wait());
    }
}

TEST(YThread, ADestroyedOneStopsFirstAndDoesNotRunWhenItNeverStarted)
{
    int runs = 0;
    const auto body = [&](Worker& self) {
        ++runs;
        return RunUntilStopped(self);
    };
    {
        Worker neverStarted(body);
        neverStarted.SetPriority(YThread::Priority::Low);
    }
    EXPECT_EQ(runs, 0);
    Worker running(body);
    running.Start();
}

TEST(YThread, AWakeUpThatStaysServesEveryWait)
{
    Worker worker(
        [](Worker& self) {
            self.WaitForWakeUp(-1);
            self.WaitForWakeUp(-1);
            return 0;
        },
        YWakeUp::Stays);
    worker.WakeUp();
    worker.Start();
    EXPECT_TRUE(worker.Wait());
}

TEST(YThread, CanDeleteItself)
{
    YSemaphore destroyed;
    auto* worker = new Worker([](Worker&) { return 0; });
    worker->onDestroyed = &destroyed;
    worker->DeleteWhenFinished();
    worker->Start();
    EXPECT_EQ(destroyed.Lock(-1), 0);
}

TEST(YThread, IsEndedByForceWhileTheLibraryIsUnloaded)
{
    YSemaphore destroyed;
    const auto ignoreStop = [](Worker& self) -> int32_t {
        for (;;) {
            self.WaitForWakeUp(-1);
        }
    };
    Worker worker(ignoreStop);
    worker.Start();
    auto* ownerless = new Worker(ignoreStop);
    ownerless->onDestroyed = &destroyed;
    ownerless->DeleteWhenFinished();
    ownerless->Start();

    LibraryUnloading = true;
    EXPECT_TRUE(worker.Wait());
    EXPECT_TRUE(ownerless->Wait());
    LibraryUnloading = false;
    EXPECT_EQ(destroyed.Lock(0), 0);
}
