/*
 * Computes a random curve directly from the song position, without a stored sequence, so the same
 * place gives the same value at the same settings. Process scales the position to steps, GetPoint
 * hashes the numbers of four neighbouring steps, and a cubic or straight line joins the middle
 * two. GetSongPosition counts on its own when the host gives no position.
 */
#include "adapter/modulators/YLFORandomizer.h"

#include "adapter/StoredSettings.h"
#include "plugin/parameters/ParameterTexts.h"

#include <cmath>

YLFORandomizer::YLFORandomizer()
{
    AddParameter(shaping.lfoModulation, 10, "Randomizer - LFO modulation", 0, 1, 0, PercentsParameterText);
    AddParameter(speed, 10, "Randomizer - Speed", -10, 10, 0, PercentsParameterText);
    AddParameter(smoothness, 10, "Randomizer - Smoothness", 0, 1, 1, PercentsParameterText);
    AddParameter(shaping.phaseShift, 10, "Randomizer - Phase", 0, 1, 0.75, DegreesParameterText);
    AddParameter(shaping.intervalSize, 10, "Randomizer - Interval size", 0, 2, 0.5, DegreesParameterText);
}

void YLFORandomizer::Store(const YStoreContext& context)
{
    shaping.Store(context);
    StoreSetting(context, "Speed", speed);
    StoreSetting(context, "Smoothness", smoothness, 1);
}

void YLFORandomizer::InitProcessing(double newSampleRate)
{
    sampleRate = newSampleRate;
    position = 0;
}

// The random point at the start of a step, 0 to 1.
static double GetPoint(uint64_t step)
{
    // Unsigned multiplication wraps, so any step is valid; step 0 always gives 0.
    uint64_t bits = step * 0x7f902c850237d73d;
    bits = ((bits >> 18 ^ bits) >> 19 ^ bits) & 0xFFFF;
    return static_cast<double>(bits) / 0xFFFF;
}

double YLFORandomizer::Process(const YModulatorBlock& block, const YSignalGenerator& signal)
{
    constexpr double kHighestSpeed = 32;
    constexpr double kMostSteps = 0x1p63;

    const double factor = std::exp2(std::clamp(speed.GetFloat(), -kHighestSpeed, kHighestSpeed));
    // The limit keeps the conversion to an integer defined and leaves room for `step + 3`.
    const double time = std::min(GetSongPosition(block) * factor, kMostSteps);
    const uint64_t step = static_cast<uint64_t>(time);
    const double x = time - static_cast<double>(step);

    const double p0 = GetPoint(step);
    const double p1 = GetPoint(step + 1);
    const double p2 = GetPoint(step + 2);
    const double p3 = GetPoint(step + 3);
    // A Catmull-Rom cubic that runs from p1 at x = 0 to p2 at x = 1. It can overshoot: points 1,
    // 0, 0, 1 give -0.125 halfway, hence the lower limit of 0 below.
    const double a1 = 0.5 * (p2 - p0);
    const double a2 = p0 - 2.5 * p1 + 2 * p2 - 0.5 * p3;
    const double a3 = 0.5 * (3 * (p1 - p2) - p0 + p3);
    const double smooth = ((a3 * x + a2) * x + a1) * x + p1;
    const double level = std::lerp(std::lerp(p1, p2, x), smooth, smoothness.GetFloat());
    return shaping.Combine(std::max(0.0, level), block, signal);
}

double YLFORandomizer::GetSongPosition(const YModulatorBlock& block)
{
    constexpr double kNotesPerSecond = 2; // as at 120 beats per minute

    if (block.time.position >= 0) {
        return block.time.position;
    }
    // The value belongs to the start of the block, so the step comes after: 480 samples at 48000
    // Hz add 0.02.
    const double start = position;
    position += kNotesPerSecond * block.count / sampleRate;
    return start;
}
