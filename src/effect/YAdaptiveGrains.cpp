#include "effect/YAdaptiveGrains.h"

#include "dsp/VectorRoutines.h"

#include <cmath>

// Until a pitch is found.
static constexpr double kSecondsWithoutPitch = 0.04;

// Pitches beyond these are passed over.
static constexpr double kLowestPitch = 20;
static constexpr double kHighestPitch = 2000;

const float YAdaptiveGrains::kSilence[kFirstLength + kMargin] = {};

static int32_t MakeEven(double length) { return std::max(2, static_cast<int32_t>(length) & ~1); }

void YAdaptiveGrains::Reset(int32_t newChannelCount, double newSampleRate)
{
    channelCount = newChannelCount;
    sampleRate = newSampleRate;
    pitchDetector.SetSampleRate(sampleRate);
    pitchDetector.ForgetSound();
    nextLength = MakeEven(sampleRate * kSecondsWithoutPitch);
    grainCount = 0;
    for (Channel& channel : channels) {
        std::fill(std::begin(channel.voices), std::end(channel.voices), Voice());
    }
    StartCapture();
}

void YAdaptiveGrains::SetLongestGrain(int32_t samples)
{
    // Room for all that can follow, so that only longer grains allocate.
    longestGrain = samples;
    const double longest = std::max<double>(longestGrain, 2 * sampleRate / kLowestPitch);
    const int32_t size = static_cast<int32_t>(longest) + kMargin;
    for (Channel& channel : std::span(channels, static_cast<size_t>(channelCount))) {
        for (YArray<float>& capture : channel.captures) {
            if (capture.GetCount() < size) {
                capture.SetCount(size);
            }
        }
    }
}

void YAdaptiveGrains::StartCapture()
{
    captured = 0;
    captureLengths[filling] = nextLength;
}

// Chooses the largest power of two of periods, at least two, that the longest grain holds.
void YAdaptiveGrains::FollowPitch(const float* samples, int32_t count)
{
    pitchDetector.Process(samples, count);
    const double pitch = pitchDetector.GetPitch();
    if (pitch > kLowestPitch && pitch < kHighestPitch) {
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
        const Grain& current = voice.grains[voice.current];
        const Grain& previous = voice.grains[voice.previous];
        const int32_t half = current.length / 2;
        const int32_t previousHalf = previous.length / 2;
        const int32_t rise = std::min(half, previousHalf);
        double& position = voice.position;

        Heads heads{current.GetSamples(), current.GetSamples(), position, 0, ratio, 1, 0};
        int32_t end = half;
        if (position < rise) {
            // From the second half of the grain before, which is over then
            end = rise;
            heads.second = previous.GetSamples();
            heads.distance = previousHalf;
            heads.fade = position / rise;
            heads.fadeStep = ratio / rise;
        } else if (position >= half) {
            // To the first half of the same grain
            end = current.length;
            heads.distance = -half;
            heads.fade = 2 - position / half;
            heads.fadeStep = -ratio / half;
        }
        const int32_t steps = CountSteps(position, ratio, 0, end, count);
        ReadHeads(heads, target, steps);
        position += steps * ratio;
        if (position >= current.length) {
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

void YAdaptiveGrains::Grain::Assign(const YArray<float>& source, int32_t newLength)
{
    length = newLength;
    if (samples.GetCount() < source.GetCount()) {
        samples.SetCount(source.GetCount());
    }
    std::copy_n(source.begin(), length, samples.begin());
    std::copy_n(source.begin(), kMargin, samples.begin() + length);
}
