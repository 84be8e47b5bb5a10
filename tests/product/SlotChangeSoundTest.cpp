#include "tests/product/ProductTest.h"

#include "effect/PitchParameters.h"

#include <cmath>

namespace {

using Kind = YBandCrossover::Kind;
using Slope = YBandCrossover::Slope;

struct Settings {
    int32_t bands = 1;
    Kind crossover = Kind::Analog;
    Slope slope = Slope::Slope24;
    int32_t mode = 3;
    double dryWet = 2;
};

void Apply(YCorvelleAudioEffectPlugin& plugin, const Settings& settings)
{
    plugin.CreateDefaultBands(settings.bands);
    plugin.ChooseCrossoverSlope(settings.slope);
    plugin.ChooseCrossover(settings.crossover);
    for (int32_t i = 0; i < settings.bands; ++i) {
        YParameterDescriptor* const descriptors = plugin.bands[i].effect->info.descriptors;
        descriptors[PitchParameter::Mode].asEnum.value = settings.mode;
        descriptors[PitchParameter::DryWet].SetFloat(settings.dryWet);
        descriptors[PitchParameter::Semitones].SetInteger(7);
        plugin.bands[i].effect->OnParametersChanged();
    }
}

} // namespace

class SlotChangeSound : public ProductTest {
protected:
    // Two tones.
    void Play(YCorvelleAudioEffectPlugin& plugin, double seconds)
    {
        for (int32_t left = static_cast<int32_t>(seconds * sampleRate); left > 0; left -= blockSize) {
            std::vector<float> input(static_cast<size_t>(blockSize)), output(input), right(input);
            for (float& sample : input) {
                time += 1 / sampleRate;
                sample = static_cast<float>(
                    0.3 * std::sin(2 * M_PI * 220 * time) + 0.3 * std::sin(2 * M_PI * 331 * time));
            }
            const float* const inputs[kGroupStride] = {input.data(), input.data()};
            float* const outputs[kGroupStride] = {output.data(), right.data()};
            plugin.ProcessHostBlock(inputs, outputs, blockSize, YOutputMode::Replace);
            sound.insert(sound.end(), output.begin(), output.end());
        }
    }

    // The sharpest corner since a moment, as a jump of the same height would make it.
    float FindLargestJump(size_t start) const
    {
        float largest = 0;
        for (size_t i = start; i < sound.size(); ++i) {
            largest = std::max(largest, std::abs(sound[i] - 2 * sound[i - 1] + sound[i - 2]));
        }
        return largest;
    }

    double sampleRate = 44100;
    int32_t blockSize = 64;
    double time = 0;
    std::vector<float> sound;
};

TEST_F(SlotChangeSound, HasNoJumps)
{
    const struct {
        const char* name;
        Settings from, to;
    } cases[] = {
        {"more bands", {.bands = 1}, {.bands = 6}},
        {"fewer bands", {.bands = 2}, {.bands = 1}},
        {"another slope", {.bands = 3, .slope = Slope::Slope12}, {.bands = 3, .slope = Slope::Slope120}},
        {"another crossover", {.bands = 2}, {.bands = 2, .crossover = Kind::LinearPhase}},
        {"dry/wet without latency", {.mode = 1}, {.mode = 1, .dryWet = 0.3}},
        {"without latency", {.mode = 3}, {.mode = 1, .dryWet = 1}},
        {"with latency", {.mode = 0, .dryWet = 1}, {.mode = 3}},
        {"another latency", {.mode = 3}, {.mode = 5}},
    };
    for (const auto& [rate, size] : {std::pair(44100.0, 64), {96000.0, 1024}}) {
        sampleRate = rate;
        blockSize = size;
        for (const auto& [name, from, to] : cases) {
            SCOPED_TRACE(testing::Message() << name << " at " << rate);
            const auto plugin = MakePlugin();
            plugin->SetHostSampleRate(sampleRate);
            Apply(*plugin, from);
            plugin->SelectSlot(1);
            Apply(*plugin, to);
            plugin->SelectSlot(0);
            plugin->InitProcessing();
            sound.clear();
            Play(*plugin, 0.307);
            const size_t change = sound.size();
            plugin->SelectSlot(1);
            Play(*plugin, 0.307);
            EXPECT_LT(FindLargestJump(change), 0.015);
        }
    }
}
