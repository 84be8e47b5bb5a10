#pragma once

#include "core/threads/YSharedValue.h"
#include "dsp/equalizer/YEqualizerProcessor.h"

// Shapes the sound from which a modulator takes its level.
class YSideChainFilter {
public:
    struct ChannelState {
        void Reset(); // forgets everything and makes all memory, so that the audio thread need not

        YIIRState<float> prefilter[4];
        YIIRState<float> lowPass;
        YIIRState<float> highPass;
        YEqualizerChannelState equalizer;
        YIIRState<float> phaseSplit[8];
    };

    void ResetSettings(); // all but the equalizer
    void Store(const YStoreContext& context);

    void SetSampleRate(double newSampleRate);
    void SetBandLimits(); // due after a change of `limitsBand`, a frequency or a Q

    bool IsActive() const;

    // The arrays may be the same.
    void Process(ChannelState& state, const float* source, float* target, int32_t count);

    // A limit within 1 Hz of the end of the hearing range is off.
    bool limitsBand = false;
    YSharedValue<double> minFrequency = kLowestFrequency;
    YSharedValue<double> maxFrequency = kHighestFrequency;
    YSharedValue<double> minFrequencyQ = 0.5;
    YSharedValue<double> maxFrequencyQ = 0.707;

    bool psychoAcousticPrefiltering = false; // weighs frequencies as the ear does
    bool threePhaseFiltering = false; // turns the waves into a level with little ripple
    bool equalizerEnabled = false;
    YEqualizerProcessor equalizer;

private:
    static constexpr double kLowestFrequency = 20;
    static constexpr double kHighestFrequency = 20000;

    void SmoothLevel(ChannelState& state, const float* source, float* target, int32_t count);

    double sampleRate = 44100;
    bool lowPassActive = false;
    bool highPassActive = false;
    YAudioFilters::Filter<double> lowPass;
    YAudioFilters::Filter<double> highPass;
    YFilterCascade<4> prefilter;
    YPhaseSplitBank phaseSplit;
    YArray<float> quadrature; // the signal a quarter of a cycle ahead
};
