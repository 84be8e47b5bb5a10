#pragma once

#include "effect/YAdaptiveGrains.h"
#include "effect/YGrainRing.h"
#include "effect/YStrumDelay.h"

// Shifts the pitch in time, without latency.
class YGranularEngine {
public:
    enum class Algorithm { Adaptive, FixedGrains };

    // Both forget the sound so far. SetUp has to follow.
    void InitProcessing(int32_t newChannelCount, double newSampleRate);
    void ForgetSound();

    void SetUp(Algorithm newAlgorithm, double grainSeconds, const YHarmonyVoices& voices);

    // How long these voices may go on after the input has ended, in samples.
    double GetTail(const YHarmonyVoices& voices) const
    {
        return source->GetTail(voices.GetLowestRatio()) + voices.GetLongestDelay();
    }

    // The dry/wet value moves from `from` to `to`. Inputs and outputs may be the same.
    void Process(YHarmonyVoices& voices, double from, double to, const float* const* inputs,
        float* const* outputs, int32_t count);

private:
    static constexpr int32_t kLongestRun = 256;

    void FollowKeys(const YHarmonyVoices& voices);
    void AddVoice(YHarmonyVoices& voices, int32_t key, int32_t count);

    YAdaptiveGrains adaptiveGrains;
    YGrainRing grainRing;
    YGrainSource* source = &grainRing;
    YStrumDelay strumDelays[YHarmonyVoices::kKeys];
    YHarmonyVoices::Keys soundingKeys; // in the last block
    double voiceGain = 0; // at its end
    int32_t channelCount = 0;
    double sampleRate = 0;
    float sums[YHarmonyVoices::kChannels][kLongestRun]; // of all voices
};
