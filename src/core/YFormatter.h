#pragma once

#include "core/YString.h"

#include <concepts>
#include <memory>
#include <type_traits>

// Builds a message from a pattern with numbered placeholders: "{0}", "{1;03x}", "{2.2}", "{0+}"; "{{" is a
// brace. Arguments are added in the order of their numbers, wherever the placeholders stand.
class YFormatter {
public:
    explicit YFormatter(const YString& pattern);
    YFormatter(const YFormatter& other);
    YFormatter& operator=(const YFormatter& other);
    ~YFormatter();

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

    const YString& GetText() const;

private:
    struct Block;
    std::shared_ptr<Block> block;
};

template <typename... Arguments> YString FormatText(const YString& pattern, const Arguments&... arguments)
{
    YFormatter formatter(pattern);
    (formatter.AddArgument(arguments), ...);
    return formatter.GetText();
}

// Two integers joined by a comma, as sizes are stored.
YString PointToText(int32_t x, int32_t y);
