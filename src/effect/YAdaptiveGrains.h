#pragma once

#include "dsp/spectra/YPitchDetectorFFT.h"
#include "effect/YGrainSource.h"
#include "effect/YHarmonyVoices.h"

#include <memory>
#include <span>
#include <vector>

// Grains of whole periods of the input, so that each can be played as a loop without a seam. A voice loops
// one grain and takes the latest one over at the end of the loop.
class YAdaptiveGrains final : public YGrainSource {
public:
    // After these two, SetLongestGrain has to follow.
    void Reset(int32_t newChannelCount, double newSampleRate);
    void ForgetSound();

    // The longest grain, in samples; pitches whose two periods are longer still get those.
    void SetLongestGrain(int32_t samples);

    int32_t Record(const float* const* inputs, int32_t count) override;
    void StartVoice(int32_t key) override;
    void EndVoice(int32_t key) override; // its grains are free for new recordings
    void Read(int32_t channel, int32_t key, double ratio, float* target, int32_t count) override;
    double GetTail(double ratio) const override;

private:
    static constexpr int32_t kSilenceLength = 2048;

    // All voices share it. Each channel is followed by its first samples once more, for reading across the
    // seam.
    struct Grain {
        YArray<float> channels[YHarmonyVoices::kChannels];
        int32_t length = kSilenceLength; // always even
    };
    using GrainPointer = std::shared_ptr<Grain>;

    struct Voice {
        GrainPointer current;
        GrainPointer previous; // is heard until the middle of the current one
        double position = 0;
    };

    double GetLongestCapture() const;
    void ChooseNextLength();
    std::span<YArray<float>> GetChannels(Grain& grain) const
    {
        return {grain.channels, static_cast<size_t>(channelCount)};
    }
    std::vector<GrainPointer>::const_iterator FindFreeGrain() const;
    void MakeGrains();
    void StartCapture();
    void FinishCapture();
    void FinishLoop(Voice& voice) const;

    YPitchDetectorFFT pitchDetector;
    double sampleRate = 0;
    Voice voices[YHarmonyVoices::kChannels][YHarmonyVoices::kKeys];
    int32_t channelCount = 0;
    int32_t longestGrain = 0;

    std::vector<GrainPointer> grains; // all there are; those that nobody else holds are free
    GrainPointer silence; // stands for the latest one until there is any
    GrainPointer latest; // the last complete one
    GrainPointer capture; // the one that is being filled
    int32_t captured = 0;
    int32_t nextLength = 0;
};
