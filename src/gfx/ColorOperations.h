#pragma once

#include "core/YColor.h"

#include <algorithm>
#include <bit>

// How each colour operation changes a pixel, and how shapes are written over them.
//
// A shape is a function template over the operation in the namespace Raster. It takes the target, its
// geometry by value, its source if it has one, and last the colour (for bitmaps: the opacity). It clips
// itself by YBitmap::GetDrawingArea and blends each of its pixels:
//
//     template <YColorOp Op> void DrawDot(YBitmap& target, YVector2DT<int> point, YColor color)
//     {
//         if (target.GetDrawingArea().Contains(point)) {
//             BlendPixel<Op>(target.GetRow(point.y)[point.x], color, 255);
//         }
//     }
//
// Code that knows its operation calls the shape itself: Raster::DrawDot<YColorOp::Overlay>(...). A drawer
// gets the operation at run time and turns it into the template's argument once for each call:
//
//     WithColorOp(op, [&]<YColorOp Op>() { Raster::DrawDot<Op>(*target, point, color); });

// Any code that is no operation, None among them, does nothing.
template <typename Action> void WithColorOp(YColorOp op, const Action& action)
{
    switch (op) {
    case YColorOp::None: return;
    case YColorOp::Alphablend: return action.template operator()<YColorOp::Alphablend>();
    case YColorOp::Modulate: return action.template operator()<YColorOp::Modulate>();
    case YColorOp::Copy: return action.template operator()<YColorOp::Copy>();
    case YColorOp::Overlay: return action.template operator()<YColorOp::Overlay>();
    case YColorOp::Color: return action.template operator()<YColorOp::Color>();
    case YColorOp::Invert: return action.template operator()<YColorOp::Invert>();
    case YColorOp::Add: return action.template operator()<YColorOp::Add>();
    case YColorOp::Subtract: return action.template operator()<YColorOp::Subtract>();
    case YColorOp::Lighten: return action.template operator()<YColorOp::Lighten>();
    case YColorOp::Darken: return action.template operator()<YColorOp::Darken>();
    case YColorOp::Difference: return action.template operator()<YColorOp::Difference>();
    case YColorOp::IncContrast: return action.template operator()<YColorOp::IncContrast>();
    case YColorOp::DecContrast: return action.template operator()<YColorOp::DecContrast>();
    case YColorOp::LightenByContrast: return action.template operator()<YColorOp::LightenByContrast>();
    case YColorOp::DarkenByContrast: return action.template operator()<YColorOp::DarkenByContrast>();
    case YColorOp::AddAndOverflow: return action.template operator()<YColorOp::AddAndOverflow>();
    }
}

// ---- Hue, saturation and value; the circle of hues has 256 steps from red over green and blue

uint8_t GetHue(YColor color);
uint8_t GetSaturation(YColor color);
constexpr int GetValue(YColor color) { return std::max({color.blue, color.green, color.red}); }
void HSVToColor(YColor& color, uint8_t hue, uint8_t saturation, uint8_t value); // keeps the alpha

// ---- The rules

// Weighs all four channels of two colours, `weight` of 255 being the second's part. >> 8 stands for a
// division by 255 wherever colours are mixed, so white fades to 254.
inline YColor MixChannels(YColor first, YColor second, uint32_t weight)
{
    constexpr uint32_t kEveryOther = 0x00FF00FF;
    const uint32_t a = std::bit_cast<uint32_t>(first);
    const uint32_t b = std::bit_cast<uint32_t>(second);
    const uint32_t rest = 255 - weight;
    const uint32_t blueAndRed = (a & kEveryOther) * rest + (b & kEveryOther) * weight;
    const uint32_t greenAndAlpha = (a >> 8 & kEveryOther) * rest + (b >> 8 & kEveryOther) * weight;
    return std::bit_cast<YColor>((blueAndRed >> 8 & kEveryOther) | (greenAndAlpha & ~kEveryOther));
}

// The same for a pixel that keeps its alpha.
inline void MixColors(YColor& pixel, YColor source, uint32_t alpha)
{
    constexpr uint32_t kAlpha = 0xFF000000;
    const uint32_t mixed = std::bit_cast<uint32_t>(MixChannels(pixel, source, alpha));
    pixel = std::bit_cast<YColor>((std::bit_cast<uint32_t>(pixel) & kAlpha) | (mixed & ~kAlpha));
}

// Brings the strongest channel from `value` to `newValue` and the others in proportion.
inline void ScaleToValue(YColor& pixel, int value, int newValue)
{
    const auto scale = [=](int channel) {
        return static_cast<uint8_t>(value == 0 ? newValue : channel * newValue / value);
    };
    pixel = {scale(pixel.blue), scale(pixel.green), scale(pixel.red), pixel.alpha};
}

// The rule of each operation. `alpha` is its full weight, 0 to 255; the source's own is not read.
template <YColorOp Op> void ApplyColorOp(YColor& pixel, YColor source, int alpha)
{
    static_assert(Op != YColorOp::None);

    const auto clamped = [](int value) { return static_cast<uint8_t>(std::clamp(value, 0, 255)); };
    const auto forChannels = [&](const auto& combine) {
        return YColor{clamped(combine(pixel.blue, source.blue)), clamped(combine(pixel.green, source.green)),
            clamped(combine(pixel.red, source.red)), pixel.alpha};
    };

    if constexpr (Op == YColorOp::Alphablend) {
        MixColors(pixel, source, alpha);
    } else if constexpr (Op == YColorOp::Modulate) {
        MixColors(pixel, forChannels([](int to, int from) { return (to + 1) * from >> 8; }), alpha);
    } else if constexpr (Op == YColorOp::Copy) {
        pixel = {source.blue, source.green, source.red, static_cast<uint8_t>(alpha)};
    } else if constexpr (Op == YColorOp::Overlay) {
        if (pixel.alpha == 0) {
            ApplyColorOp<YColorOp::Copy>(pixel, source, alpha);
        } else {
            MixColors(pixel, source, alpha);
            pixel.alpha = clamped(pixel.alpha + alpha);
        }
    } else if constexpr (Op == YColorOp::Color) {
        YColor tinted;
        HSVToColor(tinted, GetHue(source), GetSaturation(pixel), static_cast<uint8_t>(GetValue(pixel)));
        MixColors(pixel, tinted, alpha);
    } else if constexpr (Op == YColorOp::Invert) {
        MixColors(pixel, forChannels([](int to, int) { return 255 - to; }), alpha);
    } else if constexpr (Op == YColorOp::Add) {
        pixel = forChannels([=](int to, int from) { return to + ((from + 1) * alpha >> 8); });
    } else if constexpr (Op == YColorOp::Subtract) {
        pixel = forChannels([=](int to, int from) { return to - ((from + 1) * alpha >> 8); });
    } else if constexpr (Op == YColorOp::Lighten) {
        const int value = GetValue(pixel);
        ScaleToValue(pixel, value, std::min(255, value + ((GetValue(source) + 1) * alpha >> 8)));
    } else if constexpr (Op == YColorOp::Darken) {
        const int value = GetValue(pixel);
        ScaleToValue(pixel, value, std::max(0, value - ((256 - GetValue(source)) * alpha >> 8)));
    } else if constexpr (Op == YColorOp::Difference) {
        MixColors(pixel, forChannels([](int to, int from) { return from - to; }), alpha);
    } else if constexpr (Op == YColorOp::IncContrast) {
        // Up to 17 times the distance from the middle grey.
        const auto stretch = [](int to, int from) { return (17 * 255 - 16 * from) * (to - 127) / 255 + 127; };
        MixColors(pixel, forChannels(stretch), alpha);
    } else if constexpr (Op == YColorOp::DecContrast) {
        MixColors(pixel, forChannels([](int to, int from) { return (to - 127) * from / 255 + 127; }), alpha);
    } else if constexpr (Op == YColorOp::LightenByContrast) {
        pixel = forChannels([=](int to, int from) {
            const int white = 255 - ((from + 1) * alpha >> 8); // what becomes white
            return white == 0 ? 255 : to * 255 / white;
        });
    } else if constexpr (Op == YColorOp::DarkenByContrast) {
        pixel = forChannels([=](int to, int from) {
            const int black = (256 - from) * alpha >> 8; // what becomes black
            return black == 255 ? 0 : (to - black) * 255 / (255 - black);
        });
    } else if constexpr (Op == YColorOp::AddAndOverflow) {
        const auto sum = [](int a, int b) { return static_cast<uint8_t>(a + b); };
        pixel = {sum(pixel.blue, source.blue), sum(pixel.green, source.green), sum(pixel.red, source.red),
            pixel.alpha};
    }
}

// Drawing in one colour: `coverage` is 255 inside a shape and less on its smoothed edges. Coverage 0 still
// changes the pixel under most operations.
template <YColorOp Op> void BlendPixel(YColor& pixel, YColor color, uint8_t coverage)
{
    ApplyColorOp<Op>(pixel, color, (color.alpha + 1) * coverage >> 8);
}

// Drawing a pixel of a bitmap.
template <YColorOp Op> void BlendSourcePixel(YColor& pixel, YColor source, uint8_t opacity)
{
    ApplyColorOp<Op>(pixel, source, (source.alpha + 1) * opacity >> 8);
}
