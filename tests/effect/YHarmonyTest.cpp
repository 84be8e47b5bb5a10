/*
 * Checks the harmony's set of keys without any sound: how chords and random harmonies fill it, how
 * keys are named and what loading makes of bad settings. Each test sets up a harmony, lets it work
 * and looks at the keys or fields it ends with.
 */
#include "effect/YHarmony.h"
#include "io/xml/YStoreContext.h"
#include "tests/TextPrinting.h"

#include <vector>

namespace {

// Lists the keys in ascending order, so the expected lists have to be sorted too.
std::vector<int32_t> ListKeys(const YHarmony& harmony)
{
    std::vector<int32_t> keys;
    for (int32_t key = 0; key < YHarmonyVoices::kKeys; ++key) {
        if (harmony.keys[key]) {
            keys.push_back(key);
        }
    }
    return keys;
}

TEST(YHarmony, BuildsChords)
{
    // The root counts from key 24, and the 9, 11 and 13 lie 14, 17 and 21 semitones above it: root
    // 2 puts them at 40, 43 and 47.
    const struct {
        int32_t type, spread, root;
        bool enable9, enable11, enable13;
        std::vector<int32_t> keys;
    } cases[] = {
        {0, 0, 0, false, false, false, {24, 28, 31}},
        {0, 0, 0, true, false, false, {24, 28, 31, 38}},
        {1, 1, 2, false, true, true, {18, 26, 33, 36, 43, 47}},
        {7, 2, 0, false, false, false, {18, 24, 27, 30, 33, 36}},
        {5, 3, 0, true, false, false, {17, 24, 26, 31, 38, 41, 43}},
        {2, 4, 11, true, false, false, {23, 27, 30, 35, 39, 42, 46, 47, 49, 58}},
        {0, 4, 0, true, false, false, {12, 16, 19, 24, 28, 31, 36, 38, 43, 50, 52}},
    };
    for (const auto& chord : cases) {
        YHarmony harmony;
        harmony.chordType = chord.type;
        harmony.chordSpread = chord.spread;
        harmony.enable9 = chord.enable9;
        harmony.enable11 = chord.enable11;
        harmony.enable13 = chord.enable13;
        harmony.BuildChord(chord.root);
        EXPECT_EQ(ListKeys(harmony), chord.keys)
            << YHarmony::ChordTypeNames[chord.type] << ", " << YHarmony::ChordSpreadNames[chord.spread];
    }
}

TEST(YHarmony, DrawsHarmoniesThatFitTheUnshiftedKey)
{
    bool hasThird = false, hasFifth = false;
    for (int32_t i = 0; i < 100; ++i) {
        YHarmony harmony;
        harmony.Randomize();
        const YHarmony::Keys keys = harmony.GetKeys();
        EXPECT_TRUE(keys[24]);
        const auto thirds = keys[27] + keys[28] + keys[29], fifths = keys[31] + keys[34];
        EXPECT_LE(thirds, 1);
        EXPECT_LE(fifths, 1);
        // Rules out keys beyond the unshifted one and those counted here.
        EXPECT_EQ(keys.count(), 1u + thirds + fifths);
        hasThird |= thirds == 1;
        hasFifth |= fifths == 1;
    }
    // Either kind may be missing from one draw, but both have to turn up within the 100.
    EXPECT_TRUE(hasThird && hasFifth);
}

TEST(YHarmony, NamesItsKeys)
{
    // Key / 12 - 2 is the octave and key % 12 the note: 25 gives octave 0 and C#.
    EXPECT_EQ(YHarmony::GetKeyName(0), "Octave -2 - C -2");
    EXPECT_EQ(YHarmony::GetKeyName(25), "Octave 0 - C# 0");
    EXPECT_EQ(YHarmony::GetKeyName(59), "Octave 2 - B 2");
}

TEST(YHarmony, LoadsWhatMakesSense)
{
    YHarmony harmony;
    harmony.enable9 = true;
    YXMLItem item("Settings");
    // Key text that is too short falls back to key 24, numbers are clamped to their range, a
    // missing switch turns off even if it was on, and a nonzero one counts as on.
    item.SetAttribute("Harmony", "11111");
    item.SetAttribute("ChordType", "99");
    item.SetAttribute("ChordSpread", "-3");
    item.SetAttribute("Enable13", "7");
    harmony.Store({YStoreMode::Load, item});
    EXPECT_EQ(ListKeys(harmony), std::vector<int32_t>{24}) << "the text is too short";
    EXPECT_EQ(harmony.chordType, 9);
    EXPECT_EQ(harmony.chordSpread, 0);
    EXPECT_FALSE(harmony.enable9);
    EXPECT_TRUE(harmony.enable13);
}

} // namespace
