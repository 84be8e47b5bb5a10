#pragma once

#include <cstdint>

struct Ipp32fc;

// Added to recursive filters, spectra and stuffed zeros, so that silence never ends in slow denormal numbers.
inline constexpr float kDenormalGuard = 1e-15f;

// Loops over samples. Where the processor has SSE they take four samples at a time, all but those in which
// each result needs the one before; only the order of additions differs. Arrays need no alignment, targets
// may be sources, and a count of 0 writes nothing.

// ---- What signal code calls most

void VectorScale(float* samples, int32_t count, float gain);
void VectorScaleCopy(float* target, const float* source, int32_t count, float gain);
void VectorAddScaled(float* target, const float* source, int32_t count, float gain);
void VectorClamp(float* samples, int32_t count, float lowest, float highest); // a NaN becomes the lowest
float VectorMaxAbs(const float* samples, int32_t count); // 0 for none

// Multiplies by a gain that grows by `step` from sample to sample, added up in single precision.
void RampGain(float* target, const float* source, int32_t count, float gain, float step);
void RampGainFromDouble(float* target, const double* source, int32_t count, float gain, float step);

// Follows each sample, times the factor, with factor - 1 values that are just not silent.
void UpsampleZeroStuff(const float* source, int32_t count, float* target, int32_t factor);

// ---- One value from many; the extremes need at least one

void MaxSSE(const float* samples, int32_t count, float* result);
void MinSSE(const float* samples, int32_t count, float* result);
void MinMaxSSE(const float* samples, int32_t count, float* minimum, float* maximum);
void SumSSE(const float* samples, int32_t count, float* result);
void SumAbsSSE(const float* samples, int32_t count, float* result);
void SumSquaresSSE(const float* samples, int32_t count, float* result);
void DotProductSSE(const float* a, const float* b, int32_t count, float* result);

// ---- Sums and products

void AddConstantSSE(float* samples, int32_t count, float value);
void AddSSE(float* target, const float* source, int32_t count);
void SubtractSSE(float* target, const float* source, int32_t count);
void MultiplySSE(float* target, const float* a, const float* b, int32_t count);
void MultiplyScaledSSE(float* target, const float* a, const float* b, int32_t count, float gain);
void MultiplyAddSSE(float* target, const float* a, const float* b, int32_t count);
void MultiplyAddScaledSSE(float* target, const float* a, const float* b, int32_t count, float gain);
void MixSSE(float* target, const float* a, float gainA, const float* b, float gainB, int32_t count);

// The same into two targets.
void ScaleCopyDualSSE(float* target1, float* target2, const float* source, int32_t count, float gain);
void AddScaledDualSSE(float* target1, float* target2, const float* source, int32_t count, float gain);
void MultiplyScaledDualSSE(
    float* target1, float* target2, const float* a, const float* b, int32_t count, float gain);
void MultiplyAddScaledDualSSE(
    float* target1, float* target2, const float* a, const float* b, int32_t count, float gain);

void ComplexMultiplySSE(Ipp32fc* target, const Ipp32fc* a, const Ipp32fc* b, int32_t count);
void ComplexMultiplyAddSSE(Ipp32fc* target, const Ipp32fc* a, const Ipp32fc* b, int32_t count);
void MagnitudeSSE(float* target, const Ipp32fc* source, int32_t count); // leaves the last count % 4 alone

// Raises each level to its source, or else lets it fall to level * factor + offset.
void PeakDecaySSE(float* levels, const float* source, int32_t count, float factor, float offset);

// ---- Whole numbers
//
// Floats round to the nearest, ties to even. Beyond 32 bits comes the lowest number; 16 bits are the low ones
// of 32.

void Int16ToFloatSSE(float* target, const int16_t* source, int32_t count, float gain);
void Int32ToFloatSSE(float* target, const int32_t* source, int32_t count, float gain);
void FloatToInt16SSE(int16_t* target, const float* source, int32_t count, float gain);
void FloatToInt32SSE(int32_t* target, const float* source, int32_t count, float gain);
void FloatToInt16ClampSSE(
    int16_t* target, const float* source, int32_t count, float gain, float lowest, float highest);
void FloatToInt32ClampSSE(
    int32_t* target, const float* source, int32_t count, float gain, float lowest, float highest);

// ---- Two channels through a matrix: left = left * m00 + right * m01, right = left * m10 + right * m11

void StereoMatrixSSE(float* targetLeft, float* targetRight, const float* left, const float* right,
    int32_t count, float m00, float m01, float m10, float m11);
void StereoMatrixAddSSE(float* targetLeft, float* targetRight, const float* left, const float* right,
    int32_t count, float m00, float m01, float m10, float m11);
void StereoMatrixEnvelopeSSE(float* targetLeft, float* targetRight, const float* left, const float* right,
    const float* envelope, int32_t count, float m00, float m01, float m10, float m11);
void StereoMatrixEnvelopeAddSSE(float* targetLeft, float* targetRight, const float* left, const float* right,
    const float* envelope, int32_t count, float m00, float m01, float m10, float m11);

// ---- Reading between samples, from `position` on in steps
//
// Positions beyond `lastIndex` go on from there in the same curve. Hermite reads one sample before and two
// after the position, linear one after it.

void HermiteResampleFloat(
    double position, double step, int32_t count, const float* source, float* target, int32_t lastIndex);
void HermiteResampleInt16(
    double position, double step, int32_t count, const int16_t* source, float* target, int32_t lastIndex);
void LinearResampleInt16(
    double position, double step, int32_t count, const int16_t* source, float* target, int32_t lastIndex);

// ---- One second-order section
//
// Coefficients: b0, b2, -a2, b1, -a1. State: input and output two samples back, then one sample back.

void BiquadFloatSSE(
    const float* coefficients, float* state, const float* source, float* target, int32_t count);
void BiquadDoubleFloatIOSSE(
    const double* coefficients, double* state, const float* source, float* target, int32_t count);
void BiquadDoubleSSE(
    const double* coefficients, double* state, const double* source, double* target, int32_t count);
