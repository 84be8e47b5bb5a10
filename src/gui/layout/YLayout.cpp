/*
 * Measures controls for the layouts and fits them into cells, keeps the list of each layout's
 * controls and adds up the room that several layouts take. AddControl and Release keep the link
 * between a control and its layout, so that a control stands in at most one layout. The base class
 * itself places nothing: Arrange returns its rectangle untouched and ComputeSize adds nothing
 * until a derived class overrides them.
 */
#include "gui/layout/YLayout.h"

#include "gui/window/XMLAttributes.h"
#include "gui/window/YStyle.h"

namespace {

// Beyond any screen, yet such lengths can still be added up.
constexpr int64_t kLongest = 1 << 20;

// Whether the control takes whatever extent its cell has.
bool Fills(const YControl& control, YAxis axis)
{
    return Along(control.layoutRatio, axis) != 0 || control.plastic;
}

// How far into a cell of this length a control that keeps its extent begins.
int32_t GetAlignedOffset(const YControl& control, YAxis axis, int32_t cellLength)
{
    const bool isHorizontal = axis == YAxis::Horizontal;
    const auto has = [&](YAlignment side) {
        return (static_cast<int>(control.layoutPlacement) & static_cast<int>(side)) != 0;
    };
    const int32_t border = Along(control.layoutBorder, axis);
    // For a cell of 100, a size of 40 and a border of 2, spare is 60: the control begins at 2, at
    // 57 or, centred, at 30.
    const int32_t spare = cellLength - Along(control.GetEffectiveSize(), axis);
    if (has(isHorizontal ? YAlignment::LeftCenter : YAlignment::CenterTop)) {
        return border;
    }
    if (has(isHorizontal ? YAlignment::RightCenter : YAlignment::CenterBottom)) {
        return spare - border - 1; // windows are designed around this pixel
    }
    return spare / 2;
}

YSize WithBorders(const YControl& control, YSize size)
{
    return size + control.layoutBorder + control.layoutBorder;
}

void Release(YControl& control)
{
    control.layoutPlaced = false;
    control.placingLayout = nullptr;
}

} // namespace

void YLayoutRoom::Use(YAxis axis, int32_t length)
{
    // With 50 needed, using 30 leaves a need of 20; the need never falls below 0.
    Along(used, axis) += length;
    Along(needed, axis) = std::max(0, Along(needed, axis) - length);
}

void YLayoutRoom::Need(YAxis axis, int32_t length)
{
    Along(needed, axis) = std::max(Along(needed, axis), length);
}

void YLayoutRoom::AddBand(YSide side, int32_t thickness, int32_t space, int32_t length)
{
    const YAxis across = AxisAcross(side);
    const YAxis along = OtherAxis(across);
    KeepSpaces(); // those of the earlier bands, also of the one opposite, now lie between two bands
    // Must come before Use, which lowers the need. With a thickness of 20 and a space of 4, a need
    // of 10 leaves all 4 spare, a need of 22 leaves 2, and one of 24 or more leaves none.
    Along(IsAtStart(side) ? spareBefore : spareAfter, across) =
        std::max(0, std::min(space, thickness + space - Along(needed, across)));
    Use(across, thickness + space);
    Need(along, length);
}

YSize YLayout::CurrentSizeComputer(const YControl& control)
{
    // A plastic control is stretched to its cell, so its present size is a result of the layout
    // and says nothing about its need.
    return WithBorders(control, control.plastic ? control.minimalSize : control.GetEffectiveSize());
}

YSize YLayout::MinimalSizeComputer(const YControl& control)
{
    YSize size = control.minimalSize;
    for (const YAxis axis : kAxes) {
        if (!Fills(control, axis)) {
            Along(size, axis) = std::max(Along(size, axis), Along(control.GetEffectiveSize(), axis));
        }
    }
    // Grids and bands leave a control the height that the style gave it, which the zoom may have raised.
    if (!control.plastic) {
        // With a usual height of 22, a control that is now 30 high asks for at least 22, and one
        // that is 18 high for at least 18.
        const int32_t usual = control.GetStyle().GetDefaultControlSize(control).y;
        size.y = std::max(size.y, std::min(usual, control.size.y));
    }
    size = WithBorders(control, size);
    return {size.x, control.collapsed ? 0 : size.y};
}

YLayout::~YLayout()
{
    // Only the links back are cut; the controls live on.
    for (YControl* control : controls) {
        Release(*control);
    }
}

void YLayout::PlaceControl(YControl& control)
{
    AddControl(control);
    control.layoutParameter = 0;
}

void YLayout::RemoveControl(YControl& control)
{
    // Throws before Release, so a control of another layout keeps its link.
    if (std::erase(controls, &control) == 0) {
        ThrowIndexOutOfRange();
    }
    Release(control);
}

void YLayout::LoadFromXml(const YXMLItem& item)
{
    ReadAttribute(item, "layoutspace", layoutSpace);
    ReadAttribute(item, "deflayoutborderx", defaultBorder.x);
    ReadAttribute(item, "deflayoutbordery", defaultBorder.y);
}

void YLayout::LoadControlAttributes(YControl&, const YXMLItem&) { }

YRect YLayout::Arrange(const YRect& rect) { return rect; }

void YLayout::ComputeSize(YLayoutRoom&, SizeComputer) { }

YPlasticity YLayout::GetPlasticity() const { return {}; }

void YLayout::PlaceInCell(YControl& control, const YRect& cell)
{
    YSize size = control.GetEffectiveSize();
    for (const YAxis axis : kAxes) {
        int32_t offset = Along(control.layoutBorder, axis);
        if (Fills(control, axis)) {
            Along(size, axis) = LengthOf(cell, axis) - 2 * offset;
        } else {
            offset = GetAlignedOffset(control, axis, LengthOf(cell, axis));
        }
        Along(control.position, axis) = StartOf(cell, axis) + offset;
    }
    control.size.x = size.x;
    if (!control.collapsed) { // else it keeps the height to which it expands
        control.size.y = size.y;
    }
    control.UpdateWindowPosition();
}

void YLayout::AddControl(YControl& control)
{
    // The call is virtual, so a grid or corner layout also empties its cell. A control that is
    // already in this layout moves to the end of the list.
    if (control.placingLayout) {
        control.placingLayout->RemoveControl(control);
    }
    controls.push_back(&control);
    control.layoutPlaced = true;
    control.placingLayout = this;
    for (const YAxis axis : kAxes) {
        if (Along(defaultBorder, axis) >= 0) {
            Along(control.layoutBorder, axis) = Along(defaultBorder, axis);
        }
    }
}

int32_t YLayout::GetSpace() const
{
    return controls.empty() ? 0 : owner.GetStyle().GetStdMetric(YStdMetric::LayoutSpace) + layoutSpace;
}

YPlasticity YLayout::GetStretchedPlasticity() const
{
    YPlasticity result;
    for (YControl* control : controls) {
        if (control->visible && (control->layoutRatio.x > 0 || control->layoutRatio.y > 0)) {
            const YPlasticity own = control->GetPlasticity();
            result.horizontal |= own.horizontal && control->layoutRatio.x > 0;
            result.vertical |= own.vertical && control->layoutRatio.y > 0;
        }
    }
    return result;
}

int32_t YLayout::Proportion(int64_t length, int64_t part, int64_t whole)
{
    // The product is made in 64 bits and the division cuts off toward zero: 100 * 1 / 3 gives 33.
    return whole > 0 ? static_cast<int32_t>(std::clamp<int64_t>(length * part / whole, -kLongest, kLongest))
                     : 0;
}

void YControl::MoveLastLayoutTo(int32_t index)
{
    if (const int32_t count = layouts.GetCount(); count > 0) {
        YLayout** first = layouts.GetItems();
        // Layouts A, B, C, D and index 1 become A, D, B, C; an index out of range is clamped.
        std::rotate(first + std::clamp(index, 0, count - 1), first + count - 1, first + count);
    }
}
