/*
 * Cuts a band off one edge, stacks the controls in it and returns the rest of the rectangle.
 * Arranging and computing the size start alike: MeasureThickness gives the thickness, and AddUp
 * the sums along the band. Then Stack places the controls, or the room is told the required
 * length. Where the thickness is 0, neither a band nor a space is taken.
 */
#include "gui/layout/YLayoutSide.h"

#include "gui/window/YStyle.h"

YRect YLayoutSide::Arrange(const YRect& rect)
{
    // Comes before measuring, since it changes the control's minimal size across the band.
    FitLonePlasticControl(LengthOf(rect, along));
    const int32_t thickness = MeasureThickness(CurrentSizeComputer).value_or(0);
    if (thickness <= 0) {
        return rect;
    }
    YRect band = rect;
    YRect rest = rect;
    if (IsAtStart(side)) {
        // At the top of 0 to 99, thickness 20 and space 4 give a band from 0 to 19 and a rest from
        // 24.
        EndOf(band, across) = StartOf(rect, across) + thickness - 1;
        StartOf(rest, across) += thickness + GetSpace();
    } else {
        StartOf(band, across) = EndOf(rect, across) - thickness + 1;
        EndOf(rest, across) -= thickness + GetSpace();
    }
    Stack(band, AddUp(thickness, CurrentSizeComputer));
    return rest;
}

void YLayoutSide::ComputeSize(YLayoutRoom& room, SizeComputer measure)
{
    const int32_t thickness = MeasureThickness(measure).value_or(0);
    if (thickness > 0) {
        room.AddBand(side, thickness, GetSpace(), GetRequiredLength(AddUp(thickness, measure), measure));
    }
}

void YLayoutSide::ComputeMinimalSize(YLayoutRoom& room)
{
    // This pass has no rectangle, so the owner's scaled minimal client size serves as the length.
    const YStyle& style = owner.GetStyle();
    FitLonePlasticControl(along == YAxis::Horizontal ? style.ScaleX(owner.minClientSize.x)
                                                     : style.ScaleY(owner.minClientSize.y));
    YLayout::ComputeMinimalSize(room);
}

YPlasticity YLayoutSide::GetPlasticity() const
{
    const YPlasticity stretched = GetStretchedPlasticity();
    return {
        stretched.horizontal && along == YAxis::Horizontal, stretched.vertical && along == YAxis::Vertical};
}

// Wrapped text that has the band to itself makes it as thick as it needs at this length.
void YLayoutSide::FitLonePlasticControl(int32_t length)
{
    if (controls.size() == 1 && controls[0]->plastic && controls[0]->visible) {
        Along(controls[0]->minimalSize, across) = controls[0]->ComputePlasticExtent(along, length);
    }
}
