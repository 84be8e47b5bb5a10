#pragma once

#include "gui/window/YRenderer.h"

// Keeps a picture of each control without its children, so that a child is repainted on a copy of what lies
// behind it, and no ancestor has to paint. A control of the type "empty" has none and is never painted.
class YRenderer_YBitmap final : public YRenderer {
public:
    bool Invalidate(YControl& control, const YRect& rectangle) override;
    void RenderControl(YControl& control, const YRect& rectangle) override;
    void CreateBitmap(YBitmap& bitmap, YSize size) override;
    void UpdateBitmap(YBitmap& bitmap) override;
    void ReleaseControlBitmap(YControl& control) override;
};
