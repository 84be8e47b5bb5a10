/*
 * Picks the setting's own colour, or the style's when its alpha is zero.
 */
#include "gui/widgets/YColorSetting.h"

#include "gfx/YDrawer.h"

YColor YColorSetting::Resolve(YDrawer& drawer) const
{
    return own.alpha != 0 ? own : drawer.GetColor(standard);
}
