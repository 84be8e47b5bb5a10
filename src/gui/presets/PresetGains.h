#pragma once

#include <functional>

class YAudioPlugin;
class YControl;
class YPresetManager;

// Loads each preset of the library, lets the gain compensation measure the host's sound for five seconds, and
// stores the preset with its output gain corrected. Shows the progress and any failure over the owner, and
// leaves the compensation switched on. Once it is obsolete, as after a project was loaded, it changes
// nothing.
void ProcessPresetGains(
    YAudioPlugin& plugin, YPresetManager& manager, YControl* owner, std::function<bool()> isObsolete);
