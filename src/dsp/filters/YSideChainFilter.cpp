/*
 * Runs a channel's sound through the filters that are switched on, and then turns it into a smooth
 * level if asked. The coefficients belong to this object and serve all channels, while the caller
 * passes each channel's history as a ChannelState. SetSampleRate has to come before Process, and
 * SetBandLimits turns the public limits into coefficients and the two active flags that Process
 * and IsActive read.
 */
#include "dsp/filters/YSideChainFilter.h"

#include "io/xml/StoredNumbers.h"

#include <cmath>
#include <numbers>

using YAudioFilters::FilterType;

void YSideChainFilter::ChannelState::Reset()
{
    for (YIIRState<float>& section : prefilter) {
        section.Reset();
    }
    lowPass.Reset();
    highPass.Reset();
    equalizer.Reset();
    for (YIIRState<float>& section : phaseSplit) {
        section.Reset();
    }
}

void YSideChainFilter::ResetSettings()
{
    limitsBand = psychoAcousticPrefiltering = threePhaseFiltering = equalizerEnabled = false;
    minFrequency = kLowestFrequency;
    maxFrequency = kHighestFrequency;
    minFrequencyQ = 0.5;
    maxFrequencyQ = 0.707;
}

// Like ResetSettings, this leaves the cut filters and their active flags as they were, so
// SetBandLimits has to follow when a limit changed.
void YSideChainFilter::Store(const YStoreContext& context)
{
    StoreKeptFlag(context, "EnabledSideChain", limitsBand);
    StoreKeptAmount(context, "SideChainMinF", minFrequency, kLowestFrequency, kHighestFrequency);
    StoreKeptAmount(context, "SideChainMaxF", maxFrequency, kLowestFrequency, kHighestFrequency);
    StoreKeptAmount(context, "SideChainResonance", maxFrequencyQ, 0.05, 10);
    StoreKeptAmount(context, "SideChainMaxQ", minFrequencyQ, 0.05, 10);
    StoreKeptFlag(context, "DynamicsPsychoAcousticPrefiltering", psychoAcousticPrefiltering);
    StoreKeptFlag(context, "ThreePhaseFiltering", threePhaseFiltering);
    StoreKeptFlag(context, "SideChainEqEnabled", equalizerEnabled);
    equalizer.Store({context.mode, context.item->GetOrAddSubItem("SideChainEq")});
}

void YSideChainFilter::SetSampleRate(double newSampleRate)
{
    sampleRate = newSampleRate;
    SetupFilterBankFromTable(prefilter, sampleRate, kPsychoAcousticPrefilter);
    SetupPhaseSplitBank(phaseSplit, sampleRate);
    equalizer.SetSampleRate(sampleRate);
    SetBandLimits();
}

void YSideChainFilter::SetBandLimits()
{
    // An upper limit of 19999.5 Hz counts as off, one of 19999 Hz as on. The coefficients of an
    // unused filter go stale, which the flag keeps from being heard.
    lowPassActive = limitsBand && std::abs(maxFrequency - kHighestFrequency) >= 1;
    if (lowPassActive) {
        lowPass.Setup(FilterType::LowPass, 0, maxFrequency, sampleRate, maxFrequencyQ);
    }
    highPassActive = limitsBand && std::abs(minFrequency - kLowestFrequency) >= 1;
    if (highPassActive) {
        highPass.Setup(FilterType::HighPass, 0, minFrequency, sampleRate, minFrequencyQ);
    }
}

bool YSideChainFilter::IsActive() const
{
    return psychoAcousticPrefiltering || lowPassActive || highPassActive || equalizerEnabled
        || threePhaseFiltering;
}

void YSideChainFilter::Process(ChannelState& state, const float* source, float* target, int32_t count)
{
    YFilterPath<float> path;
    if (psychoAcousticPrefiltering) {
        path.Add(prefilter, state.prefilter);
    }
    if (lowPassActive) {
        path.Add(lowPass, state.lowPass);
    }
    if (highPassActive) {
        path.Add(highPass, state.highPass);
    }
    if (equalizerEnabled) {
        equalizer.AddFilters(path, state.equalizer);
    }

    if (!path.IsEmpty()) {
        // The next stage has to read the filtered sound, hence the switch of `source`. With an
        // empty path it still points at the input, which is then smoothed or copied directly.
        path.Run(source, target, count);
        source = target;
    }
    if (threePhaseFiltering) {
        SmoothLevel(state, source, target, count);
    } else if (source != target) {
        std::copy_n(source, count, target);
    }
}

// The sum of the signal's size at four phases, an eighth of a cycle apart, changes little during a wave.
void YSideChainFilter::SmoothLevel(ChannelState& state, const float* source, float* target, int32_t count)
{
    // The channels share this scratch buffer, so one has to be finished before the next begins.
    if (quadrature.GetCount() < count) {
        quadrature.SetCount(count);
    }
    ApplyPhaseSplitPair(phaseSplit, state.phaseSplit, source, target, quadrature.GetItems(), count);

    constexpr float kEighth = std::numbers::sqrt2_v<float> / 2;
    for (int32_t i = 0; i < count; ++i) {
        const float a = target[i];
        const float b = quadrature[i];
        // A sine of height 1 gives sums between 2.41 and 2.61, which the scaling below turns into
        // 0.85 to 0.92.
        const float sum = std::abs(a) + std::abs(b) + (std::abs(a + b) + std::abs(a - b)) * kEighth;
        target[i] = sum * (kEighth / 2);
    }
}
