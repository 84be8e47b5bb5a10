/*
 * Compares what the functions of Raster draw with pictures written out as text. ExpectPictures
 * draws each Picture onto a cleared Canvas, and Show turns the result into rows of numbers:
 * coverage when kInk is copied, visits when kOne is added. Other tests prepare a canvas
 * themselves, or compare clipped with unclipped drawing. Show picks the number by the red channel,
 * so a test colour or source must set red to show its alpha and leave it 0 to show its blue.
 */
#include "gfx/Raster.h"

#include "gfx/YAlphaMask.h"
#include "gfx/YBitmap.h"

#include <gtest/gtest.h>

#include <limits>
#include <string>

using namespace Raster;

namespace {

// Copied onto a cleared bitmap, an opaque colour leaves the coverage of each pixel in its alpha.
constexpr YColorOp kCover = YColorOp::Copy;
// Red is 1 so that a pixel drawn with coverage 0 still differs from a cleared one: {0, 0, 1, 0} is
// shown as 0, not as a dot.
constexpr YColor kInk{0, 0, 1, 255};

// Adding 1 leaves the number of times that each pixel was drawn.
constexpr YColorOp kCount = YColorOp::AddAndOverflow;
constexpr YColor kOne{1, 0, 0, 0};

struct Canvas : YBitmap {
    Canvas(int32_t width, int32_t height)
        : YBitmap({width, height}, YBitmapMemory::Plain)
    {
        // Clears all rows in one run, which relies on rows that follow each other without padding.
        std::fill_n(GetPixels(), width * height, YColor{});
    }
};

// The coverages or counts, row by row; a dot for each pixel that was not drawn.
std::string Show(const YBitmap& bitmap)
{
    std::string text;
    for (int32_t y = 0; y < bitmap.GetHeight(); ++y) {
        for (int32_t x = 0; x < bitmap.GetWidth(); ++x) {
            const YColor pixel = bitmap.GetRow(y)[x];
            // Each row begins with a line feed, which is why the raw strings open with an empty
            // line and end without one.
            text += x == 0 ? "\n" : " ";
            text += pixel == YColor{} ? "." : std::to_string(pixel.red != 0 ? pixel.alpha : pixel.blue);
        }
    }
    return text;
}

// `draw` is a plain function pointer, so only lambdas without captures fit; a picture has to build
// its sources and point lists inside the lambda.
struct Picture {
    const char* name;
    YVector2DT<int> size;
    void (*draw)(YBitmap& target);
    const char* expected;
};

void ExpectPictures(std::initializer_list<Picture> pictures)
{
    for (const Picture& picture : pictures) {
        Canvas canvas(picture.size.x, picture.size.y);
        picture.draw(canvas);
        EXPECT_EQ(Show(canvas), picture.expected) << picture.name;
    }
}

YArray<YVector2DT<int>> Points(std::initializer_list<YVector2DT<int>> list)
{
    YArray<YVector2DT<int>> points;
    for (const YVector2DT<int>& point : list) {
        points.Add(point);
    }
    return points;
}

// Its alphas are 10, 20, 30 and so on, row by row.
struct NumberedBitmap : Canvas {
    NumberedBitmap(int32_t width, int32_t height)
        : Canvas(width, height)
    {
        for (int32_t i = 0; i < width * height; ++i) {
            // Red 255 makes Show print the alpha. The alphas stay distinct for up to 25 pixels;
            // the 26th would be 260, which the cast turns into 4.
            GetPixels()[i] = {0, 0, 255, static_cast<uint8_t>(10 * (i + 1))};
        }
    }
};

} // namespace

TEST(Raster, DrawsRectangleOutlines)
{
    ExpectPictures({
        {"each pixel once", {5, 5},
            [](YBitmap& target) {
                // Right and bottom are inclusive: {0, 1, 4, 4} covers columns 0 to 4 and rows 1 to
                // 4.
                DrawRectangle<kCount>(target, {0, 1, 4, 4}, kOne);
            },
            R"(
. . . . .
1 1 1 1 1
1 . . . 1
1 . . . 1
1 1 1 1 1)"},
        {"one row high", {5, 3},
            [](YBitmap& target) {
                // Top and bottom edge both fall on row 1 and count 2 there. The sides, meant for
                // the rows between them, cover rows 0 to 2 instead, which adds the third visit at
                // the ends and the marks above and below.
                DrawRectangle<kCount>(target, {0, 1, 4, 1}, kOne);
            },
            R"(
1 . . . 1
3 2 2 2 3
1 . . . 1)"},
        {"clipped", {5, 4},
            [](YBitmap& target) {
                target.SetClipRect({1, 0, 3, 2});
                DrawRectangle<kCount>(target, {-2, 1, 3, 9}, kOne);
            },
            R"(
. . . . .
. 1 1 1 .
. . . 1 .
. . . . .)"},
    });
}

TEST(Raster, DrawsRoundedRectangles)
{
    ExpectPictures({
        {"outline", {7, 6},
            [](YBitmap& target) {
                DrawRoundRectangle<kCover>(target, {0, 0, 6, 5}, 2, kInk);
            },
            R"(
. 186 255 255 255 186 .
186 69 . . . 69 186
255 . . . . . 255
255 . . . . . 255
186 69 . . . 69 186
. 186 255 255 255 186 .)"},
        {"outline of radius 1, whose corners are drawn with coverage 0", {4, 3},
            [](YBitmap& target) {
                // Half the shorter side limits the radius: the rows run from 0 to 2, so 2 / 2 = 1
                // is left of the 7. The corner pixels are written all the same, hence 0 and not a
                // dot.
                DrawRoundRectangle<kCover>(target, {0, 0, 3, 2}, 7, kInk);
            },
            R"(
0 255 255 0
255 . . 255
0 255 255 0)"},
        {"outline of radius 0", {4, 3},
            [](YBitmap& target) {
                DrawRoundRectangle<kCount>(target, {0, 0, 3, 2}, 0, kOne);
            },
            R"(
1 1 1 1
1 . . 1
1 1 1 1)"},
        {"outline one row high", {4, 1},
            [](YBitmap& target) {
                DrawRoundRectangle<kCount>(target, {0, 0, 3, 0}, 5, kOne);
            },
            R"(
1 1 1 1)"},
        {"filled", {7, 6},
            [](YBitmap& target) {
                FillRoundRectangle<kCover>(target, {0, 0, 6, 5}, 2, kInk);
            },
            R"(
43 194 255 255 255 194 43
194 255 255 255 255 255 194
255 255 255 255 255 255 255
255 255 255 255 255 255 255
194 255 255 255 255 255 194
43 194 255 255 255 194 43)"},
        {"filled, each pixel once", {5, 4},
            [](YBitmap& target) {
                FillRoundRectangle<kCount>(target, {0, 0, 4, 3}, 1, kOne);
            },
            R"(
1 1 1 1 1
1 1 1 1 1
1 1 1 1 1
1 1 1 1 1)"},
        {"filled with radius 0", {3, 2},
            [](YBitmap& target) {
                // The rows differ by 1, and 1 / 2 rounds down to radius 0, so a plain rectangle
                // remains.
                FillRoundRectangle<kCount>(target, {0, 0, 2, 1}, 3, kOne);
            },
            R"(
1 1 1
1 1 1)"},
    });
}

TEST(Raster, DrawsCirclesAndDiscs)
{
    ExpectPictures({
        {"circle", {11, 6},
            [](YBitmap& target) {
                // Two columns from the centre the circle is sqrt(25 - 4) = 4.58 high, so the pixel
                // 5 above gets 0.58 * 255 = 148 and the one 4 above the remaining 107. Three
                // columns away the height is exactly 4, which gives 0 and 255. The bitmap ends at
                // the centre's row and cuts off the lower half.
                DrawCircle<kCover>(target, {5, 5}, 5, kInk);
            },
            R"(
. . 0 148 229 255 229 148 0 . .
. 0 255 107 26 . 26 107 255 0 .
0 255 . . . . . . . 255 0
148 107 . . . . . . . 107 148
229 26 . . . . . . . 26 229
255 . . . . . . . . . 255)"},
        {"circle of radius 0", {3, 1},
            [](YBitmap& target) {
                DrawCircle<kCount>(target, {1, 0}, 0, kOne);
            },
            R"(
. 1 .)"},
        {"disc", {7, 7},
            [](YBitmap& target) {
                FillCircle<kCover>(target, {3, 3}, 3, kInk);
            },
            R"(
. 100 213 255 213 100 .
100 255 255 255 255 255 100
213 255 255 255 255 255 213
255 255 255 255 255 255 255
213 255 255 255 255 255 213
100 255 255 255 255 255 100
. 100 213 255 213 100 .)"},
        {"disc of radius 0", {3, 1},
            [](YBitmap& target) {
                // Unlike the circle of radius 0, which sets its centre, the disc sets nothing.
                FillCircle<kCount>(target, {1, 0}, 0, kOne);
            },
            R"(
. . .)"},
        {"the first visible row above the centre is smoothed all along", {12, 3},
            [](YBitmap& target) {
                // Row 0 lies 19 above the centre, so the disc's topmost row, 20 above, is cut off.
                // Row 0 then fades over two pixels, 191 and 98, where row 1 fades over one.
                FillCircle<kCover>(target, {0, 19}, 20, kInk);
            },
            R"(
255 255 255 255 255 255 255 191 98 . . .
255 255 255 255 255 255 255 255 255 255 104 .
255 255 255 255 255 255 255 255 255 255 255 191)"},
    });
}

TEST(Raster, DrawsLinesSmoothedAcrossTheirDirection)
{
    ExpectPictures({
        {"flat", {5, 2},
            [](YBitmap& target) {
                // The line falls by 1/4 row per column, and two rows share the 255 of each column:
                // 191 and 64 in column 1, 128 and 127 in column 2. A share of 0, as in columns 0
                // and 4, is not drawn.
                DrawLine<kCover>(target, {4, 1}, {0, 0}, kInk);
            },
            R"(
255 191 128 64 .
. 64 127 191 255)"},
        {"steep", {2, 5},
            [](YBitmap& target) {
                DrawLine<kCover>(target, {0, 0}, {1, 4}, kInk);
            },
            R"(
255 .
191 64
128 127
64 191
. 255)"},
        {"diagonal", {3, 3},
            [](YBitmap& target) {
                DrawLine<kCover>(target, {0, 2}, {2, 0}, kInk);
            },
            R"(
. . 255
. 255 .
255 . .)"},
        {"clipped, with full ends there", {6, 3},
            [](YBitmap& target) {
                target.SetClipRect({1, 0, 4, 1});
                // The ends lie 2000000000 apart, which still fits into int32_t, whose largest
                // value is 2147483647. Columns 1 and 4, where the clip rectangle cuts the line,
                // keep the full 255.
                DrawLine<kCover>(target, {-1000000000, 1}, {1000000000, 1}, kInk);
            },
            R"(
. . . . . .
. 255 255 255 255 .
. . . . . .)"},
        {"alternating between two colours, whatever the coverage", {5, 2},
            [](YBitmap& target) {
                // Red is 0, so Show prints blue, and blending makes 3 of 4 and 8 of 9. The colours
                // alternate like a chessboard: the first where column plus row is even, the second
                // where it is odd.
                DrawLineAlternating(target, {0, 0}, {4, 1}, {4, 0, 0, 255}, {9, 0, 0, 255});
            },
            R"(
3 8 3 8 .
. 3 8 3 8)"},
    });
}

TEST(Raster, DrawsLinesBetweenAnyPoints)
{
    ExpectPictures({
        {"on whole pixels", {4, 2},
            [](YBitmap& target) {
                DrawLineAA<kCover>(target, {3, 0}, {0, 0}, kInk);
            },
            R"(
255 255 255 255
. . . .)"},
        {"between rows", {4, 2},
            [](YBitmap& target) {
                // Whole coordinates are the middles of pixels, so 0.5 lies halfway between rows 0
                // and 1 and splits 255 into 128 and 127. The end at 2.5 still reaches column 2,
                // but not column 3.
                DrawLineAA<kCover>(target, {0, 0.5}, {2.5, 0.5}, kInk);
            },
            R"(
128 128 128 .
127 127 127 .)"},
        {"slanted, with up to three visits to a pixel", {4, 4},
            [](YBitmap& target) {
                DrawLineAA<kCount>(target, {0, 0}, {3, 3}, kOne);
            },
            R"(
2 1 . .
1 2 1 .
. 1 3 2
. . 2 2)"},
        {"steep, walked downwards", {3, 4},
            [](YBitmap& target) {
                // Columns 0 and 1 share the coverage about 7 to 3, as x = 0.3 asks: 90 of 128 is
                // 0.7.
                DrawLineAA<kCover>(target, {0.3, 3}, {0.3, 0.5}, kInk);
            },
            R"(
90 38 .
90 38 .
90 38 .
89 38 .)"},
        {"clipped to one column", {3, 3},
            [](YBitmap& target) {
                target.SetClipRect({1, 0, 1, 2});
                DrawLineAA<kCover>(target, {0, 0}, {2, 2}, kInk);
            },
            R"(
. . .
. . .
. . .)"},
    });
}

TEST(Raster, FillsPolygons)
{
    ExpectPictures({
        {"with a pixel more right of a vertex", {9, 7},
            [](YBitmap& target) {
                FillPolygon<kCount>(target, Points({{3, 0}, {6, 3}, {3, 6}, {0, 3}}), kOne);
            },
            R"(
. . . 1 . . . . .
. . 1 1 1 . . . .
. 1 1 1 1 1 . . .
1 1 1 1 1 1 1 1 .
. 1 1 1 1 1 . . .
. . 1 1 1 . . . .
. . . 1 . . . . .)"},
        {"with a gap", {7, 4},
            [](YBitmap& target) {
                // Rows 0 to 2 cross four upright edges, which pair up as columns 0 to 1 and 5 to
                // 6. The level edge on row 2 does not close the gap there; filling across starts
                // with row 3.
                const auto points = Points({{0, 0}, {1, 0}, {1, 2}, {5, 2}, {5, 0}, {6, 0}, {6, 3}, {0, 3}});
                FillPolygon<kCount>(target, points, kOne);
            },
            R"(
1 1 . . . 1 1
1 1 . . . 1 1
1 1 . . . 1 1
1 1 1 1 1 1 1)"},
        {"whose edges meet in the order that the sort leaves", {7, 6},
            [](YBitmap& target) {
                FillPolygon<kCount>(target, Points({{5, 2}, {3, 3}, {0, 0}, {2, 5}}), kOne);
            },
            R"(
1 . . . . . .
1 1 . . . . .
1 1 1 . . 1 .
. 1 1 1 1 . .
. 1 1 1 . . .
. . 1 . . . .)"},
        {"with points far away", {3, 2},
            [](YBitmap& target) {
                // From -kFar to kFar it is 4294967294, about twice what int holds, so the lengths
                // of these edges need a wider type.
                constexpr int kFar = std::numeric_limits<int>::max();
                FillPolygon<kCount>(
                    target, Points({{-kFar, -kFar}, {1, -kFar}, {1, kFar}, {-kFar, kFar}}), kOne);
            },
            R"(
1 1 .
1 1 .)"},
        {"without height", {3, 1},
            [](YBitmap& target) {
                FillPolygon<kCount>(target, Points({{0, 0}, {2, 0}}), kOne);
            },
            R"(
. . .)"},
    });
}

TEST(Raster, DrawsPartsOfBitmaps)
{
    ExpectPictures({
        {"from a position before the source", {5, 3},
            [](YBitmap& target) {
                // Destination column x shows source column x - 1. Columns 0 and 4 would need
                // source columns -1 and 3, which a bitmap 3 wide does not have, so they stay
                // undrawn.
                DrawBitmap<kCover>(target, {0, 0, 4, 4}, NumberedBitmap(3, 2), {-1, 0}, 255);
            },
            R"(
. 10 20 30 .
. 40 50 60 .
. . . . .)"},
        {"clipped", {5, 2},
            [](YBitmap& target) {
                target.SetClipRect({2, 1, 3, 1});
                // Clipping must move the start in the source along: column 2 of row 1 still shows
                // 80, not the 60 that begins this source row.
                DrawBitmap<kCover>(target, {0, 0, 4, 4}, NumberedBitmap(5, 2), {0, 0}, 255);
            },
            R"(
. . . . .
. . 80 90 .)"},
        {"as a pattern that clipping does not move", {6, 3},
            [](YBitmap& target) {
                target.SetClipRect({2, 0, 5, 2});
                // The tile is 20 30 above 50 60. It is counted from the left edge of the
                // destination, -1, so column 2 is 3 steps in and 3 % 2 = 1 picks 30; counted from
                // the clip rectangle it would be 20.
                DrawPattern<kCover>(target, {-1, 0, 4, 2}, NumberedBitmap(3, 3), {1, 0, 2, 1}, 255);
            },
            R"(
. . 30 20 30 .
. . 60 50 60 .
. . 30 20 30 .)"},
        {"as a pattern that the source does not have", {2, 1},
            [](YBitmap& target) {
                // Source column 3 does not exist, and a tile that is not wholly inside the source
                // is not drawn at all, while DrawBitmap draws the part that exists.
                DrawPattern<kCover>(target, {0, 0, 1, 0}, NumberedBitmap(3, 3), {1, 0, 3, 1}, 255);
            },
            R"(
. .)"},
    });
}

TEST(Raster, DrawsMasksWithTheirRunsOnlyWhereTheyCover)
{
    YAlphaMask mask;
    mask.SetSize(20, 2);
    mask.SetCoverage(1, 0, 100);
    mask.SetCoverage(17, 1, 200);
    mask.SetCoverage(18, 1, 255);

    Canvas whole(5, 3);
    // Canvas column 1 shows mask column 16, so 17 and 18 land in columns 2 and 3. Without runs the
    // pixels of coverage 0 are written too.
    DrawAlphaMask<kCover>(whole, {1, 0, 9, 9}, mask, {16, 0}, kInk);
    EXPECT_EQ(Show(whole), R"(
. 0 0 0 0
. 0 200 255 0
. . . . .)");

    // From here on the pixels of coverage 0 are skipped, and the zeros of the first picture become
    // dots.
    mask.BuildRuns();
    Canvas covered(5, 3);
    DrawAlphaMask<kCover>(covered, {1, 0, 9, 9}, mask, {16, 0}, kInk);
    DrawAlphaMask<kCover>(covered, {0, 2, 0, 2}, mask, {1, 0}, kInk);
    EXPECT_EQ(Show(covered), R"(
. . . . .
. . 200 255 .
100 . . . .)");
}

TEST(Raster, StretchesBitmaps)
{
    Canvas ramp(3, 1);
    for (int32_t x = 0; x < 3; ++x) {
        ramp.GetRow(0)[x] = {0, 0, 255, static_cast<uint8_t>(100 * x)};
    }
    // Draws the ramp with alphas 0, 100 and 200 into one row. The first and last pixels of both
    // rectangles meet, so five columns over source columns 0 to 2 step by 2 / 4 and give 0, 50,
    // 100, 150 and 200 before the losses.
    const auto stretched = [&](const YRect& destination, const YRect& sourceRect) {
        Canvas canvas(6, 1);
        DrawBitmapStretched<kCover>(canvas, destination, ramp, sourceRect, 255);
        return Show(canvas);
    };
    // Each of the two mixtures loses a step.
    EXPECT_EQ(stretched({0, 0, 4, 0}, {0, 0, 2, 0}), "\n0 48 98 148 198 .");
    EXPECT_EQ(stretched({-2, 0, 2, 0}, {0, 0, 2, 0}), "\n98 148 198 . . .") << "clipped";
    // The step is 5 / 5 = 1, so destination column x shows source column x - 1, and only columns 1
    // to 3 find a source pixel.
    EXPECT_EQ(stretched({0, 0, 5, 0}, {-1, 0, 4, 0}), "\n. 0 98 198 . .") << "beyond the source";
    // A single column leaves a distance of 0 to divide by; it shows the first source column, 100
    // less two steps.
    EXPECT_EQ(stretched({1, 0, 1, 0}, {1, 0, 2, 0}), "\n. 98 . . . .") << "one pixel wide";
    EXPECT_EQ(stretched({-9, 0, -9, 0}, {0, 0, 9, 0}), "\n. . . . . .") << "outside, without a step";
    EXPECT_EQ(stretched({0, 0, 5, 0}, {3, 0, 5, 0}), "\n. . . . . .") << "nothing of the source";
}

TEST(Raster, RepeatsBitmapsInOneDirection)
{
    ExpectPictures({
        {"rows", {2, 5},
            [](YBitmap& target) {
                // Rows repeat after the 3 that the bitmap has, not after the 9 of the source
                // rectangle: rows 1 to 4 show source rows 1, 2, 0 and 1, each alpha one lower than
                // in the source.
                target.SetClipRect({0, 1, 1, 4});
                DrawBitmapStretchedH<kCover>(target, {0, 0, 1, 9}, NumberedBitmap(1, 3), {0, 0, 0, 8}, 255);
            },
            R"(
. .
19 19
29 29
9 9
19 19)"},
        {"columns", {5, 1},
            [](YBitmap& target) {
                // Column 0 is one step into the destination, so it shows the second of the two
                // source columns, 30, which loses two steps here.
                DrawBitmapStretchedV<kCover>(target, {-1, 0, 3, 0}, NumberedBitmap(3, 1), {1, 0, 2, 0}, 255);
            },
            R"(
28 18 28 18 .)"},
        {"columns that the source does not have", {2, 1},
            [](YBitmap& target) {
                DrawBitmapStretchedV<kCover>(target, {0, 0, 1, 0}, NumberedBitmap(3, 1), {3, 0, 4, 0}, 255);
            },
            R"(
. .)"},
    });
}

// Discs and lines smooth their clipped ends anew; all other shapes only lose what is clipped.
TEST(Raster, ClippingLeavesTheOtherPixelsAlone)
{
    // Static, so that the lambdas can use it without a capture and still convert to function
    // pointers.
    static const NumberedBitmap source(6, 6);
    const std::initializer_list<std::pair<const char*, void (*)(YBitmap&)>> shapes = {
        {"area",
            [](YBitmap& target) {
                FillArea<kCover>(target, {0, 2, 8, 9}, kInk);
            }},
        {"outline",
            [](YBitmap& target) {
                DrawRoundRectangle<kCover>(target, {0, 0, 11, 9}, 4, kInk);
            }},
        {"rounded area",
            [](YBitmap& target) {
                FillRoundRectangle<kCover>(target, {0, 0, 11, 9}, 4, kInk);
            }},
        {"circle",
            [](YBitmap& target) {
                DrawCircle<kCover>(target, {4, 5}, 5, kInk);
            }},
        {"polygon",
            [](YBitmap& target) {
                FillPolygon<kCover>(target, Points({{0, 1}, {11, 4}, {3, 11}}), kInk);
            }},
        {"pattern",
            [](YBitmap& target) {
                DrawPattern<kCover>(target, {1, 1, 11, 11}, source, {1, 0, 4, 2}, 255);
            }},
        {"stretched",
            [](YBitmap& target) {
                DrawBitmapStretched<kCover>(target, {0, 0, 10, 10}, source, {0, 0, 5, 5}, 255);
            }},
    };
    const YRect clip{3, 2, 8, 6};
    for (const auto& [name, draw] : shapes) {
        Canvas expected(12, 12);
        // Draws without a clip rectangle and then clears all pixels outside `clip`; drawing with
        // it set must give the same picture.
        draw(expected);
        for (int32_t y = 0; y < 12; ++y) {
            for (int32_t x = 0; x < 12; ++x) {
                if (!clip.Contains({x, y})) {
                    expected.GetRow(y)[x] = {};
                }
            }
        }
        Canvas clipped(12, 12);
        clipped.SetClipRect(clip);
        draw(clipped);
        EXPECT_EQ(Show(clipped), Show(expected)) << name;

        Canvas untouched(12, 12);
        // Right 4 is less than left 5, so no column is inside. As edges are inclusive, {5, 5, 5,
        // 8} would still hold one.
        untouched.SetClipRect({5, 5, 4, 8});
        draw(untouched);
        EXPECT_EQ(Show(untouched), Show(Canvas(12, 12))) << name << " with an empty clip rectangle";
    }
}

TEST(Raster, ShapesWithoutMeaningDrawNothing)
{
    constexpr double kInfinite = std::numeric_limits<double>::infinity();
    constexpr double kUnknown = std::numeric_limits<double>::quiet_NaN();
    Canvas canvas(8, 8);
    // 46341 is the smallest radius whose square, 2147488281, no longer fits into int32_t; 46340
    // squared does.
    for (const int32_t radius : {-1, 46341, std::numeric_limits<int32_t>::max()}) {
        DrawCircle<kCover>(canvas, {4, 4}, radius, kInk);
        FillCircle<kCover>(canvas, {4, 4}, radius, kInk);
    }
    DrawRoundRectangle<kCover>(canvas, {1, 1, 6, 6}, -1, kInk);
    FillRoundRectangle<kCover>(canvas, {1, 1, 6, 6}, -1, kInk);
    DrawRoundRectangle<kCover>(canvas, {4, 1, 3, 6}, 0, kInk);
    for (const double x : {kInfinite, -kInfinite, kUnknown}) {
        DrawLineAA<kCover>(canvas, {x, 2}, {4, 4}, kInk);
        DrawLineAA<kCover>(canvas, {4, 4}, {2, x}, kInk);
    }
    FillPolygon<kCover>(canvas, {}, kInk);
    // An inclusive rectangle from 0 to -1 is 0 wide and 0 high, a tile size by which no remainder
    // can be taken.
    DrawPattern<kCover>(canvas, {0, 0, 7, 7}, YBitmap(), {0, 0, -1, -1}, 255);
    DrawBitmapStretched<kCover>(canvas, {0, 0, 7, 7}, YBitmap(), {0, 0, 3, 3}, 255);
    // All calls share one canvas, so a failure here does not tell which of them drew; the shown
    // pixels have to hint at it.
    EXPECT_EQ(Show(canvas), Show(Canvas(8, 8)));
}

TEST(Raster, PalettedBitmapsAreDrawnButNotDrawnInto)
{
    YPalette palette{};
    // Red 1 lets Show print the alpha 70. Index 0 keeps its zeroed entry, so copying it looks like
    // an undrawn pixel.
    palette[7] = {0, 0, 1, 70};
    YBitmap paletted;
    paletted.SetSizePaletted({2, 1}, palette);
    paletted.GetIndexes()[0] = 7;
    paletted.GetIndexes()[1] = 0;

    Canvas canvas(4, 1);
    DrawBitmap<kCover>(canvas, {0, 0, 1, 0}, paletted, {0, 0}, 255);
    DrawPattern<kCover>(canvas, {2, 0, 3, 0}, paletted, {0, 0, 0, 0}, 255);
    EXPECT_EQ(Show(canvas), "\n70 . 70 70");

    // The pixels are indexes into the palette and cannot take a colour, so both calls must leave
    // them alone.
    FillArea<kCover>(paletted, {0, 0, 1, 0}, kInk);
    DrawLine<kCover>(paletted, {0, 0}, {1, 0}, kInk);
    EXPECT_EQ(paletted.GetIndexes()[0], 7);
}
