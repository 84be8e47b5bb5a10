#pragma once

#include <vector>

// The channels that a plug-in gets in one direction: those that are played, and behind them silent ones of
// the host's own for the rest of its inputs or outputs.
class ChannelPointers {
public:
    void Resize(int channelCount, int playedCount, int maxFrames);
    float** Fill(float** played);

private:
    std::vector<float*> pointers;
    std::vector<float> silence;
    int playedCount = 0;
};
