#pragma once

#include "gui/window/YControl.h"

enum class YBackground { None, Panel };

// Holds other controls.
class YPanel : public YControl {
public:
    YPanel(YControl* parent, const YString& name, YBackground background = YBackground::Panel);
};

// A panel without a background that help and manual treat as one section.
class YContainer : public YPanel {
public:
    YContainer(YControl* parent, const YString& name);
};
