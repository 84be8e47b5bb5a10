/*
 * Plays every key of a harmony as a voice that reads the recorded input at its own speed, and
 * mixes the sum of the voices with the dry input. Process first gives new keys a delay line, then
 * works in runs: the source records a piece of input, and each playing voice reads it, passes
 * through its delay and is added to the sums. The levels gathered on the way decide the common
 * gain of the run. Voices that have faded out return their delay line at the end of the block.
 */
#include "effect/YGranularEngine.h"

#include "dsp/VectorRoutines.h"
#include "effect/Fades.h"
#include "effect/YDryWet.h"
#include "ipp/ipp.h"

#include <bit>
#include <cmath>
#include <span>

static constexpr double kLongestStrumming = 0.1; // seconds

// Only bigger chords ask for more room as they are strummed.
static constexpr int32_t kUsualVoices = 16; // with those whose keys were released
static constexpr int32_t kUsualPlaces = 9;

template <typename Function> static void ForEachKey(const YHarmonyVoices::Keys& keys, Function function)
{
    // Takes away the lowest bit in each round, so keys come in rising order. As the bits are
    // copied first, the function may change the set that is walked, as DropFadedVoices does.
    for (uint64_t left = keys.to_ullong(); left != 0; left &= left - 1) {
        function(std::countr_zero(left));
    }
}

void YGranularEngine::InitProcessing(int32_t newChannelCount, double newSampleRate)
{
    channelCount = newChannelCount;
    sampleRate = newSampleRate;
    const int32_t fadeLength = std::max(1, static_cast<int32_t>(kFadeSeconds * sampleRate));
    levelStep = 1 / static_cast<float>(fadeLength);
    adaptiveGrains.Reset(channelCount, sampleRate);
    grainRing.Reset(channelCount, fadeLength);
    grainRing.Reserve(static_cast<int32_t>(YGrainSource::kLongestSeconds * sampleRate));
    for (YStrumDelay& delay : strumDelays) {
        delay.Reset(channelCount, fadeLength);
    }
    hasRoomToStrum = false;
    ForgetVoices();
}

void YGranularEngine::ForgetSound()
{
    adaptiveGrains.ForgetSound();
    grainRing.ForgetSound();
    ForgetVoices();
}

void YGranularEngine::ForgetVoices()
{
    playingKeys.reset();
    takenDelays.reset();
}

void YGranularEngine::SetUp(Algorithm newAlgorithm, double grainSeconds, const YHarmonyVoices& harmony)
{
    // Rounded down to an even length, 1001 samples to 1000, and never below 2.
    const int32_t grainLength = std::max(2, static_cast<int32_t>(grainSeconds * sampleRate) & ~1);
    if (newAlgorithm == Algorithm::FixedGrains) {
        grainRing.SetLength(grainLength);
        source = &grainRing;
    } else {
        adaptiveGrains.SetLongestGrain(grainLength);
        source = &adaptiveGrains;
    }
    // The flag is raised only when strumming is on, so the room is reserved at the first strummed
    // setup after InitProcessing and not again.
    if (harmony.AreStrummed() && !std::exchange(hasRoomToStrum, true)) {
        for (YStrumDelay& delay : std::span(strumDelays, kUsualVoices)) {
            delay.Reserve(static_cast<int32_t>(kUsualPlaces * kLongestStrumming * sampleRate));
        }
    }
    ForEachKey(playingKeys, [&](int32_t key) {
        Voice& voice = voices[key];
        // Other keys must not silence this one: its sound goes on while it moves to its new place.
        const int32_t place = harmony.GetPlace(key);
        // Stores the new place and compares it with the old one. A delay that changes while the
        // place stays is stretched instead.
        const bool hasMoved = std::exchange(voice.place, place) != place;
        voice.delay->SetLength(
            harmony.GetDelay(key), hasMoved ? YStrumDelay::Change::Jump : YStrumDelay::Change::Stretch);
    });
}

void YGranularEngine::Process(YHarmonyVoices& harmony, double from, double to, const float* const* inputs,
    float* const* outputs, int32_t count)
{
    harmony.BeginBlock();
    FollowKeys(harmony);
    const double step = (to - from) / count;
    const float* input[YHarmonyVoices::kChannels];
    // These pointers move on with each run, and the caller's array has to stay as it is.
    std::copy_n(inputs, channelCount, input);

    for (int32_t done = 0; done < count;) {
        // The source decides how long the run is. It has to return at least 1, or the loop would
        // not end.
        const int32_t run = source->Record(input, std::min(count - done, kLongestRun));
        for (int32_t c = 0; c < channelCount; ++c) {
            ippsZero_32f(sums[c], run);
        }
        fullVoices = 0;
        ippsZero_32f(highestLevels, run);
        ippsZero_32f(powers, run);
        ForEachKey(playingKeys, [&](int32_t key) { AddVoice(harmony, key, run); });

        float dryGains[kLongestRun], wetGains[kLongestRun];
        ComputeGains(wetGains, run);
        for (int32_t i = 0; i < run; ++i) {
            // From 0 to 1 over 4 samples, the values are 0, 0.25, 0.5 and 0.75. `to` itself is
            // left to the start of the next block.
            const YDryWet gains(from + (done + i) * step);
            dryGains[i] = static_cast<float>(gains.dry);
            wetGains[i] *= static_cast<float>(gains.wet);
        }
        for (int32_t c = 0; c < channelCount; ++c) {
            float* const output = outputs[c] + done;
            // The source has recorded this run by now, so an output that shares its memory with
            // the input may be overwritten.
            MultiplySSE(output, input[c], dryGains, run);
            MultiplyAddSSE(output, sums[c], wetGains, run);
            input[c] += run;
        }
        done += run;
    }
    DropFadedVoices(harmony);
}

void YGranularEngine::FollowKeys(const YHarmonyVoices& harmony)
{
    soundingKeys.reset();
    for (const int32_t key : harmony.GetSoundingKeys()) {
        soundingKeys.set(key);
    }
    ForEachKey(soundingKeys & ~playingKeys, [&](int32_t key) {
        const int32_t line = std::countr_one(takenDelays.to_ullong());
        takenDelays.set(line);
        voices[key] = {&strumDelays[line], harmony.GetPlace(key), 0};
        strumDelays[line].Start(harmony.GetDelay(key));
        source->StartVoice(key);
        playingKeys.set(key);
    });
}

// At once: a key that comes back with the next block must not go on with the sound of long ago.
void YGranularEngine::DropFadedVoices(const YHarmonyVoices& harmony)
{
    ForEachKey(playingKeys, [&](int32_t key) {
        // Level 0 alone is not enough, since a voice that still waits in its delay has it too.
        if (voices[key].level == 0 && !harmony.IsSounding(key)) {
            takenDelays.reset(voices[key].delay - strumDelays);
            source->EndVoice(key);
            playingKeys.reset(key);
        }
    });
}

void YGranularEngine::AddVoice(YHarmonyVoices& harmony, int32_t key, int32_t count)
{
    // Such a voice needs no levels for single samples. With envelopes it always does, because
    // reading the level is what moves the envelope on.
    const bool isFull = soundingKeys[key] && !harmony.HasEnvelopes() && voices[key].level == 1;
    float levelsNow[kLongestRun];
    if (isFull) {
        ++fullVoices;
    } else {
        ReadLevels(harmony, key, levelsNow, count);
        for (int32_t i = 0; i < count; ++i) {
            highestLevels[i] = std::max(highestLevels[i], levelsNow[i]);
        }
        MultiplyAddSSE(powers, levelsNow, levelsNow, count);
    }
    YStrumDelay& delay = *voices[key].delay;
    for (int32_t c = 0; c < channelCount; ++c) {
        float samples[kLongestRun];
        source->Read(c, key, harmony.GetRatio(key, c), samples, count);
        delay.Delay(c, samples, count);
        if (isFull) {
            AddSSE(sums[c], samples, count);
        } else {
            MultiplyAddSSE(sums[c], samples, levelsNow, count);
        }
    }
    // Once for all channels, after each of them has gone through the delay.
    delay.Advance(count);
}

// A voice has no level before its sound comes out of the delay, or after its key went off.
void YGranularEngine::ReadLevels(YHarmonyVoices& harmony, int32_t key, float* target, int32_t count)
{
    const int32_t silence = voices[key].delay->GetSilenceLeft();
    const float levelWithoutEnvelope = soundingKeys[key] ? 1 : 0;
    float level = voices[key].level;
    for (int32_t i = 0; i < count; ++i) {
        const float wanted =
            harmony.HasEnvelopes() ? static_cast<float>(harmony.ReadLevel(key, 1)) : levelWithoutEnvelope;
        // Moves by at most one step but lands exactly on the wanted level when that is nearer. The
        // tests for level 1 in AddVoice and for level 0 in DropFadedVoices rely on this.
        level = std::clamp(i < silence ? 0 : wanted, level - levelStep, level + levelStep);
        target[i] = level;
    }
    voices[key].level = level;
}

// Gives many voices the power of the loudest. So none pulls the others down before it is heard, and a single
// one keeps the shape of its envelope.
void YGranularEngine::ComputeGains(float* gains, int32_t count) const
{
    const float full = static_cast<float>(fullVoices);
    if (fullVoices == static_cast<int32_t>(playingKeys.count())) {
        // Four full voices get 0.5 each. Without a voice the gain is 1.
        std::fill_n(gains, count, 1 / std::sqrt(std::max(1.0f, full)));
        return;
    }
    constexpr float kSilence = 1e-20f;
    const float highestFull = fullVoices > 0 ? 1 : 0;
    for (int32_t i = 0; i < count; ++i) {
        const float highest = std::max(highestFull, highestLevels[i]);
        // A full voice and one at 0.5 get 1 / sqrt(1.25), about 0.89. A single voice at 0.3 gets
        // 0.3 / 0.3 = 1. In silence the lower limit avoids 0 / 0, and the gain is 0.
        gains[i] = highest / std::sqrt(std::max(full + powers[i], kSilence));
    }
}
