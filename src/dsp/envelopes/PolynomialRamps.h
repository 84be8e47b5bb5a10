#pragma once

#include <emmintrin.h>

#include <cfloat>
#include <cmath>
#include <cstdint>

// Curves at one x, for a single double or for a pair. Coefficients stand by falling power.

template <typename X> X QuadraticAt(const double* c, X x) { return (x * c[1] + c[2]) + x * x * c[0]; }

template <typename X> X CubicAt(const double* c, X x)
{
    return ((x * c[2] + c[3]) + x * x * x * c[0]) + x * x * c[1];
}

template <typename X> X FourthOrderAt(const double* c, X x)
{
    const X square = x * x;
    const X cube = square * x;
    return (((x * c[3] + c[4]) + square * c[2]) + cube * x * c[0]) + cube * c[1];
}

inline double SquareRoot(double value) { return std::sqrt(value); }
inline __m128d SquareRoot(__m128d values) { return _mm_sqrt_pd(values); }

// A quadratic Bezier curve from x = 0 on. The first coefficients give y for the inner position u; x is
// c[3] * 2u + c[4] * u * u. This form of the root needs no special case for a curve that is even in x, and
// DBL_MIN keeps one that starts vertically from dividing 0 by 0.
template <typename X> X BezierAt(const double* c, X x)
{
    const X zero{};
    const X positive = x > zero ? x : zero;
    const X square = positive * c[4] + c[3] * c[3];
    return QuadraticAt(c, positive / (SquareRoot(square > zero ? square : zero) + (c[3] + DBL_MIN)));
}

// The same at evenly spaced x, two values at a time. A ramp adds its step from value to value.

void QuadraticRampFloatSSE(const double* coefficients, float* target, double x, double step, int32_t count);
void QuadraticRampDoubleSSE(const double* coefficients, double* target, double x, double step, int32_t count);
void CubicRampFloatSSE(const double* coefficients, float* target, double x, double step, int32_t count);
void CubicRampDoubleSSE(const double* coefficients, double* target, double x, double step, int32_t count);
void FourthOrderRampFloatSSE(const double* coefficients, float* target, double x, double step, int32_t count);
void FourthOrderRampDoubleSSE(
    const double* coefficients, double* target, double x, double step, int32_t count);
void BezierRampFloatSSE(const double* coefficients, float* target, double x, double step, int32_t count);
void BezierRampDoubleSSE(const double* coefficients, double* target, double x, double step, int32_t count);
