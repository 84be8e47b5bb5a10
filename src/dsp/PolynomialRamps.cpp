/*
 * Evaluates polynomial and Bezier curves at evenly spaced x. A curve is a generic lambda that
 * takes a double or an __m128d; Ramp calls it with pairs first and with a single value for an odd
 * rest. The exported ramps only choose the curve and the sample type, and the functions for one x
 * call the same lambdas, so both follow one formula.
 */
#include "dsp/PolynomialRamps.h"

#include <emmintrin.h>

#include <cfloat>
#include <cmath>

// Each curve is written once, for a single double and for a pair of them.

static double Root(double value) { return std::sqrt(value); }
static __m128d Root(__m128d values) { return _mm_sqrt_pd(values); }

// With c = {2, 3, 1} and x = 2 this gives (6 + 1) + 8 = 15.
static constexpr auto kQuadratic = [](const double* c, auto x) { return (x * c[1] + c[2]) + x * x * c[0]; };

static constexpr auto kCubic = [](const double* c, auto x) {
    return ((x * c[2] + c[3]) + x * x * x * c[0]) + x * x * c[1];
};

static constexpr auto kFourthOrder = [](const double* c, auto x) {
    const auto square = x * x;
    const auto cube = square * x;
    return (((x * c[3] + c[4]) + square * c[2]) + cube * x * c[0]) + cube * c[1];
};

// x runs over the inner position u as c[3] * 2u + c[4] * u * u. This form of the root needs no special case
// for a curve that is even in x; DBL_MIN keeps one that starts vertically from dividing 0 by 0.
static constexpr auto kBezier = [](const double* c, auto x) {
    const decltype(x) zero{};
    // An x below 0 is held at the start of the curve, where u is 0.
    const auto positive = x > zero ? x : zero;
    const auto square = positive * c[4] + c[3] * c[3];
    // With c[3] = 0.25, c[4] = 0.5 and x = 1 the square is 0.5625, its root 0.75 and u = 1 / (0.75
    // + 0.25) = 1. A negative square counts as 0, since its root would be a NaN.
    const auto u = positive / (Root(square > zero ? square : zero) + (c[3] + DBL_MIN));
    return kQuadratic(c, u);
};

template <typename Curve, typename Sample>
static void Ramp(
    const Curve& curve, const double* coefficients, Sample* target, double x, double step, int32_t count)
{
    // A count of 5 takes two pairs and leaves one value for the scalar call; a count of 0 writes
    // nothing.
    for (; count >= 2; count -= 2, target += 2) {
        const double next = x + step;
        const __m128d values = curve(coefficients, __m128d{x, next});
        target[0] = static_cast<Sample>(values[0]);
        target[1] = static_cast<Sample>(values[1]);
        // Adding the step once per value, not twice the step at once, rounds x just as a loop over
        // single values would.
        x = next + step;
    }
    if (count > 0) {
        *target = static_cast<Sample>(curve(coefficients, x));
    }
}

void QuadraticRampFloatSSE(const double* coefficients, float* target, double x, double step, int32_t count)
{
    Ramp(kQuadratic, coefficients, target, x, step, count);
}

void QuadraticRampDoubleSSE(const double* coefficients, double* target, double x, double step, int32_t count)
{
    Ramp(kQuadratic, coefficients, target, x, step, count);
}

void CubicRampFloatSSE(const double* coefficients, float* target, double x, double step, int32_t count)
{
    Ramp(kCubic, coefficients, target, x, step, count);
}

void CubicRampDoubleSSE(const double* coefficients, double* target, double x, double step, int32_t count)
{
    Ramp(kCubic, coefficients, target, x, step, count);
}

void FourthOrderRampFloatSSE(const double* coefficients, float* target, double x, double step, int32_t count)
{
    Ramp(kFourthOrder, coefficients, target, x, step, count);
}

void FourthOrderRampDoubleSSE(
    const double* coefficients, double* target, double x, double step, int32_t count)
{
    Ramp(kFourthOrder, coefficients, target, x, step, count);
}

void BezierRampFloatSSE(const double* coefficients, float* target, double x, double step, int32_t count)
{
    Ramp(kBezier, coefficients, target, x, step, count);
}

void BezierRampDoubleSSE(const double* coefficients, double* target, double x, double step, int32_t count)
{
    Ramp(kBezier, coefficients, target, x, step, count);
}

double QuadraticAt(const double* coefficients, double x) { return kQuadratic(coefficients, x); }
double CubicAt(const double* coefficients, double x) { return kCubic(coefficients, x); }
double FourthOrderAt(const double* coefficients, double x) { return kFourthOrder(coefficients, x); }
double BezierAt(const double* coefficients, double x) { return kBezier(coefficients, x); }
