/*
 * Registers one section by constructing kShapes, whose callback paints nine cells of kSide pixels
 * side by side, 990 of the 1000 that a section is wide. The first two hold the same fan of lines,
 * once rounded to whole pixels and once not; rectangles, circles, discs and stars follow. Each
 * helper takes the left edge of its cell.
 */
#include "tests/gfx/Sheet.h"

#include <cmath>

// What the sheet shows of lines and shapes: half transparent colours show a pixel that is drawn twice.

namespace {

constexpr YColor kLine{160, 60, 20, 160};
constexpr YColor kFill{60, 140, 230, 160};
constexpr int32_t kSide = 110;

// Calls draw(from, to) for lines from the middle of a square in all directions.
template <typename Draw> void ForEachDirection(double left, const Draw& draw)
{
    constexpr int kDirections = 32;
    constexpr double kRadius = kSide / 2 - 2;
    const YVector2DT<double> middle{left + kSide / 2, kSide / 2};
    for (int i = 0; i < kDirections; ++i) {
        const double angle = 2 * M_PI * i / kDirections;
        const auto at = [&](double part) {
            return YVector2DT<double>{
                middle.x + part * kRadius * std::cos(angle), middle.y + part * kRadius * std::sin(angle)};
        };
        // The lines start at a fifth of the radius, since half transparent lines that met in the
        // middle would pile up there.
        draw(at(0.2), at(1));
    }
}

YVector2DT<int> ToPixel(const YVector2DT<double>& point)
{
    return {static_cast<int>(std::lround(point.x)), static_cast<int>(std::lround(point.y))};
}

YArray<YVector2DT<int>> MakeStar(double left)
{
    YArray<YVector2DT<int>> star;
    for (int i = 0; i < 10; ++i) {
        const double angle = M_PI * (0.2 * i - 0.5);
        // Even points are the tips, odd ones the notches. The angle starts at -90 degrees, which
        // is up because y grows downwards, and advances by 36.
        const double radius = i % 2 == 0 ? 52 : 24;
        star.Add(
            ToPixel({left + kSide / 2 + radius * std::cos(angle), kSide / 2 + radius * std::sin(angle)}));
    }
    return star;
}

const SheetSection kShapes("Lines and shapes", kSide, [](YDrawer& drawer) {
    constexpr YColorOp kOp = YColorOp::Alphablend;
    ForEachDirection(0, [&](const auto& from, const auto& to) {
        drawer.MoveTo(ToPixel(from));
        drawer.LineTo(ToPixel(to), kLine, kOp);
    });
    ForEachDirection(kSide, [&](const auto& from, const auto& to) {
        drawer.MoveToF(from);
        drawer.LineToF(to, kLine, kOp);
    });
    // From the outside in, with smaller and smaller corners.
    for (int32_t inset = 0, radius = 30; inset < 50; inset += 10, radius -= 6) {
        const int32_t left = 2 * kSide + inset;
        // The right edge ends up at 104 - inset within the cell, like the bottom edge, so each
        // frame is a square around the same middle.
        const YRect frame{left, inset, left + kSide - 6 - 2 * inset, kSide - 6 - inset};
        drawer.RoundRectangle(frame, radius, kLine, kOp);
        drawer.FillRoundRectangle(frame.MovedBy({kSide, 0}), radius, kFill, kOp);
        drawer.Rectangle(frame.MovedBy({2 * kSide, 0}), kLine, kOp);
    }
    // Radii go 52, 43, 34, 25, 16, 7 and then one by one down to 0, because small circles show
    // rounding best.
    for (int32_t radius = 52; radius >= 0; radius = radius > 10 ? radius - 9 : radius - 1) {
        drawer.Circle({5 * kSide + 54, 54}, radius, kLine, kOp);
        drawer.FillCircle({6 * kSide + 54, 54}, radius, kFill, kOp);
    }
    drawer.PolyLine(MakeStar(7 * kSide), kLine, kOp);
    drawer.FillPolygon(MakeStar(8 * kSide), kFill, kOp);
});

} // namespace
