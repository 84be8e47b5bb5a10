/*
 * Turns the text of a definition's attributes into numbers, colours, zoom factors and pictures.
 * Optional attributes pass through Read, which parses only text that is there and otherwise
 * returns the caller's default. Lengths and real numbers are held within kLargestStyleNumber on
 * both sides, while bytes wrap. ReadZoom and WriteZoom use the same attribute names, so a zoom
 * that one stores can be read by the other.
 */
#include "gui/style/DefinitionValues.h"

#include "core/text/ColorText.h"
#include "core/text/NumberText.h"
#include "gfx/ImageFiles.h"

namespace {

constexpr double kSmallestZoom = 0.5;
constexpr double kLargestZoom = 4;

template <typename T, typename Parse>
T Read(const YXMLItem& element, const YString& name, T defaultValue, const Parse& parse)
{
    const YString* const text = element.FindAttribute(name);
    return text ? static_cast<T>(parse(*text)) : defaultValue;
}

int32_t ParseLength(const YString& text)
{
    // The clamp works on 64 bits, before the value is narrowed: "40000" becomes 32767 instead of
    // wrapping.
    return static_cast<int32_t>(
        std::clamp<int64_t>(StringToInteger(text), -kLargestStyleNumber, kLargestStyleNumber));
}

} // namespace

int32_t ReadInteger(const YXMLItem& element, const YString& name, int32_t defaultValue)
{
    return Read(element, name, defaultValue, ParseLength);
}

int32_t ReadRequiredInteger(const YXMLItem& element, const YString& name)
{
    return ParseLength(element.GetRequiredAttribute(name));
}

YSize ReadPair(const YXMLItem& element, const YString& name, YSize defaultValue)
{
    // The name is a prefix, so "hot" reads "hotx" and "hoty". Each axis falls back on its own
    // default, and one may be present without the other.
    return {
        ReadInteger(element, name + "x", defaultValue.x), ReadInteger(element, name + "y", defaultValue.y)};
}

uint8_t ReadByte(const YXMLItem& element, const YString& name, uint8_t defaultValue)
{
    // The cast in Read keeps the low 8 bits: "300" gives 44 and "-1" gives 255.
    return Read(element, name, defaultValue, [](const YString& text) { return StringToInteger(text); });
}

double ReadReal(const YXMLItem& element, const YString& name, double defaultValue)
{
    // The clamp stands outside Read, so it limits the default too.
    return std::clamp<double>(
        Read(element, name, defaultValue, StringToDouble), -kLargestStyleNumber, kLargestStyleNumber);
}

float ReadFloat(const YXMLItem& element, const YString& name, float defaultValue)
{
    return static_cast<float>(ReadReal(element, name, defaultValue));
}

YColor ReadColor(const YXMLItem& element, const YString& name, YColor defaultValue)
{
    return Read(element, name, defaultValue, ColorFromHexText);
}

YString GetMainColorName(size_t index) { return "maincolor" + UIntegerToString(index); }

YZoom ReadZoom(const YXMLItem& element)
{
    const auto read = [&](const char* name) {
        const double factor = ReadReal(element, name, 1);
        // A factor out of range is dropped, not moved to the nearest limit: 4.5 counts as 1. A
        // value that is not a number fails both comparisons and ends as 1 too.
        return factor >= kSmallestZoom && factor <= kLargestZoom ? factor : 1;
    };
    return {read("ResizeX"), read("ResizeY")};
}

void WriteZoom(YXMLItem& element, YZoom zoom)
{
    element.SetDoubleAttribute("ResizeX", zoom.x);
    element.SetDoubleAttribute("ResizeY", zoom.y);
}

int32_t Zoomed(int32_t length, double factor)
{
    // Clamped while still a double, because converting one that does not fit into int32_t is
    // undefined. The cast cuts towards zero: 15 at 1.5 gives 22, and -15 gives -22.
    return static_cast<int32_t>(std::clamp<double>(length * factor, INT32_MIN, INT32_MAX));
}

void LoadStyleBitmap(YBitmap& bitmap, YResourceArchive& definition, const YString& id)
{
    if (YResourceArchive::Resource* const resource = definition.FindResource(id)) {
        LoadTgaFromResource(bitmap, *resource, YBitmapMemory::Plain);
    } else {
        bitmap.Release();
        bitmap.SetSize({1, 1}, YBitmapMemory::System);
    }
}
