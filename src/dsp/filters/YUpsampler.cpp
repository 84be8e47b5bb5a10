/*
 * Raises a block to a higher rate by putting zeros between its samples and low-pass filtering, and
 * brings a processed block back by filtering it and keeping one sample out of `factor`. After
 * Setup, a block goes through Upsample, then the caller reads the upsampled buffer and writes the
 * output buffer, then Downsample follows. Downsample filters the output buffer in place, so it can
 * be taken once per block.
 */
#include "dsp/filters/YUpsampler.h"

#include "dsp/VectorRoutines.h"

void YUpsampler::Setup(const YUpsamplingSettings& newSettings)
{
    settings = newSettings;
    // Filter makes the same test, so no design is needed and the samples pass unfiltered.
    if (settings.factor < 2) {
        return;
    }
    const double sampleRate = settings.factor * settings.sampleRate;
    if (!settings.highQuality) {
        // 20 kHz at a rate of 44100 Hz.
        SetupLowPassCascade(cascade, settings.sampleRate * 20000 / 44100, sampleRate, 10);
        for (auto& states : cascadeStates) {
            for (YIIRState<float>& state : states) {
                state.Reset();
            }
        }
        return;
    }
    const auto prepare = [&](auto& kernel, auto& stages) {
        // Just below half the host's rate: 21609 Hz at 44100 Hz.
        kernel.DesignLowPass(0.49 * settings.sampleRate, sampleRate, kernel.kMaxTaps);
        for (auto& stage : stages) {
            stage.Reset();
        }
    };
    if (UsesLongKernel()) {
        prepare(longKernel, longStages);
    } else {
        prepare(shortKernel, shortStages);
    }
}

int32_t YUpsampler::GetLatency() const
{
    if (settings.factor < 2 || !settings.highQuality) {
        return 0;
    }
    // Each way takes half a transform and half the taps.
    const int32_t transformSize = UsesLongKernel() ? 4096 : 1024;
    // At 44100 Hz a factor of 4 stays with the short kernel and gives 1536 / 4 = 384 samples; a
    // factor of 8 takes the long one and gives 6144 / 8 = 768.
    return 2 * (transformSize / 2 + transformSize / 4) / settings.factor;
}

void YUpsampler::Upsample(const float* source, int32_t count)
{
    const int32_t upsampledCount = count * settings.factor;
    for (YArray<float>* buffer : {&upsampled, &output}) {
        if (buffer->GetCount() < upsampledCount) {
            buffer->SetCount(upsampledCount);
        }
    }
    UpsampleZeroStuff(source, count, upsampled.GetItems(), settings.factor);
    Filter(upsampled.GetItems(), upsampledCount, Direction::Up);
    std::fill_n(output.GetItems(), upsampledCount, 0.0f);
}

void YUpsampler::Downsample(float* target, int32_t count, bool add)
{
    Filter(output.GetItems(), count * settings.factor, Direction::Down);
    const float* source = output.GetItems();
    for (int32_t i = 0; i < count; ++i, source += settings.factor) {
        target[i] = add ? target[i] + *source : *source;
    }
}

void YUpsampler::Filter(float* samples, int32_t count, Direction direction)
{
    if (settings.factor < 2) {
        return;
    }
    // Up and down carry different signals, so each needs its own history.
    const int32_t states = static_cast<int32_t>(direction);
    if (!settings.highQuality) {
        ApplyFilterCascade(cascade, cascadeStates[states], samples, samples, count);
    } else if (UsesLongKernel()) {
        longKernel.Filter(longStages[states], samples, samples, count);
    } else {
        shortKernel.Filter(shortStages[states], samples, samples, count);
    }
}
