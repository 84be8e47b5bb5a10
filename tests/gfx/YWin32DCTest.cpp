/*
 * Checks drawing through YWin32DC into system bitmaps, the errors it throws, and regions made from
 * masks. A test selects a bitmap into a context, draws in green and compares GetPicture's text
 * with the expected rows, so a failure shows the picture itself.
 */
#include "gfx/YWin32DC.h"

#include "gfx/YAlphaMask.h"
#include "gfx/YBitmap.h"
#include "tests/TextPrinting.h"
#include "tests/gfx/Pictures.h"

namespace {

constexpr YColor kGreen{0, 255, 0, 255};

// One line for each row: # for what was drawn.
std::string GetPicture(const YBitmap& bitmap)
{
    std::string picture;
    for (int y = 0; y < bitmap.GetHeight(); ++y) {
        for (int x = 0; x < bitmap.GetWidth(); ++x) {
            // The whole colour must match, so a pixel of a slightly different green counts as not
            // drawn.
            picture += bitmap.GetRow(y)[x] == kGreen ? '#' : '.';
        }
        picture += '\n';
    }
    return picture;
}

} // namespace

TEST(YWin32DC, DrawsWithinTheClipRectangleOfTheBitmap)
{
    YBitmap bitmap({5, 3}, YBitmapMemory::System);
    // Columns from 1 on and the rows 0 and 1 remain, so the left side and the bottom of the
    // rectangle drawn below are cut off.
    bitmap.SetClipRect({1, 0, 9, 1});
    YWin32DC context;
    YWin32DC::CreateForBitmap(*bitmap.GetSystemBitmap(), context);
    // The guards are declared after the context, pen and brush they refer to, so they run first
    // when the test ends.
    const RestoreGDIObject restoreBitmap(context, *bitmap.GetSystemBitmap());
    YWin32Pen pen(kGreen);
    context.SelectObject(pen);
    const RestoreGDIObject restorePen(context, pen);
    YWin32Brush brush = YWin32Brush::InitHollow();
    context.SelectObject(brush);
    const RestoreGDIObject restoreBrush(context, brush);

    context.Rectangle({0, 0, 4, 2}); // the right column and the bottom row belong to it
    EXPECT_EQ(GetPicture(bitmap), ".####\n....#\n.....\n");
}

TEST(YWin32DC, TilesAreCutAtTheDestinationsEnd)
{
    YBitmap source({2, 1}, YBitmapMemory::System);
    source.GetPixels()[0] = kGreen;
    YBitmap target({5, 3}, YBitmapMemory::System);
    YWin32DC sourceContext;
    YWin32DC::CreateForBitmap(*source.GetSystemBitmap(), sourceContext);
    YWin32DC context;
    YWin32DC::CreateForBitmap(*target.GetSystemBitmap(), context);
    // The target area is five columns by two rows, as its edges are inclusive. Tiles two wide
    // start at 0, 2 and 4, and the last is cut after its first column.
    context.AlphaBlendTiled(
        {0, 0, 4, 1}, sourceContext, source.GetBounds(), 255, YSourceAlpha::Premultiplied);
    EXPECT_EQ(GetPicture(target), "#.#.#\n#.#.#\n.....\n");

    EXPECT_EQ(MessageOf([&] {
        // The source area reaches to column 2, while the source ends at column 1.
        context.AlphaBlend({0, 0, 4, 1}, sourceContext, {0, 0, 2, 0}, 255, YSourceAlpha::Premultiplied);
    }),
        "GDI operation error.");
}

TEST(YWin32DC, ObjectsMustExist)
{
    YWin32DC context;
    context.InitCompatibleWithDesktop();
    YWin32Region region;
    EXPECT_EQ(
        MessageOf([&] { context.SelectObject(region); }), "Not initialized GDI object specified to select.");
    EXPECT_EQ(MessageOf([&] { context.SelectClipRegion(region); }),
        "Not initialized clipping region specified to select.");
    // An empty region is refused with a message of its own. A real one gets as far as GDI, which
    // takes regions for clipping but not through this call.
    region = YWin32Region({0, 0, 1, 1});
    EXPECT_EQ(MessageOf([&] { context.SelectObject(region); }), "GDI operation error.")
        << "regions are not selected";
}

TEST(YWin32DC, AMaskShapesARegion)
{
    YAlphaMask mask;
    mask.SetSize(4, 3);
    mask.SetCoverage(1, 1, 100);
    mask.SetCoverage(2, 1, 99);
    YWin32Region region;
    // The limit itself counts as inside: coverage 100 enters the region and 99 does not.
    CreateRegionFromAlpha(mask, region, 100);

    // One column and one row beyond the mask stay in the region.
    YBitmap bitmap({6, 5}, YBitmapMemory::System);
    YWin32DC context;
    YWin32DC::CreateForBitmap(*bitmap.GetSystemBitmap(), context);
    context.SelectClipRegion(region);
    YWin32Pen pen(kGreen);
    YWin32Brush brush(kGreen);
    context.SelectObject(pen);
    context.SelectObject(brush);
    context.Rectangle(bitmap.GetBounds());
    EXPECT_EQ(GetPicture(bitmap), "....#.\n.#..#.\n....#.\n#####.\n......\n");
}
