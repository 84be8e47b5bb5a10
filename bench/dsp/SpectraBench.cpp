#include "dsp/spectra/YAudioFFTProcessor.h"
#include "dsp/spectra/YPitchDetectorFFT.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <memory>
#include <vector>

static std::vector<float> OneBlock()
{
    std::vector<float> samples(512);
    for (size_t i = 0; i < samples.size(); ++i) {
        samples[i] = std::sin(i * 0.05f) + 0.3f * std::sin(i * 0.1f);
    }
    return samples;
}

// One block of one channel through analysis and resynthesis, eight frames to each frame size.
static void ProcessSpectra(benchmark::State& state)
{
    YAudioFFTProcessor processor;
    processor.frameSize = static_cast<int32_t>(state.range(0));
    processor.UpdateSettings();
    std::vector<float> samples = OneBlock();
    for (auto _ : state) {
        processor.Process(samples.data(), samples.data(), 512);
    }
}
BENCHMARK(ProcessSpectra)->Arg(1024)->Arg(4096);

// One block, with the usual overlap and with the one of the highest accuracy.
static void DetectPitch(benchmark::State& state)
{
    const auto detector = std::make_unique<YPitchDetectorFFT>();
    detector->overlap = state.range(0) / 1000.0;
    detector->UpdateSettings();
    const std::vector<float> samples = OneBlock();
    for (auto _ : state) {
        detector->Process(samples.data(), 512);
    }
}
BENCHMARK(DetectPitch)->Arg(500)->Arg(700)->Arg(995);
