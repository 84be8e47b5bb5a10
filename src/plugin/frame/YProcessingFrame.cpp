/*
 * Leads the sound of a host block through bypass, gain compensation, upsampling and channel
 * routing to the plug-in and back. ProcessHostBlock drives this, and a YBlock of pointers goes
 * from step to step, each of which wraps the next one. ChooseChannels and then FitToLatency have
 * to come before it, and isFresh tells the latter whether to start anew or to go on with the
 * present sound. JoinToLastBlock keeps the fate of a block in lastFate, which TakeInputs reads for
 * the next one.
 */
#include "plugin/frame/YProcessingFrame.h"

#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"
#include "plugin/parameters/AutomationUpdateRequestThread.h"

#include <cmath>

// Where the block starts in a channel. One that the host leaves out within a group shares the one before it.
// Null when the host has fewer channels, or lacks the whole group.
template <typename Sample>
static Sample* FindHostChannel(Sample* const* channels, int32_t channel, int32_t hostChannels, int32_t start)
{
    // A count of 0 sets no limit. The first pointer has to be there, since the search below ends
    // at it at the latest: with A, null, B, channel 1 gets A.
    if (!channels[0] || (hostChannels > 0 && channel >= hostChannels)) {
        return nullptr;
    }
    while (!channels[channel]) {
        --channel;
    }
    return channels[channel] + start;
}

static float* FindOutput(const YHostBlock& host, int32_t group, int32_t channel)
{
    return FindHostChannel(host.outputs + group * kGroupStride, channel, host.outputsPerGroup, host.start);
}

// Other plug-ins may hand on NaNs and infinities, which filters would keep for ever.
static void CopySound(float* target, const float* source, int32_t count)
{
    constexpr float kLoudest = 1e6f;
    for (int32_t i = 0; i < count; ++i) {
        // NaN fails the comparison, so it becomes 0 just like infinity. The guard keeps fading
        // sound from ending in denormal numbers, which are slow to compute with.
        target[i] = (std::abs(source[i]) <= kLoudest ? source[i] : 0) + kDenormalGuard;
    }
}

// ---- Getting ready

void YProcessingFrame::ChooseChannels(int32_t newChannelsPerGroup)
{
    router.ChooseMode(plugin.settings, newChannelsPerGroup, plugin.GetLayout().groupSize > 2);
    counts = {plugin.GetInputGroupCount(), plugin.GetOutputGroupCount(), plugin.GetInputChannelCount(),
        plugin.GetOutputChannelCount()};
    channelsPerGroup = std::max(newChannelsPerGroup, counts.GetChannels());
    bypass.Restart();
    // FitToLatency has to follow. It readies the bypass again and, seeing this flag, sets up the
    // upsamplers and the gain for the new channels.
    isFresh = true;
    Reserve(longestBlock);
}

void YProcessingFrame::FitToLatency()
{
    if (isFresh || GetWantedUpsampling() != upsampling) {
        PrepareUpsampling();
    }
    // The router works within the upsampling, so its lengths count upsampled samples: a block of
    // 512 at factor 4 makes 2048. The bypass and the gain compensation count those of the host.
    router.Prepare(counts, plugin.GetLatency(), longestBlock * upsampling.factor);
    latency = plugin.ComputeLatency();
    bypass.Prepare(counts, channelsPerGroup, latency, longestBlock, plugin.GetHostSampleRate());
    // This holds once Process has run. Setup would then forget the levels measured so far and
    // start the gain from 0 in the middle of the sound.
    if (!isFresh) {
        gainCompensation.SetLatency(latency, longestBlock);
    } else {
        gainCompensation.Setup(plugin.GetHostSampleRate(), counts.GetChannels(), latency, longestBlock,
            plugin.settings.gainCompensationSeconds);
    }
}

void YProcessingFrame::Reserve(int32_t count)
{
    longestBlock = std::max(longestBlock, count);
    ForEachChannel(counts.GetGroups(), channelsPerGroup, [&](int32_t place, int32_t, int32_t) {
        for (YArray<float>* buffer : {&inputs[place], &outputs[place]}) {
            if (buffer->GetCount() < longestBlock) {
                buffer->SetCount(longestBlock);
            }
        }
    });
}

void YProcessingFrame::PrepareUpsampling()
{
    upsampling = GetWantedUpsampling();
    upsamplingLatency = 0;
    if (upsampling.factor < 2) {
        return;
    }
    ForEachChannel(counts.GetGroups(), counts.GetChannels(), [&](int32_t place, int32_t, int32_t) {
        if (!upsamplers[place]) {
            upsamplers[place] = std::make_unique<YUpsampler>();
        }
        YUpsampler& upsampler = *upsamplers[place];
        upsampler.Setup(upsampling);
        upsamplingLatency = upsampler.GetLatency();

        // Silence changes nothing, but lets the buffers grow: first a remainder as long as its filters keep
        // one, then a whole block.
        ippsZero_32f(inputs[place].GetItems(), longestBlock);
        for (const int32_t count : {2047 / upsampling.factor, longestBlock}) {
            upsampler.Upsample(inputs[place].GetItems(), count);
            upsampler.Downsample(outputs[place].GetItems(), count, false);
        }
    });
}

bool YProcessingFrame::FitsLatency() const
{
    return plugin.ComputeLatency() == latency && GetWantedUpsampling() == upsampling;
}

YUpsamplingSettings YProcessingFrame::GetWantedUpsampling() const
{
    return {plugin.GetHostSampleRate(), plugin.GetUpsamplingFactor(), plugin.settings.highQualityUpsampling};
}

// ---- The road of a block

void YProcessingFrame::ProcessHostBlock(const YHostBlock& host)
{
    plugin.PassTime(host.count / plugin.GetHostSampleRate());
    const bool isBypassed = plugin.settings.bypass;
    if (!isBypassed) {
        plugin.PrepareForProcessingOnce();
    }
    // Offline there is time to refit at once, so that this very block gets the right latency. In
    // real time that could hold up the sound, so it is only requested, after the block is done.
    if (plugin.rendersOffline && !FitsLatency()) {
        FitToLatency();
        plugin.updates->RequestLatencyUpdate();
    }
    if (host.count > longestBlock) {
        // Has to come before TakeInputs and TakeOutputs, which hand out pointers into these
        // buffers.
        Reserve(host.count);
        gainCompensation.SetLatency(latency, longestBlock);
    }
    YBlock block{};
    block.count = host.count;
    TakeInputs(host, block);
    TakeOutputs(host, block);

    bypass.TakeInputs(block, isBypassed);
    if (bypass.FeedsEffect()) {
        Process(block);
        // Set anew by each block that is fed. When the bypass has faded in, EndSound counts it
        // down: 1512 with blocks of 512 goes to 1000, 488 and -24, so three blocks of silence are
        // played.
        soundToEnd = latency + plugin.GetHostTailSize();
    } else if (soundToEnd > 0) {
        EndSound(block);
    }
    bypass.MixOutputs(block, GetLongestDelay());

    if (host.mode == YOutputMode::Add) {
        AddToHost(host, block);
    }
    if (!plugin.rendersOffline && !FitsLatency()) {
        plugin.updates->RequestFitToLatency();
    }
}

// How much later than its latency the effect may sound.
int32_t YProcessingFrame::GetLongestDelay() const
{
    constexpr double kMostSeconds = 0.3;

    if (plugin.KnowsLatency()) {
        return 0;
    }
    const int32_t most = static_cast<int32_t>(kMostSeconds * plugin.GetHostSampleRate());
    const int32_t tail = plugin.GetTailSize(); // after it, all of the sound before has made way
    // A negative tail leaves the time limit alone to decide. Others count upsampled samples: at 48
    // kHz and factor 4, a tail of 9600 gives 2400, well below the 14400 of the limit.
    return tail < 0 ? most : std::min(most, tail / upsampling.factor);
}

// The plug-in gets copies, since hosts share their input buffers and use them as outputs too.
void YProcessingFrame::TakeInputs(const YHostBlock& host, YBlock& block)
{
    ForEachChannel(counts.GetGroups(), channelsPerGroup, [&](int32_t place, int32_t group, int32_t channel) {
        float* const input = block.inputs[place] = inputs[place].GetItems();
        if (const float* source = FindInput(host, group, channel)) {
            CopySound(input, source, block.count);
        } else {
            ippsSet_32f(kDenormalGuard, input, block.count);
        }
        // At this point lastFate is still that of the block before. If that one was not processed,
        // the input does not count as its continuation.
        inputJoints[place].Join(input, block.count, lastFate == BlockFate::Processed);
    });
}

const float* YProcessingFrame::FindInput(const YHostBlock& host, int32_t group, int32_t channel) const
{
    if (!host.inputs || group >= counts.inputGroups) {
        return nullptr;
    }
    // A mono sound is heard on both sides, but by one speaker among many.
    const bool isForBothSides =
        host.inputsPerGroup == 1 && channel == 1 && router.GetMode() != YChannelMode::Surround;
    // Asked for channel 1 of a host with one channel, FindHostChannel would return null, and the
    // second side would stay silent.
    return FindHostChannel(
        host.inputs + group * kGroupStride, isForBothSides ? 0 : channel, host.inputsPerGroup, host.start);
}

// Comes after the inputs, which may lie in the same memory.
void YProcessingFrame::TakeOutputs(const YHostBlock& host, YBlock& block)
{
    ForEachChannel(counts.GetGroups(), channelsPerGroup, [&](int32_t place, int32_t group, int32_t channel) {
        float* output = nullptr;
        if (host.mode == YOutputMode::Replace && group < counts.outputGroups) {
            output = FindOutput(host, group, channel);
            if (channel > 0 && output == FindOutput(host, group, channel - 1)) {
                output = nullptr; // the host hears the first of the channels that share a buffer
            }
        }
        // In Add mode, and where the host has no buffer for this channel alone, the effect writes
        // to the frame's own memory and so needs no check for null.
        block.outputs[place] = output ? output : outputs[place].GetItems();
        ippsZero_32f(block.outputs[place], block.count);
    });
}

// Plays silence to the effect until its sound has ended. Else that would go on after the bypass.
void YProcessingFrame::EndSound(const YBlock& block)
{
    ForEachChannel(counts.GetGroups(), counts.GetChannels(), [&](int32_t place, int32_t, int32_t) {
        ippsSet_32f(kDenormalGuard, block.inputs[place], block.count);
    });
    Process(block);
    soundToEnd -= block.count;
}

void YProcessingFrame::Process(const YBlock& block)
{
    isFresh = false;
    const YBlockLimits limits = plugin.BeginProcessing();
    // Asked for each processed block, even with both settings off, since the gain may still be
    // fading out.
    const bool compensatesGain = gainCompensation.Switch(
        plugin.settings.gainCompensation || plugin.settings.measuresGain, !bypass.HidesEffect());
    if (compensatesGain) {
        if (counts.inputGroups > 0) {
            // Measured before the processing, since Split may turn these very samples into mid and
            // side.
            gainCompensation.ProcessInput(block.inputs, block.count);
        } else {
            gainCompensation.UseFixedLevel(block.count);
        }
    }
    if (upsampling.factor > 1) {
        ProcessUpsampled(block, limits);
    } else {
        ProcessRoutedBlock(block, limits);
    }
    if (compensatesGain) {
        // A share of 0.25 makes 512 samples a glide of 2048. After a change of sound the gain
        // compensation waits that much longer before it takes the new sound as arrived.
        const auto glideLength = static_cast<int32_t>(std::lround(block.count / plugin.partShare));
        gainCompensation.ProcessOutput(block.outputs, block.count, glideLength);
    }
    plugin.EndProcessing();
}

void YProcessingFrame::ProcessUpsampled(const YBlock& block, const YBlockLimits& limits)
{
    YBlock upsampled{};
    upsampled.count = block.count * upsampling.factor;
    ForEachChannel(counts.GetGroups(), counts.GetChannels(), [&](int32_t place, int32_t, int32_t) {
        YUpsampler& upsampler = *upsamplers[place];
        upsampler.Upsample(block.inputs[place], block.count);
        upsampled.inputs[place] = upsampler.GetUpsampled();
        upsampled.outputs[place] = upsampler.GetOutput();
    });

    ProcessRoutedBlock(upsampled, limits);

    const float clipLevel = static_cast<float>(plugin.GetOutputClipLevel());
    ForEachChannel(counts.outputGroups, counts.GetChannels(), [&](int32_t place, int32_t, int32_t) {
        upsamplers[place]->Downsample(block.outputs[place], block.count, false);
        // A negative level means no clipping. It comes after the downsampling, whose filters may
        // overshoot the peaks that the effect has left.
        if (clipLevel >= 0) {
            VectorClamp(block.outputs[place], block.count, -clipLevel, clipLevel);
        }
    });
}

void YProcessingFrame::ProcessRoutedBlock(const YBlock& block, const YBlockLimits& limits)
{
    const YBlock split = router.Split(block);
    ProcessInParts(split, limits);
    router.PassOthers(split);
    if (router.PassesSecond()) {
        // PassOthers has to fill these outputs first. The places are 1, 9, 17 and so on, one for
        // each output group.
        for (int32_t second = 1; second < counts.outputGroups * kGroupStride; second += kGroupStride) {
            plugin.ProcessBypassed(split.outputs[second], split.count, second);
        }
    }
    // Takes the block and not the split one, whose outputs may be swapped: the matrix needs mid
    // and side in their own places.
    router.Rejoin(block);
}

// The block is a copy, so its pointers can move along with the parts while the caller's still show
// the start, where PassOthers needs them.
void YProcessingFrame::ProcessInParts(YBlock block, const YBlockLimits& limits)
{
    bool isRamping = false;
    if (block.count > limits.whileRamping) {
        isRamping = ramps.Begin(block.count);
    } else {
        ramps.Skip();
    }
    int32_t longest = isRamping ? std::min(limits.most, limits.whileRamping) : limits.most;
    // A part of 0 samples would keep the loop below from ending. Without a usable limit, 1000
    // samples go as 256, 256, 256 and 232.
    if (longest <= 0) {
        longest = 256;
    }

    if (block.count <= longest) {
        plugin.Process(block.inputs, block.outputs, block.count);
    } else {
        YMIDIState& time = plugin.hostTime;
        // Beats for each sample, so that every part gets the position where it starts. At tempo
        // 120 and 48 kHz, a part of 256 samples moves it by about 0.0107.
        const double step = plugin.UsesHostTime() ? time.tempo / (time.sampleRate * 60) : 0;
        double position = plugin.UsesHostTime() ? double{time.position} : 0;
        while (true) {
            const int32_t part = std::min(longest, block.count);
            time.position = position;
            plugin.Process(block.inputs, block.outputs, part);
            block.count -= part;
            // Leaves before the ramps and pointers advance, since no part follows. The ramps are
            // finished by End below.
            if (block.count == 0) {
                break;
            }
            position += part * step;
            if (isRamping) {
                ramps.Advance(part);
            }
            ForEachChannel(counts.GetGroups(), counts.GetChannels(), [&](int32_t place, int32_t, int32_t) {
                block.inputs[place] += part;
                block.outputs[place] += part;
            });
        }
    }
    if (isRamping) {
        ramps.End();
    }
}

void YProcessingFrame::AddToHost(const YHostBlock& host, const YBlock& block) const
{
    ForEachChannel(counts.outputGroups, channelsPerGroup, [&](int32_t place, int32_t group, int32_t channel) {
        if (float* output = FindOutput(host, group, channel)) {
            ippsAdd_32f_I(block.outputs[place], output, block.count);
        }
    });
}

void YProcessingFrame::WriteSilence(const YHostBlock& host) const
{
    // The counts belong to whoever is changing the plug-in now.
    const int32_t groupSize = plugin.GetLayout().groupSize;
    const int32_t inputGroups = host.inputs ? plugin.GetInputGroupCount() : 0;
    ForEachChannel(plugin.GetOutputGroupCount(), groupSize, [&](int32_t, int32_t group, int32_t channel) {
        float* const output = FindOutput(host, group, channel);
        // A host may use one buffer as input and output. Such a one is left as it is, so the input
        // in it passes instead of being wiped out.
        bool isInput = false;
        ForEachChannel(inputGroups, groupSize, [&](int32_t place, int32_t, int32_t) {
            isInput |= host.inputs[place] && host.inputs[place] + host.start == output;
        });
        if (output && !isInput) {
            ippsZero_32f(output, host.count);
        }
    });
}

void YProcessingFrame::JoinToLastBlock(const YHostBlock& host, BlockFate fate)
{
    // The fate is stored before the return for Add mode, so that the next block is compared with
    // this one even if nothing is joined here.
    const bool follows = std::exchange(lastFate, fate) == fate;
    if (host.mode == YOutputMode::Add) {
        return; // the sound of others is in it
    }
    const float* before = nullptr;
    const int32_t groupSize = plugin.GetLayout().groupSize;
    ForEachChannel(
        plugin.GetOutputGroupCount(), groupSize, [&](int32_t place, int32_t group, int32_t channel) {
            float* const output = FindOutput(host, group, channel);
            if (output && output != before) { // channels may share a buffer
                outputJoints[place].Join(output, host.count, follows);
            }
            // FindHostChannel falls back to the channel before, so such shared buffers come one
            // after another, and comparing with the last one finds them.
            before = output;
        });
}
