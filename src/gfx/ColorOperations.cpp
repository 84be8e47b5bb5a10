/*
 * Converts colours to hue, saturation and value and back in whole numbers, the value being the
 * strongest channel and the chroma its distance from the weakest, so a colour taken apart and
 * rebuilt may come back slightly changed.
 */
#include "gfx/ColorOperations.h"

namespace {

int GetChroma(YColor color) { return GetValue(color) - std::min({color.blue, color.green, color.red}); }

} // namespace

uint8_t GetHue(YColor color)
{
    const int value = GetValue(color);
    const int chroma = GetChroma(color);
    if (chroma == 0) {
        return 0;
    }
    // The distance from the strongest channel's own place on the circle, and that place.
    const auto hue = [=](int difference, int place) {
        // A negative result wraps round the circle in the cast: magenta gives -42 and so 214,
        // while yellow gives 42.
        return static_cast<uint8_t>(difference * 255 / (6 * chroma) + place);
    };
    if (color.red == value) {
        return hue(color.green - color.blue, 0);
    }
    if (color.green == value) {
        return hue(color.blue - color.red, 85);
    }
    // Wraps as well, so pure blue has the hue 170.
    return hue(color.red - color.green, -86);
}

uint8_t GetSaturation(YColor color)
{
    const int chroma = GetChroma(color);
    return static_cast<uint8_t>(chroma == 0 ? 0 : chroma * 255 / GetValue(color));
}

void HSVToColor(YColor& color, uint8_t hue, uint8_t saturation, uint8_t value)
{
    const auto set = [&](int red, int green, int blue) {
        color.red = static_cast<uint8_t>(red);
        color.green = static_cast<uint8_t>(green);
        color.blue = static_cast<uint8_t>(blue);
    };
    if (saturation == 0) {
        return set(value, value, value);
    }
    // The high part of 6 * hue picks the sixth, this the place in it. Hue 85 gives 510, so sixth 1
    // and position 254, and full green returns with a red of 1.
    const int position = 6 * hue % 256; // inside a sixth of the circle
    const int scale = value + 1;
    const int weakest = (255 - saturation) * scale >> 8;
    const int falling = (255 - ((saturation + 1) * position >> 8)) * scale >> 8;
    const int rising = (255 - ((saturation + 1) * (255 - position) >> 8)) * scale >> 8;
    switch (6 * hue >> 8) {
    case 0: return set(value, rising, weakest);
    case 1: return set(falling, value, weakest);
    case 2: return set(weakest, value, rising);
    case 3: return set(weakest, falling, value);
    case 4: return set(rising, weakest, value);
    default: return set(value, weakest, falling);
    }
}
