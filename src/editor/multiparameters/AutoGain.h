#pragma once

#include <functional>

class YControl;
class YMultiParameter;

// Makes all banks equally loud under a progress window, while the sound and all other windows go on. It ends
// early when the user cancels, an editor closes, or its work has become obsolete. Banks that are done stay
// so.
void RunAutoGain(YMultiParameter& multiParameter, YControl& owner, std::function<bool()> isObsolete);
