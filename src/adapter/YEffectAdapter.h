#pragma once

#include "adapter/ParameterBase.h"
#include "adapter/YEffectAdapterView.h"
#include "adapter/midi/YController.h"
#include "adapter/midi/YPlayedParameters.h"
#include "adapter/modulators/YLFO.h"
#include "adapter/modulators/YLFOsPresetBase.h"
#include "adapter/modulators/YPhaseSyncGroups.h"
#include "adapter/multiparameters/YMultiParameter.h"
#include "core/YException.h"
#include "core/threads/YSharedValue.h"
#include "plugin/YPluginHost.h"
#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"

struct YSpecialParameter;

enum class YBandModulation { Limits, OverlappingLimits, Gains, Panoramas }; // what modulators drive

// Makes a complete plug-in of an effect: all that a host asks for, and what every effect gets along: four
// modulators, four multiparameters, MIDI control, presets and random settings. A product derives from it,
// makes the effect and then the host parameters.
//
// `ModulatorsLock` and `MultiParametersLock` come after the plug-in's own locks, in this order. Nothing calls
// the view or closes a window while it holds a lock.
class YAudioEffectPluginToAudioPluginAdapter : public YEventTarget,
                                               public YAudioPlugin,
                                               public YPresetTarget {
public:
    YAudioEffectPluginToAudioPluginAdapter();
    ~YAudioEffectPluginToAudioPluginAdapter() override;

    // ---- State (AdapterStorage.cpp). False after a failure, which leaves the rest of that part as it was.
    // Saving lets the sound go on, and never sees half of a load.

    bool Store(const YStoreContext& context) override;
    virtual bool StoreSettings(const YStoreContext& context);

    // Presets of everything. A product gives them their place; else stepping through them does nothing.
    bool LoadPreset(YXMLItem& preset, YControlLink* owner) override;
    bool AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing) override;
    std::unique_ptr<YPresetManager> settingsPresets;
    YSharedValue<int32_t> currentPresetIndex = 0;
    virtual int32_t GetActiveSlot() const { return 0; } // of a product that has slots

    // ---- Random settings (AdapterRandomization.cpp). An amount of 1 draws all anew.

    void GenerateRandomSettings(double amount);
    virtual int32_t GenerateRandomSettingsSmart(); // from presets; 0 when there are none
    virtual void GenerateRandomSettingsForMultiParameters(double amount);
    virtual void GenerateRandomSettingsForLFOs();
    virtual void GenerateRandomBandModulation(YBandModulation) { } // for plug-ins with bands

    // ---- Processing (AdapterProcessing.cpp)

    void InitProcessing() override { PrepareProcessing(SoundUnderWay::Ends); }
    void ResetProcessing(); // the same, and parameters jump to their values
    bool ApplyGainCorrection(double factor) override;
    bool HasCorrectableGain() const override { return FindOutputGain() >= 0; }
    bool HasGainReductionMeters() const { return gainReductionMeters; }

    int32_t GetInputChannelCount() const override
    {
        return std::max(YAudioPlugin::GetInputChannelCount(), 1);
    }
    int32_t GetOutputChannelCount() const override
    {
        return std::max(YAudioPlugin::GetOutputChannelCount(), 1);
    }
    int32_t GetProcessingInputChannelCount() const override
    {
        return std::max(YAudioPlugin::GetProcessingInputChannelCount(), 1);
    }
    int32_t GetProcessingOutputChannelCount() const override
    {
        return std::max(YAudioPlugin::GetProcessingOutputChannelCount(), 1);
    }
    int32_t GetInputGroupCount() const override;

    // ---- Modulators (modulators/AdapterModulators.cpp)

    bool StoreLFO(const YStoreContext& context);
    void RestoreModulatedParameters(); // to what they were before; the modulators go on
    void RestoreAllModulators(); // the same, and all are switched off
    void GenerateRandomModulators();
    void RandomizeEnabledModulators();
    void ToggleModulators(); // their master switch
    YString GetModulatorCaption(int32_t index) const;

    // ---- Multiparameters (multiparameters/AdapterMultiParameters.cpp)

    bool StoreMultiParameters(const YStoreContext& context);
    YString GetMultiParameterCaption(int32_t index) const;

    // ---- MIDI (midi/AdapterMIDI.cpp)

    bool ProcessMIDIEvent(int32_t offset, const YMIDIMessage& message) override;
    void ProcessNote(const YMIDINoteEvent& event) override;
    void ProcessAftertouch(int32_t offset, double time, uint8_t channel, uint8_t note, double value) override;
    void ProcessPitchBend(int32_t offset, double time, uint8_t channel, double value) override;
    bool ProcessMIDIController(
        int32_t offset, double time, uint8_t channel, uint8_t controller, double value) override;

    bool StoreControllers(const YStoreContext& context);
    void AssignDefaultControllers(); // of the slots that are free
    void PostPresetStep(int32_t offset); // -1 or 1, from any thread

    // What came in, for those who learn controllers. Channels count from 1.
    struct MIDISource {
        int32_t channel;
        int32_t code; // a YControllerCode, or the note
    };
    YEvent<YOnItemParams<MIDISource>> midiEvent;
    YEvent<YOnItemParams<MIDISource>> midiNoteEvent;

    // ---- Host parameters

    void SetParameterIfChanged(int32_t index, double value, YParameterChange change) override;
    void OnParameterChange(int32_t index, double value) override; // also lets modulators learn it
    void OnParameterPlayed(int32_t index, double value) override; // tells the host alone
    void OnParametersChanged() override;
    void OnParameterEdited(const YPlugin& source, int32_t descriptorIndex); // in a panel; tells the host

    // ---- View (AdapterView.cpp). Any thread may ask for updates, whatever locks it holds.

    void SetView(YEffectAdapterView* newView); // null before it goes; on the GUI thread
    void RequestViewUpdate(uint32_t parts); // of YEffectAdapterView

    // Takes over a record that left its list, and keeps it until an open editor, which may point into it, has
    // shown the new list.
    void TargetsReplaced(std::unique_ptr<YParameterToEdit> target);

    void UpdateModulatorCaptions() { RequestViewUpdate(YEffectAdapterView::ModulatorCaptions); }
    void UpdateMultiParameterCaptions() { RequestViewUpdate(YEffectAdapterView::MultiParameterCaptions); }
    void RefreshModulatorEditors() { RequestViewUpdate(YEffectAdapterView::ModulatorEditors); }
    void RefreshModulatorRate();
    void RefreshModulatorFollower(); // and starts all modulators anew
    void OnModulatorEnabledChange();
    void RefreshMultiParameterEditors() { RequestViewUpdate(YEffectAdapterView::MultiParameterEditors); }
    void RefreshMultiParameterControls() { RequestViewUpdate(YEffectAdapterView::MultiParameterControls); }
    void RefreshControllerEditor() { RequestViewUpdate(YEffectAdapterView::ControllerEditor); }
    void RefreshGlobalControls() { RequestViewUpdate(YEffectAdapterView::GlobalControls); }
    void ActualiseAfterLoading() { RequestViewUpdate(YEffectAdapterView::Everything); }

    void UpdateEditor() override { RequestViewUpdate(YEffectAdapterView::Everything); }
    void SetEditorVisible(bool visible) override; // hidden, it closes all windows
    void ProcessUpdate() override;

    // ---- What the user sets

    static constexpr int32_t kModulatorCount = 4;
    YLFO modulators[kModulatorCount];
    YXMLItem newModulator; // what one stores that nobody has touched
    YLFOsPresetBase modulatorSetPresets{*this};
    YPhaseSyncGroups phaseSyncGroups; // of the modulators, while a block is processed
    YSharedValue<bool> modulatorsEnabled = true;
    YSharedValue<int32_t> maxLFOBlockSize = 32; // in samples, while anything modulates

    static constexpr int32_t kMultiParameterCount = 4;
    YMultiParameter multiParameters[kMultiParameterCount];
    YXMLItem newMultiParameter; // the same of these

    static constexpr int32_t kControllerCount = 32;
    YController controllers[kControllerCount];
    YNoteController noteControllers[kControllerCount];
    YSharedValue<bool> controllersEnabled = false;
    YSharedValue<bool> noteControllersEnabled = false;

    // Steps through presets by MIDI.
    struct PresetTrigger {
        YSharedValue<bool> enabled = false;
        YSharedValue<int32_t> controller = 0; // a YControllerCode
        YSharedValue<int32_t> channel = 0; // 1 to 16; 0: any
        double lastValue = 0.5;
    };
    PresetTrigger presetTrigger;

    // ---- Active presets: a list of ready-made settings, which the editor offers in place of the parameters
    // themselves (ActivePresets.cpp)

    struct ActivePreset {
        YString name;
        YString settings; // an XML document
    };
    YArray<ActivePreset> activePresets; // stays as it is once the plug-in exists
    YSharedValue<int32_t> currentActivePreset = 0;
    YSharedValue<bool> activePresetEdit = false; // the editor shows the parameters
    void LoadActivePreset(); // the current one

    // ---- Windows, of which loading closes some on the host's threads

    void SetWindow(std::unique_ptr<YObject>& place, std::unique_ptr<YObject> window); // null closes it
    std::unique_ptr<YObject> modulatorEditors[kModulatorCount];
    std::unique_ptr<YObject> multiParameterEditors[kMultiParameterCount];
    std::unique_ptr<YObject> controllerWindow;

protected:
    // ---- Creation, in the order of these operations

    // The two sides of an effect as the adapter keeps them.
    static YAudioEffectPlugin& GetEffect(YPluginHost& host);
    void SetupChannelNames(int32_t inputGroups); // the main sound and side-chains
    void ConnectEffect(YPluginHost& host); // has it call the adapter when its parameters change

    // An effect may have extra parameters, which come and go.
    enum class ParameterList { All, ExtraOnly };

    virtual void InitParameters(ParameterList list); // makes those of the effect
    void CreateParameters(YPlugin& source, const YSharedValue<YParameterPanelLink*>& panel,
        const YString& prefix, ParameterList list);
    ParameterBaseCustom& CreateCustomParameter(
        YParameterDescriptor& descriptor, const YString& prefix, int32_t orderKey);
    ParameterBaseCustom& CreateCustomFloatParameter(YParameterDescriptor& descriptor); // never randomised
    void CreateModulatorParameters();
    void CreateMultiParameterParameters();
    void CreateControllerParameters();
    void CreatePresetTriggerParameters();
    void ReleaseTriggersAndNotes(); // that the default settings were stored with
    void FinishParameters(); // numbers them and makes them ready to be found by name
    void RebuildParameters(); // those that come and go

    // A plug-in that starts without settings of its own takes the first active preset.
    enum class ActivePresetStart { First, AsSaved };
    void LoadActivePresetList(ActivePresetStart start);

    // ---- Random settings

    // Runs the change with blocks and the editor kept away, and lets the next block start with what came of
    // it. The sound plays on, but for that of effects which work in another way now.
    template <typename Change> void ChangeEverything(const char* entry, const Change& change)
    {
        RunGuarded(entry, [&] {
            const LockAll lock(*this);
            const int32_t latency = ComputeLatency();
            change();
            PrepareProcessing(SoundUnderWay::PlaysOn);
            if (ComputeLatency() != latency) {
                FitToLatency();
            }
            RestartParameterRamps();
            if (!loadsSameSettings) {
                BeginNewSound();
            }
        });
    }
    virtual void RandomizeParameters(double amount); // as such a change
    bool loadsSameSettings = false; // as are in force, so that nobody may hear the change; under the locks

    // ---- Processing

    enum class SoundUnderWay { Ends, PlaysOn };
    void PrepareProcessing(SoundUnderWay sound);
    virtual void InitProcessing_LockedPart(SoundUnderWay sound);
    void InitEffect(YAudioEffectPlugin& prepared); // for the present channels and sample rate
    virtual void InitProcessingGUI();
    virtual void UpdateMaxBufferSize(); // asks the effect

    void PassTime(double seconds) override { playedParameters.PassTime(seconds); }
    YBlockLimits BeginProcessing() override;
    void PrepareForProcessingOnce() override;
    void PrepareForProcessing(const float* const* inputs, int32_t count);
    void Process(float* const* inputs, float* const* outputs, int32_t count) override;
    void FinishProcessing(const float* const* outputs, int32_t count);

    int32_t GetLatency() const override;
    bool KnowsLatency() const override;
    int32_t GetTailSize() const override;
    void ResetMeters() override;

    // ---- State

    // All that Store does, with its locks held. A product adds its part and calls this last.
    virtual bool StoreState(const YStoreContext& context);

    // Loads or stores the effects, with the locks held that this needs.
    virtual bool StoreEffects(const YStoreContext& context);

    bool StoreStandardSettings(const YStoreContext& context); // all but the effects
    void StoreActivePresets(const YStoreContext& context);

    // Lets modulators and multiparameters that learn know of a change.
    void ReportToLearners(int32_t index, double value);

    // ---- Fields

    // A product with several effects leaves these two null.
    std::unique_ptr<YPluginHost> effectHandle;
    YAudioEffectPlugin* effect = nullptr;
    YSharedValue<YParameterPanelLink*> parameterPanel = nullptr; // of the effect, while there is an editor

    YPluginEnvironment hostContext; // of all effects
    YPluginTimeInfo timeInfo; // of the block at hand
    bool isModulating = false; // settings move within the host's block
    int32_t effectMaxBlockSize = INT_MAX;
    bool hasPlayed = false; // since InitProcessing
    bool hasExtraParameters = false;
    bool gainReductionMeters = false;
    YSharedValue<YEffectAdapterView*> view = nullptr; // changes under `pluginMutex`, on the GUI thread

private:
    void CreateSpecialParameters(
        YPlugin& source, const YSpecialParameter& special, const YString& prefix, bool isExtra);
    void RemoveExtraParameters();
    void CloseMultiParameterEditors();
    void OnPresetStep(const YOnItemParams<int32_t>& step) { StepPresets(step.item); }
    void StepPresets(int32_t offset);
    void PerformPendingPresetSteps();
    int32_t FindOutputGain() const; // among the effect's descriptors; -1 without one
    void TakeHostTime();
    void FeedMeters(YEffectAdapterView::Meter meter, const float* const* channels, int32_t count);
    void UpdateView();

    // Pressed by the host
    YParameterDescriptor presetTriggerPrevious;
    YParameterDescriptor presetTriggerNext;
    bool hasJustLoaded = false; // a state, and has played nothing since

    // The sum of those for the next block, while no window system does them in time
    std::atomic<int32_t> pendingPresetSteps = 0;
    YEvent<YOnItemParams<int32_t>> presetStepEvent;
    YEvent<YOnNotifyParams> initProcessingEvent;
    YEvent<YOnNotifyParams> viewUpdateEvent;
    std::atomic<uint32_t> viewParts = 0; // that have changed
    YLock windowsLock;
    YLock replacedTargetsLock;
    YList<YParameterToEdit> replacedTargets;

    YPlayedParameters playedParameters;
    int32_t heldNotes = 0;
    uint8_t lastNote = 0; // that a note controller took its pitch from
};
