#include "values/ValueText.h"

#include "core/text/EnteredNumber.h"
#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "core/text/YFormatter.h"
#include "values/SoundIdentifiers.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

constexpr double kNothing = 1e-50; // below this a gain is none at all
constexpr double kNoValue = std::numeric_limits<double>::quiet_NaN();

// The larger a number is, the fewer decimals it has. What counts is how it reads, so that the shown number
// itself is shown alike: 9.999 with two decimals would be "10.00", but 10 is "10.0".
struct Decimals {
    double below;
    int count;
};

YString FormatRounded(double number, std::initializer_list<Decimals> table)
{
    YString digits;
    for (const Decimals& decimals : table) {
        digits = RoundedToString(decimals.count == 0 ? RoundHalfUp(number) : number, decimals.count);
        if (std::fabs(StringToDouble(digits)) < decimals.below) {
            break;
        }
    }
    return digits;
}

constexpr double kAny = std::numeric_limits<double>::infinity();

bool IsZero(const YString& digits) { return StringToDouble(digits) == 0; }

} // namespace

YString FormatTimeMS(double seconds)
{
    const YString digits = FormatRounded(1000 * seconds, {{0.1, 3}, {1, 2}, {10, 1}, {kAny, 0}});
    return IsZero(digits) ? "0 ms" : digits + " ms";
}

YString FormatPercents(double fraction) { return FormatRounded(100 * fraction, {{1, 2}, {kAny, 1}}) + "%"; }

YString FormatVolumedB(double gain)
{
    return std::fabs(gain) < kNothing ? "silence"
                                      : FormatRounded(20 * std::log10(gain), {{10, 2}, {kAny, 1}}) + " dB";
}

YString FormatPan(double position)
{
    const double percents = RoundHalfUp(100 * std::fabs(position));
    if (percents == 0) {
        return "center";
    }
    return FormatText(position < 0 ? "{0.0}% left" : "{0.0}% right", percents);
}

// The percents tell more than the whole degrees, which follow them.
YString FormatDegrees(double turns)
{
    const YString percents = RoundedToString(100 * turns, 1);
    return FormatText("{0.0}{1} ({2}%)", RoundHalfUp(3.6 * StringToDouble(percents)), YString(u'\u00B0'),
        IsZero(percents) ? "0" : percents);
}

YString FormatSignalGeneratorShape(double position)
{
    int shape = 0;
    double fraction = 0;
    if (position >= kLastSignalShape) {
        shape = kLastSignalShape - 1;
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
    const YString digits = FormatRounded(frequency, {{1, 4}, {10, 2}, {100, 1}, {kAny, 0}});
    if (std::fabs(StringToDouble(digits)) >= 10000) {
        return RoundedToString(0.001 * frequency, 1) + separator + "kHz";
    }
    return (IsZero(digits) ? "0" : digits) + separator + "Hz";
}

YString FormatFrequencyLogSeparated(double logarithm, const YString& separator)
{
    return FormatFrequencySeparated(std::pow(10, logarithm), separator);
}

// ---- Reading

double ReadNumber(const YString& text)
{
    const std::optional<YEnteredNumber> entered = ReadEnteredNumber(text);
    return entered ? entered->value : kNoValue;
}

// 1 for what is no prefix.
static double GetPrefix(char16_t letter)
{
    switch (LowerUnit(letter)) {
    case u'k': return 1000;
    case u'm': return 1e-3;
    case u'u':
    case u'\u00B5': return 1e-6;
    default: return 1;
    }
}

// In the base unit, whatever prefix the typed one has. A number without one is in the usual unit.
static double ReadInUnit(const YString& text, const YString& baseUnit, double usualPrefix)
{
    const std::optional<YEnteredNumber> entered = ReadEnteredNumber(text);
    if (!entered) {
        return kNoValue;
    }
    const auto& [number, unit] = *entered;
    const auto hasBaseUnitAt = [&](int index) {
        return CompareNoCase(unit, index, baseUnit, 0, baseUnit.GetLength()) == 0;
    };
    if (hasBaseUnitAt(0)) {
        return number;
    }
    if (hasBaseUnitAt(1)) {
        return number * GetPrefix(unit[0]);
    }
    return number * usualPrefix * (CompareNoCase(unit, "k") == 0 ? 1000 : 1);
}

double ReadFrequency(const YString& text) { return ReadInUnit(text, "Hz", 1); }

double ReadSignalGeneratorShape(const YString& text)
{
    const std::optional<YEnteredNumber> number = ReadEnteredNumber(text); // a place, or the first share
    const double fraction = number ? 1 - 0.01 * number->value : 0;
    for (int32_t shape = 0; shape <= kLastSignalShape; ++shape) {
        if (CompareNoCase(text, FormatSignalGeneratorShape(shape + fraction)) == 0) {
            return shape + fraction;
        }
    }
    return number && number->unit.IsEmpty() ? number->value : kNoValue;
}

double ReadMIDINote(const YString& text)
{
    for (int32_t note = 0; note <= 127; ++note) {
        if (CompareNoCase(text, FormatMIDINote(note)) == 0) {
            return note;
        }
    }
    return ReadNumber(text);
}

double ReadSwitch(const YString& text)
{
    const bool isOn = CompareNoCase(text, "On") == 0;
    return isOn || CompareNoCase(text, "Off") == 0 ? isOn : std::clamp(ReadNumber(text), 0.0, 1.0);
}

static double ReadPercents(const YString& text) { return 0.01 * ReadNumber(text); }

static double ReadVolume(const YString& text)
{
    return CompareNoCase(text, "silence") == 0 ? 0 : std::pow(10, 0.05 * ReadNumber(text));
}

// Only the side that is named turns the number round.
static double ReadPan(const YString& text)
{
    const std::optional<YEnteredNumber> entered = ReadEnteredNumber(text);
    if (!entered) {
        return CompareNoCase(text, "center") == 0 ? 0 : kNoValue;
    }
    const double position = 0.01 * entered->value;
    return entered->unit.FindNoCase("left") >= 0 ? -std::fabs(position) : position;
}

// "90", "90\u00B0", "25%" and "90\u00B0 (25.0%)".
static double ReadDegrees(const YString& text)
{
    const int percents = text.Find(u'(') + 1;
    const std::optional<YEnteredNumber> entered =
        ReadEnteredNumber(text.SubString(percents, text.GetLength() - percents));
    if (!entered) {
        return kNoValue;
    }
    return entered->unit[0] == u'%' ? 0.01 * entered->value : entered->value / 360;
}

static double OnlyPositive(double frequency) { return frequency > 0 ? frequency : kNoValue; }

const YUnit kTimeMSUnit = {FormatTimeMS, [](const YString& text) { return ReadInUnit(text, "s", 0.001); }};
const YUnit kPercentsUnit = {FormatPercents, ReadPercents};
const YUnit kVolumeUnit = {FormatVolumedB, ReadVolume};
const YUnit kPowerUnit = {[](double power) { return FormatVolumedB(std::sqrt(power)); },
    [](const YString& text) { return std::pow(ReadVolume(text), 2); }};
const YUnit kPanUnit = {FormatPan, ReadPan};
const YUnit kDegreesUnit = {FormatDegrees, ReadDegrees};
const YUnit kFrequencyUnit = {
    FormatFrequency, [](const YString& text) { return OnlyPositive(ReadFrequency(text)); }};
const YUnit kFrequencyLogUnit = {
    FormatFrequencyLog, [](const YString& text) { return std::log10(OnlyPositive(ReadFrequency(text))); }};

// ---- Axes

YString PercentsAxisText(void*, double fraction) { return FormatPercents(fraction); }

YString DecibelAxisText(void*, double decibels) { return FormatText("{+0.2} dB", decibels); }

YString FrequencyLogAxisText(void*, double logarithm) { return FormatFrequencyLog(logarithm); }

double RoundHalfUp(double value)
{
    const double lower = std::floor(value);
    return value - lower >= 0.5 ? lower + 1 : lower;
}
