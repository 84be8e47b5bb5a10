#pragma once

#include "gfx/YDrawerToYBitmap.h"

// Sets texts off from their background as the drawers of controls do.
class ShadowDrawer : public YDrawerToYBitmap {
public:
    ShadowDrawer(YBitmap& target, uint8_t strength)
        : YDrawerToYBitmap(&target)
    {
        contentRendering = strength;
    }
};
