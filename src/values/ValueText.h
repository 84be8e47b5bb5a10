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

// The way back from what a user typed, which may be any shown text, a plain number in the usual unit, or one
// with another prefix. Not a number when it says no such quantity.
double ReadNumber(const YString& text);
double ReadFrequency(const YString& text); // in Hz, also 0 and below
double ReadSignalGeneratorShape(const YString& text);
double ReadMIDINote(const YString& text);
double ReadSwitch(const YString& text); // from 0 to 1, of "On", "Off" or a number

struct YUnit {
    YString (*format)(double value);
    double (*read)(const YString& text);
};
extern const YUnit kTimeMSUnit;
extern const YUnit kPercentsUnit;
extern const YUnit kVolumeUnit;
extern const YUnit kPowerUnit; // the square of a gain, in the decibels of that gain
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
