#include "core/text/YFormatter.h"

#include "core/text/NumberText.h"

#include <iterator>

YFormatter::YFormatter(const YString& pattern)
{
    char16_t text[256];
    int textLength = 0;
    int order = 0;
    const auto flush = [&] {
        result.AppendUnits(text, textLength);
        textLength = 0;
    };

    for (int i = 0; i < pattern.GetLength();) {
        char16_t unit = pattern[i++];
        if (unit == u'{' && pattern[i] != u'{') {
            flush();
            const YPlaceholder placeholder = ReadPlaceholder(pattern, i);
            if (placeholder.IsInRange()) {
                slots[placeholder.number] = {placeholder, result.GetLength(), ++order};
            }
            continue;
        }
        if (unit == u'{' || unit == u'}') {
            if (i == pattern.GetLength()) {
                break;
            }
            unit = pattern[i++];
        }
        text[textLength++] = unit;
        if (textLength == static_cast<int>(std::size(text))) {
            flush();
        }
    }
    flush();
}

YFormatter& YFormatter::AddArgument(const YString& text)
{
    if (!FindPlaceholder()) {
        return *this;
    }
    const Slot& filled = slots[next++];
    result.Insert(filled.position, text);
    for (int i = next; i < kMaxPlaceholders; ++i) {
        if (slots[i].order > filled.order) {
            slots[i].position += text.GetLength();
        }
    }
    return *this;
}

YFormatter& YFormatter::AddArgument(const char* text) { return AddArgument(YString(text)); }

YFormatter& YFormatter::AddArgument(int64_t value)
{
    if (!FindPlaceholder()) {
        return *this;
    }
    const YPlaceholder& options = slots[next].placeholder;
    return AddNumber(IntegerToString(value, options.GetRadix(), options.width, options.fill), value > 0);
}

YFormatter& YFormatter::AddArgument(uint64_t value)
{
    if (!FindPlaceholder()) {
        return *this;
    }
    const YPlaceholder& options = slots[next].placeholder;
    return AddNumber(UIntegerToString(value, options.GetRadix(), options.width, options.fill), value > 0);
}

YFormatter& YFormatter::AddArgument(double value)
{
    if (!FindPlaceholder()) {
        return *this;
    }
    const YString digits = RoundedToString(value, slots[next].placeholder.precision);
    return AddNumber(digits, StringToDouble(digits) > 0);
}

// Passes over numbers without placeholder; false for an argument too many.
bool YFormatter::FindPlaceholder()
{
    while (next < kMaxPlaceholders && slots[next].order == 0) {
        ++next;
    }
    return next < kMaxPlaceholders;
}

YFormatter& YFormatter::AddNumber(const YString& digits, bool positive)
{
    return AddArgument(positive && slots[next].placeholder.plusSign ? "+" + digits : digits);
}

YString PointToText(int32_t x, int32_t y) { return FormatText("{0},{1}", x, y); }
