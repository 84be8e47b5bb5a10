#pragma once

#include "core/YString.h"

// Quantities as users read them.

YString FormatTimeMS(double seconds);
YString FormatPercents(double fraction);
YString FormatVolumedB(double gain);
YString FormatPan(double position); // -1 left, 0 center, 1 right
YString FormatDegrees(double turns);
YString FormatSignalGeneratorShape(double position); // a shape's name, or the mixture of two neighbours

// Hz or kHz; the separator stands between number and unit. The `Log` forms take the decimal logarithm.
YString FormatFrequency(double frequency);
YString FormatFrequencyLog(double logarithm);
YString FormatFrequencySeparated(double frequency, const YString& separator);
YString FormatFrequencyLogSeparated(double logarithm, const YString& separator);

// What stands along the axes of a graph, in the form in which graphs ask for it. None of these needs the
// context.
using YAxisText = YString (*)(void* context, double value);
YString PercentsAxisText(void* context, double fraction);
YString DecibelAxisText(void* context, double decibels);
YString FrequencyLogAxisText(void* context, double logarithm);

// To the nearest whole number, halves upward.
double RoundHalfUp(double value);
