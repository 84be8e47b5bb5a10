/*
 * Stacks items from top to bottom and measures them as one block: heights add up, and the widest
 * item sets the width. Layout must come before Paint, since PaintItems places each item by its
 * stored height. Sums are limited at each step so that large sizes cannot overflow.
 */
#include "gui/richtext/YDORUContainer.h"

YDORUContainer::YDORUContainer(const YDORUContainer& source)
    : YDORUItem(source)
{
    for (const auto& item : source.items) {
        items.push_back(item->Clone());
    }
}

std::unique_ptr<YDORUItem> YDORUContainer::Clone() const { return std::make_unique<YDORUContainer>(*this); }

int32_t YDORUContainer::Layout(const YDORUContext& context, int32_t width, int32_t roomHeight)
{
    int32_t used = 0;
    for (const auto& item : items) {
        // Each item gets the room that the earlier ones left, which can turn negative, as an
        // object takes its height regardless. With room for 100, objects of 60 and 70 add up to
        // 130, and the container reports 100.
        used = LimitLength(used + item->Layout(context, width, LimitLength(roomHeight - used)));
    }
    return height = std::min(roomHeight, used);
}

YSize YDORUContainer::ComputeMinimalSize(const YDORUContext& context, int32_t width)
{
    YSize total;
    for (const auto& item : items) {
        const YSize size = item->ComputeMinimalSize(context, width);
        total = {LimitLength(std::max(total.x, size.x)), LimitLength(total.y + size.y)};
    }
    return total;
}

int32_t YDORUContainer::GetNarrowestWidth(const YDORUContext& context)
{
    int32_t widest = 0;
    for (const auto& item : items) {
        widest = std::max(widest, item->GetNarrowestWidth(context));
    }
    return LimitLength(widest);
}

int32_t YDORUContainer::GetHeight(const YDORUContext& context) const
{
    int32_t total = 0;
    for (const auto& item : items) {
        total = LimitLength(total + item->GetHeight(context));
    }
    return total;
}

void YDORUContainer::Paint(const YDORUContext& context, const YRect& rectangle, bool inverted) const
{
    // PaintBackground runs first, so the items lie on top of it and take the inversion that it
    // returns.
    PaintItems(context, rectangle, PaintBackground(context, rectangle, inverted));
}

bool YDORUContainer::IsActive() const { return std::ranges::any_of(items, &YDORUItem::IsActive); }

void YDORUContainer::PaintItems(const YDORUContext& context, const YRect& rectangle, bool inverted) const
{
    int32_t top = LimitLength(rectangle.top);
    for (const auto& item : items) {
        // Edges are inclusive: a top of 10 and a height of 20 end at 29, and the next item starts
        // at 30.
        item->Paint(context, {rectangle.left, top, rectangle.right, top + item->height - 1}, inverted);
        top = LimitLength(top + item->height);
    }
}
