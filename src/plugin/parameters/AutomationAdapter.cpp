/*
 * Setting, taking defaults and drawing at random all go through the virtual GetParameter and
 * SetParameter with the index within the run, so a derived adapter gets them by overriding those
 * two and setting count. The sending methods add firstIndex and hand the value to the plug-in, and
 * do nothing while there is none.
 */
#include "plugin/parameters/AutomationAdapter.h"

#include "core/RandomDraws.h"

#include <cmath>

void YAudioPlugin::AutomationAdapter::SetParameterIfChanged(
    int32_t index, double value, YParameterChange change)
{
    // The threshold lets practically any real difference through, while a NaN fails the comparison
    // and is dropped.
    if (std::abs(value - GetParameter(index)) >= 1e-50) {
        SetParameter(index, value, change);
    }
}

double YAudioPlugin::AutomationAdapter::ParseParameterValueName(int32_t, const YString&) const
{
    return std::nan("");
}

void YAudioPlugin::AutomationAdapter::TakeValuesAsDefaults()
{
    defaultValues.SetCount(count);
    for (int32_t i = 0; i < count; ++i) {
        defaultValues[i] = GetParameter(i);
    }
}

void YAudioPlugin::AutomationAdapter::Randomize(double amount)
{
    for (int32_t i = 0; i < count; ++i) {
        if (!IsRandomizable(i)) {
            continue;
        }
        const double drawn = DrawPosition();
        // With an amount of 0.2 and a draw of 0.75, a value of 0.5 moves by 0.2 * 2 * 0.25 = 0.1
        // to 0.6.
        const double value =
            amount >= 1 ? drawn : std::clamp(GetParameter(i) + amount * 2 * (drawn - 0.5), 0.0, 1.0);
        SetParameter(i, value, YParameterChange::Silent);
    }
}

void YAudioPlugin::AutomationAdapter::SendAutomation(int32_t index)
{
    if (plugin) {
        SendAutomationValue(index, plugin->GetParameter(firstIndex + index));
    }
}

void YAudioPlugin::AutomationAdapter::SendAutomationValue(int32_t index, double value)
{
    if (plugin) {
        plugin->OnParameterChange(firstIndex + index, value);
    }
}

void YAudioPlugin::AutomationAdapter::SendPlayedValue(int32_t index, double value)
{
    if (plugin) {
        plugin->OnParameterPlayed(firstIndex + index, value);
    }
}

void YAudioPlugin::AutomationAdapter::SendAutomationValueWithChange(int32_t index, double value)
{
    constexpr double kOtherValue = 1e-10;
    // The detour goes down where there is room and up near zero, so it stays within 0 to 1.
    SendAutomationValue(index, value > kOtherValue ? value - kOtherValue : value + kOtherValue);
    SendAutomationValue(index, value);
}

void YAudioPlugin::AutomationAdapter::SendAllAutomation()
{
    for (int32_t i = 0; i < count; ++i) {
        SendAutomation(i);
    }
}
