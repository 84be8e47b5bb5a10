#include "values/YValue.h"

#include "io/xml/YXMLItem.h"

#include <algorithm>

void YValue::Load(const YXMLItem& item)
{
    YStorable::Load(item);
    Clamp();
}

void YValue::LoadDefinition(const YXMLItem& item)
{
    if (const YString* id = item.FindAttribute("id")) {
        SetName(*id);
    }
}

YString YValue::GetText() const
{
    // A converter without a text only reads.
    return textConverter ? textConverter(const_cast<YValue&>(*this), {}) : FormatValue();
}

bool YValue::SetFromText(const YString& text)
{
    bool changed = true;
    if (textConverter) {
        textConverter(*this, text);
    } else {
        changed = ParseText(text);
    }
    Clamp();
    return changed;
}

YContentRef YValue::GetStateText(int32_t state) const { return FormatNormalized(GetStatePosition(state)); }

bool YValue::SetState(int32_t state) { return SetNormalized(GetStatePosition(state)); }

bool YValue::StepPosition(int32_t count)
{
    constexpr double kStep = 0.001;
    return SetNormalized(std::clamp(GetNormalized() + count * kStep, 0.0, 1.0));
}

double YValue::GetStatePosition(int32_t state) const
{
    const int32_t count = GetStateCount();
    return count > 1 ? state / (count - 1.0) : 0;
}
