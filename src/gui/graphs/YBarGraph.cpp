/*
 * Shows numbers as bars and lets the mouse change them. Painting and mouse handling both take
 * their mapping from Measure, so a click meets the bar that is seen there, and both do nothing
 * where Measure finds the bars too narrow. A change goes through SetBarValue, is then posted to
 * listeners and repaints the editor.
 */
#include "gui/graphs/YBarGraph.h"

#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gui/graphs/YGraphEditor.h"

// Pixels count from the graph area's left and bottom edge, which they reach beyond by one.
struct YBarGraph::Geometry {
    YAxisMapping bars; // by index
    YAxisMapping heights; // by value
};

std::optional<YBarGraph::Geometry> YBarGraph::Measure(const YGraphEditor& editor) const
{
    constexpr double kNarrowestBar = 2;
    const YGraphRange indexes{0, static_cast<double>(std::max(0, CountBars()))};
    const Geometry geometry{{indexes.GetPart(editor.GetView().x), 0, editor.GetGraphArea().GetWidth()},
        {range.GetPart(editor.GetView().y), 0, editor.GetGraphArea().GetHeight()}};
    // The scale is pixels per bar, so zooming in can bring bars back: 300 bars on 400 pixels have
    // 1.33 each and are left out, but half of them in view have 2.67.
    return geometry.bars.GetScale() >= kNarrowestBar ? std::optional(geometry) : std::nullopt;
}

void YBarGraph::Paint(YGraphEditor& editor, YDrawer& drawer)
{
    const std::optional<Geometry> geometry = Measure(editor);
    if (!geometry) {
        return;
    }
    const YRect& area = editor.GetGraphArea();
    const RestoreDrawerClip clip(drawer);
    drawer.SetClipRect(drawer.GetClipRect().ClippedTo(area));

    const auto columnOf = [&](int32_t index) {
        return area.left + TruncatePixel(geometry->bars.ToPixel(index));
    };
    const auto rowOf = [&](double value) {
        return area.bottom - TruncatePixel(geometry->heights.ToPixel(value));
    };
    const YColor color = GetGraphColor(drawer);
    const int32_t base = rowOf(baseValue);
    for (int32_t i = 0; i < CountBars(); ++i) {
        const int32_t level = rowOf(values[i]);
        // A bar ends one pixel before the next begins, so translucent bars don't overlap. Clipping
        // to an area one pixel wider on both sides puts the outline of a cut bar outside the clip,
        // where it doesn't show as an edge.
        const YRect bar =
            YRect{columnOf(i), std::min(level, base), columnOf(i + 1) - 1, std::max(level, base)}.ClippedTo(
                area.ShrunkBy({-1, 0}));
        if (bar.IsEmpty()) {
            continue;
        }
        drawer.FillRectangle(bar, ScaleAlpha(color, i % 2 == 0 ? 100 : 80), YColorOp::Alphablend);
        if (interactive) {
            drawer.Rectangle(bar, color, YColorOp::Alphablend);
        }
    }
}

bool YBarGraph::HandleEvent(YGraphEditor& editor, const YSystemEvent& event)
{
    const YRect& area = editor.GetGraphArea();
    const YPoint point = editor.GetPoint(event);
    if (event.IsPress()) {
        // Just a press changes this: a drag from outside edits nothing, while one from inside goes
        // on beyond the area.
        isDrawing = area.Contains(point);
    }
    const bool isMove = event.type == YEventType::MouseMove;
    const bool draws = event.type == YEventType::LeftDown || (isMove && editor.leftPressed);
    const bool resets = event.type == YEventType::RightDown || (isMove && editor.rightPressed);
    const std::optional<Geometry> geometry = Measure(editor);
    if (!geometry || !isDrawing || !(draws || resets)) {
        return false;
    }

    const int32_t index = TruncatePixel(geometry->bars.ToValue(point.x - area.left));
    if (index >= 0 && index < CountBars()) {
        // The added 1 lets the top row give the full height and thus the maximum.
        SetBarValue(
            index, draws ? range.Clamp(geometry->heights.ToValue(area.bottom + 1 - point.y)) : baseValue);
        OnChange.Post({this, index});
        editor.Repaint();
    }
    return true;
}
