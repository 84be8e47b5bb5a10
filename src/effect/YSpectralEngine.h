#pragma once

#include "effect/YPeakShifter.h"

#include <memory>
#include <vector>

// Shifts the pitch in overlapping spectra. The sound comes out one frame later.
class YSpectralEngine {
public:
    struct Quality {
        int32_t frameSize; // at 44100 Hz
        int32_t overlapFactor; // frames per frame size
        bool tracksPitch; // so that voices sound at the notes of their keys
    };

    explicit YSpectralEngine(YHarmonyVoices& voices)
        : voices(voices)
    {
    }

    // Forgets the sound so far. SetUp has to follow.
    void InitProcessing(int32_t newChannelCount, double newSampleRate);
    void SetUp(const Quality& quality);
    bool IsFrameSizeNew(const Quality& quality) const; // then SetUp forgets the sound too
    void ForgetSound();
    void ResetAnalysis(); // lets the phases of all voices start anew

    int32_t GetLatency() const { return frameSize * samplesPerValue; } // in samples

    // Two channels can be treated as their sum and their difference, which keeps the stereo image. Inputs and
    // outputs may be the same.
    void Process(const float* const* inputs, float* const* outputs, int32_t count, bool asMidSide);

    YPeakShifter::Settings settings; // for the next block

private:
    struct Line {
        float start = 0;
        float step = 0; // with each sample
    };

    void Shift(const float* const* inputs, float* const* outputs, int32_t count, bool asMidSide);
    void DrawLines(Line& line, const float* values, float* target, int32_t count) const;

    YHarmonyVoices& voices;
    std::vector<std::unique_ptr<YPeakShifter>> shifters; // one for each channel
    YArray<float> midSide[2];
    bool wasMidSide = false;
    double sampleRate = 0; // of the values that are shifted: beyond 192 kHz, one for several samples
    int32_t samplesPerValue = 1;
    int32_t place = 0; // of the next sample, from the value before it
    Line lines[YHarmonyVoices::kChannels];
    int32_t frameSize = 0;
};
