#pragma once

#include "gui/widgets/YPanel.h"
#include "io/YEditorMode.h"

class YMIDIResetProcessor;
struct YMIDITriggerSettings;

// On which notes an oscillator starts anew, and at which phase. The controls write straight into the
// processor, which must outlive them. Without a parent the panel is a window.
class YMIDIResetProcessorEditor : public YPanel {
public:
    YMIDIResetProcessorEditor(YControl* parent, YMIDIResetProcessor& processor, YEditorMode kind);

    void Actualise() override; // after the settings were changed from outside

private:
    void AddEnableButton();
    void AddNoteSwitches();
    void AddNumbers(YLayout& form, YEditorMode kind);
    void AddChannel(YLayout& form);
    void OnEnableChange();

    YMIDITriggerSettings& settings;
};
