/*
 * Works out the least size a control needs and resizes the controls that follow it. MeasureControl
 * sums up the layouts, the client control, the free children and the content, then adds the
 * border. ComputeMinimalSize runs that sum on present sizes and UpdateMinimalSize on least sizes.
 * UpdateMinimalSize and AdaptSizes finish the children first, because the parent's sum reads the
 * sizes that the children have by then.
 */
#include "core/text/Translation.h"
#include "gui/layout/YLayout.h"
#include "gui/window/ControlParts.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindowFrame.h"

namespace {

constexpr int32_t kAspectTolerance = 32; // pixels
constexpr int32_t kShortestWrappedLine = 320; // in the style's units: a short message stays on one line

// Whether a control is measured by what its children are now, or by the least that they may be.
enum class Measure { Current, Minimal };

// A plastic control keeps its height or its width, whichever lets the room grow less.
YSize FitPlasticControl(YControl& control, YSize room)
{
    // Say room is {100, 50} and the control's minimum {80, 60}, so least is {100, 60}. If height
    // 60 asks for width 150 and width 100 asks for height 90, the sums are 210 and 190, and {100,
    // 90} wins. A tie keeps the width.
    const YSize least = Larger(control.minimalSize, room);
    const YSize byHeight{std::max(room.x, control.ComputePlasticExtent(YAxis::Vertical, least.y)), least.y};
    const YSize byWidth{least.x, std::max(room.y, control.ComputePlasticExtent(YAxis::Horizontal, least.x))};
    return byHeight.x + byHeight.y < byWidth.x + byWidth.y ? byHeight : byWidth;
}

// Widens what is needed inside the layouts by the client control and the free children. False when there are
// none.
bool AddChildren(YControl& control, Measure measure, YSize& needed)
{
    bool hasAny = false;
    if (YControl* client = control.clientControl; client && client->visible) {
        if (client->plastic) {
            needed = FitPlasticControl(*client, needed);
        } else {
            needed = Larger(
                needed, measure == Measure::Current ? client->GetEffectiveSize() : client->minimalSize);
        }
        // The border counts once for each side. It also widens what the layouts asked for, as
        // needed already holds the larger of the two.
        needed = needed + client->layoutBorder + client->layoutBorder;
        hasAny = true;
    }
    if (control.sizeToChildren) {
        for (const YControl* child : control.children) {
            // Children placed by a layout are in the layout's figures already. A free child counts
            // up to its far corner, with its present size even when the measure is Minimal.
            if (child->visible && !child->layoutPlaced && !child->overlay) {
                needed = Larger(needed, child->position + child->GetEffectiveSize());
                hasAny = true;
            }
        }
    }
    return hasAny;
}

YSize MeasureControl(YControl& control, Measure measure)
{
    YLayoutRoom room;
    for (YLayout* layout : control.layouts) {
        if (measure == Measure::Current) {
            layout->ComputeCurrentSize(room);
        } else {
            layout->ComputeMinimalSize(room);
        }
    }

    const YStyle& style = control.GetStyle();
    YSize needed =
        Larger(room.needed, {style.ScaleX(control.minClientSize.x), style.ScaleY(control.minClientSize.y)});
    if (!AddChildren(control, measure, needed)) {
        // With no client control and no free child counted, the spare room is taken off again: 60
        // used with 5 spare before and 5 after leaves 50.
        room.used = room.used - room.spareBefore - room.spareAfter;
    }
    // ComputeAspectSize asks for the content's size itself, so that is not added here.
    if (control.plasticAdaptSize) {
        needed = control.ComputeAspectSize(needed);
    } else {
        needed = Larger(needed,
            measure == Measure::Current ? control.GetDefaultContentSize() : control.GetMinimalContentSize());
    }
    const YSize client = Larger(room.used + needed, style.GetMinimalControlSize(control));
    return style.ClientToWindowSize(control, client, YBorderKind::Frame);
}

} // namespace

YSize YControl::GetMinimalContentSize() { return {}; }

YSize YControl::GetDefaultContentSize() { return GetMinimalContentSize(); }

YPlasticity YControl::GetPlasticity()
{
    YPlasticity plasticity;
    if (clientControl && clientControl->visible) {
        plasticity = clientControl->GetPlasticity();
    }
    for (const YLayout* layout : layouts) {
        // Client control and layouts are united, so the walk can stop once both directions are
        // plastic.
        if (plasticity.horizontal && plasticity.vertical) {
            break;
        }
        plasticity = plasticity | layout->GetPlasticity();
    }
    return plasticity;
}

// This version only throws. A plastic client control, or a control with plasticAdaptSize, needs
// its own, which takes the content's extent along one axis and returns the extent along the other.
int32_t YControl::ComputePlasticSize(YAxis, int32_t) { ThrowNotImplemented("compute plastic control size"); }

int32_t YControl::ComputePlasticExtent(YAxis given, int32_t extent)
{
    const int32_t content = ComputePlasticSize(given, GetStyle().SubtractBorderSize(*this, given, extent));
    return GetStyle().AddBorderSize(*this, OtherAxis(given), content);
}

// The wider the content, the lower it is, so halving the range of widths finds the shape.
YSize YControl::ComputeAspectSize(YSize atLeast)
{
    const YRect screen = GetScreenWorkArea(root);
    const double ratio = static_cast<double>(screen.GetWidth()) / std::max(1, screen.GetHeight());

    plastic = true;
    int32_t narrow =
        std::max({atLeast.x, GetMinimalContentSize().x, GetStyle().ScaleX(kShortestWrappedLine)});
    int32_t wide = GetStyle().SubtractBorderSize(*this, YAxis::Horizontal, screen.GetWidth());
    // With a ratio of 1.78, narrow 320 and wide 1900, the middle is 1110. If the content is then
    // 400 high, 1110 is not below 711, so wide becomes 1110. Where narrow is the larger from the
    // start, the loop does not run and narrow is used.
    while (wide - narrow > kAspectTolerance) {
        const int32_t middle = narrow + (wide - narrow) / 2;
        (middle < ComputePlasticSize(YAxis::Horizontal, middle) * ratio ? narrow : wide) = middle;
    }
    const int32_t height = ComputePlasticSize(YAxis::Horizontal, std::max(narrow, wide));
    // Asking back from the height drops width that the content does not need at that height.
    const int32_t width = ComputePlasticSize(YAxis::Vertical, height);
    plastic = false;
    return Larger(atLeast, {width, height});
}

void YControl::ComputeMinimalSize()
{
    minimalSize = MeasureControl(*this, Measure::Current);
    if (IsWindow()) {
        minimalSize = FitToMonitor(*this, minimalSize);
    }
    // The control only grows here; a size above the minimum stays.
    SetSize(Larger(minimalSize, size));
}

void YControl::UpdateMinimalSize()
{
    for (int32_t i = 0; i < children.GetCount(); ++i) {
        children[i]->UpdateMinimalSize();
    }

    YSize least = MeasureControl(*this, Measure::Minimal);
    if (IsWindow()) {
        least = FitToMonitor(*this, least);
    }
    // Without automatic detection minimalSize keeps its set value, yet the resizing below still
    // goes by what was measured.
    if (autoDetectMinimalSize) {
        minimalSize = least;
    }
    if (minimalSizeToLayoutRatio) {
        layoutRatio = minimalSize;
    }
    if (!growToMinimalSize || overlay) {
        return;
    }

    YSize target = shrinkToMinimalSize ? least : Larger(least, size);
    if (IsWindow() && !ignoresPlasticity) {
        const YPlasticity plasticity = GetPlasticity();
        // A window gives up surplus along an axis where nothing is plastic. With size {300, 240},
        // least {250, 220} and only horizontal plasticity, the target is {300, 220}.
        target = {plasticity.horizontal ? target.x : least.x, plasticity.vertical ? target.y : least.y};
    }
    SetSize(target);
}

void YControl::UpdateDefaultSizes()
{
    if (layoutPlaced && growToMinimalSize) {
        size = GetStyle().GetDefaultControlSize(*this);
    }
    for (YControl* child : children) {
        child->UpdateDefaultSizes();
    }
}

void YControl::AdaptSizes()
{
    for (int32_t i = 0; i < children.GetCount(); ++i) {
        children[i]->AdaptSizes();
    }
    if (adaptSize) {
        ComputeMinimalSize();
    }
}

void YControl::MeasureAnew()
{
    // LoadWindowPlace reads this flag too, and measures before it relies on minimalSize.
    frame->minimalSizeComputed = false;
    Invalidate();
}

bool YControl::IsMeasured() const { return frame->minimalSizeComputed; }
