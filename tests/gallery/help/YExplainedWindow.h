#pragma once

#include "gui/window/YWindow.h"

// A small window whose controls have help texts: a panel "Input" with the knobs "Gain" and "Mix" and a button
// in its caption, the switcher "Note", and the tracker "Secret", which is hidden.
class YExplainedWindow : public YWindow {
public:
    YExplainedWindow();
};
