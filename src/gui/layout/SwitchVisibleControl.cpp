/*
 * Changes all visibilities while the parent's updates are suspended, and invalidates the parent
 * afterwards on request.
 */
#include "gui/layout/SwitchVisibleControl.h"

#include "gui/layout/YLayout.h"

void SwitchVisibleControl(const YLayout& layout, YControl* shown, YRelayout relayout)
{
    if (layout.GetControls().empty()) {
        return;
    }
    // With nothing to show, the first control leads to the shared parent.
    YControl& parent = *(shown ? shown : layout.GetControls().front())->parent;
    {
        const YSuspendedUpdates suspended(parent);
        for (YControl* control : layout.GetControls()) {
            control->SetVisible(control == shown);
        }
    }
    if (relayout == YRelayout::Yes) {
        parent.Invalidate();
    }
}
