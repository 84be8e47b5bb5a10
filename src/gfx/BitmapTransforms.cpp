/*
 * Changes the colours, the sharpness or the size of a bitmap, which stays the same object
 * throughout. Most of the colour functions hand an action for a single colour to ForEachColor;
 * contrast and brightness go through the rows of the drawing area instead. Blur writes over the
 * pixels it reads, while Resize draws into a second bitmap and takes over its pixels.
 */
#include "gfx/BitmapTransforms.h"

#include "gfx/ColorOperations.h"
#include "gfx/Raster.h"
#include "gfx/Shading.h"

#include <cmath>

namespace {

template <typename Action> void ForEachColor(YBitmap& bitmap, const Action& action)
{
    // Changing an entry of the palette recolours all pixels that use it, so the pixels themselves
    // are left alone.
    if (bitmap.IsPaletted()) {
        std::for_each(bitmap.GetPalette().begin(), bitmap.GetPalette().end(), action);
    } else {
        YColor* const pixels = bitmap.GetPixels();
        // In 64 bits, as 50000 by 50000 pixels are more than an int32_t can count.
        std::for_each(pixels, pixels + int64_t{bitmap.GetWidth()} * bitmap.GetHeight(), action);
    }
}

// A quarter of each channel.
uint32_t Quarter(YColor color) { return std::bit_cast<uint32_t>(color) >> 2 & 0x3F3F3F3F; }

} // namespace

void ColorizeHue(YBitmap& bitmap, YColor color)
{
    ForEachColor(bitmap, [=](YColor& pixel) { ApplyColorOp<YColorOp::Color>(pixel, color, color.alpha); });
}

void ColorizeHueSaturation(YBitmap& bitmap, YColor color)
{
    // Hue and saturation are the same for all pixels; only the value comes from each pixel, which
    // keeps light and shade.
    const uint8_t hue = GetHue(color);
    const uint8_t saturation = GetSaturation(color);
    ForEachColor(bitmap, [=](YColor& pixel) {
        YColor tinted;
        HSVToColor(tinted, hue, saturation, GetValue(pixel));
        MixColors(pixel, tinted, color.alpha);
    });
}

void ChangeSaturation(YBitmap& bitmap, int32_t offset, float factor)
{
    ForEachColor(bitmap, [=](YColor& pixel) {
        // A float beyond the range of the integer must not be cast, so huge factors are cut off
        // first.
        const float scaled = std::fmin(std::fmax(GetSaturation(pixel) * factor, -65536.0f), 65536.0f);
        // The factor comes before the offset: 100 with factor 1.5 and offset 20 gives 170.
        const int64_t saturation = std::clamp<int64_t>(static_cast<int64_t>(scaled) + offset, 0, 255);
        HSVToColor(pixel, GetHue(pixel), static_cast<uint8_t>(saturation), GetValue(pixel));
    });
}

void InvertColors(YBitmap& bitmap)
{
    ForEachColor(bitmap, [](YColor& pixel) { pixel = GetComplement(pixel); });
}

void ChangeContrastBrightness(YBitmap& bitmap, int32_t contrast, int32_t brightness)
{
    const auto change = [=](int64_t channel) {
        // Contrast 255 keeps distances from 127, and 0 makes all channels equal. With contrast 510
        // and brightness 10, 227 becomes 200 + 10 + 127 = 337, cut to 255.
        const int64_t changed = (channel - 127) * contrast / 255 + brightness + 127;
        return static_cast<uint8_t>(std::clamp<int64_t>(changed, 0, 255));
    };
    const YRect area = bitmap.GetDrawingArea();
    for (int32_t y = area.top; y <= area.bottom; ++y) {
        YColor* const row = bitmap.GetRow(y);
        for (int32_t x = area.left; x <= area.right; ++x) {
            row[x] = {change(row[x].blue), change(row[x].green), change(row[x].red), row[x].alpha};
        }
    }
}

void Blur(YBitmap& bitmap, float strength)
{
    if (bitmap.IsPaletted()) {
        return;
    }
    // Strength goes from 0 to 1; 0.5 gives 127.
    const auto weight = static_cast<uint8_t>(static_cast<int>(strength * 255.0f));
    // The outermost pixels lack a neighbour and stay as they are.
    for (int32_t y = 1; y < bitmap.GetHeight() - 1; ++y) {
        const YColor* above = bitmap.GetRow(y - 1);
        const YColor* below = bitmap.GetRow(y + 1);
        YColor* row = bitmap.GetRow(y);
        for (int32_t x = 1; x < bitmap.GetWidth() - 1; ++x) {
            // All four channels are added in one number: 255 is quartered to 63, and 4 * 63 = 252
            // never carries into the next channel. The pixels above and to the left are blurred
            // already.
            const uint32_t neighbours =
                Quarter(above[x]) + Quarter(below[x]) + Quarter(row[x - 1]) + Quarter(row[x + 1]);
            row[x] = MixChannels(row[x], std::bit_cast<YColor>(neighbours), weight);
        }
    }
}

void Resize(YBitmap& bitmap, const YVector2DT<int>& size)
{
    if (size == bitmap.GetSize()) {
        return;
    }
    YBitmap resized;
    if (size == YVector2DT<int>{}) {
        resized.Assign(bitmap);
    } else {
        resized.SetSize(size, YBitmapMemory::System);
        Raster::DrawBitmapStretched<YColorOp::Copy>(
            resized, resized.GetBounds(), bitmap, bitmap.GetBounds(), 255);
    }
    bitmap.TakePixels(resized);
}
