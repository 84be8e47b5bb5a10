#pragma once

#include "core/containers/TaggedTable.h"
#include "gfx/YRect.h"

// What colour images and coverage masks have in common.
class YBaseBitmap : public YObject {
public:
    int32_t GetWidth() const { return width; }
    int32_t GetHeight() const { return height; }
    YVector2DT<int> GetSize() const { return {width, height}; }
    YRect GetBounds() const { return {0, 0, width - 1, height - 1}; }

    TaggedTable8 attachments;

protected:
    int32_t width = 0;
    int32_t height = 0;
};
