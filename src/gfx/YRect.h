#pragma once

#include "gfx/YVector2DT.h"

#include <algorithm>
#include <cstdint>

// A rectangle of pixels. The right column and the bottom row belong to it.
struct YRect {
    int32_t left = 0;
    int32_t top = 0;
    int32_t right = -1;
    int32_t bottom = -1;

    bool operator==(const YRect&) const = default;

    bool IsEmpty() const { return right < left || bottom < top; }
    int32_t GetWidth() const { return right - left + 1; }
    int32_t GetHeight() const { return bottom - top + 1; }
    bool Contains(const YVector2DT<int>& point) const
    {
        return point.x >= left && point.x <= right && point.y >= top && point.y <= bottom;
    }
    bool Covers(const YRect& other) const
    {
        return other.left >= left && other.right <= right && other.top >= top && other.bottom <= bottom;
    }

    // The smallest rectangle around both. An empty one adds nothing.
    YRect JoinedWith(const YRect& other) const
    {
        if (IsEmpty() || other.IsEmpty()) {
            return IsEmpty() ? other : *this;
        }
        return {std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
            std::max(bottom, other.bottom)};
    }
    YRect ShrunkBy(const YSize& border) const // on all four sides
    {
        return {left + border.x, top + border.y, right - border.x, bottom - border.y};
    }
    YRect ClippedTo(const YRect& clip) const
    {
        return {std::max(left, clip.left), std::max(top, clip.top), std::min(right, clip.right),
            std::min(bottom, clip.bottom)};
    }
    YRect MovedTo(const YVector2DT<int>& corner) const
    {
        return {corner.x, corner.y, corner.x + (right - left), corner.y + (bottom - top)};
    }
    YRect MovedBy(const YVector2DT<int>& offset) const
    {
        return {left + offset.x, top + offset.y, right + offset.x, bottom + offset.y};
    }
};

// For drawing a part of an image: cuts the destination to the clip rectangle and to what the source has from
// its position on. The position, which lands on the destination's top left corner, follows that corner.
void ClipToSource(YRect& destination, YVector2DT<int>& sourcePosition, const YRect& clip,
    const YVector2DT<int>& sourceSize);

// Cuts the line from p to q to the rectangle; false when nothing is left. Then p is the left end.
bool ClipLine(const YRect& rectangle, YVector2DT<int>& p, YVector2DT<int>& q);

// Covers an area with tiles from its top left corner on, row by row. The last ones are cut at its edges.
template <typename Action>
void ForEachTile(const YRect& area, int32_t tileWidth, int32_t tileHeight, const Action& action)
{
    if (tileWidth < 1 || tileHeight < 1) {
        return;
    }
    for (int64_t y = area.top; y <= area.bottom; y += tileHeight) {
        for (int64_t x = area.left; x <= area.right; x += tileWidth) {
            action(YRect{static_cast<int32_t>(x), static_cast<int32_t>(y),
                static_cast<int32_t>(std::min<int64_t>(x + tileWidth - 1, area.right)),
                static_cast<int32_t>(std::min<int64_t>(y + tileHeight - 1, area.bottom))});
        }
    }
}
