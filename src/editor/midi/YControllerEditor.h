#pragma once

#include "adapter/YEffectAdapter.h"
#include "adapter/midi/YControllerPresets.h"
#include "core/text/YStringList.h"
#include "editor/targets/YLiveWindows.h"

#include <array>

class YAdapterEditor;
class YControllersGroup;
class YNotesGroup;
class YPresetTriggerGroup;

// The window "MIDI settings": which controllers and notes set which parameters, and what steps through the
// presets. Learning ends with it.
class YControllerEditor : public YLiveWindow {
public:
    explicit YControllerEditor(YEffectAdapter& adapter);
    ~YControllerEditor() override;

    void LearnController(int32_t slot); // and shows it

    void Update(uint32_t parts) override;
    void Actualise() override;

private:
    using Received = YOnItemParams<YEffectAdapter::MIDISource>;

    std::array<YControl*, 3> GetGroups() const;
    void OnControllerLearned(Received& source);
    void OnNoteLearned(Received& source);

    YEffectAdapter& adapter;
    YControllerPresets presets;
    const YStringList controllerNames;
    YControllersGroup* controllers = nullptr;
    YNotesGroup* notes = nullptr;
    YPresetTriggerGroup* presetTrigger = nullptr;
};

// These replace the editor's last such window.
YControllerEditor& OpenControllerEditor(YAdapterEditor& editor);

// Gives the parameter a controller slot, which learns. Throws when there is none, and opens nothing then.
void AttachMIDIController(YAdapterEditor& editor, const YString& parameterName);
