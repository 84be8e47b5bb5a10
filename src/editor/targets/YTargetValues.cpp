#include "editor/targets/YTargetValues.h"

#include "plugin/YAudioPlugin.h"

YParameterPosition::YParameterPosition(const YAudioPlugin& plugin, double defaultPosition)
    : YValuePercents(defaultPosition, 0, 1)
    , plugin(plugin)
{
}

void YParameterPosition::Bind(double* variable, int32_t newParameterIndex)
{
    storage.Bind(variable);
    parameterIndex = newParameterIndex;
}

// Choices and switches are typed by their names.
const YCharFilter::Interface& YParameterPosition::GetCharFilter() const
{
    const YParameterType type = plugin.GetParameterType(parameterIndex);
    const bool hasNames = type == YParameterType::Enumeration || type == YParameterType::Switch;
    return hasNames ? YCharFilter::AllFilter : YValuePercents::GetCharFilter();
}

bool YParameterPosition::ParseText(const YString& text)
{
    if (parameterIndex < 0) {
        return YValuePercents::ParseText(text);
    }
    const double position = plugin.FindParameterValue(parameterIndex, text);
    return !std::isnan(position) && Set(position);
}

YString YParameterPosition::FormatNumber(double position) const
{
    return parameterIndex < 0 ? YValuePercents::FormatNumber(position)
                              : plugin.GetParameterValueNameFrom01(parameterIndex, position);
}
