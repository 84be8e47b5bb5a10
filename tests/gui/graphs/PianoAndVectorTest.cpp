/*
 * Drives a YPiano and a YVector2DEditor with simulated mouse input and checks their values, events
 * and pixels. ShowPiano and ShowVector each open a window and return the control in it, and Counts
 * tallies the events that handlers report. Bound values and counters live in the test, and the
 * controls write to them while the desktop runs. The last test sends both kinds of control random
 * events at random sizes, including none.
 */
#include "gui/graphs/YPiano.h"
#include "gui/graphs/YVector2DEditor.h"

#include "gui/layout/YLayoutGrid.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/presets/XMLTexts.h"

#include <cmath>
#include <random>

namespace {

struct Counts : YEventTarget {
    void CountChange() { ++changes; }
    void CountClick() { ++clicks; }

    int32_t changes = 0, clicks = 0;
};

// Five octaves, of which 300 pixels show unless the navigation is hidden.
YPiano& ShowPiano(YDesktopDriver& desktop, Counts& counts, std::optional<YPiano::Navigation> navigation = {})
{
    desktop.Show([&](YWindow& window) {
        // Without a navigation the constructor still needs a kind, so it gets the scroll bar,
        // which is then hidden. The piano is then as wide as its five octaves, 5 * 110 = 550
        // pixels, in spite of the 300 asked for here.
        auto& piano = window.AddLayout<YLayoutGrid>().Add<YPiano>(
            "piano", navigation.value_or(YPiano::Navigation::ScrollBar));
        piano.octaveCount = 5;
        piano.minClientSize.x = 300;
        piano.SetNavigationVisible(navigation.has_value());
        piano.OnChange.AddHandler<&Counts::CountChange>(&counts);
        piano.OnKeyClick.AddHandler<&Counts::CountClick>(&counts);
    });
    return desktop.Find<YPiano>("piano", &desktop.GetTopWindow());
}

TEST(YPiano, AClickSwitchesTheKeyThatIsDrawnThere)
{
    // Points are given at zoom 1 and multiplied later. An octave is 110 pixels wide with 12 keys,
    // so 2 * 110 + 78 is key 2 * 12 + 8 = 32. At x = 11 the height decides: key 1 lies above, key
    // 0 below.
    const struct {
        YPoint point;
        int32_t key;
    } cases[] = {{{4, 5}, 0}, {{11, 5}, 1}, {{11, 35}, 0}, {{15, 35}, 2}, {{20, 28}, 2}, {{17, 29}, 2},
        {{50, 35}, 5}, {{2 * 110 + 78, 5}, 32}, {{547, 40}, 59}};

    for (const int32_t zoom : {1, 2}) {
        Counts counts;
        YSharedValue<bool> keys[60];
        YDesktopDriver desktop([zoom] { return CreateGalleryStyle(zoom); });
        YPiano& piano = ShowPiano(desktop, counts);
        desktop.Run([&] { piano.selection = keys; });
        EXPECT_EQ(piano.size, (YSize{550 * zoom, 56 * zoom}));

        for (const auto& [point, key] : cases) {
            SCOPED_TRACE(testing::Message() << point.x << ", " << point.y << " at zoom " << zoom);
            const YTarget target(piano, YPoint{point.x * zoom, point.y * zoom});
            const auto isRed = [&] {
                const YColor color = desktop.TakePicture(piano).GetRow(target.point->y)[target.point->x];
                return color.red > color.blue + 20;
            };
            // The first click sets the key and the second clears it, so each case starts with no
            // key selected and adds two changes. Counting the set keys also shows that no
            // neighbour was switched.
            desktop.Click(target);
            EXPECT_TRUE(keys[key]);
            EXPECT_TRUE(isRed());
            desktop.Click(target);
            EXPECT_EQ(std::ranges::count(keys, true, &YSharedValue<bool>::operator bool), 0);
            EXPECT_FALSE(isRed());
        }
        EXPECT_EQ(counts.changes, 2 * std::ssize(cases));
    }
}

TEST(YPiano, WithoutAnArrayOneKeyIsSelected)
{
    Counts counts;
    int32_t selected = 0;
    YDesktopDriver desktop;
    YPiano& piano = ShowPiano(desktop, counts);
    // Here selection is left unset, so a click stores the number of the key instead of toggling an
    // entry.
    desktop.Run([&] { piano.selectedKey.Bind(&selected); });

    desktop.Click({piano, YPoint{130, 35}});
    desktop.Click({piano, YPoint{130, 5}}); // the same key
    desktop.Click({piano, YPoint{60, 50}}); // the label
    // 130 is 20 pixels into the second octave, where key 2 lies, hence 12 + 2. The second click
    // hits the same key and the third hits none, so both count as clicks but not as changes.
    EXPECT_EQ(selected, 14);
    EXPECT_EQ(counts.changes, 1);
    EXPECT_EQ(counts.clicks, 3);
}

TEST(YPiano, TheKeyUnderThePointerIsLighter)
{
    Counts counts;
    YDesktopDriver desktop;
    YPiano& piano = ShowPiano(desktop, counts);
    const YTarget key(piano, YPoint{14, 10});
    // Two entries for a piano with 60 keys: the array may be shorter than the keyboard. The second
    // one lights key 1, the one at the target.
    const YSharedValue<bool> highlights[] = {false, true};
    desktop.Run([&] {
        piano.highlights = highlights;
        piano.Repaint();
    });
    const YColor atRest = desktop.GetPixel(key);
    EXPECT_GT(atRest.blue, atRest.red + 20) << "highlighted";
    desktop.MoveTo(key);
    EXPECT_GT(desktop.GetPixel(key).green, atRest.green);
    // Far enough down to leave the piano, which has to give the key its former colour back.
    desktop.MoveBy({0, 200});
    EXPECT_EQ(desktop.GetPixel(key), atRest);
}

TEST(YPiano, ScrollsUpToItsEnds)
{
    for (const auto navigation : {YPiano::Navigation::ScrollBar, YPiano::Navigation::Buttons}) {
        Counts counts;
        YDesktopDriver desktop;
        YPiano& piano = ShowPiano(desktop, counts, navigation);
        const YTarget first(piano, YPoint{piano.clientRect.left + 3, 35});
        // A turn back at the start must be swallowed. Were it remembered, the five steps that
        // follow would end short of the second octave, and the click would not hit key 12.
        desktop.TurnWheel(first, -1);
        desktop.TurnWheel(first, 5);
        desktop.Click(first);
        EXPECT_EQ(piano.selectedKey.Get(), 12);

        if (navigation == YPiano::Navigation::Buttons) {
            // Each button moves by half an octave, 55 pixels. Going from 110 to 55 and back also
            // shows that the wheel had scrolled by exactly one octave.
            desktop.Click("Left");
            EXPECT_EQ(piano.GetScrollPosition(), 55);
            desktop.Click("Right");
            EXPECT_EQ(piano.GetScrollPosition(), 110);
        }
        desktop.TurnWheel(first, 50);
        EXPECT_EQ(piano.GetScrollPosition(), 550 - piano.clientRect.GetWidth());
    }
}

YVector2DEditor& ShowVector(YDesktopDriver& desktop, const std::string& value)
{
    YWindow& window = desktop.Show([&](YWindow& window) {
        // The value goes into the XML as it is, so callers must not pass quotes or markup. Every
        // call opens another window whose editor has the same id, hence the search within the new
        // window only.
        window.LoadFromXml(Parse("<w><grid><vector2deditor id=\"v\" value=\"" + value + "\"/></grid></w>"));
    });
    return desktop.Find<YVector2DEditor>("v", &window);
}

void ExpectVector(YVector2DEditor::Vector vector, double x, double y)
{
    EXPECT_NEAR(vector.x, x, 1e-9);
    EXPECT_NEAR(vector.y, y, 1e-9);
}

TEST(YVector2DEditor, ReadsItsDescriptionAndItsState)
{
    YDesktopDriver desktop;
    // The editor keeps a direction of length 1: 3 and -4 have length 5 and become 0.6 and -0.8. A
    // zero vector has no direction and stays zero. Semicolon and comma both separate the numbers.
    ExpectVector(ShowVector(desktop, "3;-4").GetVector(), 0.6, -0.8);
    ExpectVector(ShowVector(desktop, "0,0").GetVector(), 0, 0);
    YVector2DEditor& stored = ShowVector(desktop, "-3,4");
    YVector2DEditor& loaded = ShowVector(desktop, "1,0");
    desktop.Run([&] {
        YXMLItem state;
        EXPECT_TRUE(stored.StoreState(state));
        loaded.LoadState(state);
    });
    ExpectVector(loaded.GetVector(), -0.6, 0.8);
}

TEST(YVector2DEditor, FollowsTheHeldMouse)
{
    Counts counts;
    // Not of length 1 on purpose: the editor writes the normalised 0, 1 back to its storage, and
    // this is no change that OnChange reports.
    YVector2DEditor::Vector vector{0, 5};
    YDesktopDriver desktop;
    YVector2DEditor& editor = ShowVector(desktop, "1,0");
    desktop.Run([&] {
        editor.SetStorage(&vector);
        editor.OnChange.AddHandler<&Counts::CountChange>(&counts);
    });
    const YPoint center{(editor.size.x - 1) / 2, (editor.size.y - 1) / 2};
    const YTarget left(editor, center - YPoint{20, 0});
    const YColor empty = desktop.GetPixel(left);
    // Without a held button the pointer has no effect, although it would point to the left.
    desktop.MoveTo(left);
    ExpectVector(vector, 0, 1);
    EXPECT_EQ(counts.changes, 0);

    desktop.Click(left);
    EXPECT_NE(desktop.GetPixel(left), empty);
    EXPECT_GT(counts.changes, 0);
    // From the centre, 60 and 80 pixels make a distance of 100 and so 0.6 and 0.8. Downwards is
    // positive here until yAxisUpwards is set, after which a point 9 pixels above the centre gives
    // 0, 1.
    desktop.DragBy({editor, center}, {60, 80});
    ExpectVector(vector, 0.6, 0.8);
    // The centre itself is the one place that gives the zero vector.
    desktop.Click({editor, center});
    ExpectVector(vector, 0, 0);

    desktop.Run([&] { editor.yAxisUpwards = true; });
    desktop.Click({editor, center - YPoint{0, 9}});
    ExpectVector(vector, 0, 1);
}

TEST(PianoAndVector, BearRandomInputAtAnySize)
{
    // Fewer entries than the pianos have keys, so clicks and painting also reach keys that have
    // none.
    YSharedValue<bool> tooFewKeys[7];
    YDesktopDriver desktop;
    YWindow& window = desktop.Show([&](YWindow& window) {
        window.minClientSize = {300, 100};
        window.Add<YVector2DEditor>("vector");
        window.Add<YPiano>("buttons", YPiano::Navigation::Buttons).selection = tooFewKeys;
        window.Add<YPiano>("scroll bar").highlights = tooFewKeys;
    });
    auto& editor = desktop.Find<YVector2DEditor>("vector");
    YControl* const controls[] = {&editor, &desktop.Find("buttons"), &desktop.Find("scroll bar")};
    desktop.Run([&] {
        // The fixed seed repeats the same run each time. The draws stand in braces, which are
        // evaluated from left to right, so the order of the numbers is fixed too.
        std::mt19937 random(19);
        const auto below = [&](int count) { return static_cast<int32_t>(random() % count); };
        for (int i = 0; i < 1500; ++i) {
            YControl& control = *controls[below(3)];
            if (i % 20 == 0) {
                // The first factor is 0 in about a third of the draws, so empty widths and heights
                // come up often. The largest size is 2 * 149 by 2 * 39.
                control.size = {below(3) * below(150), below(3) * below(40)};
                control.UpdateGeometryAll();
                window.RepaintNow();
            }
            // Points start 20 pixels before the control and reach beyond most of its sizes, so
            // events also arrive from outside it.
            const YPoint point = control.windowPosition + YPoint{below(340) - 20, below(100) - 20};
            control.DispatchEvent({static_cast<YEventType>(below(static_cast<int>(YEventType::KeyDown))),
                point.x, point.y, static_cast<uint32_t>(below(128)), {}, 0, below(2000) - 1000});
            const double length = std::hypot(editor.GetVector().x, editor.GetVector().y);
            // Whatever came in, the vector is either exactly zero or of length 1; NaN would fail
            // both conditions.
            ASSERT_TRUE(length == 0 || std::fabs(length - 1) < 1e-9);
        }
    });
}

} // namespace
