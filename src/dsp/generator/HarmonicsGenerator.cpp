/*
 * Derives harmonics from a waveform or a loaded sample and mixes in invented ones. The analysis
 * copies what it needs under the lock, cuts out a period without it, then locks again and drops
 * the result if a load came in between. Otherwise the harmonics are read from the period, blended
 * with random ones and shaped by the finishing steps. Both random stages draw from one seeded
 * sequence, so the order and number of draws are part of what a seed means.
 */
#include "dsp/generator/YSignalGenerator.h"

#include "core/RandomDraws.h"
#include "core/StretchInPlace.h"
#include "core/text/Translation.h"
#include "dsp/VectorRoutines.h"
#include "dsp/spectra/YPitchDetectorFFT.h"
#include "ipp/ipp.h"
#include "values/ValueText.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// Harmonics out of samples, and invented ones.

static constexpr double kNothing = 1e-50;

// Sample files may hold anything, but what is beyond any level would spread over the whole period.
static float KeepUsable(float sample) { return std::abs(sample) < 1e6f ? sample : 0; }

// Reduces the first channel to a single period, scaled to a peak of 1. An empty sample throws
// before anything has changed. No lock is taken here, because SetCustomSample packs the waveform
// first and then locks by itself.
void YSignalGenerator::LoadCustomSample(const YSampleBuffer& sample)
{
    const int64_t length = sample.GetLength();
    if (length < 1) {
        throw TranslatedError(YErrorKind::General, "Specified sample is empty");
    }
    const float* samples = sample.GetChannel(0);
    Period waveform;
    // Picks points without interpolating: a sample of twice the period's length gives every second
    // value, one of half the length gives each value twice. The 64-bit length keeps the product
    // from overflowing, and the index stays below the length.
    for (int32_t i = 0; i < kSignalPeriod; ++i) {
        waveform[i] = KeepUsable(samples[i * length / kSignalPeriod]);
    }
    const float peak = VectorMaxAbs(waveform.data(), kSignalPeriod);
    // A nearly silent sample stays as it is, since scaling would divide by almost nothing.
    if (peak > 1e-8f) {
        VectorScale(waveform.data(), kSignalPeriod, 1 / peak);
    }
    SetCustomSample(waveform);
}

// The waveform must hold kSignalPeriod values. One lock spans both steps, so nobody else who takes
// it meets new harmonics before Compute has run.
void YSignalGenerator::SetFromWaveform(const float* waveform)
{
    const YLockGuard guard(GetLock());
    ReadHarmonics(waveform);
    Compute();
}

// Stretches the values over the range from 0 to 1.
static void NormalizeRange(float* values, int32_t count)
{
    float lowest, highest;
    MinMaxSSE(values, count, &lowest, &highest);
    // Values that are all alike are left unchanged, as there is no range to divide by. Otherwise
    // 2, 3 and 6 become 0, 0.25 and 1.
    if (highest - lowest >= 1e-20f) {
        AddConstantSSE(values, count, -lowest);
        VectorScale(values, count, 1 / (highest - lowest));
    }
}

// Both callers hold the lock, which this needs because it uses the member wave as work space and
// overwrites the harmonics. The transform runs in place, so the input is copied first.
void YSignalGenerator::ReadHarmonics(const float* waveform)
{
    std::copy_n(waveform, kSignalPeriod, wave.begin());
    transform.Prepare(kSignalPeriod);
    transform.Forward(wave.data());
    AddConstantSSE(wave.data(), kSignalPeriod, 1e-15f);

    // Levels are squared when harmonics are summed, and their phases are those of sines.
    const auto* spectrum = reinterpret_cast<const Ipp32fc*>(&wave[2]);
    float angles[kMostHarmonics], magnitudes[kMostHarmonics];
    ippsPhase_32fc(spectrum, angles, kMostHarmonics);
    ippsMagnitude_32fc(spectrum, magnitudes, kMostHarmonics);
    // The root undoes the later squaring: a harmonic with a quarter of the strongest magnitude
    // gets half its level. Normalizing comes after it and also shifts, so the weakest harmonic
    // ends at exactly 0 and the strongest at 1.
    ippsSqrt_32f_I(magnitudes, kMostHarmonics);
    NormalizeRange(magnitudes, kMostHarmonics);
    std::ranges::copy(magnitudes, harmonics.magnitudes);
    for (int32_t i = 0; i < kMostHarmonics; ++i) {
        // The transform's angles belong to cosines, and a cosine is a sine a quarter turn ahead.
        // An angle of -pi/2 thus gives 0, a plain sine, while -pi gives -0.25, which the next line
        // wraps to 0.75.
        const double turn = angles[i] / (2 * std::numbers::pi) + 0.25;
        const double phase = turn - std::floor(turn);
        // The angle of a harmonic that is hardly there is mere rounding noise, so it is replaced
        // by 0. A phase just below 1 is the same place as 0 and becomes 0 too.
        const bool isAudible = magnitudes[i] > 0.001f;
        harmonics.phases[i] = isAudible && phase < 0.99999 ? static_cast<float>(phase) : 0;
    }
    // Reading harmonics also switches the generator over to them, whichever mode it was in.
    mode = YSignalGeneratorMode::Harmonics;
}

static double DetectPitch(const float* samples, int32_t count, double sampleRate)
{
    // Each call gets its own detector, so nothing of an earlier sample influences the pitch. The
    // settings have to be made before the samples are processed.
    const auto detector = std::make_unique<YPitchDetectorFFT>();
    detector->thinsOut = false;
    detector->SetSampleRate(sampleRate);
    detector->minFrequency = 20;
    detector->Process(samples, count);
    return detector->GetPitch();
}

// The first place where the signal rises through zero, or the limit.
static int32_t FindRise(const float* samples, int32_t start, int32_t limit)
{
    // The start must be at least 1, because the sample before it is read. A rise needs a value
    // below zero first: -0.2 followed by 0 counts, 0 followed by 0.3 doesn't.
    for (int32_t i = start; i < limit; ++i) {
        if (samples[i - 1] < 0 && samples[i] >= 0) {
            return i;
        }
    }
    return limit;
}

// Cuts the period out that lies at a place of the sample, from 0 to 1, and tells how it went. What it can't
// find leaves the period empty.
static YString FindPeriod(const YSampleBuffer* sample, double place, YSampleBuffer& found)
{
    // A missing sample counts as one of length 0 and takes the same way out as a short one.
    const int32_t length = sample ? sample->GetLength() : 0;
    if (length < kSignalPeriod) {
        return TranslateText("Sample not loaded or too short.");
    }
    const auto position = static_cast<int32_t>(length * place);
    // Leaves at least two times kSignalPeriod behind the offset where the sample is long enough,
    // one to look for the start and one for the period itself. With ten times kSignalPeriod, place
    // 1 is moved back to eight times. Shorter samples are read from their beginning.
    const int32_t offset = std::max(0, std::min(position, length - 2 * kSignalPeriod));
    const float* samples = sample->GetChannel(0) + offset;
    const int32_t count = length - offset;

    const double sampleRate = sample->GetSampleRate();
    // One second is enough for the pitch. The bounds can't cross, since the length check and the
    // offset leave count at kSignalPeriod or more.
    const double second = std::clamp(RoundHalfUp(sampleRate), double{kSignalPeriod}, double(count));
    const double pitch = DetectPitch(samples, static_cast<int32_t>(second), sampleRate);
    // Without a rise the start is kSignalPeriod, and the cut simply begins there. Only if count is
    // just as large is nothing left to cut, which the next check rejects, so that limit below is
    // at least 1.
    const int32_t start = FindRise(samples, 1, std::min(count, kSignalPeriod));
    if (pitch <= 10 || start == count) {
        return TranslateText("Unable to detect sample pitch.");
    }
    // At 44100 Hz a pitch of 441 Hz gives 100 samples. The search for the next rise then begins at
    // 98, which passes over earlier rises caused by overtones and still allows for a slightly high
    // pitch estimate.
    const auto expected = static_cast<int32_t>(std::min(sampleRate / pitch, double{kSignalPeriod}));
    const int32_t limit = std::min(count - start, kSignalPeriod);
    const int32_t next = FindRise(samples + start, std::max(1, expected - 2), limit);
    const int32_t period = std::min(next + 1, limit); // with the first point of the next one

    // Up to here the result is untouched, and its length of 0 is how the caller recognizes a
    // failure. The buffer has its full length from the start, as the period, never longer than
    // kSignalPeriod, is stretched in place.
    found.Setup(1, sampleRate, kSignalPeriod);
    float* points = found.GetChannel(0);
    std::transform(samples + start, samples + start + period, points, KeepUsable);
    StretchInPlace(points, period, kSignalPeriod);
    return FormatText(
        TranslateText("Sample analyzed successfully.\nDetected pitch {0} Hz, length of a period {1} samples"),
        pitch, period);
}

namespace {

// A seed gives the same harmonics at any time.
class SeededRandom {
public:
    explicit SeededRandom(uint64_t seed)
        : random(seed * (seed + 1) * 0xABCDEF12)
    {
    }

    // The factor 2^-64 brings a 64-bit draw into the range from 0 to 1; 2^63 gives 0.5.
    double Next() { return static_cast<double>(random.Next()) * 0x1p-64; }

private:
    YRandom<uint64_t> random;
};

// How well a harmonic goes with the fundamental, by the interval between them.
double GetConsonance(int32_t harmonic)
{
    // One weight for each semitone within an octave, so harmonics 1, 2, 4 and so on all get 1.0.
    static constexpr double kWeights[12] = {1.0, 0.1, 0.6, 0.3, 0.3, 0.5, 0.15, 0.8, 0.15, 0.4, 0.45, 0.2};
    // Harmonic 3 lies 19.02 semitones up, which is 7 within the octave: 0.8 less a detuning of
    // 0.002. Harmonic 7 lies at 33.69, and 0.45 less 0.39 leaves about 0.06. Halfway between two
    // semitones the detuning is 1 and nothing remains.
    const double semitones = 12 * std::log2(harmonic);
    const double nearest = RoundHalfUp(semitones);
    const double detuning = 2 * (semitones - nearest);
    return std::max(0.0, kWeights[static_cast<int32_t>(nearest) % 12] - detuning * detuning);
}

// At 0 every harmonic gets 1. Up to 0.5 the result moves in a straight line to the consonance, or
// for negative values to its opposite; from there an exponent rising from 1 to 5 sharpens the
// choice. Both branches meet at 0.5. A consonance of 0.8 gives 0.9 at 0.25, 0.8 at 0.5 and 0.33 at
// 1.
double GetPreference(double consonance, double harmonicity)
{
    const double strength = std::abs(harmonicity);
    if (strength >= 0.5) {
        return std::pow(harmonicity > 0 ? consonance : 1 - consonance, 8 * strength - 3);
    }
    return harmonicity >= 0 ? 1 - 2 * strength * (1 - consonance) : 1 - 2 * strength * consonance;
}

// Mixes invented harmonics into those that are there.
void InventHarmonics(YSignalGenerator::HarmonicsPart& harmonics, double share, SeededRandom& random)
{
    // Widens the range that levels are drawn from before they are clamped. Fullness 1 gives 0 to
    // 1, an even spread. Fullness 0 gives -1000 to 201, so about five of six harmonics fall silent
    // and nearly all others have full level.
    const double scarcity = std::pow(1 - harmonics.fullness, 10);
    const double lowest = -1000 * scarcity;
    const double highest = 1 + 200 * scarcity;
    const double steepness = 10 * harmonics.slope * harmonics.slope;
    const auto mix = [&](YSharedValue<float>& value, double invented) {
        value = static_cast<float>(value * (1 - share) + invented * share);
    };

    // The fundamental is exempt from preference, fullness and slope, so its own minimum is all
    // that bounds the invented part of its level.
    mix(harmonics.magnitudes[0], std::lerp(harmonics.fundamentalMinimum, 1, random.Next()));
    mix(harmonics.phases[0], 0);
    // Two draws for each harmonic, first the phase, then the level. Changing their order or
    // skipping one would give stored seeds other harmonics.
    for (int32_t i = 1; i < YSignalGenerator::kMostHarmonics; ++i) {
        mix(harmonics.phases[i], random.Next());
        const double preference = GetPreference(GetConsonance(i + 1), harmonics.harmonicity);
        const double level = std::clamp(std::lerp(lowest, highest, random.Next()), 0.0, 1.0);
        const double place = static_cast<double>(i) / YSignalGenerator::kMostHarmonics;
        // With slope 0 the exponent is 0 and all harmonics weigh the same. At 1 or -1 it is 10,
        // which leaves the middle harmonic about 0.001 and favours the upper or the lower end.
        const double slope = std::pow(harmonics.slope >= 0 ? place : 1 - place, steepness);
        mix(harmonics.magnitudes[i], preference * level * slope);
    }
}

// Adds each harmonic to its octaves, weaker from one to the next. From the top down, so that nothing added
// is passed on.
void AddOctaves(float* magnitudes, double amount)
{
    constexpr int32_t kMost = YSignalGenerator::kMostHarmonics;
    // Harmonics above the middle have no octave within the range. With an amount of 0.5, a
    // fundamental of 1 adds 0.5 to harmonic 2, 0.25 to 4 and 0.125 to 8.
    for (int32_t harmonic = kMost / 2; harmonic > 0; --harmonic) {
        double level = magnitudes[harmonic - 1];
        for (int32_t octave = 2 * harmonic; octave <= kMost && level >= 1e-5; octave *= 2) {
            level *= amount;
            magnitudes[octave - 1] += static_cast<float>(level);
        }
    }
}

// Works on a plain copy, which the vector routines can take, and writes the result back once at
// the end. Levels are brought to a peak of 1 first, because the thresholds and curves after it are
// meant for 0 to 1.
void FinishHarmonics(YSignalGenerator::HarmonicsPart& harmonics, SeededRandom& random)
{
    constexpr double kLeast = 1e-5;
    constexpr int32_t kMost = YSignalGenerator::kMostHarmonics;
    float magnitudes[kMost];
    std::ranges::copy(harmonics.magnitudes, magnitudes);
    const float largest = VectorMaxAbs(magnitudes, kMost);
    if (largest > 1e-10f) {
        VectorScale(magnitudes, kMost, 1 / largest);
    }
    if (std::abs(harmonics.sharpen) >= kNothing) {
        // The exponent runs from 1/4 to 4. At sharpen 1 a level of 0.5 drops to 0.06, at -1 it
        // rises to 0.84; 0 and 1 stay where they are.
        const auto exponent = static_cast<float>(std::pow(4, harmonics.sharpen));
        ippsPowx_32f_A24(magnitudes, exponent, magnitudes, kMost);
    }
    if (harmonics.noise > kLeast) {
        // Starts behind the fundamental, which gets no noise.
        for (int32_t i = 1; i < kMost; ++i) {
            const double level = magnitudes[i] + harmonics.noise * (2 * random.Next() - 1);
            magnitudes[i] = static_cast<float>(std::clamp(level, 0.0, 1.0));
        }
    }
    if (harmonics.clean > kLeast) {
        const auto threshold = static_cast<float>(harmonics.clean);
        // Levels from 0.9 of the threshold up to it fade instead of being cut off. With a
        // threshold of 0.5, 0.45 becomes 0, 0.475 becomes 0.25, and 0.5 is kept.
        const float silence = 0.9f * threshold;
        for (float& level : magnitudes) {
            if (level < threshold) {
                level = std::max(0.0f, level - silence) * threshold / (threshold - silence);
            }
        }
    }
    if (harmonics.compress > kLeast) {
        // Two straight lines by way of this bend.
        const auto bend = static_cast<float>(0.5 - 0.499 * harmonics.compress);
        // At compress 0.5 the bend is about 0.25, and a level of 0.25 is lifted to 0.75, while 0
        // and 1 stay fixed. The bend goes down to 0.001 but not to 0, which keeps the division
        // valid.
        const float raised = 1 - bend;
        for (float& level : magnitudes) {
            level = level < bend ? level * raised / bend : raised + (level - bend) * bend / raised;
        }
    }
    if (harmonics.harmonize > kLeast) {
        AddOctaves(magnitudes, harmonics.harmonize);
    }
    // Added octaves can lift a level above 1.
    VectorClamp(magnitudes, kMost, 0, 1);
    std::ranges::copy(magnitudes, harmonics.magnitudes);
}

} // namespace

void YSignalGenerator::AnalyseCustomSample()
{
    // Shares ownership, so the sample stays alive while the lock is released, even if a load lets
    // go of it.
    std::shared_ptr<const YSampleBuffer> sample;
    uint32_t loadCount;
    {
        const YLockGuard guard(GetLock());
        sample = analysedSample;
        loadCount = harmonicsLoadCount;
    }
    // Takes longer than a block may, so that the audio thread must not have to wait for it.
    YSampleBuffer period;
    const YString message = FindPeriod(sample.get(), harmonics.samplePosition, period);

    const YLockGuard guard(GetLock());
    // Comparing the sample alone would not do: loading settings with the same file path keeps the
    // sample but raises the count.
    if (analysedSample != sample || harmonicsLoadCount != loadCount) {
        return; // whoever has replaced it meanwhile has brought its harmonics
    }
    // Without a usable period, all harmonics are invented.
    double inventedShare = 1;
    if (period.GetLength() > 0) {
        // The previous period ends up in the local buffer. That was declared before the guard, so
        // it is freed after the lock is released.
        analysedPeriod.Swap(period);
        ReadHarmonics(analysedPeriod.GetChannel(0));
        inventedShare = 1 - harmonics.sampleRatio;
    }
    analysisMessage = message;
    SeededRandom random(harmonics.seed);
    if (std::abs(inventedShare) >= kNothing) {
        InventHarmonics(harmonics, inventedShare, random);
    }
    FinishHarmonics(harmonics, random);
}

void YSignalGenerator::RandomizeHarmonicsGenerator(double amount)
{
    const YLockGuard guard(GetLock());
    YSharedValue<double>* const amounts[] = {&harmonics.noise, &harmonics.clean, &harmonics.compress,
        &harmonics.harmonize, &harmonics.sampleRatio};
    // Below 1 the present settings are only nudged within their ranges and the seed stays, so the
    // same draws underlie the invented harmonics. From 1 on everything here is drawn anew, with a
    // new seed.
    if (amount < 1) {
        const auto move = [&](YSharedValue<double>& setting, double lowest) {
            setting = std::clamp(setting + amount * ((DrawBits() & 0x7FFF) - 16383) / 16384, lowest, 1.0);
        };
        move(harmonics.harmonicity, -1);
        move(harmonics.slope, -1);
        move(harmonics.fullness, 0);
        move(harmonics.fundamentalMinimum, 0);
        move(harmonics.sharpen, -1);
        for (YSharedValue<double>* setting : amounts) {
            move(*setting, 0);
        }
        return;
    }

    // The first draw decides whether a setting is used at all, the second how much.
    const auto drawOrLeaveOut = [] { return DrawPosition() <= 0.5 ? DrawPosition() : 0; };
    // The root favours high values: a draw of 0.25 already gives 0, so consonant harmonics come up
    // more often. The square for the slope does the opposite, with 0.5 giving -0.5, which favours
    // low harmonics.
    harmonics.harmonicity = 2 * std::sqrt(DrawPosition()) - 1;
    const double slope = DrawPosition();
    harmonics.slope = 2 * slope * slope - 1;
    harmonics.fullness = DrawPosition();
    harmonics.fundamentalMinimum = std::sqrt(DrawPosition());
    harmonics.seed = NextSignalGeneratorSeed();
    harmonics.sharpen = 2 * drawOrLeaveOut() - 1;
    for (YSharedValue<double>* setting : amounts) {
        *setting = drawOrLeaveOut();
    }
}
