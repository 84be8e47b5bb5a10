/*
 * Paints an envelope graph into its editor: the filled area, the line, the points with their
 * smoothing bars, the curvature handles and the text of a running drag. YEnvelopeGraph::Paint
 * takes a snapshot first, and the curve and points are drawn from it. An EnvelopePainter computes
 * the curve once for each pixel column when it is constructed, and the fill and the lines both
 * read those samples. The stages run from back to front, with the clip changing between them
 * because they may reach different distances beyond the graph area.
 */
#include "core/text/YFormatter.h"
#include "gfx/ColorOperations.h"
#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gui/graphs/EnvelopeShapes.h"
#include "gui/graphs/YEnvelopeSnapshot.h"
#include "gui/graphs/YGraphEditor.h"

namespace {

constexpr YColorOp kBlend = YColorOp::Alphablend;
constexpr YColor kSelectedColor{.green = 255, .alpha = 255};
constexpr YColor kLockedColor{.red = 255, .alpha = 255};

// In the style's units.
constexpr int32_t kPointRadius = 2;
constexpr int32_t kHandleRadius = 3;
constexpr int32_t kTickHeight = 5; // of a smoothing bar's ends, above and below it

// Meant for a single paint: it holds references to the graph, the snapshot and the drawer, so all
// three must outlive it.
class EnvelopePainter {
public:
    EnvelopePainter(
        const YEnvelopeGraph& graph, const YEnvelopeSnapshot& snapshot, const YRect& area, YDrawer& drawer)
        : graph(graph)
        , snapshot(snapshot)
        , area(area)
        , drawer(drawer)
        , color(ScaleAlpha(graph.GetGraphColor(drawer), 200))
        , samples(area.GetWidth())
    {
        // The first sample belongs to area.left and each further one to the next pixel, so column
        // x is found at samples[x - area.left]. Readers have to stay between area.left and
        // area.right.
        snapshot.computer.ComputeDouble(samples.data(), graph.xMapping.ToValue(area.left),
            graph.xMapping.GetInverseScale(), area.GetWidth());
    }

    void PaintFill()
    {
        const YColor top = ScaleAlpha(graph.GetGraphColor(drawer), 100);
        YColor bottom = top;
        // A value of 200 at the top is paired with 72 at the bottom, and one of 100 with 0, since
        // the difference stops there.
        ScaleToValue(bottom, GetValue(top), std::max(0, GetValue(top) - 128));

        const int32_t base = RoundPixel(graph.yMapping.ToPixel(graph.baseValue));
        const auto getRow = [&](int32_t x) {
            return RoundPixel(graph.yMapping.ToPixel(graph.ranges.y.Clamp(samples[x - area.left])));
        };
        // Neighbours of one height are filled together.
        for (int32_t x = area.left, last; x <= area.right; x = last + 1) {
            const int32_t row = getRow(x);
            // Columns 10 to 13 with rows 40, 40, 40 and 37 give one rectangle for 10 to 12 and
            // another for 13. The test against area.right has to come before getRow(last + 1),
            // which would otherwise read past the samples.
            for (last = x; last < area.right && getRow(last + 1) == row;) {
                ++last;
            }
            // The curve can lie on either side of the base, so the two rows are put in order.
            drawer.FillRectangleGradient({x, std::min(row, base), last, std::max(row, base)}, top, bottom,
                YGradientDirection::TopToBottom, kBlend);
        }
    }

    // While its points can be edited, a line touches those of them that are in view.
    void PaintLine(int32_t index)
    {
        const YVector2DT<double> start = snapshot.GetPosition(index), end = snapshot.GetPosition(index + 1);
        const int32_t from = RoundPixel(start.x), to = RoundPixel(end.x);
        if (to < area.left || from > area.right) {
            return;
        }
        // Samples exist only within the area, so a line from -50 to 30 in an area that starts at
        // 10 is drawn from column 10.
        const int32_t first = std::max(from, area.left), last = std::min(to, area.right);
        // A point can lie between two columns, where the samples would miss the tip of a peak. An
        // interactive graph therefore starts at the point's own height, unless the area cut off
        // its column.
        drawer.MoveToF(
            graph.interactive && first == from ? Limit({1.0 * first, start.y}) : GetOnCurve(first));
        for (int32_t x = first + 1; x <= last; ++x) {
            drawer.LineToF(GetOnCurve(x), color, kBlend);
        }
        // Two points in one column make from equal to, and the loop above draws nothing. On an
        // interactive graph this stroke still draws the vertical step between them.
        if (graph.interactive && last == to) {
            drawer.LineToF(Limit(end), color, kBlend);
        }
    }

    void PaintPoint(int32_t index, bool isSelected)
    {
        const YVector2DT<double> position = snapshot.GetPosition(index);
        const YPoint centre{RoundPixel(position.x), RoundPixel(position.y)};
        if (snapshot.GetCount() > 1) {
            const auto [left, right] = snapshot.GetSmoothingBar(index, RoundPixel);
            const int32_t tick = snapshot.Scale(kTickHeight);
            // The bar stops 2 pixels short of each end because the ticks cover x - 1 to x + 1, and
            // the translucent colour would be blended twice where they overlapped.
            drawer.FillRectangle({left + 2, centre.y - 1, right - 2, centre.y + 1}, color, kBlend);
            for (const int32_t x : {left, right}) {
                drawer.FillRectangle({x - 1, centre.y - tick, x + 1, centre.y + tick}, color, kBlend);
            }
        }
        const bool isLocked = snapshot[index].flags & YEnvelopePoint::Locked;
        // Selection takes precedence over the lock when a point has both.
        drawer.FillCircle(centre, snapshot.Scale(kPointRadius),
            isSelected     ? kSelectedColor
                : isLocked ? kLockedColor
                           : color,
            kBlend);
    }

    void PaintCurvatureHandle(int32_t index)
    {
        if (const std::optional<YPoint> centre = snapshot.GetCurvatureHandle(index)) {
            // The inside keeps the hue and saturation but gets the opposite value, such as 25 for
            // 230, which sets it off from the ring.
            YColor inside = color;
            HSVToColor(
                inside, GetHue(color), GetSaturation(color), static_cast<uint8_t>(255 - GetValue(color)));
            drawer.FillCircle(*centre, snapshot.Scale(kHandleRadius), inside, kBlend);
            drawer.Circle(*centre, snapshot.Scale(kHandleRadius), color, kBlend);
        }
    }

private:
    // A deep zoom puts the curve very far above or below.
    YVector2DT<double> Limit(YVector2DT<double> pixel) const
    {
        // With an area from 20 to 220, heights are held between -980 and 1220, still far enough
        // out to leave the area by its edge.
        constexpr double kFar = 1000;
        return {pixel.x, YGraphRange{area.top - kFar, area.bottom + kFar}.Clamp(pixel.y)};
    }

    YVector2DT<double> GetOnCurve(int32_t x) const
    {
        return Limit({1.0 * x, graph.yMapping.ToPixel(samples[x - area.left])});
    }

    const YEnvelopeGraph& graph;
    const YEnvelopeSnapshot& snapshot;
    const YRect area;
    YDrawer& drawer;
    const YColor color;
    std::vector<double> samples; // one for each column
};

} // namespace

void YEnvelopeGraph::Paint(YGraphEditor& editor, YDrawer& drawer)
{
    const YEnvelopeSnapshot snapshot(*this);
    const YEnvelope& shown = snapshot.envelope;
    if (ranges != YGraphRanges{{shown.minX, shown.maxX}, {shown.minY, shown.maxY}}
        || units != YSize{shown.overrideUnitsX, shown.overrideUnitsY}) {
        // Another state was loaded, and the grid is painted already.
        UpdateMapping(editor);
        // This pass goes on with the new mapping, and the repaint requested here brings the grid
        // into line with it.
        editor.InvalidateGraphArea();
    }
    const int32_t count = snapshot.GetCount();
    // The negated comparison turns away a NaN scale as well as zero or a negative one.
    if (count == 0 || !(xMapping.GetInverseScale() > 0)) {
        return;
    }

    const RestoreDrawerClip restore(drawer);
    // Later clips are cut from this one and not from the previous stage's, so a stage can reach
    // further out than the one before it.
    const YRect clip = drawer.GetClipRect();
    const YRect& area = editor.GetGraphArea();
    EnvelopePainter painter(*this, snapshot, area, drawer);
    if (fillBelowCurve) {
        drawer.SetClipRect(clip.ClippedTo(area));
        painter.PaintFill();
    }
    drawer.SetClipRect(clip.ClippedTo(editor.GetFrameRect()));
    for (int32_t i = 0; i + 1 < count; ++i) {
        painter.PaintLine(i);
    }
    if (!interactive || shown.drawingMode) {
        return;
    }

    const int32_t overlap = snapshot.Scale(kTickHeight);
    // Negative amounts grow the area, so that points and handles at its edge are not cut off.
    drawer.SetClipRect(clip.ClippedTo(area.ShrunkBy({-snapshot.Scale(kHandleRadius), -overlap})));
    for (int32_t i = 0; i < count; ++i) {
        // A point that the current drag encloses is shown as selected whether or not its flag is
        // set.
        painter.PaintPoint(
            i, (snapshot[i].flags & YEnvelopePoint::Selected) || (drag && drag->Encloses(snapshot[i])));
    }
    // A separate loop keeps the handles above all the points.
    for (int32_t i = 0; i < count; ++i) {
        painter.PaintCurvatureHandle(i);
    }
    if (drag) {
        drawer.SetClipRect(clip.ClippedTo(editor.GetFrameRect()));
        PaintDrag(editor, drawer, snapshot);
    }
}

void YEnvelopeGraph::PaintDrag(YGraphEditor& editor, YDrawer& drawer, const YEnvelopeSnapshot& snapshot)
{
    if (drag->kind == DragKind::SelectRectangle) {
        // The corners are values, mapped afresh at each paint, so the rectangle follows a changed
        // mapping. They may come in either order: DrawSelectionRectangle sorts them, while the
        // text lists them as they are.
        const YVector2DT<double> a = drag->firstCorner, b = drag->secondCorner;
        DrawSelectionRectangle(drawer,
            {TruncatePixel(xMapping.ToPixel(a.x)), TruncatePixel(yMapping.ToPixel(a.y)),
                TruncatePixel(xMapping.ToPixel(b.x)), TruncatePixel(yMapping.ToPixel(b.y))},
            YStdColor::Green);
        editor.SetHoverText(FormatText("{0}, {1}\n{2}, {3}", editor.FormatX(a.x), editor.FormatY(a.y),
            editor.FormatX(b.x), editor.FormatY(b.y)));
        return;
    }

    // The snapshot's copies are read here, and no text is set if one is not found. A MoveLine drag
    // must have its lineEnd set, because its case below dereferences the copy.
    const YEnvelopePoint* const point = snapshot.FindCopy(drag->point);
    const YEnvelopePoint* const lineEnd = snapshot.FindCopy(drag->lineEnd);
    if (!point || (drag->lineEnd && !lineEnd)) {
        return;
    }
    const auto describe = [&](const YEnvelopePoint& described) {
        return pointText ? pointText(*this, described) : editor.FormatPoint(described.x, described.y);
    };
    YString text;
    switch (drag->kind) {
    case DragKind::Curvature: text = GetCurvatureText(*point); break;
    case DragKind::MoveLine:
        text = FormatText("A = {0}\nB = {1}", describe(*point), describe(*lineEnd));
        break;
    case DragKind::SmoothingLeft: text = FormatPercents(point->smoothX1); break;
    case DragKind::SmoothingRight: text = FormatPercents(point->smoothX2); break;
    default: text = describe(*point);
    }
    // GetCurvatureText returns nothing for some types. The hover text then stays empty, and
    // YGraphEditor::Paint can fall back to the cursor read-out.
    if (!text.IsEmpty()) {
        editor.SetHoverText(text);
    }
}
