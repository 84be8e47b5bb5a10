#pragma once

#include "gui/window/YWindow.h"

// A window that looks and closes like a menu, for controls of any kind.
class YWindowMenu : public YWindow {
public:
    explicit YWindowMenu(const YString& name = {})
        : YWindow(name)
    {
        ApplyMenuSettings(*this);
    }

    // What all menus have in common.
    static void ApplyMenuSettings(YControl& window)
    {
        window.controlType = YControlType::Menu;
        window.captionType = YCaptionType::None;
        window.captionFlags = {.close = true};
        window.moveToScreenCenter = false;
        window.autoSaveState = false;
        window.activateOnClick = true;
        window.closeOnFocusLoss = true;
    }
};
