#pragma once

#include <cstdint>

// A character beyond U+FFFF takes two units of a text: a high surrogate, then a low one.
constexpr bool IsHighSurrogate(char16_t unit) { return (unit & 0xFC00) == 0xD800; }
constexpr bool IsLowSurrogate(char16_t unit) { return (unit & 0xFC00) == 0xDC00; }

constexpr char16_t HighSurrogateOf(uint32_t character)
{
    return static_cast<char16_t>(0xD800 + ((character - 0x10000) >> 10));
}
constexpr char16_t LowSurrogateOf(uint32_t character)
{
    return static_cast<char16_t>(0xDC00 + ((character - 0x10000) & 0x3FF));
}
