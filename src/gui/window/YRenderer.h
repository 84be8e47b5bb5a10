#pragma once

#include "core/YObject.h"
#include "gfx/YRect.h"

class YBitmap;
class YControl;

// How a style has its controls drawn into their window. Rectangles are in the control's own coordinates.
class YRenderer : public YObject {
public:
    virtual void OnControlPlaced(YControl&) { }

    // Adds to what waits to be rendered. False when all of it was waiting already.
    virtual bool Invalidate(YControl& control, const YRect& rectangle) = 0;

    // Into the window's back buffer. What lies behind the control must have been rendered before.
    virtual void RenderControl(YControl& control, const YRect& rectangle) = 0;

    // For pictures that a control keeps itself. Who has changed the pixels of one tells so before drawing it.
    virtual void CreateBitmap(YBitmap& bitmap, YSize size) = 0;
    virtual void UpdateBitmap(YBitmap& bitmap) = 0;

    virtual void ReleaseControlBitmap(YControl& control) = 0; // when it leaves the screen
    virtual void OnControlDestroyed(YControl& control) { ReleaseControlBitmap(control); }
};
