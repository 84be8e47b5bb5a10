/*
 * Drives an ADSR envelope from MIDI notes or from the smoothed power of the input and shapes the
 * result into a modulator value. Both ways share `gate` and `voice`: ProcessNote moves them in
 * MIDI mode, Process does so through DetectGate in Audio mode, and both ask FollowMode first.
 * InitProcessing has to come earlier, since the detection needs the sample rate.
 */
#include "adapter/modulators/YLFOEnvelope.h"

#include "adapter/StoredSettings.h"
#include "dsp/VectorRoutines.h"
#include "plugin/parameters/ParameterTexts.h"

#include <cmath>

static const double kUsualThresholdOn = std::pow(10, -0.75);
static const double kUsualThresholdOff = std::pow(10, -1.25);

YLFOEnvelope::YLFOEnvelope()
{
    using Curve = YParameterDescriptor::Curve;

    AddParameter(shaping.lfoModulation, 10, "Envelope - LFO modulation", 0, 1, 0, PercentsParameterText);
    AddParameter(thresholdOn, 5, "Envelope - Threshold on", 0, 1, kUsualThresholdOn, VolumeParameterText,
        Curve::Square);
    AddParameter(thresholdOff, 5, "Envelope - Threshold off", 0, 1, kUsualThresholdOff, VolumeParameterText,
        Curve::Square);
    AddParameter(rmsLength, 5, "Envelope - RMS length", 0, 0.1, 0.01, TimeMSParameterText, Curve::Square);
    AddParameter(shaping.phaseShift, 5, "Envelope - Phase", 0, 1, 0.75, DegreesParameterText);
    AddParameter(shaping.intervalSize, 5, "Envelope - Interval size", 0, 2, 0.5, DegreesParameterText);
}

void YLFOEnvelope::Store(const YStoreContext& context)
{
    shaping.Store(context);
    StoreNamedSetting(context, "Threshold", mode, YLFOEnvelopeMode::Audio);
    StoreSetting(context, "ThresholdOn", thresholdOn, kUsualThresholdOn);
    StoreSetting(context, "ThresholdOff", thresholdOff, kUsualThresholdOff);
    StoreSetting(context, "RMSLength", rmsLength, 0.01);
}

void YLFOEnvelope::InitProcessing(double newSampleRate, YSynchronizer& lock)
{
    sampleRate = newSampleRate;
    voice = {};
    gate = 0;
    power = 0;
    adsr.lock = &lock;
    adsr.sampleRate = sampleRate;
    adsr.Update();
}

void YLFOEnvelope::ProcessNote(bool on, int32_t heldNotes)
{
    if (FollowMode() != YLFOEnvelopeMode::MIDI) {
        return;
    }
    // Only a channel's first held note and the release of its last one count, so notes played over
    // held ones do not start the envelope again. With two channels the gate goes 1, 2, 1, 0, which
    // triggers at the first step and releases at the last.
    if (on && heldNotes <= 1) {
        if (gate++ == 0) {
            adsr.Trigger(voice);
        }
    } else if (heldNotes <= 0 && gate > 0 && --gate == 0) {
        adsr.Release(voice);
    }
}

void YLFOEnvelope::Release()
{
    if (gate > 0) {
        adsr.Release(voice);
        gate = 0;
    }
}

// What opened the gate in one mode cannot close it in the other.
YLFOEnvelopeMode YLFOEnvelope::FollowMode()
{
    const YLFOEnvelopeMode newMode = mode;
    if (newMode != gateMode) {
        Release();
        gateMode = newMode;
    }
    return newMode;
}

double YLFOEnvelope::Process(const YModulatorBlock& block, const YSignalGenerator& signal)
{
    if (FollowMode() == YLFOEnvelopeMode::Audio) {
        const bool wasOpen = gate > 0;
        // This is the gate at the end of the block: one that opens and closes within the block
        // triggers nothing.
        const bool isOpen = DetectGate(block);
        gate = isOpen;
        if (isOpen && !wasOpen) {
            adsr.Trigger(voice);
        } else if (wasOpen && !isOpen) {
            adsr.Release(voice);
        }
    }
    return shaping.Combine(std::clamp(adsr.GetNextValue(voice, block.count), 0.0, 1.0), block, signal);
}

bool YLFOEnvelope::DetectGate(const YModulatorBlock& block)
{
    const double length = rmsLength.GetFloat() * sampleRate;
    // The weight of the past falls to 1/e over the RMS length: 0.01 s at 48000 Hz is 480 samples
    // and gives about 0.9979. A length of 0 gives 0, which leaves no smoothing.
    const double memory = length > 1e-50 ? std::exp(-1 / length) : 0;
    const double levelOn = thresholdOn.GetFloat();
    const double levelOff = thresholdOff.GetFloat();
    bool isOpen = gate > 0;
    for (int32_t i = 0; i < block.count; ++i) {
        double sum = 0;
        for (int32_t channel = 0; channel < block.channelCount; ++channel) {
            const float sample = block.inputs[channel][i];
            sum += sample * sample;
        }
        power = memory * power + (1 - memory) * sum + kDenormalGuard;
        // Two thresholds keep a hovering level from toggling the gate: by default it opens above
        // about 0.178 and closes below about 0.056.
        isOpen = isOpen ? power >= levelOff : power > levelOn;
    }
    if (!std::isfinite(power)) { // after a broken input
        power = 0;
    }
    return isOpen;
}
