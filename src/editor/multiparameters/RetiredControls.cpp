/*
 * Hides a control at once and leaves its deletion to the outermost loop, by way of a
 * YControlWatch.
 */
#include "editor/multiparameters/RetiredControls.h"

#include "gui/window/YControl.h"
#include "gui/window/YWindows.h"

void RetireControl(YControl& control)
{
    control.SetVisible(false);
    YWindows::RunFromOutermostLoop([retired = YControlWatch(&control)] { delete retired.Get(); });
}
