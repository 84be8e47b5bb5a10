#pragma once

#include "core/YColor.h"
#include "core/YObject.h"
#include "core/containers/YArray.h"
#include "gfx/YRect.h"
#include "gfx/YTextFlags.h"
#include "gfx/YVisualState.h"

class YAlphaMask;
class YBitmap;
class YFont;
class YString;
enum class YStdColor : int32_t;
enum class YStdFont : int32_t;
enum class YStdIcon : int32_t;
enum class YStdMetric : int32_t;

// Where YDrawer::AlignedBlt puts a bitmap: in the middle unless flags say otherwise.
enum YBltFlags : uint8_t {
    BltLeft = 0x01,
    BltRight = 0x02,
    BltFillX = 0x04, // takes the whole width
    BltTop = 0x08,
    BltBottom = 0x10,
    BltFillY = 0x20, // takes the whole height
};

constexpr YBltFlags operator|(YBltFlags a, YBltFlags b) { return static_cast<YBltFlags>(int{a} | int{b}); }

// FillRectangleGradient takes any other number for top to bottom.
enum class YGradientDirection : int32_t { LeftToRight = 1, TopToBottom = 2 };

// What every control, style and graph paints through. Bitmaps are drawn with an opacity, all else in a colour
// whose alpha is the opacity; then comes the operation that combines them with what is there. Drawing never
// fails towards its caller.
//
// This class itself is a view onto a parent drawer: it moves all that is drawn by its origin, and clips
// nothing.
class YDrawer : public YObject {
public:
    // A width or height of 0 reaches as far as the parent does.
    YDrawer(YDrawer& parent, const YVector2DT<int>& origin, const YVector2DT<int>& size)
        : parent(&parent)
        , origin(origin)
        , size(size)
    {
    }

    virtual int32_t GetWidth();
    virtual int32_t GetHeight();

    // What the style has for the control being painted, by the style's own indexes. A drawer without a style
    // at the end of its parents must not be asked.
    virtual YBitmap* GetStdIcon(int32_t index);
    virtual YBitmap* GetStdBitmap(int32_t index);
    virtual YFont* GetStdFont(int32_t index); // -1: the control's own font
    virtual YColor GetColor(int32_t index);
    virtual int32_t GetStdMetric(int32_t index);
    virtual int32_t GetContentAlpha();
    virtual int32_t ScaleX(int32_t length);
    virtual int32_t ScaleY(int32_t length);
    virtual YVisualState GetState();
    virtual void SetState(YVisualState state);

    // The same by name.
    YBitmap* GetStdIcon(YStdIcon icon) { return GetStdIcon(static_cast<int32_t>(icon)); }
    YFont* GetStdFont(YStdFont font) { return GetStdFont(static_cast<int32_t>(font)); }
    YColor GetColor(YStdColor color) { return GetColor(static_cast<int32_t>(color)); }
    int32_t GetStdMetric(YStdMetric metric) { return GetStdMetric(static_cast<int32_t>(metric)); }

    virtual YRect GetClipRect();
    virtual void SetClipRect(const YRect& rectangle);

    // Source rectangles and positions count in the source's own pixels.
    virtual void PatBlt(YRect destination, YBitmap& source, YRect tile, uint8_t opacity, YColorOp op);
    virtual void BitBlt(
        YRect destination, YBitmap& source, YVector2DT<int> sourcePosition, uint8_t opacity, YColorOp op);
    virtual void AlphaMask(
        YRect destination, YAlphaMask& mask, YVector2DT<int> maskPosition, YColor color, YColorOp op);
    virtual void StretchBlt(
        YRect destination, YBitmap& source, YRect sourceRect, uint8_t opacity, YColorOp op);

    // Stretch in one direction and repeat the source in the other.
    virtual void StretchBltH(
        YRect destination, YBitmap& source, YRect sourceRect, uint8_t opacity, YColorOp op);
    virtual void StretchBltV(
        YRect destination, YBitmap& source, YRect sourceRect, uint8_t opacity, YColorOp op);

    // Shrinks what does not fit and keeps its proportions. Sources one pixel wide or high draw nothing.
    virtual void AlignedBlt(
        YRect destination, YBitmap& source, YRect sourceRect, YBltFlags flags, uint8_t opacity, YColorOp op);
    virtual void AlignedTextOut(
        YFont& font, YRect rectangle, const YString& text, YTextFlags flags, YColor color, YColorOp op);

    // Lines run from the pen to the point, and the pen goes along.
    virtual void MoveTo(const YVector2DT<int>& point);
    virtual void LineTo(const YVector2DT<int>& point, YColor color, YColorOp op);
    virtual void MoveToF(const YVector2DT<double>& point);
    virtual void LineToF(const YVector2DT<double>& point, YColor color, YColorOp op);

    // Blends two colours into every other pixel, like a chessboard. The pen stays.
    virtual void AlternatingLine(YPoint from, YPoint to, YColor evenColor, YColor oddColor);

    virtual void Rectangle(YRect rectangle, YColor color, YColorOp op);
    virtual void FillRectangle(YRect rectangle, YColor color, YColorOp op);
    virtual void FillRectangleGradient(
        YRect rectangle, YColor from, YColor to, YGradientDirection direction, YColorOp op);
    virtual void RoundRectangle(YRect rectangle, int32_t radius, YColor color, YColorOp op);
    virtual void FillRoundRectangle(YRect rectangle, int32_t radius, YColor color, YColorOp op);
    virtual void Circle(YVector2DT<int> centre, int32_t radius, YColor color, YColorOp op);
    virtual void FillCircle(YVector2DT<int> centre, int32_t radius, YColor color, YColorOp op);
    virtual void PolyLine(const YArray<YVector2DT<int>>& points, YColor color, YColorOp op);
    virtual void FillPolygon(const YArray<YVector2DT<int>>& points, YColor color, YColorOp op);

    virtual YColor GetPixel(const YVector2DT<int>& point);
    virtual void SetPixel(const YVector2DT<int>& point, YColor color); // as it is, without blending

    // The alpha of the shadow that sets texts off from their background.
    uint8_t GetContentRendering() const { return contentRendering; }

protected:
    YDrawer() = default; // for drawers that draw themselves

    uint8_t contentRendering = 0;

private:
    YDrawer* parent = nullptr;
    YVector2DT<int> origin;
    YVector2DT<int> size;
};

// Puts the clip rectangle back when paint code leaves, however it leaves.
class RestoreDrawerClip {
public:
    explicit RestoreDrawerClip(YDrawer& drawer)
        : drawer(drawer)
        , clip(drawer.GetClipRect())
    {
    }
    RestoreDrawerClip(const RestoreDrawerClip&) = delete;
    RestoreDrawerClip& operator=(const RestoreDrawerClip&) = delete;
    ~RestoreDrawerClip() { drawer.SetClipRect(clip); }

private:
    YDrawer& drawer;
    YRect clip;
};
