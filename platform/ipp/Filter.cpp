#include "ipp/Kernels.h"

#include <cmath>

namespace {

void SetTaps(const double* taps, IppsIIRState_64f& section)
{
    const double a0 = taps[3];
    const double b0 = taps[0] / a0, b1 = taps[1] / a0, b2 = taps[2] / a0;
    const double a1 = taps[4] / a0, a2 = taps[5] / a0;
    section.fromInput = b0;
    section.first = std::fma(-a1, b0, b1);
    section.second = std::fma(-a2, b0, b2);
    section.feedback1 = -a1;
    section.feedback2 = -a2;
}

template <class State> void Create(State** state, const double* taps, const double* delay)
{
    *state = new State{};
    SetTaps(taps, **state);
    if (delay) {
        (*state)->memory1 = delay[0];
        (*state)->memory2 = delay[1];
    }
}

} // namespace

IppStatus ippsIIRInitAlloc64f_BiQuad_32f(
    IppsIIRState64f_32f** state, const double* taps, int, const double* delay)
{
    Create(state, taps, delay);
    return ippStsNoErr;
}

IppStatus ippsIIRSetTaps64f_32f(const double* taps, IppsIIRState64f_32f* state)
{
    SetTaps(taps, *state);
    return ippStsNoErr;
}

IppStatus ippsIIR64f_32f(const float* source, float* target, int count, IppsIIRState64f_32f* state)
{
    FilterChain(source, target, count, &state, 1, 0);
    return ippStsNoErr;
}

IppStatus ippsIIR64f_32f_I(float* samples, int count, IppsIIRState64f_32f* state)
{
    return ippsIIR64f_32f(samples, samples, count, state);
}

IppStatus ippsIIRFree64f_32f(IppsIIRState64f_32f* state)
{
    delete state;
    return ippStsNoErr;
}

IppStatus ippsIIRInitAlloc_BiQuad_64f(IppsIIRState_64f** state, const double* taps, int, const double* delay)
{
    Create(state, taps, delay);
    return ippStsNoErr;
}

IppStatus ippsIIRSetTaps_64f(const double* taps, IppsIIRState_64f* state)
{
    SetTaps(taps, *state);
    return ippStsNoErr;
}

IppStatus ippsIIR_64f(const double* source, double* target, int count, IppsIIRState_64f* state)
{
    FilterChain(source, target, count, &state, 1, 0);
    return ippStsNoErr;
}

IppStatus ippsIIR_64f_I(double* samples, int count, IppsIIRState_64f* state)
{
    return ippsIIR_64f(samples, samples, count, state);
}

IppStatus ippsIIRFree_64f(IppsIIRState_64f* state)
{
    delete state;
    return ippStsNoErr;
}

void FilterChain(const float* source, float* target, int count, IppsIIRState64f_32f* const* sections,
    int sectionCount, float offset)
{
    ipp::ActiveKernels().filterFloats(source, target, count, sections, sectionCount, offset);
}

void FilterChain(const double* source, double* target, int count, IppsIIRState_64f* const* sections,
    int sectionCount, double offset)
{
    ipp::ActiveKernels().filterDoubles(source, target, count, sections, sectionCount, offset);
}
