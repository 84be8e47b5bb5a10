#include "effect/YPitchFFTPeak.h"

#include "dsp/VectorRoutines.h"
#include "dsp/spectra/NotePitch.h"
#include "ipp/Vectors.h"
#include "ipp/ipp.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <span>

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
        // Of each bin: -1 (all bits) where it is a peak, else 0.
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

// ---- The envelope

namespace {

constexpr float kLargestStep = 4; // from corner to corner, or high voices lose their octave

// Where the envelope bends.
struct Corner {
    int32_t bin;
    float level;
};

// The bins through which the envelope goes: the peaks, none of them below the lowest bin. Those far below
// their neighbours are no partials, but what lies between them.
std::span<const int32_t> FindEnvelopeBins(
    const YPitchFFTPeak& analysis, int32_t lowest, int32_t (&found)[YPitchFFTPeak::kMostPeaks])
{
    constexpr double kSteepest = 6; // dB in 100 Hz

    // The bits of a float grow by 2^23 with each 6 dB.
    const float steepest = static_cast<float>(kSteepest / 6.02 * 0x1p23 * analysis.binWidth / 100);
    const auto getLevel = [&](int32_t bin) {
        return static_cast<float>(std::bit_cast<int32_t>(analysis.magnitude[bin]));
    };

    // What is not kept is written over: branches would mostly be guessed wrong.
    int32_t first = YPitchFFTPeak::kMostPeaks;
    float highest = -INFINITY;
    for (int32_t p = analysis.peakCount; p-- > 0;) {
        const int32_t bin = std::max(analysis.peaks[p], lowest);
        const float level = getLevel(bin) - steepest * bin;
        found[first - 1] = bin;
        first -= level >= highest;
        highest = std::max(highest, level);
    }
    int32_t count = 0;
    highest = -INFINITY;
    for (int32_t i = first; i < YPitchFFTPeak::kMostPeaks; ++i) {
        const float level = getLevel(found[i]) + steepest * found[i];
        found[count] = found[i];
        count += level >= highest;
        highest = std::max(highest, level);
    }
    return {found, static_cast<size_t>(count)};
}

// Where partials end, the timbre ends too: wide gaps get corners without a level.
std::span<Corner> PlaceCorners(const YPitchFFTPeak& analysis, std::span<const int32_t> bins,
    Corner (&corners)[YPitchFFTPeak::kMostPeaks])
{
    constexpr double kUsualDistance = 500; // Hz between partials, unless some lie further apart

    int32_t distance = std::max(2, static_cast<int32_t>(kUsualDistance / analysis.binWidth)); // in bins
    int32_t last = bins.front();
    size_t count = 0;
    for (const int32_t bin : bins) {
        int32_t filled = last;
        while (bin - filled > 2 * distance) {
            filled += distance;
            corners[count++] = {filled, kDenormalGuard};
        }
        distance = std::max(distance, bin - last);
        corners[count++] = {bin, analysis.magnitude[bin]};
        last = bin;
    }
    return {corners, count};
}

void LimitSteps(std::span<Corner> corners)
{
    for (size_t c = 1; c < corners.size(); ++c) {
        corners[c].level = std::max(corners[c].level, corners[c - 1].level / kLargestStep);
    }
    for (size_t c = corners.size() - 1; c > 0; --c) {
        corners[c - 1].level = std::max(corners[c - 1].level, corners[c].level / kLargestStep);
    }
}

// May write up to seven values behind the last one.
void DrawLine(float* envelope, Corner from, Corner to)
{
    constexpr Floats kLanes = {0, 1, 2, 3};
    const float step = (to.level - from.level) / static_cast<float>(to.bin - from.bin);
    for (int32_t k = from.bin; k < to.bin; k += 8) { // mostly once
        Store(envelope + k, from.level + step * (kLanes + static_cast<float>(k - from.bin)));
        Store(envelope + k + 4, from.level + step * (kLanes + static_cast<float>(k + 4 - from.bin)));
    }
}

} // namespace

// Lines from partial to partial, or a voice that lands between two of them would hardly be heard.
void YPitchFFTPeak::DrawEnvelope(int32_t bins)
{
    constexpr int32_t kFirstBin = 3; // rumble and an offset lie below it
    if (peakCount == 0) {
        const float level = magnitude[bins - 1];
        return DrawLine(envelope, {0, level}, {bins, level});
    }

    // Of the lowest notes, the next partials lie too close together for peaks: this bin stands for them.
    const int32_t lowest = kFirstBin + (magnitude[kFirstBin + 1] > magnitude[kFirstBin]);

    int32_t found[kMostPeaks];
    Corner cornerSpace[kMostPeaks];
    const std::span<const int32_t> cornerBins = FindEnvelopeBins(*this, lowest, found);
    const std::span<Corner> corners = PlaceCorners(*this, cornerBins, cornerSpace);
    LimitSteps(corners);
    if (peaks[0] < lowest && cornerBins.front() == lowest && corners.size() > 1) {
        corners[0].level = std::max(corners[0].level, corners[1].level);
    }

    DrawLine(envelope, {0, corners.front().level}, corners.front());
    for (size_t c = 1; c < corners.size(); ++c) {
        DrawLine(envelope, corners[c - 1], corners[c]);
    }
    DrawLine(envelope, corners.back(), {bins, corners.back().level});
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
