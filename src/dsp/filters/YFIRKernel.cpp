#include "dsp/filters/YFIRKernel.h"

#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"

#include <cmath>
#include <numbers>

namespace {

// Kaiser's estimate of the taps that 188 dB of stop-band attenuation take.
double TapsForTransition(double transitionWidth, double sampleRate)
{
    return 180 / (2.285 * 2 * std::numbers::pi * transitionWidth / sampleRate);
}

} // namespace

template <int32_t Size>
void YFIRKernel<Size>::DesignLowPass(
    double cutOff, double sampleRate, int32_t tapCount, double transitionWidth)
{
    tapCount = std::min(tapCount | 1, kMaxTaps);
    int32_t working = tapCount;
    if (transitionWidth > 0) {
        working =
            static_cast<int32_t>(std::min<double>(tapCount, TapsForTransition(transitionWidth, sampleRate)))
            | 1;
    }
    if (window.GetSize() != working) {
        window.Build(working, YWindowType::Kaiser);
    }

    // The taps become the spectrum in place.
    const int32_t centre = tapCount / 2;
    const double passed = std::min(2 * cutOff / sampleRate, 1.0);
    std::fill(std::begin(spectrum), std::end(spectrum), 0.0f);
    spectrum[centre] = static_cast<float>(passed);
    for (int32_t i = 1; i <= working / 2; ++i) {
        spectrum[centre - i] = spectrum[centre + i] =
            static_cast<float>(std::sin(std::numbers::pi * passed * i) / (std::numbers::pi * i));
    }
    float* const firstWorking = spectrum + centre - working / 2;
    MultiplySSE(firstWorking, firstWorking, window.GetValues(), working);

    transform.Prepare(Size);
    transform.Forward(spectrum);
    ippsAddC_32f_I(kDenormalGuard, spectrum, Size);
}

template <int32_t Size>
void YFIRKernel<Size>::Filter(
    ResamplingStage<kBlockSize>& stage, const float* source, float* target, int32_t count)
{
    stage.input.Write(source, count);
    while (stage.input.GetLength() >= kBlockSize) {
        float block[Size];
        stage.input.Read(block, kBlockSize);
        std::fill_n(block + kBlockSize, kBlockSize, 0.0f);

        transform.Forward(block);
        ippsAddC_32f_I(kDenormalGuard, block, Size);
        MultiplySpectrum(block, spectrum, Size);
        transform.InverseScaled(block);

        ippsAdd_32f_I(stage.history.data(), block, kBlockSize);
        stage.output.Write(block, kBlockSize);
        std::copy_n(block + kBlockSize, kBlockSize, stage.history.data());
    }
    stage.output.Read(target, count);
}

void MultiplySpectrum(float* spectrum, const float* other, int32_t size)
{
    spectrum[0] *= other[0];
    spectrum[1] *= other[1];
    ippsMul_32fc_I(
        reinterpret_cast<const Ipp32fc*>(other + 2), reinterpret_cast<Ipp32fc*>(spectrum + 2), size / 2 - 1);
}

template class YFIRKernel<1024>;
template class YFIRKernel<4096>;
