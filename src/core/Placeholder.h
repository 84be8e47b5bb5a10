#pragma once

#include "core/YString.h"

// What stands between the braces of a pattern: a number and how its argument looks.
struct YPlaceholder {
    int number = 0;
    bool hexadecimal = false;
    bool plusSign = false;
    uint8_t width = 0; // of integers
    char fill = ' ';
    uint8_t precision = 4; // decimals of floating-point numbers, significant digits from 10 on

    int GetRadix() const { return hexadecimal ? 16 : 10; }
};

inline constexpr int kMaxPlaceholders = 32;

// Reads from behind the opening brace and leaves the index behind the closing one. Throws when there is none.
YPlaceholder ReadPlaceholder(const YString& pattern, int& index);
