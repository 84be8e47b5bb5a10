/*
 * Runs the effect inside the host's blocks, with modulation before it and meters around it. For
 * each block of the host, BeginProcessing decides how finely it may be cut and
 * PrepareForProcessingOnce handles the preset triggers. Process then does the work on a part: host
 * time, modulators and multi-parameters first, then the effect, which thereby sees the modulated
 * values, and the output meters last. PrepareProcessing and ResetProcessing bring everything to a
 * starting state, the former leaving a sounding effect alone if it may play on.
 */
#include "adapter/YEffectAdapter.h"
#include "core/YException.h"
#include "dsp/VectorRoutines.h"
#include "plugin/YAudioEffectPlugin.h"
#include "plugin/YHostMessenger.h"
#include "plugin/YWindowSystemLink.h"

#include <cmath>

using Meter = YEffectAdapterView::Meter;

// ---- Getting ready

void YAudioEffectPluginToAudioPluginAdapter::PrepareProcessing(SoundUnderWay sound)
{
    RunGuarded("YAudioEffectPluginToAudioPluginAdapter::InitProcessing", [&] {
        // Sound can only go on if there has been some. If no block has come since the last full
        // start, the effect is set up from scratch even when the caller asks for PlaysOn.
        const LockAll lock(*this);
        // A bypassed effect gets no blocks, but its input is heard.
        hasPlayed = (hasPlayed || settings.bypass) && sound == SoundUnderWay::PlaysOn;
        RunGuarded("YAudioEffectPluginToAudioPluginAdapter::InitProcessing_LockedPart",
            [&] { InitProcessing_LockedPart(hasPlayed ? SoundUnderWay::PlaysOn : SoundUnderWay::Ends); });
        // Read once into a local, so that the pointer tested is the pointer used, even if the
        // member changes meanwhile. The same is done wherever the view is fed.
        if (YEffectAdapterView* const shown = view) {
            shown->SetUpMeters(GetProcessingOutputChannelCount(), hostTime.sampleRate);
        }
        UpdateLatency();
        PostToGUI(initProcessingEvent, {});
    });
}

void YAudioEffectPluginToAudioPluginAdapter::ResetProcessing()
{
    RunGuarded("ResetProcessing", [this] {
        // Declared before the locks, so it is destroyed after them and ends only when they are
        // free.
        const YHostMessenger::Postponement postponement(GetHostAdapter());
        const LockAll lock(*this);
        ReleaseKeysAndPedal();
        InitProcessing();
        RestartParameterRamps();
    });
    if (YHostMessenger* const host = GetHostAdapter()) {
        host->ReportLatency(); // though it is the same: the host may have missed it
    }
}

void YAudioEffectPluginToAudioPluginAdapter::InitProcessing_LockedPart(SoundUnderWay sound)
{
    if (sound == SoundUnderWay::Ends) {
        YAudioPlugin::InitProcessing();
        heldNotes = 0;
        hostContext.midSide = IsMidSideMode(GetChannelMode());
        if (effect) {
            // The base class has been set up with the latency from before. As the effect's may
            // depend on the sample rate, it is compared again afterwards: a look-ahead of 5 ms is
            // 240 samples at 48 kHz but 480 at 96 kHz.
            const int32_t latency = ComputeLatency();
            InitEffect(*effect);
            if (ComputeLatency() != latency) {
                FitToLatency();
            }
        }
    } else {
        // The effect isn't initialised here, since that would cut off what still sounds; it just
        // takes over the new parameters.
        OnParametersChanged();
    }
    for (YLFO& modulator : modulators) {
        modulator.InitProcessing(hostTime.sampleRate);
    }
    for (YMultiParameter& multiParameter : multiParameters) {
        multiParameter.SetSampleRate(hostTime.sampleRate);
    }
}

void YAudioEffectPluginToAudioPluginAdapter::InitEffect(YAudioEffectPlugin& prepared)
{
    // The order counts: parameters are worked out for the new sample rate, and the start values
    // are committed last, when the current ones are in place.
    prepared.InitProcessing(GetProcessingInputChannelCount(), hostTime.sampleRate);
    prepared.OnParametersChanged();
    prepared.CommitBlockStartValues();
}

void YAudioEffectPluginToAudioPluginAdapter::InitProcessingGUI()
{
    if (effect) {
        effect->InitProcessingGUI();
    }
    RequestViewUpdate(YEffectAdapterView::Meters);
}

void YAudioEffectPluginToAudioPluginAdapter::UpdateMaxBufferSize()
{
    if (effect) {
        // An effect that gives 0 still gets blocks of one sample; a limit of 0 would allow no
        // progress.
        effectMaxBlockSize = std::max(effect->info.maxBlockSize, 1);
    }
}

int32_t YAudioEffectPluginToAudioPluginAdapter::GetInputGroupCount() const
{
    const int32_t groups = YAudioPlugin::GetInputGroupCount();
    // The smaller of the two counts, so a side chain needs both the host's layout and an effect
    // that takes it.
    return effect ? std::min(groups, effect->info.inputGroupCount) : groups;
}

int32_t YAudioEffectPluginToAudioPluginAdapter::GetLatency() const
{
    return effect ? effect->GetLatency() : 0;
}

bool YAudioEffectPluginToAudioPluginAdapter::KnowsLatency() const
{
    // Without an effect the latency is 0, which is always known.
    return !effect || effect->KnowsLatency();
}

int32_t YAudioEffectPluginToAudioPluginAdapter::GetTailSize() const
{
    return effect ? effect->GetTailSize() : YAudioPlugin::GetTailSize();
}

// ---- A block of the host

YBlockLimits YAudioEffectPluginToAudioPluginAdapter::BeginProcessing()
{
    const bool anyModulatorRuns = modulatorsEnabled
        && std::any_of(std::begin(modulators), std::end(modulators),
            [](const YLFO& modulator) { return modulator.IsRunning(); });
    bool anySwitchMoves = false;
    for (YMultiParameter& multiParameter : multiParameters) {
        // Follows the knob before asking about movement, so that a move that starts in this block
        // already makes the parts short.
        multiParameter.FollowKnob();
        anySwitchMoves |= multiParameter.IsMoving();
    }
    const int32_t modulated = maxLFOBlockSize;
    isModulating = anyModulatorRuns || anySwitchMoves;
    // With an effect limit of 512 and a modulation limit of 64, parts have at most 64 samples
    // while something modulates and 512 otherwise. An effect limit of 32 would win over both.
    return {.most = isModulating ? std::min(effectMaxBlockSize, modulated) : effectMaxBlockSize,
        .whileRamping = modulated};
}

// Once for each time that the host moves it up.
static bool IsPressed(YParameterDescriptor& trigger)
{
    constexpr double kPressed = 2.0 / 3;

    auto& number = trigger.asFloat;
    const double value = number.value;
    // Values of 0, 1, 1, 0 in successive blocks give one press, at the second. A step from 0.5 to
    // 0.7 counts as well, since it crosses two thirds.
    const bool isPressed = number.blockStartValue < kPressed && value >= kPressed;
    number.blockStartValue = value;
    return isPressed;
}

void YAudioEffectPluginToAudioPluginAdapter::PrepareForProcessingOnce()
{
    RunGuarded("YAudioEffectPluginToAudioPluginAdapter::PrepareForProcessingOnce", [this] {
        const bool isRestoring = std::exchange(hasJustLoaded, false); // hosts may give back old values
        // IsPressed stands first because it also records the value. If it were skipped after
        // loading, a trigger restored as high would look like a fresh press in the next block.
        if (IsPressed(presetTriggerPrevious) && !isRestoring) {
            PostPresetStep(-1);
        }
        if (IsPressed(presetTriggerNext) && !isRestoring) {
            PostPresetStep(1);
        }
        PerformPendingPresetSteps();
        if (modulatorsEnabled) {
            for (YLFO& modulator : modulators) {
                modulator.FollowEnabled();
            }
        }
    });
}

// Loading takes all locks of the plug-in, and this thread holds the last one already. So steps that find
// the editor coming or going, or a save, wait for the next block.
void YAudioEffectPluginToAudioPluginAdapter::PerformPendingPresetSteps()
{
    if (pendingPresetSteps != 0) {
        RunGuarded("YAudioEffectPluginToAudioPluginAdapter::StepPreset", [this] {
            const YLockGuard guard(editorLock, 0);
            // The count is taken only once the lock is held, so a failed attempt leaves it for the
            // next block.
            StepPresets(pendingPresetSteps.exchange(0));
        });
    }
}

void YAudioEffectPluginToAudioPluginAdapter::StepPresets(int32_t offset)
{
    if (settingsPresets) {
        settingsPresets->LoadPresetAtOffset(nullptr, offset);
    }
}

// ---- Its parts

void YAudioEffectPluginToAudioPluginAdapter::Process(
    float* const* inputs, float* const* outputs, int32_t count)
{
    RunGuarded("YAudioEffectPluginToAudioPluginAdapter::Process", [&] {
        PrepareForProcessing(inputs, count);
        if (effect) {
            // Comes after the modulators have written their values and before the effect computes
            // with them.
            effect->UpdateIfParametersChanged();
            effect->Process(&timeInfo, inputs, outputs, count);
        }
        FinishProcessing(outputs, count);
    });
}

void YAudioEffectPluginToAudioPluginAdapter::PrepareForProcessing(const float* const* inputs, int32_t count)
{
    hasPlayed = true;
    RunGuarded("YAudioEffectPluginToAudioPluginAdapter::PrepareForProcessing", [&] {
        TakeHostTime();
        // Must follow TakeHostTime, which may reset the whole structure. Modulation sets new
        // targets for each part, so a glide has to be complete within it.
        timeInfo.glideShare = isModulating ? 1 : partShare;
        if (modulatorsEnabled) {
            phaseSyncGroups.ClosePass();
            for (YLFO& modulator : modulators) {
                if (modulator.IsRunning()) {
                    modulator.ProcessBlock(timeInfo, inputs, count, GetProcessingInputChannelCount());
                }
            }
        }
        for (YMultiParameter& multiParameter : multiParameters) {
            // Followed again for each part and after the modulators, so that a knob moved since
            // BeginProcessing counts here.
            multiParameter.FollowKnob();
            multiParameter.ProcessBlock(count);
        }
        FeedMeters(Meter::Input, inputs, count);
        if (GetLayout().GetInputGroupCount() == 2) {
            // If the layout has a side chain but the effect takes none, its meters are still fed,
            // but with zero samples.
            const bool isHeard = GetInputGroupCount() == 2;
            FeedMeters(Meter::SideChain, inputs + kGroupStride, isHeard ? count : 0);
        }
    });
}

// A song that stands still has a tempo, but no place.
void YAudioEffectPluginToAudioPluginAdapter::TakeHostTime()
{
    if (!usesHostTime) {
        return;
    }
    // Cleared each time, so that position and bar of a song that has stopped don't linger from the
    // last block.
    timeInfo = {};
    timeInfo.tempo = hostTime.tempo;
    if (playState.IsPlaying()) {
        timeInfo.position = hostTime.position;
        timeInfo.barStart = hostTime.barStart;
        timeInfo.numerator = hostTime.numerator;
        timeInfo.denominator = hostTime.denominator;
    }
}

void YAudioEffectPluginToAudioPluginAdapter::FinishProcessing(const float* const* outputs, int32_t count)
{
    FeedMeters(Meter::Output, outputs, count);
    if (YEffectAdapterView* const shown = view; shown && gainReductionMeters) {
        for (int32_t i = 0; i < GetProcessingOutputChannelCount(); ++i) {
            // The effect works with hostContext as its environment, so the factors are read only
            // after it has run.
            shown->FeedMeter(Meter::GainReduction, i, hostContext.channelFactors[i], count);
        }
    }
}

// ---- Meters

void YAudioEffectPluginToAudioPluginAdapter::FeedMeters(
    Meter meter, const float* const* channels, int32_t count)
{
    if (YEffectAdapterView* const shown = view) {
        for (int32_t i = 0; i < GetProcessingOutputChannelCount(); ++i) {
            shown->FeedMeter(meter, i, VectorMaxAbs(channels[i], count), count);
        }
    }
}

void YAudioEffectPluginToAudioPluginAdapter::ResetMeters()
{
    // Done without a view too, so that one opened later doesn't start with old reductions.
    hostContext.ResetChannelFactors();
    if (YEffectAdapterView* const shown = view) {
        shown->ResetMeters();
    }
}

// ---- Gain

int32_t YAudioEffectPluginToAudioPluginAdapter::FindOutputGain() const
{
    const int32_t count = effect ? effect->info.descriptorCount : 0;
    for (int32_t i = 0; i < count; ++i) {
        if (effect->info.descriptors[i].flags.Has(YParameterDescriptor::OutputGain)) {
            return i;
        }
    }
    // No effect, or none of its parameters marked as output gain; ApplyGainCorrection then reports
    // failure.
    return -1;
}

bool YAudioEffectPluginToAudioPluginAdapter::ApplyGainCorrection(double factor)
{
    const int32_t index = FindOutputGain();
    // Zero, negative and infinite factors have no usable logarithm and would spoil the gain.
    if (index < 0 || !std::isfinite(factor) || factor <= 0) {
        return false;
    }
    auto& gain = effect->info.descriptors[index].asFloat;
    // The factor is added in decibels: 2 adds about 6.02 and 0.5 takes away as much. Limit keeps
    // the sum within the parameter's range, so the correction may be smaller than asked and still
    // return true.
    gain.value = gain.Limit(gain.value + 20 * std::log10(factor));
    // The value was written directly, so the effect and the editor have to be told of it.
    effect->OnParameterChange(index);
    effect->MarkParametersChanged();
    UpdateEditor();
    return true;
}
