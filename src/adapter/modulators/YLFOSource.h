#pragma once

#include "plugin/YAudioEffectPlugin.h"
#include "plugin/YParameterDescriptor.h"

class YSignalGenerator;

// What a modulator knows of the block that it is asked for a value of.
struct YModulatorBlock {
    const YPluginTimeInfo& time;
    const float* const* inputs; // one pointer for each channel, of the main sound or of the side-chain
    int32_t channelCount;
    int32_t count; // samples
    double wave; // the waveform of the modulator where the block starts, -1 to 1
};

// How what a source found, 0 to 1, is combined with the waveform of its modulator.
struct YLFOShaping {
    double Combine(double level, const YModulatorBlock& block, const YSignalGenerator& signal) const;

    YParameterDescriptor lfoModulation; // from the source alone to the waveform alone
    YSharedValue<bool> project = false; // the waveform is read at a phase that the source gives
    YParameterDescriptor phaseShift; // where that starts, in cycles
    YParameterDescriptor intervalSize; // how far it goes
};
