#pragma once

#include "core/YException.h"
#include "plugin/YAudioPlugin.h"

// Switches the gain compensation on for a scope, to learn which gain it finds.
class YCompensationRun {
public:
    explicit YCompensationRun(YAudioPlugin& plugin)
        : plugin(plugin)
        , wasOn(plugin.settings.gainCompensation)
    {
        Switch(true);
    }
    YCompensationRun(const YCompensationRun&) = delete;
    YCompensationRun& operator=(const YCompensationRun&) = delete;
    ~YCompensationRun()
    {
        RunGuarded("YCompensationRun", [this] { Switch(wasOn); });
    }

private:
    void Switch(bool on)
    {
        plugin.settings.gainCompensation = on;
        plugin.InitProcessing();
    }

    YAudioPlugin& plugin;
    const bool wasOn;
};
