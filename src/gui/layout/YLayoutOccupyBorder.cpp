/*
 * Takes four margins off a rectangle and asks the room for the same margins, so that arranging and
 * computing the size agree; PlaceControl refuses every control.
 */
#include "gui/layout/YLayoutOccupyBorder.h"

#include "core/text/Translation.h"
#include "gui/window/XMLAttributes.h"

void YLayoutOccupyBorder::PlaceControl(YControl&)
{
    ThrowNotImplemented("add control to occupy-space layout");
}

void YLayoutOccupyBorder::LoadFromXml(const YXMLItem& item)
{
    YLayout::LoadFromXml(item);
    ReadAttribute(item, "x1", before.x);
    ReadAttribute(item, "y1", before.y);
    ReadAttribute(item, "x2", after.x);
    ReadAttribute(item, "y1", after.y); // descriptions have one number for both
}

YRect YLayoutOccupyBorder::Arrange(const YRect& rect)
{
    const int32_t left = rect.left + before.x;
    const int32_t top = rect.top + before.y;
    // Ends are inclusive, so margins that are too large still leave one pixel: 0 to 9 with margins
    // of 6 gives left 6 and right max(6, 3) = 6.
    return {left, top, std::max(left, rect.right - after.x), std::max(top, rect.bottom - after.y)};
}

void YLayoutOccupyBorder::ComputeSize(YLayoutRoom& room, SizeComputer)
{
    const YSize margins = before + after;
    room.Use(YAxis::Horizontal, margins.x);
    room.Use(YAxis::Vertical, margins.y);
    room.Need(YAxis::Vertical, margins.y);
    room.KeepSpaces();
}
