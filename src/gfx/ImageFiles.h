#pragma once

#include "gfx/YBitmap.h"
#include "io/module/YResourceArchive.h"

class YStream;

// Images as files hold them. Loading replaces what the bitmap held; colours of a palette and greys give a
// paletted bitmap.

// Styles and the resources carry TGA images. An image without pixels gives an empty bitmap.
void LoadTga(YBitmap& bitmap, YStream& stream, YBitmapMemory memory);
void LoadTgaFromResource(YBitmap& bitmap, YResourceArchive::Resource& resource, YBitmapMemory memory);

// Throws, before it decodes anything, for an image with a longer side.
void LoadPng(YBitmap& bitmap, YStream& stream, int32_t longestSide = 1000000);
void SavePng(const YBitmap& bitmap, YStream& stream);
