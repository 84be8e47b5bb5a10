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
    "<name>Range mode</name> defines the range through which the parameter moves.<p><value>Up and "
    "down</value> mode goes above and below the <reference>Value</reference>, which stays the center, so "
    "near a limit the range gets smaller. For example, with the value 10% and the depth 100%, it goes from "
    "0% to 20%.<p><value>Full range</value> mode keeps the size of the range and moves its center instead. "
    "For example, with the value 10% and the depth 50%, it goes from 0% to 50%.<p><value>Up only</value> and "
    "<value>Down only</value> modes start at the value. For example, with the value 10% and the depth 50%, "
    "it goes up from 10% to 60%.<p><value>Interval</value> mode goes from the value to the maximal value.";
