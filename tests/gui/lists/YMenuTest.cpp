/*
 * Opens menus on their own and from menu bars, edits, tab sets and value controls, and checks what
 * is chosen and which menus stay open. MakeMenu builds the menu that many tests share; they steer
 * it with keys or with points that Row and Title compute. When that menu closes, the listener
 * notes its chosenId, -1 if nothing was chosen, so one string tells the choice or the lack of it.
 * Sub-menus are windows of their own, which lets CountMenus show how deep a cascade is.
 */
#include "gui/lists/YMenu.h"

#include "core/Clipboard.h"
#include "core/text/NumberText.h"
#include "core/text/YStringList.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/lists/YComboEdit.h"
#include "gui/lists/YMenuBar.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YSwitcher.h"
#include "gui/widgets/YTabSet.h"
#include "gui/widgets/YValueButton.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/presets/XMLTexts.h"
#include "values/YValueList.h"

#include <gtest/gtest.h>
#include <random>

namespace {

using enum YKeyCode;

// The rows are One at index 0, More at 1 and Four at 2. Most, at index 1 of More, opens the third
// level with Three. Each id is the number that its text names.
constexpr char kRows[] = R"(<item text="One" icon="add" id="1"/>)"
                         R"(<item text="More"><item text="Two" id="2"/>)"
                         R"(<item text="Most"><item text="Three" id="3"/></item></item>)"
                         R"(<item text="Four" id="4"/>)";

class Listener : public YEventTarget {
public:
    template <char letter> void Note() { heard += letter; }
    // This may be connected only to events whose sender is a YMenu, as the cast is not checked.
    void NoteClosing(YOnNotifyParams& closing) { NoteId(static_cast<YMenu*>(closing.sender)->chosenId); }
    void NoteCommand(YOnMenuParams& command)
    {
        // A title of the bar without a menu is noted as T, a chosen row by its id.
        command.menu ? NoteId(static_cast<YMenuItem*>(command.item)->id) : Note<'T'>();
    }
    std::string Take() { return std::exchange(heard, {}); }

private:
    void NoteId(int64_t id) { heard += std::to_string(id); }

    std::string heard;
};

class Menus : public testing::Test {
protected:
    ~Menus() noexcept override { }

    YWindow& ShowWindowWith(const std::string& controls)
    {
        return desktop.Show([&](YWindow& shown) {
            shown.LoadFromXml(Parse(
                R"(<window minclientsizex="300" minclientsizey="200"><top>)" + controls + "</top></window>"));
        });
    }

    // The rows of kRows, a separator, and a disabled row with a sub-menu.
    YMenu& MakeMenu()
    {
        auto& menu = desktop.Make<YMenu>();
        desktop.Run([&] {
            menu.LoadFromXml(Parse(std::string("<menu>") + kRows + "</menu>"));
            menu.AddSeparator();
            // The separator is at index 3 and Off at 4. Five would be heard or its menu counted if
            // the disabled row let the pointer or the keys in.
            menu.AddSubMenu("Off").AddItem("Five", kNoIcon, 5);
            menu.GetItem(4)->enabled = false;
            menu.OnClose.AddHandler<&Listener::NoteClosing>(&listener);
        });
        return menu;
    }

    YMenu& OpenMenu(YControl& owner)
    {
        YMenu& menu = MakeMenu();
        desktop.MoveTo(owner);
        desktop.Run([&] { menu.Show(&owner); });
        return menu;
    }

    // Works for the menu of MakeMenu and again for its result, since in both the row at index 1
    // has the sub-menu.
    static YMenu& SubMenuOf(YMenu& menu) { return *menu.GetItem(1)->subMenu.Get(); }
    // If the top window is not a menu the cast throws std::bad_cast, so the test fails here
    // instead of clicking elsewhere.
    YMenu& GetTopMenu() { return dynamic_cast<YMenu&>(desktop.GetTopWindow()); }

    YTarget Row(YMenu& menu, int32_t index)
    {
        const YRect row = desktop.Run([&] { return menu.GetItemRect(index); });
        return {menu, YPoint{row.left + 5, row.top + 5}};
    }

    YTarget Title(YMenuBar& bar, int32_t index)
    {
        return {bar, YPoint{desktop.Run([&] { return bar.GetItemRect(index).left; }) + 8, 5}};
    }

    void Press(const std::vector<YKeyCode>& keys)
    {
        for (const YKeyCode key : keys) {
            desktop.PressKey(key);
        }
    }

    int64_t CountMenus()
    {
        return std::ranges::count(desktop.GetShownWindows(), YControlType::Menu, &YControl::controlType);
    }

    bool IsOnScreen(const YControl& window)
    {
        return desktop.Run([&] {
            const YRect screen = YControl::GetScreenWorkArea(&window);
            const YPoint corner = window.GetScreenPosition();
            // The position plus the size is one pixel past the window, so the last pixel that must
            // be on the screen is one less in both directions.
            return screen.Contains(corner) && screen.Contains(corner + window.size - YPoint{1, 1});
        });
    }

    // The value gets the address of state, so a choice shows in that variable, and a second
    // control built here starts from what the first has left. The tests fill stateTexts through
    // AddStates before they call this.
    template <typename Control> Control& ShowStates()
    {
        desktop.Show([&](YWindow& shown) {
            auto& control = shown.AddLayout<YLayoutTop>().Add<Control>(
                "value", std::make_unique<YValueList>(&state, stateTexts));
            control.minClientSize.x = 100;
            control.OnChange.template AddHandler<&Listener::Note<'C'>>(&listener);
        });
        return desktop.Find<Control>("value");
    }

    void AddStates(const YString& word, int32_t count)
    {
        for (int32_t number = 0; number < count; ++number) {
            stateTexts.Add(word + IntegerToString(number));
        }
    }

    // The desktop is declared last and so destroyed first, while the listener, the state and the
    // texts that its controls were given are still there.
    Listener listener;
    int32_t state = 0;
    YStringList stateTexts;
    YDesktopDriver desktop;
};

const std::string kBar = std::string(R"(<menubar id="bar"><item text="File">)") + kRows
    + R"(</item><item text="Edit"><item text="Six" id="6"/></item><item text="Help"/></menubar>)";

TEST_F(Menus, AHighRowLeavesTheOthersTheirOwnHeight)
{
    YWindow& owner = ShowWindowWith("");
    YMenu& menu = MakeMenu();
    desktop.Run([&] {
        menu.AddItem(YContentData::CreateWithText("In\nthree\nlines", 0), 6);
        menu.Show(&owner);
        const auto heightOf = [&](int32_t row) { return menu.GetItemRect(row).GetHeight(); };
        EXPECT_LT(heightOf(3), heightOf(0)) << "the separator";
        EXPECT_LT(heightOf(0), heightOf(5));
        // The three lines add to their own row only: the last row ends exactly at the inner edge,
        // with no space left below.
        EXPECT_EQ(menu.GetItemRect(5).bottom, menu.innerRect.bottom);
    });
    desktop.Click(Row(menu, 5));
    EXPECT_EQ(listener.Take(), "6");
}

TEST_F(Menus, CascadeUnderThePointerAndReportTheChoiceAtTheRoot)
{
    YWindow& window = ShowWindowWith("");
    YMenu& menu = OpenMenu(window);
    YMenu& more = SubMenuOf(menu);
    desktop.Run([&] { SubMenuOf(more).GetItem(0)->OnClick.AddHandler<&Listener::Note<'!'>>(&listener); });

    // The pointer alone opens More beside the menu, with the first row of the sub-menu level with
    // More itself. Going on to Most opens a third window, and moving back to Four closes both.
    desktop.MoveTo(Row(menu, 1));
    EXPECT_EQ(more.position.x, menu.position.x + menu.size.x);
    EXPECT_EQ(desktop.Locate(Row(more, 0)).y, desktop.Locate(Row(menu, 1)).y);
    desktop.MoveTo(Row(more, 1));
    EXPECT_EQ(CountMenus(), 3);
    desktop.MoveTo(Row(menu, 2));
    EXPECT_EQ(CountMenus(), 1);

    // Separator, disabled row and sub-menu row must all leave the menu open without a report. More
    // has to come last: its sub-menu is then open for the next moves.
    for (const int32_t unchoosable : {3, 4, 1}) {
        desktop.Click(Row(menu, unchoosable));
    }
    EXPECT_EQ(listener.Take(), "");
    desktop.MoveTo(Row(more, 1));
    desktop.Click(Row(SubMenuOf(more), 0));
    // Three is chosen two levels down, but the closing of the root is noted first, with the id 3,
    // and the click of the row follows.
    EXPECT_EQ(listener.Take(), "3!");
    EXPECT_EQ(CountMenus(), 0);
    EXPECT_TRUE(window.IsWindowFocused());
}

TEST_F(Menus, FollowTheKeys)
{
    // The first row is current from the start, so Enter alone takes One. Right steps into the
    // sub-menu of More, where Enter takes Two. Left goes back to the menu before, while Escape
    // closes all of them, which is noted as -1. In the last case End stops on the disabled Off,
    // where Right and Enter do nothing, and Up stops on the separator; had it gone on to Four, the
    // second Enter would have noted 4.
    const struct {
        std::vector<YKeyCode> keys;
        std::string heard;
        int32_t menus;
    } cases[] = {
        {{Enter}, "1", 0},
        {{Down, Down, Space}, "4", 0},
        {{Down, Enter}, "", 2},
        {{Down, Right, Enter}, "2", 0},
        {{Down, Right, Down, Right, Enter}, "3", 0},
        {{Down, Right, Down, Right, Escape}, "-1", 0},
        {{Down, Right, Down, Left}, "", 1},
        {{Down, Right, Left, Down, Enter}, "4", 0},
        {{End, Right, Enter, Up, Enter, Left}, "", 1},
    };
    YWindow& window = ShowWindowWith("");
    for (const auto& [keys, heard, menus] : cases) {
        SCOPED_TRACE(testing::PrintToString(keys));
        YMenu& menu = OpenMenu(window);
        Press(keys);
        EXPECT_EQ(listener.Take(), heard);
        EXPECT_EQ(CountMenus(), menus);
        // Some cases end with the menu open. Deleting it must close it without a note, as the next
        // Take would otherwise begin with one.
        desktop.Run([&] { delete &menu; });
    }
}

TEST_F(Menus, LeaveNothingBehindHoweverTheyEnd)
{
    const std::pair<const char*, std::function<void(YWindow&)>> endings[] = {
        {"a click on the owner",
            [&](YWindow& window) {
                desktop.Click({window, YPoint{20, 100}});
            }},
        {"another program", [&](YWindow&) { desktop.FocusOtherProgram(); }},
        {"closed", [&](YWindow& window) { desktop.Run([&] { window.Close(); }); }},
        {"deleted", [&](YWindow& window) { desktop.Run([&] { delete &window; }); }},
        {"hidden for a while",
            [&](YWindow& window) {
                // The window is visible again after this, but its menus must not be.
                desktop.Run([&] {
                    window.HideWindow();
                    window.ShowWindow();
                });
            }},
    };
    for (const auto& [name, end] : endings) {
        for (const bool isModal : {false, true}) {
            SCOPED_TRACE(std::string(name) + (isModal ? ", modal" : ""));
            YWindow& window = ShowWindowWith("");
            YMenu& menu = MakeMenu();
            desktop.MoveTo(window);
            // Begin returns while ShowModal is still waiting, so the keys below can reach the
            // menu. Show returns at once, and None takes the place of its answer.
            const auto answer = desktop.Begin([&, isModal] {
                return isModal ? menu.ShowModal(&window) : (menu.Show(&window), YModalValue::None);
            });
            // Right is pressed only once, yet three menus show: reaching Most by Down is enough to
            // show its sub-menu.
            Press({Down, Right, Down});
            ASSERT_EQ(CountMenus(), 3);
            end(window);
            EXPECT_EQ(CountMenus(), 0);
            // A modal menu tells of its end by the answer, not by OnClose.
            EXPECT_EQ(listener.Take(), isModal ? "" : "-1");
            EXPECT_EQ(answer.Get(), isModal ? YModalValue::Cancel : YModalValue::None);
        }
    }
}

TEST_F(Menus, GiveWayToTheirHelp)
{
    OpenMenu(ShowWindowWith(""));
    // F1 in the sub-menu closes the whole cascade, not just that level, and leaves the help window
    // on top.
    Press({Down, Right, F1});
    EXPECT_EQ(CountMenus(), 0);
    EXPECT_EQ(desktop.GetTopWindow().GetCaption(), "Information");
}

TEST_F(Menus, RunModallyUntilAChoiceOrTheEndOfTheirControl)
{
    ShowWindowWith(R"(<button id="opener" text="Open"/>)");
    YControl& opener = desktop.Find("opener");
    YMenu& menu = MakeMenu();
    const auto chosen = desktop.Begin([&] { return menu.ShowModal(&opener); });
    Press({Down, Right, Enter});
    EXPECT_EQ(chosen.Get(), YModalValue::OK);
    // The choice was made in the sub-menu, but its id is read from the menu that was shown.
    EXPECT_EQ(menu.chosenId, 2);

    const auto orphaned = desktop.Begin([&] { return menu.ShowModal(&opener); });
    // No key ends the menu this time: the loss of its control alone has to make ShowModal return.
    desktop.Run([&] { delete &opener; });
    EXPECT_EQ(orphaned.Get(), YModalValue::Cancel);
    EXPECT_EQ(CountMenus(), 0);
}

TEST_F(Menus, StayOnTheScreenWithAnyNumberOfRows)
{
    const RECT screen{0, 0, 400, 300};
    desktop.GetMemory().SetMonitors({{sizeof(MONITORINFO), screen, screen}});
    for (const int32_t count : {0, 3, 30, 500}) {
        SCOPED_TRACE(count);
        auto& menu = desktop.Make<YMenu>();
        // The pointer is 5 pixels from the lower right corner, so a menu that simply opened to the
        // right and down of it would leave the screen.
        desktop.MoveTo(YTarget::OnScreen({395, 295}));
        desktop.Run([&] {
            while (menu.GetItemCount() < count) {
                menu.AddItem("Row", YStdIcon::Add, menu.GetItemCount());
            }
            menu.Show(nullptr);
        });
        EXPECT_TRUE(IsOnScreen(menu));
        EXPECT_EQ(menu.GetColumnCount() > 1, count >= 30);
        desktop.PressKey(End);
        // End comes first to bring the last row into view. The ids count from 0, so the last one
        // is count - 1. That holds for the empty menu too: Enter finds nothing to choose, Escape
        // closes it, and chosenId is -1.
        count > 0 ? desktop.Click(Row(menu, count - 1)) : Press({Enter, Escape});
        EXPECT_EQ(menu.chosenId, count - 1);
        EXPECT_EQ(CountMenus(), 0);
    }
}

// It would not fit the larger screen if separators were as high as rows of two lines.
TEST_F(Menus, StayInOneColumnThatFitsOrScrolls)
{
    for (const RECT screen : {RECT{0, 0, 400, 300}, RECT{0, 0, 160, 160}}) {
        SCOPED_TRACE(screen.right);
        desktop.GetMemory().SetMonitors({{sizeof(MONITORINFO), screen, screen}});
        auto& menu = desktop.Make<YMenu>();
        desktop.Run([&] {
            for (int32_t i = 0; i < 7; ++i) {
                menu.AddItem("Command\nWhat it does", YStdIcon::Add, i);
                menu.AddSeparator();
            }
            menu.Show(nullptr);
        });
        EXPECT_TRUE(IsOnScreen(menu));
        EXPECT_EQ(menu.GetColumnCount(), 1);
        desktop.PressKey(End);
        // The commands have the even indexes, so the seventh, with the id 6, is at 12, and a
        // separator follows it.
        desktop.Click(Row(menu, 12));
        EXPECT_EQ(menu.chosenId, 6);
    }
}

TEST_F(Menus, ScrollByTheWheelToWhatAClickThenTakes)
{
    const RECT screen{0, 0, 160, 160};
    desktop.GetMemory().SetMonitors({{sizeof(MONITORINFO), screen, screen}});
    auto& menu = desktop.Make<YMenu>();
    desktop.Run([&] {
        for (int32_t i = 0; i < 40; ++i) {
            menu.AddItem("A command", kNoIcon, i);
        }
        menu.Show(nullptr);
    });
    // The point is kept as a place on the screen, so the click after scrolling takes whichever row
    // has come there. Ids equal indexes, so chosenId can be compared with the first visible row.
    const YPoint place = desktop.Locate(Row(menu, 0));
    desktop.TurnWheel(YTarget::OnScreen(place), -20);
    const int32_t first = menu.GetFirstVisible();
    EXPECT_GE(first, 20);
    desktop.Click(YTarget::OnScreen(place));
    EXPECT_EQ(menu.chosenId, first);
}

TEST_F(Menus, DropFromABar)
{
    YWindow& window = ShowWindowWith(kBar);
    auto& bar = desktop.Find<YMenuBar>("bar");
    YMenu& file = *bar.GetItem(0)->menu.Get();
    YMenu& edit = *bar.GetItem(1)->menu.Get();
    desktop.Run([&] {
        bar.OnMenu.AddHandler<&Listener::NoteCommand>(&listener);
        // With this flag the window would go if opening a menu counted as losing the focus. The
        // check of IsWindowVisible further down relies on it.
        window.closeOnFocusLoss = true; // as the plug-in's dialogs do
        window.Show(nullptr);
    });

    desktop.Click(Title(bar, 0));
    EXPECT_EQ(file.position.y, window.position.y + bar.windowPosition.y + bar.size.y);
    desktop.MoveTo(Title(bar, 1));
    EXPECT_TRUE(edit.IsOpen() && !file.IsOpen());
    desktop.Click(Title(bar, 1));
    EXPECT_EQ(CountMenus(), 0) << "the second click closes it";

    Press({Enter, Left, Left, Down, Right, Enter});
    EXPECT_EQ(listener.Take(), "2");
    EXPECT_EQ(bar.GetHotItem(), -1);

    desktop.Click(Title(bar, 0));
    // Home goes to One, which has no sub-menu, so Right goes on to the next title. Escape closes
    // the menu there but leaves its title hot.
    Press({Home, Right, Escape});
    EXPECT_EQ(bar.GetHotItem(), 1);
    desktop.Click(Title(bar, 0));
    desktop.Click({window, YPoint{280, 180}});
    desktop.MoveTo(Title(bar, 1));
    EXPECT_EQ(CountMenus(), 0) << "a click elsewhere has ended the menu mode";

    desktop.Click(Title(bar, 2));
    desktop.Click(Title(bar, 1));
    desktop.Click(Row(edit, 0));
    EXPECT_EQ(listener.Take(), "T6");
    EXPECT_TRUE(window.IsWindowVisible());

    bar.GetItem(2)->enabled = false;
    desktop.Click(Title(bar, 2));
    EXPECT_EQ(listener.Take(), "");
}

TEST_F(Menus, ABarAndItsBorrowedMenuMayGoInAnyOrder)
{
    ShowWindowWith(R"(<menubar id="bar" minclientsizex="200" minclientsizey="20"/>)");
    auto& bar = desktop.Find<YMenuBar>("bar");
    YMenu& first = MakeMenu();
    YMenu& second = MakeMenu();
    desktop.Run([&] {
        // The bar gets pointers to menus that it does not own, so either side may be deleted
        // first. Once its menu is gone, the first title acts as a plain command and notes T, which
        // it does not do while the menu exists.
        bar.AddItem(YContentData::CreateWithText("First"), &first)
            .OnClick.AddHandler<&Listener::Note<'T'>>(&listener);
        bar.AddItem(YContentData::CreateWithText("Second"), &second);
    });
    desktop.Click(Title(bar, 0));
    desktop.Run([&] { delete &first; });
    desktop.Click(Title(bar, 0));
    EXPECT_EQ(listener.Take(), "T");

    desktop.Click(Title(bar, 1));
    ASSERT_EQ(CountMenus(), 1);
    desktop.Run([&] { delete &bar; });
    EXPECT_EQ(CountMenus(), 0);
}

TEST_F(Menus, FillAComboEdit)
{
    ShowWindowWith(R"(<comboedit id="combo" text="lead" minclientsizex="100">)"
                   R"(<items><item text="Lead"/><item text="&lt;b>"/></items></comboedit>)");
    auto& combo = desktop.Find<YComboEdit>("combo");
    desktop.Run([&] {
        combo.OnChange.AddHandler<&Listener::Note<'C'>>(&listener);
        combo.OnEnter.AddHandler<&Listener::Note<'E'>>(&listener);
        combo.SetFocus();
    });
    // Choosing replaces lead by the exact text of the row, and Escape leaves the text alone.
    // Neither the choice nor the Enter that makes it may raise OnChange or OnEnter, so the
    // listener stays silent.
    Press({Down, Enter});
    EXPECT_EQ(combo.GetText(), "Lead");
    Press({Up, Down, Escape});
    EXPECT_EQ(combo.GetText(), "Lead");
    desktop.Click("Menu");
    desktop.Click(Row(GetTopMenu(), 1));
    EXPECT_EQ(combo.GetText(), "<b>");
    EXPECT_EQ(listener.Take(), "");
    desktop.PressKey(End);
    desktop.Type("!");
    EXPECT_EQ(combo.GetText(), "<b>!") << "typing goes on in the text";
}

TEST_F(Menus, CopyPasteCutAndClearInAnEdit)
{
    ShowWindowWith(R"(<edit id="edit" minclientsizex="100"/>)");
    auto& edit = desktop.Find<YEdit>("edit");
    // Rows 0 to 3 are copy, paste, cut and clear. Each case starts with bc selected in abcd and X
    // on the clipboard, so pasting gives aXd, and cutting gives ad with bc on the clipboard. A
    // masked edit can be cut but keeps its text off the clipboard, which stays at X, and a
    // read-only one refuses to be cleared.
    const struct {
        int32_t row;
        bool isMasked, isReadOnly;
        const char *text, *clipboard;
    } cases[] = {
        {0, false, false, "abcd", "bc"},
        {1, false, false, "aXd", "X"},
        {2, false, false, "ad", "bc"},
        {3, false, false, "", "X"},
        {0, true, false, "abcd", "X"},
        {2, true, false, "ad", "X"},
        {3, false, true, "abcd", "X"},
    };
    for (const auto& wanted : cases) {
        SCOPED_TRACE(&wanted - cases);
        desktop.Run([&] {
            SetClipboardText("X");
            edit.maskCharacter = wanted.isMasked ? u'*' : 0;
            edit.SetReadOnly(wanted.isReadOnly);
            edit.SetText("abcd");
            edit.SetSelection(1, 3);
        });
        desktop.RightClick(edit);
        desktop.Click(Row(GetTopMenu(), wanted.row));
        // A menu that the click has left open is closed by this, before the next case opens its
        // own.
        desktop.FocusOtherProgram();
        EXPECT_EQ(edit.GetText(), wanted.text);
        EXPECT_EQ(desktop.Run(GetClipboardText), wanted.clipboard);
    }
}

TEST_F(Menus, ListTheTabsOfATabSet)
{
    desktop.Show([&](YWindow& shown) {
        auto& tabs = shown.AddLayout<YLayoutTop>().Add<YTabSet>("tabs");
        tabs.minClientSize.x = 200;
        for (const char* text : {"A", "B", "C"}) {
            tabs.AddItem(text);
        }
        tabs.OnChange.AddHandler<&Listener::Note<'C'>>(&listener);
    });
    auto& tabs = desktop.Find<YTabSet>("tabs");
    desktop.RightClick(tabs);
    desktop.Click(Row(GetTopMenu(), 2));
    // The second menu ends by Escape and adds nothing, so the one C below is the letter for the
    // change, not the name of the tab.
    desktop.RightClick(tabs);
    desktop.PressKey(Escape);
    EXPECT_EQ(tabs.GetSelected(), 2);
    EXPECT_EQ(listener.Take(), "C");
}

TEST_F(Menus, OfferTheStatesOfAValue)
{
    AddStates("Sine ", 19);
    desktop.Click({ShowStates<YSwitcher>(), YPoint{10, 8}});
    desktop.Click(Row(GetTopMenu(), 7));
    EXPECT_EQ(state, 7);
    // Enter opens the menu, Escape closes it without a change, and the second opening starts at 7,
    // so one Down and Enter give 8.
    Press({Enter, Escape, Enter, Down, Enter});
    EXPECT_EQ(state, 8) << "the menu starts at the present state";
    EXPECT_EQ(CountMenus(), 0) << "the Enter that chose has not opened it again";

    // The button shares the state that the switcher left. End goes to the last of the 19 states,
    // 18, which makes the third C.
    auto& button = ShowStates<YValueButton>();
    desktop.Click(button);
    Press({End, Enter});
    EXPECT_EQ(state, 18);
    EXPECT_EQ(listener.Take(), "CCC");
    button.menuEnabled = false;
    desktop.Click(button);
    EXPECT_EQ(CountMenus(), 0);
}

TEST_F(Menus, GroupManyStatesInColumns)
{
    // The indexes are 0 to 4 for Sine, 5 and 6 for Single, 7 to 9 for the bare numbers and 10 to
    // 109 for Band. Among the first fifteen rows new columns start at 5 and at 10 only, so the two
    // small groups share one. Band 99 is state 10 + 99 = 109.
    AddStates("Sine ", 5);
    AddStates("Single", 2);
    AddStates("", 3);
    AddStates("Band ", 100);
    auto& switcher = ShowStates<YSwitcher>();
    desktop.Click({switcher, YPoint{10, 8}});
    const YControl& menu = desktop.GetTopWindow();
    EXPECT_TRUE(IsOnScreen(menu));
    for (int32_t index = 1; index < 15; ++index) {
        EXPECT_EQ(menu.children[index]->windowPosition.x > menu.children[index - 1]->windowPosition.x,
            index == 5 || index == 10)
            << index;
    }
    desktop.Click("Band 99");
    EXPECT_EQ(state, 109);
    Press({Enter, Up, Enter});
    EXPECT_EQ(state, 108) << "the present state has the focus";

    Press({Enter, Escape, Enter});
    ASSERT_EQ(CountMenus(), 1);
    desktop.Run([&] { delete &switcher; });
    EXPECT_EQ(CountMenus(), 0);
    EXPECT_EQ(listener.Take(), "CC");
}

TEST(MenuInItsStyle, ShowsIconsPicturesArrowsAndWhatIsDisabled)
{
    YBitmap picture({16, 16}, YBitmapMemory::Plain);
    // GetRow(16) is one past the last of the 16 rows and serves as the end of the range.
    std::fill(picture.GetPixels(), picture.GetRow(16), YColor{255, 255, 255, 255});
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    auto& menu = desktop.Make<YMenu>();
    desktop.Run([&] {
        // This row is current when the menu opens and may be drawn differently, so the comparisons
        // leave it out.
        menu.AddItem("Current", kNoIcon, 0);
        menu.AddItem("Row", kNoIcon, 1);
        menu.AddItem("Row", YStdIcon::Delete, 2);
        menu.AddItem("Row", picture, 3);
        menu.AddSubMenu("Row");
        menu.AddItem("Row", kNoIcon, 4).enabled = false;
        menu.Show(nullptr);
    });
    const YBitmap shown = desktop.TakePicture(menu);
    // Looks for the highest green value in a strip 24 wide at the left or right end of a row. The
    // 3 pixels taken off each side keep the edge of the row out of it.
    const auto findBrightest = [&](int32_t index, bool atEnd) {
        constexpr int32_t kIconWidth = 24;
        const YRect row = menu.GetItemRect(index).ShrunkBy({3, 3});
        const int32_t left = atEnd ? row.right - kIconWidth : row.left;
        int32_t brightest = 0;
        for (int32_t y = row.top; y <= row.bottom; ++y) {
            for (int32_t x = left; x < left + kIconWidth; ++x) {
                brightest = std::max<int32_t>(brightest, shown.GetRow(y)[x].green);
            }
        }
        return brightest;
    };
    // Row 1 has no icon and gives the brightness of the bare ground. Twice that is the limit which
    // icon, picture and arrow must exceed, and which the right end of the disabled row, having no
    // arrow, must not reach.
    const int32_t empty = 2 * findBrightest(1, false);
    EXPECT_GT(findBrightest(2, false), empty);
    EXPECT_GT(findBrightest(3, false), empty);
    EXPECT_GT(findBrightest(4, true), empty);
    EXPECT_LT(findBrightest(5, true), empty);
}

TEST_F(Menus, SurviveRandomInputWhileRowsVanish)
{
    YWindow& window = ShowWindowWith(kBar);
    auto& bar = desktop.Find<YMenuBar>("bar");
    YMenu& menu = MakeMenu();
    // Escape and drags must not close or move the window, so a window is left to pick from in each
    // step.
    window.closeOnEscape = window.movable = false;

    std::mt19937 random(17);
    const auto pick = [&](int32_t count) { return static_cast<int32_t>(random() % count); };
    constexpr YKeyCode kKeys[] = {Up, Down, Down, Left, Right, Right, Enter, Escape, Tab, End};
    for (int32_t step = 0; step < 500; ++step) {
        const std::vector<YControl*> shown = desktop.GetShownWindows();
        const YControl& near = *shown[pick(std::ssize(shown))];
        const auto point = YTarget::OnScreen(near.position + YPoint{pick(80), 10 + pick(60)});
        // The victim may be open at this moment, with the pointer or the current row on a row that
        // is about to be removed.
        YMenu& victim = pick(2) ? menu : *bar.GetItem(0)->menu.Get();
        switch (pick(10)) {
        case 0: desktop.Run([&] { menu.Show(&window); }); break;
        case 1:
            desktop.Run([&] {
                victim.RemoveAllItems();
                victim.LoadFromXml(Parse(std::string("<menu>") + kRows + "</menu>"));
            });
            break;
        case 2: desktop.Click(point); break;
        case 3:
        case 4: desktop.MoveTo(point); break;
        // Five of the ten numbers come here, so about half of the steps press a key.
        default: desktop.PressKey(kKeys[pick(std::size(kKeys))]);
        }
    }
    desktop.Run([&] { window.Close(); });
    EXPECT_EQ(CountMenus(), 0);
}

} // namespace
