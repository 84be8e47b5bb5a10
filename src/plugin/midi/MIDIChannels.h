#pragma once

// By the number with which settings choose a channel.
inline constexpr const char* kMIDIChannelNames[] = {
    "All", "1", "2", "3", "4", "5", "6", "7", "8", "9", "10", "11", "12", "13", "14", "15", "16"};
