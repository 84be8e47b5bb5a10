/*
 * Measures how loud the product is over time for a given set of voices. Apply puts the voices into
 * the first band, then Play feeds a steady tone through the plug-in and turns its left output into
 * levels in dB. The sample rate and block size are read at each call, while the time and the count
 * of allocations go on from call to call.
 */
#pragma once

#include "tests/product/ProductTest.h"

#include "effect/PitchParameters.h"
#include "plugin/parameters/YSpecialParameter.h"
#include "tests/AllocationCounter.h"

#include <cmath>

// What makes a slot louder or softer than another one, before the output gain.
struct Voices {
    int32_t mode;
    int32_t count;
    double outputGain; // dB
};

// Three voices switch on the keys 26, 31 and 36. Keys from an earlier call stay on, as nothing
// here clears them. The effect hears of the change last, when mode, keys and gain are set.
inline void Apply(YCorvelleAudioEffectPlugin& plugin, const Voices& voices)
{
    YAudioEffectPlugin& effect = *plugin.bands[0].effect;
    effect.info.descriptors[PitchParameter::Mode].asEnum.value = voices.mode;
    YAudioPlugin::AutomationAdapter& keys = *effect.info.specialParameters[0].adapter;
    for (int32_t voice = 0; voice < voices.count; ++voice) {
        keys.SetParameter(26 + 5 * voice, 1, YParameterChange::Notify);
    }
    keys.SetParameter(24, 0, YParameterChange::Notify); // the unshifted one
    plugin.outputGain.asFloat.value = voices.outputGain;
    effect.OnParametersChanged();
}

// What comes of a steady sound, in parts of 10 ms.
class LevelTest : public ProductTest {
protected:
    std::vector<double> Play(YCorvelleAudioEffectPlugin& plugin, double seconds)
    {
        const int32_t partLength = static_cast<int32_t>(sampleRate / 100);
        std::vector<double> levels;
        double sum = 0;
        int32_t summed = 0;
        // Whole blocks are played: 0.1 s at 48000 Hz in blocks of 1024 gives 5120 samples, of
        // which the last 320 fill no part and yield no level.
        for (int32_t left = static_cast<int32_t>(seconds * sampleRate); left > 0; left -= blockSize) {
            std::vector<float> input(static_cast<size_t>(blockSize)), other = input, output = input;
            for (float& sample : input) {
                time += 1 / sampleRate;
                sample = 0;
                for (int partial = 1; partial <= 12; ++partial) {
                    sample += static_cast<float>(
                        0.03 * std::sin(2 * M_PI * 200 * partial * time + partial * partial));
                }
            }
            const float* const inputs[kGroupStride] = {input.data(), input.data()};
            float* const outputs[kGroupStride] = {output.data(), other.data()};
            for (int32_t place = 0; place < blockSize; place += 1000) { // unheard, but they cut long blocks
                plugin.AddInputEvent({place, YMIDIMessage{0x80, 0}});
            }
            // Begun after the buffers and notes are made, to leave their allocations out.
            const AllocationCounter allocations;
            plugin.ProcessHostBlock(inputs, outputs, blockSize, YOutputMode::Replace);
            allocationCount += allocations.GetCount();
            for (const float sample : output) {
                sum += sample * sample;
                if (++summed == partLength) {
                    // The small term turns silence into -120 dB, not minus infinity.
                    levels.push_back(10 * std::log10(sum / partLength + 1e-12));
                    sum = summed = 0;
                }
            }
        }
        return levels;
    }

    // Needs at least one level, so a sound of 10 ms or more.
    static double GetHighest(const std::vector<double>& levels) { return *std::ranges::max_element(levels); }

    double sampleRate = 48000;
    int32_t blockSize = 64;
    double time = 0;
    int allocationCount = 0; // in blocks
};
