#pragma once

#include "dsp/YPitchDetectorFFT.h"
#include "effect/YGrainSource.h"
#include "effect/YHarmonyVoices.h"

// Grains of whole periods of the input, so that each can be played as a loop without a seam. A voice loops
// one grain and takes the latest one over at the end of the loop.
class YAdaptiveGrains final : public YGrainSource {
public:
    void Reset(int32_t newChannelCount, double newSampleRate); // SetLongestGrain has to follow

    // The longest grain, in samples; pitches whose two periods are longer still get those.
    void SetLongestGrain(int32_t samples);

    int32_t Record(const float* const* inputs, int32_t count) override;
    void Read(int32_t channel, int32_t key, double ratio, float* target, int32_t count) override;
    double GetTail(double ratio) const override;

private:
    static constexpr int32_t kFirstLength = 2048;

    // Followed by its first samples once more, for reading across the seam.
    struct Grain {
        const float* GetSamples() const { return samples.IsEmpty() ? kSilence : samples.GetItems(); }
        void Assign(const YArray<float>& source, int32_t newLength);

        YArray<float> samples;
        int32_t length = kFirstLength; // always even
    };

    struct Voice {
        Grain grains[2];
        int32_t current = 0;
        int32_t previous = 0; // is heard until the middle of the current one
        double position = 0;
        uint32_t lastTaken = 0;
    };

    struct Channel {
        YArray<float> captures[2];
        Voice voices[YHarmonyVoices::kKeys];
    };

    double GetLongestCapture() const;
    void FollowPitch(const float* samples, int32_t count);
    void StartCapture();
    void FinishLoop(const Channel& channel, Voice& voice) const;

    static const float kSilence[kFirstLength + kMargin];

    YPitchDetectorFFT pitchDetector;
    double sampleRate = 0;
    Channel channels[YHarmonyVoices::kChannels];
    int32_t channelCount = 0;
    int32_t longestGrain = 0;

    // The capture that is being filled; the other one holds the last complete grain.
    int32_t filling = 0;
    int32_t captured = 0;
    int32_t captureLengths[2] = {kFirstLength, kFirstLength};
    int32_t nextLength = 0;
    uint32_t grainCount = 0;
};
