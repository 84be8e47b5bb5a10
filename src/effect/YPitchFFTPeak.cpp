#include "effect/YPitchFFTPeak.h"

#include "dsp/VectorRoutines.h"
#include "dsp/spectra/NotePitch.h"
#include "ipp/Vectors.h"
#include "ipp/ipp.h"

#include <algorithm>
#include <bit>
#include <cmath>

using Floats = float __attribute__((vector_size(16)));

void YPitchFFTPeak::AnalysePeaks(int32_t frameSize, const float* spectrum)
{
    ComputeFrequencies(frameSize, spectrum, 1, frameSize / 2);
    other = nullptr;
    FindPartials(frameSize);
}

void YPitchFFTPeak::AnalysePeaks(
    int32_t frameSize, const float* spectrum, YPitchFFTPeak& newOther, const float* otherSpectrum)
{
    const int32_t bins = frameSize / 2;
    ComputeFrequencies(frameSize, spectrum, 1, bins);
    newOther.ComputeFrequencies(frameSize, otherSpectrum, 1, bins);
    for (int32_t k = 0; k < bins; k += 4) {
        const Floats here = Load<Floats>(magnitude + k), there = Load<Floats>(newOther.magnitude + k);
        Store(magnitude + k, here * here + there * there);
    }
    ippsSqrt_32f_I(magnitude, bins);
    other = &newOther;
    FindPartials(frameSize);
}

void YPitchFFTPeak::FindPartials(int32_t frameSize)
{
    const int32_t bins = frameSize / 2;
    if (pitchTracking) {
        TrackPitch(frameSize);
    }
    ippsMax_32f(magnitude, bins, &maxMagnitude);
    FindPeaks(bins);
    DrawEnvelope(bins);
    SmoothTwoWay(envelope, bins, 0.7f);
}

void YPitchFFTPeak::TrackPitch(int32_t frameSize)
{
    const int32_t bin = DetectPitchBin(frameSize);
    const double pitch = bin > 0 ? GetLeader(bin).frequency[bin] : 0;
    if (pitch >= 50 && pitch <= 2000) {
        detectedPitch = pitch;
        detectedNote = FrequencyToNote(detectedPitch);
    }
}

// Louder than the bins beside it: the partials of chords and low notes lie close together. What is soft has
// to be louder than two on either side, or noise would take long. What ends up where depends on the sound
// alone, so that branches would mostly be guessed wrong.
void YPitchFFTPeak::FindPeaks(int32_t bins)
{
    // Rumble and the lowest notes. Else they would move along with the next partial, into what can be heard.
    peaks[0] = 1;
    int32_t count = magnitude[1] > magnitude[2] && magnitude[1] > magnitude[3];
    // One by one, the partials of the lowest notes would find no room in a deeper voice.
    const float lowest = std::max(magnitude[1], magnitude[2]);
    const bool isLowest = lowest > 0.01f * maxMagnitude && lowest > std::max(magnitude[3], magnitude[4]);
    const float loud = isLowest ? maxMagnitude : 0.01f * maxMagnitude;

    // The regions meet at the lowest bin between two peaks, the first one of equals.
    uint64_t lowestBetween = UINT64_MAX; // its magnitude, then its place
    for (int32_t k = 2; k < bins - 2; k += 4) {
        const float* const here = magnitude + k;
        const Floats level = Load<Floats>(here);
        const auto isPeak = (level > Load<Floats>(here - 1)) & (level > Load<Floats>(here + 1))
            & ((level > loud) | ((level > Load<Floats>(here - 2)) & (level > Load<Floats>(here + 2))));
        for (int32_t i = 0; i < 4; ++i) {
            peaks[count] = k + i;
            regionStart[count] = static_cast<int32_t>(lowestBetween);
            count -= isPeak[i];
            const uint64_t inOrder =
                static_cast<uint64_t>(std::bit_cast<uint32_t>(here[i])) << 32 | static_cast<uint32_t>(k + i);
            lowestBetween = std::min(lowestBetween, inOrder) | static_cast<uint64_t>(int64_t{isPeak[i]});
        }
    }
    peakCount = count;
    regionStart[0] = 1;
    regionStart[count] = bins;
}

// Lines from partial to partial, or a voice that lands between two of them would hardly be heard. Peaks far
// below their neighbours are no partials, but what lies between them.
void YPitchFFTPeak::DrawEnvelope(int32_t bins)
{
    constexpr int32_t kFirstBin = 3; // rumble and an offset lie below it
    constexpr double kSteepest = 6; // dB in 100 Hz
    constexpr float kLargestStep = 4; // from one partial to the next, or high voices lose their octave
    constexpr double kUsualDistance = 500; // Hz between partials, unless some lie further apart

    // The bits of a float grow by 2^23 with each 6 dB.
    const float steepest = static_cast<float>(kSteepest / 6.02 * 0x1p23 * binWidth / 100);
    const auto getLevel = [&](int32_t peak) {
        return static_cast<float>(std::bit_cast<int32_t>(magnitude[peak]));
    };
    const int32_t firstPeak = peaks[0] < kFirstBin;
    bool isBelowNext[kMostPeaks];
    float highest = -INFINITY;
    for (int32_t p = peakCount; p-- > firstPeak;) {
        const float level = getLevel(peaks[p]) - steepest * peaks[p];
        isBelowNext[p] = level < highest;
        highest = std::max(highest, level);
    }
    int32_t corners[kMostPeaks];
    float levels[kMostPeaks];
    int32_t count = 0;
    int32_t distance = std::max(2, static_cast<int32_t>(kUsualDistance / binWidth)); // in bins

    // Of the lowest notes, the next partials lie too close together for peaks.
    const int32_t start = kFirstBin + (magnitude[kFirstBin + 1] > magnitude[kFirstBin]);
    const bool isLowest = firstPeak == 1 && getLevel(start) - steepest * start >= highest;
    highest = -INFINITY;
    if (isLowest) {
        corners[0] = start;
        levels[0] = magnitude[start];
        highest = getLevel(start) + steepest * start;
        count = 1;
    }
    for (int32_t p = firstPeak; p < peakCount; ++p) {
        const float level = getLevel(peaks[p]) + steepest * peaks[p];
        if (!isBelowNext[p] && level >= highest) {
            if (count > 0) {
                // Where partials end, the timbre ends too.
                const int32_t last = corners[count - 1];
                for (; peaks[p] - corners[count - 1] > 2 * distance; ++count) {
                    corners[count] = corners[count - 1] + distance;
                    levels[count] = std::max(levels[count - 1] / kLargestStep, kDenormalGuard);
                }
                distance = std::max(distance, peaks[p] - last);
            }
            corners[count] = peaks[p];
            levels[count] = std::max(magnitude[peaks[p]], count > 0 ? levels[count - 1] / kLargestStep : 0);
            ++count;
        }
        highest = std::max(highest, level);
    }
    for (int32_t c = count - 1; c > 0; --c) {
        levels[c - 1] = std::max(levels[c - 1], levels[c] / kLargestStep);
    }
    if (isLowest && count > 1) {
        levels[0] = std::max(levels[0], levels[1]);
    }

    const auto drawLine = [&](int32_t first, int32_t last, float from, float to) {
        constexpr Floats kLanes = {0, 1, 2, 3};
        const float step = (to - from) / static_cast<float>(last - first);
        for (int32_t k = first; k < last; k += 8) { // mostly once
            Store(envelope + k, from + step * (kLanes + static_cast<float>(k - first)));
            Store(envelope + k + 4, from + step * (kLanes + static_cast<float>(k + 4 - first)));
        }
    };
    if (count == 0) {
        corners[0] = bins - 1;
        levels[0] = magnitude[bins - 1];
        count = 1;
    }

    drawLine(0, corners[0], levels[0], levels[0]);
    for (int32_t c = 1; c < count; ++c) {
        drawLine(corners[c - 1], corners[c], levels[c - 1], levels[c]);
    }
    drawLine(corners[count - 1], bins, levels[count - 1], levels[count - 1]);
}

// One run: y = gain * value + factor * the y before. Eight values at a time, so that each eight wait only for
// one number from those before.
template <bool isBackward> static void Smooth(float* values, int32_t count, float gain, float factor)
{
    const float factor2 = factor * factor, factor4 = factor2 * factor2, factor8 = factor4 * factor4;
    const Floats powers = {factor, factor2, factor * factor2, factor4};
    const auto inOrder = [](Floats lanes) {
        return isBackward ? __builtin_shufflevector(lanes, lanes, 3, 2, 1, 0) : lanes;
    };
    const auto runFromZero = [&](const float* source) {
        Floats lanes = inOrder(Load<Floats>(source)) * gain + kDenormalGuard;
        lanes += factor * __builtin_shufflevector(Floats{}, lanes, 0, 4, 5, 6);
        return lanes + factor2 * __builtin_shufflevector(Floats{}, lanes, 0, 1, 4, 5);
    };
    float before = values[isBackward ? count - 1 : 0] * gain / (1 - factor); // as if it had always been there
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
