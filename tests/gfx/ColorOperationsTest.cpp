/*
 * Pins the arithmetic of every colour operation for single pixels, along with the conversion
 * between colours and hue, saturation and value. Blend picks the operation at run time and gives
 * back the changed target, which the tables compare with exact numbers. Colours are written as
 * blue, green, red, alpha. Many results are one below the exact value, since a mix loses one in
 * rounding, and the tables hold on to that.
 */
#include "gfx/ColorOperations.h"

#include "tests/gfx/Pictures.h"

#include <vector>

namespace {

constexpr YColor kWhite{255, 255, 255, 255};
constexpr YColor kBlack{0, 0, 0, 255};

// The target is a copy, so the caller's colour stays as it is. WithColorOp turns the run-time
// value into the template argument that BlendPixel needs.
YColor Blend(YColorOp op, YColor target, YColor color, uint8_t coverage = 255)
{
    WithColorOp(op, [&]<YColorOp Op>() { BlendPixel<Op>(target, color, coverage); });
    return target;
}

} // namespace

TEST(ColorOperations, EachFollowsItsRule)
{
    // The value 17 lies past the last operation and leaves the target alone, like None. Most
    // operations keep the target's alpha of 7; Copy takes the colour's, and Overlay adds both up
    // to 255. Add stops at 255, while AddAndOverflow wraps: 200 + 100 - 256 is 44. Difference
    // gives what the colour has more than the target, so red 255 against 0 becomes 0. In the first
    // Darken case the 155 is 100 short of 255: red drops from 200 to 100, and the other channels
    // halve with it.
    const struct {
        YColorOp op;
        YColor target, color, expected;
    } kCases[] = {
        {YColorOp::None, {1, 2, 3, 4}, kWhite, {1, 2, 3, 4}},
        {static_cast<YColorOp>(17), {1, 2, 3, 4}, kWhite, {1, 2, 3, 4}},
        {YColorOp::Alphablend, {100, 0, 255, 7}, {200, 50, 0, 128}, {149, 25, 126, 7}},
        {YColorOp::Alphablend, kBlack, kWhite, {254, 254, 254, 255}},
        {YColorOp::Modulate, {100, 0, 255, 7}, {200, 50, 0, 255}, {77, 0, 0, 7}},
        {YColorOp::Copy, {1, 2, 3, 4}, {200, 50, 0, 128}, {200, 50, 0, 128}},
        {YColorOp::Overlay, {1, 2, 3, 0}, {200, 50, 0, 128}, {200, 50, 0, 128}},
        {YColorOp::Overlay, {100, 0, 255, 200}, {200, 50, 0, 100}, {138, 19, 154, 255}},
        {YColorOp::Color, {0, 0, 200, 7}, {255, 0, 0, 255}, {199, 1, 0, 7}}, // red turns blue
        {YColorOp::Color, {90, 90, 90, 7}, {255, 0, 0, 255}, {89, 89, 89, 7}}, // grey has no hue
        {YColorOp::Invert, {100, 0, 255, 7}, {9, 9, 9, 255}, {154, 254, 0, 7}},
        {YColorOp::Add, {100, 0, 250, 7}, {200, 50, 9, 255}, {255, 50, 255, 7}},
        {YColorOp::Subtract, {100, 0, 250, 7}, {200, 50, 9, 255}, {0, 0, 241, 7}},
        {YColorOp::Lighten, {0, 0, 100, 7}, {128, 128, 128, 255}, {0, 0, 228, 7}},
        {YColorOp::Lighten, kBlack, kWhite, kWhite},
        {YColorOp::Darken, {10, 20, 200, 7}, {55, 155, 0, 255}, {5, 10, 100, 7}},
        {YColorOp::Darken, {10, 20, 200, 7}, kWhite, {10, 20, 200, 7}},
        {YColorOp::Difference, {100, 0, 255, 7}, {200, 50, 0, 255}, {99, 49, 0, 7}},
        {YColorOp::IncContrast, {130, 120, 127, 7}, {255, 0, 0, 255}, {129, 7, 126, 7}},
        {YColorOp::DecContrast, {255, 0, 200, 7}, {255, 0, 100, 255}, {254, 126, 154, 7}},
        {YColorOp::LightenByContrast, {100, 100, 0, 7}, {127, 255, 255, 255}, {199, 255, 255, 7}},
        {YColorOp::DarkenByContrast, {100, 200, 0, 7}, {0, 128, 255, 255}, {0, 145, 0, 7}},
        {YColorOp::AddAndOverflow, {200, 1, 0, 7}, {100, 2, 0, 0}, {44, 3, 0, 7}},
    };
    for (const auto& item : kCases) {
        EXPECT_EQ(Blend(item.op, item.target, item.color), item.expected)
            << "operation " << static_cast<int>(item.op);
    }
}

// Without any weight, a mix still lowers what is above 0 by one.
TEST(ColorOperations, CoverageZero)
{
    const YColor target{0, 100, 200, 50};
    const YColor color{10, 20, 30, 255};
    const YColor lowered{0, 99, 199, 50};
    // Three groups: operations that mix lose one, those that scale the colour by its weight first
    // change nothing, and two do not ask for the weight in their colours. Copy takes the colour
    // and has only its alpha scaled, here to 0, and AddAndOverflow adds in full.
    const std::vector<std::pair<YColorOp, YColor>> kExpected{{YColorOp::Alphablend, lowered},
        {YColorOp::Modulate, lowered}, {YColorOp::Copy, {10, 20, 30, 0}}, {YColorOp::Overlay, lowered},
        {YColorOp::Color, lowered}, {YColorOp::Invert, lowered}, {YColorOp::Add, target},
        {YColorOp::Subtract, target}, {YColorOp::Lighten, target}, {YColorOp::Darken, target},
        {YColorOp::Difference, lowered}, {YColorOp::IncContrast, lowered}, {YColorOp::DecContrast, lowered},
        {YColorOp::LightenByContrast, target}, {YColorOp::DarkenByContrast, target},
        {YColorOp::AddAndOverflow, {10, 120, 230, 50}}};
    for (const auto& [op, expected] : kExpected) {
        EXPECT_EQ(Blend(op, target, color, 0), expected) << "operation " << static_cast<int>(op);
    }
}

TEST(ColorOperations, ABitmapsPixelHasItsOwnAlphaTimesTheOpacity)
{
    YColor target = kBlack;
    // 200 * 128 / 255 is 100.4, cut to 100. Copy ignores the target, so the second call need not
    // reset it.
    BlendSourcePixel<YColorOp::Copy>(target, {1, 2, 3, 200}, 128);
    EXPECT_EQ(target, (YColor{1, 2, 3, 100}));
    BlendSourcePixel<YColorOp::Copy>(target, {1, 2, 3, 200}, 255);
    EXPECT_EQ(target, (YColor{1, 2, 3, 200}));
}

TEST(ColorOperations, TheCircleOfHues)
{
    // Red is 0, and each sixth of the circle adds about 42.5, cut down: yellow 42, green 85, cyan
    // 127, blue 170. Magenta lies 42 before red, and 256 - 42 is 214. Grey has no hue and gets 0.
    const struct {
        YColor color;
        int hue;
    } kCases[] = {{{0, 0, 255, 0}, 0}, {{0, 255, 255, 0}, 42}, {{0, 255, 0, 0}, 85}, {{255, 255, 0, 0}, 127},
        {{255, 0, 0, 0}, 170}, {{255, 0, 255, 0}, 214}, {{9, 9, 9, 0}, 0}};
    for (const auto& item : kCases) {
        EXPECT_EQ(GetHue(item.color), item.hue) << testing::PrintToString(item.color);
        YColor back{0, 0, 0, 77};
        HSVToColor(back, GetHue(item.color), GetSaturation(item.color), GetValue(item.color));
        // A byte of hue has to cover about 1530 steps of pure colours, so one step of hue moves a
        // channel by about 6.
        EXPECT_NEAR(back.blue, item.color.blue, 6);
        EXPECT_NEAR(back.green, item.color.green, 6);
        EXPECT_NEAR(back.red, item.color.red, 6);
        // HSVToColor writes the three colours only.
        EXPECT_EQ(back.alpha, 77);
    }
}
