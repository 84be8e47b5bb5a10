#pragma once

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
