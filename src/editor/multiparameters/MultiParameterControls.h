#pragma once

#include "gui/widgets/YControlValue.h"

class YButton;
class YMultiParameter;

// What plays a multiparameter, in whichever panel: a control for its value, or a button that starts a glide.

YValueHolder CreateKnobValue(YMultiParameter& multiParameter);

// The knob was given such a value. Without help of its own the control gets a general one.
void ConnectKnob(YControlValue& knob, YMultiParameter& multiParameter, const YString& help = {});
void ConnectSwitch(YButton& button, YMultiParameter& multiParameter, const YString& help = {});

// Neither tells the host anything.
void RefreshKnob(YControlValue& knob);
void RefreshSwitch(YButton& button, const YMultiParameter& multiParameter);
