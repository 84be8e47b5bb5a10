/*
 * Drives tab sets, selectors, progress bars and a whole described window on a test desktop, and
 * compares what is shown, heard or left in a bound variable. Each test builds its widgets inside a
 * Show call, then clicks, presses keys or calls the widget directly. The members index, flag and
 * heard are shared: handlers and bindings set up during the build write to them, and the test
 * reads them afterwards. The last two tests create their widgets from one XML text, first to carry
 * state from window to window and then to take random events.
 */
#include "gui/widgets/YButton.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YProgressBar.h"
#include "gui/widgets/YSelector.h"
#include "gui/widgets/YTabSet.h"
#include "tests/gui/widgets/WidgetFixture.h"
#include "tests/presets/XMLTexts.h"
#include "values/YValueNumber.h"

#include <random>

namespace {

using Selectors = WidgetFixture;
using ProgressBars = WidgetFixture;
using DescribedWidgets = WidgetFixture;

class TabSets : public WidgetFixture {
protected:
    // Each page is a button in the same column, named like its tab, so desktop.IsShown(page) tells
    // which page the set has made visible. The binding to index comes after the tabs exist,
    // because a selection is limited to the tabs present at that moment.
    YTabSet& ShowTabs(YTabFit fit, std::initializer_list<const char*> pages, int32_t width = 0)
    {
        Show([&](YLayout& column) {
            auto& tabs = column.Add<YTabSet>("tabs", fit);
            for (const char* page : pages) {
                tabs.AddItem(YContentData::CreateWithText(page), &column.Add<YButton>(page, "Page"), width);
            }
            tabs.SetSelected(&index);
            Listen<'C'>(tabs.OnChange);
        });
        return desktop.Find<YTabSet>("tabs");
    }

    // The rectangle is read inside desktop.Run and turned into a click target afterwards. Ask
    // again after scrolling or resizing, since the target keeps the old place.
    YTarget Tab(YTabSet& tabs, int32_t tab)
    {
        return MiddleOf(tabs, desktop.Run([&] { return tabs.GetItemRect(tab); }));
    }

    bool ShowsWhole(YTabSet& tabs, int32_t tab)
    {
        return desktop.Run([&] { return tabs.innerRect.Covers(tabs.GetItemRect(tab)); });
    }

    // Adds the tab's number to heard, where the other handlers add a letter, so one string shows
    // both the kind and the order of the events.
    void HearIndicator(YOnItemParams<int32_t>& change) { heard += std::to_string(change.item); }
    void ListenToIndicators(YTabSet& tabs)
    {
        tabs.OnIndicatorChange.AddHandler<&TabSets::HearIndicator>(this);
    }
    void ListenToF2(YControl& page)
    {
        page.OnKeyboardShortcut.AddHandler<&TabSets::Hear<'S'>>(this, {YKeyCode::F2});
    }
};

// Mixes usual entries with odd ones: a check value of 9, an unknown element between the tabs, a
// tag in capitals, a negative and a huge tab size, and an empty tab set. The four children of the
// first items element make three tabs, as selected="7" ending at index 2 shows. The progress bar
// reads 75% because (0.5 + 1) / (1 + 1) is 0.75.
constexpr char kDescription[] = R"(<window><grid>
    <checkbox id="box" text="Box" threestate="1" check="9" default="1"/>
    <button id="switch" text="Switch" switchable="1"/>
    <repeaterbutton icon="left"/>
    <tabset id="tabs" fitallbuttons="1"><items>
        <item text="One"/><other/><ITEM icon="ok"/><item doru="Three"/>
    </items></tabset>
    <tabset><items><item text="One" size="-5"/><item size="2000000000"/><item text="Three"/></items></tabset>
    <tabset/>
    <progressbar id="progress" mmin="-1" mmax="1" value="0.5"/>
    <container><top><static text="Label"/><multilinestatic text="Some more words"/><panel/></top></container>
</grid></window>)";

} // namespace

// ---- Tab sets

TEST_F(TabSets, ClicksAndArrowKeysShowOnePage)
{
    index = 9;
    YTabSet& tabs = ShowTabs(YTabFit::FitAll, {"a", "b", "c"});
    // Gives the events since the last call, then the variable, then the visible pages. "C1b" means
    // one change, index 1 and only page b shown; two visible pages would add two letters.
    const auto describe = [&] {
        std::string text = TakeHeard() + std::to_string(index);
        for (const char* page : {"a", "b", "c"}) {
            text += desktop.IsShown(page) ? page : "";
        }
        return text;
    };
    // Binding index 9 to three tabs writes 2 back and posts no change, hence no C in front.
    EXPECT_EQ(describe(), "2c");
    EXPECT_FALSE(desktop.IsShown("Up"));
    desktop.Click(Tab(tabs, 1));
    EXPECT_EQ(describe(), "C1b");
    desktop.PressKey(YKeyCode::Left);
    EXPECT_EQ(describe(), "C0a");
    // Tab 0 is already selected, so Left neither moves on to the last tab nor posts a change.
    desktop.PressKey(YKeyCode::Left);
    EXPECT_EQ(describe(), "0a");
    EXPECT_TRUE(tabs.IsFocusedControl());

    // Refresh shows the last page for an index that is too high but leaves the variable at 1000,
    // unlike the first binding, which corrected it.
    index = 1000;
    desktop.Run([&] { tabs.Refresh(); });
    EXPECT_EQ(describe(), "1000c") << "a variable that somebody else spoiled";
}

TEST_F(TabSets, TheArrowsReachEveryTab)
{
    YTabSet& tabs = ShowTabs(YTabFit::Scrolling, {"a", "b", "c", "d", "e"}, 50);
    YControl &left = desktop.Find("Down"), &right = desktop.Find("Up");
    EXPECT_FALSE(left.enabled);
    EXPECT_FALSE(ShowsWhole(tabs, 4));
    // The limit of five clicks ends the loop even if the arrow stays enabled; the check below then
    // fails instead of the test hanging.
    for (int clicks = 0; clicks < 5 && right.enabled; ++clicks) {
        desktop.Click(right);
    }
    EXPECT_FALSE(right.enabled);
    EXPECT_TRUE(ShowsWhole(tabs, 4));
    desktop.Click(Tab(tabs, 4));
    EXPECT_EQ(index, 4);
    desktop.Run([&] { tabs.root->SetSize(tabs.root->size + YSize{60, 0}); });
    EXPECT_EQ(tabs.GetItemRect(4).right, tabs.innerRect.right) << "no room stays empty behind the last";

    for (int clicks = 0; clicks < 5 && left.enabled; ++clicks) {
        desktop.Click(left);
    }
    EXPECT_TRUE(ShowsWhole(tabs, 0));
    // The click above selected tab 4, and scrolling back to tab 0 did not change that. Left
    // therefore selects tab 3, which has to be scrolled into view.
    desktop.PressKey(YKeyCode::Left);
    EXPECT_TRUE(ShowsWhole(tabs, 3)) << "the selected tab comes into view";
}

TEST_F(TabSets, AnIndicatorSwitchesWithoutSelecting)
{
    YTabSet& tabs = ShowTabs(YTabFit::FitAll, {"a"});
    const YRect sign = desktop.Run([&] {
        tabs.AddItem("Band").indicator.Bind(&flag);
        ListenToIndicators(tabs);
        return tabs.GetIndicatorRect(1);
    });
    desktop.Click(MiddleOf(tabs, sign));
    EXPECT_TRUE(flag);
    EXPECT_EQ(index, 0);
    // Just the tab number, with no C: the click reached the indicator and did not count as a
    // selection.
    EXPECT_EQ(heard, "1");
}

TEST_F(TabSets, TheHotTabGoesWithThePointerAndThePageHearsItsShortcuts)
{
    YTabSet& tabs = ShowTabs(YTabFit::FitAll, {"a", "b"});
    // The tabs fill the whole width, so a point 20 pixels from the right edge lies in the last,
    // unselected tab.
    const YTarget corner{tabs, YPoint{tabs.size.x - 20, 8}};
    const YColor atRest = desktop.GetPixel(corner);
    desktop.MoveTo(corner);
    EXPECT_NE(desktop.GetPixel(corner), atRest);
    desktop.MoveTo("a");
    EXPECT_EQ(desktop.GetPixel(corner), atRest);

    desktop.Run([&, &page = desktop.Find("b")] { ListenToF2(page); });
    desktop.Click(Tab(tabs, 0));
    desktop.PressKey(YKeyCode::F2);
    desktop.PressKey(YKeyCode::Right);
    desktop.PressKey(YKeyCode::F2);
    // Page b is hidden at the first F2, so nothing is heard. Right selects it, which gives C, and
    // the second F2 gives S. The click on tab 0 adds nothing because that tab was selected
    // already.
    EXPECT_EQ(heard, "CS");
}

// ---- Selectors

TEST_F(Selectors, CellsShareTheRoomAndSetTheValue)
{
    // The range 10 to 14 makes five cells, and cell numbers count from the minimum: 11 is cell 1,
    // and a click on cell 3 sets 13.
    index = 11;
    Show([&](YLayout& column) {
        Listen<'C'>(column.Add<YSelector>("selector", std::make_unique<YValueNumber<int32_t>>(&index, 10, 14))
                        .OnChange);
    });
    auto& selector = desktop.Find<YSelector>("selector");
    EXPECT_EQ(selector.GetSelected(), 1);
    const YColor unselected = desktop.GetPixel({selector, YPoint{selector.size.x - 2, 2}});
    desktop.Click(MiddleOf(selector, selector.GetItemRect(3)));
    EXPECT_EQ(index, 13);
    desktop.PressKey(YKeyCode::Right);
    desktop.PressKey(YKeyCode::Right);
    EXPECT_EQ(index, 14);
    // One C for the click and one for the step from 13 to 14; the second Right finds the value at
    // its maximum and posts nothing.
    EXPECT_EQ(heard, "CC");
    EXPECT_GT(desktop.GetPixel({selector, YPoint{selector.size.x - 2, 2}}).green, unselected.green + 40);

    selector.axis = YAxis::Vertical;
    // Both edges belong to the rectangle, so 10 to 112 is 103 pixels. Five cells share them as 20,
    // 20, 21, 21 and 21, which gives the starts below, and 113 is the first row outside.
    selector.innerRect = {0, 10, 30, 112};
    std::vector<int32_t> starts;
    for (int32_t cell = 0; cell < 5; ++cell) {
        starts.push_back(selector.GetItemRect(cell).top);
    }
    EXPECT_EQ(starts, (std::vector{10, 30, 50, 71, 92}));
    EXPECT_EQ(selector.ItemAtPoint({5, 112}), 4);
    EXPECT_EQ(selector.ItemAtPoint({5, 113}), -1);
}

// At binding the variable wins over the value, and 9 is cut to 2 on both sides. Later, Actualise
// passes on whichever side has changed: first index to value, then value to index.
TEST_F(Selectors, ABoundIndexAndTheValueFollowEachOther)
{
    index = 9;
    Show([&](YLayout& column) {
        column.Add<YSelector>("selector", std::make_unique<YValueNumber<int32_t>>(0, 0, 2))
            .SetSelectedSource(&index);
    });
    auto& selector = desktop.Find<YSelector>("selector");
    YValue& value = *selector.GetValue();
    EXPECT_EQ(index, 2);
    EXPECT_EQ(value.GetText(), "2");

    index = 1;
    desktop.Run([&] { selector.Actualise(); });
    EXPECT_EQ(value.GetText(), "1");
    value.SetState(0);
    desktop.Run([&] { selector.Actualise(); });
    EXPECT_EQ(index, 0);

    YXMLItem state = Parse(R"(<s selected="7"/>)");
    desktop.Run([&] { selector.LoadState(state); });
    EXPECT_EQ(value.GetText(), "2");
}

// ---- Progress bars

TEST_F(ProgressBars, ShowThePercentageAndFillUpToIt)
{
    Show([](YLayout& column) { column.Add<YProgressBar>("bar"); });
    auto& bar = desktop.Find<YProgressBar>("bar");
    const YTarget quarter{bar, YPoint{bar.size.x / 4, bar.size.y / 2}};
    const YColor empty = desktop.GetPixel(quarter);
    // The probe sits at a quarter of the width, so 12.5 must leave it empty and 30 must fill it.
    // Halves round up, a huge value stops at the largest 32-bit integer, and NaN counts as 0.
    const std::tuple<double, const char*, bool> cases[] = {{12.5, "13%", false}, {30, "30%", true},
        {-10, "-10%", false}, {1e308, "2147483647%", true}, {std::nan(""), "0%", false}};
    for (const auto& [value, text, isFilled] : cases) {
        desktop.Run([&] { bar.SetValue(value); });
        EXPECT_EQ(bar.GetText(), text);
        EXPECT_EQ(desktop.GetPixel(quarter) != empty, isFilled) << text;
    }
    // With no range left there is nothing to divide by, and the bar reads 100%.
    bar.minimum = bar.maximum;
    EXPECT_EQ(bar.GetText(), "100%");
}

// ---- All of them, from a description

TEST_F(DescribedWidgets, ComeBackAsTheyWereLeft)
{
    const auto showWith = [&](YXMLItem state) -> YWindow& {
        return desktop.Show([&](YWindow& window) {
            window.LoadFromXml(Parse(kDescription));
            window.LoadState(state);
        });
    };
    const auto describe = [&] {
        return std::tuple(desktop.Find<YCheckBox>("box").GetCheck(),
            desktop.Find<YButton>("switch").IsSwitched(), desktop.Find<YTabSet>("tabs").GetSelected());
    };
    using enum YCheckBoxState;
    YWindow& first = showWith(YXMLItem());
    EXPECT_EQ(describe(), std::tuple(Grayed, false, 0));
    EXPECT_EQ(desktop.Find<YProgressBar>("progress").GetText(), "75%");
    // A click lands in the middle of each widget: the box goes from Grayed to Off, the switch goes
    // on, and the middle one of three tabs is selected.
    for (const char* name : {"box", "switch", "tabs"}) {
        desktop.Click(name);
    }
    YXMLItem state("state");
    desktop.Run([&] { first.StoreState(state); });
    showWith(state);
    EXPECT_EQ(describe(), std::tuple(Off, true, 1));

    showWith(Parse(R"(<s><box check="7"/><tabs selected="7"/></s>)"));
    EXPECT_EQ(describe(), std::tuple(Grayed, false, 2));
    // A box entry without a check attribute gives On, whereas the first window, whose state had no
    // box entry at all, kept Grayed from the description. The negative tab index becomes 0.
    showWith(Parse(R"(<s><box/><tabs selected="-3"/></s>)"));
    EXPECT_EQ(describe(), std::tuple(On, false, 0));
}

TEST_F(DescribedWidgets, SurviveRandomInputAtAnySize)
{
    YWindow& window = desktop.Show([&](YWindow& window) {
        window.LoadFromXml(Parse(kDescription));
        window.closeOnEscape = false;
        YLayout& form = *window.layouts[0];
        // One selector has no value at all; the other is bound to index with the range 0 to 4,
        // which is the invariant checked after every event.
        form.Add<YSelector>({});
        form.Add<YSelector>({}, std::make_unique<YValueNumber<int32_t>>(0, 0, 4)).SetSelectedSource(&index);
    });
    constexpr YKeyCode kKeys[] = {YKeyCode::Left, YKeyCode::Right, YKeyCode::Tab, YKeyCode::Enter};
    desktop.Run([&] {
        // The fixed seed lets a failure be repeated.
        std::mt19937 random(16);
        const auto below = [&](int count) { return static_cast<int32_t>(random() % count); };
        for (int i = 0; i < 2000; ++i) {
            YControl& control = *window.children[below(window.children.GetCount())];
            if (i % 20 == 0) {
                // A factor of 0, 1 or 2 makes at least about a third of the widths and heights
                // zero, the case where dividing by a size would fail.
                control.size = {below(3) * below(60), below(3) * below(20)};
                control.UpdateGeometryAll();
                control.RepaintNow();
            }
            // Reaches from 10 pixels before the control's corner to 129 across and 29 down, so
            // points fall outside small controls as well as inside.
            const YPoint point = control.windowPosition + YPoint{below(140) - 10, below(40) - 10};
            control.DispatchEvent({static_cast<YEventType>(below(static_cast<int>(YEventType::Character))),
                point.x, point.y, static_cast<uint32_t>(below(128)), kKeys[below(4)]});
            ASSERT_TRUE(index >= 0 && index <= 4) << index;
        }
    });
}
