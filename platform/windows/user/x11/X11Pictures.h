#pragma once

#include "windows/user/BackEnd.h"
#include "windows/user/x11/X11Connection.h"

// What the server gets as pixels: the contents of windows, their shapes, and cursors.
namespace X11Pictures {

struct Visual {
    xcb_visualid_t id = XCB_NONE;
    uint8_t depth = 0;
};

// One whose pixels are laid out as in our bitmaps, whatever the screen's own depth; none when the server has
// no such visual.
Visual FindVisual(const X11Connection& connection);

// Copies the area, which lies inside the bitmap, to the same place of a window with that depth.
void Put(const X11Connection& connection, xcb_window_t window, xcb_gcontext_t context, uint8_t depth,
    const BitmapObject& bitmap, const RECT& area);

void SetShape(const X11Connection& connection, xcb_window_t window, const std::optional<RegionObject>& shape);

xcb_cursor_t CreateCursor(const X11Connection& connection, const CursorPicture& picture); // or none

} // namespace X11Pictures
