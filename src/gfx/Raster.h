#pragma once

#include "core/YColor.h"
#include "core/containers/YArray.h"
#include "gfx/YRect.h"

class YAlphaMask;
class YBitmap;

// All shapes, drawn into a bitmap without a drawer. Each clips itself by the bitmap's clip rectangle and
// exists once for every colour operation; WithColorOp in ColorOperations.h finds the one for an operation
// known at run time only.
namespace Raster {

// ---- Areas

// Copy fills with exactly this colour.
template <YColorOp Op> void FillArea(YBitmap& target, const YRect& area, YColor color);

// Repeats a part of the source from the destination's top left corner on, whatever of that is visible.
template <YColorOp Op>
void DrawPattern(
    YBitmap& target, const YRect& destination, const YBitmap& source, const YRect& tile, uint8_t opacity);

template <YColorOp Op>
void DrawBitmap(YBitmap& target, YRect destination, const YBitmap& source, YVector2DT<int> sourcePosition,
    uint8_t opacity);

template <YColorOp Op>
void DrawAlphaMask(
    YBitmap& target, YRect destination, const YAlphaMask& mask, YVector2DT<int> maskPosition, YColor color);

// Stretches a part of the source and smooths it: in both directions, or in one only and repeated in the
// other.
template <YColorOp Op>
void DrawBitmapStretched(YBitmap& target, const YRect& destination, const YBitmap& source,
    const YRect& sourceRect, uint8_t opacity);
template <YColorOp Op>
void DrawBitmapStretchedH(YBitmap& target, const YRect& destination, const YBitmap& source,
    const YRect& sourceRect, uint8_t opacity);
template <YColorOp Op>
void DrawBitmapStretchedV(YBitmap& target, const YRect& destination, const YBitmap& source,
    const YRect& sourceRect, uint8_t opacity);

// ---- Lines

// The ends belong to the span, in whichever order they come.
template <YColorOp Op>
void DrawHorizontalSpan(YBitmap& target, int32_t x0, int32_t y, int32_t x1, YColor color);
template <YColorOp Op>
void DrawVerticalSpan(YBitmap& target, int32_t x, int32_t y0, int32_t y1, YColor color);

// Between two pixels, smoothed across its direction only, with both ends in full.
template <YColorOp Op> void DrawLine(YBitmap& target, YVector2DT<int> from, YVector2DT<int> to, YColor color);

// Blends the first colour into every other pixel and the second into those between, like a chessboard.
void DrawLineAlternating(
    YBitmap& target, YVector2DT<int> from, YVector2DT<int> to, YColor evenColor, YColor oddColor);

// Between any two points, smoothed in both directions.
template <YColorOp Op>
void DrawLineAA(YBitmap& target, YVector2DT<double> from, YVector2DT<double> to, YColor color);

// ---- Outlines and filled shapes

template <YColorOp Op> void DrawRectangle(YBitmap& target, const YRect& rectangle, YColor color);

// A radius too large for the rectangle is lowered to half its shorter side.
template <YColorOp Op>
void DrawRoundRectangle(YBitmap& target, const YRect& rectangle, int32_t radius, YColor color);
template <YColorOp Op>
void FillRoundRectangle(YBitmap& target, const YRect& rectangle, int32_t radius, YColor color);

// A radius of 0 draws one pixel as a circle, and nothing filled.
template <YColorOp Op>
void DrawCircle(YBitmap& target, const YVector2DT<int>& centre, int32_t radius, YColor color);
template <YColorOp Op>
void FillCircle(YBitmap& target, const YVector2DT<int>& centre, int32_t radius, YColor color);

// The last point joins the first. Edges are not smoothed.
template <YColorOp Op> void FillPolygon(YBitmap& target, const YArray<YVector2DT<int>>& points, YColor color);

} // namespace Raster
