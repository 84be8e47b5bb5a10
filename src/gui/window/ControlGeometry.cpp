/*
 * Computes where controls lie, lays out their children and finds the part of each that shows.
 * Invalidate is the way in: a window goes through Realize, a child through UpdateGeometryAll,
 * which works from parent to child because each control is placed and clipped by its parent's
 * rectangles. Changes of size and collapsing end in the same path, and also resize the native
 * window if there is one.
 */
#include "gui/layout/YLayout.h"
#include "gui/window/ControlParts.h"
#include "gui/window/YRenderer.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindowFrame.h"

YSize YControl::GetEffectiveSize() const
{
    if (!collapsed) {
        return size;
    }
    // A 0 means that collapsing leaves this direction alone: a size of 200 by 100 with a collapsed
    // size of 0 by 20 gives 200 by 20.
    return {collapsedSize.x != 0 ? collapsedSize.x : size.x, collapsedSize.y != 0 ? collapsedSize.y : size.y};
}

void YControl::SetSize(YSize newSize)
{
    const YWindowLock lock(*this);
    if (newSize == size) {
        return;
    }
    // Taken before the size changes, as a shrinking control uncovers parts of its old place that
    // the parent must repaint.
    const YRect oldRectangle = ComputeRectangle();
    const YSize oldSize = std::exchange(size, newSize);

    if (IsWindow()) {
        Invalidate();
        if (frame->hasNativeWindow) {
            WindowSystem().SetSize(*this, GetEffectiveSize());
            if (Larger(oldSize, size) != oldSize) {
                MoveIntoWorkArea(*this);
            }
            OnResize(oldSize, size);
        }
    } else if (layoutPlaced) {
        // The neighbours in the layout may have to move too, so the parent is laid out again.
        parent->Invalidate();
    } else {
        parent->RepaintRect(oldRectangle);
        Invalidate();
    }
}

void YControl::SetDefaultSize()
{
    size = GetStyle().GetDefaultControlSize(*this);
    minimalSize = {};
}

YRect YControl::ComputeRectangle() const
{
    YPoint origin = position;
    if (!overlay) {
        origin = origin + offset;
    }
    // Layouts arrange within the parent's client rectangle itself, so its corner is added only for
    // controls they did not place. Overlays count from the corner of the whole parent.
    if (!overlay && !layoutPlaced && parent) {
        origin = origin + YPoint{parent->clientRect.left, parent->clientRect.top};
    }
    const YSize extent = GetEffectiveSize();
    // Right and bottom are the last pixels inside: at x = 10, a width of 100 covers 10 to 109.
    return YRect{0, 0, extent.x - 1, extent.y - 1}.MovedBy(origin);
}

// An embedded window moves with its host, so `position` may be out of date.
YPoint YControl::GetScreenPosition() const
{
    if (!frame->hasNativeWindow) {
        return root->position + windowPosition;
    }
    const YRect window = WindowSystem().GetWindowRect(*root);
    return YPoint{window.left, window.top} + windowPosition;
}

YRect YControl::GetScreenWorkArea(const YControl* control)
{
    if (!control) {
        return WindowSystem().GetWorkArea();
    }
    const YPoint corner = control->GetScreenPosition();
    const YSize extent = control->GetEffectiveSize();
    // The middle pixel decides which work area counts. A control at 100 with a width of 50 gives
    // (200 + 50 - 1) / 2 = 124.
    return WindowSystem().GetWorkArea(
        YPoint{(2 * corner.x + extent.x - 1) / 2, (2 * corner.y + extent.y - 1) / 2});
}

// ---- Laying out

void YControl::Invalidate()
{
    const YWindowLock lock(*this);
    if (!frame->updatesEnabled) {
        return;
    }
    if (IsWindow()) {
        Realize();
    } else if (visible) {
        UpdateGeometryAll();
        Repaint();
    }
}

void YControl::Refresh()
{
    Actualise();
    Invalidate();
}

void YControl::UpdateWindowRect()
{
    // Comes before the style prepares the control, since it may take the help button out of the
    // caption.
    if (captionType != YCaptionType::None && captionFlags.help && !useParentHelp) {
        UpdateHelpButton();
    }
    GetStyle().PrepareControl(*this);
    GetStyle().GetRenderer().OnControlPlaced(*this);
    geometryValid = true;
    ArrangeClientArea();

    const YRect whole = ComputeRectangle();
    YRect shown = whole;
    if (parent) {
        // Both rectangles are in the parent's coordinates, so they can be clipped directly.
        shown = shown.ClippedTo(parent->visibleRect);
        if (!overlay) {
            // Layouts use up `clientRect`, so what they placed lies outside its remainder and is
            // clipped to the rectangle as the style gave it.
            shown = shown.ClippedTo(layoutPlaced ? parent->styleClientRect : parent->clientRect);
        }
    }
    // Now in the control's own coordinates, as its children expect. If it starts at 10 and shows
    // from 25 on, its visible part starts at 15.
    visibleRect = shown.MovedBy({-whole.left, -whole.top});
}

void YControl::UpdateGeometryAll()
{
    const YWindowLock lock(*this);
    if (!frame->updatesEnabled) {
        return;
    }
    UpdateWindowRect();
    for (int32_t i = 0; i < children.GetCount(); ++i) {
        if (children[i]->visible) {
            children[i]->UpdateGeometryAll();
        }
    }
    geometryUpdated = true;
}

void YControl::UpdateWindowPosition()
{
    const YRect rectangle = ComputeRectangle();
    // Adds to the parent's position, which must be up to date by then. The window itself is the
    // origin.
    windowPosition = parent ? parent->windowPosition + YPoint{rectangle.left, rectangle.top} : YPoint{};
}

void YControl::ComputeClientRects()
{
    GetStyle().ComputeClientRect(*this, innerRect, clientRect);
    AdjustContentSize(innerRect, clientRect);
    styleClientRect = clientRect;
}

void YControl::ArrangeClientArea()
{
    ComputeClientRects();
    if (IsWindow()) {
        ScrollClientArea(*this);
    }
    UpdateWindowPosition();
    for (YControl* child : children) {
        // Must precede the layouts, because GetEffectiveSize reads the collapsed size.
        if (child->collapsed) {
            child->collapsedSize = GetStyle().GetCaptionSize(*child);
        }
    }
    for (YLayout* layout : layouts) {
        // Each layout gets what the one before it left, so their order matters. The client control
        // fills the rest.
        clientRect = layout->Arrange(clientRect);
    }
    innerRect = innerRect.ClippedTo(clientRect);
    if (clientControl) {
        YLayout::PlaceInCell(*clientControl, clientRect);
        clientControl->UpdateWindowPosition();
    }
}

void YControl::AdjustContentSize(YRect&, YRect&) { }

void YControl::OnResize(YSize, YSize) { }

// ---- Collapsing

void YControl::SetCollapsed(bool isCollapsed)
{
    const YWindowLock lock(*this);
    if (collapsed == isCollapsed) {
        return;
    }
    collapsed = isCollapsed;
    OnCollapsedChanged();
    // The group may be a ring or end with null. Its other members only take over the state,
    // without an event or OnCollapsedChanged.
    for (YControl* other = nextInCollapseGroup; other && other != this; other = other->nextInCollapseGroup) {
        other->collapsed = isCollapsed;
    }
    if (!frame->updatesEnabled) {
        return;
    }

    const YControlWatch self(this);
    // The focused control may have vanished with the collapse, wherever it is in the window.
    if (YControl* const focused = frame->focusedControl; focused && !focused->CanTakeFocus()) {
        focused->GiveUpFocus();
    }
    if (!self) {
        return;
    }
    DispatchEvent({.type = YEventType::CollapsedChange});
    if (!self) {
        return;
    }
    if (parent) {
        parent->Invalidate();
        return;
    }
    // Collapsing changes the effective size but not `size`, so SetSize would see no change, and
    // the native window is resized here.
    Invalidate();
    if (frame->hasNativeWindow) {
        const YSize extent = GetEffectiveSize();
        WindowSystem().SetSize(*this, extent);
        MoveIntoWorkArea(*this);
        OnResize(extent, extent);
    }
}

void YControl::OnCollapsedChanged() { }

void YControl::OnCollapseButton() { SetCollapsed(!collapsed); }
