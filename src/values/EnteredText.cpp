/*
 * Trims the entry and the reference text alike, so outer spaces alone never count as a change.
 */
#include "values/EnteredText.h"

#include "values/YValue.h"

bool SetFromEnteredText(YValue& value, const YString& entered, const YString& given)
{
    const YString text = TrimmedCopy(entered);
    const bool isKept = text.IsEmpty() || text == TrimmedCopy(given.IsEmpty() ? value.GetText() : given);
    return !isKept && value.SetFromText(text);
}
