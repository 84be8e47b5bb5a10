/*
 * Follows the pitch of a sound from overlapping spectra. Process thins out high sample rates and
 * feeds the base class, which calls AnalyseFrame for each full block. A pitch found there has to
 * pass the level gate, the frequency range and the wait for stable frames before AcceptPitch moves
 * the current pitch towards it. Frames that fail leave the last pitch standing.
 */
#include "dsp/spectra/YPitchDetectorFFT.h"

#include "dsp/spectra/RateMultiple.h"
#include "ipp/ipp.h"

#include <cmath>
#include <limits>

static constexpr int32_t kBlockSize = 4096;

YPitchDetectorFFT::YPitchDetectorFFT()
    : YAudioFFTReader(kBlockSize, 0.5)
{
    // The base constructor runs its own UpdateSettings and not the override here, so the state is
    // set up separately.
    Restart();
}

void YPitchDetectorFFT::UpdateSettings()
{
    YAudioFFTReader::UpdateSettings();
    Restart();
}

void YPitchDetectorFFT::SetSampleRate(double newSampleRate)
{
    // At 96000 Hz two samples make one value, and all that follows works at 48000 Hz.
    samplesPerValue = thinsOut ? GetRateMultiple(newSampleRate) : 1;
    summed = 0;
    sum = 0;
    sampleRate = newSampleRate / samplesPerValue;
    Restart();
}

void YPitchDetectorFFT::Restart()
{
    pitch = 0;
    candidate = 0;
    framesToWait = 0;
    UpdateStabilityFrames();
    analysis.PrepareAnalysis(blockSize, static_cast<double>(blockSize) / GetHop(), sampleRate);
}

void YPitchDetectorFFT::UpdateStabilityFrames()
{
    // Rounds to the nearest whole frame: 44100 Hz, a hop of 2048 and 0.1 seconds give 2.15, so 2
    // frames.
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
    // The allowed change grows with the time between two accepted pitches. A smoothing of 0.5
    // gives 1.26 decades per second; at 44100 Hz, a hop of 2048 and one frame, the ratio is about
    // 1.14.
    const double decades = decadesPerSecond * GetHop() / sampleRate * std::max(1, stabilityFrames);
    largestRatio = std::pow(10, decades);
}

// Means have next to nothing of the sounds that would turn up among the pitches.
void YPitchDetectorFFT::Process(const float* samples, int32_t count)
{
    if (samplesPerValue == 1) {
        YAudioFFTReader::Process(samples, count);
        return;
    }
    const float share = 1 / static_cast<float>(samplesPerValue);
    float values[256];
    int32_t valueCount = 0;
    for (int32_t i = 0; i < count; ++i) {
        sum += samples[i];
        if (++summed == samplesPerValue) {
            values[valueCount++] = sum * share;
            summed = 0;
            sum = 0;
        }
        // The values are local, so they go out at the end of each call, while an unfinished mean
        // waits in the members. Five samples at two per value pass on 2 values and carry 1 sample.
        if (valueCount == std::ssize(values) || i == count - 1) {
            YAudioFFTReader::Process(values, std::exchange(valueCount, 0));
        }
    }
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
    // Written as a negation so that a frequency that is not a number is refused too.
    if (!(found > 0 && found >= minFrequency && found <= maxFrequency)) {
        return;
    }
    // Compares with the previous find, not with the accepted pitch: after 440 Hz, 352 to 550 Hz
    // count as stable. A candidate of 0 makes the first find unstable.
    const bool isStable = found >= 0.8 * candidate && found <= 1.25 * candidate;
    candidate = found;
    if (stabilityFrames > 0) {
        // With 2 stability frames, a jump sets the wait to 2 and the second stable frame after it
        // is accepted. A steady sound is then accepted at every second frame.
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
    // The first pitch is taken as it is. Later ones move by at most the ratio: from 440 Hz with
    // 1.14, a find of 880 Hz gives about 502 Hz.
    pitch = pitch < 1 ? found : std::clamp(found, pitch / largestRatio, pitch * largestRatio);
}
