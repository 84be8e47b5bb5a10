#pragma once

#include "dsp/filters/YAudioFilters.h"
#include "dsp/filters/YMovingAverage.h"
#include "dsp/filters/YMovingDelay.h"

#include <atomic>

// Keeps the output as loud as the input was: both are measured as the ear hears them, and the output follows.
class YGainCompensationStage {
public:
    static constexpr int32_t kMostChannels = 8;

    // Starts to measure anew. The latency is that between the two calls for a block.
    void Setup(double newSampleRate, int32_t newChannelCount, int32_t latency, int32_t longestBlock,
        double measuredSeconds);
    void SetLatency(int32_t newLatency, int32_t longestBlock); // goes on measuring

    // Either of the two before each ProcessOutput
    void ProcessInput(const float* const* inputs, int32_t count);
    void UseFixedLevel() { inputLevel = 0.05; } // for plug-ins without input

    void ProcessOutput(float* const* outputs, int32_t count);

    // What makes the output as loud as the input, judged by the last seconds, pauses or not. Then it measures
    // anew. 0 when there was no block since.
    double TakeMeasuredGain() { return measuredGain.exchange(0); }

private:
    struct Side {
        YMovingAverage window;
        YIIRState<float> states[kMostChannels][2];
    };

    void Reserve(int32_t count);
    void MeasureForLong(double outputLevel, int32_t count);
    double Measure(Side& side, const float* const* channels, int32_t count, bool delayed);

    YFilterCascade<2> weighting;
    Side input;
    Side output;
    int32_t latency = 0;
    YMovingDelay delays[kMostChannels]; // of the input, until the output has it
    double sampleRate = 0;
    int32_t channelCount = 0;
    int32_t cautiousSamples = 0; // still to come, in which a quiet output is not raised
    double inputLevel = 0; // like all levels a mean square
    double gain = 0;

    std::atomic<double> measuredGain = 0;
    double longInputLevel = 0; // means of the last seconds
    double longOutputLevel = 0;

    YArray<float> weighted;
    YArray<float> squares;
};
