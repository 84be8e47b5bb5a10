/*
 * Checks with worked numbers that InvertValue and GetShade move the channels of a colour together
 * and leave its alpha, and that FillShaded runs to the shade and back.
 */
#include "gfx/Shading.h"

#include "gfx/YBitmap.h"
#include "gfx/YDrawerToYBitmap.h"
#include "tests/gfx/Pictures.h"

TEST(Shading, InvertingTheValueKeepsHueAndAlpha)
{
    EXPECT_EQ(InvertValue({255, 255, 255, 7}), (YColor{0, 0, 0, 7}));
    EXPECT_EQ(InvertValue({200, 200, 200, 255}), (YColor{55, 55, 55, 255}));
    EXPECT_EQ(InvertValue({0, 0, 55, 255}), (YColor{0, 0, 200, 255}));
}

TEST(Shading, AShadeMovesTowardsTheMiddleAndNeverWraps)
{
    // The largest channel decides. 200 lies above the middle and drops by 16 to 184, and the
    // others follow: 100 * 184 / 200 = 92. Up to 127 the amount is added instead; the results stop
    // at 255 and 0.
    const struct {
        YColor color;
        int amount;
        YColor shade;
    } cases[] = {
        {{100, 50, 200, 9}, 16, {92, 46, 184, 9}},
        {{100, 50, 0, 9}, 16, {116, 58, 0, 9}},
        {{0, 0, 0, 9}, 64, {64, 64, 64, 9}},
        {{0, 0, 127, 9}, 200, {0, 0, 255, 9}},
        {{0, 0, 128, 9}, 200, {0, 0, 0, 9}},
    };
    for (const auto& [color, amount, shade] : cases) {
        EXPECT_EQ(GetShade(color, amount), shade);
    }
}

TEST(Shading, TheFillHasTheShadeInItsMiddle)
{
    YBitmap bitmap({1, 6}, YBitmapMemory::System);
    YDrawerToYBitmap drawer(&bitmap);
    FillShaded(drawer, bitmap.GetBounds(), {200, 200, 200, 255}, 40, YColorOp::Copy);

    const int expected[] = {200, 180, 160, 160, 180, 200};
    for (int32_t y = 0; y < 6; ++y) {
        EXPECT_NEAR(bitmap.GetRow(y)[0].red, expected[y], 1) << y;
    }
}
