#pragma once

#include "gfx/YRect.h"
#include "values/StyleIdentifiers.h"

class YBitmap;
class YDrawer;

// One picture serves controls of every size: its corners are copied, its edges and centre fill the rest.

struct YNineParts {
    YSize corner; // 0: the picture has no edges on that axis
    YBitmapFill centreFill = YBitmapFill::Stretch;
    YBitmapFill topAndBottomFill = YBitmapFill::Stretch;
    YBitmapFill leftAndRightFill = YBitmapFill::Stretch;
};

void DrawBitmapPart(YDrawer& drawer, const YRect& destination, YBitmap& bitmap, const YRect& source,
    YBitmapFill fill, uint8_t opacity, YColorOp op);

// The destination must be larger than two corners.
void DrawBitmapNinePart(YDrawer& drawer, const YRect& destination, YBitmap& bitmap, const YRect& source,
    const YNineParts& parts, uint8_t opacity, YColorOp op);
