#pragma once

#include "core/text/YStringList.h"

// Channels come in groups: the main sound first, side-chains or further outputs behind it. In an array of
// channel pointers each group has 8 places, of which it uses the first ones.
inline constexpr int32_t kGroupStride = 8;
inline constexpr int32_t kMostGroups = 16;
inline constexpr int32_t kMostChannels = kMostGroups * kGroupStride;

struct YChannelLayout {
    YStringList inputNames; // one for each channel; none for an instrument
    YStringList outputNames;
    int32_t groupSize = 2;

    int32_t GetInputGroupCount() const { return inputNames.GetCount() / groupSize; }
    int32_t GetOutputGroupCount() const { return outputNames.GetCount() / groupSize; }
};
