#pragma once

#include "dsp/envelopes/YADSR.h"

#include <array>
#include <bitset>
#include <span>

// The voices of a harmony, one for each of its keys: how high, how late and how loud they sound. The engines
// play them. Everything here belongs under the owner's lock.
class YHarmonyVoices {
public:
    static constexpr int32_t kKeys = 60;
    static constexpr int32_t kUnshiftedKey = 24;
    static constexpr int32_t kChannels = 8;

    using Keys = std::bitset<kKeys>;
    using Envelopes = std::array<YADSR::Voice, kKeys>;

    struct Tuning {
        double pitch = 0; // of the unshifted key, in semitones
        double width = 0; // from the first to the last channel, in semitones
        int32_t strumming = 0; // from one voice to the next, in samples
    };

    YADSR adsr;
    Envelopes envelopes;
    Keys waitingKeys; // for their first spectrum, even if they are off again

    // ---- For the owner

    // With envelopes, keys that go off sound on until their release ends.
    void Update(const Keys& keys, const Tuning& tuning, int32_t channelCount, bool useEnvelopes);
    void ResetEnvelopes(const Keys& keys); // to the start of the note, or to its end
    void ForgetReleasedKeys() { audibleKeys.reset(); }
    void ForgetWaitingKeys() { waitingKeys.reset(); }

    // ---- For the engines

    void BeginBlock(); // finds the keys that sound in it
    void BeginSpectrum(); // the same, with those that came and went since the last one
    std::span<const int32_t> GetSoundingKeys() const { return {soundingKeys, soundingCount}; }

    bool IsSounding(int32_t key) const;
    bool HasEnvelopes() const { return hasEnvelopes; }
    double ReadLevel(int32_t key, int32_t step); // the level now; then moves on by `step` samples
    double GetRatio(int32_t key, int32_t channel) const { return ratios[key][channel]; }
    int32_t GetPlace(int32_t key) const { return places[key]; } // among the keys that are on, from the lowest
    int32_t GetDelay(int32_t key) const { return delays[key]; } // in samples
    int32_t GetLongestDelay() const { return longestDelay; }
    bool AreStrummed() const { return strumming > 0; }
    double GetLowestRatio() const { return lowestRatio; }

private:
    void FindSoundingKeys(const Keys& others);

    double ratios[kKeys][kChannels] = {};
    int32_t places[kKeys] = {};
    int32_t delays[kKeys] = {};
    int32_t longestDelay = 0;
    int32_t strumming = 0;
    double lowestRatio = 1;
    Keys activeKeys;
    Keys audibleKeys; // with the released ones
    Keys addedKeys; // since the last block
    bool hasEnvelopes = false;
    int32_t soundingKeys[kKeys];
    size_t soundingCount = 0;
};
