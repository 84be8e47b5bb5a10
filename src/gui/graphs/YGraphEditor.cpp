/*
 * Stacks layers over one graph area, surrounds it with margins and two zoomers, and keeps the view
 * as fractions of the layers' full ranges. A change of the area or the view ends in `MapLayers`,
 * so that layers have fresh mappings when they next paint or test a place. While both zoomers are
 * visible, an event is first tried as a zoom or pan gesture. Then the layers get it in the order
 * in which they were added, and what they leave goes to the wheel, digit and arrow keys or the
 * base control. Layers are borrowed, never deleted here.
 */
#include "gui/graphs/YGraphEditor.h"

#include "core/text/NumberText.h"
#include "gfx/YDrawer.h"
#include "gui/help/HelpTexts.h"
#include "gui/layout/YLayoutCorner.h"
#include "gui/widgets/YZoomer.h"
#include "gui/window/ControlParts.h"
#include "gui/window/YStyle.h"
#include "io/xml/YXMLItem.h"

#include <cmath>

namespace {

constexpr double kSmallestPage = 1e-8;

// In the style's units.
constexpr int32_t kPlainMargin = 5;
constexpr int32_t kSideLabelsMargin = 52; // holds "-100.0%"
constexpr int32_t kBottomLabelsMargin = 17;
constexpr int32_t kLeastHeight = 30;
constexpr int32_t kUsualGrowth = 96;

// State is stored by position, such as "graph0" and "graph1", so layers must be added in the same
// order before loading as before storing.
YString GetLayerItemName(size_t index) { return "graph" + IntegerToString(static_cast<int64_t>(index)); }

} // namespace

// Shows one layer above its editor, so that it can be repainted alone.
class YOverlayPainter final : public YControl {
public:
    YOverlayPainter(YControl* editor, const YString& name, YGraph& layer)
        : YControl(editor, name)
        , layer(layer)
    {
        controlType = YControlType::NoBackground;
        overlay = passive = paintsWhole = true;
        focusable = tabStop = enableSaveState = false;
    }
    // Detaches the invalidator while the control is still whole; the base's destructor runs only
    // after this body.
    ~YOverlayPainter() override { invalidator.SetControl(nullptr); }

    void Paint(YDrawer& drawer) override
    {
        auto& editor = static_cast<YGraphEditor&>(*parent);
        if (layer.visible && editor.HasGraphArea()) {
            // The layer draws in the editor's coordinates. With the painter at (50, 10) the offset
            // is (-50, -10), so the editor's point (60, 30) lands at (10, 20).
            YDrawer inEditor(drawer, YPoint{} - position, {});
            // The text is shared with the editor's other painting, so what was left there must go
            // before this layer sets its own.
            editor.hoverText.Clear();
            layer.Paint(editor, inEditor);
            editor.PaintHoverText(inEditor);
        }
    }

    YControlInvalidator invalidator{this};

private:
    YGraph& layer;
};

YGraphEditor::YGraphEditor(YControl* parent, const YString& name)
    : YControl(parent, name)
{
    paintsWhole = true;
    xAxis.labelSpacing = 60;
    rightAxis.hasLabels = false;

    auto& frame = AddLayout<YLayoutCorner>();
    xZoomer =
        &frame.bottomRow.Add<YZoomer>("ZoomerX", YAxis::Horizontal, 0, 1, YZoomButtons{}, kSmallestPage);
    yZoomer =
        &frame.rightColumn.Add<YZoomer>("ZoomerY", YAxis::Vertical, 0, 1, YZoomButtons{}, kSmallestPage);
    xZoomer->OnChange.AddHandler<&YGraphEditor::OnZoomChange>(this);
    yZoomer->OnChange.AddHandler<&YGraphEditor::OnZoomChange>(this);
}

YGraphEditor::~YGraphEditor()
{
    invalidator.SetControl(nullptr);
    layers.clear();
}

void YGraphEditor::AddGraph(YGraph& layer, Ranges ranges)
{
    const YWindowLock lock(*this);
    layers.push_back(&layer);
    // Only the first layer can set the axes; later ones are drawn over them whatever their own
    // ranges are.
    if (ranges == Ranges::Take && layers.size() == 1) {
        xAxis.range = layer.GetRanges().x;
        yAxis.range = layer.GetRanges().y;
    }
    if (layer.overlay) {
        layer.overlayPainter = &Add<YOverlayPainter>(YString(), layer);
    }
    // Maps the layer at once, as a layer added after the layout would otherwise have no mapping
    // until the next change of size or view.
    layer.UpdateMapping(*this);
    Invalidate();
}

// A layer with a painter of its own is repainted alone; any other takes the whole editor with it.
void YGraphEditor::InvalidateGraph(const YGraph& layer)
{
    (layer.overlayPainter ? layer.overlayPainter->invalidator : invalidator).InvalidateAll();
}

// ---- Geometry

YRect YGraphEditor::GetMargins() const
{
    const YStyle& look = GetStyle();
    // These are four widths, not a place: left, top, right and bottom. A side with labels gets the
    // wider one.
    return {look.ScaleX(yAxis.hasLabels ? kSideLabelsMargin : kPlainMargin), look.ScaleY(kPlainMargin),
        look.ScaleX(rightAxis.hasLabels ? kSideLabelsMargin : kPlainMargin),
        look.ScaleY(xAxis.hasLabels ? kBottomLabelsMargin : kPlainMargin)};
}

YSize YGraphEditor::GetMinimalContentSize()
{
    const YRect margins = GetMargins();
    // Leaves room for one label spacing across. Unscaled, with labels at the left and bottom only,
    // that is 60 + 52 + 5 = 117 wide and 30 + 5 + 17 = 52 high.
    return {GetStyle().ScaleX(xAxis.labelSpacing) + margins.left + margins.right,
        GetStyle().ScaleY(kLeastHeight) + margins.top + margins.bottom};
}

YSize YGraphEditor::GetDefaultContentSize()
{
    return GetMinimalContentSize() + YSize{GetStyle().ScaleX(kUsualGrowth), GetStyle().ScaleY(kUsualGrowth)};
}

void YGraphEditor::UpdateWindowRect()
{
    const YWindowLock lock(*this);
    YControl::UpdateWindowRect();
    const YRect margins = GetMargins();
    graphArea = {innerRect.left + margins.left, innerRect.top + margins.top, innerRect.right - margins.right,
        innerRect.bottom - margins.bottom};

    // Reaches two pixels past the graph area at the left and bottom, and over the whole margin at
    // the top and right, so overlay layers can draw there too.
    const YRect overlayRect{graphArea.left - 2, innerRect.top, innerRect.right, graphArea.bottom + 2};
    for (const YGraph* layer : layers) {
        if (YControl* const painter = layer->overlayPainter) {
            painter->position = {overlayRect.left, overlayRect.top};
            // Keeps the size from falling below zero when the editor is smaller than its margins.
            painter->size = Larger({}, {overlayRect.GetWidth(), overlayRect.GetHeight()});
        }
    }
    // Must follow the new `graphArea`, from which the layers take their pixels.
    MapLayers();
}

void YGraphEditor::MapLayers()
{
    for (YGraph* layer : layers) {
        layer->UpdateMapping(*this);
    }
}

// ---- The view

void YGraphEditor::SetZoomable(bool alongX, bool alongY)
{
    xZoomer->SetVisible(alongX);
    yZoomer->SetVisible(alongY);
}

void YGraphEditor::SetView(const YGraphRanges& fractions)
{
    xZoomer->SetRangeAndView(0, 1, fractions.x.from, fractions.x.GetLength());
    // The vertical zoomer counts from the top, the view from the bottom. A view of 0.2 to 0.5
    // gives the start 0.5 and the length 0.3, which `OnZoomChange` turns back into 0.2 to 0.5.
    yZoomer->SetRangeAndView(0, 1, 1 - fractions.y.to, fractions.y.GetLength());
    // Reads the view back from the zoomers, so it holds what they accepted rather than what was
    // asked for.
    OnZoomChange();
}

void YGraphEditor::OnZoomChange()
{
    const YWindowLock lock(*this);
    view.x = {xZoomer->viewStart, xZoomer->viewStart + xZoomer->viewLength};
    view.y = {1 - yZoomer->viewLength - yZoomer->viewStart, 1 - yZoomer->viewStart};
    MapLayers();
    Repaint();
}

YVector2DT<double> YGraphEditor::GetViewFraction(YPoint point) const
{
    // With the area from pixel 50 to 150 and a view of 0.2 to 0.6, pixel 100 gives 0.4. Nothing is
    // clamped: a point outside the area gives a fraction outside the view.
    return {YAxisMapping(view.x, graphArea.left, graphArea.right).ToValue(point.x),
        YAxisMapping(view.y, graphArea.bottom, graphArea.top).ToValue(point.y)};
}

void YGraphEditor::ZoomInAt(YPoint point) { ZoomAt(point, true); }

void YGraphEditor::ZoomOutAt(YPoint point) { ZoomAt(point, false); }

void YGraphEditor::ZoomAt(YPoint point, bool isIn)
{
    const YVector2DT<double> place = GetViewFraction(point);
    // The vertical place is turned over, because its zoomer counts from the top.
    for (const auto& [zoomer, at] : {std::pair(xZoomer, place.x), std::pair(yZoomer, 1 - place.y)}) {
        if (zoomer->visible) {
            // Neither zoomer notifies, so the layers are mapped once, after both have changed, and
            // not with half of the new view.
            isIn ? zoomer->ZoomInAt(at, YNotify::No) : zoomer->ZoomOutAt(at, YNotify::No);
        }
    }
    OnZoomChange();
}

// ---- Input

bool YGraphEditor::HandleEvent(const YSystemEvent& event)
{
    // A running drag sees the event first, so a second gesture cannot start in the middle of it.
    if (xZoomer->visible && yZoomer->visible && (ContinueGesture(event) || HandleGesture(event))) {
        return true;
    }
    if (OfferToLayers(event)) {
        if (!event.IsKeyboard()) {
            // A mouse event still reaches the base control after a layer took it, though the
            // answer is ignored; a key that a layer took stops here.
            YControl::HandleEvent(event);
        }
        return true;
    }
    if (event.type == YEventType::MouseWheel) {
        ZoomAt(GetPoint(event), event.wheelDelta >= 0);
        return true;
    }
    if (event.type == YEventType::Character) {
        return ZoomByDigit(event.character);
    }
    return (event.IsKeyboard() && HandleKey(event)) || YControl::HandleEvent(event);
}

bool YGraphEditor::HandleGesture(const YSystemEvent& event)
{
    // Stands before the test for Alt, since this repaint is due on plain movement as well.
    if (cursorReadOut && (event.type == YEventType::MouseMove || event.type == YEventType::MouseLeave)) {
        Repaint();
    }
    const YPoint point = GetPoint(event);
    if (!event.IsHeld(YKey::Alt) || !HasGraphArea() || !graphArea.Contains(point)) {
        return false;
    }
    switch (event.type) {
    case YEventType::LeftDown:
        // Kept as fractions, not pixels, so that the finished rectangle can go straight to
        // `SetView`.
        dragStart = dragEnd = GetViewFraction(point);
        drag = event.IsHeld(YKey::Ctrl) ? Drag::Pan : Drag::ZoomRectangle;
        Repaint();
        return true;
    case YEventType::LeftDoubleClick: ZoomOutAt(point); return true;
    case YEventType::RightDoubleClick: ZoomInAt(point); return true;
    case YEventType::RightDown:
    case YEventType::RightUp: return true; // or a layer's menu opens before the second click
    default: return false;
    }
}

bool YGraphEditor::ContinueGesture(const YSystemEvent& event)
{
    if (drag == Drag::None) {
        return false;
    }
    if (IsLeftDragLost(event) || event.type == YEventType::LeftUp) {
        const bool isReleased = event.type == YEventType::LeftUp;
        // Sorted, because the drag may run in any direction.
        const YGraphRanges chosen{{std::min(dragStart.x, dragEnd.x), std::max(dragStart.x, dragEnd.x)},
            {std::min(dragStart.y, dragEnd.y), std::max(dragStart.y, dragEnd.y)}};
        // The drag ends in each case, but the view changes only for a released rectangle with some
        // width and height. A plain click or a lost capture leaves it alone.
        if (std::exchange(drag, Drag::None) == Drag::ZoomRectangle && isReleased && chosen.x.GetLength() > 0
            && chosen.y.GetLength() > 0) {
            SetView(chosen);
        }
        Repaint();
        // A release is used up; the event that took the drag away goes on to the layers and the
        // base control.
        return isReleased;
    }
    if (event.type != YEventType::MouseMove) {
        return false;
    }

    dragEnd = GetViewFraction(GetPoint(event));
    if (drag == Drag::Pan) {
        // Keeps the grabbed fraction under the pointer: grabbed at 0.5 and now over 0.4, the view
        // moves on by 0.1. The next line has the opposite sign, as its zoomer counts from the top.
        xZoomer->SetViewStart(xZoomer->viewStart + dragStart.x - dragEnd.x);
        yZoomer->SetViewStart(yZoomer->viewStart + dragEnd.y - dragStart.y);
        OnZoomChange();
        // Measured again in the moved view. If a zoomer stopped at its end, the drag goes on from
        // the present place, so turning back pans at once.
        dragStart = GetViewFraction(GetPoint(event));
    }
    Repaint();
    return true;
}

bool YGraphEditor::OfferToLayers(const YSystemEvent& event)
{
    const YWindowLock lock(*this, YAccess::Read);
    // Stops at the first layer that takes the event; later ones do not see it. Without a graph
    // area no layer is asked, as its mapping would mean nothing.
    return HasGraphArea() && std::ranges::any_of(layers, [&](YGraph* layer) {
        return layer->visible && layer->interactive && layer->HandleEvent(*this, event);
    });
}

bool YGraphEditor::HandleKey(const YSystemEvent& event)
{
    using enum YKeyCode;
    if (event.key != Left && event.key != Right && event.key != Up && event.key != Down) {
        return false;
    }
    // Other events of an arrow key, such as its release, are taken too but scroll nothing.
    if (event.type == YEventType::KeyDown) {
        YZoomer& zoomer = event.key == Left || event.key == Right ? *xZoomer : *yZoomer;
        event.key == Left || event.key == Up ? zoomer.ScrollLineBack() : zoomer.ScrollLineForward();
    }
    return true;
}

// 1 shows all, and each key to the right of it three quarters of the one before.
bool YGraphEditor::ZoomByDigit(char16_t character)
{
    if (character < u'0' || character > u'9' || !(xZoomer->visible || yZoomer->visible)) {
        return false;
    }
    for (YZoomer* zoomer : {xZoomer, yZoomer}) {
        if (zoomer->visible) {
            // The key 3 gives 0.75² = 0.5625 of the whole. 0 lies to the right of 9 on the
            // keyboard and so gives 0.75⁹, about 0.075.
            zoomer->SetZoomFraction(std::pow(0.75, character == u'0' ? 9 : character - u'1'), YNotify::Yes);
        }
    }
    return true;
}

YStdCursor YGraphEditor::NonClientHitTest(YPoint point, YCursor*& ownCursor)
{
    const YWindowLock lock(*this, YAccess::Read);
    // A running gesture keeps its cursor even over a layer's parts. After it come the layers, then
    // the Alt key, then the base control.
    if (drag != Drag::None) {
        return drag == Drag::Pan ? YStdCursor::Move : YStdCursor::Cross;
    }
    for (YGraph* layer : layers) {
        if (HasGraphArea() && layer->visible && layer->interactive) {
            if (const std::optional<YStdCursor> cursor = layer->GetCursor(*this, point, ownCursor)) {
                return *cursor;
            }
        }
    }
    const uint32_t keys = WindowSystem().GetKeyModifiers();
    if ((keys & YKey::Alt) && (xZoomer->visible || yZoomer->visible)) {
        return keys & YKey::Ctrl ? YStdCursor::Move : YStdCursor::Cross;
    }
    return YControl::NonClientHitTest(point, ownCursor);
}

// ---- Texts, help and state

void YGraphEditor::SetXValueFormatter(YAxisText formatter)
{
    xAxis.formatter = formatter ? formatter : PercentsAxisText;
}

void YGraphEditor::SetYValueFormatter(YAxisText formatter)
{
    yAxis.formatter = formatter ? formatter : PercentsAxisText;
}

YString YGraphEditor::DefaultPointLabel(YGraphEditor& editor, double x, double y)
{
    return editor.FormatX(x) + "\n" + editor.FormatY(y);
}

void YGraphEditor::SetHoverText(const YString& text, YColor color)
{
    hoverText = text;
    hoverColor = color;
}

void YGraphEditor::CollectHelp(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    YControl::CollectHelp(item);
    WriteBuiltInHelp(
        item, YHelpKind::GraphEditor, {.horizontalZoom = xZoomer->visible, .verticalZoom = yZoomer->visible});
    for (YGraph* layer : layers) {
        layer->CollectHelp(item);
    }
}

bool YGraphEditor::StoreState(YXMLItem& item)
{
    const YWindowLock lock(*this);
    bool hasStored = YControl::StoreState(item);
    for (size_t i = 0; i < layers.size(); ++i) {
        // With `|=` each layer is stored; a short-circuiting "or" would skip the rest once one had
        // stored something.
        hasStored |= layers[i]->Store(item.GetOrAddSubItem(GetLayerItemName(i)));
    }
    return hasStored;
}

void YGraphEditor::LoadState(YXMLItem& item)
{
    const YWindowLock lock(*this);
    YControl::LoadState(item);
    for (size_t i = 0; i < layers.size(); ++i) {
        // A layer without a stored item keeps its present state.
        if (YXMLItem* const stored = item.FindSubItem(GetLayerItemName(i))) {
            layers[i]->Load(*stored);
        }
    }
    // Loaded layers may have other ranges, so all are mapped again, with the view taken from the
    // zoomers as they now stand.
    OnZoomChange();
}
