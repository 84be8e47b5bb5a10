/*
 * Keeps level meters for a window of channels: a bar has an energy that falls off exponentially
 * and a peak that is held for a while, and a slot has one highest peak. SetUp derives the decay
 * and the hold length from the sample rate, Feed updates one bar for each block, and the getters
 * read the results. The highest peak is atomic and stays until it is reset.
 */
#include "gui/graphs/MeterGroup.h"

#include "dsp/VectorRoutines.h"

#include <algorithm>
#include <cfloat>
#include <cmath>

namespace {

constexpr double kFallTime = 0.3; // seconds, the time constant of the energy
constexpr double kHoldTime = 2;
constexpr double kLengthBeforeSetUp = 256; // samples, for both

// Another thread may clear it at any moment, and must not be overwritten with what it has cleared.
void Raise(std::atomic<double>& highest, double peak)
{
    double known = highest.load(std::memory_order_relaxed);
    // If the value was cleared from 0.8 to 0 meanwhile, the exchange fails, reloads known as 0 and
    // tries again with the same peak.
    while (peak > known && !highest.compare_exchange_weak(known, peak, std::memory_order_relaxed)) { }
}

double ToAmplitude(YMeterSlot slot, double level)
{
    if (!std::isfinite(level)) {
        return 0;
    }
    // For gain reduction the level is a gain, so 0.75 gives 0.25. Elsewhere the cap at FLT_MAX
    // keeps the square in Feed finite.
    return slot == YMeterSlot::GainReduction ? std::clamp(1 - level, 0.0, 1.0)
                                             : std::min<double>(std::fabs(level), FLT_MAX);
}

} // namespace

MeterGroup::MeterGroup(int32_t channelLimit)
    : channelLimit(std::clamp(channelLimit, 1, kMostChannels))
    , channelCount(this->channelLimit)
    , sampleDecay(std::exp(-1 / kLengthBeforeSetUp))
    , holdLength(kLengthBeforeSetUp)
{
}

void MeterGroup::SetUp(int32_t newChannelCount, double sampleRate)
{
    channelCount = std::max(0, newChannelCount);
    // Must follow the new channelCount, against which the old firstChannel is clamped.
    firstChannel = GetFirstChannel();
    sampleDecay = sampleRate > 0 ? std::exp(-1 / (sampleRate * kFallTime)) : 0;
    holdLength = std::trunc(sampleRate * kHoldTime);
    for (Meter& meter : meters) {
        // Makes the next block compute blockDecay afresh from the new sampleDecay.
        meter.blockLength = 0;
        meter.blockDecay = 1;
    }
}

void MeterGroup::Feed(YMeterSlot slot, int32_t channel, double level, int32_t sampleCount)
{
    const int32_t index = channel - GetFirstChannel();
    if (index < 0 || index >= GetShownCount() || static_cast<size_t>(slot) >= meters.size()) {
        return;
    }
    Meter& meter = GetMeter(slot);
    if (sampleCount != meter.blockLength) {
        meter.blockLength = sampleCount;
        meter.blockDecay = std::pow(sampleDecay, sampleCount);
    }

    const double peak = ToAmplitude(slot, level);
    Bar& bar = meter.bars[index];
    // The energy falls no faster than the decay: 0.3 seconds of silence leave about 0.37 of it,
    // which GetLevel turns into about 0.61 of the level.
    bar.energy = std::max(peak * peak, meter.blockDecay * bar.energy) + kDenormalGuard;
    bar.heldFor += sampleCount;
    // Once the hold is over, the current peak replaces the held one even if it is lower.
    if (peak > bar.heldPeak || static_cast<double>(bar.heldFor) >= holdLength) {
        bar.heldPeak = peak;
        bar.heldFor = 0;
    }
    Raise(meter.highestPeak, peak);
}

// The deepest reduction stays.
void MeterGroup::ResetLevels()
{
    for (Meter& meter : meters) {
        meter.bars.fill({});
        if (&meter != &GetMeter(YMeterSlot::GainReduction)) {
            meter.highestPeak.store(0, std::memory_order_relaxed);
        }
    }
}

int32_t MeterGroup::GetShownCount() const { return std::min<int32_t>(channelCount, channelLimit); }

int32_t MeterGroup::GetFirstChannel() const
{
    // With 8 channels, a limit of 2 and firstChannel at 7, channels 6 and 7 are shown. With fewer
    // channels than the limit the window starts at 0.
    return std::max(0, std::min<int32_t>(firstChannel, channelCount - channelLimit));
}

double MeterGroup::GetLevel(YMeterSlot slot, int32_t bar) const
{
    return std::sqrt(GetMeter(slot).bars[bar].energy);
}

double MeterGroup::GetHeldPeak(YMeterSlot slot, int32_t bar) const
{
    return GetMeter(slot).bars[bar].heldPeak;
}

double MeterGroup::GetHighestPeak(YMeterSlot slot) const
{
    return GetMeter(slot).highestPeak.load(std::memory_order_relaxed);
}

void MeterGroup::ResetPeak(YMeterSlot slot)
{
    GetMeter(slot).highestPeak.store(0, std::memory_order_relaxed);
}

void MeterGroup::ResetPeaks()
{
    for (Meter& meter : meters) {
        meter.highestPeak.store(0, std::memory_order_relaxed);
    }
}
