/*
 * Puts a frame around what its base class lays out. The measuring methods take the insets of both
 * sides off the room and add them to the result, and Paint aligns the content inside the frame by
 * the height that Layout has stored.
 */
#include "gui/richtext/YDORUTableCell.h"

std::unique_ptr<YDORUItem> YDORUTableCell::Clone() const { return std::make_unique<YDORUTableCell>(*this); }

int32_t YDORUTableCell::Layout(const YDORUContext& context, int32_t roomWidth, int32_t roomHeight)
{
    const int32_t insets = 2 * frame.GetInset();
    return height = YDORUContainer::Layout(context, roomWidth - insets, roomHeight - insets) + insets;
}

YSize YDORUTableCell::ComputeMinimalSize(const YDORUContext& context, int32_t roomWidth)
{
    const int32_t insets = 2 * frame.GetInset();
    return YDORUContainer::ComputeMinimalSize(context, roomWidth - insets) + YSize{insets, insets};
}

int32_t YDORUTableCell::GetNarrowestWidth(const YDORUContext& context)
{
    // A percentage sets no lower limit, as the room it refers to is not known here.
    const int32_t fixed = widthSetting.IsPercent() ? 0 : widthSetting.GetFixedWidth(context.drawer);
    return std::max(YDORUContainer::GetNarrowestWidth(context), fixed) + 2 * frame.GetInset();
}

int32_t YDORUTableCell::GetHeight(const YDORUContext& context) const
{
    return YDORUContainer::GetHeight(context) + 2 * frame.GetInset();
}

void YDORUTableCell::Paint(const YDORUContext& context, const YRect& rectangle, bool inverted) const
{
    const bool invertsContent = PaintBackground(context, rectangle, inverted, frame);
    YRect inner = frame.GetInside(rectangle);
    const int32_t span = height - 2 * frame.GetInset() - 1; // from the content's first row to its last
    // Content 20 high (span 19) in rows 10 to 49 starts at 29 - 9 = 20 when centred and at 49 - 19
    // = 30 at the bottom. Content too high for the cell starts at its top.
    if (verticalAlignment == YVerticalObjectLayout::Center) {
        inner.top = std::max(inner.top, (inner.top + inner.bottom) / 2 - span / 2);
    } else if (verticalAlignment == YVerticalObjectLayout::Bottom) {
        inner.top = std::max(inner.top, inner.bottom - span);
    }
    PaintItems(context, inner, invertsContent);
}
