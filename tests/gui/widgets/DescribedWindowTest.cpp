/*
 * Opens a window built from an XML description, changes its widgets by keyboard, mouse and direct
 * call, closes it, and checks that a second window of the same name comes up with the changed
 * settings. A single lambda, describe, turns the widgets into a list of numbers, taken when the
 * window is fresh, after the changes and after reopening. The test hands no state from one window
 * to the other itself.
 */
#include "gui/widgets/YButton.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YControlValue.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YTabSet.h"
#include "gui/widgets/YZoomer.h"
#include "gui/window/YStyle.h"
#include "tests/TextPrinting.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/presets/XMLTexts.h"

// One window with every kind of widget, through its state file.

namespace {

// The test depends on this layout. The first four widgets are reached by Tab in the order given
// here, and the minimum width of 500 keeps the clicks at x = 400 inside the tab set and the scroll
// bar. The zoomer starts with its view over the whole range, 1 to 5, so zooming in moves both its
// start and its length.
constexpr char kDescription[] = R"(<window minclientsizex="500"><grid>
    <checkbox id="box" text="Box"/>
    <button id="switch" text="Switch" switchable="1"/>
    <edit id="name" text="Lead"/>
    <multilineedit id="note"/>
    <tabset id="tabs" fitallbuttons="1"><items><item text="One"/><item text="Two"/></items></tabset>
    <tracker id="tracker"><value type="percents" value="0.5"/></tracker>
    <rotator id="rotator"><value type="percents" value="0.5"/></rotator>
    <knob id="knob"><value type="percents" value="0.5"/></knob>
    <switcher id="switcher"><value type="stdfont"/></switcher>
    <scrollbar id="bar" vertical="0" mmin="0" mmax="99" pagesize="10"/>
    <zoomer id="zoomer" vertical="0" mmin="1" mmax="5" minpagesize="1" position="1" pagesize="4"/>
    <splitter id="splitter" columns="2" rows="1">
        <panel id="left" minclientsizey="30"/>
        <container id="right"><top><static text="Label"/><multilinestatic text="More"/></top></container>
    </splitter>
    <repeaterbutton icon="left"/>
    <progressbar value="50"/>
</grid></window>)";

TEST(DescribedWindow, ComesBackAsItWasLeft)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    const auto open = [&]() -> YWindow& {
        YWindow& window = desktop.Make("Described");
        desktop.Run([&] {
            window.LoadFromXml(Parse(kDescription));
            window.Show(nullptr);
        });
        return window;
    };
    // The position in the list is what a failure prints: 0 to 3 are the tracker, rotator, knob and
    // switcher, then box, switch, tabs, bar, the zoomer's start and length, and the left panel's
    // width. Multiplying by 1.0 makes each entry a double, as a braced list allows no narrowing
    // from bool or int.
    const auto describe = [&] {
        std::vector<double> numbers;
        for (const char* name : {"tracker", "rotator", "knob", "switcher"}) {
            numbers.push_back(desktop.Find<YControlValue>(name).GetNormalized());
        }
        const auto& zoomer = desktop.Find<YZoomer>("zoomer");
        numbers.insert(numbers.end(),
            {1.0 * desktop.Find<YCheckBox>("box").IsChecked(),
                1.0 * desktop.Find<YButton>("switch").IsSwitched(),
                1.0 * desktop.Find<YTabSet>("tabs").GetSelected(),
                1.0 * desktop.Find<YScrollBar>("bar").GetPosition(), zoomer.viewStart, zoomer.viewLength,
                1.0 * desktop.Find("left").size.x});
        return numbers;
    };

    YWindow& first = open();
    const std::vector<double> fresh = describe();
    desktop.Run([&] { desktop.Find("box").SetFocus(); });
    // An empty entry presses Enter, which toggles the box and then the switch; the other two are
    // typed into the edits. "My " goes in front of "Lead".
    for (const char* typed : {"", "", "My ", "A note"}) {
        *typed ? desktop.Type(typed) : desktop.PressKey(YKeyCode::Enter);
        desktop.PressKey(YKeyCode::Tab);
    }
    desktop.Click({"tabs", YPoint{400, 12}});
    desktop.Click({"bar", YPoint{400, 5}});
    for (const char* name : {"tracker", "rotator", "knob", "switcher"}) {
        desktop.TurnWheel(name, name == std::string("switcher") ? 1 : -1);
    }
    desktop.Run([&] { desktop.Find<YZoomer>("zoomer").ZoomIn(YNotify::Yes); });
    const YControl& left = desktop.Find("left");
    // Takes hold of the splitter two pixels beyond the left panel's edge and makes that panel
    // narrower.
    desktop.DragBy({left, YPoint{left.size.x + 2, 10}}, {-30, 0});
    const std::vector<double> changed = describe();
    desktop.PressKey(YKeyCode::Escape);
    // The first window must be gone before the next opens, so that the names in describe lead to
    // the new widgets.
    desktop.Run([&] { delete &first; });

    open();
    const std::vector<double> reopened = describe();
    for (size_t i = 0; i < fresh.size(); ++i) {
        // Every number must first have moved. A setting that never changed would look restored
        // even if nothing had been stored.
        EXPECT_NE(changed[i], fresh[i]) << i;
        EXPECT_NEAR(reopened[i], changed[i], 1e-6) << i;
    }
    EXPECT_EQ(desktop.Find<YEdit>("name").GetText(), "My Lead");
    EXPECT_EQ(desktop.Find<YEdit>("note").GetText(), "A note");
}

} // namespace
