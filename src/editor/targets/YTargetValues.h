#pragma once

#include "adapter/YParameterToEdit.h"
#include "values/UnitValues.h"
#include "values/YValueEnum.h"

// Values that are bound anew whenever another target is shown. Binding neither limits nor writes anything.

// A position from 0 to 1, shown and typed in the units of a host parameter; without one in percent.
template <typename T> class YParameterPositionT : public YValueInUnit<YValueNumber<T>, kPercentsUnit> {
public:
    static constexpr int32_t kNoParameter = -1;

    explicit YParameterPositionT(const YAudioPlugin& plugin, T defaultPosition = 0.5);

    void Bind(T* variable, int32_t newParameterIndex = kNoParameter);

    const YCharFilter::Interface& GetCharFilter() const override;
    bool ParseText(const YString& text) override;

private:
    using Percents = YValueInUnit<YValueNumber<T>, kPercentsUnit>;

    YString FormatNumber(T position) const override;

    const YAudioPlugin& plugin;
    int32_t parameterIndex = kNoParameter;
};

extern template class YParameterPositionT<double>;
extern template class YParameterPositionT<float>;
using YParameterPosition = YParameterPositionT<double>;

class YRangeModeValue : public YValueEnum<YRangeMode> {
public:
    void Bind(YRangeMode* variable) { mode.Bind(variable); }
    int32_t GetIndex() const override { return static_cast<int32_t>(mode.Get()); }

private:
    void SetIndex(int32_t index) override { mode.Set(static_cast<YRangeMode>(index)); }

    YValueStorage<YRangeMode> mode;
};
