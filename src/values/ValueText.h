#pragma once

#include "core/text/YString.h"

// Quantities as users read them.

YString FormatTimeMS(double seconds);
YString FormatPercents(double fraction);
YString FormatVolumedB(double gain);
YString FormatPan(double position); // -1 left, 0 center, 1 right
YString FormatDegrees(double turns);
YString FormatSignalGeneratorShape(double position); // a shape's name, or the mixture of two neighbours
YString FormatMIDINote(int32_t note); // "C5" is 60

// Hz or kHz; the separator stands between number and unit. The `Log` forms take the decimal logarithm.
YString FormatFrequency(double frequency);
YString FormatFrequencyLog(double logarithm);
YString FormatFrequencySeparated(double frequency, const YString& separator);
YString FormatFrequencyLogSeparated(double logarithm, const YString& separator);

// A quantity's text, and the way back from the number that a user typed: what stands behind it is not read.
struct YUnit {
    YString (*format)(double value);
    double (*parse)(double number); // not a number when the quantity cannot be that
};
extern const YUnit kTimeMSUnit;
extern const YUnit kPercentsUnit;
extern const YUnit kVolumeUnit;
extern const YUnit kPanUnit;
extern const YUnit kDegreesUnit;
extern const YUnit kFrequencyUnit;
extern const YUnit kFrequencyLogUnit;

// What stands along the axes of a graph, in the form in which graphs ask for it. None of these needs the
// context.
using YAxisText = YString (*)(void* context, double value);
YString PercentsAxisText(void* context, double fraction);
YString DecibelAxisText(void* context, double decibels);
YString FrequencyLogAxisText(void* context, double logarithm);

// To the nearest whole number, halves upward.
double RoundHalfUp(double value);
