#include "dsp/spectra/YPitchDetectorFFT.h"

#include "ipp/ipp.h"

#include <cmath>
#include <limits>

YPitchDetectorFFT::YPitchDetectorFFT()
    : YAudioFFTReader(YPitchFFTBase::kLargestFrame, 0.5)
{
    SetSampleRate(sampleRate);
}

void YPitchDetectorFFT::UpdateSettings()
{
    YAudioFFTReader::UpdateSettings();
    SetSampleRate(sampleRate);
}

void YPitchDetectorFFT::SetSampleRate(double newSampleRate)
{
    sampleRate = newSampleRate;
    pitch = 0;
    candidate = 0;
    framesToWait = 0;
    UpdateStabilityFrames();
    analysis.PrepareAnalysis(blockSize, static_cast<double>(blockSize) / GetHop(), sampleRate);
}

void YPitchDetectorFFT::UpdateStabilityFrames()
{
    stabilityFrames = static_cast<int32_t>(std::floor(sampleRate / GetHop() * stabilityTime + 0.5));
    UpdateSmoothing();
}

void YPitchDetectorFFT::UpdateSmoothing()
{
    if (smoothing >= 1) {
        largestRatio = std::numeric_limits<double>::infinity();
        return;
    }
    const double decadesPerSecond = std::pow(smoothing, 4) * 20 + 0.01;
    const double decades = decadesPerSecond * GetHop() / sampleRate * std::max(1, stabilityFrames);
    largestRatio = std::pow(10, decades);
}

void YPitchDetectorFFT::AnalyseFrame(int32_t size, float* spectrum)
{
    analysis.ComputeFrequencies(size, spectrum, analysis.minBin, analysis.maxBin);
    if (levelGate > 0) {
        float largest = 0;
        ippsMax_32f(analysis.magnitude, size / 2, &largest);
        if (largest < size / 2 * levelGate) {
            return;
        }
    }
    const int32_t bin = analysis.DetectPitchBin(size);
    const double found = bin > 0 ? analysis.frequency[bin] : 0;
    if (!(found > 0 && found >= minFrequency && found <= maxFrequency)) {
        return;
    }
    const bool isStable = found >= 0.8 * candidate && found <= 1.25 * candidate;
    candidate = found;
    if (stabilityFrames > 0) {
        framesToWait = isStable ? framesToWait - 1 : stabilityFrames;
        if (framesToWait > 0) {
            return;
        }
        framesToWait = stabilityFrames;
    }
    AcceptPitch(found);
}

void YPitchDetectorFFT::AcceptPitch(double found)
{
    pitch = pitch < 1 ? found : std::clamp(found, pitch / largestRatio, pitch * largestRatio);
}
