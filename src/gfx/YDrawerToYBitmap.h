#pragma once

#include "gfx/YDrawer.h"

// Whether round shapes and polygons may be drawn with the system's functions, which do not smooth them.
// Bitmaps and rectangle outlines use those whenever they can.
enum class YShapeDrawing : bool { Smooth, System };

// Draws into a bitmap. Clip rectangle and pens belong to the bitmap, so all drawers on it share them. Without
// a bitmap it only measures: nothing is drawn and all sizes are 0.
//
// An operation takes the system's functions where the bitmap lives in the system's memory and they can do it,
// else the shape of namespace Raster for its colour operation.
class YDrawerToYBitmap : public YDrawer {
public:
    explicit YDrawerToYBitmap(YBitmap* target, YShapeDrawing shapes = YShapeDrawing::Smooth)
        : target(target)
        , shapes(shapes)
    {
    }

    int32_t GetWidth() override;
    int32_t GetHeight() override;
    YRect GetClipRect() override;
    void SetClipRect(const YRect& rectangle) override;

    void PatBlt(YRect destination, YBitmap& source, YRect tile, uint8_t opacity, YColorOp op) override;
    void BitBlt(YRect destination, YBitmap& source, YVector2DT<int> sourcePosition, uint8_t opacity,
        YColorOp op) override;
    void AlphaMask(YRect destination, YAlphaMask& mask, YVector2DT<int> maskPosition, YColor color,
        YColorOp op) override;
    void StretchBlt(
        YRect destination, YBitmap& source, YRect sourceRect, uint8_t opacity, YColorOp op) override;
    void StretchBltH(
        YRect destination, YBitmap& source, YRect sourceRect, uint8_t opacity, YColorOp op) override;
    void StretchBltV(
        YRect destination, YBitmap& source, YRect sourceRect, uint8_t opacity, YColorOp op) override;
    void AlignedTextOut(YFont& font, YRect rectangle, const YString& text, YTextFlags flags, YColor color,
        YColorOp op) override;

    void MoveTo(const YVector2DT<int>& point) override;
    void LineTo(const YVector2DT<int>& point, YColor color, YColorOp op) override;
    void MoveToF(const YVector2DT<double>& point) override;
    void LineToF(const YVector2DT<double>& point, YColor color, YColorOp op) override;
    void AlternatingLine(YPoint from, YPoint to, YColor evenColor, YColor oddColor) override;

    void Rectangle(YRect rectangle, YColor color, YColorOp op) override;
    void FillRectangle(YRect rectangle, YColor color, YColorOp op) override;
    void FillRectangleGradient(
        YRect rectangle, YColor from, YColor to, YGradientDirection direction, YColorOp op) override;
    void RoundRectangle(YRect rectangle, int32_t radius, YColor color, YColorOp op) override;
    void FillRoundRectangle(YRect rectangle, int32_t radius, YColor color, YColorOp op) override;
    void Circle(YVector2DT<int> centre, int32_t radius, YColor color, YColorOp op) override;
    void FillCircle(YVector2DT<int> centre, int32_t radius, YColor color, YColorOp op) override;
    void PolyLine(const YArray<YVector2DT<int>>& points, YColor color, YColorOp op) override;
    void FillPolygon(const YArray<YVector2DT<int>>& points, YColor color, YColorOp op) override;

    YColor GetPixel(const YVector2DT<int>& point) override; // opaque black outside the clip rectangle
    void SetPixel(const YVector2DT<int>& point, YColor color) override;

    // Whoever changes a bitmap that may be drawn again tells it here.
    static void UpdateBitmap(YBitmap& bitmap);
    static bool PrepareBitmap(YBitmap& bitmap); // false: there is nothing to draw
    static void CreateBitmap(YBitmap& bitmap, YVector2DT<int> size); // in the system's memory

protected:
    YBitmap* target;
    YShapeDrawing shapes;
};
