#pragma once

#include "dsp/spectra/YAudioFFTReader.h"
#include "dsp/spectra/YPitchFFTBase.h"

// Follows the fundamental frequency of a single voice.
class YPitchDetectorFFT : public YAudioFFTReader {
public:
    YPitchDetectorFFT();

    double levelGate = -1; // the level below which the pitch stays; 0 and less: none
    double minFrequency = 50; // Hz; pitches beyond these two are passed over
    double maxFrequency = 2000;
    double stabilityTime = 0; // seconds that a new pitch must last; needs UpdateStabilityFrames
    double smoothing = 1; // how fast the pitch may move, 1: at once; needs UpdateSmoothing

    void SetSampleRate(double newSampleRate);
    void UpdateSettings() override;
    void UpdateStabilityFrames();
    void UpdateSmoothing();

    // Hz; 0 until a pitch is found.
    double GetPitch() const { return pitch; }

private:
    void AnalyseFrame(int32_t size, float* spectrum) override;
    void AcceptPitch(double found);

    YPitchFFTBase analysis;
    double sampleRate = 44100;
    double pitch;
    double candidate;
    int32_t stabilityFrames;
    int32_t framesToWait;
    double largestRatio; // by which the pitch moves at most from frame to frame
};
