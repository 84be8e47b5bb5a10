/*
 * Designs low-pass kernels as windowed sines and applies them by multiplying spectra, with
 * overlapping tails added up. DesignLowPass leaves the kernel's spectrum, which callers may alter
 * before filtering. Filter gathers input in the channel's stage until half a transform is there,
 * then convolves it. What has to last between blocks lives in the stage; the work block belongs to
 * the kernel, so channels have to take turns.
 */
#include "dsp/filters/YFIRKernel.h"

#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"

#include <cmath>
#include <complex>
#include <numbers>

namespace {

// Kaiser's estimate of the taps that 188 dB of stop-band attenuation take.
double TapsForTransition(double transitionWidth, double sampleRate)
{
    // 180 is 188 less the 8 of Kaiser's formula. A transition of 1000 Hz at 48000 Hz takes about
    // 602 taps.
    return 180 / (2.285 * 2 * std::numbers::pi * transitionWidth / sampleRate);
}

} // namespace

template <int32_t Size>
void YFIRKernel<Size>::DesignLowPass(
    double cutOff, double sampleRate, int32_t tapCount, double transitionWidth)
{
    const int32_t size = scale * Size;
    // Half a transform of samples and this many taps just fit without wrapping round: 2048 + 2049
    // - 1 = 4096. An odd count gives the kernel a centre tap.
    tapCount = std::min(tapCount | 1, size / 2 + 1);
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
    // The share of the spectrum that passes, and also the centre tap: 12000 Hz at 48000 Hz gives
    // 0.5, with 0.318 on either side before the window. From half the sample rate up it stays 1,
    // and the kernel merely delays.
    const double passed = std::min(2 * cutOff / sampleRate, 1.0);
    spectrum.assign(size, 0);
    block.resize(size);
    spectrum[centre] = static_cast<float>(passed);
    // Turns on from tap to tap, since so many sines would take long.
    const std::complex<double> step = std::polar(1.0, std::numbers::pi * passed);
    std::complex<double> turn = step;
    for (int32_t i = 1; i <= working / 2; ++i, turn *= step) {
        spectrum[centre - i] = spectrum[centre + i] =
            static_cast<float>(turn.imag() / (std::numbers::pi * i));
    }
    // Taps outside the window stay zero and the centre does not move, so the delay is the same for
    // any transition width.
    float* const firstWorking = spectrum.data() + centre - working / 2;
    MultiplySSE(firstWorking, firstWorking, window.GetValues(), working);

    transform.Prepare(size);
    transform.Forward(spectrum.data());
    ippsAddC_32f_I(kDenormalGuard, spectrum.data(), size);
}

template <int32_t Size>
void YFIRKernel<Size>::Filter(
    ResamplingStage<kBlockSize>& stage, const float* source, float* target, int32_t count)
{
    const int32_t blockSize = transform.GetSize() / 2;
    const float* const end = block.data() + blockSize;
    // Comes before anything is written to the target, which may be the same array.
    stage.input.Write(source, count);
    while (stage.input.GetLength() >= blockSize) {
        Convolve(stage.input, blockSize);
        // The first half of the block is complete once the tail of the previous one is added; the
        // second half is the tail for the next.
        ippsAdd_32f_I(stage.history.data(), block.data(), blockSize);
        stage.output.Write(block.data(), blockSize);
        std::copy_n(end, blockSize, stage.history.data());
        // Has to follow the copy, which overwrites the history. These samples belong one block
        // later than what FilterEarly added there itself.
        if (!stage.early.empty()) {
            ippsAdd_32f_I(stage.early.data(), stage.history.data(), blockSize);
            stage.early.clear();
        }
    }
    stage.output.Read(target, count);
}

// Runs the waiting samples through the old kernel and puts zeros in their place, so the timing
// stays. With 100 of 2048 waiting, the new kernel later sees 100 zeros and 1948 new samples. The
// old result is split between the history, due with the next block, and early, due with the one
// after.
template <int32_t Size> void YFIRKernel<Size>::FilterEarly(ResamplingStage<kBlockSize>& stage)
{
    const int32_t blockSize = transform.GetSize() / 2;
    const int32_t count = stage.input.GetLength();
    if (count == 0) {
        return;
    }
    Convolve(stage.input, count);
    stage.input.Clear();
    stage.input.WriteZeros(count);
    ippsAdd_32f_I(block.data(), stage.history.data(), blockSize);
    // Zeros when empty; otherwise a second call before the block is complete adds to the first.
    stage.early.resize(blockSize);
    ippsAdd_32f_I(block.data() + blockSize, stage.early.data(), blockSize);
}

// Takes the samples and fills the whole block with what becomes of them.
template <int32_t Size> void YFIRKernel<Size>::Convolve(YArrayQueue<float>& samples, int32_t count)
{
    const int32_t size = transform.GetSize();
    samples.Read(block.data(), count);
    // The zeros make room for the tail, so count must not exceed half the transform.
    std::fill(block.begin() + count, block.end(), 0.0f);
    transform.Forward(block.data());
    ippsAddC_32f_I(kDenormalGuard, block.data(), size);
    MultiplySpectrum(block.data(), spectrum.data(), size);
    transform.InverseScaled(block.data());
}

void MultiplySpectrum(float* spectrum, const float* other, int32_t size)
{
    // The first two values are real numbers of their own, for 0 Hz and half the sample rate. A
    // complex product would mix them; the other size / 2 - 1 pairs are complex.
    spectrum[0] *= other[0];
    spectrum[1] *= other[1];
    ippsMul_32fc_I(
        reinterpret_cast<const Ipp32fc*>(other + 2), reinterpret_cast<Ipp32fc*>(spectrum + 2), size / 2 - 1);
}

template class YFIRKernel<1024>;
template class YFIRKernel<4096>;
