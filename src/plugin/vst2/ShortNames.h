#pragma once

#include "core/text/YString.h"

#include <vector>

// Names of parameters within the room that hosts of VST 2 have. Those that the room cuts are only shortened
// in front where two of them would be the same: hosts find saved values by the names.
std::vector<YString> ShortenNames(const std::vector<YString>& names, int32_t room);
