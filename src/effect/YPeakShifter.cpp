/*
 * Shifts the pitch by moving the bins around each spectral peak as a group and turning their
 * phases, so that partials run on from one spectrum to the next. ProcessSpectrum takes one channel
 * and ProcessSpectra two. Both analyse the sound, let TakePartials prepare what all voices share,
 * and call AddVoices, which turns the spectrum down to its dry part and adds a voice for each key.
 * FindMoves plans a voice, MoveBins builds it in separate buffers and AddToSpectrum adds it. With
 * two channels this shifter plans for both, while each keeps its own parts, turns and phases.
 */
#include "effect/YPeakShifter.h"

#include "dsp/VectorRoutines.h"
#include "dsp/spectra/NotePitch.h"
#include "dsp/spectra/RateMultiple.h"
#include "effect/YDryWet.h"
#include "ipp/Vectors.h"
#include "ipp/ipp.h"

#include <cmath>

// Four bins at once
using Floats = float __attribute__((vector_size(16)));
using Whole = int32_t __attribute__((vector_size(16)));

// Below it a spectrum holds nothing but the rounding of its transform.
static constexpr float kSilence = 1e-6f;

// What is left of the phase offset of an unshifted voice after each frame size.
static constexpr double kOffsetKeptInFrame = 0.4;

YPeakShifter::YPeakShifter(
    YHarmonyVoices& voices, const Settings& settings, int32_t channel, int32_t samplesPerValue)
    : voices(voices)
    , settings(settings)
    , channel(channel)
    , samplesPerValue(samplesPerValue)
{
    windowTwice = true;
}

void YPeakShifter::SetUp(
    int32_t newFrameSize, int32_t newOverlapFactor, bool tracksPitch, double newSampleRate)
{
    frameSize = newFrameSize;
    overlapFactor = newOverlapFactor;
    // The root spreads the decay over the spectra of one frame size: with an overlap of 4, each
    // keeps about 0.795, and four of them keep 0.4.
    keptOffset = std::pow(kOffsetKeptInFrame, 1.0 / overlapFactor);
    sampleRate = newSampleRate;
    spectrumGain = 1 / static_cast<float>(GetRateMultiple(sampleRate)); // so that levels count alike
    UpdateSettings();
    for (std::vector<float>& phases : voicePhases) {
        // MoveBins writes four bins at a time and may touch up to three beyond the last one.
        phases.resize(frameSize / 2 + kMargin);
    }
    analysis.pitchTracking = tracksPitch;
    ResetAnalysis();
}

void YPeakShifter::ResetAnalysis()
{
    analysis.PrepareAnalysis(frameSize, overlapFactor, sampleRate);
    // Phases from before no longer fit, so each voice starts again with those of the sound.
    keysUnderWay.reset();
}

void YPeakShifter::ProcessSpectrum(int32_t size, float* newSpectrum)
{
    spectrum = newSpectrum;
    channelCount = 1;
    const bool hasSound = VectorMaxAbs(spectrum, size) > kSilence;
    if (hasSound) {
        analysis.AnalysePeaks(size, spectrum);
        TakePartials(size / 2);
    }
    // Needed in silence too: the dry part is scaled, envelopes move on, and voices lose their
    // place in `keysUnderWay`, so that they start afresh with the next sound.
    AddVoices(size, hasSound);
}

void YPeakShifter::ProcessSpectra(
    int32_t size, float* newSpectrum, YAudioFFTProcessor& other, float* otherSpectrum)
{
    if (VectorMaxAbs(otherSpectrum, size) <= kSilence) { // as on every mono track
        ProcessSpectrum(size, newSpectrum);
        return;
    }
    spectrum = newSpectrum;
    // The cast is not checked, so `other` has to be a YPeakShifter.
    YPeakShifter& sides = static_cast<YPeakShifter&>(other);
    sides.spectrum = otherSpectrum;
    channels[1] = &sides;
    channelCount = 2;
    analysis.AnalysePeaks(size, spectrum, sides.analysis, otherSpectrum);
    TakePartials(size / 2);
    AddVoices(size, true);
}

void YPeakShifter::TakePartials(int32_t newBins)
{
    bins = newBins;
    for (int32_t k = 0; k < bins; k += 4) {
        // Every voice divides by the envelope, so the division is done once here.
        Store(inverseEnvelope + k, 1 / Load<Floats>(analysis.envelope + k));
    }
    // Voices move these copies. The spectrum itself is changed by AddVoices, and a later voice
    // must not pick up an earlier one.
    for (YPeakShifter* const shifter : GetChannels()) {
        shifter->TakeSpectrum(bins);
    }
    const double binsPerHertz = 1 / analysis.binWidth;
    for (int32_t p = 0; p < analysis.peakCount; ++p) {
        const int32_t peak = analysis.peaks[p];
        const YPitchFFTBase& leader = analysis.GetLeader(peak);
        const double middle = leader.frequency[peak] * binsPerHertz;
        // The middle, which decides the target bin, stays within one bin of its peak. The advance
        // of the phase takes the frequency as it was measured.
        partials[p] = {
            .middle = std::clamp(middle, peak - 1.0, peak + 1.0),
            .advance = middle * analysis.phaseStep,
            .leader = &leader == &analysis ? this : channels[1],
        };
    }
    if (std::abs(settings.sharpness) >= 1e-50) {
        Sharpen(settings.sharpness);
    }
}

void YPeakShifter::TakeSpectrum(int32_t count)
{
    for (int32_t k = 0; k < count; k += 4) {
        const Floats low = Load<Floats>(spectrum + 2 * k);
        const Floats high = Load<Floats>(spectrum + 2 * k + 4);
        Store(realParts + k, EvenLanes(low, high));
        Store(imaginaryParts + k, OddLanes(low, high));
    }
}

// Bends the magnitudes below the largest one.
void YPeakShifter::Sharpen(double sharpness)
{
    const float scale = 1 / analysis.maxMagnitude;
    float factors[kBins];
    VectorScaleCopy(factors, analysis.magnitude, bins, scale);
    // With sharpness 1 the exponent is 1: a bin at half the maximum is multiplied by 0.5 and ends
    // at a quarter. With -1 it is -0.5, and the same bin rises to about 0.71. The largest bin
    // keeps its magnitude.
    ippsPowx_32f_A24(factors, static_cast<float>(std::exp2(sharpness) - 1), factors, bins);
    ippsMul_32f_I(factors, analysis.magnitude, bins);
    for (YPeakShifter* const shifter : GetChannels()) {
        ippsMul_32f_I(factors, shifter->realParts, bins);
        ippsMul_32f_I(factors, shifter->imaginaryParts, bins);
    }
}

void YPeakShifter::AddVoices(int32_t size, bool hasSound)
{
    const YDryWet gains(settings.dryWet);
    for (YPeakShifter* const shifter : GetChannels()) {
        VectorScale(shifter->spectrum + 1, size - 1, static_cast<float>(gains.dry));
    }

    // A shift of 12 semitones gives 0.5: each bin then takes its timbre from half its height,
    // which moves the formants up by an octave.
    formantFactor = std::exp2(-settings.formantShift / 12);
    const double correction = GetPitchCorrection();
    // The way from one spectrum to the next in samples, by which ReadLevel moves an envelope on. A
    // size of 2048 with an overlap of 4 and one sample per value gives 512.
    const int32_t hop = samplesPerValue * size / overlapFactor;
    YHarmonyVoices::Keys heardKeys;
    voices.BeginSpectrum();
    for (const int32_t key : voices.GetSoundingKeys()) {
        const double level = voices.HasEnvelopes() ? voices.ReadLevel(key, hop) : 1;
        const float gain = static_cast<float>(level * gains.wet);
        if (hasSound && gain > 0) {
            AddVoice(key, voices.GetRatio(key, channel) * correction, gain);
            heardKeys.set(key);
        }
    }
    // A voice that was not heard this time has no recent phases to go on from.
    keysUnderWay &= heardKeys;
}

// Brings the tracked pitch to where the ratios of the keys expect it.
double YPeakShifter::GetPitchCorrection() const
{
    if (!analysis.pitchTracking || analysis.detectedPitch <= 0) {
        return 1;
    }
    const double nearestNote = std::floor(analysis.detectedNote + 0.5);
    const double notePitch = NoteToFrequency(nearestNote);
    // With `tune` at 1 the whole deviation from the note is taken out, with 0 it stays. For a note
    // at 220 and a detected 224, 0.5 gives 222, and the voice remains off by 224 / 222.
    const double pitch = notePitch + (analysis.detectedPitch - notePitch) * settings.tune;
    return NoteReferenceFrequency / 2 / pitch;
}

void YPeakShifter::AddVoice(int32_t key, double ratio, float level)
{
    // While the sound is this low, a voice does not count as under way, so the next louder
    // spectrum is treated as an attack.
    const bool isQuiet = analysis.maxMagnitude < 1;
    const bool starts = !keysUnderWay[key] && !isQuiet;
    keysUnderWay.set(key, !isQuiet);
    FindMoves(key, ratio);
    if (starts) {
        // An attack keeps its shape only with the phases that it has. If all began at 0, they would add up to
        // a pulse several times as high.
        for (YPeakShifter* const shifter : GetChannels()) {
            // All bins are copied, also those that no partial reaches now, because a partial may
            // land there in the next spectrum. The turns from FindMoves came from old phases and
            // are replaced by 0.
            ippsCopy_32f(shifter->analysis.phase, shifter->voicePhases[key].data(), bins);
            std::fill_n(shifter->turns, moveCount, 0.0);
        }
    }
    if (moveCount == 0) {
        return;
    }
    for (YPeakShifter* const shifter : GetChannels()) {
        ippsSinCos_64f_A53(shifter->turns, shifter->sines, shifter->cosines, moveCount);
    }
    // At 1 or more, FindMoves has already given both channels the turn of the leader.
    if (channelCount > 1 && settings.keepPhase < 1) {
        DrawTogether(settings.keepPhase);
    }

    int32_t first = bins, last = 0;
    for (const Move& move : std::span(moves, static_cast<size_t>(moveCount))) {
        first = std::min(first, move.first + move.shift);
        last = std::max(last, move.last + move.shift);
    }
    // Widened to whole groups of four, as AddToSpectrum works in those: 5 to 13 becomes 4 to 16.
    first &= ~3;
    last = (last + 3) & ~3;
    // MoveBins compares with these magnitudes to find the louder partial, so nothing of the voice
    // before may remain.
    ippsZero_32f(voiceMagnitudes + first, last - first);
    for (YPeakShifter* const shifter : GetChannels()) {
        ippsZero_32f(shifter->voiceRealParts + first, last - first);
        ippsZero_32f(shifter->voiceImaginaryParts + first, last - first);
    }

    // The louder a partial becomes where the timbre has little of it, the more noise comes with it.
    const auto limit = [](Floats gain) { return gain < 4 ? gain : Floats{} + 4; };
    const double keep = settings.keepFormants;
    if (std::abs(keep) < 1e-50 && formantFactor == 1) {
        // The timbre moves along with the partials, so the envelope does not matter.
        MovePartials(key, level, [](int32_t, int32_t) { return Floats{} + 1; });
    } else if (keep == 1 && formantFactor == 1) {
        // A partial that goes from bin 100 to 150 is scaled by envelope[150] / envelope[100], and
        // so gets the level that the timbre has at its new place.
        MovePartials(key, level, [&](int32_t from, int32_t to) {
            return limit(Load<Floats>(analysis.envelope + to) * Load<Floats>(inverseEnvelope + from));
        });
    } else {
        MovePartials(key, level, [&](int32_t from, int32_t to) {
            const double shift = (to - from) * keep;
            Floats wanted;
            for (int32_t i = 0; i < 4; ++i) {
                // Half-kept formants with a factor of 1 read bin 125 for a move from 100 to 150.
                // The upper limit also covers lanes that reach past the last bin.
                wanted[i] = analysis.envelope[std::min(
                    bins - 1, static_cast<int32_t>((from + i + shift) * formantFactor))];
            }
            return limit(wanted * Load<Floats>(inverseEnvelope + from));
        });
    }

    // Only after all moves, since a louder partial may still replace bins of one that was placed
    // earlier.
    for (YPeakShifter* const shifter : GetChannels()) {
        shifter->AddToSpectrum(first, last);
    }
}

// Where the partials go. Their phases go on from what the voice last had there. An unshifted voice returns to
// those of the sound itself, or both would cancel each other out where they are heard together.
void YPeakShifter::FindMoves(int32_t key, double ratio)
{
    const bool isShifted = std::abs(ratio - 1) > 1e-6;
    const bool turnAlike = settings.keepPhase >= 1;
    moveCount = 0;
    for (int32_t p = 0; p < analysis.peakCount; ++p) {
        const Partial& partial = partials[p];
        const int32_t peak = analysis.peaks[p];
        // A high voice moves a partial by a multiple of its way to the next bin.
        const int32_t target = std::max(1, static_cast<int32_t>(peak + (ratio - 1) * partial.middle + 0.5));
        // A peak at 10 with its middle at 10.3 and a ratio of 2 reaches 20.8, which is cut to 20,
        // so the shift is 10.
        const int32_t shift = target - peak;
        // Bins that would land below bin 1 are cut off: with a shift of -30 the first one is 31.
        // At the upper end a partial that does not fit is left out as a whole.
        const int32_t first = std::max(analysis.regionStart[p], 1 - shift);
        const int32_t last = analysis.regionStart[p + 1];
        if (first < last && last + shift <= bins) {
            const double advance = ratio * partial.advance;
            const auto getTurn = [&](const YPeakShifter& shifter) {
                const float before = shifter.voicePhases[key][target];
                // The phase expected now, less the one that the peak has. With 1.0 before, an
                // advance of 0.5 and a present phase of 0.2, the turn is 1.3. All bins of the
                // partial get the same turn and keep their phases relative to each other.
                const double turn = WrapAngle(before + advance) - shifter.analysis.phase[peak];
                // Wrapped before it is scaled, because a whole turn changes nothing but a fraction
                // of one would.
                return isShifted ? turn : WrapAngle(turn) * keptOffset;
            };
            if (channelCount == 1) {
                turns[moveCount] = getTurn(*this);
            } else {
                for (YPeakShifter* const shifter : GetChannels()) {
                    // With the same turn, both channels keep the phase difference that they have
                    // in the sound.
                    shifter->turns[moveCount] = getTurn(turnAlike ? *partial.leader : *shifter);
                }
            }
            // Turns and moves share this index, which falls behind that of the peaks once a
            // partial is left out.
            moves[moveCount++] = {first, last, shift, partial.leader};
        }
    }
}

// Mixes each partial, turned as on its own, with the same one turned like its leader.
void YPeakShifter::DrawTogether(double amount)
{
    for (int32_t m = 0; m < moveCount; ++m) {
        // The leader is one of the channels and differs from itself by 0, so it stays unchanged
        // and the order of the channels does not matter. Two turns a quarter circle apart, mixed
        // by half, give a length of about 0.71, so the partial gets softer there.
        const YPeakShifter& leader = *moves[m].leader;
        for (YPeakShifter* const shifter : GetChannels()) {
            shifter->sines[m] += amount * (leader.sines[m] - shifter->sines[m]);
            shifter->cosines[m] += amount * (leader.cosines[m] - shifter->cosines[m]);
        }
    }
}

// Where two partials meet, each bin goes to the louder one.
template <typename Timbre> void YPeakShifter::MovePartials(int32_t key, float level, Timbre timbre)
{
    if (channelCount > 1) {
        MoveBins<true>(key, level, timbre);
    } else {
        MoveBins<false>(key, level, timbre);
    }
}

template <bool withSides, typename Timbre>
void YPeakShifter::MoveBins(int32_t key, float level, Timbre timbre)
{
    constexpr Whole kLanes = {0, 1, 2, 3};
    for (int32_t m = 0; m < moveCount; ++m) {
        const Move& move = moves[m];
        for (int32_t from = move.first; from < move.last; from += 4) {
            const int32_t to = from + move.shift;
            const Floats gain = timbre(from, to) * level;
            const Floats magnitude = Load<Floats>(analysis.magnitude + from) * gain;
            const Floats magnitudeThere = Load<Floats>(voiceMagnitudes + to);
            // The second condition shuts out lanes past the end of the partial: with 6 bins, the
            // second round uses two lanes. At equal magnitudes the earlier partial stays, and a
            // bin without sound never wins, so its old phase is kept.
            const Whole wins = (magnitude > magnitudeThere) & (kLanes < move.last - from);
            Store(voiceMagnitudes + to, wins ? magnitude : magnitudeThere);
            // Both channels follow the same choice of winners, so a bin belongs to the same
            // partial in each.
            const auto put = [&](YPeakShifter& shifter) {
                const float turn = static_cast<float>(shifter.turns[m]);
                const float sine = static_cast<float>(shifter.sines[m]);
                const float cosine = static_cast<float>(shifter.cosines[m]);
                const Floats real = Load<Floats>(shifter.realParts + from) * gain;
                const Floats imaginary = Load<Floats>(shifter.imaginaryParts + from) * gain;
                const auto store = [&](float* values, Floats value) {
                    Store(values + to, wins ? value : Load<Floats>(values + to));
                };
                // A complex multiplication, which turns the bin by the angle of the move and
                // leaves its magnitude to the gain.
                store(shifter.voiceRealParts, real * cosine - imaginary * sine);
                store(shifter.voiceImaginaryParts, real * sine + imaginary * cosine);
                // FindMoves reads this for the next spectrum. Each bin that was won is stored, not
                // just the peak, as the next peak may lie in a neighbouring bin.
                store(shifter.voicePhases[key].data(), Load<Floats>(shifter.analysis.phase + from) + turn);
            };
            put(*this);
            if constexpr (withSides) {
                put(*channels[1]);
            }
        }
    }
}

void YPeakShifter::AddToSpectrum(int32_t first, int32_t last)
{
    for (int32_t k = first; k < last; k += 4) {
        const Floats real = Load<Floats>(voiceRealParts + k);
        const Floats imaginary = Load<Floats>(voiceImaginaryParts + k);
        // Puts real and imaginary parts back into the alternating order from which TakeSpectrum
        // took them.
        float* const target = spectrum + 2 * k;
        Store(target, Load<Floats>(target) + InterleaveLow(real, imaginary));
        Store(target + 4, Load<Floats>(target + 4) + InterleaveHigh(real, imaginary));
    }
}
