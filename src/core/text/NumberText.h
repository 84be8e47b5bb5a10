#pragma once

#include "core/text/YString.h"

// Numbers and their texts, the same in every locale.

// A minus sign stands before the fill units and does not count in the width (0 to 62).
YString IntegerToString(int64_t value, int radix = 10, int width = 0, char16_t fill = u' ');
YString UIntegerToString(uint64_t value, int radix = 10, int width = 0, char16_t fill = u' ');
YString PointerToHex(uint64_t value);

// Below 10: that many decimals. From 10 on: that many significant digits, trailing zeros dropped.
YString DoubleToString(double value, int decimals);

// The same for people, to whom what rounds to zero has no minus sign.
YString RoundedToString(double value, int decimals);

// An optional minus sign and digits up to the first other unit; 0 without digits. Tells the number of units
// used.
int64_t StringToInteger(const YString& text, int radix = 10, int* used = nullptr);

// The same, but a number beyond the limits gives the nearer one, where StringToInteger wraps round.
int64_t StringToLimitedInteger(
    const YString& text, int64_t least, int64_t most, int radix = 10, int* used = nullptr);

// Leading blanks, a sign, digits with a point, an exponent; 0.0 without a number, the largest finite one
// beyond it.
double StringToDouble(const YString& text);

// Throws "Invalid character to be converted to a number." for anything but a hexadecimal digit.
int HexDigitValue(char16_t digit);
