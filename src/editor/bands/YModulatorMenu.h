#pragma once

#include "gui/lists/YMenu.h"

class YAudioEffectPluginToAudioPluginAdapter;

// The master switch, the presets and the random settings of all modulators. After Show it performs what is
// chosen; the preset window opens over `editor`.
class YModulatorMenu : public YMenu {
public:
    YModulatorMenu(YControl& editor, YAudioEffectPluginToAudioPluginAdapter& adapter);

private:
    void OnModulatorsMenu();

    YControl& editor;
    YAudioEffectPluginToAudioPluginAdapter& adapter;
};
