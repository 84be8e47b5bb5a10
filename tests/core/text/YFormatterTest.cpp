#include "core/text/YFormatter.h"
#include "core/text/YTextScanner.h"
#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

TEST(YFormatter, FillsPlaceholders)
{
    EXPECT_EQ(FormatText("100{{%}}"), "100{%}");
    EXPECT_EQ(FormatText("a}b}"), "ab");
    EXPECT_EQ(FormatText("{0 2}:{1;02}", 7, 5), " 7:05");
    EXPECT_EQ(FormatText("{0 2}:{1;02}", -7, 5), "- 7:05");
    EXPECT_EQ(FormatText("{0x}|{1 4x}|{2x;02}", 255, 255u, uint8_t{10}), "FF|  FF|0A");
    EXPECT_EQ(FormatText("{0+}{1+}{2+}{3+.1}{4+.1}", 5, 0, -5, 1.5, 0.0), "+50-5+1.50.0");
    EXPECT_EQ(FormatText("{0} {1.2} {2.12} {3+.0}", 1.5, 1.5, 3.14159265358979, 2.0),
        "1.5000 1.50 3.14159265359 +2");
    EXPECT_EQ(FormatText("{}{1}", "a", static_cast<const char*>(nullptr)), "a");
    EXPECT_EQ(FormatText("{0 99}", 1).GetLength(), 62);
    EXPECT_EQ(PointToText(-3, 20), "-3,20");
    EXPECT_EQ(MessageOf([] { FormatText("{0"); }), "Formatting string ends in an argument specification.");
    EXPECT_EQ(MessageOf([] { FormatText("a {"); }), "Formatting string ends in an argument specification.");
}

TEST(YFormatter, TakesArgumentsInTheOrderOfTheirNumbers)
{
    EXPECT_EQ(FormatText("{1} of {0}", 3, 5), "5 of 3");
    EXPECT_EQ(FormatText("{0}{1}{2}", "a", "b", "c"), "abc");
    EXPECT_EQ(FormatText("{2}{0}{1}-", "a", "b", "c"), "cab-");
    EXPECT_EQ(FormatText("{0}-{0}", "a"), "-a") << "the later place wins";
    EXPECT_EQ(FormatText("{0}{1}-{1}{2}", "a", "b", "c"), "a-bc");
    EXPECT_EQ(FormatText("{1 02}", 5), " 5") << "numbers without placeholder are passed over";
    EXPECT_EQ(FormatText("{0}", "a", "b"), "a");
    EXPECT_EQ(FormatText("{0}{32}{-1}!", "a", "b"), "a!");

    YString pattern;
    for (int i = 0; i < 100; ++i) {
        pattern.Append("0123456789");
    }
    EXPECT_EQ(FormatText(pattern + "{0}", "!"), pattern + "!") << "longer than the block of literal text";
}

TEST(YTextScanner, ReadsFieldsBack)
{
    struct {
        const char *pattern, *text;
        int fieldCount, first, second; // targets start at -1
    } const cases[] = {
        {"{0}:{1}", "12:34", 2, 12, 34},
        {"{0}:{1}", "12-34", 1, 12, -1},
        {"{0} {1}", "7  \t 8", 2, 7, 8},
        {"{1},{0}", "1,2", 2, 2, 1},
        {"{0x}{{{1}}}", "-fF{5}", 2, -255, 5},
        {"a{0}b{1}", "A1b2", 0, -1, -1},
        {"{0}:{1}", "", 0, -1, -1},
        {"{0}:{1}", ":5", 2, 0, -1},
    };
    for (const auto& row : cases) {
        YTextScanner scanner = ScanFormattedText(row.pattern, row.text);
        EXPECT_EQ(scanner.GetFieldCount(), row.fieldCount) << row.text;
        int first = -1, second = -1;
        scanner.ReadArgument(first);
        scanner.ReadArgument(second);
        EXPECT_EQ(first, row.first) << row.text;
        EXPECT_EQ(second, row.second) << row.text;
    }

    int64_t wide = -1;
    float real = -1;
    YTextScanner scanner = ScanFormattedText("{0}/{1} Hz", "/440.5 Hz");
    scanner.ReadArgument(wide);
    scanner.ReadArgument(real);
    EXPECT_EQ(wide, 0);
    EXPECT_EQ(real, 440.5f) << "an empty field does not end the reading of wide integers";
    EXPECT_EQ(MessageOf([] { ScanFormattedText("{0", "1"); }),
        "Formatting string ends in an argument specification.");
}
