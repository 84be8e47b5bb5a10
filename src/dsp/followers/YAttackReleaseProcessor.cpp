/*
 * Follows the level of a signal given as squared samples. Process first has DetectLevel average
 * the power or hold its peaks, takes the root, and then moves the envelope towards each level with
 * Rise or Fall. After each 16 samples UpdateReleaseTime derives a new release coefficient from the
 * envelope, unless the release time is manual. Setup computes the coefficients that the channels
 * share, and ResetState then brings each channel in line with them, so the order matters.
 */
#include "dsp/followers/YAttackReleaseProcessor.h"

#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"

#include <cmath>

namespace YDynamicsProcessorFollower {

namespace {

// No setting that the user can reach is longer.
constexpr double kLongestAverage = 0.1;

// Adaptive release times change at every 16th sample.
constexpr int32_t kUpdateInterval = 16;

bool IsDrawn(YAttackReleaseMode mode)
{
    return mode == YAttackReleaseMode::Custom || mode == YAttackReleaseMode::CustomLogarithmic;
}

// How much of a value is left after one sample when it decays over so many.
double DecayOver(double samples) { return samples > 1e-50 ? std::exp(-1 / samples) : 0; }

double Square(double value) { return value * value; }

// The envelope after one sample: it keeps a part of its distance to the level, measured on different scales.
double KeepLinear(double envelope, double level, double kept) { return (envelope - level) * kept + level; }
// Needs both values above 0. Halfway (`kept` 0.5) from 1 down to 0.01 this gives 0.1, the square
// root scale 0.30, the linear one 0.51 and the squared one 0.71.
double KeepLogarithmic(double envelope, double level, double kept)
{
    return level * std::exp(std::log(envelope / level) * kept);
}
double KeepSquareRoot(double envelope, double level, double kept)
{
    return Square(KeepLinear(std::sqrt(envelope), std::sqrt(level), kept));
}
double KeepSquared(double envelope, double level, double kept)
{
    return std::sqrt(KeepLinear(Square(envelope), Square(level), kept));
}

// What is kept when the speed depends on the distance.
double KeptAt(double speed, double coefficient) { return 1 - std::min(1.0, speed * (1 - coefficient)); }

} // namespace

void YAttackReleaseProcessor::Setup(const YAttackReleaseSettings& newSettings)
{
    settings = newSettings;
    const double rate = settings.sampleRate;
    // The cap keeps the window within the memory that ResetState reserves.
    averagingLength = std::min<double>(settings.rmsLength, kLongestAverage) * rate;
    averagingCoefficient = DecayOver(averagingLength);
    peakHoldCoefficient = DecayOver(settings.peakHold * rate);
    // An attack of 0.001 s at 44100 Hz is 44.1 samples and keeps 0.978 of the distance per sample,
    // so 37% is left after that time. A time of 0 keeps nothing and the envelope jumps.
    attackCoefficient = DecayOver(settings.attack * rate);
    releaseCoefficient = DecayOver(settings.release * rate);
    // Curves are built just for the modes that read them, so a switch to a drawn mode needs
    // another Setup.
    if (IsDrawn(settings.attackMode)) {
        attackCurve.Build(attackShape);
    }
    if (IsDrawn(settings.releaseMode)) {
        releaseCurve.Build(releaseShape);
    }
}

void YAttackReleaseProcessor::ResetState(YAttackReleaseChannel& channel) const
{
    channel.samplesSinceUpdate = 0;
    // Settings may move while sound comes in: the average goes on from the level and needs no new memory.
    channel.average.Reserve(kLongestAverage * settings.sampleRate);
    // An unchanged length leaves the window and its contents alone.
    if (settings.trueRMS && channel.averagingLength != averagingLength) {
        channel.averagingLength = averagingLength;
        channel.average.SetLength(averagingLength, channel.level);
    }
    // UpdateReleaseTime does nothing in manual mode, so the coefficient has to be set here. In the
    // other modes the old one stays until the next update.
    if (settings.releaseTimeMode == YReleaseTimeMode::Manual) {
        channel.releaseCoefficient = releaseCoefficient;
    }
}

void YAttackReleaseProcessor::Process(YAttackReleaseChannel& channel, float* samples, int32_t count) const
{
    DetectLevel(channel, samples, count);
    ippsSqrt_32f_I(samples, count);
    // In silence, level and envelope could both reach 0, and KeepLogarithmic would divide by it.
    ippsAddC_32f_I(kDenormalGuard, samples, count);
    channel.envelope += kDenormalGuard;

    channel.blockMaximum = 0;
    while (count > 0) {
        // Cuts the block where updates are due, so that their spacing does not depend on the block
        // size. With 10 samples since the last update, a block of 40 is split into 6, 16, 16 and
        // 2.
        const int32_t run = std::min(count, kUpdateInterval - channel.samplesSinceUpdate);
        for (int32_t i = 0; i < run; ++i) {
            const double level = samples[i];
            channel.envelope = level > channel.envelope ? Rise(channel, level) : Fall(channel, level);
            channel.blockMaximum = std::max(channel.blockMaximum, channel.envelope);
            samples[i] = static_cast<float>(channel.envelope);
        }
        samples += run;
        count -= run;
        channel.samplesSinceUpdate += run;
        if (channel.samplesSinceUpdate == kUpdateInterval) {
            channel.samplesSinceUpdate = 0;
            UpdateReleaseTime(channel);
        }
    }
}

void YAttackReleaseProcessor::DetectLevel(YAttackReleaseChannel& channel, float* samples, int32_t count) const
{
    double level = channel.level;
    if (!Averages()) {
        for (int32_t i = 0; i < count; ++i) {
            // A peak hold of 0 makes the coefficient 0, and the level is then the sample itself.
            level = std::max<double>(samples[i], peakHoldCoefficient * level);
            samples[i] = static_cast<float>(level);
        }
    } else if (settings.trueRMS) {
        for (int32_t i = 0; i < count; ++i) {
            // Goes in one by one because each sample needs the mean at its own time.
            channel.average.Add(samples + i, 1);
            level = std::max(channel.average.GetMean(), peakHoldCoefficient * level);
            samples[i] = static_cast<float>(level);
        }
    } else {
        // With this factor a steady input settles at its own power: (1 - c) * p + c * p = p.
        VectorScale(samples, count, static_cast<float>(1 - averagingCoefficient));
        for (int32_t i = 0; i < count; ++i) {
            // The second term wins only if the peak hold is longer than the average, as the first
            // is at least `averagingCoefficient * level`.
            level = std::max(samples[i] + averagingCoefficient * level, peakHoldCoefficient * level);
            samples[i] = static_cast<float>(level);
        }
    }
    channel.level = level;
}

double YAttackReleaseProcessor::Rise(YAttackReleaseChannel& channel, double level) const
{
    const double envelope = channel.envelope;
    const double distance = level - envelope;
    const double kept = attackCoefficient;
    const auto drawnSpeed = [&] {
        // The small addition keeps the speed above 0, where the envelope would stand still.
        return Square(attackCurve.GetValue(distance, channel.attackCursor)) + 1e-10;
    };
    // On the way up the logarithmic scale is the slowest and the squared one the fastest; in Fall
    // the order is reversed.
    switch (settings.attackMode) {
    case YAttackReleaseMode::Slowest: return KeepLogarithmic(envelope, level, kept);
    case YAttackReleaseMode::Slow: return KeepSquareRoot(envelope, level, kept);
    // A speed above 1 shortens the attack: at a distance of 0.6 it is 1.5, and a `kept` of 0.99
    // becomes 0.985. KeptAt stops at 0, so the envelope cannot overshoot the level.
    case YAttackReleaseMode::Medium: return KeepLogarithmic(envelope, level, KeptAt(distance + 0.9, kept));
    case YAttackReleaseMode::Fast: return KeepLinear(envelope, level, kept);
    case YAttackReleaseMode::Fastest: return KeepSquared(envelope, level, kept);
    case YAttackReleaseMode::Extreme:
        return KeepLogarithmic(envelope, level, KeptAt(4 * distance + 0.9, kept));
    case YAttackReleaseMode::Custom: return KeepLinear(envelope, level, KeptAt(drawnSpeed(), kept));
    case YAttackReleaseMode::CustomLogarithmic:
        return KeepLogarithmic(envelope, level, KeptAt(drawnSpeed(), kept));
    }
    return level;
}

double YAttackReleaseProcessor::Fall(YAttackReleaseChannel& channel, double level) const
{
    const double envelope = channel.envelope;
    const double distance = envelope - level;
    const double kept = channel.releaseCoefficient;
    const auto drawnSpeed = [&] {
        return Square(releaseCurve.GetValue(distance, channel.releaseCursor)) + 1e-10;
    };
    switch (settings.releaseMode) {
    case YAttackReleaseMode::Slowest: return KeepSquared(envelope, level, kept);
    case YAttackReleaseMode::Slow: return KeepLinear(envelope, level, kept);
    case YAttackReleaseMode::Medium: return KeepSquareRoot(envelope, level, kept);
    case YAttackReleaseMode::Fast: return KeepLogarithmic(envelope, level, kept);
    case YAttackReleaseMode::Fastest: return KeepLogarithmic(envelope, level, KeptAt(distance + 0.9, kept));
    case YAttackReleaseMode::Extreme:
        // The speed stays at 0.81 up to a distance of about 0.095 and then grows quickly, to 3.06
        // at 0.5.
        return KeepLogarithmic(envelope, level, KeptAt(Square(std::max(0.9, 2.1 * distance + 0.7)), kept));
    case YAttackReleaseMode::Custom: return KeepLinear(envelope, level, KeptAt(drawnSpeed(), kept));
    case YAttackReleaseMode::CustomLogarithmic:
        return KeepLogarithmic(envelope, level, KeptAt(drawnSpeed(), kept));
    }
    return level;
}

void YAttackReleaseProcessor::UpdateReleaseTime(YAttackReleaseChannel& channel) const
{
    // All times are in samples.
    const double shortest = std::max<double>(settings.attack, 0.001) * settings.sampleRate;
    const double longest = settings.release * settings.sampleRate;
    const double least = 0.0001 * settings.sampleRate;
    const double above = channel.envelope - settings.threshold;
    const double range = std::max(1 - settings.threshold, 1e-6); // from the threshold to full level

    const auto adapt = [&](double step) {
        double& time = channel.adaptiveReleaseTime;
        // The shortest time wins if the release is set below the attack, a case in which
        // std::clamp would be undefined.
        return time = std::max(shortest, std::min(longest, time + step));
    };
    const auto blend = [&](double quiet, double loud) {
        // With a threshold of 0.3, an envelope of 0.65 lies halfway between the two times.
        // Envelopes above 1 go past `loud`, which in the Opto mode could make the time negative
        // without the lower bound.
        return std::max(quiet + (loud - quiet) / range * std::clamp(above, 0.0, 1.0), least);
    };

    double time = 0;
    switch (settings.releaseTimeMode) {
    case YReleaseTimeMode::Manual: return;
    // The time drifts by `above * autoReleaseSpeed` per sample, and shrinks while the envelope is
    // below the threshold.
    case YReleaseTimeMode::Automatic: time = adapt(above * 16 * settings.autoReleaseSpeed); break;
    case YReleaseTimeMode::AutomaticFast:
        time = adapt((above > 0 ? 16 : -16) * settings.autoReleaseSpeed);
        break;
    case YReleaseTimeMode::Linear1:
        // The root lengthens the release early: halfway to full level it has covered 71% of the
        // range, where Linear2 has covered 50%.
        time = shortest + (longest - shortest) * std::sqrt(std::max(above, 0.0) / range);
        break;
    case YReleaseTimeMode::Linear2: time = blend(shortest, longest); break;
    case YReleaseTimeMode::Opto: time = blend(longest, shortest); break;
    }
    channel.releaseCoefficient = DecayOver(time);
}

} // namespace YDynamicsProcessorFollower
