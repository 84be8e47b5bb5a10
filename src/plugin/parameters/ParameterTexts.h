#pragma once

#include "core/text/YString.h"

class YParameterDescriptor;

// Converters of float parameters: the value as its users read it, and the way back from what they type.
YString PercentsParameterText(YParameterDescriptor& descriptor, const YString& text);
YString TimeMSParameterText(YParameterDescriptor& descriptor, const YString& text);
YString DegreesParameterText(YParameterDescriptor& descriptor, const YString& text);
YString FrequencyParameterText(YParameterDescriptor& descriptor, const YString& text);
YString FrequencyLogParameterText(YParameterDescriptor& descriptor, const YString& text); // of its logarithm
YString VolumeParameterText(YParameterDescriptor& descriptor, const YString& text);
YString PowerParameterText(YParameterDescriptor& descriptor, const YString& text); // of a gain's square
YString PanParameterText(YParameterDescriptor& descriptor, const YString& text);
