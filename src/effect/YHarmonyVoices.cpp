/*
 * Works out the ratios, place and delay of each key that is on, and lists the keys that sound.
 * Keys added by Update wait until BeginBlock, which hands them on to the waiting keys;
 * BeginSpectrum lists those once, even if they are off again. GetSoundingKeys shows the list of
 * whichever of the two ran last.
 */
#include "effect/YHarmonyVoices.h"

#include <cmath>
#include <utility>

void YHarmonyVoices::Update(const Keys& keys, const Tuning& tuning, int32_t channelCount, bool useEnvelopes)
{
    // Half the width below the pitch and half above it, a little off the middle for an odd number of
    // channels.
    const double lowest =
        tuning.pitch - kUnshiftedKey - channelCount / 2 * tuning.width / std::max(1, channelCount);
    // Two channels with a width of 1 lie at -0.5 and 0.5, three at -1/3, 1/6 and 2/3.
    const double semitonesPerChannel = channelCount > 1 ? tuning.width / (channelCount - 1) : 0;

    strumming = tuning.strumming;
    int32_t place = 0;
    longestDelay = 0;
    lowestRatio = 1;
    for (int32_t key = 0; key < kKeys; ++key) {
        if (keys[key]) {
            for (int32_t channel = 0; channel < channelCount; ++channel) {
                ratios[key][channel] = std::exp2((key + lowest + channel * semitonesPerChannel) / 12);
                lowestRatio = std::min(lowestRatio, ratios[key][channel]);
            }
            places[key] = place;
            // Keys 24, 28 and 31 with a strumming of 100 get the delays 0, 100 and 200.
            delays[key] = longestDelay = place * strumming;
            ++place;
        }
    }
    // Needs the active keys from before this update. Additions pile up over several updates, but a
    // key that goes off before the next block is taken out again.
    addedKeys = (addedKeys | (keys & ~activeKeys)) & keys;
    activeKeys = keys;
    audibleKeys |= keys;
    hasEnvelopes = useEnvelopes;
}

void YHarmonyVoices::ResetEnvelopes(const Keys& keys)
{
    for (int32_t key = 0; key < kKeys; ++key) {
        envelopes[key] = {};
        if (keys[key]) {
            envelopes[key].position = 0;
        }
    }
}

void YHarmonyVoices::BeginBlock()
{
    waitingKeys |= std::exchange(addedKeys, {});
    FindSoundingKeys({});
}

// Notes can be shorter than the way from one spectrum to the next.
void YHarmonyVoices::BeginSpectrum()
{
    FindSoundingKeys(waitingKeys);
    waitingKeys.reset();
}

void YHarmonyVoices::FindSoundingKeys(const Keys& others)
{
    soundingCount = 0;
    for (int32_t key = 0; key < kKeys; ++key) {
        if (IsSounding(key) || others[key]) {
            soundingKeys[soundingCount++] = key;
        }
    }
}

bool YHarmonyVoices::IsSounding(int32_t key) const
{
    return hasEnvelopes ? audibleKeys[key] && adsr.IsSounding(envelopes[key]) : activeKeys[key];
}

double YHarmonyVoices::ReadLevel(int32_t key, int32_t step)
{
    // A drawn release may end above silence.
    YADSR::Voice& envelope = envelopes[key];
    return adsr.IsSounding(envelope) ? adsr.GetNextValue(envelope, step) : 0;
}
