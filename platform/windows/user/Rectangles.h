/*
 * Arithmetic on points and rectangles by value, where a rectangle includes its left and top edge
 * but not its right and bottom one, and where edges in the wrong order are kept, so that a width
 * can be negative.
 */
#pragma once

#include "windows/graphics/Graphics.h"

#include <algorithm>

constexpr bool operator==(POINT a, POINT b) { return a.x == b.x && a.y == b.y; }
constexpr POINT operator+(POINT a, POINT b) { return {a.x + b.x, a.y + b.y}; }
constexpr POINT operator-(POINT a, POINT b) { return {a.x - b.x, a.y - b.y}; }

constexpr bool operator==(const RECT& a, const RECT& b)
{
    return a.left == b.left && a.top == b.top && a.right == b.right && a.bottom == b.bottom;
}

constexpr RECT RectangleAt(POINT corner, int width, int height)
{
    return {corner.x, corner.y, corner.x + width, corner.y + height};
}

constexpr POINT CornerOf(const RECT& area) { return {area.left, area.top}; }
constexpr int WidthOf(const RECT& area) { return area.right - area.left; }
constexpr int HeightOf(const RECT& area) { return area.bottom - area.top; }
constexpr bool IsEmpty(const RECT& area) { return area.right <= area.left || area.bottom <= area.top; }
constexpr RECT MovedTo(const RECT& area, POINT corner)
{
    return RectangleAt(corner, WidthOf(area), HeightOf(area));
}

constexpr bool Contains(const RECT& area, POINT point)
{
    return point.x >= area.left && point.x < area.right && point.y >= area.top && point.y < area.bottom;
}

constexpr RECT Intersection(const RECT& a, const RECT& b)
{
    /* Rectangles that do not meet give swapped edges, which IsEmpty recognises: 0 to 10 and 20 to
       30 across give left 20 and right 10. */
    return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
        std::min(a.bottom, b.bottom)};
}

constexpr RECT BoundsOf(const RECT& a, const RECT& b)
{
    /* An empty rectangle counts too: {0, 0, 0, 0} brings the origin into the result. */
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right),
        std::max(a.bottom, b.bottom)};
}
