#include "core/text/EnteredNumber.h"

#include "core/text/NumberText.h"

#include <string_view>

namespace {

constexpr char16_t kMinusSign = u'\u2212'; // typeset texts have it

bool IsDigit(char16_t unit) { return unit >= u'0' && unit <= u'9'; }

bool IsSeparator(char16_t unit) { return unit == u'.' || unit == u','; }

int SkipDigits(const YString& text, int index)
{
    while (IsDigit(text[index])) {
        ++index;
    }
    return index;
}

// "1 000" is a thousand; the blank may be one that breaks no line.
void JoinThousands(YString& text)
{
    constexpr std::u16string_view kBlanks = u" \u00A0\u2009\u202F";
    for (int i = 1; i < text.GetLength(); ++i) {
        if (kBlanks.find(text[i]) != kBlanks.npos && IsDigit(text[i - 1])
            && SkipDigits(text, i + 1) == i + 4) {
            text.Remove(i, 1);
        }
    }
}

bool PartsThousands(const YString& text, int comma)
{
    int start = comma;
    while (start > 0 && IsDigit(text[start - 1])) {
        --start;
    }
    const int digitsBefore = comma - start;
    return digitsBefore >= 1 && digitsBefore <= 3 && text[start] != u'0'
        && SkipDigits(text, comma + 1) == comma + 4;
}

// The exponent that begins there, or nothing.
YString ReadExponent(const YString& text, int start)
{
    if (text[start] != u'e' && text[start] != u'E') {
        return {};
    }
    const int digits = text[start + 1] == u'-' || text[start + 1] == u'+' ? start + 2 : start + 1;
    return IsDigit(text[digits]) ? text.SubString(start, SkipDigits(text, digits) - start) : YString();
}

} // namespace

std::optional<YEnteredNumber> ReadEnteredNumber(const YString& entered)
{
    YString text = TrimmedCopy(entered);
    JoinThousands(text);
    const bool isNegative = text[0] == u'-' || text[0] == kMinusSign;
    const int start = isNegative || text[0] == u'+' ? 1 : 0;
    int end = start;
    while (IsDigit(text[end]) || IsSeparator(text[end])) {
        ++end;
    }
    YString digits = text.SubString(start, end - start);
    while (!digits.IsEmpty() && IsSeparator(digits[digits.GetLength() - 1])) { // the full stop of a sentence
        digits.Remove(digits.GetLength() - 1, 1);
    }
    if (digits.IsEmpty()) {
        return std::nullopt;
    }
    const YString exponent = ReadExponent(text, end);
    const double size = StringToDouble(ToPointNotation(digits) + exponent);
    const int unitStart = end + exponent.GetLength();
    return YEnteredNumber{
        isNegative ? -size : size, TrimmedCopy(text.SubString(unitStart, text.GetLength() - unitStart))};
}

YString ToPointNotation(const YString& text)
{
    const int lastComma = text.ReverseFind(u',', text.GetLength() - 1);
    const int lastPoint = text.ReverseFind(u'.', text.GetLength() - 1);
    const bool hasOneComma = lastComma >= 0 && text.Find(u',') == lastComma;
    const bool isDecimal =
        hasOneComma && lastComma > lastPoint && (lastPoint >= 0 || !PartsThousands(text, lastComma));
    YString result;
    for (int i = 0; i < text.GetLength(); ++i) {
        const bool isGroup = isDecimal ? text[i] == u'.' : text[i] == u',';
        if (!isGroup) {
            result.Append(isDecimal && i == lastComma ? u'.' : text[i]);
        }
    }
    return result;
}
