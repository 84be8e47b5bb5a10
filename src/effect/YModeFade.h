#pragma once

#include "core/containers/YArray.h"
#include "effect/YHarmonyVoices.h"

// Between two modes that share no sound: what the first would still have played fades out, and the second one
// starts from silence. So neither end of the gap between them clicks.
class YModeFade {
public:
    void Reset(int32_t newChannelCount, double sampleRate); // there is no sound before

    // Begins with the rest of the mode before: what it plays to this much silence, in place.
    float* const* GetRest();
    int32_t GetLength() const { return length; }
    void Start(double newDryGain); // of its input, which was heard without latency

    // Around each block. The first one puts other inputs in place of those that it changes.
    void FadeIn(const float** inputs, int32_t count);
    void FadeOut(float* const* outputs, int32_t count);

private:
    struct Channel {
        YArray<float> ending;
        YArray<float> rest;
        YArray<float> input;
    };

    double GetShare() const { return static_cast<double>(left) / length; } // of the mode before

    Channel channels[YHarmonyVoices::kChannels];
    float* rests[YHarmonyVoices::kChannels];
    int32_t channelCount = 0;
    double dryGain = 0;
    int32_t longestBlock = 0;
    int32_t length = 1;
    int32_t left = 0;
};
