/*
 * Places, sizes, maximises and minimises windows, and turns pointer drags into moves or resizes. A
 * drag lives in frame->drag: StartMove or StartResize fills it and takes the capture, ContinueDrag
 * follows the pointer, and EndDrag or AbandonDrag clears it. For a resize, ComputeDragRect yields
 * the target rectangle and ResizeToDragTarget applies it; where the window system does not resize
 * live, only an outline follows the pointer until the end. Rectangles include their right and
 * bottom edges, hence the additions and subtractions of 1.
 */
#include "gui/window/ControlParts.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindowFrame.h"

// Windows draw their own frame, so they also move and resize themselves.

namespace {

constexpr int32_t kCornerZoneFactor = 4;

// A window along one axis.
struct Span {
    int32_t start;
    int32_t length;
};

// The pointer counts from the window's start. Only the least length holds a dragged start edge back.
Span DragSpan(Span window, int32_t pointer, bool startHeld, bool endHeld, int32_t least, int32_t most)
{
    // Moving the start by the same shift that shortens the length keeps the far end in place. With
    // start 100, length 200, least 150 and the pointer at 80, the shift is min(80, 50) = 50, which
    // gives start 150 and length 150.
    if (startHeld) {
        const int32_t shift = std::min(pointer, window.length - least);
        window = {window.start + shift, window.length - shift};
    } else if (endHeld) {
        window.length = pointer;
    }
    return {window.start, std::max(least, std::min(window.length, most))};
}

// The pointer is relative to window.position, so that must be the actual screen corner. On an axis
// that cannot be resized, most equals least, and the result has the minimal length wherever the
// pointer is.
YRect ComputeDragRect(const YControl& window, YEdges edges, YPoint pointer)
{
    const YSize least = window.minimalSize;
    const Span x = DragSpan({window.position.x, window.size.x}, pointer.x, edges.left, edges.right, least.x,
        window.resizableX ? window.maximalSize.x : least.x);
    const Span y = DragSpan({window.position.y, window.size.y}, pointer.y, edges.top, edges.bottom, least.y,
        window.resizableY ? window.maximalSize.y : least.y);
    return {x.start, y.start, x.start + x.length - 1, y.start + y.length - 1};
}

// As far as it fits. The left and top edges stay within reach.
YPoint FitPosition(YPoint wanted, YSize extent, const YRect& area)
{
    // With an area from 0 to 1919 and a width of 500, the corner goes no further right than 1420.
    // The max is applied last, so a window wider than the area starts at its left edge.
    return {std::max(area.left, std::min(wanted.x, area.right - extent.x + 1)),
        std::max(area.top, std::min(wanted.y, area.bottom - extent.y + 1))};
}

bool ResizesLive() { return WindowSystem().GetCapabilities().resizesLive; }

// The second call erases it.
void DrawDragOutline(const YRect& target)
{
    if (!ResizesLive()) {
        WindowSystem().DrawFocusRect({target.left, target.top}, {target.GetWidth(), target.GetHeight()});
    }
}

} // namespace

// ---- Place and size

void YControl::SetScreenPosition(YPoint screenPoint)
{
    const YWindowLock lock(*this);
    const YRect area = WindowSystem().GetWorkArea(screenPoint);
    WindowSystem().SetPosition(*root, FitPosition(screenPoint, GetEffectiveSize(), area));
}

void MoveIntoWorkArea(YControl& window)
{
    if (!window.IsWindowVisible() || window.frame->isEmbedded || window.controlType == YControlType::Menu
        || window.IsDragging() || window.IsMaximized()) {
        return;
    }
    const YPoint present = window.GetScreenPosition();
    const YPoint fitting =
        FitPosition(present, window.GetEffectiveSize(), YControl::GetScreenWorkArea(&window));
    if (fitting != present) {
        // GetHome takes a corner that differs from appeared.corner for a new home. Updating it
        // along with the window keeps this correction from replacing the home, while a window that
        // had moved before still counts as moved.
        if (window.frame->appeared.corner == present) {
            window.frame->appeared.corner = fitting;
        }
        WindowSystem().SetPosition(window, fitting);
    }
}

// The caption of a window that is larger than the screen stays within reach.
void CenterWindow(YControl& window, const YRect& workArea)
{
    const YSize extent = window.GetEffectiveSize();
    WindowSystem().SetPosition(window,
        {std::max(workArea.left, (workArea.left + workArea.right) / 2 - extent.x / 2),
            std::max(workArea.top, (workArea.top + workArea.bottom) / 2 - extent.y / 2)});
}

void YControl::MoveToScreenCenter() { CenterWindow(*root, GetScreenWorkArea(FindOpener(*root))); }

YSize GetZoom(const YControl& window)
{
    constexpr int32_t kWhole = 100;
    return {window.GetStyle().ScaleX(kWhole), window.GetStyle().ScaleY(kWhole)};
}

// Carries a size over from the zoom at which it was set to the present one: 300 at 100 becomes 450
// at 150. The product is formed in 64 bits so that it cannot overflow before the division.
YSize FollowZoom(const YControl& window, YSize size, YSize sizeZoom)
{
    const YSize zoom = GetZoom(window);
    for (const YAxis axis : kAxes) {
        if (const int32_t before = Along(sizeZoom, axis); before > 0) {
            Along(size, axis) = static_cast<int32_t>(int64_t{Along(size, axis)} * Along(zoom, axis) / before);
        }
    }
    return size;
}

void YControl::SetWindowRect(const YRect& screenRect) { WindowSystem().SetRect(*root, screenRect); }

void YControl::ApplyWindowSize(YSize newSize)
{
    const YWindowLock lock(*this);
    if (newSize == size) {
        return;
    }
    if (!collapsed) {
        size = frame->isEmbedded ? Larger(newSize, minimalSize) : newSize; // hosts take the size back
    }
    Invalidate();
}

void YControl::ReadNativeWindowRect()
{
    const YRect native = WindowSystem().GetWindowRect(*root);
    if (native.IsEmpty()) {
        return;
    }
    position = {native.left, native.top};
    const YSize extent{native.GetWidth(), native.GetHeight()};
    // While the window is collapsed, its native extent goes into collapsedSize, so that size keeps
    // the extent to which it expands again.
    if (!collapsed) {
        SetSize(Larger(extent, minimalSize));
    } else if (std::exchange(collapsedSize, extent) != extent) {
        Invalidate();
    }
}

// ---- Maximised and minimised. Giving up the capture ends a drag.

void YControl::Maximize()
{
    const YWindowLock lock(*this);
    if (resizableX || resizableY) {
        WindowSystem().SetMouseCapture(*root, false);
        WindowSystem().Maximize(*root);
    }
}

void YControl::Restore()
{
    const YWindowLock lock(*this);
    if (resizableX || resizableY) {
        WindowSystem().SetMouseCapture(*root, false);
        WindowSystem().Restore(*root);
    }
}

void YControl::Minimize()
{
    if (!CanMinimize()) {
        return;
    }
    // An open window blocks its owner, so the owner is minimised with it, and so on up the chain.
    // The owner is looked up before the calls into the window system and held by a watch, since
    // either window may be gone after them.
    for (YControlWatch window(root); window;) {
        const YControlWatch blocked(window->frame->isOpen ? window->frame->owner : nullptr);
        WindowSystem().SetMouseCapture(*window, false);
        if (window) {
            WindowSystem().Minimize(*window);
        }
        window = blocked;
    }
}

bool YControl::IsMaximized() const { return WindowSystem().IsMaximized(*root); }

// While an editor is open, all our windows belong to its host's, and window managers minimise that along.
bool YControl::CanMinimize() const
{
    return std::ranges::none_of(YWindows::Get().windows, &YControl::IsEmbedded);
}

// ---- Dragging

bool YControl::IsMovable() const { return root->movable && !frame->isEmbedded; }

bool YControl::IsDragging() const { return IsWindow() && frame->drag; }

YEdges YControl::GetResizeEdges(YPoint point) const
{
    if (collapsed || IsMaximized()) {
        return {};
    }
    // With a border of 4 the corner zone is 16. In a window of 400 by 400, the point (10, 12) then
    // takes both left and top, while (10, 200) is near no corner, is measured against 4 and takes
    // no edge.
    const int32_t cornerZone = kCornerZoneFactor * resizeBorder;
    const bool isNearCorner = std::min(point.x, size.x - point.x) <= cornerZone
        && std::min(point.y, size.y - point.y) <= cornerZone;
    const int32_t zone = isNearCorner ? cornerZone : resizeBorder;

    YEdges edges;
    edges.right = resizableX && point.x > size.x - zone;
    // Right and bottom win where the zones of a small window overlap. An embedded window offers no
    // left or top edge, as ResizeToDragTarget changes only its size.
    edges.left = resizableX && !edges.right && !frame->isEmbedded && point.x < zone;
    edges.bottom = resizableY && point.y > size.y - zone;
    edges.top = resizableY && !edges.bottom && !frame->isEmbedded && point.y < zone;
    return edges.Any() && !FindChildAt(point + windowPosition) ? edges : YEdges{};
}

void YControl::StartResize(YPoint point, YEdges edges)
{
    const YWindowLock lock(*this);
    if (IsMaximized()) {
        return;
    }
    position = GetScreenPosition();
    frame->drag = {edges, point, ComputeDragRect(*this, edges, point)};
    DrawDragOutline(frame->drag->target);
    SetCapture();
}

void YControl::StartMove(YPoint point)
{
    const YWindowLock lock(*this);
    if (IsMaximized()) {
        return;
    }
    position = GetScreenPosition();
    // Empty edges mark a move. ContinueDrag and EndDrag tell it from a resize by Any(), and no
    // outline is drawn for it.
    frame->drag = {{}, point, {}};
    SetCapture();
}

bool YControl::ContinueDrag(YPoint point)
{
    if (!IsDragging()) {
        return false;
    }
    const YWindowLock lock(*this);
    if (!frame->drag->edges.Any()) {
        WindowSystem().SetPosition(*this, position + point - frame->drag->grab);
        return true;
    }
    // The old outline has to be drawn over before target changes, or its place would be lost and
    // it could not be erased.
    DrawDragOutline(frame->drag->target);
    frame->drag->target = ComputeDragRect(*this, frame->drag->edges, point);
    DrawDragOutline(frame->drag->target);
    if (ResizesLive()) {
        ResizeToDragTarget();
    }
    return true;
}

bool YControl::EndDrag(YPoint point)
{
    if (!IsDragging()) {
        return false;
    }
    const YWindowLock lock(*this);
    if (frame->drag->edges.Any()) {
        DrawDragOutline(frame->drag->target);
        frame->drag->target = ComputeDragRect(*this, frame->drag->edges, point);
        ResizeToDragTarget();
        RepaintNow();
    }
    // Cleared before the capture is released: an AbandonDrag during the release would otherwise
    // draw the outline again that has just been erased.
    frame->drag.reset();
    ReleaseParentCapture();
    return true;
}

void YControl::AbandonDrag()
{
    if (!IsDragging()) {
        return;
    }
    if (frame->drag->edges.Any()) {
        DrawDragOutline(frame->drag->target);
    }
    frame->drag.reset();
}

void YControl::ResizeToDragTarget()
{
    const YRect target = frame->drag->target;
    if (frame->isEmbedded) {
        SetSize({target.GetWidth(), target.GetHeight()});
    } else {
        SetWindowRect(target);
    }
}
