#pragma once

#include "core/YColor.h"
#include "gfx/YRect.h"

class YDrawer;

// Colours that follow from another one, and the shaded fill. All but ScaleAlpha keep the alpha.

// A factor of 255 changes nothing.
constexpr YColor ScaleAlpha(YColor color, uint8_t factor)
{
    color.alpha = static_cast<uint8_t>((color.alpha + 1) * factor >> 8);
    return color;
}

constexpr YColor GetComplement(YColor color)
{
    const auto opposite = [](uint8_t channel) { return static_cast<uint8_t>(255 - channel); };
    return {opposite(color.blue), opposite(color.green), opposite(color.red), color.alpha};
}

// Light becomes dark and dark light; hue and saturation stay.
YColor InvertValue(YColor color);

// A light colour darker and a dark one lighter by the amount, at most as far as black or white.
YColor GetShade(YColor color, int amount);

// The two-part gradient: the colour at the top and at the bottom, its shade in the middle.
void FillShaded(YDrawer& drawer, const YRect& rectangle, YColor color, int amount, YColorOp op);
