/*
 * Checks the conversion between colors and hexadecimal text in the order red, green, blue, alpha.
 * Six digits mean an opaque color, and writing gives eight capitals.
 */
#include "core/text/ColorText.h"

#include "tests/TextPrinting.h"

TEST(ColorText, ReadsAndWritesHexadecimalDigits)
{
    const struct {
        const char* text;
        YColor color;
        const char* written;
    } cases[] = {
        {"FF204080", {.blue = 0x40, .green = 0x20, .red = 0xFF, .alpha = 0x80}, "FF204080"},
        {"00ff0a", {.blue = 0x0A, .green = 0xFF, .red = 0, .alpha = 0xFF}, "00FF0AFF"},
        {"", {.alpha = 0xFF}, "000000FF"},
        {"-0000001", {.blue = 0xFF, .green = 0xFF, .red = 0xFF, .alpha = 0xFF}, "FFFFFFFF"},
    };
    for (const auto& [text, color, written] : cases) {
        EXPECT_EQ(ColorFromHexText(text), color) << text;
        EXPECT_EQ(ToStd(ColorToHexText(color)), written);
    }
}
