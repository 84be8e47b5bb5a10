#pragma once

#include "core/ResamplingStage.h"
#include "dsp/spectra/YRealFFT.h"
#include "dsp/spectra/YSignalWindow.h"

// A linear-phase filter that runs in transforms of `Size` points, 1024 or 4096. It delays by half a transform
// and by half its taps.
template <int32_t Size> class YFIRKernel {
public:
    static constexpr int32_t kBlockSize = Size / 2;
    static constexpr int32_t kMaxTaps = kBlockSize + 1;

    // The number of taps is made odd and cut to kMaxTaps. Given a transition width in Hz, only as many of
    // them around the centre work as that width needs.
    void DesignLowPass(double cutOff, double sampleRate, int32_t tapCount, double transitionWidth = 0);

    // The arrays may be the same. Each channel has a stage of its own.
    void Filter(ResamplingStage<kBlockSize>& stage, const float* source, float* target, int32_t count);

    float* GetSpectrum() { return spectrum; } // in the order of YRealFFT

private:
    float spectrum[Size] = {};
    YRealFFT transform;
    YSignalWindow window;
};

// The spectrum of one filter behind the other.
void MultiplySpectrum(float* spectrum, const float* other, int32_t size);
