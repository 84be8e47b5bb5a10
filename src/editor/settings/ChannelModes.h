#pragma once

#include "values/SoundIdentifiers.h"

inline constexpr int32_t kChannelModeCount = static_cast<int32_t>(YChannelMode::Surround) + 1;

// The channel modes as users see them. Their stored names are those of GetChannelModeName.
struct YChannelModeTexts {
    const char* name;
    const char* shortName;
    const char* description; // not translated yet
};
const YChannelModeTexts& GetChannelModeTexts(YChannelMode mode);

YString ChannelModeHelpText(YChannelMode mode); // rich text
