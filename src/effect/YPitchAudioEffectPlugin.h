#pragma once

#include "effect/PitchParameters.h"
#include "effect/YGranularEngine.h"
#include "effect/YHarmony.h"
#include "effect/YModeFade.h"
#include "effect/YSpectralEngine.h"
#include "plugin/YAudioEffectPlugin.h"
#include "plugin/midi/YMIDIProcessor.h"
#include "plugin/parameters/AutomationAdapter.h"
#include "plugin/parameters/YParameterDescriptor.h"
#include "plugin/parameters/YSpecialParameter.h"

// The harmonizer: turns one band of sound into chords, by one of seven algorithms. Each key of the harmony
// that is on adds a voice, shifted by as many semitones as the key lies from the unshifted one.
class YPitchAudioEffectPlugin final : public YAudioEffectPlugin {
public:
    YPitchAudioEffectPlugin();

    void OnParametersChanged() override; // tells the engines which voices to play

    bool SaveSettings(YXMLItem& item) override;
    bool LoadSettings(YXMLItem& item) override;

    int32_t InitProcessing(int32_t newChannelCount, double newSampleRate) override;
    void Process(const YPluginTimeInfo* time, const float* const* inputs, float* const* outputs,
        int32_t count) override;
    int32_t GetLatency() const override { return latency; }
    bool KnowsLatency() const override;
    int32_t GetTailSize() const override { return tailSize; }

    // ---- For the editor, on the GUI thread

    YHarmony& GetHarmony() { return harmony; }
    YADSR& GetADSR() { return voices.adsr; }
    const YHarmonyVoices& GetVoices() const { return voices; }
    YSharedValue<bool>& GetADSREnabled() { return adsrEnabled; }

    void ApplyKeyChanges(); // after keys were changed
    void OnRootNoteClick(int32_t root); // 0 is C, 11 is B
    void OnResetClick();
    void OnEnvelopeEnabledChange();

    YEvent<YOnNotifyParams> OnHarmonyChanged;

private:
    // The keys as host parameters.
    class AutomationAdapterType final : public YAudioPlugin::AutomationAdapter {
    public:
        explicit AutomationAdapterType(YPitchAudioEffectPlugin& effect);

        void SetParameter(int32_t index, double value, YParameterChange change) override;
        double GetParameter(int32_t index) const override { return effect.harmony.IsOn(index); }
        double GetLastingValue(int32_t index) const override { return effect.harmony.keys[index]; }
        YParameterType GetParameterType(int32_t) const override { return YParameterType::Switch; }
        YString GetParameterName(int32_t index) const override { return YHarmony::GetKeyName(index); }
        YString GetParameterValueName(int32_t index) const override;
        YString GetParameterValueNameFrom01(int32_t index, double value) const override;
        double ParseParameterValueName(int32_t index, const YString& text) const override;
        void UpdateGUI() override { effect.OnHarmonyChanged.Fire({&effect}); }
        void Randomize(double amount) override;

    private:
        YPitchAudioEffectPlugin& effect;
    };

    // Keys and pitch bend from the keyboard.
    class MIDIProcessorType final : public YMIDIProcessorBase {
    public:
        explicit MIDIProcessorType(YPitchAudioEffectPlugin& effect)
            : effect(effect)
        {
        }

        void ProcessNote(const YMIDINoteEvent& event) override;
        void ProcessAllNotesOff(int32_t offset, double time) override;
        void ProcessPitchBend(int32_t offset, double time, uint8_t channel, double value) override;

    private:
        YPitchAudioEffectPlugin& effect;
    };

    static constexpr int32_t kShortestTail = 4096; // at 44.1 and 48 kHz: two of the largest frames

    bool SetUpMode(); // whether it is another one
    void FadeModeOut();
    YHarmonyVoices::Tuning GetTuning() const;
    void RememberKeys();
    void OnKeySet(int32_t key); // by hand
    void OnKeyPlayed(int32_t key, bool wasOn); // by notes
    void EndNotes();
    void StartEnvelope(int32_t key); // of the attack or of the release
    void ResetEnvelopes();
    void ResetAnalysis();
    void StoreHarmony(const YStoreContext& context);
    void RequestHarmonyUpdate();
    void TakeInputs(const float* const* inputs, int32_t count);
    void PlayMode(const float* const* inputs, float* const* outputs, int32_t count, double glideShare);

    YParameterDescriptor descriptors[PitchParameter::Count];
    YHarmony harmony;
    YSharedValue<bool> previousKeys[YHarmonyVoices::kKeys]; // by hand; the user set those that differ
    YSharedValue<bool> adsrEnabled = false;
    YSharedValue<double> pitchBend = 0; // semitones

    AutomationAdapterType automationAdapter;
    YSpecialParameter harmonyGroup;
    MIDIProcessorType midiProcessor;

    // Under the lock
    YHarmonyVoices voices;
    YHarmonyVoices::Keys newKeys; // whose envelopes started since the last block
    YHarmonyVoices::Envelopes envelopesBefore; // of these
    YGranularEngine granularEngine;
    YSpectralEngine spectralEngine;
    int32_t channelCount = 0;
    double sampleRate = 0;
    int32_t currentMode = -1; // none until the engines are set up
    YSharedValue<int32_t> latency = 0;
    YSharedValue<int32_t> tailSize = kShortestTail;
    YModeFade modeFade;
    YArray<float> repairedInputs[YHarmonyVoices::kChannels];
    const float* checkedInputs[YHarmonyVoices::kChannels];
};

extern "C" [[gnu::visibility("default")]] int64_t YPitchAudioEffectPluginInterface(
    void* plugin, uint64_t opcode, YPluginCallArgs& arguments, int64_t reserved);
