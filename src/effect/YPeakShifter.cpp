#include "effect/YPeakShifter.h"

#include "dsp/VectorRoutines.h"
#include "dsp/spectra/NotePitch.h"
#include "effect/YDryWet.h"
#include "ipp/Vectors.h"
#include "ipp/ipp.h"

#include <cmath>

// Four bins at once
using Floats = float __attribute__((vector_size(16)));
using Whole = int32_t __attribute__((vector_size(16)));

// Below it a spectrum holds nothing but the rounding of its transform.
static constexpr float kSilence = 1e-6f;

YPeakShifter::YPeakShifter(YHarmonyVoices& voices, const Settings& settings, int32_t channel)
    : voices(voices)
    , settings(settings)
    , channel(channel)
{
    windowTwice = true;
}

void YPeakShifter::SetUp(
    int32_t newFrameSize, int32_t newOverlapFactor, bool tracksPitch, double newSampleRate)
{
    frameSize = newFrameSize;
    overlapFactor = newOverlapFactor;
    sampleRate = newSampleRate;
    UpdateSettings();
    analysis.pitchTracking = tracksPitch;
    analysis.PrepareAnalysis(frameSize, overlapFactor, sampleRate);
}

void YPeakShifter::ResetAnalysis()
{
    analysis.PrepareAnalysis(frameSize, overlapFactor, sampleRate);
    std::fill(std::begin(voicePhases), std::end(voicePhases), VoicePhases());
}

void YPeakShifter::ProcessSpectrum(int32_t size, float* spectrum)
{
    const YDryWet gains(settings.dryWet);
    const bool hasSound = VectorMaxAbs(spectrum, size) > kSilence;
    if (hasSound) {
        analysis.AnalysePeaks(size, spectrum);
        TakeSpectrum(size / 2, spectrum);
        if (std::abs(settings.sharpness) >= 1e-50) {
            Sharpen(settings.sharpness);
        }
    }
    VectorScale(spectrum + 1, size - 1, static_cast<float>(gains.dry));

    formantFactor = std::exp2(-settings.formantShift / 12);
    const double correction = GetPitchCorrection();
    for (const int32_t key : voices.GetSoundingKeys()) {
        const double level = voices.HasEnvelopes() ? voices.ReadLevel(key, size / overlapFactor) : 1;
        const float gain = static_cast<float>(level * gains.wet);
        VoicePhases& voice = voicePhases[key];
        if (!hasSound) {
            voice.isSilent = true;
        } else if (gain > 0) {
            AddVoice(voices.GetRatio(key, channel) * correction, gain, voice, spectrum);
        }
    }
}

void YPeakShifter::TakeSpectrum(int32_t newBins, const float* spectrum)
{
    bins = newBins;
    ippsCopy_32f(analysis.magnitude, magnitudes, bins);
    ippsCopy_32f(analysis.phase, phases, bins);
    ippsCopy_32f(analysis.envelope, envelope, bins);
    for (int32_t k = 0; k < bins; k += 4) {
        const Floats low = Load<Floats>(spectrum + 2 * k);
        const Floats high = Load<Floats>(spectrum + 2 * k + 4);
        Store(realParts + k, EvenLanes(low, high));
        Store(imaginaryParts + k, OddLanes(low, high));
        Store(inverseEnvelope + k, 1 / Load<Floats>(envelope + k));
    }
}

// Bends the magnitudes below the largest one.
void YPeakShifter::Sharpen(double sharpness)
{
    const float scale = 1 / analysis.maxMagnitude;
    float factors[kBins];
    VectorScaleCopy(factors, magnitudes, bins, scale);
    ippsPowx_32f_A24(factors, static_cast<float>(std::exp2(sharpness) - 1), factors, bins);
    for (Bins* values : {&magnitudes, &realParts, &imaginaryParts}) {
        ippsMul_32f_I(factors, *values, bins);
    }
}

// Brings the tracked pitch to where the ratios of the keys expect it.
double YPeakShifter::GetPitchCorrection() const
{
    if (!analysis.pitchTracking || analysis.detectedPitch <= 0) {
        return 1;
    }
    const double nearestNote = std::floor(analysis.detectedNote + 0.5);
    const double notePitch = NoteToFrequency(nearestNote);
    const double pitch = notePitch + (analysis.detectedPitch - notePitch) * settings.tune;
    return NoteReferenceFrequency / 2 / pitch;
}

void YPeakShifter::AddVoice(double ratio, float level, VoicePhases& voice, float* spectrum)
{
    const bool isQuiet = analysis.maxMagnitude < 1;
    const bool starts = voice.isSilent && !isQuiet;
    voice.isSilent = isQuiet;
    FindMoves(ratio, voice.phases);
    if (starts) {
        // An attack keeps its shape only with the phases that it has. If all began at 0, they would add up to
        // a pulse several times as high.
        ippsCopy_32f(phases, voice.phases, bins);
        std::fill_n(turns, moveCount, 0.0);
    }
    if (moveCount == 0) {
        return;
    }
    ippsSinCos_64f_A53(turns, sines, cosines, moveCount);

    int32_t first = bins, last = 0;
    for (const Move& move : std::span(moves, static_cast<size_t>(moveCount))) {
        first = std::min(first, move.first + move.shift);
        last = std::max(last, move.last + move.shift);
    }
    first &= ~3;
    last = (last + 3) & ~3;
    for (Bins* values : {&voiceMagnitudes, &voiceRealParts, &voiceImaginaryParts}) {
        ippsZero_32f(*values + first, last - first);
    }

    // The louder a partial becomes where the timbre has little of it, the more noise comes with it.
    const auto limit = [](Floats gain) { return gain < 4 ? gain : Floats{} + 4; };
    const double keep = settings.keepFormants;
    if (std::abs(keep) < 1e-50 && formantFactor == 1) {
        MovePartials(level, voice.phases, [](int32_t, int32_t) { return Floats{} + 1; });
    } else if (keep == 1 && formantFactor == 1) {
        MovePartials(level, voice.phases, [&](int32_t from, int32_t to) {
            return limit(Load<Floats>(envelope + to) * Load<Floats>(inverseEnvelope + from));
        });
    } else {
        MovePartials(level, voice.phases, [&](int32_t from, int32_t to) {
            const double shift = (to - from) * keep;
            Floats wanted;
            for (int32_t i = 0; i < 4; ++i) {
                wanted[i] =
                    envelope[std::min(bins - 1, static_cast<int32_t>((from + i + shift) * formantFactor))];
            }
            return limit(wanted * Load<Floats>(inverseEnvelope + from));
        });
    }

    for (int32_t k = first; k < last; k += 4) {
        const Floats real = Load<Floats>(voiceRealParts + k);
        const Floats imaginary = Load<Floats>(voiceImaginaryParts + k);
        float* const target = spectrum + 2 * k;
        Store(target, Load<Floats>(target) + InterleaveLow(real, imaginary));
        Store(target + 4, Load<Floats>(target + 4) + InterleaveHigh(real, imaginary));
    }
}

// Where the partials go. Their phases go on from what the voice last had there.
void YPeakShifter::FindMoves(double ratio, const Bins& voicePhases)
{
    const double turnsPerHertz = analysis.phaseStep / analysis.binWidth;
    moveCount = 0;
    for (int32_t p = 0; p < analysis.peakCount; ++p) {
        const int32_t peak = analysis.peaks[p];
        // The middle of the partial lies between two bins, and a high voice moves it by a multiple of that.
        const double middle =
            std::clamp(analysis.frequency[peak] / analysis.binWidth, peak - 1.0, peak + 1.0);
        const int32_t shift = std::max(1 - peak, static_cast<int32_t>(std::lrint((ratio - 1) * middle)));
        const int32_t target = peak + shift;
        const int32_t first = std::max(analysis.regionStart[p], 1 - shift);
        const int32_t last = analysis.regionStart[p + 1];
        if (first < last && last + shift <= bins) {
            const double advance = ratio * analysis.frequency[peak] * turnsPerHertz;
            turns[moveCount] = WrapAngle(voicePhases[target] + advance) - phases[peak];
            moves[moveCount++] = {first, last, shift};
        }
    }
}

// Where two partials meet, each bin goes to the louder one.
template <typename Timbre> void YPeakShifter::MovePartials(float level, Bins& voicePhases, Timbre timbre)
{
    constexpr Whole kLanes = {0, 1, 2, 3};
    for (int32_t m = 0; m < moveCount; ++m) {
        const Move& move = moves[m];
        const float turn = static_cast<float>(turns[m]);
        const float sine = static_cast<float>(sines[m]);
        const float cosine = static_cast<float>(cosines[m]);
        for (int32_t from = move.first; from < move.last; from += 4) {
            const int32_t to = from + move.shift;
            const Floats gain = timbre(from, to) * level;
            const Floats magnitude = Load<Floats>(magnitudes + from) * gain;
            const Floats magnitudeThere = Load<Floats>(voiceMagnitudes + to);
            const Whole wins = (magnitude > magnitudeThere) & (kLanes < move.last - from);
            const auto put = [&](float* values, Floats value) {
                Store(values + to, wins ? value : Load<Floats>(values + to));
            };
            const Floats real = Load<Floats>(realParts + from) * gain;
            const Floats imaginary = Load<Floats>(imaginaryParts + from) * gain;
            put(voiceMagnitudes, magnitude);
            put(voiceRealParts, real * cosine - imaginary * sine);
            put(voiceImaginaryParts, real * sine + imaginary * cosine);
            put(voicePhases, Load<Floats>(phases + from) + turn);
        }
    }
}
