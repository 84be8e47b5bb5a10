/*
 * Keeps gain measuring switched on for the lifetime of an object and applies the result only while
 * the settings still match the origin recorded at construction.
 */
#include "adapter/YGainMeasurement.h"

#include "adapter/YEffectAdapter.h"

YGainMeasurement::YGainMeasurement(YEffectAdapter& plugin)
    : plugin(plugin)
    , origin(plugin)
{
    plugin.MeasureGainAnew();
    plugin.settings.measuresGain = true;
}

YGainMeasurement::~YGainMeasurement() { plugin.settings.measuresGain = false; }

bool YGainMeasurement::Apply()
{
    if (origin != YSettingsOrigin(plugin)) {
        return false;
    }
    plugin.ApplyGainCorrection(plugin.TakeMeasuredGain());
    return true;
}
