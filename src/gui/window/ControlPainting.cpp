/*
 * Takes a request to repaint through to the drawing. RepaintRect passes the area to the renderer
 * and, if that accepts it, to the system's window. CollectDirtyRects then turns the dirtyRect of
 * the shown controls into a renderRect, and RenderDirty draws those and empties them, so
 * collecting has to come first.
 */
#include "gfx/YBitmap.h"
#include "gfx/YDrawer.h"
#include "gui/window/YControl.h"
#include "gui/window/YRenderer.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindowFrame.h"
#include "gui/window/YWindows.h"

#include <vector>

namespace {

// For walks from the window down, which have looked at the ancestors already.
bool IsShownInParent(const YControl& control)
{
    const YSize size = control.GetEffectiveSize();
    return control.visible && size.x > 0 && size.y > 0;
}

// Goes through the controls in the order of painting. Each must be rendered again where one before it is, be
// that an ancestor or a sibling that it overlaps: `rendered` holds those areas, in the window's coordinates.
void Collect(YControl& control, std::vector<YRect>& rendered)
{
    // The request is taken before the test, so one made to a hidden control is dropped. Its
    // children are not visited and keep theirs.
    const YRect requested = std::exchange(control.dirtyRect, {});
    if (!IsShownInParent(control)) {
        return;
    }
    const YRect visible = control.visibleRect.MovedBy(control.windowPosition);
    // For a control at (100, 50) in the window, a request from (0, 0) to (9, 9) becomes (100, 50)
    // to (109, 59).
    YRect area = requested.MovedBy(control.windowPosition).ClippedTo(visible);
    for (const YRect& below : rendered) {
        area = area.JoinedWith(below.ClippedTo(visible));
    }
    if (control.paintsWhole && !area.IsEmpty()) {
        area = visible;
    }
    control.renderRect = area.IsEmpty() ? YRect{} : area.MovedBy(YPoint{} - control.windowPosition);

    // An area inside one already listed adds nothing: whatever overlaps it overlaps the larger one
    // too.
    const auto covers = [&](const YRect& below) { return below.Covers(area); };
    if (!area.IsEmpty() && std::ranges::none_of(rendered, covers)) {
        rendered.push_back(area);
    }
    for (YControl* child : control.children) {
        Collect(*child, rendered);
    }
}

} // namespace

void YControl::Repaint() { RepaintRect(visibleRect); }

void YControl::RepaintRect(const YRect& rect)
{
    const YWindowLock lock(*this, YAccess::Read);
    if (!frame->updatesEnabled || !IsShown()) {
        return;
    }
    const YRect area = rect.ClippedTo(visibleRect);
    // The renderer takes the control's own coordinates, the system those of the window.
    if (InvalidateRendererRect(area)) {
        YWindows::Get().GetWindowSystem().InvalidateWindow(*root, area.MovedBy(windowPosition));
    }
}

void YControl::RepaintNow()
{
    // This only marks the area; UpdateWindow is what asks the system to act on it at once.
    Repaint();
    UpdateWindow();
}

void YControl::UpdateWindow()
{
    if (frame->updatesEnabled) {
        YWindows::Get().GetWindowSystem().UpdateWindow(*root);
    }
}

bool YControl::AreUpdatesEnabled() const { return frame->updatesEnabled; }

void YControl::DrawBackground(YDrawer& drawer)
{
    if (IsWindow() && backgroundBitmap) {
        drawer.BitBlt(backgroundBitmap->GetBounds(), *backgroundBitmap, {}, 255, YColorOp::Copy);
    } else {
        GetStyle().DrawControlBackground(*this, drawer);
    }
}

void YControl::Paint(YDrawer&) { }

bool YControl::InvalidateRendererRect(const YRect& rect)
{
    return GetStyle().GetRenderer().Invalidate(*this, rect);
}

void YControl::InvalidateRendererAll()
{
    const YWindowLock lock(*this, YAccess::Read);
    const YSize whole = GetEffectiveSize();
    // The corners are inclusive, so a control of 100 by 20 gives (0, 0) to (99, 19). Only the
    // renderer is told, not the system.
    InvalidateRendererRect({0, 0, whole.x - 1, whole.y - 1});
}

void YControl::CollectDirtyRects()
{
    const YWindowLock lock(*this, YAccess::Read);
    std::vector<YRect> rendered;
    Collect(*this, rendered);
}

void YControl::RenderDirty()
{
    if (!IsShownInParent(*this)) {
        return;
    }
    // Emptied before drawing, so that an area is rendered once for each collection.
    if (const YRect area = std::exchange(renderRect, {}).ClippedTo(visibleRect); !area.IsEmpty()) {
        GetStyle().GetRenderer().RenderControl(*this, area);
    }

    // By index, since what is painted or told may add children.
    for (int32_t i = 0; i < children.GetCount(); ++i) {
        children[i]->RenderDirty();
    }
    // Fires after the children are done, also when this control had nothing to draw.
    OnRendered.Fire({this});
}
