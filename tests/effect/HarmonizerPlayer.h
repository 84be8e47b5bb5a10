/*
 * Feeds synthetic sounds through the harmonizer and turns what comes out into numbers that tests
 * can compare. A player takes a mode and its keys, then further parameters, then Start, then one
 * or more calls of Play. Start has to come before Play, as it makes the output channels that Play
 * fills and returns. Tone supplies the input, and Measure and FindPeak reduce an output to a
 * frequency error, a level or a peak.
 */
#pragma once

#include "effect/YPitchAudioEffectPlugin.h"

#include <cmath>
#include <complex>
#include <numbers>

// Drives the harmonizer as its host does, with the same sound on all channels.
class HarmonizerPlayer {
public:
    static constexpr int32_t kModes = 7;
    static constexpr int32_t kFirstSpectralMode = 2;

    explicit HarmonizerPlayer(int32_t mode, std::initializer_list<int32_t> keys = {24})
    {
        Get(PitchParameter::Mode).asEnum.value = mode;
        effect.GetHarmony().SetKeys({});
        for (const int32_t key : keys) {
            effect.GetHarmony().keys[key] = true;
        }
    }

    YParameterDescriptor& Get(PitchParameter::Index index) { return effect.info.descriptors[index]; }

    void SwitchKey(int32_t key, bool on)
    {
        effect.info.specialParameters[0].adapter->SetParameter(key, on, YParameterChange::Notify);
    }

    void Start(double newSampleRate = 44100, int32_t channelCount = 1)
    {
        sampleRate = newSampleRate;
        outputs.assign(static_cast<size_t>(channelCount), {});
        // The arguments hold the address of the member, so the new rate has to be stored there
        // first.
        YPluginCallArgs arguments(channelCount, &sampleRate);
        effect.Dispatch(YPluginOpcode::InitProcessing, arguments);
    }

    // Returns the first channel; `outputs` holds them all.
    const std::vector<float>& Play(const std::vector<float>& input, int32_t blockSize = 300)
    {
        // Overwrites the previous result, so a reference returned earlier shows the new sound from
        // here on. Copy it to compare two runs.
        for (std::vector<float>& output : outputs) {
            output.assign(input.size(), 0);
        }
        const int32_t count = static_cast<int32_t>(input.size());
        for (int32_t start = 0; start < count; start += blockSize) {
            const float* sources[YHarmonyVoices::kChannels];
            float* targets[YHarmonyVoices::kChannels];
            for (size_t c = 0; c < outputs.size(); ++c) {
                sources[c] = &input[start];
                targets[c] = &outputs[c][start];
            }
            effect.Process(nullptr, sources, targets, std::min(blockSize, count - start));
        }
        return outputs[0];
    }

    YPitchAudioEffectPlugin effect;
    std::vector<std::vector<float>> outputs;

private:
    double sampleRate = 0;
};

// Partials of about equal levels, the lowest one first.
struct Tone {
    static constexpr double kLevels[] = {0.1, 0.09, 0.085, 0.095, 0.09, 0.1};

    double pitch;
    double sampleRate = 44100;

    std::vector<float> Make(double seconds) const
    {
        std::vector<float> samples(static_cast<size_t>(seconds * sampleRate));
        for (size_t i = 0; i < samples.size(); ++i) {
            double sum = 0;
            for (int partial = 1; partial <= static_cast<int>(std::size(kLevels)); ++partial) {
                const double turns = partial * pitch * static_cast<double>(i) / sampleRate;
                sum += kLevels[partial - 1] * std::sin(2 * std::numbers::pi * turns + partial);
            }
            samples[i] = static_cast<float>(sum);
        }
        return samples;
    }
};

struct Partial {
    double cents; // off the frequency that was looked for
    double level;
};

// Looks for a sine near the frequency at the end of a sound: how its phase moves from one stretch of half a
// second to a later one tells its frequency.
inline Partial Measure(const std::vector<float>& samples, double frequency, double sampleRate = 44100)
{
    using std::numbers::pi;
    // A sound has to last at least 0.52 seconds, the length plus the distance, or the unsigned
    // start positions below wrap around.
    const size_t length = static_cast<size_t>(sampleRate / 2);
    const size_t distance = static_cast<size_t>(sampleRate / 50);
    const auto project = [&](size_t start) {
        std::complex<double> sum;
        for (size_t i = 0; i < length; ++i) {
            const double window =
                1 - std::cos(2 * pi * (static_cast<double>(i) + 0.5) / static_cast<double>(length));
            // Time counts from the start of the whole sound, so a sine of exactly this frequency
            // has the same phase in both stretches.
            const double turns = frequency * static_cast<double>(start + i) / sampleRate;
            sum += window * samples[start + i] * std::polar(1.0, -2 * pi * turns);
        }
        // The window averages 1 and a sine of level A projects to A / 2, so the factor of 2 gives
        // back A.
        return 2.0 * sum / static_cast<double>(length);
    };
    const size_t last = samples.size() - length;
    const std::complex<double> end = project(last);
    // Half a turn over 1/50 second is 25 Hz. A sine further off than that wraps around and seems
    // nearer than it is.
    const double drift = std::arg(end / project(last - distance));
    const double deviation = drift / (2 * pi) * sampleRate / static_cast<double>(distance);
    return {1200 * std::log2((frequency + deviation) / frequency), std::abs(end)};
}

inline float FindPeak(const std::vector<float>& samples)
{
    float peak = 0;
    for (const float sample : samples) {
        // std::max would drop a NaN, as comparisons with it are false. Infinity stays the peak to
        // the end, so one bad sample fails any upper limit.
        peak = std::isfinite(sample) ? std::max(peak, std::abs(sample)) : INFINITY;
    }
    return peak;
}
