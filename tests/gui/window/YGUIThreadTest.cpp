/*
 * Checks the life of the one GUI thread: how it starts, fails to start, ends with the last module
 * hold, and is left when the process exits. It also checks the ways to hand work to it, which are
 * calls that wait, posts that do not, and host keys that must be answered quickly. Several tests
 * set up their own in-memory desktop and start the thread by hand, others let the desktop driver
 * do so. The order in which nested modal runs unwind at closing is recorded in a string.
 */
#include "gui/window/YGUIThread.h"

#include "gui/window/YWindows.h"
#include "tests/EnvironmentVariable.h"
#include "tests/TextPrinting.h"
#include "tests/gui/YPlainStyle.h"
#include "tests/gui/window/YRecordingWindow.h"

#include <future>
#include <latch>

namespace {

void InitializeGUI() { InitializeYWindows(GetModuleInstance(), std::make_unique<YPlainStyle>()); }

// Keeps the GUI thread from its messages for a scope.
class YBusyThread {
public:
    YBusyThread()
    {
        // The posted function holds its own share of the latch, because it may still be waking
        // from the wait when this object is already gone.
        YGUIThread::Post([release = release] { release->wait(); });
    }
    ~YBusyThread() { release->count_down(); }

private:
    std::shared_ptr<std::latch> release = std::make_shared<std::latch>(1);
};

TEST(YGUIThread, AFailedStartLeavesNothingAndTheNextOneWorks)
{
    const YModuleHold module;
    {
        const EnvironmentVariable display("DISPLAY", "");
        EXPECT_FALSE(YGUIThread::Start(InitializeGUI));
    }
    const MemoryDesktop memory;
    // An exception during the set-up is turned into a failed start, and the link to the window
    // system must be empty again afterwards.
    EXPECT_FALSE(YGUIThread::Start([] { throw YException("No style."); }));
    EXPECT_EQ(WindowSystemLink, nullptr);
    // Without a thread the function is not run, and the result says so. Deleting an instance
    // cannot be skipped like that, so it is done on the calling thread instead.
    EXPECT_FALSE(YGUIThread::Call([] { FAIL(); }));
    bool wasDeletedHere = false;
    RunInstanceDeletion(nullptr, [&] { wasDeletedHere = !YGUIThread::IsCurrent(); });
    EXPECT_TRUE(wasDeletedHere);

    ASSERT_TRUE(YGUIThread::Start(InitializeGUI));
    // The thread is already running, so this start succeeds without running its function.
    EXPECT_TRUE(YGUIThread::Start([] { FAIL() << "one thread serves all"; }));
    EXPECT_TRUE(YGUIThread::Call([] { EXPECT_TRUE(WindowSystemLink.load()->IsGUIThread()); }));
    // What is thrown on the GUI thread comes out of Call on the thread that asked.
    EXPECT_EQ(MessageOf([] { YGUIThread::Call([] { throw YException("Refused."); }); }), "Refused.");
    YGUIThread::End();
}

TEST(YGUIThread, EndsWithTheLastInstanceWhileTheModuleIsWhole)
{
    struct YLastStyle : YPlainStyle {
        explicit YLastStyle(bool& endedWell)
            : endedWell(endedWell)
        {
        }
        ~YLastStyle() override
        {
            // The destructor is the last point at which the style can look around. It must run on
            // the GUI thread, with the same module and the font library still there.
            endedWell = YGUIThread::IsCurrent() && &GetModuleInstance() == module && FontLibrary;
        }

        bool& endedWell;
        YModule* module = &GetModuleInstance();
    };
    const MemoryDesktop memory;
    // The second round shows that a thread that has ended can be started anew in the same process.
    for (int round = 0; round < 2; ++round) {
        bool endedWell = false;
        auto instance = std::make_unique<YModuleHold>();
        ASSERT_TRUE(YGUIThread::Start(
            [&] { InitializeYWindows(GetModuleInstance(), std::make_unique<YLastStyle>(endedWell)); }));
        // The last hold is dropped on the GUI thread itself. The thread must have ended fully when
        // this returns, since endedWell and the state below are read at once.
        RunInstanceDeletion(nullptr, [&] {
            EXPECT_TRUE(YGUIThread::IsCurrent());
            instance.reset();
        });
        EXPECT_TRUE(endedWell);
        EXPECT_FALSE(YGUIThread::IsRunning());
        EXPECT_EQ(WindowSystemLink, nullptr);
        EXPECT_EQ(YWindows::Find(), nullptr);
    }
}

TEST(YGUIThread, ExitWithAnOpenDialogCancelsItFirst)
{
    // This style runs the test program afresh for the child, which is needed because forking a
    // process with several threads would take just one of them along.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto exitUnderDialog = [] {
        static MemoryDesktop* const memory = new MemoryDesktop; // never deleted, as a display is not
        static const YModuleHold* const instance = new YModuleHold;
        YGUIThread::Start(InitializeGUI);
        // Posted, not called: the dialog keeps its function busy, and the main thread has to go on
        // to the exit.
        YGUIThread::Post([] {
            const YModalValue answer = YRecordingWindow().ShowModal(nullptr);
            std::fputs(answer == YModalValue::Cancel ? "cancelled" : "answered", stderr);
        });
        // Waiting for the desktop to be idle makes sure that the dialog is open when the exit
        // begins.
        std::exit(instance && memory->WaitUntilIdle() ? 0 : 1);
    };
    EXPECT_EXIT(exitUnderDialog(), testing::ExitedWithCode(0), "cancelled");
}

TEST(YGUIThread, RunsWhatAnotherThreadPostedWithoutAnyOtherMessage)
{
    std::promise<bool> onGUIThread;
    YPostedCall call([&] { onGUIThread.set_value(YGUIThread::IsCurrent()); });
    YDesktopDriver desktop;
    desktop.Settle();
    PostToGUI(call.event, {});

    // The wait has a limit, so that a post that wakes nobody fails the test and does not hang it.
    std::future<bool> ran = onGUIThread.get_future();
    ASSERT_EQ(ran.wait_for(std::chrono::seconds(30)), std::future_status::ready);
    EXPECT_TRUE(ran.get());
}

TEST(YGUIThread, ClosingEndsAllRunsAndComesAfterAllOtherWork)
{
    std::string order;
    YPostedCall posted([&] { order += "event "; });
    YDesktopDriver desktop;
    const auto runDialog = [&](const std::string& name) {
        order +=
            YRecordingWindow().ShowModal(YWindows::Get().windows[0]) == YModalValue::Cancel ? name : "? ";
    };
    desktop.Show<YRecordingWindow>();
    // Three pieces of work lie nested on the GUI thread: the first dialog, the second one inside
    // its loop, and a pumping loop inside that. Closing unwinds them from the inside, hence "work
    // second first". The "late" dialog is opened during the unwinding and is cancelled at once,
    // and the event it is followed by comes after that.
    desktop.Run([&] {
        runDialog("first ");
        runDialog("late ");
        posted.event.Post({});
    });
    desktop.Run([&] { runDialog("second "); });
    desktop.AcceptPumping(true);
    desktop.Run([&] {
        while (!YWindows::AreRunsEnding(*YWindows::Get().windows[0])) {
            YWindows::Get().GetWindowSystem().ProcessPendingMessages();
        }
        order += "work ";
    });
    // This has to wait until no nested run is left, so it comes after the posted event and before
    // the closing function.
    YWindows::RunFromOutermostLoop([&] { order += "outermost "; });
    desktop.Settle();
    EXPECT_EQ(order, "") << "that alone ends nothing";

    YGUIThread::CallToClose(nullptr, [&] { order += "closing"; });
    EXPECT_EQ(order, "work second first late event outermost closing");

    desktop.AcceptPumping(false);
    // Once the closing is over, a new dialog stays open again and is not cancelled.
    EXPECT_FALSE(desktop.Begin([] { return YRecordingWindow().ShowModal(nullptr); }).IsGiven());
}

TEST(YGUIThread, AKeyNeverKeepsTheHostWaiting)
{
    YDesktopDriver desktop;

    // On a busy machine even the idle thread may be late, and the key is then withdrawn.
    const auto sendUntilBegun = [](const std::function<bool()>& handle) {
        // The flag is shared with the sent function, which may outlast this call. It tells a key
        // that was withdrawn, and is sent again, from one that was really handled with the answer
        // false.
        const auto begun = std::make_shared<std::atomic<bool>>(false);
        bool answer = false;
        while (!*begun) {
            answer = YGUIThread::CallWithKey([=] {
                *begun = true;
                return handle();
            });
        }
        return answer;
    };
    EXPECT_TRUE(sendUntilBegun([] { return true; }));
    EXPECT_FALSE(sendUntilBegun([] { return false; }));
    {
        // The thread cannot take the key in time, so the host is told that it was not used. The
        // function must not run later either, when the thread is free again.
        const YBusyThread busy;
        EXPECT_FALSE(YGUIThread::CallWithKey([] {
            ADD_FAILURE() << "the host has used this key itself";
            return true;
        }));
    }
    // The handler has begun but is held up by the dialog, so the key counts as used. The false
    // that it would return later has no say.
    EXPECT_TRUE(sendUntilBegun([] {
        YRecordingWindow().ShowModal(nullptr);
        return false;
    }));
    desktop.Settle();
    EXPECT_TRUE(desktop.IsShown("recorder"));
}

} // namespace
