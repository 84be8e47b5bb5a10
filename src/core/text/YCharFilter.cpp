#include "core/text/YCharFilter.h"

#include <string_view>

bool YCharFilter::Interface::IsAllowed(char16_t unit) const
{
    const auto isBetween = [unit](char16_t first, char16_t last) { return unit >= first && unit <= last; };
    if (classes & kOthers) {
        return true;
    }
    if (isBetween(u'0', u'9')) {
        return classes & kDigits;
    }
    if (isBetween(u'a', u'f') || isBetween(u'A', u'F')) {
        return classes & (kLetters | kHexadecimalLetters);
    }
    if (isBetween(u'a', u'z') || isBetween(u'A', u'Z')) {
        return classes & kLetters;
    }
    return unit < 0x80 && std::string_view(signs).find(static_cast<char>(unit)) != std::string_view::npos;
}
