/*
 * Builds one period of a signal in wave and leaves it, scaled, in table, where GetValue
 * interpolates between its points. Compute holds the lock and takes one of two ways: SumHarmonics
 * fills a spectrum and transforms it back, or MixLayers stacks the layers and Reshape bends the
 * result stage by stage. The stages share the buffers copy and spare and the one envelope
 * computer, so none may rely on what an earlier stage left there. UpdateIfPending does the same
 * work on request, for the thread that reads the signal.
 */
#include "dsp/generator/YSignalGenerator.h"

#include "core/Globals.h"
#include "core/StretchInPlace.h"
#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"
#include "values/ValueText.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// A layer of this depth hides what lies below; one below the other depth does not show.
static constexpr double kFullDepth = 0.99999;
static constexpr double kLeastDepth = 0.00001;

// Also serves as a mask, since the period is a power of two: -1 & 8191 is 8191 and 8192 & 8191 is
// 0, so places on both sides wrap around.
static constexpr int32_t kLastPoint = kSignalPeriod - 1;

// Stages whose setting is this close to 0 are skipped. NaN fails the comparison too and counts as
// not set.
static bool IsSet(double setting) { return std::abs(setting) >= 1e-50; }

// The radius in points at a smoothness of 1. PrepareSmoothing reserves for it and Reshape scales
// by it, so both must use the same number.
static constexpr double kLargestSmoothingRadius = 256;

YSignalGenerator::YSignalGenerator()
{
    shapeEnvelope.AddEndPoints(0, 0);
    // Comes before the inner points are inserted, so that the end points alone get the flag.
    for (YEnvelopePoint* point : shapeEnvelope.points) {
        point->flags |= YEnvelopePoint::FixedY;
    }
    shapeEnvelope.minY = -1;
    shapeEnvelope.points.Insert(1, std::make_unique<YEnvelopePoint>(0.25, 1));
    shapeEnvelope.points.Insert(2, std::make_unique<YEnvelopePoint>(0.75, -1));

    operations.transform.AddEndPoints(0, 1);
    operations.amplitudeTransform.minX = operations.amplitudeTransform.minY = -1;
    operations.amplitudeTransform.AddEndPoints(-1, 1);

    // Fills every possible step and not just the first count of them, so that a larger count finds
    // alternating steps there.
    for (int32_t i = 0; i < kMostSteps; ++i) {
        steps.values[i] = GetNewStep(i);
    }
    smoother.SetRadius(1);
    SetDefaults();
}

// Holds the lock while Compute takes it again, so the lock must let the same thread in twice.
void YSignalGenerator::SetDefaults()
{
    const YLockGuard guard(GetLock());
    mode = YSignalGeneratorMode::Normal;
    envelopeDepth = customDepth = smoothness = 0;
    customSampleLoaded = false;
    steps.depth = 0;
    steps.baseLowest = true;

    operations.phase = operations.skew = operations.fullSkew = operations.halve = 0;
    std::ranges::fill(operations.harmonicAmounts, 0);
    std::ranges::fill(operations.harmonicPhases, 0);
    operations.transformEnabled = operations.amplitudeTransformEnabled = false;

    // Replaces the whole part, which leaves the first harmonic alone at full magnitude. The new
    // seed has to follow, as the assignment sets it to 0.
    harmonics = HarmonicsPart();
    harmonics.seed = NextSignalGeneratorSeed();
    Compute();
}

void YSignalGenerator::PrepareSmoothing() { smoother.Reserve(kSignalPeriod, kLargestSmoothingRadius); }

void YSignalGenerator::Compute()
{
    const YLockGuard guard(GetLock());
    if (mode == YSignalGeneratorMode::Harmonics) {
        SumHarmonics();
    } else {
        MixLayers();
        Reshape();
    }
    // The extra point lets GetValue read index + 1 without wrapping: index 8191 takes its
    // neighbour from table[8192].
    table[kSignalPeriod] = table[0];
}

bool YSignalGenerator::UpdateIfPending()
{
    // With nothing requested, a plain load is enough and no atomic write is made.
    if (pending.load(std::memory_order_relaxed) == 0) {
        return false;
    }
    // The requests are cleared before the work begins, so one that arrives during it stays pending
    // for the next call.
    if (pending.exchange(0, std::memory_order_relaxed) & kPendingAnalysis) {
        AnalyseCustomSample();
    }
    Compute();
    return true;
}

double YSignalGenerator::GetValue(double phase) const
{
    // Taking the floor keeps negative phases in order: -0.25 becomes 0.75 and reads place 6144.
    const double turn = phase - std::floor(phase);
    // A phase of -1e-20 becomes exactly 1 when rounded, and an infinite one becomes NaN. Both fail
    // the test and read point 0, where an index of 8192 would reach beyond the table.
    const double place = turn < 1 ? turn * kSignalPeriod : 0; // not so after rounding or for a broken phase
    const auto index = static_cast<int32_t>(place);
    const auto fraction = static_cast<float>(place - index);
    return (1 - fraction) * table[index] + fraction * table[index + 1];
}

void YSignalGenerator::RenderSteps(float* target, double depth) const
{
    int32_t start = 0;
    for (int32_t i = 0; i < steps.count; ++i) {
        // Each end is computed from the whole period, so rounding does not add up: 3 steps end at
        // 2730, 5461 and 8192.
        const int32_t end = (i + 1) * kSignalPeriod / steps.count;
        const int32_t length = end - start;
        const double level = steps.values[i] * depth;
        if (steps.types[i] == 0) {
            std::fill_n(target, length, static_cast<float>(level));
        } else {
            const float* shape = GetStepShape(steps.types[i]);
            const double base = steps.baseLowest ? -1 : 0;
            // The shape is stretched or shrunk to the length of the step by taking the nearest
            // point below. As j stays under length, the index stays under 1024.
            for (int32_t j = 0; j < length; ++j) {
                const float form = shape[j * kStepShapePoints / length];
                // A form of 0 gives the base and 1 gives the level: halfway between a base of -1
                // and a level of 0.5 lies -0.25.
                target[j] = static_cast<float>(form * (level - base) + base);
            }
        }
        target += length;
        start = end;
    }
}

// The step decides where the last point falls. With 1 / 8192 it stops one step short of 1, which
// is the start of the next period; with 1 / 8191 it lands on 1 itself.
void YSignalGenerator::RenderEnvelope(const YEnvelope& envelope, float* target, double step)
{
    computer.Build(envelope);
    computer.ComputeFloat(target, 0, step, kSignalPeriod);
}

static void Mix(float* target, double gain, const float* layer, double layerGain)
{
    MixSSE(target, target, static_cast<float>(gain), layer, static_cast<float>(layerGain), kSignalPeriod);
}

void YSignalGenerator::MixLayers()
{
    // The shared values are read once, since hosts may change them without the lock. Tests and
    // gains below then agree with each other.
    const double position = std::clamp<double>(shapePosition, 0, kLastSignalShape);
    const double drawnDepth = envelopeDepth;
    const double stepsDepth = steps.depth;
    const double sampleDepth = customSampleLoaded ? double{customDepth} : 0;
    shapePosition = position;
    const bool hasSample = sampleDepth >= kLeastDepth;
    if (sampleDepth >= kFullDepth) {
        wave = customWaveform;
        return;
    }

    if (stepsDepth >= kFullDepth) {
        RenderSteps(wave.data(), stepsDepth);
    } else {
        const bool isDrawn = drawnDepth >= kFullDepth;
        if (isDrawn) {
            RenderEnvelope(shapeEnvelope, wave.data(), 1.0 / kSignalPeriod);
        } else {
            // The limit keeps shape + 1 among the shapes. At the very last position the pair is
            // the last two shapes with a fraction of 1.
            const int32_t shape = std::min(static_cast<int32_t>(position), kLastSignalShape - 1);
            const auto fraction = static_cast<float>(position - shape);
            MixSSE(wave.data(), GetSignalShape(static_cast<YSignalShape>(shape)), 1 - fraction,
                GetSignalShape(static_cast<YSignalShape>(shape + 1)), fraction, kSignalPeriod);
            if (drawnDepth >= kLeastDepth) {
                RenderEnvelope(shapeEnvelope, spare.data(), 1.0 / kSignalPeriod);
                Mix(wave.data(), 1 - drawnDepth, spare.data(), drawnDepth);
            }
        }
        if (stepsDepth >= kLeastDepth) {
            // The depth is in the steps already. Only over nothing but a drawn curve does it count once.
            RenderSteps(spare.data(), stepsDepth);
            // At a depth of 0.5 a flat step of 1 is drawn at 0.5 and then adds 0.25 to half of
            // what lies below. Over a drawn curve alone it adds the full 0.5.
            Mix(wave.data(), 1 - stepsDepth, spare.data(), isDrawn && !hasSample ? 1 : stepsDepth);
        }
    }
    if (hasSample) {
        Mix(wave.data(), 1 - sampleDepth, customWaveform.data(), sampleDepth);
    }
}

// Between two points of a period, which goes on beyond its ends.
static float ReadPeriod(const YSignalGenerator::Period& period, double place)
{
    // Many periods further on, cutting the fraction off rounds down as well.
    constexpr int32_t kFurther = 1024 * kSignalPeriod;
    // A place of -0.25 becomes 8388607.75, is cut to 8388607 and gives index -1 with a fraction of
    // 0.75. Cutting -0.25 directly would give index 0 and a negative fraction.
    const auto index = static_cast<int32_t>(place + kFurther) - kFurther;
    const auto fraction = static_cast<float>(place - index);
    return (1 - fraction) * period[index & kLastPoint] + fraction * period[(index + 1) & kLastPoint];
}

// Draws the wave anew, each point from the place in the old one that is told for it.
template <typename Place> void YSignalGenerator::Warp(Place getPlace)
{
    // The old wave must be kept, as later points may read places that are already overwritten. The
    // callers' places may lie in spare, which is not touched here.
    copy = wave;
    for (int32_t i = 0; i < kSignalPeriod; ++i) {
        wave[i] = ReadPeriod(copy, getPlace(i));
    }
}

void YSignalGenerator::Reshape()
{
    // The mask turns an advance into a delay: a phase of -0.25 gives -2048 and then 6144. The
    // rotation moves that many points from the end to the front.
    const auto delay = static_cast<int32_t>(RoundHalfUp(kSignalPeriod * operations.phase)) & kLastPoint;
    std::rotate(wave.begin(), wave.end() - delay, wave.end());

    if (IsSet(operations.skew)) {
        // The cubic through both corners and the middle that has this slope at its ends.
        const double slope = std::pow(3, operations.skew);
        // A skew of 1 gives a slope of 3, and the point at a quarter reads from 0.4375. At that
        // slope the cubic is just level in the middle; a steeper one would run backwards there.
        Warp([&](int32_t i) {
            const double x = static_cast<double>(i) / kLastPoint;
            return kLastPoint * (((2 * slope - 2) * x + 3 - 3 * slope) * x + slope) * x;
        });
    }
    if (IsSet(operations.fullSkew)) {
        const bool fromEnd = operations.fullSkew < 0;
        for (int32_t i = 0; i < kSignalPeriod; ++i) {
            spare[i] = static_cast<float>(fromEnd ? kLastPoint - i : i) / kLastPoint;
        }
        // The exponent runs from 1 to 10. At a full skew of 1 the middle reads from 0.5^10, about
        // 0.001, so the start is drawn out; at -1 it reads from 0.999, which draws out the end.
        const auto exponent = static_cast<float>(std::pow(10, std::abs(operations.fullSkew)));
        ippsPowx_32f_A24(spare.data(), exponent, spare.data(), kSignalPeriod);
        Warp([&](int32_t i) { return kLastPoint * (fromEnd ? 1 - spare[i] : spare[i]); });
    }
    if (IsSet(operations.halve)) {
        Halve();
    }
    if (std::ranges::any_of(operations.harmonicAmounts, IsSet)) {
        AddHarmonics();
    }
    if (operations.transformEnabled) {
        RenderEnvelope(operations.transform, spare.data(), 1.0 / kLastPoint);
        // A value of 1 asks for place 8192, which ReadPeriod wraps to point 0.
        Warp([&](int32_t i) { return kSignalPeriod * spare[i]; });
    }
    if (IsSet(smoothness)) {
        smoother.SetRadius(smoothness * kLargestSmoothingRadius);
        smoother.Convolve(wave.data(), wave.data(), kSignalPeriod);
    }

    // Scales the peak to 1, but with a gain of 10 at most: a peak of 0.01 ends at 0.1, and silence
    // does not divide by zero. The amplitude transform comes after this because its curve expects
    // levels from -1 to 1.
    const double peak = VectorMaxAbs(wave.data(), kSignalPeriod);
    VectorScaleCopy(table, wave.data(), kSignalPeriod, static_cast<float>(1 / std::max(peak, 0.1)));
    if (operations.amplitudeTransformEnabled) {
        computer.Build(operations.amplitudeTransform);
        YEnvelopeComputer::Cursor cursor;
        for (int32_t i = 0; i < kSignalPeriod; ++i) {
            table[i] = static_cast<float>(computer.GetValue(table[i], cursor));
        }
    }
}

// Moves the middle of the period: one half gets longer, the other one shorter.
void YSignalGenerator::Halve()
{
    constexpr int32_t kHalf = kSignalPeriod / 2;
    // Leaves each half at least 2 points: the middle is 8190 at 1 and 2 at -1.
    const int32_t middle = kHalf + static_cast<int32_t>(operations.halve * (kHalf - 2));
    // The second half is set aside first, since a longer first half is stretched over its place.
    std::copy(wave.begin() + kHalf, wave.end(), copy.begin());
    StretchInPlace(wave.data(), kHalf, middle);
    StretchInPlace(copy.data(), kHalf, kSignalPeriod - middle);
    std::copy_n(copy.begin(), kSignalPeriod - middle, wave.begin() + middle);
}

void YSignalGenerator::AddHarmonics()
{
    copy = wave;
    for (int32_t i = 0; i < static_cast<int32_t>(std::size(operations.harmonicAmounts)); ++i) {
        if (!IsSet(operations.harmonicAmounts[i])) {
            continue;
        }
        const double start = operations.harmonicPhases[i] * kSignalPeriod;
        const auto first = static_cast<int32_t>(std::floor(start));
        const double fraction = start - first;
        // Each harmonic steps through the copy by whole points, so the fraction of its start holds
        // for all of them and both gains can be fixed beforehand. A start of 2457.6 gives 0.4 and
        // 0.6 of the amount.
        const auto gain = static_cast<float>(operations.harmonicAmounts[i] * (1 - fraction));
        const auto nextGain = static_cast<float>(operations.harmonicAmounts[i] * fraction);
        for (int32_t j = 0; j < kSignalPeriod; ++j) {
            const int32_t place = first + (i + 2) * j;
            wave[j] += gain * copy[place & kLastPoint] + nextGain * copy[(place + 1) & kLastPoint];
        }
    }
}

void YSignalGenerator::SumHarmonics()
{
    float angles[kMostHarmonics], sines[kMostHarmonics], cosines[kMostHarmonics];
    // Phases count in periods and become radians here. The arrays hold kMostHarmonics, which count
    // must not exceed.
    std::copy_n(harmonics.phases, harmonics.count, angles);
    VectorScale(angles, harmonics.count, static_cast<float>(2 * std::numbers::pi));
    ippsSinCos_32f_A24(angles, sines, cosines, harmonics.count);

    wave.fill(0);
    for (int32_t i = 0; i < harmonics.count; ++i) {
        // Squaring gives finer control of quiet harmonics: a magnitude of 0.5 sounds at 0.25.
        const float level = harmonics.magnitudes[i] * harmonics.magnitudes[i];
        // Real and imaginary parts alternate, and the first harmonic starts at index 2. With the
        // usual sign of the inverse transform, sine and negative cosine yield sin(x + phase), so a
        // phase of 0 starts at 0 and rises.
        wave[2 * i + 2] = level * sines[i];
        wave[2 * i + 3] = -level * cosines[i];
    }
    transform.Prepare(kSignalPeriod);
    transform.InverseScaled(wave.data());

    // Here the gain has no upper limit. Only a practically silent sum is left as it is, to avoid
    // dividing by zero.
    const double peak = VectorMaxAbs(wave.data(), kSignalPeriod);
    VectorScaleCopy(table, wave.data(), kSignalPeriod, peak > 1e-10 ? static_cast<float>(1 / peak) : 1.0f);
}
