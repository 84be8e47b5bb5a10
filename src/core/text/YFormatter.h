#pragma once

#include "core/text/YPlaceholder.h"

#include <concepts>
#include <type_traits>

// Builds a message from a pattern with numbered placeholders: "{0}", "{1;03x}", "{2.2}", "{0+}"; "{{" is a
// brace. Arguments are added in the order of their numbers, wherever the placeholders stand.
class YFormatter {
public:
    explicit YFormatter(const YString& pattern);

    YFormatter& AddArgument(const YString& text);
    YFormatter& AddArgument(const char* text); // copied; null inserts nothing
    YFormatter& AddArgument(int64_t value);
    YFormatter& AddArgument(uint64_t value);
    YFormatter& AddArgument(double value);

    template <std::integral T> YFormatter& AddArgument(T value)
    {
        if constexpr (std::is_signed_v<T>) {
            return AddArgument(static_cast<int64_t>(value));
        } else {
            return AddArgument(static_cast<uint64_t>(value));
        }
    }

    const YString& GetText() const { return result; }

private:
    struct Slot {
        YPlaceholder placeholder;
        int position = 0; // in the result
        int order = 0; // counted from 1 along the pattern; 0 for a number without placeholder
    };

    bool FindPlaceholder();
    YFormatter& AddNumber(const YString& digits, bool positive);

    Slot slots[kMaxPlaceholders];
    YString result; // the pattern's own text, into which the arguments go
    int next = 0;
};

template <typename... Arguments> YString FormatText(const YString& pattern, const Arguments&... arguments)
{
    YFormatter formatter(pattern);
    (formatter.AddArgument(arguments), ...);
    return formatter.GetText();
}

// Two integers joined by a comma, as sizes are stored.
YString PointToText(int32_t x, int32_t y);
