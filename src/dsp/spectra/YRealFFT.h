#pragma once

#include <cstdint>
#include <memory>

struct IppsFFTSpec_R_32f;

// The real Fourier transform of one number of samples, set up once and used for every block. A spectrum is
// packed: DC, the Nyquist value, then real and imaginary part of bins 1 .. N/2-1.
class YRealFFT {
public:
    YRealFFT() = default;
    YRealFFT(const YRealFFT& other) { *this = other; }
    YRealFFT& operator=(const YRealFFT& other); // makes a set-up of its own

    // Sets up for a power of two from 2 on. Does nothing when the size is the current one.
    void Prepare(int32_t newSize);
    int32_t GetSize() const { return size; }

    void Forward(float* samples);
    void InverseScaled(float* spectrum);

    bool divideInverse =
        true; // whether the inverse divides by the number of samples; read by the set-up alone
    float scale = 1; // applied after each inverse transform

private:
    struct Free {
        void operator()(IppsFFTSpec_R_32f* specification) const;
    };

    int32_t size = 0;
    std::unique_ptr<IppsFFTSpec_R_32f, Free> specification;
    std::unique_ptr<uint8_t[]> workBuffer;
};
