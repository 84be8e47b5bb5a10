#include "ipp/Kernels.h"

#include <cmath>
#include <immintrin.h>
#include <type_traits>

// From here on the compiler may use AVX2 and FMA. Headers that others share stand above, else their inline
// functions could reach processors without these.
#pragma GCC target("avx2,fma")
#include "ipp/KernelTable.h"

namespace {

struct FastPath {
    using Floats = float __attribute__((vector_size(32)));
    using Doubles = double __attribute__((vector_size(32)));
    using HalfFloats = float __attribute__((vector_size(16)));
    using UnsignedLongs = std::uint64_t __attribute__((vector_size(32)));

    static Floats MulAdd(Floats a, Floats b, Floats c) { return _mm256_fmadd_ps(a, b, c); }
    static Doubles MulAdd(Doubles a, Doubles b, Doubles c) { return _mm256_fmadd_pd(a, b, c); }
    static double MulAdd(double a, double b, double c) { return __builtin_fma(a, b, c); }
    static Floats Sqrt(Floats x) { return _mm256_sqrt_ps(x); }
    template <class Mask> static bool All(Mask mask)
    {
        return _mm256_movemask_pd(reinterpret_cast<Doubles>(mask)) == 0xf;
    }
};

} // namespace

constinit const ipp::Kernels ipp::kFastKernels = kKernelsOf<FastPath>;
