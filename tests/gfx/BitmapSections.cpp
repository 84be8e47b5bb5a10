/*
 * Draws the parts of a test sheet that deal with bitmaps: colour operations, pictures from the
 * resources, ways of placing a bitmap, transforms and waveforms. Each section is a constant that
 * pairs a title and a height with a function that draws into the given drawer. Most of them use
 * the same colour disc, made anew by MakeColorDisc, and move a left edge along as they place their
 * pictures side by side.
 */
#include "gfx/BitmapTransforms.h"
#include "gfx/ColorOperations.h"
#include "gfx/ImageFiles.h"
#include "gfx/WaveformImage.h"
#include "io/module/Module.h"
#include "tests/gfx/Sheet.h"

#include <cmath>
#include <vector>

// What the sheet shows of bitmaps.

namespace {

constexpr int32_t kSide = 56;

// A disc of all hues that fades out towards its edge.
YBitmap MakeColorDisc()
{
    YBitmap disc({kSide, kSide}, YBitmapMemory::Plain);
    for (int32_t y = 0; y < kSide; ++y) {
        for (int32_t x = 0; x < kSide; ++x) {
            // Adding 0.5 measures from the middle of the pixel, so the offsets run evenly from
            // -27.5 to 27.5.
            const double dx = x - kSide / 2 + 0.5;
            const double dy = y - kSide / 2 + 0.5;
            const double distance = std::hypot(dx, dy) / (kSide / 2);
            YColor& pixel = disc.GetRow(y)[x];
            // The angle of -pi to pi becomes a hue of 1 to 255, which stays within a byte.
            // Saturation grows from the centre outwards and is capped at 1, since the corners are
            // up to 1.39 radii away.
            HSVToColor(pixel, static_cast<uint8_t>(128 + std::atan2(dy, dx) / M_PI * 127),
                static_cast<uint8_t>(255 * std::min(distance, 1.0)), 255);
            // HSVToColor leaves alpha as it is, so it is set here. Half way out it is 255 * 0.75,
            // cut to 191; beyond the radius it is 0.
            pixel.alpha = static_cast<uint8_t>(255 * std::max(1 - distance * distance, 0.0));
        }
    }
    return disc;
}

// Black to white, and three colours.
void DrawBackground(YDrawer& drawer, const YRect& area)
{
    // The gradient takes the upper half including the middle row, and the colours start one row
    // below it.
    const int32_t middle = (area.top + area.bottom) / 2;
    drawer.FillRectangleGradient({area.left, area.top, area.right, middle}, {0, 0, 0, 255},
        {255, 255, 255, 255}, YGradientDirection::LeftToRight, YColorOp::Copy);
    const YColor kColors[] = {{60, 60, 200, 255}, {60, 180, 60, 255}, {200, 90, 40, 255}};
    // The division drops a remainder, which the last strip takes up: 56 pixels give strips of 18,
    // 18 and 20. The rectangles include their right and bottom edges, hence the - 1.
    const int32_t width = area.GetWidth() / 3;
    for (int32_t i = 0; i < 3; ++i) {
        drawer.FillRectangle({area.left + i * width, middle + 1,
                                 i == 2 ? area.right : area.left + (i + 1) * width - 1, area.bottom},
            kColors[i], YColorOp::Copy);
    }
}

const SheetSection kOperations("Colour operations: a colour above, a bitmap below", 130, [](YDrawer& drawer) {
    YBitmap disc = MakeColorDisc();
    // The values 1 to 16 are all the operations but None, which draws nothing. Each gets a column
    // of 56 pixels and a gap of 6. Both shapes lie across the middle of their background, so each
    // operation meets the greys as well as the colours.
    for (int32_t op = 1; op <= 16; ++op) {
        const int32_t left = (op - 1) * 62;
        const YRect place{left, 0, left + kSide - 1, 126};
        DrawBackground(drawer, {left, 0, left + kSide - 1, 60});
        DrawBackground(drawer, {left, 66, left + kSide - 1, 126});
        drawer.FillCircle({left + kSide / 2, 30}, 24, {40, 120, 220, 200}, static_cast<YColorOp>(op));
        drawer.BitBlt({left, 68, place.right, 68 + kSide - 1}, disc, {0, 0}, 255, static_cast<YColorOp>(op));
    }
});

const SheetSection kPictures("Pictures of the library", 32, [](YDrawer& drawer) {
    // Held for the whole section, as the pictures come from the resources of the module.
    const YModuleHold module;
    int32_t left = 0;
    for (const char* id : {"logo", "MultiBandMute0", "MultiBandMute1", "MultiBandSolo1", "MultiBandBypass1",
             "Eqbandpass", "Eqhighshelf", "Eqnotch", "Eqeqpoint", "Eqeqpoint1", "Eqeqpoint10"}) {
        YBitmap picture;
        LoadTgaFromResource(
            picture, GetModuleInstance().GetResources().GetResource(id), YBitmapMemory::Plain);
        drawer.BitBlt(picture.GetBounds().MovedBy({left, 0}), picture, {0, 0}, 255, YColorOp::Alphablend);
        left += picture.GetWidth() + 10;
    }
});

const SheetSection kPlacement("Placement of bitmaps", 100, [](YDrawer& drawer) {
    YBitmap disc = MakeColorDisc();
    const YRect whole = disc.GetBounds();
    int32_t left = 0;
    // Paints the next white panel and moves left past it. The calls below therefore stand on the
    // sheet from left to right in the order in which they are made.
    const auto next = [&](int32_t width) {
        const YRect place{left, 0, left + width - 1, 99};
        drawer.FillRectangle(place, {255, 255, 255, 255}, YColorOp::Copy);
        left += width + 6;
        return place;
    };
    // Only the middle 28 x 28 pixels are the pattern. Their corners still have an alpha of about
    // 136, so no pixel of it is fully transparent.
    drawer.PatBlt(next(120), disc, {14, 14, 41, 41}, 255, YColorOp::Alphablend);
    drawer.StretchBlt(next(120), disc, whole, 255, YColorOp::Alphablend);
    drawer.StretchBltH(next(120), disc, whole, 255, YColorOp::Alphablend);
    drawer.StretchBltV(next(120), disc, whole, 255, YColorOp::Alphablend);
    const YBltFlags kFlags[] = {{}, BltRight | BltBottom, BltFillX, BltFillY};
    for (const YBltFlags flags : kFlags) {
        drawer.AlignedBlt(next(76), disc, whole, flags, 255, YColorOp::Alphablend);
    }
    // This panel is narrower than the disc of 56 pixels, unlike those of 76 above.
    drawer.AlignedBlt(next(40), disc, whole, {}, 255, YColorOp::Alphablend);
});

const SheetSection kTransforms("Transforms of bitmaps, and a waveform", 100, [](YDrawer& drawer) {
    int32_t left = 0;
    // Transforms change the bitmap in place, so each starts with a fresh disc. The width is read
    // after the transform, because Resize changes it.
    const auto show = [&](const auto& transform) {
        YBitmap disc = MakeColorDisc();
        transform(disc);
        drawer.BitBlt({left, 0, left + disc.GetWidth() - 1, disc.GetHeight() - 1}, disc, {0, 0}, 255,
            YColorOp::Alphablend);
        left += disc.GetWidth() + 6;
    };
    // The unchanged disc, to compare the others with.
    show([](YBitmap&) {});
    show([](YBitmap& bitmap) { ColorizeHue(bitmap, {255, 0, 0, 255}); });
    show([](YBitmap& bitmap) { ColorizeHueSaturation(bitmap, {80, 160, 255, 200}); });
    show([](YBitmap& bitmap) { ChangeSaturation(bitmap, 0, 0.4f); });
    show([](YBitmap& bitmap) { Blur(bitmap, 1); });
    show([](YBitmap& bitmap) { Resize(bitmap, {100, 100}); });
    show([](YBitmap& bitmap) { Resize(bitmap, {30, 30}); });

    std::vector<float> samples;
    // A tone with a period of about 314 samples, whose loudness swells and fades about five times
    // over the whole length.
    for (int i = 0; i < 20000; ++i) {
        samples.push_back(static_cast<float>(std::sin(i * 0.02) * std::sin(i * 0.0008)));
    }
    const float* channels[] = {samples.data(), samples.data()};
    // First all samples, 100 to each pixel of the width, then only the last 150, which is less
    // than one per pixel. The last sample is inclusive.
    for (const int32_t count : {20000, 150}) {
        YBitmap picture({200, 100}, YBitmapMemory::Plain);
        std::fill_n(picture.GetPixels(), 200 * 100, YColor{255, 255, 255, 255});
        RenderWaveform({channels, 1, 20000}, picture, {.firstSample = 20000 - count, .lastSample = 19999});
        drawer.BitBlt({left, 0, left + 199, 99}, picture, {0, 0}, 255, YColorOp::Copy);
        left += 206;
    }
});

} // namespace
