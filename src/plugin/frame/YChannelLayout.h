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

// Calls the action with the place, the group and the number of each channel.
template <typename Action> void ForEachChannel(int32_t groups, int32_t channels, const Action& action)
{
    for (int32_t group = 0; group < groups; ++group) {
        for (int32_t channel = 0; channel < channels; ++channel) {
            action(group * kGroupStride + channel, group, channel);
        }
    }
}
