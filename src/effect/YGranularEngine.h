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

    void SetUp(Algorithm newAlgorithm, double grainSeconds, const YHarmonyVoices& harmony);

    // How long these voices may go on after the input has ended, in samples.
    double GetTail(const YHarmonyVoices& harmony) const
    {
        return source->GetTail(harmony.GetLowestRatio()) + harmony.GetLongestDelay();
    }

    // The dry/wet value moves from `from` to `to`. Inputs and outputs may be the same.
    void Process(YHarmonyVoices& harmony, double from, double to, const float* const* inputs,
        float* const* outputs, int32_t count);

private:
    static constexpr int32_t kLongestRun = YStrumDelay::kLongestRun;

    // What a key plays
    struct Voice {
        YStrumDelay* delay;
        int32_t place; // among the keys that are on
        float level; // never jumps
    };

    void ForgetVoices();
    void FollowKeys(const YHarmonyVoices& harmony);
    void DropFadedVoices(const YHarmonyVoices& harmony);
    void AddVoice(YHarmonyVoices& harmony, int32_t key, int32_t count);
    void ReadLevels(YHarmonyVoices& harmony, int32_t key, float* target, int32_t count);
    void ComputeGains(float* gains, int32_t count) const;

    YAdaptiveGrains adaptiveGrains;
    YGrainRing grainRing;
    YGrainSource* source = &grainRing;
    YStrumDelay strumDelays[YHarmonyVoices::kKeys];
    bool hasRoomToStrum = false;
    YHarmonyVoices::Keys takenDelays; // by the voices that play
    Voice voices[YHarmonyVoices::kKeys];
    float levelStep = 0; // the most that the level of a voice moves with each sample
    YHarmonyVoices::Keys soundingKeys;
    YHarmonyVoices::Keys playingKeys; // and those that fade out
    int32_t channelCount = 0;
    double sampleRate = 0;

    // Of the run: the sum of all voices, how many are at their full level, and the others' levels.
    float sums[YHarmonyVoices::kChannels][kLongestRun];
    int32_t fullVoices = 0;
    float highestLevels[kLongestRun];
    float powers[kLongestRun];
};
