#pragma once

#include "io/YEditorMode.h"

class YControl;
class YParameterDescriptor;

struct YParameterControl {
    YControl* control = nullptr; // none for a kind without a value
    bool wantsLabel = false; // else it shows its name itself
};

// Makes the control for one parameter as a child of `parent`, bound to the descriptor's value.
YParameterControl CreateParameterControl(
    YParameterDescriptor& descriptor, YControl& parent, YEditorMode style);
