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

    YRect ClippedTo(const YRect& clip) const
    {
        return {std::max(left, clip.left), std::max(top, clip.top), std::min(right, clip.right),
            std::min(bottom, clip.bottom)};
    }
    YRect MovedBy(const YVector2DT<int>& offset) const
    {
        return {left + offset.x, top + offset.y, right + offset.x, bottom + offset.y};
    }
};
