#pragma once

#include "gui/window/YControl.h"

// Takes just so much room, in the style's units, and shows nothing.
class YSpacer : public YControl {
public:
    YSpacer(YControl* parent, const YString& name, YSize room)
        : YControl(parent, name)
    {
        controlType = YControlType::Empty;
        minClientSize = room;
        layoutRatio = {0, 0};
        tabStop = false; // the focus would vanish in it
    }
};
