/*
 * Turns the attribute texts of a tag into the typed fields of paragraphs, rows, cells and objects.
 * Each ReadAttributes overload pairs names with fields and parsers; Read looks a name up through
 * FindLast and writes the field only when it is found. What several items share goes through
 * ReadBackground, ReadFrame and ReadPlace. The lookup is a binary search, so the list must arrive
 * sorted by name without regard to case.
 */
#include "gui/richtext/DORUAttributes.h"

#include "core/text/ColorText.h"
#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "io/xml/YXMLItem.h"

namespace {

// The result points into the attribute itself and lives as long as that does; null means that the
// name is not there.
const YString* FindLast(const YAttributeList& attributes, const YString& name)
{
    // Finds the first name that sorts after the wanted one, so a match can only be just before it.
    // Among align, fill, fill and width, a search for fill stops at width and takes the second
    // fill.
    const auto behind = std::partition_point(attributes.begin(), attributes.end(),
        [&](const YAttribute* attribute) { return CompareNoCase(attribute->name, name) <= 0; });
    const bool isFound = behind != attributes.begin() && CompareNoCase(behind[-1]->name, name) == 0;
    return isFound ? &behind[-1]->value : nullptr;
}

// A number is cut to the width of its field.
template <typename Field, typename Parser>
void Read(const YAttributeList& attributes, const char* name, Field& field, const Parser& parse)
{
    if (const YString* const value = FindLast(attributes, name)) {
        field = static_cast<Field>(parse(*value));
    }
}

int64_t ParseDecimal(const YString& text) { return StringToInteger(text); }
int64_t ParseHexadecimal(const YString& text) { return StringToInteger(text, 16); }
// Cut to eight bits before it reaches the field, so 256 gives 0, while ParseDecimal into a bool
// such as `invert` makes 256 true.
uint8_t ParseByte(const YString& text) { return static_cast<uint8_t>(StringToInteger(text)); }
int32_t ParseLength(const YString& text) { return LimitLength(StringToInteger(text)); }

YDORUSize ParseDORUSize(const YString& text)
{
    if (text.IsEmpty()) {
        // An empty value is not the same as a missing attribute: it overwrites the field with an
        // unset size, so a line loses its default width of 100 percent.
        return {};
    }
    // Whatever does not start with a digit is taken for the name of a style metric, even a number
    // with a minus sign.
    if (text[0] < u'0' || text[0] > u'9') {
        return {.mode = YDORUSize::Mode::Metric, .metric = ParseStyleMetric(text)};
    }
    return {text.Find(u'%') >= 0 ? YDORUSize::Mode::Percent : YDORUSize::Mode::Pixels,
        std::max(ParseLength(text), 0)};
}

// Up to four characters, the first in the lowest byte.
uint32_t ParseImageKey(const YString& text)
{
    uint32_t key = 0;
    for (int i = 0; i < std::min(text.GetLength(), 4); ++i) {
        // Widened before the shift, since the fourth byte moves up by 24 bits. The text AB gives
        // 0x4241, and an empty one 0.
        key |= uint32_t{static_cast<uint8_t>(text[i])} << 8 * i;
    }
    return key;
}

void ReadBackground(const YAttributeList& attributes, YDORUItem& item)
{
    Read(attributes, "invert", item.invert, ParseDecimal);
    // Hexadecimal, unlike the alpha of a line: 80 means 128 here.
    Read(attributes, "fillalpha", item.fillAlpha, ParseHexadecimal);
    Read(attributes, "fill", item.fillColor, ColorFromHexText);
}

void ReadFrame(const YAttributeList& attributes, YDORUFrame& frame)
{
    // Padding and border have 16 bits, so 70000 ends up as 4464.
    Read(attributes, "padding", frame.padding, ParseDecimal);
    Read(attributes, "border", frame.border, ParseDecimal);
    Read(attributes, "borderalpha", frame.borderAlpha, ParseHexadecimal);
}

void ReadPlace(const YAttributeList& attributes, YDORUObject& object)
{
    Read(attributes, "width", object.widthSetting, ParseDORUSize);
    Read(attributes, "height", object.heightSetting, ParseDORUSize);
    Read(attributes, "align", object.horizontalAlignment, ParseHorizontalObjectLayout);
    Read(attributes, "valign", object.verticalAlignment, ParseVerticalObjectLayout);
}

} // namespace

YString GetLastAttribute(const YAttributeList& attributes, const char* name, const char* otherwise)
{
    const YString* const value = FindLast(attributes, name);
    // An attribute that is there but empty gives the empty text, not `otherwise`.
    return value ? *value : otherwise;
}

void ReadAttributes(const YAttributeList& attributes, YDORUParagraph& paragraph)
{
    Read(attributes, "singleline", paragraph.singleLine, ParseByte);
    ReadBackground(attributes, paragraph);
}

void ReadAttributes(const YAttributeList& attributes, YDORUTableRow& row)
{
    Read(attributes, "height", row.heightSetting, ParseDORUSize);
    Read(attributes, "cellspaces", row.cellSpacing, ParseDecimal);
    ReadFrame(attributes, row.frame);
}

void ReadAttributes(const YAttributeList& attributes, YDORUTableCell& cell)
{
    Read(attributes, "width", cell.widthSetting, ParseDORUSize);
    Read(attributes, "autosize", cell.autosize, ParseByte);
    Read(attributes, "valign", cell.verticalAlignment, ParseVerticalObjectLayout);
    ReadFrame(attributes, cell.frame);
    ReadBackground(attributes, cell);
}

void ReadAttributes(const YAttributeList& attributes, YDORULine& line)
{
    ReadPlace(attributes, line);
    Read(attributes, "size", line.thickness, ParseLength);
    Read(attributes, "color", line.color, ParseStdColor);
    Read(attributes, "alpha", line.alpha, ParseDecimal);
    Read(attributes, "hspace", line.horizontalMargin, ParseLength);
    Read(attributes, "vspace", line.verticalMargin, ParseLength);
}

void ReadAttributes(const YAttributeList& attributes, YDORURectangle& rectangle)
{
    ReadPlace(attributes, rectangle);
    Read(attributes, "color", rectangle.color, ColorFromHexText);
    Read(attributes, "bordercolor", rectangle.borderColor, ColorFromHexText);
}

void ReadAttributes(const YAttributeList& attributes, YDORUIndicator& indicator)
{
    ReadPlace(attributes, indicator);
    Read(attributes, "color", indicator.color, ColorFromHexText);
    Read(attributes, "bordercolor", indicator.borderColor, ColorFromHexText);
    Read(attributes, "value", indicator.value, StringToDouble);
    Read(attributes, "min", indicator.minimum, StringToDouble);
    Read(attributes, "max", indicator.maximum, StringToDouble);
    Read(attributes, "middle", indicator.middle, StringToDouble);
}

void ReadAttributes(const YAttributeList& attributes, YDORUImage& image)
{
    ReadPlace(attributes, image);

    // Of several sources the last in the sorted list counts.
    if (const YString* const number = FindLast(attributes, "number")) {
        // A key has an effect only while `picture` is unset, because YDORUImage looks there first.
        image.key = static_cast<uint32_t>(ParseDecimal(*number));
    } else if (const YString* const id = FindLast(attributes, "id")) {
        image.key = ParseImageKey(*id);
    } else if (const YString* const icon = FindLast(attributes, "icon")) {
        image.picture = ParseStdIcon(*icon);
    } else if (const YString* const bitmap = FindLast(attributes, "bitmap")) {
        image.picture = ParseStdBitmap(*bitmap);
    }
}
