#pragma once

class YControl;
class YParameterDescriptor;

// From now on the host hears of each edit in the control. Nothing for a setting without a host parameter.
void TieControlToAutomation(YControl& control, const YParameterDescriptor& setting);
