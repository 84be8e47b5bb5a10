/*
 * Reads numbers and switches from the attributes of an XML item and makes names fit for XML. The
 * ReadAttribute overloads change a field only if there is a usable value, so a caller sets its
 * defaults first.
 */
#include "gui/window/XMLAttributes.h"

#include "core/text/NumberText.h"

#include <algorithm>
#include <cmath>

std::optional<int32_t> FindIntAttribute(const YXMLItem& item, const YString& attribute)
{
    const YString* text = item.FindAttribute(attribute);
    return text ? std::optional(static_cast<int32_t>(StringToInteger(*text))) : std::nullopt;
}

void ReadAttribute(const YXMLItem& item, const YString& attribute, int32_t& field)
{
    field = FindIntAttribute(item, attribute).value_or(field);
}

void ReadAttribute(const YXMLItem& item, const YString& attribute, bool& field)
{
    // The present state serves as 0 or 1 when the attribute is missing.
    field = FindIntAttribute(item, attribute).value_or(field) != 0;
}

void ReadAttribute(const YXMLItem& item, const YString& attribute, double& field)
{
    if (const YString* text = item.FindAttribute(attribute)) {
        const double number = StringToDouble(*text);
        // Infinity and NaN leave the field as it was.
        field = std::isfinite(number) ? number : field;
    }
}

static bool FitsInName(char16_t unit, bool isFirst)
{
    // NameStartChar of XML 1.0, and the digits.
    static constexpr std::pair<char16_t, char16_t> kRanges[] = {{u'0', u':'}, {u'A', u'Z'}, {u'_', u'_'},
        {u'a', u'z'}, {0xC0, 0xD6}, {0xD8, 0xF6}, {0xF8, 0x2FF}, {0x370, 0x37D}, {0x37F, 0x1FFF},
        {0x2070, 0x218F}, {0x2C00, 0x2FEF}, {0x3001, 0xD7FF}, {0xF900, 0xFDCF}, {0xFDF0, 0xFFFD}};
    if (unit == u'-' || unit == u'.') {
        // Allowed inside a name but not at its start: "-3" becomes "_3".
        return !isFirst;
    }
    return std::ranges::any_of(
        kRanges, [unit](const auto& range) { return unit >= range.first && unit <= range.second; });
}

YString ToXMLName(const YString& name)
{
    YString result;
    for (int index = 0; index < name.GetLength(); ++index) {
        // Works by UTF-16 units. Surrogates lie in none of the ranges, so a character made of two
        // units becomes two underscores.
        result.Append(FitsInName(name[index], index == 0) ? name[index] : u'_');
    }
    return result.IsEmpty() ? "_" : result;
}
