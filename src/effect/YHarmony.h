#pragma once

#include "core/text/YString.h"
#include "core/threads/YSharedFlags.h"
#include "core/threads/YSharedValue.h"
#include "effect/YHarmonyVoices.h"

struct YStoreContext;

// Which keys are on, and the chords that set them. The editor binds to the fields; any thread may read and
// write them.
//
// Keys are on by hand, when the user, the host or a state has set them, or while notes play them, or both.
// Chords, random harmonies and states know only what is by hand.
class YHarmony {
public:
    using Keys = YHarmonyVoices::Keys;

    static constexpr int32_t kFirstNote = 36; // the MIDI note of the first key

    static const char* const ChordTypeNames[10];
    static const char* const ChordSpreadNames[5];

    YHarmony() { Reset(); }

    bool IsOn(int32_t key) const { return keys[key] || playedKeys[key]; }
    Keys GetKeys() const; // all that are on

    // Notes of several channels may play one key. Under the effect's lock.
    void PlayKey(int32_t key, uint8_t channel, bool isDown);
    void EndNotes(int32_t key);

    void SetKeys(const Keys& newKeys);
    void Reset() { SetKeys(Keys().set(YHarmonyVoices::kUnshiftedKey)); } // no harmony

    // The chord that the settings below describe; 0 is C, 11 is B.
    void BuildChord(int32_t root);

    // The unshifted key and, by chance, a third or fourth and a fifth or seventh above it.
    void Randomize();

    void Store(const YStoreContext& context);

    static YString GetKeyName(int32_t key);

    YSharedValue<bool> keys[YHarmonyVoices::kKeys]; // by hand
    YSharedValue<bool> playedKeys[YHarmonyVoices::kKeys]; // by notes
    YSharedFlags keyFlags{0}; // YParameterDescriptor::Moved

    // Read when a chord is built
    YSharedValue<int32_t> chordType = 0;
    YSharedValue<int32_t> chordSpread = 0;
    YSharedValue<bool> enable9 = false;
    YSharedValue<bool> enable11 = false;
    YSharedValue<bool> enable13 = false;

private:
    uint32_t noteChannels[YHarmonyVoices::kKeys] = {}; // a bit for each channel that plays the key
};
