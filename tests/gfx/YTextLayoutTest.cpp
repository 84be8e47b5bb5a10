#include "gfx/YTextLayout.h"

#include "tests/TextPrinting.h"
#include "tests/gfx/BlockFont.h"

namespace {

constexpr int kLineHeight = 12;

// Where each line stands and where its visible letters start: "top: x x x".
std::string Describe(YTextLayout& layout)
{
    std::string lines;
    // The lines in these tests start at 0 or below it on the screen, so -1 makes the first visible
    // glyph begin a new entry.
    int32_t top = -1;
    for (YPlacedGlyph placed; layout.NextGlyph(placed);) {
        // Blanks have an empty mask; they show in the result as a gap between the numbers.
        if (placed.glyph->mask.GetWidth() == 0) {
            continue;
        }
        if (placed.corner.y != top) {
            top = placed.corner.y;
            lines += (lines.empty() ? "" : ", ") + std::to_string(top) + ":";
        }
        lines += " " + std::to_string(placed.corner.x);
    }
    return lines;
}

} // namespace

TEST(YTextLayout, PlacesLines)
{
    BlockFont blocks(kLineHeight);
    constexpr YRect kNarrow{0, 0, 69, 99}; // seven letters wide
    constexpr YTextFlags kPlain{};
    // The narrow box is 70 by 100. Centred, two lines start at (100 - 24) / 2 = 38 and four
    // letters at (70 - 40) / 2 = 15. Justified, "aa bb cc" leaves 20 of 100 pixels: its 8
    // characters get 2 each, and the other 4 go to the two blanks, so the first b stands at 38.
    // The last line is not spread.
    const struct {
        const char* text;
        YRect box;
        YTextFlags flags;
        std::string lines;
    } cases[] = {
        {"aaa bbb", kNarrow, kPlain, "0: 0 10 20 40 50 60"},
        {"aaaa bbb", kNarrow, kPlain, "0: 0 10 20 30, 12: 0 10 20"},
        {"aa\n\nb\n", kNarrow, kPlain, "0: 0 10, 24: 0"},
        {"a\x01"
         "b\tc",
            kNarrow, kPlain, "0: 0 10 30"},
        {"aaaaaaaaa", kNarrow, kPlain, "0: 0 10 20 30 40 50 60, 12: 0 10"},
        {"aaa", {5, 5, 10, 99}, kPlain, ""}, // not even one letter fits
        {"aaaa bbb", kNarrow, TextHCenter | TextVCenter, "38: 15 25 35 45, 50: 20 30 40"},
        {"aaaa bbb", kNarrow, TextRight | TextBottom, "76: 30 40 50 60, 88: 40 50 60"},
        {"a\nb\nc", {0, 5, 69, 28}, TextVCenter, "5: 0, 17: 0"}, // too high for its box
        {"aaaa bbb\nc", kNarrow, TextSingleLine | TextHCenter, "0: -5 5 15 25 45 55 65"},
        {"", kNarrow, TextBottom, ""},

        // A wrapped line spreads what is left over its characters, and the rest of that over its blanks.
        {"aaaaa bbbbb", kNarrow, TextJustify, "0: 0 14 28 42 56, 12: 0 10 20 30 40"},
        {"aa bb cc ddd", {0, 0, 99, 99}, TextJustify, "0: 0 12 38 50 76 88, 12: 0 10 20"},
    };
    for (const auto& test : cases) {
        YTextLayout layout(test.box, {test.text, blocks.font}, test.flags);
        EXPECT_EQ(Describe(layout), test.lines) << test.text << ", flags " << int{test.flags};
    }
}

TEST(YTextLayout, MeasuresTexts)
{
    BlockFont blocks(kLineHeight);
    const YTextSource source{"aa bbbb cc\ndd", blocks.font};
    const YTextLayout layout({0, 0, 69, 9}, source, {});
    // All lines count, although the box is lower than one of them.
    EXPECT_EQ(layout.GetLineCount(), 3);
    EXPECT_EQ(layout.GetTotalHeight(), 3 * kLineHeight);
    EXPECT_EQ(layout.GetWidestLine(), 70);

    // No word may be broken, so "bbbb" decides. As a single line, "aa bbbb cc" needs 100.
    EXPECT_EQ(ComputeTextMinimalWidth(source, {}), 40);
    EXPECT_EQ(ComputeTextMinimalWidth(source, TextSingleLine), 100);
    const struct {
        int32_t lines;
        int32_t width;
    } cases[] = {{1, 100}, {2, 100}, {3, 70}, {4, 40}};
    // The line feed forces two lines, so room for one still answers 100. Three lines allow "aa
    // bbbb" at 70, and four leave each word alone.
    for (const auto& test : cases) {
        EXPECT_EQ(ComputeTextWidthForHeight(source, test.lines * kLineHeight, {}), test.width) << test.lines;
    }
    EXPECT_EQ(ComputeTextMinimalWidth({"", blocks.font}, {}), 0);
}

TEST(YTextLayout, PutsAnEllipsisForWhatDoesNotFitIntoALine)
{
    BlockFont blocks(kLineHeight);
    const int32_t ellipsis = blocks.font.GetAdvance(u'\u2026');
    const auto shorten = [&](const char* text, int32_t width) {
        return ShortenLine({text, blocks.font}, width);
    };
    EXPECT_EQ(shorten("aaa bbb", 70), "aaa bbb");
    // "aaa b" takes 50 and just fits with the ellipsis. One pixel less drops the b, and the blank
    // before the ellipsis goes too.
    EXPECT_EQ(shorten("aaa bbb", 50 + ellipsis), YString(u"aaa b\u2026"));
    EXPECT_EQ(shorten("aaa bbb", 49 + ellipsis), YString(u"aaa\u2026"));
    EXPECT_EQ(shorten("aaa\nbbbb", 30), "aaa");
    EXPECT_EQ(shorten("aaa", 9), "aaa");

    const YString emoji(u"a\U0001F3B5\U0001F3B5 bbbb");
    for (int32_t width = 0; width < 100; ++width) {
        const YString shortened = ShortenLine({emoji, blocks.font}, width);
        for (int32_t i = 0; i < shortened.GetLength(); ++i) {
            // The top six bits tell the first half of a surrogate pair, which must be followed by
            // its second half.
            if ((shortened[i] & 0xFC00) == 0xD800) {
                ASSERT_LT(i + 1, shortened.GetLength()) << width;
                EXPECT_EQ(shortened[i + 1] & 0xFC00, 0xDC00) << "half a character at width " << width;
            }
        }
    }
}
