#pragma once

#include "core/YColor.h"

#include <array>

// The colours of the bands and of the equalizer's points. All stand out on the dark ground of a graph.
inline constexpr std::array<YColor, 6> BandColors = {{
    {0xBE, 0xD1, 0x4F, 255}, // teal
    {0x5A, 0xB4, 0xE8, 255}, // amber
    {0xF0, 0x90, 0xA8, 255}, // violet
    {0xF0, 0xAA, 0x6A, 255}, // blue
    {0xB0, 0x84, 0xE8, 255}, // pink
    {0x62, 0xCB, 0x9C, 255}, // green
}};
