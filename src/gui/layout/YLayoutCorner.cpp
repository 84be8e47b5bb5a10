/*
 * Cuts a frame off the four sides of a rectangle, fills it with controls and returns what lies
 * inside. MeasureFrame takes each side's thickness from the minimal sizes of its band and its two
 * corners, and both Arrange and ComputeSize start from it, so they agree on the frame. The bands
 * are layouts of their own that hold their controls; this class itself holds only the corner
 * controls.
 */
#include "gui/layout/YLayoutCorner.h"

#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindows.h"
#include "io/xml/YXMLItem.h"

namespace {

constexpr bool IsLeft(size_t corner) { return corner % 2 == 0; }
constexpr bool IsTop(size_t corner) { return corner < 2; }

YLayoutRoom GetMinimalRoom(YLayout& layout)
{
    YLayoutRoom room;
    layout.ComputeMinimalSize(room);
    return room;
}

} // namespace

void YLayoutCorner::SetCorner(YCorner corner, YControl& control)
{
    YControl*& slot = corners[static_cast<size_t>(corner)];
    if (slot) {
        RemoveControl(*slot);
    }
    // The slot is filled last: if the control comes from another corner of this layout, AddControl
    // takes it out first, and that clears every slot that names it.
    AddControl(control);
    control.layoutPlacement = YAlignment::Center;
    slot = &control;
}

void YLayoutCorner::RemoveControl(YControl& control)
{
    // Throws for a control that is not in a corner, also for one in a band, before any slot
    // changes.
    YLayout::RemoveControl(control);
    std::ranges::replace(corners, &control, nullptr);
}

void YLayoutCorner::LoadControlAttributes(YControl& control, const YXMLItem& item)
{
    const YString target = item.GetRequiredAttribute("target");
    static constexpr const char* kCornerNames[] = {"corner0", "corner1", "corner2", "corner3"};
    for (size_t corner = 0; corner < corners.size(); ++corner) {
        if (CompareNoCase(target, kCornerNames[corner]) == 0) {
            SetCorner(static_cast<YCorner>(corner), control);
            return;
        }
    }
    const std::pair<const char*, YLayout*> bands[] = {
        {"left", &leftColumn}, {"top", &topRow}, {"right", &rightColumn}, {"bottom", &bottomRow}};
    for (const auto& [name, band] : bands) {
        if (CompareNoCase(target, name) == 0) {
            band->PlaceControl(control);
            band->LoadControlAttributes(control, item);
            return;
        }
    }
    throw TranslatedError(YErrorKind::General, "Invalid target for corner layout.");
}

YRect YLayoutCorner::Arrange(const YRect& rect)
{
    const int32_t space = GetFrameSpace();
    const Frame frame = MeasureFrame();
    const YRect inside{
        rect.left + frame.left, rect.top + frame.top, rect.right - frame.right, rect.bottom - frame.bottom};
    // With a rect of 0 to 99 both ways, 16 at the right and bottom and a space of 2, inside is 0
    // to 83, the right column spans 84 to 99, and 0 to 81 is returned. Coordinates include the
    // last pixel.
    YRect left{rect.left, inside.top, inside.left - 1, inside.bottom};
    YRect top{inside.left, rect.top, inside.right, inside.top - 1};
    YRect right{inside.right + 1, inside.top, rect.right, inside.bottom};
    YRect bottom{inside.left, inside.bottom + 1, inside.right, rect.bottom};

    for (size_t corner = 0; corner < corners.size(); ++corner) {
        if (!corners[corner]) {
            continue;
        }
        YRect& column = IsLeft(corner) ? left : right;
        YRect& row = IsTop(corner) ? top : bottom;
        PlaceInCell(*corners[corner], {column.left, row.top, column.right, row.bottom});
        // Keeps the bands a space away from an occupied corner. Only ends are moved that no other
        // corner cell reads, so the order of the corners does not matter.
        IsLeft(corner) ? row.left += space : row.right -= space;
        IsTop(corner) ? column.top += space : column.bottom -= space;
    }
    leftColumn.Arrange(left);
    topRow.Arrange(top);
    rightColumn.Arrange(right);
    bottomRow.Arrange(bottom);

    return {inside.left + GetSpaceAfter(frame.left), inside.top + GetSpaceAfter(frame.top),
        inside.right - GetSpaceAfter(frame.right), inside.bottom - GetSpaceAfter(frame.bottom)};
}

// Ignores the measure it is given, since Arrange lays out the frame by minimal sizes too.
void YLayoutCorner::ComputeSize(YLayoutRoom& room, SizeComputer)
{
    const Frame frame = MeasureFrame();
    const auto withSpace = [this](int32_t thickness) { return thickness + GetSpaceAfter(thickness); };
    room.Use(YAxis::Horizontal, withSpace(frame.left) + withSpace(frame.right));
    room.Use(YAxis::Vertical, withSpace(frame.top) + withSpace(frame.bottom));
    room.Need(YAxis::Horizontal, frame.inside.x);
    room.Need(YAxis::Vertical, frame.inside.y);
    room.KeepSpaces();
}

YPlasticity YLayoutCorner::GetPlasticity() const
{
    return leftColumn.GetPlasticity() | rightColumn.GetPlasticity() | topRow.GetPlasticity()
        | bottomRow.GetPlasticity();
}

int32_t YLayoutCorner::GetFrameSpace() const
{
    // The base's GetSpace would give 0 with no corner taken, even when the bands hold controls.
    return YWindows::Get().GetDefaultStyle().GetStdMetric(YStdMetric::LayoutSpace) + layoutSpace;
}

YLayoutCorner::Frame YLayoutCorner::MeasureFrame()
{
    const YLayoutRoom left = GetMinimalRoom(leftColumn);
    const YLayoutRoom top = GetMinimalRoom(topRow);
    const YLayoutRoom right = GetMinimalRoom(rightColumn);
    const YLayoutRoom bottom = GetMinimalRoom(bottomRow);
    Frame frame{left.used.x, top.used.y, right.used.x, bottom.used.y,
        {std::max(top.needed.x, bottom.needed.x), std::max(left.needed.y, right.needed.y)}};
    for (size_t corner = 0; corner < corners.size(); ++corner) {
        if (corners[corner]) {
            int32_t& width = IsLeft(corner) ? frame.left : frame.right;
            int32_t& height = IsTop(corner) ? frame.top : frame.bottom;
            // A corner control widens both bands that meet in it.
            width = std::max(width, corners[corner]->minimalSize.x);
            height = std::max(height, corners[corner]->minimalSize.y);
        }
    }
    return frame;
}
