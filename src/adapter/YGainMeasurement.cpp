#include "adapter/YGainMeasurement.h"

#include "adapter/YEffectAdapter.h"
#include "core/YException.h"

// A load holds `pluginMutex` throughout.

YGainMeasurement::YGainMeasurement(YEffectAdapter& plugin)
    : plugin(plugin)
{
    {
        const YLockGuard guard(plugin.pluginMutex);
        loadsBefore = plugin.loadedStateCount;
        wasOn = plugin.settings.gainCompensation;
        plugin.settings.gainCompensation = true;
    }
    plugin.InitProcessing();
}

YGainMeasurement::~YGainMeasurement()
{
    RunGuarded("YGainMeasurement::~YGainMeasurement", [this] {
        {
            const YLockGuard guard(plugin.pluginMutex);
            if (IsOutdated()) {
                return;
            }
            plugin.settings.gainCompensation = wasOn;
        }
        plugin.InitProcessing();
    });
}

bool YGainMeasurement::Apply()
{
    if (IsOutdated()) {
        return false;
    }
    plugin.ApplyGainCorrection(plugin.GetCompensationGain());
    return true;
}

bool YGainMeasurement::IsOutdated() const { return plugin.loadedStateCount != loadsBefore; }
