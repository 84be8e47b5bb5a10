#pragma once

#include "gui/window/YControl.h"

// A control that is a window from the start: hidden, without an owner, and as small as what it will hold.
// Under its name it remembers its place and its state.
class YWindow : public YControl {
public:
    explicit YWindow(const YString& name = {}, const YString& caption = {})
        : YControl(nullptr, name)
    {
        MakeTopLevelWindow(nullptr, caption, YWindowKind::Normal);
    }
};
