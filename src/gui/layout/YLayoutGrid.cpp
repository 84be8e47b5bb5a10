/*
 * Lays controls out in a table that is filled cell by cell, row after row, by a cursor that
 * PlaceControl and SkipCells advance. Arrange and ComputeSize both measure rows first, then
 * columns, and then the rows whose height hangs on the column widths, because a plastic control
 * trades one extent for the other. Heights and ratios of the rows are kept in the rows and
 * measured afresh by each pass, while the columns live in a local array during one pass. Changes
 * to the table must leave the cursor no further than the row after the last.
 */
#include "gui/layout/YLayoutGrid.h"

#include "gui/window/XMLAttributes.h"

// Arranging and computing the size look alike, but treat hidden, plastic and stretched controls differently.

namespace {

constexpr int32_t kMostRowsAhead = INT16_MAX; // as many as a span can cover
constexpr int32_t kFillerRatio = 100;

// Unlike the current-size computer it does not tell plastic controls apart.
YSize GetOuterSize(const YControl& control)
{
    return control.GetEffectiveSize() + control.layoutBorder + control.layoutBorder;
}

void Raise(int32_t& value, int32_t atLeast) { value = std::max(value, atLeast); }

int64_t SumOfRatios(const auto& lines)
{
    int64_t sum = 0;
    for (const auto& line : lines) {
        sum += line.ratio;
    }
    return sum;
}

} // namespace

YLayoutGrid::YLayoutGrid(YControl& owner, int32_t columnCount, int32_t rowCount)
    : YLayout(owner)
{
    SetColumnCount(columnCount);
    SetRowCount(rowCount);
}

void YLayoutGrid::PlaceControl(YControl& control)
{
    AddControl(control);
    // The cell is taken after AddControl, which may remove the control from this very grid and so
    // erase a row and move the cursor.
    TakeNextCell() = {&control};
}

void YLayoutGrid::SkipCells(int32_t count)
{
    for (; count > 0; --count) {
        TakeNextCell();
    }
}

void YLayoutGrid::SetHorizontalSpan(YControl& control, int32_t span, YCoveredCells covered)
{
    if (const std::optional<CellIndex> index = FindCell(control)) {
        // In a grid of 4 columns a control in column 2 gets a span of 5 cut to 2, and one cell is
        // skipped. The skip happens at the cursor, so it fits only right after the control was
        // placed.
        span = std::clamp(span, 1, columnCount - index->column);
        GetCell(*index).columns = static_cast<int16_t>(span);
        SkipCells(covered == YCoveredCells::Skip ? span - 1 : 0);
    }
}

void YLayoutGrid::SetVerticalSpan(YControl& control, int32_t span)
{
    if (const std::optional<CellIndex> index = FindCell(control)) {
        // Not cut to the present rows, as more may follow; GetRowSpan cuts it when it is used.
        GetCell(*index).rows = static_cast<int16_t>(std::clamp(span, 1, kMostRowsAhead));
    }
}

void YLayoutGrid::RemoveControl(YControl& control)
{
    YLayout::RemoveControl(control);
    const std::optional<CellIndex> index = FindCell(control);
    if (!index) {
        return;
    }
    GetCell(*index) = {};
    if (std::ranges::none_of(rows[index->row].cells, &Cell::control)) {
        rows.erase(rows.begin() + index->row);
        // Keeps the cursor at its cell when a row above it goes: {2, 1} becomes {1, 1}. If its own
        // row goes, it starts at column 0 of the row that moves up.
        if (index->row < next.row) {
            --next.row;
        } else {
            next.column = 0;
        }
    }
}

void YLayoutGrid::SetColumnCount(int32_t count)
{
    columnCount = std::clamp(count, 1, kMostColumns);
    for (Row& row : rows) {
        // Rows have cells beyond the column count, which must be empty in case it grows again. The
        // cell is emptied first and the base method called, because the grid's own RemoveControl
        // could erase a row during this loop.
        for (Cell& cell : std::span(row.cells).subspan(columnCount)) {
            if (YControl* control = std::exchange(cell, {}).control) {
                YLayout::RemoveControl(*control);
            }
        }
    }
    if (next.column >= columnCount) {
        next = {next.row + 1, 0};
    }
}

void YLayoutGrid::SetRowCount(int32_t count)
{
    rows.resize(std::clamp(count, 0, kMostRowsAhead));
    // TakeNextCell appends a row only when the cursor is exactly at the end, so it must not be
    // left further out.
    if (next.row >= GetRowCount()) {
        next = {GetRowCount(), 0};
    }
}

void YLayoutGrid::LoadFromXml(const YXMLItem& item)
{
    YLayout::LoadFromXml(item);
    SetColumnCount(FindIntAttribute(item, "columns").value_or(columnCount));
    SetRowCount(FindIntAttribute(item, "rows").value_or(GetRowCount()));
    ReadAttribute(item, "verticalfill", verticalFill);
    ReadAttribute(item, "columnspancount", columnSpanCount);
}

void YLayoutGrid::LoadControlAttributes(YControl& control, const YXMLItem& item)
{
    if (const auto span = FindIntAttribute(item, "hspan")) {
        SetHorizontalSpan(control, *span);
    }
    if (const auto span = FindIntAttribute(item, "vspan")) {
        SetVerticalSpan(control, *span);
    }
}

YRect YLayoutGrid::Arrange(const YRect& rect)
{
    std::array<Column, kMostColumns> storage{};
    const Columns columns = std::span(storage).first(columnCount);
    MeasureRows(GetOuterSize);
    // Has to come before the columns are measured, since plastic controls take their width from
    // the row height. Without verticalFill the rows keep their measured heights.
    if (verticalFill) {
        ShareFreeHeight(rect.GetHeight());
    }
    MeasureArrangedColumns(columns);
    AlignColumnGroups(columns);
    ShareFreeWidth(columns, rect.GetWidth());
    MeasurePlasticRows(columns);
    return {rect.left, PlaceRows(columns, {rect.left, rect.top}), rect.right, rect.bottom};
}

void YLayoutGrid::ComputeSize(YLayoutRoom& room, SizeComputer measure)
{
    std::array<Column, kMostColumns> storage{};
    const Columns columns = std::span(storage).first(columnCount);
    MeasureRows(measure);
    if (!MeasureRequiredColumns(columns, measure)) {
        return;
    }
    MakeProportional(columns);
    MeasurePlasticRows(columns);
    AlignColumnGroups(columns);

    const int32_t space = GetSpace();
    // Starts one space short, for there is one space fewer than columns: 50 and 30 with a space of
    // 4 make 84.
    int32_t width = -space;
    for (const Column& column : columns) {
        width += column.width + space;
    }
    std::optional<int32_t> height;
    for (const Row& row : rows) {
        if (row.height > 0) {
            height = height.value_or(-space) + space + row.height;
        }
    }
    room.AddBand(YSide::Top, height.value_or(0), space, width);
}

YPlasticity YLayoutGrid::GetPlasticity() const
{
    const YPlasticity stretched = GetStretchedPlasticity();
    return {stretched.horizontal, stretched.vertical && verticalFill};
}

std::optional<YLayoutGrid::CellIndex> YLayoutGrid::FindCell(const YControl& control) const
{
    for (int32_t row = 0; row < GetRowCount(); ++row) {
        for (int32_t column = 0; column < columnCount; ++column) {
            if (rows[row].cells[column].control == &control) {
                return CellIndex{row, column};
            }
        }
    }
    return std::nullopt;
}

YLayoutGrid::Cell& YLayoutGrid::TakeNextCell()
{
    if (next.row == GetRowCount()) {
        rows.emplace_back();
    }
    Cell& cell = GetCell(next);
    if (++next.column == columnCount) {
        next = {next.row + 1, 0};
    }
    return cell;
}

int32_t YLayoutGrid::GetColumnSpan(const Row& row, int32_t column) const
{
    return std::min<int32_t>(row.cells[column].columns, columnCount - column);
}

int32_t YLayoutGrid::GetRowSpan(const Row& row, int32_t column) const
{
    // Counts the rows from this one to the end by address, so row must be an element of rows and
    // not a copy.
    return std::min<int32_t>(row.cells[column].rows, static_cast<int32_t>(rows.data() + rows.size() - &row));
}

// The cell's control, if the row must be high enough for it.
YControl* YLayoutGrid::FindHeightGiver(const Row& row, int32_t column) const
{
    YControl* control = row.cells[column].control;
    return control && control->visible && GetRowSpan(row, column) == 1 ? control : nullptr;
}

void YLayoutGrid::MeasureRows(SizeComputer measure)
{
    for (Row& row : rows) {
        row.height = row.ratio = 0;
        // A row without a height giver ends with height 0 and still counts as all plastic.
        row.allPlastic = true;
        for (int32_t column = 0; column < columnCount; ++column) {
            if (const YControl* control = FindHeightGiver(row, column)) {
                Raise(row.height, measure(*control).y);
                Raise(row.ratio, control->layoutRatio.y);
                row.allPlastic &= control->plastic;
            }
        }
    }
}

void YLayoutGrid::MeasurePlasticRows(Columns columns)
{
    for (Row& row : rows) {
        if (!row.allPlastic) {
            continue;
        }
        // The height found before the columns were measured was provisional; now the column width
        // decides.
        row.height = 0;
        for (int32_t column = 0; column < columnCount; ++column) {
            if (YControl* control = FindHeightGiver(row, column)) {
                Raise(row.height, control->ComputePlasticExtent(YAxis::Horizontal, columns[column].width));
            }
        }
    }
}

// Makes the columns under a wide control wide enough for it: those with a ratio, or else all alike.
void YLayoutGrid::WidenForSpan(Columns spanned, int32_t width)
{
    int32_t present = 0;
    for (const Column& column : spanned) {
        present += column.width;
        if (column.ratio != 0) {
            break;
        }
    }
    if (present >= width) {
        return;
    }

    const int64_t ratios = SumOfRatios(spanned);
    if (ratios == 0) {
        const auto count = static_cast<int32_t>(spanned.size());
        // Widths of 30 and 20 under a control of 61 lack 11: each gets 5, and the first also the
        // odd 1, which makes 36 and 25.
        for (Column& column : spanned) {
            column.width += (width - present) / count;
        }
        spanned.front().width += (width - present) % count;
        return;
    }
    // Columns without a ratio keep their width and the rest is shared: 110 over a fixed 30 and
    // ratios of 1 and 3 leaves 80, so 20 and 60.
    for (const Column& column : spanned) {
        width -= column.ratio == 0 ? column.width : 0;
    }
    for (Column& column : spanned) {
        Raise(column.width, Proportion(width, column.ratio, ratios));
    }
}

void YLayoutGrid::AlignColumnGroups(Columns columns) const
{
    if (columnSpanCount >= columnCount) {
        return;
    }
    // With 4 columns and groups of 2, columns 0 and 2 belong together, as do 1 and 3. If one of
    // them has no ratio, those with a ratio are fixed at the widest width. A group size of 0 or
    // less never enters the loop, so the steps below are positive.
    for (int32_t first = 0; first < columnSpanCount; ++first) {
        int32_t widest = 0;
        bool anyKeepsWidth = false;
        for (int32_t column = first; column < columnCount; column += columnSpanCount) {
            Raise(widest, columns[column].width);
            anyKeepsWidth |= columns[column].ratio == 0;
        }
        for (int32_t column = first; anyKeepsWidth && column < columnCount; column += columnSpanCount) {
            if (columns[column].ratio != 0) {
                columns[column] = {.width = widest, .ratio = 0};
            }
        }
    }
}

void YLayoutGrid::ShareFreeHeight(int32_t height)
{
    const int32_t space = GetSpace();
    // One space is added because each row takes one off, the last too. A height of 100 with a
    // space of 4, a fixed row of 20 and two of ratio 1 leaves 72, so 36 for each.
    int32_t free = height + space;
    for (const Row& row : rows) {
        if (row.ratio != 0) {
            free -= space;
        } else if (row.height > 0) {
            free -= row.height + space;
        }
    }
    int64_t ratios = SumOfRatios(rows);
    for (Row& row : rows) {
        if (row.ratio != 0) {
            row.height = Proportion(free, row.ratio, ratios);
            // Sharing what is left among the ratios that are left passes the rounding on: 100 in
            // three equal parts gives 33, 33 and 34.
            free -= row.height;
            ratios -= row.ratio;
        }
    }
}

// Hidden controls count, so that columns stay where they are while controls come and go.
void YLayoutGrid::MeasureArrangedColumns(Columns columns) const
{
    const auto widthOf = [](YControl& control, const Row& row) {
        return control.plastic ? control.ComputePlasticExtent(YAxis::Vertical, row.height)
                               : GetOuterSize(control).x;
    };
    for (int32_t index = 0; index < columnCount; ++index) {
        Column& column = columns[index];
        bool startsSpan = false;
        for (const Row& row : rows) {
            YControl* control = row.cells[index].control;
            // The height of an all-plastic row is not settled yet, as it follows from the widths.
            if (!control || row.allPlastic) {
                continue;
            }
            // Controls that span columns wait for the second loop, which needs the ratios and
            // widths of all columns.
            if (GetColumnSpan(row, index) > 1) {
                startsSpan = true;
            } else if (!control->plastic && control->layoutRatio.x != 0) {
                Raise(column.ratio, control->layoutRatio.x);
            } else {
                Raise(column.width, widthOf(*control, row));
            }
        }
        const bool isEmpty = column.width == 0 && column.ratio == 0;
        // An empty column becomes a filler next to one with a width, or where a span starts; the
        // column before it is already done, as the loop runs from left to right.
        if (isEmpty && (startsSpan || (index > 0 && columns[index - 1].width > 0))) {
            column.ratio = kFillerRatio;
        }
    }
    for (int32_t index = 0; index < columnCount; ++index) {
        for (const Row& row : rows) {
            YControl* control = row.cells[index].control;
            if (control && control->layoutRatio.x == 0 && GetColumnSpan(row, index) > 1) {
                WidenForSpan(columns.subspan(index, GetColumnSpan(row, index)), widthOf(*control, row));
            }
        }
    }
}

void YLayoutGrid::ShareFreeWidth(Columns columns, int32_t width) const
{
    int32_t free = width - (columnCount - 1) * GetSpace();
    for (const Column& column : columns) {
        free -= column.ratio == 0 ? column.width : 0;
    }
    int64_t ratios = SumOfRatios(columns);
    for (Column& column : columns) {
        if (column.ratio != 0) {
            // Other controls may have made the column wider than its share. Its real width is
            // taken off: with 132 free, ratios of 1 and 1 and a first width of 80, the second gets
            // 52.
            Raise(column.width, Proportion(free, column.ratio, ratios));
            free -= column.width;
            ratios -= column.ratio;
        }
    }
}

// Returns where a further row would begin.
int32_t YLayoutGrid::PlaceRows(Columns columns, YPoint corner)
{
    const int32_t space = GetSpace();
    int32_t y = corner.y;
    for (const Row& row : rows) {
        if (row.height <= 0) {
            continue;
        }
        int32_t x = corner.x;
        for (int32_t index = 0; index < columnCount; ++index) {
            if (YControl* control = row.cells[index].control) {
                // Begins one space and one pixel short, as each covered column adds its space and
                // the last pixel is included: x 10, width 50 and space 4 give 10 to 59.
                YRect cell{x, y, x - space - 1, y - space - 1};
                for (const Column& covered : columns.subspan(index, GetColumnSpan(row, index))) {
                    cell.right += covered.width + space;
                }
                for (const Row& covered : std::span(&row, GetRowSpan(row, index))) {
                    cell.bottom += covered.height + space;
                }
                PlaceInCell(*control, cell);
            }
            x += columns[index].width + space;
        }
        y += row.height + space;
    }
    return y;
}

// False when no control has a say in the widths.
bool YLayoutGrid::MeasureRequiredColumns(Columns columns, SizeComputer measure) const
{
    const auto forEachControl = [this](const auto& action) {
        for (int32_t index = 0; index < columnCount; ++index) {
            for (const Row& row : rows) {
                YControl* control = row.cells[index].control;
                if (control && control->visible && !row.allPlastic) {
                    action(*control, row, index, GetColumnSpan(row, index));
                }
            }
        }
    };
    bool found = false;
    forEachControl([&](YControl& control, const Row& row, int32_t index, int32_t span) {
        found = true;
        if (span == 1 && control.plastic) {
            Raise(columns[index].width, control.ComputePlasticExtent(YAxis::Vertical, row.height));
        } else if (span == 1) {
            // Both are noted even for a stretched control, because MakeProportional needs its
            // width.
            Raise(columns[index].width, measure(control).x);
            Raise(columns[index].ratio, control.layoutRatio.x);
        }
    });
    // A second pass, as WidenForSpan adds only what the columns still lack after the first.
    forEachControl([&](const YControl& control, const Row&, int32_t index, int32_t span) {
        if (span > 1) {
            WidenForSpan(columns.subspan(index, span), measure(control).x);
        }
    });
    return found;
}

// Widens the columns with a ratio until sharing their sum gives each what it needs.
void YLayoutGrid::MakeProportional(Columns columns)
{
    const int64_t ratios = SumOfRatios(columns);
    int32_t shared = 0;
    for (const Column& column : columns) {
        // Widths of 30 and 60 with ratios of 1 and 3 ask for 120 and 80; from 120 they get 30 and
        // 90. A ratio of 0 gives 0, so fixed columns have no say.
        Raise(shared, Proportion(column.width, ratios, column.ratio));
    }
    for (Column& column : columns) {
        if (column.ratio != 0) {
            column.width = Proportion(shared, column.ratio, ratios);
        }
    }
}
