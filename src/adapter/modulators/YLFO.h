#pragma once

#include "adapter/YParameterToEditContainer.h"
#include "adapter/modulators/YLFOEnvelope.h"
#include "adapter/modulators/YLFOFollower.h"
#include "adapter/modulators/YLFOPitch.h"
#include "adapter/modulators/YLFORandomizer.h"
#include "dsp/YSignalGenerator.h"
#include "plugin/YAudioPluginHostSync.h"
#include "plugin/YMIDIResetProcessor.h"

class ParameterBaseCustom;

struct YLFOParameter : YParameterToEdit {
    void Store(const YStoreContext& context, YAudioPlugin& plugin); // with the backup
};

// Presets of a single modulator leave its targets and its switch alone.
enum class YModulatorSettings { All, WithoutTargets };

// A modulator: makes one value for each block, from -1 to 1, and leads its targets by it. The mode says where
// the value comes from.
class YLFO : public YParameterToEditContainer<YLFOParameter>, public YMIDIResetProcessor {
public:
    YLFO();

    void CloseEditor() override;

    // All but waveform, ADSR, MIDI reset and synchronisation. Host parameters stay bound.
    void ResetSettings();
    void Store(const YStoreContext& context, YModulatorSettings settings);

    // ---- Processing, with the plug-in's `pluginMutex` held

    void InitProcessing(double newSampleRate);
    void ProcessBlock(
        const YPluginTimeInfo& time, const float* const* inputs, int32_t count, int32_t channelCount);
    void ProcessNote(const YMIDINoteEvent& event) override;
    void Reset() override; // puts the phase where notes start it

    bool IsRunning() const { return enabled.asSwitch.value && !IsLearning(); }

    // ---- Switching off gives targets the values that they had before

    void RestoreTargets(); // of an enabled modulator, which stays enabled
    void SwitchOff();

    // Once for each host block: restores the targets when the host has just disabled the modulator.
    void FollowEnabled();

    void RandomizeTargets(); // one to three, on parameters of their own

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

    int32_t currentPresetIndex = 0;

private:
    void StoreTarget(YLFOParameter& target, const YStoreContext& context) override;

    bool wasEnabled = false; // in the last host block
    double phase = 0; // in cycles, below 1
    double sampleRate = 0;
};
