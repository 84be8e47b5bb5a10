#include "tests/product/ProductTest.h"

#include "effect/PitchParameters.h"
#include "plugin/parameters/YSpecialParameter.h"
#include "tests/AllocationCounter.h"

#include <cmath>

namespace {

// What makes a slot louder or softer than another one, before the output gain.
struct Voices {
    int32_t mode;
    int32_t count;
    double outputGain; // dB
};

void Apply(YCorvelleAudioEffectPlugin& plugin, const Voices& voices)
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

} // namespace

// A change between two slots, heard in parts of 10 ms.
class SlotLevels : public ProductTest {
protected:
    std::vector<double> Play(YCorvelleAudioEffectPlugin& plugin, double seconds)
    {
        const int32_t partLength = static_cast<int32_t>(sampleRate / 100);
        std::vector<double> levels;
        double sum = 0;
        int32_t summed = 0;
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
            const AllocationCounter allocations;
            plugin.ProcessHostBlock(inputs, outputs, blockSize, YOutputMode::Replace);
            allocationCount += allocations.GetCount();
            for (const float sample : output) {
                sum += sample * sample;
                if (++summed == partLength) {
                    levels.push_back(10 * std::log10(sum / partLength + 1e-12));
                    sum = summed = 0;
                }
            }
        }
        return levels;
    }

    static double GetHighest(const std::vector<double>& levels) { return *std::ranges::max_element(levels); }

    double sampleRate = 48000;
    int32_t blockSize = 64;
    double time = 0;
    int allocationCount = 0; // in blocks
};

TEST_F(SlotLevels, HaveNoBurstsBetweenThem)
{
    static constexpr struct {
        const char* name;
        Voices soft, loud;
        bool compensates;
        int32_t blockSize, upsampling;
        double most; // dB above the louder of both
    } cases[] = {
        {"AGC", {3, 1, -12}, {3, 1, 12}, true, 64, 1, 3},
        {"AGC and another latency", {3, 1, -12}, {2, 1, 12}, true, 1024, 1, 3},
        {"AGC and upsampling", {3, 1, -12}, {3, 1, 12}, true, 1024, 2, 3},
        {"AGC and grains", {1, 1, -12}, {1, 1, 12}, true, 64, 1, 4},
        {"output gain", {3, 5, -7}, {3, 1, 0}, false, 64, 1, 2},
        {"output gain in long blocks", {3, 5, -7}, {3, 1, 0}, false, 1024, 1, 2},
    };
    for (const auto& [name, soft, loud, compensates, size, factor, most] : cases) {
        SCOPED_TRACE(name);
        blockSize = size;
        const auto plugin = MakePlugin();
        plugin->SetHostSampleRate(sampleRate);
        Apply(*plugin, soft);
        plugin->SelectSlot(1);
        Apply(*plugin, loud);
        plugin->SelectSlot(0);
        plugin->settings.gainCompensation = compensates;
        plugin->upsampling = factor;
        plugin->UpdateUpsamplingFactor();
        plugin->InitProcessing();
        Play(*plugin, compensates ? 2.5 : 0.2);
        double before = GetHighest(Play(*plugin, 0.2));
        for (const int32_t slot : {1, 0, 1}) {
            plugin->SelectSlot(slot);
            const double change = GetHighest(Play(*plugin, 0.3));
            Play(*plugin, compensates ? 1 : 0.1);
            allocationCount = 0;
            const double after = GetHighest(Play(*plugin, 0.2));
            EXPECT_EQ(allocationCount, 0);
            EXPECT_LT(change - std::max(before, after), most) << "to " << slot;
            before = after;
        }
    }
}
