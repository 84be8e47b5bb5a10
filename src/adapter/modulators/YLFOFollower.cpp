/*
 * Measures how loud each block is and turns that into a position between two levels, which the
 * shaping then combines with the waveform. Process first computes its result from the `level` of
 * the previous block, then brings the processor and the side-chain filter in line with the
 * parameters, and finally runs MeasureLevel and FindPosition to renew `level`. The parameters are
 * the masters: TakeTimes and UpdateBand copy them into the processor settings and the filter,
 * never the other way. Filter and envelope state lasts from block to block until ForgetSound
 * clears it.
 */
#include "adapter/modulators/YLFOFollower.h"

#include "adapter/StoredSettings.h"
#include "core/Globals.h"
#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"
#include "plugin/parameters/ParameterTexts.h"
#include "plugin/parameters/YMoveMarks.h"

#include <cmath>
#include <limits>
#include <numbers>

// ---- Settings

YLFOFollower::YLFOFollower()
{
    using Curve = YParameterDescriptor::Curve;

    AddParameter(shaping.lfoModulation, 10, "Follower - LFO modulation", 0, 1, 0, PercentsParameterText);
    AddParameter(attack, 5, "Follower - Attack", 0, 1, 0.01, TimeMSParameterText, Curve::Square);
    AddParameter(release, 5, "Follower - Release", 0, 1, 0.1, TimeMSParameterText, Curve::Square);
    AddParameter(hold, 62, "Follower - Hold", 0, 1, 0, TimeMSParameterText, Curve::Square);
    AddParameter(rmsLength, 62, "Follower - RMS length", 0, 0.01, 0, TimeMSParameterText, Curve::Square);
    AddParameter(shaping.phaseShift, 5, "Follower - Phase", 0, 1, 0.75, DegreesParameterText);
    AddParameter(shaping.intervalSize, 5, "Follower - Interval size", 0, 2, 0.5, DegreesParameterText);
    AddParameter(threshold, 5, "Follower - Threshold", 0, 1, 0.025, PowerParameterText);
    AddParameter(levelMin, 9, "Follower - Level min", -120, 0, -50, "{+0.2} dB");
    AddParameter(levelMax, 9, "Follower - Level max", -120, 0, 0, "{+0.2} dB");
    AddParameter(bandPassMin, 6, "Follower - Bandpass min", LogFrequencyMin, LogFrequencyMax, LogFrequencyMin,
        FrequencyLogParameterText);
    AddParameter(bandPassMax, 6, "Follower - Bandpass max", LogFrequencyMin, LogFrequencyMax, LogFrequencyMax,
        FrequencyLogParameterText);
    AddParameter(bandPassQ, 6, "Follower - Bandpass Q", 0.05, 10, std::numbers::sqrt2 / 2, "{0.2}");
    // Set by hand because the overload that takes a unit text has no argument for a curve.
    bandPassQ.asFloat.curve = Curve::FourthPower;
    // Both calls read the descriptors, so they have to follow the AddParameter calls.
    ApplySettings();
    UpdateBand();
}

// For a loaded item without an "Advanced" part. Store calls ApplySettings afterwards, which writes
// the four times of the parameters over whatever the reset leaves in the settings.
void YLFOFollower::ResetAdvanced()
{
    processorSettings.Reset();
    ResetCustomAttackReleaseShapes(processor.attackShape, processor.releaseShape);
    sideChain.ResetSettings();
}

void YLFOFollower::Store(const YStoreContext& context)
{
    shaping.Store(context);
    StoreSetting(context, "Attack", attack, 0.01);
    StoreSetting(context, "Release", release, 0.1);
    StoreSetting(context, "Hold", hold);
    StoreSetting(context, "RMSLength", rmsLength, 0.01);
    StoreSetting(context, "Maximize", maximize);
    StoreNamedSetting(context, "FollowerMode", mode);
    StoreSetting(context, "LevelMin", levelMin, -50);
    StoreSetting(context, "LevelMax", levelMax);
    StoreSetting(context, "Threshold", threshold, 0.025);
    StoreSetting(context, "BandPassMin", bandPassMin, LogFrequencyMin);
    StoreSetting(context, "BandPassMax", bandPassMax, LogFrequencyMax);
    StoreSetting(context, "BandPassQ", bandPassQ, std::numbers::sqrt2 / 2);

    // Loading has to ask first, because GetOrAddSubItem would create the missing part and the
    // reset would never be reached.
    if (context.IsStoring() || context.item->HasSubItem("Advanced")) {
        StoreAdvanced({context.mode, context.item->GetOrAddSubItem("Advanced")});
    } else {
        ResetAdvanced();
    }
    if (!context.IsStoring()) {
        ApplySettings();
    }
}

void YLFOFollower::StoreAdvanced(const YStoreContext& context)
{
    // A copy, so that storing writes the current times of the parameters without touching the
    // settings in use. When loading, the copy replaces those settings, but the times in it do not
    // last: ApplySettings takes them from the parameters again at the end of Store.
    YAttackReleaseSettings settings = processorSettings;
    TakeTimes(settings);
    settings.Store(context);
    if (!context.IsStoring()) {
        processorSettings = settings;
    }
    processor.attackShape.Store({context.mode, context.item->GetOrAddSubItem("CustomAttackShape")});
    processor.releaseShape.Store({context.mode, context.item->GetOrAddSubItem("CustomReleaseShape")});
    sideChain.Store(context);

    // What repeats a parameter moves with it.
    const std::pair<const char*, YParameterDescriptor&> repeated[] = {{"Attack", attack},
        {"Release", release}, {"PeakHold", hold}, {"RMSLength", rmsLength}, {"SideChainMinF", bandPassMin},
        {"SideChainMaxF", bandPassMax}, {"SideChainResonance", bandPassQ}, {"SideChainMaxQ", bandPassQ}};
    for (const auto& [name, parameter] : repeated) {
        YMoveMarks::TakePlace(parameter.flags, context, name);
    }
}

// Works on the settings it is given, which may be those in use or the copy in StoreAdvanced.
// Process relies on the result to set up the processor only after a change, while ApplySettings
// ignores it and sets up in any case.
bool YLFOFollower::TakeTimes(YAttackReleaseSettings& settings) const
{
    bool anyChanged = false;
    const auto take = [&](YSharedValue<double>& time, const YParameterDescriptor& descriptor) {
        anyChanged |= time != descriptor.GetFloat();
        time = descriptor.GetFloat();
    };
    take(settings.attack, attack);
    take(settings.release, release);
    take(settings.peakHold, hold);
    take(settings.rmsLength, rmsLength);
    return anyChanged;
}

void YLFOFollower::ApplySettings()
{
    TakeTimes(processorSettings);
    processor.Setup(processorSettings);
    processor.ResetState(state);
    sideChain.limitsBand = true;
    sideChain.SetSampleRate(processorSettings.sampleRate);
}

// ---- Processing

void YLFOFollower::InitProcessing(double sampleRate, YSynchronizer& lock)
{
    sideChain.equalizer.lock = &lock;
    processorSettings.sampleRate = sampleRate;
    // Has to come before ApplySettings: this replaces `state` with an empty one, and ResetState
    // then prepares it for the processor.
    ForgetSound();
    ApplySettings();
}

void YLFOFollower::ForgetSound()
{
    level = 0;
    state = {};
    for (YSideChainFilter::ChannelState& channel : channels) {
        channel.Reset();
    }
}

double YLFOFollower::Process(const YModulatorBlock& block, const YSignalGenerator& signal)
{
    const double value = shaping.Combine(level, block, signal);
    if (TakeTimes(processorSettings)) {
        processor.Setup(processorSettings);
        processor.ResetState(state);
    }
    UpdateBand();
    const double amplitude = MeasureLevel(block);
    if (std::isfinite(amplitude)) {
        level = FindPosition(amplitude);
    } else { // a broken input would stay in the filters for ever
        ForgetSound();
        processor.ResetState(state);
    }
    return value;
}

void YLFOFollower::UpdateBand()
{
    bool anyChanged = false;
    const auto take = [&](YSharedValue<double>& setting, double value) {
        anyChanged |= setting != value;
        setting = value;
    };
    // The parameters hold log10 of Hz, so 3 becomes 1000 Hz. An unchanged parameter gives exactly
    // the same number again, hence the plain comparison is enough to avoid new band limits in each
    // block.
    take(sideChain.minFrequency, std::pow(10, bandPassMin.GetFloat()));
    take(sideChain.maxFrequency, std::pow(10, bandPassMax.GetFloat()));
    take(sideChain.minFrequencyQ, bandPassQ.GetFloat());
    take(sideChain.maxFrequencyQ, bandPassQ.GetFloat());
    if (anyChanged) {
        sideChain.SetBandLimits();
    }
}

double YLFOFollower::MeasureLevel(const YModulatorBlock& block)
{
    const int32_t count = block.count;
    if (power.GetCount() < count) {
        power.SetCount(count);
        filtered.SetCount(count);
    }
    const bool isFiltered = sideChain.IsActive();
    const bool isDirect = mode == YLFOFollowerMode::Direct;
    float lowest = std::numeric_limits<float>::max();
    float highest = -lowest;
    for (int32_t i = 0; i < block.channelCount; ++i) {
        const float* samples = block.inputs[i];
        if (isFiltered) {
            // Each channel has a filter state of its own, so there may be no more channels than
            // `channels` has items. The output buffer can be shared because a channel is used up
            // before the next one overwrites it.
            sideChain.Process(channels[i], samples, filtered.GetItems(), count);
            samples = filtered.GetItems();
        }
        if (isDirect) {
            float channelLowest = 0;
            float channelHighest = 0;
            ippsMinMax_32f(samples, count, &channelLowest, &channelHighest);
            lowest = std::min(lowest, channelLowest);
            highest = std::max(highest, channelHighest);
        } else if (i == 0) {
            // The first channel overwrites what the last block left in the buffer; the others add
            // to it.
            ippsSqr_32f(samples, power.GetItems(), count);
        } else {
            ippsAddProduct_32f(samples, samples, power.GetItems(), count);
        }
    }
    if (isDirect) {
        // The middle between the extremes of all channels, with its sign: -0.2 and 0.6 give 0.2.
        // Neither the threshold nor the attack and release times play a part here.
        return 0.5f * (lowest + highest);
    }
    if (maximize) {
        // Compared before the division by the channel count, thus with the sum: two channels at
        // 0.1 give 0.02, which is below the default of 0.025 and becomes 0, while two at 0.12 give
        // 0.0288 and become 1.
        const double gate = threshold.GetFloat();
        std::transform(power.begin(), power.begin() + count, power.begin(),
            [gate](float sample) { return gate > sample ? 0.0f : 1.0f; });
    }
    VectorScale(power.GetItems(), count, 1.0f / static_cast<float>(block.channelCount));
    processor.Process(state, power.GetItems(), count);
    return state.envelope;
}

// Where an amplitude lies between the two levels.
double YLFOFollower::FindPosition(double amplitude) const
{
    const double lowest = levelMin.GetFloat();
    // At least 1 dB above the lower level, even if the settings are equal or reversed, so that the
    // divisions below never meet a range of zero.
    const double highest = std::max(levelMax.GetFloat(), lowest + 1);
    const double low = std::pow(10, 0.05 * lowest);
    const double high = std::pow(10, 0.05 * highest);
    const auto limit = [](double position) { return std::clamp(position, 0.0, 1.0); };
    // With levels of -50 and 0 dB, `low` is about 0.0032 and `high` is 1. An amplitude of 0.1 then
    // gives about 0.097 in Linear, 0.31 in Squared and, being -20 dB, 30 / 50 = 0.6 in
    // Logarithmic. There the inner clamp also keeps silence away from the logarithm. Direct takes
    // signed values and runs from -low to high.
    switch (mode) {
    case YLFOFollowerMode::Linear: return limit((amplitude - low) / (high - low));
    case YLFOFollowerMode::Squared: return std::sqrt(limit((amplitude - low) / (high - low)));
    case YLFOFollowerMode::Logarithmic:
        return limit((20 * std::log10(std::clamp(amplitude, low, high)) - lowest) / (highest - lowest));
    case YLFOFollowerMode::Direct: return limit((amplitude + low) / (high + low));
    }
    return 0;
}
