/*
 * Checks how layouts divide a panel of 200 x 100 and how much room they ask for. Many tests
 * describe controls as XML elements, from which Panel builds a tree; Check then arranges it and
 * compares the children's rectangles and the client area that is left. Other tests add layouts and
 * controls in code, often to change them between two passes. Layouts work one after another in
 * what the earlier ones left, so their order decides the result.
 */
#include "gui/layout/YLayoutCorner.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/layout/YLayoutSwitch.h"
#include "tests/AllocationCounter.h"
#include "tests/gui/layout/LayoutTests.h"

// The plain style keeps 4 pixels between neighbours, and a control has a frame of 2.

namespace {

using Layouts = WithPlainStyle;

// The layouts add this to the style's 4 pixels, so neighbours touch.
const std::string kNoSpace = Number("layoutspace", -4);
const std::string kHidden = Number("visible", 0);
const std::string kCollapsed = R"( caption="Caption" sizey="50" collapsed="1" )";
const YRect kNothing;

// Rectangles are left, top, right and bottom with the last pixel included: the whole panel is {0,
// 0, 199, 99}, and a right edge one below the left means no width. The places follow the order of
// the panel's children.
struct Arrangement {
    const char* what;
    std::string elements;
    std::vector<YRect> places;
    YRect rest;
};

void Check(const std::vector<Arrangement>& cases)
{
    for (const Arrangement& item : cases) {
        Panel panel(item.elements);
        EXPECT_EQ(panel.Arrange(), item.places) << item.what;
        EXPECT_EQ(panel.clientRect, item.rest) << item.what;
    }
}

std::string Target(const std::string& name) { return " target=\"" + name + "\" "; }

// Covers 1200 pixels in whatever shape, as wrapped text does.
class Wrapped : public YControl {
public:
    Wrapped(YControl* parent, const YString& name)
        : YControl(parent, name)
    {
        plastic = true;
        layoutRatio = {0, 0};
    }
    // Divides the area by the given extent: 60 pixels one way need 20 the other, whichever axis is
    // asked for. The lower bound of 1 avoids a division by zero when there is no room.
    int32_t ComputePlasticSize(YAxis, int32_t extent) override { return 1200 / std::max(extent, 1); }
};

class Box : public YControl {
public:
    Box(YControl* parent, const YString& name, YSize boxSize = {10, 10})
        : YControl(parent, name)
    {
        size = boxSize;
        layoutRatio = {0, 0};
    }
};

class Growing : public YControl {
public:
    using YControl::YControl;
    YPlasticity GetPlasticity() override { return {true, true}; }
};

} // namespace

TEST_F(Layouts, SideLayoutsCutABandAndLeaveTheRest)
{
    // A lower control is centred in a top band: 20 within 24 starts at 2, and the rest begins at
    // 24 + 4 = 28. A control's own space is added to the style's, 30 + 4 + 10 = 44. In the left
    // band a space of -3px leaves 1 and the border of 2 counts on both sides, so the rest begins
    // at 30 + 2 * 2 + 1 = 35. The border of a client control shrinks the control but not the rest.
    Check({
        {"top", Element("top", "", Fixed(30, 20) + Fixed(40, 24)), {{0, 2, 29, 21}, {34, 0, 73, 23}},
            {0, 28, 199, 99}},
        {"right", Element("right", "", Fixed(30, 20) + Fixed(40, 24)),
            {{160, 0, 189, 19}, {160, 24, 199, 47}}, {0, 0, 155, 99}},
        {"bottom, with more space after one",
            Element("bottom", "", Fixed(30, 20, Number("space", 10)) + Wide(10)),
            {{0, 80, 29, 99}, {44, 85, 199, 94}}, {0, 0, 199, 75}},
        {"left, with its own space and borders",
            Element("left", R"(layoutspace="-3px" deflayoutborderx="2")", Fixed(30, 20) + Fixed(10, 10)),
            {{2, 0, 31, 19}, {2, 21, 11, 30}}, {35, 0, 199, 99}},
        {"hidden controls take no room", Element("top", "", Fixed(30, 20, kHidden)), {{0, 0, 29, 19}},
            {0, 0, 199, 99}},
        {"each works in what the earlier left",
            Element("left", "", Fixed(30, 20)) + Element("top", "", Wide(10))
                + Stretched(R"(clientlayout="1" layoutborderx="1")"),
            {{0, 0, 29, 19}, {34, 0, 199, 9}, {35, 14, 198, 99}}, {34, 14, 199, 99}},
    });
}

TEST_F(Layouts, ClientLayoutsShareTheFreeRoomByRatios)
{
    const auto ratioX = [](int64_t ratio) { return Stretched(Number("layoutratiox", ratio)); };
    const auto placed = [](const std::string& where) { return "layoutplacement=\"" + where + "\""; };
    // Ratios divide what fixed sizes and spaces leave, and the last control takes the remainder:
    // 100 / 3 = 33, then 67. Ratios that add up to 0 cannot be divided by, so both widths become
    // 0. The sum of the huge ones exceeds 32 bits, yet each must get (200 - 4) / 2 = 98. Once 250
    // pixels are used, the free room counts as 0 and not as negative.
    Check({
        {"the last takes the rest",
            Element("vertical", kNoSpace,
                Stretched(Number("layoutratioy", 1)) + Stretched(Number("layoutratioy", 2))),
            {{0, 0, 199, 32}, {0, 33, 199, 99}}, kNothing},
        {"collapsing frees room in a column", Element("vertical", "", Stretched(kCollapsed) + Stretched()),
            {{0, 0, 199, 19}, {0, 24, 199, 99}}, kNothing},
        {"but not in a row", Element("horizontal", "", Stretched(kCollapsed) + Stretched()),
            {{0, 0, 97, 19}, {102, 0, 199, 99}}, kNothing},
        {"ratios that cancel out", Element("horizontal", "", ratioX(1) + ratioX(-1)),
            {{0, 0, -1, 99}, {4, 0, 3, 99}}, kNothing},
        {"huge ratios", Element("horizontal", "", ratioX(2000000000) + ratioX(2000000000)),
            {{0, 0, 97, 99}, {102, 0, 199, 99}}, kNothing},
        {"no free room", Element("horizontal", "", Fixed(250, 100) + Stretched()),
            {{0, 0, 249, 99}, {254, 0, 253, 99}}, kNothing},
        {"placements",
            Element("vertical", "",
                Fixed(10, 10, placed("right,center")) + Fixed(10, 10, placed("center,center"))
                    + Fixed(10, 10, placed("left,bottom") + Number("layoutbordery", 3))),
            {{189, 0, 198, 9}, {95, 14, 104, 23}, {0, 24, 9, 33}}, kNothing},
        {"empty", Element("vertical", "", ""), {}, kNothing},
    });
}

TEST_F(Layouts, ACollapsedControlExpandsToItsOldHeight)
{
    Panel panel(Element("vertical", "", Wide(50, R"(caption="Caption" collapsed="1")")));
    EXPECT_EQ(panel.Arrange()[0], (YRect{0, 0, 199, 19}));
    panel.children[0]->SetCollapsed(false);
    EXPECT_EQ(panel.Arrange()[0], (YRect{0, 0, 199, 49}));
}

TEST_F(Layouts, GridsAlignColumnsAndRows)
{
    const auto grid = [](int columns, const std::string& attributes, const std::string& inside) {
        return Element("grid", Number("columns", columns) + attributes, inside);
    };
    const std::string small = Fixed(20, 10);
    // A span ignores the spaces between its columns: 70 / 3 is 23 with 1 over, so they become 24,
    // 23 and 23 wide and start at 0, 28 and 55. With vertical fill, two rows share 100 - 20 - 2 *
    // 4 = 72. A vertical span does not reserve the cell below it, which is why a hidden 2 x 2
    // control stands there. In groups of two, the third column is 20 wide like the first, and the
    // others get (200 - 40 - 3 * 4) / 2 = 74 each.
    Check({
        {"a ratio takes the free width",
            grid(3, Number("layoutspace", 1), Fixed(50, 20) + Fixed(30, 10) + Wide(10)),
            {{0, 0, 49, 19}, {55, 5, 84, 14}, {90, 5, 199, 14}}, {0, 25, 199, 99}},
        {"vertical fill", grid(1, Number("verticalfill", 1), Stretched() + Stretched() + Fixed(10, 20)),
            {{0, 0, 199, 35}, {0, 40, 199, 75}, {0, 80, 9, 99}}, {0, 104, 199, 99}},
        {"a span widens its columns, the first by the remainder",
            grid(3, "", small + small + small + Fixed(70, 10, Number("hspan", 3))),
            {{0, 0, 19, 9}, {28, 0, 47, 9}, {55, 0, 74, 9}, {0, 14, 69, 23}}, {0, 28, 199, 99}},
        {"a span skips its cells, and an empty column stretches",
            grid(3, "", Wide(10, Number("hspan", 2)) + small + Fixed(30, 10)),
            {{0, 0, 175, 9}, {180, 0, 199, 9}, {0, 14, 29, 23}}, {0, 28, 199, 99}},
        {"a tall control covers rows and has no say in their heights",
            grid(2, "",
                Stretched(R"(sizex="20" sizey="90" layoutratiox="0" vspan="2")") + Fixed(30, 10)
                    + Fixed(2, 2, kHidden) + Fixed(30, 16)),
            {{0, 0, 19, 29}, {24, 0, 53, 9}, {0, 21, 1, 22}, {24, 14, 53, 29}}, {0, 34, 199, 99}},
        {"a hidden row takes not even a space", grid(1, "", small + Fixed(20, 10, kHidden) + small),
            {{0, 0, 19, 9}, {0, 0, 19, 9}, {0, 14, 19, 23}}, {0, 28, 199, 99}},
        {"a hidden control keeps its column wide", grid(2, "", Fixed(50, 10, kHidden) + small),
            {{0, 0, 49, 9}, {54, 0, 73, 9}}, {0, 14, 199, 99}},
        {"groups of columns are alike",
            grid(4, Number("columnspancount", 2), small + Wide(10) + Wide(10) + Wide(10)),
            {{0, 0, 19, 9}, {24, 0, 97, 9}, {102, 0, 121, 9}, {126, 0, 199, 9}}, {0, 14, 199, 99}},
        {"far too many columns",
            grid(1000, kNoSpace + Number("rows", -3), Wide(10, R"(hspan="1000" vspan="-5")") + small),
            {{0, 0, 199, 9}, {0, 10, 19, 19}}, {0, 20, 199, 99}},
        {"no columns, far too many rows",
            grid(0, Number("rows", 2000000000), Fixed(20, 10, Number("hspan", 0)) + small),
            {{0, 0, 19, 9}, {0, 14, 19, 23}}, {0, 28, 199, 99}},
        {"empty", grid(2, Number("rows", 2), ""), {}, {0, 0, 199, 99}},
    });
}

TEST_F(Layouts, AGridGoesOnBehindItsLastControlWhenARowIsDeleted)
{
    Panel panel;
    auto& grid = panel.AddLayout<YLayoutGrid>(2);
    Box& first = grid.Add<Box>("first");
    // Leaves the second cell of the first row empty, so that deleting the first control later
    // empties the whole row.
    grid.SkipCells();
    grid.Add<Box>("second");
    grid.Add<Box>("third");
    delete &grid.Add<Box>("alone in the last row");
    delete &first;
    // With the first and the last row gone, second and third form the top row, and the next free
    // cell is the start of the row below.
    grid.Add<Box>("fourth");
    EXPECT_EQ(panel.Arrange(), (std::vector<YRect>{{0, 0, 9, 9}, {14, 0, 23, 9}, {0, 14, 9, 23}}));

    // Third stood in the second column and falls out of the grid, but remains a child of the
    // panel. Fifth therefore has index 3 and follows second and fourth at 2 * (10 + 4) = 28.
    grid.SetColumnCount(1);
    EXPECT_EQ(panel.children[1]->placingLayout, nullptr);
    grid.Add<Box>("fifth");
    EXPECT_EQ(panel.Arrange()[3], (YRect{0, 28, 9, 37}));

    grid.SetRowCount(1);
    // With one row, only second is left in the grid. Deleting fourth, which has lost its cell,
    // must not disturb the position where sixth goes, the next row at 14.
    delete panel.children[2];
    grid.Add<Box>("sixth");
    EXPECT_EQ(panel.Arrange()[3], (YRect{0, 14, 9, 23}));
}

TEST_F(Layouts, CornerLayoutsFrameTheRectangle)
{
    const auto tall = [](const std::string& side) {
        return Stretched(R"(sizex="16" layoutratiox="0")" + Target(side));
    };
    const auto corner = [](const std::string& name) { return Fixed(10, 10, Target(name)); };
    // The bands here are 4 thicker than their controls of 16, so the right one begins at 180 and
    // the rest ends 4 before it, at 175. The corners are 20 x 20 and centre their control, 5 + 10
    // + 5. Target names match in any case, as Bottom shows.
    Check({
        {"scroll bars", Element("corner", "", Wide(16, Target("Bottom")) + tall("right")),
            {{0, 82, 179, 97}, {180, 0, 195, 79}}, {0, 0, 175, 75}},
        {"bands keep a space from the corners",
            Element("corner", "",
                Wide(16, Target("top")) + tall("left") + Wide(16, Target("bottom")) + tall("right")
                    + corner("corner0") + corner("corner1") + corner("corner2") + corner("corner3")),
            {{24, 2, 175, 17}, {0, 24, 15, 75}, {24, 82, 175, 97}, {180, 24, 195, 75}, {5, 5, 14, 14},
                {185, 5, 194, 14}, {5, 85, 14, 94}, {185, 85, 194, 94}},
            {24, 24, 175, 75}},
        {"empty", Element("corner", "", ""), {}, {0, 0, 199, 99}},
    });
}

TEST_F(Layouts, OverlaysShowTheFirstVisiblePageAndBordersTakeMargins)
{
    // Pages behind the first visible one get an empty place. A right margin of 500 would put the
    // right edge before the left one, so it stops at 5.
    Check({
        {"the second page", Element("overlay", "", Fixed(5, 5, kHidden) + Stretched() + Stretched()),
            {{0, 0, 4, 4}, {0, 0, 199, 99}, kNothing}, kNothing},
        {"a page that keeps its size", Element("overlay", "", Fixed(30, 20)), {{0, 0, 29, 19}},
            {33, 23, 199, 99}},
        {"the bottom margin is the top one", Element("occupyborder", R"(x1="5" y1="3" x2="7" y2="9")", ""),
            {}, {5, 3, 192, 96}},
        {"a margin wider than the room", Element("occupyborder", R"(x1="5" x2="500")", ""), {},
            {5, 0, 5, 99}},
    });
}

TEST_F(Layouts, MinimalSizesAddUp)
{
    const std::string client = Stretched(R"(clientlayout="1" minclientsizex="46" minclientsizey="6")");
    const auto share = [](int ratio) {
        return Stretched(Number("minclientsizex", 26) + Number("layoutratiox", ratio));
    };
    const std::string bar = Element("top", "", Fixed(30, 20) + Fixed(40, 24));
    // The neediest share decides: with its frame, the control of ratio 1 needs 30, so 1 + 3 shares
    // need 4 * 30 + 4 = 124. A grid ignores hidden controls here, although they widen their column
    // when it is arranged. An overlay counts its hidden pages too, taking 40 from one and 50 from
    // the other.
    const struct {
        const char* what;
        std::string elements;
        YSize size;
    } cases[] = {
        {"the space after a band goes when nothing follows", bar, {74, 24}},
        {"and stays before a client control", bar + client, {74, 38}},
        {"opposite bands keep one space between them", bar + Element("bottom", "", Fixed(40, 10)), {74, 38}},
        {"side by side as well", Element("right", "", Fixed(30, 20)) + Element("left", "", Fixed(40, 10)),
            {74, 20}},
        {"a later band covers part of an earlier one's length",
            Element("left", "", Fixed(30, 60)) + Element("bottom", "", Fixed(40, 10)), {74, 60}},
        {"hidden", Element("top", "", Fixed(30, 20, kHidden)), {0, 0}},
        {"the smallest share must suffice", Element("horizontal", "", share(1) + share(3)), {124, 8}},
        {"a collapsed control needs no height",
            Element("vertical", "", Stretched(kCollapsed) + Fixed(10, 10)), {14, 14}},
        {"shares of a grid", Element("grid", Number("columns", 2), share(1) + share(3)), {124, 4}},
        {"a grid leaves hidden controls out",
            Element("grid", Number("columns", 2), Fixed(50, 50, kHidden) + Fixed(20, 10) + Fixed(10, 16)),
            {34, 30}},
        {"a span over a column with a ratio",
            Element(
                "grid", Number("columns", 2), Fixed(20, 10) + share(1) + Fixed(90, 10, Number("hspan", 2))),
            {94, 24}},
        {"the largest page, hidden or not", Element("overlay", "", Fixed(30, 50, kHidden) + Fixed(40, 20)),
            {40, 50}},
        {"margins", Element("occupyborder", R"(x1="5" y1="3" x2="7")", "") + client, {62, 16}},
        {"a frame",
            Element("corner", "",
                Fixed(60, 16, Target("bottom")) + Fixed(16, 30, Target("right"))
                    + Fixed(9, 9, Target("corner3"))),
            {84, 54}},
    };
    for (const auto& item : cases) {
        Panel panel(item.elements);
        panel.UpdateMinimalSize();
        EXPECT_EQ(panel.minimalSize, item.size) << item.what;
    }
}

TEST_F(Layouts, PlasticControlsGetTheExtentThatTheOtherAsksFor)
{
    {
        Panel panel;
        // The frame comes off before the text is measured and is added afterwards: 200 - 4 = 196
        // wide asks for 1200 / 196 = 6, which makes 10 in all.
        panel.AddLayout<YLayoutTop>().Add<Wrapped>("text");
        EXPECT_EQ(panel.Arrange()[0].GetHeight(), 1200 / 196 + 4) << "alone in a band";
        panel.minClientSize.x = 64;
        panel.UpdateMinimalSize();
        EXPECT_EQ(panel.minimalSize.y, 1200 / 60 + 4) << "at the smallest width";
    }
    {
        Panel panel;
        auto& column = panel.AddLayout<YLayoutVertical>();
        // The border counts on both sides and leaves 200 - 76 = 124, or 120 inside the frame. That
        // asks for 1200 / 120 + 4 = 14, so the next control starts at 18.
        column.Add<Wrapped>("text").layoutBorder.x = 38;
        column.Add<YControl>("below");
        EXPECT_EQ(panel.Arrange(), (std::vector<YRect>{{38, 0, 161, 13}, {0, 18, 199, 99}}));
    }
    {
        Panel panel;
        Wrapped& text = panel.AddLayout<YLayoutVertical>().Add<Wrapped>("text");
        text.layoutRatio.y = 1;
        text.minClientSize.x = 60;
        panel.UpdateMinimalSize();
        EXPECT_EQ(panel.minimalSize.y, 1200 / 60 + 4) << "stretched, it still needs room for all lines";
    }
    {
        Panel panel;
        // Extents pass both ways. The neighbour makes the first row 24 high, 20 inside the frame,
        // so the first text asks for a width of 1200 / 20 + 4 = 64. That column width, 60 inside
        // the frame, in turn makes the text below 24 high.
        auto& grid = panel.AddLayout<YLayoutGrid>(2);
        grid.Add<Wrapped>("as high as its neighbour");
        grid.Add<Box>("neighbour", YSize{10, 24});
        grid.Add<Wrapped>("as wide as its column");
        EXPECT_EQ(panel.Arrange(), (std::vector<YRect>{{0, 0, 63, 23}, {68, 0, 77, 23}, {0, 28, 63, 51}}));
    }
}

TEST_F(Layouts, AControlGrowsWhereItsLayoutStretchesSomethingThatCan)
{
    const auto plasticityOf = [](const auto& addLayout, YVector2DT<int> ratio = {1, 1}) {
        Panel panel;
        YLayout& layout = addLayout(panel);
        layout.Add<YControl>("rigid");
        layout.Add<Growing>("growing").layoutRatio = ratio;
        const YPlasticity plasticity = panel.GetPlasticity();
        return std::string(plasticity.horizontal ? "x" : "") + (plasticity.vertical ? "y" : "");
    };
    const auto column = [](Panel& panel) -> YLayout& { return panel.AddLayout<YLayoutVertical>(); };
    const auto filledGrid = [](Panel& panel) -> YLayout& {
        auto& grid = panel.AddLayout<YLayoutGrid>();
        grid.verticalFill = true;
        return grid;
    };
    // Growing is always willing on both axes, so a missing letter is the layout's doing. A column
    // goes by the ratios, a grid grows vertically only when it fills, and a top or left band only
    // along its length. A page of a switch grows even with ratios of 0.
    EXPECT_EQ(plasticityOf(column), "xy");
    EXPECT_EQ(plasticityOf(column, {0, 1}), "y");
    EXPECT_EQ(plasticityOf(filledGrid), "xy");
    EXPECT_EQ(plasticityOf([](Panel& p) -> YLayout& { return p.AddLayout<YLayoutGrid>(); }), "x");
    EXPECT_EQ(plasticityOf([](Panel& p) -> YLayout& { return p.AddLayout<YLayoutTop>(); }), "x");
    EXPECT_EQ(plasticityOf([](Panel& p) -> YLayout& { return p.AddLayout<YLayoutLeft>(); }), "y");
    EXPECT_EQ(plasticityOf([](Panel& p) -> YLayout& { return p.AddLayout<YLayoutSwitch>(); }, {0, 0}), "xy");
    EXPECT_EQ(plasticityOf([](Panel& p) -> YLayout& { return p.AddLayout<YLayoutCorner>().topRow; }), "xy");
}

TEST_F(Layouts, AControlStandsInOneLayoutAndEitherMayGoFirst)
{
    Panel panel;
    auto& top = panel.AddLayout<YLayoutTop>();
    auto& frame = panel.AddLayout<YLayoutCorner>();
    Box& moved = top.Add<Box>("moved");
    frame.SetCorner(YCorner::TopLeft, moved);
    // Placing the control in the corner has taken it out of the top band, which therefore no
    // longer finds it.
    EXPECT_EQ(MessageOf([&] { top.RemoveControl(moved); }), "Index out of range.");

    Box& successor = panel.Add<Box>("successor");
    frame.SetCorner(YCorner::TopLeft, successor);
    EXPECT_FALSE(moved.layoutPlaced);
    delete &successor;
    Box& inBand = frame.leftColumn.Add<Box>("in a band");
    EXPECT_EQ(panel.Arrange()[1], (YRect{0, 0, 9, 9})) << "no space is kept from the deleted corner";

    // Now the layouts go first. The controls survive them as children of the panel, but must not
    // keep a pointer to a deleted layout.
    panel.DeleteLayouts();
    EXPECT_FALSE(inBand.layoutPlaced);
    EXPECT_EQ(inBand.placingLayout, nullptr);
}

TEST_F(Layouts, ALayoutMovedToTheFrontTakesItsShareFirst)
{
    Panel panel;
    panel.AddLayout<YLayoutVertical>().Add<YControl>("main");
    panel.AddLayout<YLayoutRight>().Add<Box>("column");
    // An index below 0 counts as 0. From the front, the right band takes its 10 + 4 pixels before
    // the vertical layout, which would otherwise use up all the room, gets the remaining 186.
    panel.MoveLastLayoutTo(-5);
    EXPECT_EQ(panel.Arrange(), (std::vector<YRect>{{0, 0, 185, 99}, {190, 0, 199, 9}}));
}

TEST_F(Layouts, PassesAllocateNothing)
{
    const std::string pair = Fixed(10, 10) + Wide(10);
    Panel panel(Element("occupyborder", "", "") + Element("corner", "", Fixed(9, 9, Target("left")))
        + Element("top", "", pair) + Element("grid", Number("columns", 2), pair + pair)
        + Element("overlay", "", pair) + Element("vertical", "", pair));
    // Counting starts once the panel is built, and the test runs no pass beforehand, so even the
    // first one has to do without allocating.
    const AllocationCounter allocations;
    panel.UpdateMinimalSize();
    panel.ArrangeClientArea();
    EXPECT_EQ(allocations.GetCount(), 0);
}
