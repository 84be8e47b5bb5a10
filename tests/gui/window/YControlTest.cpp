/*
 * Drives real windows through a simulated desktop and checks how controls treat focus, presses,
 * shortcuts, ownership, collapsing, deletion and sizing. The fixture shows one form of four boxes,
 * and the tests send it pointer and key input through the desktop driver, then read back what the
 * boxes and the form recorded. Whatever touches controls in a way that sets off events goes
 * through the driver's Run, while a plain flag is at times set directly so that no event announces
 * it. A box can be armed with an action that runs in the middle of an event, which is how the
 * deletion test strikes at awkward moments.
 */
#include "gui/layout/YLayoutClient.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YStatic.h"
#include "gui/window/YWindows.h"
#include "tests/TextPrinting.h"
#include "tests/gui/YPlainStyle.h"
#include "tests/gui/window/YRecordingWindow.h"

namespace {

// Counts its clicks, and does what a test gives it to do in the middle of an event.
class Box : public YControl {
public:
    Box(YControl* parent, const YString& name)
        : YControl(parent, name)
    {
        minClientSize = {60, 20};
        hotTracking = true;
        // The handler is bound to this box, so clicks are counted where YControl reports them and
        // not where the raw button events arrive.
        OnLeftClick.AddHandler<&Box::CountClick>(this);
    }

    bool HandleEvent(const YSystemEvent& event) override
    {
        // The action is taken out of the member before it runs, so an event that arrives while it
        // runs cannot start it a second time. After the call no member is touched and the base
        // class is not asked, because the action may have deleted this box.
        if (action && event.type == actionType) {
            std::exchange(action, nullptr)();
            return false;
        }
        return YControl::HandleEvent(event);
    }

    void CountClick(YOnClickParams& click)
    {
        // The click is recorded first, since nothing may be written to the box once the callback
        // has run. The callback is run from a local copy: if it deletes the box, the member goes
        // with it, but the function being executed stays alive.
        clicks.push_back({click.x, click.y});
        if (const std::function<void()> run = onClick) {
            run();
        }
    }

    std::vector<YPoint> clicks;
    std::function<void()> onClick, action;
    YEventType actionType = YEventType::LeftDown;
};

// "a", a panel with "b" and "c", and "d", one below the other.
class Form : public YWindow {
public:
    Form()
    {
        YLayout& rows = AddLayout<YLayoutVertical>();
        rows.Add<Box>("a");
        YLayout& inner = rows.Add<YPanel>("panel").AddLayout<YLayoutVertical>();
        inner.Add<Box>("b");
        inner.Add<Box>("c");
        rows.Add<Box>("d");
        OnClose.AddHandler<&Form::CountClosing>(this);
    }

    YPlasticity GetPlasticity() override { return {true, true}; }
    // Lets a test refuse closing, so that an attempt to cancel a dialog can be seen to fail before
    // it is allowed.
    bool QueryClose() override { return mayClose; }
    // Keeps the size that the window was told about, to be compared with the size that it really
    // has.
    void OnResize(YSize, YSize newSize) override { reportedSize = newSize; }
    void CountClosing() { ++closings; }

    YSize reportedSize;
    bool mayClose = true;
    int closings = 0;
};

struct Controls : testing::Test {
    // Looks only inside the fixture's form, which matters because several tests show further forms
    // with boxes of the same names.
    Box& Get(const char* name) { return desktop.Find<Box>(name, &form); }
    YString GetFocused() const
    {
        const YControl* const focused = form.GetFocusedControl();
        return focused ? focused->name : YString();
    }
    YRect GetScreenRect(YControl& window)
    {
        return desktop.Run([&] { return YWindows::Get().GetWindowSystem().GetWindowRect(window); });
    }

    // The driver has to be declared before the form, since members are initialised in this order
    // and the form is made by the driver.
    YDesktopDriver desktop;
    Form& form = desktop.Show<Form>();
};

TEST_F(Controls, KeysReachEveryUsableControl)
{
    // Presses the key four times and joins the names that had the focus after each press. With
    // four usable boxes that is one full round, so a walk that starts at "a" gives "bcda" forwards
    // and "dcba" backwards, and ends where it began.
    const auto walk = [&](YKeyCode key, uint32_t held = 0) {
        YString visited;
        for (int step = 0; step < 4; ++step) {
            desktop.PressKey(key, held);
            visited = visited + GetFocused();
        }
        return visited;
    };
    EXPECT_EQ(GetFocused(), "a");
    EXPECT_EQ(walk(YKeyCode::Tab), "bcda");
    EXPECT_EQ(walk(YKeyCode::Down), "bcda");
    EXPECT_EQ(walk(YKeyCode::Tab, YKey::Shift), "dcba");
    EXPECT_EQ(walk(YKeyCode::Left), "dcba");

    Box &a = Get("a"), &b = Get("b"), &d = Get("d");
    // The focus is on "a" here. With "b" hidden as well, the next usable control is "c", and a
    // walk over the remaining two alternates: "dcdc".
    desktop.Run([&] {
        b.SetVisible(false);
        a.SetEnabled(false);
    });
    EXPECT_EQ(GetFocused(), "c") << "a disabled control passes the focus on";
    EXPECT_EQ(walk(YKeyCode::Right), "dcdc");

    // Collapsing the panel takes "c" away too, so "d" is alone and every step of the walk comes
    // back to it.
    desktop.Run([&] { b.parent->SetCollapsed(true); });
    EXPECT_EQ(GetFocused(), "d") << "nor does a collapsed panel keep it";
    EXPECT_EQ(walk(YKeyCode::Tab), "dddd");
    desktop.Run([&] { b.parent->SetCollapsed(false); });
    // The panel is open again, but its content is switched off, so "c" is visible and still not a
    // stop for the focus.
    desktop.Run([&] { b.parent->contentEnabled = false; });
    EXPECT_EQ(walk(YKeyCode::Tab), "dddd");
    // No usable control is left, and the form then has no focused control at all, which GetFocused
    // turns into an empty string.
    desktop.Run([&] { d.SetEnabled(false); });
    EXPECT_EQ(GetFocused(), "");
}

TEST_F(Controls, KeysNeverWorkAControlThatIsHiddenOrSwitchedOff)
{
    Box& b = Get("b");
    desktop.Click(b);
    desktop.Run([&] { b.SetVisible(false); });
    EXPECT_EQ(GetFocused(), "c");

    Box& c = Get("c");
    bool isWorked = false;
    c.actionType = YEventType::KeyDown;
    c.action = [&] { isWorked = true; };
    // The flag is set without any event, so "c" keeps the focus. The key must therefore be checked
    // when it is delivered, not just when the focus moves.
    c.parent->contentEnabled = false;
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_FALSE(isWorked);
    c.parent->contentEnabled = true;
    // The action is still armed, because the first Enter did not reach the box. That the second
    // one does shows that the flag alone held it back.
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_TRUE(isWorked);
}

TEST_F(Controls, AClickIsAPressAndAReleaseInside)
{
    Box &b = Get("b"), &c = Get("c");
    // The click is reported in the coordinates of the box: the point (7, 9) that is aimed at is
    // the point that the handler gets.
    desktop.Click({b, YPoint{7, 9}});
    EXPECT_EQ(b.clicks, (std::vector<YPoint>{{7, 9}}));
    EXPECT_EQ(GetFocused(), "b");
    EXPECT_TRUE(b.hot) << "without a further move";

    // Three presses that must not count: one released over another box, one on the frame outside
    // the client area, and one on a disabled box. The single click in "b" is still the one from
    // above.
    desktop.DragTo(b, c);
    desktop.Click({b, YPoint{0, 0}}); // on its frame
    desktop.Run([&] { c.SetEnabled(false); });
    desktop.Click(c);
    EXPECT_EQ(b.clicks.size(), 1u);
    EXPECT_TRUE(c.clicks.empty());
    EXPECT_FALSE(b.leftPressed || b.hot);
}

TEST_F(Controls, APressEndsWhenTheCaptureGoes)
{
    Box& b = Get("b");
    // Three ways for a held left button to lose its hold: the capture is released, another button
    // is pressed, or the panel around the box is switched off, which takes effect with the next
    // move.
    const std::function<void()> losses[] = {
        [&] { desktop.Run([] { ReleaseCapture(); }); },
        [&] {
            desktop.GetMemory().PressButton(MouseButton::Right);
            desktop.Release(MouseButton::Right);
        },
        [&] {
            b.parent->contentEnabled = false; // as the button of a panel does
            desktop.MoveBy({1, 0});
            b.parent->contentEnabled = true;
        },
    };
    for (const auto& lose : losses) {
        desktop.Press(b);
        // Leaving the box does not end the press by itself, so leftPressed must still be set over
        // "d". The loss is then the one thing that can clear it.
        desktop.MoveTo("d");
        ASSERT_TRUE(b.leftPressed);
        lose();
        EXPECT_FALSE(b.leftPressed);
        // The button is let go over "b" again, which would complete a click if the press had
        // survived.
        desktop.MoveTo(b);
        desktop.Release();
        EXPECT_TRUE(b.clicks.empty());
    }
}

TEST_F(Controls, ShortcutsNeedTheirModifiersAndPreviewsGoFirst)
{
    struct Listener : YEventTarget {
        void Hear(YOnKeyboardShortcutParams& press) { ids.push_back(press.id); }
        std::vector<int> ids;
    } listener;
    const YKeyCode s = KeyCodeOf('S');
    desktop.Run([&] {
        // The plain key matches nothing, Ctrl matches handlers 1 and 2, and Ctrl with Shift
        // matches just 2, which is content with a subset of the held modifiers. That gives 1, 2,
        // 2, and the Tab adds 3.
        form.OnKeyboardShortcut.AddHandler<&Listener::Hear>(
            &listener, {.key = s, .modifiers = YKey::Ctrl, .id = 1});
        form.OnKeyboardShortcut.AddHandler<&Listener::Hear>(
            &listener, {.key = s, .modifiers = YKey::Ctrl, .matchSubset = true, .id = 2});
        form.OnKeyboardShortcut.AddHandler<&Listener::Hear>(
            &listener, {.key = YKeyCode::Tab, .preview = true, .id = 3});
    });
    desktop.PressKey(s);
    desktop.PressKey(s, YKey::Ctrl);
    desktop.PressKey(s, YKey::Ctrl | YKey::Shift);
    desktop.PressKey(YKeyCode::Tab);
    EXPECT_EQ(listener.ids, (std::vector{1, 2, 2, 3}));
    // Tab would have moved the focus to "b", but the preview handler got it first and the focus
    // stayed.
    EXPECT_EQ(GetFocused(), "a");
}

TEST_F(Controls, ADialogBlocksItsOwnerUntilItEnds)
{
    Box& a = Get("a");
    Form& dialog = desktop.Make<Form>();
    // The dialog has to survive the click on its owner, and it must refuse the first Escape.
    dialog.closeOnFocusLoss = dialog.mayClose = false;
    // ShowModal does not return until the dialog ends, so it is begun here and its answer is
    // collected later.
    const auto answer = desktop.Begin([&] { return dialog.ShowModal(&form); });
    desktop.Run([&] { dialog.SetScreenPosition({0, 0}); });
    desktop.Click(a);
    EXPECT_TRUE(a.clicks.empty());

    // QueryClose says no, so the modal run goes on and there is no answer yet. Once it says yes,
    // the same key ends the run with Cancel.
    desktop.PressKey(YKeyCode::Escape);
    EXPECT_FALSE(answer.IsGiven());
    dialog.mayClose = true;
    desktop.PressKey(YKeyCode::Escape);
    EXPECT_EQ(answer.Get(), YModalValue::Cancel);

    desktop.Run([&] { dialog.ShowWindow(); });
    desktop.Click(a);
    EXPECT_EQ(a.clicks.size(), 1u) << "a window that is only shown blocks nothing";

    // The click has gone to the form, so this Escape closes the form, once, and the dialog does
    // not stay behind.
    desktop.PressKey(YKeyCode::Escape);
    EXPECT_TRUE(desktop.GetShownWindows().empty());
    EXPECT_EQ(form.closings, 1);
}

TEST_F(Controls, ADialogEndsWithItsOwner)
{
    // Whether the owner is closed, hidden, cancelled or deleted, the modal run that it owns must
    // end with Cancel. One dialog serves all four rounds, so it must also be fit to be shown again
    // after each of them.
    const std::function<void(YControl&)> endings[] = {&YControl::Close, &YControl::HideWindow,
        &YControl::CancelWindow, [](YControl& owner) { delete &owner; }};
    Form& dialog = desktop.Make<Form>();
    dialog.closeOnFocusLoss = false;
    for (const auto& end : endings) {
        Form& owner = desktop.Show<Form>();
        const auto answer = desktop.Begin([&] { return dialog.ShowModal(&owner); });
        desktop.Run([&] { end(owner); });
        EXPECT_EQ(answer.Get(), YModalValue::Cancel);
        // The one window left is the form of the fixture; neither the owner nor the dialog may
        // still be shown.
        EXPECT_EQ(desktop.GetShownWindows().size(), 1u);
    }
    // The last owner was deleted, so a pointer kept by the dialog would now dangle.
    EXPECT_EQ(dialog.GetOwner(), nullptr);
}

TEST_F(Controls, TheOwnerGetsTheFocusWhenItsWindowCloses)
{
    // "other" is shown after the fixture's form and so has the focus before "owned" opens. Going
    // by the order of use alone would pick the wrong window.
    Form &other = desktop.Show<Form>(), &owned = desktop.Make<Form>();
    desktop.Run([&] {
        owned.SetOwner(&form);
        owned.ShowWindow();
    });
    ASSERT_TRUE(owned.IsWindowFocused());
    desktop.Run([&] { owned.Close(); });
    EXPECT_TRUE(form.IsWindowFocused());
    EXPECT_FALSE(other.IsWindowFocused()) << "though it had it last";
}

TEST_F(Controls, ADialogTakesTheOwnerThatItBlocksAlongWhenItIsMinimised)
{
    Form& dialog = desktop.Make<Form>();
    dialog.closeOnFocusLoss = false;
    desktop.Run([&] {
        dialog.Show(&form);
        dialog.Minimize();
        for (const YControl* window : {&dialog, &form}) {
            EXPECT_TRUE(YWindows::Get().GetWindowSystem().IsMinimized(*window));
        }
    });
}

TEST_F(Controls, OwnedWindowsHideAndComeBackWithTheirOwner)
{
    Form &open = desktop.Show<Form>(), &closed = desktop.Show<Form>();
    desktop.Run([&] {
        open.SetOwner(&form);
        closed.SetOwner(&form);
        // This window is closed on its own before the owner hides, so it must stay away when the
        // owner comes back.
        closed.Close();
        form.HideWindow();
    });
    EXPECT_TRUE(desktop.GetShownWindows().empty());
    desktop.Run([&] { form.ShowWindow(); });
    EXPECT_EQ(desktop.GetShownWindows(), (std::vector<YControl*>{&open, &form}));
}

TEST_F(Controls, WhatIsScrolledUnderTheCaptionIsCutUnlessItIsAnOverlay)
{
    auto& window = desktop.Show<YRecordingWindow>();
    const YTarget inCaption{window, YPoint{20, 10}};
    for (const bool overlay : {false, true}) {
        const YRecorder& child = desktop.Run([&]() -> YRecorder& {
            auto& added = window.Add<YRecorder>("child");
            added.overlay = overlay;
            // The child reaches from 50 above its parent's origin to 50 below it, and so lies
            // across the caption. The pixel probed there has the child's colour just when the
            // child is an overlay.
            added.position = {0, -50};
            added.size = {40, 100};
            window.Invalidate();
            return added;
        });
        EXPECT_EQ(desktop.GetPixel(inCaption) == child.color, overlay);
    }
}

TEST_F(Controls, ControlsOfAGroupCollapseTogether)
{
    Box &a = Get("a"), &d = Get("d");
    // The two links form a ring, so a change to "d" has to reach "a" and must also stop when it
    // gets back to "d".
    a.nextInCollapseGroup = &d;
    d.nextInCollapseGroup = &a;
    for (const bool collapsed : {true, false}) {
        desktop.Run([&] { d.SetCollapsed(collapsed); });
        EXPECT_EQ(a.collapsed, collapsed);
    }
}

// The control, its panel or its window goes while it is focused, pressed, under the pointer, and has a timer.
TEST_F(Controls, AnyControlMayBeDeletedAtAnyMoment)
{
    using enum YEventType;
    // The deletion comes from inside the handler of the given event, from outside while that
    // handler waits in a modal run, or from the click callback. In the last case the event type
    // arms nothing, since no action is set.
    enum class Moment { InHandler, InModalRun, InPostedClick };
    const struct {
        Moment moment;
        YEventType type;
    } cases[] = {{Moment::InHandler, MouseEnter}, {Moment::InHandler, MouseMove},
        {Moment::InHandler, FocusGained}, {Moment::InHandler, LeftDown}, {Moment::InHandler, LeftUp},
        {Moment::InHandler, MouseLeave}, {Moment::InHandler, KeyDown}, {Moment::InHandler, FocusLost},
        {Moment::InModalRun, LeftDown}, {Moment::InPostedClick, LeftUp}};
    // Every round shows a window of its own, and the fixture's form would only be a further window
    // on the screen.
    desktop.Run([&] { form.Close(); });
    Form& dialog = desktop.Make<Form>();

    for (const auto& c : cases) {
        for (int level = 0; level < 3; ++level) {
            SCOPED_TRACE(testing::Message() << static_cast<int>(c.type) << " at level " << level);
            // The pointer starts away from the window, so that going to "b" brings MouseEnter and
            // MouseMove in every round.
            desktop.MoveTo(YTarget::OnScreen({0, 0}));
            Form& window = desktop.Show<Form>();
            Box &a = desktop.Find<Box>("a", &window), &b = desktop.Find<Box>("b", &window);
            // Level 0 deletes the box itself, level 1 its panel and level 2 the whole window. "b"
            // is gone in all three cases.
            YControl* const doomed = std::array<YControl*, 3>{&b, b.parent, &window}[level];
            bool isDeleted = false;
            const auto remove = [&] {
                delete doomed;
                isDeleted = true;
            };
            desktop.Run([&] {
                // The timer, the input list, the linked control and the collapse group all refer
                // to "b" from elsewhere. Each of these references has to go when "b" does.
                b.SetTimer(10);
                b.AddToWindowInputList();
                a.linkedControl = a.nextInCollapseGroup = &b;
                b.nextInCollapseGroup = &a;
                b.actionType = c.type;
                switch (c.moment) {
                case Moment::InHandler: b.action = remove; break;
                case Moment::InModalRun: b.action = [&] { dialog.ShowModal(&window); }; break;
                case Moment::InPostedClick: b.onClick = remove; break;
                }
            });

            // The target is fixed as a point on the screen beforehand, because the move towards
            // "b" may already delete it and the driver could then no longer ask it for its place.
            desktop.Press(YTarget::OnScreen(desktop.Locate(b)));
            if (c.moment == Moment::InModalRun) {
                // The handler of "b" is still on the stack inside ShowModal when its control is
                // deleted. The dialog is then cancelled, so that the run ends and control returns
                // to that handler.
                desktop.Run(remove);
                desktop.Run([&] { dialog.CancelWindow(); });
            }
            // These steps bring the remaining events: the release, a key that also moves the
            // focus, a move out of the box, and enough time for the timer of 10 to fall due. The
            // deletion must have happened by the end of them.
            desktop.Release();
            desktop.PressKey(YKeyCode::Tab);
            desktop.MoveBy({0, 30});
            desktop.AdvanceClock(20);
            ASSERT_TRUE(isDeleted);

            // When the window survives, "a" does too. Its click, its disabling and its collapsing
            // would run into any link to "b" that was left over.
            if (doomed != &window) {
                desktop.Click(a);
                EXPECT_EQ(a.clicks.size(), 1u);
                desktop.Run([&] {
                    a.SetEnabled(false);
                    a.SetCollapsed(true);
                    delete &window;
                });
            }
        }
    }
}

TEST_F(Controls, AWindowMovesByItsCaptionAndResizesByItsEdges)
{
    const YRect start = GetScreenRect(form);
    desktop.DragBy({form, YPoint{40, 12}}, {30, -20});
    const YRect moved = start.MovedBy({30, -20});
    EXPECT_EQ(GetScreenRect(form), moved);

    const int32_t width = Get("b").size.x;
    // Dragging the left edge by -100 moves that edge alone. The right edge stays, and the box
    // becomes wider by the same 100.
    desktop.DragBy({form, YPoint{0, 50}}, {-100, 0});
    EXPECT_EQ(GetScreenRect(form), (YRect{moved.left - 100, moved.top, moved.right, moved.bottom}));
    EXPECT_EQ(Get("b").size.x, width + 100) << "the layouts follow";

    // The form began at its minimal size and is now 100 wider, so a drag of 300 inwards is stopped
    // after 100 and gives the earlier rectangle again.
    desktop.DragBy({form, YPoint{0, 50}}, {300, 0});
    EXPECT_EQ(GetScreenRect(form), moved) << "it stops at its minimal size, with the other edge in place";

    desktop.Press({form, YPoint{40, 12}});
    desktop.Run([] { ReleaseCapture(); });
    desktop.MoveBy({10, 3});
    desktop.Release();
    EXPECT_EQ(GetScreenRect(form), moved) << "a drag that lost the pointer";

    // Rebuilt, it still resizes.
    desktop.Run([&] { form.DeleteChildren(); });
    // The grip is taken 10 inside the corner, and the corner goes to the pointer. A drag by (60,
    // 50) therefore makes the form larger by (50, 40).
    desktop.DragBy({form, form.size - YSize{10, 10}}, {60, 50});
    EXPECT_EQ(form.size, (YSize{moved.GetWidth() + 50, moved.GetHeight() + 40}));
}

TEST_F(Controls, InAHostAWindowResizesRightAndDownAndIsNeverMinimised)
{
    const auto getCursor = [&](YPoint point) {
        YCursor* own = nullptr;
        return desktop.Run([&] { return form.NonClientHitTest(point, own); });
    };
    // Before it has a host, the left edge can be dragged. Inside one it cannot, and the lower
    // right corner still can.
    EXPECT_EQ(getCursor({0, 50}), YStdCursor::ArrowLeftRight);
    const HWND host = desktop.GetMemory().AddForeignWindow({100, 100, 700, 600});
    desktop.Run([&] { form.AttachToHostWindow(host); });
    EXPECT_EQ(getCursor({0, 50}), YStdCursor::Arrow);
    EXPECT_EQ(getCursor(form.size - YSize{1, 1}), YStdCursor::Size);

    const YSize start = form.size;
    // The caption drag must have no effect, so the top left corner stays at (100, 100). The second
    // drag starts 1 inside the corner and adds 41 - 1 = 40 to the width; as the right edge is
    // inclusive, it ends at 100 + start.x + 40 - 1 = 139 + start.x.
    desktop.DragBy({form, YPoint{40, 12}}, {30, 20});
    desktop.DragBy({form, start - YSize{1, 1}}, {41, 31});
    EXPECT_EQ(GetScreenRect(form), (YRect{100, 100, 139 + start.x, 129 + start.y}));
    EXPECT_EQ(form.reportedSize, form.size) << "so the host can follow";

    Form& dialog = desktop.Make<Form>();
    dialog.closeOnFocusLoss = false;
    desktop.Run([&] {
        dialog.Show(&form);
        dialog.Minimize();
        EXPECT_FALSE(YWindows::Get().GetWindowSystem().IsMinimized(dialog)) << "it would block from nowhere";
    });
}

TEST_F(Controls, AWindowMaximisesAndCollapsesAndComesBack)
{
    const YRect start = GetScreenRect(form);
    desktop.Run([&] { form.Maximize(); });
    EXPECT_EQ(GetScreenRect(form), desktop.Run([] { return YControl::GetScreenWorkArea(nullptr); }));
    EXPECT_GT(Get("b").size.x, form.size.x - 20);
    desktop.Run([&] { form.Restore(); });
    EXPECT_EQ(GetScreenRect(form), start);

    const HWND handle = desktop.Run([&] { return YWindows::Get().GetWindowSystem().GetNativeWindow(form); });
    // Here the window is maximised from outside the program. The form has to learn of it from the
    // messages that Settle lets through, and still know the rectangle to restore.
    desktop.GetMemory().MaximizeWindow(handle);
    desktop.Settle();
    EXPECT_TRUE(desktop.Run([&] { return form.IsMaximized(); })) << "by the window manager";
    desktop.Run([&] { form.Restore(); });
    EXPECT_EQ(GetScreenRect(form), start);

    desktop.Run([&] { form.SetCollapsed(true); });
    EXPECT_EQ(GetScreenRect(form).GetHeight(), YPlainStyle::kLargeCaption);
    // The least size given to the window manager must shrink along with the window, or it would
    // contradict the collapsed height.
    EXPECT_EQ(desktop.GetMemory().GetLeastSize(handle).y, YPlainStyle::kLargeCaption);
    desktop.Run([&] { form.SetCollapsed(false); });
    EXPECT_EQ(GetScreenRect(form), start);
}

TEST_F(Controls, AWindowMaximisesOnTheMonitorThatHoldsItsMiddle)
{
    const auto monitor = [](const RECT& area) { return MONITORINFO{sizeof(MONITORINFO), area, area}; };
    desktop.GetMemory().SetMonitors({monitor({0, 0, 1920, 1080}), monitor({1920, 0, 3200, 720})});
    desktop.Run([&] {
        // The window spans 1850 to 2149, so its middle lies near 2000 and on the second monitor,
        // though its left edge is on the first. Right and bottom are inclusive in a YRect, so 3200
        // by 720 becomes 3199 and 719.
        form.SetWindowRect({1850, 100, 2149, 399});
        form.Maximize();
    });
    EXPECT_EQ(GetScreenRect(form), (YRect{1920, 0, 3199, 719}));
}

TEST_F(Controls, ALongTextGetsAWindowShapedLikeTheScreen)
{
    const YWindow& window = desktop.Show([](YWindow& window) {
        YString text;
        for (int i = 0; i < 300; ++i) {
            text = text + "some words ";
        }
        YControl& message = window.Add<YStaticMultiLine>("message", text);
        message.plasticAdaptSize = true;
        window.SetClientControl(&message);
    });
    const YRect screen = desktop.Run([] { return YControl::GetScreenWorkArea(nullptr); });
    const double shape = 1.0 * window.size.x / window.size.y;
    // The two ratios of width to height may differ by 40 percent. On a screen of 1920 by 1080,
    // with a ratio of 1.78, anything from about 1.07 to 2.49 passes.
    EXPECT_NEAR(shape / (1.0 * screen.GetWidth() / screen.GetHeight()), 1, 0.4);
}

} // namespace
