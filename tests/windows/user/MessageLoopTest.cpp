/*
 * Tests the order in which a window gets its messages, and timers and double clicks to the
 * millisecond. Input, clock steps and window calls are queued on a MemoryDesktop first, then Run
 * lets it work until idle and takes the logged lines. Time is moved by the tests themselves, so
 * clicks without a clock step between them count as simultaneous. The last test instead runs a
 * real message loop in a thread of its own.
 */
#include "tests/windows/user/LoggedWindows.h"

#include "windows/user/memory/MemoryDesktop.h"

#include <gtest/gtest.h>

#include <future>
#include <thread>

// The queue and the books where order and time matter, on the desktop whose clock can be set.

namespace {

class MessageLoop : public testing::Test {
protected:
    MessageLoop() { Run({}); }

    Lines Run(const Lines& words)
    {
        desktop.WaitUntilIdle();
        return windows.Take(words);
    }

    // Has to come first, as LoggedWindows connects to it when constructed.
    MemoryDesktop desktop;
    LoggedWindows windows;
    HWND window = windows.Show(u"w", {100, 100, 300, 200});
};

TEST_F(MessageLoop, GivesCallsThenPostsThenInputThenPaintThenTimers)
{
    SetTimer(window, 7, 50, nullptr);
    desktop.AdvanceClock(50);
    InvalidateRect(window, nullptr, false);
    desktop.PressKey(VK_LEFT);
    PostMessageW(window, WM_USER, 1, 0);
    PostMessageW(window, WM_USER, 2, 0);
    // Queued last but expected first: the events are set up roughly in reverse, and none is
    // delivered before Run.
    Desktop::QueueCall([&] { MoveWindow(window, 100, 100, 9, 9, true); });
    EXPECT_EQ(Run({"w: "}),
        (Lines{"w: size 9,9", "w: posted 1", "w: posted 2", "w: key down 37", "w: paint", "w: timer 7"}));
}

TEST_F(MessageLoop, MovesAreMergedAndStarveNeitherPaintNorTimer)
{
    SetTimer(window, 1, 50, nullptr);
    int moves = 0;
    windows.handler = [&](const MSG& message) {
        // The first two moves each make a paint and a timer due and queue two more moves. Of these
        // the later replaces 199,199, so the log shows 1,0 and then 2,0. The third move queues
        // nothing, which ends the chain.
        if (message.message == WM_MOUSEMOVE && ++moves < 3) {
            InvalidateRect(window, nullptr, false);
            desktop.AdvanceClock(50);
            desktop.MovePointer({199, 199});
            desktop.MovePointer({100 + moves, 100});
        }
        return false;
    };
    desktop.MovePointer({100, 100});
    EXPECT_EQ(Run({"w: "}),
        (Lines{"w: move 0,0", "w: paint", "w: timer 1", "w: move 1,0", "w: paint", "w: timer 1",
            "w: move 2,0"}));
}

TEST_F(MessageLoop, APositionCountsFromWhereTheWindowIsAtDelivery)
{
    desktop.MovePointer({150, 150});
    // The pointer's move is still queued. Delivered after this, it reads 150 - 140 = 10 and 150 -
    // 130 = 20, not 50,50.
    SetWindowPos(window, nullptr, 140, 130, 0, 0, SWP_NOSIZE);
    EXPECT_EQ(Run({"move", "size"}), Lines{"w: move 10,20"});
}

TEST_F(MessageLoop, TimersRestartTickOnceAndBearTheWrapOfTheClock)
{
    desktop.SetClock(UINT32_MAX - 120);
    SetTimer(window, 1, 100, nullptr);
    desktop.AdvanceClock(60);
    // Restarts the 100 ms at UINT32_MAX - 60, so the timer is due past the wrap, at 39. The first
    // start would have been due 40 ms from here, but after 99 there is still no tick.
    SetTimer(window, 1, 100, nullptr);
    EXPECT_EQ(Run({"timer"}), Lines{});
    desktop.AdvanceClock(99);
    EXPECT_EQ(Run({"timer"}), Lines{});
    desktop.AdvanceClock(1);
    EXPECT_EQ(Run({"timer"}), Lines{"w: timer 1"});
    desktop.AdvanceClock(1000);
    EXPECT_EQ(Run({"timer"}), Lines{"w: timer 1"});
    // The timer is overdue again, but KillTimer comes before the delivery and must drop the tick.
    desktop.AdvanceClock(1000);
    KillTimer(window, 1);
    EXPECT_EQ(Run({"timer"}), Lines{});
}

TEST_F(MessageLoop, ASecondPressSoonAndNearIsADoubleClickAndAThirdIsNot)
{
    // A pair may be 500 ms and 4 pixels apart (110 to 114), but not 501 ms or 5 pixels (114 to
    // 119). The third press follows a double one at once and still starts anew.
    const struct {
        uint32_t pause;
        int x;
        bool isDouble;
    } presses[] = {{0, 110, false}, {500, 114, true}, {0, 114, false}, {501, 114, false}, {0, 119, false},
        {0, 119, true}};
    for (const auto& [pause, x, isDouble] : presses) {
        desktop.AdvanceClock(pause);
        desktop.MovePointer({x, 100});
        desktop.PressButton(MouseButton::Left);
        desktop.ReleaseButton(MouseButton::Left);
        EXPECT_EQ(Run({"double"}).size(), isDouble) << pause << " " << x;
    }
}

TEST_F(MessageLoop, WhatTheFirstHalfOfADoubleClickOpenedKeepsTheFocus)
{
    const auto click = [&] {
        desktop.PressButton(MouseButton::Left);
        desktop.ReleaseButton(MouseButton::Left);
        Run({});
    };
    desktop.MovePointer({110, 110});
    click();
    const HWND entry = windows.Show(u"entry", {400, 400, 500, 450});
    // Presses the first window again, but as the second half of a pair it must not take the focus
    // from the entry.
    click();
    EXPECT_EQ(GetFocus(), entry);
    click();
    EXPECT_EQ(GetFocus(), window) << "a further click is meant";
}

TEST_F(MessageLoop, TheSecondHalfOfADoubleClickPressesNothingInWhatTheFirstOpened)
{
    const auto click = [&] {
        desktop.PressButton(MouseButton::Left);
        desktop.ReleaseButton(MouseButton::Left);
        return Run({"press", "release"}).size();
    };
    desktop.MovePointer({110, 110});
    EXPECT_EQ(click(), 2u);
    windows.Show(u"dialog", {100, 100, 300, 200});
    EXPECT_EQ(click(), 0u);
    EXPECT_EQ(click(), 2u) << "a further click is meant";

    windows.Show(u"message", {100, 100, 300, 200});
    desktop.AdvanceClock(501);
    EXPECT_EQ(click(), 2u) << "a late click is meant";
}

TEST_F(MessageLoop, TheSecondHalfOfADoubleClickPressesNothingUnderWhatTheFirstClosed)
{
    const auto click = [&] {
        desktop.PressButton(MouseButton::Left);
        desktop.ReleaseButton(MouseButton::Left);
        return Run({"w: press", "w: release", "w: double"}).size();
    };
    desktop.MovePointer({110, 110});
    for (const bool isMenu : {false, true}) {
        const HWND popUp = windows.Make(u"pop-up", {100, 100, 300, 200});
        Desktop::MarkAsMenu(popUp, isMenu);
        ShowWindow(popUp, SW_SHOWNORMAL);
        desktop.AdvanceClock(501);
        EXPECT_EQ(click(), 0u);
        ShowWindow(popUp, SW_HIDE);
        // The second half of a pair does not reach the window under a closed pop-up, unless that
        // was a menu: then press and release both arrive.
        EXPECT_EQ(click(), isMenu ? 2u : 0u);
        desktop.AdvanceClock(501);
        EXPECT_EQ(click(), 2u) << "a further click is meant";
    }
}

TEST_F(MessageLoop, APaintThatDoesNotBeginComesAgain)
{
    int refusals = 0;
    // Refuses two paints and lets the third through, which paints and so makes the area valid.
    windows.handler = [&](const MSG& message) { return message.message == WM_PAINT && ++refusals < 3; };
    InvalidateRect(window, nullptr, false);
    EXPECT_EQ(Run({"paint"}).size(), 3u);
}

TEST_F(MessageLoop, ACharacterBeyondSixteenBitsComesAsTwo)
{
    desktop.TypeText(u"\U0001F3B5");
    // 0x1F3B5 - 0x10000 is 0xF3B5. Its upper bits, 0x3C, give 0xD83C = 55356 and its lower ten,
    // 0x3B5, give 0xDFB5 = 57269.
    EXPECT_EQ(Run({"character"}), (Lines{"w: character 55356", "w: character 57269"}));
}

TEST_F(MessageLoop, FindsTheNearestMonitor)
{
    desktop.SetMonitors(
        {{0, {0, 0, 800, 600}, {0, 20, 800, 600}}, {0, {800, 0, 1800, 900}, {800, 0, 1800, 870}}});
    // The bottom of the work area tells the monitors apart. 700,890 lies 290 below the first but
    // just 100 left of the second, so it gets 870.
    for (const auto& [point, bottom] :
        {std::pair{POINT{799, 10}, 600}, {{800, 10}, 870}, {{700, 890}, 870}, {{-50, -50}, 600}}) {
        MONITORINFO info{};
        GetMonitorInfoW(MonitorFromPoint(point, MONITOR_DEFAULTTONEAREST), &info);
        EXPECT_EQ(info.rcWork.bottom, bottom) << point.x;
    }
}

TEST(WindowThread, IsWokenByOtherThreadsAndFoundIdleOnlyWhenItIsDone)
{
    MemoryDesktop desktop;
    std::promise<HWND> shown;
    int posts = 0;
    int paints = 0;
    std::thread thread([&] {
        LoggedWindows windows;
        windows.handler = [&](const MSG& message) {
            paints += message.message == WM_PAINT;
            // A message posts the next until the count reaches a multiple of ten, so one post from
            // outside makes ten. Idle must not be reported in the middle of such a chain.
            if (message.message == WM_USER && ++posts % 10 != 0) {
                PostMessageW(message.hwnd, WM_USER, 0, 0);
            }
            return false;
        };
        shown.set_value(windows.Show(u"w", {0, 0, 10, 10}));
        for (MSG message; GetMessageW(&message, nullptr, 0, 0);) {
            DispatchMessageW(&message);
        }
    });
    const HWND window = shown.get_future().get();
    EXPECT_FALSE(Desktop::Connect());
    for (int round = 1; round <= 200; ++round) {
        PostMessageW(window, WM_USER, 0, 0);
        desktop.WaitUntilIdle();
        EXPECT_EQ(posts, 10 * round);
        InvalidateRect(window, nullptr, false);
        desktop.WaitUntilIdle();
        // The 1 is the paint from when the window was first shown.
        EXPECT_EQ(paints, 1 + round);
    }
    // PostQuitMessage ends the loop of the thread that calls it, so it has to run in the window's
    // thread.
    Desktop::QueueCall([] { PostQuitMessage(0); });
    thread.join();
    EXPECT_FALSE(Desktop::QueueCall([] {}));
}

} // namespace
