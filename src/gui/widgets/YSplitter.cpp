/*
 * Lays children out in a grid and lets the user drag the bars between its columns and rows. Each
 * track has a lasting share; a layout collects the children's minimums, lets Distribute turn
 * shares into pixel sizes, and places the children by GetTrackRect. Bars are painted, hit and
 * repainted by rectangles from those same sizes. A drag runs the other way: MoveBar changes sizes,
 * writes them back as shares, and a new layout follows from them. SetGridSize comes before
 * SetCellControl and LoadState, which work on the tracks that exist.
 */
#include "gui/widgets/YSplitter.h"

#include "core/text/NumberText.h"
#include "gfx/YDrawer.h"
#include "gui/help/HelpTexts.h"
#include "gui/layout/YLayout.h"
#include "gui/window/ControlParts.h"
#include "gui/window/XMLAttributes.h"
#include "gui/window/YStyle.h"

namespace {

constexpr double kLargestSize = 1e6;
constexpr double kRoundingError = 1e-6;
// Limits each axis of a grid that is read from XML. SetGridSize itself has no upper limit.
constexpr int32_t kMostDescribedTracks = 256;

// A size that scaling has left a hair below a whole number keeps its last pixel.
int32_t ToPixels(double size) { return static_cast<int32_t>(size + kRoundingError); }

// What is no number counts as 1.
double LimitSize(double size) { return size > 1 ? std::min(size, kLargestSize) : 1; }

// StoreState and LoadState both use these names, such as "columns0" and "row0". With other names,
// sizes in states that were stored before would no longer be found.
YString GetStoredName(YAxis axis, size_t index)
{
    return YString(axis == YAxis::Horizontal ? "columns" : "row")
        + IntegerToString(static_cast<int64_t>(index));
}

} // namespace

YSplitter::YSplitter(YControl* parent, const YString& name, YBackground background)
    : YPanel(parent, name, background)
{
    helpUnit = true;
    if (background == YBackground::None) {
        controlType = YControlType::NoBackground; // an empty one would not paint its bars
    }
}

void YSplitter::SetGridSize(int32_t columnCount, int32_t rowCount)
{
    const YWindowLock lock(*this);
    // Tracks and cells that remain keep their shares and children, and new tracks start with the
    // default share. Negative counts make an empty grid.
    columns.resize(static_cast<size_t>(std::max(0, columnCount)));
    rows.resize(static_cast<size_t>(std::max(0, rowCount)));
    cells.resize(rows.size());
    for (std::vector<YControlWatch>& row : cells) {
        row.resize(columns.size());
    }
    // Both hold track indices, which may point past the end of a smaller grid.
    hotBars = kNoBars;
    barDrag.reset();
    Invalidate();
}

void YSplitter::SetCellControl(int32_t column, int32_t row, YControl* child)
{
    const YWindowLock lock(*this);
    // A negative index becomes a huge unsigned number, so the one comparison below catches it too.
    const auto x = static_cast<size_t>(column), y = static_cast<size_t>(row);
    if (x >= columns.size() || y >= rows.size()) {
        ThrowIndexOutOfRange();
    }
    cells[y][x] = child;
    if (child) {
        child->layoutPlaced = true;
        child->UpdateMinimalSize();
        // The child that was set last decides for its whole column and row. A ratio of 0 counts as
        // 1, so that every share stays positive and Distribute never divides by a total of 0.
        columns[x].share = LimitSize(child->layoutRatio.x);
        rows[y].share = LimitSize(child->layoutRatio.y);
    }
}

// ---- Geometry

int32_t YSplitter::GetBarSize(YAxis axis) const
{
    // The bars between columns stand upright, hence the vertical splitter's metric for the
    // horizontal axis.
    return GetStyle().GetStdMetric(
        axis == YAxis::Horizontal ? YStdMetric::VSplitterSize : YStdMetric::HSplitterSize);
}

int32_t YSplitter::GetBarsLength(YAxis axis)
{
    // There is one bar fewer than tracks. The limit matters for an empty grid, which would
    // otherwise count -1 bars.
    return GetBarSize(axis) * std::max(0, static_cast<int32_t>(GetTracks(axis).size()) - 1);
}

// The last one also takes the fractions of the others.
YRect YSplitter::GetTrackRect(YAxis axis, size_t index)
{
    const std::vector<Track>& tracks = GetTracks(axis);
    YRect rectangle = innerRect;
    // Three tracks of 97.33 and bars of 4 in 300 pixels: the first covers 0 to 96, the second 101
    // to 197, and the last starts at 202 and takes the remaining 98. Across the axis the rectangle
    // keeps the full inner size.
    for (size_t before = 0; before < index; ++before) {
        StartOf(rectangle, axis) += ToPixels(tracks[before].size) + GetBarSize(axis);
    }
    const int32_t rest = std::max(1, LengthOf(rectangle, axis));
    const int32_t length = index + 1 < tracks.size() ? ToPixels(tracks[index].size) : rest;
    EndOf(rectangle, axis) = StartOf(rectangle, axis) + length - 1;
    return rectangle;
}

YRect YSplitter::GetBarRect(YAxis axis, size_t index)
{
    // The bar lies directly behind the track of the same index. Callers ask only for tracks that
    // have a successor, as there is no bar after the last one.
    YRect rectangle = GetTrackRect(axis, index);
    StartOf(rectangle, axis) = EndOf(rectangle, axis) + 1;
    EndOf(rectangle, axis) += GetBarSize(axis);
    return rectangle;
}

YSplitter::Bars YSplitter::HitTest(YPoint point)
{
    Bars bars = kNoBars;
    for (const YAxis axis : kAxes) {
        for (size_t index = 0; index + 1 < GetTracks(axis).size(); ++index) {
            // Tracks that do not fit reach beyond the inner rectangle, and a bar out there must
            // not be hit. Where two bars cross, both axes get an index and one drag moves both.
            if (GetBarRect(axis, index).ClippedTo(innerRect).Contains(point)) {
                Along(bars, axis) = static_cast<int32_t>(index);
            }
        }
    }
    return bars;
}

// ---- Laying out

void YSplitter::UpdateMinimums()
{
    for (const YAxis axis : kAxes) {
        for (Track& track : GetTracks(axis)) {
            // Starts again from 1, so that a minimum can also shrink when a child is replaced or
            // gets smaller.
            track.minimum = 1;
        }
    }
    for (size_t y = 0; y < rows.size(); ++y) {
        for (size_t x = 0; x < columns.size(); ++x) {
            if (const YControlWatch& child = cells[y][x]) {
                // The largest child decides for the whole track: minimal widths of 80 and 120 in
                // one column make a minimum of 121.
                columns[x].minimum = std::max(columns[x].minimum, child->minimalSize.x + 1);
                rows[y].minimum = std::max(rows[y].minimum, child->minimalSize.y + 1);
            }
        }
    }
}

YSize YSplitter::GetMinimalContentSize()
{
    // The children's sizes may have changed since the last layout, so the stored minimums cannot
    // be used as they are.
    UpdateMinimums();
    YSize least;
    for (const YAxis axis : kAxes) {
        Along(least, axis) = GetBarsLength(axis);
        for (const Track& track : GetTracks(axis)) {
            Along(least, axis) += track.minimum;
        }
    }
    return least;
}

YPlasticity YSplitter::GetPlasticity()
{
    YPlasticity plasticity;
    for (const std::vector<YControlWatch>& row : cells) {
        for (const YControlWatch& child : row) {
            if (child && child->visible) {
                // One visible child that can grow along an axis is enough to make the whole
                // splitter grow there.
                plasticity = plasticity | YPlasticity{child->layoutRatio.x > 0, child->layoutRatio.y > 0};
            }
        }
    }
    return plasticity;
}

void YSplitter::UpdateWindowRect()
{
    YPanel::UpdateWindowRect();
    // Distribute compares against the minimums and GetTrackRect reads the sizes that it sets, so
    // this order has to stay.
    UpdateMinimums();
    for (const YAxis axis : kAxes) {
        Distribute(axis);
    }
    for (size_t y = 0; y < rows.size(); ++y) {
        const YRect row = GetTrackRect(YAxis::Vertical, y);
        for (size_t x = 0; x < columns.size(); ++x) {
            if (const YControlWatch& child = cells[y][x]) {
                const YRect column = GetTrackRect(YAxis::Horizontal, x);
                YLayout::PlaceInCell(*child, {column.left, row.top, column.right, row.bottom});
            }
        }
    }
}

// In proportion; then those below their minimum take from the others, first come first, if that is enough.
void YSplitter::Distribute(YAxis axis)
{
    std::vector<Track>& tracks = GetTracks(axis);
    const double room = LengthOf(innerRect, axis) - GetBarsLength(axis);
    double total = 0;
    for (const Track& track : tracks) {
        total += track.share;
    }
    double lack = 0, spare = 0;
    for (Track& track : tracks) {
        // In a window smaller than its bars the room is negative, and each track still gets a size
        // of 1. An empty grid skips the loop and so the division by 0.
        track.size = LimitSize(room * track.share / total);
        (track.size < track.minimum ? lack : spare) += std::abs(track.size - track.minimum);
    }
    // If the spare pixels cannot cover the lack, all tracks keep their proportional sizes, even
    // below their minimums. The tolerance lets an exact match pass despite rounding.
    if (spare + kRoundingError < lack) {
        return;
    }
    for (Track& track : tracks) {
        // Room 300, shares 100 and 200, minimums 150 and 50: the sizes start as 100 and 200, with
        // a lack of 50. The first track gives nothing and rises to 150, the second gives 50 and
        // falls to 150, so the sum stays 300.
        const double given = std::clamp(track.size - track.minimum, 0.0, lack);
        track.size = std::max<double>(track.size - given, track.minimum);
        lack -= given;
    }
}

// ---- The look

void YSplitter::Paint(YDrawer& drawer)
{
    const YVisualState ownState = drawer.GetState();
    const Bars dragged = barDrag ? barDrag->bars : kNoBars;
    for (const YAxis axis : kAxes) {
        for (size_t index = 0; index + 1 < GetTracks(axis).size(); ++index) {
            // The bars are signed with -1 for none, the index is unsigned. cmp_equal compares
            // their true values, so -1 matches no track.
            drawer.SetState(
                {.enabled = ownState.enabled, .hot = std::cmp_equal(index, Along(hotBars, axis))});
            GetStyle().DrawSplitter(*this, drawer, GetBarRect(axis, index), OtherAxis(axis),
                std::cmp_equal(index, Along(dragged, axis)));
        }
    }
    drawer.SetState(ownState);
}

void YSplitter::SetHotBars(Bars bars)
{
    if (bars != hotBars) {
        // The old bars have to lose their highlight and the new ones gain it, so both are
        // repainted.
        RepaintBars(std::exchange(hotBars, bars));
        RepaintBars(bars);
    }
}

void YSplitter::RepaintBars(Bars bars)
{
    for (const YAxis axis : kAxes) {
        if (Along(bars, axis) >= 0) {
            RepaintRect(GetBarRect(axis, static_cast<size_t>(Along(bars, axis))));
        }
    }
}

YStdCursor YSplitter::NonClientHitTest(YPoint point, YCursor*& ownCursor)
{
    // During a drag the cursor stays that of the dragged bars, even where a minimum holds them
    // back and the pointer runs ahead.
    const Bars bars = barDrag ? barDrag->bars : HitTest(point);
    if (bars.x >= 0) {
        return bars.y >= 0 ? YStdCursor::Size : YStdCursor::ArrowLeftRight;
    }
    return bars.y >= 0 ? YStdCursor::ArrowUpDown : YPanel::NonClientHitTest(point, ownCursor);
}

// ---- Input

// Here it also sees the moves that a child takes.
bool YSplitter::PreviewEvent(YControl* child, const YSystemEvent& event)
{
    if (event.type == YEventType::MouseMove && !barDrag) {
        // While a child has captured the mouse, the pointer may cross a bar without lighting it
        // up.
        SetHotBars(captureChild ? kNoBars : HitTest(PointOf(event) - windowPosition));
    }
    return YPanel::PreviewEvent(child, event);
}

bool YSplitter::HandleEvent(const YSystemEvent& event)
{
    const YWindowLock lock(*this);
    const YPoint point = PointOf(event) - windowPosition;
    switch (event.type) {
    case YEventType::LeftDown: StartDrag(point); return true;
    case YEventType::MouseMove:
        if (barDrag) {
            for (const YAxis axis : kAxes) {
                if (const int32_t bar = Along(barDrag->bars, axis); bar >= 0) {
                    // Taking off the grab turns the pointer's position into the place where the
                    // bar should start.
                    MoveBar(axis, static_cast<size_t>(bar), Along(point - barDrag->grab, axis));
                }
            }
            Invalidate();
        }
        return true;
    case YEventType::LeftUp:
    case YEventType::MouseLeave:
    case YEventType::Hidden:
        if (barDrag) {
            // Reads the bars from barDrag, so it must come before the reset.
            RepaintBars(barDrag->bars);
            barDrag.reset();
        }
        SetHotBars(event.type == YEventType::LeftUp ? HitTest(point) : kNoBars);
        // Leaving and hiding end a drag as well, but they are not reported as handled.
        return event.type == YEventType::LeftUp;
    default: return YPanel::HandleEvent(event);
    }
}

void YSplitter::StartDrag(YPoint point)
{
    const Bars bars = HitTest(point);
    if (bars == kNoBars) {
        return;
    }
    barDrag = BarDrag{bars, point};
    for (const YAxis axis : kAxes) {
        if (const int32_t bar = Along(bars, axis); bar >= 0) {
            // Turns the point into a distance within the bar: a press at 99 on a bar that starts
            // at 97 leaves 2, and a pointer at 120 then asks for a start of 118. Without this the
            // bar would jump to the pointer. An axis without a bar keeps the plain point, which is
            // not used.
            Along(barDrag->grab, axis) -= StartOf(GetBarRect(axis, static_cast<size_t>(bar)), axis);
        }
    }
    RepaintBars(bars);
}

// The two neighbours keep their total. A pair that is below its minimums stays as it is.
void YSplitter::MoveBar(YAxis axis, size_t index, int32_t start)
{
    Track& before = GetTracks(axis)[index];
    Track& after = GetTracks(axis)[index + 1];
    const double total = before.size + after.size;
    // Also ensures that the lower limit of the clamp below does not exceed the upper one.
    if (total < before.minimum + after.minimum) {
        return;
    }
    // The distance from the start of the track before the bar is that track's new size. With sizes
    // of 100 and 200, minimums of 50 and a wanted size of 270, the two become 250 and 50.
    const int32_t wanted = start - StartOf(GetTrackRect(axis, index), axis);
    before.size = std::clamp<double>(wanted, before.minimum, total - after.minimum);
    after.size = total - before.size;
    // All tracks take over their sizes, not just the pair. Shares count only in proportion to each
    // other, so pixels in two of them beside older shares would shift every track.
    for (Track& track : GetTracks(axis)) {
        track.share = track.size;
    }
}

// ---- Help

void YSplitter::CollectHelp(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    YControl::CollectHelp(item);
    WriteBuiltInHelp(item, YHelpKind::Splitter);
}

// ---- Description and state

void YSplitter::LoadFromXml(const YXMLItem& item)
{
    YPanel::LoadFromXml(item);
    if (const std::optional<int32_t> hasBackground = FindIntAttribute(item, "background")) {
        // Without the attribute the type that the constructor chose remains.
        SetControlType(*hasBackground != 0 ? YControlType::Control : YControlType::NoBackground);
    }
    const int32_t columnCount =
        std::clamp(FindIntAttribute(item, "columns").value_or(1), 1, kMostDescribedTracks);
    const int32_t rowCount = std::clamp(FindIntAttribute(item, "rows").value_or(1), 1, kMostDescribedTracks);
    SetGridSize(columnCount, rowCount);
    // Children fill the grid row by row: with 3 columns the child of index 4 goes to column 1 of
    // row 1. Surplus children get no cell, and surplus cells stay empty.
    for (int32_t index = 0; index < std::min(children.GetCount(), columnCount * rowCount); ++index) {
        SetCellControl(index % columnCount, index / columnCount, children[index]);
    }
}

bool YSplitter::StoreState(YXMLItem& item)
{
    YPanel::StoreState(item);
    for (const YAxis axis : kAxes) {
        for (size_t index = 0; index < GetTracks(axis).size(); ++index) {
            // Stores shares and not pixels, so the proportions also fit a window of another size.
            item.SetDoubleAttribute(GetStoredName(axis, index), GetTracks(axis)[index].share);
        }
    }
    return true;
}

void YSplitter::LoadState(YXMLItem& item)
{
    const YWindowLock lock(*this);
    YPanel::LoadState(item);
    for (const YAxis axis : kAxes) {
        for (size_t index = 0; index < GetTracks(axis).size(); ++index) {
            if (const YString* size = item.FindAttribute(GetStoredName(axis, index))) {
                // Limited like every other share, since the text may hold anything. Tracks without
                // a stored entry keep their share, and entries beyond the present grid are
                // ignored.
                GetTracks(axis)[index].share = LimitSize(StringToDouble(*size));
            }
        }
    }
}
