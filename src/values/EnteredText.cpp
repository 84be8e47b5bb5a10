#include "values/EnteredText.h"

#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "values/ValueStates.h"

#include <algorithm>
#include <cmath>

namespace {

bool BeginsWithNumber(const YString& text)
{
    const auto unitAt = [&](int index) { return index < text.GetLength() ? text[index] : u'\0'; };
    int index = unitAt(0) == u'-' || unitAt(0) == u'+' ? 1 : 0;
    if (unitAt(index) == u'.') {
        ++index;
    }
    return unitAt(index) >= u'0' && unitAt(index) <= u'9';
}

bool EndsWithWord(const YString& text, const YString& word)
{
    const int start = text.GetLength() - word.GetLength();
    return start >= 0 && CompareNoCase(text, start, word, 0) == 0;
}

// Numbers are read without what stands behind them, so the words that change their meaning are worked in.
YString ResolveUnit(const YString& text)
{
    constexpr int kDigits = 12;
    constexpr double kLargest = 1e300; // a thousand times that is still a number
    const double number = std::clamp(StringToDouble(text), -kLargest, kLargest);
    if (EndsWithWord(text, "kHz")) {
        return DoubleToString(1000 * number, kDigits);
    }
    return EndsWithWord(text, "left") ? DoubleToString(-std::fabs(number), kDigits) : text;
}

// The search only reads, since the sound may use the value meanwhile.
bool SetFromWords(YValue& value, const YString& text)
{
    const int32_t stateCount = value.GetStateCount();
    const std::optional<double> found = FindPosition([&](double position) {
        const YContentRef shown = stateCount > 0 ? value.GetStateText(GetStateAt(value, position))
                                                 : value.FormatNormalized(position);
        return shown->GetText() == text;
    });
    if (!found) {
        return value.SetFromText(text);
    }
    return stateCount > 0 ? value.SetState(GetStateAt(value, *found)) : value.SetNormalized(*found);
}

} // namespace

bool SetFromEnteredText(YValue& value, const YString& entered, const YString& given)
{
    const YString text = TrimmedCopy(entered);
    if (text.IsEmpty() || text == TrimmedCopy(given.IsEmpty() ? value.GetText() : given)) {
        return false;
    }
    if (BeginsWithNumber(text)) {
        const bool isChosenByName =
            &value.GetCharFilter() == &YCharFilter::AllFilter; // as "44.1 kHz" in a list
        return value.SetFromText(isChosenByName ? text : ResolveUnit(text));
    }
    return value.HasTextConverter() ? value.SetFromText(text) : SetFromWords(value, text);
}
