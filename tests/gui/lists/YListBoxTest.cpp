/*
 * Drives list boxes with simulated keys, clicks, drags and wheel turns and checks the current row,
 * the view, the selection, the checks and the events. In most tests Show builds a window from XML
 * and connects the listener, input goes in through the desktop driver, and the outcome is read
 * from the list and from the letters in the listener. Take empties those letters, so an
 * expectation covers what has happened since the last one. Block supplies rows of known height and
 * colour for the tests on measuring and drawing.
 */
#include "gui/lists/YListBox.h"

#include "gfx/YDrawer.h"
#include "gui/widgets/YScrollBar.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/presets/XMLTexts.h"

#include <gtest/gtest.h>
#include <random>
#include <set>

namespace {

// The events of a list, a letter for each, in the order in which they arrive.
class Listener : public YEventTarget {
public:
    void ListenTo(YListBox& list)
    {
        list.OnSelectionChange.AddHandler<&Listener::Note<'S'>>(this);
        list.OnItem.AddHandler<&Listener::NoteCheck>(this);
        list.OnScroll.AddHandler<&Listener::Note<'V'>>(this);
        list.OnItemsMove.AddHandler<&Listener::Note<'M'>>(this);
        list.OnItemsMoveEnd.AddHandler<&Listener::Note<'E'>>(this);
    }
    // The letter is a template argument, so every letter makes a function of its own that
    // AddHandler can name at compile time.
    template <char letter> void Note() { heard += letter; }
    void NoteCheck(YOnItemParams<YListBoxItem*>& change)
    {
        // A changed check is noted by the first letter of its row, among the letters of the other
        // events. Lower-case rows therefore cannot be mistaken for S, V, M or E.
        heard += static_cast<char>(change.item->GetText()[0]);
    }
    std::string Take() { return std::exchange(heard, {}); }

private:
    std::string heard;
};

// Rows with one letter each. In the plain style they are 18 high, and the window shows four and a half.
class ListBox : public testing::Test {
protected:
    // An implicit destructor would take its exception specification from the members. Written out
    // with noexcept it cannot be looser than the one of testing::Test, whatever the members
    // declare.
    ~ListBox() noexcept override { }

    // The height of 81 is four and a half rows of 18. The letters go into the XML unescaped, so
    // they must not have a meaning there. The listener is connected after loading, so it does not
    // hear a selection made by the description. A test may call this repeatedly: the id is the
    // same each time, so the list is looked up inside its own window.
    YListBox& Show(const std::string& attributes, const std::string& letters = "abcdefghi")
    {
        std::string rows;
        for (const char letter : letters) {
            rows.append("<item text=\"").append(1, letter).append("\"/>");
        }
        YWindow& window = desktop.Show([&](YWindow& shown) {
            shown.LoadFromXml(Parse(R"(<window><listbox id="list" clientlayout="1" minclientsizex="200" )"
                                    R"(minclientsizey="81" )"
                + attributes + ">" + rows + "</listbox></window>"));
        });
        list = &desktop.Find<YListBox>("list", &window);
        desktop.Run([&] {
            listener.ListenTo(*list);
            list->SetFocus();
        });
        return *list;
    }

    YTarget Row(int32_t line) { return {*list, YPoint{50, list->innerRect.top + 18 * line + 9}}; }
    YTarget Box(int32_t line) { return {*list, YPoint{list->innerRect.left + 10, Row(line).point->y}}; }

    template <typename Filter> std::string Letters(const Filter& counts)
    {
        std::string letters;
        for (const YListBoxItem* item : list->GetItems()) {
            letters += counts(*item) ? std::string(1, static_cast<char>(item->GetText()[0])) : "";
        }
        return letters;
    }
    std::string Order()
    {
        return Letters([](auto&) { return true; });
    }
    std::string Selected()
    {
        return Letters([](auto& item) { return item.selected; });
    }
    std::string Checked()
    {
        return Letters([](auto& item) { return item.GetCheck() == YCheckBoxState::On; });
    }

    // Members are destroyed from the last to the first, so the desktop goes before the listener
    // that its lists report to.
    Listener listener;
    YDesktopDriver desktop;
    YListBox* list = nullptr;
};

// A row of a given height that is filled with its number, as the red of a colour.
class Block : public YContentObject {
public:
    // The pointer to the counter may be null. Clones copy it, so all of them add to the same
    // counter.
    Block(int32_t number, int32_t height, int32_t* measurements = nullptr)
        : number(number)
        , height(height)
        , measurements(measurements)
    {
    }
    // The number has to fit a byte to stay distinct. The fixed 1 and 2 in the other channels tell
    // the pixels of a block from those around it.
    static YColor ColorOf(int32_t number) { return {1, 2, static_cast<uint8_t>(number), 255}; }
    YContentRef ToContent() const
    {
        YContentRef content = YContentRef::Create();
        // The content holds a clone, so the block itself may be a temporary.
        content.MakeWritable().customObject = Clone();
        content.MakeWritable().SetBorder(0, 0);
        return content;
    }

    std::unique_ptr<YContentObject> Clone() const override { return std::make_unique<Block>(*this); }
    bool CanWrap() const override { return false; }
    YSize ComputeSize(const YContentData&, YDrawer&) override { return {1, Measure()}; }
    int32_t ComputeHeight(const YContentData&, YDrawer&) override { return Measure(); }
    int32_t ComputeMinimalWidth(const YContentData&, YDrawer&) override { return 1; }
    int32_t ComputeWidthForHeight(const YContentData&, YDrawer&, int32_t) override { return 1; }
    YSize ComputeSizeForWidth(const YContentData&, YDrawer&, int32_t) override { return {1, Measure()}; }
    void Draw(const YContentData&, YDrawer& drawer, const YRect& rectangle) override
    {
        drawer.FillRectangle(rectangle, ColorOf(number), YColorOp::Copy);
    }

private:
    int32_t Measure()
    {
        if (measurements) {
            ++*measurements;
        }
        return height;
    }

    int32_t number;
    int32_t height;
    int32_t* measurements;
};

} // namespace

TEST_F(ListBox, KeysMoveTheCurrentRowAndBringItIntoView)
{
    using enum YKeyCode;
    struct Step {
        YKeyCode key;
        int32_t current, first;
    };
    const std::pair<const char*, std::vector<Step>> cases[] = {
        {"",
            {{Up, 0, 0}, {Down, 1, 0}, {Right, 1, 0}, {PageDown, 6, 3}, {PageDown, 11, 8}, {PageDown, 12, 9},
                {End, 12, 9}, {Down, 12, 9}, {PageUp, 7, 7}, {PageUp, 2, 2}, {PageUp, 0, 0}}},
        {R"(columncount="2")",
            {{Right, 1, 0}, {Down, 3, 0}, {Down, 5, 0}, {Down, 7, 0}, {Right, 8, 2}, {End, 12, 6},
                {Left, 11, 6}, {PageUp, 1, 0}}},
        {R"(computecolumncount="1" columnwidth="60")", {{Down, 3, 0}, {End, 12, 3}}},
    };
    for (const auto& [attributes, steps] : cases) {
        Show(attributes, "abcdefghijklm");
        for (const Step& step : steps) {
            SCOPED_TRACE(std::string(attributes) + " step " + std::to_string(&step - steps.data()));
            const int32_t before = list->GetCurrentIndex();
            desktop.PressKey(step.key);
            EXPECT_EQ(list->GetCurrentIndex(), step.current);
            EXPECT_EQ(list->GetFirstVisible(), step.first);
            // A key that moves the view may note other letters too, but the S comes last. It is
            // missing when the current row stays, as with Down on the last row.
            EXPECT_EQ(listener.Take().ends_with('S'), step.current != before);
        }
    }
}

TEST_F(ListBox, TheWheelScrollsByLinesAndTheViewStaysFilled)
{
    Show(R"(columncount="2")", "abcdefghijklm");
    desktop.TurnWheel(Row(0), -1);
    EXPECT_EQ(list->GetFirstVisible(), 2);
    desktop.TurnWheel(Row(0), -9);
    EXPECT_EQ(list->GetFirstVisible(), 6);
    desktop.TurnWheel(Row(0), 1);
    EXPECT_EQ(list->GetFirstVisible(), 4);
    EXPECT_EQ(listener.Take(), "VVVV");

    // The five rows left make three lines, which all fit, so the view has to go back to 0 and the
    // bar has nothing to scroll.
    desktop.Run([&] {
        while (list->GetItemCount() > 5) {
            list->RemoveItem(list->GetItem(0));
        }
    });
    EXPECT_EQ(list->GetFirstVisible(), 0);
    EXPECT_FALSE(list->scrollBar.enabled);

    desktop.Run([&] { list->scrollBar.SetVisible(false); });
    desktop.TurnWheel(Row(0), -1);
    EXPECT_EQ(list->GetCurrentIndex(), 2) << "without a bar the wheel selects";
}

TEST_F(ListBox, AClickTakesTheRowThatIsDrawnThere)
{
    for (const char* attributes :
        {"", R"(columncount="3")", R"(itemheight="0")", R"(itemheight="0" columncount="3")"}) {
        SCOPED_TRACE(attributes);
        Show(attributes, "");
        desktop.Run([&] {
            for (int32_t number = 0; number < 60; ++number) {
                // Row 9 is higher than the whole view. The others are between 9 and 31: number 6
                // gives 9 + 42 % 23 = 28. The heights 28, 12 and 19 from row 6 on add up to 59, so
                // a single measured column shows row 9 cut off by the edge.
                list->AddItem(Block(number, number == 9 ? 200 : 9 + number * 7 % 23).ToContent());
            }
            list->SetFirstVisible(6);
        });
        const YBitmap picture = desktop.TakePicture(*list);
        const YRect area = list->innerRect;
        std::set<int32_t> seen;
        for (int32_t x = area.left + 10; x < area.right; x += 65) {
            for (int32_t y = area.top; y <= area.bottom; ++y) {
                const YColor pixel = picture.GetRow(y)[x];
                // Pixels that belong to no block are skipped before the set sees them. The set
                // then remembers the rows found, so the click goes to the topmost pixel of a new
                // row, and in any case to the lowest line of the view, where a row may be cut off.
                if (pixel != Block::ColorOf(pixel.red)
                    || (!seen.insert(pixel.red).second && y != area.bottom)) {
                    continue;
                }
                desktop.Click({*list, YPoint{x, y}});
                EXPECT_EQ(list->GetCurrentIndex(), pixel.red) << x << ", " << y;
                // A click on a row that is cut off may scroll, and the picture was taken with row
                // 6 on top, so the view goes back before the next point.
                desktop.Run([&] { list->SetFirstVisible(6); });
            }
        }
        EXPECT_GE(seen.size(), 4u);
        EXPECT_EQ(*seen.begin(), 6);
    }
}

TEST_F(ListBox, MeasuredRowsFillColumnAfterColumnAndOnlyThoseNearTheViewAreMeasured)
{
    Show(R"(itemheight="0" columncount="2")", "");
    int32_t measurements = 0;
    desktop.Run([&] {
        for (int32_t number = 0; number < 1000; ++number) {
            list->GetItems().Add(
                std::make_unique<YListBoxItem>(Block(0, number < 990 ? 20 : 40, &measurements).ToContent()));
        }
        list->Actualise();
    });
    // Four rows of 20 fill a column in a height of 81, so Right goes from 1 to 5. Left from 2
    // finds no column on that side and ends at 0.
    const std::pair<YKeyCode, int32_t> steps[] = {{YKeyCode::Down, 1}, {YKeyCode::Right, 5},
        {YKeyCode::Down, 6}, {YKeyCode::Left, 2}, {YKeyCode::Left, 0}, {YKeyCode::End, 999}};
    for (const auto& [key, current] : steps) {
        desktop.PressKey(key);
        EXPECT_EQ(list->GetCurrentIndex(), current);
    }
    EXPECT_EQ(list->GetFirstVisible(), 996) << "two rows of 40 in each column";
    EXPECT_LT(measurements, 100);

    // The view is filled from the end again, with rows 995 to 998, and the current row falls back
    // to the new last one.
    desktop.Run([&] { list->RemoveItem(list->GetItem(999)); });
    EXPECT_EQ(list->GetFirstVisible(), 995);
    EXPECT_EQ(list->GetCurrentIndex(), 998);
}

TEST_F(ListBox, ClicksWithCtrlAndShiftSelectSeveralRows)
{
    Show(R"(multiselect="1" selected="1")", "abcd");
    EXPECT_EQ(Selected(), "b");
    // A plain click on c replaces the selection, but one on a, which is already selected, leaves c
    // selected too. Shift selects from a to b and then from a to d, so the first Shift click has
    // not moved the start of the range. A Ctrl click does move it, even when it deselects b: Ctrl
    // and Shift on a add the range from b to a and keep d.
    const std::tuple<int32_t, uint32_t, const char*> clicks[] = {{2, 0, "c"}, {0, YKey::Ctrl, "ac"},
        {0, 0, "ac"}, {1, YKey::Shift, "ab"}, {3, YKey::Shift, "abcd"}, {2, YKey::Ctrl, "abd"},
        {1, YKey::Ctrl, "ad"}, {0, YKey::Ctrl | YKey::Shift, "abd"}};
    for (const auto& [row, keys, selected] : clicks) {
        desktop.Click(Row(row), keys);
        EXPECT_EQ(Selected(), selected);
        EXPECT_EQ(list->GetCurrentIndex(), row);
        EXPECT_EQ(listener.Take(), "S");
    }
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(Selected(), "bd");
    desktop.PressKey(KeyCodeOf('A'), YKey::Ctrl);
    EXPECT_EQ(Selected(), "abcd");
}

TEST_F(ListBox, CheckBoxesToggleWithoutSelectingAndSpareDisabledRows)
{
    Show(R"(itemchecks="1")");
    list->GetItem(2)->enabled = false;
    list->GetItem(3)->hasCheckBox = false;
    // Row b is checked by its box, while the box of the disabled c does nothing. Enter then
    // toggles a, which is still current, because a click on a box selects nothing.
    desktop.Click(Box(1));
    desktop.Click(Box(2));
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(Checked(), "ab");
    EXPECT_EQ(listener.Take(), "ba");

    desktop.Run([&] { list->OnEnterKey.AddHandler<&Listener::Note<'!'>>(&listener); });
    // Without a box the same click selects d, and Enter reaches OnEnterKey.
    desktop.Click(Box(3));
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(listener.Take(), "S!") << "a row without a box";

    desktop.PressKey(YKeyCode::Home);
    desktop.PressKey(YKeyCode::Space);
    EXPECT_EQ(Checked(), "b");
    desktop.PressKey(YKeyCode::Space);
    EXPECT_EQ(Checked(), "ab");

    // The click on the box of c now acts on the selection. The selected rows get one common state
    // instead of being flipped one by one: a and b were checked and stay so. Left out are c, which
    // is disabled, and e, which is not selected; d gets the state although it has no box.
    desktop.Run([&] {
        list->multiSelect = true;
        list->SelectAll(true);
        list->SetItemSelected(4, false);
    });
    desktop.Click(Box(2));
    EXPECT_EQ(Checked(), "abdfghi") << "all that are selected and enabled";
}

TEST_F(ListBox, TheCurrentRowMayFollowThePointerPastDisabledRows)
{
    Show(R"(selectonmove="1" itemchecks="1" itemmovable="1")");
    list->skipDisabledItems = true;
    list->GetItem(0)->enabled = list->GetItem(3)->enabled = false;
    // Row 0 is disabled, so Actualise moves the current row on to 1. That move is not noted: the
    // first S below is the one for row 2.
    desktop.Run([&] { list->Actualise(); });
    EXPECT_EQ(list->GetCurrentIndex(), 1);
    desktop.MoveTo(Box(2));
    desktop.MoveTo(Row(3));
    EXPECT_EQ(list->GetCurrentIndex(), 2);
    // The pointer stays where it is, and the scroll by one line puts row 4 under it in place of
    // the disabled row 3.
    desktop.TurnWheel(Row(3), -1);
    EXPECT_EQ(list->GetCurrentIndex(), 4) << "which the wheel brought there";
    EXPECT_EQ(listener.Take(), "SVS");
}

TEST_F(ListBox, DraggingMovesTheRowUntilTheButtonOrTheCaptureGoes)
{
    Show(R"(itemmovable="1" itemchecks="1")", "abcd");
    // Each row passed is one move: bacd, then bcad. After the release the pointer no longer takes
    // the row along.
    desktop.Press(Row(0));
    desktop.MoveTo(Row(1));
    desktop.MoveTo(Row(2));
    desktop.Release();
    desktop.MoveTo(Row(0));
    EXPECT_EQ(Order(), "bcad");
    EXPECT_EQ(listener.Take(), "MME");

    desktop.DragTo(Box(0), Row(3));
    EXPECT_EQ(Order(), "bcad") << "a check box starts no drag";
    EXPECT_EQ(listener.Take(), "b");

    desktop.Press(Row(2));
    desktop.MoveTo(Row(3));
    // Losing the capture ends the drag like a release, with an E, and keeps the order reached so
    // far.
    desktop.Run([&] { list->root->OnCaptureLost(); });
    desktop.MoveTo(Row(0));
    EXPECT_EQ(Order(), "bcda");
    EXPECT_EQ(listener.Take(), "ME");
}

TEST_F(ListBox, SelectedRowsMoveTogetherAndCloseUpAtTheEnds)
{
    Show(R"(itemmovable="1" multiselect="1" itemheight="9")", "abcdef");
    const auto row = [&](int32_t line) {
        return YTarget(*list, YPoint{50, list->innerRect.top + 9 * line + 4});
    };
    desktop.Click(row(1));
    desktop.Click(row(3), YKey::Ctrl);
    // Row d is already selected, so pressing it keeps b in the group. Both then move by the
    // distance of the pointer. One down gives acbedf. Three up would put b at -1, so it stops at 0
    // and d closes up behind it. Four down puts them at 4 and 5.
    desktop.Press(row(3));
    desktop.MoveTo(row(4));
    EXPECT_EQ(Order(), "acbedf");
    desktop.MoveTo(row(1));
    EXPECT_EQ(Order(), "bdacef");
    desktop.MoveTo(row(5));
    EXPECT_EQ(Order(), "acefbd");
    desktop.MoveTo(row(0));
    EXPECT_EQ(Order(), "bdacef");
    EXPECT_EQ(Selected(), "bd");
}

TEST_F(ListBox, ARemovedRowIsNotReportedAnyMore)
{
    Show(R"(itemchecks="1")");
    // Checks are not reported at once: when the reports come, a is already gone and only b is left
    // to be named.
    desktop.Run([&] {
        list->ToggleItemCheck(0, YNotify::Yes);
        list->ToggleItemCheck(1, YNotify::Yes);
        list->RemoveItem(list->GetItem(0));
    });
    desktop.Run([&] {
        list->ToggleItemCheck(2, YNotify::Yes);
        list->RemoveAllItems();
    });
    EXPECT_EQ(listener.Take(), "b");
}

TEST_F(ListBox, TheStateFindsRowsByTheirTextsTheExactOneFirst)
{
    const std::string attributes = R"(itemchecks="1" multiselect="1")";
    Show(attributes, "aAbc");
    desktop.Click(Box(2));
    desktop.Click(Row(3));
    desktop.Click(Row(1), YKey::Ctrl);
    YXMLItem state("list");
    // Storing again into the same item must replace the rows stored before, not list them twice.
    for (int32_t round = 0; round < 2; ++round) {
        desktop.Run([&] { list->StoreState(state); });
    }
    EXPECT_EQ(ToXML(state),
        ToXML(Parse(R"(<list selected="A"><item id="A" selected="1"/><item check="1" id="b"/>)"
                    R"(<item id="c" selected="1"/></list>)")));

    Show(attributes, "xBaA");
    desktop.Click(Box(0));
    listener.Take();
    // The stored A takes the row A although a comes before it, while b finds only B and takes it
    // despite the case. No row matches c, which is passed over. The check of x is cleared without
    // a report, so only B follows the two selections.
    desktop.Run([&] { list->LoadState(state); });
    EXPECT_EQ(list->GetCurrentIndex(), 3);
    EXPECT_EQ(Selected(), "A");
    EXPECT_EQ(Checked(), "B");
    EXPECT_EQ(listener.Take(), "SSB");
}

TEST_F(ListBox, LoadingAStateLeavesTheSwitchesThatRowsShow)
{
    struct Switch : YListBoxItemBaseWithFeatures {
        YContentRef GetContent() const override { return YContentData::CreateWithText("Switch"); }
        YCheckBoxState GetCheck() const override { return isOn ? YCheckBoxState::On : YCheckBoxState::Off; }
        void SetCheck(YCheckBoxState state) override { isOn = state != YCheckBoxState::Off; }
        // LoadState clears checks through this call. As it does nothing here, a row that is on has
        // to stay on after an empty state is loaded.
        void ClearCheckForLoading() override { }
        bool isOn = false;
    };
    YWindow& window = desktop.Make();
    desktop.Run([&] {
        auto& switches = window.Add<YListBoxT<Switch>>("switches");
        switches.itemChecks = true;
        const Switch& row = switches.AddItem();
        switches.ToggleItemCheck(0);
        YXMLItem state;
        EXPECT_FALSE(switches.StoreState(state));
        switches.LoadState(state);
        EXPECT_TRUE(row.isOn);
    });
}

TEST_F(ListBox, ADescriptionSetsTheStatesOfItsRows)
{
    YWindow& window = desktop.Make();
    desktop.Run([&] {
        auto& described = window.Add<YListBox>("described");
        // The selected="9" lies beyond the two rows and leaves the current index at 0. A check of
        // 5 counts as on, 2 as grayed; the element other is skipped, and ITEM is read in spite of
        // its case.
        described.LoadFromXml(Parse(R"(<listbox selected="9"><item text="a" check="5" enabled="0"/><other/>)"
                                    R"(<ITEM text="b" check="2" hascheckbox="0" selected="1"/></listbox>)"));
        ASSERT_EQ(described.GetItemCount(), 2);
        const auto stateOf = [&](int32_t index) {
            const YListBoxItem& item = *described.GetItem(index);
            return std::tuple(item.GetCheck(), item.enabled, item.hasCheckBox, item.selected);
        };
        EXPECT_EQ(stateOf(0), std::tuple(YCheckBoxState::On, false, true, false));
        EXPECT_EQ(stateOf(1), std::tuple(YCheckBoxState::Grayed, true, false, true));
        EXPECT_EQ(described.GetCurrentIndex(), 0);
    });
}

TEST(ZoomedListBox, RowsAreZoomedOnce)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(2); });
    YWindow& window = desktop.Make();
    desktop.Run([&] {
        auto& list = window.Add<YStringListBox>("list");
        // At a zoom of 2 the default height is 40. SetItemHeight multiplies, 18 to 36, while
        // SetItemHeightInPixels takes the number as it is.
        EXPECT_EQ(list.GetItemHeight(), 40);
        list.SetItemHeight(18);
        EXPECT_EQ(list.GetItemHeight(), 36);
        list.SetItemHeightInPixels(18);
        EXPECT_EQ(list.GetItemHeight(), 18);
    });
}

TEST(ZoomedListBox, ShowsSelectionAndChecksAtOnceAndInItsSize)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(2); });
    desktop.Show([](YWindow& window) {
        window.LoadFromXml(Parse(R"(<window minclientsizex="200"><top><listbox id="list" itemchecks="1">)"
                                 R"(<item text="a"/><item text="b"/></listbox></top></window>)"));
    });
    auto& list = desktop.Find<YListBox>("list");
    const YRect box = desktop.Run([&] { return list.GetCheckBoxRect(0); });
    EXPECT_EQ(box.GetHeight(), 28);
    // The point is near the lower right corner of the zoomed box, which a mark drawn at half the
    // size would not reach.
    const YTarget inBox{list, YPoint{box.right - 5, box.bottom - 5}};
    desktop.Click(inBox);
    const YColor checked = desktop.GetPixel(inBox);
    desktop.Click(inBox);
    EXPECT_NE(desktop.GetPixel(inBox), checked);

    // Rows are 40 high here, so 20 + 40 * row is their middle, and 150 is to the right of the box
    // and the letter.
    const auto getGround = [&](int32_t row) { return desktop.GetPixel({list, YPoint{150, 20 + 40 * row}}); };
    const YColor selection = getGround(0), well = getGround(1);
    EXPECT_NE(selection, well);
    desktop.PressKey(YKeyCode::Down);
    EXPECT_EQ(getGround(0), well);
    EXPECT_EQ(getGround(1), selection);
}

TEST(ListBoxUnderRandomInput, KeepsItsIndexesWhileAHandlerRefillsIt)
{
    struct Refiller : YEventTarget {
        void Refill()
        {
            // On average three of four events leave the list alone. In the fourth the rows vanish
            // while the list is still raising the event, and up to 29 new ones come, some with
            // height 0 and about one in five disabled.
            if (random() % 4 != 0) {
                return;
            }
            list->RemoveAllItems();
            for (auto count = random() % 30; count > 0; --count) {
                list->AddItem(Block(0, static_cast<int32_t>(random() % 50)).ToContent()).enabled =
                    random() % 5;
            }
        }
        // The seed is fixed and pick draws from this generator too, so the handler and the input
        // share one sequence.
        std::mt19937 random{17};
        YListBox* list = nullptr;
    } refiller;
    const auto pick = [&](std::initializer_list<int32_t> choices) {
        return choices.begin()[refiller.random() % choices.size()];
    };

    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    YWindow& window = desktop.Show([&](YWindow& shown) {
        shown.minClientSize = {220, 220};
        shown.resizableX = shown.resizableY = shown.movable = false;
        refiller.list = &shown.Add<YListBox>("list");
        refiller.list->OnSelectionChange.AddHandler<&Refiller::Refill>(&refiller);
        refiller.list->OnItemsMove.AddHandler<&Refiller::Refill>(&refiller);
        refiller.list->OnItem.AddHandler<&Refiller::Refill>(&refiller);
    });
    YListBox& list = *refiller.list;
    const auto somewhere = [&] {
        return YTarget::OnScreen(window.position + list.windowPosition
            + YPoint{pick({-3, 10, 40, 110, 194}), pick({-3, 5, 30, 50, 90, 150})});
    };
    for (int32_t round = 0; round < 40; ++round) {
        desktop.Run([&] {
            YXMLItem description;
            for (const char* flag : {"multiselect", "itemchecks", "itemmovable", "computecolumncount"}) {
                description.SetIntAttribute(flag, pick({0, 1}));
            }
            for (const char* number : {"itemheight", "columncount", "columnwidth"}) {
                // The second 0 doubles its share. With -1 and INT32_MAX the computation of lines
                // and columns meets sizes far outside the useful range.
                description.SetIntAttribute(number, pick({0, 0, -1, 1, 3, 20, 60, INT32_MAX}));
            }
            description.AddSubItem("item");
            list.LoadFromXml(description);
            list.SetSize({pick({0, 15, 200, 200}), pick({0, 9, 100, 100})});
            list.SetFocus();
        });
        for (int32_t step = 0; step < 4; ++step) {
            const auto keys = static_cast<uint32_t>(pick({0, 0, YKey::Ctrl, YKey::Shift}));
            desktop.DragTo(somewhere(), somewhere(), keys);
            desktop.TurnWheel(somewhere(), pick({-3, 2}));
            desktop.PressKey(static_cast<YKeyCode>(pick({13, 33, 34, 35, 36, 37, 38, 39, 40})), keys);
            const int32_t last = std::max(0, list.GetItemCount() - 1);
            // An index equals its clamped self only if it lies between 0 and last. For an empty
            // list last is 0, so both indexes have to be 0.
            ASSERT_EQ(list.GetCurrentIndex(), std::clamp(list.GetCurrentIndex(), 0, last));
            ASSERT_EQ(list.GetFirstVisible(), std::clamp(list.GetFirstVisible(), 0, last));
        }
    }
}
