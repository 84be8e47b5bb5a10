#include "gui/widgets/YRepeaterButton.h"

// The click comes last in both, since it may end the window.

void YRepeaterButton::OnPress(YPoint point)
{
    if (heldByMouse && heldByEnter) {
        return;
    }
    interval = initialInterval;
    SetTimer(interval);
    Click(point);
}

void YRepeaterButton::OnTimer()
{
    if (!IsEnabled()) {
        return StopTimer();
    }
    interval = std::max(minimumInterval, interval * 9 / 10);
    SetTimer(interval);
    Click(GetCursorWindowPosition());
}
