/*
 * Sends magnitude, phase, sine, cosine and power calls to one of two tables of kernels. The choice
 * is a single atomic pointer, set by ippStaticInit, by AllowFastPaths or else on first use, and
 * read anew for each call.
 */
#include "ipp/Kernels.h"

#include <atomic>

namespace {

std::atomic<const ipp::Kernels*> activeKernels;

} // namespace

const ipp::Kernels& ipp::ActiveKernels()
{
    const Kernels* kernels = activeKernels.load(std::memory_order_relaxed);
    // Null means that nothing has been chosen yet. Threads that arrive here together make the same
    // choice, so it does no harm to make it twice.
    if (!kernels) {
        AllowFastPaths(true);
        kernels = activeKernels.load(std::memory_order_relaxed);
    }
    return *kernels;
}

IppStatus ippStaticInit()
{
    AllowFastPaths(true);
    return ippStsNoErr;
}

void AllowFastPaths(bool allowed)
{
    __builtin_cpu_init();
    // The fast kernels are compiled for both features, so one alone is not enough.
    const bool fast = allowed && __builtin_cpu_supports("avx2") && __builtin_cpu_supports("fma");
    activeKernels.store(fast ? &ipp::kFastKernels : &ipp::kPlainKernels, std::memory_order_relaxed);
}

IppStatus ippsMagnitude_32fc(const Ipp32fc* source, float* target, int count)
{
    return ipp::ActiveKernels().magnitude(source, target, count);
}

IppStatus ippsPhase_32fc(const Ipp32fc* source, float* target, int count)
{
    return ipp::ActiveKernels().phase(source, target, count);
}

IppStatus ippsSinCos_32f_A24(const float* angles, float* sines, float* cosines, int count)
{
    return ipp::ActiveKernels().sinCosFloats(angles, sines, cosines, count);
}

IppStatus ippsSinCos_64f_A53(const double* angles, double* sines, double* cosines, int count)
{
    return ipp::ActiveKernels().sinCosDoubles(angles, sines, cosines, count);
}

IppStatus ippsPowx_32f_A24(const float* bases, float exponent, float* target, int count)
{
    return ipp::ActiveKernels().power(bases, exponent, target, count);
}
