/*
 * Crossfades between an effect's output and its delayed input when the bypass is switched. Prepare
 * comes first; then, for each block, TakeInputs stores the dry sound and may ramp up the effect's
 * input, and MixOutputs blends the two once the effect has run. The fade position links them
 * across blocks: 0 is the dry sound alone, fadeLength the effect alone. After the bypass ends, the
 * dry sound stays until FindArrival finds the effect's sound.
 */
#include "plugin/frame/YBypass.h"

#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"

static constexpr double kFadeSeconds = 0.01;

static void MakeRoom(YArray<float>& samples, int32_t count)
{
    // Only grows, so a block within the prepared length needs no new memory here.
    if (samples.GetCount() < count) {
        samples.SetCount(count);
    }
}

void YBypass::Restart()
{
    for (YMovingDelay& delay : delays) {
        delay.Reset();
    }
    isStarting = true;
}

void YBypass::Prepare(const YChannelCounts& newCounts, int32_t newChannelsPerGroup, int32_t newLatency,
    int32_t longestBlock, double newSampleRate)
{
    counts = newCounts;
    channelsPerGroup = newChannelsPerGroup;
    latency = newLatency;
    if (std::exchange(sampleRate, newSampleRate) != newSampleRate) {
        // At 44100 Hz this is 441 samples. The lower bound of 1 keeps the divisions by it valid.
        // An old fade position would not fit the new length, hence the restart.
        fadeLength = std::max(1, static_cast<int32_t>(sampleRate * kFadeSeconds));
        isStarting = true;
    }
    ForEachChannel(counts.outputGroups, channelsPerGroup, [&](int32_t place, int32_t, int32_t) {
        delays[place].Prepare(latency, longestBlock);
        MakeRoom(dry[place], longestBlock);
    });
}

void YBypass::TakeInputs(const YBlock& block, bool newIsOn)
{
    isOn = newIsOn;
    if (std::exchange(isStarting, false)) {
        // A start has nothing to fade from: the position jumps to its end, and with the bypass off
        // the input counts as fully ramped up.
        fadePosition = fedSamples = isOn ? 0 : fadeLength;
    }
    if (!FeedsEffect()) {
        fedSamples = 0;
        effectEnergy = dryEnergy = 0;
    }
    // The delays go on in any case, so that a bypass begins with the sound of the moment.
    const int32_t firstChannel = latency > 0 || IsDryHeard() ? 0 : counts.GetChannels();
    ForEachChannel(counts.outputGroups, channelsPerGroup, [&](int32_t place, int32_t, int32_t channel) {
        if (channel < firstChannel) {
            delays[place].Reset();
            return;
        }
        MakeRoom(dry[place], block.count);
        ippsCopy_32f(block.inputs[place], dry[place].GetItems(), block.count);
        delays[place].Process(dry[place].GetItems(), block.count, latency);
    });

    // A sudden start would click in every voice, and those that come late are heard by then.
    if (!isOn && fadePosition == 0 && fedSamples < fadeLength) {
        // With a fadeLength of 441 and blocks of 256, the first block rises from 0 to 256/441 and
        // the second finishes the ramp in 185 samples. MixOutputs advances fedSamples through
        // FindArrival.
        const int32_t rising = std::min(block.count, fadeLength - fedSamples);
        const float start = static_cast<float>(fedSamples) / fadeLength;
        ForEachChannel(counts.inputGroups, counts.GetChannels(), [&](int32_t place, int32_t, int32_t) {
            RampGain(block.inputs[place], block.inputs[place], rising, start, 1.0f / fadeLength);
        });
    }
}

void YBypass::MixOutputs(const YBlock& block, int32_t longestWait)
{
    const int32_t arrival = isOn || fadePosition > 0 ? 0 : FindArrival(block, longestWait);
    const int32_t coming = block.count - arrival;
    // Switching on from position 441 with blocks of 256 fades 256 samples, then the remaining 185.
    const int32_t fading = std::min(coming, isOn ? fadePosition : fadeLength - fadePosition);
    const float share = static_cast<float>(fadePosition) / fadeLength;
    const float step = (isOn ? -1.0f : 1.0f) / fadeLength;
    fadePosition += isOn ? -fading : fading;

    ForEachChannel(counts.outputGroups, channelsPerGroup, [&](int32_t place, int32_t, int32_t channel) {
        float* const output = block.outputs[place];
        float* const passed = dry[place].GetItems();
        if (channel >= counts.GetChannels()) {
            ippsCopy_32f(passed, output, block.count);
            return;
        }
        ippsCopy_32f(passed, output, arrival);
        RampGain(output + arrival, output + arrival, fading, share, step);
        RampGain(passed + arrival, passed + arrival, fading, 1 - share, -step);
        AddSSE(output + arrival, passed + arrival, fading);
        // Here arrival is 0, so the rest starts at fading. With the bypass off, the rest already
        // holds the effect alone.
        if (isOn) {
            ippsCopy_32f(passed + fading, output + fading, block.count - fading);
        }
    });
}

// Gives the sample of the block from which on the effect is heard. Short steps find it in long blocks too.
int32_t YBypass::FindArrival(const YBlock& block, int32_t longestWait)
{
    constexpr int32_t kStep = 64;

    for (int32_t start = 0; start < block.count; start += kStep) {
        const int32_t count = std::min(kStep, block.count - start);
        // Samples from this step until the fully risen input comes out of the effect. With a
        // latency of 100, a fadeLength of 441 and 512 samples fed it is 29, so a block that began
        // with 0 fed gives 512 + 29 = 541.
        const int32_t expected = latency + fadeLength - fedSamples;
        fedSamples += count;
        // Energy is gathered only after the expected sample lies within or before the step. Once
        // longestWait samples have passed beyond it, the effect is taken as heard even if silent.
        if (expected < count
            && (longestWait <= 0 || expected + longestWait <= 0 || IsEffectHeard(block, start, count))) {
            return start + std::max(expected, 0);
        }
    }
    return block.count;
}

// Grains tell no latency, but sound only once they are recorded, and fully a while later.
bool YBypass::IsEffectHeard(const YBlock& block, int32_t start, int32_t count)
{
    constexpr double kLeastShare = 0.3; // of the energy

    ForEachChannel(counts.outputGroups, counts.GetChannels(), [&](int32_t place, int32_t, int32_t) {
        float effect, passed;
        SumSquaresSSE(block.outputs[place] + start, count, &effect);
        SumSquaresSSE(dry[place].GetItems() + start, count, &passed);
        effectEnergy += effect;
        dryEnergy += passed;
    });
    // Sums run on over steps and blocks. When both are 0 the test holds, so silent input does not
    // delay the switch.
    return effectEnergy >= kLeastShare * dryEnergy;
}
