/*
 * Checks comparisons that look past accents, and the scoring of names by the words they share.
 * CompareNoCase ignores case and accents, CompareFolded accents alone, and both go unit by unit
 * over what FoldLetter yields. WordMatchScore rates two names, and NormalizeWords brings a list of
 * words into a plain form.
 */
#include "core/text/TextComparison.h"
#include "core/text/YStringList.h"
#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

namespace {

int SignOf(int value) { return (value > 0) - (value < 0); }

} // namespace

TEST(TextComparison, IgnoresCaseAndAccentsInAllForms)
{
    struct {
        const char16_t *a, *b;
        int noCase, folded; // the signs of the answers
    } const cases[] = {
        {u"R\u00E9sum\u00E9", u"resume", 0, -1},
        {u"\u00C9", u"e", 0, -1},
        {u"\u00E9", u"e", 0, 0},
        {u"abc", u"abcd", -1, -1},
        {u"b", u"A", 1, 1},
        {u"Item10", u"Item2", -1, -1},
        {u"\u0419", u"\u0418", 0, 0},
        {u"\u00DF", u"s", 1, 1},
        {u"", u"", 0, 0},
    };
    for (const auto& row : cases) {
        const YString a(row.a), b(row.b);
        EXPECT_EQ(SignOf(CompareNoCase(a, b)), row.noCase) << ToStd(a) << " " << ToStd(b);
        // Swapping the operands must turn the sign, which sorting relies on.
        EXPECT_EQ(SignOf(CompareNoCase(b, a)), -row.noCase) << ToStd(a) << " " << ToStd(b);
        EXPECT_EQ(SignOf(CompareFolded(a, b)), row.folded) << ToStd(a) << " " << ToStd(b);
    }

    // One text is made from chars and the other from 16-bit units; the comparisons below mix both
    // kinds in either order.
    const YString literal = "aBc", own(u"AbC");
    EXPECT_EQ(CompareNoCase(literal, "AbC"), 0);
    EXPECT_EQ(CompareNoCase(literal, own), 0);
    EXPECT_EQ(CompareNoCase(own, literal), 0);
    EXPECT_EQ(CompareFolded(literal, own), 'a' - 'A');
    // The char 0xE9 widens with its sign to 0xFFE9, which is not the unit of an accented e and so
    // is not folded.
    EXPECT_EQ(CompareNoCase("\xE9", "e"), 0xFFE9 - 'e') << "8-bit letters have no accents to lose";
}

TEST(TextComparison, ComparesParts)
{
    EXPECT_EQ(CompareNoCase("song.WAV", 4, ".wav", 0), 0);
    // The fifth argument limits the length: five units agree, the sixth compares 1 with 2.
    EXPECT_EQ(CompareNoCase("Band 1", 0, "band 2", 0, 5), 0);
    EXPECT_LT(CompareNoCase("Band 1", 0, "band 2", 0, 6), 0);
    EXPECT_EQ(CompareNoCase("ab", 7, "", 0), 0) << "nothing stands behind the end";
}

TEST(TextComparison, FoldsLettersToTheirBase)
{
    // Letters may lose several marks at once, as 0x1D5 does. Units without a single base letter,
    // such as 0xC6 or the syllable 0xAC00, stay as they are.
    const char16_t cases[][2] = {{0xC0, 'A'}, {0xFF, 'y'}, {0x1D5, 'U'}, {0x1F00, 0x3B1}, {0x958, 0x915},
        {0x30AC, 0x30AB}, {0x2260, '='}, {0x226E, '<'}, {0xFB4E, 0x5E4}, {0xC6, 0xC6}, {0x141, 0x141},
        {0x344, 0x344}, {0xAC00, 0xAC00}, {0xFFE9, 0xFFE9}, {'a', 'a'}};
    for (const auto& row : cases) {
        EXPECT_EQ(FoldLetter(row[0]), row[1]) << std::hex << int{row[0]};
    }
}

TEST(TextComparison, ScoresTheWordsOfNames)
{
    // The largest int, so that no sum of shared words can outrank a full match. A name without
    // words, such as "(-)", gets it as well.
    constexpr int kFullMatch = 2147483647;
    struct {
        const char *a, *b;
        int score;
    } const cases[] = {
        {"Band 1 Gain", "Band 1 Gain Smooth", kFullMatch},
        {"Input Gain", "Output Gain", 1},
        {"Low Pass Cutoff", "Low Pass Slope Mode", 5}, // 2 x 2 for the run, 1 for its second word alone
        {"Gain", "gain Pan", 1},
        {"(-)", "Gain", kFullMatch},
        {"Gain", "Pan Width", 0},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(WordMatchScore(row.a, row.b), row.score) << row.a << " / " << row.b;
    }

    YStringList words;
    // Punctuation goes, and "-" vanishes with it. Numbers join the word before them, so Band, 3
    // and 4 become one entry, while the leading 1 has none to join.
    YString("1,x,(2),Band,-,3,4,Gain\t!").Split(u',', words);
    NormalizeWords(words);
    EXPECT_EQ(words.Join("|"), "1|x 2|Band 3 4|Gain");
}
