#pragma once

#include "adapter/modulators/YLFOSource.h"
#include "dsp/envelopes/YADSR.h"

// An envelope that MIDI notes or the level of the input start and release.
class YLFOEnvelope : public YLFOSource {
public:
    YLFOEnvelope();

    void Store(const YStoreContext& context); // without the ADSR, which has an item of its own

    void InitProcessing(double newSampleRate, YSynchronizer& lock);
    void ProcessNote(bool on, int32_t heldNotes);
    void Release(); // due while the modulator has another mode: nobody else would

    double Process(const YModulatorBlock& block, const YSignalGenerator& signal); // -1 to 1

    YLFOShaping shaping;
    YADSR adsr;
    YSharedValue<YLFOEnvelopeMode> mode = YLFOEnvelopeMode::Audio;
    YParameterDescriptor thresholdOn; // powers
    YParameterDescriptor thresholdOff;
    YParameterDescriptor rmsLength; // seconds

private:
    YLFOEnvelopeMode FollowMode();
    bool DetectGate(const YModulatorBlock& block);

    double sampleRate = 0;
    YADSR::Voice voice;
    YLFOEnvelopeMode gateMode = YLFOEnvelopeMode::Audio; // that opened the gate
    int32_t gate = 0; // above 0 while the envelope is held; with notes, by so many channels
    double power = 0; // of the input, smoothed
};
