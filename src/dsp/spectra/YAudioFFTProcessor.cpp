/*
 * Cuts a stream into overlapping windowed frames, lets a derived class edit their spectra and adds
 * the results up again. Input and output share one position: while new samples fill the input,
 * finished ones leave the output at the same index. When the position reaches the frame size,
 * ReadFrame, the editing and WriteFrame run in this order and set the position back by one hop.
 * UpdateSettings has to follow a change of the frame size.
 */
#include "dsp/spectra/YAudioFFTProcessor.h"

#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"

YAudioFFTProcessor::YAudioFFTProcessor()
{
    transform.divideInverse = false; // `scale` does it
    SetUpFrames();
    // Needs the arrays and the window size that SetUpFrames has just made.
    YAudioFFTProcessor::Reset();
}

void YAudioFFTProcessor::UpdateSettings()
{
    if (frameSize != window.GetSize()) {
        SetUpFrames();
        Reset();
    }
}

void YAudioFFTProcessor::SetUpFrames()
{
    window.Build(frameSize, YWindowType::Hann, YWindowForm::Complementary);
    transform.Prepare(frameSize);
    input.SetCount(frameSize);
    output.SetCount(2 * frameSize);
    frame.SetCount(frameSize);
}

void YAudioFFTProcessor::Reset()
{
    // As if silence had come before, or a sound that begins at once would fade in over the first frame.
    position = window.GetSize() - GetHop();
    ippsZero_32f(input.GetItems(), input.GetCount());
    ippsZero_32f(output.GetItems(), output.GetCount());
}

// Both processors must have the same frame size and position. The frame arrays need no mixing, as
// they carry nothing from one step to the next.
void YAudioFFTProcessor::MixUnderWay(YAudioFFTProcessor& other, float gain)
{
    const auto mix = [gain](YArray<float>& first, YArray<float>& second) {
        float* const a = first.GetItems();
        float* const b = second.GetItems();
        StereoMatrixSSE(a, b, a, b, first.GetCount(), gain, gain, gain, -gain);
    };
    mix(input, other.input);
    mix(output, other.output);
}

// At least 1: with a hop of 0 the frame would stay full and Process would never advance. A size of
// 1024 and a factor of 8 give 128.
int32_t YAudioFFTProcessor::GetHop() const { return std::max(1, window.GetSize() / overlapFactor); }

void YAudioFFTProcessor::Process(float* target, const float* source, int32_t count)
{
    for (int32_t i = 0; i < count;) {
        i += Exchange(target + i, source + i, count - i);
        if (IsFrameFull()) {
            ReadFrame();
            ProcessSpectrum(frame.GetCount(), frame.GetItems());
            WriteFrame();
        }
    }
}

void YAudioFFTProcessor::ProcessWith(
    YAudioFFTProcessor& other, float* const* targets, const float* const* sources, int32_t count)
{
    for (int32_t i = 0; i < count;) {
        // Its result is not needed, since both processors stand at the same position and exchange
        // the same count.
        other.Exchange(targets[1] + i, sources[1] + i, count - i);
        i += Exchange(targets[0] + i, sources[0] + i, count - i);
        if (IsFrameFull()) {
            ReadFrame();
            other.ReadFrame();
            ProcessSpectra(frame.GetCount(), frame.GetItems(), other, other.frame.GetItems());
            WriteFrame();
            other.WriteFrame();
        }
    }
}

int32_t YAudioFFTProcessor::Exchange(float* target, const float* source, int32_t count)
{
    const int32_t length = std::min(count, window.GetSize() - position);
    // The input is saved before the output is written, which is what lets target and source be the
    // same array.
    ippsCopy_32f(source, &input[position], length);
    ippsCopy_32f(&output[position], target, length);
    position += length;
    return length;
}

void YAudioFFTProcessor::ReadFrame()
{
    const int32_t size = window.GetSize();
    MultiplyScaledSSE(frame.GetItems(), input.GetItems(), window.GetValues(), size, spectrumGain);
    transform.Forward(frame.GetItems());
    AddConstantSSE(frame.GetItems(), size, kDenormalGuard);
}

void YAudioFFTProcessor::WriteFrame()
{
    const int32_t size = window.GetSize();
    const int32_t hop = GetHop();
    const int32_t kept = size - hop;

    const float sum = windowTwice ? window.GetSumOfSquares() : window.GetSum();
    // Undoes the gain, the undivided inverse and the sum of the overlapping windows. For 1024
    // samples, factor 8 and a window sum of 512, the windows add up to 512 / 128 = 4 and the
    // inverse multiplies by 1024, so 4096 is divided out.
    transform.scale = 1 / (overlapFactor * spectrumGain * sum);
    transform.InverseScaled(frame.GetItems());
    if (windowTwice) {
        ippsMul_32f_I(window.GetValues(), frame.GetItems(), size);
    }

    // The next output starts at `kept`, as the next input does.
    ippsMove_32f(&output[size], &output[kept], kept);
    // With a size of 1024 and a hop of 128, the frame is added to the older sums at 896 to 1791.
    // Its last 128 samples have nothing to join and are copied to 1792 to 1919.
    ippsAdd_32f_I(&frame[0], &output[kept], kept);
    ippsCopy_32f(&frame[kept], &output[2 * kept], hop);
    // If overlapFactor has grown by the next frame, the move above reaches into this part.
    ippsZero_32f(&output[kept + size], hop);
    ippsMove_32f(&input[hop], &input[0], kept);
    position = kept;
}
