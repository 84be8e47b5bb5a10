#pragma once

#include "dsp/envelopes/YEnvelopeComputer.h"

#include <cmath>
#include <variant>

// The curves that an envelope is made of. Each is a formula of the distance from its start: powers of x
// itself would swallow a short piece that lies far out, and an ADSR counts x in samples.
namespace YEnvelopeCurves {

// What a curve goes through: from (0, y0) to (width, y1).
struct Span {
    double width, y0, y1;
};

struct Constant {
    double GetValue(double) const { return value; }
    double GetSlope(double) const { return 0; }

    double value;
};

struct Linear {
    explicit Linear(const Span& span);
    double GetValue(double x) const { return x * slope + offset; }
    double GetSlope(double) const { return slope; }

    double offset, slope;
};

struct Quadratic {
    Quadratic(const Span& span, double curvature);
    double GetValue(double x) const;
    double GetSlope(double x) const;

    double coefficients[3];
};

struct Cubic {
    Cubic(const Span& span, double startSlope, double endSlope);
    double GetValue(double x) const;
    double GetSlope(double x) const;

    double coefficients[4];
};

struct FourthOrder {
    FourthOrder(const Span& span, double curvature);
    double GetValue(double x) const;
    double GetSlope(double x) const;

    double coefficients[5];
};

// Two mirrored halves.
struct Double {
    Double(const Span& span, double curvature);
    double GetValue(double x) const;
    double GetSlope(double x) const;

    double middle;
    FourthOrder first, second;
};

struct Exponential {
    Exponential(const Span& span, double curvature);
    double GetValue(double x) const;

    double offset, height, inverseWidth, exponent, inverseExponent;
};

// Over one control point.
struct Bezier {
    Bezier(const Span& span, double controlX, double controlY);
    double GetValue(double x) const;

    double coefficients[5];
};

// Levels of equal width.
struct Steps {
    static constexpr bool kHasJumps = true;
    double GetStep(double x) const { return std::trunc(x * inverseWidth); }
    double GetSlope(double) const { return 0; }

    double width, inverseWidth;
};

struct Stairs : Steps {
    Stairs(const Span& span, double curvature);
    double GetLevel(double step) const { return offset + step * height; }
    double GetValue(double x) const { return GetLevel(GetStep(x)); }

    double offset, height;
};

struct Pulses : Steps {
    Pulses(const Span& span, double curvature);
    double GetLevel(double step) const { return std::fmod(step, 2) == 0 ? evenLevel : oddLevel; }
    double GetValue(double x) const { return GetLevel(GetStep(x)); }

    double evenLevel, oddLevel;
};

// The others that repeat. They start at the end value when the curvature is negative.
struct Wave {
    Wave(const Span& span, double curvature, double cyclesPerWidth);

    double low, height, frequency;
};

struct Saw : Wave {
    static constexpr bool kHasJumps = true;
    Saw(const Span& span, double curvature);
    double GetValue(double x) const;
    double GetSlope(double) const { return height * frequency; } // without the jumps
};

struct Triangles : Wave {
    Triangles(const Span& span, double curvature);
    double GetValue(double x) const;
};

struct Sines : Wave {
    Sines(const Span& span, double curvature);
    double GetValue(double x) const;
};

// How often a curve repeats within its segment.
double GetRepetitions(double curvature);

} // namespace YEnvelopeCurves

// One piece of a built envelope.
class YEnvelopeComputer::Item {
public:
    using Curve = std::variant<YEnvelopeCurves::Constant, YEnvelopeCurves::Linear, YEnvelopeCurves::Quadratic,
        YEnvelopeCurves::Cubic, YEnvelopeCurves::FourthOrder, YEnvelopeCurves::Double,
        YEnvelopeCurves::Exponential, YEnvelopeCurves::Bezier, YEnvelopeCurves::Stairs,
        YEnvelopeCurves::Pulses, YEnvelopeCurves::Saw, YEnvelopeCurves::Triangles, YEnvelopeCurves::Sines>;

    double GetValue(double x) const;
    // How the curve comes to a place and how it goes on from there.
    double GetLeftValue(double x) const { return GetSideValue(x, -1); }
    double GetRightValue(double x) const { return GetSideValue(x, 1); }
    double GetLeftSlope(double x) const { return GetSlope(x, -1); }
    double GetRightSlope(double x) const { return GetSlope(x, 1); }
    template <typename Sample> void Compute(Sample* target, double x, double step, int32_t count) const;

    double start; // where the curve's formula begins
    double end;
    Curve curve;

private:
    double GetDistance(double side) const;
    double GetSideValue(double x, double side) const;
    double GetSlope(double x, double side) const;
};

// How many of the values fit into a run, as a whole number. One that is not a number fills it.
int32_t LimitRun(double values, int32_t most);
