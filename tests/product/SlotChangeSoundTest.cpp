/*
 * Listens for clicks, gaps and level steps when the settings change under running sound. Each test
 * sets up a plugin for a sample rate and block size, plays two steady tones, makes the change and
 * plays on, while the fixture gathers the output of both channels. The gathered sound is then
 * searched from about the moment of the change. Memory allocations are counted inside the
 * processing calls only, so setting up and changing may allocate.
 */
#include "tests/product/ProductTest.h"

#include "adapter/YGainMeasurement.h"
#include "effect/PitchParameters.h"
#include "tests/AllocationCounter.h"

#include <cmath>
#include <span>

namespace {

using Kind = YBandCrossover::Kind;
using Slope = YBandCrossover::Slope;

// What a test case varies; rows name just the members that differ from these defaults.
struct Settings {
    int32_t bands = 1;
    Kind crossover = Kind::Analog;
    Slope slope = Slope::Slope24;
    int32_t mode = 3;
    double dryWet = 2;
};

// Writes into the live slot, so the wanted slot must be selected first. The bands are made before
// the loop, which reaches into each of them.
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
        // The values above are written straight into the descriptors, so the effect has to be
        // told.
        plugin.bands[i].effect->OnParametersChanged();
    }
}

} // namespace

class SlotChangeSound : public ProductTest {
protected:
    // Two tones.
    void Play(YCorvelleAudioEffectPlugin& plugin, double seconds)
    {
        // Plays whole blocks, so the length is rounded up: 0.307 s at 44100 Hz is 13538 samples,
        // which makes 212 blocks of 64, or 13568.
        for (int32_t left = static_cast<int32_t>(seconds * sampleRate); left > 0; left -= blockSize) {
            std::vector<float> input(static_cast<size_t>(blockSize)), outputs[] = {input, input};
            for (float& sample : input) {
                // The time runs on from call to call, so the input itself has no jump where the
                // settings change.
                time += 1 / sampleRate;
                sample = static_cast<float>(
                    0.3 * std::sin(2 * M_PI * 220 * time) + 0.3 * std::sin(2 * M_PI * 331 * time));
            }
            const float* const inputs[kGroupStride] = {input.data(), input.data()};
            float* const channels[kGroupStride] = {outputs[0].data(), outputs[1].data()};
            // Counting starts after the buffers are made and is read before the sound is stored,
            // so only the plugin's own allocations count.
            const AllocationCounter allocations;
            plugin.ProcessHostBlock(inputs, channels, blockSize, YOutputMode::Replace);
            allocationCount += allocations.GetCount();
            for (size_t c = 0; c < 2; ++c) {
                sound[c].insert(sound[c].end(), outputs[c].begin(), outputs[c].end());
            }
        }
    }

    // The sharpest corner since a moment, as a jump of the same height would make it.
    float FindLargestJump(size_t start) const
    {
        float largest = 0;
        for (const std::vector<float>& samples : sound) {
            for (size_t i = start; i < samples.size(); ++i) {
                // The second difference: samples 0, 0, h give h, while a smooth tone gives little,
                // about 0.001 for the input at 44100 Hz. It reads two samples back, so the start
                // must be at least 2.
                largest = std::max(largest, std::abs(samples[i] - 2 * samples[i - 1] + samples[i - 2]));
            }
        }
        return largest;
    }

    double sampleRate = 0;
    int32_t blockSize = 0;
    double time = 0;
    int allocationCount = 0; // in blocks
    std::vector<float> sound[2];
};

TEST_F(SlotChangeSound, HasNoJumps)
{
    const struct {
        const char* name;
        Settings from, to;
        // Runs with the first slot live, after both are set up; by default it does nothing.
        void (*prepare)(YCorvelleAudioEffectPlugin& plugin) = [](YCorvelleAudioEffectPlugin&) {};
    } cases[] = {
        {"more bands", {.bands = 1}, {.bands = 6}},
        {"fewer bands", {.bands = 2}, {.bands = 1}},
        {"another slope", {.bands = 3, .slope = Slope::Slope12}, {.bands = 3, .slope = Slope::Slope120}},
        {"another crossover", {.bands = 2}, {.bands = 2, .crossover = Kind::LinearPhase}},
        {"dry/wet without latency", {.mode = 1}, {.mode = 1, .dryWet = 0.3}},
        {"without latency", {.mode = 3}, {.mode = 1, .dryWet = 1}},
        {"with latency", {.mode = 0, .dryWet = 1}, {.mode = 3}},
        {"another latency", {.mode = 3}, {.mode = 5}},
        {"another latency beside a channel that passes", {.mode = 3}, {.mode = 1},
            [](YCorvelleAudioEffectPlugin& p) { p.settings.channelMode = YChannelMode::Left; }},
        {"another latency and AGC", {.mode = 3}, {.mode = 1},
            [](YCorvelleAudioEffectPlugin& p) { p.settings.gainCompensation = true; }},
        {"another latency and upsampling", {.mode = 3}, {.mode = 1},
            [](YCorvelleAudioEffectPlugin& p) { p.SetUpsamplingFactor(2); }},
        {"bypassed", {.mode = 3}, {.mode = 4},
            [](YCorvelleAudioEffectPlugin& p) { p.settings.bypass = true; }},
    };
    for (const auto& [rate, size] : {std::pair(44100.0, 64), {96000.0, 1024}}) {
        sampleRate = rate;
        blockSize = size;
        for (const auto& [name, from, to, prepare] : cases) {
            SCOPED_TRACE(testing::Message() << name << " at " << rate);
            const auto plugin = MakePlugin();
            // The rate is set before the slots are filled, and InitProcessing comes last, when all
            // settings stand.
            plugin->SetHostSampleRate(sampleRate);
            Apply(*plugin, from);
            plugin->SelectSlot(1);
            Apply(*plugin, to);
            plugin->SelectSlot(0);
            prepare(*plugin);
            plugin->InitProcessing();
            sound[0].clear();
            sound[1].clear();
            Play(*plugin, 0.307);
            // Index of the first sample after the change. The search also reads the two samples
            // before it, so a jump right at the border is found.
            const size_t change = sound[0].size();
            allocationCount = 0;
            plugin->SelectSlot(1);
            Play(*plugin, 0.307);
            EXPECT_LT(FindLargestJump(change), 0.015);
            // Holds for fewer bands, another slope, another crossover and another dry/wet, where
            // slot 1 has no more bands than slot 0 and the same mode.
            if (to.bands <= from.bands && to.mode == from.mode) { // else the effects may need more
                EXPECT_EQ(allocationCount, 0);
            }
        }
    }
}

TEST_F(SlotChangeSound, GoesOnWhenTheGainCompensationComesOrGoes)
{
    using Plugin = YCorvelleAudioEffectPlugin;
    using Measurement = std::unique_ptr<YGainMeasurement>;
    // Each row says what is on while the first second plays and what the click then does. A
    // measurement is passed by reference, so that a click can begin one that lasts through the
    // following sound, or end the running one.
    static constexpr struct {
        const char* name;
        bool compensates, measures; // before the click
        void (*click)(Plugin& plugin, Measurement& measurement);
    } cases[] = {
        {"AGC", false, false, [](Plugin& plugin, Measurement&) { plugin.settings.gainCompensation = true; }},
        {"AGC off", true, false,
            [](Plugin& plugin, Measurement&) { plugin.settings.gainCompensation = false; }},
        {"Auto", false, false,
            [](Plugin& plugin, Measurement& begun) { begun = std::make_unique<YGainMeasurement>(plugin); }},
        {"the end of Auto", false, true,
            [](Plugin&, Measurement& ended) {
                ended->Apply();
                ended.reset();
            }},
        {"Auto while AGC is on", true, false,
            [](Plugin& plugin, Measurement&) { plugin.ApplyGainCorrection(plugin.TakeMeasuredGain()); }},
    };
    for (const auto& [rate, size] : {std::pair(44100.0, 64), {96000.0, 8192}}) {
        sampleRate = rate;
        blockSize = size;
        const auto window = static_cast<size_t>(0.02 * rate);
        const auto getLevel = [&](size_t start) {
            // The level is the highest sample in the window. The input tones beat at 331 - 220 =
            // 111 Hz, so 20 ms span more than two beats and the level hardly depends on where the
            // window starts.
            return std::ranges::max(std::span(sound[0]).subspan(start, window));
        };
        for (const auto& [name, compensates, measures, click] : cases) {
            SCOPED_TRACE(testing::Message() << name << " at " << rate);
            const auto plugin = MakePlugin();
            plugin->SetHostSampleRate(sampleRate);
            Apply(*plugin, {.mode = 3});
            // 9 dB is nearly three times the amplitude, so a compensation has something to change.
            plugin->outputGain.asFloat.value = 9;
            plugin->settings.gainCompensation = compensates;
            plugin->InitProcessing();
            sound[0].clear();
            sound[1].clear();
            // Declared after the plugin it was made for, so it is destroyed before it.
            Measurement measurement = measures ? std::make_unique<YGainMeasurement>(*plugin) : nullptr;
            Play(*plugin, 1);
            const size_t before = sound[0].size() - window;
            click(*plugin, measurement);
            // The click may allocate, as a new measurement does; the blocks after it may not.
            allocationCount = 0;
            Play(*plugin, 0.5);
            EXPECT_EQ(allocationCount, 0);
            EXPECT_LT(FindLargestJump(before), 0.01);
            const size_t after = sound[0].size() - window;
            // The braces matter: for a list, minmax returns values, while for two temporaries it
            // would return references that dangle.
            const auto [least, most] = std::minmax({getLevel(before), getLevel(after)});
            // Overlapping windows follow the level from before the click to the end. It may move
            // from the old level to the new but not far beyond either: between 0.5 and 1.0 it has
            // to stay above 0.3 and below 1.5.
            for (size_t start = before; start < after; start += window / 4) {
                ASSERT_GT(getLevel(start), 0.6 * least);
                ASSERT_LT(getLevel(start), 1.5 * most);
            }
        }
    }
}

TEST_F(SlotChangeSound, GoesOnWhenAMorphBegins)
{
    for (const auto& [rate, size] : {std::pair(44100.0, 64), {96000.0, 1024}}) {
        sampleRate = rate;
        blockSize = size;
        const auto plugin = MakePlugin();
        plugin->SetHostSampleRate(sampleRate);
        Apply(*plugin, {.bands = 2, .mode = 3});
        plugin->SelectSlot(2);
        // Slot 2 is a corner of the morph and differs in bands, crossover and mode from the live
        // slot 0, so the morph has to bring in other processing while sound runs.
        Apply(*plugin, {.bands = 3, .crossover = Kind::LinearPhase, .mode = 1});
        plugin->SelectSlot(0);
        plugin->InitProcessing();
        sound[0].clear();
        sound[1].clear();
        Play(*plugin, 0.3);
        const size_t opening = sound[0].size();
        plugin->BeginMorph();
        Play(*plugin, 0.3);
        EXPECT_LT(FindLargestJump(opening), 0.015);
        const auto window = static_cast<size_t>(0.01 * rate);
        // A fade to silence and back would pass the search for jumps, so each whole 10 ms after
        // the beginning must also have a peak above 0.1. An incomplete window at the end is left
        // out.
        for (size_t start = opening; start + window <= sound[0].size(); start += window) {
            EXPECT_GT(std::ranges::max(std::span(sound[0]).subspan(start, window)), 0.1)
                << "it is silent at " << static_cast<double>(start - opening) / rate << " s";
        }
    }
}
