#include "core/text/ColorText.h"

#include "core/text/NumberText.h"
#include "core/text/YCharFilter.h"

YString ColorToHexText(YColor color)
{
    const uint32_t value =
        uint32_t{color.red} << 24 | uint32_t{color.green} << 16 | uint32_t{color.blue} << 8 | color.alpha;
    return UIntegerToString(value, 16, 8, u'0');
}

YColor ColorFromHexText(const YString& text)
{
    auto value = static_cast<uint32_t>(StringToInteger(text, 16));
    if (text.GetLength() != 8) {
        value = value << 8 | 255;
    }
    YColor color;
    color.red = static_cast<uint8_t>(value >> 24);
    color.green = static_cast<uint8_t>(value >> 16);
    color.blue = static_cast<uint8_t>(value >> 8);
    color.alpha = static_cast<uint8_t>(value);
    return color;
}

std::optional<YColor> ReadEnteredColor(const YString& text)
{
    YString digits = TrimmedCopy(text);
    if (digits[0] == u'#') {
        digits.Remove(0, 1);
    }
    for (int i = 0; i < digits.GetLength(); ++i) {
        if (!YCharFilter::IntegerHexaFilter.IsAllowed(digits[i])) {
            return std::nullopt;
        }
    }
    const bool isWhole = digits.GetLength() == 6 || digits.GetLength() == 8;
    return isWhole ? std::optional(ColorFromHexText(digits)) : std::nullopt;
}
