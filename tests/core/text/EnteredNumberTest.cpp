/*
 * Checks how typed text is split into a number and a unit, and which texts are refused for want of
 * a number.
 */
#include "core/text/EnteredNumber.h"
#include "tests/TextPrinting.h"

TEST(EnteredNumber, IsReadAsPeopleTypeIt)
{
    // A lone comma before three digits groups thousands in "10,000", but is decimal after a zero,
    // after nothing or after four digits. With both separators present, the last one is decimal.
    const struct {
        const char* text;
        double value;
        const char* unit;
    } cases[] = {
        {" +12.6 kHz ", 12.6, "kHz"},
        {"-.5dB", -0.5, "dB"},
        {"5.", 5, ""},
        {"1e3 Hz", 1000, "Hz"},
        {"2E-1", 0.2, ""},
        {"5 e", 5, "e"},
        {"1,5 s", 1.5, "s"},
        {"0,050", 0.05, ""},
        {",500", 0.5, ""},
        {"10,000", 10000, ""},
        {"1000,500", 1000.5, ""},
        {"1,234.5", 1234.5, ""},
        {"1.234,5", 1234.5, ""},
        {"1,234,567", 1234567, ""},
    };
    for (const auto& c : cases) {
        const std::optional<YEnteredNumber> number = ReadEnteredNumber(c.text);
        ASSERT_TRUE(number) << c.text;
        EXPECT_EQ(number->value, c.value) << c.text;
        EXPECT_EQ(number->unit, c.unit) << c.text;
    }
    EXPECT_EQ(ReadEnteredNumber(YString(u"\u22126"))->value, -6) << "a typeset minus";
    for (const char* text : {"", "-", ".", "+,", "- 5", "e5", "center"}) {
        EXPECT_FALSE(ReadEnteredNumber(text)) << text;
    }
}
