#pragma once

#include "dsp/filters/YAudioFilters.h"
#include "dsp/filters/YMovingAverage.h"
#include "dsp/filters/YMovingDelay.h"

#include <atomic>

// Keeps the output as loud as the input was: both are measured as the ear hears them, and the output follows.
class YGainCompensationStage {
public:
    static constexpr int32_t kMostChannels = 8;

    // Makes ready for a sound that is still to begin. The latency is that between the two calls for a block.
    void Setup(double newSampleRate, int32_t newChannelCount, int32_t latency, int32_t longestBlock,
        double measuredSeconds);
    void SetLatency(int32_t newLatency, int32_t longestBlock); // goes on measuring

    // Comes before each block, and tells whether there is anything to do for it. While sound plays, the gain
    // fades in and out.
    bool Switch(bool newIsOn, bool isOutputHeard);

    // Another sound comes from the next block on, and what was measured belongs to the one before. Until the
    // new one is known, the gain only falls.
    void BeginNewSound();

    // From the next block on the sound becomes louder by a factor, within the length of a fade. This gain
    // makes room for it, so that nobody hears it.
    static constexpr double kFadeSeconds = 0.05;
    void HandOver(double factor, int32_t delay);

    // Either of the two before each ProcessOutput
    void ProcessInput(const float* const* inputs, int32_t count);
    void UseFixedLevel(int32_t count); // for plug-ins without input

    // Other gains may take longer than the block to reach their new values.
    void ProcessOutput(float* const* outputs, int32_t count, int32_t glideLength);

    // What makes the output as loud as the input, judged by the last seconds, pauses or not. 0 until the
    // present sound has been heard. Whoever takes it has it measured anew. Both from any thread.
    double TakeMeasuredGain();
    void MeasureAnew() { hasToMeasureAnew = true; }

private:
    struct Side {
        YMovingAverage window;
        YIIRState<float> states[kMostChannels][2];
        YArray<float> squares; // of the block, the mean of its channels
    };

    void Restart();
    bool IsHeard() const { return isOn || fadingSamples > 0; }
    void BeginFade(int32_t delay);
    double AdvanceHeardGain(int32_t count);

    void WatchNewSound(int32_t glideLength);
    bool IsSoundNew() const { return arrivingSamples > 0 || unknownSamples > 0; }
    bool IsPause() const;
    void Reserve(int32_t count);
    void Measure(Side& side, const float* const* channels, int32_t count, bool delayed);
    double FollowLevels(int32_t start, int32_t count);
    void FollowRecentLevels(double newInputLevel, double newOutputLevel, int32_t count);
    double FindSafeGain() const;
    void ForgetLevels();
    void MeasureForLong(double newInputLevel, double newOutputLevel, int32_t count);

    YFilterCascade<2> weighting;
    Side input;
    Side output;
    int32_t latency = 0;
    YMovingDelay delays[kMostChannels]; // of the input, until the output has it
    double sampleRate = 0;
    double windowSamples = 0;
    int32_t channelCount = 0;
    int32_t cautiousSamples = 0; // still to come, in which a quiet output is not raised
    double gain = 0; // that the levels ask for; 0 before any sound

    // What is heard of it
    bool isOn = true;
    double heardGain = 0;
    double fadedGain = 0; // that the fade leads away from
    int32_t fadingSamples = 0;

    double recentInputLevel = 0; // of the last moment
    double heldInputLevel = 0; // the same, but falling slowly
    double loudestInputLevel = 0; // the same, but falling much more slowly
    double recentOutputLevel = 0;
    bool isGainKnown = false; // by what was measured, and as long as it rings on
    int32_t handingOverSamples = 0; // while the output's level tells nothing

    // After a change of the sound
    bool hasNewSound = false; // from this block on
    int32_t arrivingSamples = 0; // until all of the new one is there
    double unknownSamples = 0; // then, of sound and not of pauses, until it is known
    double highestGain = 0; // meanwhile
    double inputLevelBefore = 0;

    std::atomic<double> measuredGain = 0;
    std::atomic<bool> hasToMeasureAnew = false;
    int32_t unheardSamples = 0; // until the sound is there that is to be measured
    double longInputLevel = 0; // means of the last seconds, of squares
    double longOutputLevel = 0;

    YArray<float> weighted;
};
