/*
 * Runs blocks through a test plug-in as a host would and compares the samples that come out with
 * what channel mode, bypass, latency, upsampling and parameters call for. Tones makes the input,
 * Pointers lays the channels out in groups for the host call, and Render sends a sound through in
 * blocks of changing length. Tests configure the plug-in first, often finish with InitProcessing,
 * and then call ProcessHostBlock. Two of them hold the plug-in's lock on one thread while another
 * plays, to see what a block does that cannot get in.
 */
#include "tests/AllocationCounter.h"
#include "tests/ScratchFolder.h"
#include "tests/TextPrinting.h"
#include "tests/plugin/TestPlugin.h"

#include "io/module/Module.h"

#include <cmath>
#include <functional>
#include <numbers>
#include <optional>
#include <thread>

namespace {

using Channel = std::vector<float>;
using Channels = std::vector<Channel>;

// A tone for each channel, all different.
Channels Tones(int channels, int count)
{
    Channels tones(channels, Channel(count));
    for (int channel = 0; channel < channels; ++channel) {
        for (int i = 0; i < count; ++i) {
            // Level, pitch and phase depend on the channel: at 48 kHz the first has 300 Hz at 0.5
            // and the second 400 Hz at 0.25. Swapped or mixed channels therefore show up in a
            // comparison.
            tones[channel][i] = static_cast<float>(0.5 / (channel + 1)
                * std::sin(2 * std::numbers::pi * (300 + 100 * channel) * i / 48000 + channel));
        }
    }
    return tones;
}

// The places of a block's channels, groups of 8.
struct Pointers {
    Pointers() = default;
    // Holds pointers into the channels, which must outlive it and keep their size.
    Pointers(Channels& channels, int groupSize, int offset)
    {
        for (size_t i = 0; i < channels.size(); ++i) {
            // With a groupSize of 2, channel 3 is the second of the second group and goes to
            // kGroupStride + 1. Places without a channel stay null.
            at[i / groupSize * kGroupStride + i % groupSize] = channels[i].data() + offset;
        }
    }
    float* at[kMostChannels] = {};
};

enum class Buffers { Apart, InPlace };
enum class Events { None, InEachBlock };

// Runs a sound through the plug-in in blocks of 1 to 8192 samples.
Channels Render(
    TestPlugin& plugin, Channels input, Buffers buffers = Buffers::Apart, Events events = Events::None)
{
    // The lengths repeat in turn and the last block is cut to what remains, so the plug-in meets
    // jumps between very short and very long blocks.
    static constexpr int lengths[] = {1, 8192, 64, 3, 700, 17, 2500, 2, 333};
    const int groupSize = plugin.GetLayout().groupSize;
    const int total = static_cast<int>(input[0].size());
    const Channels original = input;
    // The 0.7 shows where Replace leaves a sample unwritten.
    Channels output(plugin.GetLayout().outputNames.GetCount(), Channel(total, 0.7f));
    for (int offset = 0, i = 0; offset < total; ++i) {
        const int count = std::min(lengths[i % std::size(lengths)], total - offset);
        const Pointers inputs(input, groupSize, offset);
        const Pointers outputs(buffers == Buffers::InPlace ? input : output, groupSize, offset);
        if (events == Events::InEachBlock) {
            plugin.AddInputEvent({count / 2, YMIDIMessage{0xC0}});
        }
        plugin.ProcessHostBlock(inputs.at, outputs.at, count, YOutputMode::Replace);
        offset += count;
    }
    if (buffers == Buffers::InPlace) {
        return input;
    }
    EXPECT_EQ(input, original) << "hosts share their input buffers";
    return output;
}

} // namespace

class YProcessingFrameTest : public testing::Test {
protected:
    const ScratchFolder folder;
    const YModuleHold module;
};

TEST_F(YProcessingFrameTest, GivesEveryModeItsPartOfTheSoundInTime)
{
    using Mode = YChannelMode;
    // One setup and the sample expected from it. The function gets the input of all channels at
    // the moment being heard, as the modes for middle and sides need both of a pair.
    struct Case {
        const char* name;
        int groupSize;
        Mode mode;
        int factor;
        bool bypass;
        // Counted at the raised sample rate: 200 samples at factor 2 are 100 of the host, and 768
        // more for upsampling make the total 868. With the bypass on, the upsampling part is 384,
        // so 40 at factor 4 give 10 + 384 = 394.
        int latency; // of the plug-in
        int total; // in samples of the host
        std::function<float(const float* x, int channel)> expected;
    };
    constexpr float gain = 0.25f;
    const auto all = [](const float* x, int channel) { return gain * x[channel]; };
    const auto none = [](const float* x, int channel) { return x[channel]; };
    const auto left = [](const float* x, int channel) { return channel == 0 ? gain * x[0] : x[1]; };
    const auto right = [](const float* x, int channel) { return channel == 1 ? gain * x[1] : x[0]; };
    const auto middle = [](const float* x, int channel) {
        // For x = {0.5, 0.1}, mid is 0.3 and side 0.2. Just mid takes the gain, so left becomes
        // 0.075 + 0.2 = 0.275 and right 0.075 - 0.2 = -0.125.
        const float mid = (x[0] + x[1]) / 2, side = (x[0] - x[1]) / 2;
        return gain * mid + (channel == 0 ? side : -side);
    };
    const auto sides = [](const float* x, int channel) {
        const float mid = (x[0] + x[1]) / 2, side = (x[0] - x[1]) / 2;
        return mid + gain * (channel == 0 ? side : -side);
    };
    const Case cases[] = {
        {"left and right", 2, Mode::LeftAndRight, 1, false, 0, 0, all},
        {"delayed", 2, Mode::LeftAndRight, 1, false, 100, 100, all},
        {"left", 2, Mode::Left, 1, false, 64, 64, left},
        {"right", 2, Mode::Right, 1, false, 64, 64, right},
        {"middle", 2, Mode::Mono, 1, false, 64, 64, middle},
        {"sides", 2, Mode::Stereo, 1, false, 64, 64, sides},
        {"middle and sides", 2, Mode::MonoAndStereo, 1, false, 0, 0, all},
        {"right turned over", 2, Mode::LeftAndRightNegative, 1, false, 0, 0,
            [](const float* x, int channel) { return channel == 0 ? gain * x[0] : -gain * x[1]; }},
        {"bypass", 2, Mode::LeftAndRight, 1, true, 0, 0, none},
        {"delayed bypass", 2, Mode::Mono, 1, true, 100, 100, none},
        {"upsampled", 2, Mode::LeftAndRight, 2, false, 0, 768, all},
        {"upsampled sides", 2, Mode::Stereo, 2, false, 200, 868, sides},
        {"upsampled far", 2, Mode::Left, 8, false, 0, 768, left},
        {"upsampled bypass", 2, Mode::LeftAndRight, 4, true, 40, 394, none},
        {"mono", 1, Mode::Mono, 1, false, 10, 10, all},
        {"eight channels", 8, Mode::Surround, 1, false, 50, 50,
            [](const float* x, int channel) {
                // Channels 2 and 5 are switched off in surroundChannels below, so they keep their
                // level but are still delayed.
                return (channel == 2 || channel == 5 ? 1 : gain) * x[channel];
            }},
        {"eight channels upsampled", 8, Mode::Surround, 2, false, 50, 793,
            [](const float* x, int channel) {
                return (channel == 2 || channel == 5 ? 1 : gain) * x[channel];
            }},
        {"eight channels, left", 8, Mode::Left, 1, false, 50, 50,
            [](const float* x, int channel) { return (channel == 0 ? gain : 1) * x[channel]; }},
    };
    for (const Case& each : cases) {
        for (const Buffers buffers : {Buffers::Apart, Buffers::InPlace}) {
            SCOPED_TRACE(each.name);
            TestPlugin plugin({.groupSize = each.groupSize, .latency = each.latency});
            plugin.gain = gain;
            plugin.settings.channelMode = each.mode;
            plugin.settings.bypass = each.bypass;
            plugin.settings.surroundChannels[2] = false;
            plugin.settings.surroundChannels[5] = false;
            plugin.SetHostSampleRate(48000);
            plugin.SetUpsamplingFactor(each.factor);
            plugin.InitProcessing();
            // The comparison below shifts the input by this total, so a wrong latency ends the
            // test here instead of showing up as an error in the samples.
            ASSERT_EQ(plugin.ComputeLatency(), each.total);

            const Channels input = Tones(each.groupSize, 16000);
            const Channels output = Render(plugin, input, buffers, Events::InEachBlock);
            for (int channel = 0; channel < each.groupSize; ++channel) {
                // Upsampling filters need a while for the tone to settle.
                const int settled = each.total + (each.factor > 1 ? 2000 : 0);
                float error = 0;
                for (int i = settled; i < 16000; ++i) {
                    float x[kGroupStride];
                    for (int c = 0; c < each.groupSize; ++c) {
                        x[c] = input[c][i - each.total];
                    }
                    error = std::max(error, std::abs(output[channel][i] - each.expected(x, channel)));
                }
                EXPECT_LT(error, each.factor > 1 ? 1e-3 : 1e-6) << "channel " << channel;
            }
        }
    }
}

TEST_F(YProcessingFrameTest, LetsThePluginAlignTheChannelThatPasses)
{
    class AligningPlugin : public TestPlugin {
        void ProcessBypassed(float* samples, int32_t count, int32_t channel) override
        {
            // In the mode Right it is the left channel that passes, yet it comes with the number 1
            // and not 0.
            EXPECT_EQ(channel, 1);
            VectorScale(samples, count, -1);
        }
    } plugin;
    plugin.settings.channelMode = YChannelMode::Right;
    plugin.InitProcessing();
    float left[] = {0.25f}, right[] = {0.5f};
    float* const channels[] = {left, right};
    plugin.ProcessHostBlock(channels, channels, 1, YOutputMode::Replace);
    EXPECT_FLOAT_EQ(left[0], -0.25f);
    EXPECT_FLOAT_EQ(right[0], 0.5f);
}

TEST_F(YProcessingFrameTest, MakesUpForChannelsThatTheHostLacks)
{
    TestPlugin plugin({.inputGroups = 2, .outputGroups = 3});
    plugin.gain = 2;
    plugin.SetHostChannelsPerGroup(1, 2);
    float main[] = {0.1f, 0.2f}, outputs[6][2];
    Pointers in, out;
    in.at[0] = main; // one channel, and no second group
    for (int i = 0; i < 6; ++i) {
        std::fill_n(outputs[i], 2, 9.0f);
        out.at[i / 2 * kGroupStride + i % 2] = outputs[i];
    }
    plugin.ProcessHostBlock(in.at, out.at, 2, YOutputMode::Replace);
    for (int i = 0; i < 6; ++i) {
        // The single input feeds both sides of the first group, 2 * 0.2 = 0.4, and the other
        // groups are silent. Adding 1 is what lets EXPECT_FLOAT_EQ check for silence: it allows a
        // few units in the last place, so next to 0 it would reject even a tiny remainder.
        EXPECT_FLOAT_EQ(outputs[i][1] + 1, i < 2 ? 1.4f : 1.0f) << "output " << i;
    }

    // No inputs at all count as silence, and Replace still has to overwrite the outputs.
    plugin.ProcessHostBlock(nullptr, out.at, 2, YOutputMode::Replace);
    EXPECT_NEAR(outputs[0][1], 0, 1e-12);

    plugin.SetHostChannelsPerGroup(-1, -1);
    plugin.settings.channelMode = YChannelMode::Mono;
    plugin.InitProcessing();
    out.at[1] = nullptr;
    out.at[kGroupStride] = nullptr;
    plugin.ProcessHostBlock(in.at, out.at, 2, YOutputMode::Replace);
    // The first input stands in for the missing second: mid is 0.2 and side 0, which gives 2 * 0.2
    // = 0.4. A silent second one would give 2 * 0.1 + 0.1 = 0.3.
    EXPECT_FLOAT_EQ(outputs[0][1], 0.4f);

    // A host that plays one channel only may give its buffer for both.
    for (float* const second : {static_cast<float*>(nullptr), outputs[0]}) {
        const float pair[2][2] = {{0.1f, 0.2f}, {0.3f, 0.4f}};
        plugin.settings.channelMode = YChannelMode::LeftAndRight;
        plugin.InitProcessing();
        out.at[1] = second;
        in.at[0] = const_cast<float*>(pair[0]);
        in.at[1] = const_cast<float*>(pair[1]);
        plugin.ProcessHostBlock(in.at, out.at, 2, YOutputMode::Replace);
        // The left channel wins, 2 * 0.2 = 0.4. Writing the right one last into the shared buffer
        // would leave 0.8, and the mean of both would be 0.6.
        EXPECT_FLOAT_EQ(outputs[0][1], 0.4f);
    }

    // Nothing is expected of these calls but that they return: no samples, no outputs, and a first
    // output that is null.
    plugin.ProcessHostBlock(in.at, out.at, 0, YOutputMode::Replace);
    plugin.ProcessHostBlock(in.at, nullptr, 2, YOutputMode::Replace);
    out.at[0] = nullptr;
    plugin.ProcessHostBlock(in.at, out.at, 2, YOutputMode::Replace);
}

TEST_F(YProcessingFrameTest, PlaysAMonoSoundOnBothSides)
{
    const struct {
        int groupSize;
        YChannelMode mode;
        // What the right output gets from a mono input: a copy of it, except in Surround, where
        // the sound stays in the first channel.
        float right;
    } cases[] = {
        {2, YChannelMode::LeftAndRight, 0.5f},
        {8, YChannelMode::LeftAndRight, 0.5f},
        {8, YChannelMode::Mono, 0.5f},
        {8, YChannelMode::Surround, 0},
    };
    for (const auto& each : cases) {
        TestPlugin plugin({.groupSize = each.groupSize});
        plugin.settings.channelMode = each.mode;
        plugin.SetHostChannelsPerGroup(1, 2);
        float sound = 0.5f, left = 9, right = 9;
        float *const inputs[kGroupStride] = {&sound}, *const outputs[kGroupStride] = {&left, &right};
        plugin.ProcessHostBlock(inputs, outputs, 1, YOutputMode::Replace);
        EXPECT_FLOAT_EQ(left, 0.5f);
        EXPECT_NEAR(right, each.right, 1e-6) << each.groupSize << ToStd(GetChannelModeName(each.mode));
    }
}

TEST_F(YProcessingFrameTest, AddsToWhatTheHostHas)
{
    TestPlugin plugin;
    plugin.gain = 0.5;
    for (const int factor : {1, 2}) {
        for (const bool bypass : {false, true}) {
            plugin.SetUpsamplingFactor(factor);
            plugin.settings.highQualityUpsampling = false; // no latency
            plugin.settings.bypass = bypass;
            plugin.InitProcessing();
            Channels input(2, Channel(4000, 0.2f)), output(2, Channel(4000, 1.0f));
            const Pointers in(input, 2, 0), out(output, 2, 0);
            plugin.AddInputEvent({2000, YMIDIMessage{0xC0}}); // at which the block is cut
            plugin.ProcessHostBlock(in.at, out.at, 4000, YOutputMode::Add);
            // The host's 1 plus 0.2 in bypass, or plus 0.2 * 0.5 when processed. The two places
            // lie before and after the cut, so a piece left out or added twice would show.
            for (const int i : {1900, 3999}) {
                EXPECT_NEAR(output[1][i], bypass ? 1.2f : 1.1f, 1e-4) << factor;
            }
        }
    }
}

TEST_F(YProcessingFrameTest, LeadsParametersToTheirNewValuesWithinABlock)
{
    TestPlugin plugin;
    plugin.notesParts = true;
    plugin.InitProcessing();
    // At tempo 60 a beat lasts one second, so the position grows by count / 44100 from one part to
    // the next.
    plugin.hostTime.tempo = 60;
    plugin.hostTime.position = 8;
    Channels sound(2, Channel(44100));
    const auto process = [&](int count) {
        plugin.parts.clear();
        const Pointers channels(sound, 2, 0);
        plugin.ProcessHostBlock(channels.at, channels.at, count, YOutputMode::Replace);
    };
    process(300);
    ASSERT_EQ(plugin.parts.size(), 1u) << "nothing moves";

    plugin.SetParameter(TestPlugin::Gain, 1, YParameterChange::Notify); // from 1 to 2
    process(300);
    ASSERT_EQ(plugin.parts.size(), 2u);
    // The moving parameter cuts the block of 300 after 256 samples, and each part gets the value
    // that holds at its start: 1, then 1 + 256 / 300 = 1.853. The target of 2 is reached at the
    // end of the block.
    EXPECT_EQ(plugin.parts[0].count, 256);
    EXPECT_DOUBLE_EQ(plugin.parts[0].gain, 1);
    EXPECT_DOUBLE_EQ(plugin.parts[0].position, 8);
    EXPECT_EQ(plugin.parts[1].count, 44);
    EXPECT_NEAR(plugin.parts[1].gain, 1 + 256 / 300.0, 1e-9);
    EXPECT_DOUBLE_EQ(plugin.parts[1].position, 8 + 256 / 44100.0);
    EXPECT_EQ(plugin.gain, 2);

    plugin.SetParameter(TestPlugin::Gain, 0, YParameterChange::Notify);
    process(100);
    process(300);
    EXPECT_EQ(plugin.parts.size(), 1u) << "a short block has taken the value at once";

    plugin.SetParameter(TestPlugin::Gain, 1, YParameterChange::Notify);
    // Without this the new value would be led in gradually and cut the block in two.
    plugin.RestartParameterRamps();
    process(300);
    EXPECT_EQ(plugin.parts.size(), 1u);

    plugin.limits.most = 100;
    // With limits.most at 100 the block is cut even though no parameter moves: 100 + 100 + 50.
    process(250);
    ASSERT_EQ(plugin.parts.size(), 3u);
    EXPECT_EQ(plugin.parts[2].count, 50);
}

TEST_F(YProcessingFrameTest, LetsThePluginChangeAsAWholeAtTheStartOfABlock)
{
    TestPlugin plugin;
    plugin.notesParts = true;
    int32_t factor = 1;
    plugin.onBlock = [&] { plugin.SetUpsamplingFactor(factor = factor % 4 + 1); };
    Render(plugin, Tones(2, 30000));
    ASSERT_GE(plugin.parts.size(), 4u);
    // A part is the host's length times the factor that onBlock has set in the very same block;
    // the factor before it would give 1 * 1 here. The factors run 2, 3, 4 and back to 1.
    EXPECT_EQ(plugin.parts[0].count, 2 * 1);
    EXPECT_EQ(plugin.parts[1].count, 3 * 8192);
    EXPECT_EQ(plugin.parts[2].count, 4 * 64);
    EXPECT_EQ(plugin.parts[3].count, 3);
}

TEST_F(YProcessingFrameTest, IsSilentWhileThePluginChanges)
{
    TestPlugin plugin;
    plugin.InitProcessing();
    // Held by this thread, which is why the block that must fail runs on another.
    std::optional<YAudioPlugin::LockAll> lock(plugin);
    Channels shared(1, Channel(10, 0.5f)), apart(1, Channel(10, 0.5f));
    Pointers in(shared, 2, 0), out(shared, 2, 0);
    out.at[1] = apart[0].data();
    const auto process = [&] { plugin.ProcessHostBlock(in.at, out.at, 10, YOutputMode::Replace); };
    std::thread([&] { EXPECT_EQ(MessageOf(process), "Could not acquire mutex."); }).join();
    // The output that shares its buffer with the input keeps that sound, while the separate one is
    // cleared instead of being left with what it held.
    EXPECT_EQ(shared[0], Channel(10, 0.5f));
    EXPECT_EQ(apart[0], Channel(10, 0.0f));

    lock.reset();
    process();
    EXPECT_FLOAT_EQ(shared[0][9], 0.5f);
}

TEST_F(YProcessingFrameTest, FadesAroundBlocksThatFindThePluginChanging)
{
    constexpr int kBlock = 64, kTotal = 50 * kBlock;
    TestPlugin plugin({.latency = 1000}); // by which it also plays the gap in its input later
    plugin.InitProcessing();
    Channels input = Tones(2, kTotal), output(2, Channel(kTotal));
    for (int offset = 0; offset < kTotal; offset += kBlock) {
        std::optional<YAudioPlugin::LockAll> change;
        // These two blocks, samples 1920 to 2047, find the plug-in locked. The latency brings the
        // gap they leave in the input to 2920 to 3047, still within the 3200 samples checked.
        if (offset / kBlock == 30 || offset / kBlock == 31) {
            change.emplace(plugin);
        }
        std::thread([&] {
            const Pointers in(input, 2, offset), out(output, 2, offset);
            try {
                plugin.ProcessHostBlock(in.at, out.at, kBlock, YOutputMode::Replace);
            } catch (const YException&) {
                EXPECT_TRUE(change);
            }
        }).join();
    }
    EXPECT_EQ(output[0][31 * kBlock + 10], 0);
    for (const Channel& channel : output) {
        // The delayed tone starts at 1000 and may jump there. Later it moves by at most about 0.02
        // a sample, 0.5 * 2 * pi * 300 / 48000, so 0.04 leaves room for a fade but hardly for a
        // cut.
        for (int i = 1100; i < kTotal; ++i) {
            ASSERT_NEAR(channel[i], channel[i - 1], 0.04) << i;
        }
    }
}

TEST_F(YProcessingFrameTest, BearsChangesFromOtherThreads)
{
    TestPlugin plugin({.latency = 10});
    plugin.InitProcessing();
    plugin.StartAutomationUpdates();
    std::thread audio([&] {
        Channels sound = Tones(2, 300);
        const Pointers channels(sound, 2, 0);
        for (int block = 0; block < 500; ++block) {
            // A block that finds the plug-in locked throws, and an exception leaving a thread's
            // function would end the program.
            RunGuarded("audio",
                [&] { plugin.ProcessHostBlock(channels.at, channels.at, 300, YOutputMode::Replace); });
        }
    });
    for (int change = 0; change < 50; ++change) {
        plugin.SetParameter(TestPlugin::Gain, change / 50.0, YParameterChange::Notify);
        plugin.settings.channelMode = static_cast<YChannelMode>(change % 8);
        plugin.settings.bypass = change % 3 == 0;
        plugin.SetHostSampleRate(44100 + change);
        plugin.SetHostChannelsPerGroup(change % 3 - 1, 2 - change % 2);
        plugin.SetUpsamplingFactor(1 + change % 3);
    }
    audio.join();
    // The last change is number 49, and 1 + 49 % 3 = 2. The sound played meanwhile is not checked.
    EXPECT_EQ(plugin.GetUpsamplingFactor(), 2);
}

TEST_F(YProcessingFrameTest, GoesOnWithoutAGapWhenABypassComesOrGoes)
{
    constexpr int kTotal = 48000;
    constexpr float kLowest = 0.4f;
    for (const int latency : {0, 2048}) {
        for (const int delay : {latency, 3000}) { // grains sound later than their latency says
            for (const int block : {64, 1024, 8192}) {
                SCOPED_TRACE(testing::Message() << latency << ", " << delay << ", " << block);
                class LatePlugin : public TestPlugin {
                public:
                    using TestPlugin::TestPlugin;
                    int32_t GetLatency() const override { return reportedLatency; }
                    int32_t GetTailSize() const override { return 4096; }
                    // This latency is TestPlugin's member, not the loop's variable: the plug-in
                    // claims to know its latency just when the reported one equals it.
                    bool KnowsLatency() const override { return reportedLatency == latency; }
                    int32_t reportedLatency = 0;
                } plugin({.latency = delay});
                plugin.reportedLatency = latency;
                plugin.InitProcessing();

                Channels sound(2, Channel(kTotal, 0.5f));
                float lowest = 1, largestStep = 0;
                for (int offset = 0; offset + block <= kTotal; offset += block) {
                    plugin.settings.bypass = offset / 6000 % 2 == 1; // also before the last change has ended
                    const Pointers channels(sound, 2, offset);
                    plugin.ProcessHostBlock(channels.at, channels.at, block, YOutputMode::Replace);
                }
                // Until then the delayed sound has yet to arrive. Processed and bypassed sound are
                // both a constant 0.5, so a dip or step afterwards comes from the change between
                // them.
                for (int i = std::max(latency, delay) + 1; i < kTotal; ++i) {
                    lowest = std::min(lowest, sound[1][i]);
                    largestStep = std::max(largestStep, std::abs(sound[1][i] - sound[1][i - 1]));
                }
                EXPECT_GT(lowest, kLowest);
                EXPECT_LT(largestStep, 0.01f);
            }
        }
    }
}

TEST_F(YProcessingFrameTest, BringsSoftSoundsBackInTimeAfterABypass)
{
    struct SoftPlugin : TestPlugin {
        using TestPlugin::TestPlugin;
        bool KnowsLatency() const override { return knowsLatency; }
        bool knowsLatency = true;
    };
    constexpr int kLatency = 2000;
    for (const bool knowsLatency : {true, false}) {
        for (const int block : {64, 1024}) {
            SCOPED_TRACE(testing::Message() << knowsLatency << ", " << block);
            SoftPlugin plugin({.latency = kLatency});
            plugin.gain = 0.1;
            plugin.knowsLatency = knowsLatency;
            plugin.settings.bypass = true;
            plugin.SetHostSampleRate(48000);
            plugin.InitProcessing();
            Channels sound(2, Channel(40 * 1024, 0.5f));
            for (int offset = 0; offset < 40 * 1024; offset += block) {
                plugin.settings.bypass = offset < 8 * 1024;
                const Pointers channels(sound, 2, offset);
                plugin.ProcessHostBlock(channels.at, channels.at, block, YOutputMode::Replace);
            }
            const auto start = sound[0].begin() + 8 * 1024;
            // Processed sound is 0.05 and bypassed sound 0.5, so the first sample below 0.06 tells
            // when the processed one has taken over.
            const auto arrival = std::find_if(start, sound[0].end(), [](float s) { return s < 0.06f; });
            EXPECT_NEAR(start[kLatency], 0.5, 1e-3) << "no gap";
            // A plug-in that does not know its latency is granted 16000 samples more. If the soft
            // sound did not come at all, arrival would be the end, 32768 samples on, and fail as
            // well.
            EXPECT_LT(arrival - start, knowsLatency ? kLatency + 1000 : kLatency + 17000);
        }
    }
}

TEST_F(YProcessingFrameTest, FollowsANewLatencyAtOnceInAnExport)
{
    TestPlugin plugin;
    plugin.settings.channelMode = YChannelMode::Left;
    plugin.rendersOffline = true;
    plugin.InitProcessing();
    Channels sound = Tones(2, 6400);
    const Channels input = sound;
    for (int offset = 0; offset < 6400; offset += 64) {
        plugin.latency = offset < 640 ? 0 : 200;
        const Pointers channels(sound, 2, offset);
        plugin.ProcessHostBlock(channels.at, channels.at, 64, YOutputMode::Replace);
    }
    // The new latency comes at 640, without another InitProcessing, and has five blocks to take
    // hold. From 960 on the right channel must lag by exactly 200.
    for (int i = 960; i < 6400; ++i) {
        ASSERT_NEAR(sound[1][i], input[1][i - 200], 1e-6) << "the channel that passes: " << i;
    }
}

TEST_F(YProcessingFrameTest, ComparesTheLoudnessOfTheSameMoments)
{
    TestPlugin plugin({.latency = 4800});
    plugin.settings.gainCompensation = true;
    plugin.SetHostSampleRate(48000);
    plugin.InitProcessing();
    Channels input = Tones(2, 96000);
    for (Channel& channel : input) {
        std::fill_n(channel.begin() + 48000, 48000, 0.0f);
    }
    const Channels output = Render(plugin, input);
    // From i = 43200 on, sample i + 4800 of the output is played while the input is already
    // silent. Weighing the two without the delay would turn this tail down.
    for (int i = 40000; i < 48000; ++i) {
        ASSERT_NEAR(output[0][i + 4800], input[0][i], 1e-3) << "the input has fallen silent by then: " << i;
    }
}

TEST_F(YProcessingFrameTest, RecoversFromBrokenSamples)
{
    constexpr int kCount = 4410;
    for (const int factor : {1, 2}) {
        TestPlugin plugin;
        plugin.gain = 2;
        plugin.settings.gainCompensation = true; // makes up for it
        plugin.settings.highQualityUpsampling = false; // the filters are recursive then
        plugin.SetUpsamplingFactor(factor);
        plugin.InitProcessing();
        const auto process = [&](float broken) {
            Channels sound = Tones(2, kCount);
            // One sample near the start and one at the very end, so that the damage can spread
            // within the block and into the next.
            sound[0][7] = sound[1][kCount - 1] = broken;
            const Pointers channels(sound, 2, 0);
            plugin.ProcessHostBlock(channels.at, channels.at, kCount, YOutputMode::Replace);
            return sound;
        };
        // 1e38 is finite, but its square overflows a float.
        for (const float broken : {NAN, -INFINITY, 1e38f}) {
            process(broken);
        }
        for (int block = 0; block < 10; ++block) {
            process(0);
        }
        // The gain of 2 and its compensation cancel out, so the plain tone is expected once ten
        // blocks have let the measurement settle.
        EXPECT_NEAR(process(0)[0][1000], Tones(1, kCount)[0][1000], 0.05) << factor;
    }
}

TEST_F(YProcessingFrameTest, AllocatesNothingOnceItIsSetUp)
{
    for (const int factor : {1, 4}) {
        TestPlugin plugin({.groupSize = 8, .inputGroups = 2, .latency = 300});
        plugin.settings.gainCompensation = true;
        plugin.settings.channelMode = YChannelMode::Surround;
        plugin.settings.surroundChannels[0] = false;
        plugin.SetUpsamplingFactor(factor);
        plugin.InitProcessing();
        Channels sound = Tones(16, 1024);
        // Made after the set-up and the test's own buffers, so that those are not counted;
        // Pointers has a fixed array and allocates nothing.
        const AllocationCounter allocations;
        for (const int count : {1, 1024, 64, 1000}) {
            const Pointers channels(sound, 8, 0);
            plugin.SetParameter(TestPlugin::Gain, count / 1024.0, YParameterChange::Notify);
            // The third block goes into the bypass and the fourth out of it, so both changes are
            // covered along with the moving gain.
            plugin.settings.bypass = count == 64;
            plugin.ProcessHostBlock(channels.at, channels.at, count, YOutputMode::Replace);
            plugin.RequestAutomationUpdate(*plugin.GetAutomationAdapters()[0]);
        }
        EXPECT_EQ(allocations.GetCount(), 0) << factor;
    }
}
