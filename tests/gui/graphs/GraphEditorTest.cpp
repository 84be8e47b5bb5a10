/*
 * Checks a graph editor and its layers by sending simulated mouse, wheel and key input to a test
 * desktop and reading back the view, the bound values, the reported events and single pixels. The
 * fixture owns the layers and the values they point to; a test sets them up, calls Show to put
 * them into an editor of known size, and then aims with At, which turns fractions of the graph
 * area into pixels. Code that touches the editor directly mostly runs through desktop.Run.
 * Expected numbers follow from the fixed area: 400 pixels across and 200 up stand for one whole
 * view.
 */
#include "gui/graphs/YGraphEditor.h"

#include "dsp/samples/YSampleBuffer.h"
#include "gfx/YDrawer.h"
#include "gui/graphs/YAudioImageGraph.h"
#include "gui/graphs/YBarGraph.h"
#include "gui/graphs/YGraphIntervals.h"
#include "gui/graphs/YLineGraphVertical.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/window/YStyle.h"
#include "io/xml/YXMLItem.h"
#include "tests/TextPrinting.h"
#include "tests/gallery/YGalleryPage.h"
#include "values/UnitValues.h"

#include <cmath>
#include <random>

namespace {

// Fills the graph area, draws a slanted line across it, and keeps a word, which stands beside the pointer.
class Sheet : public YGraph {
public:
    explicit Sheet(YColor color) { colorSetting.own = color; }

    void Paint(YGraphEditor& editor, YDrawer& drawer) override
    {
        const YRect& area = editor.GetGraphArea();
        drawer.FillRectangle(area, GetGraphColor(drawer), YColorOp::Alphablend);
        drawer.MoveToF({1.0 * area.left, 1.0 * area.top});
        drawer.LineToF({1.0 * area.right, area.top + 33.3}, {255, 255, 255, 255}, YColorOp::Alphablend);
        if (!word.IsEmpty()) {
            editor.SetHoverText(word);
        }
    }
    bool HandleEvent(YGraphEditor&, const YSystemEvent& event) override
    {
        // Double clicks are counted too, but not taken. A press returns true, which ends the
        // search, so a layer further down does not see it.
        presses += event.IsPress() || event.IsDoubleClick();
        return event.IsPress();
    }
    bool Store(YXMLItem& item) override
    {
        item.SetAttribute("word", word);
        return true;
    }
    void Load(YXMLItem& item) override { word = item.GetAttribute("word", {}); }

    int presses = 0;
    YString word;
};

// The graph area is 400 by 200 pixels from edge to edge, and lies away from the window's corner.
class GraphEditor : public testing::Test, public YEventTarget {
public:
    void NoteItem(YOnItemParams<int>& params) { items.push_back(params.item); }
    void NotePoint(YOnItemParams<YPoint>& params) { points.push_back(params.item); }

protected:
    GraphEditor()
    {
        // Three borders cut the axis into four intervals, so there must be one interval more than
        // borders. Interval 1, from 0.2 to 0.4, is the one with a level to drag.
        bands.borders = {&limits[0], &limits[1], &limits[2]};
        bands.intervals = {{}, {&level}, {}, {}};
        bands.handleLevel = 0.5;
        bars.values = heights;
        bars.count = 4;
        line.value = &position;
    }
    ~GraphEditor() noexcept override { }

    void Show(std::vector<YGraph*> layers)
    {
        YWindow& window = desktop.Show([&](YWindow& filled) {
            editor = &filled.AddLayout<YLayoutVertical>().Add<YGraphEditor>("graph");
            for (YGraph* layer : layers) {
                editor->AddGraph(*layer);
            }
        });
        // The room the editor needs around its graph area is not known beforehand. So the window
        // is laid out first and then grown or shrunk by what the area lacks. The size is 401 by
        // 201 because both edge pixels count.
        desktop.Run([&] {
            const YRect area = editor->GetGraphArea();
            window.SetSize(window.size + YSize{401 - area.GetWidth(), 201 - area.GetHeight()});
        });
        ASSERT_EQ(editor->GetGraphArea().GetWidth(), 401);
        ASSERT_EQ(editor->GetGraphArea().GetHeight(), 201);
    }

    // By fractions of the graph area.
    YTarget At(double x, double y, YPoint beside = {}) const
    {
        const YRect& area = editor->GetGraphArea();
        // Fractions count upwards from the lower left corner while pixels count downwards, hence
        // bottom minus y. At(0.25, 0.75) is 100 pixels right of the left edge and 150 above the
        // bottom; beside is added in plain pixels, with positive y going down.
        return {*editor, YPoint{area.left + RoundPixel(x * 400), area.bottom - RoundPixel(y * 200)} + beside};
    }

    void ExpectView(YGraphRange x, YGraphRange y) const
    {
        EXPECT_NEAR(editor->GetView().x.from, x.from, 1e-6);
        EXPECT_NEAR(editor->GetView().x.to, x.to, 1e-6);
        EXPECT_NEAR(editor->GetView().y.from, y.from, 1e-6);
        EXPECT_NEAR(editor->GetView().y.to, y.to, 1e-6);
    }

    void ExpectLimits(std::array<double, 3> expected) const
    {
        for (size_t i = 0; i < expected.size(); ++i) {
            EXPECT_NEAR(limits[i].GetNormalized(), expected[i], 1e-9) << "border " << i;
        }
    }

    Sheet red{{0, 0, 255, 255}}, blue{{255, 0, 0, 255}};
    YValuePercents limits[3] = {
        YValuePercents{0.2, 0, 1}, YValuePercents{0.4, 0, 1}, YValuePercents{0.6, 0, 1}};
    YValuePercents level{0.75, 0, 1};
    YGraphIntervals bands;
    std::array<YSharedValue<float>, 4> heights{};
    YBarGraph bars;
    double position = 0.5;
    YLineGraphVertical line;
    YSampleBuffer sample;
    YAudioImageGraph waveform;
    YAxisRendererFrequencyLog frequencies{std::log10(20), std::log10(20'000)};
    std::vector<int> items;
    std::vector<YPoint> points;

    // Declared after the layers and their values, so the desktop with its editor is destroyed
    // first and the editor's pointers to them stay valid until then.
    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
    YGraphEditor* editor = nullptr;
};

TEST_F(GraphEditor, ZoomsAndScrolls)
{
    Show({&red});
    desktop.DragTo(At(0.6, 0.5), At(0.2, 0.3), YKey::Alt);
    ExpectView({0.2, 0.6}, {0.3, 0.5});
    // The graph moves along with the pointer, so the view moves the other way. A quarter of the
    // area to the left on a page of 0.4 adds 0.1 to x; half the area upwards on a page of 0.2
    // takes 0.1 from y.
    desktop.DragTo(At(0.5, 0.5), At(0.25, 1), YKey::Alt | YKey::Ctrl);
    ExpectView({0.3, 0.7}, {0.2, 0.4});
    desktop.PressKey(YKeyCode::Left);
    desktop.PressKey(YKeyCode::Up);
    // An arrow key scrolls by 15 percent of the page: 0.06 of 0.4 across and 0.03 of 0.2 upwards.
    ExpectView({0.24, 0.64}, {0.23, 0.43});
    desktop.Type("1");
    desktop.TurnWheel(At(0.25, 1), 1);
    // From the full view one notch shrinks the page to 0.8 around the pointer. At x = 0.25 the
    // view starts at 0.25 - 0.25 * 0.8 = 0.05; at the top edge y keeps its upper end, 1.
    ExpectView({0.05, 0.85}, {0.2, 1});
    desktop.DoubleClick(At(0.25, 1), YKey::Alt);
    ExpectView({0, 1}, {0, 1});
    desktop.DoubleClick(At(0, 0), YKey::Alt, MouseButton::Right);
    ExpectView({0, 0.8}, {0, 0.8});
    EXPECT_EQ(red.presses, 0) << "none of this is for the layers";

    desktop.Type("1");
    desktop.Run([&] { editor->SetZoomable(true, false); });
    desktop.Type("3");
    // The x page is 0.5625 long and centred on 0.5. The y axis is no longer zoomable and stays
    // whole.
    ExpectView({0.21875, 0.78125}, {0, 1});
}

TEST_F(GraphEditor, TheWheelZoomsToTheSmallestPageAndBack)
{
    Show({&line, &bands});
    for (const auto& [notch, page] : {std::pair(1, 1e-8), std::pair(-1, 1.0)}) {
        desktop.Run([&] {
            // At gives a point within the editor, but HandleEvent is called directly here and
            // takes window coordinates. The spot is off the line and in an interval without a
            // level, so no layer has a use for the wheel.
            const YPoint point = editor->windowPosition + *At(0.9, 0.3).point;
            // At 0.8 per notch the page falls below 1e-8 after 83 notches, so 90 are enough to run
            // into the limit in either direction.
            for (int i = 0; i < 90; ++i) {
                editor->HandleEvent(
                    {YEventType::MouseWheel, point.x, point.y, 0, {}, 0, notch * kWheelNotch});
            }
        });
        EXPECT_NEAR(editor->GetView().x.GetLength() / page, 1, 1e-6);
        EXPECT_NEAR(editor->GetView().y.GetLength() / page, 1, 1e-6);
        EXPECT_NEAR(editor->GetView().x.At(0.9), 0.9, 1e-6) << "what is under the pointer stays there";
    }
}

TEST_F(GraphEditor, TheFirstLayerIsAskedFirstAndPaintedLast)
{
    Show({&red, &blue});
    desktop.Click(At(0.5, 0.5));
    EXPECT_EQ(desktop.GetPixel(At(0.5, 0.5)), red.colorSetting.own);
    EXPECT_EQ(std::pair(red.presses, blue.presses), std::pair(1, 0));

    // Both rules are turned round: red no longer takes the mouse, and blue is painted last
    // although it was added second. The press counts are totals over both clicks.
    red.interactive = false;
    blue.onTop = true;
    desktop.Click(At(0.5, 0.5));
    desktop.Run([&] { editor->Repaint(); });
    EXPECT_EQ(desktop.GetPixel(At(0.5, 0.5)), blue.colorSetting.own);
    EXPECT_EQ(std::pair(red.presses, blue.presses), std::pair(1, 1));
}

TEST_F(GraphEditor, AnOverlayCoversTheGraphAreaAndLetsTheMouseThrough)
{
    blue.overlay = true;
    Show({&red, &blue});
    EXPECT_EQ(desktop.GetPixel(At(0, 0)), blue.colorSetting.own);
    // One pixel to the left of the area must keep another colour, which shows that the overlay is
    // confined to the graph area.
    EXPECT_NE(desktop.GetPixel(At(0, 0, {-1, 0})), blue.colorSetting.own);
    desktop.Click(At(0.5, 0.5));
    EXPECT_EQ(red.presses, 1);

    blue.word = "Level";
    desktop.Run([&] { editor->Repaint(); });
    // The pointer still rests where it clicked. The offset of 21 and 3 pixels falls into the text
    // box beside it, so the pixel is no longer plain blue.
    EXPECT_NE(desktop.GetPixel(At(0.5, 0.5, {21, 3})), blue.colorSetting.own) << "its hover text";
}

TEST_F(GraphEditor, IsPaintedWholeWhenAPartIsAskedFor)
{
    Show({&red});
    desktop.Run([&] {
        red.colorSetting.own = blue.colorSetting.own;
        editor->RepaintRect({100, 10, 120, 30});
        // The comma operator fixes the order: CollectDirtyRects has to run first, because
        // renderRect is read as its result. Though a small rectangle was requested, it must equal
        // the whole visible part.
        EXPECT_EQ((editor->root->CollectDirtyRects(), editor->renderRect), editor->visibleRect);
    });
}

TEST_F(GraphEditor, StoresItsViewAndItsLayers)
{
    Show({&red, &blue});
    desktop.Run([&] {
        YXMLItem state;
        blue.word = "second";
        editor->SetView({{0.1, 0.2}, {0.5, 0.9}});
        editor->StoreState(state);
        // Layers are stored under their index, starting at 0, so the second one is graph1. Word
        // and view are cleared before loading, or the check would pass without anything being
        // restored.
        EXPECT_EQ(state.GetRequiredSubItem("graph1").GetAttribute("word", {}), "second");
        blue.word = {};
        editor->SetView({});
        editor->LoadState(state);
    });
    ExpectView({0.1, 0.2}, {0.5, 0.9});
    EXPECT_EQ(blue.word, "second");
}

TEST_F(GraphEditor, TheGridOfARendererIsKnownUntilTheZoomIsDeep)
{
    Show({});
    desktop.Run([&] {
        editor->xAxis.renderer = &frequencies;
        editor->Repaint();
    });
    std::vector<long> hertz;
    for (const double value : editor->xAxis.gridValues) {
        // Undoes the logarithmic axis from 20 to 20000 Hz: position 0 gives 20, 1/3 gives 20 * 10
        // = 200, and 1 gives 20000. Rounding removes the noise of the logarithms.
        hertz.push_back(std::lround(20 * std::pow(1000, value)));
    }
    std::ranges::sort(hertz);
    // Keeps the eleven lowest lines. Had there been fewer, resize would fill up with zeros and the
    // comparison would fail.
    hertz.resize(11);
    EXPECT_EQ(hertz, (std::vector<long>{30, 40, 50, 60, 70, 80, 90, 100, 200, 300, 400}));

    desktop.Type("0");
    EXPECT_TRUE(editor->xAxis.gridValues.empty());
}

TEST_F(GraphEditor, LabelsKeepTheirDistanceAndTheEndsStayInside)
{
    Show({});
    desktop.Run([&] {
        const YAxisRendererVolumedB meter;
        const YAxisRenderResult placed =
            meter.Render(*editor->GetFont(), {0, 10, 40, 210}, YAxis::Vertical, {});
        ASSERT_GT(placed.labels.size(), 4u);
        EXPECT_EQ(placed.labels.front().text, "silence");
        EXPECT_EQ(placed.labels.front().box.bottom, 210);
        EXPECT_EQ(placed.labels.back().box.top, 10);
        EXPECT_EQ(placed.labels.rbegin()[1].text, "-6 dB");
        // The scale follows the square root of the amplitude: -6 dB is a factor of 0.5012, whose
        // root is 0.7079, so the label belongs about 141.6 pixels above the bottom at 210.
        EXPECT_NEAR(placed.labels.rbegin()[1].pixel, 210 - 200 * 0.7079, 0.1);
        for (size_t i = 1; i < placed.labels.size(); ++i) {
            // The end labels are shifted inwards to stay inside the box, which brings them closer
            // to their neighbours. Those two gaps may therefore be smaller than the others.
            const bool isBesideEnd = i == 1 || i + 1 == placed.labels.size();
            EXPECT_GT(placed.labels[i - 1].box.top - placed.labels[i].box.bottom, isBesideEnd ? 5 : 10);
        }
        EXPECT_EQ(placed.labels.size() + placed.minorLines.size(), 22u);
    });

    YAxisRendererPercents percents;
    percents.SetRange(-100, 100, 20);
    // The range has eleven labels. At 400 pixels they are 40 apart and all fit; at 150 they would
    // be 15 apart, so every fifth is kept, 75 apart; at 20 one is left.
    for (const auto& [height, kept] : {std::pair(400, "-100% -80% -60% -40% -20% 0% 20% 40% 60% 80% 100% "),
             std::pair(150, "-100% 0% 100% "), std::pair(20, "0% ")}) {
        std::string texts;
        desktop.Run([&] {
            for (const YAxisRenderResult::Label& label :
                percents.Render(*editor->GetFont(), {0, 0, 40, height}, YAxis::Vertical, {}).labels) {
                texts += ToStd(label.text) + " ";
            }
        });
        EXPECT_EQ(texts, kept) << "leaves labels out evenly";
    }

    YAxisRendererVolumedBValues decibels;
    decibels.SetRange(-23.4, 23.6, 12, false);
    // The multiples of 12 inside the range are -12, 0 and 12. The fourth label stands at the upper
    // end, position 1.
    ASSERT_EQ(decibels.labels.size(), 4u);
    EXPECT_EQ(decibels.labels.front().text, "-12");
    EXPECT_EQ(decibels.labels.back().position, 1);
    // With a step of 0 the renderer chooses one itself, here 1 percent. An empty range, as in the
    // next call, gives no labels at all.
    percents.SetRange(5, 7, 0);
    EXPECT_EQ(percents.labels.at(1).text, "6%");
    percents.SetRange(5, 5, 1);
    EXPECT_TRUE(percents.labels.empty());
}

TEST_F(GraphEditor, BordersFollowTheMouseAndPushTheirNeighbours)
{
    bands.OnBorderChange.AddHandler<&GraphEditor::NoteItem>(this);
    Show({&bands});
    // Six pixels beside a border are too far to grab it, three are near enough. The border then
    // jumps to the pointer: it ends at 0.5 exactly, without the three pixels of offset.
    desktop.DragTo(At(0.2, 0.9, {6, 0}), At(0.3, 0.9));
    ExpectLimits({0.2, 0.4, 0.6});
    desktop.DragTo(At(0.2, 0.9, {3, 0}), At(0.5, 0.9));
    // Neighbours are pushed ahead at a least distance of 0.00001. The handler hears about the
    // dragged border 0 and not about the pushed one, as the next check shows.
    ExpectLimits({0.5, 0.50001, 0.6});
    EXPECT_EQ(std::ranges::count(items, 0), std::ssize(items));
    // Ctrl makes the drag fine: 50 pixels would be 0.125 of the area, but move the border by 0.01.
    desktop.DragBy(At(0.6, 0.9), {50, 0}, YKey::Ctrl);
    ExpectLimits({0.5, 0.50001, 0.61});

    limits[0].SetNormalized(0.1);
    limits[1].SetNormalized(0.2);
    limits[2].SetNormalized(0.00001);
    // Border 2 was set below both others. Border 0 keeps its place, and the other two line up
    // above it in steps of 0.00001.
    bands.KeepBordersOrdered(2);
    ExpectLimits({0.1, 0.10001, 0.10002});
}

TEST_F(GraphEditor, AHandleMovesTwoBorders)
{
    Show({&bands});
    // The handle sits midway between borders 0.2 and 0.4, at the height of handleLevel. The 20
    // pixels to the left are 20 / 400 = 0.05, which takes the middle from 0.3 to 0.25.
    desktop.DragBy(At(0.3, 0.5), {-20, 20});
    ExpectLimits({0.2, 0.3, 0.6});

    const YPoint anchor = desktop.Locate(At(0.25, 0.5));
    desktop.Press(At(0.25, 0.5));
    desktop.HoldKey(YKeyCode::Ctrl);
    desktop.MoveBy({100, 50});
    ExpectLimits({0.21, 0.33, 0.6});
    // During the fine drag the pointer is held at the spot where it was pressed, even though the
    // mouse has moved. In that mode 100 pixels take the middle from 0.25 to 0.27.
    EXPECT_EQ(desktop.Run([&] { return editor->GetCursorPosition() + editor->GetScreenPosition(); }), anchor);
}

TEST_F(GraphEditor, AnIntervalHasAValueButtonsAndTheSelection)
{
    const YContentRef eye = YContentData::CreateWithStdIcon(YStdIcon::Eye);
    bands.intervals[2].buttons = {
        {nullptr, eye, eye, YAlignment::RightTop}, {nullptr, eye, eye, YAlignment::RightTop}};
    bands.OnButtonClick.AddHandler<&GraphEditor::NotePoint>(this);
    bands.OnIntervalDoubleClick.AddHandler<&GraphEditor::NoteItem>(this);
    Show({&bands});

    desktop.DragTo(At(0.25, 0.75), At(0.25, 0.1));
    desktop.TurnWheel(At(0.25, 0.9), 2);
    // The drag leaves the level at 0.1 and each of the two notches adds 0.01. The wheel works
    // anywhere in the interval, here far above the level.
    EXPECT_NEAR(level.GetNormalized(), 0.12, 1e-9);
    desktop.Click(At(0.6, 1, {-12, 30}));
    // The point holds the interval as x and the button as y: 30 pixels below the top is the second
    // button of interval 2. A click on a button must not select the interval.
    EXPECT_EQ(points, (std::vector<YPoint>{{2, 1}}));
    EXPECT_EQ(bands.selection, YGraphIntervals::kNone);

    // This pixel is in interval 3 but away from the clicked spot, so a change of colour comes from
    // the selection and not from something drawn at the pointer.
    const YColor plain = desktop.GetPixel(At(0.81, 0.31));
    desktop.Click(At(0.9, 0.9));
    EXPECT_EQ(bands.selection, 3);
    EXPECT_NE(desktop.GetPixel(At(0.81, 0.31)), plain);
    bands.deselectOnClick = true;
    desktop.Click(At(0.9, 0.9));
    EXPECT_EQ(bands.selection, YGraphIntervals::kNone);

    desktop.DoubleClick(At(0.25, 0.12));
    EXPECT_EQ(items, std::vector{1});
}

TEST_F(GraphEditor, CursorAndHoverTextTellWhatIsUnderThePointer)
{
    using enum YStdCursor;
    position = 0.7;
    bands.OnGraphRightClick.AddHandler<&GraphEditor::NotePoint>(this);
    Show({&line, &bands});
    const struct {
        const char* what;
        double x, y;
        YStdCursor cursor;
        bool hasText;
    } cases[] = {{"border", 0.4, 0.3, ArrowLeftRight, true}, {"level", 0.25, 0.75, ArrowUpDown, true},
        {"handle", 0.5, 0.5, Link, false}, {"line", 0.7, 0.3, ArrowLeftRight, false},
        {"background", 0.8, 0.5, Arrow, false}};
    for (const auto& [what, x, y, cursor, hasText] : cases) {
        // Parking the pointer in an empty corner removes the previous hover text, so that plain is
        // the pixel without a box.
        desktop.MoveTo(At(0.05, 0.05));
        const YTarget boxEdge = At(x, y, {21, 3});
        const YColor plain = desktop.GetPixel(boxEdge);
        const YTarget place = At(x, y);
        desktop.MoveTo(place);
        EXPECT_EQ(desktop.GetPixel(boxEdge) != plain, hasText) << what;
        YCursor* own = nullptr;
        EXPECT_EQ(desktop.Run([&] { return editor->NonClientHitTest(*place.point, own); }), cursor) << what;
    }

    desktop.RightClick(At(0.8, 0.5));
    EXPECT_EQ(points, std::vector{*At(0.8, 0.5).point});

    // Being static, the string can be set by the formatter without a capture and still exists if
    // the formatter is called after the test body has ended.
    static YString readOut;
    editor->cursorReadOut = true;
    editor->pointFormatter = [](YGraphEditor& graph, double x, double y) {
        return readOut = YGraphEditor::DefaultPointLabel(graph, x, y);
    };
    desktop.MoveTo(At(0.8, 0.3));
    EXPECT_EQ(readOut, "80.0%\n30.0%");
}

TEST_F(GraphEditor, ADragEndsWithItsBorderOrTheCapture)
{
    Show({&bands});
    desktop.Press(At(0.6, 0.9));
    // A border and an interval go together, which keeps one interval more than borders while the
    // drag is still on. The value limits[2] lives on in the fixture and must stay at 0.6.
    bands.borders.pop_back();
    bands.intervals.pop_back();
    desktop.MoveTo(At(0.1, 0.9));
    desktop.Release();

    ExpectLimits({0.2, 0.4, 0.6});
    EXPECT_EQ(bands.selection, YGraphIntervals::kNone) << "the release was no click";

    desktop.Press(At(0.4, 0.9));
    EXPECT_TRUE(bands.IsDragging());
    // Losing the focus takes the mouse capture away, and the drag has to end without any release.
    desktop.FocusOtherProgram();
    EXPECT_FALSE(bands.IsDragging());
}

TEST(ZoomedGraphEditor, BordersAndLinesAreAsEasyToGrab)
{
    YValuePercents limit{0.25, 0, 1};
    YGraphIntervals bands;
    bands.borders = {&limit};
    bands.intervals = {{}, {}};
    double position = 0.75;
    YLineGraphVertical line;
    line.value = &position;
    YDesktopDriver desktop([] { return CreateGalleryStyle(2); });
    desktop.Show([&](YWindow& window) {
        auto& added = window.AddLayout<YLayoutVertical>().Add<YGraphEditor>("graph");
        added.AddGraph(line);
        added.AddGraph(bands);
    });
    const auto& editor = desktop.Find<YGraphEditor>("graph");
    for (const double x : {0.25, 0.75}) {
        // Seven pixels would miss at normal size, where six already do, but the style is scaled by
        // 2 and the grab distance grows with it. The window size is not fixed here, so the checks
        // below use lower bounds.
        const YPoint beside{TruncatePixel(line.xMapping.ToPixel(x)) + 7, editor.GetGraphArea().top + 9};
        desktop.DragBy({editor, beside}, {10, 0});
    }
    EXPECT_GT(limit.GetNormalized(), 0.26);
    EXPECT_GT(position, 0.76);
}

TEST_F(GraphEditor, BarsAreDrawnAndReset)
{
    bars.range = {-1, 1};
    bars.OnChange.AddHandler<&GraphEditor::NoteItem>(this);
    Show({&bars});
    // Bar 1 covers x from 0.25 to 0.5 and grows from zero, which lies at half height. At y = 0.31
    // the value is -0.38, inside a bar reaching down to -0.5.
    const YColor empty = desktop.GetPixel(At(0.31, 0.31));
    desktop.Press(At(0.3, 0.25));
    desktop.MoveTo(At(0.9, 1.1));
    desktop.Release();
    EXPECT_NEAR(heights[1], -0.5, 0.01);
    // The pointer ends above the area, at a value of 1.2, and the bar stops at the end of its
    // range.
    EXPECT_EQ(heights[3], 1);
    EXPECT_NE(desktop.GetPixel(At(0.31, 0.31)), empty);

    desktop.Press(At(0.3, 0.9), MouseButton::Right);
    desktop.MoveTo(At(0.9, 0.9));
    desktop.Release(MouseButton::Right);
    EXPECT_EQ(desktop.GetPixel(At(0.31, 0.31)), empty);
    EXPECT_EQ(heights[3], 0);
    // Bar 2 was jumped over and is not reported. Setting and resetting raise the same event.
    EXPECT_EQ(items, (std::vector{1, 3, 1, 3}));

    for (const MouseButton button : {MouseButton::Left, MouseButton::Right}) {
        heights[1] = 0.5;
        // The press is 4 pixels below the graph area. A drag that starts there must not change a
        // bar, even when the pointer moves onto one.
        desktop.Press(At(0.3, 0, {0, 4}), button); // on the axis
        desktop.MoveTo(At(0.3, 0.25));
        desktop.Release(button);
        EXPECT_EQ(heights[1], 0.5f);
    }
}

TEST_F(GraphEditor, TheLineIsDraggedInAZoomedView)
{
    Show({&line});
    // In a view from 0.4 to 0.8 the line at 0.5 appears at a quarter of the width. Letting go at
    // 0.75 gives 0.4 + 0.75 * 0.4 = 0.7.
    desktop.Run([&] { editor->SetView({{0.4, 0.8}, {}}); });
    desktop.DragTo(At(0.25, 0.5, {5, 0}), At(0.75, 0.5));
    EXPECT_EQ(position, 0.5);
    desktop.DragTo(At(0.25, 0.5, {2, 0}), At(0.75, 0.5));
    EXPECT_NEAR(position, 0.7, 1e-6);
    // 500 pixels would add 0.5 in this view and lead to 1.2; the position stops at 1.
    desktop.DragBy(At(0.75, 0.5), {500, 0});
    EXPECT_EQ(position, 1);
}

TEST_F(GraphEditor, TheWaveformFollowsTheView)
{
    sample.Resize(1, 4000);
    for (int32_t i = 0; i < 4000; ++i) {
        // The first half is silent and the second swings between -0.5 and 0.5. Levels from -1 to 1
        // fill the height, so the wave reaches from 0.25 to 0.75: 0.7 is lit and 0.8 is not.
        sample.GetChannel(0)[i] = i < 2000 ? 0 : i % 2 == 0 ? 0.5f : -0.5f;
    }
    waveform.SetSample(&sample);
    Show({&waveform});
    const auto isLit = [&](double x, double y) { return desktop.GetPixel(At(x, y)).green > 100; };
    EXPECT_FALSE(isLit(0.25, 0.7));
    EXPECT_TRUE(isLit(0.75, 0.7));
    EXPECT_FALSE(isLit(0.75, 0.8));
    desktop.Run([&] { editor->SetView({{0.5, 1}, {0.25, 0.75}}); });
    // In the new view this spot is x = 0.5 + 0.25 * 0.5 = 0.625 and y = 0.25 + 0.9 * 0.5 = 0.7,
    // inside the loud half.
    EXPECT_TRUE(isLit(0.25, 0.9));
}

TEST_F(GraphEditor, BearsRandomInputAtAnySizeAndZoom)
{
    // Three frames are far fewer than the pixels across, so the waveform is also drawn with less
    // than one sample per pixel.
    sample.Resize(2, 3);
    waveform.SetSample(&sample);
    line.overlay = true;
    Show({&line, &bands, &bars, &waveform});
    desktop.Run([&] {
        editor->xAxis.renderer = &frequencies;
        editor->cursorReadOut = true;
        // The fixed seed repeats the same sequence in each run, so a failure can be reproduced.
        std::mt19937 random(19);
        const auto below = [&](int count) { return static_cast<int32_t>(random() % count); };
        for (int i = 0; i < 4000; ++i) {
            if (i % 50 == 0) {
                const double page = std::pow(10, -below(10));
                bands.interactive = below(2);
                // The factor below(3) is 0 in about a third of the cases, so editors without width
                // or height come up often. The page above goes down to 1e-9, less than the
                // smallest one the wheel reaches.
                editor->size = {below(3) * below(150), below(3) * below(100)};
                editor->UpdateGeometryAll();
                editor->SetView({{0.2, 0.2 + page}, {0.5, 0.5 + page}});
            }
            const YPoint point = editor->windowPosition + YPoint{below(200) - 10, below(120) - 10};
            editor->HandleEvent({static_cast<YEventType>(below(static_cast<int>(YEventType::FocusGained))),
                point.x, point.y, static_cast<uint32_t>(below(128)), YKeyCode::Left,
                static_cast<char16_t>(u'0' + below(10)), below(500) - 250});
            if (i % 10 == 0) {
                editor->RepaintNow();
            }
            // One sum is enough, as a single infinite or undefined term makes it non-finite. A
            // failed ASSERT_TRUE returns from the lambda and so ends the loop at the first bad
            // step.
            ASSERT_TRUE(std::isfinite(editor->GetView().x.from + editor->GetView().y.to + position
                + heights[0] + limits[0].GetNormalized() + level.GetNormalized()));
        }
    });
}

} // namespace
