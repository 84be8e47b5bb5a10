#pragma once

#include "core/containers/YArray.h"
#include "plugin/YAudioEffectPlugin.h"
#include "plugin/parameters/YParameterDescriptor.h"

class YSignalGenerator;
struct YStoreContext;

// What a modulator knows of the block that it is asked for a value of.
struct YModulatorBlock {
    const YPluginTimeInfo& time;
    const float* const* inputs; // one pointer for each channel, of the main sound or of the side-chain
    int32_t channelCount;
    int32_t count; // samples
    double wave; // the waveform of the modulator where the block starts, -1 to 1
};

// A place where modulators may take their value from. The settings that hosts see are listed in the order in
// which hosts see them.
class YLFOSource {
public:
    YLFOSource() = default;
    YLFOSource(const YLFOSource&) = delete;
    YLFOSource& operator=(const YLFOSource&) = delete;

    const YArray<YParameterDescriptor*>& GetParameters() const { return parameters; }

protected:
    ~YLFOSource() = default;

    void AddParameter(YParameterDescriptor& descriptor, int32_t orderKey, const char* name, double min,
        double max, double defaultValue, YParameterDescriptor::Converter converter,
        YParameterDescriptor::Curve curve = YParameterDescriptor::Curve::Linear);
    void AddParameter(YParameterDescriptor& descriptor, int32_t orderKey, const char* name, double min,
        double max, double defaultValue, const char* units);
    void AddWholeParameter(YParameterDescriptor& descriptor, int32_t orderKey, const char* name, int32_t min,
        int32_t max, const char* units);

private:
    void List(YParameterDescriptor& descriptor, int32_t orderKey);

    YArray<YParameterDescriptor*> parameters;
};

// How what a source found, 0 to 1, is combined with the waveform of its modulator.
struct YLFOShaping {
    void Store(const YStoreContext& context);

    double Combine(double level, const YModulatorBlock& block, const YSignalGenerator& signal) const;

    YParameterDescriptor lfoModulation; // from the source alone to the waveform alone
    YSharedValue<bool> project = false; // the waveform is read at a phase that the source gives
    YParameterDescriptor phaseShift; // where that starts, in cycles
    YParameterDescriptor intervalSize; // how far it goes
};
