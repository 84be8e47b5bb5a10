/*
 * Runs the sound through the bands and keeps their levels, switches and delays continuous from
 * block to block. ProcessBlock works out what the bands have in common, lets ProcessBand split
 * off, process and add up each of them, and applies the output gain last. Settings reach the
 * blocks through OnGlobalChange, which sets target values, while the values where the last block
 * ended are kept beside them so that changes become ramps. InitProcessing_LockedPart decides
 * whether that memory goes on or starts afresh.
 */
#include "adapter/multiband/YMultiBandAdapter.h"
#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"
#include "plugin/YAudioEffectPlugin.h"
#include "plugin/frame/YGainCompensationStage.h"

#include <cmath>
#include <span>

template <typename Action>
void YAudioEffectPluginToAudioPluginMultiBandAdapter::ForEachPlace(const Action& action) const
{
    // Channels of a group lie side by side and groups lie kGroupStride apart, so two stereo groups
    // give the places 0, 1, kGroupStride and kGroupStride + 1.
    const int32_t channels = GetProcessingInputChannelCount();
    for (int32_t group = 0; group < GetGroupCount(); ++group) {
        for (int32_t channel = 0; channel < channels; ++channel) {
            action(group * kGroupStride + channel);
        }
    }
}

// ---- Getting ready

void YAudioEffectPluginToAudioPluginMultiBandAdapter::InitProcessing_LockedPart(SoundUnderWay sound)
{
    YAudioEffectPluginToAudioPluginAdapter::InitProcessing_LockedPart(sound);
    // Kept for the comparison at the end, since setting up the crossover below may change the
    // latency.
    const int32_t latency = ComputeLatency();
    if (sound == SoundUnderWay::Ends) {
        // Covers unused slots too, so that none of them keeps old sound for the time when it comes
        // into use.
        for (int32_t i = 0; i < kMaxBands; ++i) {
            InitBand(i);
        }
    } else {
        // Bands that have been playing are left alone, as a reset would cut off what their effects
        // hold.
        for (int32_t i = playedBandCount; i < bandCount; ++i) {
            InitBand(i); // it holds the sound of long ago
        }
    }
    // Has to come before the loop below, which copies the gains and positions worked out here.
    OnGlobalChange(BandChange::Structure);
    // Read and cleared by the next ApplyOutputGain, which then glides to the new output gain.
    hasNewSettings = sound == SoundUnderWay::PlaysOn;
    // What is heard goes on in a ramp, since a jump would click. The rest starts with the new settings.
    for (int32_t i = sound == SoundUnderWay::Ends ? 0 : playedBandCount; i < kMaxBands; ++i) {
        bands[i].lastLinearGain = bands[i].linearGain;
        bands[i].lastPosition = bands[i].position;
    }
    if (sound == SoundUnderWay::Ends) {
        for (YParameterDescriptor* const ramped : {&inputGain, &outputGain}) {
            ramped->asFloat.blockStartValue = ramped->GetFloat();
        }
        dryWet.asFloat.blockStartValue = GetWetShare();
        ForEachPlace([&](int32_t place) { crossover.MakeChannel(place); });
        crossover.ForgetSound();
        // UpdatePlayedBands raises it to bandCount in the next block.
        playedBandCount = 0;
        outputGainMove.Break();
        if (ComputeLatency() != latency) {
            FitToLatency();
        }
    }
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::InitBand(int32_t index)
{
    Band& band = bands[index];
    InitEffect(*band.effect);
    // The remembered switches take their present state, so TakeSwitch makes no fade in the first
    // block.
    band.wasMuted = band.mute;
    band.wasBypassed = band.bypass;
    band.wasExpanded = expandedBand == index;
    for (Delays& delay : delays[index]) {
        delay.dry.Reset();
        delay.processed.Reset();
    }
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::InitProcessingGUI()
{
    for (Band& band : bands) {
        band.effect->InitProcessingGUI();
    }
    YAudioEffectPluginToAudioPluginAdapter::InitProcessingGUI();
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::UpdateMaxBufferSize()
{
    // The most demanding effect decides for all bands. An effect that states 0 or less leads to
    // blocks of 1.
    int32_t shortest = INT_MAX;
    for (int32_t i = 0; i < bandCount; ++i) {
        shortest = std::min(shortest, bands[i].effect->info.maxBlockSize);
    }
    effectMaxBlockSize = std::max(shortest, 1);
}

int32_t YAudioEffectPluginToAudioPluginMultiBandAdapter::GetSlowestLatency() const
{
    int32_t latency = 0;
    for (int32_t i = 0; i < bandCount; ++i) {
        latency = std::max(latency, bands[i].effect->GetLatency());
    }
    return latency;
}

int32_t YAudioEffectPluginToAudioPluginMultiBandAdapter::GetLatency() const
{
    // The bands run side by side after the crossover, so only the slowest effect counts: effects
    // with 64 and 256 samples behind a crossover with 100 give 356.
    return GetSlowestLatency() + crossover.GetLatency();
}

bool YAudioEffectPluginToAudioPluginMultiBandAdapter::KnowsLatency() const
{
    // One band that doesn't know its latency is enough to make the sum unknown.
    return std::all_of(
        bands, bands + bandCount, [](const Band& band) { return band.effect->KnowsLatency(); });
}

int32_t YAudioEffectPluginToAudioPluginMultiBandAdapter::GetTailSize() const
{
    const int32_t latency = GetSlowestLatency();
    int32_t longest = 0;
    for (int32_t i = 0; i < bandCount; ++i) {
        const YAudioEffectPlugin& effect = *bands[i].effect;
        const int32_t tail = effect.GetTailSize();
        // A negative tail has no length to compare, so a single one decides the answer for all
        // bands.
        if (tail < 0) {
            return -1;
        }
        // A fast effect is delayed to match the slowest, and its tail ends later by the same time.
        // With a tail of 500, its own latency of 20 and a slowest one of 100, it ends after 580
        // samples.
        longest = std::max(longest, tail + latency - effect.GetLatency());
    }
    return longest + crossover.GetTailSize();
}

// ---- The settings as blocks use them

YCrossoverLayout YAudioEffectPluginToAudioPluginMultiBandAdapter::GetCrossoverLayout() const
{
    constexpr double kHighestShare = 0.49; // of the sample rate; filters fail at the half

    YCrossoverLayout layout{.bandCount = bandCount, .sampleRate = hostTime.sampleRate};
    for (int32_t i = 0; i < layout.GetCrossoverCount(); ++i) {
        const double frequency = std::pow(10, limits[i].GetFloat());
        // At 44100 Hz nothing goes above 21609 Hz. Several limits beyond that end up at the same
        // frequency.
        layout.frequencies[i] = std::min(frequency, kHighestShare * layout.sampleRate);
    }
    return layout;
}

// For amplitudes, so 20 dB is a factor of 10 and 0 dB leaves the sound as it is.
static double DecibelsToGain(double decibels) { return std::pow(10, decibels / 20); }

static std::pair<double, double> DecibelsToGains(std::pair<double, double> decibels)
{
    return {DecibelsToGain(decibels.first), DecibelsToGain(decibels.second)};
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::OnGlobalChange(BandChange change)
{
    RunGuarded("YAudioEffectPluginToAudioPluginMultiBandAdapter::OnGlobalChange", [&] {
        // Holds off the blocks' other users of these settings while crossover and gains are
        // replaced together.
        const YLockGuard guard(pluginMutex);
        if (change == BandChange::Structure) {
            RecomputeSoloFlags();
        }
        crossover.Setup(GetCrossoverLayout(), GetCrossoverKind(), crossoverSlope);
        for (Band& band : std::span(bands).first(static_cast<size_t>(GetBandCount()))) {
            // Only the target is set here. ProcessBand moves lastLinearGain and lastPosition
            // towards it.
            band.linearGain = DecibelsToGain(band.gain.GetFloat());
            band.position = band.panorama.GetFloat();
        }
    });
}

// ---- Blocks

// The ends of a block's ramp from the value that the last block ended with towards the present one.
static std::pair<double, double> TakeRamp(auto& last, double value, double glideShare)
{
    // Call it once per block for each value, since it moves the stored one on. From 0 to 1 with a
    // share of 0.25 the first block ramps from 0 to 0.25 and the second from 0.25 to 0.4375. A
    // share of 1 arrives within the block.
    const double start = last;
    const double end = std::lerp(start, value, glideShare);
    last = end;
    return {start, end};
}

double YAudioEffectPluginToAudioPluginMultiBandAdapter::GetWetShare() const
{
    // The two comparison switches override the parameter, and dryWet100 wins if both are on.
    return dryWet100 ? 1 : dryWet0 ? 0 : dryWet.GetFloat();
}

// What all bands of a block have in common.
struct YAudioEffectPluginToAudioPluginMultiBandAdapter::BlockSettings {
    std::pair<double, double> gain; // linear
    std::pair<double, double> wet;
    int32_t latency; // of the slowest effect, for which all sound waits
    bool isSplit; // else the only band has the sound of all
    const float* whole[kMostChannels]; // the sound of all bands, as late as theirs
};

// How much is left of a sound that a switch takes away, at both ends of a block.
static std::pair<double, double> TakeSwitch(bool& last, bool isOn)
{
    // Switching on gives 1 to 0, staying on 0 to 0 and switching off 0 to 1. Like TakeRamp it
    // stores the new state, so it may run only once per block for each switch.
    return {std::exchange(last, isOn) ? 0 : 1, isOn ? 0 : 1};
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::Process(
    float* const* inputs, float* const* outputs, int32_t count)
{
    RunGuarded("YAudioEffectPluginToAudioPluginMultiBandAdapter::Process", [&] {
        PrepareForProcessing(inputs, count);
        ProcessBlock(inputs, outputs, count);
        FinishProcessing(outputs, count);
    });
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::ProcessBlock(
    float* const* inputs, float* const* outputs, int32_t count)
{
    const std::pair<bool, bool> comparison(dryWet0, dryWet100);
    // Switching the comparison on or off counts as a new sound, and only the block that first sees
    // the change announces it.
    if (std::exchange(lastComparison, comparison) != comparison) {
        BeginNewSound();
    }
    BlockSettings block;
    const double share = timeInfo.glideShare;
    // The glide runs in decibels. Only its two ends are converted, and the samples between them
    // follow a ramp of linear gain.
    block.gain = DecibelsToGains(TakeRamp(inputGain.asFloat.blockStartValue, inputGain.GetFloat(), share));
    block.wet = TakeRamp(dryWet.asFloat.blockStartValue, GetWetShare(), share);
    crossover.BeginBlock(count);
    // Needs the state that BeginBlock has just given the crossover, and settles playedBandCount
    // for the lines below.
    UpdatePlayedBands(count);
    // While the crossover still changes, even a single band goes through it, so that the old split
    // can fade out.
    block.isSplit = playedBandCount > 1 || crossover.IsChanging();
    if (block.isSplit) {
        // Filled only when the sound is split. ProcessBand reads it under the same condition.
        ForEachPlace(
            [&](int32_t place) { block.whole[place] = crossover.Delay(place, inputs[place], count); });
    }
    for (int32_t i = 0; i < playedBandCount; ++i) {
        bands[i].effect->UpdateIfParametersChanged();
    }
    // Comes after all updates, since new parameters may change a latency, and every band of this
    // block has to wait for the same number.
    block.latency = GetSlowestLatency();

    for (int32_t i = 0; i < playedBandCount; ++i) {
        ProcessBand(i, block, inputs, outputs, count);
    }
    ApplyOutputGain(outputs, count, block.latency);
}

// With other settings it moves as the sound that the effects hold makes way for the new one. Alone it moves
// within the block.
void YAudioEffectPluginToAudioPluginMultiBandAdapter::ApplyOutputGain(
    float* const* outputs, int32_t count, int32_t latency)
{
    constexpr int32_t kShortStep = 32;
    constexpr double kShortestSeconds = 0.005; // in which effects without latency fade over

    const auto [wantedStart, wantedEnd] = DecibelsToGains(
        TakeRamp(outputGain.asFloat.blockStartValue, outputGain.GetFloat(), timeInfo.glideShare));
    if (std::exchange(hasNewSettings, false)) {
        // At 48000 Hz this is 240 samples, used when the slowest effect has less latency than
        // that.
        const int32_t shortest = static_cast<int32_t>(kShortestSeconds * hostTime.sampleRate);
        outputGainMove.Begin(lastOutputGain, std::max(latency, shortest));
    } else if (!outputGainMove.IsUnderWay()) {
        // Outside a move the ramp starts where the parameter's own glide starts, so a gain left
        // from earlier sound has no say.
        lastOutputGain = wantedStart;
    }
    for (int32_t start = 0; start < count;) {
        const int32_t left = count - start;
        // A move advances in short straight pieces: 100 samples make steps of 32, 32, 32 and 4.
        // Once it has ended, the remainder of the block goes in one piece.
        const int32_t length = outputGainMove.IsUnderWay() ? std::min(kShortStep, left) : left;
        // The parameter's own ramp at the end of this step. Without a move, the step reaches the
        // end of the block and this is wantedEnd.
        const double wanted = std::lerp(wantedStart, wantedEnd, static_cast<double>(start + length) / count);
        const double next = outputGainMove.IsUnderWay() ? outputGainMove.Advance(wanted, length) : wanted;
        const YBlockRamp gain(std::exchange(lastOutputGain, next), next, length);
        ForEachPlace([&](int32_t place) { ApplyGain(outputs[place] + start, length, gain); });
        start += length;
    }
}

// Bands that have gone get no new sound, but what they hold comes out as late as ever.
void YAudioEffectPluginToAudioPluginMultiBandAdapter::UpdatePlayedBands(int32_t count)
{
    constexpr double kSeconds = 0.1; // more than any effect holds

    if (crossover.IsChanging()) {
        // The count starts over in every block while the crossover changes, so the time runs from
        // the end of the change. At 48000 Hz it is 4800 samples.
        fadingSamples = static_cast<int32_t>(kSeconds * hostTime.sampleRate);
    } else if (fadingSamples > 0) {
        // The block in which this reaches 0 or less still plays the departed bands, and
        // ProcessBand fades them out in it. They are dropped in the block after.
        fadingSamples -= count;
    } else {
        playedBandCount = bandCount;
    }
    // New bands join at once, while departed ones stay until the branch above lets them go.
    playedBandCount = std::max<int32_t>(playedBandCount, bandCount);
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::ProcessBand(
    int32_t index, const BlockSettings& block, float* const* inputs, float* const* outputs, int32_t count)
{
    Band& band = bands[index];
    const auto [wetStart, wetEnd] = block.wet;
    auto [gainStart, gainEnd] = TakeRamp(band.lastLinearGain, band.linearGain, timeInfo.glideShare);
    if (dryWetAffectsInputGain) {
        // The less wet the sound, the closer the band's gain gets to 1: a gain of 4 at a wet share
        // of 0.25 becomes 1.75. The unscaled gain stays in lastLinearGain, so the next ramp is not
        // affected.
        gainStart = std::lerp(1, gainStart, wetStart);
        gainEnd = std::lerp(1, gainEnd, wetEnd);
    }
    const YBlockRamp gain(gainStart * block.gain.first, gainEnd * block.gain.second, count);
    // A share of 1 means that the band gets only its own range. An expanded band has 0 and gets
    // the whole sound.
    const auto [ownStart, ownEnd] = TakeSwitch(band.wasExpanded, expandedBand == index);
    const YBlockRamp own(ownStart, ownEnd, count);

    // A single band works in the plug-in's own channels. Several add up there.
    float* bandInputs[kMostChannels];
    float* bandOutputs[kMostChannels];
    ForEachPlace([&](int32_t place) {
        if (!block.isSplit) {
            ApplyGain(inputs[place], count, gain);
            bandInputs[place] = inputs[place];
            bandOutputs[place] = outputs[place];
            return;
        }
        Buffers& buffer = buffers[place];
        // The buffers only grow, and input and output grow together, so one check covers both. All
        // bands use them in turn, which works because each adds its result to the outputs before
        // the next one starts.
        if (buffer.input.GetCount() < count) {
            buffer.input.SetCount(count);
            buffer.output.SetCount(count);
        }
        bandInputs[place] = buffer.input.GetItems();
        bandOutputs[place] = buffer.output.GetItems();
        crossover.SplitBand(place, index, inputs[place], bandInputs[place], count, gain);
        // The others keep to their shares, or they would add up to a burst when they are heard again.
        if (!own.IsSteadyAt(1)) {
            // The output buffer is free until the effect runs, so it holds the whole sound for the
            // mix. It gets the same gain ramp as the band's own share.
            RampGain(bandOutputs[place], block.whole[place], count, gain.start, gain.step);
            MixWith(bandInputs[place], bandOutputs[place], count, own);
        }
    });

    const double positionShare = dryWetAffectsInputPan ? wetStart : 1;
    // Taken for every channel count, so that lastPosition keeps up even where no panorama is
    // applied.
    const auto [positionStart, positionEnd] = TakeRamp(band.lastPosition, band.position, timeInfo.glideShare);
    if (GetProcessingInputChannelCount() == 2) {
        const YBlockRamp position(positionShare * positionStart, positionShare * positionEnd, count);
        for (int32_t left = 0; left < GetGroupCount() * kGroupStride; left += kGroupStride) {
            ApplyPanorama(bandInputs[left], bandInputs[left + 1], count, position);
        }
    }

    // Muted and bypassed effects run all the same, so that they go on as if they had been heard.
    band.effect->Process(&timeInfo, bandInputs, bandOutputs, count);
    const int32_t latency = band.effect->GetLatency();
    const auto [effectStart, effectEnd] = TakeSwitch(band.wasBypassed, band.bypass);
    // A bypass takes the wet share down to 0 within one block and leaves the delayed input. At a
    // wet share of 0.6 the ramp goes from 0.6 to 0.
    const YBlockRamp wet(wetStart * effectStart, wetEnd * effectEnd, count);
    const bool hasGone = index >= bandCount && fadingSamples <= 0;
    const auto [levelStart, levelEnd] = TakeSwitch(band.wasMuted, band.mute || hasGone);
    const YBlockRamp level(levelStart, levelEnd, count);
    ForEachPlace([&](int32_t place) {
        Delays& delay = delays[index][place];
        // Brings both sounds to the same lateness. If the slowest effect takes 256 samples and
        // this one 64, the processed sound waits 192 more and the dry one all 256. A departed band
        // is not part of the slowest latency and may exceed it, hence the lower bound of 0.
        delay.processed.Process(bandOutputs[place], count, std::max(block.latency - latency, 0));
        delay.dry.Process(bandInputs[place], count, block.latency);
        MixWith(bandOutputs[place], bandInputs[place], count, wet);
        // Comes after the mix, so that muting silences the dry sound as well.
        ApplyGain(bandOutputs[place], count, level);
        if (block.isSplit) {
            ippsAdd_32f_I(bandOutputs[place], outputs[place], count);
        }
    });
    // The meter sees the band after muting and mixing, but before the output gain.
    FeedBandMeter(index, bandOutputs, count);
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::FeedBandMeter(
    int32_t band, const float* const* channels, int32_t count)
{
    // Read once into a local pointer, so that the check and the calls use the same view.
    if (YEffectAdapterView* const shown = view) {
        for (int32_t i = 0; i < GetProcessingOutputChannelCount(); ++i) {
            shown->FeedBandMeter(band, i, VectorMaxAbs(channels[i], count), count);
        }
    }
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::ProcessBypassed(float* samples, int32_t count, int32_t)
{
    // An expanded band gets the delayed whole sound instead of a split one, so there is no phase
    // shift of the crossover to follow.
    if (expandedBand < 0) {
        crossover.FollowPhase(samples, count);
    }
}

// ---- Beside the blocks

bool YAudioEffectPluginToAudioPluginMultiBandAdapter::ApplyGainCorrection(double factor)
{
    // The logarithm below needs a finite factor above 0.
    if (!std::isfinite(factor) || factor <= 0) {
        return false;
    }
    auto& gain = outputGain.asFloat;
    // A factor of 2 adds about 6.02 dB, as far as the parameter's range allows.
    const double corrected = gain.Limit(gain.value + 20 * std::log10(factor));
    if (gain.value != corrected) {
        {
            const YLockGuard guard(pluginMutex);
            // Hands over only the part that fits the range. If 6 dB were wanted and 3 remain, the
            // factor is about 1.41.
            HandOverGain(DecibelsToGain(corrected - gain.value));
            // Setting both values leaves the parameter nothing to glide, so the move begun below
            // alone carries the gain from the last one heard.
            gain.value = gain.blockStartValue = corrected;
            RestartParameterRamps();
            outputGainMove.Begin(lastOutputGain,
                static_cast<int32_t>(YGainCompensationStage::kFadeSeconds * hostTime.sampleRate));
        }
        if (outputGain.customParameter) {
            outputGain.customParameter->SendAllAutomation(); // some hosts save the values that they know of
        }
    }
    UpdateEditor();
    return true;
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::ProcessUpdate()
{
    if (!view) {
        return;
    }
    const int32_t band = editedBand;
    // The edited band may be none, or one that has gone since the band count shrank.
    if (band >= 0 && band < bandCount) {
        bands[band].effect->ProcessUpdate(band, 0, 0);
    }
    RequestViewUpdate(YEffectAdapterView::MeterTexts);
}

YBandCrossover::Kind YAudioEffectPluginToAudioPluginMultiBandAdapter::GetCrossoverKind() const
{
    using Kind = YBandCrossover::Kind;
    // The fixed Q flag has a meaning only together with linear phase.
    return !linearPhaseCrossover     ? Kind::Analog
        : linearPhaseCrossoverFixedQ ? Kind::Hybrid
                                     : Kind::LinearPhase;
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::ChooseCrossover(YBandCrossover::Kind kind)
{
    ChangeEverything("ChooseCrossover", [&] {
        linearPhaseCrossover = kind != YBandCrossover::Kind::Analog;
        // Choosing Analog leaves the other flag as it was, since GetCrossoverKind doesn't look at
        // it then.
        if (linearPhaseCrossover) {
            linearPhaseCrossoverFixedQ = kind == YBandCrossover::Kind::Hybrid;
        }
    });
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::ChooseCrossoverSlope(YBandCrossover::Slope slope)
{
    ChangeEverything("ChooseCrossoverSlope", [&] { crossoverSlope = slope; });
}
