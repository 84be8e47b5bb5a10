/*
 * Stacks with the helpers of its base class, which need the thickness across the stack to add up
 * lengths along it.
 */
#include "gui/layout/YLayoutClient.h"

YRect YLayoutClient::Arrange(const YRect& rect)
{
    Stack(rect, AddUp(LengthOf(rect, across), CurrentSizeComputer));
    return {};
}

void YLayoutClient::ComputeSize(YLayoutRoom& room, SizeComputer measure)
{
    if (controls.empty()) {
        return;
    }
    if (const std::optional<int32_t> thickness = MeasureThickness(measure)) {
        Sums sums = AddUp(*thickness, measure);
        sums.fixed += sums.stretchedPlastic;
        room.Use(across, *thickness + GetSpace());
        room.Need(along, GetRequiredLength(sums, measure));
    }
    // These controls stand inside the earlier bands, whose spaces are therefore needed.
    room.KeepSpaces();
}
