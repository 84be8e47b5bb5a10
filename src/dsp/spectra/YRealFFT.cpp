/*
 * Transforms blocks in place through IPP, with a set-up and a work buffer made for one size.
 * Prepare has to come before Forward and InverseScaled, and a copy runs it again instead of
 * sharing the set-up.
 */
#include "dsp/spectra/YRealFFT.h"

#include "ipp/ipp.h"

#include <bit>

YRealFFT& YRealFFT::operator=(const YRealFFT& other)
{
    if (this != &other) {
        // Otherwise Prepare would return early on equal sizes and keep a set-up made for the
        // former divideInverse.
        size = 0;
        divideInverse = other.divideInverse;
        scale = other.scale;
        Prepare(other.size);
    }
    return *this;
}

void YRealFFT::Prepare(int32_t newSize)
{
    if (size == newSize) {
        return;
    }
    // 1024 has a bit width of 11, which gives order 10.
    const int order = std::bit_width(static_cast<uint32_t>(newSize)) - 1;
    IppsFFTSpec_R_32f* made = nullptr;
    ippsFFTInitAlloc_R_32f(
        &made, order, divideInverse ? IPP_FFT_DIV_INV_BY_N : IPP_FFT_NODIV_BY_ANY, ippAlgHintFast);
    specification.reset(made);
    int bytes = 0;
    ippsFFTGetBufSize_R_32f(made, &bytes);
    workBuffer = std::make_unique_for_overwrite<uint8_t[]>(bytes);
    size = newSize;
}

void YRealFFT::Forward(float* samples)
{
    ippsFFTFwd_RToPerm_32f_I(samples, specification.get(), workBuffer.get());
}

void YRealFFT::InverseScaled(float* spectrum)
{
    ippsFFTInv_PermToR_32f_I(spectrum, specification.get(), workBuffer.get());
    if (scale != 1) {
        ippsMulC_32f_I(scale, spectrum, size);
    }
}

void YRealFFT::Free::operator()(IppsFFTSpec_R_32f* specification) const { ippsFFTFree_R_32f(specification); }
