#include "plugin/frame/YGainCompensationStage.h"

#include "dsp/VectorRoutines.h"
#include "dsp/filters/FilterDesigns.h"

#include <cmath>

static double GetMatchingGain(double inputLevel, double outputLevel)
{
    return outputLevel < 1e-10 ? 1 : std::clamp(std::sqrt(inputLevel / outputLevel), 0.01, 100.0);
}

void YGainCompensationStage::Setup(double newSampleRate, int32_t newChannelCount, int32_t newLatency,
    int32_t longestBlock, double measuredSeconds)
{
    sampleRate = newSampleRate;
    channelCount = std::min(newChannelCount, kMostChannels);
    SetupLoudnessWeighting(weighting, sampleRate);
    for (Side* side : {&input, &output}) {
        side->window.SetLength(sampleRate * measuredSeconds);
        for (auto& states : side->states) {
            for (YIIRState<float>& state : states) {
                state.Reset();
            }
        }
    }
    for (YMovingDelay& delay : delays) {
        delay.Reset();
    }
    SetLatency(newLatency, longestBlock);
    Reserve(longestBlock);
    cautiousSamples = static_cast<int32_t>(sampleRate * 2);
    inputLevel = 0;
    gain = 0;
    measuredGain = 0;
}

void YGainCompensationStage::SetLatency(int32_t newLatency, int32_t longestBlock)
{
    latency = newLatency;
    for (YMovingDelay& delay : delays) {
        delay.Prepare(latency, longestBlock);
    }
}

void YGainCompensationStage::ProcessInput(const float* const* inputs, int32_t count)
{
    inputLevel = Measure(input, inputs, count, true);
}

void YGainCompensationStage::ProcessOutput(float* const* outputs, int32_t count)
{
    constexpr double kSteepestRise = 100; // within a second

    const double outputLevel = Measure(output, outputs, count, false);
    MeasureForLong(outputLevel, count);
    double newGain = GetMatchingGain(inputLevel, outputLevel);
    if (cautiousSamples > 0) {
        newGain = std::min(newGain, 1.0);
        cautiousSamples -= count;
    }
    if (gain > 0) {
        // Attacks may come out later than the latency says. Until then the output seems far too quiet. They
        // may also be heralded by a faint sound, which takes the gain far down: that must not hold the attack
        // back.
        newGain = std::min(newGain, std::max(gain, 1.0) * std::pow(kSteepestRise, count / sampleRate));
    }
    const double step = (newGain - gain) / count;
    for (int32_t channel = 0; channel < channelCount; ++channel) {
        RampGain(
            outputs[channel], outputs[channel], count, static_cast<float>(gain), static_cast<float>(step));
    }
    gain = newGain;
}

void YGainCompensationStage::MeasureForLong(double outputLevel, int32_t count)
{
    constexpr double kSeconds = 3;

    double lastGain = measuredGain;
    if (lastGain == 0) {
        longInputLevel = longOutputLevel = 0;
    }
    const double share = 1 - std::exp(-count / (sampleRate * kSeconds));
    longInputLevel += share * (inputLevel - longInputLevel);
    longOutputLevel += share * (outputLevel - longOutputLevel);
    // Whoever takes it meanwhile has it measured anew.
    measuredGain.compare_exchange_strong(lastGain, GetMatchingGain(longInputLevel, longOutputLevel));
}

void YGainCompensationStage::Reserve(int32_t count)
{
    if (squares.GetCount() < count) {
        weighted.SetCount(count);
        squares.SetCount(count);
    }
}

double YGainCompensationStage::Measure(Side& side, const float* const* channels, int32_t count, bool delayed)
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
        addSquares(squares.GetItems(), weighted.GetItems(), weighted.GetItems(), count);
    }
    VectorScale(squares.GetItems(), count, 1.0f / channelCount);
    side.window.Add(squares.GetItems(), count);
    return side.window.GetMean();
}
