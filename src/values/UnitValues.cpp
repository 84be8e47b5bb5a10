/*
 * Gives values in units their increments and their mapping to positions and texts. The
 * constructors hand source and limits to the base first and then set a small and a large
 * increment. A frequency maps its range logarithmically, and a stepped value snaps to multiples of
 * its step before the base has the last word.
 */
#include "values/UnitValues.h"

#include "core/text/NumberText.h"
#include "io/xml/YXMLItem.h"

YValueVolume::YValueVolume(const YValueStorage<double>& source, double minimum, double maximum)
    : YValueInUnit(source, minimum, maximum)
{
    SetIncrements(0.0004f, 0.1f);
}

YValuePan::YValuePan(const YValueStorage<double>& source, double minimum, double maximum)
    : YValueInUnit(source, minimum, maximum)
{
    SetIncrements(0.01f, 0.1f);
}

YValueTimeMS::YValueTimeMS(const YValueStorage<double>& source, double minimum, double maximum)
    : YValueInUnit(source, minimum, maximum)
{
    increment = 0.001f;
    largestIncrement = 0.01f;
}

YValuePitch::YValuePitch(const YValueStorage<double>& source, double minimum, double maximum)
    : YValueNumber(source, minimum, maximum)
{
    SetFormat("{0;+.02}");
    SetIncrements(0.1f, 1);
}

YValueFrequency::YValueFrequency(const YValueStorage<double>& source, double minimum, double maximum)
    : YValueNumber(source, minimum, maximum)
{
    SetIncrements(1, 100);
}

double YValueFrequency::GetNormalized() const
{
    // A range of a single point would divide zero by zero below.
    if (maximum == minimum) {
        return 1;
    }
    // Needs limits above zero. From 20 to 20000, 200 lies at log10(10) / log10(1000) = 1/3.
    return std::log10(Get() / minimum) / std::log10(maximum / minimum);
}

double YValueFrequency::GetNumberAt(double position) const
{
    // Undoes GetNormalized: 20 * 1000^(1/3) = 200.
    return minimum * std::pow(maximum / minimum, position);
}

YContentRef YValueMIDINote::GetStateText(int32_t state) const
{
    // States above 127 lie beyond the MIDI notes and show an empty text.
    return YContentData::CreateWithText(state <= 127 ? FormatMIDINote(state) : YString());
}

void YValueStepDouble::SetStep(double newStep)
{
    step = newStep;
    // Has to change together with `step`, which must not be zero. A step of 0.25 gives 4 here, and
    // increments of 0.25 and 2.5.
    stepsPerUnit = 1 / step;
    SetIncrements(step, 10 * step);
}

void YValueStepDouble::LoadDefinition(const YXMLItem& item)
{
    YValueNumber::LoadDefinition(item);
    const YString* text = item.FindAttribute("step");
    const double newStep = text ? StringToDouble(*text) : 0;
    // A missing, zero or negative step keeps the one set before, so the reciprocal stays finite.
    if (newStep > 0) {
        step = newStep;
        stepsPerUnit = 1 / step;
    }
    SetExactIncrements(increment, largestIncrement);
}

double YValueStepDouble::GetNearestAllowed(double value) const
{
    // With a step of 0.25, 0.6 becomes 2.4, then 2, then 0.5. The grid counts from zero, not from
    // the minimum.
    return YValueNumber::GetNearestAllowed(step * RoundHalfUp(value * stepsPerUnit));
}

YString SignalGeneratorShapeText(YValue& value, const YString&)
{
    // The cast is unchecked, so this may only be used with a YValueNumber<double>.
    return FormatSignalGeneratorShape(static_cast<YValueNumber<double>&>(value).Get());
}
