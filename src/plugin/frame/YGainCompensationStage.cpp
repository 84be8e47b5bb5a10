#include "plugin/frame/YGainCompensationStage.h"

#include "dsp/FadeShape.h"
#include "dsp/VectorRoutines.h"
#include "dsp/filters/FilterDesigns.h"
#include "ipp/ipp.h"

#include <cmath>
#include <span>

// All levels are mean squares.
static constexpr double kSilence = 1e-10;

static constexpr double kHighestGain = 100;

static double GetMatchingGain(double inputLevel, double outputLevel)
{
    return outputLevel < kSilence ? 1 : std::clamp(std::sqrt(inputLevel / outputLevel), 0.01, kHighestGain);
}

void YGainCompensationStage::Setup(double newSampleRate, int32_t newChannelCount, int32_t newLatency,
    int32_t longestBlock, double measuredSeconds)
{
    sampleRate = newSampleRate;
    windowSamples = sampleRate * measuredSeconds;
    channelCount = std::min(newChannelCount, kMostChannels);
    SetupLoudnessWeighting(weighting, sampleRate);
    Restart();
    SetLatency(newLatency, longestBlock);
    isOn = true;
    gain = heardGain = 0;
    fadingSamples = 0;
}

// Forgets all sound.
void YGainCompensationStage::Restart()
{
    for (Side* side : {&input, &output}) {
        side->window.SetLength(windowSamples);
        for (auto& states : side->states) {
            for (YIIRState<float>& state : states) {
                state.Reset();
            }
        }
    }
    for (YMovingDelay& delay : delays) {
        delay.Reset();
    }
    cautiousSamples = static_cast<int32_t>(sampleRate * 2);
    recentInputLevel = heldInputLevel = loudestInputLevel = recentOutputLevel = 0;
    handingOverSamples = 0;
    hasNewSound = false;
    isGainKnown = false;
    arrivingSamples = 0;
    unknownSamples = 0;
    hasToMeasureAnew = false;
    measuredGain = 0;
    unheardSamples = 0;
    longInputLevel = longOutputLevel = 0;
}

void YGainCompensationStage::SetLatency(int32_t newLatency, int32_t longestBlock)
{
    latency = newLatency;
    for (YMovingDelay& delay : std::span(delays).first(static_cast<size_t>(channelCount))) {
        delay.Prepare(latency, longestBlock);
    }
    Reserve(longestBlock);
}

bool YGainCompensationStage::Switch(bool newIsOn, bool isOutputHeard)
{
    if (newIsOn && !IsHeard()) {
        Restart();
        gain = heardGain = 1;
        isGainKnown = isOutputHeard;
        if (isOutputHeard) {
            BeginFade(latency); // until then the input is silent here
        }
    } else if (newIsOn != isOn && handingOverSamples <= 0) { // else it fades already, to where it has no work
        BeginFade(0);
    }
    isOn = newIsOn;
    return IsHeard();
}

void YGainCompensationStage::BeginFade(int32_t delay)
{
    fadedGain = heardGain;
    fadingSamples = heardGain > 0 ? delay + static_cast<int32_t>(kFadeSeconds * sampleRate) : 0;
}

void YGainCompensationStage::BeginNewSound()
{
    MeasureAnew();
    hasNewSound = true;
}

void YGainCompensationStage::HandOver(double factor, int32_t delay)
{
    MeasureAnew();
    if (gain > 0 && IsHeard()) {
        gain /= factor;
        BeginFade(delay);
        handingOverSamples = fadingSamples;
        input.window.SetLength(windowSamples, input.window.GetMean());
        output.window.SetLength(windowSamples, output.window.GetMean() * factor * factor);
    }
}

void YGainCompensationStage::ProcessInput(const float* const* inputs, int32_t count)
{
    Measure(input, inputs, count, true);
}

void YGainCompensationStage::UseFixedLevel(int32_t count)
{
    constexpr float kLevel = 0.05f;
    Reserve(count);
    ippsSet_32f(kLevel, input.squares.GetItems(), count);
}

void YGainCompensationStage::ProcessOutput(float* const* outputs, int32_t count, int32_t glideLength)
{
    constexpr int32_t kStep = 64; // whatever the length of the blocks, so that all sound the same
    constexpr int32_t kShortStep = 32; // a burst must not last for long
    constexpr int32_t kLongestFadeIn = 1024; // the first block may be that of an export

    Measure(output, outputs, count, false);
    if (std::exchange(hasNewSound, false) && gain > 0) {
        WatchNewSound(glideLength);
    }
    for (int32_t start = 0; start < count;) {
        const int32_t longest = gain <= 0 ? kLongestFadeIn : IsSoundNew() ? kShortStep : kStep;
        const int32_t length = std::min(longest, count - start);
        gain = FollowLevels(start, length);
        const double newHeardGain = AdvanceHeardGain(length);
        const double step = (newHeardGain - heardGain) / length;
        for (int32_t channel = 0; channel < channelCount; ++channel) {
            float* const samples = outputs[channel] + start;
            RampGain(samples, samples, length, static_cast<float>(heardGain), static_cast<float>(step));
        }
        heardGain = newHeardGain;
        start += length;
    }
}

void YGainCompensationStage::WatchNewSound(int32_t glideLength)
{
    constexpr double kSeconds = 0.05; // after which it is known well enough

    inputLevelBefore = std::max(input.window.GetMean(), longInputLevel); // it may be a pause now
    highestGain = gain;
    arrivingSamples = latency + glideLength;
    unknownSamples = kSeconds * sampleRate;
    ForgetLevels();
}

double YGainCompensationStage::AdvanceHeardGain(int32_t count)
{
    const double wanted = isOn ? gain : 1;
    if (fadingSamples <= 0) {
        return wanted;
    }
    fadingSamples = std::max(fadingSamples - count, 0);
    const double passed = 1 - std::min(1.0, fadingSamples / (kFadeSeconds * sampleRate));
    return std::lerp(fadedGain, wanted, GetNewShare(passed));
}

double YGainCompensationStage::TakeMeasuredGain()
{
    const double taken = measuredGain;
    if (taken == 0) {
        return 0; // whoever asks again and again must not put it off
    }
    return hasToMeasureAnew.exchange(true) ? 0 : taken;
}

// Returns the gain that the levels ask for.
double YGainCompensationStage::FollowLevels(int32_t start, int32_t count)
{
    constexpr double kSteepestRise = 100; // within a second
    constexpr double kSoft = 0.01; // against the sound before; what is softer still tells little

    const auto getLevel = [&](const Side& side) {
        float sum;
        SumSSE(&side.squares[start], count, &sum);
        return sum / count;
    };
    const double newInputLevel = getLevel(input);
    const double newOutputLevel = getLevel(output);
    FollowRecentLevels(newInputLevel, newOutputLevel, count);
    const bool isCautious = cautiousSamples > 0;
    cautiousSamples = std::max(cautiousSamples - count, 0);
    const bool hasMeasured = input.window.GetMean() >= kSilence;
    isGainKnown = hasMeasured || (isGainKnown && newOutputLevel >= kSilence);
    const bool isHeld = handingOverSamples > 0 || (IsPause() && isGainKnown);
    handingOverSamples = std::max(handingOverSamples - count, 0);
    if (!isHeld && newInputLevel >= kSilence
        && newOutputLevel * kHighestGain * kHighestGain < newInputLevel) {
        // Nothing sounds yet, or not now, as between the notes of a keyboard. What comes next starts with the
        // gain that the last seconds needed, not with one that followed a sound as it died away.
        MeasureForLong(0, 0, count);
        return gain > 0 ? std::min(gain, std::max<double>(measuredGain, 1)) : 1;
    }
    MeasureForLong(newInputLevel, newOutputLevel, count);

    if (!isHeld) {
        input.window.Add(&input.squares[start], count);
        output.window.Add(&output.squares[start], count);
    }
    double newGain = GetMatchingGain(input.window.GetMean(), output.window.GetMean());
    if (isCautious) {
        newGain = std::min(newGain, 1.0);
    }
    if (IsSoundNew()) {
        newGain = std::min(newGain, FindSafeGain());
        if (arrivingSamples <= 0) {
            unknownSamples -= count * std::min(1.0, newInputLevel / (kSoft * inputLevelBefore + kSilence));
        } else if ((arrivingSamples -= count) <= 0) {
            ForgetLevels();
        }
    }
    if (gain > 0) {
        // Attacks may come out later than the latency says. Until then the output seems far too quiet. They
        // may also be heralded by a faint sound, which takes the gain far down: that must not hold the attack
        // back. So only what the last seconds needed is there at once.
        const double usualGain = measuredGain > 0 ? std::min<double>(measuredGain, 1) : 1;
        newGain = std::min(newGain, std::max(gain, usualGain) * std::pow(kSteepestRise, count / sampleRate));
    }
    return newGain;
}

// The next phrase starts with the gain of the last one. Rooms are never silent, but a singer may go on
// softly.
bool YGainCompensationStage::IsPause() const
{
    constexpr double kSoft = 1e-3; // against the recent loudest

    return heldInputLevel < std::max(kSilence, kSoft * loudestInputLevel);
}

void YGainCompensationStage::FollowRecentLevels(double newInputLevel, double newOutputLevel, int32_t count)
{
    constexpr double kRiseSeconds = 0.0015;
    constexpr double kHeldSeconds = 0.02; // the output may come later
    constexpr double kLoudestFall = 0.4; // in powers of ten within a second

    const auto getShare = [&](double seconds) { return 1 - std::exp(-count / (sampleRate * seconds)); };
    const double share = getShare(kRiseSeconds);
    recentOutputLevel += share * (newOutputLevel - recentOutputLevel);
    recentInputLevel += share * (newInputLevel - recentInputLevel);
    heldInputLevel = std::max(recentInputLevel, heldInputLevel * (1 - getShare(kHeldSeconds)));
    loudestInputLevel =
        std::max(recentInputLevel, loudestInputLevel * std::pow(10, -kLoudestFall * count / sampleRate));
}

// A mean lags behind a sound that is still rising, and would let it burst out.
double YGainCompensationStage::FindSafeGain() const
{
    const double level = std::clamp(inputLevelBefore, recentInputLevel, heldInputLevel);
    return std::min(highestGain, GetMatchingGain(level, recentOutputLevel));
}

// Leaves what little keeps the gain from jumping, and is soon outweighed.
void YGainCompensationStage::ForgetLevels()
{
    constexpr double kKeptSeconds = 0.002;

    const double kept = kKeptSeconds * sampleRate / windowSamples;
    for (Side* side : {&input, &output}) {
        side->window.SetLength(windowSamples, side->window.GetMean() * kept);
    }
}

void YGainCompensationStage::MeasureForLong(double newInputLevel, double newOutputLevel, int32_t count)
{
    constexpr double kSeconds = 3;
    constexpr double kUnheardSeconds = 0.4; // grains tell no latency

    if (hasToMeasureAnew) {
        if (IsPause()) {
            ForgetLevels(); // the next phrase is another sound
        }
        measuredGain = 0;
        unheardSamples = latency + static_cast<int32_t>(sampleRate * kUnheardSeconds);
        longInputLevel = longOutputLevel = 0;
        hasToMeasureAnew = false;
    }
    if (unheardSamples > 0) {
        unheardSamples -= count;
        return;
    }
    const double share = 1 - std::exp(-count / (sampleRate * kSeconds));
    longInputLevel += share * (newInputLevel - longInputLevel);
    longOutputLevel += share * (newOutputLevel - longOutputLevel);
    measuredGain = GetMatchingGain(longInputLevel, longOutputLevel);
}

void YGainCompensationStage::Reserve(int32_t count)
{
    if (weighted.GetCount() < count) {
        for (YArray<float>* buffer : {&weighted, &input.squares, &output.squares}) {
            buffer->SetCount(count);
        }
    }
}

void YGainCompensationStage::Measure(Side& side, const float* const* channels, int32_t count, bool delayed)
{
    Reserve(count);
    for (int32_t channel = 0; channel < channelCount; ++channel) {
        const float* source = channels[channel];
        if (delayed) {
            std::copy_n(source, count, weighted.GetItems());
            delays[channel].Process(weighted.GetItems(), count, latency);
            source = weighted.GetItems();
        }
        ApplyFilterCascade(weighting, side.states[channel], source, weighted.GetItems(), count);
        const auto addSquares = channel == 0 ? MultiplySSE : MultiplyAddSSE;
        addSquares(side.squares.GetItems(), weighted.GetItems(), weighted.GetItems(), count);
    }
    VectorScale(side.squares.GetItems(), count, 1.0f / channelCount);
}
