/*
 * Measures a line of controls and places them one after the other along one axis. The thickness
 * from MeasureThickness goes into AddUp, whose sums serve both GetRequiredLength and Stack. Hidden
 * controls count nowhere. The sums must match the visibility and ratios at the time of Stack,
 * which divides by what remains of the ratios.
 */
#include "gui/layout/YLayoutStack.h"

#include "gui/window/XMLAttributes.h"

void YLayoutStack::LoadControlAttributes(YControl& control, const YXMLItem& item)
{
    ReadAttribute(item, "space", control.layoutParameter);
}

std::optional<int32_t> YLayoutStack::MeasureThickness(SizeComputer measure) const
{
    // Stays empty if no control is visible, which is not the same as visible ones of thickness 0.
    std::optional<int32_t> thickness;
    for (const YControl* control : controls) {
        if (control->visible) {
            thickness = std::max(thickness.value_or(0), Along(measure(*control), across));
        }
    }
    return thickness;
}

YLayoutStack::Sums YLayoutStack::AddUp(int32_t thickness, SizeComputer measure)
{
    const int32_t space = GetSpace();
    Sums sums;
    for (YControl* control : controls) {
        if (!control->visible) {
            continue;
        }
        const int32_t ratio = GetRatio(*control);
        if (control->plastic) {
            const int32_t length =
                control->ComputePlasticExtent(across, thickness - 2 * Along(control->layoutBorder, across));
            // Kept in the control because Stack reads it again through GetEffectiveSize, so AddUp
            // has to run before Stack.
            Along(control->size, along) = length;
            (ratio == 0 ? sums.fixed : sums.stretchedPlastic) += Along(control->GetEffectiveSize(), along);
        } else if (ratio == 0) {
            sums.fixed += Along(measure(*control), along);
        }
        sums.ratios += ratio;
        sums.fixed += control->layoutParameter + space;
    }
    return sums;
}

int32_t YLayoutStack::GetRequiredLength(const Sums& sums, SizeComputer measure) const
{
    int32_t shared = 0;
    for (const YControl* control : controls) {
        if (control->visible && !control->plastic && GetRatio(*control) > 0 && sums.ratios > 0) {
            // Each control asks for the total that would give it enough: lengths 30 and 40 with
            // ratios 1 and 2 ask for 90 and 60, so 90 is shared.
            shared = std::max(
                shared, Proportion(Along(measure(*control), along), sums.ratios, GetRatio(*control)));
        }
    }
    return std::max(0, sums.fixed + shared - GetSpace());
}

void YLayoutStack::Stack(const YRect& area, const Sums& sums)
{
    const int32_t space = GetSpace();
    // sums.fixed counts a space behind the last control too. Nothing follows there, so that space
    // is given back.
    int32_t free = std::max(0, LengthOf(area, along) - sums.fixed + space);
    int64_t ratios = sums.ratios;
    YRect cell = area;
    for (YControl* control : controls) {
        if (!control->visible) {
            continue;
        }
        int32_t length = Along(control->GetEffectiveSize(), along);
        if (const int32_t ratio = GetRatio(*control); ratio != 0) {
            // Of what is left, so that the last one gets the pixels that the others' rounding leaves.
            length = Proportion(free, ratio, ratios);
            free -= length;
            ratios -= ratio;
        }
        EndOf(cell, along) = StartOf(cell, along) + length - 1;
        PlaceInCell(*control, cell);
        StartOf(cell, along) += length + space + control->layoutParameter;
    }
}

// Collapsing takes height away, so it counts in columns alone.
int32_t YLayoutStack::GetRatio(const YControl& control) const
{
    return along == YAxis::Vertical && control.collapsed ? 0 : Along(control.layoutRatio, along);
}
