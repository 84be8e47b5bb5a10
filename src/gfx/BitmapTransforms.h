#pragma once

#include "gfx/YBitmap.h"

// Changes of whole bitmaps. Colours of a paletted one change in its palette.

// The hue, or hue and saturation, of a colour whose alpha says how far they go.
void ColorizeHue(YBitmap& bitmap, YColor color);
void ColorizeHueSaturation(YBitmap& bitmap, YColor color);

void ChangeSaturation(YBitmap& bitmap, int32_t offset, float factor); // the factor comes first
void InvertColors(YBitmap& bitmap);

// A contrast of 255 and a brightness of 0 change nothing. Only the clip rectangle changes, and no palette.
void ChangeContrastBrightness(YBitmap& bitmap, int32_t contrast, int32_t brightness);

// Draws each pixel towards its neighbours, 0 to 1. The outermost ones stay, and so does a paletted bitmap.
void Blur(YBitmap& bitmap, float strength);

// Scales smoothly into the system's memory. A size of (0, 0) keeps the pixels.
void Resize(YBitmap& bitmap, const YVector2DT<int>& size);
