/*
 * Makes one value for each block and leads the targets by it. ProcessBlock first sees to the
 * backups, then either reads the automated value or advances the phase and lets the mode choose
 * the source. InitProcessing has to come first, since the phase step divides by the sample rate.
 * FollowEnabled notices a switch that went off by comparing it with the host block before.
 */
#include "adapter/modulators/YLFO.h"

#include "adapter/YEffectAdapter.h"
#include "core/Globals.h"
#include "plugin/parameters/ParameterTexts.h"

#include <cmath>

YLFO::YLFO()
    : YParameterToEditContainer(ModulatorsLock)
    , presets("YModulator", *this, currentPresetIndex)
{
    enabled.InitSwitch("Enabled", {}, {}, false);
    frequency.InitFloat("Frequency", {}, {}, 0.001, 1, 0.1, {}, FrequencyParameterText);
    sideChain.InitSwitch("Side-chain", {}, {}, false);
    automatedValue.InitFloat("Automated value", {}, {}, 0, 1, 0.5, {}, PercentsParameterText);
    signal.Compute();
}

void YLFO::CloseEditor() { owner->SetWindow(owner->modulatorEditors[index], nullptr); }

// ---- Processing

void YLFO::InitProcessing(double newSampleRate)
{
    YSynchronizer& mutex = owner->pluginMutex;
    sampleRate = newSampleRate;
    // Starts from the present switch, so that the first FollowEnabled does not see a change that
    // happened before processing.
    wasEnabled = enabled.asSwitch.value;
    signal.lock = &mutex;
    signal.PrepareSmoothing();
    follower.InitProcessing(sampleRate, mutex);
    envelope.InitProcessing(sampleRate, mutex);
    randomizer.InitProcessing(sampleRate);
    pitch.InitProcessing(sampleRate);
}

void YLFO::ProcessBlock(
    const YPluginTimeInfo& time, const float* const* inputs, int32_t count, int32_t channelCount)
{
    // The flag is also clear after a restore that left the modulator on. Backups have to be taken
    // before DriveTargets moves the parameters.
    if (!holdsTargets) { // the host has switched it on
        BackUpTargets();
    }
    ApplyRangeValues();
    double value = 0;
    // With both switches on, writing wins: the value is computed and recorded. While it is only
    // read, the phase stands still.
    if (automationR && !automationW) {
        value = 2 * automatedValue.GetFloat() - 1;
    } else {
        signal.UpdateIfPending();
        const double wave = signal.GetValue(AdvancePhase(time, count));
        value = ComputeValue({time, ChooseInputs(inputs), channelCount, count, wave});
        if (automationW) {
            RecordValue(value);
        }
    }
    DriveTargets(value);
}

// Settings and songs may be of any size.
static double WrapPhase(double phase)
{
    // Phases below zero wrap as well: 2.25 gives 0.25, and -0.25 gives 0.75.
    const double wrapped = phase - std::floor(phase);
    return wrapped < 1 ? wrapped : 0; // not so after rounding or for what is no number
}

double YLFO::AdvancePhase(const YPluginTimeInfo& time, int32_t count)
{
    constexpr double kHiSpeed = 10;

    // In cycles per sample: 2 Hz at 48000 moves a block of 480 samples on by 0.02 cycles, or by
    // 0.2 with hiSpeed.
    double rate = frequency.GetFloat() / sampleRate * (hiSpeed ? kHiSpeed : 1);
    owner->phaseSyncGroups.Sync(phaseSyncGroup, phase, rate);

    // A copy, so that the song's position can be dropped below while the rate computed with it
    // still counts.
    double songPhase = phase;
    sync.Compute();
    sync.ComputeSyncedRate(time, sampleRate, songPhase, rate);
    if (!settings.enabled) { // else notes lead the phase
        phase = songPhase;
    }
    // The block uses the phase at its start; the one stored is for the next block.
    const double start = WrapPhase(phase);
    phase = WrapPhase(start + count * rate);
    return start;
}

const float* const* YLFO::ChooseInputs(const float* const* inputs) const
{
    // With fewer than two input groups the switch has no effect, as there is no second group to
    // point to.
    const bool hasSideChain = owner->GetInputGroupCount() >= 2;
    return hasSideChain && sideChain.asSwitch.value ? inputs + kGroupStride : inputs;
}

double YLFO::ComputeValue(const YModulatorBlock& block)
{
    // Read once, because the mode is shared and could change between the test and the switch.
    const YModulatorMode source = mode;
    if (source != YModulatorMode::MIDIEnvelope) {
        envelope.Release();
    }
    switch (source) {
    case YModulatorMode::Normal: break;
    case YModulatorMode::Envelope: return follower.Process(block, signal);
    case YModulatorMode::MIDIEnvelope: return envelope.Process(block, signal);
    case YModulatorMode::Random: return randomizer.Process(block, signal);
    case YModulatorMode::Pitch: return pitch.Process(block);
    }
    return block.wave;
}

void YLFO::RecordValue(double value)
{
    // The reverse of the mapping in ProcessBlock: 0.5 is recorded as 0.75 and read back as 0.5.
    automatedValue.SetFloat((value + 1) / 2);
    if (automatedValueParameter) { // for the host alone: who learns listens to the user
        owner->YAudioPlugin::OnParameterChange(
            automatedValueParameter->firstIndex, automatedValue.GetFloat());
    }
}

void YLFO::FollowEnabled()
{
    const bool isEnabled = enabled.asSwitch.value;
    // Only the step from on to off counts. If SwitchOff or the box has restored the targets
    // already, holdsTargets is clear and this sets nothing.
    if (wasEnabled && !isEnabled && restoreWhenDisabled) {
        RestoreTargets();
    }
    wasEnabled = isEnabled;
}

// ---- MIDI

void YLFO::ProcessNote(const YMIDINoteEvent& event)
{
    YMIDIResetProcessor::ProcessNote(event);
    if (mode == YModulatorMode::MIDIEnvelope) {
        envelope.ProcessNote(event.on, event.channelNoteCount);
    } else {
        // Releases the envelope in the other modes too, as ComputeValue does, so that no note
        // stays held in it.
        envelope.Release();
    }
}

void YLFO::Reset()
{
    if (enabled.asSwitch.value) {
        phase = settings.phase;
    }
}
