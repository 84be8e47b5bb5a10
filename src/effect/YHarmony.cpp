/*
 * Decides which keys are on, from chord settings, chance, notes or a stored state. BuildChord and
 * Randomize gather a whole set before SetKeys writes it flag by flag, while PlayKey and EndNotes
 * keep the state of the notes apart from it. GetKeys joins the two, and Store writes or reads the
 * flags as a text with one digit per key.
 */
#include "effect/YHarmony.h"

#include "core/RandomDraws.h"
#include "core/text/NumberText.h"
#include "io/xml/YStoreContext.h"
#include "plugin/parameters/YMoveMarks.h"

static constexpr int32_t kKeys = YHarmonyVoices::kKeys;

const char* const YHarmony::ChordTypeNames[10] = {
    "major", "7", "maj7", "minor", "mi7", "sus4", "7sus4", "dim", "6", "mi6"};
const char* const YHarmony::ChordSpreadNames[5] = {
    "1 octave", "2 octaves", "2 octaves full", "3 octaves", "3 octaves full"};

// Semitones above the root, for each type of chord
static constexpr int32_t kChordTypes[10][4] = {{0, 4, 7, 7}, {0, 4, 7, 10}, {0, 4, 7, 11}, {0, 3, 7, 7},
    {0, 3, 7, 10}, {0, 5, 7, 7}, {0, 5, 7, 10}, {0, 3, 6, 9}, {0, 4, 7, 9}, {0, 3, 7, 9}};

// A note of the chord, moved by so many semitones
struct SpreadNote {
    // `index` goes up to 3 for every type of chord. Types with three different notes list their
    // fifth twice, which sets the same key again.
    int32_t index, shift;
};

static constexpr struct {
    int32_t count;
    SpreadNote notes[10];
} kChordSpreads[5] = {
    {4, {{0, 0}, {1, 0}, {2, 0}, {3, 0}}},
    {4, {{0, 0}, {1, -12}, {2, 0}, {3, 0}}},
    {6, {{0, 0}, {1, 0}, {2, 0}, {3, 0}, {0, 12}, {2, -12}}},
    {5, {{0, 0}, {1, -12}, {2, 12}, {3, 0}, {1, 12}}},
    {10, {{0, 0}, {1, 0}, {2, 0}, {3, 0}, {0, 12}, {0, -12}, {2, -12}, {1, -12}, {3, 12}, {1, 24}}},
};

YHarmony::Keys YHarmony::GetKeys() const
{
    Keys result;
    for (int32_t key = 0; key < kKeys; ++key) {
        result[key] = IsOn(key);
    }
    return result;
}

void YHarmony::SetKeys(const Keys& newKeys)
{
    for (int32_t key = 0; key < kKeys; ++key) {
        keys[key] = newKeys[key];
    }
}

void YHarmony::BuildChord(int32_t root)
{
    Keys chord;
    const auto add = [&](int32_t interval) {
        // Wide chords can leave the keyboard: root 11 with a major third two octaves up gives 24 +
        // 11 + 28 = 63, and that note is dropped.
        const int32_t key = YHarmonyVoices::kUnshiftedKey + root + interval;
        if (key >= 0 && key < kKeys) {
            chord.set(key);
        }
    };
    // Read once, so that the count, the notes and the choice of ninths belong to the same spread
    // even if another thread changes it meanwhile.
    const int32_t spread = chordSpread;
    for (int32_t i = 0; i < kChordSpreads[spread].count; ++i) {
        const SpreadNote& note = kChordSpreads[spread].notes[i];
        add(kChordTypes[chordType][note.index] + note.shift);
    }
    if (enable9) {
        // The ninth lies 14 semitones up. The spreads over three octaves add it an octave lower,
        // at 2, or higher, at 26.
        add(14);
        if (spread == 3) {
            add(2);
        } else if (spread == 4) {
            add(26);
        }
    }
    if (enable11) {
        add(17);
    }
    if (enable13) {
        add(21);
    }
    SetKeys(chord);
}

void YHarmony::Randomize()
{
    constexpr int32_t kRoot = YHarmonyVoices::kUnshiftedKey;
    Keys harmony;
    harmony.set(kRoot);
    if (DrawCoin()) {
        // 3, 4 or 5 semitones. No range check is needed here, as the highest key drawn below is 24
        // + 10 = 34.
        harmony.set(kRoot + 3 + DrawBelow(3));
    }
    if (DrawCoin()) {
        harmony.set(kRoot + (DrawCoin() ? 7 : 10));
    }
    SetKeys(harmony);
}

void YHarmony::PlayKey(int32_t key, uint8_t channel, bool isDown)
{
    // The mask keeps the shift within the 32 bits. If channels 1 and 2 hold a key, its bits are 6;
    // when channel 1 lets go, 4 is left and the key stays on.
    const uint32_t channelBit = 1u << (channel & 31);
    uint32_t& channels = noteChannels[key];
    channels = isDown ? channels | channelBit : channels & ~channelBit;
    playedKeys[key] = channels != 0;
}

void YHarmony::EndNotes(int32_t key)
{
    // Forgets all channels at once, whereas PlayKey releases one. The flag set by hand stays.
    noteChannels[key] = 0;
    playedKeys[key] = false;
}

void YHarmony::Store(const YStoreContext& context)
{
    YXMLItem& item = *context.item;
    const auto storeChoice = [&](const YString& name, YSharedValue<int32_t>& value, size_t count) {
        if (context.IsStoring()) {
            item.SetIntAttribute(name, value);
        } else {
            const int64_t number = StringToInteger(item.GetAttribute(name));
            // Limited while it still has 64 bits, because a large number could wrap when narrowed.
            // The result is always a valid index into the chord tables.
            value = static_cast<int32_t>(std::clamp<int64_t>(number, 0, static_cast<int64_t>(count) - 1));
        }
    };
    const auto storeSwitch = [&](const YString& name, YSharedValue<bool>& value) {
        if (context.IsStoring()) {
            item.SetIntAttribute(name, value);
        } else {
            value = StringToInteger(item.GetAttribute(name)) != 0;
        }
    };

    if (!context.IsStoring()) {
        // A text that is missing or has another length leaves the keys as they are.
        if (const YString text = item.GetAttribute("Harmony"); text.GetLength() == kKeys) {
            for (int32_t key = 0; key < kKeys; ++key) {
                keys[key] = text[key] == u'1';
            }
        }
    } else if (!YMoveMarks::TakePlace(keyFlags, context, "Harmony")) {
        YString text;
        for (const bool isOn : keys) {
            text.Append(isOn ? u'1' : u'0');
        }
        item.SetAttribute("Harmony", text);
    }
    storeChoice("ChordType", chordType, std::size(kChordTypes));
    storeChoice("ChordSpread", chordSpread, std::size(kChordSpreads));
    storeSwitch("Enable9", enable9);
    storeSwitch("Enable11", enable11);
    storeSwitch("Enable13", enable13);
}

YString YHarmony::GetKeyName(int32_t key)
{
    static const char* const kNotes[12] = {"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"};
    // Key 0 is in octave -2, so the unshifted key 24 is the C of octave 0.
    const YString octave = IntegerToString(key / 12 - 2);
    return "Octave " + octave + " - " + kNotes[key % 12] + " " + octave;
}
