#pragma once

#include "gfx/YBitmap.h"

// The picture of a mouse pointer. The window system reads it once, when it is first shown: another picture
// needs a new cursor.
class YCursor : public YObject {
public:
    std::unique_ptr<YBitmap> image;
    int16_t hotX = 0, hotY = 0; // the pixel that points
    uint8_t minAlpha = 50; // pixels below it are transparent, all others opaque
    TaggedTable8 attachments;
};
