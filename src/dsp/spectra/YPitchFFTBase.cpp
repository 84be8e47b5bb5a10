#include "dsp/spectra/YPitchFFTBase.h"

#include "ipp/ipp.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>

using std::numbers::pi;

namespace {

// The index of the largest value from `first` to before `last`; `first` when there is none.
int32_t FindLargest(const float* values, int32_t first, int32_t last)
{
    float largest = 0;
    int index = 0;
    if (first < last) {
        ippsMaxIndx_32f(values + first, last - first, &largest, &index);
    }
    return first + index;
}

} // namespace

void YPitchFFTBase::PrepareAnalysis(int32_t frameSize, double overlap, double sampleRate)
{
    phaseStep = 2 * pi / overlap;
    binWidth = sampleRate / frameSize;
    maxBin = static_cast<int32_t>(std::min(frameSize / 2 - 1.0, frameSize * 2000.0 / sampleRate));
    minBin = static_cast<int32_t>(std::min<double>(maxBin, frameSize * 50.0 / sampleRate));
    std::fill(std::begin(previousPhase), std::end(previousPhase), 0.0);
}

void YPitchFFTBase::ComputeFrequencies(int32_t frameSize, const float* spectrum, int32_t first, int32_t last)
{
    const int32_t bins = frameSize / 2;
    const auto* values = reinterpret_cast<const Ipp32fc*>(spectrum);
    last = std::min(last, bins);
    ippsMagnitude_32fc(values, magnitude, bins);
    ippsPhase_32fc(values + first, phase + first, last - first);
    const double binsPerAngle = 1 / phaseStep;
    for (int32_t k = first; k < last; ++k) {
        const double deviation = WrapAngle(phase[k] - previousPhase[k] - k * phaseStep);
        previousPhase[k] = phase[k];
        frequency[k] = (deviation * binsPerAngle + k) * binWidth;
    }
}

int32_t YPitchFFTBase::DetectPitchBin(int32_t frameSize)
{
    const int32_t bins = frameSize / 2;
    float largest = 0;
    ippsMax_32f(magnitude, bins, &largest);
    if (!(largest >= 1)) {
        return -1;
    }
    const int32_t used = std::min(maxBin + 2, bins); // the rest of `work` holds nothing
    KeepPeaksOnly(bins, used);
    int32_t result = FindLargest(work, minBin, maxBin);

    // A weaker peak further down may be the fundamental: then the bin counts whose harmonics are strong.
    const float audible = work[result] * 0.01f;
    const auto isAudible = [=](float value) { return value >= audible; };
    if (std::any_of(work + minBin, work + std::max(minBin, result - 1), isAudible)) {
        ippsCopy_32f(magnitude, work, used);
        std::replace_if(work + minBin, work + result, std::not_fn(isAudible), 0.0f);
        const int32_t lowest =
            static_cast<int32_t>(std::find_if(work + minBin, work + result, isAudible) - work);
        const int32_t incomplete = std::max(lowest, (bins + 3) / 4); // a harmonic lies beyond the spectrum
        const int32_t last = std::min(maxBin, incomplete);
        for (int32_t harmonic = 2; harmonic <= 4; ++harmonic) {
            for (int32_t k = lowest; k < last; ++k) {
                // The note lies up to half a bin beside k, and its harmonics that many times further.
                const float* const middle = magnitude + k * harmonic;
                work[k] *= *std::max_element(std::max<const float*>(middle - harmonic / 2, magnitude),
                    std::min<const float*>(middle + harmonic / 2 + 1, magnitude + bins));
            }
        }
        std::fill(work + last, work + used, 0.0f);
        result = FindLargest(work, lowest, maxBin);
    }

    // On the flank of a partial, the phase tells the pitch of that one.
    const auto isOnFlank = [this](int32_t k) {
        return std::abs(GetLeader(k).frequency[k] - k * binWidth) > 0.75 * binWidth;
    };
    const float threshold = work[result] * 0.1f;
    if (threshold > 0 && result >= 2 * minBin) {
        const int32_t octaveBelow = result / 2;
        for (const int32_t k : {octaveBelow, octaveBelow + 1, octaveBelow - 1}) {
            if (k > 0 && work[k] >= threshold && !isOnFlank(k)) {
                return k;
            }
        }
    }
    return result;
}

// Lowers the flanks of each peak to the smallest magnitude, as far as the fundamental is looked for.
void YPitchFFTBase::KeepPeaksOnly(int32_t bins, int32_t used)
{
    float smallest = 0;
    ippsMin_32f(magnitude, bins, &smallest);
    ippsCopy_32f(magnitude, work, used);
    for (int32_t k = 1; k < bins - 1; ++k) {
        if (magnitude[k] > magnitude[k - 1] && magnitude[k] > magnitude[k + 1]) {
            for (int32_t left = k - 1; left > 0 && magnitude[left] < magnitude[left + 1]; --left) {
                work[left] = smallest;
            }
            if (k >= used) {
                return;
            }
            while (k + 1 < bins && magnitude[k + 1] < magnitude[k]) {
                work[++k] = smallest;
            }
        }
    }
}
