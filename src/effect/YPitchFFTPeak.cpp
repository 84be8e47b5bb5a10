#include "effect/YPitchFFTPeak.h"

#include "dsp/spectra/NotePitch.h"
#include "ipp/Vectors.h"
#include "ipp/ipp.h"

#include <algorithm>
#include <bit>
#include <cmath>

using Floats = float __attribute__((vector_size(16)));

void YPitchFFTPeak::AnalysePeaks(int32_t frameSize, const float* spectrum)
{
    const int32_t bins = frameSize / 2;
    ComputeFrequencies(frameSize, spectrum, 1, bins);
    if (pitchTracking) {
        TrackPitch(frameSize);
    }
    FindPeaks(bins);
    ippsMax_32f(magnitude, bins, &maxMagnitude);
    ippsCopy_32f(magnitude, envelope, bins);
    for (const float factor : {0.7f, 0.5f, 0.3f}) {
        SmoothTwoWay(envelope, bins, factor);
    }
}

void YPitchFFTPeak::TrackPitch(int32_t frameSize)
{
    const int32_t bin = DetectPitchBin(frameSize);
    if (bin > 0 && frequency[bin] >= 50 && frequency[bin] <= 2000) {
        detectedPitch = frequency[bin];
        detectedNote = FrequencyToNote(detectedPitch);
    }
}

// Louder than the two bins on either side. What ends up where depends on the sound alone, so that branches
// would mostly be guessed wrong.
void YPitchFFTPeak::FindPeaks(int32_t bins)
{
    peakCount = 0;
    for (int32_t k = 2; k < bins - 2; k += 4) {
        const float* const here = magnitude + k;
        const Floats level = Load<Floats>(here);
        const auto isPeak = (level > Load<Floats>(here - 2)) & (level > Load<Floats>(here - 1))
            & (level > Load<Floats>(here + 1)) & (level > Load<Floats>(here + 2));
        for (int32_t i = 0; i < 4; ++i) {
            peaks[peakCount] = k + i;
            peakCount -= isPeak[i];
        }
    }

    // The regions meet at the lowest bin between two peaks, the first one of equals.
    const auto inOrder = [&](int32_t k) {
        return static_cast<uint64_t>(std::bit_cast<uint32_t>(magnitude[k])) << 32 | static_cast<uint32_t>(k);
    };
    regionStart[0] = 1;
    for (int32_t p = 1; p < peakCount; ++p) {
        uint64_t lowest = inOrder(peaks[p - 1] + 1);
        for (int32_t k = peaks[p - 1] + 2; k < peaks[p]; ++k) {
            lowest = std::min(lowest, inOrder(k));
        }
        regionStart[p] = static_cast<int32_t>(lowest & UINT32_MAX);
    }
    regionStart[peakCount] = bins;
}

// One run: y = gain * value + factor * the y before. Eight values at a time, so that each eight wait only for
// one number from those before.
template <bool isBackward> static void Smooth(float* values, int32_t count, float gain, float factor)
{
    constexpr float kGuard = 1e-15f; // keeps denormal numbers away
    const float factor2 = factor * factor, factor4 = factor2 * factor2, factor8 = factor4 * factor4;
    const Floats powers = {factor, factor2, factor * factor2, factor4};
    const auto inOrder = [](Floats lanes) {
        return isBackward ? __builtin_shufflevector(lanes, lanes, 3, 2, 1, 0) : lanes;
    };
    const auto runFromZero = [&](const float* source) {
        Floats lanes = inOrder(Load<Floats>(source)) * gain + kGuard;
        lanes += factor * __builtin_shufflevector(Floats{}, lanes, 0, 4, 5, 6);
        return lanes + factor2 * __builtin_shufflevector(Floats{}, lanes, 0, 1, 4, 5);
    };
    float before = 0;
    for (int32_t i = 0; i < count; i += 8) {
        float* const first = isBackward ? values + count - i - 4 : values + i;
        float* const second = isBackward ? first - 4 : first + 4;
        const Floats low = runFromZero(first);
        const Floats high = runFromZero(second);
        Store(first, inOrder(low + powers * before));
        Store(second, inOrder(high + powers * (low[3] + factor4 * before)));
        before = high[3] + factor4 * low[3] + factor8 * before;
    }
}

void SmoothTwoWay(float* values, int32_t count, float factor)
{
    Smooth<true>(values, count, 1 - factor, factor);
    Smooth<false>(values, count, factor, factor);
}
