/*
 * Checks the conversions between numbers and text in both directions. Integers are compared with
 * fixed texts, real numbers with what printf writes for the same value. Reading takes the longest
 * usable beginning of a text and does not throw on the rest, whereas HexDigitValue throws on a
 * unit that is no digit.
 */
#include "core/text/NumberText.h"
#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

#include <limits>

TEST(NumberText, WritesIntegers)
{
    EXPECT_EQ(IntegerToString(0), "0");
    EXPECT_EQ(IntegerToString(-5), "-5");
    EXPECT_EQ(IntegerToString(255, 16, 4, u'0'), "00FF");
    EXPECT_EQ(IntegerToString(-42, 10, 5, u'0'), "-00042") << "the sign is not part of the width";
    EXPECT_EQ(IntegerToString(-42, 10, 5, u' '), "-   42");
    EXPECT_EQ(IntegerToString(std::numeric_limits<int64_t>::min()), "-9223372036854775808");
    // The smallest value has the magnitude 2^63, a one and 63 zeros, so 64 digits and the sign.
    EXPECT_EQ(IntegerToString(std::numeric_limits<int64_t>::min(), 2).GetLength(), 65);
    EXPECT_EQ(IntegerToString(-1, 10, 99, u'0').GetLength(), 63) << "widths end at 62";
    EXPECT_EQ(UIntegerToString(std::numeric_limits<uint64_t>::max()), "18446744073709551615");
    EXPECT_EQ(PointerToHex(0xABCDEF), "0000000000ABCDEF");
}

TEST(NumberText, WritesRealNumbersLikePrintf)
{
    for (const double value :
        {0.0, 1.5, -0.125, 3.14159265358979, 1e-7, 123456789012345.0, 1e300, -2.5e-300}) {
        // Counts up to 9 mean decimals, as in "%.*f"; from 10 on they mean significant digits, as
        // in "%.*g".
        for (const int decimals : {0, 1, 4, 9}) {
            EXPECT_EQ(DoubleToString(value, decimals), YString::FromPrintf("%.*f", decimals, value));
        }
        for (const int digits : {10, 12, 99}) {
            EXPECT_EQ(DoubleToString(value, digits), YString::FromPrintf("%.*g", digits, value));
        }
    }
}

TEST(NumberText, ReadsIntegers)
{
    struct {
        const char* text;
        int radix;
        int64_t value;
        int used;
    } const cases[] = {
        {"-12x", 10, -12, 3}, {"1F", 16, 31, 2}, {"1f", 10, 1, 1}, {"102", 2, 2, 2}, {" 1", 10, 0, 0},
        {"", 10, 0, 0}, {"-9223372036854775808", 10, std::numeric_limits<int64_t>::min(), 20},
        {"99999999999999999999999", 10, 200376420520689663, 23}, // wraps
    };
    for (const auto& row : cases) {
        // No row expects -1, so a count that is not written gets noticed, even where nothing is
        // read.
        int used = -1;
        EXPECT_EQ(StringToInteger(row.text, row.radix, &used), row.value) << row.text;
        EXPECT_EQ(used, row.used) << row.text;
    }
}

TEST(NumberText, ReadsRealNumbers)
{
    constexpr double kLargest = std::numeric_limits<double>::max();
    // These two are 1e-401 and 1e390. Both lie outside the range of a double, which ends near
    // 1.8e308, and give zero and the largest value instead of infinity.
    const std::string tiny = "0." + std::string(400, '0') + "1";
    const std::string huge = "1" + std::string(400, '0') + "e-10";
    const std::pair<const char*, double> cases[] = {
        {" \t-1.5e2 dB", -150.0},
        {"+.5", 0.5},
        {"3.", 3.0},
        {"1,5", 1.0},
        {"1e", 1.0},
        {"0.1", 0.1},
        {"", 0.0},
        {"-", 0.0},
        {"+-1", 0.0},
        {"nan", 0.0},
        {"-inf", 0.0},
        {"0x10", 0.0},
        {"1e999", kLargest},
        {"-1e999", -kLargest},
        {huge.c_str(), kLargest},
        {"1e-999", 0.0},
        {tiny.c_str(), 0.0},
        {"1e-99999999999999999999", 0.0},
    };
    for (const auto& [text, value] : cases) {
        EXPECT_EQ(StringToDouble(text), value) << text;
        EXPECT_EQ(StringToDouble(YString::CopyFromChars(text)), value) << text;
    }
    // 17 significant digits are enough to restore a double exactly.
    EXPECT_EQ(StringToDouble(DoubleToString(0.1 + 0.2, 17)), 0.1 + 0.2);
}

TEST(NumberText, RefusesUnitsThatAreNoDigits)
{
    EXPECT_EQ(HexDigitValue(u'9'), 9);
    EXPECT_EQ(HexDigitValue(u'a'), 10);
    EXPECT_EQ(HexDigitValue(u'F'), 15);
    for (const char16_t unit : {u'g', u'/', u':', u'\u0131'}) {
        EXPECT_EQ(MessageOf([&] { HexDigitValue(unit); }), "Invalid character to be converted to a number.");
    }
}
