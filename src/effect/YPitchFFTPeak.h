#pragma once

#include "dsp/spectra/YPitchFFTBase.h"

// The partials of a spectrum: the peaks, the bins around them that move with them, and the smooth curve over
// them all that makes the timbre.
struct YPitchFFTPeak : YPitchFFTBase {
    // Between two peaks lies at least one other bin.
    static constexpr int32_t kMostPeaks = kBins / 2 + 1;

    void AnalysePeaks(int32_t frameSize, const float* spectrum);

    // Finds the partials of two channels together, whose magnitudes add up in `magnitude`.
    void AnalysePeaks(
        int32_t frameSize, const float* spectrum, YPitchFFTPeak& newOther, const float* otherSpectrum);

    int32_t peakCount = 0;
    int32_t peaks[kMostPeaks]; // bins, ascending
    int32_t regionStart[kMostPeaks + 1]; // of each peak; its region ends where the next one starts
    float maxMagnitude = 0;
    float envelope[kBins + 7]; // only how its values compare counts

    // Only when the pitch is tracked; both stay until another one is found.
    bool pitchTracking = false;
    double detectedPitch = -1; // Hz
    double detectedNote = -1; // 60 is NoteReferenceFrequency

private:
    void FindPartials(int32_t frameSize);
    void TrackPitch(int32_t frameSize);
    void FindPeaks(int32_t bins);
    void DrawEnvelope(int32_t bins);
};

// Runs a one-pole filter over the values, back and forth. The higher the factor, 0 to 1, the smoother. The
// second run's gain is factor / (1 - factor) of the first one's. The first and the last value go on beyond
// the ends. The count is a multiple of 8.
void SmoothTwoWay(float* values, int32_t count, float factor);
