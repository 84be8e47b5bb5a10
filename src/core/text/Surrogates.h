#pragma once

#include "core/text/YString.h"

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

// Whether the unit at a place in a text belongs to a pair that lacks its other half.
inline bool IsHalfPair(const YString& text, int index)
{
    const char16_t unit = text[index];
    return IsHighSurrogate(unit) ? index + 1 == text.GetLength() || !IsLowSurrogate(text[index + 1])
                                 : IsLowSurrogate(unit) && (index == 0 || !IsHighSurrogate(text[index - 1]));
}

// The whole character at a place in a text. A pair counts at its first unit; at its second there is 0.
inline char32_t GetCharacter(const YString& text, int index)
{
    const char16_t unit = text[index];
    if (IsHighSurrogate(unit) && index + 1 < text.GetLength() && IsLowSurrogate(text[index + 1])) {
        return 0x10000 + ((unit & 0x3FFu) << 10) + (text[index + 1] & 0x3FFu);
    }
    return IsLowSurrogate(unit) && index > 0 && IsHighSurrogate(text[index - 1]) ? 0 : unit;
}
