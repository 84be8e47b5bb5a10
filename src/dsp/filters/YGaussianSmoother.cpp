/*
 * Blurs a periodic curve with a bell-shaped kernel whose weights add up to 1. SetRadius builds the
 * kernel and empties the cached spectrum; Convolve copies the period with its wrapped ends into
 * `padded`, then either multiplies spectra or adds shifted copies directly. PrepareBuffers sizes
 * that buffer and rebuilds the spectrum when the kernel or the length has changed, so it has to
 * run before either path.
 */
#include "dsp/filters/YGaussianSmoother.h"

#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"

#include <algorithm>
#include <bit>
#include <cmath>

// From this radius on a transform is faster.
static constexpr int32_t kTransformRadius = 10;

void YGaussianSmoother::SetRadius(double newRadius)
{
    const auto rounded = static_cast<int32_t>(std::ceil(newRadius));
    if (rounded == radius) {
        return;
    }
    radius = rounded;
    kernel.resize(2 * radius + 1);
    kernelSpectrum.clear();

    kernel[radius] = 1;
    double sum = 1;
    for (int32_t i = 1; i <= radius; ++i) {
        // A radius of 2.5 rounds up to 3 and gives distances of 0.8, 1.6 and 2.4, so weights of
        // 0.53, 0.08 and 0.003 before scaling.
        const double distance = 2 * i / newRadius;
        kernel[radius - i] = kernel[radius + i] = static_cast<float>(std::exp(-distance * distance));
        sum += 2 * kernel[radius + i];
    }
    VectorScale(kernel.data(), 2 * radius + 1, static_cast<float>(1 / sum));
}

// Keeps denormal numbers out of the products.
static void TransformForward(YRealFFT& transform, float* samples)
{
    transform.Forward(samples);
    AddConstantSSE(samples, transform.GetSize(), 1e-15f);
}

// Returns the length of the padded period.
int32_t YGaussianSmoother::PrepareBuffers(int32_t count, bool useTransform)
{
    int32_t length = count + 2 * radius;
    if (useTransform) {
        length = static_cast<int32_t>(std::bit_ceil(static_cast<uint32_t>(length)));
        if (static_cast<int32_t>(kernelSpectrum.size()) != length) {
            kernelSpectrum.assign(length, 0);
            std::copy(kernel.begin(), kernel.end(), kernelSpectrum.begin());
            transform.Prepare(length);
            TransformForward(transform, kernelSpectrum.data());
        }
    }
    padded.resize(length);
    return length;
}

void YGaussianSmoother::Reserve(int32_t count, double largestRadius)
{
    if (kernel.capacity() <= static_cast<size_t>(2 * largestRadius)
        || padded.capacity() < static_cast<size_t>(count)) {
        // Shrinking a vector keeps its capacity, so going through the largest radius once leaves
        // the memory in place.
        SetRadius(largestRadius);
        PrepareBuffers(count, true);
    }
    SetRadius(1);
}

void YGaussianSmoother::Convolve(float* target, const float* source, int32_t count, bool allowTransform)
{
    const bool useTransform = allowTransform && radius >= kTransformRadius;
    const int32_t length = PrepareBuffers(count, useTransform);
    float* samples = padded.data();
    std::copy_n(source + count - radius, radius, samples);
    std::copy_n(source, count, samples + radius);
    std::copy_n(source, radius, samples + radius + count);
    std::fill(samples + 2 * radius + count, samples + length, 0.0f);

    if (useTransform) {
        TransformForward(transform, samples);
        samples[0] *= kernelSpectrum[0]; // the two real values
        samples[1] *= kernelSpectrum[1];
        ippsMul_32fc_I(reinterpret_cast<const Ipp32fc*>(&kernelSpectrum[2]),
            reinterpret_cast<Ipp32fc*>(&samples[2]), length / 2 - 1);
        transform.InverseScaled(samples);
        // The kernel starts at index 0 and not at its centre, which delays the result by `radius`
        // on top of the padding in front. The 2 * radius points skipped here are also the ones
        // that the circular transform spoils by wrapping.
        std::copy_n(samples + 2 * radius, count, target);
        return;
    }
    VectorScaleCopy(target, samples, count, kernel[0]);
    for (int32_t i = 1; i <= 2 * radius; ++i) {
        VectorAddScaled(target, samples + i, count, kernel[i]);
    }
}
