#pragma once

#include "core/YArray.h"
#include "effect/YGrainSource.h"
#include "effect/YHarmonyVoices.h"

// Grains of one length: each voice runs through the last samples of the input again and again.
class YGrainRing final : public YGrainSource {
public:
    void Reset(int32_t newChannelCount); // SetLength has to follow

    // Even, at least 2. Stretches what is recorded.
    void SetLength(int32_t newLength);

    int32_t Record(const float* const* inputs, int32_t count) override;
    void Read(int32_t channel, int32_t key, double ratio, float* target, int32_t count) override;
    double GetTail(double) const override { return length; }

private:
    static constexpr int32_t kLongestRun = 256;

    struct Channel {
        YArray<float> recording;
        double positions[YHarmonyVoices::kKeys] = {}; // behind the oldest sample, below the length
    };

    void MoveToFront();

    Channel channels[YHarmonyVoices::kChannels];
    int32_t channelCount = 0;
    int32_t length = 0;
    int32_t oldest = 0; // where the last `length` samples before the run start
    int32_t run = 0; // samples recorded behind those
};
