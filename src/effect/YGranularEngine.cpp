#include "effect/YGranularEngine.h"

#include "dsp/VectorRoutines.h"
#include "effect/YDryWet.h"
#include "ipp/ipp.h"

void YGranularEngine::InitProcessing(int32_t newChannelCount, double newSampleRate)
{
    channelCount = newChannelCount;
    sampleRate = newSampleRate;
    adaptiveGrains.Reset(channelCount, sampleRate);
    grainRing.Reset(channelCount);
    grainRing.Reserve(static_cast<int32_t>(sampleRate)); // grains last a second at most
    for (YStrumDelay& delay : strumDelays) {
        delay.Reset(channelCount);
    }
    soundingKeys.reset();
}

void YGranularEngine::ForgetSound()
{
    adaptiveGrains.ForgetSound();
    grainRing.Reset(channelCount);
    for (YStrumDelay& delay : strumDelays) {
        delay.Clear();
    }
    soundingKeys.reset();
}

void YGranularEngine::SetUp(Algorithm newAlgorithm, double grainSeconds, const YHarmonyVoices& voices)
{
    const int32_t grainLength = std::max(2, static_cast<int32_t>(grainSeconds * sampleRate) & ~1);
    if (newAlgorithm == Algorithm::FixedGrains) {
        grainRing.SetLength(grainLength);
        source = &grainRing;
    } else {
        adaptiveGrains.SetLongestGrain(grainLength);
        source = &adaptiveGrains;
    }
    for (int32_t key = 0; key < YHarmonyVoices::kKeys; ++key) {
        strumDelays[key].SetLength(voices.GetDelay(key));
    }
}

void YGranularEngine::Process(YHarmonyVoices& voices, double from, double to, const float* const* inputs,
    float* const* outputs, int32_t count)
{
    voices.BeginBlock();
    FollowKeys(voices);
    const double step = (to - from) / count;
    const double gain = std::exchange(voiceGain, voices.GetGain());
    const double gainStep = (voiceGain - gain) / count;
    const float* input[YHarmonyVoices::kChannels];
    std::copy_n(inputs, channelCount, input);

    for (int32_t done = 0; done < count;) {
        const int32_t run = source->Record(input, std::min(count - done, kLongestRun));
        for (int32_t c = 0; c < channelCount; ++c) {
            ippsZero_32f(sums[c], run);
        }
        for (const int32_t key : voices.GetSoundingKeys()) {
            AddVoice(voices, key, run);
        }

        float dryGains[kLongestRun], wetGains[kLongestRun];
        for (int32_t i = 0; i < run; ++i) {
            const YDryWet gains(from + (done + i) * step);
            dryGains[i] = static_cast<float>(gains.dry);
            wetGains[i] = static_cast<float>(gains.wet * (gain + (done + i) * gainStep));
        }
        for (int32_t c = 0; c < channelCount; ++c) {
            float* const output = outputs[c] + done;
            MultiplySSE(output, input[c], dryGains, run);
            MultiplyAddSSE(output, sums[c], wetGains, run);
            input[c] += run;
        }
        done += run;
    }
}

// A key that comes back must not go on with the sound of long ago.
void YGranularEngine::FollowKeys(const YHarmonyVoices& voices)
{
    const YHarmonyVoices::Keys before = std::exchange(soundingKeys, {});
    if (before.none()) {
        voiceGain = voices.GetGain();
    }
    for (const int32_t key : voices.GetSoundingKeys()) {
        soundingKeys.set(key);
    }
    for (int32_t key = 0; key < YHarmonyVoices::kKeys; ++key) {
        if (soundingKeys[key] && !before[key]) {
            source->StartVoice(key);
            strumDelays[key].Clear();
        } else if (before[key] && !soundingKeys[key]) {
            source->EndVoice(key);
        }
    }
}

void YGranularEngine::AddVoice(YHarmonyVoices& voices, int32_t key, int32_t count)
{
    float levels[kLongestRun];
    if (voices.HasEnvelopes()) {
        for (int32_t i = 0; i < count; ++i) {
            levels[i] = static_cast<float>(voices.ReadLevel(key, 1));
        }
    }
    YStrumDelay::Head heads[kLongestRun];
    strumDelays[key].Advance(heads, count);
    for (int32_t c = 0; c < channelCount; ++c) {
        float samples[kLongestRun];
        source->Read(c, key, voices.GetRatio(key, c), samples, count);
        strumDelays[key].Delay(c, heads, samples, count);
        if (voices.HasEnvelopes()) {
            MultiplyAddSSE(sums[c], samples, levels, count);
        } else {
            AddSSE(sums[c], samples, count);
        }
    }
}
