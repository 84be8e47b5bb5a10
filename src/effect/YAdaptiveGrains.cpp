#include "effect/YAdaptiveGrains.h"

#include "dsp/VectorRoutines.h"

#include <bit>
#include <cmath>

// Until a pitch is found.
static constexpr double kSecondsWithoutPitch = 0.04;

const float YAdaptiveGrains::kSilence[kFirstLength + kMargin] = {};

static int32_t MakeEven(double length) { return std::max(2, static_cast<int32_t>(length) & ~1); }

void YAdaptiveGrains::Reset(int32_t newChannelCount, double newSampleRate)
{
    channelCount = newChannelCount;
    sampleRate = newSampleRate;
    pitchDetector.SetSampleRate(sampleRate);
    nextLength = MakeEven(sampleRate * kSecondsWithoutPitch);
    grainCount = 0;
    for (Channel& channel : channels) {
        std::fill(std::begin(channel.voices), std::end(channel.voices), Voice());
    }
    StartCapture();
}

void YAdaptiveGrains::StartCapture()
{
    captured = 0;
    captureLengths[filling] = nextLength;
    for (Channel& channel : std::span(channels, static_cast<size_t>(channelCount))) {
        std::vector<float>& capture = channel.captures[filling];
        if (capture.size() < static_cast<size_t>(nextLength)) {
            capture.resize(std::bit_ceil(static_cast<size_t>(nextLength)));
        }
    }
}

// Chooses the largest power of two of periods, at least two, that the longest grain holds.
void YAdaptiveGrains::FollowPitch(const float* samples, int32_t count)
{
    pitchDetector.Process(samples, count);
    const double pitch = pitchDetector.GetPitch();
    if (pitch > 20 && pitch < 2000) {
        const double period = sampleRate / pitch;
        const int32_t doublings = std::max(1, std::ilogb(longestGrain / period));
        nextLength = MakeEven(std::ldexp(period, doublings));
    }
}

int32_t YAdaptiveGrains::Record(const float* const* inputs, int32_t count)
{
    if (captured == captureLengths[filling]) {
        ++grainCount;
        filling = 1 - filling;
        StartCapture();
    }
    count = std::min(count, captureLengths[filling] - captured);
    FollowPitch(inputs[0], count);
    for (int32_t c = 0; c < channelCount; ++c) {
        float* const target = &channels[c].captures[filling][captured];
        std::copy_n(inputs[c], count, target);
        AddConstantSSE(target, count, 1e-15f); // keeps denormal numbers out of what follows
    }
    captured += count;
    return count;
}

void YAdaptiveGrains::Read(int32_t channelIndex, int32_t key, double ratio, float* target, int32_t count)
{
    const Channel& channel = channels[channelIndex];
    Voice& voice = channels[channelIndex].voices[key];
    while (count > 0) {
        // The first head is silent at both ends of its grain. There the second one, half a grain off, is in
        // the middle of its own.
        const Grain& current = voice.grains[voice.current];
        const Grain& previous = voice.grains[voice.previous];
        const int32_t half = current.length / 2;
        const bool isRising = voice.position < half;
        const Grain& second = isRising ? previous : current;
        int32_t distance = isRising ? previous.length / 2 : -half;
        while (voice.position + distance >= second.length) {
            distance -= second.length;
        }
        const double high = std::min<double>(isRising ? half : current.length, second.length - distance);
        const int32_t steps = CountSteps(voice.position, ratio, 0, high, count);
        const double fade = voice.position / half;
        ReadHeads({.first = current.GetSamples(),
                      .second = second.GetSamples(),
                      .position = voice.position,
                      .distance = distance,
                      .speed = ratio,
                      .fade = isRising ? fade : 2 - fade,
                      .fadeStep = (isRising ? ratio : -ratio) / half},
            target, steps);
        voice.position += steps * ratio;
        if (voice.position >= current.length) {
            FinishLoop(channel, voice);
        }
        target += steps;
        count -= steps;
    }
}

void YAdaptiveGrains::FinishLoop(const Channel& channel, Voice& voice) const
{
    voice.position = std::fmod(voice.position, voice.grains[voice.current].length);
    voice.previous = voice.current;
    if (voice.lastTaken != grainCount) {
        voice.lastTaken = grainCount;
        voice.current = 1 - voice.current;
        Grain& grain = voice.grains[voice.current];
        grain.Assign(channel.captures[1 - filling], captureLengths[1 - filling]);
        voice.position = std::fmod(voice.position, grain.length);
    }
}

void YAdaptiveGrains::Grain::Assign(const std::vector<float>& source, int32_t newLength)
{
    length = newLength;
    const size_t size = static_cast<size_t>(length) + kMargin;
    if (samples.size() < size) {
        samples.resize(std::bit_ceil(size));
    }
    std::copy_n(source.begin(), length, samples.begin());
    std::copy_n(source.begin(), kMargin, samples.begin() + length);
}
