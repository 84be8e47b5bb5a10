/*
 * Drives scroll bars, zoomers, splitters, scrollers and viewers through a YDesktopDriver and
 * compares their positions, sizes, cursors and pixels with numbers that follow from the layout.
 * Most single-control tests get their control from ShowDescribed, which loads an XML description
 * and then fixes the size, so that a pixel on the control stands for a known value. Saved states
 * travel from one control to a second one through StoreState and LoadState. The last test replaces
 * exact numbers with seeded random input at changing sizes, and checks that the zoomer's view
 * stays in its range.
 */
#include "gui/widgets/YScroller.h"
#include "gui/widgets/YSplitter.h"
#include "gui/widgets/YZoomer.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gui/YPlainStyle.h"
#include "tests/presets/XMLTexts.h"

#include <gtest/gtest.h>
#include <random>

// Scroll bar, zoomer, splitter, scroller and viewer.

namespace {

// Count is attached to a control's OnChange. The tests declare the counter before the desktop, so
// it is destroyed after the controls that hold a handler to it.
struct ChangeCounter : YEventTarget {
    void Count() { ++count; }
    int32_t count = 0;
};

// The built-in style has no arrows.
class StyleWithArrows : public YPlainStyle {
    static constexpr int32_t kArrow = 10;

    void DrawControlBackground(YControl& control, YDrawer& drawer) override
    {
        // The control may be of another type, for which the pointer cast gives null and the base
        // style draws alone. For a bar the thumb is computed before the base class draws.
        // HandleScrollBarMouse must use the same kArrow, or the thumb on screen and the thumb
        // under the pointer would differ.
        if (auto* bar = dynamic_cast<YScrollBar*>(&control)) {
            bar->ComputeThumb(kArrow, 1);
        }
        YPlainStyle::DrawControlBackground(control, drawer);
    }
    void HandleScrollBarMouse(YControl& bar, const YSystemEvent& event) override
    {
        static_cast<YScrollBar&>(bar).HandleMouse(kArrow, event);
    }
};

std::unique_ptr<YStyle> MakeStyleWithArrows() { return std::make_unique<StyleWithArrows>(); }
std::unique_ptr<YStyle> MakeBuiltInStyle() { return CreateGalleryStyle(); }

// The element "it", in a panel that stands away from the window's corner.
template <typename Control>
Control& ShowDescribed(YDesktopDriver& desktop, const std::string& element, YSize size)
{
    // With the offset of 30, 20 a position in the control differs from the same position in the
    // window, so mixing up the two would show in the results.
    YWindow& window = desktop.Show([&](YWindow& shown) {
        shown.LoadFromXml(Parse(R"(<window><panel posx="30" posy="20" sizex="500" sizey="400">)" + element
            + "</panel></window>"));
    });
    // The search is limited to this window, because the tests that reopen a control have a second
    // window with another "it".
    Control& control = desktop.Find<Control>("it", &window);
    // Set after loading, so that the requested size replaces the one the description led to.
    desktop.Run([&] { control.SetSize(size); });
    return control;
}

YStdCursor CursorAt(YDesktopDriver& desktop, YControl& control, YPoint point)
{
    YCursor* own = nullptr;
    return desktop.Run([&] { return control.NonClientHitTest(point, own); });
}

void LoadState(YDesktopDriver& desktop, YControl& control, YXMLItem state)
{
    desktop.Run([&] {
        control.LoadState(state);
        control.Invalidate();
    });
}

YXMLItem StoreState(YDesktopDriver& desktop, YControl& control)
{
    YXMLItem state("state");
    desktop.Run([&] { control.StoreState(state); });
    return state;
}

// With pages of 10 in the range 100 to 199, the highest position is 199 - 10 + 1 = 190.
constexpr const char* kBar =
    R"(<scrollbar id="it" vertical="0" mmin="100" mmax="199" pagesize="10" position="150" increase="3"
    tabstop="1"/>)";
// The view starts at 1 with a length of 4 and so fills the range of 1 to 5. It can shrink to a
// length of 1.
constexpr const char* kZoomer =
    R"(<zoomer id="it" vertical="0" mmin="1" mmax="5" minpagesize="1" position="1" pagesize="4"/>)";

// Three columns of 100 and two rows of 100 at kSplitterSize, in the plain style with its bars of 4.
constexpr const char* kSplitter = R"(<splitter id="it" columns="3" rows="2">
    <control id="a" minclientsizex="35"/><control id="b" minclientsizex="55"/><control id="c"/><control id="d"/>
    </splitter>)";
// Two bars stand between the columns and one between the rows: 3 * 100 + 2 * 4 = 308 and 2 * 100 +
// 4 = 204.
constexpr YSize kSplitterSize{308, 204};

std::vector<int32_t> GetColumnWidths(const YSplitter& splitter)
{
    // The children follow the order of the elements in the description, so the first three are the
    // top row.
    return {splitter.children[0]->size.x, splitter.children[1]->size.x, splitter.children[2]->size.x};
}

} // namespace

// ---- The scroll bar

TEST(YScrollBar, KeepsThePageInsideTheRange)
{
    YDesktopDriver desktop;
    auto& bar = ShowDescribed<YScrollBar>(desktop, kBar, {220, 12});
    const auto after = [&](int32_t minimum, int32_t maximum, int32_t first, int32_t page) {
        desktop.Run([&] { bar.SetRange(minimum, maximum, first, page); });
        return std::tuple(bar.GetPosition(), bar.GetPageSize(), bar.enabled);
    };
    // The last full page of 0 to 99 starts at 99 - 10 + 1 = 90, so 95 is pulled back.
    EXPECT_EQ(after(0, 99, 95, 10), std::tuple(90, 10, true));
    // A page of 20 is cut to the 10 values there are. Nothing is left to scroll, which disables
    // the bar.
    EXPECT_EQ(after(0, 9, 5, 20), std::tuple(0, 10, false));
    // A negative page counts as 0, and a position below the range rises to the minimum. The bar
    // stays enabled, as there are still values to choose from.
    EXPECT_EQ(after(5, 9, 0, -1), std::tuple(5, 0, true));
    // This range holds 2^32 values, which an int32_t can't count, so the limits have to be worked
    // out in a wider type or without the difference.
    EXPECT_EQ(after(INT32_MIN, INT32_MAX, INT32_MAX, 2), std::tuple(INT32_MAX - 1, 2, true));
}

TEST(YScrollBar, MovesByArrowsPagesWheelAndKeys)
{
    ChangeCounter changes;
    YDesktopDriver desktop(MakeStyleWithArrows);
    auto& bar = ShowDescribed<YScrollBar>(desktop, kBar, {220, 12});
    desktop.Run([&] { bar.OnChange.AddHandler<&ChangeCounter::Count>(&changes); });

    // The arrows take 10 pixels at either end and leave a track of 200, or 2 pixels a value.
    // Pixels 5 and 215 hit the arrows and move by the increase of 3. Pixels 15 and 205 hit the
    // track beside the thumb and move by a page of 10: 150, 147, 150, 140, 150.
    for (const auto& [x, position] : {std::pair(5, 147), {215, 150}, {15, 140}, {205, 150}}) {
        desktop.Click({bar, YPoint{x, 6}});
        EXPECT_EQ(bar.GetPosition(), position) << x;
    }
    // Holding the button on the track must not page again with each pointer move, so 150 becomes
    // 160 and no more.
    desktop.DragBy({bar, YPoint{205, 6}}, {3, 0});
    EXPECT_EQ(bar.GetPosition(), 160) << "one page, also when the pointer moves";
    desktop.Click({bar, YPoint{15, 6}});
    // Four clicks in the loop, one drag and this last click make six notifications.
    EXPECT_EQ(changes.count, 6);

    using enum YKeyCode;
    // Each entry starts from the position the one before it left, so the order matters. Arrow keys
    // move by 3 and page keys by 10, while End stops at 190, the start of the last page.
    for (const auto& [key, position] : {std::pair(Right, 153), {Left, 150}, {PageUp, 140}, {Down, 143},
             {PageDown, 153}, {Up, 150}, {End, 190}, {Home, 100}}) {
        desktop.PressKey(key);
        EXPECT_EQ(bar.GetPosition(), position) << static_cast<int>(key);
    }

    // Home left the bar at 100, and four notches of 3 bring it to 112. On a horizontal bar a
    // positive turn raises the position; on the vertical one below it lowers it.
    desktop.TurnWheel(bar, 4);
    EXPECT_EQ(bar.GetPosition(), 112);
    desktop.Run([&] {
        bar.SetOrientation(YAxis::Vertical);
        // A delta of 180 is one and a half notches of 120, or 4.5 positions. From 112 that gives
        // 107.5, which ends at 107.
        bar.HandleEvent({.type = YEventType::MouseWheel, .wheelDelta = 180});
    });
    EXPECT_EQ(bar.GetPosition(), 107) << "one and a half notches up";
}

TEST(YScrollBar, TheThumbFollowsThePointerUntilTheCaptureIsLost)
{
    YDesktopDriver desktop(MakeBuiltInStyle);
    auto& bar = ShowDescribed<YScrollBar>(desktop, kBar, {400, 10});
    // Without arrows the 400 pixels hold 100 values, 4 pixels each. At position 150 the thumb
    // therefore covers pixels 200 to 239, and 220 is its middle, while 100 lies on the bare track.
    const YTarget thumb(bar, YPoint{220, 5});
    EXPECT_NE(desktop.GetPixel(thumb), desktop.GetPixel({bar, YPoint{100, 5}}));
    EXPECT_EQ(CursorAt(desktop, bar, {220, 5}), YStdCursor::Move);
    EXPECT_EQ(CursorAt(desktop, bar, {100, 5}), YStdCursor::Arrow);

    desktop.Press(thumb);
    // 120 pixels to the left are 30 values, from 150 to 120. The 30 pixels downwards don't count
    // on a horizontal bar.
    desktop.MoveBy({-120, 30});
    EXPECT_EQ(bar.GetPosition(), 120);
    // 400 pixels would be 100 values more; the position stops at 190.
    desktop.MoveBy({400, 0});
    EXPECT_EQ(bar.GetPosition(), 190);

    // Losing the capture ends the drag though the button is still down, so the move that follows
    // must leave the position alone.
    desktop.Run([&] { bar.root->OnCaptureLost(); });
    desktop.MoveTo(thumb);
    EXPECT_EQ(bar.GetPosition(), 190);
    desktop.Release();
    // The thumb now fills the last 40 pixels, and pixel 20 is on the track before it. A page back
    // from 190 gives 180, which shows that no drag is left over.
    desktop.Click({bar, YPoint{20, 5}});
    EXPECT_EQ(bar.GetPosition(), 180) << "pages again";

    // The second bar is described without a range, so its minimum of 100 can come from the loaded
    // state alone.
    auto& reopened = ShowDescribed<YScrollBar>(desktop, R"(<scrollbar id="it"/>)", {10, 100});
    LoadState(desktop, reopened, StoreState(desktop, bar));
    EXPECT_EQ(std::tuple(reopened.GetMinimum(), reopened.GetPosition()), std::tuple(100, 180));
}

// ---- The zoomer

TEST(YZoomer, ButtonsAndBarChooseTheView)
{
    ChangeCounter changes;
    double start = 0, end = 0;
    YDesktopDriver desktop(MakeBuiltInStyle);
    auto& zoomer = ShowDescribed<YZoomer>(desktop, kZoomer, {400, 24});
    desktop.Run([&] {
        zoomer.boundStart = &start;
        zoomer.boundEnd = &end;
        zoomer.OnChange.AddHandler<&ChangeCounter::Count>(&changes);
    });
    // The tolerance of 0.02 leaves room for views chosen by dragging, which are rounded to pixels.
    // The checks read the bound variables, not the zoomer, so they also prove that those are kept
    // up to date.
    const auto expectView = [&](double from, double to) {
        EXPECT_NEAR(start, from, 0.02);
        EXPECT_NEAR(end, to, 0.02);
    };
    EXPECT_FALSE(desktop.Find("ZoomOut").enabled);

    // A step makes the view 0.8 times as long and keeps its middle: 4 becomes 3.2 around 3, hence
    // 1.4 to 4.6. Zooming out divides by the same factor and returns to 1 to 5.
    desktop.Click("ZoomIn");
    expectView(1.4, 4.6);
    desktop.Click("ZoomOut");
    expectView(1, 5);
    EXPECT_EQ(changes.count, 2);

    // The point 2 keeps its place a quarter of the way into the view: 2 - 0.25 * 3.2 = 1.2, and
    // 1.2 + 3.2 = 4.4.
    desktop.Run([&] { zoomer.ZoomInAt(2, YNotify::No); });
    expectView(1.2, 4.4);
    // The length of 0.1 is raised to the minimum of 1, after which there is nothing more to zoom
    // into.
    desktop.Run([&] { zoomer.SetRangeAndView(1, 5, 2.5, 0.1); });
    expectView(2.5, 3.5);
    EXPECT_FALSE(desktop.Find("ZoomIn").enabled);
    EXPECT_EQ(changes.count, 2) << "code does not notify";

    YControl& bar = desktop.Find("ScrollBar");
    // The bar stands for a range of 4, so a quarter of its width moves the view by 1.
    desktop.DragBy(bar, {-bar.size.x / 4, 0});
    expectView(1.5, 2.5);
    desktop.Run([&] { zoomer.ScrollLineForward(); });
    expectView(1.65, 2.65);
    desktop.Click("ZoomDefault");
    expectView(1, 5);
    EXPECT_FALSE(bar.enabled);
}

TEST(YZoomer, ComesBackAsItWasLeftAndSurvivesDamagedStates)
{
    YDesktopDriver desktop;
    auto& zoomer = ShowDescribed<YZoomer>(desktop, kZoomer, {400, 24});
    desktop.Click("ZoomIn");
    auto& reopened = ShowDescribed<YZoomer>(desktop, kZoomer, {400, 24});
    LoadState(desktop, reopened, StoreState(desktop, zoomer));
    // Compared far more closely than a pixel would allow: the state has to bring back the view
    // itself, not a rounded thumb.
    EXPECT_NEAR(reopened.viewStart, 1.4, 1e-9);
    EXPECT_NEAR(reopened.viewLength, 3.2, 1e-9);

    // The states hold a negative length, a reversed range, a range whose length overflows a
    // double, and a NaN. They are loaded one after another into the same zoomer. A NaN in the view
    // would fail the checks below too, since comparisons with it are false.
    for (const char* damaged : {R"(<s pos="1e308" pagesize="-1"/>)",
             R"(<s mmin="9" mmax="2" pagesize="1e308"/>)", R"(<s mmin="-1e308" mmax="1e308" pos="nan"/>)"}) {
        LoadState(desktop, reopened, Parse(damaged));
        EXPECT_GE(reopened.viewStart, 1) << damaged;
        EXPECT_GE(reopened.viewLength, 1) << damaged;
        EXPECT_LE(reopened.viewStart + reopened.viewLength, 5) << damaged;
    }
}

// ---- The splitter

TEST(YSplitter, ABarResizesItsTwoNeighboursDownToTheirMinimums)
{
    YDesktopDriver desktop;
    auto& splitter = ShowDescribed<YSplitter>(desktop, kSplitter, kSplitterSize);
    EXPECT_EQ(GetColumnWidths(splitter), (std::vector{100, 100, 100}));
    EXPECT_EQ(desktop.Find("d").ComputeRectangle(), (YRect{0, 104, 99, 203}));
    // The first bar covers pixels 100 to 103 in both directions. These points are its last column,
    // the first pixel of the row bar past the crossing, and the crossing itself.
    EXPECT_EQ(CursorAt(desktop, splitter, {103, 50}), YStdCursor::ArrowLeftRight);
    EXPECT_EQ(CursorAt(desktop, splitter, {104, 100}), YStdCursor::ArrowUpDown);
    EXPECT_EQ(CursorAt(desktop, splitter, {100, 103}), YStdCursor::Size);

    desktop.Press({splitter, YPoint{102, 50}});
    desktop.MoveBy({20, 20});
    EXPECT_EQ(GetColumnWidths(splitter), (std::vector{120, 80, 100}));
    // 120 pixels in all would leave b with negative width. It stops at 60, and a gets the other
    // 140 of the 200 they share; c is not touched.
    desktop.MoveBy({100, 0});
    EXPECT_EQ(GetColumnWidths(splitter), (std::vector{140, 60, 100}));
    // The pointer is now 90 pixels left of where it was pressed, which would make a 10 wide. It
    // stops at 40 and b takes the rest.
    desktop.MoveBy({-210, 0});
    EXPECT_EQ(GetColumnWidths(splitter), (std::vector{40, 160, 100}));
    desktop.Release();
    EXPECT_EQ(desktop.Find("a").size.y, 100);

    // With columns of 40 and 160 the second bar starts at 204, so 205, 101 is a crossing. The move
    // takes 10 from b's width and adds 30 to its height; the move after the lost capture adds
    // nothing.
    desktop.Press({splitter, YPoint{205, 101}});
    desktop.MoveBy({-10, 30});
    desktop.Run([&] { splitter.root->OnCaptureLost(); });
    desktop.MoveTo({splitter, YPoint{250, 170}});
    EXPECT_EQ(desktop.Find("b").size, (YSize{150, 130})) << "a crossing moves both";
}

TEST(YSplitter, SizesActAsProportions)
{
    YDesktopDriver desktop;
    auto& splitter = ShowDescribed<YSplitter>(desktop, kSplitter, kSplitterSize);
    // The columns become 100, 150 and 50. The second splitter has 458 - 8 = 450 pixels for them,
    // one and a half times as many, hence 150, 225 and 75.
    desktop.DragBy({splitter, YPoint{206, 50}}, {50, 0});
    auto& reopened = ShowDescribed<YSplitter>(desktop, kSplitter, {458, 204});
    LoadState(desktop, reopened, StoreState(desktop, splitter));
    EXPECT_EQ(GetColumnWidths(reopened), (std::vector{150, 225, 75}));

    desktop.Run([&] {
        // A size of zero must not wipe out the proportions: 98 - 8 = 90 pixels are again shared as
        // 30, 45 and 15.
        reopened.SetSize({0, 0});
        reopened.SetSize({98, 204});
    });
    desktop.DragBy({reopened, YPoint{32, 50}}, {9, 0});
    EXPECT_EQ(GetColumnWidths(reopened), (std::vector{30, 45, 15})) << "below the minimums nothing moves";

    // Columns of zero or negative share fall back to their minimums of 40 and 60, and the huge one
    // gets what is left, so the last column still ends at the splitter's edge.
    LoadState(desktop, splitter, Parse(R"(<s columns0="0" columns1="-1" columns2="1e308" row0="nan"/>)"));
    EXPECT_EQ(GetColumnWidths(splitter)[0], 40);
    EXPECT_EQ(GetColumnWidths(splitter)[1], 60);
    EXPECT_EQ(splitter.children[2]->ComputeRectangle().right, 307);
}

TEST(YSplitter, CellsTakeRatiosAndLoseDeletedControls)
{
    YDesktopDriver desktop;
    auto& splitter = ShowDescribed<YSplitter>(desktop,
        R"(<splitter id="it" columns="2" rows="0"><control layoutratiox="300"/><control/></splitter>)",
        {404, 50});
    // The bar leaves 400 of the 404 pixels, of which the ratio gives the first cell 300. Zero rows
    // still make one row of full height.
    EXPECT_EQ(splitter.children[0]->size, (YSize{300, 50}));
    EXPECT_THROW(desktop.Run([&] { splitter.SetCellControl(0, 1, nullptr); }), YException);
    EXPECT_THROW(desktop.Run([&] { splitter.SetCellControl(-1, 0, nullptr); }), YException);

    // After the deletion children[0] is the control that was second. Its cell grows from 100 to
    // 200 as the bar moves left, so the bar keeps working beside an empty cell.
    desktop.Run([&] { delete splitter.children[0]; });
    desktop.DragBy({splitter, YPoint{301, 20}}, {-100, 0});
    EXPECT_EQ(splitter.children[0]->size.x, 200);
}

TEST(YSplitter, ABarShowsWhileItIsUnderThePointerOrDragged)
{
    YDesktopDriver desktop(MakeBuiltInStyle);
    // 312 and 206 leave cells of 100 beside bars of 6, so pixel 208 below is on the second bar,
    // which must not light up with the first.
    auto& splitter = ShowDescribed<YSplitter>(desktop, kSplitter, {312, 206});
    const YTarget bar(splitter, YPoint{102, 50});
    const YColor atRest = desktop.GetPixel(bar);
    desktop.MoveTo(bar);
    const YColor hot = desktop.GetPixel(bar);
    EXPECT_NE(hot, atRest);
    EXPECT_EQ(desktop.GetPixel({splitter, YPoint{208, 50}}), atRest);
    desktop.Press(bar);
    EXPECT_NE(desktop.GetPixel(bar), hot);
    desktop.Release();
    desktop.MoveTo("a");
    EXPECT_EQ(desktop.GetPixel(bar), atRest);
}

// ---- Scroller and viewer

TEST(YScroller, MovesItsContentAndFollowsItsSize)
{
    YDesktopDriver desktop;
    YScroller* scroller = nullptr;
    YControl* content = nullptr;
    desktop.Show([&](YWindow& window) {
        scroller = &window.Add<YScroller>("scroller", YScrollBars{.vertical = true});
        scroller->minClientSize.y = 100;
        window.SetClientControl(scroller);
        content = &scroller->container.Add<YControl>("content");
        content->controlType = YControlType::NoBackground;
        content->minClientSize = {200, 300};
        scroller->container.SetClientControl(content);
    });
    const auto getTop = [&] { return content->windowPosition.y - scroller->windowPosition.y; };
    const auto resize = [&](int32_t height) {
        desktop.Run([&] {
            content->minClientSize.y = height;
            scroller->Actualise();
        });
    };
    EXPECT_EQ(content->visibleRect, (YRect{0, 0, 199, 99})) << "as wide as it needs, but not as high";

    // Two notches of 16 pixels, turned over the content, still scroll the scroller around it.
    desktop.TurnWheel(*content, -2);
    EXPECT_EQ(getTop(), -32);
    desktop.TurnWheel(*scroller, -50);
    EXPECT_EQ(getTop(), -201);
    // Content that grows keeps its scrolled position. Content shorter than the view, as in the
    // next step, returns to the top, is stretched to the view's height of 100 and leaves nothing
    // to scroll.
    resize(500);
    EXPECT_EQ(getTop(), -201);
    EXPECT_EQ(content->size.y, 500);
    resize(50);
    EXPECT_EQ(getTop(), 0);
    EXPECT_EQ(content->size.y, 100);
    EXPECT_FALSE(scroller->verticalBar.enabled);
}

TEST(YViewer, FitsItsTextUpToHalfTheScreenAndScrollsToItsEnd)
{
    for (const double zoom : {1.0, 2.0}) {
        YDesktopDriver desktop([zoom] { return CreateGalleryStyle(zoom); });
        const YRect screen = desktop.Run([] { return YControl::GetScreenWorkArea(nullptr); });
        for (const int32_t wordCount : {1, 60, 2000}) {
            SCOPED_TRACE(std::to_string(wordCount) + " words at " + std::to_string(zoom));
            YString words;
            for (int32_t word = 0; word < wordCount; ++word) {
                words = words + "harmony ";
            }
            YWindow& window = desktop.Show([&](YWindow& shown) {
                shown.SetClientControl(&shown.Add<YViewer>(
                    "viewer", YContentData::CreateWithText(words, 0), YViewerSize::FitsText));
            });
            // The windows of the earlier word counts use the same names, so the search is limited
            // to the new one.
            auto& viewer = desktop.Find<YViewer>("viewer", &window);
            YControl& text = desktop.Find("static", &window);
            const YSize view{viewer.clientRect.GetWidth(), viewer.clientRect.GetHeight()};
            EXPECT_GE(view.x, 160);
            EXPECT_LE(view.x, std::min(screen.GetWidth() / 2.0, 640 * zoom)) << "or lines are hard to follow";
            EXPECT_LE(view.y, screen.GetHeight() / 2);
            EXPECT_EQ(viewer.verticalBar.enabled, wordCount == 2000);

            desktop.Run([&] { viewer.verticalBar.ToMaximum(YNotify::Yes); });
            // The bottom of a rectangle is its last pixel, hence the + 1. It is compared with the
            // height the text needs at its width, so the last line must be in view.
            EXPECT_GE(text.visibleRect.bottom + 1,
                desktop.Run([&] { return text.ComputePlasticExtent(YAxis::Horizontal, text.size.x); }));
        }
    }
}

TEST(Scrolling, SurvivesRandomInputAtAnySize)
{
    // The fixed seed makes a failing run repeatable.
    std::mt19937 random(16);
    const auto pick = [&](std::initializer_list<int32_t> choices) {
        return choices.begin()[random() % choices.size()];
    };
    YDesktopDriver desktop(MakeBuiltInStyle);
    std::vector<YControl*> controls;
    YZoomer* zoomer = nullptr;
    YWindow& window = desktop.Show([&](YWindow& shown) {
        // Points picked outside a small control land on the window, which must not be moved or
        // resized by the drags.
        shown.resizableX = shown.resizableY = shown.movable = false;
        shown.minClientSize = {200, 200};
        auto& splitter = shown.Add<YSplitter>("splitter");
        splitter.LoadFromXml(Parse(kSplitter));
        auto& scroller = shown.Add<YScroller>("scroller", YScrollBars{true, true});
        scroller.container.minClientSize = {90, 90};
        zoomer = &shown.Add<YZoomer>("zoomer", YAxis::Horizontal, 0, 1, YZoomButtons{}, 1e-9);
        controls = {&splitter, &scroller, zoomer, &shown.Add<YScrollBar>("bar"),
            &shown.Add<YZoomer>("empty zoomer", YAxis::Vertical, 3, 3, YZoomButtons{}, 0),
            &shown.Add<YSplitter>("empty splitter"),
            &shown.Add<YViewer>("viewer", YContentRef(), YViewerSize::Small)};
    });
    for (size_t round = 0; round < 8 * controls.size(); ++round) {
        YControl& control = *controls[round % controls.size()];
        desktop.Run([&] {
            // With the others hidden, the input can't land on a control that lies over the one
            // under test.
            for (YControl* other : controls) {
                other->SetVisible(other == &control);
            }
            control.SetSize({pick({0, 3, 30, 150, 150}), pick({0, 3, 30, 150, 150})});
        });
        const auto somewhere = [&] {
            // The offsets reach 145, so they are inside a control of 150 and mostly outside one of
            // 30 or less.
            return YTarget::OnScreen(window.position + control.windowPosition
                + YPoint{pick({1, 25, 48, 75, 85, 145}), pick({1, 15, 48, 75, 145})});
        };
        for (int32_t step = 0; step < 3; ++step) {
            desktop.DragTo(somewhere(), somewhere());
            desktop.TurnWheel(somewhere(), pick({-9, 1}));
            desktop.PressKey(static_cast<YKeyCode>(pick({33, 34, 35, 36, 37, 38, 39, 40})));
        }
        // Written so that a NaN fails as well. The 1e-9 allows for rounding at the upper end.
        ASSERT_TRUE(zoomer->viewStart >= 0 && zoomer->viewStart + zoomer->viewLength <= 1 + 1e-9);
    }
}
