/*
 * Gives lines, rectangles, indicators and images a natural size and a place in the box they are
 * given. The common Paint takes GetSize, stretches it by the width and height settings, aligns it
 * and cuts it to the box; PaintObject then draws in the rectangle that is left. Bitmaps are looked
 * up again in each pass, so the size of an image follows what the drawer or document returns at
 * that moment.
 */
#include "gui/richtext/YDORUObject.h"

#include "gfx/Shading.h"
#include "gfx/YBitmap.h"
#include "gfx/YDrawer.h"
#include "gui/richtext/YDORU.h"

YBitmap* GetPictureBitmap(const YDORUPicture& picture, YDrawer& drawer)
{
    if (const auto* const icon = std::get_if<YStdIcon>(&picture)) {
        return drawer.GetStdIcon(*icon);
    }
    if (const auto* const bitmap = std::get_if<YStdBitmap>(&picture)) {
        return drawer.GetStdBitmap(static_cast<int32_t>(*bitmap));
    }
    // Only the borrowed pointer is left here, and it may be null.
    return std::get<YBitmap*>(picture);
}

// ---- All objects

int32_t YDORUObject::Layout(const YDORUContext& context, int32_t, int32_t)
{
    // A percentage refers to the height of the box, which is not known yet; it counts as 0 here
    // and is applied in Paint.
    const int32_t wanted = heightSetting.IsPercent() ? 0 : heightSetting.GetFixedHeight(context.drawer);
    return height = std::max(GetSize(context).y, wanted);
}

YSize YDORUObject::ComputeMinimalSize(const YDORUContext& context, int32_t) { return GetSize(context); }

int32_t YDORUObject::GetNarrowestWidth(const YDORUContext& context) { return GetSize(context).x; }
int32_t YDORUObject::GetHeight(const YDORUContext& context) const { return GetSize(context).y; }

void YDORUObject::Paint(const YDORUContext& context, const YRect& box, bool inverted) const
{
    const YSize natural = GetSize(context);
    const YSize size{widthSetting.StretchWidth(context.drawer, natural.x, box.GetWidth()),
        heightSetting.StretchHeight(context.drawer, natural.y, box.GetHeight())};

    int32_t left = box.left;
    // An object at least as wide as the box stays at the left edge, and the clipping below cuts
    // the rest. In a box from 0 to 99, a width of 30 starts at 70 on the right and at 34 in the
    // centre.
    if (size.x < box.GetWidth() && horizontalAlignment != YHorizontalObjectLayout::Left) {
        left = horizontalAlignment == YHorizontalObjectLayout::Right ? box.right - size.x + 1
                                                                     : (box.left + box.right - size.x) / 2;
    }
    int32_t top = box.top;
    if (size.y < box.GetHeight() && verticalAlignment != YVerticalObjectLayout::Top) {
        top = verticalAlignment == YVerticalObjectLayout::Bottom ? box.bottom - size.y + 1
                                                                 : (box.top + box.bottom - size.y) / 2;
    }
    const YRect place = YRect{left, top, left + size.x - 1, top + size.y - 1}.ClippedTo(box);
    // PaintObject can thus count on a rectangle that is not empty.
    if (!place.IsEmpty()) {
        PaintObject(context, place, inverted);
    }
}

// ---- Line

std::unique_ptr<YDORUItem> YDORULine::Clone() const { return std::make_unique<YDORULine>(*this); }

YSize YDORULine::GetSize(const YDORUContext&) const
{
    // The defaults give 13 by 13: two margins of 6 and one pixel of line.
    return {LimitLength(2 * horizontalMargin + 1), LimitLength(thickness + 2 * verticalMargin)};
}

void YDORULine::PaintObject(const YDORUContext& context, const YRect& rectangle, bool inverted) const
{
    const YColor shown = ScaleAlpha(context.drawer.GetColor(color), alpha);
    if (shown.alpha == 0) {
        return;
    }
    // The line goes to the middle of the rectangle; verticalMargin adds height in GetSize but does
    // not place it.
    const int32_t top = (rectangle.top + rectangle.bottom - thickness) / 2;
    context.drawer.FillRectangle(
        {rectangle.left + horizontalMargin, top, rectangle.right - horizontalMargin, top + thickness - 1},
        inverted ? GetComplement(shown) : shown, YColorOp::Alphablend);
}

// ---- Rectangle

std::unique_ptr<YDORUItem> YDORURectangle::Clone() const { return std::make_unique<YDORURectangle>(*this); }

void YDORURectangle::PaintObject(const YDORUContext& context, const YRect& rectangle, bool) const
{
    const bool hasBorder = borderColor.alpha != 0;
    if (hasBorder) {
        context.drawer.Rectangle(rectangle, borderColor, YColorOp::Alphablend);
    }
    if (color.alpha != 0) {
        // With a border the fill starts one pixel further in, so that two translucent colours do
        // not mix at the edge.
        context.drawer.FillRectangle(
            hasBorder ? rectangle.ShrunkBy({1, 1}) : rectangle, color, YColorOp::Alphablend);
    }
}

// ---- Indicator

std::unique_ptr<YDORUItem> YDORUIndicator::Clone() const { return std::make_unique<YDORUIndicator>(*this); }

void YDORUIndicator::PaintObject(const YDORUContext& context, const YRect& rectangle, bool) const
{
    YDrawer& drawer = context.drawer;
    // Equal ends would make GetPosition divide by zero; bar and mark are then left out, and the
    // frame remains.
    const bool hasRange = maximum != minimum;
    const int32_t middleX = hasRange ? GetPosition(middle, rectangle) : 0;
    const YRect frame = rectangle.ShrunkBy({1, 1});

    if (hasRange && color.alpha != 0) {
        const int32_t valueX = GetPosition(value, rectangle);
        FillShaded(drawer, {std::min(middleX, valueX), frame.top, std::max(middleX, valueX), frame.bottom},
            color, kDORUShade, YColorOp::Alphablend);
    }
    if (borderColor.alpha != 0 && !frame.IsEmpty()) {
        drawer.Rectangle(frame, borderColor, YColorOp::Alphablend);
        if (hasRange) {
            const YRect mark{middleX - 1, frame.top + 1, middleX + 1, frame.bottom - 1};
            // With the middle at an end of the range, the mark would reach one pixel outside the
            // rectangle.
            drawer.FillRectangle(mark.ClippedTo(rectangle), borderColor, YColorOp::Alphablend);
        }
    }
}

// Inside the rectangle, also for numbers so large that the result is none.
int32_t YDORUIndicator::GetPosition(double of, const YRect& rectangle) const
{
    // With edges at 10 and 110 and a range from 0 to 4, a value of 1 gives 35, and 9 gives 235,
    // which is then held at 110.
    const double x =
        rectangle.left + (of - minimum) * (rectangle.right - rectangle.left) / (maximum - minimum);
    // The comparison is false for a NaN, which thus gives the left edge. The upper limit comes
    // before the cast, because converting a double that does not fit an integer is undefined.
    return x > rectangle.left ? static_cast<int32_t>(std::min<double>(x, rectangle.right)) : rectangle.left;
}

// ---- Image

std::unique_ptr<YDORUItem> YDORUImage::Clone() const { return std::make_unique<YDORUImage>(*this); }

YSize YDORUImage::GetSize(const YDORUContext& context) const
{
    const YBitmap* const bitmap = FindBitmap(context);
    return bitmap ? YSize{bitmap->GetWidth(), bitmap->GetHeight()} : YSize{};
}

void YDORUImage::PaintObject(const YDORUContext& context, const YRect& rectangle, bool) const
{
    if (YBitmap* const bitmap = FindBitmap(context)) {
        const auto opacity = static_cast<uint8_t>(context.drawer.GetContentAlpha());
        // The whole bitmap is fitted to the rectangle, so a box that is too small squeezes the
        // picture instead of cropping it.
        context.drawer.StretchBlt(rectangle, *bitmap, bitmap->GetBounds(), opacity, YColorOp::Alphablend);
    }
}

YBitmap* YDORUImage::FindBitmap(const YDORUContext& context) const
{
    // A picture that is set but yields no bitmap does not fall back to the key.
    return picture ? GetPictureBitmap(*picture, context.drawer)
                   : context.document.FindImage(key, context.drawer);
}
