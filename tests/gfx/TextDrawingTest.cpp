/*
 * Draws block letters onto small bitmaps and reads single pixels: one inside a letter, one that
 * only the shadow reaches, and two on either side of a clip edge.
 */
#include "gfx/YBitmap.h"

#include "tests/gfx/BlockFont.h"
#include "tests/gfx/Pictures.h"
#include "tests/gfx/ShadowDrawer.h"

namespace {

constexpr YColor kText{10, 20, 30, 255};
constexpr YColor kInverted{245, 235, 225, 255};

} // namespace

// Letters are 8 x 8 pixels, so the pixel at 8, 8 belongs to the shadow alone.
TEST(TextDrawing, ShadesTextsThatAreLargeEnough)
{
    // The shadow needs a line height of at least 11, takes its alpha from the strength and
    // vanishes with a text of opacity 0. Its colour is 255 minus each channel: 10 becomes 245.
    const struct {
        int lineHeight;
        uint8_t strength;
        uint8_t opacity;
        YColor letter;
        YColor corner;
    } cases[] = {
        {11, 255, 255, kText, kInverted},
        {11, 128, 255, kText, {245, 235, 225, 128}},
        {11, 0, 255, kText, {}},
        {10, 255, 255, kText, {}},
        {11, 255, 0, {}, {}},
    };
    for (const auto& test : cases) {
        BlockFont blocks(test.lineHeight);
        YBitmap target({20, 20}, YBitmapMemory::Plain);
        ShadowDrawer drawer(target, test.strength);
        YColor color = kText;
        color.alpha = test.opacity;
        drawer.AlignedTextOut(blocks.font, target.GetBounds(), "a", {}, color, YColorOp::Copy);
        EXPECT_EQ(target.GetRow(7)[7], test.letter) << test.lineHeight << ", " << int{test.strength};
        EXPECT_EQ(target.GetRow(8)[8], test.corner) << test.lineHeight << ", " << int{test.strength};
    }
}

TEST(TextDrawing, IsClippedByTheBitmapAlone)
{
    BlockFont blocks(12);
    YBitmap target({30, 20}, YBitmapMemory::Plain);
    target.SetClipRect({0, 0, 14, 19});
    YDrawerToYBitmap drawer(&target);
    // Three letters reach column 23 and the box ends at 5, but only the clip rectangle cuts, after
    // column 14.
    drawer.AlignedTextOut(blocks.font, {0, 0, 5, 5}, "aaa", TextSingleLine, kText, YColorOp::Copy);
    EXPECT_EQ(target.GetRow(7)[14], kText) << "outside the box";
    EXPECT_EQ(target.GetRow(7)[15], YColor());
}
