/*
 * Paints the graph editor: axis lines, labels and grid first, then the graph layers, then the
 * hover text and the zoom rectangle. One AxisPainter serves each of the three sides and either
 * takes its places from the axis's renderer or spreads them evenly. The hover text is shared
 * through the editor: it is cleared before the layers are painted, a layer may set it while
 * painting, and its box is drawn afterwards.
 */
#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gfx/YFont.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/window/YContentPainter.h"

#include <ranges>

namespace {

constexpr YColorOp kBlend = YColorOp::Alphablend;
constexpr double kDeepZoom = 0.1; // with no more than this in view, a renderer has too few labels
constexpr int32_t kLabelDistance = 4; // from the sides of the graph area
constexpr uint8_t kLabelAlpha = 230; // thin strokes never reach their full colour
constexpr int32_t kHoverDistance = 20; // from the pointer
constexpr int32_t kHoverBorder = 3;

enum class Side { Bottom, Left, Right };

// The labels along one side of the graph area, and the grid lines that start there.
class AxisPainter {
public:
    AxisPainter(YGraphEditor& editor, YDrawer& drawer, YGraphAxis& axis, Side side)
        : editor(editor)
        , drawer(drawer)
        , axis(axis)
        , side(side)
        , area(editor.GetGraphArea())
        , view(side == Side::Bottom ? editor.GetView().x : editor.GetView().y)
        , font(*drawer.GetStdFont(YStdFont::Small))
        , shape(editor.GetColor(YStdColor::Shape))
    {
    }

    void Paint()
    {
        // Holds the positions of grid lines that come from a renderer. The even grid is drawn
        // without AddGridLine, so the list then stays empty.
        axis.gridValues.clear();
        const RestoreDrawerClip clip(drawer);
        drawer.SetClipRect(drawer.GetClipRect().ClippedTo(area.JoinedWith(GetStrip())));
        // The view is a part of the whole axis: 0.25 to 0.3 has a length of 0.05 and takes the
        // even path although a renderer exists.
        if (axis.GetRenderer() && view.GetLength() > kDeepZoom) {
            PaintFromRenderer(*axis.GetRenderer());
            return;
        }
        if (axis.hasLabels) {
            PaintEvenLabels();
        }
        if (side != Side::Right) {
            PaintEvenGrid();
        }
    }

private:
    bool IsHorizontal() const { return side == Side::Bottom; }
    int32_t GetLength() const { return IsHorizontal() ? area.GetWidth() : area.GetHeight(); }
    // Used as a divisor, hence at least 1.
    int32_t GetSpacing(const YGraphAxis& of) const { return std::max(1, drawer.ScaleX(of.labelSpacing)); }

    int32_t GetEvenPixel(int32_t index, int32_t count) const
    {
        // Multiplying before dividing keeps rounding errors from adding up: 200 pixels in 3 parts
        // give 66 and 133. On the vertical sides index 0 is at the bottom.
        const int32_t distance = index * GetLength() / count;
        return IsHorizontal() ? area.left + distance : area.bottom - distance;
    }

    YRect GetStrip() const
    {
        const YRect& inner = editor.innerRect;
        return side == Side::Bottom ? YRect{area.left, area.bottom + 1, area.right, inner.bottom}
            : side == Side::Left    ? YRect{inner.left, area.top, area.left - kLabelDistance, area.bottom}
                                    : YRect{area.right + kLabelDistance, area.top, inner.right, area.bottom};
    }

    void DrawLabel(const YString& text, const YRect& box)
    {
        const YTextFlags flags =
            TextSingleLine | TextVCenter | (side == Side::Left ? TextRight : YTextFlags{});
        drawer.AlignedTextOut(font, box, text, flags, ScaleAlpha(shape, kLabelAlpha), kBlend);
    }

    void DrawGridLine(int32_t pixel, bool isMajor)
    {
        const YRect line = IsHorizontal() ? YRect{pixel, area.top, pixel, area.bottom}
                                          : YRect{area.left, pixel, area.right, pixel};
        drawer.FillRectangle(
            line.ClippedTo(area), ScaleAlpha(GetComplement(shape), isMajor ? 120 : 50), kBlend);
    }

    void AddGridLine(double pixel, double position, bool isMajor)
    {
        DrawGridLine(TruncatePixel(pixel), isMajor);
        axis.gridValues.push_back(position);
    }

    YAxisRenderResult Render(const YAxisRendererList& renderer, const YGraphRange& shown)
    {
        YAxisRenderParams parameters;
        parameters.minimalGap = drawer.ScaleX(parameters.minimalGap);
        return renderer.Render(
            font, GetStrip(), IsHorizontal() ? YAxis::Horizontal : YAxis::Vertical, parameters, shown);
    }

    // A label that the end of the strip would cut is left out.
    void DrawLabels(const YAxisRenderResult& placed)
    {
        for (const YAxisRenderResult::Label& label : placed.labels) {
            if (GetStrip().Covers(label.box)) {
                DrawLabel(label.text, label.box);
            }
        }
    }

    void PaintFromRenderer(const YAxisRendererList& renderer)
    {
        const YAxisRenderResult placed = Render(renderer, view);
        // On this path hasLabels can turn off the labels at the bottom only, while the even path
        // heeds it on every side.
        if (axis.hasLabels || !IsHorizontal()) {
            DrawLabels(placed);
        }
        // The horizontal grid lines belong to the left axis, and painting them twice would make
        // them stronger.
        if (side == Side::Right) {
            return;
        }
        // The outermost labels get no major line: of five labels, those at 1 to 3 do. The form i +
        // 1 < size() also holds for an empty list, where size() - 1 would wrap round.
        for (size_t i = 1; i + 1 < placed.labels.size(); ++i) {
            AddGridLine(placed.labels[i].pixel, placed.labels[i].position, true);
        }
        for (const YAxisRenderResult::Line& line : placed.minorLines) {
            AddGridLine(line.pixel, line.position, false);
        }
        // The gaps next to the first and last labels are subdivided too, so this loop runs to the
        // end.
        for (size_t i = 1; !renderer.hasMinorGrid && i < placed.labels.size(); ++i) {
            Subdivide(placed.labels[i - 1], placed.labels[i]);
        }
    }

    void Subdivide(const YAxisRenderResult::Line& from, const YAxisRenderResult::Line& to)
    {
        const int32_t count = axis.gridSubdivisions;
        const int32_t start = TruncatePixel(from.pixel);
        const int32_t distance = TruncatePixel(to.pixel - start);
        // Four subdivisions put three lines between two labels. From pixel 100 to 160 and position
        // 0.2 to 0.4, they fall on 115, 130 and 145, at 0.25, 0.3 and 0.35. A count of 1 or less
        // adds none and never reaches the division.
        for (int32_t k = 1; k < count; ++k) {
            AddGridLine(start + k * distance / count,
                from.position + k * (to.position - from.position) / count, false);
        }
    }

    // They go through a renderer too, which leaves out those that would touch.
    void PaintEvenLabels()
    {
        const YGraphRange shown = axis.range.GetPart(view);
        const int32_t count = std::max(1, GetLength() / GetSpacing(axis));
        YAxisRendererList even;
        for (int32_t i = 0; i <= count; ++i) {
            const double position = static_cast<double>(i) / count;
            // The position is already a fraction of the visible part, which is why Render gets a
            // default range below instead of view.
            even.labels.push_back({axis.formatter(&editor, shown.At(position)), position});
        }
        DrawLabels(Render(even, {}));
    }

    void PaintEvenGrid()
    {
        const int32_t across = GetSpacing(IsHorizontal() ? editor.yAxis : editor.xAxis);
        // Where the other axis has the closer spacing, lines are added to come near it. With a
        // length of 400, spacings of 80 and 30 and 2 subdivisions, 5 * 2 * 2 = 20 parts give a
        // line every 20 pixels, every second one major. A length below the spacing gives 0 and no
        // grid.
        const int32_t count =
            GetLength() / GetSpacing(axis) * std::max(1, GetSpacing(axis) / across) * axis.gridSubdivisions;
        for (int32_t i = 1; i < count; ++i) {
            DrawGridLine(GetEvenPixel(i, count), i % axis.gridSubdivisions == 0);
        }
    }

    YGraphEditor& editor;
    YDrawer& drawer;
    YGraphAxis& axis;
    const Side side;
    const YRect area;
    const YGraphRange view;
    YFont& font;
    const YColor shape;
};

// To the right of the pointer, or to its left where the area ends.
YRect PlaceHoverBox(YSize size, YPoint pointer, const YRect& area)
{
    int32_t left = std::max(area.left, pointer.x) + kHoverDistance;
    if (left + size.x > area.right) {
        // With a box 80 wide, a pointer at 250 and an area from 0 to 300, 270 + 80 is too far. The
        // left side becomes 250 - 20 - 80 + 1 = 151 and the box ends at 230, again 20 from the
        // pointer.
        left = std::max(0, std::min(area.right, pointer.x) - kHoverDistance - size.x + 1);
    }
    // The limit at the top is applied last, so a box taller than the area starts at its upper
    // edge.
    const int32_t top = std::max(area.top + 1, std::min(pointer.y - size.y / 2, area.bottom - size.y));
    return {left, top, left + size.x - 1, top + size.y - 1};
}

YColor GetOppositeGrey(YColor color)
{
    const YColor opposite = GetComplement(color);
    // The brightness weights add up to 65535, so a white opposite gives 254 and the result fits a
    // byte.
    const auto grey =
        static_cast<uint8_t>((7471 * opposite.blue + 38469 * opposite.green + 19595 * opposite.red) >> 16);
    return {grey, grey, grey, color.alpha};
}

} // namespace

void YGraphEditor::Paint(YDrawer& drawer)
{
    if (!HasGraphArea()) {
        return;
    }
    const YColor lineColor = ScaleAlpha(GetColor(YStdColor::Shape), 150);
    const auto& [left, top, right, bottom] = graphArea;
    if (axisLines && xAxis.hasLabels) {
        drawer.FillRectangle({left, bottom, right, bottom}, lineColor, kBlend);
    }
    if (axisLines && (yAxis.hasLabels || rightAxis.hasLabels)) {
        drawer.FillRectangle({left, top, left, bottom}, lineColor, kBlend);
    }
    AxisPainter(*this, drawer, xAxis, Side::Bottom).Paint();
    AxisPainter(*this, drawer, yAxis, Side::Left).Paint();
    AxisPainter(*this, drawer, rightAxis, Side::Right).Paint();

    hoverText.Clear();
    PaintLayers(drawer);
    if (hoverText.IsEmpty() && cursorReadOut) {
        ReadOutCursor();
    }
    PaintHoverText(drawer);

    if (drag == Drag::ZoomRectangle) {
        // The y mapping takes bottom before top because view positions grow upward. The drag's
        // corners are in the view's units, not in pixels.
        const YAxisMapping x(view.x, left, right), y(view.y, bottom, top);
        DrawSelectionRectangle(drawer,
            {RoundPixel(x.ToPixel(dragStart.x)), RoundPixel(y.ToPixel(dragStart.y)),
                RoundPixel(x.ToPixel(dragEnd.x)), RoundPixel(y.ToPixel(dragEnd.y))},
            YStdColor::Blue);
    }
}

void YGraphEditor::PaintLayers(YDrawer& drawer)
{
    // Layers with onTop set wait for the second pass. Within a pass the list is walked backwards,
    // so its first layer ends up above the others. Layers with an overlayPainter are left out
    // here.
    for (const bool isOnTop : {false, true}) {
        for (YGraph* layer : layers | std::views::reverse) {
            if (layer->visible && !layer->overlayPainter && layer->onTop == isOnTop) {
                layer->Paint(*this, drawer);
            }
        }
    }
}

void YGraphEditor::ReadOutCursor()
{
    if (const YPoint pointer = GetCursorPosition(); graphArea.Contains(pointer)) {
        const YVector2DT<double> place = GetViewFraction(pointer);
        SetHoverText(
            FormatPoint(xAxis.range.At(place.x), yAxis.range.At(place.y)), GetColor(YStdColor::Shape));
    }
}

void YGraphEditor::PaintHoverText(YDrawer& drawer)
{
    if (hoverText.IsEmpty()) {
        return;
    }
    YFont& textFont = *GetFont();
    const YSize boxSize =
        YContentPainter::MeasureText(textFont, hoverText) + YSize{2 * kHoverBorder, 2 * kHoverBorder};
    const YColor textColor =
        hoverColor.alpha != 0 ? hoverColor : GetComplement(drawer.GetColor(YStdColor::Shape));
    DrawLabelBox(drawer, hoverText, textColor, GetOppositeGrey(textColor), textFont,
        PlaceHoverBox(boxSize, GetCursorPosition(), graphArea));
}

void DrawLabelBox(
    YDrawer& drawer, const YString& text, YColor textColor, YColor boxColor, YFont& font, const YRect& box)
{
    // Made opaque whatever was passed, so that the graph does not show through behind the text.
    boxColor.alpha = 255;
    drawer.FillRectangle(box, boxColor, kBlend);
    drawer.AlignedTextOut(font, {box.left + kHoverBorder, box.top + kHoverBorder, box.right, box.bottom},
        text, {}, textColor.alpha != 0 ? textColor : GetComplement(drawer.GetColor(YStdColor::Shape)),
        kBlend);
}

void DrawSelectionRectangle(YDrawer& drawer, YRect rectangle, YStdColor color)
{
    constexpr YColor kOutline{.red = 7, .alpha = 255};
    // std::minmax returns references to its arguments. Here they refer to the by-value parameter
    // and stay valid, but temporaries in its place would leave them dangling.
    const auto [left, right] = std::minmax(rectangle.left, rectangle.right);
    const auto [top, bottom] = std::minmax(rectangle.top, rectangle.bottom);
    drawer.FillRectangle({left, top, right, bottom}, ScaleAlpha(drawer.GetColor(color), 50), kBlend);
    drawer.Rectangle({left, top, right, bottom}, kOutline, kBlend);
}
