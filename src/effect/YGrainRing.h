#pragma once

#include "core/containers/YArray.h"
#include "effect/YGrainSource.h"
#include "effect/YHarmonyVoices.h"

#include <span>
#include <vector>

// Grains of one length: each voice runs through the last samples of the input again and again. A new length
// stretches what is recorded. The samples stay where they are, and voices read them at another speed, so that
// a length that moves all the time costs the same however long it is.
class YGrainRing final : public YGrainSource {
public:
    // After these two, SetLength has to follow. Fades take so long.
    void Reset(int32_t newChannelCount, int32_t newFadeLength);
    void ForgetSound();

    // Room that no block has to ask for later. The system provides it only as far as it is used.
    void Reserve(int32_t longestLength);
    void SetLength(int32_t newLength); // even, at least 2

    int32_t Record(const float* const* inputs, int32_t count) override;
    void StartVoice(int32_t key) override;
    void Read(int32_t channel, int32_t key, double ratio, float* target, int32_t count) override;
    double GetTail(double) const override { return length; }

private:
    static constexpr int32_t kLongestRun = 256;

    struct Voice {
        double position = 0; // behind the start of the grain, below the length
        double positionBefore = 0; // is heard until the fade ends
        int32_t fadeLeft = 0;
    };

    struct Channel {
        YArray<float> recording;
        Voice voices[YHarmonyVoices::kKeys];
    };

    // Samples that were recorded one after another while the grains had one length. Time is measured in
    // grains, so that a new length stretches all that came before.
    struct Piece {
        double start; // when the first sample came
        int32_t first; // where it lies
        int32_t length; // of the grains
    };

    std::span<Channel> GetChannels() { return {channels, static_cast<size_t>(channelCount)}; }
    static int32_t GetRecordingSize(int32_t grainLength)
    {
        return 2 * (grainLength + kMargin) + kLongestRun + kMargin;
    }
    void FinishRun();
    void MoveToFront();
    void ReadGrain(
        const Channel& channel, double& position, double ratio, float* target, int32_t count) const;
    bool IsStretched() const { return oldestPiece + 1 < pieces.size(); }
    size_t FindPiece(double time) const;
    void ReadStretched(
        const float* recording, const Heads& heads, int32_t done, float* target, int32_t count) const;
    void ReadPlaces(const float* recording, double time, double speed, float* target, int32_t count) const;

    Channel channels[YHarmonyVoices::kChannels];
    int32_t channelCount = 0;
    int32_t fadeLength = 0;
    int32_t length = 0;

    // The grain reaches from `oldest` to before `end`, where the run starts that was recorded last.
    int32_t oldest = 0;
    int32_t end = 0;
    int32_t run = 0;
    std::vector<Piece> pieces;
    size_t oldestPiece = 0;
    double now = 0; // when the run started; the grain started 1 before that
};
