#pragma once

#include "gui/widgets/YControlValue.h"

class YButton;
class YMultiParameter;

// What plays a multiparameter, in whichever panel: a control for its value, or a button that starts a glide.

YValueHolder CreateKnobValue(YMultiParameter& multiParameter);
void ConnectKnob(YControlValue& knob, YMultiParameter& multiParameter); // which was given such a value
void ConnectSwitch(YButton& button, YMultiParameter& multiParameter);

// Neither tells the host anything.
void RefreshKnob(YControlValue& knob);
void RefreshSwitch(YButton& button, const YMultiParameter& multiParameter);
