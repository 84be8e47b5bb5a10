#pragma once

#include "adapter/modulators/YLFOSource.h"
#include "dsp/spectra/YPitchDetectorFFT.h"
#include "dsp/spectra/YPitchQuantizer.h"

// Follows the pitch of the input.
class YLFOPitch : public YLFOSource {
public:
    YLFOPitch();

    void Store(const YStoreContext& context);

    void InitProcessing(double sampleRate);
    double Process(const YModulatorBlock& block); // -1 to 1; stays while there is no pitch

    YParameterDescriptor lfoModulation; // from the pitch alone to the waveform alone
    YParameterDescriptor minFrequency; // log10 of Hz, like the next three: the ends of the modulator's range
    YParameterDescriptor maxFrequency;
    YParameterDescriptor minFrequencyRec; // pitches beyond these two are passed over
    YParameterDescriptor maxFrequencyRec;
    YParameterDescriptor stabilization; // seconds
    YParameterDescriptor speed;
    YParameterDescriptor threshold; // an amplitude
    YParameterDescriptor accuracy;
    YSharedValue<bool> autoTuneEnable = false;
    YParameterDescriptor autoTuneSpeed;
    YParameterDescriptor autoTuneDepth;
    YParameterDescriptor shiftOctaves;
    YParameterDescriptor shiftSemitones;
    YParameterDescriptor shiftCents;

private:
    void UpdateDetector();
    double Tune(double frequency, int32_t count);
    double FindPosition(double frequency) const;

    YPitchDetectorFFT detector;
    YPitchQuantizer autoTune;
    double lastOutput = 0;
};
