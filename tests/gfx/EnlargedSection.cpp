/*
 * Draws small outlined and filled shapes, fans of lines and a triangle into a bitmap in memory,
 * then copies each of its pixels to the sheet as a block of 6 x 6. The enlargement does no
 * smoothing of its own, so what shows at the edges comes from the drawing functions alone.
 */
#include "gfx/YBitmap.h"
#include "gfx/YDrawerToYBitmap.h"
#include "tests/gfx/Sheet.h"

// Small shapes six times as large, to see how their edges are smoothed.

namespace {

constexpr int32_t kScale = 6;
constexpr YVector2DT<int> kSize{SheetSection::kWidth / kScale, 24};

const SheetSection kEnlarged("Lines and shapes, enlarged", kScale* kSize.y, [](YDrawer& drawer) {
    constexpr YColor kInk{40, 30, 20, 255};
    constexpr YColorOp kOp = YColorOp::Alphablend;
    YBitmap bitmap(kSize, YBitmapMemory::Plain);
    YDrawerToYBitmap small(&bitmap);
    small.FillRectangle(bitmap.GetBounds(), {255, 255, 255, 255}, YColorOp::Copy);
    small.RoundRectangle({1, 1, 22, 22}, 7, kInk, kOp);
    small.FillRoundRectangle({25, 1, 46, 22}, 7, kInk, kOp);
    small.Circle({59, 12}, 10, kInk, kOp);
    small.FillCircle({82, 12}, 10, kInk, kOp);
    for (int32_t x = 0; x <= 20; x += 5) {
        // LineTo moves the current position, so each line of the fan has to go back to the start.
        // The second fan uses fractional coordinates, with its ends half way between whole
        // numbers.
        small.MoveTo({95, 1});
        small.LineTo({95 + x, 22 - x}, kInk, kOp);
        small.MoveToF({118.5, 1.5});
        small.LineToF({118.5 + x, 21.5 - x}, kInk, kOp);
    }
    YArray<YVector2DT<int>> triangle;
    triangle.Add({142, 3});
    triangle.Add({163, 10});
    triangle.Add({148, 22});
    small.FillPolygon(triangle, kInk, kOp);

    for (int32_t y = 0; y < kSize.y; ++y) {
        for (int32_t x = 0; x < kSize.x; ++x) {
            // A rectangle includes its last row and column, so 0 to 5 covers six pixels. The
            // shapes reach column 163, which ends at 983 on the sheet.
            const YVector2DT<int> corner{kScale * x, kScale * y};
            drawer.FillRectangle(
                YRect{0, 0, kScale - 1, kScale - 1}.MovedBy(corner), bitmap.GetRow(y)[x], YColorOp::Copy);
        }
    }
});

} // namespace
