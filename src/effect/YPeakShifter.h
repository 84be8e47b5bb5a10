#pragma once

#include "dsp/spectra/YAudioFFTProcessor.h"
#include "effect/YHarmonyVoices.h"
#include "effect/YPitchFFTPeak.h"

#include <span>
#include <vector>

// What the spectral algorithms do with one channel: in each spectrum, every partial moves to where a voice
// has it, together with the bins around it. The middle of a stereo sound can take the sides along.
class YPeakShifter final : public YAudioFFTProcessor {
public:
    struct Settings {
        double dryWet = 2; // YDryWet
        double keepFormants = 1; // 0: the timbre moves with the pitch, 1: it stays
        double formantShift = 0; // in semitones
        double tune = 0.5; // of tracked pitches; 0: voices are off the notes as the input is, 1: none is
        double sharpness = 0; // -1 to 1: the contrast between loud and soft partials
        double keepPhase = 1; // 0: the sides turn on their own, 1: with the middle
    };

    // The voices have so many samples for each one here.
    YPeakShifter(YHarmonyVoices& voices, const Settings& settings, int32_t channel, int32_t samplesPerValue);

    void SetUp(int32_t newFrameSize, int32_t newOverlapFactor, bool tracksPitch, double newSampleRate);
    void ResetAnalysis(); // lets the phases of all voices start anew

private:
    static constexpr int32_t kBins = YPitchFFTPeak::kBins;

    // One value for each bin. Loops over a part of them may read and write up to three values behind it.
    static constexpr int32_t kMargin = 3;
    using Bins = float[kBins + kMargin];

    struct Partial {
        double middle; // in bins, and mostly between two of them
        double advance; // of the phase, from frame to frame
        const YPeakShifter* leader; // the channel that tells both
    };

    // The bins of one partial, the last one excluded, on their way to a voice.
    struct Move {
        int32_t first, last;
        int32_t shift;
        const YPeakShifter* leader;
    };

    void ProcessSpectrum(int32_t size, float* newSpectrum) override;
    void ProcessSpectra(
        int32_t size, float* newSpectrum, YAudioFFTProcessor& other, float* otherSpectrum) override;
    std::span<YPeakShifter* const> GetChannels() const { return {channels, channelCount}; }
    void TakePartials(int32_t newBins);
    void TakeSpectrum(int32_t count);
    void AddVoices(int32_t size, bool hasSound);
    void Sharpen(double sharpness);
    double GetPitchCorrection() const;
    void AddVoice(int32_t key, double ratio, float level);
    void FindMoves(int32_t key, double ratio);
    void DrawTogether(double amount);
    template <typename Timbre> void MovePartials(int32_t key, float level, Timbre timbre);
    template <bool withSides, typename Timbre> void MoveBins(int32_t key, float level, Timbre timbre);
    void AddToSpectrum(int32_t first, int32_t last);

    YHarmonyVoices& voices;
    const Settings& settings;
    const int32_t channel;
    const int32_t samplesPerValue;
    double sampleRate = 0;

    // The spectrum that comes in
    float* spectrum = nullptr;
    YPeakShifter* channels[2] = {this, nullptr}; // this one and, for now, the one that it takes along
    size_t channelCount = 1;
    YPitchFFTPeak analysis;
    int32_t bins = 0;
    Partial partials[YPitchFFTPeak::kMostPeaks];
    Bins realParts = {}, imaginaryParts = {}, inverseEnvelope = {};
    double formantFactor = 1; // of the frequencies at which the envelope is read

    // The voice that is being made
    int32_t moveCount = 0;
    Move moves[YPitchFFTPeak::kMostPeaks];
    double turns[YPitchFFTPeak::kMostPeaks]; // the phase that each partial gains on its way
    double sines[YPitchFFTPeak::kMostPeaks], cosines[YPitchFFTPeak::kMostPeaks];
    Bins voiceMagnitudes = {}, voiceRealParts = {}, voiceImaginaryParts = {};

    std::vector<float> voicePhases[YHarmonyVoices::kKeys]; // as many as there are bins
    YHarmonyVoices::Keys keysUnderWay; // the others begin with the phases that the sound has
    double keptOffset = 1; // of an unshifted voice, from frame to frame
};
