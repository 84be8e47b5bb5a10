/*
 * Shows and reads a position from 0 to 1 as the value of a plug-in parameter, using the plug-in's
 * own texts. With a negative parameter index it behaves as a plain percentage.
 */
#include "editor/targets/YTargetValues.h"

#include "plugin/YAudioPlugin.h"

template <typename T>
YParameterPositionT<T>::YParameterPositionT(const YAudioPlugin& plugin, T defaultPosition)
    : Percents(defaultPosition, 0, 1)
    , plugin(plugin)
{
}

template <typename T> void YParameterPositionT<T>::Bind(T* variable, int32_t newParameterIndex)
{
    // Variable and index change together, because the same position reads differently for another
    // parameter.
    this->storage.Bind(variable);
    parameterIndex = newParameterIndex;
}

// Choices and switches are typed by their names.
template <typename T> const YCharFilter::Interface& YParameterPositionT<T>::GetCharFilter() const
{
    const YParameterType type = plugin.GetParameterType(parameterIndex);
    const bool hasNames = type == YParameterType::Enumeration || type == YParameterType::Switch;
    return hasNames ? YCharFilter::AllFilter : Percents::GetCharFilter();
}

template <typename T> bool YParameterPositionT<T>::ParseText(const YString& text)
{
    if (parameterIndex < 0) {
        return Percents::ParseText(text);
    }
    // NaN stands for text that gives no value. It is refused before Set, so the bound variable
    // keeps its position.
    const double position = plugin.ParseParameterValueName(parameterIndex, text);
    return !std::isnan(position) && this->Set(static_cast<T>(position));
}

template <typename T> YString YParameterPositionT<T>::FormatNumber(T position) const
{
    return parameterIndex < 0 ? Percents::FormatNumber(position)
                              : plugin.GetParameterValueNameFrom01(parameterIndex, position);
}

template class YParameterPositionT<double>;
template class YParameterPositionT<float>;
