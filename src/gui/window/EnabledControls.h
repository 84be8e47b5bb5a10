#pragma once

#include "gui/window/YControl.h"

#include <vector>

// Of those that are still there.
inline void SetEnabledForControls(const std::vector<YControlWatch>& controls, bool isEnabled)
{
    for (const YControlWatch& control : controls) {
        if (control) {
            control->SetEnabled(isEnabled);
        }
    }
}
