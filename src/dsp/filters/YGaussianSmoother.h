#pragma once

#include "dsp/spectra/YRealFFT.h"

#include <vector>

// Smooths a period so that its ends still meet.
class YGaussianSmoother {
public:
    // How many points the smoothing reaches to each side, above 0. The curve is made for the exact number,
    // but stays while the number rounds up to the same one.
    void SetRadius(double newRadius);
    void Reserve(int32_t count, double largestRadius); // so that no smaller one allocates; sets the radius 1

    // The target may be the source, which has at least as many points as the radius. Wide curves go through a
    // transform.
    void Convolve(float* target, const float* source, int32_t count, bool allowTransform = true);

private:
    int32_t PrepareBuffers(int32_t count, bool useTransform);

    // Vectors keep their memory, so that a changing radius soon allocates no more.
    int32_t radius = 0;
    std::vector<float> kernel; // 2 * radius + 1 points
    std::vector<float> padded; // the period, with its other end in front and behind
    YRealFFT transform;
    std::vector<float> kernelSpectrum; // empty until the new kernel needs it
};
