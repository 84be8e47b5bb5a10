#pragma once

#include <cstdint>

// Curves at evenly spaced x, two values at a time. Coefficients stand by falling power. A ramp adds its step
// from value to value.

void QuadraticRampFloatSSE(const double* coefficients, float* target, double x, double step, int32_t count);
void QuadraticRampDoubleSSE(const double* coefficients, double* target, double x, double step, int32_t count);
void CubicRampFloatSSE(const double* coefficients, float* target, double x, double step, int32_t count);
void CubicRampDoubleSSE(const double* coefficients, double* target, double x, double step, int32_t count);
void FourthOrderRampFloatSSE(const double* coefficients, float* target, double x, double step, int32_t count);
void FourthOrderRampDoubleSSE(
    const double* coefficients, double* target, double x, double step, int32_t count);

// A quadratic Bezier curve from x = 0 on: the coefficients of y for its inner position, then those that find
// this position for an x.
void BezierRampFloatSSE(const double* coefficients, float* target, double x, double step, int32_t count);
void BezierRampDoubleSSE(const double* coefficients, double* target, double x, double step, int32_t count);

// The same curves at one x.
double QuadraticAt(const double* coefficients, double x);
double CubicAt(const double* coefficients, double x);
double FourthOrderAt(const double* coefficients, double x);
double BezierAt(const double* coefficients, double x);
