/*
 * Tests a tree control, and a chooser dialog made of a tree and lists, by sending mouse and key
 * input to a simulated desktop. A window loads its tree from XML and writes the events it hears
 * into a string; the tests compare that string, the rows in view and single pixels with what they
 * expect. Reading the events empties the string, so a check covers what has happened since the
 * reading before it. The expected rows follow from four full rows of 20 pixels, and scrolling
 * stops when the last row is reached.
 */
#include "gui/trees/YTreeControl.h"

#include "core/text/YStringList.h"
#include "gui/trees/YStringListBoxWithTree.h"
#include "gui/widgets/YScrollBar.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/presets/XMLTexts.h"

#include <random>

namespace {

constexpr int32_t kRow = 20;
constexpr int32_t kRowsInView = 4; // and half of one more

// With the root shown this gives nine rows: Sounds, Bass, Warm, warm, Off, Lead, Pad, Air and
// Voice. A node is open unless it says otherwise, so Lead hides two more.
constexpr const char* kSounds = R"(
    <item text="Sounds">
        <item text="Bass"><item text="Warm"/><item text="warm"/><item text="Off" enabled="0"/></item>
        <item text="Lead" open="0"><item text="Saw"/><item text="Sine"/></item>
        <item text="Pad" hascheckbox="0"><item text="Air"/></item>
        <item text="Voice"/>
    </item>)";

std::string TextOf(const YTreeNode* node) { return node ? ToStd(node->GetText()) : "(none)"; }

class YTreeWindow : public YWindow {
public:
    YTreeWindow(const std::string& attributes, const std::string& items)
        : YWindow("Tree")
    {
        LoadFromXml(Parse(R"(<w><treecontrol id="tree" clientlayout="1" )" + attributes + ">" + items
            + "</treecontrol></w>"));
        tree = dynamic_cast<YTreeControl*>(clientControl);
        // Comes to 4 * 20 + 10 = 90 pixels, so a fifth row is cut in half but can still be
        // clicked.
        tree->minClientSize = {200, kRowsInView * kRow + kRow / 2};
        tree->OnSelect.AddHandler<&YTreeWindow::OnSelect>(this);
        tree->OnItemCheck.AddHandler<&YTreeWindow::OnCheck>(this);
        tree->OnItemOpen.AddHandler<&YTreeWindow::OnOpen>(this);
    }

    YTreeControl* tree;
    std::string heard;

private:
    void OnSelect() { heard += "select " + TextOf(tree->GetSelectedItem()) + ";"; }
    void OnCheck(YOnItemParams<YTreeNode*>& change) { heard += "check " + TextOf(change.item) + ";"; }
    // Heard when a node closes as well as when it opens.
    void OnOpen(YOnItemParams<YTreeNode*>& change) { heard += "open " + TextOf(change.item) + ";"; }
};

class Tree : public testing::Test {
protected:
    // Sets window and tree anew, which a test that has deleted its window needs before it uses
    // them again.
    void Show(const std::string& attributes = "", const std::string& items = kSounds)
    {
        window = &desktop.Show<YTreeWindow>(attributes, items);
        tree = window->tree;
        desktop.Run([&] { tree->SetFocus(); });
    }

    // The full rows, with * before the selected one and + behind those that are checked.
    std::string View()
    {
        return desktop.Run([&] {
            std::string rows;
            for (int32_t row = 0; row < kRowsInView; ++row) {
                if (const YTreeNode* node = tree->GetItemAt(tree->innerRect.top + row * kRow)) {
                    // Whatever is not Off counts as checked, so a third state gets its + too, even
                    // in a tree without itemchecks.
                    rows += (row > 0 ? " " : "") + std::string(node == tree->GetSelectedItem() ? "*" : "")
                        + TextOf(node) + (node->checkState != YCheckBoxState::Off ? "+" : "");
                }
            }
            return rows;
        });
    }

    // The row counts from the top of the view, so scrolling changes the node it stands for. The
    // default x lies to the right of the expanders and boxes used here.
    YTarget At(int32_t row, int32_t x = 150, int32_t y = kRow / 2)
    {
        return {*tree, YPoint{tree->innerRect.left + x, tree->innerRect.top + row * kRow + y}};
    }
    // Each level moves both 16 pixels to the right, and a box stands 16 behind its expander: 25
    // and 41 at level 1. When the root is hidden, its children are at level 0.
    static int32_t Expander(int32_t level) { return 9 + 16 * level; }
    static int32_t CheckBox(int32_t level) { return 25 + 16 * level; }
    std::string Heard() { return std::exchange(window->heard, {}); }

    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
    YTreeWindow* window = nullptr;
    YTreeControl* tree = nullptr;
};

TEST_F(Tree, AClickTakesTheRowThatIsDrawnThere)
{
    Show();
    // The root is selected from the start, so row 0 has the color of the selection and row 2 the
    // plain one.
    const YColor well = desktop.GetPixel(At(2));
    const YColor selection = desktop.GetPixel(At(0));
    ASSERT_NE(well, selection);

    // The y of 0 and of 19 are the first and last lines of a row. Row 4 is the half row, hit at 4
    // * 20 + 3 = 83 of 90. That click selects Off without scrolling, so no full row shows the
    // selection, and row 3 is still warm for the last click.
    const struct {
        int32_t row, y;
        const char* heard;
    } clicks[] = {
        {1, 0, "select Bass;"}, {2, kRow - 1, "select Warm;"}, {4, 3, "select Off;"}, {3, 0, "select warm;"}};
    for (const auto& [row, y, heard] : clicks) {
        desktop.Click(At(row, 150, y));
        EXPECT_EQ(Heard(), heard);
        for (int32_t other = 0; other < kRowsInView; ++other) {
            EXPECT_EQ(desktop.GetPixel(At(other)), other == row ? selection : well) << heard << other;
        }
    }
}

TEST_F(Tree, TheMouseChecksOpensAndScrolls)
{
    Show(R"(itemchecks="1" showroot="0")");
    const YTarget besideTick = At(1, CheckBox(1), 5);
    const YColor unchecked = desktop.GetPixel(besideTick);
    desktop.Click(At(1, CheckBox(1)));
    EXPECT_NE(desktop.GetPixel(besideTick), unchecked);
    desktop.Click(At(3, CheckBox(1)));
    EXPECT_EQ(View(), "*Bass Warm+ warm Off") << "a box selects nothing, and a disabled one stays";
    EXPECT_EQ(Heard(), "check Warm;");

    desktop.Click(At(2, Expander(1))); // a leaf has none
    // Closing Bass hides the selected warm. The selection passes to Bass without a select event,
    // so the open event is the one sign of it.
    desktop.Click(At(0, Expander(0)));
    EXPECT_EQ(View(), "*Bass Lead Pad Air");
    EXPECT_EQ(Heard(), "select warm;open Bass;");

    desktop.DoubleClick(At(1));
    EXPECT_EQ(View(), "Bass *Lead Saw Sine");
    // One notch moves one row. Seven rows are open now, so two notches put Saw on top, and twenty
    // stop at 7 - 4 = 3, with Sine on top.
    desktop.TurnWheel(At(0), -2);
    EXPECT_EQ(View(), "Saw Sine Pad Air");
    desktop.TurnWheel(At(0), -20);
    EXPECT_EQ(View(), "Sine Pad Air Voice");
    // Closing Pad leaves six rows, so the first one in view goes back from 3 to 6 - 4 = 2. The
    // expander does not select its node.
    desktop.Click(At(1, Expander(0)));
    EXPECT_EQ(View(), "Saw Sine Pad Voice") << "the view fills up from the bottom";

    Heard();
    desktop.Click(At(kRowsInView, 150, 3));
    EXPECT_EQ(Heard(), "") << "below the last row";
}

TEST_F(Tree, AnExpanderShowsWhetherItsNodeIsOpen)
{
    Show("", R"(<item text="Sounds"><item text="Bass"><item text="Warm"/></item></item>)"); // never scrolls
    // The first call closes Bass, which starts open, and the second opens it again. A whole column
    // of pixels is compared, as the two signs may differ in only part of it.
    const auto toggleAndLook = [&] {
        desktop.Click(At(1, Expander(1)));
        std::vector<YColor> upright;
        for (int32_t y = 0; y < kRow; ++y) {
            upright.push_back(desktop.GetPixel(At(1, Expander(1), y)));
        }
        return upright;
    };
    const std::vector<YColor> closed = toggleAndLook();
    EXPECT_NE(toggleAndLook(), closed);
}

TEST_F(Tree, TheKeysMoveTheSelectionAndKeepItInView)
{
    using enum YKeyCode;
    Show(R"(itemchecks="1")");
    // Each step goes on from the view that the one before it left. A page is four rows: PageDown
    // goes from row 0 to row 4, Off, and scrolls just far enough to show it. At the top Up is
    // silent, while PageUp reports the root again. Enter on Lead makes eleven rows and scrolls
    // until Saw and Sine are in view as well.
    const struct {
        YKeyCode key;
        const char *view, *heard;
    } steps[] = {
        {Up, "*Sounds Bass Warm warm", ""},
        {PageUp, "*Sounds Bass Warm warm", "select Sounds;"},
        {PageDown, "Bass Warm warm *Off", "select Off;"},
        {Down, "Warm warm Off *Lead", "select Lead;"},
        {Enter, "Off *Lead Saw Sine", "open Lead;"},
        {Space, "Off *Lead+ Saw Sine", "check Lead;"},
        {End, "Sine Pad Air *Voice", "select Voice;"},
        {Enter, "Sine Pad Air *Voice", ""},
        {Up, "Sine Pad *Air Voice", "select Air;"},
        {Up, "Sine *Pad Air Voice", "select Pad;"},
        {Space, "Saw Sine *Pad Voice", "open Pad;"}, // it has no box
        {PageUp, "*Off Lead+ Saw Sine", "select Off;"},
        {Home, "*Sounds Bass Warm warm", "select Sounds;"},
    };
    // The Space on Pad closes it and leaves ten rows, so the view starts at 10 - 4 = 6, which is
    // Saw. PageUp then goes from row 8 to row 4, Off.
    for (const auto& [key, view, heard] : steps) {
        desktop.PressKey(key);
        EXPECT_EQ(View(), view);
        EXPECT_EQ(Heard(), heard) << view;
    }
}

TEST_F(Tree, OpensAtTheNodeThatItsDescriptionSelectsLast)
{
    // Both a and f ask for the selection, and the later one gets it. Its parent e is described as
    // closed but has to open to show it. With six rows the view then starts at 6 - 4 = 2, which is
    // c.
    Show(R"(showroot="0")",
        R"(<item><item text="a" selected="1"/><item text="b"/><item text="c"/><item text="d"/>
        <item text="e" open="0"><item text="f" selected="1" check="2"/></item></item>)");
    EXPECT_EQ(View(), "c d e *f+");
    EXPECT_EQ(Heard(), "");
}

TEST_F(Tree, ReturnsAsItWasLeft)
{
    Show(R"(itemchecks="1")");
    desktop.Click(At(3));
    desktop.PressKey(YKeyCode::Space);
    // Nine rows let the view go down to 9 - 4 = 5, so Lead comes to row 0. Opening it puts Pad in
    // row 3, and closing Pad leaves ten rows, the last four of which are expected below.
    desktop.TurnWheel(At(0), -5);
    desktop.Click(At(0, Expander(1)));
    desktop.Click(At(3, Expander(1)));
    desktop.TurnWheel(At(0), -9);
    ASSERT_EQ(View(), "Saw Sine Pad Voice");
    // After this window and tree point to deleted objects until Show sets them. The test hands
    // nothing over itself: the second window has to find the state that the first one left.
    desktop.Run([&] {
        window->Close();
        delete window;
    });

    Show(R"(itemchecks="1")");
    EXPECT_EQ(View(), "Saw Sine Pad Voice") << "though the selection is out of view";
    // The restored selection is reported once, the restored check and the opened and closed nodes
    // not at all.
    EXPECT_EQ(Heard(), "select warm;");
    desktop.TurnWheel(At(0), 9);
    EXPECT_EQ(View(), "Sounds Bass Warm *warm+");
}

TEST_F(Tree, PassesOverWhatAStateSaysOfOtherNodes)
{
    Show(R"(itemchecks="1")");
    // The states go into the same tree in turn, so each has to replace what the last one left.
    // Lead, opened by the second, is closed again by the third, which does not list it. Names
    // match whatever their case. The path LEAD, gone, Saw is followed as far as it leads, which
    // selects Lead. Sine has no row while Lead is closed, so the third view starts at the root.
    const struct {
        const char *state, *view;
    } cases[] = {
        {"<t/>", "*Sounds"},
        {R"(<t open="1"><selected><item id="LEAD"/><item id="gone"/><item id="Saw"/></selected>
            <item id="gone" open="1"/><item id="lead" open="1"><item id="Saw" check="1"/></item></t>)",
            "Sounds Bass *Lead Saw+"},
        {R"(<t open="1"><firstvisible><item id="Lead"/><item id="Sine"/></firstvisible></t>)",
            "*Sounds Bass Lead Pad"},
    };
    for (const auto& [state, view] : cases) {
        YXMLItem item = Parse(state);
        desktop.Run([&] { tree->LoadState(item); });
        EXPECT_EQ(View(), view);
    }
}

TEST_F(Tree, ForgetsDeletedNodesWithTheirPostedEvents)
{
    Show(R"(itemchecks="1")");
    desktop.TurnWheel(At(0), -2);
    desktop.Click(At(1));
    Heard();
    // All of this is done before its events are delivered. Bass takes Warm with it, so the check
    // of Warm is not heard, while that of Lead is. The selected warm goes too, and the selection
    // passes to Sounds, the parent of the removed node.
    desktop.Run([&] {
        YTreeControlItem& sounds = *tree->GetRootItem();
        tree->ToggleCheck(sounds.GetChild(0).GetChild(0));
        tree->ToggleCheck(sounds.GetChild(1));
        tree->RemoveItem(sounds.GetChild(0), YNotify::Yes);
    });
    EXPECT_EQ(View(), "*Sounds Lead+ Pad Air");
    EXPECT_EQ(Heard(), "check Lead;select Sounds;");

    desktop.Click(At(3));
    // The selected Air goes with the old root, and the new root is not selected in its place.
    desktop.Run([&] {
        const YSuspendedUpdates suspended(*tree);
        tree->CreateRootItem("New");
    });
    EXPECT_EQ(tree->GetSelectedItem(), nullptr);
    EXPECT_EQ(View(), "New");
}

TEST_F(Tree, SurvivesRandomInputWhileNodesComeAndGo)
{
    using enum YKeyCode;
    // A fixed seed gives the same numbers on each run, so a failure can be repeated. The
    // distributions of the standard library may give others with another library, a plain
    // remainder does not.
    std::mt19937 random(17);
    const auto below = [&](int32_t limit) { return static_cast<int32_t>(random() % limit); };
    for (const char* attributes : {R"(itemchecks="1")", R"(showroot="0")", R"(itemheight="0")"}) {
        Show(attributes);
        for (int step = 0; step < 80; ++step) {
            const YTarget point = At(0, below(70), below(kRowsInView * kRow));
            switch (below(5)) {
            case 0: desktop.Click(point); break;
            case 1: desktop.DoubleClick(point); break;
            case 2: desktop.TurnWheel(point, below(7) - 3); break;
            case 3:
                desktop.PressKey(std::array{Up, Down, PageUp, PageDown, Home, End, Enter, Space}[below(8)]);
                break;
            default:
                desktop.Run([&] {
                    // The index may lie behind the last row and give null. A node without a parent
                    // is never removed, so there is a root for the fallback below. Checking a node
                    // right before its removal leaves an event about something that no longer
                    // exists.
                    auto* node = static_cast<YTreeControlItem*>(tree->GetItemByIndex(below(6)));
                    if (node && node->GetParent() && below(2) == 0) {
                        tree->ToggleCheck(*node);
                        tree->RemoveItem(*node, YNotify::Yes);
                    } else {
                        (node ? node : tree->GetRootItem())->AddChild("new");
                        tree->Actualise();
                    }
                });
            }
            // Whatever a step did, the position of the scroll bar has to be the index of the first
            // node in view.
            const auto& bar = desktop.Find<YScrollBar>("VScrollBar", tree);
            ASSERT_TRUE(desktop.Run(
                [&] { return tree->GetItemByIndex(bar.GetPosition()) == tree->GetFirstVisibleItem(); }));
        }
        desktop.Run([&] { delete window; });
    }
}

class Chooser : public testing::Test {
protected:
    // The values count from 100.
    YAnswer<YModalValue> Open(std::initializer_list<const char*> paths, std::optional<int64_t> chosen = {})
    {
        window = &desktop.Make<YStringListBoxWithTreeWindow>("Chooser", "Select parameter", "Global");
        // Begin returns while ShowModal still runs, so the test goes on with the dialog open. The
        // captured paths still refer to the array of the caller, which lasts until the statement
        // that calls Open ends, so the loop has to be done by then.
        return desktop.Begin([=, this] {
            int64_t value = 100;
            for (const char* path : paths) {
                YStringList segments;
                YString(path).Split(u'/', segments);
                // An empty path uses up a value without adding an entry that can be selected, as
                // 102 shows in the next test.
                window->AddString(segments, value++);
            }
            if (chosen) {
                window->SelectValue(*chosen);
            }
            return window->ShowModal(nullptr);
        });
    }
    static YTarget Row(const char* control, int32_t row)
    {
        return {control, YPoint{100, row * kRow + kRow / 2}};
    }

    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
    YStringListBoxWithTreeWindow* window = nullptr;
};

TEST_F(Chooser, OffersTheEntriesOfTheSelectedFolder)
{
    // Folders match whatever their case, so Low holds two entries called Q, with the values 101
    // and 104.
    const auto answer =
        Open({"Gain", "Band 1/Low/Q", "", "Band 2/Q", "band 1/LOW/Q", "Band 1/Low/Slope"}, 104);
    EXPECT_FALSE(desktop.IsShown("listsingle"));
    EXPECT_EQ(window->GetSelectedValue(), 104) << "not the other one of this text";
    EXPECT_EQ(MessageOf([&] { desktop.Run([&] { window->SelectValue(102); }); }), "Unknown item to set.");

    // Row 0 is the root, followed by Band 1, Low and Band 2. Closing Band 1 moves the selection
    // from Low up to Band 1, which has no entries to list.
    const YTarget expander{"tree", YPoint{27, kRow + kRow / 2}};
    desktop.Click(expander);
    EXPECT_EQ(window->GetSelectedValue(), std::nullopt) << "Band 1 has closed over the selection";
    desktop.Click(expander);
    desktop.DoubleClick(Row("list", 0));
    EXPECT_FALSE(answer.IsGiven()) << "Band 1 holds only a folder";
    // Selecting Band 2 selects its one entry at the same time.
    desktop.Click(Row("tree", 3));
    EXPECT_EQ(window->GetSelectedValue(), 103);
    desktop.Click(Row("tree", 2));
    // Low lists 101, 104 and 105, so row 2 is Slope, and the double click both selects it and ends
    // the dialog.
    desktop.DoubleClick(Row("list", 2));
    EXPECT_EQ(answer.Get(), YModalValue::OK);
    EXPECT_EQ(window->GetSelectedValue(), 105);
}

TEST_F(Chooser, IsASingleListWithoutFolders)
{
    const auto answer = Open({"Gain", "Pan", "Width"}, 102);
    EXPECT_FALSE(desktop.IsShown("tree"));
    EXPECT_EQ(window->GetSelectedValue(), 102);
    desktop.Click(Row("listsingle", 1));
    // Enter in the list answers with OK, and the window can still be asked for its value after the
    // dialog has ended.
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(answer.Get(), YModalValue::OK);
    EXPECT_EQ(window->GetSelectedValue(), 101);
}

} // namespace
