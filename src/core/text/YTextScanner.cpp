/*
 * Matches a text against a pattern once, in the constructor, and then hands out the fields as
 * numbers. The match walks both side by side and stops at the first difference, keeping the fields
 * filled until then. Fields are stored by placeholder number, while the ReadArgument calls share
 * one cursor, `next`, so they must come in the order of the numbers.
 */
#include "core/text/YTextScanner.h"

#include "core/text/NumberText.h"

#include <limits>

namespace {

int EndOfField(const YString& text, int start, char16_t delimiter)
{
    // A visible delimiter ends the field at its next occurrence, or at the end of the text. With a
    // comma after the placeholder, "a b,c" yields "a b"; with a blank, only "a".
    if (delimiter > u' ') {
        const int found = text.Find(delimiter, start);
        return found < 0 ? text.GetLength() : found;
    }
    while (start < text.GetLength() && text[start] > u' ') {
        ++start;
    }
    return start;
}

void SkipBlanks(const YString& text, int& index)
{
    while (index < text.GetLength() && text[index] <= u' ') {
        ++index;
    }
}

} // namespace

YTextScanner::YTextScanner(const YString& pattern, const YString& text)
{
    int i = 0;
    int position = 0;
    while (i < pattern.GetLength() && position < text.GetLength()) {
        char16_t unit = pattern[i++];
        if (unit == u'{' && pattern[i] != u'{') {
            const YPlaceholder placeholder = ReadPlaceholder(pattern, i);
            const int end = EndOfField(text, position, pattern[i]);
            if (placeholder.IsInRange()) {
                fields[placeholder.number] = {
                    text.SubString(position, end - position), placeholder.GetRadix()};
                ++fieldCount;
            }
            position = end;
        } else if (unit <= u' ') {
            // A run of blanks in the pattern needs at least one blank in the text, but the lengths
            // may differ.
            if (text[position] > u' ') {
                return;
            }
            SkipBlanks(pattern, i);
            SkipBlanks(text, position);
        } else {
            if (unit == u'{' || unit == u'}') {
                unit = pattern[i++];
            }
            if (text[position++] != unit) {
                return;
            }
        }
    }
}

void YTextScanner::ReadArgument(int64_t& value)
{
    if (next < fieldCount) {
        const Field& field = fields[next++];
        value = StringToLimitedInteger(field.text, INT64_MIN, INT64_MAX, field.radix);
    }
}

void YTextScanner::ReadArgument(double& value)
{
    if (next < fieldCount) {
        value = StringToDouble(fields[next++].text);
    }
}

void YTextScanner::ReadArgument(float& value)
{
    // Starting from the old value lets an unreached field leave it unchanged.
    double wide = value;
    ReadArgument(wide);
    value = static_cast<float>(wide);
}

template <typename Integer> void YTextScanner::ReadNarrow(Integer& value)
{
    if (next >= fieldCount) {
        return;
    }
    const Field& field = fields[next];
    int used = 0;
    using Limits = std::numeric_limits<Integer>;
    value = static_cast<Integer>(
        StringToLimitedInteger(field.text, Limits::min(), Limits::max(), field.radix, &used));
    // A lone minus sign is no number: "-5" needs more than one unit used, "5" more than none.
    const bool hasDigits = used > (field.text[0] == u'-' ? 1 : 0);
    if (hasDigits) {
        ++next;
    } else {
        // Later reads now find `next` at the end, so their targets stay as they are.
        fieldCount = next;
    }
}

template void YTextScanner::ReadNarrow(int32_t&);
template void YTextScanner::ReadNarrow(int16_t&);
template void YTextScanner::ReadNarrow(int8_t&);

YTextScanner ScanFormattedText(const YString& pattern, const YString& text) { return {pattern, text}; }
