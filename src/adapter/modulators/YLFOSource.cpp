/*
 * Holds what the modulator sources share: registering their parameters for the host, and blending
 * what they found with the waveform. Constructors call the Add functions, whose order becomes that
 * of the list, and processing ends in Combine for those that use YLFOShaping.
 */
#include "adapter/modulators/YLFOSource.h"

#include "adapter/StoredSettings.h"
#include "dsp/generator/YSignalGenerator.h"

#include <cmath>

void YLFOSource::List(YParameterDescriptor& descriptor, int32_t orderKey)
{
    descriptor.orderKey = orderKey;
    // Only the address is kept, so the descriptor has to live as long as the source, as its
    // members do.
    parameters.Add(&descriptor);
}

void YLFOSource::AddParameter(YParameterDescriptor& descriptor, int32_t orderKey, const char* name,
    double min, double max, double defaultValue, YParameterDescriptor::Converter converter,
    YParameterDescriptor::Curve curve)
{
    descriptor.InitFloat(name, {}, {}, min, max, defaultValue, {}, converter);
    descriptor.asFloat.curve = curve;
    List(descriptor, orderKey);
}

void YLFOSource::AddParameter(YParameterDescriptor& descriptor, int32_t orderKey, const char* name,
    double min, double max, double defaultValue, const char* units)
{
    descriptor.InitFloat(name, {}, {}, min, max, defaultValue, units);
    List(descriptor, orderKey);
}

void YLFOSource::AddWholeParameter(YParameterDescriptor& descriptor, int32_t orderKey, const char* name,
    int32_t min, int32_t max, const char* units)
{
    descriptor.InitInteger(name, {}, {}, min, max, 0, units);
    List(descriptor, orderKey);
}

void YLFOShaping::Store(const YStoreContext& context)
{
    StoreSetting(context, "LFOModulation", lfoModulation);
    StoreSetting(context, "Project", project, true);
    StoreSetting(context, "PhaseShift", phaseShift, 0.75);
    StoreSetting(context, "IntervalSize", intervalSize, 0.5);
}

double YLFOShaping::Combine(double level, const YModulatorBlock& block, const YSignalGenerator& signal) const
{
    // With the defaults, levels 0 to 1 read the waveform at phases 0.75 to 1.25, which takes a
    // sine from its lowest point to its highest. Without projection, a level of 0.75 becomes 0.5.
    const double own = project ? signal.GetValue(level * intervalSize.GetFloat() + phaseShift.GetFloat())
                               : std::clamp(2 * level - 1, -1.0, 1.0);
    return std::lerp(own, block.wave, lfoModulation.GetFloat());
}
