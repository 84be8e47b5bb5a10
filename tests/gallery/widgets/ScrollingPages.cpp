/*
 * Makes pages for scroll bars and zoomers, for a splitter with scrollers and viewers in its four
 * cells, and for a viewer that fits its text. The splitter window serves two pages, one at rest
 * under the pointer and one in the middle of a drag. The driver functions find controls by the
 * names given in the constructors, so names and poses must change together.
 */
#include "core/text/NumberText.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YScroller.h"
#include "gui/widgets/YSplitter.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YZoomer.h"
#include "gui/window/ContentLoading.h"
#include "tests/gallery/YGalleryPage.h"

namespace {

class YScrollBarsWindow : public YWindow {
public:
    YScrollBarsWindow()
    {
        SetCaption("Scroll bars and zoomers");
        minClientSize = {460, 60};
        // The order of the layouts counts: the border and the two upright bars take their room
        // first, and the grid gets what is left.
        AddLayout<YLayoutOccupyBorder>(4);
        AddLayout<YLayoutRight>()
            .Add<YZoomer>("Upright", YAxis::Vertical, 0, 1, YZoomButtons{}, 0.1)
            .SetRangeAndView(0, 1, 0.2, 0.4);
        // The range is 0 to 99, so a page of 30 at position 70 covers 70 to 99 and the bar stands
        // at its end.
        AddLayout<YLayoutRight>().Add<YScrollBar>("Standing", YAxis::Vertical, 0, 99, 70, 30);

        YLayout& grid = AddLayout<YLayoutGrid>(2);
        AddBar(grid, "At the start", 0, 30);
        AddBar(grid, "At the end", 70, 30);
        // A page of 1 in a range of 100 values gives the smallest share that a thumb can stand for
        // here.
        AddBar(grid, "Shortest thumb", 50, 1);
        AddBar(grid, "Under the pointer", 35, 30);
        AddBar(grid, "Disabled", 35, 30).SetEnabled(false);
        AddZoomer(grid, "Whole range", 1);
        AddZoomer(grid, "Zoomed in", 0.4);
        AddZoomer(grid, "Smallest view", 0.1);
    }

private:
    // The label has no name, and the bar is named after the title with " bar" added. The page
    // "scroll-bars" uses such a name to place the pointer.
    static YScrollBar& AddBar(YLayout& grid, const char* title, int32_t position, int32_t page)
    {
        grid.Add<YStatic>({}, title);
        return grid.Add<YScrollBar>(YString(title) + " bar", YAxis::Horizontal, 0, 99, position, page);
    }

    // The fraction is the part of the range in view: 1 shows all of it, 0.4 less than half. It is
    // set without notification, as nothing here listens.
    static void AddZoomer(YLayout& grid, const char* title, double fraction)
    {
        grid.Add<YStatic>({}, title);
        grid.Add<YZoomer>({}, YAxis::Horizontal, 0, 1, YZoomButtons{}, 0.1)
            .SetZoomFraction(fraction, YNotify::No);
    }
};

// Builds the markup first and parses it once at the end. The number makes the paragraphs tell
// apart while scrolling; a count of 0 gives empty markup.
YContentRef CreateText(int32_t paragraphCount)
{
    YString markup;
    for (int32_t number = 1; number <= paragraphCount; ++number) {
        markup = markup + "<p><b>Voice " + IntegerToString(number)
            + "</b> follows the pitch of the input at a fixed interval, and keeps the character of the "
              "singer while the formants stay where they are.</p>";
    }
    YContentRef content = YContentRef::Create();
    SetDORU(content.MakeWritable(), markup);
    return content;
}

class YSplitterWindow : public YWindow {
public:
    YSplitterWindow()
    {
        SetCaption("Splitter and scrollers");
        minClientSize = {600, 340};
        auto& splitter = Add<YSplitter>("Splitter");
        SetClientControl(&splitter);
        splitter.SetGridSize(2, 2);
        // 64 buttons in 8 columns make 8 rows, and this scroller may scroll both ways. The other
        // one has 24 buttons in 2 columns, so 12 rows, and scrolls only vertically.
        splitter.SetCellControl(0, 0, &AddButtons(splitter, {.horizontal = true, .vertical = true}, 8, 64));
        splitter.SetCellControl(1, 0, &splitter.Add<YViewer>("Long", CreateText(6), YViewerSize::Small));
        splitter.SetCellControl(0, 1, &AddButtons(splitter, {.vertical = true}, 2, 24));
        splitter.SetCellControl(1, 1, &splitter.Add<YViewer>("Short", CreateText(1), YViewerSize::Small));
    }

private:
    // The buttons go into the scroller's container, the part that moves, and not into the scroller
    // itself. The scroller is a child of the splitter before SetCellControl assigns it to a cell.
    static YScroller& AddButtons(YSplitter& splitter, YScrollBars bars, int32_t columns, int32_t count)
    {
        auto& scroller = splitter.Add<YScroller>(YString(), bars, YControlType::Panel);
        YLayout& grid = scroller.container.AddLayout<YLayoutGrid>(columns);
        for (int32_t number = 1; number <= count; ++number) {
            grid.Add<YButton>({}, "Bank " + IntegerToString(number));
        }
        return scroller;
    }
};

// The name is the title from the constructor with the " bar" that AddBar appends.
const YGalleryPage scrollBars("scroll-bars", YGalleryPage::Make<YScrollBarsWindow>,
    [](YDesktopDriver& desktop) { desktop.MoveTo("Under the pointer bar"); });

const YGalleryPage splitter("splitter", YGalleryPage::Make<YSplitterWindow>,
    [](YDesktopDriver& desktop) { desktop.MoveTo("Splitter"); });

// The wheel turns first, while no button is down. The press is not followed by a release, so the
// picture shows the splitter while it is still being dragged.
const YGalleryPage dragged(
    "splitter-dragged", YGalleryPage::Make<YSplitterWindow>, [](YDesktopDriver& desktop) {
        desktop.TurnWheel("Long", -3);
        desktop.Press("Splitter");
        desktop.MoveBy({-60, 30});
    });

// This window needs no class of its own: the lambda builds it and passes its ownership to the
// caller.
const YGalleryPage viewer("viewer", [] {
    auto window = std::make_unique<YWindow>();
    window->SetCaption("A viewer that fits its text");
    window->SetClientControl(&window->Add<YViewer>("Viewer", CreateText(4), YViewerSize::FitsText));
    return window;
});

} // namespace
