#pragma once

#include "core/threads/YSharedValue.h"
#include "dsp/filters/Delay.h"
#include "dsp/filters/YAudioFilters.h"
#include "dsp/filters/YMovingAverage.h"

// Keeps the output as loud as the input was: both are measured as the ear hears them, and the output follows.
class YGainCompensationStage {
public:
    static constexpr int32_t kMostChannels = 8;

    // Starts to measure anew. The latency is that between the two calls for a block.
    void Setup(double newSampleRate, int32_t newChannelCount, int32_t latency, int32_t longestBlock,
        double measuredSeconds);

    // Either of the two before each ProcessOutput
    void ProcessInput(const float* const* inputs, int32_t count);
    void UseFixedLevel() { inputLevel = 0.05; } // for plug-ins without input

    void ProcessOutput(float* const* outputs, int32_t count);
    double GetGain() const { return gain; } // 0 right after Setup

private:
    struct Side {
        YMovingAverage window;
        YIIRState<float> states[kMostChannels][2];
    };

    void Reserve(int32_t count);
    double Measure(Side& side, const float* const* channels, int32_t count, bool delayed);

    YFilterCascade<2> weighting;
    Side input;
    Side output;
    YArrayQueue<float> delays[kMostChannels]; // of the input, until the output has it
    double sampleRate = 0;
    int32_t channelCount = 0;
    int32_t cautiousSamples = 0; // still to come, in which a quiet output is not raised
    double inputLevel = 0; // like all levels a mean square
    YSharedValue<double> gain = 0;

    YArray<float> weighted;
    YArray<float> squares;
};
