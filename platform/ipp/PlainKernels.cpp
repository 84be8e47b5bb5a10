/*
 * Instantiates the kernel templates for 16-byte vectors and, for small transforms, for single
 * floats, and publishes them as two constant tables.
 */
#include "ipp/KernelTable.h"

#include <emmintrin.h>

namespace {

struct PlainPath {
    using Floats = float __attribute__((vector_size(16)));
    using Doubles = double __attribute__((vector_size(16)));
    using HalfFloats = float __attribute__((vector_size(8)));
    using UnsignedLongs = std::uint64_t __attribute__((vector_size(16)));

    template <class Value> static Value MulAdd(Value a, Value b, Value c) { return a * b + c; }
    static Floats Sqrt(Floats x) { return _mm_sqrt_ps(x); }
    // Expects comparison masks, whose lanes are all ones or all zeros.
    template <class Mask> static bool All(Mask mask) { return (mask[0] & mask[1]) != 0; }
};

// Transform needs no more of a Path than these two members.
struct SinglePath {
    using Floats = float;

    static float MulAdd(float a, float b, float c) { return a * b + c; }
};

} // namespace

constinit const ipp::Kernels ipp::kPlainKernels = kKernelsOf<PlainPath>;
constinit const ipp::TransformKernels ipp::kSmallTransformKernels = Transform<SinglePath>::kKernels;
