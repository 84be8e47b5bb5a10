#include "adapter/YGainMeasurement.h"

#include "adapter/YEffectAdapter.h"
#include "core/YException.h"

YGainMeasurement::YGainMeasurement(YEffectAdapter& plugin)
    : plugin(plugin)
    , origin(plugin)
{
    plugin.settings.measuresGain = true;
    plugin.InitProcessing();
}

YGainMeasurement::~YGainMeasurement()
{
    plugin.settings.measuresGain = false;
    RunGuarded("YGainMeasurement::~YGainMeasurement", [this] { plugin.InitProcessing(); });
}

bool YGainMeasurement::Apply()
{
    if (origin != YSettingsOrigin(plugin)) {
        return false;
    }
    plugin.ApplyGainCorrection(plugin.TakeMeasuredGain());
    return true;
}
