/*
 * Shows each kind of layout in a window of its own, filled with tiles whose texts say what the
 * layout should do with them. MakeWindow creates the window and hands it to one of the fill
 * functions, which adds layouts and tiles; the page then receives ownership. The overlay page has
 * its own window class instead, because it needs a click handler and has to remember its two
 * pages. When a ratio, span or margin changes, the text on its tile has to change with it.
 */
#include "gui/layout/YLayoutCorner.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/layout/YLayoutSwitch.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YStatic.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/presets/XMLTexts.h"

namespace {

// A ratio of 0 keeps a tile at its own size in that direction, while other values are shares of
// the free room. The same constant thus acts differently by layout: kTall in a row means a fixed
// width and the full height.
constexpr YVector2DT<int> kFixed{0, 0};
constexpr YVector2DT<int> kWide{100, 0};
constexpr YVector2DT<int> kTall{0, 100};

// Shows its cell, and lets its window be resized.
class YTile : public YButton {
public:
    YTile(YControl* parent, const YString& text, YVector2DT<int> ratio = {100, 100})
        : YButton(parent, {}, text)
    {
        layoutRatio = ratio;
    }
    YPlasticity GetPlasticity() override { return {true, true}; }
};

// The fill function is a plain function pointer, so it can carry no state; what it needs has to
// come from the window.
std::unique_ptr<YControl> MakeWindow(const char* caption, void (*fill)(YControl& window))
{
    auto window = std::make_unique<YWindow>(YString(), caption);
    window->size = {520, 280};
    fill(*window);
    return window;
}

void FillSides(YControl& window)
{
    auto& top = window.AddLayout<YLayoutTop>();
    top.Add<YTile>("Top", kFixed);
    // The space is set on the tile and not on the layout, so it follows this tile alone.
    YLayoutStack::SetSpaceAfter(top.Add<YTile>("More space after this", kFixed), 24);
    // The only tile in this band with a horizontal share, so it gets all the width that is left.
    top.Add<YTile>("Takes the rest", kWide);

    auto& note = window.AddLayout<YLayoutBottom>().Add<YStaticMultiLine>("note",
        "A text that has the bottom band to itself makes it as high as its lines need, at whatever width the "
        "window is given.");
    note.plastic = true;
    // The narrower the window, the more lines the note needs; this sets a lower limit for the
    // width.
    window.minClientSize.x = 200;

    auto& left = window.AddLayout<YLayoutLeft>();
    left.Add<YTile>("Left", kWide);
    left.Add<YTile>("Takes the rest");

    auto& right = window.AddLayout<YLayoutRight>();
    right.Add<YTile>("Right, 1 share", YVector2DT<int>{100, 1});
    // With 1 + 2 shares, a free height of 240 would be split into 80 and 160.
    right.Add<YTile>("2 shares", YVector2DT<int>{100, 2});

    window.SetClientControl(&window.Add<YTile>("The client control"));
}

void FillClient(YControl& window)
{
    auto& column = window.AddLayout<YLayoutVertical>();
    auto& row = column.Add<YPanel>("row").AddLayout<YLayoutHorizontal>();
    row.Add<YTile>("Fixed", kTall);
    row.Add<YTile>("1 share", YVector2DT<int>{1, 100});
    row.Add<YTile>("3 shares", YVector2DT<int>{3, 100});

    column.Add<YTile>("Left", kFixed);
    // Placement shows because the tile has a fixed width and leaves room beside it in the column.
    column.Add<YTile>("Centre", kFixed).layoutPlacement = YAlignment::Center;
    column.Add<YTile>("Right", kFixed).layoutPlacement = YAlignment::RightCenter;
    column.Add<YTile>("Inside layout borders", kWide).layoutBorder.x = 40;
}

void FillGrid(YControl& window)
{
    auto& grid = window.AddLayout<YLayoutGrid>(4);
    grid.verticalFill = true;
    // Four labels with a tile each make eight cells, which fill the first two rows of the four
    // columns.
    for (const char* label : {"Depth", "Rate", "Feedback", "Mix"}) {
        grid.Add<YStatic>({}, label).layoutRatio = kFixed;
        grid.Add<YTile>("Stretched", kWide);
    }
    // Starts the third row in its first column and reaches down into the fourth row.
    grid.SetVerticalSpan(grid.Add<YTile>("2 rows", kTall), 2);
    // Fills the other three columns of the third row. With its default ratio it also has a
    // vertical share, so the free height goes to this row.
    grid.SetHorizontalSpan(grid.Add<YTile>("3 columns, and the free height"), 3);
    // The first cell of the fourth row is taken by the tile that spans two rows. Without the skip,
    // the next tiles would start one column too early; after it, 2 + 1 columns complete the row.
    grid.SkipCells();
    grid.SetHorizontalSpan(grid.Add<YTile>("2 columns", kWide), 2);
    grid.Add<YTile>("1 column", kWide);
}

void FillCorner(YControl& window)
{
    auto& frame = window.AddLayout<YLayoutCorner>();
    frame.topRow.Add<YTile>("Top");
    frame.leftColumn.Add<YTile>("Left");
    frame.rightColumn.Add<YTile>("Right");
    frame.bottomRow.Add<YTile>("Bottom");
    // A corner tile is a child of the window first and is then handed to the layout. Two of the
    // four corners stay without one.
    frame.SetCorner(YCorner::TopLeft, window.Add<YTile>("Corner"));
    frame.SetCorner(YCorner::BottomRight, window.Add<YTile>("Corner"));
    window.SetClientControl(&window.Add<YTile>("The client control"));
}

void FillBorder(YControl& window)
{
    // Four different values let each margin be told from the others.
    window.AddLayout<YLayoutOccupyBorder>(10, 20, 40, 80);
    window.SetClientControl(&window.Add<YTile>("Inside margins of 10, 20, 40 and 80"));
}

class YOverlayWindow : public YWindow {
public:
    YOverlayWindow()
        : YWindow({}, "Overlay layout")
    {
        AddLayout<YLayoutTop>()
            .Add<YTile>("Turn the page", kFixed)
            .OnClick.AddHandler<&YOverlayWindow::Turn>(this);
        auto& pages = AddLayout<YLayoutSwitch>();
        first = &pages.Add<YTile>("The larger page");
        first->minClientSize = {400, 160};
        second = &pages.Add<YTile>("The smaller page has the same room");
        // The pages share one room, so just one of them may be visible at a time.
        second->visible = false;
    }

private:
    void Turn()
    {
        // The second page takes over the old state of the first before that is flipped: true and
        // false become false and true. In the other order, both would end up with the same state.
        second->SetVisible(first->visible);
        first->SetVisible(!first->visible);
        Invalidate();
    }

    YControl* first;
    YControl* second;
};

// A collapsed panel asks for no height, so the window keeps some room for it.
void FillFromXml(YControl& window)
{
    // The grid has two columns, so its four cells make two rows, each with a text and a button.
    window.LoadFromXml(Parse(R"(
        <window minclientsizex="360" minclientsizey="40">
            <top>
                <panel id="Voices" caption="Voices" captiontype="small" collapsable="1">
                    <grid columns="2">
                        <static text="Interval"/> <button text="A fifth above"/>
                        <static text="Scale"/> <button text="Major"/>
                    </grid>
                </panel>
            </top>
            <top><panel id="Advanced" caption="Advanced" captiontype="small" collapsable="1" collapsed="1"/></top>
            <bottom><button text="OK"/> <button text="Cancel"/></bottom>
        </window>)"));
}

const YGalleryPage sides("layout-sides", [] { return MakeWindow("Side layouts", FillSides); });
const YGalleryPage client("layout-client", [] { return MakeWindow("Client layouts", FillClient); });
const YGalleryPage grid("layout-grid", [] { return MakeWindow("Grid layout", FillGrid); });
const YGalleryPage corner("layout-corner", [] { return MakeWindow("Corner layout", FillCorner); });
const YGalleryPage border("layout-border", [] { return MakeWindow("Occupy-border layout", FillBorder); });
const YGalleryPage overlay("layout-overlay", YGalleryPage::Make<YOverlayWindow>,
    [](YDesktopDriver& desktop) { desktop.Click("Turn the page"); });
const YGalleryPage xml("layout-xml", [] { return MakeWindow("Built from XML", FillFromXml); });

} // namespace
