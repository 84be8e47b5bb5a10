/*
 * Checks the transforms that change a bitmap in place: hue and saturation, blurring and resizing.
 * The colour cases go through Transform, which applies the same function to a bitmap with direct
 * colours and to one with a palette and expects equal results. Several expected values are one or
 * two below the exact ones, because each mix rounds down; they pin that behaviour, so a more exact
 * formula would fail here.
 */
#include "gfx/BitmapTransforms.h"

#include "gfx/ImageFiles.h"
#include "io/module/Module.h"
#include "tests/ScratchFolder.h"
#include "tests/gfx/Pictures.h"

#include <cmath>

namespace {

// Blue comes first, so this is a red of 200. The odd alpha of 9 shows that the transforms leave
// alpha alone.
constexpr YColor kRed{0, 0, 200, 9};

YColor Transform(YColor pixel, void (*transform)(YBitmap&))
{
    YBitmap bitmap({1, 1}, YBitmapMemory::Plain);
    bitmap.GetPixels()[0] = pixel;
    transform(bitmap);

    // The same happens to the palette's colours.
    YPalette colors{};
    // Only the palette entry is compared, not the pixel that might refer to it. Entry 3 stands for
    // any place in the palette.
    colors[3] = pixel;
    YBitmap paletted;
    paletted.SetSizePaletted({1, 1}, colors);
    transform(paletted);
    EXPECT_EQ(paletted.GetPalette()[3], bitmap.GetPixels()[0]);
    return bitmap.GetPixels()[0];
}

} // namespace

TEST(BitmapTransforms, ChangeHueAndSaturation)
{
    // The alpha of the colour given to ColorizeHue is its weight: 255 turns red into blue, and 0
    // keeps the red but still costs one, from 200 to 199. Grey has hue 0, which is red, so raising
    // its saturation by far too much ends at pure red. NAN gives the same result as saturation 0.
    const struct {
        const char* name;
        YColor pixel;
        void (*transform)(YBitmap&);
        YColor expected;
    } kCases[] = {
        {"hue", kRed,
            [](YBitmap& bitmap) {
                ColorizeHue(bitmap, {255, 0, 0, 255});
            },
            {199, 1, 0, 9}},
        {"hue without weight", kRed,
            [](YBitmap& bitmap) {
                ColorizeHue(bitmap, {255, 0, 0, 0});
            },
            {0, 0, 199, 9}},
        {"hue and saturation of grey", kRed,
            [](YBitmap& bitmap) {
                ColorizeHueSaturation(bitmap, {7, 7, 7, 255});
            },
            {199, 199, 199, 9}},
        {"saturation 0", kRed, [](YBitmap& bitmap) { ChangeSaturation(bitmap, 0, 0); }, {200, 200, 200, 9}},
        {"grey becomes red", {200, 200, 200, 9}, [](YBitmap& bitmap) { ChangeSaturation(bitmap, 999, 1); },
            kRed},
        {"no number", kRed, [](YBitmap& bitmap) { ChangeSaturation(bitmap, 0, NAN); }, {200, 200, 200, 9}},
    };
    for (const auto& item : kCases) {
        EXPECT_EQ(Transform(item.pixel, item.transform), item.expected) << item.name;
    }
}

TEST(BitmapTransforms, BlurLeavesTheEdges)
{
    YBitmap bitmap({4, 3}, YBitmapMemory::Plain);
    std::fill_n(bitmap.GetPixels(), 12, YColor{200, 0, 0, 255});
    // A single black pixel. Its own value leaves no trace in the result below; only its four
    // neighbours count at this strength.
    bitmap.GetRow(1)[1] = {0, 0, 0, 255};
    Blur(bitmap, 1);
    EXPECT_EQ(bitmap.GetRow(1)[1], (YColor{199, 0, 0, 251})); // four quarters of 255 are 252
    // In blue, 199 / 4 is 49, and with three times 50 that makes 199; the mix takes off one more.
    // The same steps turn the left neighbour's alpha of 251 into 250.
    EXPECT_EQ(bitmap.GetRow(1)[2], (YColor{198, 0, 0, 250})) << "its left neighbour has changed already";
    // Pixels at the border lack a neighbour and keep their colour.
    EXPECT_EQ(bitmap.GetRow(0)[1], (YColor{200, 0, 0, 255}));
    EXPECT_EQ(bitmap.GetRow(1)[3], (YColor{200, 0, 0, 255}));
}

TEST(BitmapTransforms, ResizeScalesTheWholePicture)
{
    YBitmap bitmap({2, 2}, YBitmapMemory::Plain);
    // Pixels 0 and 2 are the left column, 1 and 3 the right one, so the picture only changes from
    // left to right.
    bitmap.GetPixels()[0] = bitmap.GetPixels()[2] = {0, 0, 0, 255};
    bitmap.GetPixels()[1] = bitmap.GetPixels()[3] = {255, 0, 0, 255};
    Resize(bitmap, {3, 5});
    EXPECT_EQ(bitmap.GetSize(), (YVector2DT<int>{3, 5}));
    // The source had plain memory, but the resized bitmap is a system bitmap.
    EXPECT_NE(bitmap.GetSystemBitmap(), nullptr);
    EXPECT_EQ(bitmap.GetRow(4)[0].blue, 0);
    EXPECT_NEAR(bitmap.GetRow(4)[1].blue, 127, 2);
    EXPECT_EQ(bitmap.GetRow(4)[2], (YColor{253, 0, 0, 253})); // two passes of smoothing take one each

    // Zero in both directions leaves the bitmap as it was, while a single zero is carried out.
    Resize(bitmap, {0, 0});
    EXPECT_EQ(bitmap.GetSize(), (YVector2DT<int>{3, 5}));
    Resize(bitmap, {0, 10});
    EXPECT_EQ(bitmap.GetWidth(), 0);
}

TEST(BitmapTransforms, EnlargedPicturesOfTheLibraryHaveNoDarkEdges)
{
    const ScratchFolder folder;
    const YModuleHold module;
    YBitmap letter; // in one colour, on nothing
    LoadTgaFromResource(
        letter, GetModuleInstance().GetResources().GetResource("MultiBandMute0"), YBitmapMemory::Plain);
    Resize(letter, {2 * letter.GetWidth(), 2 * letter.GetHeight()});
    int visible = 0;
    for (int i = 0; i < letter.GetWidth() * letter.GetHeight(); ++i) {
        const YColor pixel = letter.GetPixels()[i];
        // The colour of fully transparent pixels does not matter. Those with some alpha must keep
        // the letter's red; if the empty surroundings were mixed in, the edges would be darker
        // than 148.
        if (pixel.alpha > 0) {
            EXPECT_NEAR(pixel.red, 148, 2) << "pixel " << i;
            ++visible;
        }
    }
    // Without this, a picture that came out empty would pass.
    EXPECT_GT(visible, 100);
}
