/*
 * Draws into small bitmaps through the calls of GDI and compares the resulting memory pixel by
 * pixel. Canvas ties a bitmap, a context that has it selected and a pointer to its pixels
 * together, so a test draws through the context and reads the outcome without another call. Shapes
 * are compared as text pictures, copies and blends as raw 32-bit values. The remaining tests cover
 * who owns icon bitmaps and how calls fail on impossible input.
 */
#include "windows/graphics/Graphics.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <string>
#include <vector>

namespace {

// A COLORREF has red in its lowest byte and blue in its third, the reverse of the pixels below.
// Drawing therefore has to swap the two and set alpha to 255 for the pictures to match.
constexpr COLORREF kRed = 0x000000FF;
constexpr COLORREF kBlue = 0x00FF0000;
constexpr uint32_t kRedPixel = 0xFFFF0000; // as it stands in memory: alpha, red, green, blue
constexpr uint32_t kBluePixel = 0xFF0000FF;

// The negative height puts the top row first in memory, which is what lets a pixel be found at y *
// width + x.
BITMAPINFO MakeInfo(int width, int height, uint16_t bits = 32)
{
    BITMAPINFO info{};
    info.bmiHeader = {sizeof(BITMAPINFOHEADER), width, -height, 1, bits, BI_RGB, 0, 0, 0, 0, 0};
    return info;
}

// A bitmap of the system with a context that draws on it.
class Canvas {
public:
    Canvas(int width, int height)
        : width(width)
        , height(height)
    {
        const BITMAPINFO info = MakeInfo(width, height);
        void* bits = nullptr;
        bitmap = CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &bits, nullptr, 0);
        // Points into memory that belongs to the bitmap, so it is valid only until the bitmap is
        // deleted.
        pixels = static_cast<uint32_t*>(bits);
        context = CreateCompatibleDC(nullptr);
        SelectObject(context, bitmap);
    }
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;
    ~Canvas()
    {
        // The context goes first because GDI objects should not be deleted while selected into a
        // live one. Pen and brush are still null if no test asked for them, and DeleteObject then
        // merely returns false.
        DeleteDC(context);
        DeleteObject(bitmap);
        DeleteObject(pen);
        DeleteObject(brush);
    }

    void UseRedPenAndBlueBrush()
    {
        // The pen is one pixel wide, so each outline in the pictures is a single letter thick.
        pen = CreatePen(PS_SOLID, 1, kRed);
        brush = CreateSolidBrush(kBlue);
        SelectObject(context, pen);
        SelectObject(context, brush);
    }

    // One line for each row: r and b for these colours, a dot for what is empty.
    std::string GetPicture() const
    {
        // All 32 bits are compared, alpha included. A red pixel with alpha 0 would thus show up as
        // a question mark and fail the test.
        static const std::map<uint32_t, char> letters{{0, '.'}, {kRedPixel, 'r'}, {kBluePixel, 'b'}};
        std::string picture;
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) {
                const auto letter = letters.find(pixels[y * width + x]);
                picture += letter == letters.end() ? '?' : letter->second;
            }
            picture += '\n';
        }
        return picture;
    }

    const int width;
    const int height;
    HBITMAP bitmap;
    uint32_t* pixels;
    HDC context;
    HPEN pen = nullptr;
    HBRUSH brush = nullptr;
};

} // namespace

TEST(Graphics, ShapesHaveThePenOutsideAndTheBrushInside)
{
    // Right and bottom edges are exclusive: the rectangle 1, 0, 6, 4 covers columns 1 to 5 and
    // rows 0 to 3, which leaves columns 2 to 4 of rows 1 and 2 to the brush. With only two columns
    // the pen takes them all and no inside remains.
    const struct {
        const char* name;
        void (*draw)(HDC);
        const char* picture;
    } kCases[] = {
        {"rectangle", [](HDC context) { Rectangle(context, 1, 0, 6, 4); },
            ".rrrrr..\n.rbbbr..\n.rbbbr..\n.rrrrr..\n........\n"},
        {"rectangle of two columns", [](HDC context) { Rectangle(context, 1, 1, 3, 4); },
            "........\n.rr.....\n.rr.....\n.rr.....\n........\n"},
        {"ellipse", [](HDC context) { Ellipse(context, 0, 0, 5, 5); },
            ".rrr....\nrbbbr...\nrbbbr...\nrbbbr...\n.rrr....\n"},
        {"rectangle beyond the bitmap", [](HDC context) { Rectangle(context, -5, -5, 3, 3); },
            "bbr.....\nbbr.....\nrrr.....\n........\n........\n"},
        {"polygon",
            [](HDC context) {
                // Corners are inclusive here, unlike the edges of a rectangle, so the top side
                // colours columns 0 to 4. The last corner is joined to the first without being
                // repeated.
                const POINT corners[] = {{0, 0}, {4, 0}, {0, 4}};
                Polygon(context, corners, 3);
            },
            "rrrrr...\nrbbr....\nrbr.....\nrr......\nr.......\n"},
    };
    for (const auto& item : kCases) {
        Canvas canvas(8, 5);
        canvas.UseRedPenAndBlueBrush();
        item.draw(canvas.context);
        EXPECT_EQ(canvas.GetPicture(), item.picture) << item.name;
    }
}

TEST(Graphics, AHollowBrushLeavesTheInsideAlone)
{
    Canvas canvas(4, 3);
    canvas.UseRedPenAndBlueBrush();
    HGDIOBJ hollow = GetStockObject(NULL_BRUSH);
    // SelectObject hands back what was selected before, which shows here that the blue brush was
    // in use.
    EXPECT_EQ(SelectObject(canvas.context, hollow), canvas.brush);
    Rectangle(canvas.context, 0, 0, 4, 3);
    EXPECT_EQ(canvas.GetPicture(), "rrrr\nr..r\nrrrr\n");

    // Deleting a stock object reports success but does nothing, so the next line still gets the
    // same handle back.
    EXPECT_TRUE(DeleteObject(hollow));
    EXPECT_EQ(SelectObject(canvas.context, canvas.brush), hollow) << "stock objects stay";
}

TEST(Graphics, DrawingStaysInsideTheRegionOfTheContext)
{
    Canvas canvas(5, 4);
    canvas.UseRedPenAndBlueBrush();
    HRGN region = CreateRectRgn(4, 3, 1, 0); // the system puts edges in order
    HRGN hole = CreateRectRgn(2, 1, 3, 2);
    // The hole is the single pixel in column 2 of row 1. It lies wholly inside the region, so the
    // exclusive or cuts it out. The region is source and destination at once.
    EXPECT_NE(CombineRgn(region, region, hole, RGN_XOR), ERROR);
    EXPECT_NE(SelectClipRgn(canvas.context, region), ERROR);
    // The context clips with its own copy, so both regions can go before anything is drawn.
    DeleteObject(region);
    DeleteObject(hole);

    // All four edges lie outside the bitmap, so the pen never shows and the brush alone paints the
    // shape of the region.
    Rectangle(canvas.context, -9, -9, 9, 9);
    EXPECT_EQ(canvas.GetPicture(), ".bbb.\n.b.b.\n.bbb.\n.....\n");
}

TEST(Graphics, RegionsCombineWhateverTheirOrder)
{
    HRGN a = CreateRectRgn(0, 0, 3, 2);
    HRGN b = CreateRectRgn(1, 1, 4, 3);
    // The destination is also the second operand, so it must not be overwritten before it has been
    // read. The two overlap in columns 1 and 2 of row 1, and exactly these drop out.
    EXPECT_NE(CombineRgn(b, a, b, RGN_XOR), ERROR);
    Canvas canvas(5, 4);
    canvas.UseRedPenAndBlueBrush();
    SelectClipRgn(canvas.context, b);
    Rectangle(canvas.context, -9, -9, 9, 9);
    EXPECT_EQ(canvas.GetPicture(), "bbb..\nb..b.\n.bbb.\n.....\n");

    // A region combined with itself this way is empty, which is a valid result and no error.
    // Clipping to it lets nothing through, whereas a null region would lift the clipping.
    EXPECT_NE(CombineRgn(a, a, a, RGN_XOR), ERROR);
    SelectClipRgn(canvas.context, a);
    // Clears all 5 * 4 pixels, otherwise the picture drawn before would still be there.
    std::fill_n(canvas.pixels, 20, 0);
    Rectangle(canvas.context, -9, -9, 9, 9);
    EXPECT_EQ(canvas.GetPicture(), ".....\n.....\n.....\n.....\n");
    DeleteObject(a);
    DeleteObject(b);
}

TEST(Graphics, TheFocusFrameVanishesWhenDrawnTwice)
{
    Canvas canvas(4, 3);
    const RECT frame{0, 0, 4, 3};
    DrawFocusRect(canvas.context, &frame);
    // The pattern of the frame is left open; it only has to change something. The frame is
    // combined by exclusive or, so the second drawing restores every bit, alpha too.
    EXPECT_NE(canvas.GetPicture(), "....\n....\n....\n");
    DrawFocusRect(canvas.context, &frame);
    EXPECT_EQ(canvas.GetPicture(), "....\n....\n....\n");
}

TEST(Graphics, CopiesTakeWhatTheSourceHas)
{
    Canvas source(3, 2);
    std::copy_n(std::vector<uint32_t>{1, 2, 3, 4, 5, 6}.data(), 6, source.pixels);
    Canvas target(4, 3);
    // Target column 1 would come from source column -1 and stays 0, while columns 2 and 3 get 4
    // and 5 from the second source row. The size of 9 is cut to what both bitmaps have.
    EXPECT_TRUE(BitBlt(target.context, 1, 0, 9, 9, source.context, -1, 1, SRCCOPY));
    EXPECT_EQ(std::vector<uint32_t>(target.pixels, target.pixels + 12),
        (std::vector<uint32_t>{0, 0, 4, 5, 0, 0, 0, 0, 0, 0, 0, 0}));

    // The source part is 1 2 over 4 5. Each column is doubled, and of the three target rows the
    // first shows the upper source row and the other two the lower one.
    EXPECT_TRUE(StretchBlt(target.context, 0, 0, 4, 3, source.context, 0, 0, 2, 2, SRCCOPY));
    EXPECT_EQ(std::vector<uint32_t>(target.pixels, target.pixels + 12),
        (std::vector<uint32_t>{1, 1, 2, 2, 4, 4, 5, 5, 4, 4, 5, 5}));
}

// Bytes of blue, green, red and alpha: d = s k / 255 + d (255 - a k / 255) / 255.
TEST(Graphics, BlendingWeighsAllFourBytes)
{
    // Both quotients are rounded down before they are added. In the third case red is 64 + 100 *
    // 127 / 255 = 64 + 49 = 113, or 0x71. In the fourth, k = 128 first turns alpha 128 into 64 and
    // red 64 into 32, and red becomes 32 + 100 * 191 / 255 = 32 + 74 = 106, or 0x6A. In the last
    // one the sum would be 255 + 239, so it has to be capped.
    const struct {
        uint32_t source, target;
        BLENDFUNCTION function;
        uint32_t expected;
    } kCases[] = {
        {0xFF102030, 0x12345678, {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA}, 0xFF102030},
        {0x00000000, 0x12345678, {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA}, 0x12345678},
        {0x80402000, 0xFF64C8FF, {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA},
            0xFF71837F}, // weight 127 for the target
        {0x80402000, 0xFF64C8FF, {AC_SRC_OVER, 0, 128, AC_SRC_ALPHA}, 0xFF6AA5BF}, // weight 191
        {0x00FFFFFF, 0x00000000, {AC_SRC_OVER, 0, 100, 0}, 0x00646464}, // its alpha is only copied
        {0x10FFFFFF, 0xFFFFFFFF, {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA}, 0xFFFFFFFF}, // never above 255
    };
    for (const auto& item : kCases) {
        // Four pixels at once and the rest on their own give the same.
        Canvas source(5, 1);
        Canvas target(5, 1);
        std::fill_n(source.pixels, 5, item.source);
        std::fill_n(target.pixels, 5, item.target);
        EXPECT_TRUE(AlphaBlend(target.context, 0, 0, 5, 1, source.context, 0, 0, 5, 1, item.function));
        for (int x = 0; x < 5; ++x) {
            EXPECT_EQ(target.pixels[x], item.expected)
                << std::hex << target.pixels[x] << " from " << item.source << " onto " << item.target;
        }
    }
}

TEST(Graphics, BlendingRefusesASourceOutsideItsBitmap)
{
    Canvas source(4, 4);
    Canvas target(8, 8);
    constexpr BLENDFUNCTION kOver{AC_SRC_OVER, 0, 255, AC_SRC_ALPHA};
    // The target rectangle always fits, so a refusal can only come from the source rectangle.
    const auto blend = [&](int x, int y, int width, int height) {
        return AlphaBlend(target.context, 0, 0, 8, 8, source.context, x, y, width, height, kOver);
    };
    EXPECT_TRUE(blend(0, 0, 4, 4));
    // Column 1 plus a width of 4 ends at 5, one past the bitmap. Unlike BitBlt, the call fails as
    // a whole instead of cutting the rectangle.
    EXPECT_FALSE(blend(1, 0, 4, 4));
    EXPECT_FALSE(blend(0, -1, 4, 4));
    EXPECT_FALSE(blend(0, 0, 0, 4));
    EXPECT_FALSE(blend(0, 0, 4, INT32_MAX));
}

TEST(Graphics, AnIconHandsOutCopiesOfItsBitmaps)
{
    Canvas color(3, 2);
    std::fill_n(color.pixels, 6, kRedPixel);
    Canvas mask(3, 2);
    // Index 4 is column 1 of row 1 in a bitmap three pixels wide.
    mask.pixels[4] = 0x00FFFFFF;
    const ICONINFO parts{1, 0, 0, mask.bitmap, color.bitmap};
    HICON icon = CreateIconIndirect(&parts);
    std::fill_n(color.pixels, 6, 0); // the icon has its own

    ICONINFO copy{};
    ASSERT_TRUE(GetIconInfo(icon, &copy));
    // The icon is destroyed before its bitmaps are read: the ones from GetIconInfo belong to the
    // caller, outlive the icon and are deleted at the end.
    EXPECT_TRUE(DestroyIcon(icon));

    // BITMAPINFO has room for one palette entry, but an 8-bit image brings a table of 256 that
    // GetDIBits writes behind the header. The 255 further entries make that room.
    struct {
        BITMAPINFO info;
        RGBQUAD colors[255];
    } info{MakeInfo(3, 2), {}};
    uint32_t pixels[6]{};
    EXPECT_EQ(GetDIBits(color.context, copy.hbmColor, 0, 2, pixels, &info.info, DIB_RGB_COLORS), 2);
    EXPECT_EQ(pixels[5], kRedPixel);

    info.info = MakeInfo(3, 2, 8);
    // Rows are padded to a multiple of four bytes, so three 8-bit pixels take four. The white mask
    // pixel is therefore found at 1 * 4 + 1 = 5.
    uint8_t bytes[8]{};
    EXPECT_EQ(GetDIBits(color.context, copy.hbmMask, 0, 2, bytes, &info.info, DIB_RGB_COLORS), 2);
    EXPECT_EQ(std::vector<uint8_t>(bytes, bytes + 8), (std::vector<uint8_t>{0, 0, 0, 0, 0, 255, 0, 0}));
    DeleteObject(copy.hbmColor);
    DeleteObject(copy.hbmMask);
}

TEST(Graphics, WhatCannotWorkFailsQuietly)
{
    // Starts out as something other than null, so that the null afterwards proves the failed call
    // cleared it.
    void* bits = &bits;
    // Four bytes for each of these pixels come to about 1.8e19, more than a signed 64-bit size can
    // hold.
    const BITMAPINFO tooLarge = MakeInfo(INT32_MAX, INT32_MAX);
    EXPECT_EQ(CreateDIBSection(nullptr, &tooLarge, DIB_RGB_COLORS, &bits, nullptr, 0), nullptr);
    EXPECT_EQ(bits, nullptr);

    Canvas canvas(2, 2);
    // Cleared first, so that the error seen below can only come from SelectObject.
    SetLastError(0);
    EXPECT_EQ(SelectObject(canvas.context, nullptr), nullptr);
    EXPECT_NE(GetLastError(), 0u);
    EXPECT_FALSE(Rectangle(nullptr, 0, 0, 1, 1));
    EXPECT_FALSE(BitBlt(canvas.context, 0, 0, 1, 1, nullptr, 0, 0, SRCCOPY));
    EXPECT_FALSE(DeleteDC(nullptr));
    EXPECT_FALSE(DeleteObject(nullptr));
    const POINT point{0, 0};
    EXPECT_FALSE(Polygon(canvas.context, &point, 1));
}
