/*
 * Lets the mode before sound on for `length` samples while the input of the new one fades in. At a
 * change, GetRest hands out empty buffers for the old mode to play into, and Start makes them the
 * ending. Then FadeIn and FadeOut go around each block; only FadeOut counts `left` down, so both
 * see the same share.
 */
#include "effect/YModeFade.h"

#include "dsp/VectorRoutines.h"
#include "effect/Fades.h"
#include "ipp/ipp.h"

#include <cmath>

void YModeFade::Reset(int32_t newChannelCount, double sampleRate)
{
    channelCount = newChannelCount;
    length = std::max(1, static_cast<int32_t>(kFadeSeconds * sampleRate));
    left = 0;
    for (int32_t c = 0; c < channelCount; ++c) {
        channels[c].ending.SetCount(length);
        channels[c].rest.SetCount(length);
    }
}

float* const* YModeFade::GetRest()
{
    for (int32_t c = 0; c < channelCount; ++c) {
        rests[c] = channels[c].rest.GetItems();
        ippsZero_32f(rests[c], length);
    }
    return rests;
}

void YModeFade::Start(double newDryGain)
{
    // A fade that is under way belongs to the sound before.
    dryGain = std::lerp(newDryGain, dryGain, GetShare());
    const float share = static_cast<float>(GetShare());
    for (int32_t c = 0; c < channelCount; ++c) {
        // What an unfinished fade still has to play goes into the new ending: with 120 of 480
        // samples left, those from 360 on are added to the first 120 of the rest.
        float* const ending = &channels[c].ending[length - left];
        RampGain(ending, ending, left, share, -1.0f / length);
        AddSSE(rests[c], ending, left);
        std::swap(channels[c].ending, channels[c].rest);
        channels[c].input.SetCount(longestBlock); // so that no block has to
    }
    // Last, since the share and the offsets above need the old value.
    left = length;
}

void YModeFade::FadeIn(const float** inputs, int32_t count)
{
    longestBlock = std::max(longestBlock, count);
    const int32_t fading = std::min(count, left);
    if (fading == 0) {
        return;
    }
    const float share = static_cast<float>(GetShare());
    for (int32_t c = 0; c < channelCount; ++c) {
        auto& [ending, rest, input] = channels[c];
        // The dry part of the mode before goes on with the live input. FadeOut later fades it
        // together with the rest.
        VectorAddScaled(&ending[length - left], inputs[c], fading, static_cast<float>(dryGain));
        input.SetCount(longestBlock);
        RampGain(input.GetItems(), inputs[c], fading, 1 - share, 1.0f / length);
        // The new pointer stands for the whole block, so samples after the fade are copied
        // unchanged.
        std::copy(inputs[c] + fading, inputs[c] + count, input.GetItems() + fading);
        inputs[c] = input.GetItems();
    }
}

void YModeFade::FadeOut(float* const* outputs, int32_t count)
{
    const int32_t fading = std::min(count, left);
    if (fading == 0) {
        return;
    }
    const float share = static_cast<float>(GetShare());
    for (int32_t c = 0; c < channelCount; ++c) {
        float* const ending = &channels[c].ending[length - left];
        RampGain(ending, ending, fading, share, -1.0f / length);
        AddSSE(outputs[c], ending, fading);
    }
    left -= fading;
}
