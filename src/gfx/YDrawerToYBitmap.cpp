/*
 * Draws into a bitmap in one of two ways: with the system's functions, where the operation and the
 * memory of the bitmap allow it, or else with a Raster function made for the colour operation.
 * Lines, shapes, texts and bitmaps go through Draw, which leaves a missing target alone and runs
 * the work guarded. Clip rectangle and pens are read from and written to the target itself. Before
 * a source is blended, PrepareBitmap gives it a copy with alpha, which is used again for later
 * drawing until UpdateBitmap releases it.
 */
#include "gfx/YDrawerToYBitmap.h"

#include "core/YException.h"
#include "gfx/ColorOperations.h"
#include "gfx/Raster.h"
#include "gfx/Shading.h"
#include "gfx/YBitmap.h"
#include "gfx/YTextLayout.h"
#include "gfx/YWin32DC.h"

namespace {

constexpr YColor kOpaqueBlack{0, 0, 0, 255};

// From this alpha on, a shape may be drawn by the system, which knows only opaque colours.
constexpr uint8_t kNearlyOpaque = 240;

// Lines of text up to this height are too small for a shadow.
constexpr int32_t kTallestWithoutShadow = 10;

// The frame around the drawing operations. The action gets the bitmap by reference and need not
// ask for null again, and RunGuarded is what keeps a failure from reaching the paint code.
// Operations may nest: a gradient calls FillRectangle, which enters here once more.
template <typename Action> void Draw(YBitmap* target, const char* operation, const Action& action)
{
    if (target) {
        RunGuarded(operation, [&] { action(*target); });
    }
}

// Lets an action draw on the bitmap with the system's functions.
template <typename Action> void DrawWithSystem(YSysBitmap& bitmap, const Action& action)
{
    YWin32DC context;
    YWin32DC::CreateForBitmap(bitmap, context);
    // Declared after the context and so destroyed before it: the bitmap is out of the context by
    // the time the context goes.
    const RestoreGDIObject restoreBitmap(context, bitmap);
    action(context);
}

// Asks only about the target and the operation. The source must have passed PrepareBitmap before,
// since BlendWithSystem uses its copy with alpha without a check.
bool BlendsWithSystem(YBitmap& target, YColorOp op)
{
    return op == YColorOp::Alphablend && target.GetSystemBitmap();
}

// Calls action(target context, source context) for the source's copy with alpha.
template <typename Action> void BlendWithSystem(YBitmap& target, YBitmap& source, const Action& action)
{
    if (target.GetDrawingArea().IsEmpty()) {
        return; // the system would take an inverted clip rectangle for a real one
    }
    // Two contexts are open at once, as a bitmap can be selected into only one at a time. The
    // nesting keeps both alive until the action returns.
    DrawWithSystem(*target.GetSystemBitmap(), [&](YWin32DC& targetContext) {
        DrawWithSystem(*source.GetSystemBitmapWithAlpha(),
            [&](const YWin32DC& sourceContext) { action(targetContext, sourceContext); });
    });
}

// Decides the brush in DrawShapeWithSystem. An outline gets a hollow one, so what lies inside
// stays; a filled shape has its border and its inside in the same colour.
enum class YShapeKind { Outline, Filled };

// False when the target or the colour needs the shape's own pixels.
template <typename Action>
bool DrawShapeWithSystem(YBitmap& target, YColor color, YColorOp op, YShapeKind kind, const Action& action)
{
    // Copy passes with any alpha because it blends nothing. Alphablend passes from 240 on, so a
    // colour with alpha 239 is left to Raster, which can blend it.
    const bool isOpaque =
        op == YColorOp::Copy || (op == YColorOp::Alphablend && color.alpha >= kNearlyOpaque);
    if (!isOpaque || !target.GetSystemBitmap()) {
        return false;
    }
    // With nothing visible the shape still counts as done: the result is true, and the caller does
    // not try again with Raster.
    if (!target.GetDrawingArea().IsEmpty()) {
        DrawWithSystem(*target.GetSystemBitmap(), [&](YWin32DC& context) {
            // Pen and brush are declared before the objects that restore the context, so they are
            // destroyed after them. GDI objects must not be deleted while a context still has them
            // selected.
            YWin32Pen pen(color);
            YWin32Brush brush = kind == YShapeKind::Filled ? YWin32Brush(color) : YWin32Brush::InitHollow();
            context.SelectObject(pen);
            const RestoreGDIObject restorePen(context, pen);
            context.SelectObject(brush);
            const RestoreGDIObject restoreBrush(context, brush);
            action(context);
        });
    }
    return true;
}

// Draws from the bitmap's pen and then moves it, so that the next line starts where this one
// ended. A point equal to the pen draws nothing, not even a single pixel.
template <YColorOp Op> void DrawFromPen(YBitmap& target, const YVector2DT<int>& point, YColor color)
{
    YVector2DT<int>& pen = target.penPosition;
    if (point != pen) {
        Raster::DrawLine<Op>(target, pen, point, color);
        pen = point;
    }
}

template <YColorOp Op>
void DrawText(YBitmap& target, const YRect& box, const YTextSource& source, YTextFlags flags, YColor color)
{
    // An invisible colour saves the whole layout. This holds for every colour operation, Copy
    // included, and also serves shadows whose alpha was scaled down to 0.
    if (color.alpha == 0) {
        return;
    }
    YTextLayout layout(box, source, flags);
    // The layout hands out one glyph at a time, and placed may be read only after NextGlyph has
    // returned true. Each mask is drawn whole, with its bounds moved to the glyph's corner.
    for (YPlacedGlyph placed; layout.NextGlyph(placed);) {
        const YAlphaMask& mask = placed.glyph->mask;
        Raster::DrawAlphaMask<Op>(target, mask.GetBounds().MovedTo(placed.corner), mask, {}, color);
    }
}

// Right and bottom belong to the rectangle: centre (10, 10) with radius 3 gives 7 to 13 both ways,
// 7 pixels wide. A negative radius would turn the square inside out, so callers check for it
// first.
YRect SquareAround(const YVector2DT<int>& centre, int32_t radius)
{
    return {centre.x - radius, centre.y - radius, centre.x + radius, centre.y + radius};
}

} // namespace

int32_t YDrawerToYBitmap::GetWidth() { return target ? target->GetWidth() : 0; }
int32_t YDrawerToYBitmap::GetHeight() { return target ? target->GetHeight() : 0; }
YRect YDrawerToYBitmap::GetClipRect() { return target ? target->GetClipRect() : YRect{}; }

void YDrawerToYBitmap::SetClipRect(const YRect& rectangle)
{
    if (target) {
        target->SetClipRect(rectangle);
    }
}

void YDrawerToYBitmap::PatBlt(YRect destination, YBitmap& source, YRect tile, uint8_t opacity, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::PatBlt", [&](YBitmap& bitmap) {
        // Comes before the choice of the way to draw, so a source without a copy with alpha draws
        // nothing with Raster either.
        if (!PrepareBitmap(source)) {
            return;
        }
        if (BlendsWithSystem(bitmap, op)) {
            return BlendWithSystem(bitmap, source, [&](YWin32DC& context, const YWin32DC& sourceContext) {
                context.AlphaBlendTiled(
                    destination, sourceContext, tile, opacity, YSourceAlpha::Premultiplied);
            });
        }
        // WithColorOp turns the operation, known only at run time, into a template argument.
        // Raster thus has its colour operation fixed at compile time instead of choosing it again
        // while it draws.
        WithColorOp(
            op, [&]<YColorOp Op>() { Raster::DrawPattern<Op>(bitmap, destination, source, tile, opacity); });
    });
}

void YDrawerToYBitmap::BitBlt(
    YRect destination, YBitmap& source, YVector2DT<int> sourcePosition, uint8_t opacity, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::BitBlt", [&](YBitmap& bitmap) {
        // Copying needs no copy with alpha, so this comes before PrepareBitmap. The opacity plays
        // no part here.
        if (op == YColorOp::Copy) {
            return bitmap.CopyRect(destination, source, sourcePosition);
        }
        if (!PrepareBitmap(source)) {
            return;
        }
        if (BlendsWithSystem(bitmap, op)) {
            return BlendWithSystem(bitmap, source, [&](YWin32DC& context, const YWin32DC& sourceContext) {
                // The source rectangle is the destination moved to sourcePosition, so both have
                // the same size and nothing is scaled. A destination from (10, 10) to (19, 19)
                // with position (5, 0) reads from (5, 0) to (14, 9).
                context.AlphaBlend(destination, sourceContext, destination.MovedTo(sourcePosition), opacity,
                    YSourceAlpha::Premultiplied);
            });
        }
        WithColorOp(op, [&]<YColorOp Op>() {
            Raster::DrawBitmap<Op>(bitmap, destination, source, sourcePosition, opacity);
        });
    });
}

// Raster does this for every colour operation, also on bitmaps in the system's memory. There is no
// separate opacity, as the colour's alpha takes its place.
void YDrawerToYBitmap::AlphaMask(
    YRect destination, YAlphaMask& mask, YVector2DT<int> maskPosition, YColor color, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::AlphaMask", [&](YBitmap& bitmap) {
        WithColorOp(op, [&]<YColorOp Op>() {
            Raster::DrawAlphaMask<Op>(bitmap, destination, mask, maskPosition, color);
        });
    });
}

void YDrawerToYBitmap::StretchBlt(
    YRect destination, YBitmap& source, YRect sourceRect, uint8_t opacity, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::StretchBlt", [&](YBitmap& bitmap) {
        // Reads the source's own system bitmap, not its copy with alpha, so PrepareBitmap is not
        // needed yet. If one of the conditions fails, Copy ends in the Raster call at the bottom,
        // because BlendsWithSystem is true for Alphablend only.
        if (op == YColorOp::Copy && bitmap.GetSystemBitmap() && source.GetSystemBitmap()
            && !source.IsPaletted()) {
            // The same guard as in BlendWithSystem, which this way does not pass through: the
            // system must not get an inverted clip rectangle.
            if (bitmap.GetDrawingArea().IsEmpty()) {
                return;
            }
            return DrawWithSystem(*bitmap.GetSystemBitmap(), [&](YWin32DC& context) {
                DrawWithSystem(*source.GetSystemBitmap(), [&](const YWin32DC& sourceContext) {
                    context.StretchBlt(destination, sourceContext, sourceRect);
                });
            });
        }
        if (!PrepareBitmap(source)) {
            return;
        }
        if (BlendsWithSystem(bitmap, op)) {
            return BlendWithSystem(bitmap, source, [&](YWin32DC& context, const YWin32DC& sourceContext) {
                context.AlphaBlend(
                    destination, sourceContext, sourceRect, opacity, YSourceAlpha::Premultiplied);
            });
        }
        WithColorOp(op, [&]<YColorOp Op>() {
            Raster::DrawBitmapStretched<Op>(bitmap, destination, source, sourceRect, opacity);
        });
    });
}

void YDrawerToYBitmap::StretchBltH(
    YRect destination, YBitmap& source, YRect sourceRect, uint8_t opacity, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::StretchBltH", [&](YBitmap& bitmap) {
        if (!PrepareBitmap(source)) {
            return;
        }
        if (BlendsWithSystem(bitmap, op)) {
            // The class name in front matters: without it the call would go to this override again
            // and never end.
            return YDrawer::StretchBltH(destination, source, sourceRect, opacity, op); // band by band
        }
        WithColorOp(op, [&]<YColorOp Op>() {
            Raster::DrawBitmapStretchedH<Op>(bitmap, destination, source, sourceRect, opacity);
        });
    });
}

void YDrawerToYBitmap::StretchBltV(
    YRect destination, YBitmap& source, YRect sourceRect, uint8_t opacity, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::StretchBltV", [&](YBitmap& bitmap) {
        if (!PrepareBitmap(source)) {
            return;
        }
        if (BlendsWithSystem(bitmap, op)) {
            return YDrawer::StretchBltV(destination, source, sourceRect, opacity, op);
        }
        WithColorOp(op, [&]<YColorOp Op>() {
            Raster::DrawBitmapStretchedV<Op>(bitmap, destination, source, sourceRect, opacity);
        });
    });
}

void YDrawerToYBitmap::AlignedTextOut(
    YFont& font, YRect rectangle, const YString& text, YTextFlags flags, YColor color, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::AlignedTextOut", [&](YBitmap& bitmap) {
        // The shadow takes the complement of the text colour, so that it differs from the text,
        // with the alpha scaled by contentRendering.
        const YColor shadow = ScaleAlpha(GetComplement(color), contentRendering);
        const YTextSource source{text, font};
        WithColorOp(op, [&]<YColorOp Op>() {
            // Text with a line height of 10 gets no shadow, with 11 it does. The shadow lies one
            // pixel to the right and below and is drawn first, so that the text covers it.
            if (font.GetLineHeight() > kTallestWithoutShadow) {
                DrawText<Op>(bitmap, rectangle.MovedBy({1, 1}), source, flags, shadow);
            }
            DrawText<Op>(bitmap, rectangle, source, flags, color);
        });
    });
}

// Moves only the pen that LineTo uses. LineToF has a pen of its own, set by MoveToF, and neither
// follows the other. The point may lie outside the bitmap, as it is only stored.
void YDrawerToYBitmap::MoveTo(const YVector2DT<int>& point)
{
    if (target) {
        target->penPosition = point;
    }
}

void YDrawerToYBitmap::LineTo(const YVector2DT<int>& point, YColor color, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::LineTo", [&](YBitmap& bitmap) {
        WithColorOp(op, [&]<YColorOp Op>() { DrawFromPen<Op>(bitmap, point, color); });
    });
}

void YDrawerToYBitmap::MoveToF(const YVector2DT<double>& point)
{
    if (target) {
        target->floatingPenPosition = point;
    }
}

void YDrawerToYBitmap::LineToF(const YVector2DT<double>& point, YColor color, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::LineToF", [&](YBitmap& bitmap) {
        // A reference, so the assignment below moves the pen in the bitmap itself. That happens
        // after the drawing, which still needs the old position as its start.
        YVector2DT<double>& pen = bitmap.floatingPenPosition;
        if (point != pen) {
            WithColorOp(op, [&]<YColorOp Op>() {
                Raster::DrawLineAA<Op>(bitmap, pen, point, color);
                pen = point;
            });
        }
    });
}

void YDrawerToYBitmap::AlternatingLine(YPoint from, YPoint to, YColor evenColor, YColor oddColor)
{
    Draw(target, "YDrawerToYBitmap::AlternatingLine",
        [&](YBitmap& bitmap) { Raster::DrawLineAlternating(bitmap, from, to, evenColor, oddColor); });
}

void YDrawerToYBitmap::Rectangle(YRect rectangle, YColor color, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::Rectangle", [&](YBitmap& bitmap) {
        // Does not ask for shapes, unlike the round shapes below: the edges are straight and have
        // nothing to smooth. The call draws as it is tested, and Raster steps in only on false.
        if (!DrawShapeWithSystem(bitmap, color, op, YShapeKind::Outline,
                [&](YWin32DC& context) { context.Rectangle(rectangle); })) {
            WithColorOp(op, [&]<YColorOp Op>() { Raster::DrawRectangle<Op>(bitmap, rectangle, color); });
        }
    });
}

void YDrawerToYBitmap::FillRectangle(YRect rectangle, YColor color, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::FillRectangle", [&](YBitmap& bitmap) {
        // The operation is this method's own copy, and the lambda captures it by reference, so the
        // change reaches WithColorOp below but not the caller.
        if (op == YColorOp::Alphablend && color.alpha == 255) {
            op = YColorOp::Copy; // exact, and with the colour's alpha
        }
        WithColorOp(op, [&]<YColorOp Op>() { Raster::FillArea<Op>(bitmap, rectangle, color); });
    });
}

void YDrawerToYBitmap::FillRectangleGradient(
    YRect rectangle, YColor from, YColor to, YGradientDirection direction, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::FillRectangleGradient", [&](YBitmap& bitmap) {
        // Gives the colour at a distance from the rectangle's start, in parts from 0 to 255. With
        // a length of 100, position 50 gives 50 * 255 / 100 = 127 and position 100 gives 255. A
        // rectangle one pixel wide has length 0, which is raised to 1 against a division by zero.
        // The 64 bits keep the product from overflowing.
        const auto colorAt = [&](int64_t position, int64_t length) {
            const auto part = static_cast<uint32_t>(position * 255 / std::max<int64_t>(length, 1));
            return MixChannels(from, to, part);
        };
        // Limits the loops to what can be seen, while positions still count from the full
        // rectangle. If a rectangle from 0 to 100 is clipped to start at 50, its first column gets
        // part 127, as it would without clipping, so partial repaints fit together.
        const YRect visible = rectangle.ClippedTo(bitmap.GetClipRect());
        if (direction == YGradientDirection::LeftToRight) {
            for (int32_t x = visible.left; x <= visible.right; ++x) {
                const YColor color =
                    colorAt(int64_t{x} - rectangle.left, int64_t{rectangle.right} - rectangle.left);
                // Each strip decides for itself in FillRectangle: where the mixed colour has alpha
                // 255 it is copied, elsewhere it is blended.
                FillRectangle({x, rectangle.top, x, rectangle.bottom}, color, op);
            }
        } else {
            for (int32_t y = visible.top; y <= visible.bottom; ++y) {
                const YColor color =
                    colorAt(int64_t{y} - rectangle.top, int64_t{rectangle.bottom} - rectangle.top);
                FillRectangle({rectangle.left, y, rectangle.right, y}, color, op);
            }
        }
    });
}

void YDrawerToYBitmap::RoundRectangle(YRect rectangle, int32_t radius, YColor color, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::RoundRectangle", [&](YBitmap& bitmap) {
        // The order counts: DrawShapeWithSystem draws when it can, so shapes must be tested before
        // it. When it returns false it has drawn nothing, and the smooth version follows.
        if (shapes == YShapeDrawing::System
            && DrawShapeWithSystem(bitmap, color, op, YShapeKind::Outline,
                [&](YWin32DC& context) { context.RoundRect(rectangle, radius, radius); })) {
            return;
        }
        WithColorOp(
            op, [&]<YColorOp Op>() { Raster::DrawRoundRectangle<Op>(bitmap, rectangle, radius, color); });
    });
}

void YDrawerToYBitmap::FillRoundRectangle(YRect rectangle, int32_t radius, YColor color, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::FillRoundRectangle", [&](YBitmap& bitmap) {
        if (shapes == YShapeDrawing::System
            && DrawShapeWithSystem(bitmap, color, op, YShapeKind::Filled,
                [&](YWin32DC& context) { context.RoundRect(rectangle, radius, radius); })) {
            return;
        }
        WithColorOp(
            op, [&]<YColorOp Op>() { Raster::FillRoundRectangle<Op>(bitmap, rectangle, radius, color); });
    });
}

void YDrawerToYBitmap::Circle(YVector2DT<int> centre, int32_t radius, YColor color, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::Circle", [&](YBitmap& bitmap) {
        // A negative radius never reaches the system, since SquareAround would hand it an inverted
        // rectangle.
        if (radius >= 0 && shapes == YShapeDrawing::System
            && DrawShapeWithSystem(bitmap, color, op, YShapeKind::Outline,
                [&](YWin32DC& context) { context.Ellipse(SquareAround(centre, radius)); })) {
            return;
        }
        WithColorOp(op, [&]<YColorOp Op>() { Raster::DrawCircle<Op>(bitmap, centre, radius, color); });
    });
}

void YDrawerToYBitmap::FillCircle(YVector2DT<int> centre, int32_t radius, YColor color, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::FillCircle", [&](YBitmap& bitmap) {
        if (radius >= 0 && shapes == YShapeDrawing::System
            && DrawShapeWithSystem(bitmap, color, op, YShapeKind::Filled,
                [&](YWin32DC& context) { context.Ellipse(SquareAround(centre, radius)); })) {
            return;
        }
        WithColorOp(op, [&]<YColorOp Op>() { Raster::FillCircle<Op>(bitmap, centre, radius, color); });
    });
}

void YDrawerToYBitmap::PolyLine(const YArray<YVector2DT<int>>& points, YColor color, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::PolyLine", [&](YBitmap& bitmap) {
        if (shapes == YShapeDrawing::System
            && DrawShapeWithSystem(bitmap, color, op, YShapeKind::Outline,
                [&](YWin32DC& context) { context.Polygon(points); })) {
            return; // the system closes the figure
        }
        WithColorOp(op, [&]<YColorOp Op>() {
            // Starting the pen at the first point makes the first round of the loop draw nothing.
            // Points A, B and C give the lines A to B and B to C, and the pen ends at C. Without
            // points the pen stays where it was.
            if (!points.IsEmpty()) {
                bitmap.penPosition = points[0];
            }
            for (const YVector2DT<int>& point : points) {
                DrawFromPen<Op>(bitmap, point, color);
            }
        });
    });
}

void YDrawerToYBitmap::FillPolygon(const YArray<YVector2DT<int>>& points, YColor color, YColorOp op)
{
    Draw(target, "YDrawerToYBitmap::FillPolygon", [&](YBitmap& bitmap) {
        // Both ways get the same points; only the smoothing depends on which one is taken.
        if (shapes == YShapeDrawing::System
            && DrawShapeWithSystem(
                bitmap, color, op, YShapeKind::Filled, [&](YWin32DC& context) { context.Polygon(points); })) {
            return;
        }
        WithColorOp(op, [&]<YColorOp Op>() { Raster::FillPolygon<Op>(bitmap, points, color); });
    });
}

YColor YDrawerToYBitmap::GetPixel(const YVector2DT<int>& point)
{
    // The test against the drawing area also keeps the row and column within the bitmap. A missing
    // target gives the same black as a point outside, so callers cannot tell the two apart.
    return target && target->GetDrawingArea().Contains(point) ? target->GetRow(point.y)[point.x]
                                                              : kOpaqueBlack;
}

void YDrawerToYBitmap::SetPixel(const YVector2DT<int>& point, YColor color)
{
    // Points outside are dropped silently, so callers need not clip.
    if (target && target->GetDrawingArea().Contains(point)) {
        target->GetRow(point.y)[point.x] = color;
    }
}

// Releases the copy with alpha, and the next PrepareBitmap makes a new one from the current
// pixels. Without this call, blending would go on showing the old ones. Nothing in the drawing
// operations calls it, so whoever draws into a bitmap that is also a source must do so; once after
// the last change is enough.
void YDrawerToYBitmap::UpdateBitmap(YBitmap& bitmap) { bitmap.ReleaseSystemBitmapWithAlpha(); }

bool YDrawerToYBitmap::PrepareBitmap(YBitmap& bitmap)
{
    // The copy is made on first use and kept, so drawing the same source again costs only this
    // test. A bitmap of width 0 is not tried at all.
    if (bitmap.GetWidth() > 0 && !bitmap.GetSystemBitmapWithAlpha()) {
        RunGuarded("YDrawerToYBitmap::PrepareBitmap", [&] { bitmap.CreateSystemBitmapWithAlpha(); });
    }
    // Asks again instead of trusting the creation: if that failed, there is still no copy, the
    // answer is false, and the next call tries once more.
    return bitmap.GetSystemBitmapWithAlpha() != nullptr;
}

// System memory is what gives a target its system bitmap, and so opens the system's way in
// BlendsWithSystem and DrawShapeWithSystem. There is no result to tell the caller of a failure.
void YDrawerToYBitmap::CreateBitmap(YBitmap& bitmap, YVector2DT<int> size)
{
    RunGuarded("YDrawerToYBitmap::CreateBitmap", [&] { bitmap.SetSize(size, YBitmapMemory::System); });
}
