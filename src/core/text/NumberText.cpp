#include "core/text/NumberText.h"

#include "core/text/TextComparison.h"
#include "core/text/Translation.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <iterator>
#include <limits>
#include <string>

namespace {

constexpr int kMaxWidth = 62;
constexpr int kSignificantFrom = 10;

// Builds the text from its end, since the last digit comes out first.
YString MakeDigits(uint64_t value, bool negative, int radix, int width, char16_t fill)
{
    char16_t text[66]; // 64 binary digits and a sign
    char16_t* const end = std::end(text);
    char16_t* start = end;
    do {
        *--start = static_cast<char16_t>("0123456789ABCDEF"[value % static_cast<unsigned>(radix)]);
        value /= static_cast<unsigned>(radix);
    } while (value != 0);
    width = std::min(width, kMaxWidth);
    while (end - start < width) {
        *--start = fill;
    }
    if (negative) {
        *--start = u'-';
    }
    return YString::CopyFromUnits(start, static_cast<int>(end - start));
}

// -1 for a unit that is no hexadecimal digit.
int ValueOfDigit(char16_t unit)
{
    if (unit >= u'0' && unit <= u'9') {
        return unit - u'0';
    }
    const char16_t lower = LowerUnit(unit);
    return lower >= u'a' && lower <= u'f' ? lower - u'a' + 10 : -1;
}

// Of a decimal one: "nan", "inf" and hexadecimal numbers count as no number.
bool IsPartOfNumber(char16_t unit)
{
    return (unit >= u'0' && unit <= u'9') || unit == u'.' || unit == u'e' || unit == u'E' || unit == u'-'
        || unit == u'+';
}

// By the place of the first digit that counts.
bool IsBelowOne(const std::string& number)
{
    const size_t mantissaEnd = std::min(number.find_first_of("eE"), number.size());
    const size_t point = std::min(number.find('.'), mantissaEnd);
    const size_t firstDigit = number.find_first_of("123456789");
    const long exponent =
        mantissaEnd < number.size() ? std::strtol(number.c_str() + mantissaEnd + 1, nullptr, 10) : 0;
    return exponent < static_cast<long>(firstDigit) - static_cast<long>(point);
}

} // namespace

YString IntegerToString(int64_t value, int radix, int width, char16_t fill)
{
    const uint64_t magnitude = value < 0 ? 0 - static_cast<uint64_t>(value) : static_cast<uint64_t>(value);
    return MakeDigits(magnitude, value < 0, radix, width, fill);
}

YString UIntegerToString(uint64_t value, int radix, int width, char16_t fill)
{
    return MakeDigits(value, false, radix, width, fill);
}

YString PointerToHex(uint64_t value) { return UIntegerToString(value, 16, 16, u'0'); }

YString DoubleToString(double value, int decimals)
{
    char text[512]; // the largest number has 309 digits before the point
    const auto format = decimals < kSignificantFrom ? std::chars_format::fixed : std::chars_format::general;
    const char* end = std::to_chars(text, std::end(text), value, format, decimals).ptr;
    return YString::CopyFromChars(text, static_cast<int>(end - text));
}

YString RoundedToString(double value, int decimals)
{
    const YString text = DoubleToString(value, decimals);
    return text[0] == u'-' && StringToDouble(text) == 0 ? text.SubString(1, text.GetLength() - 1) : text;
}

int64_t StringToInteger(const YString& text, int radix, int* used)
{
    const bool negative = text[0] == u'-';
    int index = negative ? 1 : 0;
    uint64_t value = 0;
    for (; index < text.GetLength(); ++index) {
        const int digit = ValueOfDigit(text[index]);
        if (digit < 0 || digit >= radix) {
            break;
        }
        value = value * static_cast<unsigned>(radix) + static_cast<unsigned>(digit);
    }
    if (used) {
        *used = index;
    }
    return static_cast<int64_t>(negative ? 0 - value : value);
}

int64_t StringToLimitedInteger(const YString& text, int64_t least, int64_t most, int radix, int* used)
{
    int length = 0;
    StringToInteger(text, radix, &length);
    if (used) {
        *used = length;
    }
    const bool negative = text[0] == u'-';
    long double magnitude = 0; // holds 64 bits exactly
    for (int index = negative ? 1 : 0; index < length; ++index) {
        magnitude = magnitude * radix + ValueOfDigit(text[index]);
    }
    return static_cast<int64_t>(std::clamp<long double>(negative ? -magnitude : magnitude, least, most));
}

double StringToDouble(const YString& text)
{
    int index = 0;
    while (text[index] == u' ' || (text[index] >= u'\t' && text[index] <= u'\r')) {
        ++index;
    }
    const bool negative = text[index] == u'-';
    if (negative || text[index] == u'+') {
        ++index;
    }
    std::string number;
    for (; IsPartOfNumber(text[index]); ++index) {
        number += static_cast<char>(text[index]);
    }

    double value = 0.0;
    if (number[0] != '-' && number[0] != '+') {
        const std::errc error = std::from_chars(number.data(), number.data() + number.size(), value).ec;
        if (error == std::errc::result_out_of_range) {
            value = IsBelowOne(number) ? 0.0 : std::numeric_limits<double>::max();
        }
    }
    return negative ? -value : value;
}

int HexDigitValue(char16_t digit)
{
    const int value = ValueOfDigit(digit);
    if (value < 0) {
        throw TranslatedError(YErrorKind::General, "Invalid character to be converted to a number.");
    }
    return value;
}
