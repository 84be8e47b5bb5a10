#pragma once

#include "core/ResamplingStage.h"
#include "dsp/spectra/YRealFFT.h"
#include "dsp/spectra/YSignalWindow.h"

// A linear-phase filter that runs in transforms of `Size` points, 1024 or 4096, or of a multiple. It delays
// by half a transform and by half its taps.
template <int32_t Size> class YFIRKernel {
public:
    static constexpr int32_t kBlockSize = Size / 2;
    static constexpr int32_t kMaxTaps = kBlockSize + 1;

    // How many times as long the transforms are, and the taps may be. A power of two, for the next design.
    int32_t scale = 1;

    // The number of taps is made odd and cut to what the transforms can take. Given a transition width in Hz,
    // only as many of them around the centre work as that width needs.
    void DesignLowPass(double cutOff, double sampleRate, int32_t tapCount, double transitionWidth = 0);

    // The arrays may be the same. Each channel has a stage of its own.
    void Filter(ResamplingStage<kBlockSize>& stage, const float* source, float* target, int32_t count);

    // Filters what waits for its block to be complete, since the kernel is about to change.
    void FilterEarly(ResamplingStage<kBlockSize>& stage);

    float* GetSpectrum() { return spectrum.data(); } // in the order of YRealFFT

private:
    void Convolve(YArrayQueue<float>& samples, int32_t count);

    std::vector<float> spectrum;
    std::vector<float> block; // the one at work
    YRealFFT transform;
    YSignalWindow window;
};

// The spectrum of one filter behind the other.
void MultiplySpectrum(float* spectrum, const float* other, int32_t size);
