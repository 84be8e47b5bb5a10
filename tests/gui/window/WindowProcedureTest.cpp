/*
 * Feeds simulated mouse, keyboard, timer, focus and system messages to windows and checks what
 * reaches their controls. The fixture shows one recording window; its recorder logs the events it
 * is given, and the result of onEvent says whether an event counts as taken. A test drives the
 * desktop, then reads the entries of one event type from the log, which grows until a test clears
 * it. Flags of the recorder or the window are changed in between to see how delivery follows them.
 */
#include "gui/window/YWindows.h"
#include "tests/SystemExceptions.h"
#include "tests/TextPrinting.h"
#include "tests/gui/window/YRecordingWindow.h"

namespace {

using enum YEventType;

struct WindowProcedure : testing::Test {
    HWND GetHandle(const YControl& control)
    {
        return desktop.Run([&] { return YWindows::Get().GetWindowSystem().GetNativeWindow(control); });
    }

    // Members are built in this order: the window needs the desktop, and the recorder is part of
    // the window.
    YDesktopDriver desktop;
    YRecordingWindow& window = desktop.Show<YRecordingWindow>();
    YRecorder& recorder = window.recorder;
};

TEST_F(WindowProcedure, TellsEachButtonWithPlaceAndKeys)
{
    const struct {
        MouseButton button;
        uint32_t bit, keys;
        YEventType down, up, doubleClick;
    } cases[] = {
        {MouseButton::Left, YMouseButton::Left, YKey::Ctrl, LeftDown, LeftUp, LeftDoubleClick},
        {MouseButton::Middle, YMouseButton::Middle, YKey::Alt, MiddleDown, MiddleUp, MiddleDoubleClick},
        {MouseButton::Right, YMouseButton::Right, YKey::Shift, RightDown, RightUp, RightDoubleClick},
    };
    // The log is not cleared between the cases, but each one counts only its own three event
    // types.
    for (const auto& [button, bit, keys, down, up, doubleClick] : cases) {
        desktop.DoubleClick({recorder, YPoint{30, 20}}, keys, button);

        EXPECT_EQ(recorder.Count(doubleClick), 1u);
        EXPECT_EQ(recorder.Count(up), 2u);
        // At the release the button's own bit is gone and just the key is left, whereas a press
        // carries both.
        EXPECT_EQ(recorder.GetEvents(up).at(0).modifiers, keys);
        ASSERT_EQ(recorder.Count(down), 2u) << "a double click that nobody takes comes again as a press";
        for (const YSystemEvent& press : recorder.GetEvents(down)) {
            EXPECT_EQ(press.modifiers, bit | keys);
            EXPECT_EQ((YPoint{press.x, press.y}), (recorder.windowPosition + YPoint{30, 20}));
        }
    }

    recorder.events.clear();
    // Now the double click is taken, so no second press follows: one LeftDown instead of two.
    recorder.onEvent = [](const YSystemEvent& event) { return event.IsDoubleClick(); };
    desktop.DoubleClick(recorder);
    EXPECT_EQ(recorder.Count(LeftDown), 1u);
}

TEST_F(WindowProcedure, TellsWheelAndDragsInWindowPixels)
{
    desktop.TurnWheel({recorder, YPoint{5, 6}}, -1);
    const YSystemEvent wheel = recorder.GetEvents(MouseWheel).at(0);
    EXPECT_EQ((YPoint{wheel.x, wheel.y}), (recorder.windowPosition + YPoint{5, 6}));
    EXPECT_EQ(GetWheelSteps(wheel), -1);

    desktop.DragTo(recorder, YTarget::OnScreen({60, 70}));
    // The window lies at 100, 100 on the screen, so a release at 60, 70 is told as -40, -30. It
    // still goes to the recorder though it happened outside the window, and the coordinates have
    // to keep their sign.
    const YSystemEvent release = recorder.GetEvents(LeftUp).at(0);
    EXPECT_EQ((YPoint{release.x, release.y}), (YPoint{-40, -30}));

    // A step is a delta of 120, rounded towards zero, but the least movement counts as one: 119
    // and -1 give a whole step, 239 gives one and -250 two.
    for (const auto& [delta, steps] : {std::pair{0, 0}, {-1, -1}, {119, 1}, {239, 1}, {-250, -2}}) {
        EXPECT_EQ(GetWheelSteps({.wheelDelta = delta}), steps);
    }
}

TEST_F(WindowProcedure, WithoutTheFocusOnlyAPressCounts)
{
    // Turning the wheel moves the mouse there first. Either both events arrive or neither does, so
    // the number of moves stands for both.
    const auto countMovesAfterLosingFocus = [&] {
        desktop.FocusOtherProgram();
        recorder.events.clear();
        desktop.TurnWheel(recorder, 1);
        EXPECT_EQ(recorder.Count(MouseWheel), recorder.Count(MouseMove));
        return recorder.Count(MouseMove);
    };
    EXPECT_EQ(countMovesAfterLosingFocus(), 0u);
    desktop.Click(recorder);
    EXPECT_EQ(recorder.Count(LeftUp), 1u);
    EXPECT_TRUE(window.IsWindowFocused());

    recorder.inputWhileInactive = true;
    EXPECT_EQ(countMovesAfterLosingFocus(), 1u);
    EXPECT_FALSE(window.IsWindowFocused());

    recorder.inputWhileInactive = false;
    // No button is pressed here, yet the window ends up with the focus: with this flag a mere move
    // or turn of the wheel activates it.
    window.activateOnClick = true;
    EXPECT_EQ(countMovesAfterLosingFocus(), 1u);
    EXPECT_TRUE(window.IsWindowFocused());
}

TEST_F(WindowProcedure, AnEditorIsActiveTogetherWithItsHostsWindow)
{
    const HWND host = desktop.GetMemory().AddForeignWindow({600, 300, 1000, 600});
    auto& editor = desktop.Make<YRecordingWindow>();
    desktop.Run([&] {
        editor.AttachToHostWindow(host);
        editor.ShowWindow();
    });
    // The value chooses the focus and is also the count to expect: with 1 the host has the focus
    // and the editor gets its events, with 0 another program has it and the editor gets none.
    for (const size_t expected : {1u, 0u}) {
        expected ? desktop.GetMemory().FocusForeignWindow(host) : desktop.FocusOtherProgram();
        editor.recorder.events.clear();
        desktop.TurnWheel(editor.recorder, 1);
        EXPECT_EQ(editor.recorder.Count(MouseMove), expected);
        EXPECT_EQ(editor.recorder.Count(MouseWheel), expected);
    }
    EXPECT_FALSE(editor.IsWindowFocused()) << "the keys stay with the host";
}

TEST_F(WindowProcedure, IgnoresClicksButNotMovesForAMomentAfterAWindowHid)
{
    MemoryDesktop& memory = desktop.GetMemory();
    // The popup hides 51 ticks before the clock starts again at 0. The presses come 10, 99 and 100
    // milliseconds later, the last two when the clock reads 48 and 49, so the time passed has to
    // be an unsigned difference; comparing the readings themselves would go wrong.
    memory.SetClock(UINT32_MAX - 50); // the clock wraps meanwhile
    auto& popup = desktop.Show<YRecordingWindow>(YPoint{500, 100});
    desktop.Run([&] { popup.Close(); });

    const auto countPressesAfter = [&](uint32_t milliseconds, YPoint point) {
        desktop.AdvanceClock(milliseconds);
        desktop.MoveTo({recorder, point});
        memory.PressButton(MouseButton::Left);
        desktop.Release();
        return recorder.Count(LeftDown);
    };
    EXPECT_EQ(countPressesAfter(10, {10, 10}), 0u);
    EXPECT_EQ(countPressesAfter(89, {30, 10}), 0u);
    EXPECT_EQ(recorder.Count(MouseMove), 2u);
    EXPECT_EQ(countPressesAfter(1, {50, 10}), 1u);
}

TEST_F(WindowProcedure, TellsKeysAndCharactersUnlessInputIsOff)
{
    desktop.PressKey(KeyCodeOf('A'), YKey::Shift);
    desktop.Type(YString(u"\u017E"));
    ASSERT_EQ(recorder.Count(Character), 2u);
    EXPECT_EQ(recorder.GetEvents(Character)[0].character, u'A');
    EXPECT_EQ(recorder.GetEvents(Character)[1].character, u'\u017E');
    // Shift itself is the first key pressed, so A is the second entry. On the way up A comes
    // first, while Shift is still held.
    EXPECT_EQ(recorder.GetEvents(KeyDown).at(1).key, KeyCodeOf('A'));
    EXPECT_EQ(recorder.GetEvents(KeyUp).at(0).modifiers, YKey::Shift);

    for (const bool mouse : {false, true}) {
        desktop.Run([&] { YWindows::Get().GetWindowSystem().SetInputEnabled({mouse, !mouse}); });
        recorder.events.clear();
        desktop.Click(recorder);
        desktop.Type("a");
        EXPECT_EQ(recorder.Count(LeftDown), mouse ? 1u : 0u);
        EXPECT_EQ(recorder.Count(Character), mouse ? 0u : 1u);
    }
}

TEST_F(WindowProcedure, KeysThatNobodyTakesGoOnToTheHost)
{
    const HWND host = desktop.GetMemory().AddForeignWindow({600, 300, 1000, 600});
    auto& editor = desktop.Make<YRecordingWindow>();
    desktop.Run([&] {
        editor.AttachToHostWindow(host);
        editor.ShowWindow();
    });
    // Taking the character is enough to keep the whole key from the host: B is missing from the
    // host's keys below, both down and up.
    editor.recorder.onEvent = [](const YSystemEvent& event) { return event.character == u'b'; };
    EXPECT_EQ(desktop.Locate({editor, YPoint{}}), (YPoint{600, 300}));
    desktop.Click(editor.recorder);
    desktop.PressKey(KeyCodeOf('B'));
    desktop.PressKey(YKeyCode::Space);
    desktop.PressKey(YKeyCode::Delete);
    desktop.PressKey(YKeyCode::Backspace);

    EXPECT_EQ(desktop.GetMemory().TakeHostKeys(),
        (std::vector<MemoryDesktop::HostKey>{{VK_SPACE, true}, {VK_SPACE, false}}))
        << "a key that deletes is not meant for what is selected in the host";
}

TEST_F(WindowProcedure, NoKeyStaysHeldWhenTheFocusLeaves)
{
    desktop.HoldKey(YKeyCode::Alt);
    EXPECT_EQ(HeldKeys, YKey::Alt);
    desktop.Show<YRecordingWindow>(YPoint{500, 100});
    EXPECT_EQ(HeldKeys, YKey::Alt) << "still in a window of ours";

    // The test does not release Alt, and the window must not wait for a release while another
    // program has the focus. This flag lets the move reach the window all the same; after it no
    // key may count as held.
    recorder.inputWhileInactive = true;
    desktop.FocusOtherProgram();
    desktop.MoveTo(recorder);
    EXPECT_EQ(HeldKeys, 0u);
}

TEST_F(WindowProcedure, NamesTheWindowThatGetsTheFocus)
{
    struct YListener : YRecordingWindow {
        bool HandleEvent(const YSystemEvent& event) override
        {
            if (event.type == WindowFocus && !event.gained) {
                // Only the loss is noted. Showing the next window gives the first entry; the click
                // brings the focus back, and another program, which has no YControl, gives the
                // null pointer.
                receivers.push_back(event.otherWindow);
            }
            return false;
        }
        std::vector<YControl*> receivers;
    };
    auto& listener = desktop.Show<YListener>();
    auto& next = desktop.Show<YRecordingWindow>(YPoint{500, 100});
    desktop.Click(listener.recorder);
    desktop.FocusOtherProgram();

    EXPECT_EQ(listener.receivers, (std::vector<YControl*>{&next, nullptr}));
}

TEST_F(WindowProcedure, ADialogClosesWithoutTheFocusExceptOverAMixer)
{
    auto& dialog = desktop.Make<YRecordingWindow>(YPoint{500, 100});
    const auto answer = desktop.Begin([&] { return dialog.ShowModal(&window); });
    const HWND mixer = desktop.GetMemory().AddForeignWindow({0, 500, 400, 900}, u"The MIXER of a host");
    // The pointer is over the mixer before the focus goes there, so it is in place when the dialog
    // loses the focus. The title has the word in capitals and among others.
    desktop.MoveTo(YTarget::OnScreen({100, 600}));
    desktop.GetMemory().FocusForeignWindow(mixer);
    desktop.Settle();
    EXPECT_FALSE(answer.IsGiven());

    desktop.Click(dialog.recorder);
    desktop.FocusOtherProgram();
    EXPECT_EQ(answer.Get(), YModalValue::Cancel);
}

TEST_F(WindowProcedure, TheSystemsCloseDependsOnHowTheWindowWasShown)
{
    auto& other = desktop.Make<YRecordingWindow>(YPoint{500, 100});
    const auto answer = desktop.Begin([&] { return other.ShowModal(&window); });
    // A modal window closed by the system answers None, whereas the same window opened with Show
    // gives Cancel below.
    desktop.PressKey(YKeyCode::F4, YKey::Alt);
    EXPECT_EQ(answer.Get(), YModalValue::None);

    desktop.Run([&] { other.Show(&window); });
    desktop.RequestClose(other);
    EXPECT_FALSE(other.visible);
    EXPECT_EQ(other.GetModalResult(), YModalValue::Cancel) << "as by its own button";

    desktop.RequestClose(window);
    EXPECT_TRUE(desktop.GetShownWindows().empty());
}

TEST_F(WindowProcedure, TheSystemsCloseWaitsForADialogButNotForAMenu)
{
    for (const bool isMenu : {false, true}) {
        SCOPED_TRACE(isMenu);
        auto& owner = desktop.Show<YRecordingWindow>();
        auto& dialog = desktop.Make<YRecordingWindow>(YPoint{500, 100});
        auto& menu = desktop.Make<YRecordingWindow>(YPoint{600, 200});
        // The menu on top has this flag in both rounds, so the dialog under it decides. With the
        // flag it gives way, its answer is there and the owner closes; without it the owner stays
        // until the dialog has been closed.
        dialog.closeOnFocusLoss = isMenu;
        menu.closeOnFocusLoss = true;
        const auto answer = desktop.Begin([&] { return dialog.ShowModal(&owner); });
        desktop.Run([&] { menu.Show(&dialog); });
        desktop.RequestClose(owner);
        EXPECT_EQ(answer.IsGiven(), isMenu);
        EXPECT_EQ(owner.visible, !isMenu);
        if (!isMenu) {
            desktop.RequestClose(dialog);
            EXPECT_TRUE(answer.IsGiven());
            desktop.RequestClose(owner);
            EXPECT_FALSE(owner.visible);
        }
    }
}

TEST_F(WindowProcedure, DeliversDroppedFilesWholeAndInOrder)
{
    desktop.Run([&] {
        window.acceptsDroppedFiles = recorder.acceptsDroppedFiles = true;
        window.Repaint();
    });
    // Far longer than the 260 characters of MAX_PATH. The characters are copied because the
    // std::string lives only until the end of this line.
    const YString longName = YString::CopyFromChars(std::string(2000, 'x').c_str());
    desktop.DropFiles(recorder, {YString(u"C:\\b\\\u017E z.wav"), YString("C:\\") + longName});

    ASSERT_EQ(recorder.dropped.GetCount(), 2);
    EXPECT_EQ(recorder.dropped[0], YString(u"C:/b/\u017E z.wav"));
    EXPECT_EQ(recorder.dropped[1], YString("C:/") + longName);

    auto& dialog = desktop.Make<YRecordingWindow>(YPoint{500, 100});
    desktop.Run([&] { dialog.Show(&window); });
    desktop.DropFiles(recorder, {longName});
    EXPECT_EQ(recorder.dropped.GetCount(), 2) << "not under a dialog";
}

TEST_F(WindowProcedure, TimersTickForLiveControlsOnly)
{
    desktop.Run([&] { recorder.SetTimer(50); });
    desktop.AdvanceClock(49);
    EXPECT_EQ(recorder.ticks, 0);
    desktop.AdvanceClock(1);
    desktop.AdvanceClock(50);
    EXPECT_EQ(recorder.ticks, 2);

    desktop.Run([&] { recorder.SetTimer(-1); });
    desktop.AdvanceClock(1000);
    EXPECT_EQ(recorder.ticks, 2);
    EXPECT_FALSE(recorder.timerRunning);

    // A message with the address of what is no control of the window must not be followed.
    YRecorder& stranger = desktop.Show<YRecordingWindow>(YPoint{500, 100}).recorder;
    // The stranger is a live control of another window, so a message followed by mistake would
    // show as a tick. The clock does not advance, so its own timer cannot add one.
    desktop.Run([&] { stranger.SetTimer(1000); });
    PostMessageW(GetHandle(window), WM_TIMER, reinterpret_cast<WPARAM>(&stranger), 0);
    desktop.Settle();
    EXPECT_EQ(stranger.ticks, 0);
}

TEST_F(WindowProcedure, APaintThatThrowsStillReachesTheScreen)
{
    EXPECT_EQ(desktop.GetPixel(recorder), recorder.color);
    const ExpectSystemExceptions expected;
    constexpr YColor kGreen{0, 200, 0, 255};
    YRecorder& failing = desktop.Run([&]() -> YRecorder& {
        auto& child = recorder.Add<YRecorder>("failing");
        child.size = {10, 10};
        child.onPaint = [] { throw std::bad_alloc(); };
        // The parent changes its colour together with getting the child, so green proves that the
        // very paint in which the child throws reached the screen.
        recorder.color = kGreen;
        recorder.Invalidate();
        return child;
    });
    EXPECT_EQ(desktop.GetPixel(recorder), kGreen);

    desktop.Run([&] {
        failing.onPaint = nullptr;
        YWindows::Get().GetWindowSystem().InvalidateWindow(failing, {}, YInvalidation::Posted);
    });
    EXPECT_EQ(desktop.GetPixel(failing), failing.color);
}

TEST_F(WindowProcedure, AWindowMayBeDeletedByItsOwnDoubleClick)
{
    // The window takes the recorder and this running function with it, so nothing captured may be
    // touched after the delete. False means that the double click was not taken, which otherwise
    // makes it come again as a press; here no window is left to press.
    recorder.onEvent = [this](const YSystemEvent& event) {
        if (event.IsDoubleClick()) {
            delete &window;
        }
        return false;
    };
    desktop.DoubleClick(recorder);
    EXPECT_TRUE(desktop.GetShownWindows().empty());
}

TEST_F(WindowProcedure, KeepsAProposedSizeWithinTheLimits)
{
    const HWND handle = GetHandle(window);
    const auto propose = [&](YSize size) {
        // The message holds the address of this local, so Settle must have it handled before the
        // function returns. The answer is written into the same rectangle.
        RECT place{10, 20, 10 + size.x, 20 + size.y};
        PostMessageW(handle, WM_SIZING, 0, reinterpret_cast<LPARAM>(&place));
        desktop.Settle();
        return YSize{place.right - 10, place.bottom - 20};
    };
    window.minimalSize = {100, 50};
    window.resizableX = window.resizableY = true;
    // A limit comes out one larger: the minimal height of 50 turns 3 into 51, and later the
    // maximal width of 400 turns 5000 into 401. Before that the width passes unchanged. A height
    // that may not be resized falls to the minimal one, 300 to 51.
    EXPECT_EQ(propose({5000, 3}), (YSize{5000, 51}));
    window.maximalSize.x = 400;
    window.resizableY = false;
    EXPECT_EQ(propose({5000, 300}), (YSize{401, 51}));
}

} // namespace
