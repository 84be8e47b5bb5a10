#include "adapter/YGainMeasurement.h"

#include "adapter/YEffectAdapter.h"
#include "core/YException.h"

YGainMeasurement::YGainMeasurement(YEffectAdapter& plugin)
    : plugin(plugin)
    , loadsBefore(plugin.loadedStateCount)
    , slotBefore(plugin.GetActiveSlot())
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
    if (plugin.loadedStateCount != loadsBefore || plugin.GetActiveSlot() != slotBefore) {
        return false;
    }
    plugin.ApplyGainCorrection(plugin.TakeMeasuredGain());
    return true;
}
