/*
 * Turns spans and curvatures into ready formulas and reads them, singly or as runs of evenly
 * spaced samples. An Item holds one formula in a variant and passes it x less its own start.
 * Whether a curve type has GetSlope, GetStep or kHasJumps decides at compile time how its slopes,
 * runs and borders are handled. Compute fills whole levels for stepped curves, uses the ramps
 * where a curve has them and SSE2 is present, and otherwise calls GetValue for each sample. Widths
 * must not be 0, since constructors such as Linear's divide by them.
 */
#include "dsp/envelopes/EnvelopeItems.h"

#include "core/Globals.h"
#include "dsp/envelopes/PolynomialRamps.h"

#include <algorithm>
#include <numbers>

namespace YEnvelopeCurves {

Linear::Linear(const Span& span)
    : offset(span.y0)
    , slope((span.y1 - span.y0) / span.width)
{
}

// Curvature moves slope from the start to the end: the curve leaves with slope * (1 - curvature)
// and arrives with slope * (1 + curvature). Width 2 from 0 to 4 at 0.5 gives 0.5, 1, 0, and at x =
// 2 that is 2 + 2 = 4.
Quadratic::Quadratic(const Span& span, double curvature)
{
    const double slope = (span.y1 - span.y0) / span.width;
    coefficients[0] = slope * curvature / span.width;
    coefficients[1] = slope * (1 - curvature);
    coefficients[2] = span.y0;
}

double Quadratic::GetValue(double x) const { return QuadraticAt(coefficients, x); }
double Quadratic::GetSlope(double x) const { return 2 * coefficients[0] * x + coefficients[1]; }

Cubic::Cubic(const Span& span, double startSlope, double endSlope)
{
    const double slope = (span.y1 - span.y0) / span.width;
    // Solved from both end values and both end slopes. Width 1 from 0 to 1 with flat ends gives
    // -2, 3, 0, 0.
    coefficients[0] = (startSlope + endSlope - 2 * slope) / (span.width * span.width);
    coefficients[1] = (3 * slope - 2 * startSlope - endSlope) / span.width;
    coefficients[2] = startSlope;
    coefficients[3] = span.y0;
}

double Cubic::GetValue(double x) const { return CubicAt(coefficients, x); }
double Cubic::GetSlope(double x) const
{
    return (3 * coefficients[0] * x + 2 * coefficients[1]) * x + coefficients[2];
}

// Through (0, 0) and (1, 1), then stretched to the span.
FourthOrder::FourthOrder(const Span& span, double curvature)
    : coefficients{curvature, 0, 0, 1 - curvature, 0}
{
    // A negative curvature gives the positive curve turned about the centre, 1 - f(1 - x). At -1
    // that is 1 - (1 - x)^4, while 1 gives x^4.
    if (curvature <= 0) {
        coefficients[1] = -4 * curvature;
        coefficients[2] = 6 * curvature;
        coefficients[3] = 1 - 3 * curvature;
    }
    double scale = span.y1 - span.y0;
    // One more division by the width for each higher power: height / width for x, height / width^4
    // for x^4.
    for (int i = 3; i >= 0; --i) {
        scale /= span.width;
        coefficients[i] *= scale;
    }
    coefficients[4] = span.y0;
}

double FourthOrder::GetValue(double x) const { return FourthOrderAt(coefficients, x); }
double FourthOrder::GetSlope(double x) const
{
    const double* c = coefficients;
    return ((4 * c[0] * x + 3 * c[1]) * x + 2 * c[2]) * x + c[3];
}

// With opposite curvatures both halves have the same slope where they meet, so the middle has no
// kink.
Double::Double(const Span& span, double curvature)
    : middle(span.width / 2)
    , first({middle, span.y0, (span.y0 + span.y1) / 2}, curvature)
    , second({middle, (span.y0 + span.y1) / 2, span.y1}, -curvature)
{
}

double Double::GetValue(double x) const
{
    return x < middle ? first.GetValue(x) : second.GetValue(x - middle);
}

double Double::GetSlope(double x) const
{
    return x < middle ? first.GetSlope(x) : second.GetSlope(x - middle);
}

Exponential::Exponential(const Span& span, double curvature)
    : offset(span.y0)
    , height(span.y1 - span.y0)
    , inverseWidth(1 / span.width)
    , exponent(std::exp(3 * curvature))
    , inverseExponent(1 / exponent)
{
}

double Exponential::GetValue(double x) const
{
    // The unit curve is 1 - (1 - t^p)^(1/p), a straight line for p = 1. Rounding or an x outside
    // the span can make a base negative, for which pow with a fractional exponent gives NaN, hence
    // both limits at 0.
    const double rest = 1 - std::pow(std::max(0.0, x * inverseWidth), exponent);
    return offset + height * (1 - std::pow(std::max(0.0, rest), inverseExponent));
}

// controlX counts from the start of the span, controlY is an absolute level like y0 and y1.
Bezier::Bezier(const Span& span, double controlX, double controlY)
    : coefficients{span.y0 - 2 * controlY + span.y1, 2 * (controlY - span.y0), span.y0, controlX,
        span.width - 2 * controlX}
{
}

double Bezier::GetValue(double x) const { return BezierAt(coefficients, x); }

double GetRepetitions(double curvature)
{
    // Curvature 0.5 gives 16 repetitions, 1 gives 64, and anything near 0 still gives one.
    return std::max(1.0, std::floor(curvature * curvature * 64 + 0.5));
}

Stairs::Stairs(const Span& span, double curvature)
{
    const double count = GetRepetitions(curvature);
    width = span.width / count;
    inverseWidth = 1 / width;
    offset = span.y0;
    // The last step stays one height short of y1: four steps from 0 to 1 give 0, 0.25, 0.5 and
    // 0.75.
    height = (span.y1 - span.y0) / count;
}

Pulses::Pulses(const Span& span, double curvature)
{
    width = span.width / (2 * GetRepetitions(curvature));
    inverseWidth = 1 / width;
    evenLevel = curvature > 0 ? span.y1 : span.y0;
    oddLevel = curvature > 0 ? span.y0 : span.y1;
}

Wave::Wave(const Span& span, double curvature, double cyclesPerWidth)
    : low(curvature < 0 ? span.y1 : span.y0)
    , height(curvature < 0 ? span.y0 - span.y1 : span.y1 - span.y0)
    , frequency(cyclesPerWidth / span.width)
{
}

Saw::Saw(const Span& span, double curvature)
    : Wave(span, curvature, GetRepetitions(curvature))
{
}

double Saw::GetValue(double x) const { return std::fmod(x * frequency, 1) * height + low; }

Triangles::Triangles(const Span& span, double curvature)
    : Wave(span, curvature, 2 * GetRepetitions(curvature) - 1)
{
}

double Triangles::GetValue(double x) const
{
    return (1 - std::abs(std::fmod(x * frequency, 2) - 1)) * height + low;
}

Sines::Sines(const Span& span, double curvature)
    : Wave(span, curvature, (2 * GetRepetitions(curvature) - 1) * std::numbers::pi)
{
}

double Sines::GetValue(double x) const { return (0.5 - 0.5 * std::cos(x * frequency)) * height + low; }

} // namespace YEnvelopeCurves

using namespace YEnvelopeCurves;

double YEnvelopeComputer::Item::GetValue(double x) const
{
    return std::visit([=, this](const auto& formula) { return formula.GetValue(x - start); }, curve);
}

// To a place close by, which still counts beside a long width.
double YEnvelopeComputer::Item::GetDistance(double side) const
{
    return side * 1e-10 * std::max(1.0, end - start);
}

// On a jump, rounding would choose between both levels.
double YEnvelopeComputer::Item::GetSideValue(double x, double side) const
{
    const bool hasJumps = std::visit(
        [](const auto& formula) {
            // Having the member is what counts; its value is not read.
            return requires { formula.kHasJumps; };
        },
        curve);
    return GetValue(hasJumps ? x + GetDistance(side) : x);
}

// Measured where a curve has no formula for it.
double YEnvelopeComputer::Item::GetSlope(double x, double side) const
{
    const double distance = GetDistance(side);
    return std::visit(
        [=, this](const auto& formula) {
            if constexpr (requires { formula.GetSlope(x); }) {
                return formula.GetSlope(x - start);
            } else {
                // The distance carries the sign of the side, so the quotient has the right sign on
                // the left as well.
                return (formula.GetValue(x - start + distance) - formula.GetValue(x - start)) / distance;
            }
        },
        curve);
}

template <typename Sample> using RampRoutine = void (*)(const double*, Sample*, double, double, int32_t);
using Ramps = std::pair<RampRoutine<float>, RampRoutine<double>>;

static Ramps RampsOf(const Quadratic&) { return {QuadraticRampFloatSSE, QuadraticRampDoubleSSE}; }
static Ramps RampsOf(const Cubic&) { return {CubicRampFloatSSE, CubicRampDoubleSSE}; }
static Ramps RampsOf(const FourthOrder&) { return {FourthOrderRampFloatSSE, FourthOrderRampDoubleSSE}; }
static Ramps RampsOf(const Bezier&) { return {BezierRampFloatSSE, BezierRampDoubleSSE}; }

// A value on the border of two levels belongs to the run before it.
template <typename Levels, typename Sample>
static void FillLevels(const Levels& levels, Sample* target, double x, double step, int32_t count)
{
    while (count > 0) {
        const double index = levels.GetStep(x);
        const double reach = ((index + 1) * levels.width - x) / step;
        // With width 10, x = 5 and step 2, reach is 2.5 and the run 3: 5, 7 and 9. At least one
        // value is taken, or rounding at a border could keep the loop from advancing. A step of 0
        // makes reach infinite, which LimitRun turns into the whole count.
        const int32_t run = std::max(1, LimitRun(std::trunc(reach) + 1, count));
        std::fill_n(target, run, static_cast<Sample>(levels.GetLevel(index)));
        x += run * step;
        target += run;
        count -= run;
    }
}

template <typename Sample>
void YEnvelopeComputer::Item::Compute(Sample* target, double x, double step, int32_t count) const
{
    const auto compute = [=](const auto& formula, double x) {
        if constexpr (requires { formula.GetStep(x); }) {
            return FillLevels(formula, target, x, step, count);
        }
        if constexpr (requires { RampsOf(formula); }) {
            if (ProcessorFeatures.sse2) {
                // The sample type picks the float or the double routine of the pair.
                const auto ramp = std::get<RampRoutine<Sample>>(RampsOf(formula));
                return ramp(formula.coefficients, target, x, step, count);
            }
        }
        for (int32_t i = 0; i < count; ++i, x += step) {
            target[i] = static_cast<Sample>(formula.GetValue(x));
        }
    };
    std::visit([&](const auto& formula) { compute(formula, x - start); }, curve);
}

// The template's body is in this file, so other files can link only these two versions.
template void YEnvelopeComputer::Item::Compute(float*, double, double, int32_t) const;
template void YEnvelopeComputer::Item::Compute(double*, double, double, int32_t) const;

int32_t LimitRun(double values, int32_t most)
{
    // Comparing first keeps huge values away from the cast, and NaN fails the comparison and so
    // gives `most`. Negative values give 0, 5.7 gives 5.
    return values < most ? static_cast<int32_t>(std::max(0.0, values)) : most;
}
