#pragma once

#include <algorithm>

// A point, or a width and a height.
template <typename T> struct YVector2DT {
    T x{};
    T y{};

    bool operator==(const YVector2DT&) const = default;
    YVector2DT operator+(const YVector2DT& other) const { return {x + other.x, y + other.y}; }
    YVector2DT operator-(const YVector2DT& other) const { return {x - other.x, y - other.y}; }
};

// In pixels. The width of a size is x, its height y.
using YPoint = YVector2DT<int>;
using YSize = YVector2DT<int>;

// Each side by itself.
inline YSize Larger(YSize a, YSize b) { return {std::max(a.x, b.x), std::max(a.y, b.y)}; }
inline YSize Smaller(YSize a, YSize b) { return {std::min(a.x, b.x), std::min(a.y, b.y)}; }
