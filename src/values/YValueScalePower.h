#pragma once

#include "values/YValue.h"

#include <cmath>
#include <utility>

// Shows another value on a scale that is finer near its lower end: the position of a control is the root of
// the value's own position.
template <int32_t power> class YValueScalePower : public YValue {
public:
    explicit YValueScalePower(YValue& value)
        : value(&value)
    {
    }
    explicit YValueScalePower(std::unique_ptr<YValue> owned)
        : owned(std::move(owned))
        , value(this->owned.get())
    {
    }

    YString ToString() const override { return value->ToString(); }
    void FromString(const YString& text) override { value->FromString(text); }
    bool ResetToDefault() override { return value->ResetToDefault(); }
    void Store(YXMLItem& item) const override { value->Store(item); }
    void Load(const YXMLItem& item) override { value->Load(item); }
    void LoadDefinition(const YXMLItem& item) override { value->LoadDefinition(item); }

    const YCharFilter::Interface& GetCharFilter() const override { return value->GetCharFilter(); }
    YString GetText() const override { return value->GetText(); }
    YString FormatValue() const override { return value->GetText(); }
    YContentRef FormatNormalized(double position) const override
    {
        return value->FormatNormalized(std::pow(position, power));
    }
    bool SetFromText(const YString& text) override { return value->SetFromText(text); }
    bool ParseText(const YString& text) override { return value->SetFromText(text); }

    void Clamp() override { value->Clamp(); }
    bool Step(int32_t count) override { return StepPosition(count); }
    bool StepAccelerated(int32_t direction, int32_t level) override
    {
        return value->StepAccelerated(direction, level);
    }
    double GetNormalized() const override { return std::pow(value->GetNormalized(), 1.0 / power); }
    bool SetNormalized(double position) override { return value->SetNormalized(std::pow(position, power)); }

    int32_t GetStateCount() const override { return value->GetStateCount(); }
    YContentRef GetStateText(int32_t state) const override { return value->GetStateText(state); }
    bool SetState(int32_t state) override { return value->SetState(state); }

private:
    std::unique_ptr<YValue> owned;
    YValue* value;
};

using YValueScaleSqr = YValueScalePower<2>;
