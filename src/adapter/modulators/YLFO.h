#pragma once

#include "adapter/YParameterToEditContainer.h"
#include "adapter/YSettingsBackup.h"
#include "adapter/modulators/YLFOEnvelope.h"
#include "adapter/modulators/YLFOFollower.h"
#include "adapter/modulators/YLFOPitch.h"
#include "adapter/modulators/YLFORandomizer.h"
#include "core/threads/YSharedValue.h"
#include "dsp/generator/YSignalGenerator.h"
#include "plugin/YAudioPluginHostSync.h"
#include "plugin/midi/YMIDIResetProcessor.h"
#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"

#include <vector>

class ParameterBaseCustom;

struct YLFOParameter : YParameterToEdit {
    void Store(const YStoreContext& context, YAudioPlugin& plugin); // with the backup
};

// Presets of a single modulator leave its targets and its switch alone.
enum class YModulatorSettings { All, WithoutTargets };

// A modulator: makes one value for each block, from -1 to 1, and leads its targets by it. The mode says where
// the value comes from.
class YLFO : public YParameterToEditContainer<YLFOParameter>,
             public YMIDIResetProcessor,
             public YPresetTarget {
public:
    YLFO();

    void CloseEditor() override;

    // ---- State (ModulatorStorage.cpp)

    void Store(const YStoreContext& context, YModulatorSettings extent);
    void StoreInSet(const YStoreContext& set); // of all modulators, which lacks those that are as new
    YString GetItemName() const; // in such a set
    void CopyToClipboard();
    void PasteFromClipboard(); // throws when there is nothing to paste

    bool LoadPreset(YXMLItem& preset, YControlLink* owner) override;
    bool AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing) override;
    YSharedValue<int32_t> currentPresetIndex = 0;
    YPresetManager presets;

    // ---- Processing, with the plug-in's `pluginMutex` held

    void InitProcessing(double newSampleRate);
    void ProcessBlock(
        const YPluginTimeInfo& time, const float* const* inputs, int32_t count, int32_t channelCount);
    void ProcessNote(const YMIDINoteEvent& event) override;
    void Reset() override; // puts the phase where notes start it

    bool IsRunning() const { return enabled.asSwitch.value && !IsLearning(); }

    // Once for each host block: restores the targets when the host has just disabled the modulator.
    void FollowEnabled();

    // ---- What the user does with targets (ModulatorTargets.cpp). A parameter that is no longer driven gets
    // the value back that it had before.

    void SwitchByBox(bool on); // by the box in the modulators panel
    void SwitchOff();
    void RestoreTargets(); // only those that are enabled; the modulator goes on
    void BackUpTargets();

    void RandomizeTargets(); // one to three, on parameters of their own
    void RandomizeFromPresets(); // and settings as a mixture of presets

    // Settings alone; keys of YKey. False when there are too few presets to mix.
    bool OnRandomClick(uint32_t keys, YSettingsBackup& backup);

    void ApplyFollowerSettings(); // after the user changed one; the follower starts anew

    // ---- Settings

    YParameterDescriptor enabled;
    YSharedValue<bool> enableBox = false; // what the box in the modulators panel shows
    YSharedValue<bool> restoreWhenDisabled = false; // also by the host
    YSharedValue<YModulatorMode> mode = YModulatorMode::Normal;

    YSignalGenerator signal;
    YParameterDescriptor frequency; // Hz
    YSharedValue<bool> hiSpeed = false; // ten times that
    YSharedValue<int32_t> phaseSyncGroup = 0; // from 1; 0: none
    YAudioPluginHostSync sync;

    YParameterDescriptor sideChain; // the sources listen to it
    YLFOFollower follower;
    YLFOEnvelope envelope;
    YLFORandomizer randomizer;
    YLFOPitch pitch;

    YParameterDescriptor automatedValue; // the value as a host parameter, 0 to 1
    ParameterBaseCustom* automatedValueParameter = nullptr;
    YSharedValue<bool> automationR = false; // takes the value from there
    YSharedValue<bool> automationW = false; // puts it there

private:
    void StoreTarget(YLFOParameter& target, const YStoreContext& context) override;
    void Replace(const YStoreContext& context); // loads all but the values of driven parameters

    double AdvancePhase(const YPluginTimeInfo& time, int32_t count); // returns the one before
    const float* const* ChooseInputs(const float* const* inputs) const;
    double ComputeValue(const YModulatorBlock& block);
    void RecordValue(double value);

    void DriveTargets(double value);
    template <typename GetValue> void SetTargets(const GetValue& getValue);
    void ReleaseTarget(const YLFOParameter& released) override;
    void TakeTarget(YLFOParameter& taken) override;

    // Whether the targets still have to get their backups back. Otherwise these may be long out of date.
    bool holdsTargets = false;

    bool wasEnabled = false; // in the last host block
    double phase = 0; // in cycles, below 1
    double sampleRate = 0;

    struct TargetValue {
        int32_t parameterIndex;
        double value;
    };
    std::vector<TargetValue> targetValues; // about to be set; keeps its memory for the audio thread
};
