#pragma once

#include <cstdint>

class YAudioPlugin;
class YControl;

constexpr int32_t kNoParameterChosen = -1;

// Lets the user choose among all host parameters, in a modal window. The owner may be gone afterwards: no
// parameter is chosen then.
int32_t SelectParameter(const YAudioPlugin& plugin, YControl& owner, int32_t currentIndex);
