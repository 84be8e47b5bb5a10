#pragma once

#include <cstdint>

// A colour in the byte order of a bitmap's pixel, read and written as one word. Alpha 255 is opaque.
struct alignas(4) YColor {
    uint8_t blue = 0;
    uint8_t green = 0;
    uint8_t red = 0;
    uint8_t alpha = 0;

    bool operator==(const YColor&) const = default;
};

// How a drawing operation combines its colour with the pixels that are there.
enum class YColorOp : int32_t {
    None,
    Alphablend,
    Modulate,
    Copy,
    Overlay,
    Color,
    Invert,
    Add,
    Subtract,
    Lighten,
    Darken,
    Difference,
    IncContrast,
    DecContrast,
    LightenByContrast,
    DarkenByContrast,
    AddAndOverflow,
};
