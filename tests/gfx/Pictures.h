/*
 * Overloads PrintTo, which GoogleTest finds through the type of the printed value, for colours,
 * rectangles and points. Channels go out as int because a stream would write 8-bit values as
 * characters.
 */
#pragma once

#include "core/YColor.h"
#include "gfx/YRect.h"

#include <gtest/gtest.h>

#include <ostream>

// How failed tests show the values of drawing.

inline void PrintTo(YColor color, std::ostream* out)
{
    *out << '{' << int{color.blue} << ", " << int{color.green} << ", " << int{color.red} << ", "
         << int{color.alpha} << '}';
}

inline void PrintTo(const YRect& rectangle, std::ostream* out)
{
    *out << '{' << rectangle.left << ", " << rectangle.top << ", " << rectangle.right << ", "
         << rectangle.bottom << '}';
}

template <typename T> void PrintTo(const YVector2DT<T>& point, std::ostream* out)
{
    *out << '{' << point.x << ", " << point.y << '}';
}
