/*
 * Checks how nested modal loops end and how messages and posted events get through them. The
 * fixture shows one window and makes two more that serve as dialogs; a modal run is begun without
 * waiting, and its answer is looked at after further steps on the same desktop. Results,
 * exceptions, deleted windows and a quit are each sent into running loops to see which of them
 * return, and with what.
 */
#include "gui/window/YGUIThread.h"
#include "gui/window/YWindows.h"
#include "tests/SystemExceptions.h"
#include "tests/TextPrinting.h"
#include "tests/gui/window/YRecordingWindow.h"

namespace {

using enum YModalValue;

struct MessageLoops : testing::Test {
    static YWindowSystem& GetSystem() { return YWindows::Get().GetWindowSystem(); }

    // Begins the call and returns while the loop still runs. The answer is given once ShowModal
    // returns.
    YAnswer<YModalValue> ShowModal(YControl& dialog, YControl& owner)
    {
        return desktop.Begin([&] { return dialog.ShowModal(&owner); });
    }

    // Has to stay the first member, since the windows below are created through it in order of
    // declaration.
    YDesktopDriver desktop;
    YRecordingWindow& window = desktop.Show<YRecordingWindow>();
    YRecordingWindow& outer = desktop.Make<YRecordingWindow>(YPoint{400, 100});
    YRecordingWindow& inner = desktop.Make<YRecordingWindow>(YPoint{700, 100});
};

TEST_F(MessageLoops, EachRunKeepsItsFirstResultUntilItCanReturn)
{
    const auto outerAnswer = ShowModal(outer, window);
    const auto innerAnswer = ShowModal(inner, outer);
    desktop.Run([&] {
        // The outer run cannot return while the inner one is nested in it, so it has to keep Yes
        // and ignore the later No.
        outer.EndModal(Yes);
        outer.EndModal(No);
    });
    EXPECT_FALSE(innerAnswer.IsGiven());

    // None counts as a result too: it ends the inner run, which lets the outer one return as well.
    desktop.Run([&] { inner.EndModal(None); });
    EXPECT_EQ(innerAnswer.Get(), None);
    EXPECT_EQ(outerAnswer.Get(), Yes);

    EXPECT_FALSE(ShowModal(inner, window).IsGiven()) << "nothing of the earlier end is left";
}

TEST_F(MessageLoops, TimersAndPostedEventsEndARunWhateverOthersThrow)
{
    outer.recorder.onTimer = [&] { outer.EndModal(OK); };
    desktop.Run([&] { outer.recorder.SetTimer(5000); });
    const auto byTimer = ShowModal(outer, window);
    // Throws for keyboard events alone. The loop has to survive that and still serve the timer,
    // which is due after 5000.
    outer.recorder.onEvent = [](const YSystemEvent& event) {
        return event.IsKeyboard() ? throw YException("Key") : false;
    };
    desktop.Type("a");
    desktop.AdvanceClock(5000);
    EXPECT_EQ(byTimer.Get(), OK);

    const ExpectSystemExceptions expected;
    YPostedCall failing([] { throw std::bad_alloc(); });
    YPostedCall ending([&] { inner.EndModal(Yes); });
    const auto byEvent = ShowModal(inner, window);
    // Posts both from one call, the failing one first, so its exception must not keep the second
    // from ending the run.
    YGUIThread::Post([&] {
        failing.event.Post({});
        ending.event.Post({});
    });
    desktop.GetMemory().WaitUntilIdle(); // with no further message that might run the rest
    EXPECT_EQ(byEvent.Get(), Yes);
}

TEST_F(MessageLoops, ARunThatNobodyCouldAnswerIsCancelled)
{
    const auto deleted = ShowModal(outer, window);
    desktop.Run([&] { delete &outer; });
    EXPECT_EQ(deleted.Get(), Cancel);

    // The native window is gone before the run starts, so ShowModal has to return by itself.
    desktop.Run([&] { DestroyWindow(GetSystem().GetNativeWindow(inner)); });
    EXPECT_EQ(ShowModal(inner, window).Get(), Cancel);
}

TEST_F(MessageLoops, InnerLoopsPassTheQuitOn)
{
    std::vector<YModalValue> answers;
    desktop.Run([&] {
        answers.push_back(outer.ShowModal(&window));
        MSG next{};
        // Stands in for an outermost loop. It stops at the quit message, which both modal runs
        // must have passed on for the check to hold.
        while (PeekMessageW(&next, nullptr, 0, 0, PM_REMOVE) && next.message != WM_QUIT) {
            DispatchMessageW(&next);
        }
        EXPECT_EQ(next.message, WM_QUIT); // taken here, so that the outermost loop goes on
    });
    desktop.Run([&] { answers.push_back(inner.ShowModal(&outer)); });
    desktop.Run([] {
        GetSystem().Quit();
        GetSystem().ProcessPendingMessages();
    });
    EXPECT_EQ(answers, (std::vector{Cancel, Cancel}));
}

TEST_F(MessageLoops, ThePumpStopsInAFloodAndAlwaysRunsPostedEvents)
{
    int eventsRun = 0;
    YPostedCall counting([&] { ++eventsRun; });
    const auto pump = [&](uint32_t message, int count) {
        return desktop.Run([&] {
            // Empties the queue first, so that the count returned below covers just the messages
            // posted here.
            while (GetSystem().ProcessPendingMessages() > 0) { }
            for (int i = 0; i < count; ++i) {
                PostMessageW(GetSystem().GetNativeWindow(window), message, 0, 0);
            }
            eventsRun = 0;
            counting.event.Post({});
            const int32_t dispatched = GetSystem().ProcessPendingMessages();
            EXPECT_EQ(eventsRun, 1);
            return dispatched;
        });
    };
    EXPECT_EQ(pump(WM_HELP, 0), 0);
    // One call stops after 1024 of the 2000 messages, yet the posted event has run. That event is
    // not counted, as the case without messages gives 0.
    EXPECT_EQ(pump(WM_HELP, 2000), 1024);
    EXPECT_EQ(pump(WM_TIMER, 12), 11);
}

TEST_F(MessageLoops, AnotherThreadsCallsLeaveTheWindowsWorking)
{
    // These calls come from the test's own thread and not through Run. The click afterwards shows
    // that the windows still receive input.
    GetSystem().GetWindowRect(window);
    GetSystem().ShowWindow(outer);
    desktop.Settle();
    EXPECT_EQ(&desktop.GetTopWindow(), &outer);

    desktop.Click(window.recorder);
    EXPECT_EQ(window.recorder.Count(YEventType::LeftUp), 1u);
}

} // namespace
