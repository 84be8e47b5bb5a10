/*
 * Places the first visible page and returns what it leaves, while the size and the plasticity take
 * in the hidden pages as well. Along an axis with a ratio the page fills the rectangle; along one
 * without, it keeps its own size, cut off at the rectangle's end.
 */
#include "gui/layout/YLayoutSwitch.h"

YRect YLayoutSwitch::Arrange(const YRect& rect)
{
    const auto shown = std::ranges::find_if(controls, &YControl::visible);
    if (shown == controls.end()) {
        return rect;
    }
    YControl& page = **shown;
    YRect cell = rect;
    YRect rest = rect;
    for (const YAxis axis : kAxes) {
        if (Along(page.layoutRatio, axis) == 0) {
            const int32_t end = StartOf(rect, axis) + Along(page.GetEffectiveSize(), axis) - 1;
            EndOf(cell, axis) = std::min(EndOf(rect, axis), end);
            StartOf(rest, axis) = std::min(EndOf(rect, axis), end + GetSpace());
        }
    }
    PlaceInCell(page, cell);
    // A page that stretches both ways leaves nothing for later layouts.
    return page.layoutRatio.x > 0 && page.layoutRatio.y > 0 ? YRect{} : rest;
}

void YLayoutSwitch::ComputeSize(YLayoutRoom& room, SizeComputer measure)
{
    // The height of the tallest page comes first, since the width of a plastic page follows from
    // it.
    int32_t height = 0;
    for (const YControl* page : controls) {
        height = std::max(height, measure(*page).y);
    }
    room.Need(YAxis::Vertical, height);
    for (YControl* page : controls) {
        room.Need(YAxis::Horizontal,
            page->plastic ? page->ComputePlasticExtent(YAxis::Vertical, height) : measure(*page).x);
    }
    room.KeepSpaces();
}

YPlasticity YLayoutSwitch::GetPlasticity() const
{
    YPlasticity result;
    for (YControl* page : controls) {
        result = result | page->GetPlasticity();
    }
    return result;
}
