/*
 * Second-order filter sections whose coefficients and memory are doubles, for float and for double
 * samples. A state is created with its taps, may get new taps or memory between blocks, and is
 * freed by its owner. Filtering goes through FilterChain to the active kernels, a single section
 * being a chain of one. The two memories carry over from call to call, so a signal can come in
 * blocks.
 */
#include "ipp/Kernels.h"

#include <algorithm>
#include <cmath>

namespace {

// The taps come as b0, b1, b2, a0, a1, a2, and a0 must not be zero, since it divides the others.
void SetTaps(const double* taps, IppsIIRState_64f& section)
{
    const double a0 = taps[3];
    const double b0 = taps[0] / a0, b1 = taps[1] / a0, b2 = taps[2] / a0;
    const double a1 = taps[4] / a0, a2 = taps[5] / a0;
    section.fromInput = b0;
    // Feedback normally acts on the output, b0 * input + memory1. Multiplying that out lets the
    // kernels update the memories from the input and the old memory alone. With b0 = 0.5, b1 = 0
    // and a1 = -0.5, first is 0.25.
    section.first = std::fma(-a1, b0, b1);
    section.second = std::fma(-a2, b0, b2);
    section.feedback1 = -a1;
    section.feedback2 = -a2;
}

// How a second-order section swings on without input: its next value is `middle` times this one, plus `span`
// times what the memory holds of the swing beside that.
struct Swing {
    // Both factors are positive for a stable section. The floor covers the rest, so that the root
    // exists and ChangeTaps can divide by it.
    explicit Swing(const IppsIIRState_64f& section)
        : middle(section.feedback1 / 2)
        , span(std::sqrt(std::max(1e-30,
              (1 - section.feedback1 - section.feedback2) * (1 + section.feedback1 - section.feedback2))))
    {
    }

    double middle, span;
};

// Lets the swing go on at its value and its size. The same memory would mean another one with new taps:
// hundreds of times as large when a high frequency gives way to a low one.
void ChangeTaps(const double* taps, IppsIIRState_64f& section)
{
    // SetTaps replaces the coefficients but not the memories, so the old coefficients must be kept
    // for the conversion.
    const IppsIIRState_64f old = section;
    SetTaps(taps, section);
    const bool swingsAsBefore = section.feedback1 == old.feedback1 && section.feedback2 == old.feedback2;
    if (swingsAsBefore || section.feedback2 == 0 || old.feedback2 == 0) {
        return; // first-order sections only fade
    }
    const Swing before(old), now(section);
    // Without input the next value is middle * memory1 plus this term times span.
    const double beside = (before.middle * old.memory1 + old.memory2) / before.span;
    // Solves the same equation for the new taps; memory1, the current value, stays. With memories
    // 1 and 0, middle 0.5 and span 0.5, `beside` is 1; a new middle of 0.9 and span of 0.1 give
    // 0.1 - 0.9 = -0.8.
    section.memory2 = beside * now.span - now.middle * old.memory1;
}

void SetMemory(const double* delay, IppsIIRState_64f& section)
{
    // Without a delay line the section starts from silence.
    section.memory1 = delay ? delay[0] : 0;
    section.memory2 = delay ? delay[1] : 0;
}

// The caller owns the new state and gives it back through the free function of the same sample
// type.
template <class State> void Create(State** state, const double* taps, const double* delay)
{
    *state = new State{};
    SetTaps(taps, **state);
    SetMemory(delay, **state);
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
    ChangeTaps(taps, *state);
    return ippStsNoErr;
}

IppStatus ippsIIRSetDlyLine64f_32f(IppsIIRState64f_32f* state, const double* delay)
{
    SetMemory(delay, *state);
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
    ChangeTaps(taps, *state);
    return ippStsNoErr;
}

IppStatus ippsIIRSetDlyLine_64f(IppsIIRState_64f* state, const double* delay)
{
    SetMemory(delay, *state);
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

// Each section filters the output of the one before, and the offset is added to the output of
// each.
void FilterChain(const double* source, double* target, int count, IppsIIRState_64f* const* sections,
    int sectionCount, double offset)
{
    ipp::ActiveKernels().filterDoubles(source, target, count, sections, sectionCount, offset);
}
