#pragma once

#include "values/ValueText.h"
#include "values/YValueNumber.h"

#include <cmath>

// Numbers that are kept in one unit and shown in the one that users know.

template <typename Number, const YUnit& unit> class YValueInUnit : public Number {
public:
    using Number::Number;

    bool ParseText(const YString& text) override { return this->SetFromNumber(unit.read(text)); }

protected:
    YString FormatNumber(decltype(std::declval<Number>().Get()) value) const override
    {
        return unit.format(value);
    }
};

using YValuePercents = YValueInUnit<YValueNumber<double>, kPercentsUnit>;
using YValuePercentsF = YValueInUnit<YValueNumber<float>, kPercentsUnit>;
using YValueDegreesFrom01 = YValueInUnit<YValueNumber<double>, kDegreesUnit>;
using YValueFrequencyLog = YValueInUnit<YValueNumber<double>, kFrequencyLogUnit>; // keeps the logarithm
using YValuePower = YValueInUnit<YValueNumber<double>, kPowerUnit>; // keeps the square of the gain it shows

// A linear gain, shown in decibels.
class YValueVolume : public YValueInUnit<YValueNumber<double>, kVolumeUnit> {
public:
    explicit YValueVolume(const YValueStorage<double>& source = 1.0, double minimum = 0, double maximum = 1);
};

// From -1, full left, to 1.
class YValuePan : public YValueInUnit<YValueNumber<double>, kPanUnit> {
public:
    explicit YValuePan(const YValueStorage<double>& source = 0.0, double minimum = -1, double maximum = 1);
};

// Seconds, shown in milliseconds.
class YValueTimeMS : public YValueInUnit<YValueNumber<double>, kTimeMSUnit> {
public:
    explicit YValueTimeMS(const YValueStorage<double>& source = 1.0, double minimum = 0, double maximum = 1);
};

class YValuePitch : public YValueNumber<double> {
public:
    explicit YValuePitch(
        const YValueStorage<double>& source = 1.0, double minimum = 0.25, double maximum = 4);
};

// Hz on a logarithmic scale; the range lies above 0.
class YValueFrequency : public YValueNumber<double> {
public:
    explicit YValueFrequency(
        const YValueStorage<double>& source = 1000.0, double minimum = 20, double maximum = 20000);

    bool ParseText(const YString& text) override { return SetFromNumber(ReadFrequency(text)); }
    bool Step(int32_t count) override { return StepPosition(count); }
    double GetNormalized() const override;

protected:
    YString FormatNumber(double value) const override { return FormatFrequency(value); }
    double GetNumberAt(double position) const override;
};

// Hz on a linear scale. Only the value itself is shown with its unit.
class YValueFrequencyLinear : public YValueNumber<double> {
public:
    using YValueNumber::YValueNumber;

    YString FormatValue() const override { return FormatFrequency(Get()); }
    bool ParseText(const YString& text) override { return SetFromNumber(ReadFrequency(text)); }
};

// A note number, shown as its name.
class YValueMIDINote : public YValueNumber<int32_t> {
public:
    explicit YValueMIDINote(
        const YValueStorage<int32_t>& source = 0, int32_t minimum = 0, int32_t maximum = 127)
        : YValueNumber(source, minimum, maximum)
    {
    }

    YString FormatValue() const override { return FormatMIDINote(Get()); }
    bool ParseText(const YString& text) override { return SetFromNumber(ReadMIDINote(text)); }
    YContentRef GetStateText(int32_t state) const override;
};

// A number on a grid that starts at 0, whatever the range is.
class YValueStepDouble : public YValueNumber<double> {
public:
    using YValueNumber::YValueNumber;

    void SetStep(double newStep); // above 0; controls move by one step, or by up to ten
    void LoadDefinition(const YXMLItem& item) override;

protected:
    double GetNearestAllowed(double value) const override;
    double GetSmallestIncrement() const override { return step; }

private:
    double stepsPerUnit = 100;
    double step = 0.01;
};

using YValueStepPercents = YValueInUnit<YValueStepDouble, kPercentsUnit>;

// A position among the shapes of the signal generator.
class YValueSignalGeneratorShape : public YValueNumber<double> {
public:
    using YValueNumber::YValueNumber;

    bool ParseText(const YString& text) override { return SetFromNumber(ReadSignalGeneratorShape(text)); }

protected:
    YString FormatNumber(double value) const override { return FormatSignalGeneratorShape(value); }
};

// The text converter of such a position in another kind of value; text entry changes nothing.
YString SignalGeneratorShapeText(YValue& value, const YString& text);
