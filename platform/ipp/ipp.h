#pragma once

#include <cstdint>

// Signal processing on plain arrays, under the published function names. Arrays need no alignment, `_I` works
// in place, and a count of 0 or less writes nothing. Only the Alloc functions allocate.

enum IppStatus { ippStsNoErr = 0 };

struct Ipp32fc {
    float re;
    float im;
};

// Chooses the fast paths that this processor can run. Whoever calls nothing gets the same choice at first
// use.
IppStatus ippStaticInit();

// Switches the fast paths off and on again, so that tests reach the plain ones, which differ in rounding
// alone. Transforms keep the path that they were made with.
void AllowFastPaths(bool allowed);

// ---- Arrays

IppStatus ippsSet_32f(float value, float* target, int count);
IppStatus ippsSet_64f(double value, double* target, int count);
IppStatus ippsZero_32f(float* target, int count);
IppStatus ippsZero_64f(double* target, int count);
IppStatus ippsCopy_32f(const float* source, float* target, int count);
IppStatus ippsCopy_64f(const double* source, double* target, int count);
IppStatus ippsMove_32f(const float* source, float* target, int count); // the arrays may overlap

IppStatus ippsConvert_16s32f(const std::int16_t* source, float* target, int count);
IppStatus ippsConvert_32s32f(const std::int32_t* source, float* target, int count);
IppStatus ippsConvert_64f32f(const double* source, float* target, int count);
IppStatus ippsConvert_32f64f(const float* source, double* target, int count);

// ---- Arithmetic

IppStatus ippsAddC_32f_I(float value, float* samples, int count);
IppStatus ippsAddC_64f_I(double value, double* samples, int count);
IppStatus ippsMulC_32f_I(float value, float* samples, int count);
IppStatus ippsMulC_64f_I(double value, double* samples, int count);
IppStatus ippsMulC_32f(const float* source, float value, float* target, int count);
IppStatus ippsAdd_32f_I(const float* source, float* samples, int count);
IppStatus ippsMul_32f_I(const float* source, float* samples, int count);
IppStatus ippsMul_32fc_I(const Ipp32fc* source, Ipp32fc* samples, int count);
IppStatus ippsAbs_32f_I(float* samples, int count);
IppStatus ippsSqrt_32f_I(float* samples, int count);
IppStatus ippsSqr_32f_I(float* samples, int count);
IppStatus ippsSqr_32f(const float* source, float* target, int count);
IppStatus ippsAddProduct_32f(const float* first, const float* second, float* samples, int count);
IppStatus ippsDotProd_32f(const float* first, const float* second, int count, float* result);

// ---- Extremes; of equal values the first one's index counts

IppStatus ippsMin_32f(const float* samples, int count, float* minimum);
IppStatus ippsMax_32f(const float* samples, int count, float* maximum);
IppStatus ippsMinMax_32f(const float* samples, int count, float* minimum, float* maximum);
IppStatus ippsMinIndx_32f(const float* samples, int count, float* minimum, int* index);
IppStatus ippsMaxIndx_32f(const float* samples, int count, float* maximum, int* index);

// ---- Images of four bytes for each pixel; steps are the bytes from one row to the next

struct IppiSize {
    int width;
    int height;
};

IppStatus ippiCopy_8u_C4R(
    const std::uint8_t* source, int sourceStep, std::uint8_t* target, int targetStep, IppiSize size);
IppStatus ippiSet_8u_C4R(const std::uint8_t value[4], std::uint8_t* target, int targetStep, IppiSize size);

// ---- Windows, multiplied onto the samples

IppStatus ippsWinHann_32f_I(float* samples, int count);
IppStatus ippsWinBartlett_32f_I(float* samples, int count);
IppStatus ippsWinBlackman_32f_I(float* samples, int count, float alpha);

// ---- Functions of each value

IppStatus ippsMagnitude_32fc(const Ipp32fc* source, float* target, int count);
IppStatus ippsPhase_32fc(const Ipp32fc* source, float* target, int count); // -pi to pi, 0 for (0, 0)
IppStatus ippsSinCos_32f_A24(const float* angles, float* sines, float* cosines, int count);
IppStatus ippsSinCos_64f_A53(const double* angles, double* sines, double* cosines, int count);
IppStatus ippsPowx_32f_A24(const float* bases, float exponent, float* target, int count);

// ---- Real Fourier transform of 2^order samples, order 1 to 15
//
// The spectrum is packed: x[0] is DC, x[1] the Nyquist value, then real and imaginary part of bins 1 ..
// N/2-1. The forward transform is never scaled.

struct IppsFFTSpec_R_32f;

enum IppFFTFlag {
    IPP_FFT_DIV_INV_BY_N, // the inverse transform divides by the number of samples
    IPP_FFT_NODIV_BY_ANY,
};
enum IppHintAlgorithm { ippAlgHintFast };

IppStatus ippsFFTInitAlloc_R_32f(IppsFFTSpec_R_32f** spec, int order, IppFFTFlag flag, IppHintAlgorithm hint);
IppStatus ippsFFTGetBufSize_R_32f(const IppsFFTSpec_R_32f* spec, int* bytes);
IppStatus ippsFFTFwd_RToPerm_32f_I(float* samples, const IppsFFTSpec_R_32f* spec, std::uint8_t* buffer);
IppStatus ippsFFTInv_PermToR_32f_I(float* samples, const IppsFFTSpec_R_32f* spec, std::uint8_t* buffer);
IppStatus ippsFFTFree_R_32f(IppsFFTSpec_R_32f* spec);

// ---- Biquad filters: one section with double taps b0, b1, b2, a0, a1, a2 and double memory
//
// `sectionCount` is 1. New taps keep the sound that is in the memory, without a click. `delay` gives the
// memory's two first values, null means zeros.

struct IppsIIRState64f_32f; // filters floats
struct IppsIIRState_64f; // filters doubles

IppStatus ippsIIRInitAlloc64f_BiQuad_32f(
    IppsIIRState64f_32f** state, const double* taps, int sectionCount, const double* delay);
IppStatus ippsIIRSetTaps64f_32f(const double* taps, IppsIIRState64f_32f* state);
IppStatus ippsIIRSetDlyLine64f_32f(IppsIIRState64f_32f* state, const double* delay);
IppStatus ippsIIR64f_32f(const float* source, float* target, int count, IppsIIRState64f_32f* state);
IppStatus ippsIIR64f_32f_I(float* samples, int count, IppsIIRState64f_32f* state);
IppStatus ippsIIRFree64f_32f(IppsIIRState64f_32f* state);

IppStatus ippsIIRInitAlloc_BiQuad_64f(
    IppsIIRState_64f** state, const double* taps, int sectionCount, const double* delay);
IppStatus ippsIIRSetTaps_64f(const double* taps, IppsIIRState_64f* state);
IppStatus ippsIIRSetDlyLine_64f(IppsIIRState_64f* state, const double* delay);
IppStatus ippsIIR_64f(const double* source, double* target, int count, IppsIIRState_64f* state);
IppStatus ippsIIR_64f_I(double* samples, int count, IppsIIRState_64f* state);
IppStatus ippsIIRFree_64f(IppsIIRState_64f* state);

// Runs a block through a whole chain of sections and adds `offset` after each of them. The result is, bit for
// bit, that of one section after the other, but several sections work at once: hand over the longest chain
// there is. `sections` lists the states in their order, wherever they live; each may stand in it once.
// `target` may be `source`. An empty chain writes nothing.
void FilterChain(const float* source, float* target, int count, IppsIIRState64f_32f* const* sections,
    int sectionCount, float offset);
void FilterChain(const double* source, double* target, int count, IppsIIRState_64f* const* sections,
    int sectionCount, double offset);
