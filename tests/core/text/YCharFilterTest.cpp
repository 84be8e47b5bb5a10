/*
 * Tries each character filter on all 16-bit units and compares the admitted ones with an exact
 * list, so one unit too many fails as surely as one missing.
 */
#include "core/text/YCharFilter.h"

#include <gtest/gtest.h>

#include <string>

TEST(YCharFilter, AdmitsExactlyItsCharacters)
{
    const std::string digits = "0123456789";
    const std::string capitals = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    const std::string letters = capitals + "abcdefghijklmnopqrstuvwxyz";
    struct {
        const YCharFilter::Interface& filter;
        std::string admitted;
        // The classes are bits: 1 for letters, 2 for digits, 4 where a dot is admitted, 8 for
        // hexadecimal. Floats thus have 2 + 4 = 6. The minus sign has no bit, so integers have
        // just 2.
        int classes;
    } const cases[] = {
        {YCharFilter::LettersFilter, letters, 1},
        {YCharFilter::AlphaFilter, " -." + digits + letters, 7},
        {YCharFilter::AlphaStrictFilter, digits + letters, 3},
        {YCharFilter::IntegerHexaFilter, digits + "ABCDEFabcdef", 10},
        {YCharFilter::IntegerFilter, "-" + digits, 2},
        {YCharFilter::FloatFilter, "-." + digits, 6},
    };
    for (const auto& row : cases) {
        std::string admitted;
        // The counter is an int, since a char16_t would wrap to 0 after 0xFFFF and the loop would
        // not end.
        for (int unit = 0; unit <= 0xFFFF; ++unit) {
            if (row.filter.IsAllowed(static_cast<char16_t>(unit))) {
                // Units are collected in code order, which the expected texts must follow. Others
                // than ASCII become '?', which no row expects.
                admitted += unit < 0x80 ? static_cast<char>(unit) : '?';
            }
        }
        EXPECT_EQ(admitted, row.admitted);
        EXPECT_EQ(row.filter.GetCharacterClasses(), row.classes);
    }
    EXPECT_TRUE(YCharFilter::AllFilter.IsAllowed(0) && YCharFilter::AllFilter.IsAllowed(0xFFFF));
    EXPECT_EQ(YCharFilter::AllFilter.GetCharacterClasses(), 23);
}
