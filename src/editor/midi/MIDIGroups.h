#pragma once

#include "adapter/YEffectAdapter.h"
#include "editor/targets/YTargetValues.h"
#include "gui/lists/YListBox.h"
#include "gui/widgets/YControlValue.h"
#include "gui/widgets/YPanel.h"
#include "values/YValueList.h"

// The three panels of the MIDI settings. Their controls write straight into the plug-in's settings, and tell
// the host nothing.

class YButton;
class YCheckBox;

// A panel with the switch "Enable" in its caption.
class YMIDIGroup : public YPanel {
public:
    void Actualise() override; // shows the settings as they are now

protected:
    using Source = YEffectAdapter::MIDISource;

    YMIDIGroup(YControl* parent, const char* name, const char* title, YSharedValue<bool>& isOn);

    // With its label. Actualise reaches it.
    template <typename Control>
    Control& AddValue(
        YLayout& form, const char* controlName, const char* label, YValue& value, const char* helpText);
    void AddChannel(YLayout& form, YValue& value);
    void AddController(YLayout& form, YValue& value);

    // What was learnt. Tells whether that was news.
    bool TakeSource(const Source& source, YSharedValue<int32_t>& channel, YSharedValue<int32_t>& code);

    YArray<YControl*> followers; // of Actualise

private:
    YSharedValue<bool>& isOn;
};

// A slot in a list. Its check is the slot's own switch.
class YControllerListBoxItem : public YListBoxItemBaseWithFeatures {
public:
    YControllerListBoxItem(YControllerTarget& slot, YSharedValue<int32_t>& code)
        : slot(slot)
        , code(code)
    {
    }

    YContentRef GetContent() const override { return YContentData::CreateWithText(shown.name); }
    YCheckBoxState GetCheck() const override;
    void SetCheck(YCheckBoxState state) override;
    void ClearCheckForLoading() override { }

    YControllerTarget& slot;
    YSharedValue<int32_t>& code; // its controller, or its note
    bool isLearning = false;

    // The slot at the last refresh: its name changes under a lock.
    struct Copy {
        YString name;
        int32_t parameterIndex = YParameterPosition::kNoParameter;
        bool isOn = false;
        bool operator==(const Copy&) const = default;
    } shown;
};

// The list of all slots of one kind, and beside it the settings of the selected one.
class YSlotGroup : public YMIDIGroup {
public:
    void StartLearn(int32_t slot); // and selects it
    void Learn(const Source& source); // all slots that learn take it

    void Actualise() override;

protected:
    YSlotGroup(YControl* parent, YEffectAdapter& adapter, const char* name, const char* title,
        const char* listName, YSharedValue<bool>& isOn);

    void AddSlot(YControllerTarget& slot, YSharedValue<int32_t>& code);
    virtual void BindToSlot(int32_t slot) = 0; // what only this kind has

    YEffectAdapter& adapter;
    YLayout* sourceForm = nullptr;
    YLayout* valuesForm = nullptr;
    YParameterPosition value, maxValue;

private:
    void AddList(const char* listName);
    void AddParameterButton();
    YControl& AddSubPanel(const char* title);
    void ShowRows();
    void OnParameterButton();

    YBoundChoice<YValueList, int32_t> channel;
    YListBoxT<YControllerListBoxItem>* list = nullptr;
    YButton* parameterButton = nullptr;
    YCaptionButton* learnButton = nullptr;
};

class YControllersGroup : public YSlotGroup {
public:
    YControllersGroup(YControl* parent, YEffectAdapter& adapter, const YStringList& controllerNames);
    ~YControllersGroup() override;

private:
    void BindToSlot(int32_t slot) override;

    YBoundChoice<YValueList, int32_t> controller;
    YParameterPosition depth;
    YRangeModeValue rangeMode;
    YControl* maxValueControl = nullptr;
    YControl* depthControl = nullptr;
    YCheckBox* invertBox = nullptr;
};

class YNotesGroup : public YSlotGroup {
public:
    YNotesGroup(YControl* parent, YEffectAdapter& adapter);
    ~YNotesGroup() override;

private:
    struct Note : YValueMIDINote {
        using YValueMIDINote::YValueMIDINote;
        void Bind(int32_t* variable) { storage.Bind(variable); }
    };

    void BindToSlot(int32_t slot) override;

    Note note{48};
    YBoundChoice<YValueEnum<YNoteControllerMode>, YNoteControllerMode> mode;
};

class YPresetTriggerGroup : public YMIDIGroup {
public:
    YPresetTriggerGroup(YControl* parent, YEffectAdapter& adapter, const YStringList& controllerNames);
    ~YPresetTriggerGroup() override;

    void Learn(const Source& source); // while its switch is on

private:
    YEffectAdapter::PresetTrigger& trigger;
    YValueList channel, controller;
    bool isLearning = false;
};
