#pragma once

#include <cstdint>
#include <numbers>

// What the spectra of one channel tell about its partials: magnitude, phase and true frequency of each bin.
// The spectra are packed as YRealFFT says.
struct YPitchFFTBase {
    static constexpr int32_t kBins = 4096; // at most, of frames at 192 kHz

    // Forgets the spectrum before. `overlap` is the number of frames per frame size.
    void PrepareAnalysis(int32_t frameSize, double overlap, double sampleRate);

    // Reads a spectrum. Phases and frequencies are those of the bins from `first` to before `last`.
    void ComputeFrequencies(int32_t frameSize, const float* spectrum, int32_t first, int32_t last);

    // The bin of the fundamental between 50 and 2000 Hz, or -1 in silence.
    int32_t DetectPitchBin(int32_t frameSize);

    // The channel whose phase and frequency count at this bin: the other one only where it is much louder.
    const YPitchFFTBase& GetLeader(int32_t bin) const
    {
        return other && other->magnitude[bin] > 0.9f * magnitude[bin] ? *other : *this;
    }

    double phaseStep; // by which the phase of bin 1 moves on from frame to frame
    double binWidth; // Hz
    int32_t minBin, maxBin; // where the fundamental is looked for, the last one excluded

    // Loops over a part of the bins may read and write up to three values behind the last one.
    float magnitude[kBins + 3];
    float phase[kBins + 3]{}; // 0 where it was never computed, as are the frequencies
    double frequency[kBins]{}; // Hz

protected:
    const YPitchFFTBase* other = nullptr; // a second channel, where `magnitude` is that of both

private:
    void KeepPeaksOnly(int32_t bins, int32_t used);

    float work[kBins];
    double previousPhase[kBins];
};

// Takes whole turns away until the angle lies between -pi and pi.
inline double WrapAngle(double angle)
{
    constexpr double kTurn = 2 * std::numbers::pi;
    constexpr double kRounding = 0x1.8p52; // adding it leaves no room for a fraction
    const double turns = (angle * (1 / kTurn) + kRounding) - kRounding;
    return angle - turns * kTurn;
}
