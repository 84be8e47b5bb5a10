/*
 * Loads a style's pictures to suit a zoom. Both loaders first try the picture of twice the size
 * through LoadFromDoubled; when that returns false, the bitmap is still untouched and they load
 * the plain one. Only the loader for icons goes on to scale the plain picture.
 */
#include "gui/style/ZoomedPictures.h"

#include "gfx/BitmapTransforms.h"
#include "io/module/YResourceArchive.h"

namespace {

constexpr double kZoomThatEnlargesPictures = 1.5; // less would only blur them

void Scale(YBitmap& picture, YZoom factor)
{
    const YSize size =
        Larger({Zoomed(picture.GetWidth(), factor.x), Zoomed(picture.GetHeight(), factor.y)}, {1, 1});
    if (size != picture.GetSize() && !picture.GetBounds().IsEmpty()) {
        Resize(picture, size);
    }
}

bool LoadFromDoubled(YBitmap& picture, YResourceArchive& definition, const YString& id, YZoom zoom)
{
    const YString doubled = id + "@2x";
    if (std::max(zoom.x, zoom.y) < kZoomThatEnlargesPictures || !definition.FindResource(doubled)) {
        return false;
    }
    LoadStyleBitmap(picture, definition, doubled);
    // At a zoom of 1.75 the factor is 0.875, so a doubled picture 32 pixels wide shrinks to 28.
    Scale(picture, {zoom.x / 2, zoom.y / 2});
    return true;
}

} // namespace

void LoadZoomedPicture(YBitmap& picture, YResourceArchive& definition, const YString& id, YZoom zoom)
{
    if (LoadFromDoubled(picture, definition, id, zoom)) {
        return;
    }
    LoadStyleBitmap(picture, definition, id);
    // From 1 up to 1.5 the plain picture keeps its own size: at 1.25 an icon of 16 pixels stays at
    // 16.
    if (std::min(zoom.x, zoom.y) < 1 || std::max(zoom.x, zoom.y) >= kZoomThatEnlargesPictures) {
        Scale(picture, zoom);
    }
}

void LoadControlPicture(YBitmap& picture, YResourceArchive& definition, const YString& id, YZoom zoom)
{
    // One factor for both axes prevents distortion. A zoom of 2 by 1.25 counts as 1.25, so the
    // plain picture is taken.
    const double factor = std::min(zoom.x, zoom.y);
    if (!LoadFromDoubled(picture, definition, id, {factor, factor})) {
        LoadStyleBitmap(picture, definition, id);
    }
}
