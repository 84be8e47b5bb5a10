/*
 * Lays out cells side by side in a frame. Fixed and autosize cells get their widths first, and the
 * proportional ones divide what these, the spacing and the frame leave. Measuring writes into the
 * cells' widths too, not just Layout, and Paint reads them, so Layout with the final width has to
 * be the last of these calls before painting.
 */
#include "gui/richtext/YDORUTableRow.h"

namespace {

// How much the proportional cells need together for this one to get the width.
int32_t GetRoomForShare(const YDORUTableCell& cell, int32_t width)
{
    const int32_t percent = cell.widthSetting.value;
    // 0 % remains where the other cells already take 100, and must not become the divisor.
    if (!cell.IsProportional() || percent == 0) {
        return 0;
    }
    // Rounds up, so that the share does not come out short: 50 pixels at 30 % need (5000 + 29) /
    // 30 = 167. The product is formed in 64 bits, as a large width times 100 may exceed 32.
    return LimitLength((int64_t{width} * 100 + percent - 1) / percent);
}

} // namespace

std::unique_ptr<YDORUItem> YDORUTableRow::Clone() const { return std::make_unique<YDORUTableRow>(*this); }

int32_t YDORUTableRow::Layout(const YDORUContext& context, int32_t width, int32_t roomHeight)
{
    // A cell's height depends on where its text wraps, so the widths come first.
    ComputeCellWidths(context, width);
    const int32_t insets = 2 * frame.GetInset();
    int32_t highest = 0;
    for (YDORUTableCell& cell : cells) {
        highest = std::max(highest, cell.Layout(context, cell.width, roomHeight - insets));
    }
    return height = heightSetting.StretchHeight(context.drawer, highest + insets, roomHeight);
}

YSize YDORUTableRow::ComputeMinimalSize(const YDORUContext& context, int32_t width)
{
    // With a fixed height the content is not measured at the given width; the row asks for its
    // narrowest one.
    if (heightSetting.IsFixed()) {
        return {GetNarrowestWidth(context), heightSetting.GetFixedHeight(context.drawer)};
    }
    const int32_t fixed = ComputeCellWidths(context, width);
    int32_t proportional = 0;
    int32_t highest = 0;
    for (YDORUTableCell& cell : cells) {
        const YSize size = cell.ComputeMinimalSize(context, cell.width);
        // The maximum counts, not the sum, because all percentages refer to one room: two cells of
        // 50 % that need 40 and 60 pixels ask for 80 and 120, and 120 serves both.
        proportional = std::max(proportional, GetRoomForShare(cell, size.x));
        highest = std::max(highest, size.y);
    }
    return {fixed + proportional + GetWidthBesideCells(), highest + 2 * frame.GetInset()};
}

int32_t YDORUTableRow::GetNarrowestWidth(const YDORUContext& context)
{
    const int32_t fixed = ComputeFixedWidths(context);
    int32_t proportional = 0;
    for (YDORUTableCell& cell : cells) {
        if (cell.IsProportional()) {
            proportional = std::max(proportional, GetRoomForShare(cell, cell.GetNarrowestWidth(context)));
        }
    }
    return fixed + proportional + GetWidthBesideCells();
}

int32_t YDORUTableRow::GetHeight(const YDORUContext& context) const
{
    if (heightSetting.IsFixed()) {
        return heightSetting.GetFixedHeight(context.drawer);
    }
    int32_t highest = 0;
    for (const YDORUTableCell& cell : cells) {
        highest = std::max(highest, cell.GetHeight(context));
    }
    return highest + 2 * frame.GetInset();
}

void YDORUTableRow::Paint(const YDORUContext& context, const YRect& rectangle, bool inverted) const
{
    const bool invertsContent = PaintBackground(context, rectangle, inverted, frame);
    const YRect inner = frame.GetInside(rectangle);
    int32_t left = inner.left;
    for (const YDORUTableCell& cell : cells) {
        cell.Paint(context, {left, inner.top, left + cell.width - 1, inner.bottom}, invertsContent);
        left = LimitLength(left + cell.width + cellSpacing);
    }
}

bool YDORUTableRow::IsActive() const { return std::ranges::any_of(cells, &YDORUItem::IsActive); }

int32_t YDORUTableRow::GetWidthBesideCells() const
{
    // Three cells have two gaps: a spacing of 4 and an inset of 3 make 8 + 6 = 14.
    return LimitLength(int64_t{cellSpacing} * (std::ssize(cells) - 1) + 2 * frame.GetInset());
}

// Cells that name no width share what the others' percentages leave, and keep their share from then on.
void YDORUTableRow::ShareOpenPercentage()
{
    const auto isOpen = [](const YDORUTableCell& cell) {
        return cell.IsProportional() && cell.widthSetting.value == 0;
    };
    auto openCells = static_cast<int32_t>(std::ranges::count_if(cells, isOpen));
    int32_t rest = 100;
    for (const YDORUTableCell& cell : cells) {
        if (cell.IsProportional()) {
            rest = std::max(rest - cell.widthSetting.value, 0);
        }
    }
    for (YDORUTableCell& cell : cells) {
        if (isOpen(cell)) {
            // Dividing by the cells still open leaves no percent over: three of them share 100 as
            // 33, 33 and 34.
            cell.widthSetting.value = rest / openCells--;
            rest -= cell.widthSetting.value;
        }
    }
}

int32_t YDORUTableRow::ComputeFixedWidths(const YDORUContext& context)
{
    // Comes first because callers go on to compute with the percentages, which have to be settled
    // by then.
    ShareOpenPercentage();
    int32_t sum = 0;
    for (YDORUTableCell& cell : cells) {
        if (!cell.IsProportional()) {
            // A cell's own measure holds its frame already, so an autosize column has it twice.
            const int32_t content = cell.autosize ? cell.ComputeMinimalSize(context, kDORULargestLength).x
                                                  : cell.widthSetting.GetFixedWidth(context.drawer);
            cell.width = content + 2 * cell.frame.GetInset();
            sum = LimitLength(sum + cell.width);
        }
    }
    return sum;
}

int32_t YDORUTableRow::ComputeCellWidths(const YDORUContext& context, int32_t rowWidth)
{
    const int32_t fixed = ComputeFixedWidths(context);
    for (YDORUTableCell& cell : cells) {
        if (cell.IsProportional()) {
            // In a row of 300 with 80 for fixed cells and 20 beside the cells, 25 % are 50 pixels.
            cell.width = TakePercent(cell.widthSetting.value, rowWidth - GetWidthBesideCells() - fixed);
        }
    }
    return fixed;
}
