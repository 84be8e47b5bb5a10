/*
 * Derives colours by changing only their value, and fills a rectangle with two gradients that meet
 * in such a shade.
 */
#include "gfx/Shading.h"

#include "gfx/ColorOperations.h"
#include "gfx/YDrawer.h"

YColor InvertValue(YColor color)
{
    HSVToColor(color, GetHue(color), GetSaturation(color), static_cast<uint8_t>(255 - GetValue(color)));
    return color;
}

YColor GetShade(YColor color, int amount)
{
    const int value = GetValue(color);
    // With amount 50, both 100 and 200 become 150.
    ScaleToValue(color, value, std::clamp(value < 128 ? value + amount : value - amount, 0, 255));
    return color;
}

void FillShaded(YDrawer& drawer, const YRect& rectangle, YColor color, int amount, YColorOp op)
{
    if (rectangle.IsEmpty()) {
        return;
    }
    const YColor shade = GetShade(color, amount);
    const auto [left, top, right, bottom] = rectangle;
    // The sum could overflow 32 bits. Rows 0 to 9 split into 0 to 4 and 5 to 9; a single row
    // leaves the second part without rows.
    const auto middle = static_cast<int32_t>((int64_t{top} + bottom) / 2);
    constexpr auto kDown = YGradientDirection::TopToBottom;
    drawer.FillRectangleGradient({left, top, right, middle}, color, shade, kDown, op);
    drawer.FillRectangleGradient({left, middle + 1, right, bottom}, shade, color, kDown, op);
}
