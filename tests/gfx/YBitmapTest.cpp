/*
 * Checks how a bitmap keeps, converts and copies its pixels in plain memory, in memory shared with
 * the system and as indexes into a palette. Most tests number the pixels through their blue value,
 * run one operation and compare all blue values row by row, so a shifted or lost pixel shows at
 * once. Rectangles include their right and bottom edges here. Changing the size sets the clip
 * rectangle back to the whole bitmap, so a test sets its clip only afterwards.
 */
#include "gfx/YBitmap.h"

#include "gfx/YAlphaMask.h"
#include "gfx/YGDIObject.h"
#include "tests/TextPrinting.h"
#include "tests/gfx/Pictures.h"

#include <numeric>
#include <vector>

namespace {

constexpr YVector2DT<int> kSize{3, 2};

// Pixels whose blue counts from 1 on.
void Number(YBitmap& bitmap)
{
    // Gives 1 to 6 for the usual 3 by 2 pixels. No pixel gets 0, which leaves 0 to mean untouched.
    for (int i = 0; i < bitmap.GetWidth() * bitmap.GetHeight(); ++i) {
        bitmap.GetPixels()[i] = {static_cast<uint8_t>(i + 1), 0, 0, 255};
    }
}

std::vector<int> GetBlues(const YBitmap& bitmap)
{
    std::vector<int> blues;
    for (int i = 0; i < bitmap.GetWidth() * bitmap.GetHeight(); ++i) {
        blues.push_back(bitmap.GetPixels()[i].blue);
    }
    return blues;
}

// Index i has the blue 10 i and the alpha i.
void MakePaletted(YBitmap& bitmap)
{
    YPalette colors;
    for (size_t i = 0; i < colors.size(); ++i) {
        // The blue wraps around from index 26 on, but only the indexes 0 to 5 are used.
        colors[i] = {static_cast<uint8_t>(10 * i), 0, 0, static_cast<uint8_t>(i)};
    }
    bitmap.SetSizePaletted(kSize, colors);
    std::iota(bitmap.GetIndexes(), bitmap.GetIndexes() + 6, uint8_t{0});
}

} // namespace

TEST(YBitmap, ASizeThatStaysKeepsPixelsAndMemory)
{
    YBitmap bitmap(kSize, YBitmapMemory::Plain);
    Number(bitmap);
    // The size is the same, so even the request for system memory changes nothing.
    bitmap.SetSize(kSize, YBitmapMemory::System);
    EXPECT_EQ(bitmap.GetSystemBitmap(), nullptr);
    EXPECT_EQ(GetBlues(bitmap), (std::vector{1, 2, 3, 4, 5, 6}));

    bitmap.SetSize({2, 3}, YBitmapMemory::System);
    EXPECT_NE(bitmap.GetSystemBitmap(), nullptr);
    EXPECT_EQ(bitmap.GetClipRect(), (YRect{0, 0, 1, 2}));
    // One side of 0 makes both sides 0, and the clip rectangle ends before it begins.
    bitmap.SetSize({0, 10}, YBitmapMemory::System);
    EXPECT_EQ(bitmap.GetSize(), (YVector2DT<int>{0, 0}));
    EXPECT_EQ(bitmap.GetClipRect(), (YRect{0, 0, -1, -1}));
}

TEST(YBitmap, RefusesWhatMemoryCannotHold)
{
    for (const YBitmapMemory memory : {YBitmapMemory::Plain, YBitmapMemory::System}) {
        YBitmap bitmap(kSize, memory);
        EXPECT_EQ(MessageOf([&] {
            // 65536 * 65536 is 2 to the power of 32, which becomes 0 in 32 bits. The size has to
            // be refused rather than taken for an empty one.
            bitmap.SetSize({65536, 65536}, memory);
        }),
            "Could not create system bitmap with direct access.");
        // The old pixels are gone after the failure; the bitmap does not fall back to 3 by 2.
        EXPECT_EQ(bitmap.GetWidth(), 0);
    }
}

TEST(YBitmap, CopiesRectanglesWithinSourceAndClip)
{
    YBitmap source(kSize, YBitmapMemory::Plain);
    Number(source);
    const struct {
        YRect place;
        YVector2DT<int> position;
        YRect clip;
        // The blue values of the 4 by 3 target, row by row.
        std::vector<int> expected;
    } kCases[] = {
        {{0, 0, 3, 2}, {0, 0}, {0, 0, 3, 2}, {1, 2, 3, 0, 4, 5, 6, 0, 0, 0, 0, 0}},
        {{0, 0, 3, 2}, {-1, -1}, {0, 0, 3, 2}, {0, 0, 0, 0, 0, 1, 2, 3, 0, 4, 5, 6}},
        {{0, 0, 3, 2}, {0, 0}, {1, 1, 1, 2}, {0, 0, 0, 0, 0, 5, 0, 0, 0, 0, 0, 0}},
        {{-1, 0, 0, 0}, {0, 1}, {0, 0, 3, 2}, {5, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}},
        {{0, 0, 3, 2}, {3, 0}, {0, 0, 3, 2}, std::vector(12, 0)},
        {{INT32_MIN, 0, INT32_MAX, 2}, {INT32_MIN, 0}, {0, 0, 3, 2}, {1, 2, 3, 0, 4, 5, 6, 0, 0, 0, 0, 0}},
        {{INT32_MAX, 0, INT32_MAX, 2}, {INT32_MAX, 0}, {0, 0, 3, 2}, std::vector(12, 0)},
    };
    for (const auto& item : kCases) {
        YBitmap target({4, 3}, YBitmapMemory::Plain);
        target.SetClipRect(item.clip);
        YRect place = item.place;
        target.CopyRect(place, source, item.position);
        EXPECT_EQ(GetBlues(target), item.expected) << item.position.x << ", " << item.position.y;
    }
}

TEST(YBitmap, APalettedBitmapIsReadThroughItsPalette)
{
    YBitmap paletted;
    MakePaletted(paletted);
    EXPECT_EQ(paletted.GetPixels(), nullptr);
    EXPECT_TRUE(paletted.GetDrawingArea().IsEmpty());

    const YBitmap copy(paletted);
    // The size stays, yet the palette has to go, unlike with a bitmap that already has plain
    // pixels.
    paletted.SetSize(kSize, YBitmapMemory::Plain); // no longer paletted
    EXPECT_NE(paletted.GetPixels(), nullptr);
    YRect whole = paletted.GetBounds();
    // The source still has its own indexes and palette, though the bitmap it was copied from has
    // changed.
    paletted.CopyRect(whole, copy, {0, 0});
    EXPECT_EQ(GetBlues(paletted), (std::vector{0, 10, 20, 30, 40, 50}));

    YAlphaMask mask;
    copy.CopyAlphaToMask(mask);
    // Pixel 2, 1 has the index 1 * 3 + 2 = 5, and the palette gives it the alpha 5.
    EXPECT_EQ(mask.GetCoverage(2, 1), 5);
}

TEST(YBitmap, MovesItsPixelsIntoTheSystemsMemory)
{
    YBitmap bitmap(kSize, YBitmapMemory::Plain);
    Number(bitmap);
    // Reaches beyond the bitmap and is cut to its last column and row, as seen below.
    bitmap.SetClipRect({1, 0, 9, 9});
    for (int i = 0; i < 2; ++i) { // from plain memory, and from the system's own
        bitmap.CreateSystemBitmap();
        EXPECT_EQ(GetBlues(bitmap), (std::vector{1, 2, 3, 4, 5, 6}));
        EXPECT_EQ(bitmap.GetSystemBitmap()->clip, (YRect{1, 0, 2, 1}));
    }
    // The system sees what is drawn from now on.
    bitmap.GetPixels()[0].blue = 99;
    YBitmap seen;
    EXPECT_TRUE(seen.LoadFromSysBitmap(*bitmap.GetSystemBitmap()));
    EXPECT_EQ(GetBlues(seen), (std::vector{99, 2, 3, 4, 5, 6}));
}

TEST(YBitmap, MultipliesTheCopyForBlendingWithItsAlpha)
{
    YBitmap bitmap({1, 1}, YBitmapMemory::Plain);
    bitmap.GetPixels()[0] = {200, 100, 50, 128};
    YBitmap copy;
    // Windows expects colors already multiplied by their alpha when it blends: 200 * 128 / 255 is
    // 100. The alpha itself stays 128.
    EXPECT_TRUE(copy.LoadFromSysBitmap(*bitmap.CreateSystemBitmapWithAlpha()));
    EXPECT_EQ(copy.GetPixels()[0], (YColor{100, 50, 25, 128}));

    bitmap.ReleaseSystemBitmapWithAlpha();
    EXPECT_EQ(bitmap.GetSystemBitmapWithAlpha(), nullptr);
}

TEST(YBitmap, AnImageWithoutAnyAlphaIsOpaque)
{
    YBitmap source({2, 1}, YBitmapMemory::System);
    YBitmap loaded;
    EXPECT_TRUE(loaded.LoadFromSysBitmap(*source.GetSystemBitmap()));
    // The new bitmap has alpha 0 everywhere, which is read as an image that knows no alpha.
    EXPECT_EQ(loaded.GetPixels()[0].alpha, 255);
    source.GetPixels()[1].alpha = 1;
    EXPECT_TRUE(loaded.LoadFromSysBitmap(*source.GetSystemBitmap()));
    // A single pixel with alpha is enough for all alphas to be taken as they are.
    EXPECT_EQ(loaded.GetPixels()[0].alpha, 0);
}

TEST(YBitmap, AnIconIsTransparentWhereItsMaskIsSet)
{
    YBitmap color({3, 2}, YBitmapMemory::System);
    Number(color);
    YBitmap mask({2, 2}, YBitmapMemory::System); // smaller than the picture
    // A white mask pixel means transparent. Columns the mask does not reach stay out of the alpha
    // checks.
    mask.GetRow(1)[1] = {255, 255, 255, 0};
    const ICONINFO parts{1, 0, 0, mask.GetSystemBitmap()->GetHandle(), color.GetSystemBitmap()->GetHandle()};
    // The system copies both bitmaps into the icon, so the icon needs its own DestroyIcon, after
    // it has been read.
    HICON icon = CreateIconIndirect(&parts);

    YBitmap bitmap;
    EXPECT_TRUE(bitmap.LoadFromIcon(icon));
    EXPECT_EQ(GetBlues(bitmap), (std::vector{1, 2, 3, 4, 5, 6}));
    EXPECT_EQ(bitmap.GetRow(1)[0].alpha, 255);
    EXPECT_EQ(bitmap.GetRow(1)[1].alpha, 0);
    DestroyIcon(icon);
    EXPECT_FALSE(bitmap.LoadFromIcon(nullptr));
    EXPECT_EQ(bitmap.GetWidth(), 0);
}
