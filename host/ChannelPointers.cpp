/*
 * Joins played channels and silent spare buffers into one array of pointers. Resize must come
 * first: it fixes the silent tail, while Fill replaces the head and clears the silence on each
 * call.
 */
#include "host/ChannelPointers.h"

#include <algorithm>

void ChannelPointers::Resize(int channelCount, int newPlayedCount, int maxFrames)
{
    playedCount = std::min(newPlayedCount, channelCount);
    pointers.resize(channelCount);
    // With 4 channels, 2 played and 512 frames this holds 1024 samples; pointers 2 and 3 then
    // start at 0 and 512.
    silence.resize(static_cast<size_t>(channelCount - playedCount) * maxFrames);
    for (int i = playedCount; i < channelCount; ++i)
        pointers[i] = silence.data() + static_cast<size_t>(i - playedCount) * maxFrames;
}

float** ChannelPointers::Fill(float** played)
{
    std::copy_n(played, playedCount, pointers.begin());
    std::fill(silence.begin(), silence.end(), 0.0f); // plug-ins may have written here
    return pointers.data();
}
