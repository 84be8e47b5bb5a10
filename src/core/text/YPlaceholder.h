#pragma once

#include "core/text/YString.h"

inline constexpr int kMaxPlaceholders = 32;

// What stands between the braces of a pattern: a number and how its argument looks.
struct YPlaceholder {
    int number = 0;
    bool hexadecimal = false;
    bool plusSign = false;
    uint8_t width = 0; // of integers
    char16_t fill = u' ';
    uint8_t precision = 4; // decimals of floating-point numbers, significant digits from 10 on

    bool IsInRange() const { return number >= 0 && number < kMaxPlaceholders; }
    int GetRadix() const { return hexadecimal ? 16 : 10; }
};

// Reads from behind the opening brace and leaves the index behind the closing one. Throws when there is none.
YPlaceholder ReadPlaceholder(const YString& pattern, int& index);
