#include "values/YValueChoice.h"

#include "io/xml/YXMLItem.h"

#include <algorithm>

bool YValueChoice::Choose(int32_t index)
{
    const int32_t before = GetIndex();
    const int32_t chosen = std::max(0, std::min(index, GetStateCount() - 1));
    if (chosen != before) {
        SetIndex(chosen);
    }
    return chosen != before;
}

void YValueChoice::LoadDefinition(const YXMLItem& item)
{
    YValue::LoadDefinition(item);
    const YString* defaultText = item.FindAttribute("default");
    if (defaultText) {
        FromString(*defaultText);
        defaultIndex = GetIndex();
    }
    if (const YString* text = item.FindAttribute("value")) {
        FromString(*text);
        if (!defaultText) {
            defaultIndex = GetIndex();
        }
    }
}

YContentRef YValueChoice::FormatNormalized(double position) const
{
    return GetStateText(GetIndexAt(position));
}

bool YValueChoice::ParseText(const YString& text)
{
    const int32_t index = FindItem(text);
    return index >= 0 && Choose(index);
}

bool YValueChoice::Step(int32_t count)
{
    const int64_t index = int64_t{GetIndex()} + count;
    return Choose(static_cast<int32_t>(std::clamp<int64_t>(index, 0, INT32_MAX)));
}

double YValueChoice::GetNormalized() const
{
    const int32_t count = GetStateCount();
    return count > 1 ? GetIndex() / (count - 1.0) : 0;
}

YContentRef YValueChoice::GetStateText(int32_t state) const
{
    return YContentData::CreateWithText(GetItem(state));
}

int32_t YValueChoice::GetIndexAt(double position) const
{
    const int32_t last = GetStateCount() - 1;
    return static_cast<int32_t>(last * std::clamp(position, 0.0, 1.0) + 0.5);
}
