/*
 * Runs the same scenarios on a desktop in memory, on X11 without a window manager and on X11 with
 * Openbox. A test acts as user, host program or window manager through TestDesktop, calls the
 * window functions itself, and then compares the screen's pixels and the lines that LoggedWindows
 * wrote down. Since a back end may answer late, results are mostly waited for, not read at once.
 * The fixture's editor has its corner at 100,100, so a screen position minus 100 is the position
 * in the log.
 */
#include "tests/windows/user/LoggedWindows.h"
#include "tests/windows/user/X11TestDesktop.h"

#include <gtest/gtest.h>

// What windows rely on, whichever back end shows them.

namespace {

// Colors as the screen gives them, with red in the highest of three bytes. A COLORREF has red in
// the lowest, so kPaintBlue has the value of kRed but paints what is read back as kBlue.
constexpr uint32_t kRed = 0xFF0000;
constexpr uint32_t kBlue = 0x0000FF;
constexpr COLORREF kPaintBlue = 0xFF0000;

struct DesktopKind {
    const char* name;
    std::unique_ptr<TestDesktop> (*make)();
};

// The manager is a template argument so that the result is a plain function that fits
// DesktopKind::make.
template <VirtualDisplay::Manager manager> std::unique_ptr<TestDesktop> MakeX11Desktop()
{
    return std::make_unique<X11TestDesktop>(manager);
}

// GoogleTest calls this to print a parameter, and PrintToStringParamName makes the test's suffix
// from it, so names need letters, digits or underscores.
void PrintTo(const DesktopKind& kind, std::ostream* stream) { *stream << kind.name; }

RECT PlaceOf(HWND window)
{
    RECT place{};
    GetWindowRect(window, &place);
    return place;
}

// An editor of 200 x 100 in a host's window at 100, 100.
class BackEnds : public testing::TestWithParam<DesktopKind> {
protected:
    BackEnds()
    {
        // The editor is shown by now. What it was told so far is dropped, since Take clears the
        // log even with no words.
        desktop->Settle();
        windows.Take({});
    }

    // The log has these lines, and no others with one of the words.
    void Expect(const Lines& words, const Lines& lines, int line = __builtin_LINE())
    {
        // Waits for enough lines, then settles so that surplus ones can still arrive and fail the
        // comparison. With no lines expected the condition holds from the start, and Settle does
        // the work. Take then empties the log, also of lines without these words, so one call has
        // to name whatever matters of that stretch.
        desktop->WaitFor([&] { return windows.Count(words) >= lines.size(); });
        desktop->Settle();
        EXPECT_EQ(windows.Take(words), lines) << "in line " << line;
    }

    bool Shows(POINT position, uint32_t color)
    {
        return desktop->WaitFor([&] { return desktop->GetColor(position) == color; });
    }

    void Click(POINT position, MouseButton button = MouseButton::Left)
    {
        desktop->MovePointer(position);
        desktop->SetButton(button, true);
        desktop->SetButton(button, false);
    }

    void Type(int key)
    {
        desktop->SetKey(key, true);
        desktop->SetKey(key, false);
    }

    void FocusEditor()
    {
        Click({110, 110});
        Expect({"focus", "release"}, {"editor: focus gained", "editor: release 10,10"});
    }

    HWND ShowMenu(const std::u16string& name, const RECT& place)
    {
        const HWND menu = windows.Make(name, place);
        Desktop::MarkAsMenu(menu, true);
        ShowWindow(menu, SW_SHOWNORMAL);
        return menu;
    }

    // The order matters: LoggedWindows throws without a desktop to connect to, and the windows
    // below need both. Destruction runs the other way, so the thread leaves before the desktop
    // goes.
    std::unique_ptr<TestDesktop> desktop = GetParam().make();
    LoggedWindows windows;
    HWND host = desktop->AddHost({100, 100, 400, 300}, "Host");
    // Just the size counts here: inside the host the editor lies at the corner, whatever 30, 40
    // says.
    HWND editor = windows.Show(u"editor", {30, 40, 230, 140}, host);
};

TEST_P(BackEnds, AnEmbeddedWindowLiesInTheCornerOfItsHostAndFollowsIt)
{
    EXPECT_TRUE(Shows({100, 100}, kRed));
    EXPECT_NE(desktop->GetColor({300, 100}), kRed);
    EXPECT_EQ(GetFocus(), nullptr);

    // The position 50, 50 has no effect. The last pixel is 100 + 250 - 1 = 349 across and 100 +
    // 120 - 1 = 219 down.
    MoveWindow(editor, 50, 50, 250, 120, true);
    EXPECT_EQ(windows.Take({"size"}), Lines{"editor: size 250,120"});
    EXPECT_TRUE(Shows({349, 219}, kRed));

    desktop->MoveHost(host, {500, 300});
    EXPECT_TRUE(desktop->WaitFor([&] { return PlaceOf(editor) == RECT{500, 300, 750, 420}; }));
    EXPECT_TRUE(Shows({749, 419}, kRed));

    SetWindowPos(GetParent(editor), nullptr, 0, 0, 260, 130, SWP_NOMOVE);
    EXPECT_TRUE(desktop->WaitFor([&] { return PlaceOf(host) == RECT{500, 300, 760, 430}; }));

    ShowWindow(editor, SW_HIDE);
    EXPECT_TRUE(desktop->WaitFor([&] { return desktop->GetColor({600, 350}) != kRed; }));
    Expect({"size", "focus"}, {});
}

TEST_P(BackEnds, OnlyWhatIsInvalidIsPaintedAndWhatWasCoveredComesBackWithoutAPaint)
{
    // The new color tells fresh paint from old: what stays red was not painted again.
    windows.color = kPaintBlue;
    // The first and last area overlap and the second reaches past the editor's edge, yet one paint
    // has to serve all three.
    for (const RECT& area : {RECT{0, 0, 10, 10}, RECT{190, 90, 500, 500}, RECT{5, 5, 20, 20}}) {
        InvalidateRect(editor, &area, false);
    }
    UpdateWindow(editor);
    EXPECT_EQ(windows.Take({"paint"}), Lines{"editor: paint"});
    EXPECT_TRUE(Shows({107, 107}, kBlue));
    EXPECT_TRUE(Shows({299, 199}, kBlue));
    EXPECT_TRUE(Shows({200, 150}, kRed));

    const HWND cover = windows.Show(u"cover", {150, 120, 250, 180});
    EXPECT_TRUE(Shows({200, 150}, kBlue));
    DestroyWindow(cover);
    // Red again means that the old pixels were kept, since a new paint would be blue.
    EXPECT_TRUE(Shows({200, 150}, kRed));
    Expect({"editor: paint"}, {});
}

TEST_P(BackEnds, APopUpStandsWhereItIsPutAndHasItsShape)
{
    windows.color = kPaintBlue;
    const HWND dialog = windows.Show(u"dialog", {500, 400, 600, 450});
    EXPECT_TRUE(Shows({500, 400}, kBlue));
    EXPECT_TRUE(Shows({599, 449}, kBlue));

    MoveWindow(dialog, 300, 300, 50, 50, true);
    MoveWindow(dialog, 150, 120, 100, 60, true);
    // Keeps the left 50 of 100 columns, so the dialog ends at x 199, on the screen and for
    // WindowFromPoint alike.
    SetWindowRgn(dialog, CreateRectRgn(0, 0, 50, 60), false);
    EXPECT_TRUE(Shows({199, 179}, kBlue));
    EXPECT_TRUE(Shows({200, 179}, kRed));
    EXPECT_EQ(WindowFromPoint({199, 150}), dialog);
    EXPECT_EQ(WindowFromPoint({200, 150}), editor);
    Expect({"size"}, {"dialog: size 50,50", "dialog: size 100,60"});

    char16_t title[10];
    GetWindowTextW(WindowFromPoint({390, 290}), title, 10);
    EXPECT_EQ(std::u16string(title), u"Host");
}

TEST_P(BackEnds, APressGivesTheFocusFirstAndButtonsTellTheStateAfterThem)
{
    Click({110, 120});
    Expect({"focus", "press", "release"},
        {"editor: focus gained", "editor: press 10,20 held 1", "editor: release 10,20"});
    EXPECT_EQ(GetForegroundWindow(), host);

    desktop->SetKey(VK_SHIFT, true);
    Click({150, 150}, MouseButton::Right);
    desktop->SetKey(VK_SHIFT, false);
    Click({150, 150}, MouseButton::Middle);
    desktop->TurnWheel(1);
    desktop->TurnWheel(-1);
    // Held is a sum of bits: 2 for the right button and 4 for Shift give 6, and the middle button
    // alone gives 16. Presses are in the editor's coordinates, wheel turns in the screen's.
    Expect({"focus", "press", "wheel"},
        {"editor: right press 50,50 held 6", "editor: middle press 50,50 held 16",
            "editor: wheel 120 at 150,150", "editor: wheel -120 at 150,150"});
}

TEST_P(BackEnds, TheWindowInFrontIsKnownAlsoWhenItIsAHosts)
{
    const HWND other = desktop->AddHost({600, 100, 700, 200}, "Other");
    EXPECT_EQ(GetAncestor(editor, GA_ROOT), host);
    for (const HWND front : {other, host}) {
        desktop->FocusHost(front);
        EXPECT_TRUE(desktop->WaitFor([&] { return GetForegroundWindow() == front; }));
    }
    EXPECT_EQ(GetFocus(), nullptr);
}

TEST_P(BackEnds, ACaptureFollowsADragOutsideAndHoldsBackTheLeave)
{
    FocusEditor();
    TRACKMOUSEEVENT request{sizeof request, TME_LEAVE, editor, 0};
    _TrackMouseEvent(&request);
    desktop->MovePointer({150, 150});
    desktop->SetButton(MouseButton::Left, true);
    Expect({"press"}, {"editor: press 50,50 held 1"});
    SetCapture(editor);
    // A repeated capture by the same window must not report a loss, which the next expectation
    // would show.
    SetCapture(editor);

    desktop->MovePointer({20, 600});
    desktop->SetButton(MouseButton::Left, false);
    // 20 - 100 and 600 - 100 give -80,500. The leave asked for above is due by position but waits
    // for the capture to end.
    Expect({"move", "release", "leave", "capture", "focus"},
        {"editor: move -80,500 held 1", "editor: release -80,500"});

    ReleaseCapture();
    desktop->MovePointer({30, 600});
    Expect({"move", "leave", "capture"}, {"editor: capture lost to none", "editor: leave"});
}

TEST_P(BackEnds, TheMaskAloneTellsWhatOfACursorIsTransparent)
{
    const HDC context = CreateCompatibleDC(nullptr);
    const ICONINFO info{
        false, 0, 0, CreateCompatibleBitmap(context, 3, 1), CreateCompatibleBitmap(context, 3, 1)};
    SelectObject(context, info.hbmMask);
    // White in the mask is transparent and black is opaque. Pixels 0 and 2 are both black in the
    // color bitmap, so the mask alone makes them differ in the result. The third pixel is left as
    // created.
    SetPixel(context, 0, 0, 0xFFFFFF);
    SetPixel(context, 1, 0, 0);
    SelectObject(context, info.hbmColor);
    SetPixel(context, 0, 0, 0);
    SetPixel(context, 1, 0, 0x0000FF);
    const HCURSOR cursor = CreateIconIndirect(&info);
    SetCursor(cursor);
    desktop->MovePointer({110, 110});
    desktop->Settle();
    EXPECT_EQ(desktop->GetCursorPixels(), (std::vector<uint32_t>{0, 0xFFFF0000, 0xFF000000}));
    DestroyCursor(cursor);
    DeleteDC(context);
    DeleteObject(info.hbmMask);
    DeleteObject(info.hbmColor);
}

TEST_P(BackEnds, AWarpDropsOlderMoves)
{
    FocusEditor();
    desktop->MovePointer({280, 180});
    // The move above has not been delivered when the pointer is warped. Neither it nor the warp
    // itself may show up as a move.
    SetCursorPos(150, 150);
    POINT position{};
    GetCursorPos(&position);
    ScreenToClient(editor, &position);
    EXPECT_EQ(position, (POINT{50, 50}));
    Expect({"move"}, {});

    desktop->MovePointer({151, 150});
    Expect({"move"}, {"editor: move 51,50"});
}

TEST_P(BackEnds, TheFocusGoesThroughACascadeOfMenusAndAPressOutsideTakesIt)
{
    FocusEditor();
    ShowMenu(u"menu", {150, 150, 250, 250});
    const HWND submenu = ShowMenu(u"submenu", {250, 160, 350, 260});
    Expect({"focus"},
        {"editor: focus lost to menu", "menu: focus gained", "menu: focus lost to submenu",
            "submenu: focus gained"});

    ShowWindow(submenu, SW_HIDE);
    Type('A');
    Expect(
        {"focus", "character"}, {"submenu: focus lost to menu", "menu: focus gained", "menu: character 97"});

    Click({700, 600});
    Expect({"focus", "press"}, {"menu: focus lost to none"});
}

TEST_P(BackEnds, ADialogHandsTheFocusBackButDoesNotRobAnotherProgram)
{
    const HWND other = desktop->AddHost({600, 100, 700, 200}, "Other");
    FocusEditor();
    const HWND dialog = windows.Show(u"dialog", {450, 400, 550, 450});
    EXPECT_TRUE(Shows({460, 410}, kRed));
    desktop->Settle();
    Type('A');
    Expect({"focus", "character"},
        {"editor: focus lost to dialog", "dialog: focus gained", "dialog: character 97"});
    ShowWindow(dialog, SW_HIDE);
    Expect({"focus"}, {"dialog: focus lost to editor", "editor: focus gained"});

    ShowWindow(dialog, SW_SHOWNORMAL);
    desktop->MovePointer({650, 150});
    EXPECT_TRUE(Shows({460, 410}, kRed));
    Expect({"gained"}, {"dialog: focus gained"});
    desktop->FocusHost(other);
    Expect({"focus"}, {"dialog: focus lost to none"});
    // Another program is in front now, so hiding the dialog and asking for the focus must change
    // nothing.
    ShowWindow(dialog, SW_HIDE);
    SetForegroundWindow(host);
    SetFocus(editor);
    Expect({"focus"}, {});
    EXPECT_EQ(GetForegroundWindow(), other);

    // Once the pointer has come back over the editor, SetFocus works, and the second call has
    // nothing to add.
    desktop->MovePointer({120, 120});
    Expect({"move 20,20"}, {"editor: move 20,20"});
    SetFocus(editor);
    SetFocus(editor);
    Expect({"focus"}, {"editor: focus gained"});
}

TEST_P(BackEnds, WhatTheFirstHalfOfADoubleClickOpenedKeepsTheFocus)
{
    const HWND dialog = windows.Show(u"dialog", {450, 400, 550, 450});
    const HWND entry = windows.Make(u"entry", {600, 400, 700, 450});
    EXPECT_TRUE(Shows({460, 410}, kRed));
    // The second press counts as double if it comes soon enough, which a slow machine can miss.
    // Such an attempt proves nothing, so it is undone and repeated, and ten of them skip the test.
    // The spots run from 455 to 536, inside the dialog.
    for (int attempt = 0; attempt < 10; ++attempt) {
        // Elsewhere each time, or a second click that came too late would make a pair with the next one.
        const POINT spot{455 + 9 * attempt, 410};
        Click(spot);
        desktop->WaitFor([&] { return GetFocus() == dialog && windows.Count({"release"}) > 0; });
        ShowWindow(entry, SW_SHOWNORMAL);
        EXPECT_TRUE(Shows({610, 410}, kRed));
        Click(spot);
        desktop->Settle();
        if (!windows.Take({"double press"}).empty()) {
            EXPECT_EQ(GetFocus(), entry);
            return;
        }
        ShowWindow(entry, SW_HIDE);
        desktop->Settle();
        windows.Take({});
    }
    GTEST_SKIP() << "this machine is too busy for a double click";
}

TEST_P(BackEnds, AMinimizedWindowGivesUpTheFocusUntilItIsRestored)
{
    FocusEditor();
    const HWND dialog = windows.Show(u"dialog", {450, 400, 550, 450});
    Expect({"gained"}, {"dialog: focus gained"});
    ShowWindow(dialog, SW_MINIMIZE);
    EXPECT_TRUE(IsIconic(dialog));
    Expect({"size", "gained"}, {"dialog: size none", "editor: focus gained"});

    // Set while the window is minimized, so that blue proves a paint after the restore.
    windows.color = kPaintBlue;
    ShowWindow(dialog, SW_RESTORE);
    Expect({"size", "gained"}, {"dialog: size 100,50", "dialog: focus gained"});
    EXPECT_TRUE(Shows({450, 400}, kBlue));
    EXPECT_EQ(GetFocus(), dialog);
}

TEST_P(BackEnds, ADraggedPopUpIsNotPulledBackByLateNews)
{
    const HWND dialog = windows.Show(u"dialog", {450, 400, 550, 450});
    desktop->Settle();
    for (int step = 1; step <= 50; ++step) {
        SetWindowPos(dialog, nullptr, 450 + step, 400 + step, 0, 0, SWP_NOSIZE);
        desktop->WaitFor([] { return true; });
        // Checked after every step: news of an earlier move must not put the old place back.
        ASSERT_EQ(PlaceOf(dialog), RectangleAt({450 + step, 400 + step}, 100, 50));
    }
    desktop->Settle();
    Click({510, 455});
    Expect({"release", "size"}, {"dialog: release 10,5"});
}

TEST_P(BackEnds, KeysGiveTheirCharacters)
{
    FocusEditor();
    const struct {
        int modifier, key;
        Lines characters;
    } cases[] = {{0, 'Z', {"editor: character 122"}}, {VK_SHIFT, 'Z', {"editor: character 90"}},
        {VK_SHIFT, '5', {"editor: character 37"}}, {VK_CONTROL, 'C', {"editor: character 3"}},
        {0, VK_RETURN, {"editor: character 13"}}, {0, VK_BACK, {"editor: character 8"}}, {0, VK_DELETE, {}},
        {0, VK_LEFT, {}}, {0, VK_F1, {}}};
    for (const auto& [modifier, key, characters] : cases) {
        bool sawModifier = false;
        // Notes whether the modifier reads as down when the character is handled, and lets the
        // message go on. Key 0 stands for no modifier and must not read as down.
        windows.handler = [&, modifier = modifier](const MSG& message) {
            sawModifier |= message.message == WM_CHAR && GetAsyncKeyState(modifier) < 0;
            return false;
        };
        if (modifier) {
            desktop->SetKey(modifier, true);
        }
        Type(key);
        if (modifier) {
            desktop->SetKey(modifier, false);
        }
        const std::string down = "editor: key down " + std::to_string(key);
        const std::string up = "editor: key up " + std::to_string(key);
        Lines lines{down};
        lines.insert(lines.end(), characters.begin(), characters.end());
        lines.push_back(up);
        // The words name this key, which keeps the modifier's own down and up out of the
        // comparison. A character has to come between the two.
        Expect({down, up, "character"}, lines);
        EXPECT_EQ(sawModifier, modifier != 0) << key;
    }
    // The handler refers to a variable of the loop that is gone by now.
    windows.handler = nullptr;
}

TEST_P(BackEnds, OnlyAKeyThatNobodyWantedGoesOnToTheHost)
{
    FocusEditor();
    // A is taken as a character and B as a key press, while nothing takes Space. The releases of A
    // and B are not handled here either, yet the host must not get them.
    windows.handler = [](const MSG& message) {
        return (message.message == WM_CHAR && message.wParam == 'a')
            || (message.message == WM_KEYDOWN && message.wParam == 'B');
    };
    Type('A');
    Type('B');
    Type(VK_SPACE);
    Expect({"key up 32"}, {"editor: key up 32"});
    EXPECT_EQ(
        desktop->TakeHostKeys(), (std::vector<MemoryDesktop::HostKey>{{VK_SPACE, true}, {VK_SPACE, false}}));
}

TEST_P(BackEnds, TheHostAlsoGetsUnwantedKeysFromADialogButNotFromAMenu)
{
    FocusEditor();
    windows.ShowOwned(host, u"dialog", {450, 400, 550, 450});
    EXPECT_TRUE(Shows({460, 410}, kRed));
    desktop->Settle();
    Type(VK_SPACE);
    Expect({"key up 32"}, {"dialog: key up 32"});

    ShowMenu(u"menu", {600, 400, 700, 450});
    desktop->Settle();
    Type('A');
    Expect({"key up 65"}, {"menu: key up 65"});
    EXPECT_EQ(
        desktop->TakeHostKeys(), (std::vector<MemoryDesktop::HostKey>{{VK_SPACE, true}, {VK_SPACE, false}}));
}

TEST_P(BackEnds, TheDesktopAndAltF4AskToClose)
{
    const HWND dialog = windows.Show(u"dialog", {450, 400, 550, 450});
    EXPECT_TRUE(Shows({460, 410}, kRed));
    desktop->RequestClose(dialog);
    Expect({"close"}, {"dialog: close"});

    desktop->SetKey(VK_MENU, true);
    Type('X');
    Type(VK_F4);
    desktop->SetKey(VK_MENU, false);
    // One close for Alt+F4, and neither a close nor a character for Alt+X.
    Expect({"close", "character"}, {"dialog: close"});
}

TEST_P(BackEnds, AWindowThatItsHostDestroyedIsHiddenAndOpensInAnother)
{
    FocusEditor();
    desktop->DestroyHost(host);
    Expect({"focus"}, {"editor: focus lost to none"});
    EXPECT_TRUE(desktop->WaitFor([&] { return !IsWindowVisible(editor); }));
    ShowWindow(editor, SW_SHOWNORMAL);
    EXPECT_FALSE(IsWindowVisible(editor));

    SetParent(editor, desktop->AddHost({500, 100, 800, 300}, "Second"));
    ShowWindow(editor, SW_SHOWNORMAL);
    EXPECT_TRUE(Shows({510, 110}, kRed));
}

TEST_P(BackEnds, AWindowMayDestroyItselfWhileItGetsTheFocusOfAPress)
{
    // A successful DestroyWindow makes the message count as handled. The press that brought the
    // focus must then not arrive, and calls with the old handle must fail.
    windows.handler = [](const MSG& message) {
        return message.message == WM_SETFOCUS && DestroyWindow(message.hwnd);
    };
    Click({110, 110});
    Expect({"gained", "press"}, {"editor: focus gained"});
    EXPECT_EQ(GetFocus(), nullptr);
    EXPECT_FALSE(PostMessageW(editor, WM_USER, 0, 0));
    EXPECT_FALSE(MoveWindow(editor, 0, 0, 1, 1, true));
}

INSTANTIATE_TEST_SUITE_P(Desktop, BackEnds,
    testing::Values(DesktopKind{"Memory", MakeMemoryTestDesktop},
        DesktopKind{"X11", MakeX11Desktop<VirtualDisplay::Manager::None>},
        DesktopKind{"Openbox", MakeX11Desktop<VirtualDisplay::Manager::Openbox>}),
    testing::PrintToStringParamName());

} // namespace
