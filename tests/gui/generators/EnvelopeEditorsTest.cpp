/*
 * Plays a user against the envelope graph, its menus, the modal envelope window and the ADSR
 * editor on a simulated desktop. The fixture owns one envelope and one lock and shows a control
 * that points to both. Input goes through the desktop to the control, which edits that envelope in
 * place; the tests then read its points, play it through YEnvelopeComputer or look at pixels. Two
 * tests add a player thread that shares the lock with the editor. The tests of curve drawing,
 * snapping and curvature texts call those functions directly, without an editor.
 */
#include "core/threads/YSynchronizer.h"
#include "dsp/envelopes/YADSR.h"
#include "gui/generators/YADSREditor.h"
#include "gui/generators/YEnvelopeEditor.h"
#include "gui/graphs/EnvelopeShapes.h"
#include "gui/graphs/YEnvelopeSnapshot.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/style/YCaptionPanel.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YSelector.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindows.h"
#include "io/xml/YXMLItem.h"
#include "tests/TextPrinting.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gui/YRandomUser.h"

#include <cmath>
#include <random>
#include <thread>

namespace {

using namespace std::chrono_literals;
using enum YEnvelopePoint::Flag;
using enum YEnvelopePointType;

// The pointer stops at whole pixels, so a coordinate that was dragged to a place is compared with
// this tolerance. Results that do not depend on where a pixel lies are compared with 1e-9 or
// exactly.
constexpr double kPixel = 0.012; // no pixel of these graphs is larger

// Many coordinates in the tests follow from this shape. The lines run from 0.2 up to 0.8 at x =
// 0.5 and back, so their middles lie at (0.25, 0.5) and (0.75, 0.5), and at x = 0.875 the curve is
// at 0.8 - 0.6 * 0.75 = 0.35. The peak goes in at index 1 to keep the points ordered by x.
YEnvelope MakePeak()
{
    YEnvelope envelope;
    envelope.AddEndPoints(0.2, 0.2);
    envelope.points.Insert(1, std::make_unique<YEnvelopePoint>(0.5, 0.8));
    return envelope;
}

// Takes x and y as fractions of the graph area, which equal envelope units while the ranges are 0
// to 1. The y axis runs from bottom to top because pixels count downwards. Nothing is clamped, so
// 1.005 lands just past the right edge.
YTarget Place(const YGraphEditor& editor, double x, double y)
{
    const YRect& area = editor.GetGraphArea();
    return {editor,
        YPoint{RoundPixel(std::lerp(area.left, area.right, x)),
            RoundPixel(std::lerp(area.bottom, area.top, y))}};
}

// Samples the envelope at 0, 0.02 and so on up to 0.98, so values[25] is the value at x = 0.5,
// where the peak is. The computer is built anew on each call and therefore shows the points as
// they are now.
std::vector<double> Play(const YEnvelope& envelope)
{
    YEnvelopeComputer computer;
    computer.Build(envelope);
    std::vector<double> values(50);
    computer.ComputeDouble(values.data(), 0, 0.02, 50);
    return values;
}

bool IsFinite(const std::vector<double>& values)
{
    return std::ranges::all_of(values, [](double value) { return std::isfinite(value); });
}

// The envelope and the lock are declared before the desktop, so they are destroyed after it: the
// control holds pointers to both. YEventTarget is a base so that the fixture can be bound to
// OnChange.
class EnvelopeEditor : public testing::Test, public YEventTarget {
public:
    ~EnvelopeEditor() noexcept override { }

    void CountChange() { ++changes; }

protected:
    EnvelopeEditor()
        : desktop([] { return CreateGalleryStyle(); })
    {
        desktop.Show([&](YWindow& window) {
            control =
                &window.AddLayout<YLayoutVertical>().Add<YEnvelopeEditorControl>("shape", &envelope, &lock);
            control->minClientSize = {500, 300};
            control->OnChange.AddHandler<&EnvelopeEditor::CountChange>(this);
        });
        // The graph is made inside the control, so it can be looked up by name only after the
        // window has been filled.
        editor = &desktop.Find<YGraphEditor>("Graph");
    }

    YTarget At(double x, double y) const { return Place(*editor, x, y); }
    // Looks the point up on each call, so an index means whatever stands there after insertions,
    // deletions or a new envelope.
    YEnvelopePoint& Point(int32_t index) { return *envelope.points[index]; }
    int32_t Count() const { return envelope.points.GetCount(); }
    // Aims near the upper left corner, where the mark is, since a click by name alone goes to the
    // middle of the control.
    void ClickMark(const char* box) { desktop.Click({box, YPoint{10, 12}}); }

    YEnvelope envelope = MakePeak();
    YLock lock;
    int changes = 0;
    YDesktopDriver desktop;
    YEnvelopeEditorControl* control = nullptr;
    YGraphEditor* editor = nullptr;
};

// A double click on an empty place adds a point, and one on a point removes it. The new point at x
// = 0.2 sorts in before the peak and becomes Point(1); once it is gone, Point(1) is the peak
// again.
TEST_F(EnvelopeEditor, AddsDragsAndDeletesPoints)
{
    desktop.DoubleClick(At(0.2, 0.9));
    ASSERT_EQ(Count(), 4);
    EXPECT_GT(changes, 0);
    desktop.DragTo(At(0.2, 0.9), At(0.3, 0.1));
    EXPECT_NEAR(Point(1).x, 0.3, kPixel);
    EXPECT_NEAR(Point(1).y, 0.1, kPixel);
    desktop.DoubleClick(At(0.3, 0.1));
    ASSERT_EQ(Count(), 3);

    // With Shift a pixel counts 0.0001 along x, so 100 pixels move the peak from 0.5 to 0.51.
    desktop.DragBy(At(0.5, 0.8), {100, 0}, YKey::Shift);
    EXPECT_NEAR(Point(1).x, 0.51, 1e-9);
    desktop.DragTo(At(0, 0.2), At(0.2, 0.6));
    EXPECT_EQ(Point(0).x, 0) << "it is fixed along x";
    EXPECT_NEAR(Point(0).y, 0.6, kPixel);
}

TEST_F(EnvelopeEditor, OnTheAxesOnlyAPointAtTheEdgeIsEdited)
{
    // Gives a place the stated number of pixels under the bottom edge of the graph area, on the
    // axis.
    const auto below = [&](double x, int32_t distance) {
        YTarget target = At(x, 0);
        target.point->y += distance;
        return target;
    };
    const std::vector<double> before = Play(envelope);
    // Twelve pixels under the edge is too far to reach a point. The drags end inside the graph,
    // yet neither drawing with Ctrl or the middle button nor erasing with Ctrl and the right
    // button may begin, as the place of the press decides.
    desktop.DoubleClick(below(0.3, 12));
    desktop.DragTo(below(0.3, 12), At(0.5, 0.3), YKey::Ctrl);
    desktop.DragTo(below(0.3, 12), At(0.5, 0.3), 0, MouseButton::Middle);
    desktop.DragTo(below(0.3, 12), At(0.6, 0.3), YKey::Ctrl, MouseButton::Right);
    EXPECT_EQ(Play(envelope), before);

    // A point with y = 0 sits on the bottom edge, where half of its mark hangs over the axis. A
    // press 3 pixels below must still take it.
    Point(1).y = 0;
    desktop.DragTo(below(0.5, 3), At(0.5, 0.5));
    EXPECT_NEAR(Point(1).y, 0.5, kPixel);
}

TEST_F(EnvelopeEditor, SelectsMovesAndDeletesSeveral)
{
    // The selection box covers the peak and the right end but not the left one. It ends at 1.005,
    // just past the edge, so that the end at x = 1 is surely inside.
    desktop.DragTo(At(0.3, 0.95), At(1.005, 0.1));
    // Dragging one selected point moves the others with it: the peak rises by 0.1, the right end
    // goes from 0.2 to 0.3, and the unselected left end stays.
    desktop.DragTo(At(0.5, 0.8), At(0.5, 0.9));
    EXPECT_EQ(Point(0).y, 0.2);
    EXPECT_NEAR(Point(2).y, 0.3, kPixel);
    desktop.PressKey(YKeyCode::Delete);
    EXPECT_EQ(Count(), 2) << "the fixed one stays";

    desktop.DoubleClick(At(0.3, 0.9));
    desktop.DoubleClick(At(0.6, 0.1));
    ASSERT_EQ(Count(), 4);
    // Ctrl is let go while A is still down. The selection must not depend on that order, so Delete
    // then removes both added points and leaves the two ends.
    desktop.HoldKey(YKeyCode::Ctrl);
    desktop.HoldKey(KeyCodeOf('A'));
    desktop.ReleaseKey(YKeyCode::Ctrl);
    desktop.ReleaseKey(KeyCodeOf('A'));
    desktop.PressKey(YKeyCode::Delete);
    EXPECT_EQ(Count(), 2) << "whichever key was released first";
}

TEST_F(EnvelopeEditor, TheHostDeletesNothingOfItsOwn)
{
    // Puts the editor into a window that belongs to another program, because a key which the
    // editor leaves unhandled is passed on to that host.
    const HWND host = desktop.GetMemory().AddForeignWindow({100, 100, 1000, 700});
    desktop.Run([&] {
        control->root->AttachToHostWindow(host);
        control->root->ShowWindow();
    });
    desktop.Click(At(0.2, 0.9));
    // The first TakeHostKeys throws away what earlier steps sent, so the answer is about this one
    // key press.
    const auto reachesHost = [&](YKeyCode key, uint32_t modifiers = 0) {
        desktop.GetMemory().TakeHostKeys();
        desktop.PressKey(key, modifiers);
        return std::ranges::any_of(desktop.GetMemory().TakeHostKeys(),
            [&](const MemoryDesktop::HostKey& sent) { return sent.key == static_cast<int>(key); });
    };
    // Delete is kept from the host even when there is nothing to delete here, or the host might
    // remove something of its own. Space has no use in the graph and has to get through.
    EXPECT_FALSE(reachesHost(YKeyCode::Delete)) << "with nothing selected";
    EXPECT_FALSE(reachesHost(KeyCodeOf('A'), YKey::Ctrl));
    EXPECT_FALSE(reachesHost(YKeyCode::Delete));
    EXPECT_EQ(Count(), 2);
    EXPECT_TRUE(reachesHost(YKeyCode::Space));
}

TEST_F(EnvelopeEditor, ALockedPointStaysAsItIs)
{
    Point(1).flags |= Locked;
    const std::vector<double> before = Play(envelope);
    // The three places are the locked point itself, the curvature handle of the line to its right,
    // and that line away from the handle. Moving the line would move both of its ends, so it has
    // to stay as well.
    for (const auto& [x, y] : {std::pair(0.5, 0.8), {0.75, 0.5}, {0.875, 0.35}}) {
        desktop.DragBy(At(x, y), {30, 30});
        EXPECT_EQ(Play(envelope), before) << x;
    }
    // Goes through the other ways to change a point: smoothing by wheel, removing by double click,
    // erasing, and deleting a selection.
    desktop.TurnWheel(At(0.5, 0.8), 4);
    desktop.DoubleClick(At(0.5, 0.8));
    desktop.DragTo(At(0.4, 0.5), At(0.6, 0.5), YKey::Ctrl, MouseButton::Right);
    desktop.PressKey(KeyCodeOf('A'), YKey::Ctrl);
    desktop.PressKey(YKeyCode::Delete);
    EXPECT_EQ(Play(envelope), before);

    // A stroke at 0.3 crosses the locked peak and may add points beside it, so only the sample at
    // x = 0.5 is compared. Snapping moves the drawn places, hence both settings.
    for (const bool isSnapping : {false, true}) {
        envelope.snapToGridX = isSnapping;
        desktop.DragTo(At(0.45, 0.3), At(0.55, 0.3), YKey::Ctrl);
        EXPECT_EQ(Play(envelope)[25], 0.8) << "drawn over";
    }
}

TEST_F(EnvelopeEditor, MenuLeavesLockedPointsAsTheyAre)
{
    // Inserts 0.1 at index 1 and the other two just before the right end. The points then stand at
    // 0, 0.1, 0.5, 0.6, 0.7 and 1, which makes the locked peak Point(2).
    for (const double x : {0.1, 0.6, 0.7}) {
        envelope.points.Insert(x < 0.5 ? 1 : Count() - 1, std::make_unique<YEnvelopePoint>(x, 0.5));
    }
    for (YEnvelopePoint* const point : envelope.points) {
        point->c = point->smoothX1 = point->smoothX2 = 0.3;
    }
    Point(2).flags |= Locked;
    const YEnvelopePoint locked = Point(2);

    desktop.RightClick(At(0.9, 0.9));
    // The locked point splits the row in two. One point between 0 and 0.5 goes to 0.25; two points
    // between 0.5 and 1 go to 0.5 + 0.5/3 and 0.5 + 1/3.
    desktop.Click("Distribute");
    EXPECT_DOUBLE_EQ(Point(1).x, 0.25) << "evenly up to the locked one";
    EXPECT_DOUBLE_EQ(Point(3).x, 0.5 + 0.5 / 3);
    desktop.Click("Randomize");
    EXPECT_NE(Point(1).y, 0.5);
    // Both panels have a button named Clear, so it is searched for inside its panel.
    for (const char* const panel : {"Curvature", "Smoothing"}) {
        desktop.Click(desktop.Find("Clear", &desktop.Find(panel)));
    }
    EXPECT_EQ(Point(1).c + Point(1).smoothX1, 0);
    // This button is found by its place, as the last control in the layout that holds Randomize.
    // It removes the points that are neither ends nor locked, which leaves three.
    desktop.Click(*desktop.Find("Randomize").placingLayout->GetControls().back());

    ASSERT_EQ(Count(), 3) << "the ends are fixed";
    const YEnvelopePoint& left = Point(1);
    EXPECT_EQ(std::tuple(left.x, left.y, left.c, left.smoothX1, left.smoothX2),
        std::tuple(locked.x, locked.y, locked.c, locked.smoothX1, locked.smoothX2));
}

TEST_F(EnvelopeEditor, BendsSmoothsAndMovesLines)
{
    // The press is on the curvature handle, halfway along the first line. Forty pixels down give
    // 0.2, or 0.005 a pixel.
    desktop.DragBy(At(0.25, 0.5), {0, 40});
    EXPECT_NEAR(Point(0).c, 0.2, 1e-9);

    // A wheel notch adds 0.05 of smoothing. The wheel is checked on smoothX2 and the drag on
    // smoothX1 because LockSides, set from the start, keeps the two sides equal.
    desktop.TurnWheel(At(0.5, 0.8), 4);
    EXPECT_NEAR(Point(1).smoothX2, 0.2, 1e-9);
    // The smoothing handle is pulled to 0.2 from the point. Half of the line is 0.25 long, so that
    // makes 0.2 / 0.25 = 0.8, and an error of one pixel counts four times.
    desktop.DragTo(At(0.54, 0.8), At(0.7, 0.8));
    EXPECT_NEAR(Point(1).smoothX1, 0.8, 4 * kPixel);

    // The smoothing ends at 0.7, so at 0.875 the line still lies at 0.35. Raising it by 0.1 raises
    // both of its ends by as much.
    desktop.DragTo(At(0.875, 0.35), At(0.875, 0.45));
    EXPECT_NEAR(Point(1).y, 0.9, kPixel);
    EXPECT_NEAR(Point(2).y, 0.3, kPixel);
}

TEST_F(EnvelopeEditor, TheWheelSmoothsAllSelectedPointsOnBothSides)
{
    for (const int32_t index : {1, 2}) {
        // Without LockSides the two sides may differ. Four notches add 0.2 to each from its own
        // value, so 0 becomes 0.2 and 0.5 becomes 0.7, and the unselected Point(0) keeps its 0.
        Point(index).flags = (Point(index).flags | Selected) & ~LockSides;
        Point(index).smoothX2 = 0.5;
    }
    desktop.TurnWheel(At(0.5, 0.8), 4);
    for (const int32_t index : {1, 2}) {
        EXPECT_NEAR(Point(index).smoothX1, 0.2, 1e-9);
        EXPECT_NEAR(Point(index).smoothX2, 0.7, 1e-9);
    }
    EXPECT_EQ(Point(0).smoothX1, 0);
}

TEST_F(EnvelopeEditor, DrawsAndErases)
{
    // The stroke runs level through the peak. It replaces what it passes over and keeps just its
    // first and last place, which with the two ends makes four points.
    desktop.Press(At(0.3, 0.5), MouseButton::Middle);
    for (int i = 0; i < 20; ++i) {
        desktop.MoveBy({10, 0});
    }
    desktop.Release(MouseButton::Middle);
    ASSERT_EQ(Count(), 4) << "a straight stroke leaves its ends, and takes the peak";
    EXPECT_NEAR(Point(2).y, 0.5, kPixel);

    // Erasing goes by x and not by height: the pointer moves at 0.9, far above the points at 0.5.
    // The end at x = 1 is reached but fixed.
    desktop.DragTo(At(0.1, 0.9), At(1, 0.9), YKey::Ctrl, MouseButton::Right);
    EXPECT_EQ(Count(), 2);
    EXPECT_EQ(desktop.GetShownWindows().size(), 1u);

    // The gesture is settled when the button goes down. If releasing Ctrl turned it back into a
    // right click, a menu would be left open.
    desktop.HoldKey(YKeyCode::Ctrl);
    desktop.Press(At(0.5, 0.9), MouseButton::Right);
    desktop.ReleaseKey(YKeyCode::Ctrl);
    desktop.Release(MouseButton::Right);
    EXPECT_EQ(desktop.GetShownWindows().size(), 1u) << "no menu, though Ctrl was released first";
}

TEST_F(EnvelopeEditor, ShowsTheCurveThatIsPlayed)
{
    desktop.Run([&] {
        Point(0).c = 0.8;
        control->Actualise();
    });
    YEnvelopeComputer computer;
    computer.Build(envelope);
    const double y = computer.GetValue(0.37);
    // The straight line would be at 0.2 + 0.6 * 0.74 = 0.644. The played value must be well away
    // from it, or the pixels below could not tell a bent line from a straight one.
    ASSERT_GT(std::abs(y - 0.644), 0.1) << "where the straight line was";
    EXPECT_GT(desktop.GetPixel(At(0.37, y - 0.04)).green, desktop.GetPixel(At(0.37, y + 0.04)).green + 30);
}

TEST_F(EnvelopeEditor, FillsFromTheBaseToTheCurve)
{
    desktop.Run([&] {
        control->graph.baseValue = 0.5;
        control->Actualise();
    });
    const auto getGreen = [&](double x, double y) { return int{desktop.GetPixel(At(x, y)).green}; };
    // At x = 0.46 the curve is at 0.752, above the base, so 0.55 is filled and 0.45 is not. At x =
    // 0.04 it is at 0.248, below the base, and the fill lies on the other side of 0.5.
    EXPECT_GT(getGreen(0.46, 0.55), getGreen(0.46, 0.45) + 10);
    EXPECT_GT(getGreen(0.04, 0.45), getGreen(0.04, 0.55) + 10);
}

TEST_F(EnvelopeEditor, ShowsPointsAndHandlesAndWhatIsSelectedOrLocked)
{
    const auto getColor = [&](double x, double y, YPoint offset = {}) {
        return desktop.GetPixel({*editor, *At(x, y).point + offset});
    };
    // Reads the same three pixels with or without the marks, so that a difference comes from the
    // marks and not from the curve beneath them.
    const auto getMarks = [&](bool areShown) {
        desktop.Run([&] {
            control->graph.interactive = areShown;
            editor->Repaint();
        });
        return std::array{
            getColor(0.5, 0.8, {0, -2}), getColor(0.5, 0.8, {8, 4}), getColor(0.25, 0.5, {0, -2})};
    };
    // The declarators run from left to right, so this also leaves the graph interactive for the
    // rest of the test.
    const auto bare = getMarks(false), marked = getMarks(true);
    for (size_t i = 0; i < bare.size(); ++i) {
        EXPECT_NE(bare[i], marked[i]) << std::array{"point", "smoothing bar", "curvature circle"}[i];
    }

    desktop.Run([&] {
        Point(1).flags |= Locked;
        editor->Repaint();
    });
    const YColor locked = getColor(0.5, 0.8);
    EXPECT_GT(locked.red, locked.green + 200);
    // Selecting everything includes the locked point. It is still locked, but the colour of the
    // selection goes before the colour of the lock.
    desktop.PressKey(KeyCodeOf('A'), YKey::Ctrl);
    const YColor selected = getColor(0.5, 0.8);
    EXPECT_GT(selected.green, selected.red + 200);
}

TEST_F(EnvelopeEditor, MenuChangesTheClickedPoint)
{
    Point(1).c = Point(1).smoothX1 = 0.5;
    desktop.RightClick(At(0.5, 0.8));
    EXPECT_EQ(desktop.GetTopWindow().GetCaption(), "Point properties");
    EXPECT_FALSE(desktop.IsShown("Insert"));

    auto& types = desktop.Find<YSelector>("Value");
    // Item 9 is expected to be Saw. The click goes a few pixels inside its cell, as the cell's
    // place depends on the layout.
    const YRect cell = desktop.Run([&] { return types.GetItemRect(9); });
    desktop.Click({types, YPoint{cell.left + 9, cell.top + 9}});
    for (const char* box : {"LockSides", "Proportional", "FasterSmoothness"}) {
        ClickMark(box);
    }
    desktop.Click(desktop.Find("Clear", &desktop.Find("Curvature")));
    desktop.Click(desktop.Find("Clear", &desktop.Find("Smoothing")));
    desktop.Click("Randomize");
    // Locking comes last because it disables the editing controls, as Randomize shows.
    ClickMark("Locked");
    EXPECT_FALSE(desktop.Find("Randomize").IsEnabled());
    desktop.Click("okbutton");

    EXPECT_EQ(Point(1).type, Saw);
    EXPECT_EQ(Point(0).type, Mode2);
    // LockSides was set at first, so the click on its mark took it off and Locked is the flag that
    // remains.
    EXPECT_EQ(Point(1).flags, Locked);
    EXPECT_EQ(Point(1).smoothingType, YEnvelopeSmoothingType::Mode2);
    EXPECT_EQ(Point(1).c, 0);
    EXPECT_EQ(Point(1).smoothX1, 0);
    EXPECT_NE(Point(1).y, 0.8);
    // Randomize shifts a single point by at most 0.1 from where it was.
    EXPECT_NEAR(Point(1).y, 0.8, 0.1);
    EXPECT_EQ(desktop.GetShownWindows().size(), 1u);
}

TEST_F(EnvelopeEditor, MenuInsertsDistributesAndClears)
{
    desktop.RightClick(At(0.1, 0.9));
    desktop.Click("Insert");
    ASSERT_EQ(Count(), 4);
    EXPECT_NEAR(Point(1).x, 0.1, kPixel);

    YEnvelopePoint* const passing = &Point(1);
    // The former peak now stands at 0.3, between the inserted point at 0.1 and the right end, and
    // is the one point not selected.
    Point(2).x = 0.3;
    for (const int32_t index : {0, 1, 3}) {
        Point(index).flags |= Selected;
    }
    desktop.RightClick(At(0.9, 0.9));
    desktop.Click("Distribute");
    desktop.Click("okbutton");
    // Three selected points spread over 0 to 1 put the middle one at 0.5. It overtakes the point
    // at 0.3 and changes its index, while the object stays the same one.
    EXPECT_EQ(&Point(2), passing);
    EXPECT_DOUBLE_EQ(passing->x, 0.5);
    for (YEnvelopePoint* const point : envelope.points) {
        point->flags &= ~Selected;
    }

    // With nothing selected the whole row is spread, so four points go to 0, 1/3, 2/3 and 1.
    desktop.RightClick(At(0.9, 0.9));
    desktop.Click("Distribute");
    EXPECT_DOUBLE_EQ(Point(2).x, 2.0 / 3);
    desktop.Click(*desktop.Find("Randomize").placingLayout->GetControls().back());
    EXPECT_EQ(Count(), 2);
    EXPECT_EQ(desktop.GetShownWindows().size(), 1u);
}

TEST_F(EnvelopeEditor, SnapsToTheChosenUnits)
{
    desktop.RightClick(At(0.1, 0.9));
    ClickMark("SnaptogridX");
    // Opens the list of units beside the mark and takes the second entry by keyboard, so no pixel
    // position in the menu is needed.
    desktop.Click(desktop.Find("Menu", &desktop.Find("SnaptogridX")));
    desktop.PressKey(YKeyCode::Home);
    desktop.PressKey(YKeyCode::Down);
    desktop.PressKey(YKeyCode::Enter);
    desktop.Click("okbutton");
    ASSERT_EQ(envelope.overrideUnitsX, 3);

    // The nearest line to 0.34 is 0.375, which is 0.035 away, while 0.25 is 0.09 away. The y axis
    // does not snap and follows the pointer.
    desktop.DragTo(At(0.5, 0.8), At(0.34, 0.63));
    EXPECT_DOUBLE_EQ(Point(1).x, 0.375);
    EXPECT_NEAR(Point(1).y, 0.63, kPixel);
}

TEST_F(EnvelopeEditor, OutlivesWhatItEdits)
{
    desktop.Press(At(0.5, 0.8));
    desktop.Run([&] { control->SetEnvelope(&envelope, &lock); });
    desktop.MoveTo(At(0.6, 0.8));
    EXPECT_NEAR(Point(1).x, 0.6, kPixel) << "the same envelope does not end the drag";
    // Replaces the points in the middle of a drag without telling the control. Further moves must
    // not reach the new points, so the peak is still at 0.5.
    desktop.Run([&] { envelope = MakePeak(); });
    desktop.MoveTo(At(0.7, 0.8));
    desktop.Release();
    EXPECT_EQ(Point(1).x, 0.5);

    // The same with an open menu: it was opened for a point that is gone, and Randomize must not
    // act on its successor. Setting no envelope then closes the menu and disables the control.
    desktop.RightClick(At(0.5, 0.8));
    desktop.Run([&] { envelope = MakePeak(); });
    desktop.Click("Randomize");
    EXPECT_EQ(Point(1).y, 0.8);
    desktop.Run([&] { control->SetEnvelope(nullptr, nullptr); });
    EXPECT_EQ(desktop.GetShownWindows().size(), 1u);
    EXPECT_FALSE(control->enabled);
}

TEST_F(EnvelopeEditor, PresetsKeepTheRangesAndDoubleNoPoints)
{
    YXMLItem preset("preset");
    desktop.Run([&] {
        // Storing twice into one item must replace the first set of points; otherwise loading
        // would give more than three.
        control->graph.StoreToPreset(preset);
        control->graph.StoreToPreset(preset);
        envelope = {};
        envelope.minY = -1;
        control->graph.Load(preset);
    });
    EXPECT_EQ(preset.GetAttribute("maxy"), "1");
    ASSERT_EQ(Count(), 3);
    EXPECT_EQ(Point(1).y, 0.8);
    // The range belongs to the envelope and not to the preset: loading neither resets minY nor
    // rescales the peak.
    EXPECT_EQ(envelope.minY, -1);
}

TEST_F(EnvelopeEditor, EveryEndButOkTakesEditsBack)
{
    // The endings come at different moments: Escape and the close request arrive while the button
    // is still held. OK has to be last, since it leaves the peak at 0.4 and each round starts from
    // 0.8.
    const struct {
        std::function<void(YWindow&)> end;
        double kept;
    } cases[] = {
        {[&](YWindow&) { desktop.Release(), desktop.Click("cancelbutton"); }, 0.8},
        {[&](YWindow&) { desktop.PressKey(YKeyCode::Escape), desktop.Release(); }, 0.8},
        {[&](YWindow& window) { desktop.RequestClose(window); }, 0.8},
        {[&](YWindow&) { desktop.Release(), desktop.Click("okbutton"); }, 0.4},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        auto& window = desktop.Make<YEnvelopeEditor>("", "Shape", envelope, &lock);
        // Begin returns while the modal window is still open, so the steps below can use it; the
        // answer is read after the window has ended.
        const auto answer = desktop.Begin([&] { return window.ShowModal(control); });
        const auto& view = desktop.Find<YGraphEditor>("graph", &window);
        desktop.Press(Place(view, 0.5, 0.8));
        desktop.MoveTo(Place(view, 0.5, 0.4));
        // The window edits the shared envelope at once, even before the button is released.
        // Cancelling therefore has to put the old shape back.
        ASSERT_NEAR(Point(1).y, 0.4, kPixel);
        each.end(window);
        EXPECT_EQ(answer.Get() == YModalValue::OK, each.kept == 0.4);
        EXPECT_NEAR(Point(1).y, each.kept, kPixel);
    }
}

TEST_F(EnvelopeEditor, BendsEachKindThatHasACurvature)
{
    for (int32_t type = 0; type < kSegmentTypeCount; ++type) {
        const std::optional<YPoint> handle = desktop.Run([&] {
            // Each kind starts from a fresh peak, because the drag below changes the envelope.
            envelope = MakePeak();
            Point(0).type = static_cast<YEnvelopePointType>(type);
            control->Actualise();
            return YEnvelopeSnapshot(control->graph).GetCurvatureHandle(0);
        });
        // The two smooth kinds have no curvature and so offer no handle; the others must offer
        // one.
        const bool isSmooth = Point(0).type == Smooth1 || Point(0).type == Smooth2;
        ASSERT_EQ(handle.has_value(), !isSmooth) << type;
        if (!handle) {
            continue;
        }
        const std::vector<double> before = Play(envelope);
        desktop.DragBy({*editor, handle}, {0, 40});
        EXPECT_NE(Play(envelope), before) << type;
        EXPECT_EQ(Point(1).y, 0.8) << "the line was bent, not moved: " << type;
    }
}

TEST_F(EnvelopeEditor, CursorAndHoverTextTellWhatADragDoes)
{
    using enum YStdCursor;
    // In order: a point, a curvature handle, a line, a smoothing bar and an empty place.
    for (const auto& [x, y, cursor] : {std::tuple(0.5, 0.8, Move), {0.25, 0.5, Link},
             {0.875, 0.35, ArrowUpDown}, {0.515, 0.8, ArrowLeftRight}, {0.2, 0.9, Arrow}}) {
        YCursor* own = nullptr;
        const YPoint place = *At(x, y).point;
        EXPECT_EQ(desktop.Run([&] { return editor->NonClientHitTest(place, own); }), cursor) << x;
    }

    desktop.Press(At(0.5, 0.8));
    desktop.MoveTo(At(0.3, 0.95));
    // The text box appears near the pointer during a drag. The point stays where it is on release,
    // so what changes at this pixel is the box.
    const YTarget boxEdge(*editor, *At(0.3, 0.95).point + YPoint{21, 3});
    const YColor box = desktop.GetPixel(boxEdge);
    desktop.Release();
    EXPECT_NE(desktop.GetPixel(boxEdge), box);
}

TEST_F(EnvelopeEditor, MenuTurnsOnDrawingAndSnappingUpwards)
{
    desktop.RightClick(At(0.1, 0.9));
    ClickMark("SnaptogridY");
    desktop.Click("okbutton");
    // Now y snaps from 0.52 to 0.5, while x stays where the pointer left it.
    desktop.DragTo(At(0.5, 0.8), At(0.34, 0.52));
    EXPECT_NEAR(Point(1).x, 0.34, kPixel);
    EXPECT_DOUBLE_EQ(Point(1).y, 0.5);

    desktop.RightClick(At(0.1, 0.9));
    ClickMark("DrawingMode");
    desktop.Click("okbutton");
    // In drawing mode a plain click is already a stroke and leaves a point, with its y snapped
    // from 0.91 to 0.9.
    desktop.Click(At(0.7, 0.91));
    ASSERT_EQ(Count(), 4);
    EXPECT_DOUBLE_EQ(Point(2).y, 0.9);
}

TEST_F(EnvelopeEditor, BearsAnAreaOfNoPixelOrOne)
{
    // What the editor needs around its graph area. Adding 0 or 1 to it gives an area of just that
    // many pixels.
    const YSize margins =
        editor->size - YSize{editor->GetGraphArea().GetWidth(), editor->GetGraphArea().GetHeight()};
    for (const int32_t side : {0, 1}) {
        for (const bool isEmpty : {false, true}) {
            desktop.Run([&] {
                envelope = isEmpty ? YEnvelope() : MakePeak();
                editor->size = margins + YSize{side, side};
                editor->UpdateWindowRect();
                editor->Repaint();
            });
            const YRect area = editor->GetGraphArea();
            ASSERT_LE(area.GetWidth(), 1);
            const YTarget corner = YTarget::OnScreen(
                desktop.Run([&] { return editor->GetScreenPosition(); }) + YPoint{area.left, area.top});
            desktop.DoubleClick(corner);
            for (const uint32_t keys : {0u, uint32_t{YKey::Ctrl}, uint32_t{YKey::Shift}}) {
                desktop.DragBy(corner, {9, -9}, keys);
            }
            // Turning pixels into values must not divide by a width of 0, which would show up here
            // as infinite or NaN.
            EXPECT_TRUE(IsFinite(Play(envelope)));
        }
    }
}

// The player also stands for a host that loads a state now and then, whatever the user is doing.
TEST_F(EnvelopeEditor, RandomInputHarmsNoListener)
{
    // Written by the player and read by the test while the player still runs, hence atomic. It is
    // declared first, so the thread is joined before it goes.
    std::atomic<bool> isSound = true;
    std::jthread player([&](std::stop_token stop) {
        for (std::mt19937 random(19); !stop.stop_requested(); std::this_thread::sleep_for(1ms)) {
            // The guard ends with the loop body, before the pause in the loop header, so the
            // editor can get the lock between rounds.
            const YLockGuard guard(lock);
            // About one round in 40 swaps the envelope, and a quarter of those swaps leave it
            // without points. The kinds of the lines are drawn at random.
            if (random() % 40 == 0) {
                envelope = random() % 4 == 0 ? YEnvelope() : MakePeak();
                for (YEnvelopePoint* point : envelope.points) {
                    point->type = static_cast<YEnvelopePointType>(random() % kSegmentTypeCount);
                }
            }
            // Once false it stays false, so a single bad value is enough to fail the test.
            isSound = isSound && IsFinite(Play(envelope));
        }
    });
    UseAtRandom(desktop, *control->root, 100);
    EXPECT_TRUE(isSound);
}

TEST(EnvelopeShapes, DrawsTheCurveAcrossThePicture)
{
    YDesktopDriver desktop;
    const YBitmap picture = desktop.Run([] {
        YBitmap bitmap({102, 102}, YBitmapMemory::Plain);
        YDrawerUsingStyle drawer(YWindows::Get().GetDefaultStyle(), &bitmap);
        drawer.FillRectangle({0, 0, 101, 101}, {}, YColorOp::Copy);
        DrawEnvelopeCurve(MakePeak(), drawer, YColorOp::Overlay);
        return bitmap;
    });
    // A value v falls near row 100 * (1 - v), so the peak of 0.8 is at row 20. One row of play
    // allows for smooth edges; five rows away must be background, which tells a line from a filled
    // area.
    for (const auto& [x, y] : {std::pair(1, 80), {26, 50}, {51, 20}, {76, 50}}) {
        const auto isDrawn = [&](int32_t row) { return picture.GetRow(row)[x] != picture.GetRow(0)[0]; };
        EXPECT_TRUE(isDrawn(y - 1) || isDrawn(y) || isDrawn(y + 1)) << x;
        EXPECT_FALSE(isDrawn(y - 5) || isDrawn(y + 5)) << x;
    }
}

TEST(EnvelopeShapes, SnapsToTheNearestLineOrEnd)
{
    // 0.375 is exactly between two lines and goes to 0.5. Values near or beyond the ends go to 0
    // or 1, and without lines a value comes back unchanged.
    for (const auto& [given, snapped] : {std::pair(0.3, 0.25), {0.375, 0.5}, {0.9, 1}, {-0.2, 0}}) {
        EXPECT_EQ(SnapToGrid({0.5, 0.25}, given), snapped);
    }
    EXPECT_EQ(SnapToGrid({}, 0.3), 0.3);
}

TEST(EnvelopeShapes, TellsCurvaturesInTheTermsOfTheirKind)
{
    // -0.125 is -12.5% and is shown as -12%. Free1 also names its cx of 0.124 as 12%, a single
    // wave is not put in the plural, and a smooth kind has no text.
    for (const auto& [type, c, text] : {std::tuple(Mode1, -0.125, "-12%"), {Free1, -0.4, "12% x -40%"},
             {Sines, 0.2, "3 waves"}, {Sines, 0, "1 wave"}, {Saw, -0.5, "16 teeth"}, {Smooth1, 0.5, ""}}) {
        EXPECT_EQ(GetCurvatureText({.x = 0, .y = 0, .cx = 0.124, .c = c, .type = type}), text);
    }
}

TEST(ADSREditor, ChangesWhatAVoicePlaysAndFollowsTheOutside)
{
    YADSR adsr;
    adsr.release = 12; // longer than the editor itself would set it
    adsr.Update();
    // Starts a fresh voice each time and runs it 5000 steps, long past attack and decay, so the
    // value returned is the level at which it rests.
    const auto playSustain = [&] {
        YADSR::Voice voice;
        adsr.Trigger(voice);
        for (int i = 0; i < 5000; ++i) {
            adsr.GetNextValue(voice, 1);
        }
        return adsr.GetNextValue(voice, 1);
    };
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    YADSREditor* editor = nullptr;
    YWindow& window = desktop.Show([&](YWindow& filled) {
        filled.SetCaption("Envelope");
        editor = &filled.AddLayout<YLayoutVertical>().Add<YADSREditor>(
            "ADSR", adsr, YEditorMode::Sliders, &filled);
        editor->minClientSize = {400, 400};
    });
    EXPECT_EQ(adsr.release, 12) << "changed by being looked at";
    adsr.release = 0.05;
    desktop.DragBy({desktop.Find<YControlValue>("Sustain"), YPoint{20, 10}}, {40, 0});
    const double sustain = playSustain();
    EXPECT_GT(sustain, 0.55);
    const auto isFilled = [&](double x, double y) {
        return desktop.GetPixel(Place(desktop.Find<YGraphEditor>("envelope"), x, y)).green > 70;
    };
    // It rests from 20 to 70 ms, and has died away at 120.
    for (const auto& [x, y] : {std::pair(0.55, sustain), {0.8, 0.48 * sustain}}) {
        // With 120 ms across the graph, 0.55 is 66 ms and still at the sustain. 0.8 is 96 ms, 26
        // ms into a release of 50, so 24/50 = 0.48 of the sustain is left.
        EXPECT_TRUE(isFilled(x, y - 0.08)) << x;
        EXPECT_FALSE(isFilled(x, y + 0.08)) << x;
    }

    for (const auto& [name, setting] : {std::pair("Delay", &adsr.delay), {"Attack", &adsr.attack},
             {"AttackShape", &adsr.attackShape}, {"Hold", &adsr.hold}, {"Decay", &adsr.decay},
             {"DecayShape", &adsr.decayShape}, {"Release", &adsr.release},
             {"ReleaseShape", &adsr.releaseShape}, {"Smoothing", &adsr.smoothing}}) {
        // One notch up must raise the setting behind the control of that name. It is put back
        // afterwards, so one setting does not influence the check of the next.
        const double before = *setting;
        desktop.TurnWheel(desktop.Find<YControlValue>(name), 1);
        EXPECT_GT(*setting, before) << name;
        *setting = before;
    }

    desktop.Click(*YCaptionPanel::FindButton(*window.captionButtons[0]));
    ASSERT_TRUE(adsr.customShape);
    const auto& view = desktop.Find<YGraphEditor>("envelope");
    const int32_t releasePoints = adsr.envelopeRelease.points.GetCount();
    desktop.DoubleClick(Place(view, 0.3, 0.1));
    EXPECT_EQ(adsr.envelopeRelease.points.GetCount(), releasePoints) << "the preview is only looked at";
    desktop.Click("Selector"); // its middle is the attack
    // Drags the right end of the attack shape. Its last value is the level at which the voice
    // rests, so the sustain follows before the button is released.
    desktop.Press(Place(view, 1, 0.5));
    desktop.MoveTo(Place(view, 1, 0.4));
    desktop.MoveTo(Place(view, 1, 0.2));
    EXPECT_NEAR(playSustain(), 0.2, kPixel) << "while it is being drawn";
    desktop.Release();

    // Twenty pixels from its right end the selector switches to the release, which now takes the
    // double click that the preview ignored.
    desktop.Click({"Selector", YPoint{desktop.Find("Selector").size.x - 20, 10}});
    desktop.DoubleClick(Place(view, 0.3, 0.1));
    EXPECT_EQ(adsr.envelopeRelease.points.GetCount(), releasePoints + 1);

    desktop.Run([&] {
        adsr.customShape = false;
        editor->Actualise();
    });
    EXPECT_TRUE(desktop.IsShown("Sustain"));
    EXPECT_FALSE(desktop.IsShown("Selector"));
    // The window outlives the editor, so the editor has to take its button out of the caption when
    // it goes.
    desktop.Run([&] { delete editor; });
    EXPECT_TRUE(window.captionButtons.IsEmpty());
}

TEST(ADSREditor, RandomInputHarmsNoVoice)
{
    YLock lock;
    YADSR adsr;
    adsr.lock = &lock;
    adsr.Update();
    std::atomic<bool> isSound = true;
    // Declared after what it uses and before the desktop. It therefore keeps playing while the
    // desktop and its editor are torn down, and is joined before the ADSR and the lock go.
    const std::jthread player([&](std::stop_token stop) {
        YADSR::Voice voice;
        for (std::mt19937 random(19); !stop.stop_requested(); std::this_thread::sleep_for(1ms)) {
            const YLockGuard guard(lock);
            // In 57 of 60 values the voice just plays on. The rest change the shape and settings
            // as a loading host would, start the voice or release it, all under the lock the
            // editor uses.
            switch (random() % 60) {
            case 0:
                adsr.envelopeAttack = adsr.envelopeRelease = MakePeak();
                adsr.customShape = random() % 2 == 0;
                adsr.attack = random() % 100 / 100.0;
                adsr.Update();
                break;
            case 1: adsr.Trigger(voice); break;
            case 2: adsr.Release(voice); break;
            }
            isSound = isSound && std::isfinite(adsr.GetNextValue(voice, 44));
        }
    });
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    YWindow& window = desktop.Show([&](YWindow& filled) {
        filled.SetCaption("Envelope");
        filled.AddLayout<YLayoutVertical>().Add<YADSREditor>("ADSR", adsr, YEditorMode::Sliders, &filled);
    });
    UseAtRandom(desktop, window, 100);
    EXPECT_TRUE(isSound);
}

} // namespace
