#pragma once

#include <cstdint>

// Where a text stands in its box: at the left and the top unless flags say otherwise.
enum YTextFlags : uint8_t {
    TextHCenter = 0x01,
    TextRight = 0x02,
    TextJustify = 0x03, // lines that wrap fill the width, the others start at the left
    TextBottom = 0x04,
    TextVCenter = 0x08, // wins over TextBottom
    TextSingleLine = 0x10,
};

constexpr YTextFlags operator|(YTextFlags a, YTextFlags b)
{
    return static_cast<YTextFlags>(int{a} | int{b});
}
