/*
 * Provides a multiband plug-in that tests can play sound through, and the tones and level meter to
 * judge the result. The constructor leaves the plug-in ready for Play, which processes a copy of
 * the sound in blocks. MakeTone yields a sine of amplitude 1, and GetLevel returns that amplitude
 * again, so a level of 1 after Play means that the sound passed unchanged.
 */
#pragma once

#include "adapter/multiband/YMultiBandAdapter.h"
#include "tests/ScratchFolder.h"
#include "tests/adapter/TestEffect.h"

#include <array>
#include <cmath>
#include <numbers>
#include <vector>

// Two channels.
using Sound = std::array<std::vector<float>, 2>;

// A product with the small effect in each band.
class TestBands : public YMultiBandAdapter {
public:
    explicit TestBands(int32_t count = 1)
    {
        EXPECT_TRUE(Initialize("Test Bands", EnterPlugin<TestEffect>));
        CreateDefaultBands(count);
        InitProcessing();
    }
    // Runs before the destructor of the base class, while the adapter is still whole.
    ~TestBands() override { ClearAutomationAdapters(); }

    TestEffect& GetTestEffect(int32_t band) { return static_cast<TestEffect&>(*bands[band].effect); }
    void SetEffectGain(int32_t band, double gain)
    {
        GetTestEffect(band).descriptors[TestEffect::Gain].SetFloat(gain);
        GetTestEffect(band).OnParametersChanged();
    }
    void SetEffectLatency(int32_t band, int32_t latency) // InitProcessing has to follow
    {
        GetTestEffect(band).descriptors[TestEffect::Latency].SetInteger(latency);
    }

    Sound Play(const Sound& sound)
    {
        constexpr size_t kBlockSize = 500;
        Sound result = sound;
        for (size_t start = 0; start < sound[0].size(); start += kBlockSize) {
            // Input and output share the same memory, so the adapter works in place. The length
            // comes from the first channel, so the second must not be shorter. 22050 samples make
            // 44 blocks of 500 and one of 50.
            float* const channels[kGroupStride] = {&result[0][start], &result[1][start]};
            const size_t count = std::min(kBlockSize, sound[0].size() - start);
            ProcessHostBlock(channels, channels, static_cast<int32_t>(count), YOutputMode::Replace);
        }
        return result;
    }
};

// Reads the user's settings and libraries from a folder without any.
class WithoutUserFiles : public testing::Test {
private:
    const ScratchFolder scratch;
};

inline std::vector<float> MakeTone(double frequency, size_t count = 22050, double sampleRate = 44100)
{
    std::vector<float> tone;
    for (size_t i = 0; i < count; ++i) {
        const double turns = frequency * static_cast<double>(i) / sampleRate;
        tone.push_back(static_cast<float>(std::sin(2 * std::numbers::pi * turns)));
    }
    return tone;
}

// How loud a frequency is in the second half of a sound.
inline double GetLevel(const std::vector<float>& samples, double frequency, double sampleRate = 44100)
{
    const size_t start = samples.size() / 2;
    double real = 0, imaginary = 0;
    for (size_t i = start; i < samples.size(); ++i) {
        const double angle = 2 * std::numbers::pi * frequency * static_cast<double>(i) / sampleRate;
        real += samples[i] * std::cos(angle);
        imaginary += samples[i] * std::sin(angle);
    }
    // A sine of amplitude A sums to A * n / 2 over n samples, hence the factor 2 / n. The
    // hypotenuse makes the phase irrelevant, so a delayed tone measures the same once the delay
    // lies within the skipped first half.
    return 2 * std::hypot(real, imaginary) / static_cast<double>(samples.size() - start);
}
