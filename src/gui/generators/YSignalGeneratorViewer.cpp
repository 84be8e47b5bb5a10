/*
 * Draws one period of a generator's signal as a filled curve and, if it has a phase to edit, lets
 * the mouse move it. Dragging, the wheel and a double click all end in SetPhase, which limits the
 * value and posts OnChange before OnPhaseChange. The generator itself is only read here, under its
 * lock.
 */
#include "gui/generators/YSignalGeneratorViewer.h"

#include "dsp/generator/YSignalGenerator.h"
#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gui/generators/SignalDrawing.h"
#include "gui/window/ControlParts.h"
#include "gui/window/YStyle.h"

#include <cmath>

namespace {

constexpr int32_t kLeastHeight = 92;
constexpr int32_t kMargin = 5;
constexpr double kPhasePerNotch = 0.01;

} // namespace

YSignalGeneratorViewer::YSignalGeneratorViewer(
    YControl* parent, const YString& name, const YSignalGenerator& generator)
    : YControl(parent, name)
    , generator(generator)
{
    tabStop = false;
    paintsWhole = true;
}

YSize YSignalGeneratorViewer::GetMinimalContentSize() { return {1, GetStyle().ScaleY(kLeastHeight)}; }

YRect YSignalGeneratorViewer::GetCurveRect() const { return innerRect.ShrunkBy({kMargin, kMargin}); }

void YSignalGeneratorViewer::Paint(YDrawer& drawer)
{
    const YRect area = GetCurveRect();
    if (area.IsEmpty()) {
        return;
    }
    const YColor color = drawer.GetColor(YStdColor::Shape);
    // With a height of 101 and the bottom at 100, the reach is 50 and the middle 50, so a value of
    // 1 is drawn at 0 and -1 at 100.
    const int32_t reach = area.GetHeight() / 2;
    const int32_t middle = area.bottom - reach;
    drawer.FillRectangle(
        {area.left, middle, area.right, middle}, ScaleAlpha(color, 80), YColorOp::Alphablend);

    std::vector<double> heights(area.GetWidth());
    {
        // One lock spans all columns, so the curve shows a single state. In a width of 200, column
        // 50 shows position 0.25.
        const YLockGuard guard(generator.GetLock());
        for (size_t i = 0; i < heights.size(); ++i) {
            heights[i] = middle - reach * generator.GetValue(static_cast<double>(i) / heights.size());
        }
    }
    DrawFilledCurve(drawer, area.left, heights, middle, color, YColorOp::Alphablend);
}

bool YSignalGeneratorViewer::HandleEvent(const YSystemEvent& event)
{
    if (!phase) {
        return YControl::HandleEvent(event);
    }
    if (IsLeftDragLost(event)) {
        dragAnchor.reset();
    }
    switch (event.type) {
    case YEventType::LeftDown: dragAnchor = PointOf(event) - windowPosition; return true;
    case YEventType::LeftUp: dragAnchor.reset(); return true;
    case YEventType::LeftDoubleClick: SetPhase(0); return true;
    case YEventType::MouseWheel: SetPhase(*phase + GetWheelSteps(event) * kPhasePerNotch); return true;
    case YEventType::MouseMove:
        if (dragAnchor) {
            ContinueDrag(PointOf(event) - windowPosition);
            return true;
        }
        break;
    default: break;
    }
    return YControl::HandleEvent(event);
}

// The pointer is put back, so the drag has no end of travel.
void YSignalGeneratorViewer::ContinueDrag(YPoint point)
{
    if (point.x != dragAnchor->x) {
        SetPhase(*phase + static_cast<double>(point.x - dragAnchor->x) / std::max(1, innerRect.GetWidth()));
    }
    // While the pointer can be put back, the anchor stays. Otherwise the anchor moves to the
    // pointer, or the same distance would be added again at the next move.
    if (point != *dragAnchor && !SetCursorPosition(*dragAnchor)) {
        dragAnchor = point;
    }
}

void YSignalGeneratorViewer::SetPhase(double newPhase)
{
    *phase = std::clamp(newPhase, -1.0, 1.0);
    PostChange();
    OnPhaseChange.Post({this});
}

YStdCursor YSignalGeneratorViewer::NonClientHitTest(YPoint point, YCursor*& ownCursor)
{
    if (dragAnchor) {
        return YStdCursor::Hollow;
    }
    return phase ? YStdCursor::ArrowLeftRight : YControl::NonClientHitTest(point, ownCursor);
}
