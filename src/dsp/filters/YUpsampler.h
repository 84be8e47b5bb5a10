#pragma once

#include "dsp/filters/FilterDesigns.h"
#include "dsp/filters/YFIRKernel.h"

struct YUpsamplingSettings {
    double sampleRate = 44100; // of the host
    int32_t factor = 1;
    bool highQuality = true; // linear phase, at the price of latency

    bool operator==(const YUpsamplingSettings&) const = default;
};

// Takes one channel to a multiple of the host's sample rate and back, so that processing between the two may
// make sound that the host's rate could not hold.
class YUpsampler {
public:
    // Designs the filters and forgets what went through them. A factor of 1 has none.
    void Setup(const YUpsamplingSettings& newSettings);
    const YUpsamplingSettings& GetSettings() const { return settings; }
    int32_t GetLatency() const; // of both ways together, in samples of the host

    // Fills the upsampled block and clears the output block, each `factor` times as long.
    void Upsample(const float* source, int32_t count);
    float* GetUpsampled() { return upsampled.GetItems(); }
    float* GetOutput() { return output.GetItems(); }

    // Takes `count` samples out of the output block, on top of what the target holds or in its place.
    void Downsample(float* target, int32_t count, bool add);

private:
    enum class Direction { Up, Down };

    bool UsesLongKernel() const { return settings.factor * settings.sampleRate > 200000; }
    void Filter(float* samples, int32_t count, Direction direction);

    YUpsamplingSettings settings;
    YArray<float> upsampled;
    YArray<float> output;

    // Each with the states of both directions.
    YFIRKernel<1024> shortKernel;
    ResamplingStage512 shortStages[2];
    YFIRKernel<4096> longKernel;
    ResamplingStage2048 longStages[2];
    CutFilterCascade cascade;
    YIIRState<float> cascadeStates[2][10];
};
