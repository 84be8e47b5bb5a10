#pragma once

#include "gui/window/YWindow.h"

class YAudioPlugin;
class YLayoutGrid;

// Chooses the channels that the mode "Surround" processes. Each click holds at once.
class YSurroundSettingsWindow : public YWindow {
public:
    explicit YSurroundSettingsWindow(YAudioPlugin& plugin);

private:
    void AddChannelRow(YLayoutGrid& grid, int32_t channel);
    void OnChannelEnableChange();

    YAudioPlugin& plugin;
};
