#include "gui/generators/SignalDrawing.h"

#include "gfx/Shading.h"
#include "gfx/YBitmap.h"
#include "gfx/YDrawerToYBitmap.h"

#include <vector>

void DrawFilledCurve(YDrawer& drawer, int32_t left, std::span<const double> heights, int32_t baseRow,
    YColor color, YColorOp op)
{
    const YColor fill = ScaleAlpha(color, 100);
    for (int32_t i = 0; i < std::ssize(heights); ++i) {
        const int32_t row = RoundPixel(heights[i]);
        drawer.FillRectangle({left + i, std::min(row, baseRow), left + i, std::max(row, baseRow)}, fill, op);
    }
    for (int32_t i = 0; i < std::ssize(heights); ++i) {
        const YVector2DT<double> point{static_cast<double>(left + i), heights[i]};
        i == 0 ? drawer.MoveToF(point) : drawer.LineToF(point, color, op);
    }
}

void DrawShapePicture(
    YBitmap& picture, YSize size, std::span<const float> shape, const YGraphRange& levels, YColor color)
{
    picture.SetSize(size, YBitmapMemory::Plain);
    const YAxisMapping rows(levels, size.y - 1, 0);
    std::vector<double> heights(size.x);
    for (size_t i = 0; i < heights.size(); ++i) {
        heights[i] = rows.ToPixel(shape[i * shape.size() / heights.size()]);
    }
    YDrawerToYBitmap drawer(&picture);
    DrawFilledCurve(drawer, 0, heights, RoundPixel(rows.ToPixel(0)), color, YColorOp::Overlay);
}
