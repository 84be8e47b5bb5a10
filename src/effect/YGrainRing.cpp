#include "effect/YGrainRing.h"

#include "core/StretchInPlace.h"
#include "dsp/VectorRoutines.h"

#include <cmath>

void YGrainRing::Reset(int32_t newChannelCount)
{
    channelCount = newChannelCount;
    length = oldest = run = 0;
    for (Channel& channel : channels) {
        std::fill(std::begin(channel.positions), std::end(channel.positions), 0.0);
    }
}

void YGrainRing::SetLength(int32_t newLength)
{
    if (newLength == length) {
        return;
    }
    MoveToFront();
    const int32_t size = 2 * newLength + kLongestRun + kMargin;
    for (Channel& channel : std::span(channels, static_cast<size_t>(channelCount))) {
        YArray<float>& recording = channel.recording;
        if (recording.GetCount() < size) {
            recording.SetCount(size);
        }
        if (length == 0) {
            std::fill_n(recording.begin(), newLength, 0.0f);
            continue;
        }
        StretchInPlace(recording.GetItems(), length, newLength);
        // Each voice goes on at the sound that it has reached.
        for (double& position : channel.positions) {
            position = std::min(position * newLength / length, newLength - 0.5);
        }
    }
    length = newLength;
}

void YGrainRing::MoveToFront()
{
    oldest += run;
    run = 0;
    for (Channel& channel : std::span(channels, static_cast<size_t>(channelCount))) {
        std::copy_n(channel.recording.begin() + oldest, length, channel.recording.begin());
    }
    oldest = 0;
}

int32_t YGrainRing::Record(const float* const* inputs, int32_t count)
{
    oldest += run;
    run = 0;
    count = std::min(count, kLongestRun);
    if (oldest > length) {
        MoveToFront();
    }
    for (int32_t c = 0; c < channelCount; ++c) {
        float* const target = &channels[c].recording[oldest + length];
        std::copy_n(inputs[c], count, target);
        std::fill_n(target + count, kMargin, 0.0f);
        AddConstantSSE(target, count, 1e-15f); // keeps denormal numbers out of what follows
    }
    run = count;
    return count;
}

void YGrainRing::Read(int32_t channelIndex, int32_t key, double ratio, float* target, int32_t count)
{
    Channel& channel = channels[channelIndex];
    const float* recording = &channel.recording[oldest];
    double& position = channel.positions[key];
    const double drift = ratio - 1; // the recording itself moves on by one sample each time
    const int32_t half = length / 2;
    if (drift == 0) {
        position = 0; // where only the second head is heard: two copies would cancel parts of the sound
    }
    while (count > 0) {
        // The first head is silent at both ends of the recording, where the second one is in its middle.
        const bool isRising = position < half;
        const int32_t steps = isRising ? CountSteps(position, drift, 0, half, count)
                                       : CountSteps(position, drift, half, length, count);
        const double fade = position / half;
        ReadHeads({.first = recording,
                      .second = recording,
                      .position = position,
                      .distance = isRising ? half : -half,
                      .speed = ratio,
                      .fade = isRising ? fade : 2 - fade,
                      .fadeStep = (isRising ? drift : -drift) / half},
            target, steps);
        position += steps * drift;
        if (position < 0 || position >= length) {
            position -= std::floor(position / length) * length;
            if (position >= length) {
                position = 0; // rounded up
            }
        }
        recording += steps;
        target += steps;
        count -= steps;
    }
}
