/*
 * Checks the help of controls from markup to the window that shows it. The first tests convert,
 * restrict and examine strings, then run the same fault search over the built-in texts and count
 * their usage items. The middle tests build small control trees and compare what
 * ComposeControlHelp makes of them. The HelpWindow tests drive a desktop: they put the pointer on
 * a control, press F1 and look at the window on top.
 */
#include "gui/help/HelpMarkup.h"
#include "gui/help/HelpTexts.h"
#include "gui/help/HelpWindows.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/lists/YComboEdit.h"
#include "gui/trees/YTreeControl.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YKnob.h"
#include "gui/widgets/YProgressBar.h"
#include "gui/widgets/YSplitter.h"
#include "gui/widgets/YSwitcher.h"
#include "gui/widgets/YTabSet.h"
#include "gui/widgets/YTracker.h"
#include "gui/widgets/YValueButton.h"
#include "gui/widgets/YZoomer.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YStyle.h"
#include "io/xml/YXMLItem.h"
#include "tests/TextPrinting.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gallery/help/YExplainedWindow.h"
#include "tests/gui/HelpCheck.h"
#include "values/UnitValues.h"

namespace {

// ---- Markup

TEST(HelpMarkup, BecomesXHTML)
{
    // Tag names match in any case and become lower-case classes. A plain p turns into a line break
    // and its closing tag vanishes. Heading levels do not follow the digits: l1 gives h2, while l2
    // and l3 give h1. Names without a rule, such as shortcuts and l4, stay as they are.
    const std::pair<const char*, const char*> cases[] = {
        {"<NAME>A</Name> <value>1</value>", "<span class=\"name\">A</span> <span class=\"value\">1</span>"},
        {"<reference><cred>x</cred></reference>",
            "<span class=\"reference\"><span class=\"cred\">x</span></span>"},
        {"<shortcutnop>x</shortcutnop><shortcuts>", "<span class=\"shortcutnop\">x</span><shortcuts>"},
        {"<p>a</p><p>b", "<br />a<br />b"},
        {"<l2>a</l2><l1>b</l1><l3>c</l3><l4>d</l4>", "<h1>a</h1><h2>b</h2><h1>c</h1><l4>d</l4>"},
        {"<p fill=FF0000>a < b & <b>c</b></p>", "<p fill=FF0000>a < b & <b>c</b>"},
    };
    for (const auto& [markup, expected] : cases) {
        YString text = markup;
        ConvertDORUToXHTML(text);
        EXPECT_EQ(text, expected);
    }
}

TEST(HelpMarkup, KeepsOnlyKnownTagsWithoutAttributes)
{
    // An unknown tag has only its < replaced, which makes it visible text, and entities already
    // present are left alone. A known tag loses its attributes, whether a tab, a space or a slash
    // precedes them; the icon of an img is kept. A tag interrupted by another < before its >
    // counts as text, so in the last case even b is escaped.
    const std::pair<const char*, const char*> cases[] = {
        {"<name>A</name><B>b</B><p/>&amp;", "<name>A</name><B>b</B><p/>&amp;"},
        {"<script>x</script><!-- <>", "&lt;script>x&lt;/script>&lt;!-- &lt;>"},
        {"<b\tonclick=x()>a</b onclick=x()><i/onclick=x()>", "<b>a</b><i>"},
        {"<img src=x onerror=y()><IMG icon=help>", "<img><IMG icon=help>"},
        {"<b <script> a <b onclick=x() <", "&lt;b &lt;script> a &lt;b onclick=x() &lt;"},
    };
    for (const auto& [markup, expected] : cases) {
        EXPECT_EQ(RestrictToHelpMarkup(markup), expected);
    }
}

TEST(HelpCheck, FindsEachKindOfFault)
{
    YControl window(nullptr);
    auto& child = window.Add<YControl>();
    // One sample for each kind: an unknown name, a tag left open, tags closed in the wrong order
    // and a bare <. The text sits on the child, so the search has to descend from the window.
    for (const char* faulty : {"<nam>a</nam>", "<b>a", "<b><i>a</b></i>", "a < 3"}) {
        child.help = faulty;
        EXPECT_NE(FindHelpFaults(window), "") << faulty;
    }
    child.help = "<name><img icon=help> a</name><p>b";
    EXPECT_EQ(FindHelpFaults(window), "");
    // The child's text is sound by now, so a fault reported here can come from the caption button
    // alone.
    window.AddCaptionButton(std::make_unique<YCaptionButton>("", YContentRef())).help = "<b>";
    EXPECT_NE(FindHelpFaults(window), "");
}

// ---- Built-in texts

TEST(HelpTexts, AreAllSound)
{
    for (int kind = 0; kind < static_cast<int>(YHelpKind::Count); ++kind) {
        YXMLItem record;
        WriteBuiltInHelp(record, YHelpKind{kind}, {true, true, true, true});
        EXPECT_EQ(FindHelpFaults(record), "");
    }
}

TEST(HelpTexts, OfGraphsFollowTheirFeatures)
{
    // Both calls write into one record with the same features. The second adds its items but must
    // leave the name that the first has set; the result is the total of both.
    const auto countItems = [](YHelpKind kind, YHelpFeatures features) {
        YXMLItem record;
        WriteBuiltInHelp(record, YHelpKind::GraphEditor, features);
        WriteBuiltInHelp(record, kind, features);
        EXPECT_EQ(record.GetAttribute("controlname"), "Graph editor");
        return record.GetSubItems().GetCount();
    };
    EXPECT_EQ(countItems(YHelpKind::EnvelopeGraph, {.horizontalZoom = true, .verticalZoom = true}), 4 + 6);
    EXPECT_EQ(countItems(YHelpKind::PullPointGraph, {.verticalZoom = true}), 1 + 3);
    EXPECT_EQ(countItems(YHelpKind::IntervalGraph, {}), 2);
    EXPECT_EQ(countItems(YHelpKind::IntervalGraph, {.deselectOnClick = true}), 3);
}

TEST(HelpTexts, EachControlTellsItsKindAndWhatItCanDo)
{
    // Declared before the desktop, it is destroyed after it, so the pointers given to the trackers
    // stay valid. It serves as both ends of the interval.
    YValuePercents value{0.5, 0, 1};
    YDesktopDriver desktop;
    desktop.Show([&](YWindow& window) {
        const auto withoutTyping = [](YControlValue& control) -> YControl& {
            control.typingEnabled = false;
            return control;
        };
        auto& fullList = window.Add<YListBox>("");
        fullList.multiSelect = fullList.itemMovable = fullList.itemChecks = true;
        const std::tuple<YControl&, const char*, int> cases[] = {
            {window.Add<YProgressBar>(""), "Progress-bar", 0},
            {window.Add<YMultiLineEdit>(""), "Edit", 5},
            {window.Add<YComboEdit>(""), "Combo-edit", 6},
            {window.Add<YSwitcher>(""), "Switcher", 2},
            {window.Add<YTracker>(""), "Tracker", 6},
            {window.Add<YTracker>("", &value, &value), "Interval tracker", 7},
            {withoutTyping(window.Add<YTracker>("", &value, &value)), "Interval tracker", 5},
            {window.Add<YRotator>(""), "Knob", 6},
            {withoutTyping(window.Add<YKnob>("")), "Knob", 5},
            {withoutTyping(window.Add<YValueButton>("")), "Value button", 4},
            {window.Add<YZoomer>("", YAxis::Horizontal, 0, 1, YZoomButtons(), 0.1), "Zoomer", 3},
            {window.Add<YTabSet>(""), "Tab-set", 4},
            {window.Add<YSplitter>(""), "Splitter", 2},
            {window.Add<YListBox>(""), "Listbox", 4},
            {fullList, "Multi-selection listbox", 8},
            {window.Add<YTreeControl>(""), "Tree-control", 5},
        };
        for (const auto& [control, title, itemCount] : cases) {
            SCOPED_TRACE(title);
            control.SetHelp("Its own");
            YXMLItem record;
            control.CollectHelp(record);
            EXPECT_TRUE(control.HasBuiltInHelp());
            EXPECT_EQ(record.GetAttribute("info"), "Its own");
            EXPECT_EQ(record.GetAttribute("controlname"), title);
            EXPECT_EQ(record.GetSubItems().GetCount(), itemCount);
        }
    });
}

// ---- What is shown

// Has one usage item, which is its name.
class YPart : public YControl {
public:
    using YControl::YControl;

    void CollectHelp(YXMLItem& item) override
    {
        YControl::CollectHelp(item);
        item.AddSubItem("controlitem").SetText(name);
    }
};

TEST(ControlHelp, OfAPartIsThatOfTheWhole)
{
    YPart window(nullptr, "whole");
    auto& part = window.Add<YPart>("part");
    // The part passes the question up to the window. The window has no parent, so its own flag
    // leads nowhere and it becomes the owner, even with its help switched off.
    window.useParentHelp = part.useParentHelp = true;
    window.helpEnabled = false;
    const YString usage = "<center fillalpha=12 singleline=1><l2>General control usage</l2></center>"
                          "<tr><td><justify></justify><li>part</li><li>whole</li></td></tr>";
    const YString meaning =
        "<center fillalpha=12 singleline=1><l2>Control meaning</l2></center><justify><s/></justify>";

    EXPECT_EQ(&ComposeControlHelp(part).owner, &window);
    EXPECT_EQ(ComposeControlHelp(part).markup, usage);
    part.help = "inner";
    EXPECT_EQ(ComposeControlHelp(part).markup, meaning + "inner<p/>" + usage);
    // Once the outer control has a text, it displaces the inner one; the two are not joined.
    window.help = "outer";
    EXPECT_EQ(ComposeControlHelp(part).markup, meaning + "outer<p/>" + usage);
}

TEST(ControlHelp, ListsCaptionButtonsAndShownControlsThroughGroups)
{
    YControl window(nullptr);
    const auto add = [](YControl& parent, const char* help) -> YControl& {
        auto& control = parent.Add<YPart>();
        control.help = help;
        return control;
    };
    for (const char* help : {"a", "", "hidden"}) {
        auto& button = window.AddCaptionButton(std::make_unique<YCaptionButton>("", YContentRef()));
        button.help = help;
        button.visible = button.help != "hidden";
    }
    add(add(window, "b"), "inside what is no group");
    add(window, "");
    add(window, "hidden").visible = false;
    add(window, "unlisted").documented = false;
    // Neither group may list its own text, and only one c is expected: the group with its help
    // switched off keeps its content out.
    for (const bool lists : {true, false}) {
        YControl& group = add(window, "a group itself");
        group.helpUnit = true;
        group.helpEnabled = lists;
        add(group, "c");
    }

    YString markup = ComposeControlHelp(window).markup;
    // Shortens the opening of each entry to one character. The match at position 0 then proves
    // that a, b and c come in this order with nothing before or between them, and the text behind
    // c that no fourth entry follows.
    markup.ReplaceNoCase("<justify><s/></justify>", "|");
    EXPECT_EQ(markup.FindNoCase("|a|b|c<p/><p><i><cgreen>Move mouse cursor"), 0)
        << testing::PrintToString(markup);
}

class HelpWindow : public testing::Test {
protected:
    void PressF1Over(const YTarget& target)
    {
        desktop.MoveTo(target);
        desktop.PressKey(YKeyCode::F1);
    }

    // Recognizes coloured text by its pixels. The differences of the three channels are added and
    // must stay below 60, so slightly blended pixels still count: 25, 20 and 10 make 55 and match,
    // three times 20 does not. The row at the height is one past the last and ends the range.
    bool ShowsTextIn(YStdColor color)
    {
        const YControl& viewer = desktop.Find("viewer");
        const YColor wanted = desktop.Run([&] { return viewer.GetColor(color); });
        const YBitmap picture = desktop.TakePicture(viewer);
        return std::any_of(picture.GetPixels(), picture.GetRow(picture.GetHeight()), [&](YColor pixel) {
            return std::abs(pixel.red - wanted.red) + std::abs(pixel.green - wanted.green)
                + std::abs(pixel.blue - wanted.blue)
                < 60;
        });
    }

    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
    // Must stay below desktop: members are initialized in the order of their declaration, and this
    // one needs the desktop.
    YExplainedWindow& window = desktop.Show<YExplainedWindow>();
};

TEST_F(HelpWindow, OpensOnF1ForTheControlUnderThePointer)
{
    PressF1Over("Note");
    EXPECT_EQ(desktop.GetTopWindow().GetCaption(), "Information");
    EXPECT_TRUE(ShowsTextIn(YStdColor::Red)) << "the name";
    EXPECT_TRUE(ShowsTextIn(YStdColor::Green)) << "the keys";
    EXPECT_LT(desktop.Locate("View in web browser").x, desktop.Locate("okbutton").x);

    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(desktop.GetShownWindows(), std::vector<YControl*>{&window});
}

TEST_F(HelpWindow, ExplainsTheUpperWindowUnderThePointerWhicheverHasTheKeys)
{
    const YPoint note = desktop.Locate("Note");
    YWindow& silent = desktop.Show([](YWindow&) {});
    const auto opensAt = [&](YPoint corner) {
        desktop.Run([&] { silent.SetScreenPosition(corner); });
        PressF1Over(YTarget::OnScreen(note));
        const bool isOpen = desktop.GetTopWindow().GetCaption() == "Information";
        if (isOpen) {
            desktop.PressKey(YKeyCode::Enter);
        }
        EXPECT_TRUE(silent.IsWindowFocused());
        return isOpen;
    };
    // With its corner 10 pixels beyond the note, the silent window leaves the pointer free, and
    // the note is explained although the other window has the keys. With the corner 10 pixels
    // before it, the silent window covers the pointer and has no help to open.
    EXPECT_TRUE(opensAt(note + YPoint{10, 10}));
    EXPECT_FALSE(opensAt(note - YPoint{10, 10}));
}

TEST_F(HelpWindow, ShowsBrokenMarkupUpToItsFault)
{
    YControl& note = desktop.Find("Note");
    // The closing li has no opening tag, so the text ends there. The name before it appears in
    // red; the usage with its green keys would come later and is missing.
    desktop.Run([&] { note.SetHelp("<name>Note</name></li> <b =>"); });
    PressF1Over(note);
    EXPECT_TRUE(ShowsTextIn(YStdColor::Red));
    EXPECT_FALSE(ShowsTextIn(YStdColor::Green));
}

TEST_F(HelpWindow, OnlyTheCaptionButtonSaysThatThereIsNone)
{
    YControl& panel = desktop.Find("Input");
    desktop.Run([&] {
        panel.helpEnabled = false;
        panel.SetHelp({});
    });
    // Two pixels from the left edge, the pointer meets the panel itself and not a control inside
    // it.
    const YTarget inPanel{panel, YPoint{2, panel.size.y / 2}};
    PressF1Over(inPanel);
    EXPECT_NE(&desktop.GetTopWindow(), &window) << "what is around it answers";
    desktop.PressKey(YKeyCode::Escape);
    desktop.Run([&] {
        window.helpEnabled = false;
        window.SetHelp({});
    });
    PressF1Over(inPanel);
    EXPECT_EQ(&desktop.GetTopWindow(), &window);

    desktop.Click(desktop.Find("Help", &panel), YKey::Ctrl | YKey::Shift);
    EXPECT_TRUE(desktop.IsShown("Sorry, no help is defined for this control."));
    EXPECT_FALSE(desktop.IsShown("View in web browser"));
}

} // namespace
