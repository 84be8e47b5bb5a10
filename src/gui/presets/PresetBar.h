#pragma once

#include "core/text/YString.h"

class YCaptionButton;
class YControl;
class YPresetManager;

// The ways into a manager's presets from the caption of a control. The manager outlives their use.

enum class YPresetNavigation { Without, With }; // the text "Presets", and buttons for previous and next
enum class YPresetsClick { OpensWindow, OpensMenu };

// Gives the presets button.
YCaptionButton& CreatePresetBar(YPresetManager& manager, YControl& host,
    YPresetNavigation navigation = YPresetNavigation::With, YPresetsClick click = YPresetsClick::OpensWindow);

// It comes before the bar.
void CreateRandomButton(YPresetManager& manager, YControl& host);

// Loads a mixture of presets, or tells the user that there are too few.
void MixPresets(YPresetManager& manager, YControl& host);
void TellThatPresetsAreMissing(YControl& host);

// Takes the place of the manager's last window, and is deleted with the host at the latest. The subject is
// what the presets belong to, for the title: without one, the captions of the host say it.
void OpenPresetWindow(YPresetManager& manager, YControl& host, const YString& subject = {});

// Offers the presets at the top level of the library. True when the preset window should follow.
bool ShowPresetMenu(YPresetManager& manager, YControl& host);
