/*
 * Draws shapes, gradients, lines and other bitmaps into a small bitmap and checks single pixels,
 * above all to tell whether the system or the drawer's own code did the work. The canvas starts
 * with a weak alpha of 50, and the two ways leave different alphas behind, so the alpha shows
 * which was taken. The choice depends on the bitmap's memory, the color's alpha, the operation and
 * a setting of the drawer. Clip rectangle and pen are remembered between calls, so a test that
 * changes them influences its later drawing.
 */
#include "gfx/YDrawerToYBitmap.h"

#include "gfx/YBitmap.h"
#include "gfx/YGDIObject.h"
#include "tests/gfx/Pictures.h"

#include <vector>

namespace {

// The alpha is neither 0 nor 255, so it differs both from an opaque pixel and from an empty one.
constexpr YColor kGrey{100, 100, 100, 50};
constexpr YColor kBlue{200, 0, 0, 255};
constexpr YVector2DT<int> kCentre{5, 5};

// A bitmap filled with one colour.
struct Canvas {
    explicit Canvas(YBitmapMemory memory, YColor color = kGrey)
        : bitmap({12, 12}, memory)
        , drawer(&bitmap)
    {
        // The drawer is already attached, but it works on the same pixels and so finds them
        // filled.
        std::fill_n(bitmap.GetPixels(), 12 * 12, color);
    }

    std::vector<int> GetBluesOfRow(int32_t y, int32_t count) const
    {
        std::vector<int> blues;
        for (int x = 0; x < count; ++x) {
            blues.push_back(bitmap.GetRow(y)[x].blue);
        }
        return blues;
    }

    // Must stay ahead of the drawer: members are built in this order, and the drawer is given the
    // address of the bitmap.
    YBitmap bitmap;
    YDrawerToYBitmap drawer;
};

YArray<YVector2DT<int>> MakeDiamond()
{
    YArray<YVector2DT<int>> corners;
    // The top corner is the pixel 5, 0 that the shape test looks at, and the last corner is where
    // the pen test expects the pen.
    for (const YVector2DT<int> corner : {YVector2DT<int>{5, 0}, {10, 5}, {5, 10}, {0, 5}}) {
        corners.Add(corner);
    }
    return corners;
}

} // namespace

// All of these reach the pixel (5, 0). The system writes it opaque; the shapes' own blending keeps its alpha.
TEST(YDrawerToYBitmap, DrawsNearlyOpaqueShapesWithTheSystemWhereAllowed)
{
    const struct {
        const char* name;
        // Whether the system may draw the shape only if the drawer was created with
        // YShapeDrawing::System. Plain rectangles look the same either way and need no such
        // consent.
        bool needsPermission;
        void (*draw)(YDrawer&, YColor);
    } kCases[] = {
        {"Rectangle", false,
            [](YDrawer& drawer, YColor color) {
                drawer.Rectangle({0, 0, 10, 10}, color, YColorOp::Alphablend);
            }},
        {"RoundRectangle", true,
            [](YDrawer& drawer, YColor color) {
                // The corners are small enough to leave the middle of the top edge, and so the
                // tested pixel, in place.
                drawer.RoundRectangle({0, 0, 10, 10}, 2, color, YColorOp::Alphablend);
            }},
        {"FillRoundRectangle", true,
            [](YDrawer& drawer, YColor color) {
                drawer.FillRoundRectangle({0, 0, 10, 10}, 2, color, YColorOp::Alphablend);
            }},
        {"Circle", true,
            [](YDrawer& drawer, YColor color) { drawer.Circle(kCentre, 5, color, YColorOp::Alphablend); }},
        {"FillCircle", true,
            [](YDrawer& drawer, YColor color) {
                drawer.FillCircle(kCentre, 5, color, YColorOp::Alphablend);
            }},
        {"PolyLine", true,
            [](YDrawer& drawer, YColor color) {
                drawer.PolyLine(MakeDiamond(), color, YColorOp::Alphablend);
            }},
        {"FillPolygon", true,
            [](YDrawer& drawer, YColor color) {
                drawer.FillPolygon(MakeDiamond(), color, YColorOp::Alphablend);
            }},
    };
    for (const auto& item : kCases) {
        for (const YBitmapMemory memory : {YBitmapMemory::Plain, YBitmapMemory::System}) {
            for (const YShapeDrawing shapes : {YShapeDrawing::Smooth, YShapeDrawing::System}) {
                // The two sides of the limit: 240 counts as nearly opaque, 239 does not.
                for (const uint8_t alpha : {239, 240}) {
                    // A new canvas for each combination, as an alpha of 255 left by an earlier one
                    // would look like the system's work.
                    Canvas canvas(memory);
                    YDrawerToYBitmap drawer(&canvas.bitmap, shapes);
                    item.draw(drawer, {200, 0, 0, alpha});
                    // All conditions must hold together. The system can only reach pixels in its
                    // own kind of memory, whatever the drawer is allowed.
                    const bool usesSystem = memory == YBitmapMemory::System && alpha == 240
                        && (shapes == YShapeDrawing::System || !item.needsPermission);
                    EXPECT_EQ(canvas.bitmap.GetRow(0)[5].alpha, usesSystem ? 255 : kGrey.alpha)
                        << item.name << " with alpha " << int{alpha};
                }
            }
        }
    }
}

// The system's blending adds to the target's alpha.
TEST(YDrawerToYBitmap, BlendsBitmapsWithTheSystemAtAnyOpacity)
{
    const struct {
        const char* name;
        // Lambdas without captures turn into plain function pointers, so each case can be drawn
        // into three different canvases.
        void (*draw)(YDrawer&, YBitmap&, YColorOp);
    } kCases[] = {
        {"PatBlt",
            [](YDrawer& drawer, YBitmap& source, YColorOp op) {
                // The source is far smaller than the target, so pixel 8, 8 is only reached if the
                // tile is repeated.
                drawer.PatBlt({0, 0, 9, 9}, source, {0, 0, 1, 1}, 128, op);
            }},
        {"BitBlt",
            [](YDrawer& drawer, YBitmap& source, YColorOp op) {
                drawer.BitBlt({0, 0, 9, 9}, source, {0, 0}, 128, op);
            }},
        {"StretchBlt",
            [](YDrawer& drawer, YBitmap& source, YColorOp op) {
                drawer.StretchBlt({0, 0, 9, 9}, source, {0, 0, 3, 3}, 128, op);
            }},
        {"StretchBltH",
            [](YDrawer& drawer, YBitmap& source, YColorOp op) {
                drawer.StretchBltH({0, 0, 9, 9}, source, {0, 0, 3, 3}, 128, op);
            }},
        {"StretchBltV",
            [](YDrawer& drawer, YBitmap& source, YColorOp op) {
                drawer.StretchBltV({0, 0, 9, 9}, source, {0, 0, 3, 3}, 128, op);
            }},
    };
    // Lies in plain memory, so blending through the system needs a converted copy of it.
    Canvas source(YBitmapMemory::Plain, kBlue);
    for (const auto& item : kCases) {
        Canvas plain(YBitmapMemory::Plain);
        item.draw(plain.drawer, source.bitmap, YColorOp::Alphablend);
        EXPECT_EQ(plain.bitmap.GetRow(8)[8].alpha, kGrey.alpha) << item.name;
        // Half of 200 over half of 100 is about 150; the tolerance allows for the rounding of both
        // ways.
        EXPECT_NEAR(plain.bitmap.GetRow(8)[8].blue, 149, 2) << item.name;

        Canvas system(YBitmapMemory::System);
        // Modulate has no counterpart in the system's blending, so the alpha stays even in system
        // memory.
        item.draw(system.drawer, source.bitmap, YColorOp::Modulate);
        EXPECT_EQ(system.bitmap.GetRow(8)[8].alpha, kGrey.alpha) << item.name;

        Canvas blended(YBitmapMemory::System);
        item.draw(blended.drawer, source.bitmap, YColorOp::Alphablend);
        // Proves that the system did it: its blending gives about 128 + 50 * 127 / 255 = 153
        // instead of 50.
        EXPECT_GT(blended.bitmap.GetRow(8)[8].alpha, kGrey.alpha) << item.name;
        EXPECT_NEAR(blended.bitmap.GetRow(8)[8].blue, 149, 2) << item.name;
    }
}

TEST(YDrawerToYBitmap, BlendsABitmapAsItWasUntilToldOfTheChange)
{
    Canvas source(YBitmapMemory::Plain, kBlue);
    Canvas target(YBitmapMemory::System);
    const auto draw = [&] {
        // One opaque pixel, so the previous content of the target leaves no trace in the next
        // result.
        target.drawer.BitBlt({0, 0, 0, 0}, source.bitmap, {0, 0}, 255, YColorOp::Alphablend);
        return target.bitmap.GetPixels()[0].blue;
    };
    // One less than the blue of 200 in the source. This first call also makes the copy that the
    // later calls reuse.
    EXPECT_EQ(draw(), 199);
    source.bitmap.GetPixels()[0].blue = 10;
    EXPECT_EQ(draw(), 199);
    // Whoever writes pixels directly has to call this before the bitmap is blended again, or the
    // old picture appears.
    YDrawerToYBitmap::UpdateBitmap(source.bitmap);
    EXPECT_EQ(draw(), 9);
}

TEST(YDrawerToYBitmap, NothingIsDrawnOutsideTheClipRectangle)
{
    for (const YBitmapMemory memory : {YBitmapMemory::Plain, YBitmapMemory::System}) {
        // In the second rectangle the right edge, 2, lies before the left one, 8. It contains no
        // pixel, so the whole canvas has to stay grey.
        for (const YRect& clip : {YRect{2, 2, 3, 3}, YRect{8, 0, 2, 11}}) { // the second one is empty
            Canvas canvas(memory);
            Canvas source(YBitmapMemory::System, kBlue);
            // Allows the system for all shapes, so both ways are tried, depending on the memory.
            YDrawerToYBitmap drawer(&canvas.bitmap, YShapeDrawing::System);
            drawer.SetClipRect(clip);
            const YRect all{0, 0, 11, 11};
            // Each operation can take another path, and each of these paths has to respect the
            // clip rectangle by itself.
            for (const YColorOp op : {YColorOp::Copy, YColorOp::Alphablend, YColorOp::Add}) {
                drawer.FillRectangle(all, kBlue, op);
                drawer.FillRectangleGradient(all, kBlue, kBlue, YGradientDirection::LeftToRight, op);
                drawer.Rectangle(all, kBlue, op);
                drawer.FillRoundRectangle(all, 3, kBlue, op);
                drawer.FillCircle(kCentre, 6, kBlue, op);
                drawer.FillPolygon(MakeDiamond(), kBlue, op);
                drawer.BitBlt(all, source.bitmap, {0, 0}, 255, op);
                drawer.PatBlt(all, source.bitmap, {0, 0, 4, 4}, 255, op);
                drawer.StretchBlt(all, source.bitmap, {0, 0, 4, 4}, 255, op);
            }
            drawer.SetPixel({1, 1}, kBlue);
            // Reading obeys the clip rectangle too: a pixel outside gives opaque black instead of
            // its color.
            EXPECT_EQ(drawer.GetPixel({1, 1}), (YColor{0, 0, 0, 255}));
            // Needed before the comparison, as every pixel outside the old clip rectangle would be
            // read as black.
            drawer.SetClipRect(all);
            for (int y = 0; y < 12; ++y) {
                for (int x = 0; x < 12; ++x) {
                    // Works in both directions: pixels outside must be unchanged, and those inside
                    // must have been drawn.
                    EXPECT_EQ(drawer.GetPixel({x, y}) == kGrey, !clip.Contains({x, y})) << x << ", " << y;
                }
            }
        }
    }
}

TEST(YDrawerToYBitmap, GradientsRunFromOneColorToTheOther)
{
    constexpr YColor kFrom{0, 0, 0, 255};
    constexpr YColor kTo{255, 0, 0, 255};
    Canvas canvas(YBitmapMemory::Plain);
    canvas.drawer.FillRectangleGradient(
        {0, 0, 4, 3}, kFrom, kTo, YGradientDirection::LeftToRight, YColorOp::Copy);
    // Five columns have four steps of about 64. The gradient ends at 254 rather than 255, and the
    // sixth column keeps its grey.
    EXPECT_EQ(canvas.GetBluesOfRow(3, 6), (std::vector{0, 62, 126, 190, 254, 100}));
    EXPECT_EQ(canvas.bitmap.GetPixels()[0].alpha, 254);

    canvas.drawer.SetClipRect({0, 2, 0, 11}); // does not move the gradient
    canvas.drawer.FillRectangleGradient(
        {0, 0, 0, 4}, kTo, kFrom, YGradientDirection::TopToBottom, YColorOp::Copy);
    // Outside the clip rectangle, so this is still the 0 from the left end of the first gradient.
    EXPECT_EQ(canvas.bitmap.GetRow(1)[0].blue, 0);
    // Row 2 is halfway from row 0 to row 4. A gradient that began at the clip rectangle would be
    // near 255 here.
    EXPECT_EQ(canvas.bitmap.GetRow(2)[0].blue, 127);
    EXPECT_EQ(canvas.bitmap.GetRow(4)[0].blue, 0);
}

TEST(YDrawerToYBitmap, OpaqueBlendingFillsExactly)
{
    Canvas canvas(YBitmapMemory::Plain);
    canvas.drawer.FillRectangle({0, 0, 0, 0}, kBlue, YColorOp::Alphablend);
    // With alpha 255 the color is written as it is, including its alpha, so the 50 of the canvas
    // disappears.
    EXPECT_EQ(canvas.bitmap.GetPixels()[0], kBlue);
    canvas.drawer.FillRectangle({1, 0, 1, 0}, {200, 0, 0, 254}, YColorOp::Alphablend);
    // One step below, real blending takes place: the blue falls a little short of 200 and the
    // alpha of the canvas remains.
    EXPECT_EQ(canvas.bitmap.GetPixels()[1], (YColor{198, 0, 0, 50}));
}

TEST(YDrawerToYBitmap, ThePenFollowsWhatIsDrawn)
{
    Canvas canvas(YBitmapMemory::Plain);
    YDrawer& drawer = canvas.drawer;
    drawer.MoveTo({1, 1});
    drawer.LineTo({5, 5}, kBlue, YColorOp::None);
    // The pen belongs to the bitmap, not to the drawer. An operation that draws nothing does not
    // move it either.
    EXPECT_EQ(canvas.bitmap.penPosition, (YVector2DT<int>{1, 1}));
    drawer.LineTo({-500, -9}, kBlue, YColorOp::Copy); // where it leads, not where it was cut
    EXPECT_EQ(canvas.bitmap.penPosition, (YVector2DT<int>{-500, -9}));
    drawer.PolyLine(MakeDiamond(), kBlue, YColorOp::Copy);
    // The pen stays at the last corner given, not at the first one.
    EXPECT_EQ(canvas.bitmap.penPosition, (YVector2DT<int>{0, 5}));

    // The floating pen is a position of its own, set and read apart from the whole-numbered one.
    drawer.MoveToF({1, 1});
    drawer.LineToF({2.5, 1e9}, kBlue, YColorOp::Copy);
    EXPECT_EQ(canvas.bitmap.floatingPenPosition, (YVector2DT<double>{2.5, 1e9}));
}

TEST(YDrawerToYBitmap, WithoutABitmapItOnlyMeasures)
{
    YDrawerToYBitmap drawer(nullptr);
    EXPECT_EQ(drawer.GetWidth(), 0);
    EXPECT_EQ(drawer.GetHeight(), 0);
    drawer.SetClipRect({1, 1, 2, 2});
    // Setting a clip rectangle has no effect without a bitmap; it stays empty.
    EXPECT_EQ(drawer.GetClipRect(), (YRect{0, 0, -1, -1}));
    // From here on the calls must simply do nothing, and reading gives the same black as outside a
    // clip rectangle.
    drawer.FillRectangle({0, 0, 9, 9}, kBlue, YColorOp::Copy);
    drawer.LineTo({3, 3}, kBlue, YColorOp::Copy);
    drawer.SetPixel({0, 0}, kBlue);
    EXPECT_EQ(drawer.GetPixel({0, 0}), (YColor{0, 0, 0, 255}));
}

TEST(YDrawerToYBitmap, APalettedBitmapIsDrawnButNotDrawnInto)
{
    YPalette colors{};
    // All indexes of the new bitmap are 0, so this one entry colors the whole picture.
    colors[0] = kBlue;
    YBitmap paletted;
    paletted.SetSizePaletted({12, 12}, colors);
    Canvas canvas(YBitmapMemory::System);
    canvas.drawer.StretchBlt({0, 0, 11, 11}, paletted, {0, 0, 5, 5}, 255, YColorOp::Copy);
    // Stretching may round, while the plain copy below has to match exactly.
    EXPECT_NEAR(canvas.bitmap.GetPixels()[0].blue, 200, 2);
    canvas.drawer.BitBlt({0, 0, 11, 11}, paletted, {0, 0}, 255, YColorOp::Copy);
    EXPECT_EQ(canvas.bitmap.GetPixels()[0], kBlue);

    // The roles are swapped now: the paletted bitmap becomes the target, with every way of drawing
    // allowed.
    YDrawerToYBitmap drawer(&paletted, YShapeDrawing::System);
    for (const YColorOp op : {YColorOp::Copy, YColorOp::Alphablend, YColorOp::Add}) {
        drawer.FillRectangle({0, 0, 11, 11}, kGrey, op);
        drawer.FillCircle(kCentre, 3, kBlue, op);
        drawer.Rectangle({0, 0, 11, 11}, kBlue, op);
        drawer.BitBlt({0, 0, 11, 11}, canvas.bitmap, {0, 0}, 255, op);
        drawer.StretchBlt({0, 0, 11, 11}, canvas.bitmap, {0, 0, 5, 5}, 255, op);
    }
    // No index has changed in any of the 12 * 12 pixels, whichever operation was tried.
    EXPECT_EQ(std::count(paletted.GetIndexes(), paletted.GetIndexes() + 144, 0), 144);
    // Not the blue of index 0: the drawer does not read through the palette of its own target.
    EXPECT_EQ(drawer.GetPixel({0, 0}), (YColor{0, 0, 0, 255}));
}
