#pragma once

#include "adapter/modulators/YLFOSource.h"
#include "dsp/YADSR.h"

// An envelope that MIDI notes or the level of the input start and release.
class YLFOEnvelope {
public:
    void ResetSettings(); // the ADSR stays
    void Store(const YStoreContext& context); // without the ADSR, which has an item of its own

    void InitProcessing(double sampleRate, YSynchronizer& lock);
    void ProcessNote(bool on, int32_t heldNotes);

    double Process(const YModulatorBlock& block, const YSignalGenerator& signal); // -1 to 1

    YLFOShaping shaping;
    YADSR adsr;
    YSharedValue<YLFOEnvelopeMode> mode = YLFOEnvelopeMode::Audio;
    YParameterDescriptor thresholdOn; // amplitudes
    YParameterDescriptor thresholdOff;
    YParameterDescriptor rmsLength; // seconds

private:
    double sampleRate = 0;
    YADSR::Voice voice;
    int32_t gate = 0; // above 0 while the envelope is held; never below
    double power = 0; // of the input, smoothed
};
