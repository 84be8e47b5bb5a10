#include "values/ValueText.h"

#include "core/text/NumberText.h"
#include "core/text/YFormatter.h"
#include "values/SoundIdentifiers.h"

#include <cmath>

namespace {

// Below this a quantity counts as none at all.
constexpr double kNothing = 1e-50;

} // namespace

YString FormatTimeMS(double seconds)
{
    const double size = std::fabs(seconds);
    const double milliseconds = 1000 * seconds;
    if (size < kNothing) {
        return "0 ms";
    }
    if (size < 0.0001) {
        return FormatText("{0.3} ms", milliseconds);
    }
    if (size < 0.001) {
        return FormatText("{0.2} ms", milliseconds);
    }
    if (size < 0.01) {
        return FormatText("{0.1} ms", milliseconds);
    }
    return FormatText("{0.0} ms", RoundHalfUp(milliseconds));
}

YString FormatPercents(double fraction)
{
    return FormatText(std::fabs(fraction) < 0.01 ? "{0.2}%" : "{0.1}%", 100 * fraction);
}

YString FormatVolumedB(double gain)
{
    if (std::fabs(gain) < kNothing) {
        return "silence";
    }
    const double decibels = 20 * std::log10(gain);
    return FormatText(std::fabs(decibels) < 10 ? "{0.2} dB" : "{0.1} dB", decibels);
}

YString FormatPan(double position)
{
    if (std::fabs(position) < kNothing) {
        return "center";
    }
    return FormatText(position < 0 ? "{0.0}% left" : "{0.0}% right", std::trunc(100 * std::fabs(position)));
}

YString FormatDegrees(double turns)
{
    const YString degreeSign(u'\u00B0');
    if (std::fabs(turns) < kNothing) {
        return FormatText("0{0} (0%)", degreeSign);
    }
    return FormatText("{0.0}{1} ({2.1}%)", RoundHalfUp(360 * turns), degreeSign, 100 * turns);
}

YString FormatSignalGeneratorShape(double position)
{
    constexpr int kLastShape = static_cast<int>(YSignalShape::Mess);
    int shape = 0;
    double fraction = 0;
    if (position >= kLastShape) {
        shape = kLastShape - 1;
        fraction = 1;
    } else if (position > 0) {
        shape = static_cast<int>(position);
        fraction = position - shape;
    }
    const YString name = GetSignalShapeName(static_cast<YSignalShape>(shape));
    const YString nextName = GetSignalShapeName(static_cast<YSignalShape>(shape + 1));
    const int percents = static_cast<int>(RoundHalfUp(100 * fraction));
    if (percents == 0) {
        return name;
    }
    if (percents == 100) {
        return nextName;
    }
    return FormatText("{0}% {1}, {2}% {3}", 100 - percents, name, percents, nextName);
}

YString FormatMIDINote(int32_t note)
{
    static constexpr const char* kNames[] = {"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"};
    return note < 0 ? YString() : kNames[note % 12] + IntegerToString(note / 12);
}

YString FormatFrequency(double frequency) { return FormatFrequencySeparated(frequency, " "); }

YString FormatFrequencyLog(double logarithm) { return FormatFrequency(std::pow(10, logarithm)); }

YString FormatFrequencySeparated(double frequency, const YString& separator)
{
    const double size = std::fabs(frequency);
    if (size < 0.00001) {
        return FormatText("0{0}Hz", separator);
    }
    if (size < 1) {
        return FormatText("{0.4}{1}Hz", frequency, separator);
    }
    if (size < 10) {
        return FormatText("{0.2}{1}Hz", frequency, separator);
    }
    if (size < 100) {
        return FormatText("{0.1}{1}Hz", frequency, separator);
    }
    if (size < 10000) {
        return FormatText("{0.0}{1}Hz", RoundHalfUp(frequency), separator);
    }
    return FormatText("{0.1}{1}kHz", frequency * 0.001, separator);
}

YString FormatFrequencyLogSeparated(double logarithm, const YString& separator)
{
    return FormatFrequencySeparated(std::pow(10, logarithm), separator);
}

const YUnit kTimeMSUnit = {FormatTimeMS, [](double milliseconds) { return milliseconds * 0.001; }};
const YUnit kPercentsUnit = {FormatPercents, [](double percents) { return percents * 0.01; }};
const YUnit kVolumeUnit = {FormatVolumedB, [](double decibels) { return std::pow(10, decibels * 0.05); }};
const YUnit kPanUnit = {FormatPan, [](double percents) { return percents * 0.01; }};
const YUnit kDegreesUnit = {FormatDegrees, [](double degrees) { return degrees / 360; }};
const YUnit kFrequencyUnit = {
    FormatFrequency, [](double frequency) { return frequency > 0 ? frequency : std::nan(""); }};
const YUnit kFrequencyLogUnit = {FormatFrequencyLog,
    [](double frequency) { return frequency > 0 ? std::log10(frequency) : std::nan(""); }};

YString PercentsAxisText(void*, double fraction) { return FormatPercents(fraction); }

YString DecibelAxisText(void*, double decibels) { return FormatText("{+0.2} dB", decibels); }

YString FrequencyLogAxisText(void*, double logarithm) { return FormatFrequencyLog(logarithm); }

double RoundHalfUp(double value)
{
    const double lower = std::floor(value);
    return value - lower >= 0.5 ? lower + 1 : lower;
}
