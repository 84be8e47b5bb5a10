#pragma once

#include "gui/lists/YMenu.h"

class YAudioEffectPluginToAudioPluginMultiBandAdapter;

// What can be done with one band and with all of them. After Show it performs what is chosen.
class YBandMenu : public YMenu {
public:
    // A band that is inserted begins or ends at `newLimit`, a decimal logarithm of Hz.
    YBandMenu(YControl& graph, YAudioEffectPluginToAudioPluginMultiBandAdapter& adapter, int32_t band,
        double newLimit);

private:
    void AddCommands();
    void OnChosen();

    YControl& graph;
    YAudioEffectPluginToAudioPluginMultiBandAdapter& adapter;
    const int32_t band;
    const double newLimit;
};

// Asks before settings are lost, unless the user wants no such questions. False also when the owner was
// deleted meanwhile.
bool ConfirmBandCommand(const YString& question, YControl& owner);
