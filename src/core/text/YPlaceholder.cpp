#include "core/text/YPlaceholder.h"

#include "core/YException.h"

#include <algorithm>

namespace {

int ReadNumber(const YString& pattern, int& index, int maxUnits)
{
    const int end = std::min(index + maxUnits, pattern.GetLength());
    const bool negative = index < end && pattern[index] == u'-';
    if (negative) {
        ++index;
    }
    int number = 0;
    for (; index < end && pattern[index] >= u'0' && pattern[index] <= u'9'; ++index) {
        number = number * 10 + (pattern[index] - u'0');
    }
    return negative ? -number : number;
}

} // namespace

YPlaceholder ReadPlaceholder(const YString& pattern, int& index)
{
    YPlaceholder placeholder;
    placeholder.number = ReadNumber(pattern, index, 3);
    while (index < pattern.GetLength()) {
        const char option = static_cast<char>(pattern[index++]);
        switch (option) {
        case '}': return placeholder;
        case ' ':
        case '0':
            placeholder.fill = static_cast<char16_t>(option);
            placeholder.width = static_cast<uint8_t>(ReadNumber(pattern, index, 2));
            break;
        case '.': placeholder.precision = static_cast<uint8_t>(ReadNumber(pattern, index, 2)); break;
        case '+': placeholder.plusSign = true; break;
        case 'x': placeholder.hexadecimal = true; break;
        }
    }
    throw YException("Formatting string ends in an argument specification.");
}
