#pragma once

#include "ipp/ipp.h"

#include <vector>

// The routines worth a fast path, compiled once for any processor and once for those with AVX2 and FMA.
namespace ipp {

struct alignas(64) CacheLine {
    float values[16];
};

struct TransformKernels {
    int width; // values in a vector, and so in each run of real or imaginary parts of the tables
    void (*forward)(const IppsFFTSpec_R_32f& spec, float* samples, float* work);
    void (*inverse)(const IppsFFTSpec_R_32f& spec, float* samples, float* work);
};

struct Kernels {
    TransformKernels transform;
    decltype(&ippsMagnitude_32fc) magnitude;
    decltype(&ippsPhase_32fc) phase;
    decltype(&ippsSinCos_32f_A24) sinCosFloats;
    decltype(&ippsSinCos_64f_A53) sinCosDoubles;
    decltype(&ippsPowx_32f_A24) power;
    void (*filterFloats)(const float* source, float* target, int count, IppsIIRState64f_32f* const* sections,
        int sectionCount, float offset);
    void (*filterDoubles)(const double* source, double* target, int count, IppsIIRState_64f* const* sections,
        int sectionCount, double offset);
};

extern const Kernels kPlainKernels;
extern const Kernels kFastKernels;
extern const TransformKernels kSmallTransformKernels; // for sizes that fill no vectors

const Kernels& ActiveKernels();

} // namespace ipp

// A transform of N real samples is one of N/2 complex points and a pass that separates the two halves.
// The tables hold one run of real parts and one of imaginary parts in turn.
struct IppsFFTSpec_R_32f {
    int points;
    float inverseFactor;
    ipp::TransformKernels kernels;
    int radices[10]; // of the passes in their order; room for any size
    int passCount;
    const float* passTurns; // the factors of each pass as it meets them
    const float* realTurns; // those of the separation
    std::vector<ipp::CacheLine> tables;
};

// One filter section, written so that each memory follows from the memories and the input alone:
// y = fromInput x + m1, m1' = feedback1 m1 + first x + m2, m2' = feedback2 m1 + second x.
struct IppsIIRState_64f {
    double fromInput, first, second;
    double feedback1, feedback2;
    double memory1, memory2;
};

struct IppsIIRState64f_32f : IppsIIRState_64f { };
