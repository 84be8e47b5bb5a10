/*
 * The converters differ only in the unit they give to ConvertInUnit, where the text decides the
 * direction. An empty text asks for the present value, formatted in that unit. Any other text is
 * read in the unit, limited to the parameter's range and written into the descriptor, and the
 * result is then empty.
 */
#include "plugin/parameters/ParameterTexts.h"

#include "plugin/parameters/YParameterDescriptor.h"
#include "values/ValueText.h"

#include <cmath>

static YString ConvertInUnit(YParameterDescriptor& descriptor, const YString& text, const YUnit& unit)
{
    if (text.IsEmpty()) {
        return unit.format(descriptor.asFloat.value);
    }
    const double value = unit.read(text);
    // Text that cannot be read comes back as NaN and leaves the old value in place. The caller
    // gets an empty string either way, so only the value shows whether it was accepted.
    if (!std::isnan(value)) {
        descriptor.asFloat.value = descriptor.asFloat.Limit(value);
    }
    return {};
}

YString PercentsParameterText(YParameterDescriptor& descriptor, const YString& text)
{
    return ConvertInUnit(descriptor, text, kPercentsUnit);
}

YString TimeMSParameterText(YParameterDescriptor& descriptor, const YString& text)
{
    return ConvertInUnit(descriptor, text, kTimeMSUnit);
}

YString DegreesParameterText(YParameterDescriptor& descriptor, const YString& text)
{
    return ConvertInUnit(descriptor, text, kDegreesUnit);
}

YString FrequencyParameterText(YParameterDescriptor& descriptor, const YString& text)
{
    return ConvertInUnit(descriptor, text, kFrequencyUnit);
}

YString FrequencyLogParameterText(YParameterDescriptor& descriptor, const YString& text)
{
    return ConvertInUnit(descriptor, text, kFrequencyLogUnit);
}

YString VolumeParameterText(YParameterDescriptor& descriptor, const YString& text)
{
    return ConvertInUnit(descriptor, text, kVolumeUnit);
}

YString PowerParameterText(YParameterDescriptor& descriptor, const YString& text)
{
    return ConvertInUnit(descriptor, text, kPowerUnit);
}

YString PanParameterText(YParameterDescriptor& descriptor, const YString& text)
{
    return ConvertInUnit(descriptor, text, kPanUnit);
}
