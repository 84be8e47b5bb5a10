#pragma once

#include "dsp/spectra/YAudioFFTReader.h"
#include "dsp/spectra/YPitchFFTBase.h"

// Follows the fundamental frequency of a single voice.
class YPitchDetectorFFT : public YAudioFFTReader {
public:
    YPitchDetectorFFT();

    // Above 48 kHz, a few samples in a row count as one, so that blocks last as long there and cost no more.
    // A short sound fills one earlier without it. SetSampleRate has to follow.
    bool thinsOut = true;

    double levelGate = -1; // the level below which the pitch stays; 0 and less: none
    double minFrequency = 50; // Hz; pitches beyond these two are passed over
    double maxFrequency = 2000;
    double stabilityTime = 0; // seconds that a new pitch must last; needs UpdateStabilityFrames
    double smoothing = 1; // how fast the pitch may move, 1: at once; needs UpdateSmoothing

    void SetSampleRate(double newSampleRate);
    void UpdateSettings() override;
    void Process(const float* samples, int32_t count) override;
    void UpdateStabilityFrames();
    void UpdateSmoothing();

    // Hz; 0 until a pitch is found.
    double GetPitch() const { return pitch; }

private:
    void Restart();
    void AnalyseFrame(int32_t size, float* spectrum) override;
    void AcceptPitch(double found);

    YPitchFFTBase analysis;
    int32_t samplesPerValue = 1; // of those that are analysed
    int32_t summed = 0; // for the next one
    float sum = 0;
    double sampleRate = 44100; // of the values
    double pitch;
    double candidate;
    int32_t stabilityFrames;
    int32_t framesToWait;
    double largestRatio; // by which the pitch moves at most from frame to frame
};
