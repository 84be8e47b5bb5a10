/*
 * Computes runs of curve values two at a time. Each public routine wraps one formula from the
 * header in a generic lambda and hands it to Ramp, which calls it with a pair of doubles, then
 * with a single one if the count is odd. The arithmetic stays in double, and float targets are
 * narrowed only on storing.
 */
#include "dsp/envelopes/PolynomialRamps.h"

template <typename Curve, typename Sample>
static void Ramp(const Curve& curve, Sample* target, double x, double step, int32_t count)
{
    for (; count >= 2; count -= 2, target += 2) {
        // Both positions come from adding the step one value at a time, as in the plain loop of
        // Item::Compute, so x gathers the same rounding either way.
        const double next = x + step;
        const __m128d values = curve(__m128d{x, next});
        target[0] = static_cast<Sample>(values[0]);
        target[1] = static_cast<Sample>(values[1]);
        x = next + step;
    }
    if (count > 0) {
        *target = static_cast<Sample>(curve(x));
    }
}

void QuadraticRampFloatSSE(const double* coefficients, float* target, double x, double step, int32_t count)
{
    Ramp([=](auto at) { return QuadraticAt(coefficients, at); }, target, x, step, count);
}

void QuadraticRampDoubleSSE(const double* coefficients, double* target, double x, double step, int32_t count)
{
    Ramp([=](auto at) { return QuadraticAt(coefficients, at); }, target, x, step, count);
}

void CubicRampFloatSSE(const double* coefficients, float* target, double x, double step, int32_t count)
{
    Ramp([=](auto at) { return CubicAt(coefficients, at); }, target, x, step, count);
}

void CubicRampDoubleSSE(const double* coefficients, double* target, double x, double step, int32_t count)
{
    Ramp([=](auto at) { return CubicAt(coefficients, at); }, target, x, step, count);
}

void FourthOrderRampFloatSSE(const double* coefficients, float* target, double x, double step, int32_t count)
{
    Ramp([=](auto at) { return FourthOrderAt(coefficients, at); }, target, x, step, count);
}

void FourthOrderRampDoubleSSE(
    const double* coefficients, double* target, double x, double step, int32_t count)
{
    Ramp([=](auto at) { return FourthOrderAt(coefficients, at); }, target, x, step, count);
}

// Needs five coefficients, three for y and two for x. An x below 0 gives the start value, since
// BezierAt raises it to 0.
void BezierRampFloatSSE(const double* coefficients, float* target, double x, double step, int32_t count)
{
    Ramp([=](auto at) { return BezierAt(coefficients, at); }, target, x, step, count);
}

void BezierRampDoubleSSE(const double* coefficients, double* target, double x, double step, int32_t count)
{
    Ramp([=](auto at) { return BezierAt(coefficients, at); }, target, x, step, count);
}
