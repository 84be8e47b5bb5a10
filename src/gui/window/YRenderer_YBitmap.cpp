#include "gui/window/YRenderer_YBitmap.h"

#include "gfx/YBitmap.h"
#include "gui/window/YControl.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "gui/window/YWindows.h"

namespace {

constexpr int32_t kBitmapTag = MakeTag("YBCP");
constexpr YColor kOpaqueBlack{0, 0, 0, 255};

bool IsPainted(const YControl& control) { return control.controlType != YControlType::Empty; }

// The ancestor that shows behind a control, or null.
YControl* FindBackdrop(const YControl& control)
{
    YControl* ancestor = control.parent;
    while (ancestor && !IsPainted(*ancestor)) {
        ancestor = ancestor->parent;
    }
    return ancestor;
}

YBitmap* FindBitmap(const YControl& control)
{
    const AttachmentSlot* slot = control.attachments.Find(kBitmapTag);
    return slot ? slot->GetObject<YBitmap>() : nullptr;
}

YBitmap& EnsureControlBitmap(YControl& control)
{
    if (!FindBitmap(control)) {
        control.attachments.Attach(kBitmapTag, AttachmentSlot(std::make_unique<YBitmap>()));
    }
    YBitmap& bitmap = *FindBitmap(control);
    bitmap.SetSize(control.GetEffectiveSize(), YBitmapMemory::System);
    return bitmap;
}

// A window too starts anew each time, or the translucent parts of its background would add up.
void DrawBackdrop(const YControl& control, YDrawer& drawer, const YRect& rectangle)
{
    const YControl* backdrop = FindBackdrop(control);
    if (YBitmap* behind = backdrop ? FindBitmap(*backdrop) : nullptr) {
        const YPoint offset = control.windowPosition - backdrop->windowPosition;
        drawer.BitBlt(
            rectangle, *behind, YPoint{rectangle.left, rectangle.top} + offset, 255, YColorOp::Copy);
    } else {
        drawer.FillRectangle(rectangle, kOpaqueBlack, YColorOp::Copy);
    }
}

bool AddToDirtyRect(YControl& control, const YRect& rectangle)
{
    if (rectangle.IsEmpty() || control.dirtyRect.Covers(rectangle)) {
        return false;
    }
    control.dirtyRect = control.dirtyRect.JoinedWith(rectangle);
    return true;
}

} // namespace

bool YRenderer_YBitmap::Invalidate(YControl& control, const YRect& rectangle)
{
    bool added = AddToDirtyRect(control, rectangle);

    // Also when the control was dirty already: it may have lost its type since.
    if (YControl* backdrop = IsPainted(control) ? nullptr : FindBackdrop(control)) {
        const YRect behind = rectangle.MovedBy(control.windowPosition - backdrop->windowPosition);
        added |= AddToDirtyRect(*backdrop, behind.ClippedTo(backdrop->visibleRect));
    }
    return added;
}

void YRenderer_YBitmap::RenderControl(YControl& control, const YRect& rectangle)
{
    if (!IsPainted(control)) {
        return ReleaseControlBitmap(control);
    }
    YBitmap& bitmap = EnsureControlBitmap(control);
    YDrawerUsingStyle drawer(control, &bitmap);
    drawer.SetClipRect(rectangle);
    DrawBackdrop(control, drawer, rectangle);
    control.DrawBackground(drawer);
    if (!control.collapsed) {
        control.Paint(drawer);
    }

    YDrawer& window = YWindows::Get().GetWindowSystem().GetWindowDrawer(*control.root);
    window.BitBlt(rectangle.MovedBy(control.windowPosition), bitmap, {rectangle.left, rectangle.top}, 255,
        YColorOp::Copy);
}

void YRenderer_YBitmap::CreateBitmap(YBitmap& bitmap, YSize size)
{
    YDrawerToYBitmap::CreateBitmap(bitmap, size);
}
void YRenderer_YBitmap::UpdateBitmap(YBitmap& bitmap) { YDrawerToYBitmap::UpdateBitmap(bitmap); }
void YRenderer_YBitmap::ReleaseControlBitmap(YControl& control) { control.attachments.Detach(kBitmapTag); }
