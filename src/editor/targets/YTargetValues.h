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

// A choice among the items of a YValueList or a YValueEnum, kept in a variable of the type `Index`.
template <typename Choice, typename Index> class YBoundChoice : public Choice {
public:
    using Choice::Choice;

    void Bind(Index* variable) { chosen.Bind(variable); }
    int32_t GetIndex() const override { return static_cast<int32_t>(chosen.Get()); }

private:
    void SetIndex(int32_t index) override { chosen.Set(static_cast<Index>(index)); }

    YValueStorage<Index> chosen;
};

using YRangeModeValue = YBoundChoice<YValueEnum<YRangeMode>, YRangeMode>;

inline constexpr char kRangeModeHelp[] =
    "<name>Range mode</name> defines how the parameter range is deduced. <p><value>Up and down</value> "
    "mode makes the values go above and below selected <reference>Value</reference>, which is considered "
    "the center. The interval is compressed if necessary. For example, when value is 10% and range 100%, "
    "possible outputs are going from 0% to 20%, thus maximal interval around 10%.<p><value>Full range "
    "mode</value> is similar, except the interval is never compressed, so the selected value may not be "
    "the center anymore. For example, when value is 10% and range 50%, possible outputs are going from "
    "0% to 50%. But if value is 50%, then the interval is from 25% to 75%.<p><value>Up/down only "
    "modes</value> goes from the selected value up/down only. For example, when value is 10% and range "
    "50%, possible outputs are going from 10% to 60% in up only mode.<p><value>Interval mode</value> is "
    "the most simple and goes between specified value and maximal value.";
