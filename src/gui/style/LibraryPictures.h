#pragma once

#include "core/text/YString.h"
#include "gfx/YBitmap.h"

// Loads a picture that lives inside the library, in this size. The bands' buttons and the filters are there
// in twice their size too, so they stay sharp at a large zoom.
void LoadLibraryPicture(YBitmap& picture, const YString& name, YSize size);
